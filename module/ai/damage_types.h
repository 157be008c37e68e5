// Kinds of damage that monsters treat in ways of their own, beside those of character/damage.h.
#pragma once

#include <cstdint>

enum MonsterDamageType : std::int32_t {
    kDamagePassedOn = 3,       ///< by a linked monster or a skill; no last skill answers it
    kDamageChainRun = 9,       ///< a run of equal monsters is resolved: their attribute acts
    kDamageLineEnd = 10,       ///< at the end of the line; earns nothing
    kDamageBody = 23,          ///< a player has run into it
    kDamageRoundKick = 24,     ///< throws it back
    kDamageDeadlyBody = 27,    ///< the same on a monster that has no rule
    kDamageFirstBarrier = 28,  ///< and the next four: each breaks the barrier of its stage
    kDamageLastBarrier = 32,
    kDamageChain = 33,         ///< its chain kills it
    kDamageBarrierStage = 34,  ///< so does the end of its barrier
    kDamageUnscaled = 48,
};

/// Stands for the weapon where the match itself hurts a monster.
inline constexpr std::uint16_t kScriptedHit = static_cast<std::uint16_t>(-999);
/// The weapon of damage that comes out of other damage.
inline constexpr std::uint16_t kFollowUpWeapon = 120;

constexpr bool IsBarrierDamage(std::int32_t type) { return type >= kDamageFirstBarrier && type <= kDamageLastBarrier; }
