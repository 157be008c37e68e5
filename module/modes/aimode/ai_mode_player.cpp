/*
 * Adds to the common player what a match against monsters needs: a mark of his kind, a boost in
 * percent and an exclusive weapon. A fire message is checked against the weapon in hand, costs a
 * shot, is noted as a launch and then goes to all clients. The weapon's charge starts anew with a
 * reset, with an accepted shot and when a weapon of the type last fired comes back into his hand.
 */
#include "modes/aimode/ai_mode_player.h"

#include "equipment/weapon.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/thrower.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

REGISTER_CLASS(AIModePlayerController);

// Leaves m_nKind alone, so that RestoreSlotWeapon can still compare with the type that was fired
// last.
void CAIExclusiveWeaponSystemBase_Host::Restart() {
    m_fCharge = 0;
    m_nStart = g_pServer->Milliseconds();
}

AIModePlayerController::AIModePlayerController() = default;
AIModePlayerController::~AIModePlayerController() = default;

/// Monsters find players by their kind.
void AIModePlayerController::InitialUpdate(void* data, float value, bool aiObject) {
    CPlayerObj::InitialUpdate(data, value, aiObject);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindPlayer, kKindPlayer);
}

void AIModePlayerController::ResetAIMode() {
    m_ExclusiveWeapon.Restart();
    m_nPlasmaKnifeGauge = 0;
}

// The default factor of 10 gives (10 - 1) * 100 = 900 percent. For another kind, or without an
// active boost, it is 0.
int AIModePlayerController::GetGrowthBonus(int kind) {
    return kind == 0 && m_Boost.m_bActive ? TruncateToInt32((GetBoostDamageFactor() - 1) * 100.0) : 0;
}

/// What it hits is reported by his client.
bool AIModePlayerController::OnExclusiveWeaponFire(const GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE& message) {
    CheckMessageSequence(message.m_nSequence);
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (!weapon || weapon->WeaponId != message.m_nWeaponId || !IsThrower(*weapon)) return false;
    // ConsumeShot stands last because it has an effect: a request refused for its velocity or by
    // MayThrow costs no ammunition.
    if (!IsFinite(message.m_vVelocity) || !MayThrow(*this) || !m_pWeapon->ConsumeShot()) return false;

    LTVector start = message.m_vPosition;
    // Adjusts a copy of the client's position, so that the noted launch and the message to all
    // carry the same start.
    KeepThrowNear(*this, start);
    NoteLaunch(*this, {.weaponId = weapon->WeaponId, .start = start});
    SendToClient(
        Pack(MSG_SC_AI2MODE_TESLASHOT_THROWGRENADE, GAMEPROTO_SC_THROWGRENADE{.m_vPosition = start,
                                                                              .m_vVelocity = message.m_vVelocity,
                                                                              .m_nWeaponId = weapon->WeaponId,
                                                                              .m_nPlayer = tCharacterIndex}),
        {});
    m_ExclusiveWeapon.m_nKind = weapon->SpecialWeaponType;
    m_ExclusiveWeapon.Restart();
    return true;
}

/// As if he had asked for it: what he may not drop stays with him.
void AIModePlayerController::ForceDropWeapon() {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (!weapon || !IsOneOf(weapon->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary)) return;
    if (HasSpecialWeapon() || m_bModeWeapon) return;
    const auto slot = static_cast<std::uint8_t>(weapon->TargetSlot);
    // Kept from before the request, which returns nothing: only a changed slot shows that the
    // weapon is gone, and only then is the client told.
    const std::uint16_t dropped = m_pWeapon->m_nHandle;
    if (GetWeaponSlotItem(slot) != dropped) return;
    OnReqDropWeapon({.m_nSlot = slot, .m_nClip = static_cast<std::uint16_t>(m_pWeapon->m_nClip)});
    if (GetWeaponSlotItem(slot) != dropped)
        g_pServer->SendToClient(Pack(MSG_SC_AIMODE_FORCEDROPWEAPON), m_hClient, Delivery::Guaranteed);
}

bool AIModePlayerController::RestoreSlotWeapon() {
    const bool isRestored = CPlayerObj::RestoreSlotWeapon();
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (weapon && weapon->SpecialWeaponType == m_ExclusiveWeapon.m_nKind) m_ExclusiveWeapon.Restart();
    return isRestored;
}
