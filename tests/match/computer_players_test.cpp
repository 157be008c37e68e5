// Computer players in the matches of people.
#include "ai/manager/object_manager.h"
#include "character/ai_obj.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "equipment/weapon.h"
#include "modes/team/captain_match.h"
#include "modes/wave/strikes/fighter_bomber.h"
#include "player/player_obj.h"
#include "protocol/player.h"
#include "rules/round_mgr.h"
#include "shell/shell_state.h"
#include "tests/support/played_match.h"
#include "tests/support/reports.h"

namespace {

constexpr int kComputer = 9;  // his slot

// Puts computer players beside people, either with a person on their side or as the only
// opponents. In the second case a person leaves the other team and is given the computer's slot,
// so for a while that side has nobody who plays. The tests then check whether the match waits,
// goes on or is reported.
class ComputerPlayers : public PlayedMatch {
protected:
    void BeginWithComputer(host::Room played, int map = 0) {
        // Replaces whatever users the caller has put into the room; the other settings stay as
        // they are.
        played.users = Users({0, 1, 8, kComputer});
        played.users[kComputer].isComputer = true;
        Begin(std::move(played), {}, map);
    }
    // Ends with the place ordered but not yet taken: the late user hasn't connected, and slot 0 is
    // alone in the match until he does.
    void GiveOnlyOpponentsPlace(host::Room ordered) {
        ordered.users = Users({0, 1, kComputer});
        ordered.users[kComputer].isComputer = true;
        Begin(std::move(ordered));
        Run(5);
        At(1).Leave();
        // A copy, so the room keeps him in his old slot and team, while the order sends him to the
        // other side.
        host::RoomUser late = room.users.at(1);
        late.team = 1;
        engine.ReceiveFromServerApp(host::OrderLateUser(room, kComputer, late));
    }
    // Lets the late user stay away for ten seconds before he connects and loads. A match that took
    // the empty side for beaten would have sent its report by the end.
    void ExpectMatchGoesOn() {
        Run(10);
        ASSERT_TRUE(At(1).Connect());
        At(1).FinishLoading();
        Run(20);
        EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted);
        EXPECT_EQ(CountReports(), 0u);
    }
    // Looks him up anew at each call and needs a character in that slot, as the result is
    // dereferenced.
    static CCharacter& Computer() { return *g_pCharacterMgr->GetCharacter(kComputer); }
    std::size_t CountReports() const { return CountNotices(engine, AppNotice::MatchReport); }
};

TEST_F(ComputerPlayers, TellTheirDriverOnceThatTheyAreDead) {
    // The ten shots below take 2 seconds in all, so with this respawn time he can't come back and
    // die twice.
    BeginWithComputer({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10, .respawnTime = 30});
    Run(6);
    ForgetMessages();
    for (int shots = 0; shots < 10; ++shots) At(0).ShootObject(Computer().m_hObject, 30, 4), Run(0.2f);
    EXPECT_FALSE(Computer().m_bAlive);
    std::size_t told = 0;
    // Adds up what all three people heard, as the test doesn't care who drives him: a sum of 1
    // means one person was told, and once.
    for (const int slot : {0, 1, 8}) told += At(slot).CountHeard(MSG_SC_AI_YOUDEAD);
    EXPECT_EQ(told, 1u);
    const auto deaths = At(0).Heard<GAMEPROTO_SC_PLAYERDIE>(MSG_SC_PLAYERDIE);
    ASSERT_EQ(deaths.size(), 1u);
    EXPECT_EQ(deaths[0].m_nDamageType, kDamageShot);
}

TEST_F(ComputerPlayers, AreDrivenByWhoHasLoaded) {
    // Has to be set before the match begins. It leaves slot 1 as the one person who has loaded,
    // and therefore as the expected driver.
    loading = {0, 8};
    BeginWithComputer({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10});
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(g_pSShell->m_nAIController, 1) << round;
        g_pRoundMgr->StartRound();
    }
    At(1).Leave();
    EXPECT_EQ(g_pSShell->m_nAIController, 0) << "he still loads, but nobody else is there";
}

TEST_F(ComputerPlayers, AreProtectedForTheWholeTime) {
    BeginWithComputer({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10});
    Run(6);
    // The waits shift the moment at which the protection begins. Each time it must still hold
    // after 2.4 of its 2.5 seconds and be gone at 2.6.
    for (const float wait : {0.0f, 0.5f, 1.0f, 1.5f}) {
        Run(wait);
        Computer().StartSuperModeFor(2.5f);
        Run(2.4f);
        EXPECT_TRUE(Computer().m_bSuperMode) << wait;
        Run(0.2f);
        EXPECT_FALSE(Computer().m_bSuperMode) << wait;
    }
}

TEST_F(ComputerPlayers, GetTheirHealthBackWhereNobodyDies) {
    constexpr int kMap = 46;
    BeginWithComputer({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 2, .respawnTime = 3}, kMap);
    // Polls for the end of the timed phase with a limit of 200 steps; the assertion after it tells
    // that end from a loop that ran out.
    for (int i = 0; i < 200 && !g_pRoundMgr->IsTimedPhaseOver(); ++i) Run(1);
    ASSERT_TRUE(g_pRoundMgr->IsTimedPhaseOver());
    Run(4);
    ForgetMessages();
    for (int shots = 0; shots < 6; ++shots) At(0).ShootObject(Computer().m_hObject, 30, 4), Run(0.1f);
    // The shots bring him down once. Instead of dying he has full health again, and no later shot
    // has taken any of it.
    EXPECT_EQ(At(0).CountHeard(MSG_SC_PLAYERNODIE), 1u);
    EXPECT_EQ(Computer().m_nHealth, 100);
    EXPECT_TRUE(Computer().m_bAlive);
}

TEST_F(ComputerPlayers, AreSafeWhileTheyWaitForTheirFight) {
    BeginWithComputer({.gameType = kGameTypeCaptainMatch, .rounds = 3});
    // Runs to the next fight and returns whichever of slots 0 and 1 is in it. It waits at most 900
    // * 0.1 = 90 seconds for the start, then 3 more.
    const auto runToFight = [&]() -> MatchClient& {
        // Without this the start of an earlier fight would still be among the messages and end the
        // wait at once.
        ForgetMessages();
        for (int i = 0; i < 900 && At(0).CountHeard(MSG_SC_CAPTAIN_MATCH_START_INFO) == 0; ++i) Run(0.1f);
        Run(3);
        return At(GetCaptainState(&At(0).Character()) == kCaptainFights ? 0 : 1);
    };
    // The person in slot 8 fights before the computer, so he has to die for the computer's turn to
    // come.
    Kill(runToFight(), At(8));
    MatchClient& winner = runToFight();
    ASSERT_EQ(GetCaptainState(&Computer()), kCaptainFights) << "after the people";
    winner.ShootObject(Computer().m_hObject, 30, 4);
    EXPECT_LT(Computer().m_nHealth, 100);

    // In the new round the order begins again with slot 8, and the computer waits once more. The
    // same shot that hurt him in his fight must now do nothing.
    MatchClient& fighter = runToFight();  // of the next round: he lives, as the time was over
    ASSERT_EQ(GetCaptainState(&Computer()), kCaptainWaits);
    ASSERT_TRUE(Computer().m_bAlive);
    fighter.ShootObject(Computer().m_hObject, 30, 4);
    EXPECT_EQ(Computer().m_nHealth, 100);
}

TEST_F(ComputerPlayers, ArentFollowedIntoTheirFightByWhoStillLoads) {
    host::Room ordered{.gameType = kGameTypeCaptainMatch, .rounds = 3};
    ordered.users = Users({0, 1, kComputer, kComputer + 1});
    ordered.users[kComputer].isComputer = ordered.users[kComputer + 1].isComputer = true;
    Begin(std::move(ordered));
    Run(4);
    // Either of the two computers may fight first, so the test asks who does.
    const int fighter = GetCaptainState(&Computer()) == kCaptainFights ? kComputer : kComputer + 1;
    // The two slots add up to 19, so this gives the other one: 10 if 9 fights, 9 if 10 fights.
    const int next = 2 * kComputer + 1 - fighter;
    At(1).Leave();
    host::RoomUser late = room.users.at(1);
    late.team = 1;
    engine.ReceiveFromServerApp(host::OrderLateUser(room, static_cast<std::uint8_t>(next), late));
    // He connects but never finishes loading, which is the state the test is about.
    ASSERT_TRUE(At(1).Connect());
    for (int second = 0; second < 40; ++second) {
        // Looked up in each pass, since the loop runs through deaths and new rounds.
        CCharacter* const enemy = g_pCharacterMgr->GetCharacter(fighter);
        if (enemy->m_bAlive && GetCaptainState(enemy) == kCaptainFights) At(0).ShootObject(enemy->m_hObject, 30, 4);
        Run(1);
        // Checked each second, so even a short life in the slot of the loading user would be
        // noticed.
        ASSERT_FALSE(g_pCharacterMgr->GetCharacter(next)->m_bAlive) << second;
    }
}

TEST_F(ComputerPlayers, AreFoundByAirStrikes) {
    BeginWithComputer({.gameType = kGameTypeWave});
    // The sphere lies around his own position, so he can be missing from the result just because
    // of his kind, not his distance.
    const auto found = g_pServer->ObjectsInSphere(Computer().GetPosition(), 100, kFindBots);
    EXPECT_TRUE(std::ranges::count(found, Computer().m_hObject));
}

TEST_F(ComputerPlayers, LeaveTheBombToWhoGetsTheirPlace) {
    host::Room ordered{.rounds = 3};
    ordered.users = Users({0, 8});
    for (const int slot : {1, 2, 3}) ordered.users[slot].isComputer = true;
    Begin(std::move(ordered));
    const auto carriesBomb = [](int slot) {
        return g_pCharacterMgr->GetCharacter(slot)->GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon;
    };
    // Tries slots 1 to 3 and stops at 4 if none of the computers has the bomb. The test then can't
    // go on, as there is no carrier to replace.
    int carrier = 1;
    while (carrier < 4 && !carriesBomb(carrier)) ++carrier;
    ASSERT_LT(carrier, 4) << "the dice have given it to a person";
    engine.ReceiveFromServerApp(
        host::OrderLateUser(room, static_cast<std::uint8_t>(carrier), {.id = "late", .number = 900}));
    EXPECT_TRUE(FindDroppedBombPosition());
    const auto leavers = At(8).Heard<GAMEPROTO_SC_PLAYEROUT>(MSG_SC_PLAYEROUT);
    ASSERT_EQ(leavers.size(), 1u);
    // The others are told that the carrier has left, once, although his slot is filled by the same
    // order.
    EXPECT_EQ(leavers[0].m_nPlayer, carrier);
}

TEST_F(ComputerPlayers, LoseNoMatchWhenTheirPlaceIsGiven) {
    GiveOnlyOpponentsPlace({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10});
    ExpectMatchGoesOn();
}

TEST_F(ComputerPlayers, LoseNoSpyMatchEither) {
    GiveOnlyOpponentsPlace({.gameType = kGameTypeSpy, .rounds = 3});
    ExpectMatchGoesOn();
}

/// It is lost, and the next one waits for who gets their place.
TEST_F(ComputerPlayers, LoseOneRoundOfACaptainMatchWhenTheirPlaceIsGiven) {
    GiveOnlyOpponentsPlace({.gameType = kGameTypeCaptainMatch, .rounds = 3});
    ExpectMatchGoesOn();
    // Giving away the place costs the computer's side the running round, and no second one while
    // the newcomer loads.
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 1u);
}

TEST_F(ComputerPlayers, LeaveNobodyAloneWithTheSheep) {
    GiveOnlyOpponentsPlace({.gameType = kGameTypeSheep});
    ExpectMatchGoesOn();
}

TEST_F(ComputerPlayers, ArentWaitedForLongWhenNobodyComes) {
    GiveOnlyOpponentsPlace({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10});
    Run(5);
    // Now the person who was waiting is gone too, and the late user never connects. The match must
    // end with its one report instead of waiting on.
    At(0).Leave();
    Run(25);
    EXPECT_EQ(CountReports(), 1u);
}

TEST_F(ComputerPlayers, WaitInTheirRoomForTheFirstPerson) {
    BeginWithComputer({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10});
    for (const int slot : {0, 1, 8}) At(slot).Leave();
    Run(3);
    // Copied before the loop below turns each user of the room into a computer; taken later, he
    // would be ordered as one himself.
    const host::RoomUser person = room.users.at(0);
    for (auto& [slot, user] : room.users) user.isComputer = true;
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    Run(3);
    engine.ReceiveFromServerApp(host::OrderLateUser(room, 0, person));
    Run(3);  // he loads
    ASSERT_TRUE(At(0).Enter());
    Run(5);
    EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted);
    EXPECT_TRUE(At(0).IsAlive());
}

TEST_F(ComputerPlayers, NeitherKeepARoomNorEndAMatch) {
    BeginWithComputer({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10});
    for (const int slot : {0, 1, 8}) At(slot).Leave();
    Run(3);
    // The computer is still there, but without people the match is over and is reported.
    EXPECT_EQ(CountReports(), 1u);
    ForgetMessages();
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    EXPECT_TRUE(g_pCharacterMgr->GetCharacter(kComputer));
    // Ordering the room again ends the one before it, in which nobody but a computer was present,
    // so no report may follow.
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    EXPECT_EQ(CountReports(), 0u) << "nobody has played";

    // With this set the room must outlast a time without people and start its round when the first
    // one enters.
    room.startWithAnyPlayer = true;
    engine.ReceiveFromServerApp(host::OrderRoom(room));
    Run(3);
    EXPECT_EQ(CountReports(), 0u) << "a test room waits for somebody";
    ASSERT_TRUE(At(0).Enter());
    Run(5);
    EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted);
}

}  // namespace
