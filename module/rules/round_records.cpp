// The state of the round: clocks, respawn times, the vote on its end, and small counts.
#include "character/achievements.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "equipment/explosive.h"
#include "modes/wave/round_reset_lists.h"
#include "player/player_obj.h"
#include "protocol/match_course.h"
#include "protocol/server_app.h"
#include "rules/participants.h"
#include "rules/round_end_checker.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>

namespace {

constexpr int kRewardPlayersWithBots = 6;

// Takes the number of finished rounds, which equals the current number as that starts at 0: with a
// limit of 5, number 4 may still be played and 5 may not.
bool HasRoundLeft(int finishedRounds) {
    const auto limit = static_cast<std::int16_t>(GetRoomInfo()->nRoundLimit);
    return limit == -1 || finishedRounds < limit;
}

/// In the bot matches computer players don't count.
bool IsCounted(const UserInfo& user) { return !user.bComputer || !IsBotGameType(GetGameType()); }

/// To the server application.
void AnnounceStart() {
    // Uses g_pSShell without a test; SetEverybodyReady makes sure of it before the call.
    PrintLog(PrintLevel::Information, "CLTServerShell::OnAllPlayerReady()!!! ");
    g_pSShell->m_bAllPlayerReady = true;
    TellServerApp(AppNotice::MatchMayStart);
    PrintLog(PrintLevel::Information, "CLTServerShell::SendStartGameNotify()");
}

}  // namespace

bool IsRoundWinType() { return IsOneOf(GetRoomInfo()->nWinType, kWinByRounds, kWinGhostVariant11, kWinGhostVariant12); }

// Changes the value for team death matches only; in other modes the caller's seconds stay as they
// came in.
void GetModeRoundTime(float& seconds) {
    if (GetGameType() == kGameTypeTeamDeathMatch) seconds = 240.0f;
}

// --- State

bool CRoundMgr::IsRoundInProgressForRule() const { return RuleHook_FilterRoundInProgress(m_bRoundStarted); }

bool CRoundMgr::IsGameOver() const { return m_bGameEnded || !HasRoundLeft(m_iCurrentRoundNum); }

// Reads the team table, so StartRound asks only after OpenBooks has applied the pending changes of
// team.
bool CRoundMgr::CanPlayCountedRound() const {
    return HasRoundLeft(m_iCurrentRoundNum) && m_TeamTable.HasEnoughLiveTeams();
}

bool CRoundMgr::CheckRoundEnd() {
    // The end of the round waits while the explosion is still hurting people, so that the checker
    // doesn't judge a half-finished result.
    if (g_pExplosive && g_pExplosive->IsHurtingVictims()) return false;
    if (HasTrait(GetGameType(), kEndsItsRounds)) return false;  // they do it themselves
    const auto found = m_pEventChecker->m_Checkers.find(Event::EventChecker::kRoundEnd);
    // A mode without a checker, or with an empty entry, lets the round end whenever it is asked.
    if (found == m_pEventChecker->m_Checkers.end() || !found->second) return true;
    // The copy keeps the checker alive during Check(), even if its entry in the map is replaced
    // meanwhile.
    const std::shared_ptr<Event::EventCheckerBase> checker = found->second;
    return checker->Check();
}

// Returns whether the start has been announced, not whether everybody is ready.
bool CRoundMgr::SetEverybodyReady(bool ready) {
    m_bEverybodyReady = ready;
    PrintLogMsg(kLogEverybodyReady);
    if (!ready) {
        g_pServer->SetNextUpdate(m_hObject, 0);
        return false;
    }
    // Drops what is left of the pause between rounds and asks for an update almost at once, so the
    // start doesn't wait for the old schedule.
    m_fWaitTimeLeftBetweenRounds = 0;
    g_pServer->SetNextUpdate(m_hObject, 0.001f);
    // In a match that has ended the ready flag and the update above still take effect, but no
    // start is announced.
    if (m_bGameEnded || !g_pSShell) return false;
    AnnounceStart();
    return true;
}

void CRoundMgr::SetRoundEndEvent(IRoundEndEvent* event) {
    if (!event) return;
    // The old event is detached before the new one gets its owner. In this order, setting the same
    // event again also works. The old event isn't deleted here, and a null argument leaves it in
    // place.
    if (m_pRoundEndEvent) m_pRoundEndEvent->m_pOwner = nullptr;
    event->m_pOwner = this;
    event->m_Result = {};
    m_pRoundEndEvent = event;
}

// --- Clocks

void CRoundMgr::SetRoundTime(float seconds) {
    m_fRoundTimeLeft = m_fRoundTimeLimit = m_fRoundStartTime = seconds;
    m_iLastSentSecond = TruncateToInt32(seconds);
}

void CRoundMgr::StartRoundTimer(float seconds) {
    SetRoundTime(seconds);
    // Must follow SetRoundTime, which puts the length of the round into this field; from here it
    // holds the moment of the start.
    m_fRoundStartTime = g_pServer->GameTime();
}

// Despite the name, this is the match time that has passed since the given moment. A moment still
// to come is cut to the present and gives 0.
std::int16_t CRoundMgr::GetRoundTimeLeft(float since) const {
    const double played = GetMatchTime() - std::min(since, GetMatchTime());
    // Rounds to the nearest second by the first decimal: 45.6 gives 456, whose last digit 6 adds
    // one second, so the result is 46; 45.4 stays 45.
    const bool roundsUp = TruncateToInt32(played * 10) % 10 >= 5;
    return static_cast<std::int16_t>(TruncateToInt16(played) + roundsUp);
}

// --- Respawn times

void CRoundMgr::SetTimeToRespawn(std::uint8_t slot, float seconds, std::uint8_t flags) {
    RespawnInfo* const record = GetRespawnInfo(slot);
    if (!record) return;
    // kNoRespawn is a mark and not a time. A bonus applied to it would turn it into an ordinary
    // number, which AddTimeToRespawn would no longer recognise.
    if ((flags & kRespawnTimeWithItems) && seconds != kNoRespawn)
        if (const CCharacter* const character = record->GetCharacter())
            seconds = ApplyStatBonusByType(*character->m_pAchieve, kAchieveRespawnTime, seconds);
    record->m_fTimeToRespawn = seconds;
    PrintLog(PrintLevel::Information, "ONPLAYERDIE : %d %f, Normal Set\r\n", record->m_bDead, seconds);
}

void CRoundMgr::AddTimeToRespawn(std::uint8_t slot, float seconds) {
    RespawnInfo* const record = GetRespawnInfo(slot);
    // Somebody who isn't to respawn stays that way, however much time is added.
    if (record && record->m_fTimeToRespawn != kNoRespawn) record->m_fTimeToRespawn += seconds;
}

void CRoundMgr::SetRespawnSlotState(std::uint8_t reviver, std::uint8_t slot) {
    RespawnInfo* const record = GetRespawnInfo(slot);
    if (!record) return;
    record->m_nReviver = reviver;
    record->m_nRevived = slot;
}

// --- The vote on the round's end

void CRoundMgr::StartDecisionVote() {
    // A vote that is already running keeps the votes it has; only a new one starts from nothing.
    if (m_bDecisionVote) return;
    m_bDecisionVote = true;
    m_bDecisionReached = false;
    m_DecisionVotes.reset();
}

void CRoundMgr::AddDecisionVote(std::uint8_t slot) {
    if (!PlaysInMatch(slot)) return;
    // There is one bit for each slot, so voting twice counts once.
    m_DecisionVotes.set(slot);
    CheckDecisionVote();
}

void CRoundMgr::CheckDecisionVote() {
    // The voters are counted afresh on each call, so the number needed falls when somebody leaves.
    const int voters = CountPeople(PlaysInMatch, [this](const CCharacter& player) {
        return m_RespawnInfo[player.tCharacterIndex].m_bInUse;  // and isn't just leaving
    });
    // More than half is needed: 6 of 10, or 5 of 9, as 9 / 2 gives 4.
    if (static_cast<int>(m_DecisionVotes.count()) > voters / 2) m_bDecisionReached = true;
}

// --- Counts

void CRoundMgr::CountRoundEndReason(RoundEndReason reason) {
    // As an unsigned number a negative reason becomes very large, so the one comparison below
    // covers both ends of the array.
    const auto index = static_cast<std::uint32_t>(reason);
    if (index < m_anRoundEndReasons.size()) ++m_anRoundEndReasons[index];
}

int CRoundMgr::GetRoundEndReasonCount(RoundEndReason reason) const {
    const auto index = static_cast<std::uint32_t>(reason);
    return index < m_anRoundEndReasons.size() ? m_anRoundEndReasons[index] : 0;
}

int CRoundMgr::CountPresentCharacters() const {
    int count = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        count += GetCharacterInSlot(slot) && IsCounted(*GetUserInfoSlot(slot));
    return count;
}

int CRoundMgr::CountPresentUsers() const {
    int count = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo& user = *GetUserInfoSlot(slot);
        // Stricter than CountPresentCharacters: observers and slots not in use are left out.
        count += GetCharacterInSlot(slot) && user.bInUse && !user.bObserver && IsCounted(user);
    }
    return count;
}

int CRoundMgr::CountFlaggedUsers() const {
    int count = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo& user = *GetUserInfoSlot(slot);
        // What is counted are observers who have a character, without computer players.
        // HasRewardQuorum holds the number against kMaxObservers.
        count += GetCharacterInSlot(slot) && user.bObserver && !user.bComputer;
    }
    return count;
}

int CRoundMgr::CountTeamMembers(std::uint8_t team) const {
    int count = 0;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const RespawnInfo& record = m_RespawnInfo[slot];
        // Goes by the respawn records and not by the user info, so the exception that IsCounted
        // makes for bot matches doesn't apply here.
        const bool takesPart = record.m_bInUse && record.m_bInRound && !record.m_bObserver;
        count += m_TeamTable.GetTeamOfPlayer(slot) == team && takesPart && record.GetCharacter();
    }
    return count;
}

// Adds to the numbers passed in and doesn't clear them, so callers have to start with zeros.
void CRoundMgr::CountLivingByGhostFlag(int& ghosts, int& others) const {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (const CCharacter* const character = GetCharacterInSlot(slot); character && character->IsAlive())
            ++(character->m_bFuryGhost ? ghosts : others);
}

bool CRoundMgr::CountLivingSides(int& ghosts, int& others) const {
    CountLivingByGhostFlag(ghosts, others);
    // True if fewer are alive than the character manager holds, in other words if at least one
    // character isn't living.
    return ghosts >= 0 && others >= 0 && g_pCharacterMgr && ghosts + others < g_pCharacterMgr->GetCharacterCount();
}

void CRoundMgr::CountFiveKillSurvivors() {
    if (GetGameType() != kGameTypeGhostElimination) return;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        // The cast gives null both for an empty slot and for a character that isn't a CPlayerObj.
        auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot));
        if (player && player->IsAlive() && player->IsPlayingPerson() && player->m_nLifeGhostKills >= 5)
            ++player->m_nFiveKillSurvivals;
    }
}

bool CRoundMgr::HasRewardQuorum() {
    if (CountFlaggedUsers() > kMaxObservers) return false;
    // The highest number is kept, so people who leave during the round don't cost the others their
    // reward. StartRound sets it back to the present count.
    m_nRoomMaxConnectUser = std::max(m_nRoomMaxConnectUser, CountPresentUsers());
    return m_nRoomMaxConnectUser >= (IsBotGameType(GetGameType()) ? kRewardPlayersWithBots : kRewardPlayers);
}

void CRoundMgr::SetSyncValue173(int userNumber) {
    // Only a change is sent, so this may be called as often as needed.
    if (userNumber == m_nAceUser) return;
    m_nAceUser = userNumber;
    SendToClient(Pack(MSG_SC_PRESENT_ACEUSER, GAMEPROTO_SC_PRESENT_ACEUSER{.m_nUserNumber = userNumber}), {});
}

int CRoundMgr::GetRequestCount(int userNumber) const {
    // Looks the number up without the index operator, which would add an entry for everyone who is
    // asked about.
    const auto count = m_RequestCounts.find(userNumber);
    return count != m_RequestCounts.end() ? count->second : 0;
}

void CRoundMgr::AddRequestCount(int userNumber) { ++m_RequestCounts[userNumber]; }

// --- Steps for all players

void CRoundMgr::NotifyCharactersRoundEnd() {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (CCharacter* const character = GetCharacterInSlot(slot)) character->TryItemEffect15();
}

void CRoundMgr::RespawnAllOnce() {
    if (m_bAllRespawned) return;
    CRoundResetLists::GetInstance().ResetBreakables();
    CRoundResetLists::GetInstance().ResetDoors();
    ForEachPerson(IsInWorld, [this](CCharacter& player) {
        RespawnInfo& record = m_RespawnInfo[player.tCharacterIndex];
        // The record is marked as living and in the round before the character respawns, as in
        // SpawnPlayer. Unlike there, no buy time begins and no round is booked.
        record.m_bDead = false;
        record.m_bInRound = true;
        player.Respawn(false, 0, player.tCharacterIndex);
    });
    m_bAllRespawned = true;
}

void CRoundMgr::ClearPlayersTimedValue() {
    for (const RespawnInfo& record : m_RespawnInfo) {
        if (!record.m_bInUse) continue;
        if (auto* const player = dynamic_cast<CPlayerObj*>(record.GetCharacter())) player->m_fStandStillGauge = 0;
    }
}

void CRoundMgr::RunPositionChecks() {
    for (const RespawnInfo& record : m_RespawnInfo) {
        if (!record.m_bInUse) continue;
        auto* const player = dynamic_cast<CPlayerObj*>(record.GetCharacter());
        if (player && player->IsAlive() && player->IsPlayingPerson()) player->RunPositionCheck();
    }
    // Comes once for each call, after the last player's check, and also when nobody was checked.
    RuleHook_UpdateEscapePhase();
}
