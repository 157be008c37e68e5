/*
 * Checks the random choices of the nano modes: how many players become mutants when the countdown
 * is over, how many heroes are drawn and with how many draws, and which slots a draw may return.
 * The results are random, so the tests compare counts, or narrow the field until one slot is left.
 */
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "tests/rules/round_fixture.h"

namespace {

// Replaces the real change by three plain writes, so that a test can count mutants by their flag
// and know them by their health.
struct Mutable : CCharacter {
    void BecomeNano(int health, int nanoId, std::uint8_t, bool, int) override {
        m_bNano = true;
        m_nHealth = health;
        m_nNanoCharacterId = nanoId;
    }
};

struct NanoCountdown : RoundFixture {};

TEST_F(NanoCountdown, TheFirstMutantsDependOnTheNumberOfPlayers) {
    StartFight(kGameTypeNano);
    // Each player enters below with his slot as his team, so the table needs a team for every
    // slot.
    g_pRoundMgr->m_TeamTable.SetTeamCount(kMaxPlayers);
    // Makes everybody human again with 100 health before it lets the countdown run out, so it can
    // be called again with more players.
    const auto choose = [&] {
        for (CCharacter* const character : g_pCharacterMgr->GetSlots())
            if (character) character->m_bNano = false, character->m_nHealth = 100;
        g_pRoundMgr->m_fNanoCountdown = 0;
        engine.RunFrame(0.5f);
        g_pRoundMgr->UpdateNanoCountdown();
        int mutants = 0;
        for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
            mutants += character && character->m_bNano;
        return mutants;
    };
    for (std::uint8_t slot = 0; slot < 8; ++slot) Enter<Mutable>(slot, slot);
    // Eight players give one mutant, the ninth brings a second.
    EXPECT_EQ(choose(), 1);
    Enter<Mutable>(8, 8);
    EXPECT_EQ(choose(), 2);
    for (std::uint8_t slot = 0; slot < 9; ++slot) {
        const CCharacter& character = *g_pCharacterMgr->GetCharacter(slot);
        // 5000 health must go with the mutants and with nobody else; the others keep the 100 that
        // choose gave them.
        EXPECT_EQ(character.m_nHealth == 5000, character.m_bNano) << int{slot};
    }
}

/// Draws without an end would keep the server busy.
TEST_F(NanoCountdown, DrawsHeroesOnceForEachPlayer) {
    // Two players can never supply 2147483647 heroes, so only a limit on the draws can end the
    // loop. The printed lines serve as the count of draws.
    engine.SetTable(kNano3PlayerCountTable,
                    host::ParseHostTable("min_players:i max_players:i nanos:i hero_chance:i heroes:i\n"
                                         "1 16 0 -1 2147483647\n",
                                         "counts"));
    StartFight(kGameTypeNano3);
    for (const std::uint8_t slot : {0, 1}) Enter<Mutable>(slot, slot);
    int draws = 0;
    engine.onPrint = [&](PrintLevel, std::string_view) { ++draws; };
    g_pRoundMgr->SelectNano3Hero();
    // The handler holds a reference to the local counter, so it must be gone before the test
    // returns.
    engine.onPrint = {};
    EXPECT_EQ(draws, kMaxPlayers);
}

TEST_F(NanoCountdown, ChoosesAsManyHeroesAsTheTableSays) {
    engine.SetTable(kNano3PlayerCountTable,
                    host::ParseHostTable("min_players:i max_players:i nanos:i hero_chance:i heroes:i\n"
                                         "1 16 0 100 3\n",
                                         "counts"));
    StartFight(kGameTypeNano3);
    for (const std::uint8_t slot : {0, 1, 2}) Enter<Mutable>(slot, slot);
    g_pRoundMgr->SelectNano3Hero();
    for (const std::uint8_t slot : {0, 1, 2}) EXPECT_TRUE(g_pCharacterMgr->GetCharacter(slot)->m_bHero) << int{slot};
}

TEST_F(NanoCountdown, OnlyWhoFitsIsChosen) {
    StartFight(kGameTypeNano);
    for (const std::uint8_t slot : {2, 5, 9, 12}) Enter(slot, TeamOfSlot(slot));
    // Each of three slots fails one condition: 2 is dead, 5 is a mutant and 9 is in the skipped
    // list. Only 12 is left.
    g_pRoundMgr->m_RespawnInfo[2].m_bDead = true;
    g_pCharacterMgr->GetCharacter(5)->m_bNano = true;
    const std::uint8_t skipped[] = {9};
    // One lucky draw would prove little, so it is repeated, with and without weights.
    for (int i = 0; i < 50; ++i) {
        using enum CRoundMgr::PickFlag;
        const int flags = kPickLiving | kPickHuman | kPickNotSkipped;
        EXPECT_EQ(g_pRoundMgr->PickRandomSlots(flags, skipped), 12);
        EXPECT_EQ(g_pRoundMgr->PickRandomSlots(flags | kPickWeighted, skipped), 12);
    }
    g_pRoundMgr->m_RespawnInfo[12].m_bDead = true;
    // Without kPickHuman the mutant in 5 may be chosen, and with 2 and 12 dead and 9 skipped he is
    // the only one.
    EXPECT_EQ(g_pRoundMgr->PickRandomSlots(CRoundMgr::kPickLiving | CRoundMgr::kPickNotSkipped, skipped), 5);
}

}  // namespace
