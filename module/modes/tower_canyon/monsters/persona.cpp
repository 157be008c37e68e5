/*
 * Ties the boss to its behaviour tree, its skill set and its projectiles. The tree lets it hunt
 * and strike only while every skill counts as idle, and the object passes updates, damage, death
 * and late joiners on to the skills. Skills and controller share the facing flag: skills set it,
 * and the controller turns the boss while it is set. Fire fields belong to the skills, so death
 * and reuse must end those for good, or the floor would burn on.
 */
#include "modes/tower_canyon/monsters/persona.h"

#include "character/damage.h"
#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/monsters/persona_bottle.h"
#include "modes/tower_canyon/weapon.h"
#include "protocol/game_objects.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/object_list.h"

REGISTER_CLASS(Persona);

class PersonaWeapon : public AI3Weapon {
public:
    PersonaWeapon() { m_strScriptClass = "PersonaWeapon"; }
};
REGISTER_CLASS(PersonaWeapon);

class PersonaGrenadeProjectile : public Wind_Projectile {
public:
    // The grenade skill asks for this class by its name as a string, so both have to change
    // together.
    PersonaGrenadeProjectile() { m_nObjectKind = kObjectPersonaGrenade; }
};
REGISTER_CLASS(PersonaGrenadeProjectile);

REGISTER_CLASS(PersonaFireBottleProjectile);

PersonaFireBottleProjectile::PersonaFireBottleProjectile() {
    m_nObjectKind = kObjectPersonaFireBottle;
    m_bTellsAngle = true;
    m_bFallsToGround = false;
}

void PersonaFireBottleProjectile::Arrive() {
    auto* const thrower = FindObject<Persona>(m_Launch.owner);
    // Copied first, so that nothing below depends on what the base's Arrive leaves of this
    // projectile.
    const int field = m_nField, life = m_nThrower;
    Wind_Projectile::Arrive();
    // Being alive is not enough: the object may have begun another life while the bottle flew, and
    // then its AI index no longer matches.
    if (thrower && thrower->m_bAlive && thrower->m_nAIIndex == life) thrower->m_Skills.m_FireBottle.IgniteField(field);
}

namespace {

class PersonaController : public AI3ObjectController {
public:
    explicit PersonaController(Persona* owner) : AI3ObjectController(owner) {}
    using AI3ObjectController::Update;
    void BuildBehaviorTree() override {
        // Evaluated each time the tree asks, not once when it is built.
        const auto isIdle = [this] { return Owner().m_Skills.AreAllIdle(); };
        FightTree tree(*this);
        tree.Hunt<AI2MoveTowardTarget>({isIdle});
        tree.Attack({isIdle, tree.IsInRange()}, {0, 1});
    }
    void Update() override {
        // The tree's update may cost the boss its life, so the state is looked at only if the same
        // life goes on.
        const SameLife sameLife(Owner());
        AI3ObjectController::Update();
        // Any slowing, a factor below 1, also keeps it from turning.
        const bool isSlowed = Owner().m_TimedSpeed.GetFactor() < 1;
        if (sameLife && Owner().m_bAlive && Owner().m_bFacesTarget && !isSlowed) FaceTarget();
    }

private:
    Persona& Owner() const { return static_cast<Persona&>(*m_pOwnerEx); }
};

}  // namespace

Persona::Persona() {
    m_strTypeName = "Persona";
    m_vCenterOffset = {0, 100, 0};
    m_bFaceMoveDirection = false;
}

std::unique_ptr<AIObjectController> Persona::CreateController() { return std::make_unique<PersonaController>(this); }

void Persona::Reset() {
    WithLife::Reset();
    m_Skills.Reset();
}

void Persona::ResetForReuse() {
    m_Skills.EndAll(true);
    WithLife::ResetForReuse();
}

void Persona::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    m_nBossIndex = IsHardFloorNow() ? 5 : 2;
}

void Persona::CallScriptRespawn() {
    WithLife::CallScriptRespawn();
    m_Skills.LoadSettings();
}

void Persona::OnUpdate(float seconds) {
    if (m_bAlive) m_Skills.Update(seconds, !!m_hTarget);
}

void Persona::OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {
    WithLife::OnHurt(attacker, hit, damage);
    // Counts the amount in the hit, not the damage that was worked out from it.
    m_Skills.m_Groggy.AccumulateDamage(hit.m_fDamageAmount);
}

void Persona::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    m_Skills.EndAll(true);
    WithLife::OnDeath(killer, blow);
}

void Persona::SyncToClient(HCLIENT client) {
    WithLife::SyncToClient(client);
    m_Skills.m_FireBottle.TellOfFires(client);
}

float Persona::GetMoveSpeed() { return WithLife::GetMoveSpeed() * m_Skills.m_Adrenalin.GetSpeedRate(); }
