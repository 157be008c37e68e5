// The soccer ball, as the clients of its players report it.

#include "modes/arcade/soccer.h"

#include "cheat/checks.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "protocol/player_requests.h"
#include "shell/senders.h"

namespace {

// PickUp sets kCarried, a drop sets kLoose, and kAtRest follows only when a reported resting place
// is accepted.
enum BallState { kCarried = 0, kLoose = 1, kAtRest = 2 };

bool PickUp(CPlayerObj& player) {
    // There is one ball, so a pickup fails as long as anybody carries it. The same holds for the
    // dead and while a goal is pending. Nothing has been changed yet when one of these checks
    // fails.
    if (FindSoccerBallCarrier() || !player.m_bAlive || IsSoccerGoalPending()) return false;
    // Of a ball that rolls, his client may know another place.
    if (!HackSoccer::CheckCatchDistance(&player, GetSoccerBallPosition(), HasSoccerBallSettled())) return false;
    SetSoccerBallPosition(player.GetPosition());
    // Whoever kicked it last loses his claim: OnSoccerGoal accepts a goal only from the releaser.
    SetSoccerBallReleaser(kNoPlayer);
    player.m_bHoldsSoccerBall = true;
    SetSoccerBallState(kCarried);
    HackSoccer::ClearThrowPosition();  // where he may lose it has nothing to do with the last kick
    return true;
}

}  // namespace

void CPlayerObj::OnCreateSoccerBall() {
    if (IsSoccerMap()) ResendSoccerBallCreate();
}

void CPlayerObj::OnSoccerPickUpBall(const GAMEPROTO_CS_SOCCER_PICKUP_BALL&) {
    if (!IsSoccerMap()) return;
    // A refused pickup is answered too, with kNoPlayer as the carrier, and the answer goes to all
    // clients.
    const std::uint8_t carrier = PickUp(*this) ? tCharacterIndex : kNoPlayer;
    SendToClient(Pack(MSG_SC_SOCCER_PICKUP_BALL, GAMEPROTO_SC_SOCCER_PICKUP_BALL{.m_nPlayer = carrier}), {});
}

void CPlayerObj::OnSoccerDropBall(const GAMEPROTO_CS_SOCCER_DROP_BALL&) {
    if (!m_bHoldsSoccerBall) return;
    DropSoccerBall(false, {});
    SetSoccerBallState(kLoose);
    HackSoccer::OnDropBall(this);
}

void CPlayerObj::OnSoccerMoveBall(const GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS& report) {
    if (!MovesSoccerBall(tCharacterIndex)) return;
    SetSoccerBallPosition(report.m_vPosition);
    SetSoccerBallVelocity(report.m_vVelocity);
}

void CPlayerObj::OnSoccerBallRests(const GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS& report) {
    if (!MovesSoccerBall(tCharacterIndex)) return;
    // A resting place that fails the distance check is not stored, and the ball keeps its state.
    // The check for the field's border below still runs, on the last accepted position.
    if (HackSoccer::CheckDropDistance(this, report.m_vPosition)) {
        SetSoccerBallPosition(report.m_vPosition);
        SetSoccerBallState(kAtRest);
    }
    CheckBallOutOfField(tCharacterIndex, GetSoccerBallPosition());
}

void CPlayerObj::OnSoccerGoal(const GAMEPROTO_CS_SOCCER_BALLGOAL_IN& claim) {
    if (!IsSoccerMap() || IsSoccerGoalPending() || claim.m_nPlayer != tCharacterIndex) return;
    // A claim outside the opponents' goal is reported to HackSoccer, whereas one from somebody who
    // did not release the ball, or from too far away, is just ignored.
    if (!IsBallInOpponentGoal(tCharacterIndex, claim.m_vPosition)) return HackSoccer::OnGoalRejected(this);
    if (!IsSoccerBallReleaser(tCharacterIndex) || !HackSoccer::CheckDropDistance(this, claim.m_vPosition)) return;
    // The mark is set only if the claim was accepted, not for each claim that got this far.
    if (ClaimSoccerGoal(tCharacterIndex, claim.m_vPosition)) m_SoccerHackInfo.m_bGoal = true;
}
