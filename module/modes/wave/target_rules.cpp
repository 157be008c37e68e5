/*
 * Decides whether a squad may attack an object, and answers the questions of sight and shields
 * around that. CanSquadAttackTarget applies what holds for every kind of target first, the view
 * cone and smoke, and then hands over to the check for players, soldiers, towers or camps. Walls
 * are not part of its answer: a caller that needs a free line has to ask HasClearLineToTarget as
 * well. Nothing is stored here, so each answer holds only for the moment of the call.
 */
#include "modes/wave/target_rules.h"

#include "ai/states/state_steps.h"
#include "character/character.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/structures/base_camp.h"
#include "modes/wave/structures/tower.h"
#include "protocol/message_class.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <numbers>

namespace {

/// The leader's own area may be closed to enemies of another one.
bool IsExcepted(const CCharacter& target, const AIServerObject_Wave& leader) {
    // Without the test for an empty name, a leader that excepts nothing would spare everybody
    // whose own volume name is empty too.
    return !leader.m_strExceptVolume.empty() && target.m_strMidAttackVolume == leader.m_strExceptVolume;
}

// A player without a record has no known team and is left alone. A squad without a leader attacks
// nobody, since the exception is read from the leader.
bool CanAttackPlayer(HOBJECT target, const WaveSquadSight& squad) {
    const CCharacter* const player = FindFighter(target);
    if (!player) return false;
    if (const TechCard* const card = FindTechCard(target); card && card->IsHiddenFromAI()) return false;
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(target);
    const AIServerObject_Wave* const leader = squad.GetLeader();
    return info && info->m_TeamIndex != squad.m_nTeam && player->IsAlive() && leader && !IsExcepted(*player, *leader);
}

bool CanAttackSoldier(HOBJECT target, const WaveSquadSight& squad) {
    const auto* const soldier = FindObject<AIServerObject_Wave>(target);
    const AIServerObject_Wave* const leader = squad.GetLeader();
    return soldier && soldier->m_nTeam != squad.m_nTeam && soldier->IsAlive() && leader &&
           !IsExcepted(*soldier, *leader);
}

}  // namespace

bool IsEnemyOf(int team, const CCharacter& fighter) {
    // A soldier carries its team itself, while a player's team stands in his record. Without one
    // he is nobody's enemy, whatever team asks.
    if (const auto* const soldier = dynamic_cast<const AIServerObject_Wave*>(&fighter)) return soldier->m_nTeam != team;
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(fighter.m_hObject);
    return player && player->m_TeamIndex != team;
}

LTVector PositionOf(HOBJECT object) {
    LTVector position;
    g_pServer->GetPosition(object, position);
    return position;
}

bool IsObjectInSmoke(HOBJECT object) {
    if (const CCharacter* const fighter = FindFighter(object)) return fighter->m_bInSmoke;
    const auto* const tower = FindObject<WaveTurret>(object);
    return tower && tower->m_bInSmoke;
}

bool CanSquadAttackTarget(HOBJECT target, int targetKind, const WaveSquadSight& squad) {
    // Only kViewCone limits the direction; in the other modes a target behind the squad passes
    // this step.
    if (squad.m_nViewMode == WaveSquadSight::kViewCone && !IsInSquadViewCone(target, squad)) return false;
    if (IsObjectInSmoke(target)) return false;
    switch (targetKind) {
        case kTargetPlayer: return CanAttackPlayer(target, squad);
        case kTargetMonster: return CanAttackSoldier(target, squad);
        case kTargetTower: {
            const auto* const tower = FindObject<Wave_Tower>(target);
            return tower && !tower->IsTeam(squad.m_nTeam) && !tower->IsDestroyed();
        }
        case kTargetCore: {
            const auto* const camp = FindObject<Wave_BaseCamp>(target);
            return camp && !camp->IsTeam(squad.m_nTeam) && camp->IsOpen();
        }
        default: return false;
    }
}

bool IsInSquadViewCone(HOBJECT target, const WaveSquadSight& squad) {
    AIServerObject_Wave* const leader = squad.GetLeader();
    if (!leader) return false;
    const LTVector direction = Normalized(PositionOf(target) - leader->GetPosition());
    // The angle is turned from radians into degrees and measured from the middle of the view, so
    // an m_fConeAngle of 45 covers 90 degrees in all.
    return AngleBetween(squad.m_vFacing, direction) * 180 / std::numbers::pi_v<float> <= squad.m_fConeAngle;
}

float GetObjectDistanceSq(HOBJECT a, HOBJECT b) { return VectorDistanceSqr(PositionOf(a), PositionOf(b)); }

bool IsWallBetween(const LTVector& from, const LTVector& to) {
    constexpr float kReached = 1;  // cm; a camp's place lies on the ground, which doesn't hide it
    const auto hit =
        g_pServer->CastSegment(from, to, kCastSight, [](HOBJECT object) { return IsWallForSight(object); });
    // Both sides are squares, which saves the root. A hit 0.5 cm before the end gives 0.25 and
    // leaves the line open; one 3 cm before it gives 9 and is a wall.
    return hit && VectorDistanceSqr(hit->point, to) > kReached * kReached;
}

bool HasClearLineToTarget(const LTVector& from, const LTVector& to, HOBJECT target) {
    constexpr float kSeenAnyway = 450;
    // One open direction is enough, and the second ray is cast only when the first is blocked.
    if (!IsWallBetween(from, to) || !IsWallBetween(to, from)) return true;
    return (HasObjectKindFlags(kKindPlacedWeapon, target) || HasObjectKindFlags(kKindRideTower, target)) &&
           VectorDistance(from, to) <= kSeenAnyway;
}

bool IsShieldUp(HOBJECT player) {
    const TechCard* const card = FindTechCard(player);
    return card && card->GetCardType() == kCardShield && card->m_bContinuous;
}

// The reader has to take the fields in the same order and widths; the damage type and the player's
// index get 8 bits each. The empty client sends it to everybody.
void SendStoppedByShield(const CCharacter& player, int damageType) {
    MessageWriter message = Pack(MSG_SC_DAMAGEFAILBYSHIELD);
    message.WriteBits(static_cast<std::uint32_t>(damageType), 8);
    message.WriteBits(player.tCharacterIndex, 8);
    message.WriteBits(kNoWeapon, 16);
    message.WriteBits(0, 1);
    message.WriteDirection(PositionOf(player.m_hObject));
    SendToClient(message, {});
}

/// TypeOf also answers WorldModel for the fixed geometry.
bool IsWallForSight(HOBJECT object) {
    // Both parts are needed: a WorldModel that isn't solid lets the ray through.
    return g_pCommon->TypeOf(object) == ObjectType::WorldModel &&
           (g_pCommon->Flags(object, FlagWord::Main) & kFlagSolid) != 0;
}

// Models stop this ray, unlike the one for sight, and the solid flag isn't asked for.
bool IsWorldOrModelFilter(HOBJECT object) {
    return g_pPhysics->IsWorldObject(object) || g_pCommon->TypeOf(object) == ObjectType::Model;
}
