// A monster's skills, the phases of bosses, and what it shows of itself: weapon, poses, the end of a death.

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "ai/skills/ai_destruct_skill.h"
#include "ai/skills/skill_list.h"
#include "character/damage_types.h"
#include "character/parts.h"
#include "data/ai_tables.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/skills.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Starts and ends a monster's skills, moves bosses through their phases, and keeps weapon, range
// and animations in step. UseSkill is the way in for skills and sets m_pCurrentSkill, which
// BreakOffSkill clears; UpdatePhases and UpdateWeaknessSkill hold back while it is busy. Phases
// and weakness stages are triggered by health or broken parts and are marked as used, so they
// don't repeat. The helpers at the end play an animation on the server's model and tell the
// clients about it.
bool IsControlSkill(const Skill& skill) {
    return skill.m_nType == kSkillCubeLaserControl || skill.m_nType == kSkillCubePoisonControl;
}

int GetWholeHealthPercent(const AIServerObject& monster) {
    // Multiplied in 64 bits, because a health of 30 million times 100 no longer fits into 32. The
    // fraction is cut off: 1999 of 10000 gives 19. A maximum of 0 counts as 1 to avoid a division
    // by zero.
    return static_cast<int>(std::int64_t{monster.m_nHealth} * 100 / std::max(monster.m_AIData.nMaxHealth, 1));
}

/// -1 asks for nothing, else a part with that id must be destroyed.
bool IsPartGone(const AIServerObject& monster, float partId) {
    return partId == -1 || CParts::GetPartState(monster.m_hObject, TruncateToInt32(partId)) == kPartDestroyed;
}

// The same two bounds are part ids for one condition and percentages for the other. The lower
// percentage belongs to the phase and the upper doesn't, so at exactly 50 percent a phase of 50 to
// 75 is due and one of 25 to 50 isn't. An unknown condition is never due.
bool IsPhaseDue(const AIServerObject& monster, const AIPhaseRow::Phase& phase) {
    enum Condition : int { kHealth = 0, kParts = 1 };
    if (phase.nCondition == kParts) return IsPartGone(monster, phase.fBoundA) && IsPartGone(monster, phase.fBoundB);
    if (phase.nCondition != kHealth) return false;
    const float percent =
        static_cast<float>(monster.m_nHealth) / static_cast<float>(std::max(monster.m_AIData.nMaxHealth, 1)) * 100;
    return phase.fBoundA <= percent && percent < phase.fBoundB;
}

}  // namespace

// ---- Skills

void BreakOffSkill(AIServerObject& monster) {
    Skill* const skill = monster.m_pCurrentSkill;
    if (!skill) return;
    skill->SendEndSkill();
    skill->End();
    // End may already have put something else in this place, so the pointer is cleared only if it
    // still names the skill that was ended.
    if (monster.m_pCurrentSkill == skill) monster.m_pCurrentSkill = nullptr;
}

void EndSkills(AIServerObject& monster) {
    BreakOffSkill(monster);
    if (monster.m_pSkillList) monster.m_pSkillList->EndActiveSkills();
}

bool AIServerObject::UseSkill(Skill* skill) {
    // A skill that won't start changes nothing here: the current skill, the animation and the
    // timer stay as they were.
    if (!skill || !skill->Start(true)) return false;
    m_pCurrentSkill = skill;
    // Skills that move the monster themselves are left alone; the others get their first animation
    // and make it stand still.
    if (!MovesByItself(skill->m_nType)) {
        const int animation = skill->m_pInfo ? g_pModel->FindAnimation(m_hObject, skill->m_pInfo->m_Animations[0]) : -1;
        PlayAnimation(animation, m_nUpperTracker, false, 1);
        StopMoving();
    }
    RestartOwnTimer(m_pTimer[kSkillTimer], m_nSkillTimerDuration);
    return true;
}

// The answer tells whether the monster has the skill, not whether it started.
bool AIServerObject::UseSkillById(int skillType) {
    Skill* const skill = m_pSkillList ? m_pSkillList->GetSkill(static_cast<std::uint32_t>(skillType)) : nullptr;
    UseSkill(skill);
    return skill != nullptr;
}

void AIServerObject::SetSkillSet(int skillSet) {
    BreakOffSkill(*this);  // another monster may get it
    m_nCurrentSkillId = skillSet;
    RestartOwnTimer(m_pTimer[kSkillTimer], m_nSkillTimerDuration);
    if (!m_pSkillList) return;
    m_pSkillList->Clear();
    m_pSkillList->Init(this);
}

void AIServerObject::SetSkillPhase(int phase, bool force) {
    // Without force, a line that may dive can't be sent back to rising; any other change goes
    // through.
    if (force || phase != kLineRises || m_eSkillPhase != kLineMayDive) m_eSkillPhase = phase;
}

// Each stage has its own threshold, and m_nDamageEffectStep names the next one. With thresholds of
// 70 and 40, a monster at 65 percent uses the first and then waits until it is below 40. One call
// takes one stage at the most, and at 1 percent or less none is taken.
void AIServerObject::UpdateWeaknessSkill() {
    if (!m_pSkillList || (m_pCurrentSkill && m_pCurrentSkill->m_bActive)) return;
    const AISkillSlot* const slot = m_pSkillList->FindSlot(kSkillWeakness);
    if (!slot || !slot->m_pSkill || slot->m_nConditionKind != kSkillByHealth || m_nDamageEffectStep < 0 ||
        m_nDamageEffectStep >= std::ssize(slot->m_Conditions))
        return;
    const int percent = GetWholeHealthPercent(*this);
    const SkillCondition& stage = slot->m_Conditions[static_cast<std::size_t>(m_nDamageEffectStep)];
    if (percent <= 1 || static_cast<float>(percent) >= stage.m_fThreshold) return;
    // Counted before the skill is tried, so the stage is spent even if the skill doesn't start.
    ++m_nDamageEffectStep;
    UseSkill(slot->m_pSkill);
}

// ---- Phases of bosses

void AIServerObject::UpdatePhases() {
    enum Action : int { kNewSkills = 0, kBreakParts = 1, kCutScene = 2 };
    if (!m_pPhaseTable || (m_pCurrentSkill && !IsControlSkill(*m_pCurrentSkill))) return;
    // Keeps the table alive through the loop, even if one of the actions replaces the monster's
    // own pointer while phase still refers to it.
    const std::shared_ptr<const AIPhaseRow> table = m_pPhaseTable;
    bool tellsGroup = false;
    for (std::size_t i = 0; i < table->aPhases.size(); ++i) {
        const AIPhaseRow::Phase& phase = table->aPhases[i];
        if (m_abHPTriggerDone[i] || !IsPhaseDue(*this, phase)) continue;
        // Marked before the action runs, so a phase happens once even if its action leads back
        // here.
        m_abHPTriggerDone[i] = true;
        switch (phase.nAction) {
            case kNewSkills:
                // A dead monster gets no new skills, but its phase value below still moves on.
                if (m_bAlive) SetSkillSet(phase.nActionValue);
                break;
            case kBreakParts:
                CParts::SetPartsState(m_hObject, kPartDestroyed);
                tellsGroup = false;
                break;
            case kCutScene:
                PlayAICutScene(phase.nActionValue);
                tellsGroup = true;
                break;
        }
        m_nPrevPhaseValue = m_nPhaseValue;
        m_nPhaseValue = phase.nPhase;
        // The flag lasts from one phase to the next within a call: after a cut scene, a later
        // phase with new skills also tells the group, while broken parts switch it off.
        if (tellsGroup && g_pAIServerObjectManager) g_pAIServerObjectManager->OnHeadPhaseChange();
    }
}

/// A boss that goes down. What it was doing ends.
void AIServerObject::OnZumaDiveRequest(int kind) {
    // The deep dive is granted only from two phases; a plain dive below is carried out from any
    // phase.
    if (kind == kLineDivesDeep && IsOneOf(m_eSkillPhase, kLineMayDive, kLineIdles)) {
        EndSkills(*this);
        SetSkillPhase(kLineDivesDeep, true);
    } else if (kind == kLineDives) {
        constexpr float kDamage = 1000;
        EndSkills(*this);
        SetSkillPhase(kLineDives, true);
        m_nDiveStartTime = 0;
        // The start time and height are set before the notice and the damage go out.
        m_fDiveStartHeight = GetPosition().y;
        SendToClient(Pack(MSG_SC_ZUMA_BOSS_DODIVE, GAMEPROTO_SC_ZUMABOSS_DODIVE{.m_nKind = kLineDives}), {});
        DamageStruct{
            .m_fDamageAmount = kDamage, .m_tWeaponType = GetWeaponIdInHand(*this), .m_eDamageType = kDamagePassedOn}
            .Send(m_hObject, m_hObject, true);
    }
}

/// A dead one explodes when its last animation is over.
void AIServerObject::UpdateDeathDestruct() {
    if (!m_bDeathDestruct || m_bDeathDestructDone) return;
    const float now = g_pServer->GameTime();
    if (m_bAlive) {
        // Kept up to date during life, so that the elapsed time counts from death and not from the
        // spawn.
        m_fDownAnimLastTime = now;
        return;
    }
    const int animation = g_pModel->FindAnimation(m_hObject, m_strDownAnim.empty() ? "M-Bdown" : m_strDownAnim);
    if (animation == -1) {
        // With no animation to wait for, the matter is closed without a blast.
        m_bDeathDestructDone = true;
        return;
    }
    // Game time is in seconds and the animation length in milliseconds: a step of 0.1 adds 100, so
    // a length of 1500 is over after 15 such steps.
    m_fDownAnimElapsed += (now - m_fDownAnimLastTime) * 1000;
    m_fDownAnimLastTime = now;
    if (static_cast<float>(g_pModel->AnimationLength(m_hObject, animation)) > m_fDownAnimElapsed) return;
    // Set before the skill is looked up, so there is one attempt only, whether or not the skill is
    // found.
    m_bDeathDestructDone = true;
    auto* const skill =
        m_pSkillList ? dynamic_cast<ServerAIDestructSkill*>(m_pSkillList->GetSkill(kSkillAIDestruct)) : nullptr;
    if (skill && !skill->m_bActive) skill->DeathBlast(this);
}

// ---- Weapon and animations

bool AIServerObject::ChangeWeapon(int slot) {
    // Played before the slot is checked, so even a refused change puts the monster into this pose.
    PlayAnimation(g_pModel->FindAnimation(m_hObject, "M-null-pose"), m_nUpperTracker, true, 0);
    if (slot < 0 || slot >= kWeaponSlots) return false;
    const std::uint16_t handle = GetWeaponSlotItem(slot);
    if (handle == kNoWeapon) return false;
    if (m_bWeaponObject) {
        SetCurrentWeapon(slot, {.m_bHideOld = true, .m_bSilent = true});
    } else {
        m_nCurrentWeaponSlot = slot;
        m_pWeapon = GetWeapon(handle);
    }
    // Read only now, because both branches above may have changed m_pWeapon. No record counts as a
    // far weapon; only a knife makes the range short.
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    m_bUseFarRange = !weapon || weapon->WeaponClass != kWeaponClassKnife;
    UseWeaponRange();
    return true;
}

// Has to be called again whenever one of the two ranges or the far flag changes, since
// m_fCurrentRange is a copy.
void AIServerObject::UseWeaponRange() { m_fCurrentRange = m_bUseFarRange ? m_fAttackRange : m_fChaseRange; }

void AIServerObject::ResetAnimRate() {
    m_fAnimRateBase = m_fAnimRateSaved = 1;
    g_pModel->SetRate(m_hObject, m_nUpperTracker, 1);
}

void AIServerObject::RestoreAnimRate() {
    g_pModel->SetRate(m_hObject, m_nUpperTracker, m_AIData.fAnimRate);
    m_fAnimRateSaved = m_AIData.fAnimRateSaved;
}

// An empty name means the monster's own event animation; only a named one is broadcast from here.
void AIServerObject::PlayEventAnimation(std::string_view animation) {
    const int index =
        animation.empty() ? FindAIAnimation(*this, kAnimEvent) : g_pModel->FindAnimation(m_hObject, animation);
    PlayAnimation(index, m_nUpperTracker, false, 1);
    m_nPendingHitAnim = kAnimEvent;
    if (!animation.empty()) BroadcastAnimation(kAnimEvent, {}, animation);
}

void AIServerObject::StartReturnHome(const LTVector& home) {
    if (m_bAlive) {
        int animation = FindAIAnimation(*this, kAnimWalk);
        if (animation == -1) animation = FindAIAnimation(*this, kAnimHome);
        // Left alone if it is already playing, so a repeated call neither restarts the walk nor
        // sends it again.
        if (animation != g_pModel->NowPlaying(m_hObject, m_nUpperTracker).animation) {
            PlayAnimation(animation, m_nUpperTracker, false, 1);
            BroadcastAnimation(kAnimHome, GetForward(*this));
        }
    }
    // Set for a dead monster too. From here on StrikeTarget refuses its blows, and
    // UpdateProximityAttack leads a living one with an aura to the home point.
    m_bReturnHome = true;
    m_vHomePoint = home;
}

// Gives -1 both for a kind without a name and for a name that the model lacks; PlayForClients
// takes that as nothing to do.
int FindAIAnimation(const AIServerObject& monster, int kind) {
    const std::string name = GetAIAnimationName(kind, GetWeaponIdInHand(monster), monster.m_nAnimSet);
    return name.empty() ? -1 : g_pModel->FindAnimation(monster.m_hObject, name);
}

void PlayForClients(AIServerObject& monster, int animation, int kind) {
    if (!monster.m_bAlive || animation == -1 ||
        g_pModel->NowPlaying(monster.m_hObject, monster.m_nUpperTracker).animation == animation)
        return;
    monster.PlayAnimation(animation, monster.m_nUpperTracker, false, 1);
    monster.BroadcastAnimation(kind, GetForward(monster));
}

std::uint16_t GetWeaponIdInHand(const AIServerObject& monster) {
    const CWeapon* const weapon = monster.m_pWeapon;
    return weapon ? weapon->m_nWeaponId : kNoWeapon;
}

LTVector GetForward(const AIServerObject& monster) {
    LTRotation rotation;
    g_pServer->GetRotation(monster.m_hObject, rotation);
    return GetRotationForward(rotation);
}

void RestartOwnTimer(TimeController* timer, int milliseconds) {
    // A negative time is raised to 0 first, because -1 turned into an unsigned number would make a
    // wait of about 49 days.
    if (timer) timer->Start(static_cast<std::uint32_t>(std::max(milliseconds, 0)));
}
