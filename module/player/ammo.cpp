// How a player's weapons are filled outside a reload, and the second part of the weapon in hand, as a rifle's launcher.

#include "character/weapon_steps.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/aimode/held_items.h"
#include "player/attack.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/items.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/senders.h"

namespace {

// Compared with the server clock in SendRechargeAllWeapon. An ordinary fill 899 ms after the last
// one is dropped, one after exactly 900 ms goes through.
constexpr std::uint32_t kSupplyInterval = 900;  // ms
// How long the use of a site takes in the AI modes.
constexpr std::uint32_t kShortestUse = 900;
// Both limits still pass: a use of 900 or 1500 ms fills the weapons, one of 899 or 1501 ms
// doesn't.
constexpr std::uint32_t kLongestUse = 1500;

/// Special weapons aren't filled, but for the launchers.
bool IsRefillable(const CWeapon* inHand) {
    // An empty hand and a weapon without a record both end up as a null record, and neither of
    // them blocks the supply.
    const WeaponBute* const record = inHand ? inHand->m_pRecord : nullptr;
    return !record || record->SpecialWeaponType == 0 || IsThrower(*record);
}

/// It comes full, and keeps its rounds whatever the player has in hand meanwhile.
CWeapon* TakeSecondPart(CPlayerObj& player, const CWeapon& weapon) {
    // A part that was made before is returned as it is, so the fill below happens just once, at
    // its creation.
    if (CWeapon* const known = weapon.GetSecondPart()) return known;
    CWeapon* const part = CreateSecondPart(weapon);
    if (part) Refill(player, *part);
    return part;
}

// ---- Capsules

const ItemBute* FindCapsule() {
    // The lowest place with a matching item wins. AddDroppedHpCapsule needs the null for none, as
    // it then gives up before it touches the inventory.
    for (int place = 0; place < kMaxItems; ++place) {
        const ItemBute* const item = GetItemButeSlot(static_cast<std::uint16_t>(place));
        if (item && item->GetEffectCode() == kUseHeal && item->GetEffectValue() == kCapsuleWeapon) return item;
    }
    return nullptr;
}

/// Clients take it for an item of the shop that never expires.
GAMEPROTO_SC_ADDDROPPEDFUNCITEM Describe(const ItemBute& item, std::uint8_t player) {
    return {.m_nPlayer = player,
            .m_ItemId = item.Periods[0].ItemID.View(),
            .m_ItemCode = item.ItemCode.View(),
            .m_nSerial = ~std::uint64_t{0},
            .m_nExpiry = {3000, 12, 31, 23, 59},
            .m_nValues = {1, 0, 1}};
}

/// The item weapon that capsules feed; it comes back into its slot if the other one is there.
CWeapon* TakeCapsuleWeapon(CPlayerObj& player) {
    // The kind says which of the two item weapons lies in the slot, so it changes together with
    // the swap and the test below already sees the new state. A player whose kind is neither of
    // the two gets null.
    if (player.m_nItemAmmoKind == kOtherItemWeapon) {
        player.m_nItemAmmoKind = kCapsuleWeapon;
        player.SwapSpareWithSlot6();
    }
    return player.m_nItemAmmoKind == kCapsuleWeapon ? GetWeapon(player.GetWeaponSlotItem(kTargetSlotBomb)) : nullptr;
}

}  // namespace

// Fills the weapon in a slot together with the weapons linked to it. An empty slot is left alone,
// and so is the weapon that m_nCharacterWeapon names.
void RefillSlot(CPlayerObj& player, int slot) {
    CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    if (!weapon || weapon->m_nHandle == player.m_nCharacterWeapon) return;
    player.RefillIfUsable(weapon);
    for (const std::uint16_t linkedHandle : weapon->m_LinkedHandles) {
        CWeapon* const linked = GetWeapon(linkedHandle);
        if (!linked) continue;
        player.RefillIfUsable(linked);
        // Comes after the fill, so that the weapon remembers what the linked one holds now and not
        // what it held before.
        weapon->RememberLinkedAmmo(*linked);
    }
}

// ---- Supply

bool CPlayerObj::OnUseAmmoSupplySiteReq(MessageReader message, bool force) {
    const bool hasUsedIt = message.ReadBits(1) != 0;
    const std::uint32_t now = g_pServer->Milliseconds();
    // Outside the AI modes one request is enough, whatever its bit says. In them it takes two: the
    // first, with the bit at 0, notes the time, and the second, with the bit at 1, has to follow
    // within the limits.
    if (!IsAIGameType(GetGameType())) {
        SendRechargeAllWeapon(force);
    } else if (!hasUsedIt) {
        m_nSupplySiteStart = now;
    } else if (m_nSupplySiteStart != 0) {
        const std::uint32_t elapsed = now - m_nSupplySiteStart;
        // The start stays noted here. With a start at 10000, a message at 10800 is ignored, but
        // another one at 11200 still fills. After 11500 the player has to start again.
        if (elapsed < kShortestUse || elapsed > kLongestUse) return true;
        // Zero stands for no start, so one start pays for one fill at most.
        m_nSupplySiteStart = 0;
        SendRechargeAllWeapon(force);
    }
    return true;
}

// Fills both gun slots of the worn bag and resets the counts of the stock. With force, neither the
// interval nor the distance to a site matters, but a special weapon in hand still prevents the
// fill.
void CPlayerObj::SendRechargeAllWeapon(bool force) {
    const std::uint32_t now = g_pServer->Milliseconds();
    // Zero means that no supply was asked for yet: the first request skips the interval and sets
    // the clock, even if a later test refuses it.
    if (m_nLastSupply == 0)
        m_nLastSupply = now;
    else if (!force && now - m_nLastSupply < kSupplyInterval)
        return;
    if (!IsRefillable(m_pWeapon)) return;
    if (!force && !IsObjectInAmmoSupplySite(m_hObject)) {
        PrintLogMsg(kLogTooFarFromAmmoSupply, GetName());
        return;
    }

    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary}) {
        RefillSlot(*this, slot);
        // The weapons of the other bags aren't touched now. The mark makes SlotFiller fill them
        // when their bag is worn again.
        for (int bag = 0; bag < kBagCount; ++bag)
            if (bag != m_nBag) GetBagSlot(bag, slot)->m_bRefill = true;
    }
    m_aStock.ResetCounts();
    SendAIShotInfo();
    SendToClient(Pack(MSG_SC_RECHARGEALLWEAPON), m_hClient);
    // A forced fill doesn't move the clock here, so it doesn't delay the player's next ordinary
    // one.
    if (!force) m_nLastSupply = now;
}

void CPlayerObj::RefillIfUsable(CWeapon* weapon) {
    // It is enough that one of the two checks allows the weapon. Null is accepted, so callers may
    // pass on what they have looked up.
    if (weapon && (IsWeaponUsableHere(*weapon) || IsWeaponUsableHere2(*weapon))) RefillWeaponForOwner(weapon);
}

// ---- The second part of a weapon

void CPlayerObj::OnReqSwapSubWeapon(const GAMEPROTO_CS_REQ_SWAPSUBWEAPON& request) {
    ActivateLinkedWeapon(request.m_nSlot, request.m_nMode);
}

// Switches between the weapon in hand and its second part; the same request goes both ways. It is
// ignored for mutants, for the dead, and when the slot isn't that of the weapon in hand.
void CPlayerObj::ActivateLinkedWeapon(std::uint32_t slot, std::uint8_t mode) {
    const WeaponBute* const record = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    if (m_bNano || !m_bAlive || !record || static_cast<std::int32_t>(slot) != record->TargetSlot) return;
    // Stored before the parts change, as SendAckSwapSubWeapon reports the mark byte together with
    // the part.
    SetMarkByte(mode);
    if (m_bAltWeapon) {
        if (m_bLentWeapon) m_pWeapon->SetReserveAmmo(0);
        m_bAltWeapon = false;
    } else {
        if (record->SubWeaponIndex != -1 && record->SpecialWeaponType != kSpecialFirstThrower) {
            m_bSubWeaponPermit = false;
            m_nLastSubWeaponLaunch = 0;
            m_pAltWeapon = TakeSecondPart(*this, *m_pWeapon);
            // Without a second part the player stays with the first one, and no answer goes out.
            if (!m_pAltWeapon) return;
            m_bAltWeapon = true;
        }
        // A lent weapon's second part takes its clip from the player's stock and has no reserve,
        // whatever it held when it was made.
        if (m_pAltWeapon && m_bLentWeapon && m_pAltWeapon == m_pWeapon->GetSecondPart()) {
            m_pAltWeapon->SetClipAmmo(m_aStock.GetCountB(m_pWeapon->m_nWeaponId));
            m_pAltWeapon->SetReserveAmmo(0);
        }
    }
    SendAIShotInfo();
    SendAckSwapSubWeapon();
}

void CPlayerObj::SendAckSwapSubWeapon() {
    if (IsWaveGameType(GetGameType())) return;
    SendToClient(Pack(MSG_SC_ACK_SWAPSUBWEAPON, GAMEPROTO_SC_ACK_SWAPSUBWEAPON{.m_nPlayer = tCharacterIndex,
                                                                               .m_bSecondPart = IsAltWeaponInHand(),
                                                                               .m_nMode = GetMarkByte()}),
                 {});
}

// ---- Capsules

bool CPlayerObj::AddDroppedHpCapsule() {
    if (m_nInventoryCount >= kOwnedItemCount) return false;
    GAMEPROTO_SC_ADDDROPPEDFUNCITEM notice;
    OwnedItem* entry = FindInventoryEntryByIds(kUseHeal, kCapsuleWeapon);
    if (!entry) {
        const ItemBute* const item = FindCapsule();
        if (!item) return false;
        // The test at the top has left room for one more entry, so the old count is a valid index.
        entry = &m_aInventory[m_nInventoryCount++];
        *entry = {.nId = item->ItemIndex, .nType = kUseHeal, .nValue = kCapsuleWeapon};
        notice = Describe(*item, tCharacterIndex);
    }
    // Old and new entries meet here: a new one was just reset and gets its first capsule, an old
    // one gets one more.
    ++entry->nCount;

    CWeapon* const weapon = TakeCapsuleWeapon(*this);
    if (weapon && weapon->m_nWeaponId == GetRoomInfo()->anFuncWeapon[0]) {
        // One capsule is one more round, on top of the usual maximum. With a maximum of 3 and a
        // reserve of 2, the base becomes 4 and the reserve 3.
        weapon->m_nBaseReserve = static_cast<std::int16_t>(weapon->GetMaxReserveAmmo() + 1);
        weapon->SetReserveAmmo(weapon->m_nReserve + 1);
        if (!m_bLentWeapon) {  // that one stays in hand
            m_pWeapon = weapon;
            m_nCurrentWeaponSlot = kTargetSlotBomb;
        }
    }
    SendToClient(Pack(MSG_SC_ADDDROPEDHPCAPSULE, notice), m_hClient);
    TellAboutWeapons(*this);
    return true;
}
