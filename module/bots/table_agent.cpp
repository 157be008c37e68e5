/*
 * Looks up in the host tables which bots a room has and how they play, and draws among the choices
 * found there. BotRoomDataAgent goes from level and weapon mode to the room's set, and from a
 * slot's column there to a bot type. BotTableHostAgent turns tuning rows into styles and keeps
 * them by level, weapon class and variant. FillRoomBotInfo ties the two together: it picks the
 * plain or the squad tables for both, and must run before the room's slots are asked about.
 */
#include "bots/table_agent.h"

#include "bots/bot_data.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <set>

namespace TableAgent {

namespace {

constexpr int kAnyWeaponClass = -1;
constexpr int kDefaultMelee = 5;  // weapon id

// Columns that are one of several.
constexpr int kFirstBotType = 2;  // of a room's set
// Item slots 0 to 3 take columns 3 to 6, which is why armour begins at 7.
constexpr int kFirstItems = 3;    // of a bot's type
constexpr int kFirstArmour = 7;

// A missing table and a missing row look the same to callers: an empty row that tests as false.
HostRow FindPair(int table, int level, int key) {
    const HostTable* const rows = g_pServer->GetHostTable(table);
    return rows ? rows->FindRowByKeyPair(level, key) : HostRow{};
}

// All values get the same weight, so one that is listed twice is twice as likely: of 4, 4, 9, the
// 4 comes up two times in three.
int PickAny(const std::vector<std::int32_t>& values, int otherwise) {
    WeightedVector<int> choice;
    for (const std::int32_t value : values) choice.Add(100, value);
    return choice.IsEmpty() ? otherwise : choice.Pick();
}

// A list in the table may be shorter than the array it fills. Places beyond its end count as 0,
// and so do negative weights.
int GetWeight(const std::vector<std::int32_t>& weights, std::size_t index) {
    return index < weights.size() ? std::max(weights[index], 0) : 0;
}

BotTuning ReadTuning(HostRow row) {
    BotTuning tuning{
        .m_nReadyDelayMin = row.Int("ready_delay_min"),
        .m_nReadyDelayMax = row.Int("ready_delay_max"),
        .m_nFireRestMin = row.Int("fire_rest_min"),
        .m_nFireRestMax = row.Int("fire_rest_max"),
        .m_nBurstLengthMin = row.Int("burst_length_min"),
        .m_nBurstLengthMax = row.Int("burst_length_max"),
        .m_nAttackPeriodMin = row.Int("attack_period_min"),
        .m_nAttackPeriodMax = row.Int("attack_period_max"),
        .m_nHitChanceDistance = row.Int("hit_chance_distance"),
        .m_fHitChanceBase = row.Real("hit_chance_base"),
        .m_nAimError = row.Int("aim_error_value"),
        .m_fSightRange = row.Real("sight_range"),
        .m_nViewAngle = row.Int("view_angle"),
        .m_fHearingRange = row.Real("hearing_range"),
        .m_fEngageRange = row.Real("engage_range"),
        .m_fAttackRange = row.Real("attack_range_value"),
        .m_nTrackChance = row.Int("track_chance"),
        .m_nTrackTime = row.Int("track_time"),
        .m_nWalkPathChanceBonus = row.Int("walk_path_chance_bonus"),
        .m_nJumpPathChanceBonus = row.Int("jump_path_chance_bonus"),
        .m_nCrouchChance = row.Int("crouch_chance"),
        .m_nGrenadeChangeChanceBonus = row.Int("grenade_change_chance_bonus"),
        .m_bFastDefuse = row.Bool("fast_defuse"),
    };
    for (std::size_t i = 0; i < tuning.m_anHitPartWeight.size(); ++i)
        tuning.m_anHitPartWeight[i] = GetWeight(row.Ints("hit_part_weight"), i);
    for (std::size_t i = 0; i < tuning.m_anAttackKindWeight.size(); ++i)
        tuning.m_anAttackKindWeight[i] = GetWeight(row.Ints("attack_kind_weight"), i);
    return tuning;
}

// Parts with weight 0 are left out: weights 20, 0, 30 give part 2 with 20 and part 5 with 30. With
// three zeros there is nothing to draw from.
WeightedVector<int> GetHitParts(const BotTuning& tuning) {
    constexpr std::array<int, 3> kParts{2, 3, 5};
    WeightedVector<int> parts;
    for (std::size_t i = 0; i < kParts.size(); ++i)
        if (const int weight = tuning.m_anHitPartWeight[i]) parts.Add(weight, kParts[i]);
    return parts;
}

/// The first kind is always among them.
WeightedVector<int> GetAttackKinds(const BotTuning& tuning) {
    WeightedVector<int> kinds;
    for (int kind = static_cast<int>(tuning.m_anAttackKindWeight.size()) - 1; kind > 0; --kind)
        if (const int weight = tuning.m_anAttackKindWeight[static_cast<std::size_t>(kind)]) kinds.Add(weight, kind);
    // A weight of at least 1 keeps the choice from being empty: when all five weights are 0, kind
    // 0 is the only one to draw.
    kinds.Add(std::max(tuning.m_anAttackKindWeight[0], 1), 0);
    return kinds;
}

}  // namespace

// ---- Who plays in the room

void BotRoomDataAgent::FillRoomBotInfo(int level, int weaponMode) {
    // FindRoomSet reads these fields and m_eSets, so they have to be set before the checks further
    // down.
    m_nLevel = level;
    m_nWeaponMode = weaponMode;
    const bool hasSquads = GetGameType() == kGameTypeBotTeamMatch;
    m_eSets = hasSquads ? kSquadBotSetTable : kBotSetTable;
    m_eTuning = hasSquads ? kSquadBotTuningTable : kBotTuningTable;
    BotTableHostAgent& playing = BotTableHostAgent::GetInstance();
    if (hasSquads)
        playing.LoadSquadHostTables();
    else
        playing.LoadHostTables();
    ReportMissingTables({m_eSets, kBotTypeTable, kBotRoomNameTable, m_eTuning});
    // A table that isn't there has been dealt with by the call above; this message is for a table
    // that lacks the row.
    if (g_pServer->GetHostTable(m_eSets) && !FindRoomSet())
        PrintLog(PrintLevel::Error, "Host table %d has no set for the bots of the match: level %d, weapon mode %d.",
                 static_cast<int>(m_eSets), level, weaponMode);
    ReportUnknownTypes();
}

void BotRoomDataAgent::ReportUnknownTypes() const {
    const HostRow set = FindRoomSet();
    // Several slots may name the same type, and the set makes sure that each unknown id is logged
    // once.
    std::set<int> unknown;
    for (int slot = 0; set && slot < kMaxPlayers; ++slot)
        if (!FindBotType(slot)) unknown.insert(set.Int(kFirstBotType + slot));
    for (const int id : unknown)
        PrintLog(PrintLevel::Error, "Host table %d has no bot type %d.", static_cast<int>(kBotTypeTable), id);
}

HostRow BotRoomDataAgent::FindRoomSet() const { return FindPair(m_eSets, m_nLevel, m_nWeaponMode); }

// Two steps: slot 3 reads column 5 of the room's set, and the id found there is searched for in
// the type table. The row is empty if either step fails or the slot is out of range.
HostRow BotRoomDataAgent::FindBotType(int slot) const {
    const HostTable* const types = g_pServer->GetHostTable(kBotTypeTable);
    const HostRow set = FindRoomSet();
    if (!types || !set || !IsSlot(slot)) return {};
    const int id = set.Int(kFirstBotType + slot);
    return types->FindRow([=](HostRow row) { return row.Int("id") == id; });
}

// The type of the bot in the slot decides its level, which may differ from the room's. The room's
// level stands in when no type is found; the weapon key below works the same way.
int BotRoomDataAgent::GetSlotBotLevel(int slot) const {
    const HostRow type = FindBotType(slot);
    return type ? type.Int(0) : m_nLevel;
}

int BotRoomDataAgent::GetSlotBotWeapon(int slot) const {
    const HostRow type = FindBotType(slot);
    return type ? type.Int(1) : m_nWeaponMode;
}

int BotRoomDataAgent::PickSlotCharacter(int slot) const { return PickAny(FindBotType(slot).Ints("characters"), 0); }

namespace {

// The set only holds the number of a name; text and value are in the name table.
HostRow FindName(HostRow set) {
    const HostTable* const names = g_pServer->GetHostTable(kBotRoomNameTable);
    return names && set ? names->FindRowById(set.Int("name_id")) : HostRow{};
}

}  // namespace

const std::string& BotRoomDataAgent::GetRoomBotName() const { return FindName(FindRoomSet()).Text("text"); }
int BotRoomDataAgent::GetRoomBotNameValue() const { return FindName(FindRoomSet()).Int("value"); }

// Collects column 2 of the rows that match both level and class, then draws one of them. Unlike
// FindTuningRow, it doesn't turn to the rows for any class.
int BotRoomDataAgent::PickTableVariant(int level, int weaponClass) const {
    const HostTable* const tuning = g_pServer->GetHostTable(m_eTuning);
    std::vector<std::int32_t> variants;
    for (int i = 0; tuning && i < tuning->GetRowCount(); ++i)
        if (const HostRow row = tuning->GetRowAt(i); row.Int(0) == level && row.Int(1) == weaponClass)
            variants.push_back(row.Int(2));
    return variants.empty() ? -1 : variants[static_cast<std::size_t>(GetRandomInt(0, std::ssize(variants) - 1))];
}

// ---- How a bot plays

void BotTableHostAgent::LoadHostTables() { Load(kBotTuningTable, kBotTypeTable); }
void BotTableHostAgent::LoadSquadHostTables() { Load(kSquadBotTuningTable, kSquadBotTypeTable); }

void BotTableHostAgent::Load(HostTableNumber tuning, HostTableNumber types) {
    m_eTuning = tuning;
    m_eTypes = types;
    // The keys don't say which table a style came from, so styles of the other table would pass
    // for the new one's. References that GetTuning gave out before end here too.
    m_Styles.clear();
}

/// Rows for any class of weapons serve where a class has none of its own.
HostRow BotTableHostAgent::FindTuningRow(const Key& key) const {
    const HostTable* const table = g_pServer->GetHostTable(m_eTuning);
    if (!table) return {};
    // Level and variant must fit in both searches; only the class is relaxed in the second.
    // Variant -1 accepts any, so the first row that fits is taken.
    const auto find = [&](int weaponClass) {
        return table->FindRow([=](HostRow row) {
            return row.Int(0) == key.m_nLevel && row.Int(1) == weaponClass &&
                   (key.m_nVariant == -1 || row.Int(2) == key.m_nVariant);
        });
    };
    const HostRow row = find(key.m_nWeaponClass);
    return row ? row : find(kAnyWeaponClass);
}

// The reference stays good while other styles are added, since a map doesn't move its entries, but
// only until the next Load.
const BotTableHostAgent::Style& BotTableHostAgent::GetStyle(const BotDataContainer& bot) {
    const Key key{static_cast<int>(bot.m_nBotLevel), bot.GetWeaponClassType(), bot.GetCurrentWeaponValue()};
    const auto known = m_Styles.find(key);
    if (known != m_Styles.end()) return known->second;
    const HostRow row = FindTuningRow(key);
    // A style is stored even when no row was found, so this is logged once for each key and not at
    // every question. Rooms without a set of bots stay silent.
    if (!row && BotRoomDataAgent::GetInstance().HasSet())
        PrintLog(PrintLevel::Error, "Host table %d doesn't say how bots of level %d play with weapons of class %d.",
                 static_cast<int>(m_eTuning), key.m_nLevel, key.m_nWeaponClass);
    const BotTuning tuning = ReadTuning(row);
    return m_Styles.emplace(key, Style{tuning, GetHitParts(tuning), GetAttackKinds(tuning)}).first->second;
}

const BotTuning& BotTableHostAgent::GetTuning(const BotDataContainer& bot) { return GetStyle(bot).m_Tuning; }
int BotTableHostAgent::PickHitPart(const BotDataContainer& bot) { return GetStyle(bot).m_HitParts.Pick(); }
int BotTableHostAgent::PickAttackKind(const BotDataContainer& bot) { return GetStyle(bot).m_AttackKinds.Pick(); }

HostRow BotTableHostAgent::FindLoadout(int level, int weaponKey) const { return FindPair(m_eTypes, level, weaponKey); }

// Slot 2 draws from the list in column 5. An empty list gives -1, except for melee, where the bot
// gets the default weapon.
int BotTableHostAgent::PickWeaponItem(int slot, int level, int weaponKey) const {
    return PickAny(FindLoadout(level, weaponKey).Ints(kFirstItems + slot),
                   slot == kTargetSlotMelee ? kDefaultMelee : -1);
}

int BotTableHostAgent::GetArmourKey(int level, int weaponKey, int index) const {
    const HostRow type = FindLoadout(level, weaponKey);
    // The index is checked because it is added to a column number: 0 reads column 7, 1 reads
    // column 8, and others would land on unrelated columns.
    return type && (index == 0 || index == 1) ? type.Int(kFirstArmour + index) : -1;
}

}  // namespace TableAgent
