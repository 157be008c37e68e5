/*
 * Runs the attack cycle of a monster's weapon, on timers that belong to the inventory. StartAttack
 * fires the first shot at once and starts a repeating check; each check fires again if the attack
 * was requested in the meantime, and otherwise ends it. Fire hands the shot to one of three
 * handlers, which are empty here and left to derived classes. Equip has to come before the first
 * attack, because it binds the check to this weapon. Owner and inventory arrive with the PreCreate
 * message.
 */
#include "ai/scripted/weapon.h"

#include "ai/scripted/inventory.h"
#include "ai/scripted/server_object_ex.h"
#include "character/damage.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"

#include <algorithm>

REGISTER_CLASS(InventoryClass);
REGISTER_CLASS(AIWeapon);
REGISTER_CLASS(AIWeaponEx);

namespace {

constexpr std::string_view kRefireTimer = "RefireCheckTimer";

/// An attack that the weapon doesn't have gets `missing`.
template <class T>
T At(const std::vector<T>& list, int attack, T missing) {
    const auto place = static_cast<std::size_t>(attack);  // a negative one is beyond the list
    return place < list.size() ? list[place] : missing;
}

}  // namespace

InventoryClass::InventoryClass() = default;
InventoryClass::~InventoryClass() = default;

std::uint32_t InventoryClass::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::PreCreate) {
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.flags = kFlagForClients;
        // The creator must pass an InventoryItemOwner or null here, since the cast cannot tell.
        // With null both pointers stay as they were, and the attack methods need them.
        if (const auto* const owner = static_cast<const InventoryItemOwner*>(info.userData)) {
            m_pInventory = owner->inventory;
            m_pOwner = owner->owner;
        }
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

AIWeapon::AIWeapon() { m_strTypeName = "weapon"; }
AIWeapon::~AIWeapon() = default;

int AIWeapon::GetFireType(int attack) const { return At(m_FireType, attack, -1); }
float AIWeapon::GetFireRange(int attack) const { return At(m_FireRange, attack, 0.0f); }
int AIWeapon::GetDamageType(int attack) const { return At(m_FireDamageType, attack, 0); }
int AIWeapon::GetAttackDamage(int attack) const {
    // Only the listed damage is scaled: 25 at a scale of 1.5 is 37.5 and becomes 37. The bonus is
    // added later, in DealDamage, and stays unscaled.
    return TruncateToInt32(double{m_fDamageScale} * At(m_FireDamageAmount, attack, 0));
}

float AIWeapon::GetFireInterval(int attack) const {
    constexpr float kShortest = 0.01f;
    const float interval = At(m_FireInterval, attack, 0.0f);
    // A missing, zero or negative interval becomes 0.01 s. AIWeaponEx puts its fire rate on the
    // result, so the minimum holds only before that factor.
    return interval > 0 ? interval : kShortest;
}

void AIWeapon::Equip() {
    // The callback keeps a bare pointer to this weapon, which must therefore live as long as the
    // binding can fire.
    m_pInventory->BindTimerCallback(kRefireTimer, [this] { OnRefireCheck(); });
    m_bAttacking = false;
    m_nAttackIndex = 0;
}

void AIWeapon::StartAttack(int attack) {
    QueueAttack(attack);
    // During an attack the index stays, because Fire and the refire check work on the attack under
    // way.
    if (!m_bAttacking) m_nAttackIndex = attack;
    if (!CanAttack(m_nAttackIndex)) {
        m_pInventory->ClearAttackRequest(m_nAttackIndex);
        return;
    }
    if (m_pInventory->IsTimerRunning(kRefireTimer)) return;  // the next check sees the request
    Fire();
    m_pInventory->SetTimer(GetFireInterval(attack), true, kRefireTimer);
}

void AIWeapon::StopAttack(int attack) {
    // This takes every timer of the inventory, so a delayed hit of AIWeaponEx that is still
    // pending is lost. With an interval of 1 s and a delay of 1.5 s, a check that finds no request
    // at 1 s cancels the hit.
    m_pInventory->KillAllTimers();
    m_pInventory->ClearAttackRequest(attack);
    m_bAttacking = false;
}

void AIWeapon::RequestStop() {
    // The flag outlasts the timers, until ResetAttackState takes it down.
    m_bStopRequested = true;
    StopAttack(m_nAttackIndex);
}

bool AIWeapon::ResetAttackState() {
    m_bStopRequested = false;
    m_bAttacking = false;
    return false;
}

void AIWeapon::QueueAttack(int attack) {
    // The first shot needs no request, since StartAttack fires it itself.
    if (m_bAttacking) m_pInventory->SetAttackRequest(attack);
}

bool AIWeapon::IsAttackQueued(int attack) const { return m_pInventory->IsAttackRequested(attack); }
bool AIWeapon::CanContinueAttack() { return CanAttack(m_nAttackIndex) && IsAttackQueued(m_nAttackIndex); }

// One request buys one more shot. With an interval of 0.5 s, a start at 0 fires, a second call at
// 0.2 only leaves a request, the check at 0.5 fires and clears it, and the one at 1.0 finds none
// and stops.
void AIWeapon::OnRefireCheck() {
    if (m_bStopRequested) {
        m_pInventory->KillTimer(kRefireTimer);
        ResetAttackState();
    } else if (CanContinueAttack()) {
        Fire();
        m_pInventory->ClearAttackRequest(m_nAttackIndex);
    } else {
        StopAttack(m_nAttackIndex);
    }
}

void AIWeapon::Fire() {
    const int type = GetFireType(m_nAttackIndex);
    // Set before the handler runs, so a handler can take it back and skip the preparation and
    // animation below.
    if (type >= kInstantFire && type <= kCustomFire) m_bAttacking = true;
    switch (type) {
        case kInstantFire: HandleFireType0(); break;
        case kProjectileFire: HandleFireType1(); break;
        case kCustomFire: HandleFireType2(); break;
        default: break;
    }
    if (!m_bAttacking) return;
    PrepareFire(m_nAttackIndex);
    FireFromSocket(m_nAttackIndex);
}

LTRotation AIWeapon::GetFireRotation(const LTVector& from) { return m_pOwner->GetFireRotation(this, from); }

bool AIWeapon::FaceTarget() {
    LTVector target;
    if (!g_pServer->GetPosition(m_pOwner->GetTargetHandle(), target)) return false;
    LTVector direction = target - m_pOwner->GetPosition();
    direction.y = 0;
    // A target straight above or below leaves no horizontal direction to normalise, so the owner
    // keeps its facing. The answer is still true, because the target exists.
    if (direction != LTVector{}) m_pOwner->SetFacing(Normalized(direction));
    return true;
}

void AIWeapon::FireFromSocket(int attack) {
    const LTRotation rotation = GetFireRotation(m_pOwner->GetFirePosition());
    m_pOwner->BroadcastAnimation(At(m_FireAnimIndex, attack, 0), GetRotationForward(rotation));
}

void AIWeapon::DealDamage(HOBJECT victim, int damageType, float amount, bool flag) {
    DamageStruct{.m_vSourcePos = m_pOwner->GetPosition(),
                 .m_fDamageAmount = static_cast<float>(m_nDamageBonus) + amount,
                 .m_tWeaponType = m_nHitWeaponId,
                 .m_eDamageType = damageType,
                 .m_bNoDamageNotice = flag}
        .Send(m_pOwner->m_hObject, victim);
}
