// The great attacks of Uranus. `Load` reads the scripts at the begin of his life, `Start` begins an attack, for
// which some read them anew, and `Update` answers whether it goes on. Afterwards he may be dead or gone.
#pragma once

#include "engine/message.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "shell/timers.h"

#include <array>
#include <map>
#include <string>
#include <vector>

class UranusController;

/// Some of what belongs to him stands there, whatever the name of his own script class.
inline constexpr const char* kUranusTable = "Uranus";

/// Sweeps over one of the side areas, and hits whoever he looks at.
class Uranus_HeadLaser {
public:
    void Load(const std::string& scripts);
    void Start(UranusController& boss);
    bool Update(UranusController& boss);

private:
    enum Step : int { kTurnsToStart, kWaits, kSweeps, kWaitsAgain, kTurnsBack, kMissing };
    void Wait(const UranusController& boss, const LTVector& next);
    void TellPlan(const UranusController& boss) const;
    void Sweep(UranusController& boss);

    Step m_eStep = kMissing;
    bool m_bLeft = false;  ///< turns to his left
    LTVector m_vTarget;    ///< he turns there
    LTVector m_vEnd;       ///< where the sweep ends
    float m_fTurnRate = 0;
    TimeController m_Timer;
    HitPauses m_Hits;
    float m_fDamage = 0;
};

/// Kills everybody outside the shelters, his own minions too.
class Uranus_OverloadRay {
public:
    void Load(const std::string& scripts);
    void Start(UranusController& boss);
    bool Update(UranusController& boss);

private:
    enum Step : int { kTurns, kCharges, kShoots, kOver };
    void Enter(const UranusController& boss, Step step, float seconds);
    void Shoot(UranusController& boss);

    Step m_eStep = kTurns;
    float m_fTurnRate = 0;
    TimeController m_Timer;
    float m_fChargeTime = 0;  ///< seconds, as the next one
    float m_fShotTime = 0;
};

/// A point follows each player, stands still, and burns.
class Uranus_TentacleLaser {
public:
    void Load(const std::string& scripts);
    void Start(UranusController& boss);
    bool Update(UranusController& boss);

private:
    struct Tentacle {
        enum State : int { kFollows, kStands, kBurns, kFades, kIdle } state = kIdle;
        LTVector point;
        std::uint32_t since = 0;  ///< clock, ms

        void Enter(State next);
        friend void Write(MessageWriter& message, const Tentacle& tentacle) {
            message.WriteBits(tentacle.state, 32);
            message.WritePosition(tentacle.point);
        }
    };
    void UpdateTentacle(Tentacle& tentacle, int slot, float seconds) const;
    void Follow(Tentacle& tentacle, int slot, float seconds) const;
    void Burn(UranusController& boss);
    void Tell(const UranusController& boss) const;

    int m_nStep = 0;                      ///< in the first one all only follow
    std::array<Tentacle, 5> m_Tentacles;  ///< by slot
    TimeController m_Timer;
    HitPauses m_Hits;
    float m_fWaitTime = 0;  ///< seconds, as the next one
    float m_fHomingTime = 0;
    float m_fDamage = 0;
    float m_fRange = 0;  ///< cm
    float m_fSpeed = 0;  ///< cm a second
};

/// Breathes into up to three volumes of the level: at some nodes of his way, and later where most players are.
class Uranus_ActionBreath {
public:
    void Load(const std::string& scripts);  ///< again with each breath on his way
    void Start(UranusController& boss);
    bool Update(UranusController& boss);
    bool IsStartNode(int node) const { return m_Places.contains(node); }
    void TellStep(const UranusController& boss, HCLIENT client) const;  ///< null: to all

private:
    enum Step : int { kWaits, kAims, kBreathes, kCools };
    /// By the walk node where he stands, or the area that he looks at.
    struct Place {
        int target = 0;                  ///< a node
        std::array<int, 3> killZones{};  ///< volumes; 0 for none
    };
    void Enter(const UranusController& boss, Step step, float seconds);
    void Aim(UranusController& boss);
    void Burn(UranusController& boss);
    void BurnZone(UranusController& boss, int zone);
    static void KillMonsters(const UranusController& boss, int zone);
    int GetKey(const UranusController& boss) const;

    Step m_eStep = kWaits;
    bool m_bChosen = false;  ///< not on his way
    bool m_bHasAimed = false;
    bool m_bTurnedRight = true;
    int m_nPathBreaths = 0;
    LTVector m_vTarget;
    TimeController m_Timer;
    TimeController m_DamageTimer;
    std::map<int, Place> m_Places;
    float m_fChargingTime = 0;  ///< seconds, as the next ones
    float m_fBeforeBreathTime = 0;
    float m_fBreathTime = 0;
    float m_fDamageGap = 0;
    float m_fDamage = 0;
};

/// Missiles fall one after the other in the area that he looks at.
class Uranus_Missile {
public:
    void Load(const std::string& scripts);
    void Start(UranusController& boss);
    bool Update(UranusController& boss);

private:
    enum Phase : int { kStarts = 1, kCharges, kLaunches, kFly, kHaveLanded, kOver };
    struct Target {
        LTVector place;
        std::uint32_t launch = 0;  ///< clock, ms
        std::uint32_t delay = 0;   ///< ms
    };
    void SetPhase(UranusController& boss, Phase phase);
    void PickTargets(const UranusController& boss);
    void Land(UranusController& boss);
    friend void Write(MessageWriter& message, const Uranus_Missile& salvo);

    Phase m_ePhase = kOver;
    int m_nSalvosLeft = 0;
    std::vector<Target> m_Targets;
    TimeController m_Timer;
    float m_fRange = 0;  ///< cm
    float m_fDamage = 0;
    int m_nMaxTarget = 0;
    int m_nTwicePercent = 0;
    float m_fFlightTime = 0;  ///< seconds, as the next one
    float m_fChargingTime = 0;
};

/// Hurts and slows all who stand on the ground.
class Uranus_Earthquake {
public:
    void Start(UranusController& boss);
    bool Update(UranusController& boss);

private:
    enum Phase : int { kCharges = 1, kSmashes, kShakes, kOver };
    void Enter(const UranusController& boss, Phase phase, float seconds);
    void Smash(UranusController& boss);

    Phase m_ePhase = kOver;
    bool m_bTowersHit = false;
    TimeController m_Timer;
    float m_fMovePenalty = 0;
    float m_fPenaltyTime = 0;  ///< seconds, as the next ones
    float m_fDamageTime = 0;
    float m_fChargingTime = 0;
    float m_fSmashingTime = 0;
    float m_fDamage = 0;
};
