// What clients say about their items, their values and the weapons they pick up.

#include "character/character_mgr.h"
#include "character/lookups.h"
#include "cheat/check_tools.h"
#include "cheat/edit_tools.h"
#include "data/item_bute.h"
#include "equipment/weapon_item.h"
#include "protocol/cheat.h"
#include "protocol/nano.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace {

// The boost points a client should have; CheckBoostingDamage measures how far he falls short of
// them.
constexpr int kMostBoostPoints = 10000;
constexpr std::size_t kNamesPerLine = 6;
constexpr int kLeastAccusers = 2;  // one alone may lie

// An entry counts when its id fits or when both its use code and its effect code do, so another
// item with the same two codes will do as well.
bool HoldsItem(CPlayerObj& player, const ItemBute& item) {
    return player.FindInventoryEntryById(item.ItemIndex) ||
           player.FindInventoryEntryByIds2(item.GetUseCode(), item.GetEffectCode());
}

// Takes the ItemID of the first period, so the item must have at least one.
void LogForeignItem(const ItemBute& item) {
    PrintLogMsg(kLogForeignItem, item.ItemIndex, item.ItemCode.View(), item.Periods.front().ItemID.View());
}

// Writes the names in lines of six: eight known items give a line of six and one of two. Entries
// without a record aren't counted, so "empty" also appears when none of the entries is known.
void LogInventory(const CPlayerObj& player) {
    std::string names;
    std::size_t count = 0;
    for (const OwnedItem& entry : player.m_aInventory) {
        // The sign is tested before the cast, which would turn a negative id into a huge one.
        const ItemBute* const item = entry.nId > 0 ? GetItemBute(static_cast<std::uint32_t>(entry.nId)) : nullptr;
        if (!item) continue;
        names.append(item->ItemName.View()).append(" ");
        if (++count % kNamesPerLine != 0) continue;
        PrintLog(PrintLevel::Information, "items: %s", names);
        names.clear();
    }
    if (!names.empty()) PrintLog(PrintLevel::Information, "items: %s", names);
    if (count == 0) PrintLog(PrintLevel::Information, "items: empty");
}

// Writes something for each slot, " NotE " where there is no item, so that the order of the words
// still tells the slot. Unlike in LogInventory, id 0 is looked up too.
void LogDress(const UserInfo& user) {
    std::string names;
    for (const std::int32_t id : user.aDressItemInfoIndex) {
        const ItemBute* const item = id >= 0 ? GetItemBute(static_cast<std::uint32_t>(id)) : nullptr;
        names += item ? std::string(item->ItemName.View()) + " " : " NotE ";
    }
    PrintLog(PrintLevel::Information, "dress: %s", names);
}

}  // namespace

void HackEdit::InitPlayer(CPlayerObj* player) {
    EditHackInfo_t& info = player->m_EditHackInfo;
    info.m_nOffences = 0;
    // The game type is looked up once, here. Of the checks in this file only CheckWeaponPickup
    // heeds the flag.
    info.m_bSkip = Lists(GetEditOption().m_SkipMatchType, GetGameType());
}

// True means that the vector can't be used. NaN has to be sought by itself, since any ordering
// comparison with it is false and a distance limit would never notice it.
bool HackEdit::CheckNaNVector(CPlayerObj* player, const LTVector& vector) {
    if (!IsCheckActiveFor(GetEditOption(), player)) return false;
    if (!std::isnan(vector.x) && !std::isnan(vector.y) && !std::isnan(vector.z)) return false;
    ReportEdit(*player, EditOffence::NoNumber, true);
    return true;
}

void HackEdit::CheckFuncItems(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message) {
    if (!IsCheckActiveFor(GetEditOption(), player)) return;
    // With a full inventory nothing is judged; the case is only logged.
    if (player->GetInventoryCount() >= kOwnedItemCount) {
        const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex);
        PrintLog(PrintLevel::Information, "[31_3] MAX_FUNC_ITEM over USN:%u", user ? user->nUserNumber : 0);
        return;
    }
    bool isForeign = false;
    for (const std::uint16_t id : message.m_FuncItems) {
        const ItemBute* const item = GetItemBute(id);
        // Ids without a record and items the option doesn't list are passed over. The loop goes on
        // after a find, so that the log names all foreign items before the single report.
        if (!item || !GetEditOption().IsFuncItemTarget(id) || HoldsItem(*player, *item)) continue;
        LogForeignItem(*item);
        isForeign = true;
    }
    if (!isForeign) return;
    LogInventory(*player);
    ReportEdit(*player, EditOffence::FuncItem, true);
}

// Compares slot by slot, so the right items in the wrong slots are foreign too: worn 5, 7 and sent
// 7, 5 differ twice. The user's array must have at least as many slots as the message.
void HackEdit::CheckDressItems(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message) {
    if (!IsCheckActiveFor(GetEditOption(), player) || !GetEditOption().m_bDressItemAbuseCheck) return;
    const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex);
    if (!user || HasVVIPBuffFlags(player->tCharacterIndex)) return;
    bool isForeign = false;
    for (std::size_t i = 0; i < message.m_nDressItems.size(); ++i) {
        const std::uint16_t id = message.m_nDressItems[i];
        // An unsigned id never equals a negative one, so for a slot that holds a negative number
        // only kNoItem passes.
        if (id == kNoItem || id == user->aDressItemInfoIndex[i]) continue;
        // An id without a record can't be logged but still counts as foreign, unlike in
        // CheckFuncItems.
        if (const ItemBute* const item = GetItemBute(id)) LogForeignItem(*item);
        isForeign = true;
    }
    if (!isForeign) return;
    LogDress(*user);
    ReportEdit(*player, EditOffence::DressItem, true);
}

bool HackEdit::CheckBoostingDamage(CPlayerObj* player, int skill, int boostPoints) {
    const int gap = GetEditOption().m_nBoostingDamageGap;
    if (!IsCheckActiveFor(GetEditOption(), player) || gap == -1 || !IsOneOf(skill, kBoostSkill, kWeaponSkill))
        return false;
    // With a gap of 500, 9500 points are 500 short and pass, while 9499 are 501 short and get
    // reported. More than 10000 points make the difference negative, which also passes.
    if (gap >= kMostBoostPoints - boostPoints) return false;
    if (const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex))
        PrintLogMsg(kLogBoostMismatch, user->szUserCharname, boostPoints);
    return ReportEdit(*player, EditOffence::BoostPoints, true);
}

// True whenever the weapon lay too far away, even while the player is still within the limit and
// nothing is reported.
bool HackEdit::CheckWeaponPickup(CPlayerObj* player, const CWeaponItem& item) {
    const CEditHackOption& option = GetEditOption();
    const CWeapon* const weapon = item.GetWeapon();
    // A negative tolerance turns the check off. Only a dropped weapon is judged, because the
    // distance is taken from its drop position.
    if (!IsCheckActiveFor(option, player) || option.m_fDistTolerance < 0 || !weapon || !weapon->m_bDropped)
        return false;
    EditHackInfo_t& info = player->m_EditHackInfo;
    if (info.m_bSkip) return false;

    const LTVector lies = weapon->m_vDropPosition;
    const LTVector position = player->GetPosition();
    // The position the client gave is used only if it is close enough to the host's; otherwise he
    // could name any place next to the weapon. A setting of -1 always takes the host's.
    const bool usesClientPos =
        option.m_fClientToHostDist != -1 &&
        VectorDistanceSqr(info.m_vClientPos, position) < option.m_fClientToHostDist * option.m_fClientToHostDist;
    const float distance = VectorDistanceSqr(usesClientPos ? info.m_vClientPos : position, lies);
    // Both sides are squared, which saves the root: a tolerance of 200 becomes 40000, and a weapon
    // 250 away gives 62500, too far.
    const float tolerance = option.m_fDistTolerance * option.m_fDistTolerance;
    if (distance <= tolerance) return false;
    // With a limit of 3 the first three far pickups only return true; the fourth and each later
    // one are reported.
    if (++info.m_nPickUps <= option.m_nLimitCountGetWeapon) return true;

    PrintLog(PrintLevel::Information, "[31_6]fDist : %f, fTolerance : %f, bClientPosCheck : %d", distance, tolerance,
             usesClientPos);
    PrintPoint("[31_6]vClientPlayerPos: %f, %f, %f ", info.m_vClientPos);
    PrintPoint("[31_6]vHostPlyerPos: %f, %f, %f ", position);
    PrintPoint("[31_6]vWeaponPos: %f, %f, %f ", lies);
    ReportEdit(*player, EditOffence::PickUp, true);
    return true;
}

// Here one client testifies against another. A report needs a distance over the limit, a sender
// who has given enough such answers, and enough different senders against the same suspect.
void HackEdit::OnDroppedWeaponCheck(CPlayerObj* sender, const GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK& message) {
    const CEditHackOption& option = GetEditOption();
    CPlayerObj* const suspect = IsCheckActiveFor(option, sender) ? GetPlayerInSlot(message.m_nPlayer) : nullptr;
    if (!suspect || option.m_fWeaponPickupDist == -1) return;
    const float distance = HorizontalDistanceSqr(message.m_vDropped, message.m_vPickedUp);
    // Written as a negation so that a NaN distance, for which the comparison is false, accuses
    // nobody.
    if (!(distance > option.m_fWeaponPickupDist * option.m_fWeaponPickupDist)) return;
    EditHackInfo_t& info = sender->m_EditHackInfo;
    // Counted per sender, whoever the suspect is: with a count of 3 his first two answers go no
    // further.
    if (++info.m_nDroppedWeaponAnswers < option.m_nWeaponPickupCount) return;
    auto& accusers = suspect->m_EditHackInfo.m_Accusers;
    // One bit per character, so a sender who repeats himself still counts once.
    accusers.set(sender->tCharacterIndex);
    // Half of the characters, rounded up: 7 need 4 accusers and 8 need 4 as well. With two
    // characters half would be 1, which kLeastAccusers raises to 2.
    const int half = (g_pCharacterMgr->GetCharacterCount() + 1) / 2;
    if (static_cast<int>(accusers.count()) < std::max(half, kLeastAccusers)) return;

    PrintLog(PrintLevel::Information, "[31_7]fDist : %f, HackCharacterIndex : %d", distance, message.m_nPlayer);
    PrintPoint("[31_7]vClientDropedWeaponPos: %f, %f, %f ", message.m_vDropped);
    PrintPoint("[31_7]vHostPickUpWeaponPos: %f, %f, %f ", message.m_vPickedUp);
    ReportOptionHack(option, suspect, static_cast<int>(EditOffence::DroppedWeapon), info.m_nOffences, true);
}
