// A boss of the tower. From time to time it sends waves of energy over the floor or calls minions: geckos at once, bots
// one after the other, while it sits on a perch. On hard floors it also has an eye beam, and flies down from there
// right through the players.
#pragma once

#include "ai/animation_names.h"
#include "ai/scripted/named_timers.h"
#include "engine/message.h"
#include "modes/tower_canyon/server_object.h"
#include "rules/participants.h"
#include "shell/spline.h"

#include <array>
#include <vector>

struct MachineGargoyleLife {
    /// A step of a skill, as the clients hear it.
    enum SkillState {
        kIdle,
        kWaveCharge,
        kWaveStart,
        kWaveFire,
        kCallBot,
        kCallGecko,
        kBeamReady,
        kBeamFire,
        kFlyingAttack,
        kFlyingAttackEnd,
    };
    bool m_bSkillActive = false;
    bool m_bHasAppeared = false;    ///< the clients have seen how it comes
    bool m_bToldOfPerches = false;  ///< the log knows that the level has none

    using HitPlayers = std::array<bool, kMaxPlayers>;  ///< by slot

    // Energy waves. A wave is a flat box, and what its diagonal meets is hit.

    struct EnergyWave {
        LTVector from;
        LTVector to;
        LTVector velocity;
        HitPlayers hit{};
    };
    std::vector<EnergyWave> m_Waves;
    bool m_bLastWaveHigh = false;
    int m_nWaveCount = 0;  ///< of the skill that runs
    int m_nWavesStarted = 0;

    bool m_bBeamFollows = false;
    LTVector m_vBeamPoint;

    // Flights along a curve

    enum Flight { kOnGround, kFliesToPerch, kFliesAtPlayers } m_eFlight = kOnGround;
    SplinePath m_FlightPath;
    float m_fFlightTime = 0;      ///< seconds
    float m_fFlightDuration = 0;  ///< as planned
    float m_fUsualDamageScale = 1;
    HitPlayers m_FlightHits{};

    int m_nPendingBots = 0;
    float m_fBotClock = 0;  ///< seconds since the last one

    // Of its scripts, in seconds and centimetres.

    int m_nConWaveCount = 0;  ///< of a series
    float m_fHighWaveSpeed = 0;
    float m_fLowWaveSpeed = 0;
    float m_fWaveDamage = 0;
    float m_fWaveWidth = 0;  ///< to each side, as the depth
    float m_fWaveDepth = 0;
    int m_nBotCount = 0;
    int m_nBotGroup = 0;
    int m_nGeckoGroup = 0;
    int m_nGeckoCount = 0;
    int m_nGeckoMax = 0;
    float m_fBotInterval = 0;
    int m_nPerchDamage = 100;  ///< percent of what it else takes
    float m_fPerchTime = 0;
    float m_fBeamRange = 0;  ///< nearer targets are safe
    float m_fBeamSpeed = 0;
    float m_fBeamDamage = 0;
    float m_fBeamRadius = 0;
    float m_fFlyingDamage = 0;
};

class MachineGargoyle : public WithLife<AI3ServerObject, MachineGargoyleLife> {
public:
    MachineGargoyle();
    std::unique_ptr<AIObjectController> CreateController() override;
    void Reset() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void CallScriptRespawn() override;
    void SendRespawnData() override;
    void Update() override;
    void OnUpdate(float seconds) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void AnnounceMovement(const LTVector& position, const LTVector& velocity) override;

    bool IsSkillActive() const { return m_bSkillActive; }
    void ArmCoolDowns();                         ///< from now on it uses its skills
    LTVector FindLanding(float distance) const;  ///< straight ahead, as far as there is ground to stand on

private:
    void BindSteps();
    void SendSkillInfo(SkillState state);
    MessageWriter PackSkillInfo(SkillState state);
    /// Seconds until it is over; 0 when the model doesn't have it.
    float PlaySkillAnimation(int kind, const char* name, float extraSeconds);
    /// The same as a step of a skill. What follows it, BindSteps says.
    float BeginStep(const char* animation, int kind = kAnimBossSkill, float extraSeconds = 0);
    void ReturnToIdle();
    bool StepSkills(float seconds);  ///< false when that has ended its time in the match, as the next one
    bool StrikeAround(const LTVector& centre, float radius, float damage, HitPlayers& hit);

    // machine_gargoyle_attacks.cpp

    void StartEnergyConWave() { ChargeEnergyWaves(m_nConWaveCount); }
    void StartEnergyWave() { ChargeEnergyWaves(1); }
    void ChargeEnergyWaves(int count);
    void NextEnergyWave();
    void FireHighWave();
    void FireLowWave();
    void SendWave(const LTVector& offset, float speed);
    bool MoveWaves(float seconds);
    void StartEyeBeam();
    void MoveBeam(float seconds);
    void FireEyeBeam();
    void EndEyeBeam();

    // machine_gargoyle_flights.cpp

    void CallBatteryBot();
    void CallMachineGecko();
    void CallMinion(int row, const char* name, int group);
    void UpdateBotCalls(float seconds);
    HOBJECT FindNearestWorldModel();  ///< null for none
    void FlyToPerch();
    void OnPerchReached();
    void LeavePerch();
    bool StartFlyingAttack();
    void EndFlyingAttack();
    void StartFlight(Flight flight, const std::vector<LTVector>& points, float seconds);
    void Fly(float seconds);

    // Their callbacks may end the match, and with it this life: so the tables stay.
    NamedTimerTable m_StepTimers;  ///< by animation
    NamedTimerTable m_CoolDowns;   ///< the first name goes first when several are due
};
