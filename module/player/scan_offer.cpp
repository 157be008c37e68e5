// Whether the weapon that has killed a player is offered to him: he may scan it and carry it in a bag of his own.

#include "character/character_mgr.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/arcade/big_head.h"
#include "player/bag_steps.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

namespace {

// In the modes ruled out here no weapon is offered, and OfferKillerWeaponForScan leaves before it
// touches the bags.
bool IsScanGameType(int type) {
    return !IsTransformationGameType(type) && !IsAIGameType(type) && !IsWaveGameType(type) &&
           !IsOneOf(type, kGameTypeVazu6, kGameTypeWeaponMaster);
}

bool IsBot(const CCharacter* killer) {
    return killer && (IsObjectOfClass("AIServerObject_Bot", killer->m_hObject) ||
                      IsObjectOfClass("AIServerObject_Squad_Bot", killer->m_hObject));
}

/// Can the knife of that bag turn into the weapon?
bool TurnsInto(CPlayerObj& player, const WeaponBag& bag, std::uint16_t weaponId) {
    const std::uint16_t knife = bag.anWeapon[kTargetSlotMelee];
    const WeaponBute* const record = GetWeaponBute(knife);
    return record && player.HasItemFlag(kAbilityRandomWeapon, knife) &&
           std::ranges::find(record->RandomSelectWeaponIndex, weaponId) != record->RandomSelectWeaponIndex.end();
}

/// The weapon, or the main one that it belongs to, if somebody has brought it along; kNoWeapon otherwise.
std::uint16_t FindOffer(CPlayerObj& player, const CCharacter* killer, const WeaponBute& weapon) {
    // A bot has no bags to search, so its weapon is offered as it is.
    if (IsBot(killer)) return weapon.WeaponId;
    // Tries the bags of all users in the room in the order of their slots and stops at the first
    // one that fits.
    const auto forAnyBag = [](const auto& fits) {
        for (int slot = 0; slot < kMaxPlayers; ++slot)
            if (const UserInfo& user = *GetUserInfoSlot(slot); user.bInUse && std::ranges::any_of(user.tBag, fits))
                return true;
        return false;
    };
    // These weapons are offered under their own number, so they have to be found before the search
    // below, which may turn a weapon into its main one.
    if (forAnyBag([&](const WeaponBag& bag) {
            return IsInReplacementTable(weapon.WeaponId) || TurnsInto(player, bag, weapon.WeaponId);
        }))
        return weapon.WeaponId;

    std::uint16_t offer = kNoWeapon;
    // The answer comes through offer, not through the return value. If the killing weapon belongs
    // to a main weapon and only the main one lies in a bag, the main one is offered; if both are
    // there, the one found first wins.
    forAnyBag([&](const WeaponBag& bag) {
        return std::ranges::any_of(bag.anWeapon, [&](std::uint16_t weaponId) {
            const bool fits =
                weaponId != kNoWeapon && (weaponId == weapon.WeaponId || weaponId == weapon.MainWeaponIndex);
            if (fits) offer = weaponId;
            return fits;
        });
    });
    return offer;
}

void Offer(UserInfo& user, std::uint16_t weaponId, const CCharacter* killer) {
    user.nScanWeapon = weaponId;
    // Emptied first, so that nothing of an earlier offer stays when there is no killer or the copy
    // can't be made.
    user.anScanWeaponState = {};
    user.bScanOffered = true;
    if (!killer) return;
    const WeaponPlace copy(CreateWeapon(weaponId, killer->tCharacterIndex));  // only to see what the killer has on it
    if (const CWeapon* const weapon = GetWeapon(copy)) user.anScanWeaponState = weapon->m_anLoadout;
}

}  // namespace

void RestoreScannedBag(UserInfo& user) {
    // The exchange makes sure that a backup is used once; a second call without a new scan does
    // nothing.
    if (!std::exchange(user.tBagBackup.bValid, false)) return;
    const BagBackup& backup = user.tBagBackup;
    if (backup.nBag < 0 || backup.nBag >= kBagCount) return;
    WeaponBag& bag = user.tBag[backup.nBag];
    // The whole bag is overwritten below, including its counter. If the backup says 40 and the bag
    // now says 55, it must go on with 55.
    const std::uint32_t shots = bag.nShotCount;  // those since then count, too
    bag = backup.tBag;
    bag.nShotCount = shots;
    auto& states = user.tWeaponState[backup.nBag];
    // The parts come back only for a slot that has a weapon state, just as they were saved.
    if (backup.nSlot >= 0 && backup.nSlot < static_cast<int>(states.size()))
        states[backup.nSlot].tParts = backup.tParts;
}

bool CPlayerObj::OfferKillerWeaponForScan(CCharacter* killer, const WeaponBute* weapon) {
    if (!IsScanGameType(GetGameType()) || m_bFuryGhost) return false;
    // Notes the time of death in the ways out that call it, whether or not a weapon is offered in
    // the end.
    const auto stamp = [this] { m_ScannedWeapon.m_nDeathTime = g_pServer->Milliseconds(); };
    UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    if (!user || !user->bInUse) {
        stamp();
        return false;
    }
    // Comes before the checks for ghosts and for killing oneself, so that the borrowed weapon
    // leaves the bag after those deaths too. It must also come before a new offer, whose state a
    // later backup will use.
    RestoreScannedBag(*user);
    const bool isGhost = GetGameType() == kGameTypeGhostMatch && user->nTeam == GetRoomInfo()->nHiddenTeam;
    if (isGhost || killer == this || IsTeamInShowTime(this)) return false;
    stamp();
    const std::uint16_t offer = weapon ? FindOffer(*this, killer, *weapon) : kNoWeapon;
    if (offer == kNoWeapon) return false;
    Offer(*user, offer, killer);
    return true;
}
