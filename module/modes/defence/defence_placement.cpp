/*
 * Finds the spot and the heading for a defence weapon that a player wants to put down.
 * FindDefenceWeaponPlace splits the kinds in two: big ones go through PlaceInFront, which wants a
 * clear way and even ground, the others through PlaceOnGround, which falls back to the spot under
 * the player. Big weapons and the healing base must then also be clear of living characters. The
 * result is only computed; nothing is placed here.
 */
#include "modes/defence/defence_placement.h"

#include "modes/aimode/ai_mode_player_ex.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kDeepest = 200;  // cm from his middle to the ground

/// The level, and what stands in it like a wall. People and monsters can go away.
bool BlocksPlacement(HOBJECT object) {
    if (g_pPhysics->IsWorldObject(object)) return true;
    const auto type = g_pCommon->TypeOf(object);
    return type == ObjectType::WorldModel || (type == ObjectType::Model && HasObjectKindFlags(kKindCore, object));
}

bool IsPathBlocked(const LTVector& from, const LTVector& to) {
    return g_pServer->CastSegment(from, to, kCastSight, [](HOBJECT object) { return BlocksPlacement(object); })
        .has_value();
}

/// Big weapons want free and even ground.
std::optional<LTVector> PlaceInFront(const LTVector& position, const LTRotation& rotation, int kind, int mode) {
    constexpr float kReach = 250, kHalfWidth = 100, kFar = 220, kNear = 20, kStep = 120;
    const LTVector forward = GetRotationForward(rotation), side = GetRotationRight(rotation) * kHalfWidth;
    // The lower start applies to the rays only; the ground tests below keep the player's real
    // position.
    const LTVector start = mode == kModeBrokenStation ? position - LTVector{0, 40, 0} : position;
    const LTVector end = start + forward * kReach;
    // Three rays fan out from one point, to the middle and to 100 on either side at the full
    // reach.
    for (const LTVector& to : {end, end - side, end + side})
        if (IsPathBlocked(start, to)) return {};

    const auto far = FindGround(position + forward * kFar), near = FindGround(position + forward * kNear);
    // From y 100, ground at 0 and -50 passes: 100 and 150 down, 50 apart. Ground at 30 and -95 is
    // within the depth too, but 125 apart and so refused.
    if (!far || !near || std::abs(position.y - far->y) > kDeepest || std::abs(position.y - near->y) > kDeepest ||
        std::abs(far->y - near->y) > kStep)
        return {};
    LTVector place = position + forward * (mode == kModeCanyon ? 190.0f : 120.0f);
    // The lower of the two heights, so on a slope from 0 to -50 it is -50, and 10 for the sentry
    // gun.
    place.y = std::min(far->y, near->y) + (kind == kDefenceSentryGun ? 60.0f : 0.0f);
    return place;
}

std::optional<LTVector> PlaceOnGround(const LTVector& position, const LTRotation& rotation) {
    constexpr float kDistance = 120;
    const auto ground = FindGround(position + GetRotationForward(rotation) * kDistance);
    // Past a ledge the ground ahead is too deep, and the player's own ground is taken instead.
    // Ground that is higher than he is gives a negative difference and passes.
    return ground && position.y - ground->y <= kDeepest ? ground : FindGround(position);
}

bool IsOccupied(HOBJECT player, const LTVector& place, float radius) {
    return std::ranges::any_of(
        g_pServer->ObjectsInSphere(place, radius, kFindMonsters | kFindPlayers), [player](HOBJECT object) {
            // The player himself and dead bodies don't count.
            const auto* const character = object != player ? FindObject<CCharacter>(object) : nullptr;
            return character && character->IsAlive() && character->m_nHealth > 0;
        });
}

}  // namespace

std::optional<DefenceWeaponPlace> FindDefenceWeaponPlace(const CAIModePlayerControllerEx& player, int kind,
                                                         float occupancyRadius, int& code) {
    LTVector position;
    LTRotation looks;
    g_pServer->GetPosition(player.m_hObject, position);
    g_pServer->GetRotation(player.m_hObject, looks);
    const LTVector forward = GetRotationForward(looks);
    // Only the heading is kept, so looking up or down neither tilts the weapon nor shortens its
    // distance.
    const LTRotation rotation = RotationFromEuler(0, std::atan2(forward.x, forward.z), 0);

    const bool wantsRoom =
        IsOneOf(kind, kDefenceSentryGun, kDefencePlasmaShocker, kDefenceGradeLauncher, kDefenceSpikeMissile);
    // Unknown kinds leave the code as the caller set it; only the two failures below write to it.
    if (!wantsRoom && !IsOneOf(kind, kDefenceAutoClaymore, kDefenceHealingBase, kDefenceDrone, kDefenceCashDrone))
        return {};
    auto place = wantsRoom ? PlaceInFront(position, rotation, kind, player.m_DefenceSystem.m_nMode)
                           : PlaceOnGround(position, rotation);
    if (!place) {
        code = kPlacementNoRoom;
        return {};
    }
    if ((wantsRoom || kind == kDefenceHealingBase) && IsOccupied(player.m_hObject, *place, occupancyRadius)) {
        code = kPlacementOccupied;
        return {};
    }
    // Raised last, so that the place is first found on the ground.
    if (kind == kDefenceDrone) place->y += 200;
    return DefenceWeaponPlace{*place, rotation};
}
