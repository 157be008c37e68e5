/*
 * Holds the rules of the tower: which level comes next, when the bonus stage cuts in, and how a
 * boss's death leads to another floor. A boss with a valid index starts a chain of game states,
 * first its ranks and boxes, then the floor change, which orders the lift and opens the ammo
 * supply there. Lift and damage zones live as long as the world and are merely reset between
 * matches, while the bonus stage is made new for each one.
 */
#include "modes/tower_canyon/tower/rule.h"

#include "ai/kinds.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/server_object.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kBonusLevel = 99;  // whose monsters come in the bonus stage

}  // namespace

template <>
GameRule& RuleObject<CAI3RiveRariv_GameRule>() {
    // One rule serves all matches, so whatever belongs to a match or a world has to be reset by
    // hand, in ReleaseMatchObjects and OnWorldStarting.
    static CAI3RiveRariv_GameRule rule;
    return rule;
}

CAI3RiveRariv_GameRule::CAI3RiveRariv_GameRule() { m_strMapName = "RiveRariv"; }

// --- What the level has

void CAI3RiveRariv_GameRule::OnWorldStarting() {
    RuleOfMatch::OnWorldStarting();
    // Drops the handles of the last world, so that the parts of the new one register with an empty
    // lift.
    m_Elevator = {};
    m_DamageZones = {};
}

void CAI3RiveRariv_GameRule::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    RuleOfMatch::OnRoundMgrMessage(sender, message);
    // The base class got its own copy of the reader, so the code is still the first thing to read
    // here.
    if (IsOneOf(static_cast<int>(message.ReadBits(32)), kObjectMessageLift, kObjectMessageLiftHook,
                kObjectMessageLiftDoor))
        m_Elevator.Register(sender);
}

void CAI3RiveRariv_GameRule::OnPostStartWorld() {
    RuleOfMatch::OnPostStartWorld();
    m_DamageZones.Init();
}

void CAI3RiveRariv_GameRule::LoadRespawnData() {
    RuleOfMatch::LoadRespawnData();
    CallScriptFunction("RiveRariv_SetRespawnData", m_RespawnRows);
    ReadPointGroups("AI3RiveRariv_MaxMapPoint", "AI3RiveRariv_MapPoint");
    // Cleared first, so that no value of an earlier load is left.
    m_nHardMaxRound = 0;
    ReadScriptValues({{"AI3_RIVERARIV_MAX_ROUND_HARD", &m_nHardMaxRound}});
}

int CAI3RiveRariv_GameRule::GetMaxRound() {
    constexpr const char* kDifficulties[] = {"EASY", "NORMAL", "HARD", "ASCETICISM", "NIGHTMARE"};
    int level = 0;
    // Asked before the difficulty serves as an index into the five names. Outside that group the
    // result is 0. Index 2 reads AI3_RIVERARIV_MAX_ROUND_HARD.
    if (HasDifficultyInGroupOf5())
        ReadScriptValues(
            {{std::string("AI3_RIVERARIV_MAX_ROUND_") + kDifficulties[GetDifficultyInGroupOf5()], &level}});
    return level;
}

// Measured against the limit of HARD, whatever the difficulty played.
bool CAI3RiveRariv_GameRule::IsPastMaxRound() { return GetRoomInfo()->nAILevel > m_nHardMaxRound; }

void CAI3RiveRariv_GameRule::OpenAmmoSupply() const {
    // Sites count from 1 and floors from 0: the top has site 1, the bottom site 3. The lift's
    // number must therefore be up to date before this is called.
    const int site = m_Elevator.m_nFloorIndex + 1;
    MessageWriter notice = Pack(MSG_SC_AI3_AMMOSUPPLYSITE_ACTIVE);
    notice.WriteBits(false, 1);  // all others
    notice.WriteBits(static_cast<std::uint32_t>(site), 32);
    notice.WriteBits(true, 1);
    SendToClient(notice, {});
    if (!g_pRoundMgr) return;
    // All go off first, so that the site of the floor just left doesn't stay open.
    g_pRoundMgr->SetAllAmmoSupplySitesActive(false);
    g_pRoundMgr->SetAmmoSupplySiteActive(site, true);
}

// --- The course of a match

/// The level's things are as new for the next match.
void CAI3RiveRariv_GameRule::ReleaseMatchObjects() {
    RuleOfMatch::ReleaseMatchObjects();
    m_BonusStage = {};
    // Keeps the registered parts, unlike the reset in OnWorldStarting, because the level's objects
    // stay.
    m_Elevator.BeginMatch();
    m_DamageZones.SwitchOff();
}

void CAI3RiveRariv_GameRule::StartMatch() {
    RuleOfMatch::StartMatch();
    m_Elevator.AnnounceToAll();
    m_BonusStage.ReadScriptValues();
    BeginGameState(kStateGameStart);
    OpenAmmoSupply();
}

void CAI3RiveRariv_GameRule::Update(float seconds) {
    RuleOfMatch::Update(seconds);
    // Asked after the base class has had its turn, so a match that is over by then no longer moves
    // lift, stage or zones.
    if (m_End.IsOver()) return;
    m_Elevator.Update(seconds);
    m_BonusStage.Update(seconds);
    m_DamageZones.Update();
}

/// Nobody comes while the lift moves, and no level ends.
void CAI3RiveRariv_GameRule::UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    if (!m_Elevator.IsElevatorMoving()) RuleOfMatch::UpdateRespawn(records, roundMgr, seconds);
}

void CAI3RiveRariv_GameRule::UpdateRespawnGroups(float seconds) {
    // The seconds of a ride are not handed on, so the groups don't catch up afterwards.
    if (!m_Elevator.IsElevatorMoving()) RuleOfMatch::UpdateRespawnGroups(seconds);
}

void CAI3RiveRariv_GameRule::LogInClient(HCLIENT client, std::uint8_t player) {
    m_BonusStage.OnLogInClient(client);
    m_Elevator.SyncClient(client);
    m_DamageZones.SyncClient(client);
    // Goes to all clients, not just the new one; for the others it repeats what they know.
    OpenAmmoSupply();
    RuleOfMatch::LogInClient(client, player);
}

// --- Levels

void CAI3RiveRariv_GameRule::SetNextLevel() {
    if (m_BonusStage.IsActive()) return BeginGameState(kStateBonusStageEnd);
    RefreshWeaponsInHand();
    int& counter = GetRoomInfo()->nAILevel;
    // The counter names the level that is due. At 6, level 5 has been played, level 6 begins now,
    // and the counter leaves at 7.
    const int played = counter - 1;
    // This way leaves the counter as it is, so the same level is still due after the bonus stage.
    if (m_BonusStage.IsBonusRoundLevel(played)) return StartBonusRound();
    const std::optional<int> monsters = BeginLevel();
    if (!monsters) return;
    TellRoundReached(counter);
    int kind = 0;
    // Tells the clients how the stage went: 2 for success, 3 for failure. The points for this
    // level were worked out in StartBonusRound, so they aren't paid again here.
    if (m_BonusStage.IsClearRoundNumber(played) && m_BonusStage.m_eState == CAI3RiveRariv_BonusStageSystem::kClose)
        kind = m_BonusStage.m_bSuccess ? 2 : 3;
    else
        RoundClearPoint();
    SendLevelEnd(*monsters, kind);
    ApplyAutoBalance();
    // Needs the number of the level that begins, hence before the counter goes up.
    m_DamageZones.ArmLevel(counter);
    ++counter;
}

void CAI3RiveRariv_GameRule::StartBonusRound() {
    constexpr int kBonusStarts = 1;
    // Must come first, because the respawn groups below are given the duration of this state.
    BeginGameState(kStateBonusStageStart);
    RoundClearPoint();
    m_BonusStage.ChangeState(CAI3RiveRariv_BonusStageSystem::kBeforeClearDelay);
    SendLevelEnd(PrepareLevelRespawnGroups(kBonusLevel, GetStateDuration()), kBonusStarts);
    ApplyAutoBalance();
    TellRoundReached(GetRoomInfo()->nAILevel);
}

void CAI3RiveRariv_GameRule::RoundClearPoint() {
    // Below 1 nothing is paid, so -1 stands for no points.
    m_nRoundClearPoints = -1;
    CallScriptFunction("GetRiveRarivRoundClearPoint", GetRoomInfo()->nAILevel - 1);
    ReadScriptValues({{"AI3_RoundClearPoint", &m_nRoundClearPoints}});
    if (m_nRoundClearPoints >= 1) PayRoundClearPoints();
}

bool CAI3RiveRariv_GameRule::IsSpawnFinished() {
    const AI3ServerObjectManager* const monsters = GetAI3Manager();
    // Penguins may live on without holding up the level. With no object manager the answer is
    // false.
    return m_LevelGroups.empty() && monsters && std::ranges::none_of(monsters->m_mapAIObjects, [](const auto& entry) {
               return entry.second->m_bAlive && entry.second->GetAIKind() != kPenguinKind;
           });
}

void CAI3RiveRariv_GameRule::AnnounceBossSpawn(const std::string& scriptClass, int kind) {
    for (const char* const boss : {"GlacialBeast", "MachineGargoyle", "Persona"})
        if (scriptClass == boss) SendEventScene(kind);
}

// --- What monsters tell

void CAI3RiveRariv_GameRule::OnAINoticeMessage(HOBJECT sender, MessageReader message) {
    const std::uint32_t code = message.ReadBits(32);
    if (code == kNoticePenguin) m_BonusStage.SetPenguinIndex(Unpack<PenguinNotice>(message).m_nAIIndex);
    if (AI3ServerObjectManager* const monsters = GetAI3Manager())
        monsters->NotifyTargetLost(sender, static_cast<int>(code));
}

void CAI3RiveRariv_GameRule::OnAIDeathMessage(HOBJECT, MessageReader message) {
    const auto* const monster =
        dynamic_cast<AI3ServerObject*>(FindAIObject(Unpack<MonsterDiedMessage>(message).m_nAIIndex));
    if (!monster || m_End.IsOver()) return;
    // Stands before the boss check, which would otherwise return for a penguin that is no boss.
    if (m_BonusStage.IsActive() && monster->GetAIKind() == kPenguinKind) m_BonusStage.EndProgress();
    if (!monster->m_bBoss) return;
    const int boss = monster->m_nBossIndex;
    // A boss with an index outside this range gets no boxes and no floor change, but still counts
    // as a kill.
    if (boss >= 0 && boss < CAI3BossClearBoxSystem::kBosses) {
        m_BossRanks.ComputeRanks(*monster);
        m_BossBoxes.DrawBoxes(boss);
        BeginGameState(kStateBossDead);
        StartTimeLapse();
    }
    CountBossKill();
}

// --- Game states

void CAI3RiveRariv_GameRule::OnGameStateBegin(int state) {
    switch (state) {
        case kStateBossDead:
        case kStateFloorChange: m_StateTimer.Start(7000); break;
        case kStateBonusStageStart: m_StateTimer.Start(5000); break;
        case kStateBonusStageEnd: m_StateTimer.Start(4600); break;
        case kStateDescent: m_StateTimer.Start(2000); break;
        default: RuleOfMatch::OnGameStateBegin(state); break;
    }
}

void CAI3RiveRariv_GameRule::OnGameStateEnd(int state) {
    switch (state) {
        case kStateBossDead:
            // The results must be gathered before the rank data goes out.
            m_BossRanks.CollectBoxResults();
            m_BossRanks.SendRankData();
            QueueGameState(kStateFloorChange);
            StopTimeLapse();
            break;
        case kStateFloorChange: ChangeFloor(); break;
        case kStateBonusStageEnd:
            if (m_BonusStage.IsActive()) m_BonusStage.ChangeState(CAI3RiveRariv_BonusStageSystem::kClose);
            break;
        default: RuleOfMatch::OnGameStateEnd(state); break;
    }
}

/// Down, and from the bottom back up where the tower goes on.
void CAI3RiveRariv_GameRule::ChangeFloor() {
    constexpr int kBottom = 2;
    // The counter is already one ahead: with a limit of 30 it stands at 31 after the last level,
    // and the lift stays.
    if (m_nMaxRound < GetRoomInfo()->nAILevel) return;
    if (m_Elevator.m_nFloorIndex < kBottom) {
        m_Elevator.DescendToNextFloor();
        QueueGameState(kStateDescent);
    } else if (GetRoomInfo()->nDifficulty > kDifficultyNormal) {
        // Floors run 0, 1, 2 and then 0 again, but only above normal difficulty. Otherwise the
        // bottom is the end, and its supply stays as it is.
        m_Elevator.ReturnToTop();
    } else {
        return;
    }
    // The lift's number has changed by now, so this opens the site of the floor ahead.
    OpenAmmoSupply();
}
