/*
 * Checks how kills, deaths and assists turn into scores, money, missions and drops. Most tests set
 * a character's streaks and last kill by hand and then call the counting method directly, so each
 * rule is seen alone; a few go through a whole death to see the parts work together. Room settings
 * such as game type and win type choose the rules and must be set before the call. Where a test
 * changes a shared table or a record, that change holds for the calls after it.
 */
#include "character/damage_types.h"
#include "data/mission_bute.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "protocol/player.h"
#include "protocol/server_app.h"
#include "shell/random.h"
#include "tests/player/combat_fixture.h"

namespace {

struct Kills : CombatFixture {};

// Replaces the counting and the sending by notes, so a test sees what it was asked to do while the
// scores stay untouched.
struct Killer : CCharacter {
    void CountKill(const KillRecord& kill) override { m_Kills.push_back(kill); }
    void SendMissionState() override { ++m_nMissionStates; }
    void SendPlayerLevelUp() override { ++m_nLevelUps; }

    std::vector<KillRecord> m_Kills;
    int m_nMissionStates = 0;
    int m_nLevelUps = 0;
};

TEST_F(Kills, CountByWeaponAndStreak) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& killer = Add(0, 0);
    // Any kill ends a run of deaths, so both counters start above 0 to show that they are reset.
    killer.m_nDeathRun = killer.m_nHeadshotDeathRun = 2;
    killer.CountKill({.m_bHeadshot = true, .m_nWeaponId = kRifle});
    // Set between the kills, so the first counts outside a streak and the other two inside: hence
    // 2 in both streak scores.
    killer.m_nKillStreak = 3;
    killer.CountKill({.m_nWeaponId = kGrenade});
    // A kill without a weapon still counts as a kill but belongs to no group, so 3 kills share 2
    // group entries.
    killer.CountKill({.m_nWeaponId = kNoWeapon});

    const ScoreBlock& score = killer.m_tScore;
    EXPECT_EQ(score[kScoreKills], 3);
    EXPECT_EQ(score[kScoreHeadKills], 1);
    EXPECT_EQ(score[kScoreGroupKills + 2], 1) << "rifle";
    EXPECT_EQ(score[kScoreGroupHeadKills + 2], 1);
    EXPECT_EQ(score[kScoreGroupKills + 7], 1) << "grenade";
    EXPECT_EQ(score[kScoreStreakKills], 2);
    EXPECT_EQ(score[kScoreLongStreaks], 2);
    // The headshot raised this streak, and the next plain kill ended it.
    EXPECT_EQ(killer.m_nHeadshotStreak, 0u);
    EXPECT_EQ(killer.m_nDeathRun + killer.m_nHeadshotDeathRun, 0u);
}

TEST_F(Kills, ClassesWithoutACounterOnlyCountAsKills) {
    StartFight(kGameTypeTeamMatch);
    // Some of these classes lie between ones that have a counter and 255 lies far beyond, so the
    // class can't simply be used as an index.
    for (const int weaponClass : {8, 9, 13, 255}) {
        Change(kRifle).WeaponClass = static_cast<std::uint8_t>(weaponClass);
        CCharacter& killer = Add(0, 0);
        killer.CountKill({.m_bHeadshot = true, .m_nWeaponId = kRifle});
        ScoreBlock expected{};
        expected[kScoreKills] = expected[kScoreHeadKills] = 1;
        // The scores of this range are copied from the result, which leaves them out of the
        // comparison; all others must match exactly.
        for (int i = kScoreWeaponUse; i < kScoreAssists; ++i) expected[i] = killer.m_tScore[i];
        EXPECT_EQ(killer.m_tScore, expected) << weaponClass;
    }
}

TEST_F(Kills, SomeCountThreeTimes) {
    struct Case {
        int streak, lastType, kills;
    };
    StartFight(kGameTypeTeamMatch);
    GetRoomInfo()->nWinType = kWinByKills;
    // With a streak of 2 the last kill's type decides: 1 makes the broken neck count three times,
    // 40 leaves it at one. A streak of 1 counts three times even after type 40, and one of 3
    // counts once even after type 1.
    for (const auto& [streak, lastType, kills] : {Case{1, 40, 3}, Case{2, 1, 3}, Case{2, 40, 1}, Case{3, 1, 1}}) {
        CCharacter& killer = Add(0, 1);
        killer.m_nKillStreak = static_cast<std::uint8_t>(streak);
        killer.m_tLastKillInfo.m_nDamageType = lastType;
        killer.CountKill({.m_nDamageType = kDamageBrokenNeck});
        EXPECT_EQ(killer.m_tScore[kScoreKills], kills) << streak << " " << lastType;
        EXPECT_EQ(killer.m_nLifeKills, static_cast<std::uint32_t>(kills));
        // Whole-number division gives 1 for three kills and 0 for one.
        EXPECT_EQ(killer.m_tScore[kScoreTripleKills], kills / 3);
    }
}

TEST_F(Kills, ThatCountThreeTimesDecideTheMatchWithTheLastOne) {
    StartFight(kGameTypeTeamDeathMatch);
    GetRoomInfo()->nWinType = kWinByKills;
    // The goal equals what one such kill is worth, so the first kill must reach it and be noted as
    // the deciding one. Were the extra kills added after the check, the match would go on.
    GetRoomInfo()->nGoal = 3;
    CCharacter &killer = Add(0, 0), &victim = Add(8, 1);
    WeaponBute bomb;
    bomb.TargetSlot = kTargetSlotBomb;  // its deaths count outside of rounds, too
    victim.OnDeath(&killer, {.m_pWeapon = &bomb, .m_nDamageType = kDamageBrokenNeck});
    EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(0), 3);
    EXPECT_EQ(g_pRoundMgr->m_nDecidingKiller, 0);
}

TEST_F(Kills, OfTeamMatesCostMoney) {
    StartFight(kGameTypeMoneyMatch);
    const TPBute* const money = GetTPBute();
    ASSERT_TRUE(money);
    CCharacter& killer = Add(0, 0);
    // The least amount from which the full price can be paid without going under the minimum.
    const int limit = money->MinTP + money->TeamKillTP;
    // One below the limit would end at MinTP - 1 and is held at MinTP; 50 above it ends at MinTP +
    // 50.
    for (const int held : {limit - 1, limit + 50}) {
        killer.m_nGameMoney = static_cast<std::uint16_t>(held);
        killer.CountKill({.m_bTeamKill = true});
        EXPECT_EQ(killer.m_nGameMoney, std::max(held - money->TeamKillTP, money->MinTP));
    }
    EXPECT_EQ(killer.m_tScore[kScoreTeamKills], 2);
    // A team mate is entered in a score of his own and never as a kill.
    EXPECT_EQ(killer.m_tScore[kScoreKills], 0);
}

TEST_F(Kills, ShortlyAfterOneAnotherMakeAStreak) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& killer = Add(0, 0);
    // The third step passes the end of the 32-bit clock and lands at 2599. A comparison of times
    // instead of their difference would break the streak there.
    std::uint32_t now = 4294967295u - 10000;  // the clock wraps on the way
    for (int i = 0; i < 5; ++i) {
        engine.SetMilliseconds(now += 4200);
        // Steps of 4200 stay within the 4250 allowed, so all five kills belong together.
        killer.UpdateKillStreak(4250);
    }
    const MatchRecord& record = killer.m_tMatchRecord;
    EXPECT_EQ(killer.m_nKillStreak, 5);
    // Kills two to five each count here, which makes 4.
    EXPECT_EQ(record.m_nMultiKills, 4);
    // The streak passed three and four on its way, but only the length it has reached stays on
    // record, here the five.
    EXPECT_EQ(record.m_nTripleKills + record.m_nQuadKills, 0);
    EXPECT_EQ(record.m_nFiveKills, 1);
    // 4300 is 50 more than allowed, so this kill starts a new streak at 1.
    engine.SetMilliseconds(now + 4300);
    killer.UpdateKillStreak(4250);
    EXPECT_EQ(killer.m_nKillStreak, 1);
}

TEST_F(Kills, AndDeathsAreCountedForOwnWeapons) {
    StartFight(kGameTypeTeamMatch);
    Fighter& victim = AddPlayer(0, 0);
    Fighter& attacker = AddPlayer(1, 1);
    for (Fighter* const player : {&victim, &attacker}) {
        // Uses are kept by bag and place in the bag, so both players carry bag 1 and the uses are
        // read from there.
        player->m_nBag = 1;
        Arm(*player, kRifle);
    }
    // Only the attacker's bag lists the rifle. The victim holds one as well, but it isn't his own,
    // so no death is counted for it.
    GetUserInfoSlot(1)->tBag[1].anWeapon[0] = kRifle;
    victim.CountWeaponHit(&attacker);
    EXPECT_EQ(attacker.GetWeaponUse(1, 0).m_nKills, 1);
    EXPECT_EQ(attacker.GetWeaponUse(1, 0).m_nWeaponId, kRifle);
    EXPECT_EQ(victim.GetWeaponUse(1, 0).m_nDeaths, 0u) << "he has picked it up";

    CCharacter& monster = Add(2, 0);
    monster.CountWeaponDamageToAI(attacker.m_hObject, {.m_fDamageAmount = 30.7f, .m_tWeaponType = kRifle});
    monster.CountWeaponDamageToAI(attacker.m_hObject, {.m_fDamageAmount = 30.7f, .m_tWeaponType = kKnife});
    // Damage to monsters is added up in this field, without fractions: 30.7 gives 30. The knife
    // isn't in the bag and adds nothing; with it there would be 60 or more.
    EXPECT_EQ(attacker.GetWeaponUse(1, 0).m_nDeaths, 30u);
}

TEST_F(Kills, RageEndsAfterFiveEachTime) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& killer = Add(0, 0);
    killer.m_bRageState = true;
    // One kill is counted in a rage that is then cut short. If it were carried over, the next rage
    // would end after four.
    killer.CountThrowAxeRage();
    killer.UpdateThrowAxeRage();  // he has died, and lives again
    for (int rage = 1; rage <= 2; ++rage) {
        killer.m_bRageState = true;
        for (int i = 0; i < 4; ++i) killer.CountThrowAxeRage();
        EXPECT_TRUE(killer.m_bRageState);
        killer.CountThrowAxeRage();
        EXPECT_FALSE(killer.m_bRageState);
        // One notice for each rage that has ended: neither the cut-short one nor the four kills
        // before the end send any.
        EXPECT_EQ(Heard(client, MSG_SC_THROWAXE_MATCH_SET_RAGE_STATE).size(), static_cast<std::size_t>(rage));
    }
}

TEST_F(Kills, InTheTimeWithoutDeathOnlyKnockDown) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& victim = Add(0, 0);
    auto& killer = Add<Killer>(1, 1);
    // Without this the deaths and kills checked below would need a running round.
    Change(kRifle).TargetSlot = kTargetSlotBomb;  // counts whether a round is running or not
    // The victim survives, but hit node 1 still makes it a headshot in both players' counts.
    victim.OnPlayerNoDie(&killer, {.m_pWeapon = GetWeaponBute(kRifle), .m_nHitNode = 1});

    EXPECT_TRUE(victim.m_bAlive);
    EXPECT_EQ(victim.m_hLastAttacker, killer.m_hObject);
    EXPECT_EQ(victim.m_tScore[kScoreHeadDeaths], 1);
    EXPECT_EQ(victim.m_nHeadshotDeathRun, 1u);
    ASSERT_EQ(killer.m_Kills.size(), 1u);
    EXPECT_TRUE(killer.m_Kills[0].m_bHeadshot);
    EXPECT_EQ(killer.m_Kills[0].m_nWeaponId, kRifle);
    ASSERT_EQ(Heard(client, MSG_SC_PLAYERNODIE).size(), 1u);
    // Clients get the notice for a knock-down in place of the one for a death; both together would
    // kill him on their side.
    EXPECT_TRUE(Heard(client, MSG_SC_PLAYERDIE).empty());
}

TEST_F(Kills, AdvanceRankMissions) {
    StartFight(kGameTypeTeamMatch);
    auto& killer = Add<Killer>(0, 0);
    MissionProgress& progress = killer.m_tMissionProgress;
    // Progress reports go to the owner, and the overriding Killer counts them.
    progress.m_pOwner = &killer;
    // The row belongs to the table all tests share, so it is changed in place and put back at the
    // end.
    auto* const mission = const_cast<MissionBute*>(GetMissionBute(static_cast<std::uint8_t>(progress.m_nRank)));
    ASSERT_TRUE(mission);
    // The first goal needs three steps of type 0, the second one step of type 4.
    const MissionBute original = std::exchange(
        *mission, {.Use1 = 1, .Use2 = 1, .MissionType1 = 0, .MissionType2 = 4, .GoalNum1 = 3, .GoalNum2 = 1});
    progress.OnEvent(MissionEvent::HeadKill);
    progress.OnEvent(MissionEvent::RoundWon);
    progress.OnEvent(MissionEvent::HeadKillOfRank);
    // The three events give 2 of 3 and 1 of 1, each with its own report, so the rank isn't done
    // yet.
    EXPECT_EQ(progress.m_anProgress, (std::array<std::uint32_t, 2>{2, 1}));
    EXPECT_EQ(killer.m_nMissionStates, 3);
    // The third step of the first goal completes both and raises the rank once.
    progress.OnEvent(MissionEvent::HeadKill);
    EXPECT_EQ(killer.m_nLevelUps, 1);
    EXPECT_EQ(progress.m_nRank, 53);
    *mission = original;
}

/// Monsters' drops: a table that always picks, and never more than its limit in one go.
TEST_F(Kills, DropItemsUpToALimit) {
    StartFight(kGameTypeAI);
    SRand(1);
    // The whole chance lies on the first entry, so the outcome doesn't hang on the random numbers.
    const std::array<double, 4> certain{100, 0, 0, 0};
    g_pProbabilityTables->SetTable(7, certain, 6);
    g_pProbabilityTables->SetTable(8, certain, 9);
    CCharacter& killer = Add(0, 0);
    // With no candidates there is nothing to roll for.
    EXPECT_FALSE(killer.RollKillDrops());
    killer.AddDropCandidate(7, 70, 60, 100);
    killer.AddDropCandidate(8, 80, 60, 0);
    // Key 8 was added last but has the limit 9 against 6, so the list is kept in order of limits
    // and not of arrival.
    EXPECT_EQ(killer.m_lstDropCandidates.front().m_nKey, 8) << "the one with the higher limit";
    EXPECT_EQ(killer.m_nDropTotal, 100);

    EXPECT_TRUE(killer.RollKillDrops());
    // One roll takes the 6 that the table of key 7 allows: 100 - 6 = 94.
    EXPECT_EQ(killer.m_nDropTotal, 94);
    // Less is left than the limit, so the roll gives these 2 and the total stops at 0 instead of
    // going below it.
    killer.m_nDropTotal = 2;
    EXPECT_TRUE(killer.RollKillDrops());
    EXPECT_EQ(killer.m_nDropTotal, 0);
    EXPECT_FALSE(killer.RollKillDrops());

    std::vector<MessageReader> reports = HeardByServerApp(AppNotice::Drops, 100);  // the user
    // Two rolls gave something and were reported; the empty ones before and after weren't.
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(reports[0].ReadBits(24), 0u);
    EXPECT_EQ(reports[0].ReadBits(32), 6u);

    killer.ConsumeDropCandidate(7, 70, 1);
    // Both candidates began with 60 tries, so the rolls used none of them and only this call takes
    // one.
    EXPECT_EQ(killer.m_lstDropCandidates.back().m_nTries, 59);
}

TEST_F(Kills, AssistsGoToEnemiesWhoHelped) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& victim = Add(0, 0);
    CCharacter& friendly = Add(1, 0);
    CCharacter& killer = Add(8, 1);
    CCharacter& helper = Add(9, 1);
    // The friend shares the victim's team and is left out; the helper's second hit sets the same
    // bit again.
    for (const CCharacter* attacker : {&friendly, &killer, &helper, &helper}) victim.AddDamager(attacker->m_hObject);
    EXPECT_EQ(victim.m_setDamagers, 1 << 8 | 1 << 9);

    WeaponBute bomb;
    bomb.TargetSlot = kTargetSlotBomb;
    // A kill by the bomb earns nobody an assist, and the set stays as it was for the next call.
    victim.CreditAssists(&bomb, &killer);
    EXPECT_EQ(helper.m_tScore[kScoreAssists], 0);
    // Of the two in the set the killer gets no assist for his own kill, so only the helper is
    // credited.
    victim.CreditAssists(nullptr, &killer);
    EXPECT_EQ(helper.m_tScore[kScoreAssists], 1);
    EXPECT_EQ(helper.m_tMatchRecord.m_nAssists, 1);
    EXPECT_EQ(killer.m_tScore[kScoreAssists], 0);
    EXPECT_EQ(Heard(client, MSG_SC_TEAMMATCH_ASSIST_NOTIFY).size(), 1u);

    GetRoomInfo()->nGameType = kGameTypeDeathMatch;
    helper.AddDamager(killer.m_hObject);
    EXPECT_TRUE(helper.m_setDamagers.none());
    // The set may still name the helper, but this game type gives no assists, so his score stays
    // at 1.
    victim.CreditAssists(nullptr, &killer);
    EXPECT_EQ(helper.m_tScore[kScoreAssists], 1);
}

}  // namespace
