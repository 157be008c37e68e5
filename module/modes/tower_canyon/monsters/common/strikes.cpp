/*
 * Deals the blows of monsters and answers the questions about place and time that go with them.
 * Each blow goes out as a damage message from the monster.
 */
#include "modes/tower_canyon/monsters/common/strikes.h"

#include "character/damage.h"
#include "shell/math.h"
#include "world/character_box.h"

#include <cmath>

void Strike(const AIServerObjectBase& monster, HOBJECT victim, const MonsterStrike& strike) {
    DamageStruct{.m_fDamageAmount = strike.damage, .m_tWeaponType = strike.weapon, .m_eDamageType = strike.type}.Send(
        monster.m_hObject, victim, strike.forced);
}

bool StrikePlayersAround(const AIServerObjectBase& monster, const LTVector& centre, float radius,
                         const MonsterStrike& strike) {
    return StrikePlayers(monster, strike,
                         [&](CCharacter& player) { return IsObjectInSphere(player.m_hObject, centre, radius); });
}

bool IsBeside(const LTVector& place, CCharacter& player, float range) {
    constexpr float kFloorHeight = 1000;
    const LTVector position = player.GetPosition();
    // Both limits are strict: a player 1000 cm higher or lower already counts as on another floor.
    return std::abs(position.y - place.y) < kFloorHeight && HorizontalDistance(position, place) < range;
}

bool IsAhead(const LTRotation& rotation, const LTVector& way, float degrees) {
    const float angle = InRadians(degrees);
    return AngleBetween(Normalized({way.x, 0, way.z}), GetRotationForward(rotation)) <= angle;
}

bool HitPauses::MayHit(const CCharacter& player, std::uint32_t milliseconds) {
    std::optional<std::uint32_t>& last = m_LastHits[static_cast<std::size_t>(player.tCharacterIndex)];
    const std::uint32_t now = g_pServer->Milliseconds();
    // With a pause of 500, a hit at 1000 blocks 1500 and lets 1501 through. The default pause is
    // the largest 32-bit number, which no difference exceeds, so one hit then blocks until Reset.
    if (last && now - *last <= milliseconds) return false;
    last = now;
    return true;
}
