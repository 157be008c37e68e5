// A match against monsters whose rows a test writes. The players stand in slots 8 to 12.
#pragma once

#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "data/map_bute.h"
#include "host/host_tables.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "shell/shell_state.h"
#include "tests/player/life_fixture.h"
#include "tests/support/ground.h"

#include <string>
#include <vector>

// Builds the match in two stages. StartMonsters writes the tables that describe the monsters,
// starts the server and then calls StartWorld, which loads the level and starts the round. A test
// may set another level and call StartWorld again to play the same rows there. An ASSERT that
// fails inside these helpers ends just the helper, and the test itself goes on.
class MonstersFixture : public LifeFixture {
protected:
    explicit MonstersFixture(std::initializer_list<std::string_view> weapons = {"", "(AmmoDamage 10)"})
        : LifeFixture(weapons) {}

    void SetTable(int id, const std::string& text) {
        engine.SetTable(id, host::ParseHostTable(text, std::to_string(id)));
    }

    /// Each row: key, round, type of the monster, count, time mode, time value, then what else it needs by name.
    void StartMonsters(const std::string& rows) {
        SetTable(kAIModelTable,
                 "id:i kind:i start_move:i model:t value_2:f value_3:i boss_hp:i\n"
                 "1 1 0 monster.ltb 1 1\n2 2 0 boss.ltb 1 1 1\n");
        // A row picks its type by the id here: 10 has kind 1, health 100 and a corpse time of 5 s.
        SetTable(kAIObjectTypeTable, "id:i ai_kind:i health:i corpse_time:f\n10 1 100 5\n20 2 500 5\n30 9 100 5\n");
        SetTable(kAIStrengthTable, "id:i health_factor:f move_factor:f damage_scale:f\n1 1 1 1\n");
        SetTable(kAIWeaponTable, "id:i weapon:i attack_range:f\n1 1 100\n");
        SetTable(kAILevelTable,
                 "map:i stage:i level:i burrow_chance:i kill_timer:f kill_timer_threshold:i default_weapon_0:i "
                 "default_weapon_1:i\n1 0 1 101 10 2 7 -1\n1 0 2 101 10 0 7 -1\n");
        SetTable(kAIDataTable, "id:i\n1\n");
        ASSERT_EQ(engine.Start(kGameTypeAI, true, true, true), StartResult::Ok);
        engine.SetLevel("test", {});
        SetRows(rows);
        StartWorld();
    }
    /// The same monsters in a world of their own.
    void StartWorld() {
        ASSERT_TRUE(engine.LoadWorld("test") && engine.StartWorld());
        SetTable(kOptionsTable, "name:t value:i\nUSE_TABLEDATA 1\n");
        SetTable(kMapTable, "id:i unused_1..9:i map_rule_type:i\n1\n2\n  map_rule_type 12\n");
        SetTable(kSpotWeaponTable, "id:i weapons:i[]\n1\n");
        ASSERT_TRUE(LoadMapButeTable());
        // Row writes 1 as the map too, so its monsters belong to the map chosen here.
        g_pSShell->m_nMapIndex = 1;
        LoadPlain(*g_pNavMeshManager);
        GetRoomInfo()->nGameType = kGameTypeAI;
        // The flags are set by hand, so the round counts as started before the manager is asked to
        // start it.
        g_pRoundMgr->m_bRoundStarted = g_pRoundMgr->m_bCountedRound = true;
        ASSERT_NE(g_pAIServerObjectManager, nullptr);
        g_pAIRespawnPointManager->AddRespawnPoint(0, {});
        Manager().PrepareMatch();
        Manager().StartRound(0);
    }
    void SetRows(const std::string& rows) {
        SetTable(
            kAIControlTable,
            "control_key:i round:i object_type_id:i count:i time_mode:i time_value:i respawn_interval:f control_type:i "
            "burrow_key:i map:i stat_id:i ai_table_index:i weapon_id:i wait_group_key:i destination_key:i "
            "linked_ai_index:i spawn_param:i spawn_move_mode:i combine_key:i start_state:i\n" +
                rows);
    }
    /// The fixed end of a row.
    static std::string Row(const std::string& values, float respawnInterval = 0, int controlType = 0,
                           int burrowKey = -1) {
        // The four ones are map, stat, AI table and weapon; the three -1 are wait group,
        // destination and linked AI. The columns after those are left out. A test can name them on
        // an indented line below the row, as the map table does with map_rule_type.
        return values + " " + std::to_string(respawnInterval) + " " + std::to_string(controlType) + " " +
               std::to_string(burrowKey) + " 1 1 1 1 -1 -1 -1\n";
    }

    static AIServerObjectManager& Manager() { return *g_pAIServerObjectManager; }
    static void RunManager(float seconds) {
        // The round clock moves along with the manager, but no engine frame runs. 0.1 gives one
        // update, 7 about 70.
        for (float time = 0; time < seconds; time += 0.1f) {
            g_pRoundMgr->m_fRoundPlayTime += 0.1f;
            Manager().Update(0.1f);
        }
    }
    /// Control keys of those in play, in order of their AI indices.
    static std::vector<int> GetKeys() {
        std::vector<int> keys;
        for (const auto& [index, object] : Manager().m_mapAIObjects) keys.push_back(object->m_nOwnerIndex);
        return keys;
    }
    static AIServerObject& Monster(int controlKey) {
        // The key must belong to a monster in play, because the lookup's result is used at once.
        // An object of another class makes the cast throw.
        return dynamic_cast<AIServerObject&>(*Manager().FindAIObjectByControlKey(controlKey));
    }
    /// As the chains kill their own.
    static void Slay(AIServerObjectBase& monster) {
        // Far more than the highest health in the type table, which is 500.
        DamageStruct{.m_fDamageAmount = 100000, .m_eDamageType = kDamageChain}.Send({}, monster.m_hObject, true);
    }
};
