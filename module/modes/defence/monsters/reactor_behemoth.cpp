/*
 * Plays one boss action at a time in timed steps. OnUpdate advances the two long cool-down timers
 * and notes since when the boss has been free, before the base class's update. ChooseAction picks
 * the next action once the cool timer is done; UpdateAction steps the boom and the summon here and
 * leaves other actions to the base class. Both restart their own long timer as they end.
 */
#include "modes/defence/battleship/rule.h"
#include "modes/defence/monsters/behemoth.h"
#include "modes/defence/object_manager.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>

REGISTER_CLASS(ReactorBehemoth);

namespace {

constexpr float kFirstBoom = 10, kFirstSummon = 10;  // seconds after its coming

CGameRule_AI2BattleShip* GetBattleShipRule() { return dynamic_cast<CGameRule_AI2BattleShip*>(GetGameRule()); }

}  // namespace

ReactorBehemoth::ReactorBehemoth()
    : WithLife(BossKind{.scriptName = "ReactorB",
                        .usualArmour = 0.95f,
                        .entranceDepth = 10000,
                        .falls = false,
                        .firstBreastFire = 10}) {
    m_strTypeName = "ReactorBehemoth";
}

void ReactorBehemoth::LoadKindRecord() {
    constexpr float kCorpseTime = 20;
    constexpr int kMostPoints = 100;
    WithLife::LoadKindRecord();
    ReadScriptValues({{"ReactorB_NuclearBoomDamage", &m_fBoomDamage, 60},
                      {"ReactorB_NuclearBoomRadius", &m_fBoomRadius, 2, kCentimetres},
                      {"ReactorB_NuclearBoomWaitTime", &m_fBoomWait, 2},
                      {"ReactorB_NuclearBoomGlobalCool", &m_fBoomCool, 3},
                      {"ReactorB_NuclearBoomCoolTimeU", &m_fBoomCoolHealthy, 35},
                      {"ReactorB_NuclearBoomCoolTimeD", &m_fBoomCoolHurt, 40},
                      {"ReactorB_NuclearBoomStartHP", &m_fBoomStartHealth, 70},
                      {"ReactorB_SummonCount", &m_nSummonCount, 10},
                      {"ReactorB_SummonPointCount", &m_nSummonPoints, 3},
                      {"ReactorB_SummonWaitTime", &m_fSummonWait, 3},
                      {"ReactorB_SummonGlobalCool", &m_fSummonCool, 300},
                      {"ReactorB_SummonCoolTime", &m_fSummonCoolTime, 30}});
    // No points at all is allowed: StartSummon then picks none, and SummonDrones returns before it
    // divides by their number.
    m_nSummonPoints = std::clamp(m_nSummonPoints, 0, kMostPoints);
    m_fCorpseTime = kCorpseTime;
    StartTimer(m_NuclearBoomTimer, kFirstBoom);
    StartTimer(m_SummonTimer, kFirstSummon);
}

void ReactorBehemoth::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    const auto* const monsters = dynamic_cast<const AI2ServerObjectManager*>(m_pOwnerManager);
    // Read before the base class handles the death. A boss that goes while its manager removes all
    // monsters brings no bullet time.
    const bool isRemoved = monsters && monsters->m_bRemovingAll;
    WithLife::OnDeath(killer, blow);
    if (CGameRule_AI2BattleShip* const rule = GetBattleShipRule(); rule && !isRemoved) rule->StartBulletTime();
}

// --- Its course

void ReactorBehemoth::OnUpdate(float seconds) {
    const std::uint32_t now = g_pServer->Milliseconds();
    m_NuclearBoomTimer.Update(now);
    m_SummonTimer.Update(now);
    // 0 means busy. The first update that finds it free stores the time and its health, and
    // ArePlayersSlow measures from both.
    if (IsBusy()) {
        m_nFreeSince = 0;
    } else if (m_nFreeSince == 0) {
        m_nFreeSince = now;
        m_nFreeHealth = m_nHealth;
    }
    WithLife::OnUpdate(seconds);
}

void ReactorBehemoth::UpdateIdle(float) {
    if (m_CoolTimer.m_bDone) ChooseAction();
}

void ReactorBehemoth::UpdateAction(float seconds) {
    if (m_nAction == kBossNuclearBoom) return UpdateNuclearBoom();
    if (m_nAction == kBossSummon) return UpdateSummon();
    WithLife::UpdateAction(seconds);
}

/// The last ones take the place of what has just begun.
void ReactorBehemoth::ChooseAction() {
    // The first case that holds wins. Half health and weakness come before the attacks. Slow
    // players bring the summon ahead of the boom; otherwise it waits until neither the boom nor
    // the breast fire is due.
    if (TakeHalfHealth()) return StartNuclearBoom();
    if (m_nAttacks > m_Tuning.weakCount) return EnterWeakness();
    StartUsualAttack();
    if (m_SummonTimer.m_bDone && ArePlayersSlow()) return StartSummon();
    if (m_NuclearBoomTimer.m_bDone && IsBelow(m_fBoomStartHealth)) return StartNuclearBoom();
    if (IsBreastFireDue()) return StartBreastFire();
    if (m_SummonTimer.m_bDone) StartSummon();
}

/// They have had time, and hardly hurt it.
bool ReactorBehemoth::ArePlayersSlow() const {
    constexpr std::uint32_t kPatience = 5000;  // ms
    constexpr int kExpected = 500;             // damage in each second
    const std::uint32_t time = m_nFreeSince == 0 ? 0 : g_pServer->Milliseconds() - m_nFreeSince;
    // Free for 12400 ms with 5400 health lost gives 5400 / 12 = 450, below 500, so they are slow.
    // The patience test comes first and keeps the divisor at 5 or more.
    return time > kPatience && (m_nFreeHealth - m_nHealth) / static_cast<int>(time / 1000) < kExpected;
}

// --- The nuclear boom

void ReactorBehemoth::StartNuclearBoom() {
    Begin(kBossNuclearBoom, m_fBoomWait);
    SendSkillStart(*this, m_nAction);
    SendWarning(m_nAction);
}

void ReactorBehemoth::UpdateNuclearBoom() {
    constexpr float kRecovery = 1;
    if (!m_StepTimer.m_bDone) return;
    SendStep(m_nStep + 1);
    // The first end of the timer is the boom itself; the second closes the action after one second
    // of recovery.
    if (m_nStep > 1) {
        ++m_nAttacks;
        StartTimer(m_NuclearBoomTimer, IsAboveHalf() ? m_fBoomCoolHealthy : m_fBoomCoolHurt);
        return EndAction(m_fBoomCool);
    }
    NextStep(kRecovery);
    const SameLife sameLife(*this);
    const LTVector position = GetPosition();
    // sameLife is asked again for each player, as hurting one may end this life while the loop
    // still runs.
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (sameLife && VectorDistance(player.GetPosition(), position) < m_fBoomRadius)
            HurtPlayer(player, m_fBoomDamage);
    });
}

// --- Its drones: each wave brings one to every point

void ReactorBehemoth::StartSummon() {
    constexpr int kPointTeam = 9, kFirstPoint = 111, kLastPoint = 121;
    constexpr float kWarningTime = 2;
    m_SummonPoints.clear();
    m_nSummoned = 0;
    const CGameRule_AI2BattleShip* const rule = GetBattleShipRule();
    for (int i = 0; rule && i < m_nSummonPoints; ++i)
        m_SummonPoints.push_back(
            rule->m_StartPoints.GetStartPointPosition(kPointTeam, GetRandomInt(kFirstPoint, kLastPoint)));
    Begin(kBossSummon, kWarningTime);
    SendSkillStart(*this, m_nAction, m_SummonPoints);
    SendWarning(m_nAction);
}

void ReactorBehemoth::UpdateSummon() {
    // The first step only warns. In the second, drones come for as long as the timer runs, and
    // those not made by its end are dropped.
    if (!m_StepTimer.m_bDone) {
        if (m_nStep > 1) SummonDrones();
        return;
    }
    SendStep(m_nStep + 1);
    if (m_nStep == 1) return NextStep(m_fSummonWait);
    StartTimer(m_SummonTimer, m_fSummonCoolTime);
    EndAction(m_fSummonCool);
}

void ReactorBehemoth::SummonDrones() {
    const int points = static_cast<int>(m_SummonPoints.size());
    if (points == 0) return;
    // 10 drones over 3 points make 10 / 3 + 1 = 4 waves, so 12 drones. With m_fValue at 0.5, due
    // is 0.5 * 4 + 1 = 3 and 9 of them should be there; std::min keeps it at 4 when the value
    // reaches 1.
    const int waves = m_nSummonCount / points + 1;
    const int due = std::min(static_cast<int>(m_StepTimer.m_fValue * static_cast<float>(waves)) + 1, waves);
    for (; m_nSummoned < due * points; ++m_nSummoned) {
        AI2ServerObject* const drone = GetBattleShipRule()->CreateAI2Object("BattleShipHarpoonDrone", {0, 0, 1});
        if (!drone) return;  // the next update tries again
        drone->Unpark(m_SummonPoints[static_cast<std::size_t>(m_nSummoned % points)]);
    }
}
