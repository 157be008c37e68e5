// Weapons that turn into others: by the player's wish, by the game's, or when they are fully charged.

#include "character/weapon_steps.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// The last value of "LinkWeaponIndex".
constexpr int kLinkOfSpecialWeapon = 6;

/// Null unless the player may change it.
CWeapon* GetWeaponInHand(const CPlayerObj& player) {
    // A weapon without a record counts as none, because the callers read m_pRecord without a test
    // of their own.
    const bool isReady =
        player.m_bAlive && GetPresentUser(player.tCharacterIndex) && player.m_pWeapon && player.m_pWeapon->m_pRecord;
    return isReady ? static_cast<CWeapon*>(player.m_pWeapon) : nullptr;
}

void TakeInHand(CPlayerObj& player, int slot) {
    player.SetCurrentWeapon(slot, {.m_bHideOld = true, .m_bResetModes = true, .m_bNoSound = true});
    player.m_bSlot1Selected = slot == kTargetSlotSecondary;
}

// ---- By the player's wish

/// Null when the request doesn't fit what he has in hand.
CWeapon* FindRequestedLink(CPlayerObj& player, const GAMEPROTO_CS_REQ_LINKWEAPON& request) {
    const CWeapon* const weapon = GetWeaponInHand(player);
    // Only the slot in use can be changed, so a request that arrives after he has switched slots
    // has no effect.
    if (!weapon || request.m_nSlot != player.m_nCurrentWeaponSlot) return nullptr;
    const WeaponBute& record = *weapon->m_pRecord;
    // -1 in the first or the last entry rules out a change by request.
    if (record.WeaponId != request.m_nWeaponId || record.LinkWeaponIndex[0] == -1 || record.LinkWeaponIndex[3] == -1)
        return nullptr;
    CWeapon* const linked = weapon->GetLinkWeapon();
    if (!linked || !linked->m_pRecord || linked->m_pRecord->TargetSlot != record.TargetSlot) return nullptr;
    // The two records share a TargetSlot by now. A throwing weapon may still be requested from
    // another slot; other kinds have to sit in the slot of their record.
    const bool fits = IsThrowableSlot(record) || record.TargetSlot == request.m_nSlot;
    return fits && player.CanLinkWeapon(*weapon) ? linked : nullptr;
}

// A linked sub-weapon takes its owner's state from its main weapon, not from the one in hand. The
// item option is only added, so one that the linked weapon already has survives.
void TakeOverOwner(CPlayerObj& player, const CWeapon& from, CWeapon& to) {
    if (to.IsLinkedSubWeapon()) to.CopyOwnerState(*to.GetMainWeapon());
    to.m_bItemOption |= from.m_bItemOption;
    to.SetAmmoRate(from.m_fAmmoRate, &player, false);
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    to.m_nBaseReserve = static_cast<std::int16_t>(player.GetWeaponAmmoCapacity(user, to));
}

/// The magazine takes what was in the other one. Throwing weapons have whole throws there, and some weapons as much as
/// fits, from all their rounds.
LoadedAmmo Distribute(const LoadedAmmo& rounds, const CWeapon& weapon, bool fillsMagazine) {
    const int total = rounds.m_nClip + rounds.m_nReserve;
    int clip = fillsMagazine ? total : rounds.m_nClip;
    // The max guards the remainder against a cost of zero per throw. With 2 and 9 rounds, a cost
    // of 3 and room for 6, the total is 11, whole throws make 9, the magazine takes 6 and the
    // reserve gets the other 5, or its maximum if that is less.
    if (IsThrowableSlot(*weapon.m_pRecord)) clip = total - total % std::max(weapon.GetAmmoPerShot(), 1);
    clip = std::min(clip, weapon.GetMaxClip());
    return {static_cast<std::int16_t>(clip),
            static_cast<std::int16_t>(std::min(total - clip, weapon.GetMaxReserveAmmo()))};
}

void Load(CWeapon& weapon, const LoadedAmmo& rounds) {
    // Both counts are written directly, so the clamp has to follow them.
    weapon.m_nClip = rounds.m_nClip;
    weapon.m_nReserve = rounds.m_nReserve;
    weapon.ClampAmmo();
}

int GetReportOption(const WeaponBute& linked) {
    switch (linked.LinkWeaponIndex[3]) {
        case kLinkOfSpecialWeapon: return 2;
        case kSelfLoadingLink: return 3;
        default: return 1;
    }
}

void ChangeToLink(CPlayerObj& player, int slot, CWeapon& linked, bool& ack) {
    // Stays bound to the old weapon after m_pWeapon is set to the linked one below; OnLinkWeapon
    // needs both.
    CWeapon& weapon = *player.m_pWeapon;
    const WeaponBute& record = *linked.m_pRecord;
    if (record.LinkWeaponIndex[1] == -1) return;
    TakeOverOwner(player, weapon, linked);
    const LoadedAmmo rounds = linked.TakeOverLinkedAmmo(weapon, &player);
    // Up to here he still holds the old weapon, and a return leaves ack as the caller set it. A
    // throwing weapon that can't pay for one throw isn't taken in hand.
    if (IsThrowableSlot(record) && rounds.m_nClip + rounds.m_nReserve < record.ShotMinusAmmo) return;

    player.SendJumaChangeWeapon(linked.m_nWeaponId);
    g_pServer->SetPosition(weapon.m_hWorldObject, kInvalidVector);
    player.m_pWeapon = &linked;
    Load(linked, Distribute(rounds, linked, weapon.m_pRecord->LinkWeaponFlag));
    player.OnLinkWeapon(weapon, linked, ack);
    // The slot has to hold the new handle before it is selected and reported, since the report
    // reads the slots.
    PutIntoSlot(player, slot, linked.m_nHandle);
    TakeInHand(player, slot);
    player.SendWeaponSlotInfoToClient(GetReportOption(record));
    player.SendAIShotInfo();
}

// ---- By the game

CWeapon* FindForcedLink(const CWeapon& weapon) {
    const WeaponBute* const record = weapon.m_pRecord;
    // The ability kAbilityLinkedByMap excludes the mode's link: if there is no weapon for this
    // game type and map, the answer is null and not the mode's weapon.
    if (!ContainsByte10(record->VVIPBuffFlag, kAbilityLinkedByMap)) return weapon.GetModeLinkedWeapon();
    const int id = GetAIModeLinkWeaponForBuff(record, GetGameType(), GetRoomInfo()->nMapKind, kAbilityLinkedByMap);
    return id != -1 ? weapon.GetFlagLinkedWeapon(kAbilityLinkedByMap) : nullptr;
}

/// The weapon comes into one slot, and then he selects one.
void ChangeTo(CPlayerObj& player, CWeapon& weapon, int slot, int selectedSlot) {
    Refill(player, weapon);
    PutIntoSlot(player, slot, weapon.m_nHandle);
    TakeInHand(player, selectedSlot);
    player.SendWeapons(1);
}

}  // namespace

bool CPlayerObj::OnReqLinkWeapon(const GAMEPROTO_CS_REQ_LINKWEAPON& request) {
    bool ack = false;
    if (CWeapon* const linked = FindRequestedLink(*this, request)) ChangeToLink(*this, request.m_nSlot, *linked, ack);
    return ack;
}

void CPlayerObj::OnReqForceChangeWeapon(const GAMEPROTO_CS_REQ_FORCECHANGEWEAPON& request) {
    const CWeapon* const weapon = GetWeaponInHand(*this);
    if (!weapon || request.m_nForceValue == -1 || request.m_nSlot >= kWeaponSlots) return;
    CWeapon* const linked = FindForcedLink(*weapon);
    if (linked && linked->m_pRecord) ChangeTo(*this, *linked, request.m_nSlot, request.m_nSlot);
}

void CPlayerObj::OnReqSubLinkChangeWeapon(const GAMEPROTO_CS_REQ_SUBLINKWEAPON& request) {
    const CWeapon* const weapon = GetWeaponInHand(*this);
    if (!weapon || request.m_nSlot >= kWeaponSlots || request.m_nOldSlot >= kWeaponSlots) return;
    CWeapon* const linked = weapon->GetChargeLinkWeapon();
    if (!linked || !linked->m_pRecord) return;
    linked->TakeOverLinkedAmmo(*weapon, this);
    // The charged weapon goes into the old slot while the requested one is selected: with an old
    // slot of 0 and a new one of 1, slot 0 gets the weapon and slot 1 comes into hand.
    ChangeTo(*this, *linked, request.m_nOldSlot, request.m_nSlot);
}

bool CPlayerObj::IsCurrentWeaponSpecial() {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    return weapon && weapon->LinkWeaponIndex[3] == kLinkOfSpecialWeapon && weapon->MountedWeaponType;
}

// False when there is nothing to restore, and then nothing has changed. Otherwise the linked
// weapon replaces the special one in the same slot before that slot is selected again.
bool CPlayerObj::RestoreSlotWeapon() {
    CWeapon* const linked = IsCurrentWeaponSpecial() ? m_pWeapon->GetLinkWeapon() : nullptr;
    if (!linked) return false;
    const int slot = m_nCurrentWeaponSlot;
    PutIntoSlot(*this, slot, linked->m_nHandle);
    SendJumaChangeWeapon(linked->m_nWeaponId);
    SetCurrentWeapon(slot, kNewWeapon);
    SendWeaponSlotInfoToClient(0);
    SendAIShotInfo();
    SendAckLinkWeapon(true);
    return true;
}

void CPlayerObj::SendAckLinkWeapon(bool ack) {
    SendToClient(Pack(MSG_SC_ACK_LINKWEAPON, GAMEPROTO_SC_ACK_LINKWEAPON{.m_bAck = ack}), m_hClient);
}

void CPlayerObj::SendAckForceChangeWeapon() { SendToClient(Pack(MSG_SC_ACK_FORCECHANGEWEAPON), m_hClient); }

void CPlayerObj::SendAckSubLinkChangeWeapon() { SendToClient(Pack(MSG_SC_ACK_SUBLINKCHANGEWEAPON), m_hClient); }

void CPlayerObj::SendJumaChangeWeapon(std::uint16_t weaponId) {
    // No client is given as receiver, so the notice itself has to name the player.
    SendToClient(Pack(MSG_SC_JUMA_CHANGEWEAPON,
                      GAMEPROTO_SC_JUMA_WEAPONCHANGE{.m_nPlayer = tCharacterIndex, .m_nWeaponId = weaponId}),
                 {});
}
