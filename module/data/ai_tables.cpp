/*
 * Turns rows of the host's tables into plain records. Apart from FindAIObjectTypeColumns, which
 * returns the row itself, the Find functions get their row through FindRow, give nothing when it
 * is empty, and otherwise read it column by column into a fresh struct. Nothing is cached, so a
 * call costs a lookup and a read of each column it names. Column names are plain strings, so the
 * compiler can't match them with the tables. Values keep the unit that the table has.
 */
#include "data/ai_tables.h"

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"

namespace {

// A missing table and a missing id both end in an empty HostRow, so callers need a single test.
HostRow FindRow(HostTableNumber number, int id) {
    const HostTable* const table = g_pServer->GetHostTable(number);
    return table ? table->FindRowById(id) : HostRow();
}

// From "bound_a_" and 2 comes "bound_a_2".
std::string Numbered(const char* name, int number) { return name + std::to_string(number); }

}  // namespace

// aiKind is the id of the row; nKind is filled from the column "kind" and needn't be the same
// number.
std::optional<AIModelRow> FindAIModelRow(int aiKind) {
    const HostRow row = FindRow(kAIModelTable, aiKind);
    if (!row) return {};
    // Designated initializers have to keep the order in which ai_tables.h declares the fields;
    // moving a field there means moving it here.
    return AIModelRow{.nKind = row.Int("kind"),
                      .nStartMove = row.Int("start_move"),
                      .vecParts = row.Ints("parts"),
                      .bBossHP = row.Bool("boss_hp"),
                      .bReportKill = row.Bool("report_kill"),
                      .strDeathEffect = row.Text("death_effect"),
                      .strDeathSound = row.Text("death_sound"),
                      .bStayAirborne = row.Bool("stay_airborne")};
}

std::optional<AIObjectTypeRow> FindAIObjectTypeRow(int id) {
    const HostRow row = FindRow(kAIObjectTypeTable, id);
    if (!row) return {};
    // The place in afDamageByClass is the class, so index 3 has to read damage_class_3; a swap
    // would compile and give weapons the damage of another class. Letters in the record stand
    // against numbers in the table: fDiveDepthA reads dive_depth_1 and fDiveDepthB dive_depth_2,
    // though B is declared first.
    return AIObjectTypeRow{
        .nId = row.Int("id"),
        .strClassName = row.Text("class_name"),
        .nSpawnGuardTime = row.Int("spawn_guard"),
        .nHealth = row.Int("health"),
        .afDamageByClass = {row.Real("damage_class_0"), row.Real("damage_class_1"), row.Real("damage_class_2"),
                            row.Real("damage_class_3"), row.Real("damage_class_4"), row.Real("damage_class_5")},
        .fMoveSpeed = row.Real("speed"),
        .nAIKind = row.Int("ai_kind"),
        .fKillExperience = row.Real("kill_experience"),
        .bDeathNotice = row.Bool("death_notice"),
        .nSearchFlag = row.Int("search_flag"),
        .strSpawnAnimation = row.Text("spawn_animation"),
        .fAnimRate = row.Real("animation_rate"),
        .fAnimRateSaved = row.Real("saved_animation_rate"),
        .fDwellTime = row.Real("dwell_time"),
        .bDropEffect = row.Bool("drop_effect"),
        .fLifeTime = row.Real("life_time"),
        .nKillReward = row.Int("kill_reward"),
        .fKillRewardValue = row.Real("kill_reward_value"),
        .bBoss = row.Bool("boss"),
        .fDiveDepthB = row.Real("dive_depth_2"),
        .fDiveDepthA = row.Real("dive_depth_1"),
        .bBossAnim = row.Bool("boss_animation"),
        .bKillAllOnDeath = row.Bool("kill_all"),
        .fKnock = row.Real("knock"),
        .fWeight = row.Real("weight"),
        .nKnockAnimLimit = row.Int("knock_limit"),
        .nDamageMessageId = row.Int("damage_message"),
        .bDeathDestruct = row.Bool("death_destruct"),
        .fKillPoints = row.Real("kill_points"),
        .bShowSync = row.Bool("show_sync"),
        .strDownAnim = row.Text("down_animation"),
        .bHitCap = row.Bool("hit_cap"),
        .nHitCapTime = row.Int("hit_cap_time"),
        .bModeA = row.Bool("mode_1"),
        .nFlyTime = row.Int("fly_time"),
        .bModeB = row.Bool("mode_2"),
        .bItemDrop = row.Bool("item_drop"),
        .fCorpseTime = row.Real("corpse_time")};
}

// Spares the reading of more than forty columns. ai_tables.h only declares HostRow, so a caller
// has to include engine/host_table.h, and it must test the row, which is empty where nothing was
// found.
HostRow FindAIObjectTypeColumns(int id) { return FindRow(kAIObjectTypeTable, id); }

std::optional<AIStrengthRow> FindAIStrengthRow(int id) {
    const HostRow row = FindRow(kAIStrengthTable, id);
    // Nothing is not the same as an empty AIStrengthRow: the factors in that are 0, not 1, and
    // multiplying by them would wipe out the values they scale.
    if (!row) return {};
    return AIStrengthRow{.fHealthFactor = row.Real("health_factor"),
                         .fMoveFactor = row.Real("move_factor"),
                         .fKillFactor = row.Real("kill_factor"),
                         .fDamageScale = row.Real("damage_scale"),
                         .nLevelBonus = row.Int("level_bonus")};
}

std::optional<AIWeaponRow> FindAIWeaponRow(int id) {
    const HostRow row = FindRow(kAIWeaponTable, id);
    if (!row) return {};
    return AIWeaponRow{.strName = row.Text("first_name"),
                       .strName2 = row.Text("second_name"),
                       .nWeaponId = row.Int("weapon"),
                       .nDamage = row.Int("damage"),
                       .fRangeScale = row.Real("range_scale"),
                       .fAttackRange = row.Real("attack_range"),
                       .fChaseRange = row.Real("chase_range"),
                       .fSightRange = row.Real("sight_range"),
                       .bAura = row.Bool("aura"),
                       .fAuraInterval = row.Real("aura_interval"),
                       .fAuraRange = row.Real("aura_range")};
}

std::optional<AIDataRow> FindAIDataRow(int id) {
    const HostRow row = FindRow(kAIDataTable, id);
    if (!row) return {};
    // Times stay in milliseconds, while AIObjectTypeRow counts in seconds: 1500 here is 1.5 there.
    // The model table has a start_move column too, which is a separate value.
    return AIDataRow{.nThinkInterval = row.Int("think_interval"),
                     .nStartMove = row.Int("start_move"),
                     .nPickRule = row.Int("pick_rule"),
                     .bCanAttack = row.Bool("can_attack"),
                     .bMoveWhileAttacking = row.Bool("move_while_attacking"),
                     .nAttackDelay = row.Int("attack_delay"),
                     .nAttackDelay2 = row.Int("attack_delay_2"),
                     .nTargetingType = row.Int("targeting_type"),
                     .nScanInterval = row.Int("scan_interval"),
                     .nTargetingSub = row.Int("targeting_sub"),
                     .nTargetingParam = row.Int("targeting_param"),
                     .nSkillSet = row.Int("skill_set"),
                     .nSkillTime = row.Int("skill_time"),
                     .nStrikeRule = row.Int("strike_rule"),
                     .vecStrikes = row.Ints("strikes"),
                     .nBoundMin = row.Int("bound_min"),
                     .nBoundMax = row.Int("bound_max"),
                     .nPhaseTable = row.Int("phase_table")};
}

std::optional<AIPhaseRow> FindAIPhaseRow(int id) {
    const HostRow row = FindRow(kBossPhaseTable, id);
    if (!row) return {};
    AIPhaseRow phases;
    // The array sets how many groups are read: its 4 phases take condition_0 to condition_3 and
    // their siblings. A fifth phase in the array would also ask for condition_4, so the table must
    // grow with it.
    for (int i = 0; AIPhaseRow::Phase & phase : phases.aPhases) {
        // Each temporary string lives until the end of the whole assignment, so c_str() stays
        // valid while its column is read.
        phase = {.nCondition = row.Int(Numbered("condition_", i).c_str()),
                 .fBoundA = row.Real(Numbered("bound_a_", i).c_str()),
                 .fBoundB = row.Real(Numbered("bound_b_", i).c_str()),
                 .nAction = row.Int(Numbered("action_", i).c_str()),
                 .nActionValue = row.Int(Numbered("action_value_", i).c_str()),
                 .nPhase = row.Int(Numbered("phase_", i).c_str())};
        // Raised only after all six columns are read, so that a phase doesn't mix two groups.
        ++i;
    }
    return phases;
}

std::optional<AIChainRow> FindAIChainRow(int id) {
    // Id 0 is looked up like any other, and as it names the row for the whole rule, it can't serve
    // as a sign for "no chain".
    const HostRow row = FindRow(kChainTable, id);
    if (!row) return {};
    return AIChainRow{.fBaseMoveSpeed = row.Real("base_speed"),
                      .fPhaseValue1 = row.Real("phase_value"),
                      .nMinRunLength = row.Int("min_run_length"),
                      .fLinkSpacing = row.Real("link_spacing"),
                      .fMagnetRange = row.Real("magnet_range"),
                      .fRangeBoomRange = row.Real("range_boom_range"),
                      .fRangeBoomDamage = row.Real("range_boom_damage"),
                      .fGroupBoomRange = row.Real("group_boom_range"),
                      .fGroupBoomDamage = row.Real("group_boom_damage"),
                      .fPullSpeedRate = row.Real("pull_rate"),
                      .fEndDamage = row.Real("end_damage"),
                      .nReturnPoint = row.Int("return_point"),
                      .nChainWeaponId = row.Int("chain_weapon"),
                      .vecAttributeSkills = row.Ints("attribute_skills"),
                      .nEntryBoostTime = row.Int("entry_boost_time"),
                      .fEntryMoveSpeed = row.Real("entry_speed")};
}
