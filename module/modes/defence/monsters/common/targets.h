// Whom monsters go for. Each kind takes the answers that fit it.
#pragma once

#include "engine/types.h"

class AI2ServerObject;
struct DamageStruct;

// For CanChangeTarget: whether `other` takes the place of `present`, which is null for no target. `usual` is what the
// base answers: only a living player, and of two the nearer one.
//
//     bool CanChangeTarget(HOBJECT present, HOBJECT other) override {
//         return AnyPlayerFirst(present, other, AI2ObjectController::CanChangeTarget(present, other));
//     }

bool AnyPlayerFirst(HOBJECT present, HOBJECT other, bool usual);   ///< also one who is further away
bool WeaponsThenCore(HOBJECT present, HOBJECT other, bool usual);  ///< a placed weapon keeps it; players come last
bool WeaponsThenPlayersThenCore(HOBJECT present, HOBJECT other, bool usual);
bool WeaponsThenCoreForGood(HOBJECT present, HOBJECT other, bool usual);  ///< players only while it has neither
bool PlayersThenCoreForGood(HOBJECT present, HOBJECT other, bool usual);  ///< placed weapons when no player is there
bool CoreUntilPlayerComes(HOBJECT present, HOBJECT other, bool usual);    ///< never a placed weapon

// For ResolveTarget: whom it strikes back at. Most kinds are an `Avenger` instead.

/// Whoever hurts it, or his placed weapon. It stays with the first one, but a placed weapon takes a player's place.
HOBJECT StrikeBackAtWeapons(AI2ServerObject& monster, HOBJECT attacker, const DamageStruct& hit);
/// At placed weapons only.
HOBJECT StrikeBackOnlyAtWeapons(AI2ServerObject& monster, HOBJECT attacker, const DamageStruct& hit);
