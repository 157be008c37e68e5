// What the canyon's gunman does in each of his states. Those of a hiding place are in longbill_hiding.cpp.
#include "character/character.h"
#include "modes/tower_canyon/monsters/common/leaps.h"
#include "modes/tower_canyon/monsters/longbill_controller.h"
#include "modes/tower_canyon/monsters/longbill_objects.h"
#include "modes/tower_canyon/server_object.h"
#include "protocol/longbill.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <cstdio>

/// Each state has a begin, so that the clients hear of it. One without an event doesn't listen; one without `groggy`
/// isn't interrupted.
struct WesleyLongbillController::StateRow {
    using Step = void (WesleyLongbillController::*)();

    const char* begun;  ///< for the debug output, as are the other texts
    Step begin;
    Step update = nullptr;
    const char* event = nullptr;
    // Reached through the event function alone, so a step here needs an `event` text in the same
    // row.
    Step groggy = nullptr;
    // Printed when the state ends even if the row has no `end`, as with the melee attack.
    const char* ended = nullptr;
    Step end = nullptr;
};

using Self = WesleyLongbillController;

/// By `State`.
const Self::StateRow Self::kStates[] = {
    {"[WL] IdleBegin\n", &Self::IdleBegin, &Self::IdleUpdate, "[WL] IdleEvent", &Self::BecomeGroggy},
    {"[WL] GroggyBegin\n", &Self::GroggyBegin, &Self::GroggyUpdate, "[WL] GroggyEvent", nullptr, "[WL] GroggyEnd\n",
     &Self::GroggyEnd},
    {"[WL] SettingC4Begin\n", &Self::SettingC4Begin, &Self::SettingC4Update, "[WL] SettingC4Event",
     &Self::SettingC4Groggy, "[WL] SettingC4End\n", &Self::SettingC4End},
    {"[WL] MeleeAttackBegin\n", &Self::MeleeAttackBegin, &Self::MeleeAttackUpdate, "[WL] MeleeAttackEvent",
     &Self::BecomeGroggy, "[WL] MeleeAttackEnd\n"},
    {"[WL] ThrowGasShellBegin\n", &Self::ThrowGasShellBegin, &Self::ThrowGasShellUpdate, "[WL] ThrowGasShellEvent",
     &Self::BecomeGroggy, "[WL] ThrowGasShellEnd\n", &Self::ThrowGasShellEnd},
    {"[WL] HidingBegin\n", &Self::HidingBegin, &Self::HidingUpdate, "[WL] HidingEvent", &Self::BecomeGroggy},
    {"[WL] HidingShootingReady_Begin\n", &Self::HidingShootingReadyBegin, &Self::HidingShootingReadyUpdate},
    {"[WL] HidingShootingBegin\n", &Self::HidingShootingBegin, &Self::HidingShootingUpdate, "[WL] HidingShootingEvent",
     &Self::BecomeGroggy},
    {"[WL] HidingShootingEnd_Begin\n", &Self::HidingShootingEndBegin, &Self::HidingShootingEndUpdate},
    {"[WL] HidingNormalShootingBegin\n", &Self::HidingNormalShootingBegin, &Self::HidingNormalShootingUpdate,
     "[WL] HidingNormalShootingEvent", &Self::BecomeGroggy},
    {"", &Self::HidingThrowGasShellBegin, &Self::HidingThrowGasShellUpdate, "[WL] HidingThrowGasShellEvent",
     &Self::BecomeGroggy},
    {"", &Self::AimShootingBegin, &Self::AimShootingUpdate, "[WL] AimShootingEvent", &Self::BecomeGroggy,
     "[WL] AimShootingEnd\n", &Self::AimShootingEnd},
    {"[WL] LeapBegin\n", &Self::LeapBegin, &Self::LeapUpdate, "[WL] LeapEvent", nullptr, "[WL] LeapEnd\n",
     &Self::LeapEnd},
    {"[WL] SkillLeapBegin\n", &Self::LeapBegin, &Self::LeapUpdate},
    {"[WL] ReloadBegin\n", &Self::ReloadBegin, &Self::ReloadUpdate, "[WL] ReloadEvent"},
    {"[WL] SkillRunBegin\n", &Self::WalkBegin, &Self::WalkUpdate},
    {"[WL] SkillWalkBegin\n", &Self::WalkBegin, &Self::WalkUpdate, "[WL] SkillWalkEvent", &Self::SettingC4Groggy},
    {"[WL] DeadBegin\n", nullptr},
    {"[WL] RezenBegin\n", nullptr},
    {"[WL] RezenLandBegin\n", nullptr},
};

namespace {

// Null and empty texts print nothing, so a row may leave out `ended` or give "" as `begun`.
void PrintDebug(const char* text) {
    if (text && *text) g_pServer->Print(PrintLevel::Debug, text);
}

}  // namespace

// Turns each row into the functions of the state with the same number. The assertion catches a
// missing or surplus row, but not two rows in the wrong order: they have to follow `State`. The
// functions keep a reference to their row, which is static, and hold `this` by way of `call`.
bool WesleyLongbillController::Init() {
    static_assert(std::size(kStates) == kNoState);
    for (int state = 0; state < kNoState; ++state) {
        const StateRow& row = kStates[state];
        const auto call = [this](StateRow::Step step) {
            if (step) (this->*step)();
        };
        FSMState functions{.begin = [=, &row] { PrintDebug(row.begun), call(row.begin); },
                           .update = [=, &row] { call(row.update); },
                           .end = [=, &row] { PrintDebug(row.ended), call(row.end); }};
        if (row.event)
            functions.event = [=, &row](int event, int) {
                std::array<char, 260> line{};
                std::snprintf(line.data(), line.size(), "%s, Event = %d\n", row.event, event);
                PrintDebug(line.data());
                // A row with an event text but no groggy step, such as those of leaping and
                // reloading, logs the event and carries on.
                if (event == kGroggyEvent) call(row.groggy);
                return false;
            };
        DefineState(state, std::move(functions));
    }
    return true;
}

// The next state is stored before the change, so that the steps of the new state can already rely
// on it.
void WesleyLongbillController::ChangeTo(State state, State next) {
    m_nNextState = next;
    Change(state);
}

// Common start of a timed state. `m_bActionDone` is cleared so that the one deed of the state,
// such as a blow or a throw, can come due again.
void WesleyLongbillController::BeginAction(float seconds) {
    m_fStateElapsed = kFirstMoment;
    m_fStateDuration = seconds;
    m_bActionDone = false;
}

// --- Between two things that he does

void WesleyLongbillController::IdleBegin() { BeginAction(0); }

// The order is the precedence: explosive, gas, aimed shot, and a hiding place when it is none of
// these. Each way through leaves the state, so he doesn't linger here. A target is picked only
// after WantsTo has agreed.
void WesleyLongbillController::IdleUpdate() {
    if (WantsTo(kC4Pause, kC4Chance)) return LeapTo(kSettingC4);
    if (WantsTo(kGasPause, kGasChance) && PickGasShellTarget()) return Change(kThrowGasShell);
    if (WantsTo(kAimPause, kAimChance) && PickAimShootingTarget()) return LeapTo(kAimShooting);
    LeapTo(kHiding);
}

void WesleyLongbillController::GroggyBegin() {
    StopOwner();
    BeginAction(m_fGroggyTime);
    m_nGroggyDamage = 0;
    Monster().m_bGroggy = true;
}

void WesleyLongbillController::GroggyUpdate() {
    if (!IsActionOver()) return;
    // IdleUpdate asks for the explosive first, and could choose it right after he recovers if this
    // pause didn't start.
    StartCooldown(kC4Pause);
    Change(kLeap);
}

// As the end step it clears the flag whichever way he leaves the state.
void WesleyLongbillController::GroggyEnd() {
    StartCooldown(kGroggyPause);
    Monster().m_bGroggy = false;
}

void WesleyLongbillController::ReloadBegin() { BeginAction(m_fReloadTime); }

void WesleyLongbillController::ReloadUpdate() {
    if (!IsActionOver()) return;
    m_nShotCount = 0;
    ChangeToNext();
}

// --- What he does from no hiding place

void WesleyLongbillController::SettingC4Begin() { BeginAction(m_fC4Ready + m_fC4Create + m_fC4End); }

// He places the explosive after the first two of the three times. With 1, 2 and 0.5 seconds that
// is at 3, and the state is over at 3.5.
void WesleyLongbillController::SettingC4Update() {
    // Until he has placed his own, an explosive that is already there sends him away.
    // `m_bActionDone` keeps his own from doing the same.
    if (!m_bActionDone && GetSettingC4()) return LeapTo(kIdle);
    if (IsActionDue(m_fC4Ready + m_fC4Create)) PlaceSettingC4();
    // With a target at hand he goes on to aim without the pause and the chance that IdleUpdate
    // asks for.
    if (IsActionOver()) LeapTo(PickAimShootingTarget() ? kAimShooting : kIdle);
}

void WesleyLongbillController::SettingC4End() { StartCooldown(kC4Pause); }

/// Also on his way there.
void WesleyLongbillController::SettingC4Groggy() {
    // The row of `kSkillWalk` has no end step, so the pause has to start here; from `kSettingC4`
    // SettingC4End starts it as well. `kIdle` comes next, so that the leap after the stun doesn't
    // take him back to the explosive.
    StartCooldown(kC4Pause);
    ChangeTo(kGroggy, kIdle);
}

void WesleyLongbillController::MeleeAttackBegin() {
    StopOwner();
    BeginAction(m_fMeleeTime);
    if (CCharacter* const victim = GetVictim()) TurnToward(victim->GetPosition());
}

// He keeps turning after his victim until the blow, and holds his direction from then on.
void WesleyLongbillController::MeleeAttackUpdate() {
    if (!m_bActionDone) {
        CCharacter* const victim = GetVictim();
        // Plain Change leaves `m_nNextState` as it was, so this leap leads on to whatever had been
        // planned before the blow.
        if (!victim) return Change(kLeap);
        TurnToward(victim->GetPosition());
        if (IsActionDue(m_fMeleeHit)) return DoMeleeAttack(*victim);
    }
    if (IsActionOver()) LeapTo(kIdle);
}

void WesleyLongbillController::ThrowGasShellBegin() { BeginAction(m_fGasThrowTime); }

// The place is read in the same update as the throw, so the shell goes to where the victim stands
// at that moment. If the victim is gone, the end step still starts the pause for gas.
void WesleyLongbillController::ThrowGasShellUpdate() {
    if (!m_bActionDone) {
        CCharacter* const victim = GetVictim();
        if (!victim) return LeapTo(kIdle);
        const LTVector place = victim->GetPosition();
        TurnToward(place);
        if (IsActionDue(m_fGasThrow)) ThrowGasShell(GetOwnerPosition(), place, m_fGasThrowAngle, m_fGasThrowSpeed);
    }
    if (IsActionOver()) LeapTo(kIdle);
}

void WesleyLongbillController::ThrowGasShellEnd() { StartCooldown(kGasPause); }

void WesleyLongbillController::AimShootingBegin() {
    BeginAction(m_AimShot.ready + m_fAimTime + m_AimShot.shoot);
    // `m_fSeconds` holds the aiming alone, without the `ready` before it and the `shoot` after it.
    SendToClient(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_AIMSHOOTING_STARTAIM,
                      GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_AIMSHOOTING_STARTAIM{.m_nAIIndex = Monster().GetAIIndex(),
                                                                              .m_nAIKind = Monster().GetAIKind(),
                                                                              .m_nTarget = GetVictimSlot(),
                                                                              .m_fSeconds = m_fAimTime}),
                 {});
}

// The end is tested before the shot, so `hit` has to be less than `shoot`. With ready 1, aiming 3,
// hit 0.2 and shoot 1, the shot is due at 4.2 and the state is over at 5.
void WesleyLongbillController::AimShootingUpdate() {
    CCharacter* const victim = GetVictim();
    if (IsActionOver() || !victim) return LeapTo(kIdle);
    TurnToward(victim->GetPosition());
    if (IsActionDue(m_AimShot.ready + m_fAimTime + m_AimShot.hit)) DoAimShooting(*victim);
}

void WesleyLongbillController::AimShootingEnd() { StartCooldown(kAimPause); }

// --- Leaps: the first one away, the second one to the place for what comes next

void WesleyLongbillController::LeapBegin() {
    StopOwner();
    m_fLeapReadyTime = m_fLeapLandTime = 0;
    m_bLeapLaunched = false;
}

// Goes through four phases, one update at least for each: waiting to jump, the launch, the time in
// the air, and the delay after landing.
void WesleyLongbillController::LeapUpdate() {
    if (!m_bLeapLaunched) {
        m_fLeapReadyTime += GetFrameTime();
        if (m_fLeapReadyTime < m_fLeapReady) return;
        m_bLeapLaunched = Launch();
        if (!m_bLeapLaunched) GiveUp();
        return;
    }
    // Here 0 means that he hasn't landed yet, so `kFirstMoment` must differ from 0.
    if (m_fLeapLandTime == 0) {
        if (!IsLeaping(Monster())) m_fLeapLandTime = kFirstMoment;
        return;
    }
    m_fLeapLandTime += GetFrameTime();
    if (m_fLeapLandTime < m_fLeapLandDelay) return;
    // For the explosive the way is `kLeap`, `kSkillLeap`, `kSkillWalk`, `kSettingC4`; hiding and
    // aiming skip the walk. What needs no place of its own, such as `kIdle`, ends after the first
    // leap.
    const bool isKnown = m_nNextState == kSettingC4 || m_nNextState == kHiding || m_nNextState == kAimShooting;
    if (!isKnown) return Change(kIdle);
    if (GetState() == kLeap) return Change(kSkillLeap);
    if (m_nNextState == kSettingC4) return Change(kSkillWalk);
    ChangeToNext();
}

/// Nothing leads to the place for what comes next: he waits as if he had done it, and does other things. When only his
/// victim has gone, he may aim at the next one at once.
void WesleyLongbillController::GiveUp() {
    if (m_nNextState == kSettingC4) StartCooldown(kC4Pause);
    if (m_nNextState == kAimShooting && GetVictim() && m_nAimPointIndex != -1) StartCooldown(kAimPause);
    Change(kIdle);
}

// The row of the second leap has no end step, so the pause counts from the end of the first.
void WesleyLongbillController::LeapEnd() { StartCooldown(kLeapPause); }

// --- On foot: to where the explosive goes, or to another hiding place

void WesleyLongbillController::WalkBegin() {
    StopOwner();
    m_bMoving = false;
}

// Serves both `kSkillRun` and `kSkillWalk`. The first update picks the goal and sets him going,
// the later ones watch for enemies and for the end of the path.
void WesleyLongbillController::WalkUpdate() {
    const bool isWithC4 = GetState() == kSkillWalk;
    if (m_bMoving) {
        if (StrikesWhoComesNear()) {
            // No end step belongs to this row, so a walk broken off for a strike has to start the
            // pause itself.
            if (isWithC4) StartCooldown(kC4Pause);
        } else if (!m_pOwnerEx->GetCurrentPathPoint()) {
            ChangeToNext();
        }
        return;
    }
    // Read before a goal is picked, since picking one may replace it.
    const LTRotation present = m_rHidingRot;
    const std::optional<LTVector> goal = isWithC4 ? TakeC4Place() : PickHidingPoint();
    if (!goal) return isWithC4 ? GiveUp() : ChangeToNext();
    // Set even when no way is found, so that the goal isn't picked a second time.
    m_bMoving = true;
    const bool hasWay = m_pOwnerEx->FollowPath(*goal + LTVector{0, m_fPelvisHeight, 0});
    if (!hasWay) m_rHidingRot = present;  // he stays in the hiding place that he has
}
