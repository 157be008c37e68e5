// Every death: respawn times, lives, the team's score.

#include "character/character.h"
#include "protocol/match_notices.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/team_table.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// False when he has none left. Extra lives go first, then those of the second stock.
bool UseLife(CCharacter& character) {
    if (character.m_nExtraLife > 0) {
        --character.m_nExtraLife;
    } else if (character.m_nSecondLife > 0) {
        --character.m_nSecondLife;
    } else if (character.m_nBaseLife > 0) {
        --character.m_nBaseLife;
        // Only base lives are counted as used; extra lives and the second stock leave no trace
        // here.
        ++character.m_nBaseLivesUsed;
    } else {
        return false;
    }
    return true;
}

/// The score that a team needs. The one with the larger handicap needs less.
int GetKillGoal(std::uint8_t team, bool withHandicap) {
    const RoomInfo& room = *GetRoomInfo();
    // The handicap needs fixed starts, the room's handicap setting and team 0 or 1, as the other
    // team is read at 1 - team.
    if (!withHandicap || !room.bFixedStarts || !room.bHandicap || team > 1) return room.nGoal;
    // With equal handicaps neither team is ahead and both need the full goal.
    const bool isAhead = room.anTeamHandicap[team] > room.anTeamHandicap[1 - team];
    return isAhead ? GetHandicapGoal(room, team) : room.nGoal;
}

void SetRespawnAfterDeath(CRoundMgr& roundMgr, std::uint8_t slot, CCharacter& character) {
    const int gameType = GetGameType();
    bool respawns = RespawnsInRound(*GetRoomInfo());
    if (IsAIGameType(gameType)) {
        // In matches against monsters the revive wait is set at each death, even if a life is left
        // and the normal respawn time is used.
        roundMgr.m_RespawnInfo[slot].m_fReviveCountdown = GetReviveWait(character);
        // Tested before UseLife, so it is about the base lives from before this death. A character
        // with extra lives can still come back.
        if (gameType == kGameTypeAI3 && character.m_nBaseLife <= 0) character.SendReviveCountdown(-1, {});
        // The lives decide here, in place of the room's respawn rule read above.
        respawns = UseLife(character);
    } else if (HasTrait(gameType, kHasMutantsWhoComeBack)) {
        if (character.m_bNano) return;  // a mutant has got his time already
    } else if (IsGhostMatchVariant12()) {
        // Returns without setting a respawn time, so whatever the slot has stays in force.
        return;
    }
    SetRespawnTime(roundMgr, slot, respawns);
}

// Empties the last weapon place, except in matches against monsters, where it is kept.
void TakeBomb(std::uint8_t slot) {
    if (IsAIGameType(GetGameType())) return;
    if (UserInfo* const user = GetUserInfoSlot(slot)) user->anWeapon.back() = kNoWeapon;
}

/// A kill between teams counts for the killer's. True when it reaches the goal.
bool CountTeamKill(CRoundMgr& roundMgr, std::uint8_t victim, std::uint8_t killer, bool inNoDeathTime) {
    CRoundTeamTable& teams = roundMgr.m_TeamTable;
    const std::uint8_t team = teams.GetTeamOfPlayer(killer);
    // Kills without a killer or within a team give nothing, and so does killing oneself, since
    // both slots are then in the same team.
    if (killer == kNoPlayer || team == teams.GetTeamOfPlayer(victim)) return false;
    teams.AddRoundWin(team);
    // Spectators get no new score for kills in the no-death time, though the team's win is counted
    // all the same.
    if (!inNoDeathTime) SendTeamScoresToSpectatingServer();
    return HasDecided(roundMgr, killer, inNoDeathTime);
}

void NoteFirstKiller(CRoundMgr& roundMgr, std::uint8_t killer) {
    if (killer == kNoPlayer) return;
    roundMgr.AdvanceFirstKillState();
    // The state is 1 only after the first counted kill. The next one moves it to 2, where it
    // stays, so a later killer can't overwrite the first.
    if (roundMgr.m_nFirstKillState == 1) roundMgr.m_nFirstKiller = killer;
}

/// A training without a time has no end that would free him.
bool IsStuckInTraining(std::uint8_t slot) {
    const RoomInfo& room = *GetRoomInfo();
    return room.nGameType == kGameTypeWeaponTraining && room.nWinType != kWinByTime &&
           !GetUserInfoSlot(slot)->bComputer;
}

}  // namespace

// True when the killer's team has reached its goal in a match decided by kills. It also notes who
// made the deciding kill, so it should be asked only for a kill that has already been added to the
// score.
bool HasDecided(CRoundMgr& roundMgr, std::uint8_t killer, bool inNoDeathTime) {
    const RoomInfo& room = *GetRoomInfo();
    const std::uint8_t team = roundMgr.m_TeamTable.GetTeamOfPlayer(killer);
    if (room.nWinType != kWinByKills || !ScoresTeamKills(room)) return false;
    // The handicap counts in the no-death time, or at any time if the round time isn't fixed.
    // Otherwise the full goal of the room applies.
    if (roundMgr.m_TeamTable.GetRoundWins(team) < GetKillGoal(team, inNoDeathTime || !room.bFixedRoundTime))
        return false;
    roundMgr.m_nDecidingKiller = killer;
    return true;
}

bool ScoresTeamKills(const RoomInfo& room) {
    return IsLimitedWeaponsByKills(room) || HasTrait(room.nGameType, kScoresTeamKills);
}

float GetReviveWait(CCharacter& character) {
    float seconds = GetRoomInfo()->fReviveWait;
    // Only this game type lets the character change the room's wait, through the variable passed
    // in.
    if (GetGameType() == kGameTypeAI3) character.AdjustRespawnTime(seconds);
    return seconds;
}

// Somebody stuck in a training gets a respawn time even when the caller says that he doesn't
// respawn.
void SetRespawnTime(CRoundMgr& roundMgr, std::uint8_t slot, bool respawns) {
    if (respawns || IsStuckInTraining(slot))
        roundMgr.SetTimeToRespawn(slot, GetRoomInfo()->fRespawnTime, CRoundMgr::kRespawnTimeWithItems);
    else
        roundMgr.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
}

// Handles a death in order: respawn time and lives, bomb, score, the rule's hook, first killer.
// Without a character in the slot the first step is skipped and the rest still runs. The result
// tells whether this kill reached the goal.
bool CRoundMgr::OnPlayerDie(std::uint8_t victim, std::uint8_t killer, int damageType) {
    RespawnInfo* const record = GetRespawnInfo(victim);
    if (CCharacter* const character = record ? record->GetCharacter() : nullptr) {
        record->m_bDead = true;
        SetRespawnAfterDeath(*this, victim, *character);
        // Cleared only after the respawn is settled, so GetReviveWait and UseLife still see the
        // character marked as alive.
        character->m_bAlive = false;
    }
    TakeBomb(victim);
    // The result is kept instead of returned at once, because the hook and the first killer must
    // be served for the deciding kill, too.
    const bool isGoalReached = ScoresTeamKills(*GetRoomInfo()) && CountTeamKill(*this, victim, killer, false);
    RuleHook_OnPlayerDie(victim, m_RespawnInfo, killer, damageType);
    NoteFirstKiller(*this, killer);
    return isGoalReached;
}

// A kill that leaves the victim in play: no life is used and no respawn time set. It scores only
// in team death matches, with the handicap applied and without a notice to spectators.
bool CRoundMgr::OnNoDeathKill(std::uint8_t victim, std::uint8_t killer) {
    TakeBomb(victim);
    const bool isGoalReached = GetGameType() == kGameTypeTeamDeathMatch && CountTeamKill(*this, victim, killer, true);
    NoteFirstKiller(*this, killer);
    return isGoalReached;
}

void CRoundMgr::SetNanoRespawnTime(std::uint8_t slot, float seconds) {
    SetTimeToRespawn(slot, seconds, kRespawnTimeNano);
    // The time is stored in any case, but clients are told only of a real one, not of the marker
    // for no respawn.
    if (seconds == kNoRespawn) return;
    SendToClient(Pack(MSG_SC_NANO_RESPAWNING, GAMEPROTO_SC_NANO3_RESPAWN{.m_nPlayer = slot, .m_fSeconds = seconds}),
                 {});
}

void CRoundMgr::AdvanceFirstKillState() {
    // Stops at 2: the first kill gives 1, the second 2, and further ones change nothing. Game
    // types without the trait don't move it.
    if (HasTrait(GetGameType(), kAnnouncesFirstKill)) m_nFirstKillState = std::min(m_nFirstKillState + 1, 2);
}
