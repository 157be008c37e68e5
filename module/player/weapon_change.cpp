// A player takes another slot in hand, and what his client asks for then.

#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/card_weapon.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "player/sub_zones.h"
#include "protocol/weapon.h"
#include "rules/rule_hooks.h"
#include "shell/log.h"

#include <utility>

namespace {

// ---- Whoever changes the slot

/// A bag change leaves the link to the next selection of the slot.
void TakeLink(CPlayerObj& player, int slot, int link, bool& isPending) {
    if (!std::exchange(isPending, false)) return;
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    CWeapon* linked = weapon ? weapon->GetFlagLinkedWeapon(link) : nullptr;
    if (linked && !GetOwnWeapon(player, linked->m_nHandle))  // used up with the bag's last turn
        linked = GetWeapon(CreateWeapon(linked->m_nWeaponId, player.tCharacterIndex));
    if (!linked) return;
    ReplaceInHand(player, slot, *linked);
    RuleHook_OnSackChanged(&player, slot);
    player.RegisterWeaponAndSubs(*linked);
}

/// False when the slot in hand has to stay.
bool PrepareSlot(CPlayerObj& player, int slot) {
    if (!player.ToggleCharacterWeapon(slot)) return false;
    if (!player.m_bAlive) return true;
    if (slot == kTargetSlotMelee) TakeLink(player, slot, kAbilityMeleeLink, player.m_bLinkSlot2);
    if (slot == kTargetSlotPrimary && IsAIGameType(GetGameType()))
        TakeLink(player, slot, kAbilityAIRounds, player.m_bLinkSlot0);
    return true;
}

// ---- The client's request

/// Who has used his tech card at a mounted weapon goes back to that one.
bool MayChangeWeapon(CPlayerObj& player, int slot) {
    if (player.m_bLentWeapon && !(HoldsCardWeapon(&player) && slot == kTargetSlotPrimary)) return false;
    return !player.m_bHeldByTornado && !player.m_bOnRappel && !player.IsAlwaysFalse189();
}

/// The client has shot more often than the server knows. One that gets rounds for head kills counts otherwise.
void TakeOverClip(CPlayerObj& player, const GAMEPROTO_CS_REQ_CHANGEWEAPON& request) {
    CWeapon* const weapon = player.GetActiveWeapon();
    if (!weapon || !weapon->m_pRecord || weapon->m_pRecord->TargetSlot != request.m_nOldSlot) return;
    const int missing = weapon->m_nClip - request.m_nClip;
    if (missing > 0 && request.m_nWeaponHandle == weapon->m_nHandle &&
        player.GetItemEffectValue(kAbilityHeadKillRounds, kAnyWeaponClass) < 1)
        weapon->ConsumeAmmo(missing);
}

/// Two item weapons share a slot.
void ChooseItemWeapon(CPlayerObj& player, bool second) {
    const int kind = kItemWeapons[second];
    if (std::exchange(player.m_nItemAmmoKind, kind) != kind) player.SwapSpareWithSlot6();
}

/// False when the mode doesn't allow the weapon; then nobody hears anything.
template <class Select>
bool SelectSlot(CPlayerObj& player, const GAMEPROTO_CS_REQ_CHANGEWEAPON& request, Select select) {
    const int slot = request.m_nSlot;
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    if (!weapon) return true;
    if (!IsWeaponAllowedInGhostMatch(weapon->m_nWeaponId)) return false;
    if (IsThrowableSlot(slot) && !weapon->HasAmmoForShot()) return true;
    if (slot == kTargetSlotBomb && IsAIGameType(GetGameType())) ChooseItemWeapon(player, request.m_bKnife);
    select(slot);
    return true;
}

std::uint16_t GetWeaponIdInSlot(const CPlayerObj& player, int slot) {
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    return weapon ? weapon->m_nWeaponId : kNoWeapon;
}

/// True when the client has been told how things stand, whether the slot has changed or not.
template <class Select>
bool ChangeSlot(CPlayerObj& player, const GAMEPROTO_CS_REQ_CHANGEWEAPON& request, Select select) {
    if (player.HasSpecialWeapon()) {
        PrintLog(PrintLevel::Information, "[MSG_CS_REQ_CHANGEWEAPON]Slot = %d, CurSlot = %d\n", request.m_nSlot,
                 request.m_nOldSlot);
        return false;
    }
    if (player.m_bAlive) {
        TakeOverClip(player, request);
        if (!SelectSlot(player, request, select)) return false;
    }
    player.m_bAltWeapon = false;
    player.SendWeapons();

    const float time = player.GetWeaponChangeTime(GetWeaponIdInSlot(player, request.m_nSlot),
                                                  GetWeaponIdInSlot(player, request.m_nOldSlot));
    UpdatePlayerSubZoneState(&player);
    HackAnim::SetFireBanTime(&player, static_cast<std::uint32_t>(request.m_nFireBanTime), time);
    return true;
}

}  // namespace

bool CPlayerObj::SetCurrentWeapon(int slot, const WeaponSwitch& how) {
    if (!how.m_bNoSound) {
        if (how.m_bResetModes) m_bSlot1Selected = false;  // he hasn't asked for the other weapon of his slot
        if (!PrepareSlot(*this, slot)) return true;
        if (!how.m_bAtSpawnPoint) {
            MarkRandomSelectWeapon(slot);
            SelectChargeRecord(slot);
        }
    }
    return CCharacter::SetCurrentWeapon(slot, how);
}

bool CPlayerObj::SwitchWeaponSlot(int slot, const WeaponSwitch& how) {
    if (!PrepareSlot(*this, slot)) return true;
    if (!how.m_bAtSpawnPoint) RollRandomSelectWeapon(slot);
    return CCharacter::SwitchWeaponSlot(slot, how);
}

void CPlayerObj::OnReqChangeWeapon(const GAMEPROTO_CS_REQ_CHANGEWEAPON& request) {
    if (!MayChangeWeapon(*this, request.m_nSlot)) return;
    ChangeSlot(*this, request, [this](int slot) { ChangeWeapon(slot); });
}

/// Slot 2 once more: its weapon turns into another one.
void CPlayerObj::OnSetRandomKnife(const GAMEPROTO_CS_SET_RANDOM_KNIFE& request) {
    if (!MayChangeWeapon(*this, request.m_nSlot)) return;
    const GAMEPROTO_CS_REQ_CHANGEWEAPON change{.m_nSlot = request.m_nSlot,
                                               .m_nClip = request.m_nClip,
                                               .m_nOldSlot = request.m_nOldSlot,
                                               .m_nFireBanTime = request.m_nFireBanTime,
                                               .m_bKnife = request.m_bKnife,
                                               .m_nWeaponHandle = request.m_nWeaponHandle};
    const bool isTold = ChangeSlot(*this, change, [&](int slot) {
        if (m_bImmortal || KeepsSlot(slot)) return;
        m_bFirstRandomWeapon = request.m_bFlag;
        ChangeWeaponBySwitch(slot);
        m_bFirstRandomWeapon = false;
    });
    if (isTold) m_bRandomPicked = false;
}

bool IsWeaponAllowedInGhostMatch(std::uint16_t weaponId) {
    const WeaponBute* const record = IsGhostGameType(GetGameType()) ? GetWeaponBute(weaponId) : nullptr;
    return !record || !IsThrowableSlot(*record) || !IsOneOf(record->SubType, kFlashGrenade, kSmokeGrenade);
}
