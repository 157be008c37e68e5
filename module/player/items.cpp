// What a player's belongings do: lasting effects of the weapons in his bags, and items that he uses, to heal himself or
// to bring somebody back to life.

#include "protocol/items.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "player/item_ability.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

constexpr int kAnyClass = 13;
constexpr int kAbilityAny = 0;  // whatever it is
constexpr int kAbilityRoundEnd = 15;
constexpr int kAbilityExtraLives = 24;
constexpr std::size_t kMostEffects = 7;

constexpr int kUseRevive = 45;
constexpr int kUseHeal = 46;

// A player on a lower floor counts as near, one well above doesn't. Heights of the helper above the other one.
constexpr float kIgnoredFall = -1400;
constexpr float kIgnoredRise = 150;

bool IsLinkedFrom(const WeaponBute& weapon, int weaponId) {
    for (std::size_t i = 0; i < weapon.LinkWeaponModeCheck.size(); ++i) {
        if (IsOneOf(weapon.LinkWeaponModeCheck[i], kLinkInAIMode, kLinkWithBuff) &&
            weapon.LinkWeaponModeIndex[i] == weaponId)
            return true;
    }
    return false;
}

// ---- Revives

/// Dead, and nothing will bring him back by itself.
bool IsOutOfLives(const RespawnInfo& record) {
    const CCharacter* const character = record.GetCharacter();
    return character && record.m_fTimeToRespawn == kNoRespawn && character->m_nBaseLife <= 0;
}

bool IsWithinRevive(CCharacter& helper, CCharacter& fallen) {
    LTVector way = helper.GetPosition() - fallen.GetPosition();
    if (way.y >= kIgnoredFall && way.y <= kIgnoredRise) way.y = 0;
    return VectorLengthSqr(way) <= GetRoomInfo()->fReviveDistance;  // the room has the square
}

/// Himself first; -1 for nobody.
int FindWhomToRevive(CPlayerObj& player) {
    const RespawnInfo* const own = g_pRoundMgr->GetRespawnInfo(player.tCharacterIndex);
    if (!player.m_bAlive && own && IsOutOfLives(*own)) return player.tCharacterIndex;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[slot];
        if (slot == player.tCharacterIndex || !record.m_bInUse || !record.m_bDead || !IsOutOfLives(record)) continue;
        if (record.m_fReviveCountdown > 0 && IsWithinRevive(player, *record.GetCharacter())) return slot;
    }
    return -1;
}

void BringBack(std::uint8_t slot) {
    if (IsAIGameType(GetGameType())) {
        g_pRoundMgr->SetTimeToRespawn(slot, 1, CRoundMgr::kRespawnTimeNano);
    } else {
        g_pRoundMgr->SetTimeToRespawn(slot, GetRoomInfo()->fRespawnTime, CRoundMgr::kRespawnTimeWithItems);
    }
}

void Revive(CPlayerObj& player) {
    if (!g_pRoundMgr) return;
    if (!player.m_bAlive) {
        BringBack(player.tCharacterIndex);
        if (IsAIGameType(GetGameType())) player.QuickRespawn();
        return;
    }
    const int target = player.m_nFuncItemTarget;
    if (target < 0 || target >= kMaxPlayers) return;
    const RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[target];
    if (record.m_bInUse && record.m_bDead && record.GetCharacter()) BringBack(static_cast<std::uint8_t>(target));
}

}  // namespace

// ---- Effects of weapons

void CPlayerObj::ClearItemEffectList() { m_ItemEffects.clear(); }

void CPlayerObj::BuildItemEffectList() {
    ClearItemEffectList();
    const UserInfo* const user = GetUserInUse(tCharacterIndex);
    if (!user) return;
    for (const WeaponBag& bag : user->tBag) {
        for (const std::uint16_t weaponId : bag.anWeapon) {
            const WeaponBute* const weapon = GetWeaponBute(weaponId);
            if (!weapon || !ContainsByte10(weapon->VVIPBuffFlag, kAbilityAny)) continue;
            m_ItemEffects.push_back(weaponId);
            for (std::size_t i = 0; i < weapon->LinkWeaponModeCheck.size(); ++i)
                if (weapon->LinkWeaponModeCheck[i] == kLinkWithBuff)
                    m_ItemEffects.push_back(static_cast<std::uint16_t>(weapon->LinkWeaponModeIndex[i]));
        }
    }
}

/// A weapon and those that it links to count once.
int CPlayerObj::GetItemEffectValue(int ability, int weaponClass) {
    boost::container::static_vector<const WeaponBute*, kMostEffects> counted;
    for (const std::uint16_t weaponId : m_ItemEffects) {
        const WeaponBute* const weapon = GetWeaponBute(weaponId);
        if (!weapon || !ContainsByte10(weapon->VVIPBuffFlag, ability)) continue;
        if (weaponClass != kAnyClass && weapon->WeaponClass != weaponClass) continue;
        if (std::ranges::any_of(counted, [=](const WeaponBute* other) { return IsLinkedFrom(*other, weaponId); }))
            continue;
        counted.push_back(weapon);
        if (counted.size() == kMostEffects) break;
    }
    return static_cast<int>(counted.size());
}

bool CPlayerObj::HasItemFlag(int ability, std::uint16_t itemId) {
    const WeaponBute* const weapon = GetWeaponBute(itemId);
    return weapon && ContainsByte10(weapon->VVIPBuffFlag, ability);
}

std::uint16_t CPlayerObj::FindItemEffect(int ability) const {
    const auto found = std::ranges::find_if(m_ItemEffects, [=](std::uint16_t weaponId) {
        const WeaponBute* const weapon = GetWeaponBute(weaponId);
        return weapon && ContainsByte10(weapon->VVIPBuffFlag, ability);
    });
    return found != m_ItemEffects.end() ? *found : kNoWeapon;
}

HostRow GetItemAbility(int ability, int level) {
    return FindRowMatch(g_pServer->GetHostTable(kItemAbilityTable), ability, 1, 1, -1, 0, level);
}

HostRow FindItemAbility(CPlayerObj& player, int ability, bool anyLevel) {
    const int level = player.GetItemEffectValue(ability, kAnyClass);
    if (level < 1) return {};
    return GetItemAbility(ability, anyLevel ? 0 : level);
}

bool CPlayerObj::TryItemEffect15() {
    if (GetItemEffectValue(kAbilityRoundEnd, kAnyClass) <= 0) return false;
    const HostTable* const abilities = g_pServer->GetHostTable(kItemAbilityTable);
    const HostRow row = abilities ? abilities->FindRowById(kAbilityRoundEnd) : HostRow{};
    return row && row.Real("value_1") > GetRandomFloat(0, 1);
}

void CPlayerObj::ApplyExtraLifeItems() {
    m_nExtraLifeItems = TruncateToInt32(FindItemAbility(*this, kAbilityExtraLives).Real("value_1"));
    m_nExtraLife += m_nExtraLifeItems;
}

// ---- Items that are used

bool CPlayerObj::AddHealthCapped(int amount) {
    constexpr int kFull = 100;
    const bool isHurt = m_nHealth >= 0 && m_nHealth < kFull;
    m_nHealth = isHurt ? std::min(m_nHealth + amount, kFull) : std::clamp(m_nHealth, 0, kFull);
    return isHurt;
}

bool CPlayerObj::OnUseFuncItem(const ItemBute& item) {
    switch (item.GetEffectCode()) {
        case kUseHeal:
            if (!FindInventoryEntryByIds(kUseHeal, item.GetEffectValue())) return false;
            m_nFuncItemTarget = static_cast<std::int8_t>(tCharacterIndex);
            return true;
        case kUseRevive: {
            if (!g_pRoundMgr || m_nFuncItemUses >= GetRoomInfo()->nReviveLimit) return false;
            const int target = FindWhomToRevive(*this);
            if (target < 0) return false;
            m_nFuncItemTarget = static_cast<std::int8_t>(target);
            g_pRoundMgr->SetRespawnSlotState(tCharacterIndex, static_cast<std::uint8_t>(target));
            return true;
        }
        default: return true;
    }
}

OwnedItem* CPlayerObj::FindInventoryEntryByKey(int useKind) {
    const std::span entries = std::span(m_aInventory).first(std::clamp(m_nInventoryCount, 0, kOwnedItemCount));
    const auto found = std::ranges::find_if(entries, [=](const OwnedItem& entry) {
        const ItemBute* const item = GetItemBute(static_cast<std::uint32_t>(entry.nId));
        return item && item->GetEffectCode() == useKind;
    });
    return found != entries.end() ? &*found : nullptr;
}

float CPlayerObj::GetFuncItemEffect(int useKind, int /*count*/) {
    if (useKind != kUseRevive) return 0;
    if (const OwnedItem* const entry = FindInventoryEntryByKey(useKind)) m_nReviveArgument = entry->nCount;
    Revive(*this);
    return 1;
}

void CPlayerObj::RecordFuncItemEffect(std::uint8_t player, const OwnedItem& entry) {
    GAMEPROTO_SC_APPLY_FUNCITEMEFFECT_ACK notice{.m_nUseKind = entry.nType,
                                                 .m_fAmount = static_cast<float>(entry.nCount),
                                                 .m_nHealth = static_cast<std::uint16_t>(m_nHealth),
                                                 .m_nPlayer = player,
                                                 .m_fResult = GetFuncItemEffect(entry.nType, entry.nCount)};
    const HCLIENT client = player == tCharacterIndex ? m_hClient : GetClientOf(GetCharacterInSlot(player));
    g_pServer->SendToClient(Pack(MSG_SC_APPLY_FUNCITEMEFFECT_ACK, notice), client, Delivery::Guaranteed);
}
