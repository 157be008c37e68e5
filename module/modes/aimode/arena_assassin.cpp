// The assassin: he vanishes to heal, comes back furious, spins with his blade, and cuts necks.

#include "ai/fight_tools.h"
#include "ai/skills/assassin_skills.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_routines.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "modes/aimode/arena_bosses.h"
#include "modes/aimode/boss_object.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/room_info.h"

#include <limits>
#include <map>

/// He swings it while he spins.
struct SpinBlade {
    bool m_bOn = false;
    float m_fDelay = 0;  ///< seconds until it can hurt the same player again
    float m_fLength = 0;
    int m_nDamage = 0;
    // By the player's object. An entry appears with the first hit, and a missing one means that he
    // can be hurt at once.
    std::map<HOBJECT, float> m_LastHits;  ///< engine time
};

struct AssassinLife {
    SpinBlade m_Blade;
    int m_nDamageTaken = 0;  ///< since he vanished
};

// Skills drive him through the overrides, and his phases and health marks drive the skills through
// ForceSkill. The update hands the damage taken while invisible to that skill and then swings the
// blade.
class Assassin : public WithLife<BossAIServerObject, AssassinLife> {
public:
    Assassin() { m_strTypeName = "Assassin"; }

    bool AttackHitTest(AITargetRecord& target, float reach, float angle, float damage, int damageType) override;
    void RestoreMoveSpeedRate() override;
    void SetAttackStance(bool on, float delay, float length, int damage) override;
    void SetCutNeckPhaseFlag(bool on) override;
    void StartSkillDelay(int skillType) override;
    bool IsWithinReach(HOBJECT from, HOBJECT to, float reach) override { return IsWithinDistance(from, to, reach); }
    void TargetNearestPlayer() override;
    void OnDamageTaken(int damage) override;
    void OnPhaseChanged(int previous, int current) override;
    void OnPhaseReset() override;
    void OnUpdate(float seconds) override;

    void ForceSkill(Skill* skill);
    void ClearSpinHit() { m_Blade.m_LastHits.clear(); }

private:
    Skill* FindSkill(std::uint32_t type) { return m_pSkillList ? m_pSkillList->GetSkill(type) : nullptr; }
    bool IsInvisible() const { return m_pCurrentSkill && m_pCurrentSkill->m_nType == kSkillAssassinInvisible; }
    void SwingBlade();
};
REGISTER_CLASS(Assassin);

bool IsAssassin(const AIServerObject& monster) { return dynamic_cast<const Assassin*>(&monster) != nullptr; }

void ClearSpinHit(AIServerObject& monster) {
    if (auto* const assassin = dynamic_cast<Assassin*>(&monster)) assassin->ClearSpinHit();
}

// --- Blows

bool Assassin::AttackHitTest(AITargetRecord& target, float reach, float angle, float damage, int damageType) {
    // A damage of 0 asks for the usual blow. With an attack damage of 40 and a room bonus of 10, 0
    // strikes for 50, while 25 strikes for 25 without the bonus.
    const float usual = static_cast<float>(m_AIData.nAttackDamage) + GetRoomInfo()->fAIAttackBonus;
    return StrikeTarget(*this, target,
                        {.m_fDamageAmount = damage != 0 ? damage : usual,
                         .m_tWeaponType = GetWeaponIdInHand(*this),
                         .m_eDamageType = damageType},
                        {reach, angle});
}

void Assassin::SetAttackStance(bool on, float delay, float length, int damage) {
    // Replaces the whole blade, the recorded hits included, so a new stance can hurt everyone in
    // reach at once.
    m_Blade = {.m_bOn = on, .m_fDelay = delay, .m_fLength = length, .m_nDamage = damage};
}

void Assassin::SwingBlade() {
    const SameLife sameLife(*this);
    const float now = g_pServer->GameTime();
    // The blade and the life are checked again for each slot, since a hit can end either in the
    // middle of the loop.
    for (int slot = 0; slot < kMaxPlayers && m_Blade.m_bOn && sameLife; ++slot) {
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!IsAliveTarget(character) || !IsWithinDistance(m_hObject, character->m_hObject, m_Blade.m_fLength))
            continue;
        // A first hit stores the current time, so without isFirst the difference of 0 would hold
        // it back. With a delay of 0.5, a hit at 10.0 blocks one at 10.3 and allows one at 10.5.
        const auto [last, isFirst] = m_Blade.m_LastHits.try_emplace(character->m_hObject, now);
        if (!isFirst && now - last->second < m_Blade.m_fDelay) continue;
        // Written before the hit is applied, because the hit may empty the map and leave this
        // iterator dangling.
        last->second = now;
        ApplyArenaHit(m_hObject, character->m_hObject, static_cast<float>(m_Blade.m_nDamage), kDamageMelee);
    }
}

// --- Whom he hunts, and how fast

void Assassin::RestoreMoveSpeedRate() {
    constexpr int kFuriousPhase = 3;
    float rate = 1;
    // Only the furious phase asks the script for a rate; in the others he goes back to 1.
    if (m_nPhase == kFuriousPhase) ::GetScriptFloat("AI_AssassinFury_MoveSpeed", rate);
    SetMoveSpeedRate(rate);
}

// Compares squared distances, which give the same order without a root. On a tie the lower slot
// wins, and if nobody qualifies the present target stays.
void Assassin::TargetNearestPlayer() {
    const LTVector position = GetPosition();
    float nearest = std::numeric_limits<float>::infinity();
    HOBJECT target;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!IsAliveTarget(character) || !GetPresentUser(slot)) continue;
        const float distance = VectorDistanceSqr(character->GetPosition(), position);
        if (!(distance < nearest)) continue;
        nearest = distance;
        target = character->m_hObject;
    }
    if (target) SetTarget(kAITargetCharacter, target);
}

// --- His skills

void Assassin::SetCutNeckPhaseFlag(bool on) {
    if (Skill* const skill = FindSkill(kSkillAssassinCutNeck)) skill->m_bPhaseFlag = on;
}

void Assassin::StartSkillDelay(int skillType) {
    // The delay is the cool-down of the named skill, which needn't be the current one, but it runs
    // on his common skill timer.
    if (const auto* const skill = dynamic_cast<const ServerSkill*>(FindSkill(static_cast<std::uint32_t>(skillType))))
        if (m_pTimer[kSkillTimer]) m_pTimer[kSkillTimer]->Start(skill->m_nCoolDown);
}

// Starts a skill outside the usual choice. A running skill of another type is broken off first,
// and it stays broken off even if the new one then refuses to start.
void Assassin::ForceSkill(Skill* skill) {
    if (!skill || !m_bAlive) return;
    const SameLife sameLife(*this);
    if (m_pCurrentSkill && m_pCurrentSkill->m_nType != skill->m_nType) BreakOffSkill(*this);
    // Breaking off a skill can end this life, so nothing more may be touched before this check.
    if (!sameLife || !m_bAlive) return;
    // Set to zero before the start, so that a new disappearance counts only its own damage.
    m_nDamageTaken = 0;
    if (!skill->Start(true)) return;
    m_pCurrentSkill = skill;
    if (skill->m_pInfo) PlaySkillAnimation(*this, skill->m_pInfo->m_Animations[0], false);
}

void Assassin::OnDamageTaken(int damage) {
    if (IsInvisible()) m_nDamageTaken += damage;
}

void Assassin::OnPhaseChanged(int /*previous*/, int current) {
    // Phase 2 gives names such as AI_AssassinCutNeck_Phase2_Percent. Both skills are tuned before
    // a forced skill begins.
    const std::string phase = "_Phase" + std::to_string(current);
    const auto tune = [&](std::uint32_t type, const std::string& name) {
        TuneSkill(type, name + phase + "_Percent", name + phase + "_CoolTime");
    };
    tune(kSkillAssassinCutNeck, "AI_AssassinCutNeck");
    tune(kSkillAssassinSpinAttack, "AI_AssassinSpinAttack");
    if (current == 2) ForceSkill(FindSkill(kSkillAssassinInvisible));
    if (current == 3) ForceSkill(FindSkill(kSkillAssassinFury));
}

/// At some marks of his health, in percent, he vanishes.
void Assassin::OnPhaseReset() {
    constexpr int kMostMarks = 100;
    BossAIServerObject::OnPhaseReset();
    // Comes after the base call and before the marks are added; otherwise each reset would add
    // them a second time.
    m_HPCallbacks.clear();
    int percent = 0;
    for (int mark = 1; mark <= kMostMarks; ++mark) {
        const std::string name = "AI_AssassinInvisible_StartSkill_" + std::to_string(mark);
        // The numbering must have no gap: if marks 1, 2 and 4 are in the script, the loop stops at
        // 3 and 4 has no effect.
        if (!HasScriptValue(name) || !::GetScriptInt(name, percent)) break;
        AddHPCallback(percent, [this] { ForceSkill(FindSkill(kSkillAssassinInvisible)); });
    }
}

void Assassin::OnUpdate(float /*seconds*/) {
    if (!m_bAlive) return;
    // Outside invisibility the sum is held at zero. During it the skill gets the running total at
    // each update, not the latest hit: after blows of 30 and 20 it hears 50 until more comes.
    if (!IsInvisible()) m_nDamageTaken = 0;
    if (auto* const invisible = dynamic_cast<ServerAssassinInvisibleSkill*>(m_pCurrentSkill))
        invisible->OnDamageTaken(m_nDamageTaken);
    // Stands last because its hits can end this life.
    SwingBlade();
}
