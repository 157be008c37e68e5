// The bonus round: drones rise from the yard and fly along the level's paths, and the players shoot them.
#include "ai/level/sl_node.h"
#include "ai/skills/parked_monsters.h"
#include "modes/defence/level/path_point.h"
#include "modes/defence/monsters/event_flyer.h"
#include "modes/defence/shipyard/rule.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/object_list.h"

#include <algorithm>
#include <utility>

void CShipyard_GameRuleAI2Mode::AddPathPoint(HOBJECT object) {
    const auto toPoint = [](HOBJECT point) { return FindObject<AI2PatternObject>(point); };
    const AI2PatternObject* const point = toPoint(object);
    if (!point) return;
    std::vector<HOBJECT>& path = m_Paths[point->GetGroup()];
    path.push_back(object);
    // Sorted at each arrival, because points may announce themselves in any order. Points of equal
    // order stay as they arrived, and one whose object is no longer found counts as order 0.
    std::ranges::stable_sort(path, {}, [=](HOBJECT other) { return toPoint(other) ? toPoint(other)->GetOrder() : 0; });
}

void CShipyard_GameRuleAI2Mode::ReadBonusTuning() {
    CGameRuleAI2ModeEx::ReadBonusTuning();
    m_Drones.clear();
    CallScriptFunction("Shipyard_SetBonusRespawnData", m_Drones);
}

LTVector CShipyard_GameRuleAI2Mode::GetEjectPosition(const DroneRow& row) const {
    LTVector position;
    g_pServer->GetPosition(FindSLNodeHandle(static_cast<std::int16_t>(row.nEjectIndex), kSLNodeNormal), position);
    return position;
}

// Gives a default position for a path number without points. The first element can be taken
// without a check for emptiness, since AddPathPoint fills a list as soon as it creates it.
LTVector CShipyard_GameRuleAI2Mode::GetPathStart(const DroneRow& row) const {
    LTVector position;
    const auto path = m_Paths.find(row.nPassIndex);
    if (path != m_Paths.end()) g_pServer->GetPosition(path->second.front(), position);
    return position;
}

/// Each row has one drone ready outside the level.
void CShipyard_GameRuleAI2Mode::PrepareDrone(DroneRow& row) {
    // The second argument is the vector from the eject position to the start of the path, the way
    // the drone will later leap.
    const AI2ServerObject* const drone =
        CreateParkedMonster(row.strAIClassName, GetPathStart(row) - GetEjectPosition(row));
    row.m_hPrepared = drone ? drone->m_hObject : HOBJECT{};
}

void CShipyard_GameRuleAI2Mode::PrepareBonusRound() {
    m_Bonus.m_nTarget = 0;
    for (DroneRow& row : m_Drones) {
        // A negative count becomes 0, or it would lower the target: rows of 3 and -1 make a target
        // of 3.
        row.nMaxCount = std::max(row.nMaxCount, 0);
        m_Bonus.m_nTarget = CappedSum(m_Bonus.m_nTarget, row.nMaxCount);
        if (row.nMaxCount > 0) PrepareDrone(row);
    }
}

void CShipyard_GameRuleAI2Mode::UpdateBonusRound(float seconds) {
    constexpr float kShortestInterval = 0.5f;  // seconds
    CGameRuleAI2ModeEx::UpdateBonusRound(seconds);
    const float now = g_pRoundMgr ? g_pRoundMgr->m_fRoundPlayTime2 : 0;
    // The base may have used up the time just now, so this is checked after its update, and
    // nothing more is launched.
    if (m_Bonus.m_fTimeLeft <= 0) return;
    for (DroneRow& row : m_Drones) {
        if (row.fNextTime > now || row.nEjectCount >= row.nMaxCount) continue;
        LaunchDrone(row);
        // Counted from now and not from the time that was due, so a late update doesn't cause a
        // burst. An interval of 0.1 is raised to 0.5.
        row.fNextTime = now + std::max(row.fRespawnIntervalTime, kShortestInterval);
        // The launch counts even if no drone was ready. With a maximum of 3, a new one is prepared
        // after the first and second launch, not after the third.
        if (++row.nEjectCount < row.nMaxCount) PrepareDrone(row);
    }
}

/// It jumps out to its path. Drones fly on from there, all others walk.
void CShipyard_GameRuleAI2Mode::LaunchDrone(DroneRow& row) {
    constexpr float kTimeRate = 30, kDegrees = 20;
    // The handle is taken out of the row, so the row can't launch the same monster twice.
    auto* const monster = FindObject<AI2ServerObject>(std::exchange(row.m_hPrepared, {}));
    if (!monster) return;
    const LTVector from = GetEjectPosition(row);
    // If the throw isn't possible, the monster is set down at the eject position and goes on from
    // there.
    if (!ThrowParkedMonster(*monster, from, GetPathStart(row), {}, kTimeRate, kDegrees)) monster->Unpark(from);
    const auto path = m_Paths.find(row.nPassIndex);
    if (auto* const drone = dynamic_cast<AI2EventServerObject*>(monster))
        drone->SetPath(path != m_Paths.end() ? path->second : std::vector<HOBJECT>{});
}

/// One that has flown its whole path is gone, but nobody has shot it.
void CShipyard_GameRuleAI2Mode::OnBonusDeath(AI2ServerObject& monster, const MonsterDiedMessage& death) {
    if (!death.m_bSpecialKill) AddBonusKill();
    // Counted apart from the bonus kills: m_bSpecialKill has no say here, only CountsAsKill does.
    if (CountsAsKill(monster)) ++m_nProgress;
}
