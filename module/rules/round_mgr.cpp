/*
 * Drives a match from the engine's update messages: each Update advances either the running round
 * or the wait between rounds, then the host key, the change of sides and the mode extras.
 * InitMatch prepares the manager for a room by wiping the state of the last match and then filling
 * in teams, mode settings and the round-end checker. Deciding a round is left to the event in
 * m_pRoundEndEvent, which also answers object messages.
 */
#include "rules/round_mgr.h"

#include "ai/level/event_objects.h"
#include "character/accessory_effects.h"
#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "equipment/explosive.h"
#include "equipment/special_weapons.h"
#include "modes/aimode/ai_mode_support.h"
#include "protocol/game_end.h"
#include "protocol/notices.h"
#include "protocol/object_messages.h"
#include "rules/comeback.h"
#include "rules/round_decision.h"
#include "rules/round_end_checker.h"
#include "rules/round_end_event.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "rules/vote_kick.h"
#include "shell/class_registration.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/map_region.h"
#include "world/sub_zone.h"

#include <algorithm>

REGISTER_CLASS(CRoundMgr);

namespace {

constexpr int kHostKeyUpdates = 60;
constexpr float kTeamChangeRestart = 13;  ///< seconds after which the pause starts the round again
constexpr int kRoundRestarted = 2;

void RenewHostKey(CRoundMgr& rounds) {
    // The old value is compared, so counts 0 to 60 return and the 62nd call draws a new key: 62
    // updates of 0.5 s make 31 s. Before everybody is ready updates come faster, and so do the
    // keys.
    if (rounds.m_nHostKeyCounter++ <= kHostKeyUpdates) return;
    rounds.m_nHostKeyCounter = 0;
    rounds.m_nHostKey = static_cast<std::uint8_t>(GetRandomInt(0, 255));
    rounds.SendHostKey({});
}

// Two thresholds share one clock: at 13 s the round starts again, at 18 s the pause ends, so the
// new round runs its first 5 s inside the pause. The start time is then set once more, to the end
// of the pause.
void UpdateTeamChange(CRoundMgr& rounds, float seconds) {
    if (!rounds.m_bTeamChange) return;
    rounds.m_fTeamChangeTime += seconds;
    if (rounds.m_fTeamChangeTime >= kTeamChangeLength) {
        rounds.m_bTeamChange = false;
        rounds.m_fRoundStartTime = g_pServer->GameTime();
        SendToClient(Pack(MSG_SC_TEAM_CHANGE_END), {});
    }
    if (rounds.m_bTeamChangeRoundStarted || rounds.m_fTeamChangeTime < kTeamChangeRestart) return;
    // Set before the test below, so a restart that finds no running round is dropped and not tried
    // again at the next update.
    rounds.m_bTeamChangeRoundStarted = true;
    if (!rounds.m_bRoundStarted) return;  // a side has left meanwhile
    rounds.StartRound();
    TellRoundReached(kRoundRestarted);
}

void UpdateMutants() {
    if (!IsTransformationGameType(GetGameType())) return;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && character->m_bNano) character->UpdateNanoRegain();
}

void SetUpMode(CRoundMgr& rounds, int gameType) {
    if (gameType == kGameTypeNano) rounds.SetupNanoRoomDefaults();
    if (gameType == kGameTypeNano3 && IsHostOptionOn("USE_NANO3_MODE")) rounds.SetupNano3Room();
    if (IsZeda4GameType(gameType) && IsHostOptionOn("USE_ZEDA4_MODE")) rounds.SetupZeda4Room();
    if (IsGhostGameType(gameType)) rounds.LoadGhostMatchSettings();
}

/// The same world can see several matches: nothing of the last one is left.
void ForgetLastMatch(CRoundMgr& rounds) {
    // Has to come before the new RoundState, which wipes m_CutScene.
    EndCutScene(rounds);
    // Assigning through the base replaces only that part of the object. Members declared in
    // CRoundMgr itself, such as the registered level objects, the host key and m_bGameEnded,
    // survive both assignments.
    static_cast<RoundState&>(rounds) = RoundState();
    static_cast<MatchState&>(rounds) = MatchState();
    g_pServer->SetNextUpdate(rounds.m_hObject, 0);
    if (IsC4Planted()) g_pExplosive->Reset();
    if (g_pMapRegionMgr) g_pMapRegionMgr->Reset();
    if (g_pVoteKickPoll) g_pVoteKickPoll->Abandon();
    ForgetLeavers();
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->m_Weapons.clear();
    ForgetEvents(rounds);
}

}  // namespace

void ForgetEvents(const CRoundMgr& rounds) {
    EndSlowMotion();
    CSubZoneMgr::GetInstance().ForgetChanges();
    // Looping over a copy keeps the iterators valid if an object registers itself while it handles
    // the message.
    const std::vector<HOBJECT> levelObjects = rounds.m_RoundStartObjects;
    for (const HOBJECT object : levelObjects) g_pServer->SendToObject(Pack(kObjectMessageMatchStart), {}, object);
}

// m_bGameEnded starts out true, and until it is cleared here Update doesn't run the wait between
// rounds, so no round can come from there.
void OpenMatch(CRoundMgr& rounds) {
    rounds.m_bGameEnded = rounds.m_bGameEndAlreadySent = rounds.m_bHostExitReqSent = false;
}

CRoundMgr::CRoundMgr()
    : m_nHostKey(static_cast<std::uint8_t>(GetRandomInt(0, 255))),
      m_AccessoryEffects(std::make_unique<AccessoryEffects>()) {
    // InitMatch writes into this checker without a null test, so it must exist from the start.
    SetRoundEndChecker(std::make_shared<Event::EventChecker>());
    if (g_pMapRegionMgr) g_pMapRegionMgr->Reset();
    g_pRoundMgr = this;
}

CRoundMgr::~CRoundMgr() {
    if (m_pAIModeSystem) m_pAIModeSystem->Clear();
    // Events outlive the manager, so the back pointer is cleared, but only if the event hasn't
    // passed to another owner. The global pointer below gets the same test.
    if (m_pRoundEndEvent && m_pRoundEndEvent->m_pOwner == this) m_pRoundEndEvent->m_pOwner = nullptr;
    if (g_pMapRegionMgr) g_pMapRegionMgr->ClearRegions();
    if (g_pRoundMgr == this) g_pRoundMgr = nullptr;
}

std::uint32_t CRoundMgr::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::InitialUpdate) g_pServer->SetNextUpdate(m_hObject, 0);
    if (message == EngineMessage::Update) Update();
    return BaseClass::EngineMessageFn(message, data, value);
}

std::uint32_t CRoundMgr::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    RuleHook_OnRoundMgrMessage(sender, message);
    // Without an event the answer is 1; what the rule hook does has no say in it.
    return m_pRoundEndEvent ? m_pRoundEndEvent->OnObjectMessage(sender, message) : 1;
}

void CRoundMgr::Update() {
    const float seconds = g_pServer->FrameTime(m_hObject);
    LogNoEndGame();
    // The flag is read once, so a round that starts during the wait gets its first UpdateRound at
    // the next update.
    if (m_bRoundStarted)
        UpdateRound();
    else if (!m_bGameEnded)
        UpdateBetweenRounds();
    // Read after the step above, so a change of readiness there already sets the next interval:
    // 0.5 s when all are ready, otherwise 0.
    g_pServer->SetNextUpdate(m_hObject, m_bEverybodyReady ? kRoundUpdateInterval : 0);

    RenewHostKey(*this);
    UpdateTeamChange(*this, seconds);
    if (m_pAIModeSystem) m_pAIModeSystem->Update();
    UpdateMutants();
    UpdateCutSceneTimer();
    CheckDeathMilestone();
}

// The wipe must stay first: the team table and the ghost settings live in MatchState, and filling
// them earlier would lose them.
void CRoundMgr::InitMatch(RoomInfo& room) {
    ForgetLastMatch(*this);
    if (IsAIGameType(room.nGameType) && IsHostOptionOn("USE_AI_MODE")) SetupAIModeRoom();
    m_TeamTable.SetTeamCount(IsSlotTeamGameType(room.nGameType) ? kMaxPlayers : 2);
    m_TeamTable.m_nAssignmentMode = room.nTeamAssignment;
    // Without users there is no match yet, and the last one stays reported.
    if (GetUserCount() > 0) OpenMatch(*this);
    SetUpMode(*this, room.nGameType);
    m_pEventChecker->m_Checkers[Event::EventChecker::kRoundEnd] = CreateRoundEndChecker();

    // This pointer isn't part of MatchState, so the wipe leaves the last room's system in place.
    // It is cleared and replaced for each room, whatever the game type.
    if (m_pAIModeSystem) m_pAIModeSystem->Clear();
    m_pAIModeSystem = std::make_shared<AIModeSupport>();
    m_pAIModeSystem->Init();
}

void CRoundMgr::SetRoundEndChecker(std::shared_ptr<Event::EventChecker> checker) {
    m_pEventChecker = std::move(checker);
}

// An empty slot answers false as well, which lets RecordRespawnedUser use the user without a test
// of its own. Since user numbers are stored and not slots, a new user in a used slot still counts
// as not listed.
bool CRoundMgr::IsUserNotListed(std::uint8_t slot) const {
    const UserInfo* const user = GetUserInfoSlot(slot);
    return user && std::ranges::find(m_RespawnedUsers, user->nUserNumber) == m_RespawnedUsers.end();
}

void CRoundMgr::RecordRespawnedUser(std::uint8_t slot) {
    if (IsUserNotListed(slot)) m_RespawnedUsers.push_back(GetUserInfoSlot(slot)->nUserNumber);
}

void CRoundMgr::AddAmmoSupplySite(HOBJECT site) { Enter(m_AmmoSupplySites, site); }
void CRoundMgr::RegisterBurrowSite(HOBJECT site) { Enter(m_BurrowSites, site); }
void CRoundMgr::RegisterDamageSite(HOBJECT site) { Enter(m_DamageSites, site); }
void CRoundMgr::RegisterRoundStartObject(HOBJECT object) { Enter(m_RoundStartObjects, object); }
