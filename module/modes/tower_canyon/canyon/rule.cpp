/*
 * Runs a canyon match from the loading of the level to players who come and go. OnWorldStarting
 * opens the registry for event volumes, LoadRespawnData fills the start point and jump stand rows
 * from the scripts, and StartMatch compares those rows with what the level holds before it enters
 * the first state. From then on Update drives missions, ranks, map points and jump stands until
 * m_End is decided. What belongs to one match sits in DezivIdovurMatch, while the volumes and
 * script rows stay as long as the world.
 */
#include "modes/tower_canyon/canyon/rule.h"

#include "character/find_character.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/defense_core.h"
#include "protocol/game_objects.h"
#include "rules/participants.h"
#include "rules/rule_object.h"
#include "script/script_host.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "world/jump_stand.h"

#include <algorithm>

template <>
GameRule& RuleObject<CAI3DezivIdovur_GameRule>() {
    static CAI3DezivIdovur_GameRule rule;
    return rule;
}

CAI3DezivIdovur_GameRule::CAI3DezivIdovur_GameRule() {
    m_strMapName = "DezivIdovur";
    m_strScriptClass = "AI3DezivIdovur";
}

void CAI3DezivIdovur_GameRule::CreateSubSystems() { CreateSubSystem("CAI2CarePackageManager"); }

// --- What the level brings

/// Its event volumes enter the registry while they are made.
void CAI3DezivIdovur_GameRule::OnWorldStarting() {
    CAI3Base_GameRule::OnWorldStarting();
    m_EventVolumes.ClearEventVolumes();
    g_pAI3EventVolumeRegistry = &m_EventVolumes;
}

void CAI3DezivIdovur_GameRule::LoadRespawnData() {
    CAI3Base_GameRule::LoadRespawnData();
    // Emptied first, so that no row of an earlier load is left beside what the scripts fill in
    // below.
    m_StartPoints.clear();
    m_StandRows.clear();
    CallScriptMemberFunction("AI3DezivIdovur", "SetRespawnData", m_RespawnRows);
    ReadPointGroups("AI3DezivIdovur_MaxMapPoint", "AI3DezivIdovur_MapPoint");
    CallScriptFunction("AI3DezivIdovur_SetJumpStandData", m_StandRows);
    CallScriptFunction("AI3DezivIdovur_SetStartPointData", m_StartPoints);
}

int CAI3DezivIdovur_GameRule::GetMaxRound() {
    int level = 0;
    GetScriptClassInt("AI3DezivIdovur", "MaxRound", level);
    return level;
}

// --- The course of a match

/// What the level has brought is as it was.
void CAI3DezivIdovur_GameRule::OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {
    CAI3Base_GameRule::OnRoomInfoSet(roundMgr, users);
    // Cores, stands and volumes belong to the level and outlive a match, so they are put back here
    // instead of being made anew.
    LevelList<AI3DefenseCore>::ForEach([](AI3DefenseCore& core) { core.Restore(); });
    ForEachOf<AI3JumpStand>(m_JumpStands, [](AI3JumpStand& stand) { stand.BeginMatch(); });
    m_EventVolumes.ForgetPlayers();
}

void CAI3DezivIdovur_GameRule::StartMatch() {
    CAI3Base_GameRule::StartMatch();
    // Missions have to be loaded before CheckLevel, which asks GetMission whether a wall core is
    // needed at all.
    m_Missions.LoadMissions();
    CheckLevel();
    m_Missions.EndMissions(GetStage());
    m_Missions.StartMissions(GetStage());
    // Entering this state calls SetNextLevel through OnGameStateBegin, so the missions above are
    // ended and started with the stage as it is before that call.
    BeginGameState(kStateGameStart);
}

/// The scripts know the level's parts by their numbers.
void CAI3DezivIdovur_GameRule::CheckLevel() {
    // A core is missed only if its mission exists; a match without that mission needs none.
    const auto checkCore = [this](int mission, int kind) {
        const auto fits = [=](const AI3DefenseCore& core) { return core.GetKind() == kind; };
        if (m_Missions.GetMission(mission) && !LevelList<AI3DefenseCore>::Find(fits))
            ReportMissing("wall core for mission " + std::to_string(mission));
    };
    const auto checkVolume = [this](int volume) {
        if (!m_EventVolumes.HasEventVolume(volume)) ReportMissing("AI3EventVolume " + std::to_string(volume));
    };
    checkCore(kMissionFirstCores, kObjectFirstWallCore);
    checkCore(kMissionSecondCores, kObjectSecondWallCore);
    for (const auto& [volume, start] : m_StartPoints) checkVolume(volume);
    for (const AI3JumpStandInfo& row : m_StandRows) {
        checkVolume(row.m_nValumeIndex);
        // A row with stand -1 names no stand, so only its volume is checked.
        if (row.m_nStandIndex != -1 && !FindStand(row.m_nStandIndex))
            ReportMissing("AI3JumpStand " + std::to_string(row.m_nStandIndex));
    }
}

void CAI3DezivIdovur_GameRule::OnAllPlayerRespawned() {
    CAI3Base_GameRule::OnAllPlayerRespawned();
    ForEachPerson(PlaysInMatch, [this](CCharacter& player) { TakeMapPoint(player.tCharacterIndex, GetStage()); });
}

void CAI3DezivIdovur_GameRule::Update(float seconds) {
    CAI3Base_GameRule::Update(seconds);
    // The base update may have decided the match. After that, missions, map points and stands no
    // longer move on.
    if (m_End.IsOver()) return;
    m_EventVolumes.UpdateEventVolumes();
    m_Missions.UpdateMissions(seconds);
    m_RankTimer.Update(g_pServer->Milliseconds());
    if (m_RankTimer.m_bDone) {
        // Replaced by a fresh timer at once, so that the ranks go out one time for a start and not
        // again in the next update.
        m_RankTimer = {};
        m_MissionRanks.SendRankData();
    }
    UpdateMapPoints(seconds);
    ForEachOf<AI3JumpStand>(m_JumpStands, [=](AI3JumpStand& stand) { stand.Update(seconds); });
}

// Stage 4 is required, so a match at a lower difficulty, which ends after stage 3, doesn't count
// as won here.
bool CAI3DezivIdovur_GameRule::IsWon() const {
    constexpr int kBossStage = 4;
    return GetStage() == kBossStage && IsOneOf(m_nGameState, kStateBossKilled, kStateFinalResults);
}

// --- Players who come and leave

void CAI3DezivIdovur_GameRule::LogInClient(HCLIENT client, std::uint8_t player) {
    CAI3Base_GameRule::LogInClient(client, player);
    auto* const newcomer = dynamic_cast<CAI3DezivIdovur_PlayerController*>(GetCharacterInSlot(player));
    // Somebody who isn't in play yet joins at the map point the party reached last. The cast gives
    // null for an empty slot or another class of character.
    if (newcomer && !PlaysAlready(player)) {
        newcomer->SetMapPoint(m_nMapPoint);
        newcomer->m_bKickPositionLock = true;
    }
    m_Missions.SendMissionStatesTo(client);
    SendLoginMessage(player);
}

void CAI3DezivIdovur_GameRule::LogOutClient(HCLIENT client, std::uint8_t player) {
    CAI3Base_GameRule::LogOutClient(client, player);
    // Pending entries know their player by slot only; one left behind would count for whoever gets
    // the slot next.
    std::erase_if(m_PendingMapPoints, [=](const PendingMapPoint& pending) { return pending.m_nPlayer == player; });
}
