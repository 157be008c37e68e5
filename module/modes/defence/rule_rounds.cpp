// The rounds of a defence map: which deaths count, and what happens between two rounds.
#include "modes/defence/object_manager.h"
#include "modes/defence/rewards.h"
#include "modes/defence/rule.h"
#include "modes/defence/server_object.h"
#include "player/player_obj.h"
#include "protocol/ai_rounds.h"
#include "protocol/object_messages.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <array>
#include <string_view>

// --- What the level and the monsters report

void CGameRuleAI2Mode::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    // The code is read from a copy, so the base class below gets the message from its start and
    // can read the code again itself. It gets the handled codes too.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageCoreDamage: AddCoreDamage(sender, body); break;
        case kObjectMessageCoreAdded: OnDefenceCoreNotice(sender, body); break;
        case kObjectMessageWayPointAdded: m_WayPoints.Add(sender); break;
        case kObjectMessageStartPointAdded: m_StartPoints.Register(sender); break;
        default: break;
    }
    CGameRule_AIModeEx::OnRoundMgrMessage(sender, message);
}

void CGameRuleAI2Mode::OnAINoticeMessage(HOBJECT sender, MessageReader message) {
    const std::uint32_t code = MessageReader(message).ReadBits(32);
    if (AI2ServerObjectManager* const monsters = GetMonsters())
        monsters->NotifyTargetLost(sender, static_cast<int>(code));
    if (code == kNoticeSwitchOff)  // a tower has done its work: now somebody can pay for it again
        g_pServer->SendToObject(Pack(kNoticeSwitchOff), {}, sender);
    CGameRule_AIModeEx::OnAINoticeMessage(sender, message);
}

// While RemoveAllMonsters runs no death counts, or clearing the level would raise the progress and
// could end the round.
bool CGameRuleAI2Mode::CountsAsKill(AI2ServerObject& monster) { return !m_bRemovingAll && monster.CountsForRule(); }

/// It runs inside a hit, often inside another monster's blast: the round ends with the next update.
void CGameRuleAI2Mode::OnAIDeathMessage(HOBJECT sender, MessageReader message) {
    auto* const monster = FindObject<AI2ServerObject>(sender);
    if (!monster || !CountsAsKill(*monster)) return;
    const auto death = Unpack<MonsterDiedMessage>(message);
    ++m_nProgress;
    // A monster that died at the finish still counts towards the goal, but brings no farming kill.
    if (!death.m_bAtFinish) OfferFarmingKill(death.m_hKiller);
    if (m_nProgress >= m_nGoal) m_bRoundOver = true;
}

// --- From round to round

int CGameRuleAI2Mode::GetRound() const { return GetRoomInfo()->nAILevel; }

// Rounds count from 1. Any other round gives 0, which happens after the last round, when
// AdvanceLevel asks for one more than there are goals.
int CGameRuleAI2Mode::GetRoundGoal(int round) const {
    return round >= 1 && round <= static_cast<int>(m_RoundGoals.size()) ? m_RoundGoals[round - 1] : 0;
}

void CGameRuleAI2Mode::EndRoundOfMonsters() {
    m_bRoundOver = false;
    // While another game state runs, the request is dropped, not kept: the flag is already down.
    if (m_nGameState != kNoGameState) return;
    // Points and message come before AdvanceLevel, because they read the round and goal of the
    // round just finished, and AdvanceLevel replaces both.
    RoundClearPoint();
    SendLevelEnd();
    AdvanceLevel();
    // The round has already moved on. With 10 rounds, the end of round 9 gives 10 and a break, and
    // the end of round 10 gives 11 and the decision.
    if (GetRound() <= m_nMaxRound)
        QueueGameState(kStateLevelBreak);
    else
        DecideGame();
}

void CGameRuleAI2Mode::RoundClearPoint() {
    const AI2RuleKeys& keys = GetKeys();
    // Starting from 0 keeps the last round's points from being paid again if the script sets none.
    // The lower bound further down keeps a script from taking points away.
    m_nRoundClearPoints = 0;
    CallScriptFunction(keys.clearPointFunction, GetRound());
    ReadScriptValues({{keys.clearPoints, &m_nRoundClearPoints}});
    m_nRoundClearPoints = std::max(m_nRoundClearPoints, 0);
    PayRoundClearPoints();
}

void CGameRuleAI2Mode::SendLevelEnd() {
    // Kills of monsters count for the players' team.
    const int kills = g_pRoundMgr ? g_pRoundMgr->m_TeamTable.GetRoundDeaths(kPlayerTeam) : 0;
    SendToClient(Pack(MSG_SC_LEVELEND, GAMEPROTO_SC_LEVELEND{.m_nLevel = static_cast<std::uint8_t>(GetRound()),
                                                             .m_nGoal = static_cast<std::uint16_t>(m_nGoal),
                                                             .m_nKills = static_cast<std::uint16_t>(kills),
                                                             .m_nPoints = m_nRoundClearPoints}),
                 {});
}

void CGameRuleAI2Mode::AdvanceLevel() {
    // The round lives in the room info, so from this line on GetRound returns the new one
    // everywhere.
    const int round = ++GetRoomInfo()->nAILevel;
    m_nProgress = 0;
    m_nGoal = GetRoundGoal(round);
    if (m_pFarming) m_pFarming->StartLevel(round);
    TellRoundReached(round);
}

/// From the second round on the script closes some start points.
void CGameRuleAI2Mode::RoundEvent() {
    NotifyRegisteredObjects();
    if (GetRound() < 2) return;
    // The points closed for the last round open again first. Otherwise closed points would pile up
    // from round to round.
    m_StartPoints.RestoreDisabledStartPoints();
    ScirptArray closed;
    CallScriptFunction("RoundEvent_Func", GetRound(), closed);
    for (const int number : closed) m_StartPoints.DisableStartPoints(number);
}

int CGameRuleAI2Mode::GetRoundStartKindIndex(const std::string& kind) const {
    // The position in this array is the slot in the round start message, so a new order would show
    // counts under the wrong kinds.
    constexpr std::array<std::string_view, 10> kKinds = {"Stagger",    "StoneLouser",   "SparkMole",  "KaboomPot",
                                                         "AcidPot",    "EnergySpeater", "BigCrawler", "Sprinter",
                                                         "Demolisher", "Disaster"};
    const auto found = std::ranges::find(kKinds, kind);
    return found == kKinds.end() ? -1 : static_cast<int>(found - kKinds.begin());
}

void CGameRuleAI2Mode::SendRoundStart() {
    GAMEPROTO_SC_AI2ROUNDSTART start;
    start.m_nGrade = GetFarmingGrade();
    start.m_nRound = static_cast<std::uint8_t>(GetRound());
    ForEachMonsterOf(GetRound(), [&](const std::string& kind, int count) {
        const int index = GetRoundStartKindIndex(kind);
        // Kinds without a slot of their own are added up in the last one.
        std::uint8_t& shown = index < 0 ? start.m_nMonsters.back() : start.m_nMonsters[index];
        // The sum is capped before the cast: 200 and 100 more show as 255, where a plain cast
        // would leave 44.
        shown = static_cast<std::uint8_t>(std::min(shown + count, 255));
    });
    SendToClient(Pack(MSG_SC_AI2MODE_ROUNDSTART, start), {});
}

std::uint8_t CGameRuleAI2Mode::GetFarmingGrade() const {
    const float percent = m_pFarming ? m_pFarming->GetPercent() : 0;
    // The lower bounds belong to the higher grade: 4.9 percent gives 0, 5 gives 1 and 10 gives 2.
    return percent < 5 ? 0 : percent < 10 ? 1 : 2;
}
