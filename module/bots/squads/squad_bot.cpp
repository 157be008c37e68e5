#include "bots/squads/squad_bot.h"

#include "bots/controller.h"
#include "equipment/weapon.h"
#include "shell/class_registration.h"

REGISTER_CLASS(AIServerObject_Squad_Bot);

AIServerObject_Squad_Bot::AIServerObject_Squad_Bot() : m_Mover(*this) {}
AIServerObject_Squad_Bot::~AIServerObject_Squad_Bot() = default;

void AIServerObject_Squad_Bot::InitialUpdate(void* data, float value, bool aiObject) {
    AIServerObject_Bot::InitialUpdate(data, value, aiObject);
}

void AIServerObject_Squad_Bot::Update() { AIServerObject_Bot::Update(); }

void AIServerObject_Squad_Bot::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    AIServerObject_Bot::Respawn(nano, option, respawnCode);
}

void AIServerObject_Squad_Bot::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    AIServerObject_Bot::OnDeath(killer, blow);
}

bool AIServerObject_Squad_Bot::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return AIServerObject_Bot::ApplyDamage(attacker, hit);
}

bool AIServerObject_Squad_Bot::OnReqCanDefuseC4() { return AIServerObject_Bot::OnReqCanDefuseC4(); }
void AIServerObject_Squad_Bot::UpdateMovement(float seconds) {}
void AIServerObject_Squad_Bot::SetMoveStance(BotStance stance, bool force) { m_Walk.m_eStance = stance; }
void AIServerObject_Squad_Bot::JumpToCurrentPoint() {}

void AIServerObject_Squad_Bot::ForceLeaderSquadMove(bool force) {
    if (GetController()) GetController()->ChangeState(kBotStateSquadMove);
}

void AIServerObject_Squad_Bot::StartPlantC4() {
    if (GetController()) GetController()->ChangeState(kBotStatePlantC4);
}

void AIServerObject_Squad_Bot::StartDefuseC4() {
    if (GetController()) GetController()->ChangeState(kBotStateDefuseC4);
}

void AIServerObject_Squad_Bot::SetFollowUpAttack(int state) {
    m_eFollowUpAttack = state;
    if (GetController()) GetController()->ChangeState(kBotStateSquadAttackReady);
}

void AIServerObject_Squad_Bot::LookAlong(const LTVector& direction) {}
void AIServerObject_Squad_Bot::EndGrenadeStance() {}
void AIServerObject_Squad_Bot::JumpLeaderTo(const LTVector& from, const LTVector& to) {}
bool AIServerObject_Squad_Bot::HasGrenadeAmmo() const { return HasAmmoInSlot(3); }
void AIServerObject_Squad_Bot::PickUpWeapon(CWeapon& weapon) {}
