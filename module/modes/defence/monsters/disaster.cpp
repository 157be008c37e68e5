/*
 * Drives a monster through a berserk phase that leads only forwards: OnUpdate takes m_eBerserk
 * from Normal to Howling once health has dropped far enough, then to Raging when the howl is over
 * and to Spent when the rage is. The controller builds its fight on the same state: it holds back
 * during the howl, and during the rage it swaps each attack it starts for the fourth one. Speed
 * and damage scale change along the way, and EndBerserk puts them back, which needs the speed that
 * StartBerserk has saved.
 */
#include "modes/defence/monsters/disaster.h"

#include "ai/scripted/tree_leaves.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "shell/class_registration.h"

REGISTER_CLASS(Disaster);
REGISTER_CLASS(DisasterWeapon);

namespace {

// Counted from 0, so this is the fourth attack of DisasterWeapon. The fight tree draws only 0, 1
// and 2, which leaves this one to the rage.
constexpr int kHeaviest = 3;

}  // namespace

/// The third attack has the values of the first one, but its interval is that of the fourth.
DisasterWeapon::DisasterWeapon()
    : ClawWeapon({.kind = "Disaster",
                  .attacks = {{.animation = "M-combo1_nano", .shown = kAnimAttack, .intervalName = "Attack_Interval1"},
                              {.animation = "M-combo2_nano", .shown = kAnimAttack2, .intervalName = "Attack_Interval2"},
                              {.animation = "M-combo1",
                               .shown = kAnimAttackStanding2,
                               .interval = 2,
                               .number = 1,
                               .intervalName = "Attack_Interval3"},
                              {.animation = "M-combo2",
                               .shown = kAnimAttackStanding,
                               .interval = 2,
                               .number = 3,
                               .intervalName = "Attack_Interval3"}},
                  .damageRange = 400,
                  .unit = 1}) {}

Disaster::Disaster() {
    m_strTypeName = "Disaster";
    m_vCenterOffset = {0, 200, 0};
}

std::unique_ptr<AIObjectController> Disaster::CreateController() { return std::make_unique<DisasterController>(this); }

void Disaster::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadKindValues("Disaster");
    // The third entry counts where the script has no value: it then begins at half its health,
    // howls for 1 second and rages for 1 second.
    ReadScriptValues({{"Disaster_SearchCharacterRange", &m_fSearchRange, 3000},
                      {"Disaster_ActiveBerserkHPRate", &m_fActiveBerserkHPRate, 0.5},
                      {"Disaster_BerserkHowlingTime", &m_fHowlingTime, 1},
                      {"Disaster_BerserkTime", &m_fBerserkTime, 1},
                      {"Disaster_BerserkSpeed", &m_fBerserkSpeed, 1000},
                      {"Disaster_BerserkDefense", &m_fBerserkDefense, 0.5}});
    ApplyGradeScale();
}

/// Grades make it no harder.
void Disaster::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    // Has to follow the base call to have the last word on the scale. EndBerserk goes back to the
    // same 1.
    m_AIData.fDamageScale = 1;
}

// --- It rages

void Disaster::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    if (!m_bAlive) return;
    switch (m_eBerserk) {
        case Berserk::Normal:
            // The casts keep the fraction: 500 of 1000 gives 0.5, which meets a rate of 0.5.
            // Whole-number division would give 0 after the first loss of health and start the howl
            // at once.
            if (static_cast<float>(m_nHealth) / static_cast<float>(m_nMaxHealth) <= m_fActiveBerserkHPRate)
                StartBerserk();
            break;
        case Berserk::Howling:
            if ((m_fBerserkTimeLeft -= seconds) <= 0) return EnterBerserk();
            // Repeated on each update of the howl. StartBerserk halts the monster just once and
            // doesn't break off an attack that is already under way.
            StopMoving();
            StopCurrentAttack();
            break;
        case Berserk::Raging:
            // A time of 0 skips the countdown altogether, so the rage has no end.
            if (m_fBerserkTime > 0 && (m_fBerserkTimeLeft -= seconds) <= 0) EndBerserk();
            break;
        case Berserk::Spent: break;
    }
}

void Disaster::StartBerserk() {
    m_eBerserk = Berserk::Howling;
    m_fBerserkTimeLeft = m_fHowlingTime;
    SendSkillStart(*this, m_fHowlingTime, m_fBerserkTime);
    // Must be saved before the next line sets the speed to 0, or EndBerserk would leave the
    // monster standing still for good.
    m_fUsualSpeed = m_fMoveSpeed;
    m_fMoveSpeed = 0;
    // Holds through the howl and the rage, since EnterBerserk changes only the speed.
    m_AIData.fDamageScale = m_fBerserkDefense;
    StopMoving();
}

void Disaster::EnterBerserk() {
    m_eBerserk = Berserk::Raging;
    m_fBerserkTimeLeft = m_fBerserkTime;
    m_fMoveSpeed = m_fBerserkSpeed;
}

void Disaster::EndBerserk() {
    m_eBerserk = Berserk::Spent;
    m_AIData.fDamageScale = 1;
    m_fMoveSpeed = m_fUsualSpeed;
}

/// No weapon has its special effects while it howls. What the match itself does to it stays as it is.
bool Disaster::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    constexpr std::uint16_t kPlainWeapon = 5;
    if (IsHowling() && attacker) {
        // The hit is changed in place, so the base class below sees the plain weapon too. The
        // amount of damage stays the same.
        hit.m_tWeaponType = kPlainWeapon;
        hit.m_eDamageType = 0;
    }
    return WithLife::ApplyDamage(attacker, hit);
}

// --- Whom it goes for, and how

Disaster& DisasterController::GetDisaster() const { return static_cast<Disaster&>(Monster()); }

bool DisasterController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    return WeaponsThenPlayersThenCore(present, other, HunterController::CanChangeTarget(present, other));
}

void DisasterController::AddFight(MonsterTree& tree) {
    // The false is the answer wanted from IsHowling: the fight needs a target and a monster that
    // doesn't howl.
    auto& fight = tree.While({tree.HasAttackTarget(), {[this] { return GetDisaster().IsHowling(); }, false}})
                      .Add<SequentialNode>();
    fight.Add<AI2MoveTowardTarget>();
    auto& attacks = fight.Add<ProbabilityNode>();
    for (const auto& [attack, weight] : {std::pair(0, 50.0), {1, 25.0}, {2, 25.0}})
        attacks.AddChild(std::make_unique<CallFunction>([this, attack] { StartDisasterAttack(attack); }), weight);
    fight.Add<BoolCondition>([this] { return IsAttacking(); }, false);
}

void DisasterController::StartDisasterAttack(int attack) {
    // The draw has been made by now. While it rages the result is dropped, so the weights of 50,
    // 25 and 25 have no say.
    StartAttack(GetDisaster().IsBerserk() ? kHeaviest : attack);
}
