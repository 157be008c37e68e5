/*
 * Makes a crab that claws and, now and then, charges and fires a bubble. One timer drives three
 * states, idle, charging and recovering, and then idle again, each entered through BeginSkill. The
 * base class moves the crab only when it is idle. Charging changes the damage scale, and the end
 * of the charge gives the old one back.
 */
#include "modes/defence/monsters/sice_crab.h"

#include "ai/path_tools.h"
#include "character/character_mgr.h"
#include "modes/defence/monsters/common/skill_messages.h"
#include "modes/defence/monsters/common/targets.h"
#include "modes/defence/monsters/common/tree.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"

#include <algorithm>
#include <cmath>

REGISTER_CLASS(SiceCrab);
REGISTER_CLASS(SiceCrabWeapon);

SiceCrabWeapon::SiceCrabWeapon()
    : ClawWeapon({.kind = "SiceCrab",
                  .attacks = {{"M-combo1", kAnimAttackStanding}, {"M-combo1_nano", kAnimAttack}},
                  .damageRange = 400}) {}

SiceCrab::SiceCrab() {
    m_strTypeName = "SiceCrab";
    m_vCenterOffset = {0, 100, 0};
}

std::unique_ptr<AIObjectController> SiceCrab::CreateController() { return std::make_unique<SiceCrabController>(this); }

void SiceCrab::LoadKindRecord() {
    WithLife::LoadKindRecord();
    ReadKindValues("SiceCrab");
    ReadScriptValues({{"SiceCrab_SearchCharacter", &m_fSearchRange, 3000, kCentimetres},
                      {"SiceCrab_Skill_delayDefenseRate", &m_fChargeDefence, 0}});
    constexpr float kMilliseconds = 1000;
    // A second call, because the chance falls back to m_fChargeDefence, which must already have
    // been read.
    ReadScriptValues({{"SiceCrab_SkillActiveRate", &m_fSkillChance, m_fChargeDefence},
                      {"SiceCrab_Skill_delay", &m_fChargeTime, 0, kMilliseconds},
                      {"SiceCrab_Skill_Interval", &m_fSkillInterval, 0, kMilliseconds},
                      {"SiceCrab_Skill_ProjectilSpeed", &m_fBubbleSpeed, 0, kCentimetres},
                      {"SiceCrab_Skill_DamageRange", &m_fBubbleRadius, 0, kCentimetres},
                      {"SiceCrab_Skill_Damage", &m_fBubbleDamage, 0}});
    ApplyGradeScale();
}

void SiceCrab::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    BeginSkill(Skill::Idle, m_fSkillInterval);
}

HOBJECT SiceCrab::ResolveTarget(HOBJECT attacker, const DamageStruct& hit) {
    return StrikeBackOnlyAtWeapons(*this, attacker, hit);
}

void SiceCrab::UpdateMovement() {
    if (m_eSkill == Skill::Idle) WithLife::UpdateMovement();
}

// The range follows the last height check in CanStartSkill, not the target's present height.
float SiceCrab::GetCurrentFireRange() { return m_bTargetLevel ? 3000 : 500; }

// --- Its bubbles

void SiceCrab::BeginSkill(Skill skill, float milliseconds) {
    m_eSkill = skill;
    // The timer is replaced, so nothing of the last state's run is left in it, and a negative time
    // counts as 0.
    m_SkillTimer = {};
    m_SkillTimer.Start(static_cast<std::uint32_t>(std::max(TruncateToInt32(milliseconds), 0)));
}

void SiceCrab::OnUpdate(float seconds) {
    constexpr float kRecovery = 800;  // ms
    const SameLife sameLife(*this);
    WithLife::OnUpdate(seconds);
    if (!sameLife || !m_bAlive) return;
    if (m_eSkill == Skill::Charging) FaceTarget();
    m_SkillTimer.Update(g_pServer->Milliseconds());
    if (!m_SkillTimer.m_bDone) return;
    switch (m_eSkill) {
        case Skill::Idle:
            // A failed roll leaves the timer done, so the next update rolls again. CanStartSkill
            // comes last, so m_bTargetLevel is renewed only after a roll has passed.
            if (m_hTarget && GetRandomClosed() * 100 <= m_fSkillChance && CanStartSkill()) StartCharge();
            break;
        case Skill::Charging:
            // FireBubble may fire nothing, when the target is gone, dead or too high; the defence
            // is still put back and the recovery still follows.
            FireBubble();
            m_AIData.fDamageScale = m_fUsualDefence;
            BeginSkill(Skill::Recovering, kRecovery);
            break;
        case Skill::Recovering: BeginSkill(Skill::Idle, m_fSkillInterval); break;
    }
}

bool SiceCrab::IsTargetDead() const {
    const CCharacter* const target = g_pCharacterMgr->GetCharacterByHandle(m_hTarget);
    // A handle that yields no character counts as not dead.
    return target && !target->m_bAlive;
}

bool SiceCrab::CanStartSkill() {
    constexpr float kSameHeight = 140;
    if (IsTargetDead()) return false;
    // Assigns and returns in one: a difference of 100 up or down is level, 150 isn't.
    return m_bTargetLevel = std::abs(GetTargetPosition().y - GetEnginePosition(*this).y) <= kSameHeight;
}

void SiceCrab::StartCharge() {
    BeginSkill(Skill::Charging, m_fChargeTime);
    monster_skills::Send(MSG_SC_AI2MODE_SHIPYARD_SKILLINFO, *this, 0);
    // Kept before the scaling: a scale of 0.8 with a charge defence of 0.5 becomes 0.4 while
    // charging and is 0.8 again after it.
    m_fUsualDefence = m_AIData.fDamageScale;
    m_AIData.fDamageScale *= m_fChargeDefence;
}

void SiceCrab::FaceTarget() {
    LTVector way = GetTargetPosition() - GetPosition();
    way.y = 0;
    // Right above or below the target nothing is left once the height is gone, and a zero vector
    // has no direction to normalize.
    if (!m_hTarget || way == LTVector{}) return;
    Normalize(way);
    SetFacing(way);
    SetFacingVector(way);
    BroadcastAnimation(kAnimTurn, way);
}

void SiceCrab::FireBubble() {
    constexpr float kHighestTarget = 2000;
    constexpr LTVector kMouth{0, -100, 0};
    LTVector target = GetTargetPosition();
    if (!m_hTarget || IsTargetDead() || target.y - GetPosition().y > kHighestTarget) return;
    FaceTarget();
    const LTVector mouth = GetFirePosition() + kMouth;
    // The target is lifted or lowered to the mouth's height, so the bubble is aimed level.
    target.y = mouth.y;
    ProjectileLaunch launch{.target = target,
                            .speed = m_fBubbleSpeed,
                            .damage = m_fBubbleDamage,
                            .radius = m_fBubbleRadius,
                            .owner = m_hObject};
    g_pServer->CreateObject(g_pServer->FindClass("BubbleProjectile"), {.position = mouth, .userData = &launch});
    monster_skills::Send(MSG_SC_AI2MODE_SHIPYARD_SKILLINFO, *this, 2);
}

// --- Whom it goes for

void SiceCrabController::BuildBehaviorTree() {
    MonsterTree tree(*this);
    tree.Search();
    tree.StrikeBack();
    tree.Jump();
    tree.WalkPath();
    tree.Fight(50, 50);
}

bool SiceCrabController::CanChangeTarget(HOBJECT present, HOBJECT other) {
    // The usual verdict goes in as the third argument, and CoreUntilPlayerComes has the last word.
    return CoreUntilPlayerComes(present, other, AI2ObjectController::CanChangeTarget(present, other));
}
