// Bombers in flight, for all modes that have air strikes.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

class CCharacter;

/// As clients know them.
enum class BomberKind : std::uint8_t { Wave, Boss, Tagging };

/// Waits, flies over its target and bombs it for a while. Times are milliseconds.
class FighterBomber {
public:
    enum class State : std::uint8_t { Idle, Waiting, Bombing, LastPass, Ending };

    FighterBomber() = default;
    FighterBomber(const FighterBomber&) = delete;
    FighterBomber& operator=(const FighterBomber&) = delete;
    virtual ~FighterBomber() = default;

    virtual void Start(CCharacter* owner, const LTVector& target);
    virtual void Update();
    virtual void ApplyOwnDamage();  ///< once for each time that it is due

    HOBJECT m_hOwner;  ///< null for none
    int m_nTeam = -1;  ///< the owner's at the start
    State m_eState = State::Idle;
    bool m_bFinished = false;
    bool m_bDamageDue = false;

protected:
    void ReadScript();
    void StartWaiting();
    std::uint32_t GetFlightTime(const LTVector& from, const LTVector& to) const;
    void SendStart(const LTVector& start, const LTVector& end) const;
    void SendBoom() const;

    // What its steps bring.

    virtual void OnTakeOff();
    virtual void OnDamageGap() { m_bDamageDue = true; }  ///< again and again while it bombs
    virtual void OnLastPass() {}                         ///< its time to bomb is over
    virtual void OnPassed() { m_bDamageDue = true; }

    BomberKind m_eKind = BomberKind::Wave;
    float m_fRadius = 2000;
    LTVector m_vStart, m_vEnd, m_vTarget;
    TimeController m_StartWait, m_Escort, m_Flight, m_Bombing, m_LastPass, m_DamageGap;
    std::uint32_t m_nStartWait = 0;
    std::uint32_t m_nFlightTime = 0;
    std::uint32_t m_nBombingTime = 0;
    std::uint32_t m_nEffectTime = 5000;
    std::uint32_t m_nDamageGap = 1000;
    float m_fTimeByLength = 1;  ///< milliseconds of flight for each cm
};

/// For matches against monsters: three planes, and one hit on the boss.
class FighterBomberEC : public FighterBomber {
public:
    FighterBomberEC(int bossDamage, int score) : m_nBossDamage(bossDamage), m_nScore(score) {}

    void Start(CCharacter* owner, const LTVector& target) override;
    void ApplyOwnDamage() override;

private:
    void OnTakeOff() override { SendPlane(); }
    void OnDamageGap() override { SendPlane(); }
    void OnLastPass() override;
    void OnPassed() override {}
    void SendPlane();

    int m_nBossDamage;
    int m_nScore;
    int m_nPlanesLeft = 3;
};

/// Where the aircraft of team 0 and of team 1 come from; none when the level lacks one.
std::optional<std::array<LTVector, 2>> FindAirplaneMarkers();

class FighterBomberManager {
public:
    static FighterBomberManager& GetInstance();

    void Update();  ///< once a frame, in the modes that have bombers
    void Clear();
    void StopAll();
    void StopOwner(HOBJECT owner);  ///< he leaves the match
    void LoadDamageValues();

    void Add(std::shared_ptr<FighterBomber> bomber);  ///< one that has started
    void CallStrike(CCharacter* owner, const LTVector& target);
    /// For a supply box of a match against monsters.
    void CallStrikeEC(CCharacter* owner, const LTVector& target, int bossDamage, int score);

    int GetDamageToAI() const { return m_nDamageToAI; }
    int GetDamageToPlayer() const { return m_nDamageToPlayer; }

private:
    std::vector<std::shared_ptr<FighterBomber>> m_Bombers;  ///< in the order of their calls
    std::int32_t m_nDamageToAI = 0;
    std::int32_t m_nDamageToPlayer = 0;
};
