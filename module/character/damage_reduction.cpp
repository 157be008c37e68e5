// What becomes of a hit before it takes health.

#include "character/applied_hit.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/armor.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "player/player_obj.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/utils.h"
#include "world/sub_zone.h"

#include <algorithm>
#include <span>

namespace {

// Drops the fraction: 45 scaled by 0.5 gives 22, and a damage of 1 with a factor below 1 gives 0.
void Scale(std::int32_t& damage, double factor) { damage = TruncateToInt32(factor * damage); }

void ApplyTimedModifier(AppliedHit& applied) {
    CCharacter& victim = applied.m_Victim;
    const bool counts = IsZeda4GameType(GetGameType()) && !victim.IsComputerPlayer();
    // UpdateTimedModifier is called only where the modifier applies, and if it returns false the
    // damage stays as it is.
    if (!(counts || victim.GetFightSteps().m_bTimedModifier) || !victim.UpdateTimedModifier()) return;
    const float factor = victim.m_tTimedModifier.m_fFactor;
    // A factor outside this range is ignored, so the modifier can lower a hit but never raise it.
    if (factor > 0 && factor <= 1) Scale(applied.m_nDamage, factor);
}

/// Bullets lose force at the surface of water.
void ApplyWater(AppliedHit& applied, CCharacter& attacker) {
    const CSubZoneMgr& zones = CSubZoneMgr::GetInstance();
    if (applied.m_Hit.m_eDamageType != kDamageShot || !zones.HasZones() || !zones.HasWater()) return;
    // Both zones are brought up to date before they are compared, since either character may have
    // moved.
    for (CCharacter* const character : {&attacker, &applied.m_Victim}) character->UpdateCurrentZone();
    const SubZoneProps& from = *attacker.m_tCurrentRegion;
    const SubZoneProps& to = *applied.m_Victim.m_tCurrentRegion;
    // A target in a surface zone doesn't count as under water, so a shot from dry land at it keeps
    // its full force. At most one of the two scalings applies, because they need opposite values
    // of from.m_bWater.
    if (!from.m_bWater && to.m_bWater && !to.m_bSurfaceOfWater) Scale(applied.m_nDamage, zones.GetIntoWaterFactor());
    if (from.m_bWater && !to.m_bWater && !from.m_bSurfaceOfWater) Scale(applied.m_nDamage, zones.GetOutOfWaterFactor());
}

/// In the transformation modes some weapons never hurt the own side.
bool SparesOwnSide(const WeaponBute* weapon, int gameType) {
    if (!weapon) return false;
    // For kGameTypeNano3 the list of allowed weapons settles it alone; the trait and
    // DependentRoundType aren't looked at.
    if (gameType == kGameTypeNano3) return IsWeaponAllowedInMode(weapon, gameType);
    return HasTrait(gameType, kHasWeaponsOfOneSide) && weapon->DependentRoundType != 0;
}

// Protection comes either from an owned item or from the character type. A character without a
// present user has none.
bool IsSafeFromFriendlyBlasts(const CCharacter& character) {
    const UserInfo* const user = GetPresentUser(character.tCharacterIndex);
    if (!user) return false;
    // The count is forced into the array's range first, because first() with a larger count would
    // be undefined behaviour.
    const auto items = std::span(user->tItem).first(std::clamp(character.m_nInventoryCount, 0, kOwnedItemCount));
    if (std::ranges::find(items, kUseBlastGuard, &OwnedItem::nType) != items.end()) return true;

    const CharacterTypeBute* const type = GetCharacterTypeOfUser(user);
    return type && ContainsByte10(type->VVIPCharBuffFlag, kAbilityBlastGuard);
}

// Gives the damage left of a blast from the own side. The four early returns come first, so they
// also spare a character from his own blast.
int ReduceFriendlyBlast(const AppliedHit& applied, const CCharacter& attacker, bool sameSide) {
    const int type = GetGameType();
    if (SparesOwnSide(applied.m_pWeapon, type)) return 0;
    if (sameSide && HasTrait(type, kHasMutantsWhoComeBack)) return 0;
    if (IsWaveGameType(type) && applied.m_Hit.m_tWeaponType == kCardWeaponBlaster) return 0;
    if (!IsAIGameType(type) && IsSafeFromFriendlyBlasts(applied.m_Victim)) return 0;
    // Whoever is caught in his own blast takes it in full, a mate takes a fifth: 100 becomes 20,
    // and anything below 5 becomes 0.
    return &applied.m_Victim == &attacker ? applied.m_nDamage : applied.m_nDamage / 5;
}

void ApplyTeams(AppliedHit& applied, const CCharacter& attacker) {
    CCharacter& victim = applied.m_Victim;
    if (IsTransformationGameType(GetGameType()) && victim.m_bNano && dynamic_cast<CPlayerObj*>(&victim))
        HackMoveSpeed::FlagCompensation(&victim);
    // True only in the modes where nano or ghost state makes the side. Team mates elsewhere are
    // found by their team record below.
    const bool sameSide = victim.IsOnSideOf(attacker);
    SendAttackSuccessToPlayers(attacker.tCharacterIndex);
    // Where the dead change sides, who began in one team may be enemies by now.
    const bool areMates = sameSide || (!IsGhostMatchVariant12() &&
                                       GetTeamRecordOfCharacter(&attacker) == GetTeamRecordOfCharacter(&victim));
    // Enemies leave here with the damage unchanged.
    if (!areMates) return;

    // Blasts follow their own rule whether or not the room allows team damage.
    if (IsOneOf(applied.m_Hit.m_eDamageType, kDamageExplosion, kDamageAirStrike)) {
        if (victim.m_bAlive) applied.m_nDamage = ReduceFriendlyBlast(applied, attacker, sameSide);
    } else if (GetRoomInfo()->bTeamDamage && victim.m_bAlive) {
        // A quarter, rounded down: 50 becomes 12, and 3 becomes 0.
        applied.m_nDamage /= 4;
    } else {
        // Reached if the room forbids team damage, or if the victim is already dead.
        applied.m_nDamage = 0;
    }
}

/// Hits by other characters. In the Wave modes only players count.
void ApplyAttacker(AppliedHit& applied) {
    if (!g_pRoundMgr) return;
    if (IsWaveGameType(GetGameType()) && !HasObjectKindFlags(kKindPlayer, applied.m_hAttacker)) return;
    // Damage whose source isn't a character, such as a fall, skips water and teams and goes on to
    // the armour in full.
    CCharacter* const attacker = applied.FindAttacker();
    if (!attacker) return;
    ApplyWater(applied, *attacker);
    ApplyTeams(applied, *attacker);
}

void ApplyArmor(AppliedHit& applied) {
    const CCharacter& victim = applied.m_Victim;
    const DamageStruct& hit = applied.m_Hit;
    // The three indices are tried in this order, and one for which GetArmor finds nothing is
    // skipped.
    for (const std::uint8_t index : {victim.m_anArmorIndex[0], victim.m_anArmorIndex[1], victim.m_nExtraArmorIndex}) {
        if (CArmor* const armor = GetArmor(index))
            armor->AbsorbDamage(hit.m_eDamageType, hit.m_nHitNode, applied.m_nDamage, hit.m_tWeaponType,
                                applied.m_nArmorLevel);
    }
}

}  // namespace

CCharacter* CCharacter::FindAttacker(HOBJECT attacker) { return FindCharacterById(attacker); }

// False in an ordinary team match even for mates, so a caller who needs to know about those has to
// compare team records as well, as ApplyTeams does.
bool CCharacter::IsOnSideOf(const CCharacter& attacker) const {
    return (IsTransformationGameType(GetGameType()) && attacker.m_bNano == m_bNano) ||
           (IsGhostMatchVariant12() && attacker.m_bFuryGhost == m_bFuryGhost);
}

// Returns whether anything is left to take from health. False doesn't mean m_nDamage is zero: a
// flash or a diverted hit leaves its amount there.
bool ReduceDamage(AppliedHit& applied) {
    CCharacter& victim = applied.m_Victim;
    const DamageStruct& hit = applied.m_Hit;
    const int type = GetGameType();

    // The fraction goes first, so 99.9 starts as 99 and all later steps work on whole numbers.
    applied.m_nDamage = TruncateToInt32(hit.m_fDamageAmount);
    // Integer division: 95 becomes 9, and hits below 10 vanish.
    if (victim.m_bDamageTenth) applied.m_nDamage /= 10;
    ApplyTimedModifier(applied);
    // A flash carries a percentage, so sides and armour must not change it.
    if (hit.m_eDamageType == kDamageFlash) return false;

    ApplyAttacker(applied);
    // Comes after water and teams, so DivertHit is given the amount they left.
    if (victim.DivertHit(applied)) return false;
    // In this mode blasts hurt nanos alone.
    if (type == kGameTypeZeda4Expansion && hit.m_eDamageType == kDamageExplosion && !victim.m_bNano)
        applied.m_nDamage = 0;
    if (applied.m_bThrowingAxe) victim.ApplyRageDamageRate(hit.m_tWeaponType, applied.m_nDamage);
    // Ends here before ApplyArmor, so a hit that does nothing never reaches the armour.
    if (applied.m_nDamage <= 0) return false;

    ApplyArmor(applied);
    // The shield sees only what the armour has let through, hence the last test of the amount.
    if (type == kGameTypeAI3) victim.AbsorbByShield(hit.m_eDamageType, applied.m_nDamage);
    return applied.m_nDamage > 0;
}
