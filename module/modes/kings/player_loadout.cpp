// What a player of the Kings mode wears.

#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/kings/player.h"
#include "modes/kings/rule.h"
#include "player/slot_weapon.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <utility>

namespace {

// The message holds a single bit. It goes out only to a playing person who has a client, so
// callers may use it on a player without one.
void TellClient(const CPlayerObj& player, MessageNumber number, bool on) {
    MessageWriter message = Pack(number);
    message.WriteBits(on, 1);
    if (player.IsPlayingPerson() && player.m_hClient) SendToClient(message, player.m_hClient);
}

}  // namespace

// ---- Single slots

void GamePlayer_KingsMode::GiveSlotWeapon(int slot, std::uint16_t item, bool knife) {
    // Both checks come before EmptySlot, so a bad slot or an unknown item leaves the slot as it
    // was. kNoWeapon passes on purpose: it empties the slot and puts nothing back.
    if (slot < 0 || slot >= kWeaponSlots || (item != kNoWeapon && !GetWeaponBute(item))) return;
    EmptySlot(*this, slot);
    const std::uint16_t handle =
        item == kNoWeapon ? kNoWeapon : CreateWeapon(item, tCharacterIndex, false, false, true, m_nBag);
    PutIntoSlot(*this, slot, handle);
    if (CWeapon* const weapon = GetWeapon(handle)) Refill(*this, *weapon);
    SetWeaponSetupAllowed(knife);
    HackAnim::SetFireBanTime(this, 0, 0);
}

void GamePlayer_KingsMode::SetWeaponSetupAllowed(bool allowed) {
    // If the secondary slot shows the character weapon, it first gets the bag's weapon. Otherwise
    // the slot would keep a handle to a weapon that is released just below.
    if (m_nCharacterWeapon != kNoWeapon) {
        if (GetWeaponSlotItem(kTargetSlotSecondary) == m_nCharacterWeapon)
            SetWeaponSlotItem(kTargetSlotSecondary, m_nBagWeapon);
        ReleaseWeaponWithLinked(m_nCharacterWeapon);
    }
    if (allowed) SetupWeaponSlots(false);
    m_bWeaponSetupAllowed = allowed;
}

void GamePlayer_KingsMode::SetupWeaponSlots(bool refill) {
    if (m_bWeaponSetupAllowed) CPlayerObj::SetupWeaponSlots(refill);
}

// An empty slot returns false before anything changes, so callers can try one slot after another
// with ||.
bool GamePlayer_KingsMode::TakeSlotInHand(int slot) {
    if (!GetWeapon(GetWeaponSlotItem(slot))) return false;
    ClearBuffIds();
    SetCurrentWeapon(slot, {.m_bHideOld = true});
    return true;
}

void GamePlayer_KingsMode::TellWeapons() {
    SendWeaponSlotInfoToClient(0);
    SendAIShotInfo();
}

// ---- The stages

void GamePlayer_KingsMode::RestoreStageLoadout() {
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    if (!user) return;
    // A bag number out of range falls back to the first bag. It is written back to the member, not
    // only corrected for the index, because GiveSlotWeapon hands m_nBag to CreateWeapon.
    if (m_nBag < 0 || m_nBag >= kBagCount) m_nBag = 0;
    const WeaponBag& bag = user->tBag[static_cast<std::size_t>(m_nBag)];
    // Slots beyond the end of the bag's list get kNoWeapon and are emptied, so no weapon of an
    // earlier stage stays there. The false also turns weapon setup off until somebody allows it
    // again.
    for (std::size_t slot = 0; slot < kWeaponSlots; ++slot)
        GiveSlotWeapon(static_cast<int>(slot), slot < bag.anWeapon.size() ? bag.anWeapon[slot] : kNoWeapon, false);
    // The melee weapon is tried only if the primary slot is empty. Without either, nothing is
    // sent.
    if (TakeSlotInHand(kTargetSlotPrimary) || TakeSlotInHand(kTargetSlotMelee)) TellWeapons();
}

// The flags are set before Respawn, so that whatever it calls here already sees those of the new
// stage. KeepsSlot reads m_bThrowables, and OnMsgWearSackReq drops bag changes while
// m_bMayChangeBag is off.
void GamePlayer_KingsMode::PrepareStageRespawn(bool throwables) {
    m_bThrowables = throwables;
    m_bWeaponSetupAllowed = true;
    ReturnSpecialWeapon();
    m_nLaserTraps = 0;
    m_bMayChangeBag = false;
    Respawn(false, 0, -1);
}

// ---- The melee weapon that turns into another one

void GamePlayer_KingsMode::SendThrowingKnifeMode(bool on) {
    TellClient(*this, MSG_SC_KINGS_USE_VVIP_THROWINGKNIFE, on);
}

void GamePlayer_KingsMode::SendRandomKnifeDisabled(bool disabled) {
    TellClient(*this, MSG_SC_KINGS_DISABLE_VVIP_RANDOMKNIFE, disabled);
}

void GamePlayer_KingsMode::SuspendRandomKnife(bool suspend) {
    // With suspend on, the exchange switches m_bRandomSlot2 off and returns what it was, so only a
    // knife that was active waits for ResumeRandomKnife. With suspend off, the exchange isn't
    // reached: m_bRandomSlot2 stays and only the waiting ends.
    m_bRandomKnifeWaiting = suspend && std::exchange(m_bRandomSlot2, m_bRandomSlot2 && !suspend);
    if (m_bRandomKnifeWaiting) SendRandomKnifeDisabled(true);
}

void GamePlayer_KingsMode::ResumeRandomKnife() {
    // The exchange clears the flag as it tests it. A call without a suspended knife does nothing,
    // so PrepareMatch can call this for each player.
    if (!std::exchange(m_bRandomKnifeWaiting, false)) return;
    m_bRandomSlot2 = true;
    SendRandomKnifeDisabled(false);
}

/// The weapons are made now, but it doesn't turn before his client hears of his slots.
void GamePlayer_KingsMode::PrepareSlotWeaponCharge() {
    // Both fields are saved around the base call and put back, which undoes whatever it did to
    // them. m_bArmsRandomKnife then leaves the real change to SendWeaponSlotInfoToClient.
    const bool wasRandom = m_bRandomSlot2;
    const std::uint16_t key = m_nRandomKey;
    CPlayerObj::PrepareSlotWeaponCharge();
    m_bRandomSlot2 = wasRandom;
    m_nRandomKey = key;
    m_bArmsRandomKnife = !m_RandomWeapons.empty();
}

void GamePlayer_KingsMode::SendWeaponSlotInfoToClient(int option) {
    // This calls the base version directly, since the override would put the old values back. With
    // an empty melee slot the flag stays set, and a later report tries again.
    if (m_bArmsRandomKnife && GetWeapon(GetWeaponSlotItem(kTargetSlotMelee))) {
        CPlayerObj::PrepareSlotWeaponCharge();
        m_bArmsRandomKnife = false;
    }
    ReportSlots(option);
}

// ---- What his client asks for

void GamePlayer_KingsMode::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    if (m_bMayChangeBag) CPlayerObj::OnMsgWearSackReq(request);
}

/// While a mission is being prepared, its card says what he throws.
bool GamePlayer_KingsMode::KeepsSlot(int slot) const {
    // Only throwable slots can be kept: during the preparation whatever m_bThrowables says, in
    // other stages only while it is off.
    const bool isPreparing = GameRule_KingsMode::GetInstance().m_nStage == kKingsPreparation;
    return (isPreparing || !m_bThrowables) && IsThrowableSlot(slot);
}

void GamePlayer_KingsMode::ReequipAfterBagChange() {
    // RestoreStageLoadout leaves setup switched off, and SetupWeaponSlots does nothing in that
    // state. It has to be allowed before the base class equips him again.
    SetWeaponSetupAllowed(true);
    CPlayerObj::ReequipAfterBagChange();
}

void GamePlayer_KingsMode::ActivateLinkedWeapon(std::uint32_t slot, std::uint8_t mode) {
    // Without the permission the linked weapon stays inactive, but the client still gets his
    // answer to the swap.
    if (m_bMayUseSecondParts) return CPlayerObj::ActivateLinkedWeapon(slot, mode);
    m_bSubWeaponPermit = false;
    SendAIShotInfo();
    SendAckSwapSubWeapon();
}
