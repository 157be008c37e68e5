// What a room gets from the tables when its mode is set up.
#include "data/host_tables.h"
#include "data/map_bute.h"
#include "data/table_searches.h"
#include "engine/host_table.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/utils.h"

namespace {

// A squared distance, 250 * 250 = 62500, and it is stored in the room like that. Don't compare it
// with a plain length.
constexpr float kReviveDistance = 250.0f * 250.0f;

// The common form of a level's values, whether they come from the table or from the constants
// below, so that StartFirstLevel needn't know the source.
struct AILevelValues {
    float m_fRoundTime;
    int m_nGoal;
    int m_nBaseLife;
    float m_fAttackBonus;
    float m_fReviveWait;
    float m_fAmmoRate;
};

// The values go by position, in the order of the fields. The two modes differ only in the wait for
// a revival, 60 against 40. The 2 lives reach the room as they stand, as only ReadLevel converts
// with ToLives.
constexpr AILevelValues kAI2Values{120, 10, 2, 0, 60, 3};
constexpr AILevelValues kAI3Values{120, 10, 2, 0, 40, 3};

// The caller checks the row first. Only base_life is converted on the way; the other columns are
// taken over as they are.
AILevelValues ReadLevel(HostRow row) {
    return {.m_fRoundTime = row.Real("time_limit"),
            .m_nGoal = row.Int("kill_quota"),
            .m_nBaseLife = ToLives(row.Int("base_life")),
            .m_fAttackBonus = row.Real("attack_bonus"),
            .m_fReviveWait = row.Real("revive_wait"),
            .m_fAmmoRate = row.Real("ammo_rate")};
}

// Sets the level to 1, which is also the level SetupAIModeRoom looks up in the table. The distance
// and the two limits don't depend on the mode.
void StartFirstLevel(RoomInfo& room, const AILevelValues& values) {
    room.fRoundTime = values.m_fRoundTime;
    room.nGoal = values.m_nGoal;
    room.nAILevel = 1;
    room.nBaseLife = values.m_nBaseLife;
    room.fAIAttackBonus = values.m_fAttackBonus;
    room.fReviveDistance = kReviveDistance;
    room.fReviveWait = values.m_fReviveWait;
    room.fAIAmmoRate = values.m_fAmmoRate;
    room.nReviveLimit = 999;
    room.nHealLimit = 99000;
}

}  // namespace

// Leads a form back to the one its group is based on: 5 gives 4, and 9 gives 7. Numbers outside
// the groups, such as 0, 23 or 28, give 0.
int GetNanoBaseForm(int form) {
    struct Range {
        int first, last, base;
    };
    // The base needn't be the first of its range: forms 1 to 3 all give 2.
    constexpr Range kRanges[] = {{1, 3, 2}, {4, 6, 4}, {7, 9, 7}, {10, 12, 10}, {13, 15, 13}, {25, 27, 25}};
    // These forms belong to no group and stand for themselves: 18 gives 18.
    if (form >= 16 && form <= 21) return form;
    for (const Range& range : kRanges)
        if (form >= range.first && form <= range.last) return range.base;
    return 0;
}

bool CRoundMgr::SetupNanoRoomDefaults() {
    RoomInfo& room = *GetRoomInfo();
    // The whole struct is replaced, so fields that aren't named here fall back to their defaults
    // and nothing of an earlier setup stays.
    room.tNano = {.nGain = 1, .nLifeGain = 2, .nAbsorbGain = 3, .nRegain = 200, .nLifeLimit = -1};
    // Without a table ApplyHealthTable returns kUsualHealth, so clearing both pointers also takes
    // back the health rules of an earlier mode.
    room.pNano3HPTable = room.pZeda4HPTable = nullptr;
    return true;
}

bool CRoundMgr::SetupZeda4Room() {
    // Has to come first, because it clears the very pointer that is set next.
    SetupNanoRoomDefaults();
    GetRoomInfo()->pZeda4HPTable = g_pServer->GetHostTable(kZeda4HealthTable);
    return true;
}

// If the settings table or its first row is missing, only nGain is set. The other settings and
// both health tables then keep what they had, and the caller gets false.
bool CRoundMgr::SetupNano3Room() {
    RoomInfo& room = *GetRoomInfo();
    const HostTable* const settings = g_pServer->GetHostTable(kNano3SettingsTable);
    // An empty HostRow tests as false, so a missing table and a missing row end in the same
    // branch.
    const HostRow row = settings ? settings->GetRowAt(0) : HostRow{};
    if (!row) {
        room.tNano.nGain = 1;
        return false;
    }
    room.tNano = {.anGaugeStep = {row.Int("gauge_step_1"), row.Int("gauge_step_2"), row.Int("gauge_step_3")},
                  .nHeroPoints = row.Int("hero_points"),
                  .nGain = row.Int("gain"),
                  .nLifeGain = row.Int("life_gain"),
                  .nAbsorbGain = row.Int("absorb_gain"),
                  .nRegain = row.Int("regain"),
                  .nDamageStep = row.Int("damage_step"),
                  .nGaugeMax = row.Int("gauge_max"),
                  .nLifeLimit = row.Int("life_limit"),
                  .fReentryFactor = row.Real("re_entry_factor"),
                  .bGrowth = row.Bool("growth"),
                  .nHero = static_cast<std::uint8_t>(row.Int("hero")),
                  .nHeroWeapon = row.Int("hero_weapon")};
    room.pNano3HPTable = g_pServer->GetHostTable(kNano3HealthTable);
    room.pZeda4HPTable = g_pServer->GetHostTable(kZeda4HealthTable);
    return true;
}

// All conditions are tested before the room is touched, so false means that nothing was changed.
// The level table is required even in the modes that take their values from the constants.
bool CRoundMgr::SetupAIModeRoom() {
    RoomInfo& room = *GetRoomInfo();
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    const HostTable* const levels = g_pServer->GetHostTable(kAILevelTable);
    if (!IsAIGameType(room.nGameType) || !map || !levels) return false;
    // Must be set before the lookup below, which uses it as the second key.
    room.nStage = StageRowKey(map->MapRuleSubType, room.nDifficulty);
    if (room.nGameType == kGameTypeAI) {
        // Without a row the level values stay as they were and the result is still true. The error
        // is logged only when the room has users.
        if (const HostRow row = levels->FindRowByKey3(GetCurrentMapIndex(), room.nStage, 1)) {
            StartFirstLevel(room, ReadLevel(row));
            m_bDropGoal = row.Bool("ai_value_h");
        } else if (GetUserCount() > 0) {
            PrintLog(PrintLevel::Error, "Host table %d has no row for map %d, stage %d, level 1: nobody can play there",
                     int{kAILevelTable}, GetCurrentMapIndex(), room.nStage);
        }
    } else {
        // Every AI mode other than kGameTypeAI and kGameTypeAI2 gets kAI3Values. m_bDropGoal isn't
        // touched on this path.
        StartFirstLevel(room, room.nGameType == kGameTypeAI2 ? kAI2Values : kAI3Values);
    }
    return true;
}

void CRoundMgr::LoadGhostMatchSettings() {
    const HostTable* const table = g_pServer->GetHostTable(kGhostMatchTable);
    const HostRow row = table ? table->GetRowAt(0) : HostRow{};
    // With no row m_GhostMatch keeps its present values; otherwise it is replaced as a whole
    // below.
    if (!row) return;
    const auto real = [&](const char* column) { return row.Real(column); };
    m_GhostMatch = {
        .m_afRegainStep = {real("regain_step_0"), real("regain_step_1"), real("regain_step_2")},
        .m_afDecayStep = {real("ghost_decay_step_0"), real("ghost_decay_step_1")},
        .m_afLevel = {real("ghost_level_0"), real("ghost_level_1"), real("ghost_level_2")},
        .m_afShotCost = {real("shot_cost_other"), real("shot_cost_1"), real("shot_cost_2"), real("shot_cost_3"),
                         real("shot_cost_4"), real("shot_cost_5")},
        .m_afShotThreshold = {real("shot_threshold_0"), real("shot_threshold_1")},
        .m_afShotDecayDelay = {real("decay_delay_0"), real("decay_delay_1")},
        .m_afShotDecayInterval = {real("decay_interval_0"), real("decay_interval_1")},
        .m_afShotDecayAmount = {real("decay_amount_0"), real("decay_amount_1")},
    };
}
