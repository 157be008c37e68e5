/*
 * Checks what a character's score table holds after kills, damage and transformations, and how
 * long its longest life is said to be. The Score tests add a character to a fight, call a scoring
 * method directly and read m_tScore. The longest life instead needs time to pass, so that test
 * plays a match with clients, and the round has to end before the match record is read. Score and
 * count of monsters are separate entries: the item bonus raises the first and leaves the second
 * alone.
 */
#include "character/nano_steps.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "tests/support/fighters.h"
#include "tests/support/played_match.h"

#include <limits>

namespace {

// Both counters stop here, well below the largest int of 2147483647.
constexpr int kMostPoints = 999999980;

struct Score : FightFixture {};

TEST_F(Score, OfMonstersGrowsByTheBonus) {
    struct Case {
        int points, percent, score;
    };
    StartFight(kGameTypeAI);
    // The fraction is cut off, not rounded: 3 points with 10 percent make 3.3 and count as 3, and
    // 1 point with 50 percent makes 1.5 and counts as 1.
    for (const auto& [points, percent, score] : {Case{3, 10, 3}, Case{1, 50, 1}, Case{1, 100, 2}, Case{0, 100, 0}}) {
        CCharacter& character = Add(0, 0);
        character.SetItemBonus(percent);
        character.ADDAIKillScorePoint(points);
        EXPECT_EQ(character.m_tScore[kScoreAIKillScore], score) << points << " " << percent;
        EXPECT_EQ(character.m_tScore[kScoreAIKills], points);
    }
}

TEST_F(Score, StaysAtTheTop) {
    StartFight(kGameTypeAI);
    CCharacter& character = Add(0, 0);
    character.SetItemBonus(100);
    // The second pass starts from the limit itself, where adding the largest int again would
    // overflow a plain sum.
    for (int i = 0; i < 2; ++i) {
        character.ADDAIKillScorePoint(std::numeric_limits<int>::max());
        character.AddTotalKillScoreFromGivenDamage(std::numeric_limits<int>::max(), true, true);
        EXPECT_EQ(character.m_tScore[kScoreAIKillScore], kMostPoints);
        EXPECT_EQ(character.m_tScore[kScoreAIKills], kMostPoints);
    }
}

TEST_F(Score, OfDamageNeedsAMonster) {
    StartFight(kGameTypeAI);
    CCharacter& character = Add(0, 0);
    character.AddTotalKillScoreFromGivenDamage(50, false, true);
    EXPECT_EQ(character.m_tScore[kScoreDamageGiven], 50);
    EXPECT_EQ(character.m_tScore[kScoreAIKillScore], 0);
    character.AddTotalKillScoreFromGivenDamage(50, true, true);
    EXPECT_EQ(character.m_tScore[kScoreAIKillScore], 50) << "one player";
}

TEST_F(Score, OfTransformationsGoesByEvent) {
    struct Case {
        int event, kills, deaths, lifeScore;
    };
    StartFight(kGameTypeZeda4);
    // No other row below expects 7, so that number can have come from nowhere but the room's
    // setting.
    GetRoomInfo()->tNano.nHeroPoints = 7;
    // A character is added anew for each event, so the expected numbers are those of one event and
    // not a running total.
    const auto add = [this](int event, int weaponLevel) -> CCharacter& {
        CCharacter& character = Add(0, 0);
        character.m_nSpecialWeaponLevel = static_cast<std::uint8_t>(weaponLevel);
        character.AddNanoModeScore(event, 100);
        return character;
    };
    // The first and last rows, -1 and 15, must change nothing at all.
    for (const auto& [event, kills, deaths, lifeScore] :
         {Case{-1, 0, 0, 0}, Case{kScoresMutantsWin, 1, 0, 0}, Case{kScoresHumansWin, 2, 0, 0},
          Case{kScoresMutantDies, 0, 1, 0}, Case{kScoresInfects, 1, 0, 1}, Case{kScoresHumanDies, 0, 1, 0},
          Case{kScoresInfectsHero, 7, 0, 1}, Case{kScoresBossInfects, 2, 0, 1}, Case{kScoresKillsBoss, 3, 0, 0},
          Case{kScoresKillsHumanBoss, 1, 0, 1}, Case{kScoresBossKillsHumanBoss, 2, 0, 1},
          Case{kScoresHumanBossKillsBoss, 1, 0, 0}, Case{15, 0, 0, 0}}) {
        const CCharacter& character = add(event, 0);
        EXPECT_EQ(character.m_tScore[kScoreKills], kills) << event;
        EXPECT_EQ(character.m_tScore[kScoreDeaths], deaths) << event;
        EXPECT_EQ(character.m_nLifeNanoScore, static_cast<std::uint32_t>(lifeScore)) << event;
    }
    EXPECT_EQ(add(9, 1).m_tScore[kScoreKills], 3) << "with a special weapon";
    EXPECT_EQ(add(10, 1).m_tScore[kScoreKills], 3) << "which makes no difference here";
    // The flag belongs to the round and not to the character, so it is cleared last, when the
    // cases above have been scored.
    g_pRoundMgr->m_bCountedRound = false;
    EXPECT_EQ(add(0, 0).m_tScore[kScoreKills], 0);
}

struct LongestLife : PlayedMatch {};

TEST_F(LongestLife, GoesFromTheRespawnToTheDeath) {
    // Three kills end the round. The victim's second life lasts about 8.5 seconds, and he is still
    // dead at the end, since the 3 seconds run after his death are fewer than the 5 of the
    // respawn. If the time spent dead were counted too, the record would be near 11.5, far outside
    // the tolerance of 0.3.
    Begin({.gameType = kGameTypeDeathMatch, .winType = kWinByKills, .goal = 3, .respawnTime = 5});
    MatchClient &killer = At(0), &victim = At(8);
    Run(3);
    Kill(killer, victim);
    RunUntil([&] { return victim.IsAlive(); });
    const float start = g_pServer->GameTime();
    Run(8.5f);
    Kill(killer, victim);
    const float end = g_pServer->GameTime();
    Run(3);
    Kill(killer, At(9));
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_NEAR(victim.Character().m_tMatchRecord.m_fLongestLife, end - start, 0.3f) << "the dead don't live on";
}

}  // namespace
