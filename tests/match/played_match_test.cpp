// What clients do to each other in the match of a test.
#include "tests/support/played_match.h"
#include "character/character.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/player.h"

namespace {

// Clients in fixed slots act on each other or on the map, and the tests compare what the server's
// characters hold with what clients have heard. Begin sets the match up and comes before At and
// Run; Run lets time pass. The fight is repeated for three game types, while the other two tests
// play one match each.
struct Fight : PlayedMatch, testing::WithParamInterface<int> {};

TEST_P(Fight, TakesHealthAndThenALife) {
    Begin({.gameType = GetParam(), .winType = kWinByKills, .goal = 10, .respawnTime = 3});
    Run(4);  // at first nothing hurts
    MatchClient &killer = At(0), &victim = At(8);
    killer.Shoot(victim, 30);
    EXPECT_LT(victim.Character().m_nHealth, 100);
    EXPECT_TRUE(victim.IsAlive());

    // Ends with the shot that kills, and after ten at the latest, so a victim who can't die fails
    // the test instead of holding it up.
    for (int shots = 0; shots < 10 && victim.Character().m_bAlive; ++shots) killer.Shoot(victim, 30);
    Run(0.1f);
    EXPECT_FALSE(victim.IsAlive());
    for (const int slot : {0, 1, 8, 9}) {
        const auto deaths = At(slot).Heard<GAMEPROTO_SC_PLAYERDIE>(MSG_SC_PLAYERDIE);
        // Has to be an ASSERT, because the lines below read deaths[0], which an empty list doesn't
        // have.
        ASSERT_EQ(deaths.size(), 1u);
        EXPECT_EQ(deaths[0].m_nVictim, 8);
        EXPECT_EQ(deaths[0].m_nAttacker, 0);
    }
    EXPECT_EQ(killer.Character().m_tScore[kScoreKills], 1);
    EXPECT_EQ(victim.Character().m_tScore[kScoreDeaths], 1);

    ForgetMessages();
    // Four seconds outlast the respawnTime of 3 given to Begin, so whoever may return has done so.
    Run(4);
    EXPECT_EQ(victim.IsAlive(), GetParam() != kGameTypeTeamMatch) << "in some matches he waits for the next round";
}
INSTANTIATE_TEST_SUITE_P(Matches, Fight,
                         testing::Values(kGameTypeTeamMatch, kGameTypeTeamDeathMatch, kGameTypeDeathMatch));

struct SampleArms : PlayedMatch {};

TEST_F(SampleArms, HaveWhatBossesAndBoxesGive) {
    constexpr int kInATornado = 1142;
    Begin();
    CPlayerObj& player = At(0).Character();
    const CWeapon* const gun = player.m_pWeapon;
    for (const int weapon : {int{kCarriedWeapon}, kInATornado}) {
        EXPECT_TRUE(player.ChangeToModeWeaponA(static_cast<std::uint16_t>(weapon)));
        EXPECT_EQ(player.m_pWeapon->m_nWeaponId, weapon);
        EXPECT_FALSE(player.m_pWeapon->HasAmmoForShot());
        player.ChangeToModeWeaponB();
        EXPECT_EQ(player.m_pWeapon->m_nWeaponId, gun->m_nWeaponId);
    }
    EXPECT_TRUE(player.AddDroppedHpCapsule());
}

struct Starts : PlayedMatch {};

TEST_F(Starts, AreAnywhereOnAMapThatHasNoneForTheGameType) {
    int told = 0;
    engine.onPrint = [&](PrintLevel, std::string_view text) { told += text.starts_with("The map has no start"); };
    constexpr int kBombMap = 1;
    Begin({.gameType = kGameTypeDeathMatch, .winType = kWinByKills, .goal = 10}, {}, kBombMap);
    // The callback holds a reference to the local `told` and must be gone before this function
    // returns.
    engine.onPrint = {};
    EXPECT_EQ(told, 1);
    for (const int slot : {0, 1, 8, 9}) EXPECT_EQ(At(slot).Character().GetPosition().y, 90) << slot;
}

}  // namespace
