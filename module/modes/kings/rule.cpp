/*
 * Sets up the Kings rule for each world and each match and passes updates on to its parts. When a
 * world starts, what belonged to the last one is dropped. Once it is running, the start points,
 * the object manager, the script settings, the cards and the air strike manager are made in that
 * order. A match gives each slot its own team and wipes what the members had gathered. It then
 * begins with the opening stage, after clearing away any practice that ran before.
 */
#include "modes/kings/rule.h"

#include "character/find_character.h"
#include "data/text_values.h"
#include "modes/kings/air_strike.h"
#include "modes/kings/map_point.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/player.h"
#include "modes/kings/points.h"
#include "modes/kings/start_points.h"
#include "protocol/sender_notices.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <string>

namespace {

/// Whoever has no place stays where he is.
void ReportMissingPoints(std::vector<int> points) {
    // A negative number means that no place was set, so it isn't reported. From -1, 4 and 7 in a
    // level that has only 4, just 7 is left.
    std::erase_if(points, [](int point) { return point < 0 || FindKingsPoint(point); });
    std::string numbers;
    for (const int point : points) numbers += (numbers.empty() ? "" : ", ") + std::to_string(point);
    if (!points.empty())
        PrintLog(PrintLevel::Error, "Kings: the scripts name KingsMapPoints that the level doesn't have: %s", numbers);
}

}  // namespace

GameRule_KingsMode::GameRule_KingsMode() = default;
GameRule_KingsMode::~GameRule_KingsMode() = default;

GameRule_KingsMode& GameRule_KingsMode::GetInstance() {
    static GameRule_KingsMode rule;
    return rule;
}

// The generic lookup gets the same single object as GetInstance, so there is only one state of the
// match.
template <>
GameRule& RuleObject<GameRule_KingsMode>() {
    return GameRule_KingsMode::GetInstance();
}

GameStartPoint* GameRule_KingsMode::GetGameStartPoint(GameStartPoint* usual) {
    // Between OnWorldStarting and OnPostStartWorld there are no start points of the mode, and the
    // usual one serves.
    return m_pStartPoints ? m_pStartPoints.get() : usual;
}

// ---- Worlds

void GameRule_KingsMode::OnWorldStarting() {
    // The cards go first because their agent was given a bare pointer to the object manager that
    // the next line destroys.
    m_Cards.ReleaseCards();
    m_pObjects.reset();
    m_pStartPoints.reset();
    m_hAirStrikes = {};
    // The defaults come back here, so no goal or place of the last world lingers.
    m_Settings = {};
}

void GameRule_KingsMode::OnPostStartWorld() {
    m_pStartPoints = std::make_unique<GameStartPoint_KingsMode>();
    m_pObjects = std::make_unique<KingsServerObjectManager>();
    ReadScripts();
    m_Cards.InitCards();
    // The agent only borrows the manager. m_pObjects owns it and must outlive the cards' use of
    // it.
    m_Cards.SetObjectManager(m_pObjects.get());
    CreateAirStrikes();
}

void GameRule_KingsMode::ReadScripts() {
    ReadScriptValues({{"Kings_GoalKingPoint", &m_Settings.m_nGoalPoints},
                      {"Kings_CommanderRespawnInfo", &m_Settings.m_nCommanderPoint},
                      {"Kings_KingRespawnInfo", &m_Settings.m_nKingPoint},
                      {"Kings_CenterRespawnInfo", &m_Settings.m_nCenterPoint}});
    std::string points;
    GetScriptString("Kings_FollowerRespawnInfo", points);
    m_Settings.m_FollowerPoints = ParseIntList(points);
    // The single places and the followers' list are checked together, so one log line names
    // everything that is missing.
    std::vector<int> named = m_Settings.m_FollowerPoints;
    named.insert(named.end(), {m_Settings.m_nCommanderPoint, m_Settings.m_nKingPoint, m_Settings.m_nCenterPoint});
    ReportMissingPoints(std::move(named));
    CKingsPointMgr::GetInstance().ReadPointValues();
    CKingsPointMgr::GetInstance().m_bRandomMission = false;
}

void GameRule_KingsMode::CreateAirStrikes() {
    const ClassDef* const objectClass = g_pServer->FindClass("CKingsMode_AirStrikeManager");
    const BaseClass* const manager = objectClass ? g_pServer->CreateObject(objectClass, {}) : nullptr;
    // Only the handle is kept, and FindAirStrikes looks the object up each time. If the class is
    // unknown or the object can't be made, the handle stays empty and callers have to expect null.
    if (manager) m_hAirStrikes = manager->m_hObject;
}

CKingsMode_AirStrikeManager* GameRule_KingsMode::FindAirStrikes() const {
    return FindObject<CKingsMode_AirStrikeManager>(m_hAirStrikes);
}

// ---- Matches

void GameRule_KingsMode::ReleaseMatchObjects() {
    // The current card clears its objects first, while it is still the current one and before the
    // object manager shuts down.
    if (CMissionCard* const card = GetCurrentCard()) card->ClearObjects();
    m_Cards.BeginMatch();
    if (m_pObjects) m_pObjects->Shutdown();
    if (CKingsMode_AirStrikeManager* const strikes = FindAirStrikes()) strikes->ClearStrikes();
    CKingsPointMgr::GetInstance().m_bRandomMission = false;
}

void GameRule_KingsMode::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    GetRoomInfo()->nRoundLimit = 1;
    // Everybody plays for himself: the slot number is the team number, so slot 5 is team 5. The
    // death match end event goes with that.
    roundMgr.m_TeamTable.SetTeamCount(kMaxPlayers);
    for (std::size_t slot = 0; slot < users.size(); ++slot) users[slot].nTeam = static_cast<std::uint8_t>(slot);
    roundMgr.SetRoundEndEvent(&GetRoundEndEvent(RoundEndEventKind::DeathMatch));
    PrepareMatch();
}

void GameRule_KingsMode::PrepareMatch() {
    if (m_pObjects) m_pObjects->Init();
    for (CCharacter* const character : GetKingsCharacters())
        if (KingsMember* const member = FindKingsMember(character)) *member = {};
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) {
        player->m_bUnlimitedAmmo = true;  // the last card may have taken both
        player->ResumeRandomKnife();
    }
}

void GameRule_KingsMode::StartMatch() {
    // The order matters: the objects of the practice are released while its state still names
    // them, then the state begins anew, then the players are prepared for it.
    if (m_nStage != kKingsNoStage) {  // somebody has practised alone until now
        ReleaseMatchObjects();
        BeginMatch();
        PrepareMatch();
    }
    m_bEnds = false;  // somebody may have left before
    SetStage(kKingsOpening);
    ResetRolesForMatch();
}

void GameRule_KingsMode::Update(float seconds) {
    if (m_pObjects) m_pObjects->Update();
    if (CMissionCard* const card = GetCurrentCard()) card->Update(seconds);
}

void GameRule_KingsMode::OnRoundEnd(RoundResult& result) {
    // The notice goes out only if the round has a winner and the round manager isn't forcing the
    // end at the limit.
    if (g_pRoundMgr && !g_pRoundMgr->m_bForceEndAtLimit && result.m_nRoundWinner != kNoTeam)
        SendMessage51Simple(kHelpSideIsOver, 0, 0);
}
