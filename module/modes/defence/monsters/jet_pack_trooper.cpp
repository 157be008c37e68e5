/*
 * Runs a trooper who picks a goal near the nearest player when he spawns, waits, leaps there in an
 * arc and hurts the players around him as he lands. The preparation timer keeps him from acting
 * and, once he has arrived, sets off the leap. m_bStorming then marks the jump as the skill's own,
 * which changes both how the controller starts it and what the landing does. A kind that doesn't
 * storm on arrival skips this chain.
 */
#include "modes/defence/monsters/jet_pack_trooper.h"

#include "ai/level/sl_node.h"
#include "character/damage.h"
#include "modes/defence/monsters/common/ship_landing.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/rule.h"
#include "rules/participants.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <numbers>

struct JetPackTrooperWeapon : TrooperWeapon {
    JetPackTrooperWeapon() : TrooperWeapon("JetPackTrooper") {}
};
REGISTER_CLASS(JetPackTrooper);
REGISTER_CLASS(NormalJetPackTrooper);
REGISTER_CLASS(JetPackTrooperWeapon);

namespace {

class JetPackTrooperController : public TrooperController {
public:
    explicit JetPackTrooperController(JetPackTrooper* owner) : TrooperController(owner, "JetPackTrooper") {}

    /// The leap is as fast as the scripts say. Who begins with it makes no other jump to arrive.
    void SetJump(const LTVector& target, float timeRate, float angle, float launchSpeed) override {
        const auto& trooper = static_cast<const JetPackTrooper&>(Monster());
        // Leap has set the flag by now, so its time rate and launch speed go to the general jump
        // and not through TrooperController.
        if (trooper.m_bStorming) return AI2ObjectController::SetJump(target, timeRate, angle, launchSpeed);
        if (trooper.StormsOnArrival()) m_Jumps.m_bFirst = false;
        TrooperController::SetJump(target, timeRate, angle, launchSpeed);
    }
};

/// The middle of the level when there is nobody.
LTVector FindNearestPlayer(const LTVector& place) {
    const CCharacter* nearest = nullptr;
    // Means nothing until somebody has been found: the first player is taken at any distance, so 0
    // is no limit.
    float best = 0;
    LTVector found;
    ForEachPerson(IsLiving, [&](CCharacter& player) {
        if (!player.CanBeTargeted()) return;
        const float distance = VectorDistanceSqr(place, player.GetPosition());
        // Squares are enough to compare: 200 cm against 300 cm is 40000 against 90000. At equal
        // distance the earlier one stays.
        if (nearest && distance >= best) return;
        nearest = &player;
        best = distance;
        found = player.GetPosition();
    });
    return found;
}

/// Those who come one after the other don't land on each other.
LTVector TakeLandingOffset() {
    constexpr LTVector kSides[] = {{-1, 0, -1}, {1, 0, -1}, {1, 0, 1}, {1, 0, -1}};
    constexpr float kNearest = 100, kFurthest = 300;
    auto* const rule = dynamic_cast<CGameRuleAI2Mode*>(GetGameRule());
    // The counter belongs to the rule, so troopers share it and each leap moves on by one entry: a
    // count of 5 gives entry 1. Under another rule it is entry 0.
    const LTVector& side = kSides[rule ? rule->m_nTrooperLeaps++ % 4 : 0];
    const float x = GetRandomFloat(kNearest, kFurthest), z = GetRandomFloat(kNearest, kFurthest);
    // The side gives the signs, the random numbers the lengths: {-1, 0, -1} with 150 and 250
    // becomes {-150, 0, -250}.
    return {side.x * x, 0, side.z * z};
}

}  // namespace

std::unique_ptr<AIObjectController> JetPackTrooper::CreateController() {
    return std::make_unique<JetPackTrooperController>(this);
}

void JetPackTrooper::LoadKindRecord() {
    WithLife::LoadKindRecord();
    const std::string storm = "JetPackTrooper_StormSkill";
    // The names are joined without a separator, as in JetPackTrooper_StormSkillSpeed.
    ReadScriptValues({{storm + "TargetFindRange", &m_fFindRange, 10000, kCentimetres},
                      {storm + "DamageRange", &m_fDamageRange, 500, kCentimetres},
                      {storm + "DamageValue", &m_fStormDamage, 50},
                      {storm + "LandingDelayTime", &m_fLandingDelay, 3},
                      {storm + "Speed", &m_fStormSpeed, 10}});
    ApplyGradeScale();
}

void JetPackTrooper::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    if (StormsOnArrival()) BeginStorm();
}

void JetPackTrooper::BeginStorm() {
    constexpr std::uint32_t kPreparation = 2000;  // ms
    const LTVector place = GetPosition();
    const SLNode* const goal = FindNearestSLNode(kSLNodeTwister, FindNearestPlayer(place), place, m_fFindRange);
    // Without a goal the timer doesn't start, so he isn't held back and goes on as a trooper who
    // doesn't storm.
    if (!goal) return;
    m_vStormTarget = goal->GetPosition();
    m_StormPreparation.Start(kPreparation);
    SendSkillStart(*this, kTrooperStorm, 0);
}

/// Who joins now sees the goal, too.
void JetPackTrooper::SendRespawnData() {
    if (m_StormPreparation.IsRunning()) SendSkillStart(*this, kTrooperStormTarget, m_vStormTarget);
}

void JetPackTrooper::OnUpdate(float seconds) {
    WithLife::OnUpdate(seconds);
    // The timer has been running since the spawn, but its end is taken here, after the landing, so
    // the leap can't cut into his arrival.
    if (!m_bAlive || !HasLanded() || !m_StormPreparation.IsRunning()) return;
    Halt(*this);
    if (HasJustEnded(m_StormPreparation)) Leap();
}

void JetPackTrooper::Leap() {
    constexpr float kGravity = 9.8f, kLaunchSpeed = 10;
    AI2ObjectController* const controller = GetAI2Controller();
    if (!controller) return;
    // The offset is level; the height of the landing comes from the ground. Clients are told the
    // same point that the jump gets.
    const LTVector landing = FindGroundPoint(m_vStormTarget + TakeLandingOffset(), false);
    SendSkillStart(*this, kTrooperStormLanding, landing);
    m_fArcGravity = kGravity;
    // Must be set before SetJump, which reads it to tell this leap from an ordinary jump.
    m_bStorming = true;
    controller->SetJump(landing, m_fStormSpeed, std::numbers::pi_v<float> / 4, kLaunchSpeed);
    m_bStateFlag = true;
}

void JetPackTrooper::StartLandingWait() {
    if (!m_bStorming) return WithLife::StartLandingWait();
    // The harm done on landing may come back and end his own life. The state below is then no
    // longer his to change.
    const SameLife sameLife(*this);
    HurtAllAround();
    if (!sameLife) return;
    m_bStorming = false;
    SendSkillEnd(*this, kTrooperStorm);
    ReanchorToNode();
    StartSeconds(m_LandingWait, m_fLandingDelay);
}

void JetPackTrooper::HurtAllAround() {
    constexpr std::uint32_t kEffectFlags = kClientFXPlaced | 0x400;
    // The effect lies on the ground, while the sphere that finds victims has its centre at his own
    // position.
    const LTVector place = GetPosition(), ground = FindGroundBelow(place);
    const LTRotation upright;
    SendClientFXSimple("ai2_bs_jettrooper_field", {}, &ground, &upright, kEffectFlags);
    const SameLife sameLife(*this);
    for (const HOBJECT victim : g_pServer->ObjectsInSphere(place, m_fDamageRange, kFindPlayers)) {
        const auto* const character = FindObject<CCharacter>(victim);
        // Asked again for each victim, because the hit on the one before may have ended his life.
        if (!sameLife) return;
        if (character && character->m_bAlive)
            DamageStruct{.m_fDamageAmount = m_fStormDamage}.Send(m_hObject, victim, true);
    }
}
