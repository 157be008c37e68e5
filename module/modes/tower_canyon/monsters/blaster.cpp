// It fights in a rhythm: it waits, goes for its target, and when its blow has fallen it throws a charge and runs away.

#include "ai/level/sl_node.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/throws.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/server_object.h"
#include "protocol/game_objects.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/object_list.h"

/// Lies there for a while before it explodes.
class ThrowableC4 : public ThrownProjectile {
public:
    ThrowableC4() {
        m_nObjectKind = kObjectThrowableC4;
        m_strModel.clear();  // the clients make their own
    }
    void Advance(float seconds) override;
    void AddToCreateMessage(MessageWriter& message) const override { message.WriteFloat(m_fTimeToExplosion); }
    void Arm(float seconds);

private:
    float m_fTimeToExplosion = 0;
};
REGISTER_CLASS(ThrowableC4);

/// The clients have to know it from the start.
void ThrowableC4::Arm(float seconds) {
    // The time has to be set before the message goes out, because AddToCreateMessage writes it
    // there.
    m_fTimeToExplosion = seconds;
    SendCreateMessage();
}

// Flight comes first, then the fuse, which starts with the step that completes the flight. With a
// flight of 1 second, a fuse of 2 and steps of 0.5, the progress is 0.5, then 1 with 1.5 seconds
// left, and Arrive is called at 2.5 seconds. The division can't meet a flight time of zero, as it
// is reached only while the elapsed time is below it.
void ThrowableC4::Advance(float seconds) {
    m_fElapsed += seconds;
    if (m_fElapsed < m_fFlightTime) {
        m_fProgress = m_fElapsed / m_fFlightTime;
        return;
    }
    m_fProgress = 1;
    m_fTimeToExplosion -= seconds;
    if (m_fTimeToExplosion <= 0) Arrive();
}

class Blaster : public AI3ServerObject {
public:
    Blaster() { m_strTypeName = "Blaster"; }
    std::unique_ptr<AIObjectController> CreateController() override;
};
REGISTER_CLASS(Blaster);

namespace {

// The states run in a circle: waits, hunts, has thrown, flees, waits. Only a hunt without a blow
// goes straight back to waiting.
struct BlasterMind {
    enum State { kWaits, kHunts, kHasThrown, kFlees } m_eState = kWaits;
    // Seconds since the last Enter; each state compares it with its own limit.
    float m_fStateTime = 0;
    bool m_bHasTurned = false;  ///< to its target, where it has fled to

    // Of its scripts, in seconds, centimetres and degrees.
    float m_fAttackReadyTime = 0;
    float m_fFleeReadyTime = 0;
    float m_fFleeTime = 0;
    float m_fFleeDistance = 0;
    float m_fExplodeTime = 0;
    ProjectileLaunch m_Charge;
};

class BlasterController : public WithLife<AI3ObjectController, BlasterMind> {
public:
    using WithLife::WithLife;
    void BuildBehaviorTree() override;
    void Reset() override;
    void Update() override;
    bool CheckSequenceStep(AIWeapon* weapon) override;

private:
    void Enter(State state);
    void Flee();
    void TurnOnArrival();
};

void BlasterController::BuildBehaviorTree() {
    // Both leaves ask this, so the tree neither hunts nor attacks in the other three states, and
    // Update alone moves it on.
    const auto hunts = [this] { return m_eState == kHunts; };
    FightTree tree(*this);
    tree.Hunt<MoveTowardTarget>({hunts}, 0);
    tree.Attack({hunts, tree.IsInRangeOf(0)}, {0});
}

void BlasterController::Reset() {
    WithLife::Reset();
    if (m_pOwnerEx->m_strScriptClass.empty()) return;  // it goes back into its pool
    ReadScriptClassValues(m_pOwnerEx->m_strScriptClass, {{"AttackReadyTime", &m_fAttackReadyTime, 0},
                                                         {"FleeReadyTime", &m_fFleeReadyTime, 0},
                                                         {"FleeTime", &m_fFleeTime, 0},
                                                         {"ThrowSpeed", &m_Charge.speed, 0, kCentimetres},
                                                         {"ThrowAngle", &m_Charge.angle, 0},
                                                         {"ExplodeTimer", &m_fExplodeTime, 0},
                                                         {"Damage", &m_Charge.damage, 0},
                                                         {"DamageRange", &m_Charge.radius, 0, kCentimetres},
                                                         {"FleeDistance", &m_fFleeDistance, 0}});
}

// Each change of state goes through here, so that the clock starts at zero and no movement of the
// old state goes on.
void BlasterController::Enter(State state) {
    m_eState = state;
    m_fStateTime = 0;
    m_bHasTurned = false;
    StopOwner();
}

void BlasterController::Update() {
    constexpr float kLongestHunt = 10;  // seconds without a blow
    // The base update may end this life. The check after it keeps the state machine from running
    // on for a monster that is dead or has begun another life.
    const SameLife sameLife(*m_pOwnerEx);
    WithLife::Update();
    if (!sameLife || !m_pOwnerEx->IsAlive()) return;
    m_fStateTime += GetFrameTime();
    switch (m_eState) {
        case kWaits:
            if (m_fStateTime >= m_fAttackReadyTime) Enter(kHunts);
            break;
        case kHunts:
            // Counted from the start of the hunt, not from the last sight of a target. A hunt that
            // brings no blow within 10 seconds ends in another wait.
            if (m_fStateTime >= kLongestHunt) Enter(kWaits);
            break;
        case kHasThrown:
            if (m_fStateTime >= m_fFleeReadyTime) Flee();
            break;
        case kFlees:
            TurnOnArrival();
            // The time alone ends the flight, whether or not it has arrived.
            if (m_fStateTime >= m_fFleeTime) Enter(kWaits);
            break;
    }
}

bool BlasterController::CheckSequenceStep(AIWeapon* weapon) {
    const SameLife sameLife(*m_pOwnerEx);
    // The base handles the blow first. Only when that step reports success and the monster has
    // survived it does the charge follow, so a step that isn't done leaves the state alone.
    if (!WithLife::CheckSequenceStep(weapon) || !sameLife || !m_pOwnerEx->IsAlive()) return false;
    // When the throw yields no charge of this type, nothing is armed, but it still goes on to
    // flee.
    if (auto* const charge = dynamic_cast<ThrowableC4*>(Throw(*m_pOwnerEx, "ThrowableC4", m_Charge)))
        charge->Arm(m_fExplodeTime);
    Enter(kHasThrown);
    return true;
}

/// To the side of the floor that is away from its target.
void BlasterController::Flee() {
    const auto* const node = FindObject<SLNode>(FindSLNodeHandle(1, kSLNodeNormal));
    const LTVector position = m_pOwnerEx->GetPosition();
    // Without the node its own position serves as the centre, and the distance is then measured
    // from there.
    const LTVector centre = node ? node->GetPosition() : position;
    // The two directions count equally, as each is brought to length 1 before they are added.
    // Standing at (300, 0, 0) from the centre with the target at (300, 0, -400), they are (1, 0,
    // 0) and (0, 0, 1); with a distance of 1000 it runs to about (707, 0, 707) from the centre.
    LTVector fromCentre = position - centre, fromTarget = position - m_pOwnerEx->GetTargetPosition();
    fromCentre.y = fromTarget.y = 0;
    // This has to come before FollowPath: Enter stops the owner and would end the new path at
    // once.
    Enter(kFlees);
    m_pOwnerEx->FollowPath(centre + Normalized(Normalized(fromCentre) + Normalized(fromTarget)) * m_fFleeDistance);
}

void BlasterController::TurnOnArrival() {
    // It turns once per flight, at the first update that finds it standing; Enter clears the flag
    // for the next one.
    if (m_bHasTurned || m_pOwnerEx->IsMoving()) return;
    m_bHasTurned = true;
    FaceTarget();
}

}  // namespace

std::unique_ptr<AIObjectController> Blaster::CreateController() { return std::make_unique<BlasterController>(this); }
