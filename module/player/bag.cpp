// A player changes to another one of the bags that his user has brought along.

#include "cheat/checks.h"
#include "data/map_bute.h"
#include "data/map_rule_types.h"
#include "data/weapon_bute.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "player/bag_steps.h"
#include "player/slot_weapon.h"
#include "player/sub_zones.h"
#include "protocol/weapon.h"
#include "rules/ai_levels.h"
#include "rules/round_end_ai.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/utils.h"

#include <utility>

namespace {

/// Weapons that he only has for a while don't go into a new bag.
void EndSwaps(CPlayerObj& player) {
    // A level's weapon and a special weapon are given back separately, as a player may have both.
    if (player.m_LevelWeapon.m_bActive) {
        RoundEndEventAI::SendWinFalCustom(player.m_hClient, player.tCharacterIndex);
        player.SendChangeOriginalWeapon();
    }
    if (player.m_SpecialWeapon.m_nWeaponId != 0 && g_pSpecialWeaponMgr)
        g_pSpecialWeaponMgr->ReleaseOwnedBy(player.tCharacterIndex, &player);
    // Has to be cleared at each change, because PlaceFixedRoomWeapon can set the mark but doesn't
    // take it back.
    player.m_bVVIPBag = false;
}

// True leaves the player with the bag that he has, and the request has no further effect. The rule
// hook is asked before the check of the bag, which runs only if the hook agrees.
bool IsRefused(CPlayerObj& player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    if (player.m_bImmortal) return true;  // until he dies he has one weapon
    if (!RuleHook_CanWearSack(&player, request) || HackFullbag::CheckBag(&player)) return true;
    if (IsAIGameType(GetGameType()) && (player.m_bCarriedByGrab || player.m_bHeldByTornado)) return true;
    if (player.m_bHumanBoss) PrintLog(PrintLevel::Information, "MSG_CS_WEAR_SACK_REQ IsHumanBoss true");
    return player.m_bHumanBoss;
}

/// Their weapons are gone, unless they wait there. The report of the slots still asks for the last one. A bomb that was
/// dropped doesn't come back with a bag.
void ForgetOldBags(CPlayerObj& player) {
    // An entry that is reset asks for a new, full weapon the next time its bag is worn. The bomb's
    // entries are spared, as their mark against making another one has to last.
    if (KeepsBags(player)) return;
    for (int bag = 0; bag < kBagCount; ++bag)
        for (int slot = 0; slot < kWeaponSlots; ++slot)
            if (bag != player.m_nBag && slot != kTargetSlotBomb) player.m_BagCache[bag][slot] = {};
}

/// Answers whether a scanned weapon came with it.
bool Wear(CPlayerObj& player, UserInfo& user, std::int8_t bag) {
    // Must run while the old bag is still the worn one; the weapons for the new one are chosen
    // further down.
    EndSwaps(player);
    if (bag != player.m_nBag) player.m_bBagChanged = true;
    // Before the first bag the number is negative, and the new bag then counts as the previous
    // one, too. Bag 2 first and then bag 4 gives 2 both times.
    player.m_nPrevBag = player.m_nBag < 0 ? bag : player.m_nBag;
    player.m_nBag = bag;
    // Puts the user's bag right before ChangeWeapons reads it. The other way round, the old
    // scanned weapon would be handed out once more.
    if (player.m_ScannedWeapon.m_bReady) RestoreScannedBag(user);  // he carries one at a time
    ChangeWeapons(player, user);
    UpdatePlayerSubZoneState(&player);
    player.PrepareSlotWeaponCharge();
    player.ReequipAfterBagChange();
    player.RefreshBagChargeState();
    const bool isScanned = TakeScannedWeapon(player, user);

    PrintLog(PrintLevel::Debug, "MSG_CS_WEAR_SACK_REQ : %s - ", player.GetName());
    player.SendWeaponSlotInfoToClient(0);
    ForgetOldBags(player);
    player.SendGetMyWeapon();
    player.SendAIShotInfo();
    player.SendVvipScanCount();
    player.SendAIScore();
    return isScanned;
}

}  // namespace

void CPlayerObj::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    if (IsRefused(*this, request)) return;
    // The options are stored before Wear runs, as the choice of weapons depends on them:
    // ChooseBagWeapon reads m_bKeepId.
    m_bLinkSlot2 = request.m_bLinkSlot2;
    m_bLinkSlot0 = request.m_bLinkSlot0;
    m_bKeepId = request.m_bKeepId;

    UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    const bool hasBag = user && user->bInUse && request.m_nBag >= 0 && request.m_nBag < kBagCount;
    // A bag number outside 0 to kBagCount - 1 or an unused user ends here, and Wear isn't called.
    // The order of the && also keeps a null user from being read.
    const bool isScanned = hasBag && Wear(*this, *user, request.m_nBag);
    if (hasBag) RoundEndEventAI::GetInstance().GiveKeptLevelWeapon(*this);
    // A scanned weapon changes the bag on the server's side, so the request isn't compared after
    // such a change.
    if (!isScanned && HasLookCheck()) HackEdit::CheckWearSack(this, request);
    RuleHook_OnWearSack(this);
}

bool CPlayerObj::HasLookCheck() const {
    if (m_bNano || m_bHero || m_bHumanBoss || IsSpecialBodyType()) return false;
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map || !map->UsableBag) return false;
    // On maps with monsters or waves the check needs a sub type other than 0 and a level other
    // than the boss level. Other maps that allow bags have it regardless of both.
    return !IsOneOf(map->MapRuleType, kMapRuleMonsters, kMapRuleWave) ||
           (map->MapRuleSubType != 0 && GetRoomInfo()->nAILevel != kBossLevel);
}

void CPlayerObj::ReequipAfterBagChange() {
    // The exchange returns the old mark, so this is true for the first bag alone. It happens
    // before the return below, so a first bag in an AI mode is used up, too.
    const bool isFirst = !std::exchange(m_bFirstBagDone, true);
    // In the AI modes ChangeWeapons has already put a weapon into his hand.
    if (IsAIGameType(GetGameType())) return;
    m_bReequip = true;
    RefreshMainWeaponDmzFlag();
    const bool hasBomb = GetWeapon(GetWeaponSlotItem(kTargetSlotBomb)) != nullptr;
    // The search goes upwards from the given slot. With a bomb, the first bag starts at the bomb's
    // slot, while later bags start with the primary weapon.
    TakeFirstWeaponInHand(*this, isFirst && hasBomb ? kTargetSlotBomb : kTargetSlotPrimary);
    m_bReequip = false;
}

bool CPlayerObj::IsWearSackWeapon(std::uint16_t weaponId) const {
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    // Looks at the first three places of each bag, worn or not. Throwing weapons and whatever else
    // lies behind them don't count.
    return user && std::ranges::any_of(user->tBag, [=](const WeaponBag& bag) {
               return std::ranges::count(std::span(bag.anWeapon).first<3>(), weaponId) > 0;
           });
}

void CPlayerObj::RefreshMainWeaponDmzFlag() {
    CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(kTargetSlotPrimary));
    if (!weapon) return;
    // A weapon without a record counts as one without the double magazine.
    weapon->m_bDualMag = weapon->m_pRecord && weapon->m_pRecord->DMZType != 0;
    weapon->m_hAlternateObject = {};
}
