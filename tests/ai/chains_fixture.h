// Monsters that walk behind each other. A test says how far each one has come.
#pragma once

#include "ai/chains/chain_steps.h"
#include "ai/chains/chains.h"
#include "ai/level/map_tables.h"
#include "ai/states/controller.h"
#include "data/host_tables.h"
#include "script/script_host.h"
#include "tests/ai/monsters_fixture.h"

#include <string>
#include <vector>

// Sets up a line from kStart to kEnd with its tables, points and script rules, and gives tests the
// means to write rows, move the clock and read or rearrange the chains. StartChains comes first;
// the other helpers work on the monsters and chains it leads to.
class ChainsFixture : public MonstersFixture {
protected:
    static constexpr int kStart = 3, kEnd = 7;
    static constexpr LTVector kEndPlace{5000, 0, 0};

    void StartChains(const std::string& rows) {
        // Tests count on the numbers in row 1: spacing 200, speeds 300 and 100, boost 2, runs of
        // 3, end damage 30, explosions of 20 within 500. The 3 that ends row 0 is its return
        // point, the same as kStart.
        SetTable(kChainTable,
                 "id:i link_spacing:f entry_speed:f base_speed:f entry_boost_time:i min_run_length:i magnet_range:f "
                 "pull_rate:f end_damage:f return_point:i range_boom_range:f range_boom_damage:f\n"
                 "0 0 0 0 0 0 0 0 0 3\n1 200 300 100 2 3 9000 3 30 0 500 20\n");
        StartMonsters("");
        SetTable(kAIControlTable,
                 "control_key:i round:i object_type_id:i start_state:i time_value:i barrier_stage:i control_type:i "
                 "count:i map:i stat_id:i ai_table_index:i weapon_id:i spawn_param:i destination_key:i "
                 "chain_tuning_id_0..2:i burrow_key:i linked_ai_index:i wait_group_key:i\n" +
                     rows);
        g_pAIRespawnPointManager->AddRespawnPoint(kStart, {.m_vPosition = {0, 0, 0}});
        g_pAIMapPointManager->Add(kEnd, {.m_vPosition = kEndPlace});
        RunScriptString(
            "JumaRulePatternNum <- 1; JumaRuleNumPerPattern <- 3; JumaRuleRefreshAI <- 1;"
            "JumaRuleDamageRate <- 0.5; JumaRuleStartPatternTime <- 1.0;");
        // Comes last, so that the round finds the rows, both points and the rule variables in
        // place.
        Manager().StartRound(0);
    }
    /// Its key, type, state, the seconds before which it waits, barrier and control type.
    static std::string Walker(const std::string& values) {
        // The round, 1, goes in after the key: "4 10 5" becomes "4 1 10 5". The values need a
        // space somewhere, or insert throws.
        std::string row = values;
        row.insert(row.find(' '), " 1");
        // The 3 and 7 are kStart and kEnd written out and have to change with them. The three ones
        // after them choose tuning row 1.
        return row + " 1 1 1 1 1 3 7 1 1 1 -1 -1 -1\n";
    }
    // Keys count up from firstKey: Walkers(2, 4, 1) gives 4 and 5, both due at second 1.
    static std::string Walkers(int count, int firstKey = 1, int seconds = 0) {
        std::string rows;
        for (int i = 0; i < count; ++i)
            rows += Walker(std::to_string(firstKey + i) + " 10 5 " + std::to_string(seconds) + " 0 0");
        return rows;
    }

    // Sets the clock and runs nothing; a test still has to run the manager or call an update to
    // see the effect.
    void Wait(std::uint32_t milliseconds) { engine.SetMilliseconds(g_pServer->Milliseconds() + milliseconds); }

    static AIChainGroups& Chains() { return *Manager().m_pChains; }
    /// Control keys of each chain.
    static std::vector<std::vector<int>> GetChains() {
        std::vector<std::vector<int>> keys;
        for (const auto& [point, chains] : Chains().m_mapGroups)
            for (const AIChain& chain : chains) {
                keys.emplace_back();
                for (const AIChainLink& link : chain.links) {
                    keys.back().push_back(link.object->m_nOwnerIndex);
                    // Any look at the chains also checks that the indices kept in each monster
                    // match its real place.
                    EXPECT_EQ(&chain - chains.data(), link.object->m_nChainIndex);
                    EXPECT_EQ(&link - chain.links.data(), link.object->m_nLinkIndex);
                }
            }
        return keys;
    }
    /// Everybody is on the way, the first one farthest.
    void SpreadOut(double distance = 250) {
        // Counts down through all chains without starting over: 9750, 9500, 9250 and so on. The
        // default step of 250 is wider than the link spacing of 200, so neighbours do not touch.
        double progress = 10000;
        for (auto& [point, chains] : Chains().m_mapGroups)
            for (const AIChain& chain : chains)
                for (const AIChainLink& link : chain.links) {
                    link.object->m_nDestinationKey = kEnd;
                    link.object->m_dLineProgress = progress -= distance;
                    link.object->m_bAnnounced = true;
                }
    }
    // The kind is kept in the monster and again in its link, and both must agree. The monster has
    // to be in a chain of kStart, because its indices are used for the lookup.
    static void SetKind(int controlKey, int kind) {
        AIServerObject& monster = Monster(controlKey);
        monster.m_nRuleKey = kind;
        Chains()
            .FindChain(kStart, static_cast<std::size_t>(monster.m_nChainIndex))
            ->links[static_cast<std::size_t>(monster.m_nLinkIndex)]
            .attributeKind = kind;
    }
};
