// A monster runs at its target in three animations: it winds up, runs and recovers. It strikes when one of them says
// so.

#include "ai/server_object.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_routines.h"
#include "ai/states/state_steps.h"
#include "character/damage_types.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <algorithm>

namespace {

// Common ground of the rushes below. Enter sets m_nPhase and plays that phase's animation; the
// derived classes decide in Update when to move on and how fast to run. m_Info is a BlowSkillInfo,
// so SetInfo checks the kind of a derived record but doesn't keep what it adds.
class RushSkill : public TunedSkill<BlowSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool OnSkillKey() override;

protected:
    // The values index m_Info.m_Animations, so their order has to match the record's.
    enum Phase { kWindUp, kRun, kRecovery };

    const std::string& Animation(Phase phase) const { return m_Info.m_Animations[phase]; }
    bool HasVictim() const;  ///< a target that it may run at
    bool CanAct() const;
    std::uint32_t Enter(Phase phase);                    ///< with its animation; answers how long that takes
    float GetRunRate(std::uint32_t milliseconds) const;  ///< to be there in that time
    void StartRunning(float rate);                       ///< it uses no other skill meanwhile
    void StopRunning(float rate);

    Phase m_nPhase = kWindUp;
};

bool RushSkill::HasVictim() const {
    return g_pServer->ObjectOf(m_pOwner->m_Target.m_hObject) && !IsObjectTargetType(m_pOwner->m_Target.m_eType);
}

// m_bActive is tested first because an idle skill may have no owner to read. The updates ask this
// after Skill::Update, which may just have ended the skill.
bool RushSkill::CanAct() const {
    return m_bActive && m_pOwner->m_bAlive && g_pServer->ObjectOf(m_pOwner->m_Target.m_hObject);
}

std::uint32_t RushSkill::Enter(Phase phase) {
    m_nPhase = phase;
    PlaySkillAnimation(*m_pOwner, Animation(phase), false);
    return GetSkillAnimationLength(*m_pOwner, Animation(phase));
}

// Distance over time gives the speed needed, and the monster's own speed turns it into a rate: 600
// units in 1500 ms need 400 a second, which is a rate of 2 at a move speed of 200. A length of 0
// counts as 1 ms and a move speed of 0 gives 1, so neither divides by zero.
float RushSkill::GetRunRate(std::uint32_t milliseconds) const {
    LTVector target;
    g_pServer->GetPosition(m_pOwner->m_Target.m_hObject, target);
    const float speed =
        VectorDistance(m_pOwner->GetPosition(), target) * 1000 / static_cast<float>(std::max(milliseconds, 1u));
    return m_pOwner->m_fMoveSpeed > 0 ? speed / m_pOwner->m_fMoveSpeed : 1;
}

void RushSkill::StartRunning(float rate) {
    m_pOwner->SetMoveSpeedRate(rate);
    m_pOwner->m_bSkillLock = true;
    FollowTarget(*m_pOwner);
}

void RushSkill::StopRunning(float rate) {
    m_pOwner->m_bSkillLock = false;
    m_pOwner->SetMoveSpeedRate(rate);
}

// The monster is turned the way it moves before the hit test. A key that comes when it is gone or
// dead hits nobody. Nothing touches the owner after the test, since a blow may cost the skill its
// monster.
bool RushSkill::OnSkillKey() {
    if (!HasOwner() || !m_pOwner->m_bAlive) return true;
    m_pOwner->SetFacingVector(m_pOwner->m_vMoveDir);
    m_pOwner->AttackHitTest(m_pOwner->m_Target, m_Info.m_fReach, m_Info.m_fAngle, 0, kDamageMelee);
    return true;
}

// ---- Dash: exactly as fast as it must

class ServerDashSkill : public RushSkill {
public:
    using RushSkill::RushSkill;

    bool SetInfo(const SkillInfo& info) override {
        return dynamic_cast<const DashSkillInfo*>(&info) && RushSkill::SetInfo(info);
    }
    bool Start(bool announce) override;
    void Update() override;
};

bool ServerDashSkill::Start(bool /*announce*/) {
    // HasVictim reads m_pOwner, so it has to wait for a successful start, which shows that there
    // still is one.
    if (!ServerSkill::Start(true) || !HasVictim()) return false;
    Enter(kWindUp);
    return true;
}

// The rate is worked out once, on entering the run, from where the target is then. If the next
// animation is missing, the phase stays as it is until the duration timer ends the skill.
void ServerDashSkill::Update() {
    Skill::Update();
    if (!CanAct() || !IsOwnerAnimationDone(*m_pOwner)) return;
    if (m_nPhase == kWindUp && !Animation(kRun).empty()) {
        const std::uint32_t length = Enter(kRun);
        if (length == 0) return;
        m_pOwner->SetMoveSpeedRate(GetRunRate(length));
        FollowTarget(*m_pOwner);
    } else if (m_nPhase == kRun && !Animation(kRecovery).empty()) {
        Enter(kRecovery);
        m_pOwner->SetMoveSpeedRate(1);
    }
}

// ---- Charge: it stands before and after the run

class ServerChargeSkill : public RushSkill {
public:
    using RushSkill::RushSkill;

    bool SetInfo(const SkillInfo& info) override {
        return dynamic_cast<const ChargeSkillInfo*>(&info) && RushSkill::SetInfo(info);
    }
    bool Start(bool announce) override;
    bool End() override;
    void GiveBack() override {
        if (m_bActive) StopRunning(1);
    }
    void Update() override;

protected:
    void Advance();
};

bool ServerChargeSkill::Start(bool /*announce*/) {
    m_nPhase = kWindUp;
    if (!ServerSkill::Start(true) || !HasVictim()) return false;
    if (Animation(kWindUp).empty()) return true;
    Enter(kWindUp);
    m_pOwner->SetMoveSpeedRate(0);
    return true;
}

bool ServerChargeSkill::End() {
    // Lock and rate go back before ServerSkill::End, whose event may cost the skill its owner.
    if (HasOwner()) StopRunning(1);
    return ServerSkill::End();
}

void ServerChargeSkill::Update() {
    Skill::Update();
    if (!CanAct()) return;
    if (IsOwnerAnimationDone(*m_pOwner)) Advance();
    if (m_nPhase == kWindUp) FollowTarget(*m_pOwner);  // it turns, and doesn't move
}

// The run need not end at the target. With a move speed of 200 and a run of 1000 ms, a target 1200
// units away would need a rate of 6 but gets 4; one 300 away would need 1.5 but gets 2. The lock
// holds through the recovery and goes when that animation is done.
void ServerChargeSkill::Advance() {
    constexpr float kSlowest = 2, kFastest = 4;
    if (m_nPhase == kWindUp && !Animation(kRun).empty()) {
        const std::uint32_t length = Enter(kRun);
        if (length > 0) StartRunning(std::clamp(GetRunRate(length), kSlowest, kFastest));
    } else if (m_nPhase == kRun && !Animation(kRecovery).empty()) {
        Enter(kRecovery);
        m_pOwner->SetMoveSpeedRate(0);
    } else if (m_nPhase == kRecovery) {
        StopRunning(1);
    }
}

// ---- Swing: the same, and it stops with the monster's life

class ServerSwingSkill : public ServerChargeSkill {
public:
    using ServerChargeSkill::ServerChargeSkill;

    bool SetInfo(const SkillInfo& info) override {
        // Passes over ServerChargeSkill::SetInfo, which refuses a record that isn't a
        // ChargeSkillInfo.
        return dynamic_cast<const SwingSkillInfo*>(&info) && RushSkill::SetInfo(info);
    }
    void Update() override {
        // Once the monster is dead, not even Skill::Update runs, so the timer no longer ends the
        // skill from here as it can for a charge.
        if (m_bActive && m_pOwner->m_bAlive) ServerChargeSkill::Update();
    }
};

// ---- Burrow respawn: it dives, travels fast and comes out beside its target

class ServerBurrowRespawnSkill : public ServerChargeSkill {
public:
    using ServerChargeSkill::ServerChargeSkill;

    bool SetInfo(const SkillInfo& info) override {
        return dynamic_cast<const BurrowRespawnSkillInfo*>(&info) && RushSkill::SetInfo(info);
    }
    bool Reset() override {
        m_bRunning = false;
        return ServerChargeSkill::Reset();
    }
    bool Start(bool announce) override;
    void Update() override;

private:
    // Hides the charge's Advance, which isn't virtual. ServerChargeSkill::Update would still call
    // its own, so this class needs an Update too.
    void Advance();

    bool m_bRunning = false;  ///< it had a target when it began
};

bool ServerBurrowRespawnSkill::Start(bool /*announce*/) {
    m_nPhase = kWindUp;
    m_bRunning = false;
    if (!ServerSkill::Start(true) || !HasVictim()) return false;
    m_bRunning = true;
    if (Animation(kWindUp).empty()) return true;
    Enter(kWindUp);
    StartRunning(1);
    return true;
}

void ServerBurrowRespawnSkill::Update() {
    constexpr float kBeside = 350;
    Skill::Update();
    if (!CanAct()) return;
    const ILTModel::Playing playing = g_pModel->NowPlaying(m_pOwner->m_hObject, m_pOwner->m_nUpperTracker);
    if (m_bRunning && playing.animation != -1) {
        bool isClose = false;
        if (m_nPhase == kRun) {
            LTVector target;
            g_pServer->GetPosition(m_pOwner->m_Target.m_hObject, target);
            isClose = VectorDistance(m_pOwner->GetPosition(), target) < kBeside;
            FollowTarget(*m_pOwner);
        }
        // During the run, a target 340 units away brings on the recovery at once; at 400 the run
        // goes on until it is closer or the animation is over.
        if (isClose || playing.time >= playing.length) Advance();
    }
    if (m_nPhase == kWindUp) FollowTarget(*m_pOwner);
}

void ServerBurrowRespawnSkill::Advance() {
    constexpr float kTravelRate = 3;
    if (m_nPhase == kWindUp && !Animation(kRun).empty()) {
        if (Enter(kRun) > 0) StartRunning(kTravelRate);
    } else if (m_nPhase == kRun && !Animation(kRecovery).empty()) {
        Enter(kRecovery);
        m_pOwner->SetMoveSpeedRate(1);
    } else if (m_nPhase == kRecovery) {
        StopRunning(1);
    }
}

const SkillRegistration<ServerDashSkill> kDash{kSkillDash};
const SkillRegistration<ServerChargeSkill> kCharge{kSkillCharge, kSkillCharge2};
const SkillRegistration<ServerSwingSkill> kSwing{kSkillSwing};
const SkillRegistration<ServerBurrowRespawnSkill> kBurrowRespawn{kSkillBurrowRespawn};

}  // namespace
