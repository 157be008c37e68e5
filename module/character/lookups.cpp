/*
 * Answers questions about items, users, character types and the current map or AI level by reading
 * the loaded tables and the room info anew on each call. The answers build on one another: a
 * user's character item leads to a type index, the index to a type row, and the row to its ability
 * flags. A missing record ends such a chain early with -1, 0, null, false or an empty row, and
 * callers have to expect that.
 */
#include "character/lookups.h"

#include "character/character.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/map_bute.h"
#include "data/text_values.h"
#include "player/item_ability.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

struct SpecialItem {
    int itemId;
    int kind;   ///< a DefenceWeaponKind
    int grade;  ///< 0: the one for all grades without an item of their own
};
// Within a kind, the entry of grade 0 has to stand before those of single grades, because
// GetSpecialItemId takes the last match.
constexpr SpecialItem kSpecialItems[] = {
    {1257, 0, 0}, {1258, 0, 2}, {1259, 0, 3}, {1373, 0, 4},  {1374, 0, 5},  {1645, 0, 6},
    {1646, 0, 7}, {1263, 1, 0}, {1264, 2, 0}, {1265, 3, 0},  {1375, 4, 0},  {1615, 6, 0},
    {1712, 7, 0}, {1833, 8, 0}, {1834, 9, 0}, {1835, 10, 0}, {1184, 12, 0},
};

}  // namespace

int GetSpecialDressId(const ItemBute* item) {
    if (!item) return -1;
    switch (ParseWhole(item->Func[3])) {
        case 95: return 1045;
        case 105: return 1357;
        default: return -1;
    }
}

int GetDressItemKind(const UserInfo* user) {
    if (!user) return kNoItem;
    for (const std::int32_t dress : user->aDressItemInfoIndex) {
        const int id = GetSpecialDressId(GetItemBute(static_cast<std::uint32_t>(dress)));
        // The test is against -1, which GetSpecialDressId returns for an ordinary item; this
        // function itself answers kNoItem for none.
        if (id != -1) return id;
    }
    return kNoItem;
}

int GetSpecialItemId(int kind, int grade) {
    int id = kNoItem;
    // The search doesn't stop at a match, so an exact grade overrides the general entry. Kind 0
    // with grade 4 finds 1257 first and ends with 1373, while grade 1 has no entry of its own and
    // stays at 1257.
    for (const SpecialItem& item : kSpecialItems)
        if (item.kind == kind && (item.grade == 0 || item.grade == grade)) id = item.itemId;
    return id;
}

int GetSpecialItemKind(int itemId) {
    const auto* const found = std::ranges::find(kSpecialItems, itemId, &SpecialItem::itemId);
    return found != std::end(kSpecialItems) ? found->kind : kNoItem;
}

bool IsSpecialItem(int itemId) { return GetSpecialItemKind(itemId) != kNoItem; }

void MakeRingPoints(std::vector<LTVector>& out, const LTVector& centre, float radius, int count) {
    if (count <= 0) return;
    // A full turn in radians, divided evenly. Four points at radius 100 lie at x, z offsets of
    // about (0, 100), (100, 0), (0, -100) and (-100, 0). They are appended, so what the vector
    // already holds stays.
    const float step = 6.2831855f / static_cast<float>(count);
    float angle = 0;
    for (int i = 0; i < count; ++i, angle += step)
        out.push_back(centre + LTVector{std::sin(angle) * radius, 0, std::cos(angle) * radius});
}

int GetCharacterTypeOfItem(std::int32_t itemId) {
    const ItemBute* const item = GetItemBute(static_cast<std::uint32_t>(itemId));
    return item ? FindCharacterTypeIndexByItem(*item) : 0;
}

const CharacterTypeBute* GetCharacterTypeOfUser(const UserInfo* user) {
    return user ? GetCharacterTypeBute(GetCharacterTypeOfItem(user->tCharItemInfoIndex)) : nullptr;
}

HostRow GetCharacterAbility(const CCharacter& character, int ability) {
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(GetUserInfoSlot(character.tCharacterIndex));
    if (!type || !ContainsByte10(type->VVIPCharBuffFlag, ability)) return {};
    return GetItemAbility(ability);
}

bool HasVVIPBuffFlags(int slot) {
    const UserInfo* const user = GetPresentUser(slot);
    if (!user || user->bComputer || !g_pServer->GetHostTable(kItemAbilityTable)) return false;
    const CharacterTypeBute* const type = GetCharacterTypeOfUser(user);
    return type &&
           std::ranges::any_of(kLookAbilities, [&](int flag) { return ContainsByte10(type->VVIPCharBuffFlag, flag); });
}

int GetMapRuleType() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map ? map->MapRuleType : -1;
}

bool IsCurrentMapFlagSet() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map && map->HasSpotWeapons;
}

bool IsCurrentMapBonusShared() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map && (map->HasSpotWeapons || (IsAIGameType(GetGameType()) && GetRoomInfo()->nMapKind == 0));
}

int GetAIStageKind() { return FindAIMap().Int("stage_kind"); }

bool IsTimedBossLevel() {
    return GetRoomInfo()->nAILevel == kHardFinalLevel && GetDifficultyInGroupOf3() == kDifficultyHard &&
           GetAIStageKind() == kStageFinal;
}

int GetAISection() {
    const int level = GetRoomInfo()->nAILevel;
    if (level == kLevelBeforeBoss) return 0;
    if (level == kBossLevel) return 1;
    // The two tests above look at the level number alone; only this one depends on the game type,
    // which is checked first so that no AI map is looked up in other modes.
    return IsAIGameType(GetGameType()) && IsTimedBossLevel() ? 1 : -1;
}

bool IsBelowTheMap(const LTVector& position) {
    // In such rooms nobody counts as fallen, however deep he is.
    if (GetRoomInfo()->bStartWithAnyPlayer) return false;
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map && map->HellPosY > position.y;
}
