/*
 * Moves a helicopter along the level's way points by time alone and tells clients about it.
 * ResetForRound must have collected the points before StartFlight; after that, Update drives one
 * leg after another through StartLeg and EndLeg. The wait at the last point is a leg too, and the
 * flight ends with it.
 */
#include "modes/arcade/escape/helicopter.h"

#include "modes/arcade/escape/vip_manager.h"
#include "modes/wave/creeps/way_points.h"
#include "protocol/way_points.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <string>

const WayPoint* FindHelicopterPoint(int number) {
    return WayPointList::GetInstance().FindByTypeAndName(kWayPointHelicopter, "HeliPoint" + std::to_string(number));
}

void CHelicopter_EscapeTeamMatch::ResetForRound() {
    *this = {};
    // Numbers that the level lacks are left out without a gap: with the points 0, 1 and 3 it flies
    // from 1 straight to 3.
    for (int number = 0; number < kHelicopterPoints; ++number)
        if (const WayPoint* const point = FindHelicopterPoint(number))
            m_Points.push_back({static_cast<std::uint8_t>(point->m_nIndex), point->m_vPosition, point->m_fTime});
    if (m_Points.size() < 2) NameVipLack("No helicopter comes: the level needs way points from \"HeliPoint0\" on");
}

void CHelicopter_EscapeTeamMatch::StartFlight() {
    if (m_eState != kNoFlight || m_Points.size() < 2) return;
    m_nPoint = 0;
    m_vPosition = {};
    m_LegTimer = {};
    // Sent before the state changes, so this notice still has no flight, point 0 and an empty
    // position. Clients who come later get the values under way from SendStateTo.
    Send({}, false);
    m_eState = kFlying;
    m_nPoint = 1;
    m_vPosition = m_Points[0].m_vPosition;
    StartLeg(m_Points[0], m_Points[1].m_vPosition);
}

void CHelicopter_EscapeTeamMatch::StartLeg(const Point& from, const LTVector& to) {
    m_vLegStart = m_vPosition;
    m_vLegEnd = to;
    m_LegTimer = {};
    // The time belongs to the point where the leg begins.
    m_LegTimer.Start(ToMilliseconds(from.m_fTime));
}

void CHelicopter_EscapeTeamMatch::Update() {
    if (m_eState == kNoFlight) return;
    m_LegTimer.Update(g_pServer->Milliseconds());
    if (m_LegTimer.m_bDone) return EndLeg();
    // The timer's value is the share of the leg that has passed, so the position lies on a
    // straight line between its ends.
    m_vPosition = m_vLegStart + (m_vLegEnd - m_vLegStart) * m_LegTimer.m_fValue;
}

// With three points it flies to 1, then to 2, holds there, and is gone when that leg ends.
void CHelicopter_EscapeTeamMatch::EndLeg() {
    m_vPosition = m_vLegEnd;
    if (m_eState == kHolding) {
        m_eState = kNoFlight;
    } else if (m_nPoint + 1 < m_Points.size()) {
        // The index moves on after the reached point is taken, so the next line already reads the
        // new target.
        const Point& reached = m_Points[m_nPoint++];
        StartLeg(reached, m_Points[m_nPoint].m_vPosition);
    } else {
        m_eState = kHolding;
        // Start and end are the same place, and the last point's time becomes the wait.
        StartLeg(m_Points[m_nPoint], m_vPosition);
    }
}

void CHelicopter_EscapeTeamMatch::SendStateTo(HCLIENT client) const {
    if (m_eState != kNoFlight) Send(client, true);
}

void CHelicopter_EscapeTeamMatch::Send(HCLIENT client, bool underWay) const {
    GAMEPROTO_SC_ESCAPE_TEAMMATCH_HELICOPTER notice{.m_nPointCount = static_cast<std::uint16_t>(m_Points.size()),
                                                    .m_nPoint = static_cast<std::uint16_t>(m_nPoint),
                                                    .m_bUnderWay = underWay,
                                                    .m_nState = m_eState,
                                                    .m_vPosition = m_vPosition};
    std::ranges::transform(m_Points, notice.m_nPoints.begin(), &Point::m_nNumber);
    const std::uint32_t passed = g_pServer->Milliseconds() - m_LegTimer.m_nStart;
    // The time may have run out since the last Update. Without this check the unsigned subtraction
    // would give a huge rest.
    if (underWay && !m_LegTimer.m_bDone && passed < m_LegTimer.m_nDuration)
        notice.m_nTimeLeft = m_LegTimer.m_nDuration - passed;
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_HELICOPTER, notice), client);
}
