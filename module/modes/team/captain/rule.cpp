/*
 * Keeps the single rule object of the mode, its battle lists and the settings read from scripts.
 * FindFighter decides whether an entry stands for somebody who can play, and the questions about a
 * team's fighters rest on it. OnPostStartWorld loads times, tags and points. After that,
 * OnPlayerIn and LogOutClient bring states and lists up to date first and tell the clients
 * afterwards, while tag messages are handed on to RequestTag and AcceptTag.
 */
#include "modes/team/captain/rule.h"

#include "character/character_mgr.h"
#include "modes/team/captain/player.h"
#include "protocol/round.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr float kWatchingProtection = 30;  // seconds

/// In the order of BattleEvent.
constexpr const char* kPointNames[kBattleEvents] = {
    "Observer",           "Loser",    "Winner",       "WinningStreak", "GameWinningStreak", "Revenge", "FastWin",
    "BlockWinningStreak", "FinalWin", "TeamRoundWin", "TagAfterWin",   "TagSuccess",        "EnemyTag"};

}  // namespace

GameRule_CaptainMatch& GameRule_CaptainMatch::GetInstance() {
    // Made at the first call and kept until the program ends, so its values outlast a world unless
    // they are reset.
    static GameRule_CaptainMatch rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_CaptainMatch>() {
    return GameRule_CaptainMatch::GetInstance();
}

// ---- The battle lists

/// Whoever gets a computer player's place may still load.
CCharacter* FindFighter(const BattleEntry& entry) {
    const RespawnInfo* const record = GetRespawnRecordOfSlot(entry.m_nPlayer);
    return record && record->m_bInUse && record->m_bReady ? record->GetCharacter() : nullptr;
}

bool CaptainTeam::IsFighterAlive() const {
    const CCharacter* const fighter = FindFighter(GetFighter());
    return fighter && fighter->m_bAlive;
}

bool CaptainTeam::HasFighterLeft() const {
    // Places before m_nNext have had their turn: with 3, only indexes 3 and 4 are asked. The bound
    // is tested first because m_nNext may lie past the end, where no iterator may be formed.
    return m_nNext < kBattleListLength && std::any_of(m_List.begin() + m_nNext, m_List.end(), FindFighter);
}

int CaptainTeam::FindIndex(std::uint8_t player) const {
    // Searches from the end. Somebody at indexes 1 and 4 is found at 4, and without a match the
    // index runs down to -1.
    int index = kBattleListLength - 1;
    while (index >= 0 && m_List[static_cast<std::size_t>(index)].m_nPlayer != player) --index;
    return index;
}

void CaptainTeam::DropTagRequest() {
    m_bTagRequested = false;
    m_hTagRequester = {};
    m_TagTimer = {};
}

void CaptainTeam::RemovePlayer(int index) {
    BattleEntry& left = m_List[static_cast<std::size_t>(index)];
    // A place that has been fought from keeps its position, so m_nCurrent, m_nNext and the fights
    // already shown still fit. m_nPlayers isn't lowered either.
    if (left.m_bFought) {
        left.m_nPlayer = kPlayerHasLeft;
        return;
    }
    left = {};
    m_nPlayers = std::max(m_nPlayers - 1, 0);
    const auto waiting = std::ranges::find(m_List, false, &BattleEntry::m_bFought);
    // Moves the emptied place behind those who wait and keeps their order. If A has fought and B,
    // C and D wait, the leaving of B gives A, C, D and an empty place.
    std::stable_partition(waiting, m_List.end(), [](const BattleEntry& entry) { return entry.m_nPlayer != kNoPlayer; });
}

GameRule_CaptainMatch::Fighters GameRule_CaptainMatch::GetFighters() const {
    return {m_Teams[0].GetFighter().m_nPlayer, m_Teams[1].GetFighter().m_nPlayer};
}

// ---- The scripts

void GameRule_CaptainMatch::OnPostStartWorld() {
    // Cleared first, so that a script that can't be loaded leaves zeros and not the values of the
    // world before.
    m_fFightTime = m_fFirstBattleListTime = m_fBattleListTime = m_fTagResultTime = m_fFightResultTime = 0;
    m_nTeamTags = m_nTagAcceptTime = 0;
    m_nPoints = {};
    if (LoadScriptFile("Script/CaptainMatch/CaptainMatchRule.nut")) {
        ReadScriptValues({{"CaptainMatchPlayTime", &m_fFightTime},
                          {"CaptainMatchFirstBattleListShowTime", &m_fFirstBattleListTime},
                          {"CaptainMatchNormalBattleListShowTime", &m_fBattleListTime},
                          {"CaptainMatchTagResultShowTime", &m_fTagResultTime},
                          {"CaptainMatchNormalResultShowTime", &m_fFightResultTime},
                          {"CaptainMatchTeamTagCount", &m_nTeamTags},
                          {"CaptainMatchTagAcceptTime", &m_nTagAcceptTime}});
    }
    if (!LoadScriptFile("Script/CaptainMatch/BattlePoint.nut")) return;
    std::vector<ScriptValue> points;
    // Ties each name to its value by position, so kPointNames must follow BattleEvent: "Observer"
    // fills m_nPoints[0], which GetBattlePointValue reads for event 1.
    for (std::size_t i = 0; i < m_nPoints.size(); ++i) points.push_back({kPointNames[i], &m_nPoints[i]});
    ReadScriptValues(points);
}

// ---- Who takes part

void GameRule_CaptainMatch::SetPlayerState(CCharacter& character, CaptainState state) {
    auto* const member = dynamic_cast<CaptainMember*>(&character);
    if (!member) return;
    member->m_nState = state;
    // Computer players need no more than the state; protection, buy time and the record's marks
    // are for people.
    if (character.m_nCharacterKind == kCharacterComputer) return;
    character.StartSuperModeFor(state == kCaptainFights ? 0 : kWatchingProtection);
    RespawnInfo* const record = GetRespawnRecordOfSlot(character.tCharacterIndex);
    if (!record || state == kCaptainNone) return;
    // Also takes the mark away from a reserve who is called into a fight.
    record->m_bObserver = state == kCaptainReserve;
    if (state != kCaptainFights) return;
    // Needs g_pRoundMgr, so a person may be made a fighter only while it exists.
    StartBuyTime(*g_pRoundMgr, character.tCharacterIndex);
    record->m_bInRound = true;  // also a reserve who came after its start
    // BookDrawnRound passes over those who are marked dead or not in the round, so both marks must
    // be right for a new fighter.
    record->m_bDead = false;
}

void GameRule_CaptainMatch::OnPlayerIn(CPlayerObj* player) {
    const UserInfo* const user = player ? GetPresentUser(player->tCharacterIndex) : nullptr;
    auto* const fighter = dynamic_cast<GamePlayer_CaptainMatch*>(player);
    if (!user || !fighter) return;
    // Heals him and lets him watch; the state that follows gives him his protection and, for a
    // reserve, the observer mark.
    player->Respawn(false, 0, -1);
    SetPlayerState(*player, user->bObserver ? kCaptainReserve : kCaptainWaits);
    if (player->m_hClient) {
        SendBattleSlot(MSG_SC_CAPTAIN_MATCH_BATTLE_INFO, player->m_hClient);
        SendToClient(Pack(MSG_SC_CAPTAIN_MATCH_ROUND_INFO,
                          GAMEPROTO_SC_CAPTAIN_MATCH_ROUND_INFO{.m_bFlag = GetRoomInfo()->bTagOption}),
                     player->m_hClient);
    }
    // Sent last, so that it carries his new state.
    SendSyncData();
}

void GameRule_CaptainMatch::LogOutClient(HCLIENT, std::uint8_t player) {
    // What is no slot must stop here: for kNoPlayer the loop below would find the same empty
    // places again and again.
    if (player >= kMaxPlayers) return;
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(player);
    // The request is matched by the object's handle, so the character is looked up before anything
    // is removed.
    for (std::uint8_t team = 0; team < m_Teams.size(); ++team)
        if (character && m_Teams[team].m_bTagRequested && m_Teams[team].m_hTagRequester == character->m_hObject)
            CancelTag(team);
    // Repeats because a reserve may stand in a list more than once. Each removal overwrites his
    // number in one place, so the search comes to an end.
    for (CaptainTeam& team : m_Teams)
        for (int index = team.FindIndex(player); index != -1; index = team.FindIndex(player)) team.RemovePlayer(index);
    SendBattleSlot(MSG_SC_CAPTAIN_MATCH_BATTLE_INFO, {});
    SendSyncData();
}

void GameRule_CaptainMatch::OnClientMessage(HCLIENT client, MessageReader message) {
    // The first 16 bits are the message number; numbers other than these two are ignored.
    switch (message.ReadBits(16)) {
        case MSG_CS_REQUEST_TAG: RequestTag(client); break;
        case MSG_CS_ACCEPT_TAG: AcceptTag(client); break;
    }
}
