// Spies find their ammunition in supply boxes, and these are what regular players leave behind.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/distribution_box.h"
#include "equipment/weapon_item.h"
#include "modes/team/spy/player.h"
#include "modes/team/spy/quests.h"
#include "modes/team/spy/rule.h"
#include "player/slot_weapon.h"
#include "protocol/items.h"
#include "protocol/object_messages.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"

#include <utility>
#include <vector>

namespace {

constexpr int kAmmoBox = 0;  // row of the table of boxes

bool IsMelee(const CWeapon& weapon) { return weapon.m_pRecord && weapon.m_pRecord->TargetSlot == kTargetSlotMelee; }

// Leaves the gun with an empty clip and an empty reserve, yet sets its base reserve to the full
// capacity for this owner, so the two figures differ on purpose.
void Unload(CCharacter& owner, CWeapon& weapon) {
    weapon.m_nBaseReserve =
        static_cast<std::int16_t>(owner.GetWeaponAmmoCapacity(GetUserInfoSlot(owner.tCharacterIndex), weapon));
    weapon.SetClipAmmo(0);
    weapon.SetReserveAmmo(0);
}

/// Also when another spy was faster.
bool IsAtBox(CCharacter& spy, int id) {
    // A touch for a box that has gone still counts for this long after the last accepted touch of
    // it. With an entry made at 10000, a spy within reach who reports at 11500 is accepted (1500
    // <= 2000), and one at 12500 is refused.
    constexpr std::uint32_t kLateTouch = 2000;  // ms: his client may not know yet that the box has gone
    const std::uint32_t now = g_pServer->Milliseconds();
    auto& taken = Spy::GameRule_Spy::GetInstance().m_TakenBoxes;
    if (const CDistributionBox* const box = CDistributionBoxMgr::Instance().FindBox(id)) {
        if (!IsWithinReach(spy, *box)) return false;
        // The box is copied here, before the caller picks it up, because its place is needed for
        // the reach test once FindBox no longer finds it.
        taken[id] = {*box, now};
        return true;
    }
    const auto gone = taken.find(id);
    return gone != taken.end() && now - gone->second.m_nTime <= kLateTouch && IsWithinReach(spy, gone->second.m_Box);
}

}  // namespace

// ---- Ammunition

void SpyPlayerCtrlr::RefillWeaponSlot(int) {
    // The slot asked for is ignored: both guns are filled whichever one it was, and a slot that
    // yields no weapon is passed over.
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary})
        if (CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot))) Refill(*this, *weapon);
}

void SpyPlayerCtrlr::RegisterWeaponAndSubs(CWeapon& weapon) {
    // Regular players, and melee weapons of anybody, take the parent's way. A spy's gun skips the
    // parent altogether and starts unloaded, together with what is linked to it.
    if (!IsSpy() || IsMelee(weapon)) return CPlayerObj::RegisterWeaponAndSubs(weapon);
    Unload(*this, weapon);
    for (const std::uint16_t handle : weapon.m_LinkedHandles) {
        CWeapon* const linked = GetWeapon(handle);
        if (!linked) continue;
        Unload(*this, *linked);
        // Must follow the unloading of the linked weapon, or the main weapon would remember the
        // ammunition from before.
        weapon.RememberLinkedAmmo(*linked);
    }
}

bool SpyPlayerCtrlr::OnTouchDistributionBox(MessageReader message) {
    GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX touch;
    if (!touch.Read(message)) return false;
    CheckMessageSequence(touch.m_nSequence);
    // A refused touch still returns true, as the message itself was read; false is kept for one
    // that can't be read. The sequence number has been checked by then in either case.
    if (!IsSpy() || !m_bAlive || !IsAtBox(*this, touch.m_nBoxId)) return true;
    const BoxResult result = CDistributionBoxMgr::Instance().PickUpBox(touch.m_nBoxId, tCharacterIndex);
    // With neither gun in hand, for example with the knife, the box is picked up but this refill
    // doesn't take place.
    if (IsOneOf(m_nCurrentWeaponSlot, kTargetSlotPrimary, kTargetSlotSecondary))
        RefillSlot(*this, m_nCurrentWeaponSlot);
    if (result == BoxResult::Weapon)
        SendWeapons();
    else
        SendAIShotInfo();
    return true;
}

// ---- What he leaves behind

void SpyPlayerCtrlr::DropPrimaryWeapon() {
    // The slot is emptied first, so that SetCurrentWeapon already finds it without the lost
    // weapon. The handle kept in `lost` is what leads to the weapon afterwards.
    const WeaponPlace lost = std::exchange(SlotsInUse(*this)[kTargetSlotPrimary], kNoWeapon);
    if (lost != kNoWeapon) SetCurrentWeapon(m_nCurrentWeaponSlot, {.m_bResetModes = true});
    // A spy's primary weapon leaves his slot like anybody's, but neither a gun nor a box is left
    // in its place here.
    if (CWeapon* const weapon = GetWeapon(lost); weapon && !IsSpy()) {
        // A weapon without a record counts as one that is dropped; a box takes its place only when
        // the record says zero.
        if (!weapon->m_pRecord || weapon->m_pRecord->IsDroppedWhenDie != 0)
            DropAtFeet(*this, *weapon);
        else
            LeaveToSpies();
    }
    ReleaseSecondaryAtDeath();
}

/// Nobody else sees the box.
void SpyPlayerCtrlr::LeaveToSpies() {
    std::vector<HCLIENT> clients;
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        // The cast gives null for an empty slot as well as for a character of another class, so
        // one test covers both.
        const auto* const player = dynamic_cast<const SpyPlayerCtrlr*>(character);
        if (player && player != this && player->m_bAlive && player->IsSpy() && player->m_hClient)
            clients.push_back(player->m_hClient);
    }
    // The list holds those who are living spies at this moment and isn't extended later. When it
    // is empty, no box is made at all.
    if (!clients.empty() && GetPresentUser(tCharacterIndex))
        CDistributionBoxMgr::Instance().SpawnBoxAt(kAmmoBox, GetPosition(), m_rRotation, clients);
}

// ---- What he finds

std::uint32_t SpyPlayerCtrlr::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    // The notice of completion goes out whether or not the weapon was taken, since
    // PickUpDroppedWeapon reports nothing back. The parent gets the message after that in either
    // case.
    if (body.ReadBits(32) == kObjectMessageWeaponTouched) {
        PickUpDroppedWeapon(body);
        SendCompletePickWeapon(kNoWeapon);
    }
    return CPlayerObj::ObjectMessageFn(sender, message);
}

void SpyPlayerCtrlr::PickUpDroppedWeapon(MessageReader message) {
    if (!m_bAlive || message.ReadBits(32) != 1) return;
    CWeapon* const weapon = GetWeapon(static_cast<std::uint16_t>(message.ReadBits(16)));
    if (!weapon || !weapon->m_bDropped || !weapon->m_pRecord) return;
    const auto* const item = FindObject<CWeaponItem>(weapon->m_hWorldObject);
    if (!item || HackEdit::CheckWeaponPickup(this, *item)) return;
    const int slot = weapon->m_pRecord->TargetSlot;
    // The bomb stays on the ground for players of the team that doesn't carry it this round.
    if (slot == kTargetSlotBomb && GetTeamOfSlotIndex(tCharacterIndex) != GetRoomInfo()->nBombTeam) return;
    // Room has to be made first, because a spy's old gun may still fill the slot. If the second
    // step fails, that gun has been dropped all the same.
    if (!MakeRoomFor(slot) || !SetWeaponSlotItem(slot, weapon->m_nHandle)) return;

    SetupWeaponSlots(false);
    // The bomb never goes into the hand, and a secondary weapon doesn't replace a primary one that
    // is held. A pistol found with the knife in hand is drawn; found with a rifle in hand, it only
    // fills its slot.
    const bool goesIntoHand =
        slot != kTargetSlotBomb && (slot != kTargetSlotSecondary || m_nCurrentWeaponSlot != kTargetSlotPrimary);
    if (goesIntoHand) SetCurrentWeapon(slot, {.m_bHideOld = true});
    weapon->OnPickedUp(tCharacterIndex, m_hObject);
    if (!IsPlayingPerson()) return;
    SendWeapons();
    if (goesIntoHand) HackAnim::SetFireBanTime(this, 0, 0);
    // The quest judges the clip and the reserve as they stand at this call, so changes to the
    // ammunition belong before it.
    Quest::InGameQuestManager::GetInstance().OnPickUpWeapon(this, weapon);
}

/// A spy gives an empty gun away for another one.
bool SpyPlayerCtrlr::MakeRoomFor(int slot) {
    const CWeapon* const held = GetWeapon(GetWeaponSlotItem(slot));
    // DropWeapon stands last in the condition, so nothing is dropped unless a spy's primary gun
    // has no shot left. A gun with ammunition is kept, and the pickup then fails below.
    if (IsSpy() && slot == kTargetSlotPrimary && held && !held->HasAmmoForShot() && DropWeapon(slot)) {
        SetCurrentWeapon(kTargetSlotMelee, kNewWeapon);
        SendWeaponSlotInfoToClient(0);
    }
    // Read again, since the drop above may have emptied the slot. A pending weapon counts as room
    // too.
    const std::uint16_t inSlot = GetWeaponSlotItem(slot);
    return inSlot == kNoWeapon || IsPendingSlotWeapon(inSlot);
}
