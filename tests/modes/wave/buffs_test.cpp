// Effects that last for a while, on players of a Wave match.
#include "character/damage_types.h"
#include "data/weapon_ids.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/buffs/debuffs.h"
#include "modes/wave/buffs/time_bomb.h"
#include "modes/wave/cards/commander_flag.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/replication.h"
#include "modes/wave/team_stats.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"

namespace {

// Players 0 and 1 are on one team, 8 and 9 on the other, and they begin with 100 health, which the
// numbers below are counted from.
struct Buffs : PlayedMatch {
    void SetUp() override {
        Begin({.gameType = kGameTypeWave});
        Run(3.5f);  // nobody is hurt before
        ForgetMessages();
    }

    // The kind decides what parameters must point to: a float for poison and shock, a 16-bit
    // weapon id for a mark, a struct for a bomb. The compiler can't check this. Null means that
    // the buff was refused.
    static CBuffBase* Add(int kind, const MatchClient& by, const MatchClient& on, const void* parameters,
                          float duration, bool refresh = false, float postDelay = 0) {
        return CBuffManager::GetInstance().AddBuff(kind, by.Object(), on.Object(), parameters, duration, 1, refresh,
                                                   postDelay);
    }
    static int Health(const MatchClient& player) { return player.Character().m_nHealth; }
};

TEST_F(Buffs, PoisonHurtsEachSecondUntilItsTimeIsOver) {
    const MatchClient &anna = At(0), &ben = At(8);
    const float damage = 10;
    // It hurts at once, then after 1 s and 2 s. The next time would be 3 s, past its 2.5 s, so Ben
    // loses 3 * 10 points.
    ASSERT_TRUE(Add(kBuffDamageOverTime, anna, ben, &damage, 2.5f));
    EXPECT_EQ(Health(ben), 90) << "at once";
    Run(1.2f);
    EXPECT_EQ(Health(ben), 80);
    Run(2);
    EXPECT_EQ(Health(ben), 70);
    EXPECT_EQ(FindPlayerReplicationInfo(ben.Object())->m_Health, 70);
    EXPECT_EQ(anna.CountHeard(MSG_SC_BUFF_START), 1u);
    EXPECT_EQ(anna.CountHeard(MSG_SC_BUFF_END), 1u);

    const float fatal = 200;
    Add(kBuffDamageOverTime, anna, ben, &damage, 100);
    // A second poison works beside the first and hurts at once, so 200 points kill him here. His
    // death ends both, and the kill goes to Anna.
    Add(kBuffDamageOverTime, anna, ben, &fatal, 100);
    EXPECT_FALSE(ben.Character().IsAlive());
    Run(0.1f);
    EXPECT_FALSE(CBuffManager::GetInstance().HasBuff(ben.Object(), kBuffDamageOverTime));
    EXPECT_EQ(FindPlayerReplicationInfo(anna.Object())->m_KillCount, 1);
}

TEST_F(Buffs, WhoLeavesTakesHisPoisonAlong) {
    MatchClient &anna = At(0), &ben = At(8);
    const float damage = 1;
    Add(kBuffDamageOverTime, anna, ben, &damage, 100);
    anna.Leave();
    Run(1.5f);
    // Only the first point was lost. The one due after a second never came, because the buff went
    // with the player who caused it.
    EXPECT_EQ(Health(ben), 99);
    EXPECT_FALSE(CBuffManager::GetInstance().HasBuff(ben.Object(), kBuffDamageOverTime));
}

TEST_F(Buffs, AShockWearsOffAndNeedsAPause) {
    const MatchClient &anna = At(0), &ben = At(8);
    const float strength = 50;
    const auto* const shock = dynamic_cast<CDeBuff_Shock*>(Add(kBuffShock, anna, ben, &strength, 2, false, 1));
    ASSERT_TRUE(shock);
    EXPECT_FALSE(Add(kBuffShock, anna, ben, &strength, 2, false, 1));
    Run(1);
    // The strength falls evenly: halfway through its 2 s, 50 has become 25. The pointer is read
    // while the shock still runs and not afterwards.
    EXPECT_NEAR(shock->m_fCurrentStrength, 25, 1);
    Run(1.5f);
    EXPECT_FALSE(CBuffManager::GetInstance().HasBuff(ben.Object(), kBuffShock));
    // After 2.5 s the shock is over, but its pause of 1 s lasts until 3 s. At 3.2 s a new one is
    // accepted.
    EXPECT_FALSE(Add(kBuffShock, anna, ben, &strength, 2, false, 1));
    Run(0.7f);
    EXPECT_TRUE(Add(kBuffShock, anna, ben, &strength, 2, false, 1));
}

TEST(BuffDelays, OnlyAShockKeepsItsOldOne) {
    WAVE_BUFF::PostDelayAgent delays;
    const HOBJECT target{5};
    for (const int kind : {kBuffShock, kBuffTarget}) {
        delays.Add(kind, target, 0.15f);
        // The second delay is longer. For a shock it is ignored and 0.15 s stays; for a mark it
        // takes the place of the first.
        delays.Add(kind, target, 10);
    }
    for (int frame = 0; frame < 3; ++frame) {
        // Before the third check 0.2 s have passed, more than the 0.15 s, yet the delay still
        // holds. It goes in the third Update.
        EXPECT_TRUE(delays.Contains(kBuffShock, target)) << frame;
        delays.Update(0.1f);
    }
    EXPECT_FALSE(delays.Contains(kBuffShock, target));
    EXPECT_TRUE(delays.Contains(kBuffTarget, target));
    EXPECT_FALSE(delays.Contains(kBuffTarget, {6}));
}

TEST_F(Buffs, ABombHurtsTheOtherTeam) {
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8), &bea = At(9);
    ada.StandAt({0, 0, 0});
    ben.StandAt({100, 0, 0});
    bea.StandAt({100, 0, 100});
    Run(0.1f);
    TimeBombParameters bomb{.m_nWeaponId = 112, .m_fDamage = 50, .m_fRadius = 300, .m_bFollow = true};
    // With team -1 the bomb hurts nobody. With team 0 it hurts the other side, so Ben has lost 50
    // points only after the second round.
    for (const int team : {-1, 0}) {
        bomb.m_nTeam = team;
        Add(kBuffTimeBomb, anna, ben, &bomb, 0.5f);
        Run(1);
        EXPECT_EQ(Health(ben), team == 0 ? 50 : 100);
    }
    EXPECT_EQ(Health(ada), 100);
    // At the edge of 300 half the damage would be left, so 100 units away Bea loses 50 * (1 - 100
    // / 600), about 42 points. Ada is as near but belongs to team 0.
    EXPECT_NEAR(Health(bea), 100 - 50 * 500 / 600, 1) << "1 m away";
}

TEST_F(Buffs, TheStrongerFlagHeals) {
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    CPlayerObj& character = ada.Character();
    const CFlagHeal weak(anna.Object(), 0.5f, {.m_fPerRun = 10, .m_fPerDamage = 0.5f});
    const CFlagHeal strong(ada.Object(), 0.5f, {.m_fPerRun = 20, .m_fPerDamage = 0.5f});
    const HOBJECT weakFlag{1000001}, strongFlag{1000002};
    weak.Apply(weakFlag, character);
    strong.Apply(strongFlag, character);
    ben.Shoot(ada, 60);
    ASSERT_EQ(Health(ada), 40);
    Run(1.1f);
    // One run of 20 from her own flag. The weaker flag adds nothing while the stronger one is
    // there.
    EXPECT_EQ(Health(ada), 60);
    ForgetMessages();
    ada.Shoot(ben, 20);
    EXPECT_EQ(Health(ada), 70) << "half of what she does";
    EXPECT_EQ(ada.CountHeard(MSG_SC_COMMANDER_HIT_HEAL), 1u);

    strong.Remove(strongFlag, character);
    Run(0.1f);
    EXPECT_EQ(ada.CountHeard(MSG_SC_BUFF_END), 0u) << "the other one goes on";
    Run(1);
    // The weak flag is Anna's, so Ada gets half of its 10 points. It heals when it takes over and
    // again after a second: 70 + 5 + 5 = 80.
    EXPECT_EQ(Health(ada), 80) << "at once, and a second later";
    const std::uint16_t mark = kHunterGun;
    Add(kBuffTarget, ben, ada, &mark, 100);
    Run(2);
    EXPECT_EQ(Health(ada), 80) << "the marked aren't healed";
    weak.Remove(weakFlag, character);
    Run(0.1f);
    EXPECT_EQ(ada.CountHeard(MSG_SC_BUFF_END), 1u);
    EXPECT_TRUE(character.m_lstFlagBuffs.empty());
}

TEST_F(Buffs, AFlagAddsToWhatOthersHeal) {
    MatchClient &ada = At(1), &ben = At(8);
    CFlagHeal(ada.Object(), 1, {.m_fPerRun = 5}).Apply({1000001}, ada.Character());
    ben.Shoot(ada, 60);
    // Something else heals her between two runs. The flag must add its 5 points to the 80 she has
    // now and not to the 40 it last saw.
    SetCharacterHealth(&ada.Character(), 80);
    Run(1.1f);
    EXPECT_EQ(Health(ada), 85);
}

TEST_F(Buffs, AFlagDoesNotHealTheDead) {
    MatchClient &ada = At(1), &ben = At(8);
    CPlayerObj& character = ada.Character();
    CFlagHeal(ada.Object(), 1, {.m_fPerDamage = 1}).Apply({1000001}, character);
    const float fatal = 200;
    Add(kBuffDamageOverTime, ben, ada, &fatal, 1);
    ASSERT_FALSE(character.IsAlive());
    const std::uint32_t thrown = g_pServer->Milliseconds();
    // The server believes a thrown weapon's damage only if it knows of the launch, so one is noted
    // here. Ben is then hurt by a dead player, whose flag would give her the health back if she
    // were alive.
    NoteLaunch(character, {.weaponId = ben.Character().m_pWeapon->m_nWeaponId});  // it was in the air
    ada.Say(MSG_CS_THROWING_DAMAGE, GAMEPROTO_CS_THROWING_DAMAGE{.m_nAttacker = 1,
                                                                 .m_nDamage = 30,
                                                                 .m_hTarget = ben.Object(),
                                                                 .m_nDamageType = kDamageShot,
                                                                 .m_nWeaponId = ben.Character().m_pWeapon->m_nWeaponId,
                                                                 .m_vHitPoint = ben.Middle(),
                                                                 .m_nCreateTime = thrown,
                                                                 .m_nHitPart = 4});
    EXPECT_LT(Health(ben), 100);
    EXPECT_EQ(Health(ada), 0);
}

TEST_F(Buffs, GunpowderExplodesOnceUntilItIsMadeAgain) {
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8), &bea = At(9);
    ben.StandAt({0, 0, 0});
    bea.StandAt({100, 0, 0});
    Run(0.1f);
    const CFlagAdvance flag(anna.Object(), 0.5f, {.m_fMakeTime = 2000, .m_fDamage = 20, .m_fRadius = 300});
    flag.Apply({1000001}, ada.Character());
    ada.Shoot(ben, 5);
    Run(0.5f);
    ada.Shoot(ben, 5);
    EXPECT_EQ(Health(bea), 90) << "half, as it isn't her flag";
    // Two shots of 5 and one explosion of 20 * 0.5 = 10 make 20 points. The second shot came while
    // the powder was still being made, so it set nothing off.
    EXPECT_EQ(Health(ben), 80);
    EXPECT_EQ(bea.CountHeard(MSG_SC_BOOM_GUNPOWDER), 1u);
    Run(2);
    ada.Shoot(ben, 5);
    EXPECT_EQ(Health(bea), 80);
    EXPECT_EQ(Health(ada), 100);
}

TEST_F(Buffs, WhoHasAFlagOfTheLastStandFightsOn) {
    MatchClient &anna = At(0), &ada = At(1), &ben = At(8);
    CFlagImmortal(anna.Object(), 2).Apply({1000001}, ada.Character());
    ben.Shoot(ada, 90);
    Run(0.5f);
    // Together 180 points, which would kill her without the flag. Instead the last stand of 2 s
    // begins with this shot.
    ben.Shoot(ada, 90);
    EXPECT_TRUE(ada.Character().m_bImmortal);
    EXPECT_TRUE(ada.Character().IsAlive());
    Run(0.5f);
    ada.Shoot(ben, 20);
    EXPECT_EQ(Health(ben), 80) << "she has a pistol";
    // While she fights on, the health sent to clients must stay within its usual range and end at
    // 0.
    for (const auto& score : ada.Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE)) EXPECT_LE(score.m_nHealth, 100);
    EXPECT_EQ(ada.Heard<GAMEPROTO_SC_SCORE>(MSG_SC_SCORE).back().m_nHealth, 0);
    const float damage = 10;
    EXPECT_TRUE(Add(kBuffDamageOverTime, ben, ada, &damage, 10));
    // With the half second before, 2.5 s have passed since the last stand began, so she dies now,
    // and that counts as one death.
    Run(2);
    EXPECT_FALSE(ada.Character().IsAlive());
    EXPECT_EQ(FindPlayerReplicationInfo(ada.Object())->m_DeathCount, 1);
    EXPECT_TRUE(CBuffManager::GetInstance().HasBuff(ada.Object(), kBuffFlagImmortal)) << "she may come back to it";
}

TEST_F(Buffs, ACreepStrengthensATeamsSoldiers) {
    MatchClient& anna = At(0);
    const WaveTeamStats& teams = WaveTeamStats::GetInstance();
    const int usual = teams.GetAIHealth(1, false);
    ASSERT_GT(usual, 0);
    const CExplosive* const bomb = g_pExplosive;
    const WaveTeamBuffParameters buff{.m_nTeam = 1, .m_fDamageRate = 0.5f, .m_fHPRate = 1};
    // The buff belongs to no player, hence the empty handles. A rate of 1 adds the usual health
    // once more, which doubles it for team 1 alone.
    ASSERT_TRUE(CBuffManager::GetInstance().AddBuff(kBuffTeamStatusAI, {}, {}, &buff, 5, 1, false, 0));
    EXPECT_EQ(teams.GetAIHealth(1, false), 2 * usual);
    EXPECT_EQ(teams.GetAIHealth(0, false), usual);
    EXPECT_EQ(anna.CountHeard(MSG_SC_BUFF_START), 1u);
    EXPECT_EQ(g_pExplosive, bomb) << "the box is none";
    anna.Leave();
    // Forgotten before she comes back, so the one start message counted below is the one sent to
    // her as a newcomer.
    ForgetMessages();
    ASSERT_TRUE(anna.Enter());
    Run(1);
    EXPECT_EQ(anna.CountHeard(MSG_SC_BUFF_START), 1u) << "a newcomer hears of it";
    Run(5);
    EXPECT_EQ(teams.GetAIHealth(1, false), usual);
    EXPECT_EQ(anna.CountHeard(MSG_SC_BUFF_END), 1u);
}

}  // namespace
