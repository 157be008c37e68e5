// The weapons of a bag take the places of the old ones. With a certain item the old ones wait in their bag.

#include "character/nano_steps.h"
#include "character/weapon_steps.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/bag_steps.h"
#include "player/slot_weapon.h"
#include "player/swap_steps.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"

#include <algorithm>

namespace {

constexpr std::uint16_t kAxe = 1379;  // everybody's, where axes are thrown

// Clears the slots for the new bag, apart from the bomb and those that the player keeps. Where old
// bags don't wait, the entry is reset as well: its marks are then true again, so a new weapon is
// made and filled.
void EmptySlots(CPlayerObj& player) {
    const bool keepsBags = KeepsBags(player);
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        if (slot == kTargetSlotBomb || player.KeepsSlot(slot)) continue;
        LeaveToBag(player, slot);
        if (!keepsBags) *player.GetWornBagSlot(slot) = {};
    }
}

/// Once in a life, however many bags have one: he may plant or drop it.
void MarkBombGiven(CPlayerObj& player) {
    // Marks all bags and not just the worn one, since the next bag may have a bomb, too. FillEmpty
    // and PlaceFixedRoomWeapon respect the mark.
    for (int bag = 0; bag < kBagCount; ++bag) player.GetBagSlot(bag, kTargetSlotBomb)->m_bCreate = false;
}

// Weapons with the ability linked by map are looked up by mode and kind of map, the others by mode
// alone. Fill ignores an answer that names no weapon.
int GetLinkId(const WeaponBute& weapon) {
    const RoomInfo& room = *GetRoomInfo();
    return ContainsByte10(weapon.VVIPBuffFlag, kAbilityLinkedByMap)
               ? GetAIModeLinkWeaponForBuff(&weapon, room.nGameType, room.nMapKind, kAbilityLinkedByMap)
               : GetLinkWeaponForMode(&weapon, room.nGameType);
}

/// Takes one place of the bag after the other.
class SlotFiller {
public:
    // The bag is taken once, by the player's current number, so m_nBag must be set before. It is a
    // reference: what Fill writes changes the user's own bag.
    SlotFiller(CPlayerObj& player, UserInfo& user) : m_Player(player), m_Bag(user.tBag[player.m_nBag]) {}

    // A place without a weapon takes what waits there, one with a known weapon fills the slot that
    // the weapon belongs to, and an unknown id gives nothing. Place and slot may differ, above all
    // for throwing weapons.
    void Fill(int place) {
        std::uint16_t& weaponId = m_Bag.anWeapon[place];
        if (weaponId == kNoWeapon) {
            if (!m_Player.KeepsSlot(place)) TakeWaiting(place);
        } else if (const WeaponBute* record = GetWeaponBute(weaponId)) {
            if (const WeaponBute* const link = GetWeaponBute(GetLinkId(*record))) {
                // Written into the bag itself, so that Create, which reads the place again, makes
                // the linked weapon.
                weaponId = link->WeaponId;
                record = link;
            }
            if (m_Player.KeepsSlot(record->TargetSlot) || !m_Player.MayCarry(*record, place)) return;
            if (!FillFrom(place, ChooseSlot(*record))) return;
        }
        // Has to stay last, as TakeWaiting and FillEmpty still read the mark to decide on filling.
        // The returns above leave it set.
        m_Player.GetWornBagSlot(place)->m_bRefill = false;
    }

private:
    /// Throwing weapons come into their slots in the order of the bag. -1 when these are full.
    int ChooseSlot(const WeaponBute& weapon) {
        if (!IsThrowableSlot(weapon)) return weapon.TargetSlot;
        // The first throwing weapon gets the first throwable slot and the next one the slot after
        // it, wherever they lie in the bag. A fourth one gets -1, and FillFrom turns it down.
        return m_nNextThrowable <= kTargetSlotThrowable3 ? m_nNextThrowable++ : -1;
    }

    /// The bag's weapon may be gone: sold for another one, or lost.
    BagSlot& GetWaiting(int slot) {
        BagSlot& waiting = *m_Player.GetWornBagSlot(slot);
        // A handle that no longer leads to the player's own weapon is cleared here, so the callers
        // need to compare with kNoWeapon alone.
        if (!GetOwnWeapon(m_Player, waiting.m_nWeapon)) waiting.m_nWeapon = kNoWeapon;
        return waiting;
    }

    void TakeWaiting(int slot) {
        const BagSlot& waiting = GetWaiting(slot);
        if (waiting.m_nWeapon == kNoWeapon) return;
        m_Player.SetWeaponSlotItem(slot, waiting.m_nWeapon);
        CWeapon* const weapon = GetWeapon(waiting.m_nWeapon);
        if (weapon && waiting.m_bRefill) Refill(m_Player, *weapon);
    }

    /// False when the bag has nothing for the slot.
    bool FillFrom(int place, int slot) {
        if (slot < 0 || slot >= kWeaponSlots) return false;
        const bool hasAxes = IsThrowingAxeRoom();
        // Emptied first, so that the branch with GiveClaws is reached. Otherwise the mutant would
        // keep what he holds and just have it filled.
        if (m_Player.m_bNano && slot == kTargetSlotMelee) EmptySlot(m_Player, slot);
        // True means that the fixed weapons leave this place with nothing to fill, so the place is
        // skipped. After false the slot holds the axe or the bomb, and the next branch fills it.
        if (hasAxes && m_Player.PlaceFixedRoomWeapon(slot, m_Player.m_nBag, place)) return false;

        if (m_Player.GetWeaponSlotItem(slot) != kNoWeapon) {
            if (!m_Player.m_bNano && slot == kTargetSlotMelee && !hasAxes) ReplaceSpareKnife(place);
            // Read again, as ReplaceSpareKnife may just have put another weapon there.
            if (CWeapon* const weapon = GetWeapon(m_Player.GetWeaponSlotItem(slot))) {
                RuleHook_OnSackChanged(&m_Player, slot);
                Refill(m_Player, *weapon);
            }
        } else if (m_Player.m_bNano && slot == kTargetSlotMelee) {
            GiveClaws(place);
        } else {
            FillEmpty(place, slot);
        }
        return true;
    }

    void FillEmpty(int place, int slot) {
        BagSlot& waiting = GetWaiting(slot);
        // A waiting weapon goes before a new one. When none waits and none may be made, as for a
        // bomb already given, the slot stays empty.
        if (waiting.m_nWeapon == kNoWeapon && waiting.m_bCreate) waiting.m_nWeapon = Create(place);
        // After the creation above, which the mark would prevent.
        if (slot == kTargetSlotBomb) MarkBombGiven(m_Player);
        m_Player.SetWeaponSlotItem(slot, waiting.m_nWeapon);
        CWeapon* const weapon = GetWeapon(waiting.m_nWeapon);
        if (!weapon) return;
        RuleHook_OnSackChanged(&m_Player, slot);
        if (m_Player.GetWornBagSlot(place)->m_bRefill) m_Player.RegisterWeaponAndSubs(*weapon);
    }

    std::uint16_t Create(int place) {
        // The id may still be replaced by the room's table; the flag is that of the bag's place in
        // any case.
        return CreateWeapon(m_Player.ChooseBagWeapon(m_Bag.anWeapon[place]), m_Player.tCharacterIndex,
                            m_Bag.abWeaponFlag[place]);
    }

    /// A mutant for whom the table has none keeps his knife.
    void GiveClaws(int place) {
        const int claws = GetNanoWeaponId(m_Player, m_Player.m_nNanoCharacterId);
        const std::uint16_t weapon = claws < 0 ? Create(place)
                                               : CreateWeapon(static_cast<std::uint16_t>(claws),
                                                              m_Player.tCharacterIndex, m_Bag.abWeaponFlag[place]);
        m_Player.SetWeaponSlotItem(kTargetSlotMelee, weapon);
        m_Player.GetWornBagSlot(kTargetSlotMelee)->m_bRefill = true;
    }

    void ReplaceSpareKnife(int place) {
        const CWeapon* const knife = GetWeapon(m_Player.GetWeaponSlotItem(kTargetSlotMelee));
        const WeaponBute* const record = knife ? knife->m_pRecord : nullptr;
        // Any other weapon in the melee slot stays. Just a knife of the spare kind gives way to
        // the bag's own.
        if (!record || record->WeaponClass != kWeaponClassKnife || record->SubType != kSpareKnife) return;
        EmptySlot(m_Player, kTargetSlotMelee);
        const std::uint16_t weapon = Create(place);
        m_Player.SetWeaponSlotItem(kTargetSlotMelee, weapon);
        // FillEmpty isn't run for an occupied slot, so the new knife has to be entered into the
        // bag here.
        m_Player.GetWornBagSlot(kTargetSlotMelee)->m_nWeapon = weapon;
    }

    CPlayerObj& m_Player;
    WeaponBag& m_Bag;
    // Begins anew with each filler, hence with each change of bags.
    int m_nNextThrowable = kTargetSlotThrowable1;
};

/// Where the bags have no guns, a player keeps the kind that he has found, or has what the level gives.
void GiveFoundGun(CPlayerObj& player, int slot) {
    const int found = player.m_anPickedWeapon[slot];
    const int weaponId = found != kNoWeapon ? found : player.m_anDefaultWeapon[slot];
    // Checked before the slot is emptied: without a known gun, the player keeps what he has there.
    if (!GetWeaponBute(weaponId)) return;
    EmptySlot(player, slot);
    const std::uint16_t weapon = CreateWeapon(static_cast<std::uint16_t>(weaponId), player.tCharacterIndex);
    player.SetWeaponSlotItem(slot, weapon);
    if (CWeapon* const gun = GetWeapon(weapon)) Refill(player, *gun);
}

/// Whether the user has a weapon that makes his axes better.
bool HasAxeAbility(const UserInfo& user) {
    // Searches all bags of the user, so the weapon helps even when its bag isn't worn.
    return std::ranges::any_of(user.tBag, [](const WeaponBag& bag) {
        return std::ranges::any_of(bag.anWeapon, [](std::uint16_t weaponId) {
            const WeaponBute* const weapon = GetWeaponBute(weaponId);
            return weapon && ContainsByte10(weapon->VVIPBuffFlag, kAbilityAxe);
        });
    });
}

std::uint16_t ChooseAxe(const CPlayerObj& player) {
    // The table is asked only for a player with the mark. An empty row, whether it wasn't looked
    // up or wasn't found, leads to the common axe.
    const HostRow row = player.m_bVVIPBag
                            ? FindRowMatch(g_pServer->GetHostTable(kItemAbilityTable), kAbilityAxe, 1, 0, -1, 0, 0)
                            : HostRow{};
    return row ? TruncateToUInt16(row.Real("value_1")) : kAxe;
}

}  // namespace

// The slots are emptied before the filler runs, since it treats an occupied slot as one to refill
// rather than to replace. The worn bag's number must already be the new one.
void ChangeWeapons(CPlayerObj& player, UserInfo& user) {
    EmptySlots(player);
    ForgetSwapsWithoutSlot(player);
    SlotFiller filler(player, user);
    for (int place = 0; place < static_cast<int>(user.tBag[player.m_nBag].anWeapon.size()); ++place) filler.Fill(place);
    // Outside the AI modes the weapon in hand is left to ReequipAfterBagChange, which runs later.
    if (!IsAIGameType(GetGameType())) return player.SetupWeaponSlots(true);

    if (GetRoomInfo()->nWeaponMode == kRoomNoGuns)
        for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary}) GiveFoundGun(player, slot);
    // Comes after the found guns, so that the setup already sees them in their slots.
    player.SetupWeaponSlots(true);
    TakeFirstWeaponInHand(player);
}

// Takes the first weapon from the given slot upwards; lower slots aren't tried. If there is none,
// the player holds nothing, so no pointer to the old weapon stays behind.
void TakeFirstWeaponInHand(CPlayerObj& player, int firstSlot) {
    for (int slot = firstSlot; slot < kWeaponSlots; ++slot) {
        CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
        if (!weapon) continue;
        weapon->OnPickedUp(player.tCharacterIndex, {});
        player.SetCurrentWeapon(slot, kNewWeapon);
        return;
    }
    player.m_pWeapon = nullptr;  // what he held is gone
}

// Gives the axe or the bomb where axes are thrown. False means that a weapon was put in and the
// caller shall go on with it; true means that there is nothing more to do for the slot, as for
// guns, which such rooms don't hand out.
bool CPlayerObj::PlaceFixedRoomWeapon(int targetSlot, int bag, int place) {
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    BagSlot* const bagSlot = GetBagSlot(bag, targetSlot);
    if (!user || !bagSlot || !IsOneOf(targetSlot, kTargetSlotMelee, kTargetSlotBomb)) return true;
    if (targetSlot == kTargetSlotBomb && !bagSlot->m_bCreate) return true;
    // Must come before ChooseAxe, which reads the mark. Once set, it stays until the next change
    // of bags.
    m_bVVIPBag = m_bVVIPBag || HasAxeAbility(*user);

    std::uint16_t weaponId = user->tBag[bag].anWeapon[place];
    if (targetSlot == kTargetSlotMelee) {
        weaponId = ChooseAxe(*this);
    } else {
        const WeaponBute* const bomb = GetWeaponBute(weaponId);
        if (!bomb || bomb->WeaponClass != kWeaponClassBomb) return true;
    }
    EmptySlot(*this, targetSlot);
    if (weaponId == kNoWeapon) return true;
    SetWeaponSlotItem(targetSlot, CreateWeapon(weaponId, tCharacterIndex));
    *bagSlot = {.m_bCreate = bagSlot->m_bCreate};
    // The reset above keeps the old mark, which was still true, so it is cleared afterwards and in
    // all bags.
    if (targetSlot == kTargetSlotBomb) MarkBombGiven(*this);
    return false;
}

bool IsInReplacementTable(std::uint16_t weaponId) {
    const HostTable* const table = g_pServer->GetHostTable(kWeaponReplacementTable);
    // True for a weapon on either side of the table: one that gets replaced, or one that replaces
    // another.
    return FindReplacement(table, weaponId) != -1 || IsReplacement(table, weaponId);
}

std::uint16_t ConvertWeaponIdForRule(std::uint16_t weaponId, bool keep) {
    // If the table turns 12 into 340, the answer for 12 is 340, or 12 itself with `keep`. A weapon
    // that isn't listed, or whose replacement is kNoWeapon, also keeps its id.
    const int replacement = keep ? -1 : FindReplacement(g_pServer->GetHostTable(kWeaponReplacementTable), weaponId);
    return replacement >= 0 && replacement != kNoWeapon ? static_cast<std::uint16_t>(replacement) : weaponId;
}

std::uint16_t CPlayerObj::ChooseBagWeapon(std::uint16_t weaponId) const {
    // The player's last request for a bag decides whether the ids are kept.
    return ConvertWeaponIdForRule(weaponId, m_bKeepId);
}
