// A player drops a weapon, or takes one that lies in the world.

#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "equipment/weapon_item.h"
#include "modes/team/spy.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "player/sub_zones.h"
#include "protocol/weapon.h"
#include "rules/ep_mgr.h"
#include "rules/player_records.h"
#include "rules/round_end_bomb.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"

namespace {

constexpr float kNeverCharged = 99999;  // seconds
constexpr float kFullGhostGauge = 200;

// ---- Dropping

void RememberGuns(CPlayerObj& player) {
    const auto remember = [&](int slot, std::uint16_t& weaponId) {
        if (const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot))) weaponId = weapon->m_nWeaponId;
    };
    remember(kTargetSlotPrimary, player.m_nLastPrimaryId);
    remember(kTargetSlotSecondary, player.m_nLastSecondaryId);
}

/// Drops more than his client was ever told of.
bool HasTooMuch(CPlayerObj& player, int slot, const CWeapon& weapon) {
    if (slot == kTargetSlotBomb || KeepsBags(player)) return false;
    if (player.m_nLastPrimaryId == kNoWeapon && player.m_nLastSecondaryId == kNoWeapon) {
        RememberGuns(player);
        return false;
    }
    const fullbagInfo_t& record = player.m_FullbagInfo;
    return (record.m_bFired || record.m_bDropped) &&
           !IsOneOf(weapon.m_nWeaponId, player.m_nLastPrimaryId, player.m_nLastSecondaryId) &&
           HackFullbag::CheckBag(&player);
}

/// Weapons that a player only has for a while, or that his kind can't do without.
bool IsBoundTo(const CPlayerObj& player, const CWeapon& weapon) {
    if (GetGameType() == kGameTypeNano3 && weapon.m_nWeaponId == GetRoomInfo()->tNano.nHeroWeapon) return true;
    if (IsAIGameType(GetGameType()) && IsMountedWeaponIndex(weapon.m_nWeaponId)) return true;
    if (player.m_bImmortal && &weapon == player.m_pWeapon) return true;  // he has no other one
    return IsOneOf(weapon.m_nHandle, player.m_nBossSkillWeapon, player.m_LevelWeapon.m_nWeapon, player.m_nSpecialWeapon,
                   player.m_SavedWeapon.m_nModeWeapon);
}

/// The client may have shot since the server last heard of it, also with the weapon's second part.
void TakeClipFromClient(CPlayerObj& player, CWeapon& dropped, int clip) {
    CWeapon* const part = player.m_bAltWeapon ? dropped.GetSecondPart() : nullptr;
    CWeapon& weapon = part && part == player.m_pAltWeapon ? *part : dropped;
    if (clip <= weapon.m_nReloadClip) {  // which the drop ends: for the client nothing has been loaded yet
        weapon.CancelReload();
        HackAnim::CancelReload(&player, weapon.m_nHandle);
    }
    if (weapon.m_nClip > clip) weapon.ConsumeAmmo(weapon.m_nClip - clip);
}

/// What comes into the slot then may charge its shots, or give the player a sprint.
void RestartAbilities(CPlayerObj& player, int slot) {
    const CWeapon* const weapon = GetWeapon(player.GetWeaponSlotItem(slot));
    if (!weapon || !weapon->m_pRecord) return;
    if (IsPlainChargeShotWeapon(weapon->m_pRecord)) {
        player.m_bChargeReady = false;
        player.m_fChargeTime = kNeverCharged;
    }
    if (ContainsByte10(weapon->m_pRecord->VVIPBuffFlag, kAbilitySprint)) {
        player.m_bSprint = false;
        player.m_fSprintTime = 0;
    }
}

// ---- Picking up

bool Touch(const CPlayerObj& player, const CWeapon& weapon) {
    auto* const item = FindObject<CWeaponItem>(weapon.m_hWorldObject);
    return item && item->TouchNotify(player.m_hObject);
}

/// The round hangs on it: nobody fetches it from where others wait for him. The client may have run on meanwhile.
bool IsNearBomb(CPlayerObj& player, const CWeapon& bomb) {
    constexpr float kReach = 1000;  // over the ground
    return HorizontalDistance(player.GetPosition(), bomb.m_vDropPosition) <= kReach;
}

void TakeBomb(CPlayerObj& player, const CWeapon& bomb) {
    const bool wasCarriedToDeath = bomb.m_bDeathDrop;
    const bool isForAll = GetGameType() == kGameTypeTagging;
    if (!g_pRoundMgr || (!isForAll && GetTeamOfSlotIndex(player.tCharacterIndex) != GetRoomInfo()->nBombTeam)) return;
    if (!IsNearBomb(player, bomb) || !Touch(player, bomb) || !GetOwnWeapon(player, bomb.m_nHandle)) return;
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    CEPMgr* const book = GetRoundRecordBlock();
    if (wasCarriedToDeath && !isForAll && user && book) book->CalcEventEP(user->nUserNumber, kEPC4PickUp);
    SendBombCarrier(player.tCharacterIndex);
}

/// The gauge of a ghost match goes with the weapon. That of the player's own stays with his second one.
void TakeGhostGauge(CPlayerObj& player, const CWeapon& weapon) {
    const auto isFull = [](int state, float gauge) { return state >= kFullGhostState && gauge >= kFullGhostGauge; };
    GhostGauge& gauge = player.m_GhostGauge;
    CWeapon* const secondary = GetWeapon(player.GetWeaponSlotItem(kTargetSlotSecondary));
    const bool isPrimary = weapon.m_pRecord->TargetSlot == kTargetSlotPrimary;
    if (isPrimary && secondary && isFull(gauge.m_nState, gauge.m_fValue)) {
        secondary->m_nGhostState = gauge.m_nState;
        secondary->m_fGhostGauge = gauge.m_fValue;
    }
    if (!isFull(weapon.m_nGhostState, weapon.m_fGhostGauge)) return;
    gauge.m_fValue = weapon.m_fGhostGauge;
    gauge.m_nState = weapon.m_nGhostState;
    player.SendGhostGauge(false);
}

void TakeWeapon(CPlayerObj& player, const CWeapon& weapon) {
    const bool isTaken = Touch(player, weapon);
    RememberGuns(player);
    // It may have come to him by itself, when he ran over it.
    if (!GetOwnWeapon(player, weapon.m_nHandle)) return;
    const int slot = weapon.m_pRecord->TargetSlot;
    if (IsAIGameType(GetGameType()) && GetRoomInfo()->nWeaponMode == kRoomNoGuns &&
        IsOneOf(slot, kTargetSlotPrimary, kTargetSlotSecondary))
        player.m_anPickedWeapon[slot] = weapon.m_nWeaponId;
    if (isTaken && IsGhostGameType(GetGameType())) TakeGhostGauge(player, weapon);
}

/// Whether weapons of this match are for him at all.
bool MayTakeGuns(const CPlayerObj& player) {
    if (GetGameType() == kGameTypeGhostMatch && GetTeamOfSlotIndex(player.tCharacterIndex) == kKnifeTeam) return false;
    return !(IsGhostMatchVariant12() && player.m_bFuryGhost);
}

/// Answers the id of the weapon that the client is told, kNoWeapon when there is none.
std::uint16_t PickUp(CPlayerObj& player, const GAMEPROTO_CS_PICKUPWEAPONREQ& request) {
    CWeapon* const weapon = GetWeapon(request.m_nWeaponHandle);
    if (!weapon) return kNoWeapon;
    if (!weapon->m_pRecord) {
        HackFullbag::CheckPickUp(&player, request.m_nWeaponHandle);
        return kNoWeapon;
    }
    const std::uint16_t weaponId = weapon->m_nWeaponId;
    if (!IsSpyMatch()) PrintLogMsg(kLogWeaponPickedUp, player.tCharacterIndex, weaponId);
    if (IsWaveGameType(GetGameType()) && player.m_bImmortal) return weaponId;

    const int slot = weapon->m_pRecord->TargetSlot;
    TechCardHook_OnPickUpWeapon(&player, slot);
    player.m_EditHackInfo.m_vClientPos = request.m_vPosition;
    if (weapon->m_bDropped && !weapon->m_bDropValid) weapon->m_vDropPosition = request.m_vWeaponPosition;
    if (slot == kTargetSlotBomb) {
        TakeBomb(player, *weapon);
    } else {
        if (!MayTakeGuns(player)) return weaponId;
        TakeWeapon(player, *weapon);
    }
    HackFullbag::CheckPickUp(&player, request.m_nWeaponHandle);
    if (GetOwnWeapon(player, request.m_nWeaponHandle)) player.AddPickedWeapon(weaponId);
    return weaponId;
}

}  // namespace

void CPlayerObj::OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request) {
    const int slot = request.m_nSlot;
    CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot));
    if (!m_bAlive || !weapon || weapon->m_nHandle == m_nCharacterWeapon) return;
    if (HasTooMuch(*this, slot, *weapon) || IsBoundTo(*this, *weapon)) return;
    TakeClipFromClient(*this, *weapon, request.m_nClip);
    if (!IsOneOf(slot, kTargetSlotPrimary, kTargetSlotSecondary, kTargetSlotBomb) || !DropWeapon(slot)) return;

    SetupWeaponSlots(false);
    RestartAbilities(*this, slot);
    UpdatePlayerSubZoneState(this);
    SendWeapons();
    if (slot != kTargetSlotBomb) HackFullbag::MarkDropped(this);
    if (BagSlot* const bagSlot = GetWornBagSlot(slot)) {
        bagSlot->m_nWeapon = kNoWeapon;
        bagSlot->m_bCreate = false;
    }
}

void CPlayerObj::OnPickUpWeaponReq(const GAMEPROTO_CS_PICKUPWEAPONREQ& request) {
    SendCompletePickWeapon(PickUp(*this, request));
}

void CPlayerObj::SendCompletePickWeapon(std::uint16_t weaponId) {
    SendAckFireChargeShot(weaponId);
    SendToClient(Pack(MSG_SC_COMPLETE_PICK_WEAPON), m_hClient);
}
