// Its minions, and its flights: to the perch from where it watches them, and down again.

#include "ai/fight_tools.h"
#include "ai/kinds.h"
#include "ai/path_tools.h"
#include "character/character_mgr.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/minions.h"
#include "modes/tower_canyon/monsters/machine_gargoyle.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/rule.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/message_class.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <numbers>
#include <utility>

// Perches are counted up from 1 until a name has no position, so their numbers must have no gap:
// without 03, a perch 04 is never looked at. An equal distance keeps the earlier one. The result
// is null when there is no perch nearer than the starting limit.
HOBJECT MachineGargoyle::FindNearestWorldModel() {
    const LTVector place = GetEnginePosition(*this);
    float best = 1000000;
    HOBJECT nearest;
    for (int i = 1;; ++i) {
        const HOBJECT object = FindFirstObject("WorldModel_Mach_Gargoyle_0" + std::to_string(i));
        LTVector perch;
        if (!g_pServer->GetPosition(object, perch)) break;
        const float distance = VectorDistance(perch, place);
        if (distance >= best) continue;
        best = distance;
        nearest = object;
    }
    if (!nearest && !std::exchange(m_bToldOfPerches, true))
        PrintLog(PrintLevel::Error, "%s has no perch: there is no WorldModel_Mach_Gargoyle_01", m_strTypeName);
    return nearest;
}

// --- Minions

void MachineGargoyle::CallMinion(int row, const char* name, int group) {
    // The rule comes first, so that no minion is created that nothing could then put at its group
    // point.
    CAI3Base_GameRule* const rule = GetAI3Rule();
    AI3ServerObject* const minion = rule ? CreateMinion(row, name) : nullptr;
    if (!minion) return;
    rule->SpawnAtGroupPoint(*minion, group);
    EarnsNothing(*minion);
}

void MachineGargoyle::CallMachineGecko() {
    const auto& monsters = m_pOwnerManager->m_mapAIObjects;
    // Living geckos on the whole map count here, whoever called them.
    const auto living = std::ranges::count_if(
        monsters, [](const auto& entry) { return entry.second->m_bAlive && entry.second->GetAIKind() == kGeckoKind; });
    // They come as a full group or not at all. With a maximum of 6 and 3 to a call, 4 living ones
    // make 7 and it calls none, while 3 make 6 and it calls all three.
    if (living + m_nGeckoCount > m_nGeckoMax) return;
    StopMoving();
    SendSkillInfo(kCallGecko);
    BeginStep("M-skill_05");
    for (int i = 0; i < m_nGeckoCount; ++i) CallMinion(kGeckoKind, "MachineGecko", m_nGeckoGroup);
}

/// They come one after the other, whatever it does meanwhile.
void MachineGargoyle::CallBatteryBot() {
    StopMoving();
    SendSkillInfo(kCallBot);
    BeginStep("M-skill_03_1");
    // This only sets the number; UpdateBotCalls brings the bots. A new call replaces what is still
    // pending and adds nothing to it.
    m_nPendingBots = m_nBotCount;
}

// The clock runs only while bots are pending, so the first comes a full interval after the call.
// One update calls one bot at most, and time beyond the interval is dropped: with an interval of 1
// second, an update that reaches 1.2 starts again from 0.
void MachineGargoyle::UpdateBotCalls(float seconds) {
    if (m_nPendingBots <= 0) return;
    m_fBotClock += seconds;
    if (m_fBotClock < m_fBotInterval) return;
    m_fBotClock = 0;
    --m_nPendingBots;
    CallMinion(kBatteryBotKind, "BatteryBot", m_nBotGroup);
}

// --- Along a curve

void MachineGargoyle::StartFlight(Flight flight, const std::vector<LTVector>& points, float seconds) {
    m_FlightPath.m_eMode = SplinePath::CatmullRom;
    m_FlightPath.Build(points, true, false);
    m_eFlight = flight;
    m_fFlightTime = 0;
    m_fFlightDuration = seconds;
    // Held until Fly has reached the end of the curve and lets go.
    m_bHoldPosition = true;
}

/// Longer flights are faster, and all end a little early.
void MachineGargoyle::Fly(float seconds) {
    constexpr float kLongest = 2, kDrift = 0.1f;
    m_fFlightTime += seconds;
    // The lower limit keeps the division below from a zero duration.
    const float duration = std::clamp(m_fFlightDuration, 0.01f, kLongest);
    // The drift adds a tenth for each second flown. A flight of 2 seconds advances by 0.5 + 0.1 a
    // second and ends after about 1.67; one of 1 second ends after about 0.91.
    const float progress = std::min(m_fFlightTime / duration + m_fFlightTime * kDrift, 1.0f);
    PathStep{*this}.GoTo(m_FlightPath.GetPoint(progress));
    ResendVelocity();
    if (progress < 1) return;
    m_bHoldPosition = false;
    // The flight is cleared before the next step begins, while its old value still chooses that
    // step.
    if (std::exchange(m_eFlight, kOnGround) == kFliesToPerch)
        OnPerchReached();
    else
        BeginStep("M-skill_04_2");
}

// --- To the perch, and down

void MachineGargoyle::FlyToPerch() {
    constexpr float kPart = 0.6f, kAbovePerch = 120, kRise = 750;
    const LTVector place = GetEnginePosition(*this);
    LTVector perch;
    if (!g_pServer->GetPosition(FindNearestWorldModel(), perch)) return ReturnToIdle();
    perch.y += kAbovePerch;
    // The middle point of the curve lies at this part of the way and is raised by kRise. The same
    // shortened way gives the duration, one second a metre: for a perch 30 metres off that is 18
    // seconds, which Fly cuts to its longest.
    const LTVector way = (perch - place) * kPart;
    const LTVector back = WayOverGround(perch, place);
    // Right under or over the perch there may be no direction, and a zero vector can't be
    // normalized.
    if (back != LTVector{}) SetFacing(Normalized(back));
    PlaySkillAnimation(kAnimJump, "M-skill_03_2", 0);
    StartFlight(kFliesToPerch, {place, place + way + LTVector{0, kRise, 0}, perch}, VectorLength(way) / kCentimetres);
}

/// There it takes less damage.
void MachineGargoyle::OnPerchReached() {
    BeginStep("M-skill_03_3", kAnimJump, m_fPerchTime);
    // The usual scale is kept for LeavePerch while the reduced one takes its place: a scale of 1
    // with 30 percent becomes 0.3. A second arrival without LeavePerch in between would keep the
    // reduced scale as the usual one.
    m_fUsualDamageScale =
        std::exchange(m_AIData.fDamageScale, m_AIData.fDamageScale * static_cast<float>(m_nPerchDamage) / 100);
}

void MachineGargoyle::LeavePerch() {
    constexpr float kWay = 1000, kAngle = std::numbers::pi_v<float> / 4, kLaunchSpeed = 12.8f;
    // This has to come before the flying attack, which leaves the method early. Without a living
    // player that attack doesn't start, and it jumps down as on other floors.
    m_AIData.fDamageScale = m_fUsualDamageScale;
    if (IsHardFloorNow() && StartFlyingAttack()) return;
    const float seconds = BeginStep("M-skill_03_4");
    const LTVector landing = FindLanding(kWay);
    const float metres = VectorDistance(GetEnginePosition(*this), landing) / kCentimetres;
    GetAI3Controller()->SetJump(landing, metres * (seconds > 0 ? seconds : 1), kAngle, kLaunchSpeed);
    m_bStateFlag = true;
}

// It tries the farthest place ahead first and comes nearer by tenths: for 1000 cm that is 1000,
// 900 and so on to 100. The first ground with a polygon of the mesh near it wins. If none has one,
// it takes the ground below itself without asking the mesh.
LTVector MachineGargoyle::FindLanding(float distance) const {
    constexpr int kSteps = 10;
    const LTVector place = GetEnginePosition(*this), foot{0, m_fHoverHeight, 0};
    LTVector way = GetForward(*this);
    way.y = 0;
    Normalize(way);
    for (int step = kSteps; step > 0; --step) {
        const LTVector ground = FindGroundBelow(place + way * (distance * static_cast<float>(step) / kSteps));
        if (g_pNavMeshManager && g_pNavMeshManager->FindNearestPoly(ground, static_cast<unsigned>(m_nSearchFlag)))
            return ground + foot;
    }
    return FindGroundBelow(place) + foot;
}

// --- On hard floors: down through a player, and on as far as there is floor

bool MachineGargoyle::StartFlyingAttack() {
    constexpr float kStep = 0.01f, kSeconds = 2;
    constexpr int kMostSteps = 200;
    const LTVector place = GetEnginePosition(*this);
    CCharacter* const victim = g_pCharacterMgr->GetRandomAliveHuman();
    if (!victim) return false;
    LTVector end = victim->GetPosition();
    // The step is a hundredth of the way and has no height, so the end stays as high as the
    // victim.
    const LTVector way = end - place, step{way.x * kStep, 0, way.z * kStep};
    // At most 200 steps lead on beyond the victim, twice the way to it: from 10 metres away it can
    // go 20 further. The first step that can't be reached ends this, and so does a victim straight
    // above or below, for whom the step is zero.
    for (int i = 0; i < kMostSteps && step != LTVector{} && IsReachable(end, end + step, true); ++i) end += step;
    // Each flight begins with no hits from the one before.
    m_FlightHits = {};
    SendSkillInfo(kFlyingAttack);
    PlaySkillAnimation(kAnimJump, "M-skill_04_1", 0);
    // The two middle points are measured on the way to the victim, not to the extended end: a
    // short rise first, then a dive below the straight line. The time is the same however far the
    // end lies.
    StartFlight(kFliesAtPlayers,
                {place, place + way * 0.1f + LTVector{0, 300, 0}, place + way * 0.3f - LTVector{0, 500, 0}, end},
                kSeconds);
    return true;
}

void MachineGargoyle::EndFlyingAttack() {
    MessageWriter notice = PackSkillInfo(kFlyingAttackEnd);
    // The place is written before the return to idle, so clients get the one where the attack
    // ended.
    notice.WritePosition(GetEnginePosition(*this));
    SendToClient(notice, {});
    ReturnToIdle();
}
