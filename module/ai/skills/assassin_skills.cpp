/*
 * Runs four skills of a boss: one heals him out of sight, one makes all monsters stronger, one
 * spins his blade and one runs a target down. Each is begun by Start, driven frame by frame
 * through Update and closed by End, also when it is broken off, so End is where changes to the
 * owner are put back. The healing skill leads into the last one through Appear. End can take the
 * owner away, so code that goes on after it asks HasOwner again.
 */
#include "ai/skills/assassin_skills.h"

#include "ai/animation_names.h"
#include "ai/server_object.h"
#include "ai/skills/skill_routines.h"
#include "ai/states/state_steps.h"
#include "character/damage_types.h"
#include "character/senders.h"
#include "modes/aimode/arena_bosses.h"
#include "protocol/ai.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// Only bosses have a speed of their own to go back to.
void RestoreSpeed(AIServerObject& monster) {
    monster.SetMoveSpeedRate(1);
    monster.RestoreMoveSpeedRate();
}

}  // namespace

// ---- Invisible

float ServerAssassinInvisibleSkill::GetShareOfHealth(float percent) const {
    // For example, 5 percent of 2000 health is 100.
    return static_cast<float>(m_pOwner->m_AIData.nMaxHealth) * percent / 100;
}

bool ServerAssassinInvisibleSkill::Start(bool announce) {
    if (!ServerSkill::Start(announce)) return false;
    m_pOwner->m_eMoveAnim = kAnimPatrol;
    m_pOwner->m_bPatrolLoop = true;
    LTVector place;
    g_pServer->GetPosition(m_pOwner->m_hObject, place);
    const LTVector before = place;
    m_pOwner->PickPatrolRoute(&place);
    // The route may begin elsewhere. Only then is he moved, with his old path dropped first and
    // the clients told the new place, or they would go on showing him at the old one.
    if (place != before) {
        m_pOwner->ClearPath();
        g_pServer->SetPosition(m_pOwner->m_hObject, place);
        SendToClient(Pack(MSG_SC_AI_FORCE_POS,
                          GAMEPROTO_SC_AI_FORCE_POS{.m_nAIIndex = m_pOwner->GetAIIndex(), .m_vPosition = place}),
                     {});
    }
    m_fHealed = m_fCarry = 0;
    // Percentages of his full health, which OnDamageTaken passes one after another.
    m_afMarks = {m_Info.m_fPhase2Damage, m_Info.m_fPhase3Damage, m_Info.m_fPhase4Damage, m_Info.m_fEndDamage};
    m_nNextMark = 0;
    // The phase may be left over from the last use. If it is 0 already, nothing is announced.
    SetPhase(0);
    return true;
}

bool ServerAssassinInvisibleSkill::End() {
    if (HasOwner()) {
        m_pOwner->m_eMoveAnim = kAnimRun;
        m_pOwner->m_bPatrolLoop = false;
    }
    ServerSkill::SendEndSkill();
    return ServerSkill::End();
}

void ServerAssassinInvisibleSkill::SetPhase(int phase) {
    if (m_nPhase == phase) return;
    m_nPhase = phase;
    AnnouncePhase(m_pOwner, m_nType, phase);
}

void ServerAssassinInvisibleSkill::Update() {
    if (!m_bActive || !HasOwner() || !m_pOwner->m_bAlive) return;
    const float gain = g_pServer->FrameTime() * GetShareOfHealth(m_Info.m_fGainPerTick);
    // Health is a whole number, so the fraction waits for the next frame. With a gain of 0.4 the
    // totals are 0.4, 0.8 and 1.2: the third frame gives one point and carries 0.2. Without the
    // carry, small gains would never heal him.
    const float total = gain + m_fCarry;
    const int points = TruncateToUInt16(total);
    m_fCarry = total - static_cast<float>(points);
    m_fHealed += gain;
    const int most = m_pOwner->m_AIData.nMaxHealth, health = m_pOwner->m_nHealth + points;
    m_pOwner->m_nHealth = std::min(health, most);
    SendHPInfo(m_pOwner->m_hObject, m_pOwner->m_nHealth, kNoPlayer, false, nullptr, nullptr);
    // Without a gain neither limit below could be reached by healing, so then the waiting time
    // ends the skill.
    const bool isEndless = !(gain > 0) && HasWaitedTooLong();
    // Health must go past the maximum, not just reach it: at 990 of 1000, ten points fill him up,
    // and it takes one more point in a later frame to bring him out.
    if (m_fHealed >= GetShareOfHealth(m_Info.m_fTotalGain) || health > most || isEndless) Appear();
}

void ServerAssassinInvisibleSkill::OnDamageTaken(int damage) {
    if (damage < 0 || !m_bActive || !HasOwner()) return;
    // The damage is a running total, and each call passes one mark at most. With a mark of 10
    // percent and 2000 health, 200 is not enough and 201 is. A blow that is worth two marks takes
    // two calls, so no phase is skipped.
    if (damage > TruncateToInt32(double{m_afMarks[m_nNextMark]} * m_pOwner->m_AIData.nMaxHealth / 100)) {
        ++m_nNextMark;
        SetPhase(m_nPhase + 1);
    }
    // Once the last mark is passed there is no further entry to compare with, so the skill must
    // end here.
    if (m_nNextMark == kMarks) Appear();
}

void ServerAssassinInvisibleSkill::Appear() {
    // The healing has to be over before the next skill is used.
    End();
    if (!HasOwner() || !m_pOwner->m_bAlive) return;
    m_pOwner->SetCutNeckPhaseFlag(true);
    m_pOwner->UseSkillById(kSkillAssassinCutNeck);
}

namespace {

// ---- Fury: all monsters hit harder from now on, and he is faster

class ServerAssassinFurySkill : public TunedSkill<AssassinFurySkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override {
        // Differs from kWindUp, so that SetFuryState in Start does not take the change for a
        // repetition and return early.
        m_nState = kReady;
        return TunedSkill::Reset();
    }
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // These values are announced as the phase, so they can't be renumbered on their own.
    enum State : int { kDone = 0, kWindUp = 1, kReady = 2 };
    void SetFuryState(State state);

    State m_nState = kReady;
    double m_fElapsed = 0;  ///< ms
    std::uint32_t m_nWindUpTime = 0;
};

bool ServerAssassinFurySkill::Start(bool announce) {
    if (!ServerSkill::Start(announce)) return false;
    m_pOwner->ClearPath();
    SetFuryState(kWindUp);
    // The bonus belongs to the room and End leaves it there, so another use adds to it: 0.2 twice
    // makes 0.4.
    GetRoomInfo()->fAIAttackBonus += m_Info.m_fPowerUp;
    m_pOwner->SetMoveSpeedRate(m_Info.m_fMoveSpeed);
    return true;
}

/// Broken off, too, he may chase again.
bool ServerAssassinFurySkill::End() {
    // Only kDone sets m_bCanEngage again, so a wind-up that is cut short has to pass through it.
    if (HasOwner() && m_nState == kWindUp) SetFuryState(kDone);
    return ServerSkill::End();
}

void ServerAssassinFurySkill::SetFuryState(State state) {
    constexpr std::uint32_t kUsualWindUp = 2000;  // ms
    if (m_nState == state) return;
    m_nState = state;
    AnnouncePhase(m_pOwner, m_nType, state);
    m_pOwner->m_bCanEngage = state == kDone;
    const std::string& animation = m_Info.m_Animations[1];
    // The wind-up lasts as long as its animation, or 2000 ms when none is named.
    m_nWindUpTime = animation.empty() ? kUsualWindUp : GetSkillAnimationLength(*m_pOwner, animation);
    m_fElapsed = 0;
}

void ServerAssassinFurySkill::Update() {
    if (!m_bActive || !HasOwner() || !m_pOwner->m_bAlive || m_nState != kWindUp) return;
    // Frame time is in seconds, the wind-up in milliseconds: 0.05 adds 50.
    m_fElapsed += double{g_pServer->FrameTime()} * 1000;
    if (m_fElapsed <= m_nWindUpTime) return;
    // End still sees kWindUp here, and so makes the change to kDone itself.
    End();
    if (HasOwner()) m_pOwner->TargetNearestPlayer();
}

// ---- Spin: whom his blade reaches is up to the monster

class ServerAssassinSpinAttackSkill : public TunedSkill<AssassinSpinAttackSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    void SwitchBlade(bool on) {
        m_pOwner->SetAttackStance(on, m_Info.m_fDelay, m_Info.m_fLength, TruncateToInt32(m_Info.m_fDamage));
    }

    bool m_bStarted = false;
};

bool ServerAssassinSpinAttackSkill::Start(bool announce) {
    // Cleared before the base class can refuse, so that no flag from the last spin is left.
    m_bStarted = false;
    if (!ServerSkill::Start(announce)) return false;
    ClearSpinHit(*m_pOwner);
    return true;
}

void ServerAssassinSpinAttackSkill::Update() {
    Skill::Update();
    // The blade waits for the opening animation. The flag lets the steps below happen once per
    // use, as otherwise the loop would start anew in every frame.
    if (!m_bActive || m_bStarted || !HasOwner() || !m_pOwner->m_bAlive || !IsOwnerAnimationDone(*m_pOwner)) return;
    m_bStarted = true;
    SwitchBlade(true);
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[1], true);
    // End restores the speed under the same test, so the two have to change together.
    if (IsAssassin(*m_pOwner)) m_pOwner->SetMoveSpeedRate(m_Info.m_fMoveSpeed);
}

bool ServerAssassinSpinAttackSkill::End() {
    if (HasOwner()) {
        SwitchBlade(false);
        m_pOwner->m_eMoveAnim = kAnimRun;
        m_pOwner->BroadcastAnimation(kAnimRun, {}, {}, true);
        if (IsAssassin(*m_pOwner)) RestoreSpeed(*m_pOwner);
    }
    ServerSkill::SendEndSkill();
    return ServerSkill::End();
}

// ---- Cut neck: he runs his target down, and strikes

class ServerAssassinCutNeckSkill : public TunedSkill<AssassinCutNeckInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    bool OnSkillKey() override;

private:
    enum Step : int { kWindUp, kBegin, kChase, kStrike, kRecovery, kFinished };
    void Advance();

    Step m_nStep = kWindUp;
};

bool ServerAssassinCutNeckSkill::Start(bool /*announce*/) {
    m_nStep = kWindUp;
    // Announced whatever the caller asks for.
    if (!ServerSkill::Start(true)) return false;
    if (!g_pServer->ObjectOf(m_pOwner->m_Target.m_hObject) || IsObjectTargetType(m_pOwner->m_Target.m_eType))
        return false;
    // Without an opening animation he is not stopped, and keeps his speed.
    if (m_Info.m_Animations[0].empty()) return true;
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[0], false);
    m_pOwner->SetMoveSpeedRate(0);
    m_pOwner->StopMoving();
    return true;
}

bool ServerAssassinCutNeckSkill::End() {
    if (HasOwner()) {
        // Done here, the delay also follows a strike that was broken off.
        m_pOwner->StartSkillDelay(kSkillAssassinCutNeck);
        m_pOwner->m_bSkillLock = false;
        RestoreSpeed(*m_pOwner);
        m_pOwner->TargetNearestPlayer();
    }
    m_bPhaseFlag = false;
    return ServerSkill::End();
}

void ServerAssassinCutNeckSkill::Update() {
    Skill::Update();
    // While the target's object is gone, the steps stand still.
    if (!m_bActive || !HasOwner() || !m_pOwner->m_bAlive || !g_pServer->ObjectOf(m_pOwner->m_Target.m_hObject)) return;
    Advance();
    // He follows up to kChase and stands from kStrike on, which relies on the order of the steps.
    // Advance may have ended the skill, hence the second look at the owner.
    if (m_bActive && HasOwner() && m_nStep < kStrike) FollowTarget(*m_pOwner);
}

// Takes one step per call at most, from wind-up over chase and strike to End.
void ServerAssassinCutNeckSkill::Advance() {
    constexpr float kAmbushRate = 3, kReach = 700;
    AIServerObject& owner = *m_pOwner;
    switch (m_nStep) {
        case kWindUp:
            // As long as the tracker reports no animation, its end can't be judged.
            if (g_pModel->NowPlaying(owner.m_hObject, owner.m_nUpperTracker).animation == -1) break;
            if (IsOwnerAnimationDone(owner)) m_nStep = kBegin;
            owner.StopMoving();
            break;
        case kBegin:
            if (m_Info.m_Animations[1].empty()) break;
            PlaySkillAnimation(owner, m_Info.m_Animations[1], true);
            m_nStep = kChase;
            owner.SetMoveSpeedRate(m_bPhaseFlag ? kAmbushRate : m_Info.m_fMoveSpeed);
            // End opens this lock again.
            owner.m_bSkillLock = true;
            break;
        case kChase:
            if (owner.IsWithinReach(owner.m_hObject, owner.m_Target.m_hObject, kReach)) m_nStep = kStrike;
            break;
        case kStrike:
            PlaySkillAnimation(owner, m_Info.m_Animations[2], false);
            owner.SetMoveSpeedRate(0);
            // Without a strike animation there is nothing to wait for, and End follows in the next
            // update.
            m_nStep = m_Info.m_Animations[2].empty() ? kFinished : kRecovery;
            break;
        case kRecovery:
            if (IsOwnerAnimationDone(owner)) m_nStep = kFinished;
            break;
        case kFinished: End(); break;
    }
}

// The blow itself falls here. The strike step in Advance only plays the animation and stops him.
bool ServerAssassinCutNeckSkill::OnSkillKey() {
    if (!HasOwner() || !m_pOwner->m_bAlive) return true;
    m_pOwner->SetFacingVector(m_pOwner->m_vMoveDir);
    m_pOwner->AttackHitTest(m_pOwner->m_Target, m_Info.m_fReach, m_Info.m_fAngle, static_cast<float>(m_Info.m_nDamage),
                            kDamageCutNeck);
    return true;
}

const SkillRegistration<ServerAssassinInvisibleSkill> kInvisible{kSkillAssassinInvisible};
const SkillRegistration<ServerAssassinFurySkill> kFury{kSkillAssassinFury};
const SkillRegistration<ServerAssassinSpinAttackSkill> kSpinAttack{kSkillAssassinSpinAttack};
const SkillRegistration<ServerAssassinCutNeckSkill> kCutNeck{kSkillAssassinCutNeck};

}  // namespace
