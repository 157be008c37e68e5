/*
 * Checks the life of mutants: the health they begin and come back with, how they grow, regain and
 * spend health, and what damage from and to them is worth. BecomeNano is where it starts; it fixes
 * health and ceiling from its arguments, the room's settings and a table if there is one. Later
 * steps work against that ceiling, and regaining also runs on a timer that has to be started
 * first. The tests move the engine's clock by hand, so no real time passes.
 */
#include "protocol/nano.h"
#include "data/host_tables.h"
#include "data/nano_character_bute.h"
#include "host/host_tables.h"
#include "protocol/roles.h"
#include "tests/support/fighters.h"

namespace {

struct Mutants : FightFixture {
    // Takes a new character in slot 0 and turns him at once, naming no player as the cause.
    CCharacter& AddNano(int nanoId = 2, int health = 2000) {
        CCharacter& nano = Add(0, 0);
        nano.BecomeNano(health, nanoId, kNoPlayer, true, 0);
        return nano;
    }
};

TEST_F(Mutants, HaveALeastHealth) {
    StartFight(kGameTypeNano);
    GetRoomInfo()->tNano.fReentryFactor = 0.7f;
    const HCLIENT client = engine.AddClient();
    const CCharacter& nano = AddNano(2, 1500);
    EXPECT_TRUE(nano.m_bNano);
    // 1500 was asked for, but 2000 is the least, and the ceiling follows it.
    EXPECT_EQ(nano.m_nHealth, 2000);
    EXPECT_EQ(nano.m_nHealthCeiling, 2000);
    // 0.7f is slightly less than 0.7, so 2000 times it is 1399.99998 in double precision and is
    // cut to 1399. Rounded, or worked out in floats, it would be 1400.
    EXPECT_EQ(nano.m_nReentryHealth, 1399);
    const auto notice = HeardOnce<GAMEPROTO_SC_NANOGHOST_INDEX>(client, MSG_SC_NANOGHOST_INDEX);
    EXPECT_EQ(notice.m_nMaxHealth, 2000);
    EXPECT_EQ(notice.m_nNanoId, 2);
}

TEST_F(Mutants, ComeBackWeakerUnlessTheyAreBosses) {
    StartFight(kGameTypeZeda4);
    const HostTable health = host::ParseHostTable(
        "nano_type:i min_players:i max_players:i mode:i base_health:i floor_health:i added_health:i\n"
        "2 0 16 1 3000 0 200\n16 0 16 1 8000 0 0\n",
        "health");
    // The room keeps only a pointer to this local table, so it must be cleared before the test
    // ends.
    GetRoomInfo()->pZeda4HPTable = &health;
    GetRoomInfo()->tNano.fReentryFactor = 0.5f;
    // Type 2 begins with 3000 + 200 = 3200 and comes back with half of that plus the 200 again,
    // 1800. Type 16 is a boss: the factor of 0.5 doesn't touch his 8000.
    for (const auto& [nanoId, first, second] : {std::array{2, 3200, 1800}, std::array{16, 8000, 8000}}) {
        CCharacter& nano = AddNano(nanoId);
        EXPECT_EQ(nano.m_nHealth, first);
        EXPECT_EQ(g_pRoundMgr->m_bSpecialNano, nanoId == 16);
        // Stands for his death, so that the next call is a return and not a first change.
        nano.m_nHealth = 0;
        nano.BecomeNano(2000, nanoId, kNoPlayer, true, 0);
        EXPECT_EQ(nano.m_nHealth, second);
        EXPECT_EQ(nano.m_nHealthCeiling, second);
        EXPECT_EQ(nano.m_nNanoParamA, 0);
    }
    GetRoomInfo()->pZeda4HPTable = nullptr;
}

TEST_F(Mutants, LiveWithoutARowInTheTable) {
    StartFight(kGameTypeZeda4);
    // With no table and no health given, the least health of 2000 has to do.
    CCharacter& nano = AddNano(16, 0);
    EXPECT_EQ(nano.m_nHealth, 2000);
    nano.m_nHealthCeiling = 5000;
    nano.BecomeNano(0, kNanoUsual, kNoPlayer, true, 0);
    // The call gives 0 again, so the ceiling he already has is used.
    EXPECT_EQ(nano.m_nHealth, 5000);
}

TEST_F(Mutants, GrowAtTwoAndFivePoints) {
    StartFight(kGameTypeNano);
    ASSERT_TRUE(GetNanoCharacterBute(kNanoUsual));
    // The gains are chosen to step over the thresholds: the points go 1, then 1 + 3 = 4, then 4 +
    // 3, held at 5.
    GetRoomInfo()->tNano.nGain = 1;
    GetRoomInfo()->tNano.nAbsorbGain = 3;
    CCharacter& nano = AddNano();
    nano.OnAbsorbDeadNano(false, false);
    EXPECT_EQ(nano.m_nNanoCharacterId, 2);
    nano.OnAbsorbDeadNano(true, false);
    EXPECT_EQ(nano.m_nNanoParamA, 4);
    // He passed 2 points without ever having exactly 2, so the change mustn't wait for an exact
    // match.
    EXPECT_EQ(nano.m_nNanoCharacterId, 1);
    nano.OnAbsorbDeadNano(true, false);
    EXPECT_EQ(nano.m_nNanoParamA, 5);
    EXPECT_EQ(nano.m_nNanoCharacterId, 3);
    EXPECT_FALSE(nano.m_bNanoParamSet) << "there is nothing more to become";
    // At the last stage a further change is refused.
    EXPECT_FALSE(nano.NanoTransform(1, true, 1));
}

TEST_F(Mutants, RegainHealthUpToTheirCeiling) {
    StartFight(kGameTypeNano);
    const HCLIENT client = engine.AddClient();
    CCharacter& nano = AddNano();
    nano.m_nRegainDelayMs = 1000;
    nano.m_bEveOfDeath = true;
    nano.m_nHealth = 250;
    const std::uint32_t start = nano.StartLifeTimer();
    // The pauses count from the start of the timer: 999 ms give nothing, 1000 give 200 points,
    // 1999 still nothing more, 2000 the next 200. Being near death ends with the second gain, and
    // clients hear of it once.
    for (const auto& [after, health, nearDeath] :
         {std::tuple{999u, 250, true}, {1000u, 450, true}, {1999u, 450, true}, {2000u, 650, false}}) {
        engine.SetMilliseconds(start + after);
        nano.UpdateNanoRegain();
        EXPECT_EQ(nano.m_nHealth, health) << after;
        EXPECT_EQ(nano.m_bEveOfDeath, nearDeath) << after;
    }
    EXPECT_EQ(Heard(client, MSG_SC_NANOGHOST_END_EVE_OF_DEATH).size(), 1u);
    nano.m_nHealth = 1900;
    // 100 points are missing, so the gain is cut there instead of reaching 2100.
    nano.NanoRegainHp();
    EXPECT_EQ(nano.m_nHealth, 2000);
    // At full health the next update stops the timer.
    nano.UpdateNanoRegain();
    EXPECT_FALSE(nano.m_tNanoTimer.m_bRunning);
}

TEST_F(Mutants, RegainHealthWhereTheyAre) {
    StartFight(kGameTypeNanoSpecial);
    CCharacter& nano = AddNano();
    nano.m_nHealth = 250;
    nano.StartLifeTimer();
    // Moves him to x, lets one second pass and returns the health after the update.
    const auto wait = [&](float x) {
        g_pServer->SetPosition(nano.m_hObject, {x, 0, 0});
        engine.SetMilliseconds(g_pServer->Milliseconds() + 1000);
        nano.UpdateNanoRegain();
        return nano.m_nHealth;
    };
    const LTVector start = nano.GetPosition();
    // 90 units away nothing is gained in this second, but the timer goes on, as the next wait
    // shows.
    EXPECT_EQ(wait(start.x + 90), 250);
    EXPECT_EQ(wait(start.x), 450);
    // 110 units are too far: no gain, and the timer stops.
    EXPECT_EQ(wait(start.x + 110), 450);
    EXPECT_FALSE(nano.m_tNanoTimer.m_bRunning);
}

TEST_F(Mutants, AreNoHeroesAnyMore) {
    StartFight(kGameTypeNano3);
    CCharacter& hero = Add(0, 0);
    hero.BecomeHero(100, 1, kNoWeapon);
    hero.BecomeNano(2000, kNanoUsual, kNoPlayer, true, 0);
    EXPECT_FALSE(hero.m_bHero);
}

TEST_F(Mutants, PayForSkillsWithHealth) {
    StartFight(kGameTypeNano);
    CCharacter& nano = AddNano();
    nano.m_nHealth = 501;
    // The skill takes 500 of the 501 points; paying for it leaves him alive.
    nano.DrainNanoHealth(0);
    EXPECT_EQ(nano.m_nHealth, 1);
    EXPECT_TRUE(nano.m_bAlive);
}

TEST_F(Mutants, AreAKillForEachThousandPointsOfDamage) {
    StartFight(kGameTypeNano);
    CCharacter& human = Add(1, 1);
    human.AddDamageToNano(2500);
    EXPECT_EQ(human.m_tScore[kScoreKills], 2);
    // 2500 make two kills, and the remaining 500 are kept towards the next.
    EXPECT_EQ(human.m_nNanoDamageAccum, 500);
}

TEST_F(Mutants, AreHitHarderByTheHumanBoss) {
    StartFight(kGameTypeZeda4Expansion);
    engine.SetTable(kHumanBossTable,
                    host::ParseHostTable("health:i kind:i weapon:i damage:i damage_part_3:i stage_min:i "
                                         "stage_max:i kind_2:i weapon_2:i\n4000 3 1 500 900 0 0 4 2\n",
                                         "boss"));
    const HCLIENT client = engine.AddClient();
    CCharacter& boss = Add(1, 1);
    boss.BecomeHumanBoss(0);
    EXPECT_EQ(boss.m_nHealth, 4000);
    EXPECT_EQ(boss.m_nHumanBossKind, 3);
    boss.m_nHealth = 10;
    boss.BecomeHumanBoss(0);
    EXPECT_EQ(boss.m_nHealth, 10) << "he is one already";
    EXPECT_EQ(Heard(client, MSG_SC_ZEDA4_HUMANBOSS_INDEX).size(), 1u);

    CCharacter& nano = AddNano();
    // Kind 0 does the row's damage of 500, kind 3 its separate 900. Kind 2 has no value there, so
    // the 30 stay, although the call still returns true.
    for (const auto& [kind, expected] : {std::array{0, 500}, std::array{3, 900}, std::array{2, 30}}) {
        int damage = 30;
        EXPECT_TRUE(nano.GetHumanBossHitDamage(damage, {.m_nAttackKind = kind}, &boss));
        EXPECT_EQ(damage, expected) << kind;
    }
    int damage = 30;
    // The boss is no mutant, so his own hits aren't raised against himself.
    EXPECT_FALSE(boss.GetHumanBossHitDamage(damage, {.m_nAttackKind = 0}, &boss));
}

}  // namespace
