// The core that the players defend, and what they hear of it.
#include "modes/defence/player.h"
#include "modes/defence/rule.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

// Keeps the core's damage account and reports it. Damage messages raise m_nCoreDamage, recovery
// lowers it, and after damage the sub-systems of the round manager, the clients and the core
// itself are told. Whether the match is over is asked of CheckGameOver, which compares the same
// total with m_nCoreLimit. The senders for clients write their values as plain bits in a fixed
// order, and a null client stands for all of them.
void CGameRuleAI2Mode::SendNumbers(MessageNumber number, std::initializer_list<int> values, HCLIENT client) {
    MessageWriter message = Pack(number);
    for (const int value : values) message.WriteBits(static_cast<std::uint32_t>(value), 32);
    SendToClient(message, client);
}

/// What is won stays won, whoever still gets there.
void CGameRuleAI2Mode::AddCoreDamage(HOBJECT, MessageReader message) {
    if (m_End.IsWon()) return;
    // A negative amount counts as 0, so this message can't repair the core; only RecoverCore
    // lowers the total.
    const auto damage = std::max(Unpack<CoreDamageMessage>(message).m_nDamage, 0);
    m_nCoreDamage = CappedSum(m_nCoreDamage, damage);
    NotifyCoreDamage(damage);
    if (m_hCore) SendNumbers(MSG_SC_AI2MODE_ENTERFINISHZONE, {m_nCoreDamage, m_nCoreLimit}, {});
    // CheckGameOver also answers true for a match that is already decided. Without IsPlayed before
    // it, hits after a defeat would announce the fall again.
    if (m_End.IsPlayed() && CheckGameOver()) SendCoreState(kCoreFalls);
}

void CGameRuleAI2Mode::OnDefenceCoreNotice(HOBJECT sender, MessageReader message) {
    const bool isWithdrawn = Unpack<CoreAddedMessage>(message).m_bWithdrawn;
    m_hCore = isWithdrawn ? HOBJECT{} : sender;
    // Set once and kept, even when that core is withdrawn and another takes its place in m_hCore.
    if (!isWithdrawn && !m_hFirstCore) m_hFirstCore = sender;
}

void CGameRuleAI2Mode::NotifyCoreDamage(int damage) {
    if (!g_pRoundMgr) return;
    // The notice carries this hit and the new total, so m_nCoreDamage must be raised before the
    // call.
    SubSystemsObjectMessage(
        g_pRoundMgr->m_hObject,
        Pack(CoreDamageNotice{.m_nDamage = damage, .m_nTotal = m_nCoreDamage, .m_nLimit = m_nCoreLimit}));
}

void CGameRuleAI2Mode::SendCoreState(int state) {
    if (!m_hCore || !g_pRoundMgr) return;
    g_pServer->SendToObject(Pack(CoreStateMessage{.m_nState = state}), g_pRoundMgr->m_hObject, m_hCore);
}

/// A fallen one doesn't. Clients hear of it also when it is whole: somebody has earned it.
void CGameRuleAI2Mode::RecoverCore(int amount) {
    if (amount <= 0 || IsCoreLost()) return;
    // Never below 0: with 30 damage, a recovery of 50 leaves 0. The message still carries the 50.
    m_nCoreDamage = std::max(m_nCoreDamage - amount, 0);
    SendNumbers(MSG_SC_AI2MODE_SHIPYARD_CORE_RECOVERY, {amount}, {});
}

void CGameRuleAI2Mode::RecoverPlayersHP(int amount) {
    constexpr int kShown = 10;
    ForEachPerson<CAI2PlayerController>(IsLiving, [=](CAI2PlayerController& player) {
        player.AddHealth(amount);
        player.TellHealing(kShown, kNoPlayer);
    });
}

void CGameRuleAI2Mode::SendGameScore(HCLIENT client) {
    SendNumbers(MSG_SC_AI2MODE_GAMESCORE_NOTIFY, {m_nCoreDamage, m_nCoreLimit}, client);
}

void CGameRuleAI2Mode::SendClearMonsterCount(HCLIENT client) {
    MessageWriter message = Pack(MSG_SC_AI2MODE_CLEARMONSTERCOUNT_NOTIFY);
    message.WriteBits(static_cast<std::uint32_t>(m_RoundGoals.size()), 32);
    const int current = GetRoomInfo()->nAILevel;
    for (int round = 1; round <= static_cast<int>(m_RoundGoals.size()); ++round) {
        const int goal = m_RoundGoals[round - 1];
        // Rounds behind need 0, later ones their whole goal. With goals 10, 15, 20 in round 2 and
        // 4 kills, the client gets 0, 11, 20. Kills beyond the goal don't make it negative.
        const int left = round < current ? 0 : round == current ? std::max(goal - m_nProgress, 0) : goal;
        message.WriteBits(static_cast<std::uint32_t>(left), 32);
    }
    SendToClient(message, client);
}

void CGameRuleAI2Mode::SendTimerNotice(bool ended, HCLIENT client) {
    MessageWriter message = Pack(MSG_SC_AI2MODESHIPYARD_TIMER);
    message.WriteBits(ended, 1);
    message.WriteFloat(g_pRoundMgr ? g_pRoundMgr->GetMatchTime() : 0);
    SendToClient(message, client);
}
