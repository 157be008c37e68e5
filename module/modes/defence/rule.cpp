// BrokenStation's course of a match, from the world's start to the wait for its end.
#include "modes/defence/rule.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/aimode/ai_mode.h"
#include "modes/defence/level/defence_structure.h"
#include "modes/defence/level/event_volume.h"
#include "modes/defence/object_manager.h"
#include "modes/defence/player.h"
#include "modes/defence/rewards.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/numbers.h"
#include "shell/room_info.h"
#include "shell/senders.h"

AI2Match::AI2Match() = default;
AI2Match::AI2Match(AI2Match&&) noexcept = default;
AI2Match& AI2Match::operator=(AI2Match&&) noexcept = default;
AI2Match::~AI2Match() = default;

template <>
GameRule& RuleObject<CGameRuleAI2Mode>() {
    // One rule object serves all matches of the process, so whatever belongs to a match has to be
    // reset at its start or release.
    static CGameRuleAI2Mode rule;
    return rule;
}

CGameRuleAI2Mode::CGameRuleAI2Mode() = default;

std::unique_ptr<AIServerObjectManager> CGameRuleAI2Mode::CreateAIServerObjectManager() {
    return std::make_unique<AI2ServerObjectManager>();
}

void CGameRuleAI2Mode::CreateSubSystems() {
    CreateSubSystem("CAI2CarePackageManager_BrokenStationHard");
    CreateSubSystem("CAI2SpecialWeaponSystem");
}

// Null when there is no manager, or when the current one is not of the defence maps.
AI2ServerObjectManager* CGameRuleAI2Mode::GetMonsters() const {
    return dynamic_cast<AI2ServerObjectManager*>(g_pAIServerObjectManager);
}

/// The level's objects announce themselves after this, once for each world.
void CGameRuleAI2Mode::OnWorldStarting() {
    CGameRule_AIModeEx::OnWorldStarting();
    // Handles and points of the last world mean nothing in the new one.
    m_hCore = m_hFirstCore = {};
    m_WayPoints.Clear();
    m_StartPoints.Clear();
}

void CGameRuleAI2Mode::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    CGameRule_AIModeEx::OnRoomInfoSet(roundMgr, users);
    // The world is not loaded anew for each match, so the core that it began with is put back
    // here.
    m_hCore = m_hFirstCore;
    m_StartPoints.BeginMatch();
    m_pClearReward = CreateClearRewardManager();
    // A map may have no clear reward; the pointer is then null, and its users have to check it.
    if (m_pClearReward) m_pClearReward->Reset();
}

void CGameRuleAI2Mode::ReleaseMatchObjects() {
    CGameRule_AIModeEx::ReleaseMatchObjects();
    m_EquipManagers.RemoveAll();
    // Farming and rewards exist only between the start of a match and this call. Code that can run
    // outside a match, such as LogInClient, checks them for null.
    m_pFarming = nullptr;
    m_pClearReward = nullptr;
    m_End.Close();
}

// --- The start of a match

void CGameRuleAI2Mode::BeginDefence() {
    const AI2RuleKeys& keys = GetKeys();
    ForgetGameStates();  // also an opening that ran while all still loaded
    SwitchOffDefenceStructures();
    m_EquipManagers.CreateForMap(GetCurrentMapKind());
    m_fEndTimer = 0;
    m_End = {};
    m_bRoundOver = false;
    m_nCoreDamage = m_nCoreLimit = m_nProgress = 0;
    m_fLevelBreakTime = m_fGameEndWait = 0;
    ReadScriptValues(
        {{keys.coreLimit, &m_nCoreLimit}, {keys.levelBreak, &m_fLevelBreakTime}, {keys.gameEndWait, &m_fGameEndWait}});
    // These three checks only log what the level lacks; the match starts all the same.
    if (!m_hCore) PrintLog(PrintLevel::Error, "%s: the level has no DefenseCore", m_strMapName);
    if (m_WayPoints.IsEmpty()) PrintLog(PrintLevel::Error, "%s: the level has no AI2MapWayPoint", m_strMapName);
    if (!HasFinishVolume())
        PrintLog(
            PrintLevel::Error,
            "%s: the level has no AI2EventVolume with an AI2EventVolumeTrigger_Finish: no monster gets to the core",
            m_strMapName);
    SendGameScore({});
    SendCoreState(kCoreWhole);
    m_WayPoints.Load(keys.wayData);
    m_anPurchases = {};
    GetRoomInfo()->anFuncWeapon = {328, 348};
}

void CGameRuleAI2Mode::BeginFarming() {
    m_pFarming = CreateFarmingManager();
    if (!m_pFarming) return;
    // The order matters: the tuning supplies the chances, AddPlayer creates the records, and
    // StartLevel then sets up the hit table of each record that exists by now.
    m_pFarming->ReadTuning();
    ForEachPerson<CPlayerObj>(PlaysInMatch, [&](CPlayerObj& player) { m_pFarming->AddPlayer(&player); });
    m_pFarming->StartLevel(GetRoomInfo()->nAILevel);
}

void CGameRuleAI2Mode::BeginPlayers() {
    // In such a room the flag is set for all slots, also for those that are still empty.
    if (GetRoomInfo()->bStartWithAnyPlayer)
        for (int slot = 0; slot < kMaxPlayers; ++slot) GetUserInfoSlot(slot)->bNoDamage = true;
    ForEachPerson<CAIModePlayerControllerEx>(PlaysInMatch,
                                             [](CAIModePlayerControllerEx& player) { player.OnMatchStart(); });
}

const std::map<std::string, int>& CGameRuleAI2Mode::GetKinds() const {
    static const std::map<std::string, int> kinds = {{"KaboomPot", 163},   {"Sprinter", 164},      {"SparkMole", 165},
                                                     {"AcidPot", 166},     {"StoneLouser", 167},   {"BigCrawler", 168},
                                                     {"Crawler", 169},     {"Disaster", 170},      {"Demolisher", 171},
                                                     {"GhostRunner", 172}, {"EnergySpeater", 173}, {"Stagger", 174}};
    return kinds;
}

// Each step builds on earlier ones. The kinds are needed for the grades and, like these, have to
// be there before the respawn tables are read; the first RoundEvent comes after the tables and
// farming are ready. The wait for the start begins last, when the players have been told of the
// match.
void CGameRuleAI2Mode::StartMatch() {
    BeginDefence();
    m_Kinds = GetKinds();
    m_Grades.Build(m_Kinds, GetKeys().gradeMap);
    ReadMaxRound();
    ReadRespawnTables();  // the goals leave out kinds that don't exist
    BeginFarming();
    RoundEvent();
    BeginPlayers();
    BeginStartWait();
}

// --- Each frame

void CGameRuleAI2Mode::Update(float seconds) {
    // Nothing runs any more once the end is over, not even the base class.
    if (m_End.IsOver()) return;
    CGameRule_AIModeEx::Update(seconds);
    // A running state, such as the start wait or a level break, holds up everything below: no end
    // of the game is decided and no monsters are spawned until it has ended.
    if (IsGameStateTimerRunning()) return UpdateGameState();
    if (CheckGameOver()) {
        // Reached in each frame until the end is over, so DecideGame has to bear repeated calls.
        // UpdateLevelEnd gets the seconds since the game was lost or won, beginning with 0, and
        // the time stops growing once it returns true.
        DecideGame();
        if (!UpdateLevelEnd(m_fEndTimer)) m_fEndTimer += seconds;
        return;
    }
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return;
    // While the round is being closed, neither weapons, parts requests nor spawns are handled.
    if (m_bRoundOver) return EndRoundOfMonsters();
    CleanUpDroppedWeapons();
    ProcessPartsRequests();
    UpdateSpawns(seconds);
}

void CGameRuleAI2Mode::OnGameStateBegin(int state) {
    CGameRule_AIModeEx::OnGameStateBegin(state);
    // Held here and notified in OnGameStateEnd for the same state, so the registered objects wait
    // until the start is over.
    if (state == kStateGameStart) HoldRegisteredObjects();
    SendTimerNotice(false, {});
}

// Does what was waiting for a state to run out. After a level break the next round is set up and
// announced. After the game start it is only announced, because StartMatch has already called
// RoundEvent for the first round. The end of the game state closes the match.
void CGameRuleAI2Mode::OnGameStateEnd(int state) {
    SendTimerNotice(true, {});
    switch (state) {
        case kStateLevelBreak: {
            // Update doesn't check for this during the break. Leaving here starts no new round,
            // and a later Update decides the game.
            if (CheckGameOver()) break;  // the core has fallen meanwhile
            if (g_pRoundMgr) g_pRoundMgr->m_fRoundPlayTime2 = 0;
            MessageWriter notice = Pack(MSG_SC_LEVELSTART);
            notice.WriteFloat(g_pRoundMgr ? g_pRoundMgr->GetMatchTime() : 0);
            SendToClient(notice, {});
            RoundEvent();
            SendRoundStart();
            break;
        }
        case kStateGameStart:
            if (g_pRoundMgr) g_pRoundMgr->m_fRoundPlayTime2 = 0;
            NotifyRegisteredObjects();
            SendAIModeNotice(-1);
            SendRoundStart();
            break;
        case kStateGameEnd: EndGame(); break;
        default: break;
    }
}

// --- Players

void CGameRuleAI2Mode::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    if (!m_End.IsOver()) UpdatePlayerRespawn(records, roundMgr, seconds);
}

void CGameRuleAI2Mode::LogInClient(HCLIENT client, std::uint8_t player) {
    CGameRule_AIModeEx::LogInClient(client, player);
    auto* const newcomer = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(player));
    // Only somebody with a part in the match farms; before the match has its farming manager,
    // there is nothing to join.
    if (m_pFarming && newcomer && PlaysInMatch(player)) {
        m_pFarming->AddPlayer(newcomer);
        // The level stays the same. The call counts the players again, picks the chance for the
        // new number and sets up all hit tables with it, the newcomer's too. Items already found
        // are kept.
        m_pFarming->StartLevel(m_pFarming->m_nLevel);
    }
    // The newcomer has missed what was sent earlier in the match, so the present state goes to his
    // client alone.
    SendGameScore(client);
    SendClearMonsterCount(client);
    SendWorkingDefenceStructures(client);
}

/// His results are about to be reported.
void CGameRuleAI2Mode::OnClientExitWorldEx(HCLIENT client, std::uint8_t player) {
    // Has to come before the base class, so that the codes are in his user record when his results
    // go out. Before the payout has begun the list is empty, and he gets nothing.
    if (m_pClearReward) m_pClearReward->PayLeaver(player);
    CGameRule_AIModeEx::OnClientExitWorldEx(client, player);
}

void CGameRuleAI2Mode::OnClientMessage(HCLIENT client, MessageReader message) {
    // The equip managers see each message first, and the base class gets it in any case, whether
    // or not they had a use for it.
    m_EquipManagers.DispatchClientMessage(client, message);
    CGameRule_AIModeEx::OnClientMessage(client, message);
}

void CGameRuleAI2Mode::OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) {
    if (player) SubSystemsSendWeaponSlotInfo(player, slots);
}
