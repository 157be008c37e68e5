// A player comes into the match and leaves it, and every death: respawn times, lives, the team's score.
#include "ai/level/event_objects.h"
#include "character/accessory_effects.h"
#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "modes/wave/strikes/fighter_bomber.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/team_table.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Asked at a real death alone. A kill that nobody dies of goes through OnNoDeathKill, where only
// team deathmatch counts it.
bool ScoresTeamKills(const RoomInfo& room) {
    return IsLimitedWeaponsByKills(room) ||
           IsOneOf(room.nGameType, kGameTypeTeamDeathMatch, kGameTypeEscape, kGameTypeSuperSoldierTD,
                   kGameTypeBotDeathMatch, kGameTypeBotMixedMatch, kGameTypeBigHead);
}

float GetReviveWait(CCharacter& character) {
    // This is a copy, so an adjustment for one character leaves the room's own wait as it is for
    // the others.
    float seconds = GetRoomInfo()->fReviveWait;
    if (GetGameType() == kGameTypeAI3) character.AdjustRespawnTime(seconds);
    return seconds;
}

/// False when he has none left. Extra lives go first, then those of the second stock.
bool UseLife(CCharacter& character) {
    // With 1 extra life, none of the second stock and 2 base lives, the first death takes the
    // extra one, the next two take the base lives, and the fourth returns false.
    if (character.m_nExtraLife > 0) {
        --character.m_nExtraLife;
    } else if (character.m_nSecondLife > 0) {
        --character.m_nSecondLife;
    } else if (character.m_nBaseLife > 0) {
        --character.m_nBaseLife;
        // Base lives alone are counted as used. One from the other two stocks leaves this number
        // as it is.
        ++character.m_nBaseLivesUsed;
    } else {
        return false;
    }
    return true;
}

/// The score that a team needs. The one with the larger handicap needs less.
int GetKillGoal(std::uint8_t team, bool withHandicap) {
    const RoomInfo& room = *GetRoomInfo();
    // The handicaps are read at `team` and `1 - team`, so a team above 1 has to leave here with
    // the plain goal.
    if (!withHandicap || !room.bFlag2 || !room.bHandicap || team > 1) return room.nGoal;
    // With handicaps of 3 and 1, team 0 gets the goal from GetHandicapGoal and team 1 keeps nGoal.
    // With equal ones both need the full nGoal.
    const bool isAhead = room.anTeamHandicap[team] > room.anTeamHandicap[1 - team];
    return isAhead ? GetHandicapGoal(room, team) : room.nGoal;
}

/// Observers have none, so that nothing is ever booked for them.
void OpenBooks(CRoundMgr& roundMgr, CCharacter& character, int userNumber) {
    if (!PlaysInMatch(character)) return;
    // Registering resets a record that is there already, so points restored before it would be
    // wiped. That's why the resumed results come last.
    roundMgr.m_EPMgr.RegisterUser(userNumber);
    roundMgr.m_GPAwardTable.RegisterUser(userNumber);
    RestoreResumedResults(roundMgr, character);
}

void SetRespawnTime(CRoundMgr& roundMgr, std::uint8_t slot, bool respawns) {
    if (respawns)
        roundMgr.SetTimeToRespawn(slot, GetRoomInfo()->fRespawnTime, CRoundMgr::kRespawnTimeWithItems);
    else
        roundMgr.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
}

// The room's rule is only the first answer: matches against monsters replace it by whether a life
// was left. The two early returns leave the slot's respawn time as it stands.
void SetRespawnAfterDeath(CRoundMgr& roundMgr, std::uint8_t slot, CCharacter& character) {
    const int gameType = GetGameType();
    bool respawns = RespawnsInRound(*GetRoomInfo());
    if (IsAIGameType(gameType)) {
        roundMgr.m_RespawnInfo[slot].m_fReviveCountdown = GetReviveWait(character);
        // The base lives are read before UseLife takes one, so this goes out at a death that finds
        // none there, not at the one that uses up the last.
        if (gameType == kGameTypeAI3 && character.m_nBaseLife <= 0) character.SendReviveCountdown(-1, {});
        // UseLife spends a life as it answers, so this may run only once for each death.
        respawns = UseLife(character);
    } else if (IsOneOf(gameType, kGameTypeNano3, kGameTypeZeda4Expansion, kGameTypeZeda4)) {
        if (character.m_bNano) return;  // a mutant has got his time already
    } else if (IsGhostMatchVariant12()) {
        return;
    }
    SetRespawnTime(roundMgr, slot, respawns);
}

void TakeBomb(std::uint8_t slot) {
    if (IsAIGameType(GetGameType())) return;
    // The last weapon entry is emptied without a look at what it held, so the victim needn't have
    // carried anything.
    if (UserInfo* const user = GetUserInfoSlot(slot)) user->anWeapon.back() = kNoWeapon;
}

/// A kill between teams counts for the killer's. True when it reaches the goal.
bool CountTeamKill(CRoundMgr& roundMgr, std::uint8_t victim, std::uint8_t killer, bool inNoDeathTime) {
    CRoundTeamTable& teams = roundMgr.m_TeamTable;
    const std::uint8_t team = teams.GetTeamOfPlayer(killer);
    // A suicide ends here too, since killer and victim then have the same team.
    if (killer == kNoPlayer || team == teams.GetTeamOfPlayer(victim)) return false;
    if (GetGameType() == kGameTypeEscape) return false;  // there only escapes score
    teams.AddRoundWin(team);
    if (!inNoDeathTime) SendTeamScoresToSpectatingServer();
    const RoomInfo& room = *GetRoomInfo();
    // The team's score has already gone up by now. In rooms that kills don't decide, only the
    // check of the goal is left out.
    if (room.nWinType != kWinByKills) return false;
    // The handicap counts in the time without deaths, and otherwise only where the round time
    // isn't fixed. With a goal of 50, the 49th kill returns false and the 50th true. A kill beyond
    // the goal returns true again and takes over m_nDecidingKiller.
    if (teams.GetRoundWins(team) < GetKillGoal(team, inNoDeathTime || !room.bFixedRoundTime)) return false;
    roundMgr.m_nDecidingKiller = killer;
    return true;
}

// The state stops at 2, so from 0 it is 1 only after the first kill: that killer is stored, and
// those who follow at 2 are not. A death without a killer doesn't use up the first kill. Where
// AdvanceFirstKillState doesn't count, the state stays put.
void NoteFirstKiller(CRoundMgr& roundMgr, std::uint8_t killer) {
    if (killer == kNoPlayer) return;
    roundMgr.AdvanceFirstKillState();
    if (roundMgr.m_nFirstKillState == 1) roundMgr.m_nFirstKiller = killer;
}

void LeaveRule(CCharacter* character, std::uint8_t slot) {
    // The cast of a null character gives null as well, so a slot whose character is gone needs no
    // check of its own.
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (!player) return;
    RuleHook_LogOutClient(player->m_hClient, slot);
    player->ClearSkillWeaponState();
    FighterBomberManager::GetInstance().StopOwner(player->m_hObject);
}

/// What the next one there earns begins at 0.
void ForgetStopPoint(BonusLevel* bonus, std::uint8_t slot) {
    // The bonus arrays are indexed from kFirstAIModeSlot, so a slot outside the range must not get
    // as far as the subtraction.
    if (!bonus || slot < kFirstAIModeSlot || slot > kLastAIModeSlot) return;
    const std::size_t player = slot - kFirstAIModeSlot;
    bonus->m_abAtStopPoint[player] = false;
    bonus->m_afStopClock[player] = bonus->m_afStopSeconds[player] = 0;
}

/// Neither a mutant nor the human boss.
bool IsLivingHuman(const CCharacter& character) {
    return character.m_bAlive && !character.m_bNano && !character.m_bHumanBoss;
}

// RemovePlayer calls this after it has reset the leaver's record, so he isn't counted and 0 means
// that nobody is left. Records in use whose character is gone are passed over.
int CountPlayingPeople(std::span<const RespawnInfo> records) {
    int count = 0;
    for (const RespawnInfo& record : records) {
        const CCharacter* const character = record.m_bInUse ? record.GetCharacter() : nullptr;
        if (!character) continue;
        PrintLogMsg(134, character->m_nCharacterKind);
        count += character->IsPlayingPerson();
    }
    PrintLogMsg(135, count);
    return count;
}

}  // namespace

bool CRoundMgr::AddPlayer(std::uint8_t slot, CCharacter* character, std::uint8_t team, bool observer) {
    RespawnInfo* const record = GetRespawnInfo(slot);
    // Both checks stand before the first write, so false means that nothing has changed.
    if (!record || !character) return false;
    ++GetAIStatCounterA();
    record->m_hCharacter = character->m_hObject;
    record->m_bObserver = observer;
    record->m_bInUse = true;
    record->m_bReady = false;

    const int gameType = GetGameType();
    // Whatever team the caller gave, each player becomes a team of his own, so no two of them
    // share one.
    if (IsArcadeFreeForAll(gameType)) team = slot;
    if (IsAIGameType(gameType)) {
        record->m_fReviveCountdown = GetReviveWait(*character);
        record->m_nReviver = record->m_nRevived = kNoPlayer;
    }
    // In matches against monsters the first entry costs no life: UseLife is called only after a
    // death.
    SetRespawnTime(*this, slot, IsAIGameType(gameType) || RespawnsInRound(*GetRoomInfo()));
    // He starts as a dead player outside the round, with his respawn time set just above, in the
    // same state as somebody who waits after a death.
    record->m_bDead = true;
    record->m_bInRound = false;
    character->m_bAlive = false;

    PrintLogMsg(132, slot);
    PrintLogMsg(133, team);
    m_TeamTable.AssignTeam(slot, team);
    // The slot must have its entry in the room by now, as the user number is read from it.
    OpenBooks(*this, *character, GetUserInfoSlot(slot)->nUserNumber);
    m_AccessoryEffects->LoadSlot(slot);
    // This keeps the highest count so far. It doesn't fall when somebody leaves.
    m_nRoomMaxConnectUser = std::max(m_nRoomMaxConnectUser, CountPresentUsers());
    if (IsOneOf(gameType, kGameTypeTeamMatch, kGameTypeLightTeamMatch, kGameTypeSpy, kGameTypeBotTeamMatch,
                kGameTypeEscapeTeamMatch))
        character->ResetMatchRecord();
    return true;
}

// True only reports that the team's goal is reached. Nothing here ends the round, so the caller
// has to act on it.
bool CRoundMgr::OnPlayerDie(std::uint8_t victim, std::uint8_t killer, int damageType) {
    RespawnInfo* const record = GetRespawnInfo(victim);
    // Without a record or a character only this part is skipped. The kill is still scored and the
    // hook still runs.
    if (CCharacter* const character = record ? record->GetCharacter() : nullptr) {
        record->m_bDead = true;
        SetRespawnAfterDeath(*this, victim, *character);
        character->m_bAlive = false;
    }
    TakeBomb(victim);
    // CountTeamKill changes the score, so the room is asked first and the call is left out where
    // kills don't score.
    const bool isGoalReached = ScoresTeamKills(*GetRoomInfo()) && CountTeamKill(*this, victim, killer, false);
    RuleHook_OnPlayerDie(victim, m_RespawnInfo, killer, damageType);
    NoteFirstKiller(*this, killer);
    return isGoalReached;
}

// The victim lives on: his record, his respawn time and the death hook are left alone. Only the
// bomb, the score and the first killer are dealt with.
bool CRoundMgr::OnNoDeathKill(std::uint8_t victim, std::uint8_t killer) {
    TakeBomb(victim);
    const bool isGoalReached = GetGameType() == kGameTypeTeamDeathMatch && CountTeamKill(*this, victim, killer, true);
    NoteFirstKiller(*this, killer);
    return isGoalReached;
}

void CRoundMgr::SetNanoRespawnTime(std::uint8_t slot, float seconds) {
    SetTimeToRespawn(slot, seconds, kRespawnTimeNano);
    // kNoRespawn is stored but not announced, as there is no countdown to show.
    if (seconds == kNoRespawn) return;
    SendToClient(Pack(MSG_SC_NANO_RESPAWNING, GAMEPROTO_SC_NANO3_RESPAWN{.m_nPlayer = slot, .m_fSeconds = seconds}),
                 {});
}

void CRoundMgr::AdvanceFirstKillState() {
    if (IsOneOf(GetGameType(), kGameTypeTeamMatch, kGameTypeDeathMatch, kGameTypeLightTeamMatch, kGameTypeSpy,
                kGameTypeBotTeamMatch, kGameTypeEscapeTeamMatch, kGameTypeWeaponMaster))
        m_nFirstKillState = std::min(m_nFirstKillState + 1, 2);
}

bool CRoundMgr::RemovePlayer(std::uint8_t slot) {
    CCharacter* const leaver = g_pCharacterMgr->GetCharacter(slot);
    const bool isComputer = leaver && leaver->m_nCharacterKind == kCharacterComputer;
    RespawnInfo* const record = GetRespawnInfo(slot);
    // Once the next room is ordered, those whose lines close later have no place in its match.
    const bool hasPlace = GetUserCount() == 0 || (record && record->m_bInUse && PlaysInMatch(slot));
    LeaveRule(leaver, slot);
    if (record) {
        // The character has to be judged before the record is overwritten, because it is reached
        // through the record.
        const CCharacter* const character = record->GetCharacter();
        if (IsZeda4GameType(GetGameType()) && character && IsLivingHuman(*character)) m_TeamTable.StepBackStage();
        *record = {.m_bDead = true, .m_fTimeToRespawn = kNoRespawn};
        m_TeamTable.RemovePlayerFromTeam(slot);
        m_DecisionVotes.reset(slot);  // he may come back into another one
        ForgetStopPoint(m_pBonusLevel, slot);
    }
    // Computer players and those without a place in this match can't end it by leaving. The count
    // has to follow the reset of the record, or the leaver would still be in it.
    if (hasPlace && !isComputer && CountPlayingPeople(m_RespawnInfo) == 0) EndEmptyMatch();
    // This waits until his vote and his place in the team are gone, so that the check sees only
    // those who stay.
    if (m_bDecisionVote) CheckDecisionVote();
    // Slots are given out again, and the next one here would pass for the first killer.
    if (slot == m_nFirstKiller) m_nFirstKiller = kNoPlayer;
    return record != nullptr;
}

void CRoundMgr::EndEmptyMatch() {
    m_nGameEndReason = IsAIGameType(GetGameType()) ? kDecided : kTooFewPlayers;
    EndCutScene(*this);
    EndSlowMotion();
    ResetAIModeWeaponScaling();
    // The system has to be asked for before the reset below, which leaves the pointer empty.
    if (m_pAIModeSystem) FighterBomberManager::GetInstance().Clear();
    m_pAIModeSystem.reset();
    // OnGameEnd is called only when EndDecidedMatch hasn't dealt with the end itself.
    if (!EndDecidedMatch(*this)) OnGameEnd();
    RuleHook_ReleaseMatchObjects();
    m_bRoundStarted = false;
    g_pServer->SetNextUpdate(m_hObject, 0);
}
