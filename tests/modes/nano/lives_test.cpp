#include "data/host_tables.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "tests/support/played_match.h"

namespace {

struct LivesOfMutants : PlayedMatch {};

TEST_F(LivesOfMutants, AreThoseOfTheRound) {
    engine.SetTable(kNano3SettingsTable,
                    host::ParseHostTable("unused_0:i gauge_step_1..3:i hero_points:i gain:i life_gain:i n_7:i "
                                         "absorb_gain:i regain_delay:f regain:i n_11:i damage_step:i hero_weapon:i "
                                         "gauge_max:i life_limit:i re_entry_factor:f growth:i hero:i\n"
                                         "0 10 20 30 5 1 2 0 3 3 200 0 100 0 100 1 0.7 1 0\n",
                                         "test"));
    Begin({.gameType = kGameTypeNano3, .rounds = 3});
    for (const int round : {1, 2}) {
        SCOPED_TRACE(round);
        const auto findMutant = [&]() -> MatchClient* {
            for (const int slot : {0, 1, 8, 9})
                if (At(slot).Character().m_bNano) return &At(slot);
            return nullptr;
        };
        RunUntil([&] { return findMutant() != nullptr; });
        MatchClient& mutant = *findMutant();
        MatchClient& soldier = &mutant == &At(0) ? At(1) : At(0);
        for (const bool comesBack : {true, false}) {
            Run(5);  // until he isn't protected any more
            mutant.Character().m_nHealth = 10;
            Kill(soldier, mutant);
            Run(5.5f);
            EXPECT_EQ(mutant.Character().m_bAlive, comesBack);
        }
        RunUntil([&] { return !findMutant(); });  // the next round
    }
}

TEST_F(LivesOfMutants, AllCountForTheBestPlayerOfTheRound) {
    Begin({.gameType = kGameTypeNano3, .rounds = 3});
    MatchClient* mutant = nullptr;
    const auto findMutant = [&] {
        mutant = nullptr;
        for (const int slot : {0, 1, 8, 9})
            if (At(slot).Character().m_bNano) mutant = &At(slot);
        return mutant != nullptr;
    };
    RunUntil(findMutant);
    CPlayerObj& character = mutant->Character();
    MatchClient &victim = mutant == &At(0) ? At(1) : At(0), &soldier = mutant == &At(8) ? At(9) : At(8);
    Run(5);
    victim.StandAt(mutant->Feet() + LTVector{0, 0, 80});
    Run(0.2f);
    mutant->TakeWeapon(kTargetSlotMelee);
    Run(1);
    mutant->Shoot(victim, 50);
    ASSERT_TRUE(victim.Character().m_bNano);
    const std::uint32_t infections = character.m_nLifeNanoScore;
    EXPECT_EQ(infections, 1u);
    character.m_nHealth = 10;
    Kill(soldier, *mutant);
    RunUntil([&] { return character.m_bAlive; });
    EXPECT_TRUE(character.m_bNano);
    EXPECT_EQ(character.m_nLifeNanoScore, infections);
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    RunUntil([&] { return !character.m_bNano; });  // the next round
    EXPECT_EQ(character.m_nLifeNanoScore, 0u);
}

}  // namespace
