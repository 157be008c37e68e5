// What lies in a player's slots, as his client is told; and which weapons are his to refill.

#include "character/weapon_steps.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "player/bag_steps.h"
#include "player/item_ability.h"
#include "player/player_obj.h"
#include "protocol/notices.h"
#include "protocol/weapon.h"
#include "rules/rule_hooks.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace {

// What the value of a report says about the melee weapon.
constexpr std::uint32_t kNewRandomWeapon = 9999;
constexpr std::uint32_t kOldRandomWeapon = 9998;

// Has a side effect: the old random weapon is reported once, as the exchange clears its flag.
// While m_bRandomPicked is set, that flag waits for a later report. Outside the melee slot the
// option passes unchanged.
std::uint32_t DescribeChoice(CPlayerObj& player, int option) {
    if (player.m_nCurrentWeaponSlot == kTargetSlotMelee) {
        if (player.m_bRandomPicked) return kNewRandomWeapon;
        if (std::exchange(player.m_bRandomWeapon, false)) return kOldRandomWeapon;
    }
    return static_cast<std::uint32_t>(option);
}

/// Clients know no throwing weapon that is used up.
void FillSlots(const CPlayerObj& player, GAMEPROTO_SC_SET_WEAPONSLOT& report) {
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        // A slot that is skipped keeps the default entry of the report.
        const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
        if (weapon && (!IsThrowableSlot(slot) || weapon->HasAmmoForShot()))
            report.m_Slots[slot] = {.m_nWeaponId = weapon->m_nWeaponId, .m_bFlag = weapon->m_bItemOption};
    }
}

/// A request to drop one is compared with what was reported last.
void ReportGuns(CPlayerObj& player, GAMEPROTO_SC_SET_WEAPONSLOT& report) {
    // An empty slot leaves the last reported id as it was.
    if (const CWeapon* const primary = GetWeapon(player.GetWeaponSlotItem(kTargetSlotPrimary))) {
        player.m_nLastPrimaryId = primary->m_nWeaponId;
        std::ranges::transform(primary->m_anLoadout, report.m_nParts.begin(),
                               [](std::uint64_t part) { return static_cast<std::uint32_t>(part); });
    }
    if (const CWeapon* const secondary = GetWeapon(player.GetWeaponSlotItem(kTargetSlotSecondary)))
        player.m_nLastSecondaryId = secondary->m_nWeaponId;
}

bool ChangesFast(const WeaponBute* weapon) {
    return weapon && ContainsByte10(weapon->VVIPBuffFlag, kAbilityFastChange);
}

/// Whether the weapon of a bag brings the other one along.
bool Grants(std::uint16_t bagWeapon, const CWeapon& weapon) {
    const WeaponBute* const record = GetWeaponBute(bagWeapon);
    // A null record ends the loop at once, and the ids decide alone. If entry 2 of the bag's
    // weapon is kLinkWithBuff with index 205, weapon 205 is granted.
    for (std::size_t i = 0; record && i < record->LinkWeaponModeCheck.size(); ++i)
        if (record->LinkWeaponModeCheck[i] == kLinkWithBuff && record->LinkWeaponModeIndex[i] == weapon.m_nWeaponId)
            return true;
    return bagWeapon == weapon.m_nWeaponId || bagWeapon == weapon.m_nLinkSource;
}

}  // namespace

void CPlayerObj::SendWeaponSlotInfoToClient(int option) {
    // With an empty current slot neither the player nor the spectators are told anything.
    if (GetWeaponSlotItem(m_nCurrentWeaponSlot) == kNoWeapon) {
        PrintLog(PrintLevel::Error, "SendWeaponSlotInfoToClient NO_SUCH_WEAPON");
        return;
    }
    // Comes first because it may reload a throwing weapon; the spectators' ammunition is sent
    // after that.
    ReportSlots(option);
    SendSpectatorSlotInfo();
    SendSpectatorAmmoInfo();
}

void CPlayerObj::ReportSlots(int option) {
    const int current = m_nCurrentWeaponSlot;
    CWeapon* const inHand = GetWeapon(GetWeaponSlotItem(current));
    // A throwing weapon with too little in the magazine and a throw in reserve is reloaded before
    // the slots are read for the report.
    if (inHand && IsThrowableSlot(current) && !inHand->HasClipAmmoForShot() && inHand->HasReserveAmmoForShot())
        inHand->Reload();

    GAMEPROTO_SC_SET_WEAPONSLOT report{.m_nSlot = static_cast<std::uint8_t>(current),
                                       .m_nBag = m_nBag,
                                       .m_nValue = DescribeChoice(*this, option),
                                       .m_bRandomSelect = m_bRandomSlot2};
    FillSlots(*this, report);
    ReportGuns(*this, report);
    // Read from the report, so FillSlots has to run before; a used-up throwing weapon counts here
    // as the default entry.
    const std::uint16_t weaponId = report.m_Slots[current].m_nWeaponId;
    if (m_nPrevWeaponSlot >= 0 && m_nPrevWeaponSlot < kWeaponSlots)
        report.m_fChangeTime = GetWeaponChangeTime(report.m_Slots[m_nPrevWeaponSlot].m_nWeaponId, weaponId);
    // Cleared only now, since GetWeaponChangeTime above reads the flag to find the weapon in the
    // other bag.
    report.m_bBagChanged = std::exchange(m_bBagChanged, false);
    if (const WeaponBute* const record = GetWeaponBute(weaponId)) {
        report.m_nOptionFlags = static_cast<std::uint32_t>(record->MagicOptionFlag);
        report.m_bLinkMode = record->LinkWeaponIndex[3] == kSelfLoadingLink;
    }
    SendToClient(Pack(MSG_SC_SET_WEAPONSLOT, report), m_hClient);
    // Runs after the message is packed, so it sees what the client was sent.
    RuleHook_OnSendWeaponSlotInfo(this, report);
}

void CPlayerObj::SendWeapons(int option) {
    SendWeaponSlotInfoToClient(option);
    SendGetMyWeapon();
    SendAIShotInfo();
}

void CPlayerObj::SendGetMyWeapon() {
    if (m_pWeapon)
        SendToClient(Pack(MSG_SC_GET_MYWEAPON, GAMEPROTO_SC_GET_MYWEAPON{.m_hObject = m_pWeapon->m_hWorldObject}),
                     m_hClient);
}

float CPlayerObj::GetWeaponChangeTime(std::uint16_t fromWeaponId, std::uint16_t toWeaponId) {
    // After a change of bags this is the weapon that the new bag has in the previous slot, which
    // he wasn't holding; the block below replaces it.
    const WeaponBute* from = GetWeaponBute(fromWeaponId);
    if (m_bBagChanged) {
        // What he had in hand is in the other bag.
        const BagSlot* const left = GetBagSlot(m_nPrevBag, m_nPrevWeaponSlot);
        const CWeapon* const weapon = left ? GetWeapon(left->m_nWeapon) : nullptr;
        from = weapon ? weapon->m_pRecord : nullptr;
    }
    // One fast weapon of the two is enough. Without one the time is 0, and a negative value_1
    // counts as 0 too.
    if (!ChangesFast(from) && !ChangesFast(GetWeaponBute(toWeaponId))) return 0;
    return std::max(GetItemAbility(kAbilityFastChange).Real("value_1"), 0.0f);
}

// ---- Refilling

void CPlayerObj::RefillWeaponForOwner(CWeapon* weapon) {
    if (!weapon) return;
    // Gets its base reserve only; the refill and the throw magazine below are skipped.
    if (weapon->m_nWeaponId == kTowerBreaker) {
        weapon->m_nBaseReserve =
            static_cast<std::int16_t>(GetWeaponAmmoCapacity(GetUserInfoSlot(tCharacterIndex), *weapon));
        return;
    }
    Refill(*this, *weapon);
    weapon->m_nThrowMagazine = weapon->GetThrowAmmoPerMagazine();
}

void CPlayerObj::RegisterWeaponAndSubs(CWeapon& weapon) {
    RefillWeaponForOwner(&weapon);
    for (const std::uint16_t handle : weapon.m_LinkedHandles) {
        CWeapon* const linked = GetWeapon(handle);
        if (!linked) continue;
        RefillWeaponForOwner(linked);
        // Follows the refill, so that the refilled counts are remembered.
        weapon.RememberLinkedAmmo(*linked);
    }
}

bool CPlayerObj::OwnsWeaponItem(const CWeapon& weapon) {
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    const WeaponBute* const record = GetWeaponBute(weapon.m_nWeaponId);
    if (!user || !record) return false;
    // For such a weapon one filled slot in a bag is enough, whatever lies in it; other weapons
    // need a bag weapon that grants them.
    const bool isReplacement =
        ContainsByte10(record->VVIPBuffFlag, kAbilityReplacement) && IsInReplacementTable(weapon.m_nWeaponId);
    // All his bags are searched, not only the one he wears.
    return std::ranges::any_of(user->tBag, [&](const WeaponBag& bag) {
        return std::ranges::any_of(bag.anWeapon, [&](std::uint16_t weaponId) {
            return weaponId != kNoWeapon && (isReplacement || Grants(weaponId, weapon));
        });
    });
}
