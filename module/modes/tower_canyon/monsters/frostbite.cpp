// It leaps aside when somebody far away has hurt it enough, and nothing hits it in the air.

#include "ai/animation_names.h"
#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/server_object.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"

namespace {

// The sum belongs to one life; the rest comes from the scripts at respawn.
struct FrostbiteLife {
    float m_fDamageSum = 0;  ///< since it last thought of leaping

    // Of its scripts.
    int m_nAvoidPercent = 0;  ///< how often it leaps then
    // The sum must exceed this, not just reach it.
    int m_nAvoidDamage = 0;
    int m_nAvoidDistance = 0;  ///< cm; nearer targets don't make it leap
    float m_fAvoidWay = 0;     ///< cm aside
    // Has to be above 0, or LeapAside does nothing.
    float m_fAvoidSpeed = 1;
    float m_fAvoidAngle = 0;  ///< degrees
};

// Hunts with either attack, while a separate branch carries out a jump that LeapAside has set up.
class FrostbiteController : public AI3ObjectController {
public:
    using AI3ObjectController::AI3ObjectController;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        tree.HuntAsUsual();
        tree.Jump();
    }
    // While busy it stops instead of walking, so that the hunting branch, which goes on during a
    // jump, doesn't steer it. Otherwise the caller's flag is ignored and true passed on.
    void MoveToward(const LTVector& point, bool) override {
        if (IsBusy())
            StopOwner();
        else
            AI3ObjectController::MoveToward(point, true);
    }
};

}  // namespace

class Frostbite : public WithLife<AI3ServerObject, FrostbiteLife> {
public:
    Frostbite() { m_strTypeName = "Frostbite"; }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<FrostbiteController>(this);
    }
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void CallScriptRespawn() override;
    // LeapAside sets the flag when it takes off, and as long as it is set nothing can hurt it.
    bool CanBeHurt(int damageType) const override { return !m_bStateFlag && WithLife::CanBeHurt(damageType); }
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override;

private:
    void LeapAside();
};
REGISTER_CLASS(Frostbite);

void Frostbite::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    constexpr float kFloats = 1.8f;
    WithLife::OnSpawn(position, rotation, value);
    m_fArcGravity = kFloats;
    m_fDamageSum = 0;
}

void Frostbite::CallScriptRespawn() {
    WithLife::CallScriptRespawn();
    ReadScriptClassValues(m_strScriptClass, {{"Avoid", &m_nAvoidPercent, 0},
                                             {"AvoidDamage", &m_nAvoidDamage, 0},
                                             {"AvoidDist", &m_nAvoidDistance, 0},
                                             {"AvoidMoveDist", &m_fAvoidWay, 0},
                                             {"AvoidSpeed", &m_fAvoidSpeed, 1},
                                             {"AvoidJumpHeight", &m_fAvoidAngle, 0}});
}

bool Frostbite::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Scripted hits pass even during a leap; others are refused before the base sees them.
    return (!m_bStateFlag || hit.m_tWeaponType == kScriptedHit) && WithLife::ApplyDamage(attacker, hit);
}

void Frostbite::OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {
    WithLife::OnHurt(attacker, hit, damage);
    // Scripted hits and the deadly one don't count toward a leap.
    if (!m_bAlive || hit.m_tWeaponType == kScriptedHit) return;
    // Adds the amount the hit carries, not the `damage` argument.
    m_fDamageSum += hit.m_fDamageAmount;
    if (!(m_fDamageSum > static_cast<float>(m_nAvoidDamage))) return;
    // Cleared before distance and chance are tested, so a failed try costs the whole sum. With a
    // limit of 500, hits of 300 and 250 make 550 and lead to one try; the next one starts from 0,
    // not from 50.
    m_fDamageSum = 0;
    const auto distance = static_cast<float>(m_nAvoidDistance);
    // Measured to its current target, who need not be the attacker. With 40 percent, draws of 0 to
    // 39 leap.
    if (VectorDistanceSqr(GetPosition(), GetTargetPosition()) > distance * distance && Rand() % 100 < m_nAvoidPercent)
        LeapAside();
}

/// To a side that it can also walk to, or backwards to the other one. Where nobody can stand it doesn't leap.
void Frostbite::LeapAside() {
    constexpr float kForward = 300, kProbe = 1.5f, kLaunchSpeed = 10;
    AI3ObjectController* const controller = GetAI3Controller();
    if (!controller || !(m_fAvoidSpeed > 0)) return;  // it would never land, and nothing hits it in the air
    LTVector forward = GetRotationForward(GetRotation());
    // Flattened, so that a tilted facing doesn't add height to the way.
    forward.y = 0;
    bool isRight = Rand() % 2 == 0;
    // With 400 cm aside, a leap to the right goes 400 right and 300 forward, 500 cm in all when it
    // stands level.
    LTVector way = GetRotationRight(GetRotation()) * (isRight ? m_fAvoidWay : -m_fAvoidWay) + forward * kForward;
    const LTVector position = GetPosition();
    // Probes half as far again as it leaps, 750 cm for a way of 500, so that it doesn't land right
    // at an edge or wall.
    if (!IsReachable(position, position + way * kProbe, true)) {
        // Turning the whole vector round also turns forward into backward: 400 right and 300
        // forward become 400 left and 300 back. The side flips with it, to match the animation.
        way = way * -1.0f;
        isRight = !isRight;
        // The second side is probed only as far as it leaps. If that fails too, it stays, and the
        // flag isn't set.
        if (!IsReachable(position, position + way, true)) return;
    }
    const char* const animation = isRight ? "M-Rmove" : "M-Lmove";
    // A model without this animation still leaps; only the server's own playback is left out.
    if (const int number = g_pModel->FindAnimation(m_hObject, animation); number != -1)
        PlayAnimation(number, m_nUpperTracker, false, 1);
    BroadcastAnimation(kAnimLeap, {}, animation);
    controller->SetJump(position + way, m_fAvoidSpeed, InRadians(m_fAvoidAngle), kLaunchSpeed);
    // Set only once the jump has been handed over, since each early return above must leave it
    // open to hits.
    m_bStateFlag = true;
}
