// Blows that hit more than the monster's target.
#pragma once

#include "ai/life.h"
#include "ai/unarmed_hits.h"
#include "engine/types.h"
#include "rules/participants.h"

#include <array>
#include <cstdint>
#include <limits>
#include <optional>

struct MonsterStrike {
    float damage = 0;
    int type = 0;
    std::uint16_t weapon = kFollowUpWeapon;
    bool forced = true;  ///< also who can't be damaged now
};

/// One blow, from the monster.
void Strike(const AIServerObjectBase& monster, HOBJECT victim, const MonsterStrike& strike);

/// Hits each living player who fits: `fits(CCharacter&)`. False when that has ended the monster's time in the match:
/// then the caller has nothing more to do.
template <class Fits>
bool StrikePlayers(const AIServerObjectBase& monster, const MonsterStrike& strike, Fits&& fits) {
    const SameLife sameLife(monster);
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        if (sameLife && fits(player)) Strike(monster, player.m_hObject, strike);
    });
    return static_cast<bool>(sameLife);
}
bool StrikePlayersAround(const AIServerObjectBase& monster, const LTVector& centre, float radius,
                         const MonsterStrike& strike);
/// On the same floor, and so near as seen from above: for what lies on the ground, and monsters that are tall.
bool IsBeside(const LTVector& place, CCharacter& player, float range);
/// Whether that way leads ahead, at most so many degrees to a side, as seen from above.
bool IsAhead(const LTRotation& rotation, const LTVector& way, float degrees);

/// Whatever lies or breathes hurts a player once, and then again after a while. A part of a monster's life.
class HitPauses {
public:
    /// True when his last hit is more than that ago. Then the next pause begins, which else lasts until Reset.
    bool MayHit(const CCharacter& player, std::uint32_t milliseconds = std::numeric_limits<std::uint32_t>::max());
    void Reset() { m_LastHits = {}; }

private:
    std::array<std::optional<std::uint32_t>, kMaxPlayers> m_LastHits;  ///< by slot
};
