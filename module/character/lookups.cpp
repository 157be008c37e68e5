#include "character/lookups.h"

#include "character/character.h"
#include "data/character_type.h"
#include "data/host_tables.h"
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

constexpr int kNoItem = 65535;
constexpr int kNoDefenceCode = 25;
constexpr int kNoDefenceKind = 14;

struct SpecialItem {
    int itemId;
    int kind;
    int grade;  ///< 0: the one for all grades without an item of their own
};
constexpr SpecialItem kSpecialItems[] = {
    {1257, 0, 0}, {1258, 0, 2}, {1259, 0, 3}, {1373, 0, 4},  {1374, 0, 5},  {1645, 0, 6},
    {1646, 0, 7}, {1263, 1, 0}, {1264, 2, 0}, {1265, 3, 0},  {1375, 4, 0},  {1615, 6, 0},
    {1712, 7, 0}, {1833, 8, 0}, {1834, 9, 0}, {1835, 10, 0}, {1184, 12, 0},
};

/// Codes of one kind of defence weapon: those for a buyer who has none yet begin with `first`, the others with
/// `firstOwned`. Grades count from 1; a grade without a code of its own gets the last one.
struct DefenceCodes {
    int grades;
    int first, last;
    int firstOwned, lastOwned;

    int Select(int grade, bool owned) const {
        const bool isGraded = grade >= 1 && grade <= grades;
        if (owned) return isGraded ? firstOwned + grade - 1 : lastOwned;
        return isGraded ? first + grade - 1 : last;
    }
};
constexpr DefenceCodes kTowerCodes[] = {{2, 0, 2, 7, 13}, {4, 0, 4, 7, 13}, {6, 0, 6, 7, 13}};  // by mode
constexpr DefenceCodes kWallCodes = {2, 16, 18, 19, 21};

int SelectTowerCode(int mode, bool unlocked, int grade, bool owned) {
    const bool isGradedMode = mode == 1 || mode == 2;
    const int code = kTowerCodes[isGradedMode ? mode : 0].Select(grade, owned);
    if (!isGradedMode || unlocked) return code;
    return owned ? (code >= 9 ? 13 : code) : std::min(code, 2);
}

struct DefenceCode {
    int kind;
    int rate;         ///< percent
    int specialRate;  ///< in the modes 11 and 12
};
constexpr DefenceCode kDefenceCodes[kNoDefenceCode] = {
    {0, 40, 40}, {0, 60, 60}, {0, 80, 80},   {0, 100, 100}, {0, 100, 100}, {0, 100, 100}, {0, 100, 100},
    {0, 60, 60}, {0, 80, 70}, {0, 80, 80},   {0, 100, 100}, {0, 100, 100}, {0, 100, 100}, {0, 50, 50},
    {1, 30, 50}, {2, 60, 60}, {3, 60, 50},   {3, 70, 70},   {3, 80, 80},   {3, 70, 70},   {3, 80, 80},
    {3, 60, 50}, {4, 70, 70}, {5, 100, 100}, {6, 40, 40},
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
        if (id != -1) return id;
    }
    return kNoItem;
}

int GetSpecialItemId(int kind, int grade) {
    int id = kNoItem;
    for (const SpecialItem& item : kSpecialItems)
        if (item.kind == kind && (item.grade == 0 || item.grade == grade)) id = item.itemId;
    return id;
}

int GetSpecialItemKind(int itemId) {
    const auto* const found = std::ranges::find(kSpecialItems, itemId, &SpecialItem::itemId);
    return found != std::end(kSpecialItems) ? found->kind : kNoItem;
}

bool IsSpecialItem(int itemId) { return GetSpecialItemKind(itemId) != kNoItem; }

int SelectDefenceCode(int mode, bool unlocked, int kind, int grade, bool owned) {
    switch (kind) {
        case 0: return SelectTowerCode(mode, unlocked, grade, owned);
        case 1: return 14;
        case 2: return 15;
        case 3: return mode == 1 || mode == 2 ? kWallCodes.Select(grade, owned) : owned ? 21 : 16;
        case 4: return 22;
        case 5: return 23;
        case 6: return 24;
        default: return kNoDefenceCode;
    }
}

int GetDefenceCodeKind(int code) {
    return code >= 0 && code < kNoDefenceCode ? kDefenceCodes[code].kind : kNoDefenceKind;
}

int GetDefenceCodeRate(int code, int level, int mode) {
    if (code < 0 || code >= kNoDefenceCode) return 0;
    const bool isSpecial = mode == 11 || mode == 12;
    if (code == 14 && level < 1) return kDefenceCodes[code].rate;
    return isSpecial ? kDefenceCodes[code].specialRate : kDefenceCodes[code].rate;
}

int GetDefenceMultiplier(int mode, int kind) { return (mode == 1 || mode == 2) && kind == 1 ? 2 : 1; }

int GetDefenceTypeValue(int mode, bool unlocked, int kind) {
    if (mode == 3 || mode == 4) return 7;
    const bool isGradedMode = mode == 1 || mode == 2;
    if (kind != 0) return isGradedMode && kind == 3 ? 3 : 1;
    return isGradedMode && unlocked ? (mode == 1 ? 5 : 7) : 3;
}

int MapDropBoxKind(int kind) {
    constexpr int kKinds[] = {11, 12, 13, 14, 0, 15, 16};
    return kind >= 1 && kind <= static_cast<int>(std::size(kKinds)) ? kKinds[kind - 1] : -1;
}

void MakeRingPoints(std::vector<LTVector>& out, const LTVector& centre, float radius, int count) {
    if (count <= 0) return;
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
    return type && std::ranges::any_of(std::array{31, 47, 66},
                                       [&](int flag) { return ContainsByte10(type->VVIPCharBuffFlag, flag); });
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
    constexpr int kBossLevel = 7;
    return GetRoomInfo()->nAILevel == kBossLevel && GetDifficultyInGroupOf3() == kDifficultyHard &&
           GetAIStageKind() == kBossStage;
}

int GetAISection() {
    const int level = GetRoomInfo()->nAILevel;
    if (level == 30) return 0;
    if (level == 31) return 1;
    return IsAIGameType(GetGameType()) && IsTimedBossLevel() ? 1 : -1;
}

bool IsBelowTheMap(const LTVector& position) {
    if (GetRoomInfo()->bStartWithAnyPlayer) return false;
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map && map->HellPosY > position.y;
}
