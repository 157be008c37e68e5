// What happens in the level: players get on, wall cores fall, bosses die.
#include "ai/manager/object_manager.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/canyon/rule.h"
#include "modes/tower_canyon/defense_core.h"
#include "modes/tower_canyon/monsters/wesley_longbill.h"
#include "protocol/game_objects.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "protocol/world_machines.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "world/jump_stand.h"

#include <algorithm>

namespace {

// Gives null when the slot's character isn't a player of the canyon, so callers have to test it.
CAI3DezivIdovur_PlayerController* FindPlayer(int slot) {
    return dynamic_cast<CAI3DezivIdovur_PlayerController*>(GetCharacterInSlot(slot));
}

}  // namespace

// Looks every handle up anew and passes over those that don't lead to an AI3JumpStand. The first
// stand with the number wins, in the order in which they joined m_JumpStands; null when none has
// it.
AI3JumpStand* CAI3DezivIdovur_GameRule::FindStand(int number) const {
    for (const HOBJECT object : m_JumpStands)
        if (auto* const stand = dynamic_cast<AI3JumpStand*>(FindJumpStand(object));
            stand && stand->GetStandIndex() == number)
            return stand;
    return nullptr;
}

// --- From the level's objects

void CAI3DezivIdovur_GameRule::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    constexpr float kTowerStandTime = 1.5f;  // seconds
    CAI3Base_GameRule::OnRoundMgrMessage(sender, message);
    // The base class got its reader by value, and the switch counts on that: the 32-bit message
    // number is still unread here, and each case then unpacks what follows it.
    switch (message.ReadBits(32)) {
        case kObjectMessageEventVolume: {
            const auto entry = Unpack<EventVolumeMessage>(message);
            OnVolumeEntered(entry.m_nPlayer, entry.m_nVolume);
            break;
        }
        case kObjectMessageWallCoreGone: OnWallCoreGone(Unpack<WallCoreGoneMessage>(message).m_nKind); break;
        case kObjectMessageWallCoreHit: CheckCoresHealth(); break;
        // FindStand and the clients' requests know only the stands in this list, so a stand has to
        // report itself before anybody can use it through the rule.
        case kObjectMessageAI3JumpStandAdded: Enter(m_JumpStands, sender); break;
        case kObjectMessageTowerOpensStand: {
            const auto request = Unpack<TowerOpensStandMessage>(message);
            if (AI3JumpStand* const stand = FindStand(request.m_nStand))
                stand->StartUse(true, request.m_nPlayer, kTowerStandTime);
            break;
        }
        case kObjectMessageMissionState: {
            const auto mission = Unpack<MissionStateMessage>(message);
            // The level can't reopen a decided mission this way, because ChangeMissionState
            // refuses one that has failed or been cleared.
            m_Missions.ChangeMissionState(mission.m_nMission, mission.m_nState);
            break;
        }
        default: break;
    }
}

void CAI3DezivIdovur_GameRule::OnAIDeathMessage(HOBJECT, MessageReader message) {
    const auto* const monster = AsMonster(FindAIObject(Unpack<MonsterDiedMessage>(message).m_nAIIndex));
    if (!monster || !monster->m_bBoss) return;
    CountBossKill();
    // OnWallCoreGone reads this: a second core that falls after the boss's death no longer fails
    // its mission.
    m_bBossKilled = true;
}

// --- The further they have got, the further on they come back

void CAI3DezivIdovur_GameRule::TakeMapPoint(int player, int point) {
    CAI3DezivIdovur_PlayerController* const character = FindPlayer(player);
    if (!character) return;
    // The rule takes the newest point even when it is lower, while the player keeps his highest.
    // After points 3 and 2 the rule holds 2 and the player 3.
    m_nMapPoint = point;
    character->SetMapPoint(point);
}

// Runs down the delays that OnVolumeEntered has queued. A point is taken when its time falls below
// 0, not at 0: one second in steps of 0.5 goes 0.5, 0, -0.5 and is taken at the third update.
// TakeMapPoint runs while erase_if walks the list, so it must not add to it.
void CAI3DezivIdovur_GameRule::UpdateMapPoints(float seconds) {
    std::erase_if(m_PendingMapPoints, [=, this](PendingMapPoint& pending) {
        pending.m_fTimeLeft -= seconds;
        if (pending.m_fTimeLeft >= 0) return false;
        TakeMapPoint(pending.m_nPlayer, pending.m_nMapPoint);
        return true;
    });
}

// One volume can do two independent things: give the player a map point, at once or after a delay,
// and switch jump stands. A start point with stand index 0 gives none.
void CAI3DezivIdovur_GameRule::OnVolumeEntered(int player, int volume) {
    if (const auto found = m_StartPoints.find(volume); found != m_StartPoints.end()) {
        const AI3StartPointInfo& start = found->second;
        if (start.m_nStandIndex != 0 && start.m_fOpenTime == 0)
            TakeMapPoint(player, start.m_nStandIndex);
        else if (start.m_nStandIndex != 0)
            m_PendingMapPoints.push_back({player, start.m_nStandIndex, start.m_fOpenTime});
    }
    for (std::size_t place = 0; place < m_StandRows.size(); ++place) {
        const AI3JumpStandInfo& row = m_StandRows[place];
        // A volume may own several rows, so the loop goes on after a match. Rows with stand -1
        // switch nothing.
        if (row.m_nValumeIndex != volume || row.m_nStandIndex == -1) continue;
        AI3JumpStand* const stand = FindStand(row.m_nStandIndex);
        if (!stand) continue;
        const bool opens = row.m_nEnable != 0;
        if (row.m_fOpenTime > 0) {  // once, or the next player would close it again
            // The set remembers the row's place, not the stand, so two timed rows for one stand
            // each start its timer once. A row whose stand wasn't found has been skipped before
            // this and can still work at a later entry.
            if (m_TimedStands.insert(place).second) stand->SetToggleTimer(row.m_fOpenTime);
        } else if (stand->m_bEnabled != opens) {
            stand->SetEnabled(opens);
        }
    }
}

// --- Wall cores

void CAI3DezivIdovur_GameRule::OnWallCoreGone(int kind) {
    // First cores count only in stage 1 and second cores only in stage 3. Any other pair leaves
    // both flags false, and the check below returns before the mission number is used.
    const bool isFirst = GetStage() == 1 && kind == kObjectFirstWallCore;
    const bool isSecond = GetStage() == 3 && kind == kObjectSecondWallCore;
    const int mission = isFirst ? kMissionFirstCores : kMissionSecondCores;
    if (!(isFirst || isSecond) || !IsStageRunning() || m_Missions.IsMissionCleared(mission)) return;
    if (isSecond && m_bBossKilled) return;  // that has just ended the stage
    const auto stands = [=](const AI3DefenseCore& core) { return core.GetKind() == kind && !core.HasFallen(); };
    // With three first cores and two of them fallen, the search still finds one and the mission
    // goes on; the fall of the third fails it. Second cores skip this search, so the first loss is
    // enough.
    if (isFirst && LevelList<AI3DefenseCore>::Find(stands)) return;  // of the second ones none may fall
    m_Missions.ChangeMissionState(mission, kMissionFailed);
    // Every core of the kind is shown as lost, also those that still stand.
    LevelList<AI3DefenseCore>::ForEach([=](AI3DefenseCore& core) {
        if (core.GetKind() == kind) core.ShowAsLost();
    });
    BeginGameState(kStateCoresLost);
}

// Adds up the first cores' health instead of judging each. Two cores of 1000 have to keep 1600
// together: 900 and 650 make 1550, which fails the mission. Without cores both sums are 0 and
// nothing happens. Healing can't undo the failure, since a decided mission doesn't change.
void CAI3DezivIdovur_GameRule::CheckCoresHealth() {
    constexpr float kLeast = 0.8f;  // of their health
    if (GetStage() != 1) return;
    float health = 0, whole = 0;
    LevelList<AI3DefenseCore>::ForEach([&](AI3DefenseCore& core) {
        if (core.GetKind() != kObjectFirstWallCore) return;
        health += core.GetHealth();
        whole += core.GetMaxHealth();
    });
    if (health < whole * kLeast) m_Missions.ChangeMissionState(kMissionCoresHealth, kMissionFailed);
}

// --- From clients

void CAI3DezivIdovur_GameRule::OnClientMessage(HCLIENT client, MessageReader message) {
    CAI3Base_GameRule::OnClientMessage(client, message);
    const auto number = static_cast<int>(message.ReadBits(16));
    switch (number) {
        case MSG_CS_JUMPSTAND_TRY_USE: OnJumpStandRequest(client, message, true); break;
        case MSG_CS_JUMPSTAND_END: OnJumpStandRequest(client, message, false); break;
        case MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4:
        case MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_START:
        case MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_STOP: OnC4Request(client, message, number); break;
        default: break;
    }
}

void CAI3DezivIdovur_GameRule::OnJumpStandRequest(HCLIENT client, MessageReader message, bool starts) {
    auto* const player = dynamic_cast<CAI3DezivIdovur_PlayerController*>(g_pCharacterMgr->GetCharacterByClient(client));
    // The end message is read with the same layout as the request to use a stand, so both need the
    // handle in the same place.
    const auto request = ReadRequest<GAMEPROTO_CS_JUMPSTAND_TRY_USE>(message);
    // The handle comes from the client, so it has to be one of the level's reported stands before
    // it is looked up.
    if (!player || !request || !std::ranges::count(m_JumpStands, request->m_hStand)) return;
    JumpStand* const stand = FindJumpStand(request->m_hStand);
    // The end of a flight is taken without asking the stand. A beginning needs its consent through
    // CanThrow, and BeginFlight then only marks the flight and notes its time.
    if (!starts)
        player->m_bJumpStandFlight = false;
    else if (stand && stand->CanThrow(*player))
        player->BeginFlight();
}

void CAI3DezivIdovur_GameRule::OnC4Request(HCLIENT client, MessageReader message, int number) {
    const auto index = static_cast<std::int32_t>(message.ReadBits(32));
    // The index comes from the client, too. The cast lets through only a Wesley Longbill, so a
    // number of another monster does nothing.
    auto* const boss = dynamic_cast<WesleyLongbill*>(FindAIObject(index));
    CCharacter* const player = g_pCharacterMgr->GetCharacterByClient(client);
    if (!boss || !player) return;
    switch (number) {
        case MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4: boss->BreakupSettingC4(player); break;
        case MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_START: boss->StartBreakupSettingC4(player); break;
        case MSG_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_STOP: boss->StopBreakupSettingC4(player); break;
        default: break;
    }
}
