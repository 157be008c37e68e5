// What a character does with the weapons that it has: reload, drop, lose them at death, switch their modes.

#include "character/death_steps.h"
#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "player/player_obj.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

namespace {

// ---- The gauge of a ghost match goes with the weapon

/// Two full weapons share one gauge: it stays with the player until both are gone.
bool TakesGauge(CCharacter& dropper, const CWeapon& weapon, bool& leavesNone) {
    // A secondary takes the gauge only when there is no primary. A primary takes it in any case,
    // but empties the player's only if no full secondary remains. So dropping a primary beside a
    // full secondary leaves the gauge with both. Without a record the slot is -1 and nothing is
    // taken.
    const int targetSlot = weapon.m_pRecord ? weapon.m_pRecord->TargetSlot : -1;
    if (targetSlot == kTargetSlotSecondary) {
        leavesNone = true;
        return dropper.GetWeaponSlotItem(kTargetSlotPrimary) == kNoWeapon;
    }
    const CWeapon* const secondary = GetWeapon(dropper.GetWeaponSlotItem(kTargetSlotSecondary));
    leavesNone = !secondary || secondary->m_nGhostState < kFullGhostState;
    return targetSlot == kTargetSlotPrimary;
}

void PassGaugeOn(CCharacter& dropper, CWeapon& weapon) {
    auto* const player = dynamic_cast<CPlayerObj*>(&dropper);
    bool leavesNone = false;
    // Only a player with a full gauge in a ghost match has something to pass on. The state is
    // checked here, before the slots are.
    if (!player || !IsGhostGameType(GetGameType()) || player->m_GhostGauge.m_nState < kFullGhostState) return;
    if (!TakesGauge(dropper, weapon, leavesNone)) return;
    // Copied before the reset below, which would otherwise wipe the values to be passed on.
    weapon.m_nGhostState = player->m_GhostGauge.m_nState;
    weapon.m_fGhostGauge = player->m_GhostGauge.m_fValue;
    if (leavesNone) player->ResetGhostGauge();
    SendToClient(
        Pack(MSG_SC_DRAW_DROPWEAPON_POS, GAMEPROTO_SC_DRAW_DROPWEAPON_POS{.m_nPlayer = dropper.tCharacterIndex,
                                                                          .m_nWeaponHandle = weapon.m_nHandle}),
        {});
}

/// Only a hero has this weapon, and he keeps it. Without the match's settings nobody drops anything.
bool IsKeptInNano3(const CWeapon* weapon) {
    // A missing table keeps every weapon, whereas a table without a first row keeps none. An empty
    // handle gives a null weapon and isn't kept either.
    if (GetGameType() != kGameTypeNano3) return false;
    const HostTable* const settings = g_pServer->GetHostTable(kNano3SettingsTable);
    const HostRow row = settings ? settings->GetRowAt(0) : HostRow{};
    return !settings || (row && weapon && weapon->m_nWeaponId == row.Int("hero_weapon"));
}

// ---- The weapons at death

enum class Fate { Stays, Disappears, Falls };

Fate GetFate(const CWeapon& weapon) {
    // Comes before the modes, so the weapon of immortality never falls, whatever the room allows.
    if (weapon.m_nWeaponId == kImmortalWeapon) return Fate::Disappears;
    switch (GetGameType()) {
        case kGameTypeLimitedWeapons: {
            const MapBute* const map = GetMapBute(GetCurrentMapIndex());
            if (!map) return Fate::Stays;
            return map->MapRuleType == kMapRuleNoPrimary ? Fate::Falls : Fate::Disappears;
        }
        case kGameTypeBigHead:
        case kGameTypeDeathMatch: return GetRoomInfo()->nDropMode == 2 ? Fate::Falls : Fate::Disappears;
        case kGameTypeOneWay: return GetRoomInfo()->nDropMode == 1 ? Fate::Falls : Fate::Disappears;
        default: return Fate::Disappears;
    }
}

/// Two modes let weapons fall without asking what they are.
bool BreaksAtDeath(const CWeapon& weapon) {
    return weapon.m_pRecord && weapon.m_pRecord->IsDroppedWhenDie == 0 &&
           !IsOneOf(GetGameType(), kGameTypeLimitedWeapons, kGameTypeBigHead);
}

// ---- A weapon of a special character type leaves another one behind

struct Rounds {
    int m_nClip = 0;
    int m_nReserve = 0;
};

/// What doesn't fit into the new magazine lies beside it. The owner's items don't count.
Rounds TakeOver(const CWeapon& old, int magazine) {
    const int clip = old.m_nClip - old.m_nBonusClip;
    const int reserve = old.m_nReserve - old.m_nBonusReserve;
    if (clip <= magazine) return {clip, reserve};
    return {magazine, reserve + clip - magazine};
}

}  // namespace

// The dropper is noted before the weapon leaves the hand. A bomb gets a place that is searched
// for, anything else the character's own position.
void DropAtFeet(CCharacter& character, CWeapon& weapon) {
    weapon.m_nDropper = character.tCharacterIndex;
    const bool isBomb = weapon.m_pRecord && weapon.m_pRecord->WeaponClass == kWeaponClassBomb;
    const LTVector place = isBomb ? FindPlaceForBomb(character, weapon) : character.GetPosition();
    weapon.Drop(place, character.m_rRotation, true, false);
}

// Does nothing for characters who aren't players.
void ArmFireBan(CCharacter& character) {
    if (auto* const player = dynamic_cast<CPlayerObj*>(&character)) HackAnim::SetFireBanTime(player, 0, 0);
}

bool IsThrowableSlot(const WeaponBute& weapon) { return IsThrowableSlot(weapon.TargetSlot); }

// True also when there is no weapon in hand, false when the weapon has no record or can't be
// loaded. Throwables need a round in reserve; in the modes against monsters every slot may reload.
bool CCharacter::OnReload() {
    CWeapon* const weapon = GetActiveWeapon();
    if (!weapon) return true;
    const WeaponBute* const record = weapon->m_pRecord;
    if (!record) return false;
    const bool isLoadable = IsOneOf(record->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary, kTargetSlotBomb) ||
                            (IsThrowableSlot(*record) && weapon->HasReserveAmmoForShot());
    if (!isLoadable && !IsAIGameType(GetGameType())) return false;
    weapon->Reload();
    return true;
}

// False means refused: the weapon is lent, the character hangs on a rope or the mode keeps the
// weapon. True doesn't prove that something fell, since an empty slot or one that can't be dropped
// returns it too.
bool CCharacter::DropWeapon(int slot) {
    if (m_bLentWeapon || m_bOnRappel) return false;
    const bool isDroppable = IsOneOf(slot, kTargetSlotPrimary, kTargetSlotSecondary) ||
                             (slot == kTargetSlotBomb && !IsAIGameType(GetGameType()));
    if (isDroppable) {
        const std::uint16_t handle = GetWeaponSlotItem(slot);
        CWeapon* const weapon = GetWeapon(handle);
        if (IsKeptInNano3(weapon)) return false;
        // Looks at the slots up to and including melee. At least one must be filled, or nothing is
        // dropped.
        const auto guns = std::span(SlotsInUse(*this)).first(kTargetSlotMelee + 1);
        const bool hasHandWeapon = std::ranges::any_of(guns, [](std::uint16_t gun) { return gun != kNoWeapon; });
        if (handle != kNoWeapon && hasHandWeapon) {
            // The next slot is chosen while the old one is still filled; only then is it emptied
            // and the switch made. A handle whose weapon no longer exists is cleared the same way,
            // just without a drop.
            const int next = GetNextSlot(*this, slot);
            if (weapon) {
                DropAtFeet(*this, *weapon);
                PassGaugeOn(*this, *weapon);
            }
            SetWeaponSlotItem(slot, kNoWeapon);
            SetCurrentWeapon(next, {});
            ArmFireBan(*this);
        }
    }
    // Runs even if nothing was dropped, but not after a refusal.
    TechCardHook_OnWeaponSlotSelect(this, slot);
    return true;
}

void CCharacter::DropPrimaryWeapon() {
    // The slot is emptied first, so that setting the current slot again finds the weapon gone.
    // Only then does the lost weapon fall, through the handle kept here.
    const WeaponPlace lost = std::exchange(SlotsInUse(*this)[kTargetSlotPrimary], kNoWeapon);
    if (lost != kNoWeapon) SetCurrentWeapon(m_nCurrentWeaponSlot, {.m_bResetModes = true});
    if (CWeapon* const weapon = GetWeapon(lost)) {
        // A weapon that its record keeps from falling may leave a replacement; if the conditions
        // for that aren't met, nothing lies on the ground.
        if (weapon->m_pRecord && weapon->m_pRecord->IsDroppedWhenDie == 0)
            VVIPReplaceDropWeapon(*weapon);
        else
            DropAtFeet(*this, *weapon);
    }
    // Follows even when there was no primary to lose.
    ReleaseSecondaryAtDeath();
}

void CCharacter::ReleaseSecondaryAtDeath() {
    WeaponPlace& slot = SlotsInUse(*this)[kTargetSlotSecondary];
    CWeapon* weapon = GetWeapon(slot);
    // A handle without a weapon counts as disappearing, so the slot gets cleared. Past the branch
    // for Disappears the weapon therefore can't be null.
    const Fate fate = weapon ? GetFate(*weapon) : Fate::Disappears;
    if (slot == kNoWeapon || fate == Fate::Stays) return;

    const WeaponPlace lost = std::exchange(slot, kNoWeapon);
    if (fate == Fate::Disappears) {
        // The gauge goes with the weapon, so that no full one stays behind on an object that has
        // left its slot.
        if (weapon && IsGhostGameType(GetGameType())) weapon->m_nGhostState = 0, weapon->m_fGhostGauge = 0;
        return;
    }
    SetCurrentWeapon(m_nCurrentWeaponSlot, {.m_bResetModes = true});
    if (BreaksAtDeath(*weapon)) return;
    const auto* const player = dynamic_cast<const CPlayerObj*>(this);
    // The pistol of a special character never falls itself: the weapon from the player's bag takes
    // its place. If there is none, nothing falls.
    if (player && weapon->m_pRecord && weapon->m_pRecord->SubType == kCharacterPistol)
        weapon = GetWeapon(player->m_nBagWeapon);
    if (weapon) DropAtFeet(*this, *weapon);
}

void CCharacter::VVIPReplaceDropWeapon(CWeapon& dropped) {
    const WeaponBute* const record = dropped.m_pRecord;
    // An index of -1 means that the weapon leaves nothing behind. The checks of record, room and
    // mode come before CreateWeapon(), so no weapon is created in vain.
    if (!record || !ContainsByte10(record->VVIPBuffFlag, kAbilityAny) || record->VVIPWeaponDropIndex == -1) return;
    if (!GetRoomInfo()->bVVIP || GetGameType() != kGameTypeTeamMatch) return;
    CWeapon* const replacement =
        GetWeapon(CreateWeapon(static_cast<std::uint16_t>(record->VVIPWeaponDropIndex), tCharacterIndex));
    if (!replacement) return;

    // Must precede TakeOver(), which subtracts the bonus rounds noted on the weapon.
    dropped.RecordOwnerBonusWithLinked(false);
    const int magazine = replacement->GetMaxClip();
    const Rounds rounds = TakeOver(dropped, magazine);
    PrintLog(PrintLevel::Information,
             "##VVIPReplaceDropWeapon() Usn:%u, Case%d : NewM(%d) NewT(%d), A(%d), B(%d), C(%d), D(%d)",
             GetUserNumberOfCharacter(this), 0, rounds.m_nClip, rounds.m_nReserve,
             dropped.m_nClip - dropped.m_nBonusClip, dropped.m_nReserve - dropped.m_nBonusReserve, magazine,
             replacement->GetMaxReserveAmmo());
    replacement->SetClipAmmo(rounds.m_nClip);
    // The base and the current reserve get the same value, so the rounds taken over become the
    // replacement's own. It goes straight to the ground without passing through a slot.
    replacement->m_nBaseReserve = static_cast<std::int16_t>(rounds.m_nReserve);
    replacement->SetReserveAmmo(rounds.m_nReserve);
    DropAtFeet(*this, *replacement);
}

bool CCharacter::HasVVIPBuff(const WeaponBute* weapon) {
    if (!weapon || !IsPlayingPerson()) return false;
    // A weapon of this subtype is judged by the flag of the one in hand. If that has no record,
    // its own flag counts.
    if (weapon->SubType == kSharedBuffWeapon) {
        const CWeapon* const inHand = GetWeapon(GetWeaponSlotItem(m_nCurrentWeaponSlot));
        if (inHand && inHand->m_pRecord) weapon = inHand->m_pRecord;
    }
    return IsVVIPFlagAllowed(weapon->VVIPBuffFlag, kAbilityEnergySteal, GetGameType());
}

/// Rounds of another kind. Grenades of a launcher below the barrel are none.
void CCharacter::ChangeSpecialBullet(std::uint8_t request) {
    const WeaponBute* const record = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    const WeaponBute* const bullet = record ? GetWeaponBute(record->SubWeaponIndex) : nullptr;
    const bool hasLauncher = record && record->WeaponClass == kWeaponClassRifle && record->SubType == kGrenadeRifle;
    // A bullet record exists only if the weapon in hand has one, so m_pWeapon can't be null here.
    // The answer below goes out even when the change is refused.
    if (bullet && bullet->WeaponClass <= kWeaponClassMachineGun && !hasLauncher)
        m_pWeapon->m_bSpecialBullet = !m_pWeapon->m_bSpecialBullet;
    else if (const UserInfo* const user = GetUserInfoSlot(tCharacterIndex))
        PrintLog(PrintLevel::Information, "Invalid ChangeSpecialBullet SubWeaponIndex! USN:%u", user->nUserNumber);
    SendToClient(Pack(MSG_SC_ACK_CHANGEBULLET,
                      GAMEPROTO_SC_ACK_CHANGEBULLET{.m_bOn = request != 0, .m_nPlayer = tCharacterIndex}),
                 {});
}

void CCharacter::ChangeDualMag(std::uint8_t request) {
    if (m_pWeapon) m_pWeapon->m_bDualMag = !m_pWeapon->m_bDualMag;
    SendToClient(Pack(MSG_SC_ACK_CHANGEDUALMAG,
                      GAMEPROTO_SC_ACK_CHANGEDUALMAG{.m_bOn = request != 0, .m_nPlayer = tCharacterIndex}),
                 {});
}
