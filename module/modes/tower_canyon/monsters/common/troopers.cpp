/*
 * Runs canyon troopers as state machines, from their leap through the landing blow to the search
 * for prey. Events or a timer end the leap, Land strikes and rests, and a gunman then decides
 * between seeking, melee and gun. LeapingTrooper reads the controller's state to refuse hits
 * during the leap. The numbers of the states tie the layers together: a leaper's kHasLanded is a
 * gunman's kDecides, so the end of the rest is also the first decision.
 */
#include "modes/tower_canyon/monsters/common/troopers.h"

#include "ai/level/sl_node.h"
#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"

// --- All

SeekerController::SeekerController(AI3ServerObject* owner, std::uint32_t prey)
    : AI3DezivIdovur_ObjectController(owner), m_Finder(prey) {}

void SeekerController::Reset() {
    AI3DezivIdovur_ObjectController::Reset();
    m_Finder.Initialise(*this);
    m_Chaser.Start();
}

void SeekerController::ChangeStateWithin(int state, float least, float most) {
    SetTimedNextState(state, GetRandomFloat(least, most));
}

float SeekerController::GetTargetDistanceSqr() const {
    // Squared, to save the root: compare it with a squared range.
    return VectorDistanceSqr(GetOwnerPosition(), GetTargetPosition());
}

// --- Those that leap down

void LeaperController::DefineAppearance() {
    constexpr float kLongestLeap = 10;  // seconds
    const auto onEvent = [this](int event, int) {
        // A refused warp skips kLands and so the landing blow.
        if (event == kCanyonWarpRefused) FSM::ChangeState(kHasLanded);
        if (event == kCanyonLanded) FSM::ChangeState(kLands);
        return true;
    };
    DefineState(kAppears, {.begin =
                               [this] {
                                   // Should neither event come, it lands after ten seconds anyway
                                   // and doesn't stay in the state in which CanBeHurt refuses.
                                   SetTimedNextState(kLands, kLongestLeap);
                                   RequestWarp();
                               },
                           .event = onEvent});
}

/// The blow may end the round: it comes last.
void LeaperController::Land(float radius, float damage, float longest) {
    constexpr float kLeast = 0.8f;
    ChangeStateWithin(kHasLanded, kLeast, longest);
    DamageAllInRadius(Monster(), radius, damage);
}

void LeaperController::OnOwnerDeath() {
    SeekerController::OnOwnerDeath();
    FSM::ChangeState(GetDeadState());
}

bool LeapingTrooper::HasLanded() const {
    // Without a controller it counts as landed, so that it can be hurt.
    const AI3ObjectController* const controller = GetAI3Controller();
    return !controller || controller->GetState() != LeaperController::kAppears;
}

bool LeapingTrooper::CanBeHurt(int damageType) const {
    return HasLanded() && AI3ServerObject::CanBeHurt(damageType);
}

bool LeapingTrooper::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // A scripted hit gets through even during the leap.
    return (HasLanded() || hit.m_tWeaponType == kScriptedHit) && AI3ServerObject::ApplyDamage(attacker, hit);
}

// --- Those with guns

GunmanController::GunmanController(AI3ServerObject* owner)
    : WithLife(owner, kFindPlayers | kFindCores | kFindPlacedWeapons) {}

void GunmanController::Reset() {
    WithLife::Reset();
    // In the pool there is no script class to read, so the values and the gun's clock are left
    // alone.
    if (IsInPool()) return;
    ReadScriptClassValues(Monster().m_strScriptClass, {{"Melee_Range", &m_fMeleeRange, 30, kCentimetres},
                                                       {"Melee_TimeOut", &m_fMeleeTimeOut, 7},
                                                       {"Gun_CoolTime", &m_fGunCoolTime, 15}});
    // Starts somewhere within the cool time, so that troopers who appear together don't all draw
    // at once. With 15 seconds and a draw of 6, the gun is ready after 9 more. Should the
    // subtraction wrap below zero, the unsigned one in HasPassed undoes it.
    m_nLastGun = g_pServer->Milliseconds() - ToMilliseconds(GetRandomFloat(0, m_fGunCoolTime));
}

void GunmanController::DefineFirstStates() {
    constexpr float kLandingRadius = 300, kLandingDamage = 30, kLongestRest = 1.2f;
    DefineAppearance();
    // It already looks while it rests, so that Decide may find a target waiting.
    DefineState(kLands, {.begin = [this] { Land(kLandingRadius, kLandingDamage, kLongestRest); },
                         .update = [this] { Look(); }});
    DefineState(kDecides, {.begin = [this] { Decide(); }});
    DefineState(kSeeks, {.begin = [this] { GoSomewhere(); }, .update = [this] { Seek(); }});
}

void GunmanController::Decide() {
    int next = kSeeks;
    // Without a target it seeks. With one it takes the gun only if the target is out of melee
    // range and the kind allows it; else it fights, even when the target is far away.
    if (HasTarget()) next = !IsInMeleeRange() && CanUseGun() ? kTakesGun : kFights;
    ChangeStateWithin(next, 0.8f, 1.2f);
}

/// And soon to another place.
void GunmanController::GoSomewhere() {
    constexpr float kReach = 5000;
    // With no rappel node within reach it gets no new path, and tries again after the same 2 to 3
    // seconds.
    if (const SLNode* const node = FindRandomSLNodeInRadius(kSLNodeRappel, GetOwnerPosition(), kReach))
        Monster().FollowPath(node->GetPosition());
    ChangeStateWithin(kSeeks, 2, 3);
}

void GunmanController::Seek() {
    // It neither looks nor decides while it is busy.
    if (IsBusy()) return;
    Look();
    if (HasTarget()) FSM::ChangeState(kDecides);
}

bool GunmanController::FindsPrey() {
    Look();
    if (HasTarget()) return true;
    // The state has changed when this returns false, so a caller should leave its own state's work
    // at that.
    FSM::ChangeState(kDecides);
    return false;
}

bool GunmanController::IsInMeleeRange() const {
    return HasTarget() && GetTargetDistanceSqr() <= m_fMeleeRange * m_fMeleeRange;
}

bool GunmanController::HasPassed(std::uint32_t since, float seconds) {
    // The unsigned difference stays right when the millisecond clock wraps around.
    return g_pServer->Milliseconds() - since > ToMilliseconds(seconds);
}
