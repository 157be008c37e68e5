// A kick throws a monster through the air; it gets up again after the landing.

#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "nav/flight.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kInFlight = 1;  // knock state
constexpr int kNoMove = 3;    // move state, like the next one
constexpr int kHuntsAttackers = 1;
constexpr int kIdle = 0, kRun = 6, kKicked = 37;  // animations

// Weights from 10 up to, but not including, 200 give the classes 1 to 19; others aren't thrown.
constexpr int kWeightPerClass = 10, kWeightClasses = 20, kUsualClass = 10;

/// Away from the place, at its own height. It keeps the step as its velocity.
LTVector PushAwayFrom(AIServerObject& monster, const LTVector& place, float length) {
    const LTVector position = monster.CCharacter::GetPosition();
    // The step may also point up or down, but the end keeps the old height. If the monster is 30
    // beside the place and 40 above it, a length of 100 moves it only 60 sideways.
    monster.m_vVelocity = Normalized(position - place) * length;
    LTVector end = position + monster.m_vVelocity;
    end.y = position.y;
    return end;
}

/// False when the kick's angle leads nowhere.
bool CalcFlight(AIServerObject& monster) {
    const float distance = HorizontalDistance(monster.m_vKnockStart, monster.m_vKnockEnd);
    const float rise = monster.m_vKnockEnd.y - monster.m_vKnockStart.y;
    // Cleared first, so that a flight that fails has a time of 0; PlayKicked then uses the normal
    // rate.
    monster.m_fKnockSpeed = monster.m_fKnockFlightTime = 0;
    // m_fKnockHeight stands where the wall jump passes its gravity, and it is sent to the clients
    // as gravity too.
    if (!CalcLaunchSpeed(distance, rise, monster.m_fKnockHeight, monster.m_fKnockAngle, monster.m_fKnockSpeed))
        return false;
    monster.m_fKnockFlightTime = CalcFlightTime(distance, monster.m_fKnockSpeed, monster.m_fKnockAngle);
    return monster.m_fKnockFlightTime > 0;
}

void SendAirRoundKick(const AIServerObject& monster) {
    GAMEPROTO_SC_AIR_ROUNDKICK notice;
    notice.m_Jump = {.m_fSpeed = monster.m_fKnockSpeed,
                     .m_fGravity = monster.m_fKnockHeight,
                     .m_fAngle = monster.m_fKnockAngle,
                     .m_fFlightTime = monster.m_fKnockFlightTime,
                     .m_fClockRate = monster.m_fKnockClass,
                     .m_vTarget = monster.m_vKnockEnd,
                     .m_vStart = monster.m_vKnockStart,
                     .m_nAIIndex = monster.GetAIIndex()};
    SendToClient(Pack(MSG_SC_AIR_ROUNDKICK, notice), {});
}

/// It lasts as long as the flight.
void PlayKicked(AIServerObject& monster) {
    constexpr float kFlightTimePerSecond = 10;
    int kind = kKicked;
    int animation = FindAIAnimation(monster, kind);
    if (animation == -1) animation = FindAIAnimation(monster, kind = kIdle);
    const auto length = static_cast<float>(g_pModel->AnimationLength(monster.m_hObject, animation));
    // Milliseconds become seconds. An animation of 2500 with a limit of 500 gives 2 s; a flight
    // time of 20 also counts as 2 s, so the rate is 1, while a flight time of 10 doubles it.
    monster.m_fKnockAnimTime = (length - static_cast<float>(monster.m_nKnockAnimLimit)) / 1000;
    const float seconds = monster.m_fKnockFlightTime / kFlightTimePerSecond;
    const float rate = seconds > 0 && monster.m_fKnockAnimTime > 0 ? monster.m_fKnockAnimTime / seconds : 1;
    monster.PlayAnimation(animation, monster.m_nUpperTracker, false, rate);
    monster.BroadcastAnimation(kind, GetForward(monster));
}

}  // namespace

void ThrowBack(AIServerObject& monster, HOBJECT attacker, float step) {
    const int weightClass = TruncateToInt32(monster.m_fKnockWeight) / kWeightPerClass;
    // Set even if the kick has no effect. It is also the rate at which the flight time runs down.
    monster.m_fKnockClass = static_cast<float>(weightClass);
    auto* const player = FindObject<CPlayerObj>(attacker);
    if (weightClass <= 0 || weightClass >= kWeightClasses || !player) return;

    // Light monsters fly further, heavy ones less far: class 7 gives 3 steps more, 10 none, 13
    // gives 3 fewer and 19 gives 9 fewer. With a distance of 200 and a step of 20, class 7 flies
    // 260 and class 13 flies 140.
    const int steps = weightClass < kUsualClass ? kUsualClass - weightClass : -(weightClass % kUsualClass);
    monster.m_fKnockAngle = player->m_fKnockAngle;
    monster.m_fKnockHeight = player->m_fKnockHeight;
    monster.m_vKnockStart = monster.CCharacter::GetPosition();
    const float length = std::max(player->m_fKnockDistance + static_cast<float>(steps) * step, 0.0f);
    monster.m_vKnockEnd = PushAwayFrom(monster, player->GetPosition(), length);
    // The server puts the monster at the end at once, and the clients show the flight from the
    // notice. The start had to be saved before this, and the grid cell is updated after it.
    g_pServer->SetPosition(monster.m_hObject, monster.m_vKnockEnd);
    if (monster.m_pOwnerManager) monster.m_pOwnerManager->UpdateGridCell(&monster);
    if (CalcFlight(monster)) SendAirRoundKick(monster);
    monster.m_eKnockState = kInFlight;  // also without a flight: it has to get up again
    monster.ClearPath();
    monster.m_eMoveState = kNoMove;
    PlayKicked(monster);
}

void AIServerObject::UpdateKnockRecovery() {
    // The recovery pauses in a frame with this mark, which Update clears at its end.
    if (m_bKnockHit) return;
    const float seconds = g_pServer->FrameTime(m_hObject) * g_pServer->TimeFactor(m_hObject);
    // First the flight runs down, then the animation time set in PlayKicked, and only then does
    // the monster get up. With class 10 a flight time of 5 takes half a second.
    m_fKnockFlightTime -= m_fKnockClass * seconds;
    if (m_fKnockFlightTime > 0) return;
    g_pModel->SetRate(m_hObject, m_nUpperTracker, 1);
    m_fKnockAnimTime -= seconds;
    if (m_fKnockAnimTime > 0) return;
    m_eKnockState = 0;
    // A dead monster leaves the knock state too but gets no new move state or animation.
    if (!m_bAlive) return;
    m_eMoveState = kHuntsAttackers;
    BroadcastAnimation(FindAIAnimation(*this, kRun) == -1 ? kIdle : kRun, GetForward(*this));
}
