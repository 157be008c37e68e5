// Who takes part in the spy match, what he is called, and what he has done.

#include "character/character_mgr.h"
#include "modes/team/spy/replication.h"
#include "modes/team/spy/rule.h"
#include "protocol/object_messages.h"
#include "protocol/score_board.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"

namespace Spy {

namespace {

// Counts the characters by the team in their room info, with each team number but 0 taken as the
// second team. A player who is just logging in is included once his character exists.
int CountTeam(std::uint8_t team) {
    int count = 0;
    for (int player = 0; player < kMaxPlayers; ++player)
        count += g_pCharacterMgr->GetCharacter(player) && (GetUserInfoSlot(player)->nTeam == 0) == (team == 0);
    return count;
}

}  // namespace

// ---- The records

SpyUserInfo* GameRule_Spy::FindUser(std::uint8_t player) {
    // An index past the end gives null like an empty slot, so callers may pass a partner index
    // unchecked.
    return player < m_Users.size() && m_Users[player] ? &*m_Users[player] : nullptr;
}

SpyUserInfo* GameRule_Spy::FindUser(HOBJECT character) {
    for (auto& user : m_Users)
        if (character && user && user->m_hCharacter == character) return &*user;
    return nullptr;
}

SpyScoreInfo& GameRule_Spy::GetScore(const CCharacter& character) {
    std::optional<SpyScoreInfo>& score = m_Scores[character.tCharacterIndex];
    // The score lasts from round to round as long as the same character holds the slot; another
    // handle there starts again from zero.
    if (!score || score->m_hCharacter != character.m_hObject) score = {.m_hCharacter = character.m_hObject};
    return *score;
}

SpyUserInfo& GameRule_Spy::AddUser(const CCharacter& character) {
    GetScore(character);
    SpyUserInfo& user = m_Users[character.tCharacterIndex].emplace(character);
    // Without a SpyPlayerCtrlr, as for a computer player, the record stays regular and has no
    // disguise.
    if (const SpyPlayerCtrlr* const player = user.GetPlayer()) {
        user.m_nDisguise = player->GetPartnerIndex();
        user.SetSpyState(player->m_nSpyState);
    }
    return user;
}

void GameRule_Spy::RenewUsers() {
    m_Users = {};
    // Has to come before AddUser, which may start a task for an active spy; clearing afterwards
    // would remove the new tasks.
    Quest::InGameQuestManager::GetInstance().Clear();
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character) AddUser(*character);
}

void GameRule_Spy::OnQuestResult(HOBJECT player, int kind, Quest::Result result) {
    const SpyUserInfo* const user = FindUser(player);
    CCharacter* const character = user ? user->GetCharacter() : nullptr;
    // The kind is checked here because it indexes the counters below. A player without a record or
    // a character gets neither a count nor points.
    if (!character || kind < 0 || kind >= Quest::kQuestKinds) return;
    SpyScoreInfo& score = GetScore(*character);
    if (result == Quest::Result::Failed) ++score.m_nFailed[static_cast<std::size_t>(kind)];
    // A failed task is only counted; points and the new score are for completed ones.
    if (result != Quest::Result::Completed) return;
    ++score.m_nCompleted[static_cast<std::size_t>(kind)];
    AddPoints(*character, GetQuestPoints(kind));
    character->SendAIScore();
}

// ---- The call names

void GameRule_Spy::DealCallNames() {
    m_CallNumbers.Draw();
    std::array<int, 2> next{};
    for (auto& user : m_Users) {
        if (!user || !user->GetCharacter()) continue;
        user->SetCallName({}, false);
        user->SetSubCallName({}, false);
        // Each team has its own counter, so the first user of either team takes index 0, the
        // second index 1, and so on in slot order.
        const int number = m_CallNumbers.Get(user->m_nTeam, next[user->m_nTeam == 0 ? 0 : 1]++);
        user->SetCallName(MakeCallName(m_CallNames, user->m_nTeam, number), true);
    }
    // A second pass, because a spy copies the name of a player who may sit in a later slot and has
    // to be named first. A spy whose partner has no record carries "SPY" instead.
    for (auto& user : m_Users) {
        if (!user || !user->IsSpy()) continue;
        const SpyUserInfo* const other = FindUser(user->m_nDisguise);
        user->SetSubCallName(other ? other->GetCallName() : "SPY", true);
    }
}

// ---- Newcomers and leavers

void GameRule_Spy::LogInClient(HCLIENT client, std::uint8_t player) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(player);
    if (!character) return;
    SpyReplicationServerAgent::GetInstance().OnClientLogIn(client, *character);
    // Makes the newcomer's score before the table goes out, as SendScoreTable blanks the row of a
    // character without one.
    GetScore(*character);
    SendScoreTable(client);
    for (const auto& user : m_Users) {
        // The newcomer is brought up to date on the spies already in play; regular and computer
        // players have nothing to send here.
        const SpyPlayerCtrlr* const spy = user && user->IsSpy() ? user->GetPlayer() : nullptr;
        if (!spy) continue;
        spy->SendCharacterChange(client);
        spy->SendSpyState(client, SpyReason::None);
    }
    for (const auto& user : m_Users)
        if (user) user->SendCallNames(client);
    SendActivityInfo(client);

    if (FindUser(character->m_hObject)) return;  // known since the round's start, or he asks again
    const std::uint8_t team = GetUserInfoSlot(player)->nTeam;
    // The count includes the newcomer. After three names with indices 0 to 2, a fourth player
    // makes it 4 and gets index 4, beyond those dealt.
    const int number = m_CallNumbers.Get(team, CountTeam(team));
    SpyUserInfo& user = AddUser(*character);
    // A computer player has his record now, but gets a name only when the next round deals them.
    if (!user.GetPlayer()) return;
    user.SetCallName(MakeCallName(m_CallNames, team, number), true);
    user.SetSubCallName({}, false);
}

// Needs the character to be still in its slot, since the agent and the quest manager are told by
// character and handle. The records go before the table is sent, so that it no longer shows his
// old score.
void GameRule_Spy::LogOutClient(HCLIENT, std::uint8_t player) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(player);
    if (!character) return;
    SpyReplicationServerAgent::GetInstance().OnClientLogOut(*character);
    Quest::InGameQuestManager::GetInstance().RemovePlayer(character->m_hObject);
    m_Users[player].reset();
    m_Scores[player].reset();
    SendScoreTable({});
}

// ---- The score table

void GameRule_Spy::OnRoundMgrMessage(HOBJECT, MessageReader message) {
    if (message.ReadBits(32) == kObjectMessageScoreTable) SendScoreTable({});
}

void GameRule_Spy::SendScoreTable(HCLIENT client) const {
    GAMEPROTO_SC_ALLSCORES full;
    BuildScoreTable(full, nullptr);
    // Only the team scores, the rows and the ace user are carried over; the other fields keep
    // their defaults.
    GAMEPROTO_SC_ALLSCORES board{
        .m_nTeamScores = full.m_nTeamScores, .m_Rows = full.m_Rows, .m_nAceUser = g_pRoundMgr->m_nAceUser};
    auto row = board.m_Rows.begin();
    for (std::size_t player = 0; player < m_Scores.size() && row != board.m_Rows.end(); ++player) {
        // Rows are matched by counting, on the condition that BuildScoreTable writes one per
        // character in slot order. With characters in slots 0, 2 and 3, slot 2 owns the second
        // row, so an empty slot mustn't advance it.
        if (!g_pCharacterMgr->GetCharacter(static_cast<int>(player))) continue;
        // This also blanks a leaver's row while his character is still in the slot, because
        // LogOutClient has reset his score.
        if (!m_Scores[player]) *row = {};  // he has only just come
        ++row;
    }
    SendToClient(Pack(MSG_SC_ALLSCORES, board), client);
}

}  // namespace Spy
