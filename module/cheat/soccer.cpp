// Where a soccer player says that the ball is.

#include "cheat/options.h"
#include "player/player_obj.h"
#include "shell/log.h"
#include "shell/math.h"

#include <cmath>

namespace {

// Measures how far the ball is from where it was thrown or from who catches it, and counts an
// offence when that passes the option's limit. OnDropBall stores the throw position in the option
// itself, so all players share one; CheckDropDistance compares a landing with it, and
// ClearThrowPosition voids it. While m_bGoal is set on a player his catches pass unmeasured, until
// Reset clears it.
enum Offence { kDroppedTooFar = 1, kCaughtTooFar = 2, kNoGoal = 3 };

CSoccerHackOption& Option() { return GetCheckOption<CSoccerHackOption>(); }

void Report(CPlayerObj& player, Offence offence) {
    ReportOptionHack(Option(), &player, offence, player.m_SoccerHackInfo.m_nOffences);
}

/// -1 is no limit, but a ball has to be somewhere.
bool IsTooFar(float distance, float limit) { return !std::isfinite(distance) || (limit != -1 && distance > limit); }

}  // namespace

void HackSoccer::Reset(CPlayerObj* player) {
    if (IsCheckActiveFor(Option(), player)) player->m_SoccerHackInfo.m_bGoal = false;
}

void HackSoccer::ClearThrowPosition() { Option().m_vThrowPosition = {}; }

void HackSoccer::OnDropBall(CPlayerObj* player) {
    if (IsCheckActiveFor(Option(), player)) Option().m_vThrowPosition = player->GetPosition();
}

bool HackSoccer::CheckDropDistance(CPlayerObj* player, const LTVector& landing) {
    const LTVector& thrown = Option().m_vThrowPosition;
    // The zero vector means that no throw is known, so a landing passes until OnDropBall has
    // stored a position.
    if (!IsCheckActiveFor(Option(), player) || thrown == LTVector{}) return true;
    const float distance = VectorDistance(landing, thrown);
    if (!IsTooFar(distance, Option().m_fBallDropDistanceMax)) return true;
    Report(*player, kDroppedTooFar);
    PrintLog(PrintLevel::Information,
             "[Throw BALL Distance : %f], [DropBallPos : x%f, y%f, z%f], [ThrowBallPos : x%f, y%f, z%f]", distance,
             landing.x, landing.y, landing.z, thrown.x, thrown.y, thrown.z);
    // False tells of this one distance; the player may still be within his offence limit.
    return false;
}

bool HackSoccer::CheckCatchDistance(CPlayerObj* player, const LTVector& ball, bool isReported) {
    if (!IsCheckActiveFor(Option(), player) || player->m_SoccerHackInfo.m_bGoal) return true;
    const LTVector position = player->GetPosition();
    const float distance = VectorDistance(position, ball);
    if (!IsTooFar(distance, Option().m_fBallCatchDistanceMax)) return true;
    // Without isReported the caller gets the verdict alone: no offence is counted and no log line
    // written.
    if (!isReported) return false;
    Report(*player, kCaughtTooFar);
    PrintLog(PrintLevel::Information,
             "[BALL Catch Distance : %f], [PlayerPos : x%f, y%f, z%f], [BallPos : x%f, y%f, z%f]", distance, position.x,
             position.y, position.z, ball.x, ball.y, ball.z);
    return false;
}

void HackSoccer::OnGoalRejected(CPlayerObj* player) {
    // Nothing is measured here; the call itself is the offence.
    if (IsCheckActiveFor(Option(), player)) Report(*player, kNoGoal);
}
