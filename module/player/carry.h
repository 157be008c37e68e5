// Who is carried: down a rope, in a lift, by a twister, from a jump stand, over a trick. The clients do the moving, but
// the server knows the way from its own level, and when it is over. What a client reports from there is neither fast
// nor far:
//
//     BeginCarry(player, {.m_Points = way, .m_fAside = 300}, seconds);
//     EndCarry(player);                                  // his client has said that he has landed
//     if (IsCarriedAt(player, report.m_vPosition)) ...
#pragma once

#include "engine/types.h"
#include "shell/math.h"

#include <cstdint>
#include <optional>
#include <vector>

class CPlayerObj;

struct CarryWay {
    std::vector<LTVector> m_Points;  ///< the way leads from each to the next
    float m_fAside = 0;              ///< cm, so far from them he may be
    std::optional<Box> m_Area;       ///< he may be anywhere in it, too
    bool m_bFlight = false;          ///< from a jump stand, until he has landed

    /// Without points and area the level doesn't say where the way is: it may be anywhere.
    bool Reaches(const LTVector& place) const;
};

struct Carry : CarryWay {
    bool m_bOn = false;
    bool m_bRope = false;         ///< lasts until he lets go of it
    std::uint32_t m_nBegin = 0;   ///< clock, ms
    std::uint32_t m_nLength = 0;  ///< ms

    bool IsAt(const LTVector& place);  ///< it still lasts, and leads there
};

/// The client hears of it later than the server, and so it may last longer than `seconds`.
void BeginCarry(CPlayerObj& player, CarryWay way, float seconds);
void BeginRope(CPlayerObj& player, CarryWay way);
void BeginPush(CPlayerObj& player, const Box& reach);  ///< also while something carries him
void EndCarry(CPlayerObj& player);                     ///< reports of it may still be on their way
bool IsCarriedAt(CPlayerObj& player, const LTVector& place);
