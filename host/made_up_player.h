// A client without a person: it plays as somebody would, and says so to the server in real messages.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "host/client_weapons.h"
#include "host/walking_map.h"
#include "protocol/message_class.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <random>
#include <string>
#include <vector>

class HeadlessEngine;

namespace host {

class MadeUpPlayer;

/// What a client hears. The fields alone: the check byte of some messages needs the match's secret.
template <class Message>
Message Read(MessageReader& message) {
    Message read;
    FieldReader fields(message);
    read.Fields(fields);
    return read;
}

inline constexpr int kBombSlot = 6;  ///< of the belt

/// What all of them see of the match.
struct Playground {
    HeadlessEngine& engine;
    std::map<int, ClientWeapon> weapons;
    int gameType = 0;
    bool everybodyForHimself = false;
    std::unique_ptr<WalkingMap> map;  ///< once the first one has been put somewhere
    std::vector<std::unique_ptr<MadeUpPlayer>> players;
    std::vector<LTVector> bombSites;
    std::optional<LTVector> bomb;      ///< where it ticks
    std::optional<LTVector> lostBomb;  ///< where it lies since its carrier's death
    bool isRoundRunning = false;
    std::mt19937 random{1};

    /// True so many times in a hundred.
    bool Chance(int percent) { return static_cast<int>(random() % 100) < percent; }
    const ClientWeapon& Weapon(int id) const;
};

struct Person {
    std::string name;
    std::string introduction;  ///< what his client says to the engine
    std::uint8_t slot = kNoPlayer;
    int team = 0;
};

class MadeUpPlayer {
public:
    MadeUpPlayer(Playground& ground, Person person) : m_Ground(ground), m_Person(std::move(person)) {}

    bool Enter();
    void Leave();
    bool WasThrownOut() const;

    void Hear(std::uint32_t number, MessageReader message);  ///< what the server has sent to him or to all
    void Play(float seconds);                                ///< since the last time
    void SufferExplosion(const LTVector& centre, std::uint16_t weapon, std::uint8_t thrower);

    const Person& Who() const { return m_Person; }
    HCLIENT Client() const { return m_hClient; }
    bool IsInside() const { return m_bInside; }
    bool IsAlive() const { return m_bInside && m_bAlive; }
    LTVector Middle() const { return m_vFeet + LTVector{0, 90, 0}; }
    LTVector Eyes() const { return m_vFeet + LTVector{0, 150, 0}; }
    HOBJECT Object() const;

    template <class Message>
    void Say(std::uint32_t number, Message message) {
        message.m_nSequence = ++m_nSequence;
        Send(Pack(static_cast<MessageNumber>(number), message));
    }

private:
    static constexpr int kSlots = 8;

    void Send(const MessageWriter& message);
    void Report();
    float Pitch() const;
    float Yaw() const;  ///< goes on from where it was, without a jump at half a turn
    void Walk(const LTVector& goal, float seconds);
    void Animate(const char* animation, std::uint8_t tracker);
    bool HasErrand() const;
    LTVector ChooseGoal();
    MadeUpPlayer* FindTarget();
    bool Sees(const MadeUpPlayer& other) const;
    bool IsEnemy(const MadeUpPlayer& other) const;
    void TakeWeapon(int slot);
    void Fight(MadeUpPlayer& target);
    void Shoot(MadeUpPlayer& target, const ClientWeapon& weapon);
    void ThrowAt(const MadeUpPlayer& target);
    bool HandleBomb();  ///< false when there is nothing to plant or to defuse here

    Playground& m_Ground;
    const Person m_Person;
    HCLIENT m_hClient;
    bool m_bInside = false;
    bool m_bAlive = false;
    std::uint8_t m_nSequence = 0;

    LTVector m_vFeet;
    LTVector m_vVelocity;
    LTVector m_vLook{0, 0, 1};
    float m_fToldPitch = 0, m_fToldYaw = 0;  ///< where he looked when he last told the server
    LTVector m_vGoal, m_vStep;
    const char* m_pGait = "";
    double m_fTime = 0;  ///< seconds that he has played
    float m_fSinceReport = 0;

    std::array<int, kSlots> m_Weapons{};
    int m_nSlot = 0;
    int m_nClip = 0, m_nReserve = 0;
    MadeUpPlayer* m_pTarget = nullptr;
    // The times at which he can do something again, or will have finished it.
    double m_fNextLook = 0, m_fNextShot = 0, m_fReloaded = 0, m_fNextGoal = 0, m_fNextStep = 0, m_fBombDone = 0;
    double m_fHandsBusy = 0;  ///< since when he has reloaded or changed his weapon
    bool m_bReloading = false, m_bDefusing = false;
};

}  // namespace host
