/*
 * Gives arena bosses phases by health, a facing that follows their walk unless a skill aims them,
 * and skill settings from script values. UpdateMovement and SetFacing work together through
 * m_pAimingSkill, which remembers the skill that last turned the boss. Two free functions go
 * through the monsters so that skills let go of a player who dies or leaves. The decoy enters
 * itself with the arena manager when it spawns and takes itself out on death, reuse and
 * destruction.
 */
#include "modes/aimode/boss_object.h"

#include "ai/manager/object_manager.h"
#include "ai/scripted/weapon.h"
#include "ai/skills/phoenix_breath.h"
#include "ai/skills/phoenix_tornado.h"
#include "ai/skills/skill_list.h"
#include "modes/aimode/arena_manager.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

#include <algorithm>

void BossAIServerObject::OnPhaseReset() {
    constexpr int kSecondPhase = 70, kThirdPhase = 40;  // percent
    m_nPhase = m_nPreviousPhase = 0;
    SetHPTrigger(2, kSecondPhase);
    SetHPTrigger(3, kThirdPhase);
}

void BossAIServerObject::UpdateMovement() {
    AIServerObjectEx::UpdateMovement();
    const LTVector way{m_vVelocity.x, 0, m_vVelocity.z};
    // A skill object can be used again, so the mark is dropped between skills. Otherwise its next
    // use would count as aimed before it had turned the boss.
    if (!m_pCurrentSkill) m_pAimingSkill = nullptr;
    const bool isAimed = m_pAimingSkill && m_pAimingSkill == m_pCurrentSkill;
    // Calls the base version on purpose: the override would record the current skill as the aiming
    // one, and after one step the boss would stop turning with its walk. The zero test keeps
    // Normalized from getting a vector without length when it stands still or moves only
    // vertically.
    if (m_bAlive && !isAimed && way != LTVector{}) AIServerObjectEx::SetFacing(Normalized(way));
}

void BossAIServerObject::SetFacing(const LTVector& direction) {
    AIServerObjectEx::SetFacing(direction);
    // Without a current skill this stores null, so such a turn lasts only until the next walking
    // step.
    m_pAimingSkill = m_pCurrentSkill;
}

BossAIServerObject* BossAIServerObject::GetHost() const {
    return dynamic_cast<BossAIServerObject*>(GetLinkedAIObject());
}

void BossAIServerObject::TuneSkill(std::uint32_t type, const std::string& percentName,
                                   const std::string& coolTimeName) {
    if (!m_pSkillList) return;
    int value = 0;
    if (HasScriptValue(percentName) && ::GetScriptInt(percentName, value))
        m_pSkillList->SetRate(type, static_cast<float>(value));
    // A negative value becomes 0, since the cast to unsigned would turn -1 into 4294967295, a
    // nearly endless cool-down.
    if (HasScriptValue(coolTimeName) && ::GetScriptInt(coolTimeName, value))
        m_pSkillList->SetCoolDown(type, static_cast<std::uint32_t>(std::max(value, 0)));
}

// --- Players who die or leave

void ReleaseFromTornadoes(int slot) {
    ForEachMonster([=](AIServerObject& monster) {
        if (auto* const phoenix = dynamic_cast<ArenaPhoenix*>(&monster)) phoenix->ReleaseTornadoOfCaptive(slot);
    });
}

void TellBossesOfLeaver(HCLIENT client, int slot) {
    ForEachMonster([=](AIServerObject& monster) {
        Skill* const skill = monster.m_pSkillList ? monster.m_pSkillList->GetSkill(kSkillBossPhoenixBreath) : nullptr;
        if (auto* const breath = dynamic_cast<ServerBossPhoenixBreath*>(skill)) breath->OnPlayerLeft(client, slot);
    });
    ReleaseFromTornadoes(slot);
}

// --- Those that have nothing of their own

class PoisonScorpion : public BossAIServerObject {
public:
    PoisonScorpion() { m_strTypeName = "PoisonScorpion"; }
};
class SmallPoisonScorpion : public BossAIServerObject {
public:
    SmallPoisonScorpion() { m_strTypeName = "SmallPoisonScorpion"; }
};

/// Monsters attack it in place of the players.
class DecoyObject : public BossAIServerObject {
public:
    DecoyObject() { m_strTypeName = "DecoyObject"; }
    ~DecoyObject() override { Leave(); }

    void SpawnAt(std::uint16_t weaponId, int spawnNode) override {
        BossAIServerObject::SpawnAt(weaponId, spawnNode);
        if (BossAIServerObjectManager* const arena = GetArena()) arena->AddDecoy(m_hObject);
    }
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override {
        Leave();
        BossAIServerObject::OnDeath(killer, blow);
    }
    void ResetForReuse() override {
        Leave();
        BossAIServerObject::ResetForReuse();
    }

private:
    BossAIServerObjectManager* GetArena() const { return dynamic_cast<BossAIServerObjectManager*>(m_pOwnerManager); }
    void Leave() const {
        // Runs for death, reuse and destruction alike, so the same handle may be handed over more
        // than once, or without having been added.
        if (BossAIServerObjectManager* const arena = GetArena()) arena->RemoveDecoy(m_hObject);
    }
};

class ClawsWeapon : public AIWeapon {};
class ClawsLeftWeapon : public AIWeapon {};
class ClawsTwinWeapon : public AIWeapon {};
class GrapGun : public AIWeapon {};
class PoisonGun : public AIWeapon {};
class SummoningGun : public AIWeapon {};
class TargetMarker : public BaseClass {};
class PoisonProjectile : public BaseClass {};
class PoisonPuddle : public BaseClass {};

REGISTER_CLASS(BossAIServerObject);
REGISTER_CLASS(PoisonScorpion);
REGISTER_CLASS(SmallPoisonScorpion);
REGISTER_CLASS(DecoyObject);
REGISTER_CLASS(ClawsWeapon);
REGISTER_CLASS(ClawsLeftWeapon);
REGISTER_CLASS(ClawsTwinWeapon);
REGISTER_CLASS(GrapGun);
REGISTER_CLASS(PoisonGun);
REGISTER_CLASS(SummoningGun);
REGISTER_CLASS(TargetMarker);
REGISTER_CLASS(PoisonProjectile);
REGISTER_CLASS(PoisonPuddle);
