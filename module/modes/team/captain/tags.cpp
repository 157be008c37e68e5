// A fighter may hand his place to a reserve of his team, so many times in a round.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/team/captain/player.h"
#include "modes/team/captain/rule.h"
#include "protocol/captain_match.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr float kRelievedProtection = 30;  // seconds

GamePlayer_CaptainMatch* FindSender(HCLIENT client) {
    return dynamic_cast<GamePlayer_CaptainMatch*>(g_pCharacterMgr->GetCharacterByClient(client));
}

}  // namespace

// Asks for a tag on behalf of the team's present fighter. Nothing is answered when a condition
// fails: the room allows tags, a fight runs, and the sender fights and isn't an observer.
void GameRule_CaptainMatch::RequestTag(HCLIENT client) {
    const GamePlayer_CaptainMatch* const sender = FindSender(client);
    if (!GetRoomInfo()->bTagOption || !IsFightRunning() || !sender || sender->m_nState != kCaptainFights) return;
    const UserInfo* const user = GetPresentUser(sender->tCharacterIndex);
    const std::uint8_t teamIndex = GetTeamRecordOfCharacter(sender);
    if (!user || user->bObserver || teamIndex >= m_Teams.size()) return;
    CaptainTeam& team = m_Teams[teamIndex];
    // Both teams are searched, so a request of one team also blocks the other's until it is
    // dropped. No tag is used up here: AcceptTag takes it off, so a request that runs out costs
    // nothing.
    if (team.m_nTagsLeft <= 0 || std::ranges::any_of(m_Teams, &CaptainTeam::m_bTagRequested)) return;

    team.m_TagTimer.Start(static_cast<std::uint32_t>(m_nTagAcceptTime));
    team.m_bTagRequested = true;
    team.m_hTagRequester = sender->m_hObject;
    SendToClient(
        Pack(MSG_SC_REQUEST_TAG_RESULT,
             TagRequestNotice{
                 .m_bOpen = true, .m_nTeam = teamIndex, .m_nAcceptTime = static_cast<std::uint16_t>(m_nTagAcceptTime)}),
        {});
}

// The answer has to come from an observer of the same team. He takes over the fighter's place in
// the list, and the running fight ends as a result of its own kind.
void GameRule_CaptainMatch::AcceptTag(HCLIENT client) {
    GamePlayer_CaptainMatch* const sender = FindSender(client);
    const UserInfo* const user = sender ? GetPresentUser(sender->tCharacterIndex) : nullptr;
    if (!GetRoomInfo()->bTagOption || !IsFightRunning() || !user || !user->bObserver) return;
    const std::uint8_t teamIndex = GetTeamRecordOfCharacter(sender);
    if (teamIndex >= m_Teams.size()) return;
    CaptainTeam &team = m_Teams[teamIndex], &enemies = m_Teams[1 - teamIndex];
    if (!team.m_bTagRequested || team.m_nTagsLeft <= 0) return;
    if (!team.IsFighterAlive() || !enemies.IsFighterAlive()) return;  // the fight is decided

    // Copied before the place gets its new player, because SendFightEndInfo below reports the pair
    // that fought until now.
    const Fighters fighters = GetFighters();
    // Looked up while the request still stands. He may be gone; then his points, protection and
    // change of state are skipped, but the tag goes through.
    auto* const requester = dynamic_cast<GamePlayer_CaptainMatch*>(FindCharacterById(team.m_hTagRequester));
    team.DropTagRequest();
    --team.m_nTagsLeft;
    sender->m_bTaggedIn = true;
    team.GetFighter().m_nPlayer = sender->tCharacterIndex;
    if (requester) {
        requester->AddBattlePointEvent(kBattleTagSuccess);
        requester->StartSuperModeFor(kRelievedProtection);
    }
    if (auto* const enemy =
            dynamic_cast<GamePlayer_CaptainMatch*>(g_pCharacterMgr->GetCharacter(enemies.GetFighter().m_nPlayer)))
        enemy->AddBattlePointEvent(kBattleEnemyTag);
    // Neither team moves on in its list: the tag changes who stands in the place, not which place
    // is next.
    for (CaptainTeam& one : m_Teams) one.m_nNext = one.m_nCurrent;
    SendToClient(Pack(MSG_SC_ACCEPT_TAG_RESULT, TagAcceptNotice{.m_nTeam = teamIndex}), {});

    m_fPhaseTime = m_fTagResultTime;
    // The other team is passed as the winner: if team 0 tags, that is 1 - 0 = 1.
    SendFightEndInfo(kTagAccepted, static_cast<std::uint8_t>(1 - teamIndex), fighters, teamIndex, false);
    if (requester) SetPlayerState(*requester, kCaptainReserve);
    ShowResult(*g_pRoundMgr);
}

void GameRule_CaptainMatch::CancelTag(std::uint8_t team) {
    m_Teams[team].DropTagRequest();
    SendToClient(Pack(MSG_SC_REQUEST_TAG_RESULT, TagRequestNotice{.m_nTeam = team}), {});
}

// The argument isn't needed, as the timers compare with the server's clock in milliseconds. A
// request that nobody accepts in time ends here.
void GameRule_CaptainMatch::Update(float) {
    for (std::uint8_t team = 0; team < m_Teams.size(); ++team) {
        if (!m_Teams[team].m_bTagRequested) continue;
        m_Teams[team].m_TagTimer.Update(g_pServer->Milliseconds());
        if (m_Teams[team].m_TagTimer.m_bDone) CancelTag(team);
    }
}
