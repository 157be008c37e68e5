// A player carries the weapon that has killed him, if he has scanned it. After his next death his bag is as before.

#include "character/weapon_steps.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/bag_steps.h"
#include "player/slot_weapon.h"
#include "protocol/match_course.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace {

constexpr int kUnknownScans = 99999;

/// A grenade takes the place of one of its kind, or a free one.
int ChoosePlace(const CPlayerObj& player, const WeaponBag& bag, int slot) {
    // Other weapons have one fixed place. For a grenade the first fitting place wins: with place
    // one empty and one of its kind in place two, it goes into place one. Without the item for
    // several grenades, the first place is taken whatever lies there.
    if (slot != kTargetSlotThrowable1) return slot;
    const WeaponBute* const scanned = GetWeaponBute(player.m_ScannedWeapon.m_nWeaponId);
    for (int place = kTargetSlotThrowable1; place <= kTargetSlotThrowable3; ++place) {
        const WeaponBute* const weapon = GetWeaponBute(bag.anWeapon[place]);
        if (!weapon || (scanned && weapon->SubType == scanned->SubType) || !player.HasScanSlotItem()) return place;
    }
    // All three places hold grenades of other kinds, so the first one has to give way.
    return slot;
}

void BackUp(UserInfo& user, std::int8_t bag, int slot) {
    // Assigning the whole backup also clears the parts of an earlier one, which matters when the
    // slot has no state and the function leaves below.
    user.tBagBackup = {.bValid = true, .nBag = bag, .nSlot = slot, .tBag = user.tBag[bag]};
    auto& states = user.tWeaponState[bag];
    if (slot >= static_cast<int>(states.size())) return;
    user.tBagBackup.tParts = states[slot].tParts;
    // The slot now has the parts that Offer read from the killer's weapon; RestoreScannedBag puts
    // the player's own back.
    states[slot].tParts = user.anScanWeaponState;
}

/// False when bags have no place for it.
bool Insert(CPlayerObj& player, int bag, int slot, UserInfo& user) {
    const auto weaponId = static_cast<std::uint16_t>(player.m_ScannedWeapon.m_nWeaponId);
    // Until here nothing has been changed, so a refusal leaves the bag, the slot and the backup
    // alone.
    if (!player.GetBagSlot(bag, slot) || slot > kTargetSlotThrowable3 || !GetWeaponBute(weaponId)) return false;
    // Has to come before the bag is written, or the backup would hold the scanned weapon instead
    // of his own.
    BackUp(user, static_cast<std::int8_t>(bag), slot);
    user.tBag[bag].anWeapon[slot] = weaponId;
    // The old weapon leaves the slot before the new one is put there.
    EmptySlot(player, slot);
    const std::uint16_t handle = CreateWeapon(weaponId, player.tCharacterIndex);
    PutIntoSlot(player, slot, handle);
    RuleHook_OnSackChanged(&player, slot);
    if (CWeapon* const weapon = GetWeapon(handle)) player.RegisterWeaponAndSubs(*weapon);
    return true;
}

}  // namespace

// Does nothing until a scan is ready. Whether the weapon fits or not, InsertScannedWeapon then
// uses up the scan.
bool TakeScannedWeapon(CPlayerObj& player, UserInfo& user) {
    if (!player.m_ScannedWeapon.m_bReady) return false;
    const WeaponBag& bag = user.tBag[player.m_nBag];
    const int place = ChoosePlace(player, bag, player.m_ScannedWeapon.m_nSlot);
    const bool isFree =
        place >= 0 && place < static_cast<int>(bag.anWeapon.size()) && !GetWeaponBute(bag.anWeapon[place]);
    return player.InsertScannedWeapon(player.m_nBag, place, user, isFree);
}

bool CPlayerObj::InsertScannedWeapon(int bag, int slot, UserInfo& user, bool /*intoEmptySlot*/) {
    const bool isInserted = Insert(*this, bag, slot, user);
    if (isInserted) {
        // The scanned knife is not the one that changes by chance, so selecting it must not start
        // a roll.
        if (slot == kTargetSlotMelee) m_bRandomSlot2 = false;
        // Whoever holds the bomb keeps it in hand, and the offer stays open; the weapon is in its
        // slot all the same.
        if (m_nCurrentWeaponSlot != kTargetSlotBomb && user.bScanOffered && m_bAlive) {
            SetCurrentWeapon(slot, kNewWeapon);
            user.bScanOffered = false;
        }
        ArmScanChargeWeapon();
    }
    // Also after a failure, so that the same scan isn't tried again at the next occasion.
    m_ScannedWeapon.m_nWeaponId = m_ScannedWeapon.m_nSlot = -1;
    m_ScannedWeapon.m_bReady = false;
    return isInserted;
}

void CPlayerObj::SendVvipScanCount() {
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    // The count is kept by user number in the round manager, so it needs both a present user and a
    // round manager.
    const bool isKnown = user && g_pRoundMgr;
    const int scans = isKnown ? g_pRoundMgr->GetRequestCount(user->nUserNumber) : kUnknownScans;
    SendToClient(Pack(MSG_SC_VVIP_SCAN_RES, GAMEPROTO_SC_VVIP_SCAN{.m_nScans = static_cast<std::uint8_t>(scans)}),
                 m_hClient);
}

// Needs all three: a round manager, a player who may carry several grenades, and a mode that has
// the trait.
bool CPlayerObj::HasScanSlotItem() const {
    return g_pRoundMgr && MayHaveSeveralGrenades(*this) && HasTrait(g_pRoundMgr->m_nGameType, kHasScannedGrenades);
}
