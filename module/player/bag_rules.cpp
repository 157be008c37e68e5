// Which weapons of a bag a player may carry in this match.

#include "player/bag_rules.h"

#include "character/lookups.h"
#include "data/host_tables.h"
#include "data/map_rule_types.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"

namespace {

// Counts two kinds: in a ghost match whoever is on the room's hidden team, and in any ghost game
// type a player whose m_bFuryGhost is set.
bool IsGhost(const CPlayerObj& player, const UserInfo& user) {
    return (GetGameType() == kGameTypeGhostMatch && user.nTeam == GetRoomInfo()->nHiddenTeam) ||
           (IsGhostGameType(GetGameType()) && player.m_bFuryGhost);
}

// One true case is enough. The map flag leaves the tutorial out, so the flag alone takes no guns
// away there.
bool HasMeleeOnly(const CPlayerObj& player, const UserInfo& user) {
    const int gameType = GetGameType();
    return IsGhost(player, user) || gameType == kGameTypeZeda4 ||
           (IsTransformationGameType(gameType) && player.m_bNano) ||
           (IsCurrentMapFlagSet() && gameType != kGameTypeTutorial);
}

bool FitsWeaponMap(const WeaponBute& weapon) {
    const bool hasZoom = !(weapon.GunAttributes[kZoomFlags] & WeaponFlag::NoZoom);
    // A primary weapon of the sniper class with NoZoom passes IsForWeaponMap on a kMapRuleSnipers
    // map and still fails here. The zoom counts for nothing in other slots or under other rules.
    return IsForWeaponMap(weapon) &&
           (hasZoom || weapon.TargetSlot != kTargetSlotPrimary || GetMapRuleType() != kMapRuleSnipers);
}

bool FitsThrowOption(const CPlayerObj& player, const WeaponBute& weapon) {
    // In transformation modes the throw option binds only those who aren't m_bNano, and only while
    // the host has USE_THROWOPTION_NANO on.
    if (IsTransformationGameType(GetGameType()) && (player.m_bNano || !IsHostOptionOn("USE_THROWOPTION_NANO")))
        return true;
    return player.CanUseThrowOption(weapon);
}

/// The last two places are for further grenades.
bool HasAllPlaces(int gameType) { return HasTrait(gameType, kHasAllBagPlaces); }

}  // namespace

bool IsForWeaponMap(const WeaponBute& weapon) {
    const int slot = weapon.TargetSlot;
    // Comes before the map's rule, so these slots are refused even under the default case. The
    // range relies on the order of the slot constants.
    if (slot >= kTargetSlotThrowable1 && slot <= kTargetSlotBomb) return false;
    const bool isPrimary = slot == kTargetSlotPrimary, isSecondary = slot == kTargetSlotSecondary;
    switch (GetMapRuleType()) {
        case kMapRuleNoGuns: return !isPrimary && !isSecondary;
        case kMapRuleNoPrimary: return !isPrimary;
        case kMapRuleSnipers: return !isSecondary && !(isPrimary && weapon.WeaponClass != kWeaponClassSniper);
        case kMapRuleShotguns: return !isSecondary && !(isPrimary && weapon.WeaponClass != kWeaponClassShotgun);
        default: return true;
    }
}

bool CPlayerObj::MayCarry(const WeaponBute& weapon, int place) {
    const UserInfo& user = *GetUserInfoSlot(tCharacterIndex);
    const int gameType = GetGameType();
    if (HasMeleeOnly(*this, user) && weapon.TargetSlot != kTargetSlotMelee) return false;
    const bool isForGhosts = weapon.WeaponClass == kWeaponClassGrenade && weapon.SubType == kGhostGrenade;
    if (isForGhosts && !(gameType == kGameTypeGhostMatch && IsGhost(*this, user))) return false;
    if (!AllowSlot151(weapon.TargetSlot)) return false;
    if (gameType == kGameTypeLimitedWeapons && !FitsWeaponMap(weapon)) return false;
    if (!FitsThrowOption(*this, weapon)) return false;
    // Places count from 0: this line holds nobody back from 0 to 3, while 4 and up need
    // kHasAllBagPlaces.
    if (place >= 4 && !HasAllPlaces(gameType)) return false;
    return weapon.DependentRoundType == 0 || IsWeaponAllowedInMode(&weapon, gameType);
}
