/*
 * Runs the bonus stage as a row of timed states. Update adds up the time and goes to the next
 * state when the present one is over, while progress ends through EndProgress, which also serves
 * an early end. The result takes the penguin's share of health, kills the monsters and pays by
 * that share; two seconds later the penguin's own outcome follows. Starting the row and closing it
 * are left to the caller, since Update doesn't go beyond the result.
 */
#include "modes/tower_canyon/tower/bonus_stage.h"

#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "modes/tower_canyon/monsters/penguin.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/player.h"
#include "modes/tower_canyon/rule.h"
#include "protocol/message_class.h"
#include "protocol/server_app.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <utility>

namespace {

/// The server application gives them their boxes.
void RequestRandomBoxReward() {
    MessageWriter request = Pack(AppNotice::RandomBoxes);
    // Every slot takes 33 bits, filled or not, so its place in the message tells which slot it is.
    // Empty slots, computer players and those who can't earn send 0 and 0.
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        const CCharacter* const player = CanEarn(slot) ? g_pCharacterMgr->GetCharacter(slot) : nullptr;
        const bool isPerson = player && !player->IsComputerPlayer();
        request.WriteBits(isPerson ? static_cast<std::uint32_t>(player->m_nUsn) : 0, 32);
        request.WriteBits(isPerson, 1);
    }
    g_pServer->SendToServerApp(request);
}

}  // namespace

void CAI3RiveRariv_BonusStageSystem::ReadScriptValues() {
    ::ReadScriptValues({{"AI3_RiveRariv_BonusRound_ClearRoundNumber", &m_nClearRoundNumber},
                        {"AI3_RiveRariv_BonusRoundReward_RandomBox_HPRate", &m_fRandomBoxHPRate},
                        {"AI3_RiveRariv_BonusRoundReward_RecoveryHP_HPRate", &m_fRecoveryHPRate},
                        {"AI3_RiveRariv_BonusRoundTime", &m_fBonusRoundTime}});
    // The scripts give percent, the comparisons need shares: 70 becomes 0.7.
    m_fRandomBoxHPRate /= 100;
    m_fRecoveryHPRate /= 100;
}

bool CAI3RiveRariv_BonusStageSystem::IsBonusRoundLevel(int level) const {
    // Without the test for 0, a level 0 would match the value that stands for never.
    return m_eState == kNone && m_nClearRoundNumber != 0 && IsClearRoundNumber(level);
}

bool CAI3RiveRariv_BonusStageSystem::IsClearRoundNumber(int level) const { return m_nClearRoundNumber == level; }

Penguin* CAI3RiveRariv_BonusStageSystem::FindPenguin() const {
    // Looked up anew at each use, so no pointer is kept past the penguin's life. The cast turns
    // away an object of another kind under that index.
    auto* const penguin = dynamic_cast<Penguin*>(FindAIObject(m_nPenguinIndex));
    return penguin && penguin->m_bAlive ? penguin : nullptr;
}

// --- Its course

void CAI3RiveRariv_BonusStageSystem::ChangeState(State state) {
    constexpr float kDelay = 2, kOpeningTime = 3, kCountDownTime = 3;
    m_eState = state;
    m_fElapsed = 0;
    // kNone, kResult and kClose leave m_fDuration as it was, since Update doesn't read it in these
    // states.
    switch (state) {
        case kNone: break;
        case kBeforeClearDelay: m_fDuration = kDelay; break;
        case kOpen:
            m_fDuration = kOpeningTime;
            SendToClient(Pack(MSG_SC_AI3_RIVERARIV_BONUSROUND_BONUSROUNDSTART), {});
            break;
        case kCountDown: {
            m_fDuration = kCountDownTime;
            MessageWriter notice = Pack(MSG_SC_AI3_RIVERARIV_BONUSROUND_BONUSROUNDCOUNTDOWN);
            notice.WriteFloat(kCountDownTime);
            SendToClient(notice, {});
            break;
        }
        case kProgressing:
            m_fDuration = m_fBonusRoundTime;
            SendProgress(m_fBonusRoundTime, {});
            break;
        case kResult: ShowResult(); break;
        case kClose:
            SendToClient(Pack(MSG_SC_AI3_RIVERARIV_BONUSROUND_CLOSE), {});
            KillPenguin(true);
            break;
    }
}

void CAI3RiveRariv_BonusStageSystem::Update(float seconds) {
    constexpr float kOutcomeDelay = 2;
    if (!IsActive()) return;
    m_fElapsed += seconds;
    if (m_eState == kResult) {
        // Reached on each update once the delay is over; m_bPenguinOutcomeDone lets only the first
        // call through.
        if (m_fElapsed >= kOutcomeDelay) DecidePenguinOutcome();
    } else if (m_fElapsed >= m_fDuration) {
        // The states are numbered in their order, so adding 1 to kOpen, 2, gives kCountDown, 3.
        // Progress must not step on this way, or the respawn groups would stay and a later
        // EndProgress would show the result again.
        if (m_eState == kProgressing)
            EndProgress();
        else
            ChangeState(static_cast<State>(m_eState + 1));
    }
}

void CAI3RiveRariv_BonusStageSystem::EndProgress() {
    // The flag is set before the state changes, because showing the result kills monsters and a
    // death among them could lead back here.
    if (std::exchange(m_bProgressEnded, true)) return;
    ChangeState(kResult);
    if (CAI3Base_GameRule* const rule = GetAI3Rule()) rule->ClearRespawnGroups();
}

// --- Its end

void CAI3RiveRariv_BonusStageSystem::ShowResult() {
    // Life and health are taken before the monsters are killed, so the killing can't alter the
    // result.
    const Penguin* const penguin = FindPenguin();
    const bool isAlive = penguin != nullptr;
    const float share = penguin && penguin->m_nMaxHealth > 0
                            ? static_cast<float>(penguin->m_nHealth) / static_cast<float>(penguin->m_nMaxHealth)
                            : 0;
    if (AI3ServerObjectManager* const monsters = GetAI3Manager()) monsters->KillAllAIObjects(nullptr, true);
    // Being alive is asked apart from the share: a dead penguin has a share of 0, which would
    // still reach a rate of 0.
    m_bSuccess = isAlive && GiveRewards(share);
    MessageWriter notice = Pack(MSG_SC_AI3_RIVERARIV_BONUSROUND_END);
    // This bit stands for failure, hence the negation.
    notice.WriteBits(!m_bSuccess, 1);
    notice.WriteFloat(share);
    // Counts the rates reached: with 0.3 and 0.7, a share of 0.5 sends 1 and a share of 0.8 sends
    // 2.
    notice.WriteBits((share >= m_fRecoveryHPRate) + (share >= m_fRandomBoxHPRate), 32);
    notice.WriteBits(static_cast<std::uint32_t>(m_nPenguinIndex), 32);
    SendToClient(notice, {});
}

// The rates are tested one by one, so a high share can bring both rewards. Healing counts as paid
// only if it found a living person; the boxes count as soon as they are requested.
bool CAI3RiveRariv_BonusStageSystem::GiveRewards(float healthShare) {
    bool hasPaid = false;
    if (healthShare >= m_fRecoveryHPRate)
        ForEachPerson<CAI3Base_PlayerController>(IsLiving, [&](CAI3Base_PlayerController& player) {
            player.m_nHealth = player.m_nMaxHealth;
            player.TellHealing(0, kNoPlayer);
            hasPaid = true;
        });
    if (healthShare < m_fRandomBoxHPRate) return hasPaid;
    RequestRandomBoxReward();
    return true;
}

void CAI3RiveRariv_BonusStageSystem::DecidePenguinOutcome() {
    if (std::exchange(m_bPenguinOutcomeDone, true)) return;
    // After a failure a penguin that still lives is killed here, and for a dead one nothing
    // happens. After a success it stays until kClose.
    if (!m_bSuccess) return KillPenguin(false);
    if (Penguin* const penguin = FindPenguin()) penguin->StopRunning();
    MessageWriter notice = Pack(MSG_SC_AI3_RIVERARIV_BONUSROUND_PENGUIN_WIN);
    notice.WriteBits(static_cast<std::uint32_t>(m_nPenguinIndex), 32);
    SendToClient(notice, {});
}

void CAI3RiveRariv_BonusStageSystem::KillPenguin(bool removeAtOnce) {
    Penguin* const penguin = FindPenguin();
    if (!penguin) return;
    penguin->m_bKillable = true;
    // Joined with or, so a later call with false doesn't take back an earlier wish to remove the
    // corpse at once.
    penguin->m_bRemoveCorpseAtOnce |= removeAtOnce;
    penguin->StopRunning();
    penguin->Kill(0, nullptr, kDamageUnscaled, kScriptedHit);
}

// --- What the clients see of it

void CAI3RiveRariv_BonusStageSystem::SendProgress(float secondsLeft, HCLIENT client) const {
    MessageWriter notice = Pack(MSG_SC_AI3_RIVERARIV_BONUSROUND_START_PROGRESS);
    notice.WriteBits(static_cast<std::uint32_t>(m_nPenguinIndex), 32);
    notice.WriteFloat(secondsLeft);
    notice.WriteFloat(m_fRandomBoxHPRate);
    notice.WriteFloat(m_fRecoveryHPRate);
    SendToClient(notice, client);
}

void CAI3RiveRariv_BonusStageSystem::OnLogInClient(HCLIENT client) const {
    constexpr float kWorthShowing = 1;  // seconds
    const float left = m_fDuration - m_fElapsed;
    // Who comes in during progress gets the rest of the time: of 60 seconds with 45 gone, 15 are
    // sent. With one second or less left the progress is left out, but the notice below still
    // goes.
    if (m_eState == kProgressing && left > kWorthShowing) SendProgress(left, client);
    if (IsActive()) SendToClient(Pack(MSG_SC_AI3_RIVERARIV_BONUSROUND_BONUSROUNDSTART_LOGINPLAYER), client);
}
