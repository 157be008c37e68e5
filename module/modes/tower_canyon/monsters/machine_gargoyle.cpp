/*
 * Runs a boss as a controller, which chooses where it goes and whom it fights, and a server
 * object, which plays its skills as chains of animations. A cool-down starts a skill; each step
 * sets a timer under the name of its animation, and the callback bound to that name begins the
 * next step, until ReturnToIdle clears `m_bSkillActive`. While that flag is set, the cool-downs
 * stand still and the controller neither walks nor starts attacks. On hard floors the cool-downs
 * are armed only when the controller has brought it to its perch.
 */
#include "modes/tower_canyon/monsters/machine_gargoyle.h"

#include "ai/fight_tools.h"
#include "ai/path_tools.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "protocol/message_class.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>
#include <span>
#include <utility>

REGISTER_CLASS(MachineGargoyle);

namespace {

enum BossIndex { kOnNormalFloor = 1, kOnHardFloor = 4 };
// Both the animation and the name of its timer, by which ArmCoolDowns stops it.
constexpr const char* kAppearance = "M-Rezen";

struct GargoyleApproach {
    HOBJECT m_hPerch;  ///< that it goes to before it uses any skill; null for none
};

// While `m_hPerch` is set, the perch is the target. Setting, clearing and updating the target then
// do nothing, so no player can draw the boss away, and an attack range of 0 keeps the perch from
// counting as something within reach.
class MachineGargoyleController : public WithLife<AI3ObjectController, GargoyleApproach> {
public:
    using WithLife::WithLife;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        tree.HuntAsUsual();
        tree.Jump();
    }
    void Update() override;
    void Reset() override;
    void ClearTarget() override {
        if (!m_hPerch) WithLife::ClearTarget();
    }
    bool SetTarget(HOBJECT target, int reason) override { return !m_hPerch && WithLife::SetTarget(target, reason); }
    bool HasTarget() const override { return m_hPerch || WithLife::HasTarget(); }
    void UpdateTarget(bool dropInvalid) override {
        if (!m_hPerch) WithLife::UpdateTarget(dropInvalid);
    }
    float GetCurrentAttackRange() const override { return m_hPerch ? 0 : WithLife::GetCurrentAttackRange(); }
    float GetAttackRange(int attack) const override { return m_hPerch ? 0 : WithLife::GetAttackRange(attack); }
    void MoveToward(const LTVector& point, bool turn) override;
    // Refuses new attacks only. One that was under way when a skill began is stopped in
    // MachineGargoyle::Update.
    void StartAttack(int attack) override {
        if (!IsOccupied()) WithLife::StartAttack(attack);
    }
    bool CheckSequenceStep(AIWeapon* weapon) override { return !IsOccupied() && WithLife::CheckSequenceStep(weapon); }

    // Writes the target directly, as SetTarget refuses while a perch is set. With null there is no
    // approach, and so no arrival that would arm the cool-downs.
    void Approach(HOBJECT perch) { m_hTarget = m_hPerch = perch; }

private:
    MachineGargoyle& Gargoyle() const { return static_cast<MachineGargoyle&>(*m_pOwnerEx); }
    bool IsOccupied() const { return IsBusy() || Gargoyle().IsSkillActive(); }
    bool HasArrived();
};

void MachineGargoyleController::Reset() {
    // Goes first, because the overrides for the target change nothing as long as a perch is set.
    m_hPerch = {};
    WithLife::Reset();
}

// A perch whose position can't be read counts as reached; otherwise the boss would go on
// approaching it and never get its skills. Exactly 450 away is near enough.
bool MachineGargoyleController::HasArrived() {
    constexpr float kReach = 450;
    LTVector perch;
    return !g_pServer->GetPosition(m_hPerch, perch) || VectorDistance(GetOwnerPosition(), perch) <= kReach;
}

/// Once there it leaps into the middle of the fight.
void MachineGargoyleController::Update() {
    constexpr float kLeap = 2000, kTimeRate = 12.8f, kAngle = InRadians(55);
    // The perch is tested first, since HasArrived would also say yes to a handle without a
    // position.
    if (!m_hPerch || !m_pOwnerEx->IsAlive() || !HasArrived()) return WithLife::Update();
    // Has to be emptied before ClearTarget, which does nothing while it is set.
    m_hPerch = {};
    ClearTarget();
    StopOwner();
    // For hard floors this is where the skills begin; on normal ones OnSpawn has armed them.
    Gargoyle().ArmCoolDowns();
    SetJump(Gargoyle().FindLanding(kLeap), kTimeRate, kAngle, 9.8f);
    SetOwnerStateFlag(true);
}

// During an attack or a skill it stands still but keeps turning towards the point. A wave goes
// straight ahead from where it faces when it is fired, so this turning also aims the waves.
void MachineGargoyleController::MoveToward(const LTVector& point, bool turn) {
    if (!IsOccupied()) return WithLife::MoveToward(point, turn);
    StopOwner();
    TurnToward(point);
}

}  // namespace

MachineGargoyle::MachineGargoyle() {
    m_strTypeName = "MachineGargoyle";
    m_fRemovalDelay = 10;
}

std::unique_ptr<AIObjectController> MachineGargoyle::CreateController() {
    return std::make_unique<MachineGargoyleController>(this);
}

// --- Its life

void MachineGargoyle::Reset() {
    // The timer tables lie outside the life that WithLife renews, so they are cleared by hand.
    WithLife::Reset();
    m_StepTimers.Clear();
    m_CoolDowns.Clear();
}

/// On hard floors it first goes to the nearest perch, and fights without skills where there is none.
void MachineGargoyle::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    m_fArcGravity = 9.8f;
    m_nBossIndex = IsHardFloorNow() ? kOnHardFloor : kOnNormalFloor;
    // A normal floor needs no approach, so the skills are armed at once.
    if (m_nBossIndex == kOnNormalFloor) return ArmCoolDowns();
    if (auto* const controller = dynamic_cast<MachineGargoyleController*>(GetAI3Controller()))
        controller->Approach(FindNearestWorldModel());
}

void MachineGargoyle::CallScriptRespawn() {
    constexpr int kMost = 20;
    WithLife::CallScriptRespawn();
    BindSteps();
    // A wave speed that stays 0 switches off both wave skills, as ChargeEnergyWaves then refuses
    // to start.
    ReadScriptClassValues(m_strScriptClass, {{"ConWaveCount", &m_nConWaveCount, 0},
                                             {"HighWaveSpeed", &m_fHighWaveSpeed, 0},
                                             {"LowWaveSpeed", &m_fLowWaveSpeed, 0},
                                             {"EnergyWaveDamage", &m_fWaveDamage, 0},
                                             {"EnergyWaveSize", &m_fWaveWidth, 0},
                                             {"EnergyWaveDepth", &m_fWaveDepth, 0},
                                             {"CallBotCount", &m_nBotCount, 0},
                                             {"CallBotRespawnGroup", &m_nBotGroup, 0},
                                             {"CallMachineGeckoRespawnGroup", &m_nGeckoGroup, 0},
                                             {"CallMachineGeckoCount", &m_nGeckoCount, 0},
                                             {"CallMachineGeckoMax", &m_nGeckoMax, 0},
                                             {"CallBotResInterval", &m_fBotInterval, 0},
                                             {"CallBotDefenceUp", &m_nPerchDamage, 100},
                                             {"CallBotDefenceUpTime", &m_fPerchTime, 0},
                                             {"EyeBeamRange", &m_fBeamRange, 0, kCentimetres},
                                             {"EyeBeamTargetSpeed", &m_fBeamSpeed, 0},
                                             {"EyeBeamDamage", &m_fBeamDamage, 0},
                                             {"EyeBeamDamageRange", &m_fBeamRadius, 0, kCentimetres},
                                             {"FlyingAttackDamage", &m_fFlyingDamage, 0}});
    // A count of 25 is logged and becomes 20; one of -3 becomes 0 without a message.
    for (int* const count : {&m_nConWaveCount, &m_nBotCount, &m_nGeckoMax}) {
        if (*count > kMost)
            PrintLog(PrintLevel::Error, "%s: there can't be %d waves or minions", m_strScriptClass, *count);
        *count = std::clamp(*count, 0, kMost);
    }
}

/// Who joins later doesn't see it come.
void MachineGargoyle::SendRespawnData() {
    // The flag is raised in the same expression that tests it, so the appearance plays for the
    // first call of a life and later calls go straight to the base.
    if (!std::exchange(m_bHasAppeared, true)) BeginStep(kAppearance, kAnimAppear, 0.3f);
    WithLife::SendRespawnData();
}

// StartAttack holds back new attacks, but one that already runs when a skill begins has to be
// stopped here.
void MachineGargoyle::Update() {
    if (m_bSkillActive)
        for (const int attack : {0, 1}) StopAttack(attack);
    WithLife::Update();
}

void MachineGargoyle::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Without this a pending step would go on with its skill after death.
    m_StepTimers.Clear();
    m_CoolDowns.Clear();
    m_eFlight = kOnGround;
    m_bHoldPosition = m_bBeamFollows = false;
    m_nPendingBots = 0;
    WithLife::OnDeath(killer, blow);
}

/// Clients draw it so far above the place where it stands.
void MachineGargoyle::AnnounceMovement(const LTVector& position, const LTVector& velocity) {
    // Only the announced position is raised; the one that the server reckons with stays as it is.
    WithLife::AnnounceMovement(position + LTVector{0, 195, 0}, velocity);
}

// --- Its skills

/// What follows when the animation of a step is over.
void MachineGargoyle::BindSteps() {
    struct Step {
        const char* animation;
        void (MachineGargoyle::*next)();
    };
    // The names are the keys of the timers and must match those given to BeginStep, or the chain
    // stops there. Two waves, the first high and the second low, run through 01_1, 01_2, 01_3,
    // 02_2, 02_3 and then ReturnToIdle.
    static constexpr Step kSteps[] = {
        {kAppearance, &MachineGargoyle::ReturnToIdle},    {"M-skill_01_1", &MachineGargoyle::NextEnergyWave},
        {"M-skill_01_2", &MachineGargoyle::FireHighWave}, {"M-skill_01_3", &MachineGargoyle::NextEnergyWave},
        {"M-skill_02_2", &MachineGargoyle::FireLowWave},  {"M-skill_02_3", &MachineGargoyle::NextEnergyWave},
        {"M-skill_03_1", &MachineGargoyle::FlyToPerch},   {"M-skill_03_3", &MachineGargoyle::LeavePerch},
        {"M-skill_03_4", &MachineGargoyle::ReturnToIdle}, {"M-skill_04_2", &MachineGargoyle::EndFlyingAttack},
        {"M-skill_05", &MachineGargoyle::ReturnToIdle},   {"M-skill_06_1", &MachineGargoyle::FireEyeBeam},
        {"M-skill_06_2", &MachineGargoyle::EndEyeBeam},   {"M-skill_06_3", &MachineGargoyle::ReturnToIdle}};
    // The callbacks refer to the rows, which may outlive this call because the table is static.
    for (const Step& step : kSteps) m_StepTimers.BindCallback(step.animation, [this, &step] { (this->*step.next)(); });
}

/// A skill without a cool time isn't used.
void MachineGargoyle::ArmCoolDowns() {
    struct Skill {
        const char* name;
        const char* coolTime;  ///< of its scripts, in seconds
        void (MachineGargoyle::*start)();
    };
    // The digit in front of each name sets the precedence, as the table serves the first name
    // first. The eye beam has to stay last, because normal floors take only the first four rows.
    static constexpr Skill kSkills[] = {
        {"1_StartEnergyConWave", "ConEWCoolTime", &MachineGargoyle::StartEnergyConWave},
        {"2_StartEnergyWave", "EWCoolTime", &MachineGargoyle::StartEnergyWave},
        {"3_CallBatteryBot", "CallBotCoolTime", &MachineGargoyle::CallBatteryBot},
        {"4_CallMachineGecko", "CallMachineGeckoCoolTime", &MachineGargoyle::CallMachineGecko},
        {"5_StartEyeBeam", "EyeBeamCoolTime", &MachineGargoyle::StartEyeBeam}};  // on hard floors
    for (const Skill& skill : std::span(kSkills).first(IsHardFloorNow() ? 5 : 4)) {
        float seconds = 0;
        ReadScriptClassValues(m_strScriptClass, {{skill.coolTime, &seconds, 0}});
        // Written this way it turns away NaN as well as 0 and negative times.
        if (!(seconds > 0)) continue;
        m_CoolDowns.BindCallback(skill.name, [this, &skill] {
            // When several are due in one update, the first raises the flag and the others pass
            // until their next turn.
            if (m_bSkillActive) return;
            // The appearance may still be playing. Its timer would call ReturnToIdle in the middle
            // of the skill and tell the clients that it is over.
            m_StepTimers.KillTimer(kAppearance);
            (this->*skill.start)();
        });
        m_CoolDowns.SetTimer(seconds, true, skill.name);
    }
}

/// What else clients hear of that step comes behind it.
MessageWriter MachineGargoyle::PackSkillInfo(SkillState state) {
    // Indexed by SkillState, so the order has to be that of the enum. The empty name of `kIdle`
    // isn't sent.
    static constexpr const char* kNames[] = {"",
                                             "EnergyWaveCharge",
                                             "EnergyWaveStart",
                                             "EnergyWaveFire",
                                             "CallBot",
                                             "CallMachineGecko",
                                             "EyeBeamReady",
                                             "EyeBeamFire",
                                             "FlyingAttack",
                                             "FlyingAttackEnd"};
    // Packing a notice also changes the state: from here on the skill counts as running, or as
    // over for `kIdle`, whether or not the notice is sent.
    m_bSkillActive = state != kIdle;
    MessageWriter notice = Pack(MSG_SC_AI3MODE_AI_SKILL_INFO);
    notice.WriteBits(static_cast<std::uint32_t>(m_nAIKind), 32);
    notice.WriteBits(static_cast<std::uint32_t>(m_nAIIndex), 32);
    // Idle ends with this bit, which makes 32 + 32 + 1 = 65 bits behind the message's head.
    // Otherwise the name follows, and then whatever the caller adds, in an order that is part of
    // the protocol.
    notice.WriteBits(m_bSkillActive, 1);
    if (m_bSkillActive) notice.WriteString(kNames[state]);
    return notice;
}

void MachineGargoyle::SendSkillInfo(SkillState state) { SendToClient(PackSkillInfo(state), {}); }

float MachineGargoyle::PlaySkillAnimation(int kind, const char* name, float extraSeconds) {
    const int animation = g_pModel->FindAnimation(m_hObject, name);
    // Without the animation nothing is broadcast either.
    if (animation == -1) return 0;
    BroadcastAnimation(kind, GetForward(*this), name);
    PlayAnimation(animation, m_nUpperTracker, false, 1);
    // The model counts in milliseconds: 2500 with 0.3 extra gives 2.8 seconds.
    return static_cast<float>(g_pModel->AnimationLength(m_hObject, animation)) / 1000 + extraSeconds;
}

/// It lasts for a frame at least: two steps that take turns within one would end each other's timer.
float MachineGargoyle::BeginStep(const char* animation, int kind, float extraSeconds) {
    const float seconds = PlaySkillAnimation(kind, animation, extraSeconds);
    // A missing animation therefore delays the chain by one frame instead of breaking it. The
    // result is still the plain length, 0 in that case.
    m_StepTimers.SetTimer(std::max(seconds, g_pServer->FrameTime(m_hObject)), false, animation);
    return seconds;
}

// Ends a chain: the notice clears `m_bSkillActive`, and the idle animation is played without a
// timer, so no further step follows.
void MachineGargoyle::ReturnToIdle() {
    SendSkillInfo(kIdle);
    PlaySkillAnimation(kAnimIdle, "M-idle", 0.3f);
}

/// Cool-downs only count while it does nothing else. What moves fast goes in short steps, so that it passes nobody by.
void MachineGargoyle::OnUpdate(float seconds) {
    constexpr int kSteps = 10;
    // A step can strike players and so end the match, and with it this life. What comes after the
    // timers must then not touch the new one.
    const SameLife sameLife(*this);
    WithLife::OnUpdate(seconds);
    m_StepTimers.Update(seconds);
    if (!sameLife) return;
    if (!m_bSkillActive && !m_bStateFlag) m_CoolDowns.Update(seconds);
    // At 3000 cm a second and a frame of 0.1 seconds, a wave moves 30 cm in each step instead of
    // 300 at once.
    for (int i = 0; i < kSteps; ++i)
        if (!StepSkills(seconds / kSteps)) return;
    UpdateBotCalls(seconds);
}

bool MachineGargoyle::StepSkills(float seconds) {
    constexpr float kWingSpan = 150;
    if (m_eFlight != kOnGround) Fly(seconds);
    if (!m_Waves.empty() && !MoveWaves(seconds)) return false;
    if (m_bBeamFollows) MoveBeam(seconds);
    // Asked after Fly, so a flight that ends in this step no longer strikes. `m_FlightHits` lasts
    // from step to step, which keeps the ten checks of a frame from hitting the same player ten
    // times.
    return m_eFlight != kFliesAtPlayers ||
           StrikeAround(GetEnginePosition(*this), kWingSpan, m_fFlyingDamage, m_FlightHits);
}

/// Those whom it hasn't hit yet. False when that has ended its time in the match.
bool MachineGargoyle::StrikeAround(const LTVector& centre, float radius, float damage, HitPlayers& hit) {
    // The order of the conditions matters: a player is marked in `hit` only when found inside the
    // sphere, and is still open to a later blow otherwise.
    const std::vector<HOBJECT> found = g_pServer->ObjectsInSphere(centre, radius, kFindPlayers);
    return found.empty() || StrikePlayers(*this, {.damage = damage}, [&](CCharacter& player) {
               return std::ranges::find(found, player.m_hObject) != found.end() &&
                      !std::exchange(hit[static_cast<std::size_t>(player.tCharacterIndex)], true);
           });
}
