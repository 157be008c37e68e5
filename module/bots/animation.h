// What clients see a bot do.
#pragma once

#include "engine/types.h"
#include "shell/timers.h"

#include <boost/container/static_vector.hpp>

#include <cstdint>
#include <string_view>

class AIServerObject_Bot;
struct WeaponBute;

enum class BotDirection { Forwards, Backwards, Right, Left };

class BotAnimationController {
public:
    explicit BotAnimationController(AIServerObject_Bot& bot) : m_Bot(bot) {}

    void Reset() { m_Played = {}; }  ///< nothing plays
    void Update();
    bool IsBusy() const;      ///< with something that is played once
    bool IsShooting() const;  ///< the same, but the next shot needn't wait for its end
    bool IsMeleeInProgress() const { return m_Played.m_bMelee; }

    void PlayIdle(bool crouch, bool force);
    void PlayMove(BotDirection direction, bool crouch, bool walk);
    void PlayJumpOrCrouch(bool crouch);
    void PlayReload(int shellStep);  ///< -1: the whole magazine
    void PlayShot();
    void PlayMelee(std::uint16_t weaponId, int attackKind);

private:
    /// The moment of a blow at which it hits.
    struct Strike {
        std::uint32_t m_nStart = 0;  ///< clock, ms
        std::uint32_t m_nDelay = 0;
        int m_nAttackKind = 0;
    };
    struct Played {
        int m_nUpper = -1;  ///< animation on the tracker
        int m_nLower = -1;
        TimeController m_BusyTimer;
        bool m_bOnce = false;  ///< idling follows
        bool m_bShot = false;
        bool m_bMelee = false;  ///< a blow has begun that hasn't hit yet
        int m_nWindUp = -1;     ///< comes before the blow
        int m_nBlow = -1;
        std::uint16_t m_nWeaponId = 0;
        boost::container::static_vector<Strike, 10> m_Strikes;
    };

    int Find(std::string_view start, std::string_view middle = {}, std::string_view end = {}) const;
    int FindShot(const WeaponBute& weapon) const;
    int FindReload(const WeaponBute& weapon, int shellStep) const;
    std::string_view GetSuffix() const;
    bool PlayOnce(int animation, std::uint8_t action, std::uint8_t clientValue);
    void Play(int animation, std::uint8_t tracker, int& played, bool looping, bool inZone);  ///< unless it does already
    void PlayUpper(int animation, bool inZone);
    void PlayLower(int animation, bool looping, bool inZone);
    void PlanStrikes(int attackKind);
    void PlayBlowAfterWindUp();
    void DealStrikes();

    AIServerObject_Bot& m_Bot;
    Played m_Played;
};
