/*
 * Plays whole matches of kGameTypeVazu6 in simulated time and checks the course of the rounds:
 * mutants are decided after a wait, infect soldiers or are killed, and the round ends, pays and
 * begins anew. The helpers of Infections set up the room with an observer in the last slot, find
 * who is on which side just now, and read what a client was told. Level tables are set before
 * BeginMatch, and ForgetMessages goes before a step whose messages are to be counted alone. Later
 * fixtures repeat comings and goings in several states of the rule and let made-up players play to
 * the end.
 */
#include "character/damage_types.h"
#include "cheat/options.h"
#include "data/distribution_box_bute.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "equipment/distribution_box.h"
#include "host/host_tables.h"
#include "modes/nano/vazu6/player.h"
#include "modes/nano/vazu6/rule.h"
#include "protocol/damage.h"
#include "protocol/items.h"
#include "protocol/match_notices.h"
#include "protocol/nano.h"
#include "protocol/round.h"
#include "protocol/score_board.h"
#include "protocol/sender_notices.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "protocol/user_stat.h"
#include "protocol/weapon.h"
#include "protocol/world_machines.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/utils.h"
#include "tests/match/match_player.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"
#include "tests/support/weapon_spot.h"
#include "world/damage_site.h"

namespace {

// Simulated seconds. Tests add a little to them, such as kDecisionWait + 1, to look after the
// moment when mutants are made and not right at it.
constexpr float kDecisionWait = 20, kEndWait = 5;
constexpr float kProtection = 4;  // seconds after a spawn

class Infections : public PlayedMatch {
protected:
    void BeginMatch(int players, int rounds = 1) {
        host::Room ordered{.gameType = kGameTypeVazu6, .rounds = rounds};
        // Seats the players from slot 0 upwards, while the observer takes the last slot. Reports
        // therefore hold one more character than the number of players.
        for (int slot = 0; slot < players; ++slot) ordered.users.merge(Users({slot}));
        ordered.users[kMaxPlayers - 1].isObserver = true;  // who never counts
        // The acid lies 9000 away and is 1 in size, so it can be switched on without touching a
        // player.
        Begin(ordered, std::string("DamageSite\n Name Acid\n Pos 0 9000 0\n Dimension 1 1 1\n") + WeaponSpot::kObject);
    }
    void SetTable(int number, std::string_view text) { engine.SetTable(number, host::ParseHostTable(text, "test")); }

    static Nano::GamePlayerController_Vazu6& Player(const MatchClient& client) {
        return *GameRule_Vazu6::GetInstance().FindController(client.Object());
    }
    std::vector<MatchClient*> Find(bool nano) const {
        std::vector<MatchClient*> found;
        // Observers are left out, and a slot may have no character while its user is away, so both
        // are ruled out before Character() is asked. Dead players stay in the list.
        for (const auto& [slot, user] : room.users)
            if (!user.isObserver && g_pCharacterMgr->GetCharacter(slot) && At(slot).Character().m_bNano == nano)
                found.push_back(&At(slot));
        return found;
    }
    // Looked up anew at each call, so the answer can change after an infection; a test that means
    // one player keeps the reference. With nobody on that side, at throws.
    MatchClient& Mutant() const { return *Find(true).at(0); }
    MatchClient& Soldier(std::size_t index = 0) const { return *Find(false).at(index); }

    // Goes through a whole melee attack: weapon in hand, a place 60 away from the victim, then one
    // hit of 50. It uses 1.2 seconds of the round, which adds up where blows are repeated.
    void Strike(MatchClient& attacker, const MatchClient& victim, std::uint32_t node = 0) {
        attacker.TakeWeapon(kTargetSlotMelee);
        Run(1);
        attacker.StandAt(victim.Feet() + LTVector{60, 0, 0});
        Run(0.1f);
        attacker.Shoot(victim, 50, node);
        Run(0.1f);
    }
    /// Without what is said of supply boxes.
    static std::vector<int> HearHelp(const MatchClient& client) {
        std::vector<int> kinds;
        for (const auto& help : client.Heard<GAMEPROTO_SC_HELPMSG>(MSG_SC_HELPMSG))
            if (help.m_nKind != kHelpBoxes) kinds.push_back(help.m_nKind);
        return kinds;
    }
    static GAMEPROTO_SC_NANO_LEVEL HearLevel(const MatchClient& client, const MatchClient& of) {
        // Stays as it is when nothing was heard of that player, which gives level 0; otherwise the
        // last message counts.
        GAMEPROTO_SC_NANO_LEVEL last;
        for (const auto& level : client.Heard<GAMEPROTO_SC_NANO_LEVEL>(MSG_SC_NANO_LEVEL))
            if (level.m_hObject == of.Object()) last = level;
        return last;
    }
};

TEST_F(Infections, GoFromOneToAllAndBeginAnew) {
    BeginMatch(3, 2);
    // Four seconds end the protection after the spawn, so the shot below can only fail because
    // there are no mutants yet.
    Run(kProtection);
    At(0).Shoot(At(1), 40, 0);
    EXPECT_EQ(At(1).Character().m_nHealth, 100) << "nobody is hurt before the mutants come";
    Run(kDecisionWait);
    ASSERT_EQ(Find(true).size(), 1u);
    EXPECT_EQ(HearHelp(At(0)), (std::vector<int>{kHelpNanosAreHere}));

    MatchClient &mutant = Mutant(), &first = Soldier(0), &last = Soldier(1);
    first.Shoot(last, 40, 0);
    EXPECT_EQ(last.Character().m_nHealth, 100);
    const int health = mutant.Character().m_nHealth;
    first.Shoot(mutant, 40, 0);
    EXPECT_LT(mutant.Character().m_nHealth, health);

    ForgetMessages();
    Strike(mutant, first);
    EXPECT_TRUE(first.Character().m_bNano);
    EXPECT_TRUE(first.Character().m_bAlive);
    EXPECT_EQ(HearHelp(last), (std::vector<int>{kHelpFirstVictim}));
    EXPECT_TRUE(HearHelp(first).empty()) << "he knows";
    EXPECT_EQ(Player(mutant).GetScore().m_nRoundInfections, 1);

    Strike(mutant, last);
    Run(1);
    const auto ends = last.Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0);

    auto& acid = *FindObject<DamageSite>(FindFirstObject("Acid"));
    acid.SetOn(true);
    ForgetMessages();
    Run(kEndWait);
    EXPECT_FALSE(acid.IsOn()) << "each round begins with the level as it was made";
    const auto starts = last.Heard<GAMEPROTO_SC_ROUNDSTART>(MSG_SC_ROUNDSTART);
    ASSERT_EQ(starts.size(), 1u);
    EXPECT_EQ(starts[0].m_nRoomValues, (std::array{1, 0}));
    EXPECT_EQ(starts[0].m_fRoundTime, 150);
    EXPECT_EQ(Find(false).size(), 3u);
    for (const MatchClient* const soldier : Find(false)) EXPECT_EQ(soldier->Character().m_nHealth, 100);

    Run(kDecisionWait + 1);
    // The second round picks its mutant afresh, so the sums in the report depend on whether the
    // first one was picked again.
    const bool isSoldier = !mutant.Character().m_bNano;
    Run(150 + kEndWait);  // the soldiers hold out
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, kNoTeam) << "one round each";
    EXPECT_EQ(report.m_nUserNumber[mutant.Slot()], 100 + mutant.Slot());
    // Each round won is worth 300 here. As a soldier he wins both, 600 + 600 = 1200; as a mutant
    // he loses the second, 600 + 300 = 900.
    EXPECT_EQ(report.m_nTotalPoints[mutant.Slot()], 2 * (200 + 100) + (isSoldier ? 600u : 300u))
        << "two blows, and the rounds that he has won";
    EXPECT_EQ(report.m_nKills[mutant.Slot()], isSoldier ? 12 : 9);
    EXPECT_EQ(report.m_nRoundsSurvived[mutant.Slot()], 2);
    EXPECT_GT(report.m_nGP[mutant.Slot()], 35);
    EXPECT_EQ(report.m_nUserNumber[kMaxPlayers - 1], 100 + kMaxPlayers - 1) << "who has watched";
    EXPECT_EQ(report.m_nGP[kMaxPlayers - 1], 0);
}

TEST_F(Infections, BeginEachRoundWithTheWeaponsOfTheMapAlone) {
    BeginMatch(3, 2);
    const WeaponSpot spot;
    Run(kDecisionWait + 1);
    Soldier().Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotPrimary, .m_nClip = 5});
    EXPECT_EQ(WeaponSpot::ListGround().size(), 1u);
    // Sides are looked up before each blow, since whoever was just struck may be a mutant now. The
    // limit of 20 ends the loop when blows don't infect, after 20 * 1.2 = 24 seconds.
    for (int blows = 0; blows < 20 && !Find(false).empty(); ++blows) Strike(Mutant(), Soldier());
    ASSERT_TRUE(Find(false).empty());
    RunUntil([] { return GameRule_Vazu6::GetInstance().m_nRound == 2; });
    // Comparing the whole list shows both that the dropped gun is gone and that the weapon of the
    // spot lies there.
    EXPECT_EQ(WeaponSpot::ListGround(), std::vector<int>{WeaponSpot::kWeapon});
}

TEST_F(Infections, GrenadesThatHaveLeftTheHandAreNoOffence) {
    BeginMatch(6);
    CDamageHackOption& option = GetCheckOption<CDamageHackOption>();
    const CDamageHackOption before = option;
    option.m_bActive = option.m_bKickUser = true;
    constexpr std::uint16_t kGrenade = 12;
    MatchClient &quick = Soldier(0), &dead = Soldier(1);
    const auto throwOne = [](MatchClient& client) {
        client.Say(MSG_CS_THROWGRENADE,
                   GAMEPROTO_CS_THROWGRENADE{.m_vPosition = client.Middle(), .m_nWeaponId = kGrenade});
    };
    for (MatchClient* const client : {&quick, &dead}) {
        ASSERT_TRUE(client->Character().GiveWeapon(kGrenade));
        client->TakeWeapon(kTargetSlotThrowable1);
    }
    Run(1);
    ForgetMessages();
    throwOne(quick);
    throwOne(quick);  // her client was just told of the one that she had then
    EXPECT_EQ(quick.CountHeard(MSG_SC_THROWGRENADE), 1u);
    EXPECT_FALSE(quick.Character().m_bHackReported);
    // Dies with the grenade still in hand; the throw comes in after his death, as it would if his
    // client sent it before hearing of it.
    dead.Character().OnDeath(nullptr, {});
    throwOne(dead);
    EXPECT_FALSE(dead.Character().m_bHackReported);
    option = before;
}

TEST_F(Infections, TimeMakesTheHumanBossAndBlowsTheArmouredMutant) {
    // Set 0 holds the mutants' levels and set 1 the soldiers'. On the fourth, a mutant has 5000
    // health and a soldier 1000, with mode 2 and operand 70 in all three pairs, which the last
    // blow tests.
    SetTable(kVazu6LevelTable,
             "set:i level:i experience:f health:i mode_1..3:i operand_1..3:f\n"
             "0 1 50 2000 1 1 1 1 1 1\n0 2 100 2500 1 1 1 1 1 1\n0 3 400 3000 1 1 1 1 1 1\n0 4 0 5000 1 1 1 1 1 1\n"
             "1 1 5 100 1 1 1 1 1 1\n1 2 10 100 1 1 1 1 1 1\n1 3 40 100 1 1 1 1 1 1\n1 4 0 1000 2 2 2 70 70 70\n");
    BeginMatch(3);
    // Time alone raises soldiers: 12 seconds are past the 10 of level 2, and 12 + 20 + 10 = 42 are
    // past the 40 of level 3. Hence level 3 here and the boss later.
    Run(12);
    EXPECT_EQ(HearLevel(At(0), At(1)).m_nLevel, 3);
    Run(kDecisionWait);
    MatchClient &mutant = Mutant(), &boss = Soldier(0), &other = Soldier(1);
    Run(10);
    ASSERT_TRUE(boss.Character().m_bHumanBoss);
    EXPECT_EQ(boss.Character().m_nHealth, 1000);
    EXPECT_EQ(HearLevel(mutant, boss).m_nLevel, 4);

    ForgetMessages();
    Strike(mutant, boss, 2);
    EXPECT_FALSE(boss.Character().m_bNano) << "nobody infects him";
    EXPECT_LT(boss.Character().m_nHealth, 1000);
    GAMEPROTO_SC_NANO_LEVEL level = HearLevel(other, mutant);
    EXPECT_EQ(level.m_nExperience, 200);
    // 200 is beyond both 50 and 100, but one blow raises him by one level only. Two more blows
    // bring him from 2 to 4.
    EXPECT_EQ(level.m_nLevel, 2) << "one at a time";
    for (int blow = 0; blow < 2; ++blow) Strike(mutant, boss);
    level = HearLevel(other, mutant);
    EXPECT_EQ(level.m_nLevel, 4);
    EXPECT_TRUE(level.m_bNano);
    EXPECT_EQ(mutant.Character().m_nNanoCharacterId, kNanoArmoured);
    EXPECT_EQ(mutant.Character().m_nHealth, 5000);

    Strike(boss, mutant);
    // Strike hits for 50, yet he loses 70, the operand of the boss's level: 5000 - 70 = 4930.
    EXPECT_EQ(mutant.Character().m_nHealth, 5000 - 70);
}

TEST_F(Infections, MutantsComeBackUnlessAKnifeHasKilledThem) {
    BeginMatch(3);
    Run(kDecisionWait + 1);
    MatchClient &mutant = Mutant(), &soldier = Soldier(0);
    // Leaves him 10 health so that one hit kills, and lets only the weapon differ between the two
    // deaths.
    const auto kill = [&](bool knife) {
        mutant.Character().m_nHealth = 10;
        if (knife) return Strike(soldier, mutant);
        soldier.TakeWeapon(kTargetSlotPrimary);
        Run(1);
        soldier.Shoot(mutant, 40, 0);
    };
    ForgetMessages();
    kill(false);
    EXPECT_FALSE(mutant.Character().m_bAlive);
    // Dead but due to return, he still counts for his side; otherwise the round would end with its
    // only mutant.
    EXPECT_TRUE(Player(mutant).IsSurviving());
    Run(1.2f);
    EXPECT_TRUE(mutant.Character().m_bAlive);
    EXPECT_TRUE(mutant.Character().m_bNano);
    EXPECT_GE(mutant.Character().m_nHealth, 2000);
    EXPECT_FALSE(g_pRoundMgr->GetRespawnInfo(mutant.Slot())->m_bDead);

    mutant.Character().m_nHealth = 500;
    mutant.Say(MSG_CS_NANO_TRANSFORM_REQ, GAMEPROTO_CS_NANO_TRANSFORM_REQ{.m_nNanoKind = 1});
    EXPECT_EQ(mutant.Character().m_nNanoCharacterId, kNanoFirst);
    EXPECT_GE(mutant.Character().m_nHealth, 2000) << "a new kind begins unhurt";

    // Coming back may protect him again, so the knife has to wait until that is over.
    Run(kProtection);
    ForgetMessages();
    kill(true);
    Run(2);
    EXPECT_FALSE(mutant.Character().m_bAlive);
    const auto first = soldier.Heard<GAMEPROTO_SC_FIRSTKILL>(MSG_SC_FIRSTKILL);
    ASSERT_EQ(first.size(), 1u);
    EXPECT_EQ(first[0].m_hKiller, soldier.Object());
    EXPECT_EQ(HearHelp(soldier), (std::vector<int>{kHelpSecondTeamWon})) << "no mutant is left";
}

TEST_F(Infections, StandingStillHealsAndShowsTheWarm) {
    SetTable(kVazu6LevelTable,
             "set:i level:i experience:f health:i mode_1..3:i operand_1..3:f\n"
             "0 1 0 2000 1 1 1 1 1 1\n0 2 9000 2000 1 1 1 1 1 1\n0 3 9000 2000 1 1 1 1 1 1\n1 1 900 0 1 1 1 1 1 1\n");
    BeginMatch(3, 2);
    Run(kDecisionWait + 1);
    MatchClient &mutant = Mutant(), &soldier = Soldier();
    soldier.Shoot(mutant, 40, 0);
    const int health = mutant.Character().m_nHealth;
    ForgetMessages();
    // Four seconds of standing bring the sight but no health yet; two more bring him to the full
    // 2000. Moving by 50 then switches the sight off, which is the second message.
    Run(4);
    EXPECT_EQ(mutant.Character().m_nHealth, health);
    EXPECT_EQ(mutant.CountHeard(MSG_SC_THERMALVISON), 1u);
    Run(2);
    EXPECT_EQ(mutant.Character().m_nHealth, 2000);
    EXPECT_EQ(mutant.CountHeard(MSG_SC_NANO_REGAIN_HP), 1u);
    mutant.StandAt(mutant.Feet() + LTVector{50, 0, 0});
    Run(0.5f);
    EXPECT_EQ(mutant.CountHeard(MSG_SC_THERMALVISON), 2u);
    EXPECT_EQ(soldier.CountHeard(MSG_SC_THERMALVISON), 0u);

    ForgetMessages();
    Run(10);
    EXPECT_EQ(mutant.CountHeard(MSG_SC_THERMALVISON), 1u);
    // Runs past the round's end into the next one. The count stays at 1, so no message ends the
    // sight when he turns back.
    Run(150);
    EXPECT_FALSE(mutant.Character().m_bNano);
    EXPECT_EQ(mutant.CountHeard(MSG_SC_THERMALVISON), 1u) << "his client knows that a soldier has none";
}

TEST_F(Infections, GoOnWithWhoeverIsThere) {
    BeginMatch(4, 3);
    MatchClient &late = At(2), &guest = At(3);
    late.Leave();
    Run(5);
    ForgetMessages();
    ASSERT_TRUE(late.Enter());
    Run(1);
    EXPECT_TRUE(late.Character().m_bAlive) << "the mutants aren't there yet";
    const auto help = late.Heard<GAMEPROTO_SC_HELPMSG>(MSG_SC_HELPMSG);
    ASSERT_EQ(help.size(), 1u);
    // He entered 5 seconds into the wait of 20, so about 15 are left; one second either way is
    // allowed.
    EXPECT_NEAR(help[0].m_fValue, kDecisionWait - 5, 1);
    const auto board = late.Heard<GAMEPROTO_SC_ALLSCORES>(MSG_SC_ALLSCORES).front();
    ASSERT_EQ(board.m_Rows.size(), 5u);
    EXPECT_EQ(board.m_Rows[4].m_nPlayer, kMaxPlayers - 1) << "who watches";
    EXPECT_EQ(board.m_Rows[4].m_nUserNumber, 100 + kMaxPlayers - 1);

    guest.Leave();
    Run(kDecisionWait);
    ASSERT_TRUE(guest.Enter());
    Run(1);
    EXPECT_FALSE(guest.Character().m_bAlive) << "he waits for the next round";
    EXPECT_EQ(GameRule_Vazu6::GetInstance().m_nSoldiers + GameRule_Vazu6::GetInstance().m_nNanos, 3);
    ForgetMessages();
    // Only slot 0 stays besides the observer, so the match ends though three rounds were ordered.
    for (MatchClient* const leaver : {&late, &guest, &At(1)}) leaver->Leave();
    Run(0.5f);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 1u);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinnerScore, 1u);
    EXPECT_EQ(report.m_nCharacterCount, 2) << "with who watches";
}

TEST_F(Infections, WhoComesLateMissesOnlyTheSurvivalBonus) {
    BeginMatch(4, 2);
    MatchClient& late = At(3);
    late.Leave();
    Run(kDecisionWait + 1);
    ASSERT_TRUE(late.Enter());
    RunUntil([&] { return late.CountHeard(MSG_SC_ROUNDEND) > 0; }, 160);  // the soldiers hold out
    EXPECT_EQ(late.Character().m_tScore[kScoreRoundsSurvived], 1);
    EXPECT_EQ(Player(late).GetScore().m_nPoints, Player(Soldier()).GetScore().m_nPoints);
    EXPECT_EQ(Player(late).GetScore().m_nRewardA, 0);
    EXPECT_GT(Player(Soldier()).GetScore().m_nRewardA, 0);
}

TEST_F(Infections, GoOnWithoutLevels) {
    SetTable(kVazu6LevelTable, "set:i level:i experience:f health:i\n0 1 50 2000\n");
    BeginMatch(3);
    Run(kDecisionWait + 1);
    EXPECT_EQ(Find(true).size(), 1u);
    EXPECT_FALSE(Soldier().Character().m_bHumanBoss);
    EXPECT_EQ(HearLevel(At(0), Soldier()).m_nLevel, 0) << "nothing new";
}

TEST_F(Infections, BeginWithWhoDiedBefore) {
    BeginMatch(2);
    // Kills one of two before the decision. The round has to bring him back, or there would be one
    // living player and no one to play against.
    At(0).Character().OnDeath(nullptr, {});
    Run(kDecisionWait + 1);
    EXPECT_TRUE(At(0).Character().m_bAlive);
    EXPECT_EQ(Find(true), (std::vector{&At(0)}));
    EXPECT_EQ(GameRule_Vazu6::GetInstance().m_nState, Vazu6State::Round);
}

TEST_F(Infections, TheBestOfTenIsNamed) {
    BeginMatch(10, 2);
    Run(kDecisionWait + 1);
    MatchClient &mutant = Mutant(), &other = *Find(true).back();
    Strike(mutant, Soldier());
    Strike(mutant, Soldier());
    // With ten players there may be a second mutant. He gets one blow against two, so the best
    // stays clear.
    if (&other != &mutant) Strike(other, Soldier());
    ForgetMessages();
    Run(140);
    const auto best = At(0).Heard<GAMEPROTO_SC_ROUNDMVP>(MSG_SC_ROUNDMVP);
    ASSERT_EQ(best.size(), 1u);
    EXPECT_EQ(best[0].m_nKind, kMvpKills);
    EXPECT_EQ(best[0].m_nValues, (std::array<std::uint8_t, 3>{2, 0, 0}));
    EXPECT_EQ(best[0].m_nUserNumber, 100 + mutant.Slot());
}

TEST_F(Infections, ArentReportedOfWhoLeavesBeforeTheEnd) {
    BeginMatch(10, 2);
    Run(kDecisionWait + 1);
    MatchClient& mutant = Mutant();
    Strike(mutant, Soldier());
    Strike(mutant, Soldier());
    ForgetMessages();
    const int kills = mutant.Character().m_tScore[kScoreKills];
    mutant.Leave();
    const auto reports = ReadReports<UserStatImage>(engine, AppNotice::UserReport);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nKills, kills) << "the usual ones, not those of his points";
}

TEST_F(Infections, PayNobodyForHurtingHimself) {
    BeginMatch(3);
    Run(kDecisionWait + kProtection);
    constexpr int kGrenade = 12;
    const_cast<WeaponBute&>(*GetWeaponBute(kGrenade)).SubType = 6;  // one that mutants throw
    MatchClient& mutant = Mutant();
    const int health = mutant.Character().m_nHealth;
    for (int i = 0; i < 3; ++i)
        mutant.Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = kGrenade,
                                                      .m_nDamage = 20,
                                                      .m_nDamageType = kDamageExplosion,
                                                      .m_nAttacker = mutant.Slot(),
                                                      .m_bSelf = true});
    // Three reports of 20 make 60: the harm counts in full, while the points stay at 0.
    EXPECT_EQ(mutant.Character().m_nHealth, health - 60);
    EXPECT_EQ(Player(mutant).GetScore().m_nRoundPoints, 0);
    DamageStruct{.m_fDamageAmount = 99999, .m_tWeaponType = kGrenade, .m_eDamageType = kDamageExplosion}.Send(
        mutant.Object(), mutant.Object());
    EXPECT_FALSE(mutant.Character().m_bAlive);
    EXPECT_EQ(Player(mutant).GetScore().m_nRoundKills, 0);
}

TEST_F(Infections, AreWonByTheMutantWhenTheLastSoldierHasDiedBehindHisShield) {
    BeginMatch(2);
    Run(kDecisionWait + kProtection);
    constexpr int kGrenade = 12;
    const_cast<WeaponBute&>(*GetWeaponBute(kGrenade)).SubType = 6;
    MatchClient &mutant = Mutant(), &soldier = Soldier();
    // The charge keeps him from being infected, so the blast kills him as a soldier and he ends up
    // neither alive nor a mutant.
    dynamic_cast<GamePlayer_Vazu6&>(soldier.Character()).AddShieldCharges(1);
    DamageStruct{.m_fDamageAmount = 99999, .m_tWeaponType = kGrenade, .m_eDamageType = kDamageExplosion}.Send(
        mutant.Object(), soldier.Object());
    EXPECT_FALSE(soldier.Character().m_bAlive || soldier.Character().m_bNano);
    soldier.Leave();
    const auto ends = mutant.Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    // Messages weren't forgotten since the start, so one end means that his death and his leaving
    // didn't end the round twice.
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0);
}

TEST_F(Infections, GiveBoxesToWhoeverIsThere) {
    BeginMatch(3);
    Run(kDecisionWait + 10);
    const auto& boxes = CDistributionBoxMgr::Instance().m_Boxes;
    ASSERT_FALSE(boxes.empty());
    // A copy, because taking the box removes the entry from boxes, and its id is asked for after
    // that.
    const CDistributionBox box = boxes.begin()->second;
    const LTVector place = GetBoxStartPoint(box.m_nStartPoint)->m_vPosition;
    const auto takes = [&](float distance) {
        Mutant().StandAt(place + LTVector{distance, 0, 0});
        Run(0.1f);
        Mutant().Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId = box.m_nId});
        return !boxes.contains(box.m_nId);
    };
    // The far try goes first, as a box that has been taken can't be tried again.
    EXPECT_FALSE(takes(500));
    EXPECT_TRUE(takes(50));
}

struct InfectionsInEveryState : Infections, testing::WithParamInterface<Vazu6State> {
    void RunTo(Vazu6State state) {
        constexpr float kFrame = 1.0f / 60;
        const Vazu6Match& match = GameRule_Vazu6::GetInstance();
        // Goes frame by frame to stop right where the state begins; longer steps could jump over a
        // short one. Gives up after 400 seconds.
        for (float waited = 0; waited < 400 && match.m_nState != state; waited += kFrame) Run(kFrame);
        ASSERT_EQ(match.m_nState, state);
        ForgetMessages();
    }
};

TEST_P(InfectionsInEveryState, EndOnceWhenAllLeave) {
    BeginMatch(3, 2);
    RunTo(GetParam());
    // The observer leaves as well, so nobody is in the room when the match has to end.
    for (const int slot : {0, 1, 2, kMaxPlayers - 1}) At(slot).Leave();
    Run(15);
    RunToReport();
}

TEST_P(InfectionsInEveryState, GoOnWithWhoComesAndGoes) {
    BeginMatch(5, 2);
    At(4).Leave();
    RunTo(GetParam());
    ASSERT_TRUE(At(4).Enter());
    At(0).Leave();
    Run(0.1f);
    ASSERT_TRUE(At(0).Enter());
    // In the last case the match is there already. Since then 0.1 seconds have run, and if the
    // state had passed, RunTo would wait for it in vain.
    if (GetParam() != Vazu6State::BeforeGameEnd) RunTo(Vazu6State::BeforeGameEnd);
    const GameEndImage report = RunToReport();
    for (int slot = 0; slot < 5; ++slot) EXPECT_EQ(report.m_nUserNumber[slot], 100 + slot);
}

INSTANTIATE_TEST_SUITE_P(, InfectionsInEveryState,
                         testing::Values(Vazu6State::BeforeNanos, Vazu6State::Round, Vazu6State::RoundOver,
                                         Vazu6State::BetweenRounds, Vazu6State::BeforeGameEnd));

struct InfectionMatches : MatchPlayer {
    /// Answers how often the others were told that he jumps.
    std::size_t Jump(host::MadeUpPlayer& player) {
        const HOBJECT stand = g_pServer->FindObjects("HomeStand").at(0);
        player.StandAt({0, 0, -2800});
        // One frame lets the server take in the place before the stand is used, and clearing sent
        // afterwards leaves only what follows this use.
        engine.RunFrame(kFrame);
        engine.sent.Clear();
        engine.ReceiveFromClient(player.Client(),
                                 Pack(MSG_CS_JUMPSTAND_TRY_USE, GAMEPROTO_CS_JUMPSTAND_TRY_USE{.m_hStand = stand}));
        return FindHeard(engine, player.Client(), MSG_SC_JUMPSTAND_USE).size();
    }
};

/// The next ones go like the first, also in the same world.
TEST_F(InfectionMatches, ComeToTheirEnd) {
    const Kind kind{.gameType = kGameTypeVazu6, .rounds = 3};
    // News that one match may do without. Each match strikes out what was told, and after three
    // nothing may be left.
    std::vector<const char*> untold{" of level 2", " of level 3", " of level 4",  " human boss",
                                    " roars",      " cuts ",      " is stiffened"};
    Begin(kind, 16);
    for (int played = 0; played < 3; ++played) {
        SCOPED_TRACE(played);
        Run(30);
        for (const std::string& line : story)
            if (line.ends_with(" becomes a mutant.")) EXPECT_EQ(std::ranges::count(story, line), 1) << line;
        host::MadeUpPlayer* living = nullptr;
        for (const auto& player : match->Ground().players)
            if (player->IsAlive()) living = player.get();
        ASSERT_TRUE(living);
        EXPECT_EQ(Jump(*living), 1u);
        ASSERT_TRUE(RunToEnd(600)) << LastLines(story);
        EXPECT_TRUE(match->WentWell()) << LastLines(story);
        for (const char* const news : {" becomes a mutant", " with the "})
            EXPECT_TRUE(WasTold(news)) << news << LastLines(story);
        // Goes before the story is cleared for the next match.
        std::erase_if(untold, [&](const char* news) { return WasTold(news); });
        match->End();
        story.clear();
        // False after the first match and true after the second: the second is played in the same
        // world and the third in one loaded anew.
        description.mapOptions.loadWorld = played % 2 == 1;
        Order(kind, 16);
    }
    EXPECT_TRUE(untold.empty()) << testing::PrintToString(untold);
}

}  // namespace
