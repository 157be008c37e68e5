// What a monster reaches: who stands in its way, whether its target is near enough, whom its shots and blows hit.

#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "ai/skills/steered_skills.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/texture_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/fire.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

// Decides whether a monster's attack reaches somebody and deals the damage. StrikeTarget gathers
// hit records through CanHitTarget, which settles the matter by distance and chance or sends a
// Shot from object to object along the aim line; records whose state isn't 0 then turn into
// damage. UpdateProximityAttack is a second way to do harm and needs no aim: it refills a
// readiness flag per player, lets SpareGrabbed clear the flag of a held one, and hurts whoever is
// still ready and near. The remaining functions answer questions of distance, direction and
// company for the monster's decisions.
constexpr std::size_t kMostHits = 10;
constexpr float kSureHit = 200;
// Added to the start of the next cast when the thing hit doesn't count as passed, so that the same
// object isn't met again at once.
constexpr float kThickness = 5;  // of what a shot goes through
// Upper limits on the casts of one shot. Each thing met costs one step, so a short-reach shot
// looks at three things at the most.
constexpr int kLongReachSteps = 10, kShortReachSteps = 3;

constexpr int kPatrol = 34, kReturnHome = 35;  // move animations
constexpr int kWallMesh = 4;

constexpr int kFirstHoldingState = 5;  // of the grab skill; before them it is on its way
constexpr float kAtHome = 1;
constexpr std::uint32_t kDespawnSoon = 10;  // ms

// Safe to ask with null or with something that isn't a monster: the cast then gives null and the
// answer is false.
bool IsPatrolling(const BaseClass* object) {
    const auto* const monster = dynamic_cast<const AIServerObject*>(object);
    return monster && monster->m_bAIObject && monster->m_eMoveAnim == kPatrol;
}

/// The level's fixed geometry, where its surface lets no shot through.
bool IsStoppingHit(const CastHit& hit) {
    // Objects that aren't part of the world never stop a shot here; Shot::Passes deals with those.
    if (!g_pPhysics->IsWorldObject(hit.object)) return false;
    const TextureBute* const texture = GetTextureBute(static_cast<int>(hit.surface));
    // A surface without a texture record counts as solid.
    return !texture || texture->WallShotEnabled == 0;
}

/// A shot on its way through what doesn't stop it.
class Shot {
public:
    Shot(HOBJECT shooter, const LTVector& from, const LTVector& to, const LTVector& direction, bool accurate,
         std::vector<AIHitRecord>* hits)
        : m_hShooter(shooter),
          m_vFrom(from),
          m_vTo(to),
          m_vDirection(direction),
          m_bAccurate(accurate),
          m_pHits(hits) {}

    /// Whether it has reached the target within so many things.
    bool Reaches(HOBJECT target, int steps) {
        // Casts again and again towards the same end point, moving the start behind whatever was
        // met. Meeting the target doesn't end the loop, so people behind it are still recorded
        // until a wall, the end of the line or the step limit.
        bool reached = false;
        for (int i = 0; i < steps; ++i) {
            // The shooter is filtered out because the line starts within its own body.
            const auto hit = g_pServer->CastSegment(m_vFrom, m_vTo, kCastObjects | kCastIgnoreNonSolid,
                                                    [this](HOBJECT object) { return object != m_hShooter; });
            if (!hit) break;
            // An inaccurate shot can't reach its target, even when the line happens to cross it.
            reached |= m_bAccurate && hit->object == target;
            if (IsStoppingHit(*hit)) {
                // State 0 marks the wall. StrikeTarget deals no damage for it, yet it counts as a
                // hit when the attack interval is started.
                Record(*hit, 0);
                break;
            }
            // From a hit at x = 100 with the direction along x, the next cast starts at 101 behind
            // something passed and at 105 behind anything else.
            m_vFrom = hit->point + m_vDirection * (Passes(*hit) ? 1 : kThickness);
        }
        return reached;
    }

private:
    void Record(const CastHit& hit, int state) {
        // Further hits are dropped silently once the list holds kMostHits. A null list means that
        // the caller wants only the yes or no.
        if (m_pHits && m_pHits->size() < kMostHits) m_pHits->push_back({hit.object, hit.point, state, hit.surface});
    }
    // Besides answering how far to move on, this writes the hit record: state 1 for a character, 2
    // for another visible object. Calling it twice for one hit would record it twice.
    bool Passes(const CastHit& hit) {
        if (!(g_pCommon->Flags(hit.object, FlagWord::Main) & kFlagVisible)) return false;
        const BaseClass* const object = g_pServer->ObjectOf(hit.object);
        if (!object) return false;
        const auto* const character = dynamic_cast<const CCharacter*>(object);
        // Characters run by the AI leave before Record, so a shot that crosses them adds no entry
        // to the list.
        if (character && character->m_bAIObject) return IsPatrolling(character);
        if (m_bAccurate) Record(hit, character ? 1 : 2);
        return character != nullptr;
    }

    HOBJECT m_hShooter;
    LTVector m_vFrom, m_vTo, m_vDirection;
    bool m_bAccurate;
    std::vector<AIHitRecord>* m_pHits;
};

/// Where a shot starts and what it is aimed at.
struct Aim {
    LTVector from, to;
    float distance = 0;  ///< to the target
};

// Gives nothing when the monster has no weapon record or the target has no position. The end point
// lies at full reach in the target's direction, not at the target: with a reach of 600 and a
// target 400 away, the line runs 200 past it.
std::optional<Aim> GetAttackPoints(const AIServerObject& monster, const LTVector& position, HOBJECT target,
                                   bool longReach, const float* range) {
    constexpr float kShoulder = 77, kAimHeight = 80, kFastest = 300;
    const WeaponBute* const weapon = monster.m_pWeapon ? monster.m_pWeapon->m_pRecord : nullptr;
    LTVector place, dims;
    if (!weapon || !g_pServer->GetPosition(target, place)) return {};
    g_pPhysics->GetDims(target, dims);
    // A long reach takes the range for the current game type, a short one the plain range of the
    // weapon record. A range given by the caller replaces both.
    const float own = longReach ? GetWeaponDamageValue(weapon, GetGameType(), WeaponValue::Range) : weapon->Range;
    // A moving monster reaches further by its own speed, up to 300. Range 500, factor 1 and speed
    // 100 give 600; at speed 900 it would be 800.
    const float reach =
        (range ? *range : own) * RuleHook_GetRacingFactor63() + std::min(VectorLength(monster.m_vVelocity), kFastest);
    const float size = longReach ? 1 : RuleHook_GetRacingFactor61();
    // Only the two heights are scaled by size. The target's height shifts the end point by dims.y
    // - 80, so dims.y = 100 raises it by 20 and dims.y = 50 lowers it by 30.
    return Aim{position + LTVector{0, kShoulder * size, 0},
               position + Normalized(place - position) * reach + LTVector{0, (dims.y - kAimHeight) * size, 0},
               VectorDistance(position, place)};
}

// Reads m_pWeapon without a check, so the caller must have made sure of it, as StrikeTarget does
// on entry.
void SendFire(AIServerObject& monster, const AIHitRecord& hit) {
    constexpr std::uint32_t kBody = 1, kBodyNode = 3, kFirstSurface = 2;
    const bool isBody = FindObject<CCharacter>(hit.hObject) != nullptr;
    const LTVector from = monster.GetPosition();
    GAMEPROTO_SC_FIRE notice{.m_hShooter = monster.m_hObject,
                             .m_nWeaponId = monster.m_pWeapon->m_nWeaponId,
                             .m_vDirection = Normalized(hit.vPoint - from),
                             .m_nBulletCount = 1,
                             .m_vPosition = from};
    notice.m_Bullets[0].m_nHitCount = 1;
    // One field tells bodies and surfaces apart: a body gives 1, and anything else gives 2 plus
    // its surface, so surface 4 is sent as 6.
    notice.m_Bullets[0].m_Hits[0] = {
        .m_vPoint = hit.vPoint,
        .m_nHitKind = static_cast<std::uint8_t>(isBody ? kBody : kFirstSurface + hit.nSurface),
        .m_hObject = hit.hObject,
        .m_nHitNode = isBody ? kBodyNode : 0};
    SendToClient(Pack(MSG_SC_FIRE, notice), {});
}

DamageStruct MakeBlow(const AIServerObject& monster) {
    // The bonus belongs to the room and is shared by its monsters; ApplyCreationRecord adds to it.
    // A bonus of 20 and an attack damage of 100 make a blow of 120.
    return {.m_fDamageAmount = GetRoomInfo()->fAIAttackBonus + static_cast<float>(monster.m_AIData.nAttackDamage),
            .m_tWeaponType = GetWeaponIdInHand(monster),
            .m_eDamageType = kDamageMelee};
}

}  // namespace

// Returns the first living body found in the neighbouring cells, which needn't be the nearest. The
// position is written only when a body is returned.
AIServerObjectBase* FindBodyAt(AIServerObjectManager* manager, const AIServerObjectBase& own, const LTVector& point,
                               LTVector& position) {
    std::array<AIGridCell*, 9> cells{};
    if (!manager || !manager->GetGridNeighbours(cells, point)) return nullptr;
    const float factor = RuleHook_GetRacingFactor63();
    for (const AIGridCell* const cell : cells) {
        if (!cell) continue;
        for (AIServerObjectBase* const other : cell->m_vecObjects) {
            if (!other || other == &own || other->m_nHealth <= 0) continue;
            const LTVector place = other->CCharacter::GetPosition();
            // Two circles touch when their centres are as far apart as both radii together: radii
            // of 30 and 40 with a factor of 1 block at 70 or less. The test compares squares and
            // so needs no root.
            const float reach = (other->m_fBodyRadius + own.m_fBodyRadius) * factor;
            if (VectorDistanceSqr(point, place) > reach * reach) continue;
            position = place;
            return other;
        }
    }
    return nullptr;
}

// Only the end of the step is tested, not the way to it, so a long step can pass over a body.
AIServerObjectBase* AIServerObject::FindBlockingAIObject(const LTVector& /*from*/, const LTVector& to,
                                                         LTVector& position) {
    return FindBodyAt(m_pOwnerManager, *this, to, position);
}

// A monster on walls, on patrol or walking random nodes is never in range, whatever its target.
// Otherwise the first target decides alone while it is active, and the second one is asked about
// only without it.
bool AIServerObject::IsTargetInAttackRange() {
    if (m_nSearchFlag == kWallMesh || m_eMoveAnim == kPatrol || m_eBehaviorState == kAIStateRandomNode || m_bWallNavi)
        return false;
    const float factor = RuleHook_GetRacingFactor63();
    if (BaseClass* const target = g_pServer->ObjectOf(m_Target.m_hObject);
        target && g_pServer->IsActive(m_Target.m_hObject)) {
        constexpr float kVeryNear = 50, kFastWalk = 200;
        float range = factor * m_fCurrentRange;
        auto* const character = dynamic_cast<CCharacter*>(target);
        if (m_Target.m_eType == kAITargetCharacter && character &&
            VectorDistanceSqr(CCharacter::GetPosition(), character->CCharacter::GetPosition()) <=
                kVeryNear * kVeryNear) {
            const float speed = VectorLength(m_vVelocity);
            // The monster moves the way the character is facing, so it is running after it. Half
            // of both speeds is added to make up for the movement: 300 and 400 add 350 to the
            // range.
            if (DotProduct3(m_vMoveDir, character->m_vFacing) > 0 && factor * kFastWalk <= speed)
                range += 0.5f * speed + 0.5f * character->m_fMoveSpeed;
        }
        return IsWithinDistance(m_hObject, m_Target.m_hObject, range);
    }
    constexpr float kNearSecondTarget = 300;
    return m_SecondTarget.m_hObject &&
           IsWithinDistance(m_hObject, m_SecondTarget.m_hObject, factor * kNearSecondTarget);
}

// Tests run from cheap to costly, and several of them give the answer before a ray is cast. Hits
// are appended to the list, and the return value tells only about the target: records can exist
// although the answer is false, such as people or a wall in the way.
bool AIServerObject::CanHitTarget(HOBJECT target, const HitTest& test, std::vector<AIHitRecord>* hits) {
    if (!m_pWeapon || !target) return false;
    // Looks at the kind of the monster's own target, not at the handle passed in.
    const bool isStructure = m_Target.m_eType >= kAITargetBreakable && m_Target.m_eType <= kAITargetDoor;
    if (!test.anyObject && !isStructure && !g_pCharacterMgr->GetCharacterByHandle(target)) return false;
    const LTVector position = GetPosition();
    std::optional<Aim> aim = GetAttackPoints(*this, position, target, test.longReach, test.range);
    if (!aim) return false;
    LTVector place;
    g_pServer->GetPosition(target, place);
    const LTVector direction = Normalized(aim->to - aim->from);
    // The length of the aim line, speed and heights included, and not the distance to the target;
    // that one is in aim->distance.
    const float reach = VectorDistance(aim->from, aim->to);
    const auto hitSurely = [&] {
        // State 1 makes it a hit that is paid out as damage, placed at the target's position.
        if (hits) hits->push_back({target, place, 1});
        return true;
    };
    if (test.anyObject && IsPatrolling(g_pServer->ObjectOf(target))) {
        if (reach < m_fChaseRange) return hitSurely();
        if (reach < m_fAttackRange) {  // the farther, the less likely
            // With a chase range of 300 and an attack range of 1000 the width is 700. A reach
            // below 700 hits surely; a reach of 800 gives 200 / 700 + 0.5, about 0.79. A failed
            // draw ends the test without a cast. The width is kept at 1 or more so that equal
            // ranges don't divide by zero.
            const int width = TruncateToInt32(m_fAttackRange - m_fChaseRange);
            if (TruncateToInt32(reach - static_cast<float>(width)) < 0) return hitSurely();
            const float chance =
                static_cast<float>(TruncateToInt32(m_fAttackRange - reach)) / static_cast<float>(std::max(width, 1)) +
                0.5f;
            return GetRandomFloat(0, 1) < chance && hitSurely();
        }
    }
    // This near, neither the cone nor what stands between them is looked at. That is why
    // StrikeTarget checks its own angle before it comes here.
    if (aim->distance < kSureHit) return hitSurely();
    if (VectorDistanceSqr(CCharacter::GetPosition(), place) >= reach * reach) return false;
    if (test.inFront && !IsInFrontCone(target, test.angle)) return false;

    // An accuracy of 0.6 succeeds for draws below 600 out of 1000; 1 or more needs no draw.
    const bool accurate = test.accuracy >= 1 || GetRandomFloat(0, 1000) < test.accuracy * 1000;
    if (!accurate) {
        constexpr float kAimHeight = 80;
        LTVector dims;
        g_pPhysics->GetDims(target, dims);
        // Takes back the height that GetAttackPoints added, before the scatter is applied.
        aim->to.y -= dims.y - kAimHeight;
        const auto scatter = static_cast<float>(GetRandomInt(0, TruncateToInt32(reach)));
        // One amount is used for all three axes, so a missed shot strays along a single diagonal,
        // up or down, by as much as the whole reach.
        const float side = GetRandomInt(0, 1) == 0 ? scatter : -scatter;
        aim->to += LTVector{side, side, side};
    }
    return Shot(m_hObject, aim->from, aim->to, direction, accurate, hits)
        .Reaches(target, test.longReach ? kLongReachSteps : kShortReachSteps);
}

// The damage and its type are ignored: the blow comes from the monster's own values through
// MakeBlow.
bool AIServerObject::AttackHitTest(AITargetRecord& target, float reach, float angle, float /*damage*/,
                                   int /*damageType*/) {
    return StrikeTarget(*this, target, MakeBlow(*this), {reach, angle});
}

// True means that the blow was carried out, not that it hurt somebody. It is false only when the
// monster is on its way home or lacks a target or a weapon record.
bool StrikeTarget(AIServerObject& monster, const AITargetRecord& target, const DamageStruct& blow,
                  const BlowArea& area) {
    if (monster.m_bReturnHome || !target.m_hObject || !monster.m_pWeapon || !monster.m_pWeapon->m_pRecord) return false;
    std::vector<AIHitRecord> hits;
    const auto collect = [&](HOBJECT object, AIServerObject::HitTest test) {
        if (area.angle > 0 && !monster.IsInFrontCone(object, &area.angle)) return;  // however near it is
        // Zero or less leaves the weapon's own range in force. The pointer is used only during the
        // call below, while the area still exists.
        if (area.reach > 0) test.range = &area.reach;
        std::vector<AIHitRecord> found;
        monster.CanHitTarget(object, test, &found);
        // Tests of several players can cross the same person, so an object is kept once, with its
        // first record; otherwise one blow would hurt it twice.
        for (const AIHitRecord& hit : found)
            if (hits.size() < kMostHits && !std::ranges::count(hits, hit.hObject, &AIHitRecord::hObject))
                hits.push_back(hit);
    };
    const bool isCharacter = target.m_eType == kAITargetCharacter;
    if (monster.m_bUseFarRange) {
        collect(
            target.m_hObject,
            {.longReach = true, .accuracy = isCharacter ? monster.m_AIData.fRangeScale : 1, .anyObject = !isCharacter});
    } else if (isCharacter) {
        // A near blow at a character is tried on all listed players, not only on the target, so
        // one swing can hurt several.
        for (const PlayerInformation& player : monster.m_listPlayerInfo) collect(player.hCharacter, {});
    } else {
        collect(target.m_hObject, {.anyObject = true});
    }

    for (const AIHitRecord& hit : hits) {
        if (hit.eState == 0) continue;
        if (monster.m_bUseFarRange) SendFire(monster, hit);
        blow.Send(monster.m_hObject, hit.hObject,
                  IsAIServerObject(hit.hObject));  // only people may still be out of reach
    }
    // Any record starts the interval, a wall included. With an empty list the timer is left as it
    // was.
    if (!hits.empty())
        monster.m_pTimer[kAttackIntervalTimer]->Start(static_cast<std::uint32_t>(monster.m_nAttackInterval));
    return true;
}

// --- Players who come near are hurt at once

namespace {

/// Nobody is hurt while the monster flies to grab somebody, and whoever it holds is spared.
bool SpareGrabbed(AIServerObject& monster) {
    const auto* const grab = dynamic_cast<const ServerGrabSkill*>(monster.m_pCurrentSkill);
    const int state = grab ? grab->GetState() : 0;
    if (state > 0 && state < kFirstHoldingState) return false;
    const auto spare = [&](int player) {
        if (player >= 0 && player < std::ssize(monster.m_abAuraReady))
            monster.m_abAuraReady[static_cast<std::size_t>(player)] = false;
    };
    // The skill knows a room slot while the flags count from 0, hence the subtraction. The index
    // is remembered so that the player can be spared after the skill is over.
    if (state >= kFirstHoldingState && grab->GetCaughtSlot() != -1)
        spare(monster.m_nGrabbedSlot = grab->GetCaughtSlot() - kFirstAIModeSlot);
    if (!monster.m_pGrabTimer) return true;
    // While the timer runs, the last grabbed player stays spared. Once it is done it goes back to
    // its manager and the pointer is cleared, so it isn't removed twice.
    if (monster.m_pGrabTimer->m_bDone) {
        monster.m_pTimeControllerMgr->Remove(monster.m_pGrabTimer);
        monster.m_pGrabTimer = nullptr;
    } else {
        spare(monster.m_nGrabbedSlot);
    }
    return true;
}

// Clearing the flag and the cooldown together gives each player a wait of their own: one who is
// hit waits a full interval, while another can be hurt in the next pass.
void HurtNearPlayers(AIServerObject& monster) {
    const LTVector position = monster.GetPosition();
    const DamageStruct blow = MakeBlow(monster);
    for (std::uint8_t slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        const std::size_t player = slot - kFirstAIModeSlot;
        CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!character || !monster.m_abAuraReady[player]) continue;
        if (!(VectorDistance(character->GetPosition(), position) < monster.m_fAuraRange)) continue;
        monster.m_abAuraReady[player] = false;
        monster.m_afAuraCooldown[player] = 0;
        const HCLIENT client = GetClientOf(character);
        blow.Send(monster.m_hObject, character->m_hObject);
        if (g_pRoundMgr) g_pRoundMgr->ResetBonusStopPoint(slot, client);
    }
}

}  // namespace

void AIServerObject::UpdateProximityAttack() {
    if (!m_bAuraAttack || !m_bAlive) return;
    // The exchange stores the new time and yields the old one, so passed is the time since the
    // last call that came this far.
    const float now = g_pServer->GameTime(), passed = now - std::exchange(m_fAuraLastTime, now);
    // With an interval of 1, a cooldown of 0.95 and 0.1 passed, 1.05 makes the player ready. The
    // flag then stays set until the player is hurt or spared.
    for (std::size_t player = 0; player < m_afAuraCooldown.size(); ++player)
        if ((m_afAuraCooldown[player] += passed) > m_fAuraInterval) m_abAuraReady[player] = true;
    // Once the spawn move has started, SpareGrabbed isn't asked, and nobody is spared.
    if (!m_bSpawnMoveStarted && !SpareGrabbed(*this)) return;
    HurtNearPlayers(*this);

    // What follows concerns only a monster on its way home, and waits until the walk ramp timer
    // has run out.
    if ((m_eMoveAnim != kReturnHome && !m_bReturnHome) || !m_pTimer[kWalkRampTimer]->m_bDone) return;
    // A new path is asked for only when there is no current point, so a walk under way isn't begun
    // anew with each call.
    if (VectorDistance(GetPosition(), m_vHomePoint) < kAtHome)
        StartDespawnTimer(kDespawnSoon);
    else if (!GetCurrentPathPoint())
        FollowPath(m_vHomePoint);
}

// --- Distances and directions

bool IsWithinDistance(HOBJECT a, HOBJECT b, float distance) {
    LTVector from, to, dimsFrom, dimsTo;
    if (!g_pServer->GetPosition(a, from) || !g_pServer->GetPosition(b, to)) return false;
    g_pPhysics->GetDims(a, dimsFrom);
    g_pPhysics->GetDims(b, dimsTo);
    from.y -= dimsFrom.y;
    to.y -= dimsTo.y;
    return VectorDistanceSqr(from, to) <= distance * distance;
}

// Measured on the ground plane, so a target above or below doesn't fall out of the cone. The angle
// counts to either side of the facing, which makes the cone twice as wide. Without a weapon record
// the answer is false, even when an angle is given.
bool AIServerObject::IsInFrontCone(HOBJECT target, const float* angle) {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    LTVector place;
    if (!weapon || !g_pServer->GetPosition(target, place)) return false;
    const LTVector way = place - GetPosition();
    return AngleBetween(Normalized({way.x, 0, way.z}), Normalized({m_vFacing.x, 0, m_vFacing.z})) <
           (angle ? *angle : weapon->KnifeNormalAngle[0]);
}

// Picks a living player who has no other near, and among several the one with the lowest start
// slot. Gives -1 when everybody has company or nobody lives.
int AIServerObject::GetIsolatedTargetSlot() {
    constexpr int kPaired = 4;  // the last player is never left out
    std::array<CCharacter*, kLastAIModeSlot - kFirstAIModeSlot + 1> players{};
    for (std::size_t i = 0; i < players.size(); ++i)
        if (const int slot = kFirstAIModeSlot + static_cast<int>(i); IsLiving(slot))
            players[i] = g_pCharacterMgr->GetCharacter(slot);
    std::array<bool, players.size()> hasCompany{};
    for (std::size_t a = 0; a < kPaired; ++a) {
        for (std::size_t b = a + 1; b < kPaired; ++b) {
            if (!players[a] || !players[b]) continue;
            const int distance = TruncateToInt32(VectorDistance(players[a]->GetPosition(), players[b]->GetPosition()));
            // Company is mutual, so one test marks both. At a range of 400, two players 350.7
            // apart count as 350 and drop out together.
            if (distance > 0 && distance < m_nRepositionRange) hasCompany[a] = hasCompany[b] = true;
        }
    }
    int chosen = -1, best = 127;
    for (std::size_t i = 0; i < players.size(); ++i) {
        if (!players[i] || hasCompany[i] || players[i]->m_nStartSlot >= best) continue;
        best = players[i]->m_nStartSlot;
        chosen = kFirstAIModeSlot + static_cast<int>(i);
    }
    return chosen;
}
