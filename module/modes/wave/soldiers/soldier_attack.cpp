// Whether a soldier can hit his target, and what his shots do.

#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_ai.h"
#include "modes/wave/structures/wave_object.h"
#include "modes/wave/target_rules.h"
#include "modes/wave/team_stats.h"
#include "protocol/monster_notices.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Decides whether a soldier's shot can reach its target, and fires it. StandAttack starts the
// chain: GetAttackRangePos gets a line from GetAttackLine, which turns down targets behind a wall,
// and then follows that line with casts until something stops the shot. The outcome stays in
// m_bLineClear, which IsInAttackRange also reads: with a main target, a soldier without a clear
// line is not in range. Damage is worked out last, from the team's power, the distance and what
// was hit.
constexpr std::uint32_t kCastAtObjects = kCastObjects | kCastIgnoreNonSolid;
constexpr float kUsualReach = 3000;

/// Where to aim at something; nothing when it is gone.
std::optional<LTVector> GetAimPointOf(HOBJECT target) {
    if (GetObjectKind(target) == kTargetTower)
        if (const auto* const tower = FindObject<WaveObject>(target)) return tower->GetFirePosition();
    if (auto* const soldier = FindObject<AIServerObject_Wave>(target)) return soldier->GetAimPoint();
    LTVector position;
    if (!g_pServer->GetPosition(target, position)) return {};
    return position;
}

/// What a shot that meets something has hit; nothing when it goes through, as through all on its own side.
AIServerObject_Wave::AttackHit::Kind GetHitKind(HOBJECT object, int team) {
    using Hit = AIServerObject_Wave::AttackHit;
    // An object whose class isn't found is treated by its kind: as a player or a structure it
    // still stops the shot, as a monster it lets it pass.
    switch (GetObjectKind(object)) {
        case kTargetPlayer: {
            const auto* const player = FindObject<CCharacter>(object);
            return player && GetTeamRecordOfCharacter(player) == team ? Hit::kNothing : Hit::kPlayer;
        }
        case kTargetMonster: {
            const auto* const soldier = FindObject<AIServerObject_Wave>(object);
            return soldier && soldier->m_nTeam != team ? Hit::kSoldier : Hit::kNothing;
        }
        case kTargetTower:
        case kTargetCore: {
            const auto* const structure = FindObject<WaveObject>(object);
            return structure && structure->IsTeam(team) ? Hit::kNothing : Hit::kStructure;
        }
        default: return Hit::kNothing;
    }
}

/// A Shield card stops shots from the front.
bool IsStoppedByShield(const AIServerObject_Wave& soldier, const LTVector& position, HOBJECT target) {
    if (!IsShieldUp(target)) return false;
    LTRotation rotation;
    LTVector aim;
    g_pServer->GetRotation(target, rotation);
    // The product is negative when the target looks against the shot: facing (0, 0, -1) with a
    // shot along (0, 0, 1) gives -1, which is stopped, while a shot from behind gives 1. Exactly
    // sideways, 0, is stopped too. Without a squad there is no direction to test, and nothing is
    // stopped.
    const WaveSquadAI* const squad = soldier.GetSquad();
    return squad && g_pServer->GetPosition(squad->m_hTarget, aim) &&
           DotProduct3(GetRotationForward(rotation), Normalized(aim - position)) <= 0;
}

}  // namespace

// --- Line of fire

LTVector AIServerObject_Wave::GetAimPoint() {
    constexpr float kStoops = 70, kFeet = 5;
    const LTVector position = GetPosition();
    if (GetStateKind() == kWaveStateStandAttack || GetStateKind() == kWaveStateSmartMove) return position;
    LTVector halfExtents;
    g_pPhysics->GetDims(m_hObject, halfExtents);
    // With a half height of 20 the point drops by 15, with 90 by the full 70. A half height of 5
    // or less gives no drop.
    return position - LTVector{0, std::clamp(halfExtents.y - kFeet, 0.0f, kStoops), 0};  // still his body
}

bool AIServerObject_Wave::CheckAttackWallShot(HOBJECT target) {
    const std::optional<LTVector> aim = g_pServer->IsActive(target) ? GetAimPointOf(target) : std::nullopt;
    if (!aim) return true;
    if (GetObjectKind(target) != kTargetTower) return IsWallBetween(GetPosition(), *aim);
    // For a tower only the first thing on the way matters, and only the world blocks; meeting the
    // tower itself or another object does not.
    const auto hit = g_pServer->CastSegment(GetPosition(), *aim, kCastObjects);
    return hit && g_pPhysics->IsWorldObject(hit->object);
}

std::optional<AIServerObject_Wave::AttackLine> AIServerObject_Wave::GetAttackLine(HOBJECT target, const float* range) {
    constexpr float kFastest = 300;
    if (!m_Target.m_hObject) {
        PrintLog(PrintLevel::Debug, "Not ValidTarget AI Index = %d, \n", m_nAIIndex);
        return {};
    }
    if (CheckAttackWallShot(target)) {
        PrintLog(PrintLevel::Debug, "CheckAttackWallShot AI Index = %d, \n", m_nAIIndex);
        return {};
    }
    // The aim point can be dereferenced because CheckAttackWallShot has just returned false, which
    // it can't do without one. Keep that order.
    const LTVector from = GetPosition(), way = *GetAimPointOf(target) - from;
    // Moving lengthens the reach by the speed, up to 300: standing gives 3000, a speed of 400
    // gives 3300, and a range of 1000 at speed 250 gives 1250.
    const float reach = std::min(VectorLength(m_vVelocity), kFastest) + (range ? *range : kUsualReach);
    return AttackLine{from, from + Normalized(way) * reach, VectorLength(way)};
}

bool AIServerObject_Wave::GetAttackRangePos(HOBJECT target, AttackHit& hit, const float* range, const float* angle) {
    constexpr float kSureHit = 200, kThickness = 5;
    constexpr int kMostHits = 10;
    const TechCard* const card = FindObject<CCharacter>(target) ? FindTechCard(target) : nullptr;
    if (card && card->IsHiddenFromAI()) return false;
    const std::optional<AttackLine> line = GetAttackLine(target, range);
    if (!line) {
        PrintLog(PrintLevel::Debug, "GetAttackRangePos Failed AI Index = %d \n", m_nAIIndex);
        return false;
    }

    const LTVector place = PositionOf(target);
    // Nearer than 200 the range, angle and cast tests are skipped. The hit is then the target
    // itself, with kind kPlayer whatever it is.
    if (line->distance < kSureHit) {
        hit = {target, place, AttackHit::kPlayer};
        return true;
    }
    if (VectorDistanceSqr(line->from, place) >= VectorDistanceSqr(line->from, line->to)) return false;
    if (angle) {
        LTRotation rotation;
        g_pServer->GetRotation(m_hObject, rotation);
        const LTVector forward = GetRotationForward(rotation), way = place - line->from;
        // Heights are left out on both sides, so a target that is only higher or lower needs no
        // turn.
        if (AngleBetween(Normalized({way.x, 0, way.z}), Normalized({forward.x, 0, forward.z})) >= *angle) return false;
    }

    const LTVector direction = Normalized(line->to - line->from);
    LTVector from = line->from;
    bool isTarget = false;
    // Each object that lets the shot pass moves the start of the next cast 5 beyond it. With a
    // friend met at 500 and an enemy at 800, the second cast starts at 505 and finds the enemy.
    for (int i = 0; i < kMostHits; ++i) {
        const std::optional<CastHit> met = g_pServer->CastSegment(from, line->to, kCastAtObjects);
        if (!met) return false;
        isTarget = met->object == target;
        const bool isWorld = g_pPhysics->IsWorldObject(met->object);
        hit = {met->object, met->point, isWorld ? AttackHit::kStructure : GetHitKind(met->object, m_nTeam)};
        // The world ends the line, with success only if it is the target. After that, any enemy on
        // the way makes the line a clear one, not just the target.
        if (isWorld) return isTarget;
        if (hit.kind != AttackHit::kNothing) return true;
        from = met->point + direction * kThickness;
    }
    // All ten casts met something that lets shots pass, so the answer depends on whether the last
    // of them was the target.
    return isTarget;
}

bool AIServerObject_Wave::IsWithinRange(HOBJECT target, float range) {
    LTVector place, halfExtents;
    if (!g_pServer->GetPosition(target, place)) return false;
    g_pPhysics->GetDims(m_hObject, halfExtents);
    return VectorDistanceSqr(GetPosition() - LTVector{0, halfExtents.y, 0}, place) <= range * range;
}

bool AIServerObject_Wave::IsInAttackRange() {
    constexpr float kNearSubTarget = 300, kVeryNear = 50, kFastWalk = 200;
    if (!m_Target.m_hObject) return m_SubTarget.m_hObject && IsWithinRange(m_SubTarget.m_hObject, kNearSubTarget);
    if (GetStateKind() == kWaveStateCoverMove || !m_bLineClear) return false;
    float range = m_fAttackRange;
    auto* const player = m_Target.m_eType == kTargetPlayer ? FindObject<CCharacter>(m_Target.m_hObject) : nullptr;
    if (player && VectorDistanceSqr(GetPosition(), player->GetPosition()) <= kVeryNear * kVeryNear) {
        const float speed = VectorLength(m_vVelocity);
        // Both head the same way, less than 90 degrees apart. At a speed of 400 and a player's
        // m_fMoveSpeed of 400, a range of 300 becomes 300 + 0.5 * 800 = 700.
        if (DotProduct3(m_vMoveDir, player->m_vFacing) > 0 && speed >= kFastWalk)
            range += 0.5f * (player->m_fMoveSpeed + speed);
    }
    return IsWithinRange(m_Target.m_hObject, range);
}

// --- Shots

void AIServerObject_Wave::StandAttack(HOBJECT target) {
    constexpr std::int32_t kChest = 3;
    constexpr float kClose = 300, kCloseBonus = 200, kFatalBonus = 99999;
    if (!m_bInChaseRange || !m_bCanAttack || !WaveObjectSets::GetInstance().IsValidTarget(target) || !GetSquad())
        return;

    AttackHit hit;
    const bool isClear = GetAttackRangePos(target, hit);
    // The squad hears only of a change. Reset leaves the flag false, so a first try that is
    // blocked sends nothing.
    if (isClear != m_bLineClear) {
        m_bLineClear = isClear;
        PrintLog(PrintLevel::Debug, isClear ? "WaveStandAttack AttackSuccess" : "WaveStandAttack AttackFaild");
        TellSquad(isClear ? kSquadNoticeLineClear : kSquadNoticeLineBlocked);
    }
    if (!isClear) return;

    const LTVector position = GetPosition();
    const bool isStopped = IsStoppedByShield(*this, position, target);
    if (hit.kind != AttackHit::kNothing)
        SendToClient(
            Pack(MSG_SC_WAVE_AI_FIRE, GAMEPROTO_SC_WAVE_AI_FIRE{.m_hObject = m_hObject, .m_hTarget = hit.object}), {});
    if (isStopped) SendStoppedByShield(*FindObject<CCharacter>(target), kDamageSoldierShotOnShield);

    RefreshAttackPower();
    m_bCloseToTarget = VectorDistanceSqr(position, PositionOf(target)) < kClose * kClose;
    const bool hitsSoldier = hit.kind == AttackHit::kSoldier;
    float damage = WaveTeamStats::GetInstance().ScaleDamage(static_cast<float>(m_AIData.nAttackDamage), m_nTeam);
    // The bonus is added before the doubling. From a scaled damage of 50, a soldier farther off
    // gets 100, a close one (50 + 99999) * 2 = 200098, and any other close target 250.
    if (m_bCloseToTarget) damage += hitsSoldier ? kFatalBonus : kCloseBonus;
    if (hitsSoldier) damage *= 2;
    // A shot stopped by the shield is still sent, with an amount of 0.
    DamageStruct{.m_fDamageAmount = isStopped ? 0 : damage,
                 .m_tWeaponType = kSoldierGun,
                 .m_eDamageType = kDamageSoldierShot,
                 .m_nHitNode = kChest}
        .Send(m_hObject, target);
}
