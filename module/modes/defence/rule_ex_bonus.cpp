// The bonus round before the last one, and what it brings the players.
#include "equipment/special_weapons.h"
#include "modes/defence/player.h"
#include "modes/defence/rule_ex.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

// Runs the one bonus round of a match on top of the ordinary round with the same number.
// ReadBonusTuning resets m_Bonus and fixes round, time and reward thresholds; BeginBonusRound then
// sets the goal, and UpdateBonusRound and AddBonusKill move time and kills on until
// IsBonusRoundOver holds. EndBonusRound queues the closing states, and FinishBonusRound sets
// m_bDone, after which this test fails and the same round number counts as an ordinary round.
// Rewards follow from HasEarned, and the attack bonus waits in m_bAttackPending until
// StartAttackBonus.
bool CGameRuleAI2ModeEx::IsBonusRoundActive() const {
    return m_Bonus.m_nRound > 0 && GetRound() == m_Bonus.m_nRound && !m_Bonus.m_bDone;
}

void CGameRuleAI2ModeEx::ReadBonusTuning() {
    m_Bonus = {};
    if (GetRound() < m_nMaxRound) m_Bonus.m_nRound = m_nMaxRound;  // not before the first round of a match
    const std::string prefix = m_Traits.scriptName + "_AI2_BonusRound";
    // The references point into the array itself, so the script fills it in the order health,
    // attack, core. SendBonusThresholds sends it in that order.
    auto& [health, attack, core] = m_Bonus.m_fThresholds;
    ReadScriptValues({{prefix + "Time", &m_Bonus.m_fTimeLeft},
                      {prefix + "LimitPercent_PlayerHPRecovery", &health},
                      {prefix + "LimitPercent_PlayerAttackStrengthen", &attack},
                      {prefix + "LimitPercent_BaseHPRecovery", &core}});
}

// --- Its course

void CGameRuleAI2ModeEx::BeginBonusRound() {
    m_nProgress = 0;
    if (g_pRoundMgr) g_pRoundMgr->m_fRoundPlayTime2 = 0;
    HoldRegisteredObjects();
    PrepareBonusRound();
    m_Bonus.m_nKills = 0;
    // The goal is copied after PrepareBonusRound, so a target set there still reaches m_nGoal and
    // the message below.
    m_nGoal = m_Bonus.m_nTarget;
    SendNumbers(MSG_SC_AI2MODESHIPYARD_BONUSROUNDSTART, {m_Bonus.m_nTarget}, {});
}

void CGameRuleAI2ModeEx::UpdateBonusRound(float seconds) {
    // The floor of 0 keeps the timer sent to clients from going negative: 0.3 seconds left and a
    // step of 0.5 give 0, which IsBonusRoundOver takes as the end.
    m_Bonus.m_fTimeLeft = std::max(m_Bonus.m_fTimeLeft - seconds, 0.0f);
}

// Time or kills end it, whichever comes first. With a goal of 0 it is over at once.
bool CGameRuleAI2ModeEx::IsBonusRoundOver() const { return m_Bonus.m_fTimeLeft <= 0 || m_nProgress >= m_nGoal; }

void CGameRuleAI2ModeEx::EndBonusRound() {
    // Further calls find the flag set and leave, so the two states are queued once until m_Bonus
    // is reset.
    if (std::exchange(m_Bonus.m_bEnding, true)) return;
    QueueGameState(kStateBonusEnd);
    QueueGameState(kStateRoundStart);
}

void CGameRuleAI2ModeEx::AddBonusKill() {
    m_Bonus.m_nKills = std::min(m_Bonus.m_nKills + 1, m_Bonus.m_nTarget);
    SendBonusKills({});
}

void CGameRuleAI2ModeEx::FinishBonusRound() {
    // The removal comes before the progress is reset and holds m_bRemovingAll up meanwhile, so
    // that these deaths don't pass for kills.
    RemoveAllMonsters();
    SendNumbers(MSG_SC_AI2MODESHIPYARD_BONUSROUNDEND, {m_Bonus.GetGrade()}, {});
    m_Bonus.m_bDone = true;
    m_nProgress = 0;
    m_nGoal = GetRoundGoal(GetRound());
}

// --- Its rewards

void CGameRuleAI2ModeEx::PayBonusRewards() {
    int health = 10, core = 10;
    ReadScriptValues({{"Shipyard_AI2_BonusRoundReward_PlayerHPRecovery", &health},
                      {"Shipyard_AI2_BonusRoundReward_BaseHPRecovery", &core}});
    if (m_Bonus.HasEarned(AI2BonusRound::kHealth)) RecoverPlayersHP(health);
    if (m_Bonus.HasEarned(AI2BonusRound::kAttack)) {
        // The bonus is earned here but stays switched off. Players get its numbers now, and
        // StartAttackBonus turns it on later.
        m_Bonus.m_bAttackPending = true;
        float seconds = 0, ratio = 0;
        ReadAttackBonus(seconds, ratio);
        SetAttackBonusAll(false, seconds, ratio);
    }
    if (m_Bonus.HasEarned(AI2BonusRound::kCore)) RecoverCore(core);
}

// Both the notice of the bonus and its start read their numbers here, so they agree.
void CGameRuleAI2ModeEx::ReadAttackBonus(float& seconds, float& ratio) const {
    const std::string prefix = m_Traits.scriptName + "_AI2_BonusRoundReward_PlayerAttackStrengthen";
    ReadScriptValues({{prefix + "Time", &seconds, 120}, {prefix + "Ratio", &ratio, 1.2}});
}

void CGameRuleAI2ModeEx::StartAttackBonus() {
    // Taking the flag down while testing it lets one earned bonus start once.
    if (!std::exchange(m_Bonus.m_bAttackPending, false)) return;
    float seconds = 0, ratio = 0;
    ReadAttackBonus(seconds, ratio);
    SetAttackBonusAll(true, seconds, ratio);
}

void CGameRuleAI2ModeEx::SetAttackBonusAll(bool on, float seconds, float ratio) {
    ForEachPerson<CAI2PlayerController>(
        PlaysInMatch, [=](CAI2PlayerController& player) { player.SetAttackBonus(on, seconds, ratio); });
}

// --- What a player holds in it

void CGameRuleAI2ModeEx::PrepareBonusRoundPlayer(CAI2PlayerController& player) {
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->ReleaseOwnedBy(player.tCharacterIndex, &player);
    player.RestoreSlotWeapon();
    // What the player holds is refunded before the rod is handed out, so the refund can't touch
    // the rod.
    player.m_DefenceSystem.RefundHeld(player);
    int result = 0;
    if (player.UseDefenceWeapon(kDefenceLightningRod, kShopLightningRod, result))
        player.m_DefenceSystem.GiveHeldItem(player);
}

// --- What the clients see of it

void CGameRuleAI2ModeEx::SendBonusState(HCLIENT client) {
    SendBonusTimer(client);
    SendBonusThresholds(client);
    SendBonusKills(client);
}

void CGameRuleAI2ModeEx::SendBonusTimer(HCLIENT client) {
    MessageWriter timer = Pack(MSG_SC_AI2MODESHIPYARD_BONUSTIMER);
    timer.WriteBits(1, 1);
    timer.WriteFloat(m_Bonus.m_fTimeLeft);
    SendToClient(timer, client);
}

void CGameRuleAI2ModeEx::SendBonusThresholds(HCLIENT client) {
    MessageWriter gauge = Pack(MSG_SC_AI2MODE_SHIPYARD_BONUSROUNDUI_OPEN);
    for (const float threshold : m_Bonus.m_fThresholds) gauge.WriteFloat(threshold);
    SendToClient(gauge, client);
}

void CGameRuleAI2ModeEx::SendBonusKills(HCLIENT client) {
    SendNumbers(MSG_SC_AI2MODE_SHIPYARD_BONUSROUNDUI_UPDATE, {m_Bonus.m_nKills, m_Bonus.m_nTarget}, client);
}

void CGameRuleAI2ModeEx::SendBonusCountdown(float seconds, HCLIENT client) {
    MessageWriter countdown = Pack(MSG_SC_AI2MODESHIPYARD_BONUSROUNDCOUNTDOWN);
    countdown.WriteFloat(seconds);
    SendToClient(countdown, client);
}
