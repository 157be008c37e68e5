/*
 * Lets characters die by OnDeath and checks what follows: the notice to the clients, the kill
 * record for the killer, streaks, revenge and the change of sides in some modes. Die revives the
 * victim before each blow, so one character can die several times in a test. Where the record
 * itself matters, the killer is a Killer, which stores it; elsewhere a plain CCharacter does its
 * own counting. Much of this depends on how victim and killer stood before the death, though the
 * death itself may change that.
 */
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "protocol/player.h"
#include "tests/support/fighters.h"

namespace {

struct Killer : CCharacter {
    // Replaces the normal counting, so the records show exactly what OnDeath passed on.
    void CountKill(const KillRecord& kill) override { m_Kills.push_back(kill); }

    std::vector<KillRecord> m_Kills;
};

/// The bomb's deaths count whether a round is running or not.
WeaponBute MakeBomb() {
    WeaponBute bomb;
    bomb.WeaponId = 77;
    bomb.TargetSlot = kTargetSlotBomb;
    return bomb;
}

struct Death : FightFixture {
    const WeaponBute m_Bomb = MakeBomb();
    // Both blows point to the fixture's bomb. They differ in the hit node: 1 is a head hit and 7
    // isn't.
    const DeathBlow m_HeadBlow{
        .m_pWeapon = &m_Bomb, .m_nHitNode = 1, .m_nAttackKind = kBigShot, .m_nDamageType = kDamageExplosion};
    const DeathBlow m_BodyBlow{.m_pWeapon = &m_Bomb, .m_nHitNode = 7};

    static void Die(CCharacter& victim, CCharacter* killer, const DeathBlow& blow) {
        // OnDeath does nothing for somebody who is already dead.
        victim.m_bAlive = true;
        victim.OnDeath(killer, blow);
    }
};

}  // namespace

TEST_F(Death, IsToldToEverybodyOnce) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& victim = Add(0, 0);
    auto& killer = Add<Killer>(1, 1);
    killer.m_nKillStreak = 3;
    // A kill just now keeps the streak alive, so this one raises it from 3 to 4.
    killer.m_nLastKillTime = g_pServer->Milliseconds();
    victim.m_nKillAnimIndex = 5;
    victim.m_bReportOnDeathFlag = true;

    victim.OnDeath(&killer, m_HeadBlow);
    // Called directly and not through Die, so that the victim is still dead; HeardOnce then fails
    // on a second notice.
    victim.OnDeath(&killer, m_HeadBlow);
    const auto notice = HeardOnce<GAMEPROTO_SC_PLAYERDIE>(client, MSG_SC_PLAYERDIE);
    EXPECT_EQ(notice.m_hVictim, victim.m_hObject);
    EXPECT_EQ(notice.m_nAttacker, 1);
    EXPECT_EQ(notice.m_nKillStreak, 4);
    EXPECT_EQ(notice.m_nWeaponId, 77);
    EXPECT_EQ(notice.m_nHitNode, 1u);
    EXPECT_EQ(notice.m_nDamageType, 4);
    // The notice still has the flag although the victim's own is cleared, so it has to be filled
    // in before the clearing.
    EXPECT_TRUE(notice.m_bReportOnDeath);
    EXPECT_FALSE(victim.m_bReportOnDeathFlag || victim.m_nKillAnimIndex);
    EXPECT_EQ(victim.m_nHealth, 0);
    EXPECT_EQ(victim.m_hLastAttacker, killer.m_hObject);
}

TEST_F(Death, TellsTheKillerWhatHeHasDone) {
    StartFight(kGameTypeTeamMatch);
    auto& killer = Add<Killer>(1, 1);
    CCharacter& enemy = Add(0, 0);
    Die(enemy, &killer, m_HeadBlow);
    Die(Add(2, 1), &killer, m_BodyBlow);
    // The killer is his own victim here, which leaves two records for three deaths.
    Die(killer, &killer, m_BodyBlow);

    ASSERT_EQ(killer.m_Kills.size(), 2u) << "a suicide is no kill";
    const KillRecord& kill = killer.m_Kills[0];
    EXPECT_EQ(kill.m_hVictim, enemy.m_hObject);
    EXPECT_TRUE(kill.m_bHeadshot && !kill.m_bTeamKill && !kill.m_bAIVictim);
    EXPECT_EQ(kill.m_nTargetSlot, kTargetSlotBomb);
    EXPECT_EQ(kill.m_nWeaponId, 77);
    EXPECT_EQ(kill.m_nAttackKind, 3);
    EXPECT_TRUE(killer.m_Kills[1].m_bTeamKill);
}

TEST_F(Death, OfAMateCountsForStreaksAndAsTheFirstKill) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter &killer = Add(0, 0), &mate = Add(1, 0), &enemy = Add(8, 1);
    // Earlier notices have to go first, because HeardOnce expects a single one.
    const auto die = [&](CCharacter& victim, CCharacter& by) {
        ForgetMessages();
        Die(victim, &by, m_BodyBlow);
        return HeardOnce<GAMEPROTO_SC_PLAYERDIE>(client, MSG_SC_PLAYERDIE);
    };
    // A suicide neither counts as the first kill nor uses it up, so the mate's death after it
    // still does.
    EXPECT_FALSE(die(enemy, enemy).m_bFirstKill);
    EXPECT_TRUE(die(mate, killer).m_bFirstKill);
    EXPECT_EQ(g_pRoundMgr->m_nFirstKiller, 0);
    EXPECT_FALSE(die(enemy, enemy).m_bFirstKill);
    const GAMEPROTO_SC_PLAYERDIE second = die(enemy, killer);
    EXPECT_FALSE(second.m_bFirstKill);
    // The mate was the first and this enemy is the second; the suicide in between didn't break the
    // streak.
    EXPECT_EQ(second.m_nKillStreak, 2);
    EXPECT_EQ(die(mate, killer).m_nKillStreak, 3);
}

TEST_F(Death, OfAMateTakesOneOffTheStreakInAWaveMatch) {
    StartFight(kGameTypeWave);
    CCharacter& killer = Add(0, 0);
    // Slots from 8 up are enemies. The two of them bring the streak to 2, and the mate in slot 1
    // leaves it there instead of making it 3.
    for (const auto& [slot, streak] : {std::pair{8, 1}, {9, 2}, {1, 2}}) {
        Die(Add(static_cast<std::uint8_t>(slot), slot >= 8), &killer, m_BodyBlow);
        EXPECT_EQ(killer.m_nKillStreak, streak) << slot;
    }
}

TEST_F(Death, IsRevengedOnce) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& first = Add(0, 0);
    CCharacter& second = Add(1, 1);
    Die(first, &second, m_BodyBlow);
    // The victim remembers the user number of his killer, not the slot.
    EXPECT_EQ(first.m_nRevengeTarget, second.m_nUsn);
    Die(second, &first, m_BodyBlow);
    // The first revenge has used up the target, so this death adds nothing.
    Die(second, &first, m_BodyBlow);
    EXPECT_EQ(first.m_tMatchRecord.m_nRevengeKills, 1);

    CCharacter& bot = Add(2, 1);
    // Having no revenge target is also written as -1. Comparing the numbers alone would make each
    // death of such a bot a revenge.
    bot.m_nUsn = -1;
    Die(bot, &first, m_BodyBlow);
    EXPECT_EQ(first.m_tMatchRecord.m_nRevengeKills, 1) << "nobody has no number either";
}

TEST_F(Death, OfACamperIsARoundWinForTheOthers) {
    for (const int gameType : {kGameTypeTeamMatch, kGameTypeTeamDeathMatch}) {
        StartFight(gameType);
        // There is no killer to credit, so the win goes to the team that the victim isn't in.
        Die(Add(0, 0), nullptr, {.m_nDamageType = kDamageSuicide});
        EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(1), 1) << gameType;
    }
}

TEST_F(Death, OfTheLastOneIsMarkedThoughADeadOneHasLeft) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& killer = Add(8, 1);
    // Both are entered as living members of the round, which is where the search for the last one
    // can find them.
    for (const std::uint8_t slot : {0, 1}) {
        g_pRoundMgr->m_RespawnInfo[slot].m_hCharacter = Add(slot, 0).m_hObject;
        g_pRoundMgr->m_RespawnInfo[slot].m_bInRound = true;
        g_pRoundMgr->m_RespawnInfo[slot].m_bDead = false;
    }
    // By these numbers 2 - 1 = 1 would be left, and the first death below would already look like
    // the last. The check has to go by who is really there and alive.
    g_pRoundMgr->m_TeamTable.m_Teams[0] = {.m_nPlayers = 2, .m_nDeaths = 1};  // a third one, who isn't there any more
    Die(*g_pCharacterMgr->GetCharacter(0), &killer, m_BodyBlow);
    EXPECT_FALSE(killer.m_tMatchRecord.m_bKilledLast);
    // Has to count as dead now, or slot 1 wouldn't be the last one.
    g_pCharacterMgr->GetCharacter(0)->m_bAlive = false;
    Die(*g_pCharacterMgr->GetCharacter(1), &killer, m_BodyBlow);
    EXPECT_TRUE(killer.m_tMatchRecord.m_bKilledLast);
}

TEST_F(Death, RunsEndWithASuicide) {
    StartFight(kGameTypeDeathMatch);
    CCharacter& victim = Add(0, 0);
    CCharacter& enemy = Add(1, 1);
    // Two head hits and one body hit give runs of 2 and 1: each kind is counted apart, and the
    // body hit doesn't end the other run.
    Die(victim, &enemy, m_HeadBlow);
    Die(victim, &enemy, m_HeadBlow);
    Die(victim, &enemy, m_BodyBlow);
    EXPECT_EQ(victim.m_nHeadshotDeathRun, 2u);
    EXPECT_EQ(victim.m_nDeathRun, 1u);
    // Being killed by oneself sets both back, whatever the hit node.
    Die(victim, &victim, m_HeadBlow);
    EXPECT_EQ(victim.m_nHeadshotDeathRun + victim.m_nDeathRun, 0u);
}

TEST_F(Death, OfASoldierIsNoMutantsThoughItMakesOneOfHim) {
    StartFight(kGameTypeZeda4);
    auto &mate = Add<Killer>(0, 0), &mutant = Add<Killer>(1, 1);
    mutant.m_bNano = true;
    // Both victims turn into mutants as they die, but the record describes them as they were
    // before. It therefore has to take down m_bVictimNano and the sides ahead of the change.
    for (Killer* const killer : {&mate, &mutant}) {
        CCharacter& victim = Add(killer == &mate ? 2 : 3, 0);
        Die(victim, killer, m_BodyBlow);
        EXPECT_TRUE(victim.m_bNano);
        ASSERT_EQ(killer->m_Kills.size(), 1u);
        EXPECT_EQ(killer->m_Kills[0].m_bTeamKill, killer == &mate);
        EXPECT_FALSE(killer->m_Kills[0].m_bVictimNano);
    }
}

TEST_F(Death, ChangesTheSideOfAGhostUnlessHeDidIt) {
    StartFight(kGameTypeGhostElimination);
    GetRoomInfo()->nWinType = kWinGhostVariant12;
    CCharacter& victim = Add(0, 0);
    // A suicide leaves him on his side; a death by somebody else moves him over.
    Die(victim, &victim, m_BodyBlow);
    EXPECT_FALSE(victim.m_bFuryGhost);
    Die(victim, &Add(1, 1), m_BodyBlow);
    EXPECT_TRUE(victim.m_bFuryGhost);
}

/// The team table still has the sides of the round's start.
TEST_F(Death, OfAnEnemyGhostIsNoTeamKillThoughHeChangesSides) {
    for (const int gameType : {kGameTypeGhostElimination, kGameTypeGhostInjection}) {
        SCOPED_TRACE(gameType);
        StartFight(gameType);
        GetRoomInfo()->nWinType = kWinGhostVariant12;
        // Both are in team 0 of the table, so m_bFuryGhost alone makes the victim an enemy. A
        // comparison of teams would call the first death a team kill.
        auto& killer = Add<Killer>(1, 0);
        CCharacter& victim = Add(0, 0);
        victim.m_bFuryGhost = true;
        Die(victim, &killer, m_BodyBlow);
        // Takes the target out as it checks it, so that the -1 below shows that the second death
        // set none.
        EXPECT_EQ(std::exchange(victim.m_nRevengeTarget, -1), killer.m_nUsn);
        Die(victim, &killer, m_BodyBlow);  // now of the killer's side
        EXPECT_EQ(victim.m_nRevengeTarget, -1);
        ASSERT_EQ(killer.m_Kills.size(), 2u);
        // The first kill is judged by the side the victim had when hit, although that death moves
        // him to the killer's side; the second finds him there.
        EXPECT_FALSE(killer.m_Kills[0].m_bTeamKill);
        EXPECT_TRUE(killer.m_Kills[1].m_bTeamKill);
    }
}
