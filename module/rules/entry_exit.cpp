// A player comes into the match and leaves it. With the last one the match ends.

#include "ai/level/event_objects.h"
#include "character/accessory_effects.h"
#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "modes/wave/strikes/fighter_bomber.h"
#include "player/player_obj.h"
#include "rules/ai_levels.h"
#include "rules/comeback.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"

#include <algorithm>

namespace {

/// Observers have none, so that nothing is ever booked for them.
void OpenBooks(CRoundMgr& roundMgr, CCharacter& character, int userNumber) {
    if (!PlaysInMatch(character)) return;
    roundMgr.m_EPMgr.RegisterUser(userNumber);
    roundMgr.m_GPAwardTable.RegisterUser(userNumber);
    RestoreResumedResults(roundMgr, character);
}

void LeaveRule(CCharacter* character, std::uint8_t slot) {
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (!player) return;
    RuleHook_LogOutClient(player->m_hClient, slot);
    player->ClearSkillWeaponState();
    FighterBomberManager::GetInstance().StopOwner(player->m_hObject);
}

/// What the next one there earns begins at 0.
void ForgetStopPoint(BonusLevel* bonus, std::uint8_t slot) {
    if (!bonus || slot < kFirstAIModeSlot || slot > kLastAIModeSlot) return;
    const std::size_t player = slot - kFirstAIModeSlot;
    bonus->m_abAtStopPoint[player] = false;
    bonus->m_afStopClock[player] = bonus->m_afStopSeconds[player] = 0;
}

/// Of those who leave, the last ones win.
void NoteLastSide(CRoundMgr& rounds, std::uint8_t leaver) {
    const CRoundTeamTable& teams = rounds.m_TeamTable;
    const std::uint8_t own = teams.GetTeamOfPlayer(leaver);
    std::uint8_t side = kNoTeam;
    int sides = 0;
    for (std::uint8_t team = 0; team < kMaxPlayers; ++team) {
        if (teams.GetTeamPlayerCount(team) <= (team == own ? 1 : 0)) continue;
        side = team;
        ++sides;
    }
    if (rounds.m_bGameEnded) return;
    if (sides > 0)
        rounds.m_nGameWinner = sides == 1 ? side : kNoTeam;
    else if (own != kNoTeam)
        rounds.m_nGameWinner = own;
}

/// Neither a mutant nor the human boss.
bool IsLivingHuman(const CCharacter& character) {
    return character.m_bAlive && !character.m_bNano && !character.m_bHumanBoss;
}

bool IsAnybodyElsePlaying(const CRoundMgr& rounds, int slot) {
    for (int other = 0; other < kMaxPlayers; ++other) {
        const RespawnInfo& record = rounds.m_RespawnInfo[other];
        const CCharacter* const character = record.m_bInUse ? record.GetCharacter() : nullptr;
        if (other != slot && character && character->IsPlayingPerson()) return true;
    }
    return false;
}

/// The room was ordered for more people, who still load: until the match begins, and for a while when it goes on from
/// another server. With a minimum of players nothing else would end the match if they never came.
bool IsAnybodyAwaited(const CRoundMgr& rounds, int leaver) {
    const bool waits = !rounds.m_bEverybodyReady || rounds.m_bNoForceEnd;
    if (!waits || rounds.m_bGameEnded || rounds.m_bHostExitReqSent) return false;
    if (GetUserCount() == 0 || g_pSShell->m_bStartWithMinimum) return false;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        if (slot == leaver || !PlaysInMatch(slot)) continue;
        const UserInfo& user = *GetUserInfoSlot(slot);
        if (!user.bComputer && !HasBeenHere(user.nUserNumber)) return true;
    }
    return false;
}

/// With him the match ends.
bool IsLastPlayer(const CRoundMgr& rounds, int slot) {
    return !IsAnybodyElsePlaying(rounds, slot) && !IsAnybodyAwaited(rounds, slot);
}

void LogPlayingPeople(std::span<const RespawnInfo> records) {
    int count = 0;
    for (const RespawnInfo& record : records) {
        const CCharacter* const character = record.m_bInUse ? record.GetCharacter() : nullptr;
        if (!character) continue;
        PrintLogMsg(kLogCharacterKind, character->m_nCharacterKind);
        count += character->IsPlayingPerson();
    }
    PrintLogMsg(kLogPeopleCount, count);
}

void ReportEmptyMatch(CRoundMgr& rounds) {
    if (EndDecidedMatch(rounds)) return;
    rounds.m_nGameEndReason = kTooFewPlayers;
    if (IsAIGameType(GetGameType()) && !IsVoidMatch(rounds)) rounds.m_nGameEndReason = kDecided;
    rounds.OnGameEnd();
}

}  // namespace

bool CRoundMgr::AddPlayer(std::uint8_t slot, CCharacter* character, std::uint8_t team, bool observer) {
    RespawnInfo* const record = GetRespawnInfo(slot);
    if (!record || !character) return false;
    ++GetAIStatCounterA();
    record->m_hCharacter = character->m_hObject;
    record->m_bObserver = observer;
    record->m_bInUse = true;
    record->m_bReady = false;

    const int gameType = GetGameType();
    if (IsArcadeFreeForAll(gameType)) team = slot;
    if (IsAIGameType(gameType)) {
        record->m_fReviveCountdown = GetReviveWait(*character);
        record->m_nReviver = record->m_nRevived = kNoPlayer;
    }
    SetRespawnTime(*this, slot, IsAIGameType(gameType) || RespawnsInRound(*GetRoomInfo()));
    record->m_bDead = true;
    record->m_bInRound = false;
    character->m_bAlive = false;

    PrintLogMsg(kLogCharacterIndex, slot);
    PrintLogMsg(kLogTeamIndex, team);
    m_TeamTable.AssignTeam(slot, team);
    OpenBooks(*this, *character, GetUserInfoSlot(slot)->nUserNumber);
    m_AccessoryEffects->LoadSlot(slot);
    m_nRoomMaxConnectUser = std::max(m_nRoomMaxConnectUser, CountPresentUsers());
    if (HasTeamAwards(gameType)) character->ResetMatchRecord();
    return true;
}

bool CRoundMgr::RemovePlayer(std::uint8_t slot) {
    CCharacter* const leaver = g_pCharacterMgr->GetCharacter(slot);
    const bool isComputer = leaver && leaver->m_nCharacterKind == kCharacterComputer;
    RespawnInfo* const record = GetRespawnInfo(slot);
    // Once the next room is ordered, those whose lines close later have no place in its match.
    const bool hasPlace = GetUserCount() == 0 || (record && record->m_bInUse && PlaysInMatch(slot));
    const bool isLast = hasPlace && !isComputer && IsLastPlayer(*this, slot);
    if (record && hasPlace) NoteLastSide(*this, slot);
    LeaveRule(leaver, slot);
    if (record) {
        const CCharacter* const character = record->GetCharacter();
        if (IsZeda4GameType(GetGameType()) && character && IsLivingHuman(*character)) m_TeamTable.StepBackStage();
        *record = {.m_bDead = true, .m_fTimeToRespawn = kNoRespawn};
        m_TeamTable.RemovePlayerFromTeam(slot);
        m_DecisionVotes.reset(slot);  // he may come back into another one
        ForgetStopPoint(m_pBonusLevel, slot);
    }
    LogPlayingPeople(m_RespawnInfo);
    if (isLast) {
        ReportEmptyMatch(*this);
        EndEmptyMatch();
    }
    if (g_pSShell->m_bEventHold) DecideCutScene();  // the others may only have waited for him
    if (m_bDecisionVote) CheckDecisionVote();
    // The honours aren't for whoever gets his place.
    if (slot == m_nFirstKiller) m_nFirstKiller = kNoPlayer;
    if (slot == m_nDecidingKiller) m_nDecidingKiller = kNoPlayer;
    return record != nullptr;
}

void CRoundMgr::EndEmptyMatch() {
    EndCutScene(*this);
    EndSlowMotion();
    ResetAIModeWeaponScaling();
    if (m_pAIModeSystem) FighterBomberManager::GetInstance().Clear();
    m_pAIModeSystem.reset();
    RuleHook_ReleaseMatchObjects();
    m_bRoundStarted = false;
    g_pServer->SetNextUpdate(m_hObject, 0);
}
