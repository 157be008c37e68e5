/*
 * Runs the course that both bosses share, and the choices of the first one. LoadKindRecord fills
 * the tuning from scripts; after that OnUpdate plays the entrance, and then either lets an idle
 * boss choose or carries on its present action. An action is a number with a step and a step
 * timer: Begin, NextStep and EndAction are the ways through it, and the last starts the cool time
 * before the next choice. The controller at the end steers walking and targets by asking the boss
 * whether it is busy.
 */
#include "modes/defence/monsters/behemoth.h"

#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/scripted/tree_leaves.h"
#include "character/damage.h"
#include "modes/defence/monsters/common/boss_hunters.h"
#include "modes/defence/monsters/common/tree.h"
#include "modes/defence/tree_leaves.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(Behemoth);

namespace {

// The order counts, as UpdateEntrance goes from one to the next by adding one.
enum EntranceStep : int { kWaitsAbove = 0, kComesDown, kLooksAround, kHasCome };

constexpr float kEntrancePause = 2;

// `boss` ends with an underscore, so names come out as "Behemoth_DownAttackInRange" or
// "Behemoth_MachineGunWaitTime". The last number of an entry is its default, and `armour` is the
// default for the damage decrease.
void ReadBossTuning(const std::string& boss, float armour, BossTuning& tuning) {
    const auto gun = [&](const std::string& name, BossTuning::Gun& values, float fireTime, float damage, float radius) {
        ReadScriptValues({{name + "WaitTime", &values.wait, 1},
                          {name + "FireTime", &values.fire, fireTime},
                          {name + "Damage", &values.damage, damage},
                          {name + "Radius", &values.radius, radius, kCentimetres},
                          {name + "GlobalCool", &values.cool, 4},
                          {name + "DamageTick ", &values.tick, 0.5}});  // with the blank, as scripts have it
    };
    const std::string down = boss + "DownAttack", machineGun = boss + "MachineGun", breastFire = boss + "BreastFire";
    ReadScriptValues({{boss + "DamageDecrease", &tuning.damageDecrease, armour},
                      {down + "InRange", &tuning.downInRange, 1, kCentimetres},
                      {down + "OutRange", &tuning.downOutRange, 2.5, kCentimetres},
                      {down + "InDamage", &tuning.downInDamage, 40},
                      {down + "OutDamage", &tuning.downOutDamage, 15},
                      {down + "SearchRange", &tuning.downSearchRange, 4, kCentimetres},
                      {down + "MoveTime", &tuning.downMoveTime, 2},
                      {down + "Angle", &tuning.downAngle, 90},
                      {down + "GlobalCool", &tuning.downCool, 4}});
    gun(machineGun, tuning.machineGun, 4, 10, 0.5f);
    ReadScriptValues({{machineGun + "AimMoveSpeed", &tuning.gunAimSpeed, 1000},
                      {machineGun + "FireMoveSpeed", &tuning.gunFireSpeed, 800},
                      {machineGun + "SearchRange", &tuning.gunSearchRange, 10, kCentimetres}});
    gun(breastFire, tuning.breastFire, 8, 50, 2);
    ReadScriptValues({{breastFire + "MagmaDamage", &tuning.magmaDamage, 10},
                      {breastFire + "MagmaTime", &tuning.magmaTime, 5},
                      {breastFire + "CoolTimeU", &tuning.breastCoolHealthy, 20},
                      {breastFire + "CoolTimeD", &tuning.breastCoolHurt, 10},
                      {breastFire + "StartHP", &tuning.breastStartHealth, 70},
                      {breastFire + "MoveSpeed", &tuning.breastSpeed, 200},
                      {boss + "WeaknessRate", &tuning.weaknessRate, 0},
                      {boss + "WeaknessTime", &tuning.weaknessTime, 5},
                      {boss + "WeakCount", &tuning.weakCount, 5}});
}

void SendEntrance(MessageNumber number, const BattleShipBoss& boss) {
    MessageWriter message = Pack(number);
    monster_skills::Write(message, boss.GetAIIndex());
    monster_skills::Write(message, boss.m_vEntrance);
    SendToClient(message, {});
}

}  // namespace

void StartTimer(TimeController& timer, float seconds) {
    // Clears what the last run left, such as its done flag, before the new time starts.
    timer = {};
    timer.Start(ToMilliseconds(seconds));
}

std::unique_ptr<AIObjectController> BattleShipBoss::CreateController() {
    return std::make_unique<BehemothController>(this);
}

void BattleShipBoss::LoadKindRecord() {
    const std::string name = std::string(m_Kind.scriptName) + "_";
    // The base class goes first and the grade scale last, so that the scale works on the values
    // read here.
    WithLife::LoadKindRecord();
    ReadScriptValues({{name + "HP", &m_nHP, 50000},
                      {name + "MoveSpeed", &m_fMoveSpeed, 500},
                      {name + "Fuel", &m_nFuel, 5},
                      {name + "SearchCharacterRange", &m_fSearchRange, 10, kCentimetres}});
    m_nCoreDamage = 0;
    ReadBossTuning(name, m_Kind.usualArmour, m_Tuning);
    StartTimer(m_BreastFireTimer, m_Kind.firstBreastFire);
    ApplyGradeScale();
}

// --- Its course

void BattleShipBoss::OnUpdate(float seconds) {
    if (!m_bAlive) return;
    const auto updateTimers = [this] {
        for (TimeController* const timer : {&m_StepTimer, &m_CoolTimer, &m_BreastFireTimer})
            timer->Update(g_pServer->Milliseconds());
    };
    if (m_nEntranceStep != kHasCome) {
        updateTimers();
        return UpdateEntrance();
    }
    // An action can end this life. The guard is taken before it and asked afterwards, so that the
    // timers are left alone if the life is no longer the same.
    const SameLife sameLife(*this);
    if (m_nAction == kBossIdle)
        UpdateIdle(seconds);
    else
        UpdateAction(seconds);
    if (sameLife) updateTimers();  // a step takes its full time
}

// A step that breaks out of the switch moves on to the next; one that returns is repeated at the
// next update. The start position is stored first, because the way down is measured from it.
void BattleShipBoss::UpdateEntrance() {
    constexpr float kComingTime = 1;
    switch (m_nEntranceStep) {
        case kWaitsAbove:
            m_vEntrance = GetEnginePosition(*this);
            StartTimer(m_StepTimer, kComingTime);
            SendEntrance(MSG_SC_AI2MODE_BATTLESHIP_BOSS_OPENING, *this);
            break;
        case kComesDown: {
            // Measured from the start each time, so errors don't add up: with a depth of 10600 and
            // a timer value of 0.5 the boss is 5300 below its start.
            const LTVector place = m_vEntrance - LTVector{0, m_Kind.entranceDepth * m_StepTimer.m_fValue, 0};
            if (m_Kind.falls) {
                g_pServer->SetPosition(m_hObject, place);
                m_vLastPos = place;
            }
            if (!m_StepTimer.m_bDone) return;
            // From here on m_vEntrance is the place of arrival, which the closing message carries.
            // That holds for a boss that doesn't fall as well, though its object was not moved.
            m_vEntrance = place;
            if (m_pOwnerManager) m_pOwnerManager->UpdateGridCell(this);
            // The cool timer serves as the pause after the landing. It has run out when the
            // entrance ends, so the boss may choose its first action at once.
            StartTimer(m_CoolTimer, kEntrancePause);
            break;
        }
        default:
            if (!m_CoolTimer.m_bDone) return;
            SendEntrance(MSG_SC_AI2MODE_BATTLESHIP_BOSS_OPENING_END, *this);
    }
    ++m_nEntranceStep;
}

void BattleShipBoss::UpdateAction(float seconds) {
    switch (m_nAction) {
        case kBossDownAttack: return UpdateDownAttack();
        case kBossMachineGun: return UpdateMachineGun(seconds);
        case kBossBreastFire: return UpdateBreastFire(seconds);
        case kBossWeakness: return UpdateWeakness();
        default: break;
    }
}

void BattleShipBoss::Begin(int action, float seconds) {
    m_nAction = action;
    // Steps count from 1 while an action runs; 0 belongs to the idle boss.
    m_nStep = 1;
    StartTimer(m_StepTimer, seconds);
}

void BattleShipBoss::NextStep(float seconds) {
    ++m_nStep;
    StartTimer(m_StepTimer, seconds);
}

void BattleShipBoss::EndAction(float coolTime) {
    m_nAction = kBossIdle;
    m_nStep = 0;
    StartTimer(m_CoolTimer, coolTime);
}

void BattleShipBoss::MoveStep() {
    if (!IsBusy()) WithLife::MoveStep();
}

/// It goes on walking up to the stamp, and while the ground burns.
bool BattleShipBoss::IsBusy() {
    // The entrance counts as busy, which keeps MoveStep from walking the boss during it.
    if (m_nEntranceStep != kHasCome) return true;
    if (m_nAction == kBossDownAttack) return m_nStep >= 2;
    if (m_nAction == kBossBreastFire) return m_nStep < 3;
    return m_nAction != kBossIdle;
}

// The handle alone isn't enough: it can still be set when its object is gone.
bool BattleShipBoss::HasTarget() const { return m_hTarget && g_pServer->ObjectOf(m_hTarget); }

void BattleShipBoss::SendWarning(int action) const {
    // Breast fire gives 1, weakness 2, nuclear boom 3 and summon 4; the rest give 0. A new action
    // needs an entry here, or the index runs past the end.
    constexpr int kWarnings[] = {0, 0, 0, 1, 2, 3, 4};  // by action
    MessageWriter message = Pack(MSG_SC_AI2MODE_BATTLESHIP_SKILL_WARNING);
    monster_skills::Write(message, kWarnings[action]);
    SendToClient(message, {});
}

// --- How it takes hits

bool BattleShipBoss::IsBelow(float percent) const {
    // Exactly the given share is not below it: 35000 of 50000 is 70 percent, and IsBelow(70) is
    // false.
    return 100.0f * static_cast<float>(m_nHealth) / static_cast<float>(m_nMaxHealth) < percent;
}

// The flag is set only when the first test holds, so asking above half health uses nothing up.
// Exactly half counts as reached.
bool BattleShipBoss::TakeHalfHealth() { return !IsAboveHalf() && !std::exchange(m_bHalfDone, true); }

bool BattleShipBoss::IsVulnerable() const {
    // The breast fire lays the boss open only in its steps before the third.
    return m_nAction == kBossWeakness || (m_nAction == kBossBreastFire && m_nStep < 3);
}

bool BattleShipBoss::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    if (m_bAlive && !IsItsEnd(hit)) {
        AddBossHunterBonus(attacker, hit);
        // The bonus is added before the armour takes its share. With a decrease of 0.9 a hit of
        // 100 leaves 10; with a weakness rate of 0 it leaves all 100. A hit for which IsItsEnd
        // holds skips both.
        hit.m_fDamageAmount *= 1 - (IsVulnerable() ? m_Tuning.weaknessRate : m_Tuning.damageDecrease);
    }
    return WithLife::ApplyDamage(attacker, hit);
}

bool BattleShipBoss::CompareAggro(HOBJECT present, HOBJECT other) {
    constexpr double kMoreThan = 1.5;
    const auto find = [this](HOBJECT character) {
        const auto record = std::ranges::find(m_listPlayerInfo, character, &PlayerInformation::hCharacter);
        // A character without a record has done no damage.
        return record == m_listPlayerInfo.end() ? 0 : record->nDamage;
    };
    const int damage = find(present);
    // If the present target has done 100, another needs more than 150 to draw the boss away. A
    // present target with no damage is kept, whatever the other has done.
    return damage > 0 && find(other) > kMoreThan * damage;
}

void BattleShipBoss::EnterWeakness() {
    // The count starts anew here; otherwise UpdateIdle would find it full and send the boss into
    // weakness again.
    m_nAttacks = 0;
    Begin(kBossWeakness, m_Tuning.weaknessTime);
    SendSkillStart(*this, m_nAction);
    SendWarning(m_nAction);
}

// Step 1 lasts for the weakness time and step 2 one second for getting up, then a cool time of two
// seconds follows. With the default of 5 that makes 8 seconds until the next choice.
void BattleShipBoss::UpdateWeakness() {
    constexpr float kGetsUp = 1, kPause = 2;
    if (!m_StepTimer.m_bDone) return;
    if (m_nStep > 1) return EndAction(kPause);
    NextStep(kGetsUp);
    SendStep();
}

// --- The first of them

Behemoth::Behemoth()
    : WithLife(BossKind{.scriptName = "Behemoth",
                        .usualArmour = 0.9f,
                        .entranceDepth = 10600,
                        .falls = true,
                        .firstBreastFire = 50}) {
    m_strTypeName = "Behemoth";
}

void Behemoth::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadScriptValues({{"Behemoth_Weakness_StartDelayTime", &m_fWeaknessWait, 1}});
}

void Behemoth::UpdateIdle(float seconds) {
    constexpr float kBreastFireAfterWeakness = 0.1f;
    // Enough attacks lead to weakness, but only after the boss has been idle for longer than the
    // wait. This runs during the cool time, so the wait has to be shorter than that: when the cool
    // time ends first, the delay goes back to 0 and a usual action is chosen.
    if (m_nAttacks >= m_Tuning.weakCount) {
        m_fWeaknessDelay += seconds;
        if (m_fWeaknessDelay > m_fWeaknessWait) {
            m_fWeaknessDelay = 0;
            // Runs out while the boss is still weak, since the timers go on during an action.
            StartTimer(m_BreastFireTimer, kBreastFireAfterWeakness);
            return EnterWeakness();
        }
    }
    if (!m_CoolTimer.m_bDone) return;
    m_fWeaknessDelay = 0;
    ChooseAction();
}

/// The breast fire takes the place of what has just begun.
void Behemoth::ChooseAction() {
    // Reaching half health brings one breast fire whatever its timer says, and no usual attack is
    // begun.
    if (TakeHalfHealth()) return StartBreastFire();
    StartUsualAttack();
    if (IsBreastFireDue()) StartBreastFire();
}

// --- What drives them

void BehemothController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.Search();
    tree.StrikeBack();
    tree.Jump();
    // Stops the walk while an action runs. The approach to the target is a branch of its own,
    // added after this one.
    tree.While({{[this] { return m_pOwnerEx->IsInAction(); }}, tree.HasAttackTarget(false)}).Add<CallFunction>([this] {
        StopOwner();
    });
    tree.While({tree.OnGround(), tree.HasAttackTarget()}).Add<SequentialNode>().Add<AI2MoveTowardTarget>();
}

bool BehemothController::SetTarget(HOBJECT target, int kinds) {
    // Refuses any new target while the controller is busy, so the present one stays.
    return !IsBusy() && AI2ObjectController::SetTarget(target, kinds);
}

bool BehemothController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    // Damage decides only between two targets. Without a present one the usual rule applies, as
    // there is nothing to compare with.
    return present ? m_pOwnerEx->CompareAggro(present, other) : AI2ObjectController::CanChangeTarget(present, other);
}

// Only a player counts as a target to attack, and none does while the controller or the boss is
// busy.
bool BehemothController::HasAttackTarget() { return !IsBusy() && !m_pOwnerEx->IsBusy() && IsTargetPlayer(); }
