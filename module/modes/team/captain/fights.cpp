// The course of a round: the battle list is shown, two fight, their result is shown, and so on until a list is used up.

#include "character/character_mgr.h"
#include "equipment/weapon.h"
#include "modes/team/captain/player.h"
#include "modes/team/captain/rule.h"
#include "modes/team/team_wait.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

constexpr float kNoTimeLimit = -1;
constexpr float kRoundResultTime = 6;  // seconds; only the clients count them

/// People before computer players, and of them whoever has fewer points.
auto GetRank(std::uint8_t slot) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    // The cast is null for a computer player, which makes the first part true, and true sorts
    // after false. So a person with 900 points still comes before a computer player with 0.
    return std::pair(!dynamic_cast<const GamePlayer_CaptainMatch*>(character), GetBattlePoints(character));
}

}  // namespace

// ---- The start of a round

void GameRule_CaptainMatch::StartMatch() {
    PrintLog(PrintLevel::Information, "[Captain] StartMatch()");
    OnStartMatch();
    m_Result = {};
    for (std::uint8_t team = 0; team < m_Teams.size(); ++team) FillBattleList(team);
    if (g_pRoundMgr) g_pRoundMgr->StartRoundTimer(0);
    // Has to come before ShowBattleList: it sets everybody to waiting, or observers to reserve,
    // and would undo the kCaptainFights that the first two get there.
    ResetPlayersForMatch();
    // ShowBattleList sets the phase and its start but not its length, so the length is set before
    // the call. The first list has a time of its own.
    m_fPhaseTime = m_fFirstBattleListTime;
    ShowBattleList();
}

void GameRule_CaptainMatch::OnAllPlayerRespawned() { PrintLog(PrintLevel::Debug, "[Captin] OnAllPlayerRespawned()"); }

/// Five at most. Who is still on the way into the world waits for the next round.
void GameRule_CaptainMatch::FillBattleList(std::uint8_t team) {
    // Replaces the team's whole record, so that entries and indices of the last round fall back to
    // their defaults; only the tags get a value.
    CaptainTeam& list = m_Teams[team] = {.m_nTagsLeft = m_nTeamTags};
    std::vector<std::uint8_t> players;
    for (std::uint8_t slot = 0; slot < kMaxPlayers && players.size() < kBattleListLength; ++slot) {
        const UserInfo* const user = GetPresentUser(slot);
        const RespawnInfo* const record = GetRespawnRecordOfSlot(slot);
        if (user && !user->bObserver && user->nTeam == team && record && record->m_bReady && record->GetCharacter())
            players.push_back(slot);
    }
    // The stable sort keeps the shuffled order among equals: of people with 3, 1 and 3 points the
    // one with 1 comes first, and chance decides between the other two.
    Shuffle(players);
    std::ranges::stable_sort(players, {}, GetRank);
    for (std::size_t i = 0; i < players.size(); ++i) list.m_List[i].m_nPlayer = players[i];
    list.m_nPlayers = static_cast<int>(players.size());
}

void GameRule_CaptainMatch::ResetPlayersForMatch() {
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const UserInfo* const user = GetPresentUser(slot);
        CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!user || !character) continue;
        if (auto* const player = dynamic_cast<GamePlayer_CaptainMatch*>(character)) {
            player->m_bFreshRespawn = true;
            player->m_nFightWins = player->m_nRoundPoints = 0;
            player->m_nLifeKills = player->m_nLifeDamage = 0;
        }
        SetPlayerState(*character, user->bObserver ? kCaptainReserve : kCaptainWaits);
    }
}

// ---- Its phases

void GameRule_CaptainMatch::UpdateRespawn(std::span<RespawnInfo>, CRoundMgr& roundMgr, float) {
    if (!roundMgr.m_bRoundStarted || IsWaitingForTeam(roundMgr)) return;
    if (m_nPhase == CaptainPhase::Fight) {
        if (IsFightOver(roundMgr)) EndFight(roundMgr);
        return;
    }
    // Asked before the time is looked at: once a team has nobody left, the round ends at the next
    // update, without waiting for m_fPhaseTime.
    if (CheckBattleOver(m_Result.m_nRoundWinner)) return EndRound(roundMgr);
    // The start is a reading of the same clock: a phase of 5 seconds that began at 40 is over when
    // the total reaches 45.
    if (roundMgr.m_fRoundTotalTime - m_fPhaseStart < m_fPhaseTime) return;
    if (m_nPhase == CaptainPhase::BattleList) return StartFight(roundMgr);
    ReleaseAllDroppedWeapons();
    m_fPhaseTime = m_fBattleListTime;
    ShowBattleList();
}

/// Whoever has nobody left has lost. The winner stays as it is when that is true of both.
bool GameRule_CaptainMatch::CheckBattleOver(std::uint8_t& winner) const {
    const bool hasFirst = m_Teams[0].HasFighterLeft(), hasSecond = m_Teams[1].HasFighterLeft();
    if (hasFirst != hasSecond) winner = hasFirst ? 0 : 1;
    return !hasFirst || !hasSecond;
}

void GameRule_CaptainMatch::EndRound(CRoundMgr& roundMgr) { roundMgr.EndRound(m_Result); }

void GameRule_CaptainMatch::ShowBattleList() {
    m_nPhase = CaptainPhase::BattleList;
    m_fPhaseStart = g_pRoundMgr ? g_pRoundMgr->m_fRoundTotalTime : 0;
    // Only the returned answer is of use here; the winner goes into a local so that m_Result stays
    // as it is.
    std::uint8_t winner = kNoTeam;
    const bool isOver = CheckBattleOver(winner);
    for (CaptainTeam& team : m_Teams) {
        // The loop below has no bound of its own. It relies on both teams still having a fighter,
        // and could run past the end of the list otherwise.
        if (!isOver) {
            while (!FindFighter(team.m_List[static_cast<std::size_t>(team.m_nNext)])) ++team.m_nNext;  // has left
            team.GetFighter().m_nDamage = 0;
            // True when the last fighter lost, drew or has left: a loser at index 1 has moved
            // m_nNext to 2. A winner who stays doesn't get here and so keeps the health that
            // EndFight noted.
            if (team.m_nCurrent < team.m_nNext) {
                team.GetFighter().m_nHealth = 0;
                team.m_nCurrent = team.m_nNext;
            }
        }
        CCharacter* const fighter = FindFighter(team.GetFighter());
        if (!fighter) continue;
        SetPlayerState(*fighter, kCaptainFights);
        team.GetFighter().m_bFought = true;
    }
    // Needs the states set in the loop above, since they decide who comes back as a fighter and
    // who by a plain respawn.
    RespawnAllByState();
    SendSyncData();
    SendBattleSlot(MSG_SC_CAPTAIN_MATCH_NEXT_INFO, {});
}

void GameRule_CaptainMatch::RespawnAllByState() {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character) continue;
        auto* const player = dynamic_cast<GamePlayer_CaptainMatch*>(character);
        auto* const computer = dynamic_cast<GameAIObj_CaptainMatch*>(character);
        if (GetCaptainState(character) != kCaptainFights)
            character->Respawn(false, 0, -1);
        else if (player)
            player->OnCaptainRespawn();
        else if (computer)
            computer->RespawnAsFighter();
    }
}

void GameRule_CaptainMatch::OnRespawned(CCharacter* character) {
    for (CaptainTeam& team : m_Teams) {
        BattleEntry& fighter = team.GetFighter();
        if (fighter.m_nPlayer != character->tCharacterIndex || fighter.m_nHealth <= 0) continue;
        // The noted health is given back once: a winner with 37 left begins the next fight with
        // 37, and the 0 left behind makes later respawns skip him.
        character->SetHealth(std::exchange(fighter.m_nHealth, 0));
    }
}

// ---- A fight

void GameRule_CaptainMatch::StartFight(CRoundMgr& roundMgr) {
    m_nPhase = CaptainPhase::Fight;
    SendStartInfo();
    // From here the round manager's timer counts the fight, and IsFightOver reads what is left of
    // it. The other two phases are measured from m_fPhaseStart instead.
    roundMgr.RestartRoundTimer(m_fFightTime);
}

bool GameRule_CaptainMatch::IsFightOver(const CRoundMgr& roundMgr) const {
    if (!std::ranges::all_of(m_Teams, &CaptainTeam::IsFighterAlive)) return true;
    // kNoTimeLimit is -1 and would pass for a time that has run out, so it is ruled out first.
    return roundMgr.m_fRoundTimeLeft != kNoTimeLimit && roundMgr.m_fRoundTimeLeft <= 0;
}

/// When the time is over, whoever has done more damage wins, and then whoever has more health left.
std::uint8_t GameRule_CaptainMatch::DecideFight() {
    CaptainTeam &first = m_Teams[0], &second = m_Teams[1];
    const bool isFirstAlive = first.IsFighterAlive(), isSecondAlive = second.IsFighterAlive();
    if (!isFirstAlive) ++first.m_nNext;
    if (!isSecondAlive) ++second.m_nNext;
    if (!isFirstAlive || !isSecondAlive) return isSecondAlive ? 1 : 0;

    // Pairs compare their first parts, and the second ones only when those are equal: 80 damage
    // with 10 health beats 70 with 100, but loses to 80 with 20.
    const auto rate = [](const BattleEntry& fighter) { return std::pair(fighter.m_nDamage, fighter.m_nHealth); };
    const auto firstRate = rate(first.GetFighter()), secondRate = rate(second.GetFighter());
    if (firstRate == secondRate) {
        ++first.m_nNext;
        ++second.m_nNext;
        return kNoTeam;
    }
    const std::uint8_t winner = firstRate > secondRate ? 0 : 1;
    CaptainTeam& loser = m_Teams[1 - winner];
    ++loser.m_nNext;
    // Both are still alive when the time decides, so the kill and the death are counted here by
    // hand.
    ++FindFighter(m_Teams[winner].GetFighter())->m_tScore[kScoreKills];
    ++FindFighter(loser.GetFighter())->m_tScore[kScoreDeaths];
    return winner;
}

void GameRule_CaptainMatch::EndFight(CRoundMgr& roundMgr) {
    for (CaptainTeam& team : m_Teams) {
        BattleEntry& fighter = team.GetFighter();
        const CCharacter* const character = FindFighter(fighter);
        // DecideFight compares the entries, not the characters, so health and damage must be
        // copied before it is called. The health also has to outlast the winner's respawn.
        if (character) fighter.m_nHealth = character->m_nHealth;
        if (const auto* const member = dynamic_cast<const CaptainMember*>(character))
            fighter.m_nDamage = member->m_nDamageGiven;
    }
    // Taken before DecideFight moves the lists on, so that the message names the two who have just
    // fought.
    const Fighters fighters = GetFighters();
    const std::uint8_t winner = DecideFight();
    if (CheckBattleOver(m_Result.m_nRoundWinner)) {
        bool isOver = true;
        if (GetRoomInfo()->bDecideMatch) roundMgr.CheckMatchDecided(isOver, m_Result);
        m_fPhaseTime = kRoundResultTime;
        ++m_nRoundsFinished;
        // The winner sent here is the round's, while the last value tells whether the final fight
        // was a draw. Both can apply: a draw may use up one list and leave the other team a
        // fighter.
        SendFightEndInfo(kRoundDecided, m_Result.m_nRoundWinner, fighters, kNoTeam, winner == kNoTeam);
    } else {
        m_fPhaseTime = m_fFightResultTime;
        SendFightEndInfo(kFightDecided, winner, fighters, kNoTeam, winner == kNoTeam);
        for (CaptainTeam& team : m_Teams) {
            // This goes for the winner too; if he stays on, ShowBattleList makes him a fighter
            // again.
            if (CCharacter* const character = FindFighter(team.GetFighter()))
                SetPlayerState(*character, kCaptainHasFought);
            team.DropTagRequest();
        }
    }
    ShowResult(roundMgr);
}

void GameRule_CaptainMatch::ShowResult(CRoundMgr& roundMgr) {
    m_nPhase = CaptainPhase::Result;
    // The length was already chosen in EndFight; UpdateRespawn counts it from this moment.
    m_fPhaseStart = roundMgr.m_fRoundTotalTime;
}
