// The engineer spins among the players, or runs through them.
#include "ai/skills/engineer_skills.h"

#include "ai/animation_names.h"
#include "ai/scripted/server_object_ex.h"
#include "ai/skills/living_players.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_routines.h"
#include "ai/skills/steered_skills.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "protocol/boss.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

// Looks the slot up at each call, so callers needn't keep a pointer to somebody who may leave or
// die.
CCharacter* GetEngineerVictim(int number) {
    CCharacter* const character = GetCharacterInSlot(kFirstAIModeSlot + number);
    return IsAliveTarget(character) ? character : nullptr;
}

// Draws up to the last slot that GetEngineerVictim reaches, 8 + 4 - 1 = 11, so nobody is chosen
// whom the hits would pass over.
CCharacter* DrawEngineerVictim() { return LivingPlayers(kFirstAIModeSlot + kEngineerVictims - 1).Draw(); }

// The other skill cools down without having been used. An owner without a list, or without that
// skill, is left as he is.
void RestSkill(const AIServerObject& owner, std::uint32_t type) {
    const AISkillSlot* const slot = owner.m_pSkillList ? owner.m_pSkillList->FindSlot(type) : nullptr;
    if (slot) slot->m_pSkill->StartCoolDown();
}

// ---- Dash

bool ServerDashAttackSkill::Start(bool /*announce*/) {
    if (!ServerSkill::Start(true)) return false;
    // Set before the search for a victim: End reads the phase to decide whether there is a speed
    // to restore.
    m_nPhase = kWindUp;
    m_abHit = {};
    CCharacter* const victim = DrawEngineerVictim();
    if (!victim) {
        End();
        return false;
    }
    // The handle lets Update follow him during the wind-up; the position is what remains if he
    // leaves.
    m_hVictim = victim->m_hObject;
    m_vTarget = victim->GetPosition();
    if (!m_Info.m_Animations[0].empty()) {
        PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[0], false);
        Aim(kAnimTurn);
    }
    SendToClient(Pack(MSG_SC_PHOENIX_TARGETINFO,
                      GAMEPROTO_SC_PHOENIX_TARGETINFO{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                                      .m_nSkillType = static_cast<std::uint8_t>(m_nType),
                                                      .m_nPlayer = victim->tCharacterIndex,
                                                      .m_vPosition = m_vTarget}),
                 {});
    return true;
}

bool ServerDashAttackSkill::End() {
    // The speed is changed only when the dash begins, so a run that ends in the wind-up has
    // nothing to undo.
    if (HasOwner() && m_nPhase != kWindUp) m_pOwner->SetMoveSpeedRate(1);
    return ServerSkill::End();
}

// Turns towards the stored target, not towards the victim himself, so m_vTarget must be up to
// date.
void ServerDashAttackSkill::Aim(int animation) {
    const LTVector direction = Normalized(m_vTarget - m_pOwner->GetPosition());
    m_pOwner->SetFacingVector(direction);
    m_pOwner->BroadcastAnimation(animation, direction);
}

void ServerDashAttackSkill::SetPhase(int phase) {
    if (!HasOwner()) return;
    m_nPhase = phase;
    AnnouncePhase(m_pOwner, m_nType, phase);
    if (phase != kDash && phase != kClosing) return;
    // The phase is the index of its animation. Only these two get one here; that of the wind-up is
    // played by Start.
    const std::string& animation = m_Info.m_Animations[static_cast<std::size_t>(phase)];
    if (animation.empty()) return;
    PlaySkillAnimation(*m_pOwner, animation, phase == kDash);
    Aim(kAnimSkillStep);
}

void ServerDashAttackSkill::Update() {
    if (!m_bActive || !HasOwner() || !m_pOwner->m_bAlive) return;
    if (HasWaitedTooLong()) {
        End();
        return;
    }
    switch (m_nPhase) {
        case kWindUp:
            // The target follows the victim up to the last moment of the wind-up. If he is gone,
            // the dash goes to where he was last seen.
            if (CCharacter* const victim = FindCharacterById(m_hVictim)) {
                m_vTarget = victim->GetPosition();
                Aim(kAnimTurn);
                if (auto* const boss = dynamic_cast<AIServerObjectEx*>(m_pOwner)) boss->SetFacing(m_pOwner->m_vFacing);
            }
            // Comes after the aiming, so the dash starts with the position from this update.
            if (IsOwnerAnimationDone(*m_pOwner)) BeginDash();
            break;
        case kDash:
            // Time ends the dash, not arrival: he goes on hitting whoever is near until the timer
            // is done.
            m_DashTimer.Update(g_pServer->Milliseconds());
            if (m_DashTimer.m_bDone)
                SetPhase(kClosing);
            else
                CheckHits();
            break;
        case kClosing:
            if (!IsOwnerAnimationDone(*m_pOwner)) break;
            ForgetVictims();
            SetPhase(kFinished);
            End();
            break;
        default: break;
    }
}

void ServerDashAttackSkill::BeginDash() {
    constexpr std::uint32_t kLongestDash = 3000;  // ms
    m_pOwner->ClearPath();
    const bool hasPath = m_pOwner->FollowPath(m_vTarget);
    // Following the path may cost him his owner, so this is asked before the pointer is used
    // again.
    if (!HasOwner()) return;
    m_pOwner->SetMoveSpeedRate(m_Info.m_fSpeed);
    // Without a path he stays put, but the phase runs all the same and can hit those beside him.
    if (hasPath) m_pOwner->m_bMoving = true;
    SetPhase(kDash);
    m_DashTimer.Start(kLongestDash);
}

void ServerDashAttackSkill::CheckHits() {
    for (int number = 0; number < kEngineerVictims && HasOwner(); ++number) {
        // One hit for each player in a dash. The mark is set before the blow, and Start clears it.
        bool& isHit = m_abHit[static_cast<std::size_t>(number)];
        CCharacter* const victim = GetEngineerVictim(number);
        if (!victim || isHit) continue;
        // Height doesn't count. With a range of 300 a player at 299 is hit and one at 300 isn't.
        if (HorizontalDistance(victim->GetPosition(), m_pOwner->GetPosition()) >= m_Info.m_fRange) continue;
        isHit = true;
        ApplyArenaHit(m_pOwner->m_hObject, victim->m_hObject, m_Info.m_fDamage, kDamageStun);
    }
}

// Needs the owner, so it runs before End. Afterwards he picks his target afresh.
void ServerDashAttackSkill::ForgetVictims() {
    m_pOwner->SetTarget(kAITargetNone, {});
    for (int number = 0; number < kEngineerVictims; ++number)
        if (CCharacter* const victim = GetEngineerVictim(number)) m_pOwner->ResetPlayerInfo(victim);
}

namespace {

// ---- Spin: three animations, and a blow at the end of the second one

class ServerSpinAttackSkill : public TunedSkill<SpinAttackSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Start(bool /*announce*/) override {
        // Zero means that no animation plays yet, so the first update doesn't wait for one.
        m_nPhase = 0;
        return ServerSkill::Start(true);
    }
    bool End() override {
        // Happens on each way out, also when the skill is cut short.
        if (HasOwner()) RestSkill(*m_pOwner, kSkillFireCannon);
        return ServerSkill::End();
    }
    void Update() override;

private:
    void HitPlayers();

    int m_nPhase = 0;  ///< the animation that plays, from 1
};

void ServerSpinAttackSkill::Update() {
    constexpr int kBlow = 2, kLastAnimation = 3;
    if (!m_bActive || !HasOwner() || !m_pOwner->m_bAlive) return;
    if (HasWaitedTooLong()) {
        End();
        return;
    }
    // Each pass below is one step: 0 to 1 plays the first animation, 1 to 2 the second. When that
    // is done the blow falls and the third starts; after it, 4 is announced and the skill ends.
    if (m_nPhase > 0 && !IsOwnerAnimationDone(*m_pOwner)) return;
    if (m_nPhase == kBlow) HitPlayers();
    // The blow can take the owner away or end the skill, and the next step needs both.
    if (!HasOwner() || !m_bActive) return;
    AnnouncePhase(m_pOwner, m_nType, ++m_nPhase);
    if (m_nPhase > kLastAnimation)
        End();
    else
        PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[static_cast<std::size_t>(m_nPhase - 1)], false);
}

void ServerSpinAttackSkill::HitPlayers() {
    // Keeps no marks as the dash does, since a run strikes only once.
    for (int number = 0; number < kEngineerVictims && HasOwner(); ++number) {
        CCharacter* const victim = GetEngineerVictim(number);
        if (victim && HorizontalDistance(victim->GetPosition(), m_pOwner->GetPosition()) < m_Info.m_fRange)
            ApplyArenaHit(m_pOwner->m_hObject, victim->m_hObject, m_Info.m_fDamage);
    }
}

const SkillRegistration<ServerDashAttackSkill> kDashAttack{kSkillDashAttack};
const SkillRegistration<ServerSpinAttackSkill> kSpinAttack{kSkillSpinAttack};

}  // namespace
