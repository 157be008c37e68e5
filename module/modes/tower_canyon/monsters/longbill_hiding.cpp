// What the canyon's gunman does from a hiding place: he shoots whom he sees before him, leans out to the side for
// others, and throws gas.
#include "character/character.h"
#include "modes/tower_canyon/monsters/longbill_controller.h"
#include "modes/tower_canyon/server_object.h"
#include "shell/math.h"

// The zero gives this state no length to wait for: nothing here asks IsActionOver, and
// HidingUpdate decides anew on every update until one of its branches leaves.
void WesleyLongbillController::HidingBegin() { BeginAction(0); }

// The order is his priority: explosive, blow at whoever comes near, leaving for good once the leap
// pause is over, then reloading, shooting and running. Reloading stands before the choice of an
// attack so that none begins with a spent magazine. All that should bring him back here names
// kHiding as what follows.
void WesleyLongbillController::HidingUpdate() {
    // Set again on each update, because shooting straight ahead turns him toward his victim.
    Monster().SetFacing(GetRotationForward(m_rHidingRot));
    if (WantsTo(kC4Pause, kC4Chance)) return LeapTo(kSettingC4);
    if (StrikesWhoComesNear()) return;
    if (!IsCoolingDown(kLeapPause)) return LeapTo(kIdle);
    if (NeedsReload()) return ChangeTo(kReload, kHiding);
    if (const State attack = ChooseHidingAttack(); attack != kNoState) return ChangeTo(attack, kHiding);
    if (!WantsTo(kRunPause, kRunChance)) return;
    StartCooldown(kRunPause);
    ChangeTo(kSkillRun, kHiding);
}

// --- Out of the side

void WesleyLongbillController::HidingShootingReadyBegin() {
    BeginAction(m_HidingShot.ready);
    // The update goes there by itself; this is for a state that interrupts him, which leaves
    // m_nNextState alone and so resumes with the shot.
    m_nNextState = kHidingShooting;
}

void WesleyLongbillController::HidingShootingReadyUpdate() {
    if (IsActionOver()) Change(kHidingShooting);
}

void WesleyLongbillController::HidingShootingBegin() {
    BeginAction(m_HidingShot.shoot);
    SendShootInterval(m_HidingShot);
}

void WesleyLongbillController::HidingShootingUpdate() {
    CCharacter* const victim = GetVictim();
    if (!victim) return ChangeTo(kHidingShootingEnd, kHiding);
    if (StrikesWhoComesNear()) return;
    // Tested before the shot, so he doesn't fire once the victim is out of view from this side or
    // the time is up. He leaves through the end state to step back in.
    if (!CanShootFromSide(*victim, m_bShootLeft) || IsActionOver()) return ChangeTo(kHidingShootingEnd, kHiding);
    if (IsActionDue(m_HidingShot.hit)) Fire(*victim, m_HidingShot, "HidingShooting");
}

void WesleyLongbillController::HidingShootingEndBegin() {
    BeginAction(m_HidingShot.end);
    m_nNextState = kHiding;
}

void WesleyLongbillController::HidingShootingEndUpdate() {
    if (IsActionOver()) ChangeTo(kHiding, kHiding);
}

// --- Straight ahead, shot after shot

void WesleyLongbillController::HidingNormalShootingBegin() {
    // The interval belongs to the round: with 0.5 to shoot and an interval of 1, the next shot's
    // round begins after 1.5 seconds.
    BeginAction(m_NormalAttack.shoot + m_NormalAttack.interval);
    SendShootInterval(m_NormalAttack);
}

void WesleyLongbillController::HidingNormalShootingUpdate() {
    CCharacter* const victim = GetVictim();
    if (!victim) return ChangeToNext();
    if (StrikesWhoComesNear()) return;
    if (!CanNormalAttack(*victim)) return ChangeToNext();
    TurnToward(victim->GetPosition());
    if (IsActionDue(m_NormalAttack.hit) && !IsActionOver()) return Fire(*victim, m_NormalAttack, "NormalAttack");
    // Reloading waits until the shooting part is over, but not for the interval after it.
    if (m_fStateElapsed >= m_NormalAttack.shoot && NeedsReload()) return ChangeTo(kReload, kHiding);
    // Starts the next round with the same length without leaving the state, so the interval isn't
    // sent to the clients again.
    if (IsActionOver()) BeginAction(m_fStateDuration);
}

// --- Gas

void WesleyLongbillController::HidingThrowGasShellBegin() {
    BeginAction(m_fHidingThrowTime);
    // Runs from the start of the throw, so one that is interrupted costs the pause as well.
    StartCooldown(kHidingGasPause);
}

void WesleyLongbillController::HidingThrowGasShellUpdate() {
    if (IsActionOver()) return ChangeTo(kHiding, kHiding);
    CCharacter* const victim = GetVictim();
    // Without a living victim nothing is thrown, yet he stays in the state until its time is over.
    if (victim && IsActionDue(m_fHidingThrow))
        ThrowGasShell(GetSidePoint(m_fHidingThrowAside, m_bShootLeft), victim->GetPosition(), m_fHidingThrowAngle,
                      m_fHidingThrowSpeed);
}
