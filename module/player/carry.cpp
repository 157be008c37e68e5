/*
 * Tells whether a player is being carried or pushed along at a given place, by area, path and
 * time. BeginCarry, BeginRope and BeginPush fill a Carry through Begin, and IsCarriedAt asks both
 * m_Carry and m_Push, which run side by side. A rope has no time limit until EndCarry gives it
 * one.
 */
#include "player/carry.h"

#include "cheat/checks.h"
#include "player/player_obj.h"
#include "shell/globals.h"

#include <algorithm>
#include <utility>

namespace {

// ms
constexpr std::uint32_t kLateStart = 2000;
constexpr std::uint32_t kLateReports = 1000;

float DistanceToLeg(const LTVector& place, const LTVector& from, const LTVector& to) {
    const LTVector leg = to - from;
    const float square = VectorLengthSqr(leg);
    // A leg without length gives 0, so the distance to its start is measured; Reaches needs this
    // for the last point, which it pairs with itself.
    const float share = square > 0 ? std::clamp(DotProduct3(place - from, leg) / square, 0.0f, 1.0f) : 0;
    return VectorDistance(place, from + leg * share);
}

void Begin(Carry& carry, CarryWay way, std::uint32_t length) {
    static_cast<CarryWay&>(carry) = std::move(way);
    carry.m_bOn = true;
    carry.m_bRope = false;
    carry.m_nBegin = g_pServer->Milliseconds();
    carry.m_nLength = length;
}

}  // namespace

bool CarryWay::Reaches(const LTVector& place) const {
    if (m_Points.empty() && !m_Area) return true;
    if (m_Area && IsPointInBox(place, m_Area->minimum, m_Area->maximum)) return true;
    for (std::size_t i = 0; i < m_Points.size(); ++i)
        if (DistanceToLeg(place, m_Points[i], m_Points[std::min(i + 1, m_Points.size() - 1)]) <= m_fAside) return true;
    return false;
}

bool Carry::IsAt(const LTVector& place) {
    if (!m_bRope && g_pServer->Milliseconds() - m_nBegin > m_nLength) m_bOn = false;
    return m_bOn && Reaches(place);
}

void BeginCarry(CPlayerObj& player, CarryWay way, float seconds) {
    constexpr float kLongest = 120;  // seconds: levels can say anything
    // Ten seconds give 12000 ms; 300 are cut to 120 and give 122000.
    Begin(player.m_Carry, std::move(way),
          static_cast<std::uint32_t>(std::clamp(seconds, 0.0f, kLongest) * 1000) + kLateStart);
}

void BeginRope(CPlayerObj& player, CarryWay way) {
    Begin(player.m_Carry, std::move(way), 0);
    player.m_Carry.m_bRope = true;
}

void BeginPush(CPlayerObj& player, const Box& reach) { Begin(player.m_Push, {.m_Area = reach}, kLateStart); }

void EndCarry(CPlayerObj& player) {
    Carry& carry = player.m_Carry;
    if (!carry.m_bOn) return;
    HackKnife::NoteCarry(&player);
    carry.m_bFlight = false;
    const std::uint32_t end = g_pServer->Milliseconds() - carry.m_nBegin + kLateReports;
    // Ending never lengthens a timed carry: with 12000 ms allowed, an end after 3000 leaves 4000.
    carry.m_nLength = carry.m_bRope ? end : std::min(carry.m_nLength, end);
    carry.m_bRope = false;
}

bool IsCarriedAt(CPlayerObj& player, const LTVector& place) {
    // A rope is ended here once the player is off it, so this must come before IsAt.
    if (player.m_Carry.m_bRope && !player.m_bOnRappel) EndCarry(player);
    return player.m_Carry.IsAt(place) || player.m_Push.IsAt(place);
}
