/*
 * Keeps what the rule knows of a player during a round: his character's handle, his two names and
 * his spy state. The character is looked up by handle at each use, so a record can outlast it. A
 * name goes to the clients only when Change finds a difference. SetSpyState passes the state on to
 * the quest manager, which starts a task for an active spy and hears of an exposed one.
 */
#include "modes/team/spy/user_info.h"

#include "character/character_mgr.h"
#include "protocol/spy.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

namespace Spy {

namespace {

/// Who doesn't have the bomb can't plant it, and so on.
bool IsQuestOfTeam(int kind, std::uint8_t team) {
    using namespace Quest;
    // The first list is closed to team 0 and the second to team 1; a kind in neither list is open
    // to both.
    if (IsOneOf(kind, kQuestC4UserDie, kQuestC4InstallUserDie, kQuestC4Deactivate)) return team != 0;
    if (IsOneOf(kind, kQuestC4Install, kQuestC4DeactivateUserDie)) return team != 1;
    return true;
}

}  // namespace

int GetQuestPoints(int kind) {
    if (kind < 0 || kind >= Quest::kQuestKinds) return 0;
    // Depends on the order of the kinds: those from kQuestC4UserDie on are worth 2 points, those
    // before it 1, and numbers outside the range 0.
    return kind < Quest::kQuestC4UserDie ? 1 : 2;
}

// Sends nothing; the caller has to, as OnQuestResult does with SendAIScore.
void AddPoints(CCharacter& character, int points) {
    character.m_tScore[kScoreKills] += points;
    character.m_nLifeKills += static_cast<std::uint32_t>(points);
}

SpyUserInfo::SpyUserInfo(const CCharacter& character)
    : m_hCharacter(character.m_hObject),
      m_nPlayer(character.tCharacterIndex),
      m_nTeam(GetTeamRecordOfCharacter(&character)) {}

CCharacter* SpyUserInfo::GetCharacter() const { return g_pCharacterMgr->GetCharacterByHandle(m_hCharacter); }
SpyPlayerCtrlr* SpyUserInfo::GetPlayer() const { return dynamic_cast<SpyPlayerCtrlr*>(GetCharacter()); }

bool SpyUserInfo::HasLiveCharacter() const {
    const CCharacter* const character = GetCharacter();
    return character && character->m_bAlive;
}

// ---- His names

void SpyUserInfo::SetCallName(std::string_view name, bool shown) { Change(m_CallName, name, shown); }
void SpyUserInfo::SetSubCallName(std::string_view name, bool shown) { Change(m_SubCallName, name, shown); }

void SpyUserInfo::SendCallNames(HCLIENT client) const {
    Send(m_CallName, client);
    Send(m_SubCallName, client);
}

void SpyUserInfo::Change(CallName& name, std::string_view text, bool shown) {
    constexpr std::size_t kLength = 13;
    // Cut before the comparison, as the stored text is cut too. Otherwise a name of 15 letters
    // would differ from its own stored 13 and be sent again each time.
    text = text.substr(0, kLength);
    if (name.m_strText == text && name.m_bShown == shown) return;
    name = {std::string(text), shown};
    Send(name, {});
}

void SpyUserInfo::Send(const CallName& name, HCLIENT client) const {
    // The kind of name is told by its address, so this needs a reference to the member itself; a
    // copy of m_CallName would go out as MSG_SC_THIRD_CALLNAME.
    const MessageNumber number = &name == &m_CallName ? MSG_SC_SPY_SUBCALLNAME : MSG_SC_THIRD_CALLNAME;
    SendToClient(Pack(number, GAMEPROTO_SC_SPY_SUBCALLNAME_INFO{.m_nPlayer = m_nPlayer,
                                                                .m_bShown = name.m_bShown,
                                                                .m_Name = std::string_view(name.m_strText)}),
                 client);
}

// ---- The spy

void SpyUserInfo::SetSpyState(SpyState state) {
    m_nState = state;
    auto& quests = Quest::InGameQuestManager::GetInstance();
    // Each call with Active draws and starts a task, so the state shouldn't be set again just to
    // refresh it.
    if (state == SpyState::Active) quests.StartQuest(m_hCharacter, m_nTeam, DrawQuestKind());
    if (state != SpyState::Exposed) return;
    SetSubCallName("SPY", true);
    quests.OnExposed(m_hCharacter);
}

int SpyUserInfo::DrawQuestKind() const {
    // Draws again until the kind suits the team, instead of moving on to the next one, which would
    // favour the kinds that follow a forbidden one.
    int kind = Rand() % Quest::kQuestKinds;
    while (!IsQuestOfTeam(kind, m_nTeam)) kind = Rand() % Quest::kQuestKinds;
    return kind;
}

}  // namespace Spy
