/*
 * Rules for choosing targets, by what kind of object the present and the offered one are. The
 * first group only answers yes or no. The StrikeBack functions also look at the monster's pending
 * target and may clear it.
 */
#include "modes/defence/monsters/common/targets.h"

#include "modes/defence/server_object.h"
#include "shell/utils.h"

namespace {

bool IsPlayer(HOBJECT target) { return target && HasObjectKindFlags(kKindPlayer, target); }
bool IsWeapon(HOBJECT target) { return target && HasObjectKindFlags(kKindPlacedWeapon, target); }
bool IsCore(HOBJECT target) { return target && HasObjectKindFlags(kKindCore, target); }

}  // namespace

bool AnyPlayerFirst(HOBJECT, HOBJECT other, bool usual) { return IsPlayer(other) || usual; }

// A present player gives way to whatever is offered, another player included.
bool WeaponsThenCore(HOBJECT present, HOBJECT other, bool usual) {
    if (IsWeapon(other)) return true;
    if (IsCore(other)) return !IsWeapon(present);
    return IsPlayer(present) || usual;
}

// One player replaces another at whatever distance; `usual` decides only about objects that are
// none of the three kinds.
bool WeaponsThenPlayersThenCore(HOBJECT present, HOBJECT other, bool usual) {
    if (IsWeapon(other)) return true;
    if (IsPlayer(other)) return !IsWeapon(present);
    if (IsCore(other)) return !IsPlayer(present) && !IsWeapon(present);
    return usual;
}

// A core, once taken, is kept. A weapon doesn't replace another weapon, but a core replaces it.
bool WeaponsThenCoreForGood(HOBJECT present, HOBJECT other, bool usual) {
    if (IsCore(present)) return false;
    if (IsWeapon(other)) return !IsWeapon(present);
    return IsCore(other) || usual;
}

bool PlayersThenCoreForGood(HOBJECT present, HOBJECT other, bool usual) {
    if (IsCore(present)) return false;
    if (IsWeapon(other)) return !IsPlayer(present);
    return IsCore(other) || IsPlayer(other) || usual;
}

// A core is taken only when there is no target at all, and then gives way to anything but a weapon
// or another core.
bool CoreUntilPlayerComes(HOBJECT present, HOBJECT other, bool usual) {
    if (IsWeapon(other)) return false;
    if (IsCore(other)) return !present;
    return IsCore(present) || usual;
}

HOBJECT StrikeBackAtWeapons(AI2ServerObject& monster, HOBJECT attacker, const DamageStruct& hit) {
    HOBJECT& pending = monster.m_hPendingTarget;
    if (IsWeapon(pending)) return {};
    // Called by its qualified name, because a kind's ResolveTarget override may itself call this
    // function and a virtual call would then never end.
    const HOBJECT blamed = monster.AIServerObjectEx::ResolveTarget(attacker, hit);
    if (IsWeapon(blamed)) pending = {};  // it takes that place
    // A pending player is kept: null means that nobody new is named.
    return pending ? HOBJECT{} : blamed;
}

HOBJECT StrikeBackOnlyAtWeapons(AI2ServerObject& monster, HOBJECT attacker, const DamageStruct& hit) {
    const HOBJECT blamed = StrikeBackAtWeapons(monster, attacker, hit);
    return IsWeapon(blamed) ? blamed : HOBJECT{};
}
