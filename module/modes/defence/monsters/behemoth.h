// The two bosses of the BattleShip map. They carry no weapon: a boss goes through actions of several steps each, one
// after the other, and tells the clients of every step. Bodies: behemoth.cpp, _attacks.cpp, reactor_behemoth.cpp
#pragma once

#include "modes/defence/controller.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/server_object.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <array>
#include <string>
#include <vector>

/// Starts it anew.
void StartTimer(TimeController& timer, float seconds);

/// As the clients know them.
enum BossAction : int {
    kBossIdle = 0,
    kBossDownAttack = 1,
    kBossMachineGun = 2,
    kBossBreastFire = 3,
    kBossWeakness = 4,
    kBossNuclearBoom = 5,
    kBossSummon = 6,
};

/// Ranges in cm, times in seconds, speeds in cm a second. The scripts name them alike for both bosses.
struct BossTuning {
    struct Gun {
        float wait, fire;  ///< how long it aims, and how long it fires
        float damage;      ///< in each second
        float radius;
        float tick;  ///< between two hits of the same player
        float cool;  ///< before the next action
    };

    float damageDecrease, weaknessRate;  ///< shares of a hit that its armour keeps off
    float downInRange, downOutRange, downInDamage, downOutDamage, downSearchRange, downMoveTime, downAngle, downCool;
    Gun machineGun;
    float gunAimSpeed, gunFireSpeed, gunSearchRange;
    Gun breastFire;
    float magmaDamage, magmaTime, breastCoolHealthy, breastCoolHurt, breastStartHealth, breastSpeed;
    float weaknessTime;
    int weakCount;  ///< attacks that it takes
};

/// What one fight changes.
struct BossFight {
    /// A player in the fire of an attack.
    struct Exposure {
        bool inside = false;
        float seconds = 0;  ///< since he was hurt last
        float damage = 0;   ///< less than a point, left over from that
    };

    int m_nEntranceStep = 0;
    LTVector m_vEntrance;
    TimeController m_StepTimer;
    TimeController m_CoolTimer;  ///< until it chooses its next action
    TimeController m_BreastFireTimer;

    int m_nAction = kBossIdle;
    int m_nStep = 0;
    int m_nAttacks = 0;  ///< since its last weakness
    bool m_bHalfDone = false;
    LTVector m_vAim;
    LTVector m_vOrigin;  ///< where it stood when the beam began
    std::array<Exposure, kMaxPlayers> m_Exposed;
};

struct BossKind {
    const char* scriptName;
    float usualArmour;      ///< where the scripts don't say it
    float entranceDepth;    ///< cm
    bool falls;             ///< it goes down with its entrance; else only the clients hear of that
    float firstBreastFire;  ///< seconds after its coming
};

class BattleShipBoss : public WithLife<AI2ServerObject, BossFight> {
public:
    explicit BattleShipBoss(const BossKind& kind) : m_Kind(kind) {}
    std::unique_ptr<AIObjectController> CreateController() override;
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    void MoveStep() override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool CompareAggro(HOBJECT present, HOBJECT other) override;  ///< he must have done half as much again
    bool IsBusy() override;                                      ///< it stands where it is
    bool IsInAction() override { return m_nAction != kBossIdle; }

protected:
    virtual void UpdateIdle(float seconds) = 0;
    virtual void UpdateAction(float seconds);

    void Begin(int action, float seconds);  ///< its first step
    void NextStep(float seconds);
    void EndAction(float coolTime);
    void EnterWeakness();
    void StartUsualAttack();  ///< the one that fits the distance
    void StartBreastFire();
    bool IsBreastFireDue() const;
    bool TakeHalfHealth();  ///< true once, when a hit has brought it there
    bool IsAboveHalf() const { return 2 * std::int64_t{m_nHealth} > m_nMaxHealth; }
    bool IsBelow(float percent) const;  ///< of its health
    bool HasTarget() const;
    void HurtPlayer(CCharacter& player, float damage) const;
    void SendWarning(int action) const;
    template <class... Values>
    void SendStep(const Values&... values) const {
        monster_skills::Send(MSG_SC_AI2MODE_BATTLESHIP_SKILLINFO, *this, m_nAction, values...);
    }

    const BossKind m_Kind;
    BossTuning m_Tuning{};

private:
    void UpdateEntrance();
    bool IsVulnerable() const;
    void UpdateWeakness();

    void StartDownAttack();
    void UpdateDownAttack();
    void DownAttackHit();
    void StartMachineGun();
    void UpdateMachineGun(float seconds);
    void TrackTarget(float speed, float seconds);
    void UpdateBreastFire(float seconds);
    void SwingBeam(float seconds);
    bool IsInBeam(const LTVector& place) const;
    void TurnOnWorstEnemy();
    template <class Test>
    void Burn(const BossTuning::Gun& gun, float perSecond, float seconds, Test&& isInside);
    void Pay(CCharacter& player, Exposure& exposure) const;
};

struct BehemothLife {
    float m_fWeaknessDelay = 0;  ///< seconds
};

/// It drops onto the deck: it is to spawn 106 m above.
class Behemoth : public WithLife<BattleShipBoss, BehemothLife> {
public:
    Behemoth();
    void LoadKindRecord() override;

private:
    void UpdateIdle(float seconds) override;
    void ChooseAction();

    float m_fWeaknessWait = 0;  ///< seconds
};

struct ReactorBehemothLife {
    TimeController m_NuclearBoomTimer;
    TimeController m_SummonTimer;
    std::vector<LTVector> m_SummonPoints;
    int m_nSummoned = 0;
    std::uint32_t m_nFreeSince = 0;  ///< 0: it is busy
    int m_nFreeHealth = 0;           ///< at that moment
};

/// The last one. It also bursts, and calls drones when the players are too slow.
class ReactorBehemoth : public WithLife<BattleShipBoss, ReactorBehemothLife> {
public:
    ReactorBehemoth();
    void LoadKindRecord() override;
    void OnUpdate(float seconds) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

private:
    void UpdateIdle(float seconds) override;
    void UpdateAction(float seconds) override;
    void ChooseAction();
    bool ArePlayersSlow() const;
    void StartNuclearBoom();
    void UpdateNuclearBoom();
    void StartSummon();
    void UpdateSummon();
    void SummonDrones();

    // Ranges in cm, times in seconds.

    float m_fBoomDamage = 0, m_fBoomRadius = 0, m_fBoomWait = 0, m_fBoomCool = 0, m_fBoomCoolHealthy = 0;
    float m_fBoomCoolHurt = 0, m_fBoomStartHealth = 0;
    int m_nSummonCount = 0, m_nSummonPoints = 0;
    float m_fSummonWait = 0, m_fSummonCool = 0, m_fSummonCoolTime = 0;
};

/// It follows its target while the boss is free, and stands still while that attacks.
class BehemothController : public AI2ObjectController {
public:
    using AI2ObjectController::AI2ObjectController;
    void BuildBehaviorTree() override;
    bool SetTarget(HOBJECT target, int kinds) override;
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override;
    bool HasAttackTarget() override;
    float GetCurrentAttackRange() const override { return 300; }  ///< up to which it comes near
};
