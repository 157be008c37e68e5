// A bot's life, from frame to frame.
#include "bots/bot.h"

#include "bots/aim.h"
#include "bots/animation.h"
#include "bots/controller.h"
#include "bots/jump.h"
#include "bots/path_util.h"
#include "bots/table_agent.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

REGISTER_CLASS(AIServerObject_Bot);

namespace {

constexpr float kUpdateInterval = 0.1f;  // seconds

const WeaponBute* GetRecordInHand(const CCharacter& character) {
    const CWeapon* const weapon = character.GetActiveWeapon();
    return weapon ? weapon->m_pRecord : nullptr;
}

}  // namespace

AIServerObject_Bot::AIServerObject_Bot() { m_nCharacterKind = kCharacterComputer; }
AIServerObject_Bot::~AIServerObject_Bot() = default;

void AIServerObject_Bot::InitialUpdate(void* data, float value, bool aiObject) {
    AIServerObjectBase::InitialUpdate(data, value, aiObject);
    m_pController = std::make_unique<AIObjectController_Bot>(*this);
    m_pAnimation = std::make_unique<BotAnimationController>(*this);
    m_pAim = std::make_unique<BotAimController>(*this);
    m_pJump = std::make_unique<AIBot::JumpController_Bot>(*this);
    m_pPathUtil = std::make_unique<AIObjectPathUtil_Bot>();
    m_pController->Init();
}

void AIServerObject_Bot::Update() {
    AIServerObjectBase::Update();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

void AIServerObject_Bot::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    m_Fight = {};
    m_Walk = {};
    AIServerObjectBase::Respawn(nano, option, respawnCode);
}

void AIServerObject_Bot::StartSuperModeFor(float seconds) { AIServerObjectBase::StartSuperModeFor(seconds); }
void AIServerObject_Bot::OnMsgFirstUpdate() { AIServerObjectBase::OnMsgFirstUpdate(); }

bool AIServerObject_Bot::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return AIServerObjectBase::ApplyDamage(attacker, hit);
}

void AIServerObject_Bot::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    AIServerObjectBase::OnDeath(killer, blow);
}

void AIServerObject_Bot::ReleaseSecondaryAtDeath() { AIServerObjectBase::ReleaseSecondaryAtDeath(); }

void AIServerObject_Bot::ReleaseParts() {
    m_pController.reset();
    m_pAnimation.reset();
    m_pAim.reset();
    m_pJump.reset();
    m_pPathUtil.reset();
}

void AIServerObject_Bot::SetFlashBlind(float percent, std::uint32_t milliseconds) {}
void AIServerObject_Bot::LoadBotTableValues() {}

int AIServerObject_Bot::GetWeaponClassType() const {
    const int weaponClass = GetWeaponClass();
    if (weaponClass == kWeaponClassBomb) return kWeaponClassRifle;  // it fights as if it had one
    return weaponClass < kWeaponClasses ? weaponClass : -1;
}

int AIServerObject_Bot::GetWeaponClass() const {
    constexpr int kCommonClass = 13;
    const WeaponBute* const record = GetRecordInHand(*this);
    return record ? record->WeaponClass : kCommonClass;
}

int AIServerObject_Bot::GetWeaponSlotClass() const {
    const WeaponBute* const record = GetRecordInHand(*this);
    return record ? record->TargetSlot : kWeaponSlots;
}

int AIServerObject_Bot::FindUsableSlot(int first) const {
    if (GetWeaponSlotItem(first) != kNoWeapon) return first;
    int slot = 0;
    while (slot < kWeaponSlots && GetWeaponSlotItem(slot) == kNoWeapon) ++slot;
    return slot;
}

const BotTuning& AIServerObject_Bot::GetTuning() const {
    return TableAgent::BotTableHostAgent::GetInstance().GetTuning(*this);
}

void AIServerObject_Bot::GiveBotWeapons() {}
void AIServerObject_Bot::ApplyBotArmour() {}
void AIServerObject_Bot::UpdateBlindness(float seconds) {}
void AIServerObject_Bot::UpdateSpawnProtection(float seconds) {}
