// From stage to stage.
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/canyon/rule.h"
#include "modes/tower_canyon/object_manager.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/room_info.h"

namespace {

/// The stages, each with an end of its own.
enum Stage : int { kFirstCoresStage = 1, kMonstersStage = 2, kSecondCoresStage = 3, kBossStage = 4 };

constexpr int kAsceticism = 3;     // the first difficulty with a boss stage
constexpr int kStageScene = 1000;  // the clients show how it goes on
constexpr int kRankDelay = 4'000;  // ms

}  // namespace

// An nAILevel of 1 gives stage 0, before the first one; 2 gives stage 1 and 5 gives the boss
// stage, 4.
int CAI3DezivIdovur_GameRule::GetStage() const { return GetRoomInfo()->nAILevel - 1; }

// The break before a stage and the boss scene count as running. States that end a stage, such as
// kStateResults, don't, nor does a match whose end is decided.
bool CAI3DezivIdovur_GameRule::IsStageRunning() const {
    return IsOneOf(m_nGameState, kNoGameState, kStateLevelBreak, kStateBossStage) && !m_End.IsOver();
}

// Stages 0 to 2 have a successor. Stage 3 has one from difficulty 3 on, so at difficulty 2 the
// match ends there; stage 4 has none.
bool CAI3DezivIdovur_GameRule::HasNextStage() const {
    return GetStage() < kSecondCoresStage ||
           (GetStage() == kSecondCoresStage && GetRoomInfo()->nDifficulty >= kAsceticism);
}

bool CAI3DezivIdovur_GameRule::IsLastLevelOver() {
    // UpdateLevel clears m_bBossKilled before kStateBossKilled begins, so the state is asked as
    // well to keep the answer true during it.
    return !HasNextStage() && (m_bBossKilled || m_nGameState == kStateBossKilled);
}

// --- A stage begins

void CAI3DezivIdovur_GameRule::SetNextLevel() {
    // The script puts its result into a named value, which the next line reads. RoundClearPoint
    // pays it when the stage ends.
    CallScriptFunction("GetDezivIdovurRoundClearPoint", GetRoomInfo()->nAILevel);
    ReadScriptValues({{"AI3_RoundClearPoint", &m_nRoundClearPoints}});
    CAI3Base_GameRule::SetNextLevel();
    ForEachPerson<CAI3Base_PlayerController>(PlaysInMatch,
                                             [](CAI3Base_PlayerController& player) { player.ResetDefenceWeapons(); });
}

void CAI3DezivIdovur_GameRule::BeginNextStage() {
    m_Missions.StartMissions(GetStage());
    SetNextLevel();
    // The stage is asked anew below, after SetNextLevel. The boss stage first goes through
    // kStateBossStage, whose end warps the players; the others warp at once.
    if (m_nGameState != kStateLevelBreak) return;  // there is none
    if (GetStage() == kBossStage)
        QueueGameState(kStateBossStage);
    else
        WarpPlayers();
}

void CAI3DezivIdovur_GameRule::WarpPlayers() {
    const int point = GetStage();
    // The stage's number serves as the map point's. Beyond the last point nobody is moved, and
    // m_nMapPoint keeps its value for those who join later.
    if (point > kLastMapPoint) return;
    m_nMapPoint = point;
    ForEachPerson<CAI3DezivIdovur_PlayerController>(
        PlaysInMatch, [=](CAI3DezivIdovur_PlayerController& player) { player.WarpToMapPoint(point); });
}

void CAI3DezivIdovur_GameRule::AnnounceBossSpawn(const std::string& scriptClass, int kind) {
    if (scriptClass == "Uranus") SendEventScene(kind);
}

// --- It ends

int CAI3DezivIdovur_GameRule::GetStageResult() {
    const auto after = [](bool isOver, CanyonState state) { return isOver ? int{state} : int{kNoGameState}; };
    switch (GetStage()) {
        case kFirstCoresStage:
            // In the first stage the mission decides before the monsters do: cleared leads to
            // results, failed to the loss of the match.
            switch (m_Missions.GetMissionState(kMissionFirstCores)) {
                case kMissionCleared: return kStateResults;
                case kMissionFailed: return kStateCoresLost;
                // While the mission is undecided, an end of the spawning counts only if the
                // mission doesn't end by time. With a time limit the stage goes on although no
                // monsters are left to come.
                default: return after(!m_Missions.EndsByTime(kMissionFirstCores) && IsSpawnFinished(), kStateResults);
            }
        case kMonstersStage: return after(IsSpawnFinished(), kStateMonstersDead);
        case kSecondCoresStage:
        case kBossStage: return after(m_bBossKilled || IsSpawnFinished(), kStateBossKilled);
        default: return kStateFinalResults;
    }
}

void CAI3DezivIdovur_GameRule::UpdateLevel() {
    const int result = GetStageResult();
    // A boss's death counts for the check just made. At a stage that doesn't ask for it, it is
    // dropped here and can't end a later one.
    m_bBossKilled = false;
    if (result == kNoGameState) return;
    if (result == kStateBossKilled && GetStage() == kBossStage)
        ForEachPerson<CPlayerObj>(PlaysInMatch, [](CPlayerObj& player) { player.m_bKickPositionLock = true; });
    // The groups go before the monsters are killed, so that they don't replace the dead.
    ClearRespawnGroups();
    if (AI3ServerObjectManager* const monsters = GetAI3Manager()) monsters->KillAllAIObjects(nullptr, true);
    // Cleared once more, in case the deaths just caused have set it; otherwise the next boss stage
    // could end at its first check.
    m_bBossKilled = false;
    // A stage whose cores are lost pays no points. For the others the missions must end before the
    // state begins, because RankMission reads their state from there.
    if (result != kStateCoresLost) {
        RoundClearPoint();
        m_Missions.EndMissions(GetStage());
    }
    BeginGameState(result);
}

void CAI3DezivIdovur_GameRule::RoundClearPoint() {
    if (m_nRoundClearPoints > 0) PayRoundClearPoints();
}

/// Who has done how much for the mission that ends with this stage, and what he gets for it.
void CAI3DezivIdovur_GameRule::RankMission() {
    constexpr int kRewards = 3;
    const AiMissionInfo* const mission = m_Missions.FindMission(GetStage());
    // Only a cleared mission with a reward index from 0 to 2 is ranked; otherwise there are no
    // ranks to compute and no boxes.
    if (mission && mission->m_nState == kMissionCleared && mission->m_iRewardIndex >= 0 &&
        mission->m_iRewardIndex < kRewards) {
        const int id = mission->m_iType, reward = mission->m_iRewardIndex;
        const bool isSubMissionCleared = m_Missions.IsMissionCleared(mission->m_iSubType);
        m_MissionRanks.ComputeRanks(id, reward, isSubMissionCleared);
        m_MissionBoxes.AwardBoxes(id, reward, isSubMissionCleared);
        // Comes last, since it carries the results of the boxes just awarded over into the ranks.
        m_MissionRanks.ApplyBoxResults(reward);
    }
    m_RankTimer.Start(kRankDelay);
}

// --- What lies between them

void CAI3DezivIdovur_GameRule::OnGameStateBegin(int state) {
    switch (state) {
        case kStateGameStart: SetNextLevel(); break;
        case kStateMonstersDead:
            m_StateTimer.Start(3000);
            // The successor is queued at the beginning here; kStateBossKilled and kStateResults
            // queue theirs in OnGameStateEnd.
            QueueGameState(kStateNextStage);
            break;
        case kStateBossStage: m_StateTimer.Start(7000); break;
        case kStateBossKilled:
            m_StateTimer.Start(7000);
            StartTimeLapse();
            break;
        case kStateNextStage:
            // The stage is still the old one here. After stage 3 the scene is left out, as
            // kStateBossStage comes next.
            if (GetStage() != kSecondCoresStage) SendEventScene(kStageScene);
            m_StateTimer.Start(2000);
            break;
        case kStateFinalResults: m_End.Decide(kPlayerTeam); [[fallthrough]];
        case kStateResults:
            RankMission();
            m_StateTimer.Start(12000);
            break;
        case kStateCoresLost:
            m_End.Decide(kMonsterTeam);
            m_StateTimer.Start(5000);
            break;
        default: CAI3Base_GameRule::OnGameStateBegin(state); break;
    }
}

// Links the states into a course. Stage 1 goes from results to the next stage, stage 2 from dead
// monsters straight there. Stage 3 goes from the killed boss to results and on to the boss stage
// if the difficulty has one, else to the final results. These, like lost cores, end the game.
void CAI3DezivIdovur_GameRule::OnGameStateEnd(int state) {
    switch (state) {
        case kStateBossStage: WarpPlayers(); break;
        case kStateBossKilled:
            StopTimeLapse();
            QueueGameState(HasNextStage() ? kStateResults : kStateFinalResults);
            break;
        case kStateNextStage: BeginNextStage(); break;
        case kStateResults: QueueGameState(kStateNextStage); break;
        case kStateCoresLost:
        case kStateFinalResults: EndGame(); break;
        default: CAI3Base_GameRule::OnGameStateEnd(state); break;
    }
}
