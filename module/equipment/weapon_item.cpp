/*
 * Gives a weapon that lies on the ground to the character who touches its model. A touch goes from
 * EngineMessageFn to TouchNotify, which chooses by game mode between the captain rules, the common
 * rules and a mere message to the toucher. Both kinds of pickup end in HandOver, which fills the
 * slot, may change the weapon in hand and then informs the weapon and the client. The item keeps
 * only a handle and a target slot, so each way in looks the weapon up again and goes no further
 * unless it is still dropped.
 */
#include "equipment/weapon_item.h"

#include "character/character.h"
#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "modes/aimode/held_items.h"
#include "modes/team/captain_match.h"
#include "modes/team/spy.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/object_messages.h"
#include "rules/player_records.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/utils.h"

REGISTER_CLASS(CWeaponItem);

namespace {

constexpr int kFightingCaptain = 1;

/// A slot with a weapon that gives way to found ones counts as free.
bool IsSlotFree(const CCharacter& character, int slot) {
    const std::uint16_t weapon = character.GetWeaponSlotItem(slot);
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    return weapon == kNoWeapon || (player && player->IsPendingSlotWeapon(weapon));
}

bool GoesIntoHand(const CCharacter& character, int slot) {
    if (character.m_bLentWeapon || character.m_bOnRappel) return false;  // what he holds there isn't for him to choose
    const CWeapon* const inHand = character.m_pWeapon;
    // A special weapon in hand isn't pushed aside; the found one just goes into its slot.
    if (inHand && inHand->m_pRecord && inHand->m_pRecord->SpecialWeaponType != 0) return false;
    // A bomb stays out of the hand, and a secondary weapon doesn't replace a primary one that is
    // being held. A primary one does replace a secondary.
    return slot != kTargetSlotBomb &&
           (slot != kTargetSlotSecondary || character.GetCurrentWeaponSlot() != kTargetSlotPrimary);
}

/// `player` is null for everybody whom no client plays.
bool HandOver(const CWeaponItem& item, CCharacter& character, CPlayerObj* player) {
    if (player && HackEdit::CheckWeaponPickup(player, item)) return false;
    const int slot = item.m_nTargetSlot;
    // The range is tested before IsSlotFree uses the slot as an index. Up to here nothing has
    // changed, so a refusal leaves the weapon on the ground.
    if (!character.m_bAlive || slot < 0 || slot >= kWeaponSlots || !IsSlotFree(character, slot)) return false;

    // The callers have made sure that the weapon exists.
    CWeapon& weapon = *item.GetWeapon();
    // Decided before the slot is filled, since it depends on what is in hand at that moment; the
    // answer is used again for the fire ban below.
    const bool goesIntoHand = GoesIntoHand(character, slot) && !(player && HoldsDefenceItem(*player));
    if (player) {
        PutIntoSlot(*player, slot, weapon.m_nHandle);
        player->SetupWeaponSlots(false);
    } else {
        character.SetWeaponSlotItem(slot, weapon.m_nHandle);
    }
    if (goesIntoHand) character.SetCurrentWeapon(slot, {.m_bHideOld = true});
    weapon.OnPickedUp(character.tCharacterIndex, character.m_hObject);
    if (!player) return true;

    PrintLog(PrintLevel::Debug, "CWeaponItem::TouchNotify() : %s - ", player->GetName());
    player->SendWeaponSlotInfoToClient(0);
    player->SendGetMyWeapon();
    player->SendAIShotInfo();
    if (goesIntoHand) HackAnim::SetFireBanTime(player, 0, 0);
    return true;
}

/// Sides and transformations that keep a character from a weapon.
bool MayTake(const CCharacter& character, bool isBomb) {
    // The tests build on each other: a hidden ghost may take a bomb, but only if the first test
    // let his team have it. Transformed characters in the mutant modes get nothing, not even a
    // bomb.
    const RoomInfo& room = *GetRoomInfo();
    const std::uint8_t team = GetTeamOfSlotIndex(character.tCharacterIndex);
    if (isBomb && team != room.nBombTeam && room.nGameType != kGameTypeTagging) return false;
    if (room.nGameType == kGameTypeGhostMatch && team == room.nHiddenTeam) return isBomb;
    if (IsGhostGameType(room.nGameType) && character.m_bFuryGhost) return isBomb;
    return !HasMutants(room.nGameType) || !(character.m_bNano || character.m_bNanoHealthSet);
}

}  // namespace

CWeaponItem::CWeaponItem() = default;
CWeaponItem::~CWeaponItem() = default;

std::uint32_t CWeaponItem::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::Touch) {
        const HOBJECT toucher = static_cast<const Contact*>(data)->object;
        if (IsCharacterObject(toucher)) TouchNotify(toucher);
    }
    // The base class gets the message in any case, whether or not the weapon was taken.
    return BaseClass::EngineMessageFn(message, data, value);
}

bool CWeaponItem::TouchNotify(HOBJECT toucher) {
    const CWeapon* const weapon = GetWeapon();
    if (!weapon || !weapon->m_bDropped || !toucher) return false;
    if (GetGameType() == kGameTypeCaptainMatch) return TryPickUpCaptain(toucher);
    const auto* const character = FindObject<CCharacter>(toucher);
    // In a spy match only computer players take a weapon by touching it. Everybody else is sent
    // its handle and weapon id instead, and it stays on the ground.
    if (!IsSpyMatch() || (character && character->IsComputerPlayer())) return TryPickUp(toucher);

    MessageWriter message = Pack(kObjectMessageWeaponTouched);
    message.WriteBits(1, 32);
    message.WriteBits(weapon->m_nHandle, 16);
    message.WriteBits(weapon->m_nWeaponId, 16);
    g_pServer->SendToObject(message, m_hObject, toucher);
    return true;
}

bool CWeaponItem::TryPickUp(HOBJECT toucher) {
    const CWeapon* const weapon = GetWeapon();
    auto* const character = FindObject<CCharacter>(toucher);
    // Tested again, as this can be called without a touch, when the weapon may no longer lie
    // there.
    if (!weapon || !weapon->m_bDropped || !character) return false;
    if (!MayTake(*character, m_nTargetSlot == kTargetSlotBomb)) return false;
    // Whoever isn't a playing person goes in as null, which skips the pickup check and all
    // messages to a client.
    return HandOver(*this, *character, character->IsPlayingPerson() ? dynamic_cast<CPlayerObj*>(character) : nullptr);
}

/// Of the computer players only the one who fights; the others stand about as well.
bool CWeaponItem::TryPickUpCaptain(HOBJECT toucher) {
    const CWeapon* const weapon = GetWeapon();
    auto* const character = FindObject<CCharacter>(toucher);
    if (!weapon || !weapon->m_bDropped || !character || m_nTargetSlot == kTargetSlotBomb) return false;
    const bool isFighting = GetCaptainState(character) == kFightingCaptain;
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (!player) return isFighting && HandOver(*this, *character, nullptr);
    // An observer who fights counts as played, so his slots and client are kept up to date. Any
    // other CPlayerObj can still take the weapon, but is handled like a character without a
    // client.
    const bool isPlayed = player->IsPlayingPerson() || (player->m_nCharacterKind == kCharacterObserver && isFighting);
    return HandOver(*this, *player, isPlayed ? player : nullptr);
}
