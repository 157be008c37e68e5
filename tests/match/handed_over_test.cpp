// Each match of the sample goes on on another server in its middle, and once more when it is decided but not reported.
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "data/host_tables.h"
#include "data/weapon_bute.h"
#include "equipment/armor.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "modes/ai2/rule.h"
#include "modes/ai2/rule_ex.h"
#include "modes/ai3/canyon/rule.h"
#include "modes/ai3/tower/rule.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/arcade/escape/rule.h"
#include "modes/arcade/escape/vip.h"
#include "modes/arcade/escape/vip_manager.h"
#include "modes/arcade/gathering/rule.h"
#include "modes/arcade/master/rule.h"
#include "modes/arcade/racing/rule.h"
#include "modes/arcade/tagging/rule.h"
#include "modes/nano/vazu6/controller.h"
#include "modes/nano/vazu6/rule.h"
#include "modes/team/captain/rule.h"
#include "modes/team/spy/rule.h"
#include "modes/wave/replication.h"
#include "modes/wave/wave_rule.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "protocol/object_messages.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "protocol/purchase.h"
#include "protocol/score_board.h"
#include "rules/participants.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "tests/match/match_player.h"
#include "tests/support/sample_tables.h"
#include "tests/support/weapon_spot.h"
#include "world/door.h"
#include "world/level_object.h"

#include <functional>
#include <set>

namespace {

struct MatchOfTwoServers : MatchPlayer {
    void Step(float seconds) {
        for (; seconds > 0; seconds -= kFrame) {
            engine.RunFrame(kFrame);
            HearServerApp();
            match->Update(kFrame);
        }
    }

    static bool IsDecided() {
        if (GetGameType() == kGameTypeWave) return GetWaveRule()->m_bGameOver;
        if (GetGameType() == kGameTypeSpy)
            return Spy::GameRule_Spy::GetInstance().m_nState == Spy::RuleState::BeforeGameEnd;
        if (GetGameType() == kGameTypeVazu6) return GameRule_Vazu6::GetInstance().m_nState == Vazu6State::BeforeGameEnd;
        return g_pRoundMgr->IsGameOver() && !g_pRoundMgr->m_bGameEnded;
    }

    void GoOnElsewhere(GAMEPROTO_SC_GAME_RUNNING_INFO& state) {
        ForgetMessages();
        match->End();
        engine.EndWorld();
        HearServerApp();
        ForgetMessages();
        OrderDescribed();
        Resume(state);
    }
    /// He doesn't come to the other server either.
    void LetGo(int userNumber) {
        const int slot = FindUserSlot(userNumber);
        for (const auto& player : match->Ground().players)
            if (player->Slot() == slot) player->Leave();
        description.room.users.erase(slot);
    }
    /// He comes to the other server when the test says so.
    std::unique_ptr<host::MadeUpPlayer> HoldLastBack() {
        std::unique_ptr<host::MadeUpPlayer> last = std::move(match->Ground().players.back());
        match->Ground().players.pop_back();
        return last;
    }
    void StepToRoundStart(int longestWait = 40) {  // seconds
        for (int i = 0; i < longestWait && !g_pRoundMgr->m_bRoundStarted; ++i) Step(1);
        ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);
    }

    static void ExpectSame(const GameEndImage& report, const GameEndImage& expected) {
        EXPECT_EQ(report.m_nWinner, expected.m_nWinner);
        EXPECT_EQ(report.m_nWinnerScore, expected.m_nWinnerScore);
        EXPECT_EQ(report.m_nLoserScore, expected.m_nLoserScore);
        EXPECT_EQ(report.m_nEndReason, expected.m_nEndReason);
        EXPECT_EQ(report.m_nWins, expected.m_nWins);
        EXPECT_EQ(report.m_nTeamCounter, expected.m_nTeamCounter);
        EXPECT_EQ(report.m_nRoundEndReasons, expected.m_nRoundEndReasons);
        EXPECT_EQ(report.m_nAILevel, expected.m_nAILevel);
        EXPECT_EQ(report.m_nAIResultFlags, expected.m_nAIResultFlags);
        EXPECT_EQ(report.m_nWaveLevel, expected.m_nWaveLevel);
        EXPECT_EQ(report.m_nBossKills, expected.m_nBossKills);
        EXPECT_EQ(report.m_nGradedBox, expected.m_nGradedBox);
        EXPECT_EQ(report.m_bChanceBox, expected.m_bChanceBox);
        EXPECT_EQ(report.m_nKing, expected.m_nKing);
        EXPECT_EQ(report.m_nKingsPoints, expected.m_nKingsPoints);
        EXPECT_EQ(report.m_nMissions, expected.m_nMissions);
        EXPECT_EQ(report.m_nCommanders, expected.m_nCommanders);
        EXPECT_EQ(report.m_bWasKing, expected.m_bWasKing);
        EXPECT_EQ(report.m_bWasCandidate, expected.m_bWasCandidate);
        EXPECT_EQ(report.m_nWasCommander, expected.m_nWasCommander);
        EXPECT_EQ(report.m_nMissionSuccess, expected.m_nMissionSuccess);
        EXPECT_EQ(report.m_nMissionsFollowed, expected.m_nMissionsFollowed);
        EXPECT_EQ(report.m_nFollowerSuccess, expected.m_nFollowerSuccess);
        EXPECT_EQ(report.m_nBlockedChallenges, expected.m_nBlockedChallenges);
        for (std::size_t i = 0; i < expected.m_KingsMission.size(); ++i) {
            EXPECT_EQ(report.m_KingsMission[i].m_nCard, expected.m_KingsMission[i].m_nCard);
            EXPECT_EQ(report.m_KingsMission[i].m_nSucceeded, expected.m_KingsMission[i].m_nSucceeded);
            EXPECT_EQ(report.m_KingsMission[i].m_nFailed, expected.m_KingsMission[i].m_nFailed);
        }
        EXPECT_EQ(report.m_nBattlePoints, expected.m_nBattlePoints);
        EXPECT_EQ(report.m_nStreaks, expected.m_nStreaks);
        EXPECT_EQ(report.m_nBattleEvents, expected.m_nBattleEvents);
        EXPECT_EQ(report.m_nObjectives, expected.m_nObjectives);
        EXPECT_EQ(report.m_nWireBombRounds, expected.m_nWireBombRounds);
        EXPECT_EQ(report.m_nScore71, expected.m_nScore71) << "goals";
        EXPECT_EQ(report.m_nScore72, expected.m_nScore72);
        EXPECT_EQ(report.m_nBigHeadAward, expected.m_nBigHeadAward);
        EXPECT_EQ(report.m_nWaveAssists, expected.m_nWaveAssists);
        EXPECT_EQ(report.m_nWaveTurrets, expected.m_nWaveTurrets);
        EXPECT_EQ(report.m_nDamageGiven, expected.m_nDamageGiven);
        EXPECT_EQ(report.m_nBestPlayer, expected.m_nBestPlayer);
        EXPECT_EQ(std::ranges::count(report.m_bMasterFirst, true), std::ranges::count(expected.m_bMasterFirst, true))
            << "one of the best";
        EXPECT_EQ(report.m_nBigHeadPoints, expected.m_nBigHeadPoints);
        EXPECT_EQ(report.m_nBigHeadKills, expected.m_nBigHeadKills);
        EXPECT_EQ(report.m_nEscapeEvents, expected.m_nEscapeEvents);
        EXPECT_EQ(report.m_nVIPKills, expected.m_nVIPKills);
        EXPECT_EQ(report.m_nBotKills, expected.m_nBotKills);
        EXPECT_EQ(report.m_nDeathsByBots, expected.m_nDeathsByBots);
        EXPECT_EQ(report.m_nUserNumber, expected.m_nUserNumber);
        EXPECT_EQ(report.m_nTeam, expected.m_nTeam);
        EXPECT_EQ(report.m_nKills, expected.m_nKills);
        EXPECT_EQ(report.m_nDeaths, expected.m_nDeaths);
        EXPECT_EQ(report.m_nGroupKills, expected.m_nGroupKills);
        EXPECT_EQ(report.m_nAssists, expected.m_nAssists);
        EXPECT_EQ(report.m_nAwards, expected.m_nAwards);
        EXPECT_EQ(report.m_nAwardReward, expected.m_nAwardReward);
        for (int slot = 0; slot < kMaxPlayers; ++slot) {  // some are paid by the second
            EXPECT_NEAR(report.m_nEP[slot], expected.m_nEP[slot], 2) << slot;
            EXPECT_NEAR(report.m_nGP[slot], expected.m_nGP[slot], 2) << slot;
        }
    }
};

struct HandedOver : MatchOfTwoServers, testing::WithParamInterface<std::string> {};
TEST_P(HandedOver, EndsAsItWouldHaveEndedHere) {
    Describe(GetParam());
    Shorten();
    StartServer(0);
    OrderDescribed();
    Step(25);
    ASSERT_TRUE(reports.empty());
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    for (const UserStatImage& leaver : leavers)
        EXPECT_EQ(leaver.m_nKills + leaver.m_nDeaths + leaver.m_nEP + leaver.m_nGP, 0) << "it would count twice";
    reports.clear();  // the first server has one about nobody

    for (int i = 0; i < 1500 && !IsDecided() && reports.empty(); ++i) Step(1);
    if (reports.empty()) {  // else the only player has had enough
        GAMEPROTO_SC_GAME_RUNNING_INFO late = HandOver();
        g_pRoundMgr->m_bHostExitReqSent = false;  // it goes on here as well, to compare
        for (int i = 0; i < 30 && reports.empty(); ++i) Step(1);
        ASSERT_EQ(reports.size(), 1u) << testing::PrintToString(story);
        GoOnElsewhere(late);
        Step(40);
        ASSERT_EQ(reports.size(), 2u) << testing::PrintToString(story);
        ExpectSame(reports[1], reports[0]);
    }
    for (const auto& [slot, user] : description.room.users) {
        if (user.isComputer) continue;
        EXPECT_EQ(reports[0].m_nUserNumber[slot], user.number);
        EXPECT_GE(reports[0].m_nKills[slot], middle.m_Match.tSlot[slot].anScore[0]) << user.id;
        EXPECT_GE(reports[0].m_nDeaths[slot], middle.m_Match.tSlot[slot].anScore[1]) << user.id;
        if (GetGameType() == kGameTypeKings)
            EXPECT_GE(reports[0].m_nKingsPoints[slot], middle.m_Match.tSlot[slot].anExtra[0]) << user.id;
        if (GetGameType() == kGameTypeBigHead)
            EXPECT_GE(reports[0].m_nBigHeadPoints[slot], middle.m_Match.tSlot[slot].anExtra[0]) << user.id;
        if (GetGameType() == kGameTypeCaptainMatch)
            EXPECT_GE(reports[0].m_nBattlePoints[slot], middle.m_Match.tSlot[slot].anExtra[0]) << user.id;
    }
}

/// Who only watches does so there, too. Who doesn't come is reported as he was.
struct HandedOverCrowd : HandedOver {
    static void Hurry() {
        if (WaveGameInfo* const wave = GetWaveRule()) wave->AddTeamPoints(0, wave->m_nTargetPoints);
    }
};
TEST_P(HandedOverCrowd, WatchesOrStaysAway) {
    Describe(GetParam());
    Shorten();
    std::map<int, host::RoomUser>& users = description.room.users;
    const int observer = users.rbegin()->first, missing = std::next(users.begin())->first;
    users[observer].isObserver = true;
    StartServer(0);
    OrderDescribed();
    Step(25);
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    reports.clear();
    std::erase_if(match->Ground().players, [=](const auto& player) { return player->Slot() == missing; });
    Step(30);
    Hurry();
    for (int i = 0; i < 600 && reports.empty(); ++i) {
        Step(1);
        EXPECT_FALSE(IsLiving(observer));
    }
    ASSERT_EQ(reports.size(), 1u);
    const GameEndImage& report = reports[0];
    EXPECT_EQ(report.m_nEP[observer] + report.m_nGP[observer] + report.m_nDeaths[observer], 0);
    EXPECT_EQ(report.m_nUserNumber[missing], users.at(missing).number);
    EXPECT_EQ(report.m_nKills[missing], middle.m_Match.tSlot[missing].anScore[0]);
    EXPECT_EQ(report.m_nDeaths[missing], middle.m_Match.tSlot[missing].anScore[1]);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverCrowd,
                         testing::Values("canyon-hard", "coins", "front", "infection", "spy", "team-death-match"),
                         HandedOver::NameOfSample);

/// Somebody stays away or still loads: he gets as much as if he had left before.
struct HandedOverAbsent : HandedOver {
    GAMEPROTO_SC_GAME_RUNNING_INFO EarnSomething() {
        Describe(GetParam());
        Shorten();
        StartServer(0);
        OrderDescribed();
        const auto hasEarned = [this] {  // by his deeds, or by the minute
            return g_pRoundMgr->m_EPMgr.LogUserEP(GetUserInfoSlot(Player(1).Slot())->nUserNumber) > 20 ||
                   g_pRoundMgr->GetMatchTime() > 62;
        };
        for (int i = 0; i < 120 && !hasEarned(); ++i) Step(1);
        EXPECT_TRUE(reports.empty() && hasEarned());
        slot = Player(1).Slot();
        GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
        ForgetMessages();
        g_pRoundMgr->m_bHostExitReqSent = false;  // he leaves here as well, to compare
        Player(1).Leave();
        HearServerApp();
        EXPECT_EQ(leavers.size(), 1u);
        experience = leavers.at(0).m_nEP;
        points = leavers.at(0).m_nGP;
        EXPECT_GT(experience + points, 0);
        return middle;
    }
    std::unique_ptr<host::MadeUpPlayer> GoOnWithoutHim(GAMEPROTO_SC_GAME_RUNNING_INFO& state) {
        GoOnElsewhere(state);
        reports.clear();
        leavers.clear();
        auto& players = match->Ground().players;
        std::unique_ptr<host::MadeUpPlayer> absent = std::move(players[1]);
        players.erase(players.begin() + 1);
        return absent;
    }
    void ExpectHisInReport() {
        for (int i = 0; i < 600 && reports.empty(); ++i) Step(1);
        ASSERT_EQ(reports.size(), 1u);
        EXPECT_EQ(reports[0].m_nEP[slot], experience);
        EXPECT_EQ(reports[0].m_nGP[slot], points);
    }
    int slot = 0, experience = 0, points = 0;
};
TEST_P(HandedOverAbsent, IsPaidLikeTheOthers) {
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = EarnSomething();
    GoOnWithoutHim(middle);
    ExpectHisInReport();
}
TEST_P(HandedOverAbsent, IsPaidWhileHeLoads) {
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = EarnSomething();
    auto loading = GoOnWithoutHim(middle);
    Step(5);
    ASSERT_TRUE(loading->Connect());
    loading->Leave();
    HearServerApp();
    ASSERT_EQ(leavers.size(), 1u);
    EXPECT_EQ(leavers[0].m_nEP, experience);
    EXPECT_EQ(leavers[0].m_nGP, points);

    loading = GoOnWithoutHim(middle);
    Step(5);
    ASSERT_TRUE(loading->Connect());
    ExpectHisInReport();
    loading->Leave();
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverAbsent,
                         testing::Values("big-heads", "bots-bomb-weak", "ghost-injection", "monsters", "tower"),
                         HandedOver::NameOfSample);

/// Whoever is dead when his round moves has won it with the others.
struct HandedOverFallen : MatchOfTwoServers {
    static int FindFallen(int team) {
        int fallen = kNoPlayer;
        ForEachPlayer(IsInWorld, [&](const CCharacter& player) {
            if (!player.IsAlive() && TeamOfSlot(player.tCharacterIndex) == team) fallen = player.tCharacterIndex;
        });
        return fallen;
    }
};
TEST_F(HandedOverFallen, ArePaidForTheirRound) {
    BeginSample("bomb");
    StepToRoundStart();
    for (int i = 0; i < 200 && (FindFallen(0) == kNoPlayer || FindFallen(1) == kNoPlayer); ++i) Step(1);
    ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);
    const std::array<int, 2> fallen{FindFallen(0), FindFallen(1)};
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart();
    for (int i = 0; i < 200 && g_pRoundMgr->m_bRoundStarted; ++i) Step(1);
    const std::uint8_t winner = g_pRoundMgr->m_LastResult.m_nRoundWinner;
    ASSERT_LT(winner, 2);
    const CCharacter& dead = *g_pCharacterMgr->GetCharacter(fallen[winner]);
    EXPECT_EQ(dead.m_tScore[kScoreRoundsWon], state.m_Match.tSlot[fallen[winner]].anScore[4] + 1);
}

/// Between two rounds: the next one is for all who come, and not for the first of each side.
struct HandedOverBreak : MatchOfTwoServers {};
TEST_F(HandedOverBreak, IsLongEnoughForAll) {
    BeginSample("light-team-match");
    StepToRoundStart();
    for (int i = 0; i < 200 && g_pRoundMgr->m_bRoundStarted; ++i) Step(1);
    ASSERT_FALSE(g_pRoundMgr->IsGameOver());
    Step(4);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    ASSERT_FALSE(state.m_Match.bRoundInProgress);
    GoOnElsewhere(state);
    StepToRoundStart();
    Step(1);
    EXPECT_EQ(CountPlayers(IsLiving), static_cast<int>(description.room.users.size()));
}

/// While people still load on the first server.
struct HandedOverBeforeItsStart : HandedOver {};
TEST_P(HandedOverBeforeItsStart, BeginsForAll) {
    BeginSample(GetParam());
    Step(0.5f);
    ASSERT_FALSE(g_pRoundMgr->m_bRoundStarted);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    reports.clear();
    StepToRoundStart();
    Step(1);
    EXPECT_EQ(CountPlayers(IsLiving), static_cast<int>(description.room.users.size()));
    Step(12);
    EXPECT_TRUE(reports.empty());
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverBeforeItsStart, testing::Values("canyon", "light-team-match"),
                         HandedOver::NameOfSample);

struct HandedOverNewRound : MatchOfTwoServers {
    void Move(const char* name) {
        BeginSample(name);
        Step(25);
        GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
        GoOnElsewhere(state);
        StepToRoundStart();
    }
};
TEST_F(HandedOverNewRound, OfSpiesIsForAll) {
    Move("spy");
    for (int i = 0; i < 40 && Spy::GameRule_Spy::GetInstance().m_nState != Spy::RuleState::Round; ++i) Step(1);
    EXPECT_EQ(CountPlayers(IsLiving), static_cast<int>(description.room.users.size()));
}
TEST_F(HandedOverNewRound, OfCaptainsIsForAll) {
    Move("captains");
    const GameRule_CaptainMatch& rule = GameRule_CaptainMatch::GetInstance();
    const auto hasLists = [&] { return rule.m_Teams[0].m_nPlayers > 0 && rule.m_Teams[1].m_nPlayers > 0; };
    for (int i = 0; i < 40 && !hasLists(); ++i) Step(1);
    for (const CaptainTeam& team : rule.m_Teams) EXPECT_GE(team.m_nPlayers, 5);
}

/// Of the old round nothing goes on. He waits for the next one, or for his fight.
struct HandedOverLatecomer : HandedOverNewRound, testing::WithParamInterface<std::string> {};
TEST_P(HandedOverLatecomer, IsntToldAliveBeforeHeLives) {
    BeginSample(GetParam());
    Step(25);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    const auto lived = [&](const auto& player) { return state.m_Match.tSlot[player->Slot()].ComesBackAlive(); };
    std::ranges::partition(match->Ground().players, std::not_fn(lived));
    const std::unique_ptr<host::MadeUpPlayer> late = HoldLastBack();
    const int slot = late->Slot();
    StepToRoundStart();
    Step(1);
    ForgetMessages();
    ASSERT_TRUE(late->Enter());
    EXPECT_FALSE(IsLiving(slot));
    const auto descriptions = Heard<GAMEPROTO_SC_PLAYERIN>({}, MSG_SC_PLAYERIN);
    ASSERT_FALSE(descriptions.empty());
    EXPECT_EQ(descriptions[0].m_nPlayer, slot);
    EXPECT_TRUE(descriptions[0].m_bDead);
    late->Leave();
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverLatecomer, testing::Values("captains", "spy"), HandedOver::NameOfSample);

/// Those that the map gives.
struct HandedOverWeapons : MatchOfTwoServers {};
TEST_F(HandedOverWeapons, LieThereAgain) {
    BeginSample("team-death-match");
    Step(15);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    const WeaponSpot spot;
    ObjectCreateInfo info;
    info.name = "WeaponSpot1";
    ASSERT_TRUE(g_pServer->CreateObject(g_pServer->FindClass("CSoccerRespawnPoint"), info));
    StepToRoundStart();
    EXPECT_TRUE(g_pRoundMgr->m_bResumedRound);
    EXPECT_EQ(std::ranges::count(WeaponSpot::ListGround(), WeaponSpot::kWeapon), 1);
}

/// What the events of the levels before have changed, and the mission of this one.
struct HandedOverLevel : MatchOfTwoServers {
    static bool IsGateOpen() { return FindObject<Door>(g_pServer->FindObjects("Gate").at(0))->IsSwitchedOn(); }
    static bool HasMission() { return g_pRoundMgr->m_pBonusLevel && g_pRoundMgr->m_pBonusLevel->m_bActive; }
};
TEST_F(HandedOverLevel, IsAsItWas) {
    WriteFile("quarry.txt", ReadFile("sample/worlds/quarry.txt") + R"(
Door
    Name              Gate
    Pos               0 1200 0
    Dims              300 200 5
    OpenType          Trigger(OnOff)
    MaxOpenSliding    400
    SlidingVelocity   0 400 0
)");
    engine.SetTable(30, MakeTable("030_ai_events.txt", "1 11 100 1 0 \"\" 0  1 2001 \"Gate\"\n"));
    engine.SetTable(53, MakeTable("053_ai_bonus_missions.txt", "11 0 2 60 3 0 0 1\n"));
    BeginSample("monsters");
    StepToRoundStart();
    EXPECT_FALSE(IsGateOpen());
    ASSERT_FALSE(RoundEndEventAI::GetInstance().AdvanceLevel(0));
    Step(3);
    EXPECT_TRUE(IsGateOpen());
    EXPECT_TRUE(HasMission());
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart();
    Step(3);
    ASSERT_EQ(GetRoomInfo()->nAILevel, 2);
    EXPECT_TRUE(IsGateOpen());
    EXPECT_TRUE(HasMission());
}

struct HandedOverRockets : MatchOfTwoServers {
    /// Of those who live, by slot.
    static std::map<int, int> Count() {
        std::map<int, int> rockets;
        ForEachPlayer(IsLiving, [&](const CCharacter& player) {
            const CWeapon* const launcher = GetWeapon(player.GetWeaponSlotItem(kTargetSlotPrimary));
            rockets[player.tCharacterIndex] = launcher ? launcher->m_nClip : 0;
        });
        return rockets;
    }
};
TEST_F(HandedOverRockets, AreNotLost) {
    BeginSample("rockets");
    Step(13);
    const std::map<int, int> before = Count();
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    for (int i = 0; i < 600 && Count().size() < 3; ++i) Step(0.1f);
    Step(0.1f);  // they choose their bags
    const std::map<int, int> after = Count();
    ASSERT_GE(after.size(), 3u);
    for (const auto& [slot, rockets] : after)
        if (before.contains(slot)) EXPECT_EQ(rockets, before.at(slot)) << slot;
}

/// Super soldiers have their level's health only at the start of a life.
struct HandedOverWounds : MatchOfTwoServers, testing::WithParamInterface<std::string> {};
TEST_P(HandedOverWounds, AreNotHealed) {
    BeginSample(GetParam());
    Step(13);
    std::map<int, int> before;
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        before[player.tCharacterIndex] = player.m_nHealth = std::min(player.m_nHealth, 40);
    });
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    for (int i = 0; i < 600 && CountPlayers(IsLiving) < 3; ++i) Step(kFrame);
    ASSERT_GE(CountPlayers(IsLiving), 3);
    ForEachPlayer(IsLiving, [&](const CCharacter& player) {
        EXPECT_LE(player.m_nHealth, before[player.tCharacterIndex]) << int{player.tCharacterIndex};
        EXPECT_GT(player.m_nHealth, 0);
    });
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverWounds, testing::Values("super-soldier-bomb", "super-soldier-kills"),
                         HandedOver::NameOfSample);

/// He has his kills and what he has destroyed.
struct HandedOverSoldier : MatchOfTwoServers, testing::WithParamInterface<std::string> {};
TEST_P(HandedOverSoldier, KeepsHisRecordHoweverLateHeComes) {
    BeginSample(GetParam());
    Step(13);
    const int slot = match->Ground().players.back()->Slot();
    PlayerReplicationInfo& before = *FindPlayerReplicationInfo(GetCharacterInSlot(slot)->m_hObject);
    before.m_KillCount = 5;
    before.m_nAssists = 7;
    before.m_nTurrets = 2;
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    const std::unique_ptr<host::MadeUpPlayer> late = HoldLastBack();
    StepToRoundStart(60);
    Step(1);
    ASSERT_TRUE(late->Enter());
    Step(0.5f);
    const CCharacter* const character = GetCharacterInSlot(slot);
    ASSERT_NE(character, nullptr);
    const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(character->m_hObject);
    ASSERT_NE(player, nullptr);
    EXPECT_EQ(player->m_KillCount, 5);
    EXPECT_EQ(player->m_nAssists, 7);
    EXPECT_EQ(player->m_nTurrets, 2);
    late->Leave();
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverSoldier,
                         testing::Values("front", "super-soldier-bomb", "super-soldier-kills"),
                         HandedOver::NameOfSample);

struct HandedOverInfections : MatchOfTwoServers {};
TEST_F(HandedOverInfections, CountForWhoComesLate) {
    BeginSample("infection");
    StepToRoundStart();
    Step(13);
    const int slot = match->Ground().players.back()->Slot();
    const auto score = [=]() -> Nano::PlayerScore_Vazu6& {
        return GameRule_Vazu6::GetInstance().FindController(GetCharacterInSlot(slot))->GetScore();
    };
    score().m_nPoints = 700;
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    const std::unique_ptr<host::MadeUpPlayer> late = HoldLastBack();
    StepToRoundStart(60);
    Step(1);
    ASSERT_TRUE(late->Enter());
    Step(0.5f);
    EXPECT_EQ(score().m_nPoints, 700);
    late->Leave();
}

/// At its start everybody hears the score that it had.
struct HandedOverScore : MatchOfTwoServers, testing::WithParamInterface<std::string> {};
TEST_P(HandedOverScore, IsTold) {
    BeginSample(GetParam());
    Step(13);
    GetWaveRule()->m_nTeamScore = {2, 1};
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    if (GetGameType() != kGameTypeWave) state.m_Match.tTeam[0].nRoundWins = 2, state.m_Match.tTeam[1].nRoundWins = 1;
    GoOnElsewhere(state);
    for (int frame = 0; frame < 3600 && !g_pRoundMgr->m_bRoundStarted; ++frame) {
        match->Update(kFrame);
        engine.RunFrame(kFrame);
    }
    std::vector<MessageReader> boards = Heard({}, MSG_SC_ALLSCORES);
    ASSERT_FALSE(boards.empty());
    const auto board = host::Read<GAMEPROTO_SC_ALLSCORES>(boards.back());
    EXPECT_EQ(board.m_nTeamScores[0], 2);
    EXPECT_EQ(board.m_nTeamScores[1], 1);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverScore,
                         testing::Values("front", "super-soldier-bomb", "super-soldier-kills"),
                         HandedOver::NameOfSample);

/// Everybody knows who has a bomb, and how long a planted one ticks.
struct HandedOverBomb : MatchOfTwoServers {
    static std::set<int> FindCarriers() {
        std::set<int> carriers;
        ForEachPlayer(IsLiving, [&](const CCharacter& player) {
            if (player.GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon) carriers.insert(player.tCharacterIndex);
        });
        return carriers;
    }
    void GoOnAndListen(GAMEPROTO_SC_GAME_RUNNING_INFO& state) {
        GoOnElsewhere(state);
        for (int frame = 0; frame < 20 * 60; ++frame) {
            engine.RunFrame(kFrame);
            for (const auto& notice : Heard<GAMEPROTO_SC_C4_CARRIEDBY>({}, MSG_SC_C4_CARRIEDBY))
                carriers.insert(notice.m_nPlayer);
            for (const auto& notice : Heard<GAMEPROTO_SC_EXPLOSIVE_PLANT>({}, MSG_SC_EXPLOSIVE_PLANT))
                bombTime = notice.m_fTimeLeft;
            match->Update(kFrame);
            if (g_pRoundMgr->m_bRoundStarted && FindCarriers().size() == carriers.size() && frame > 600) break;
        }
    }
    std::set<int> carriers;
    float bombTime = 0;
};
TEST_F(HandedOverBomb, StaysWithItsCarrier) {
    BeginSample("bomb");
    Step(6);
    const std::set<int> before = FindCarriers();
    ASSERT_EQ(before.size(), 1u);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnAndListen(state);
    EXPECT_EQ(carriers, before);
}

TEST_F(HandedOverBomb, TicksOn) {
    BeginSample("wire-bomb");
    for (int i = 0; i < 3000 && !IsC4Planted(); ++i) Step(0.1f);
    ASSERT_TRUE(IsC4Planted());
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    state.m_Match.fBombTime = 12;
    GoOnAndListen(state);
    EXPECT_EQ(bombTime, 12);
    EXPECT_TRUE(carriers.empty());
}

/// Some weapons give those who have them more lives than the level does.
struct HandedOverLives : HandedOver {
    int CountLives() {
        const CCharacter* const somebody = g_pCharacterMgr->GetCharacter(Player(1).Slot());
        return somebody ? somebody->m_nBaseLife : -1;
    }
};
TEST_P(HandedOverLives, OfItemsAreNotLost) {
    constexpr int kExtraLives = 24;  // ability
    Describe(GetParam());
    StartServer(0);
    engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "24 1 1 -1 0 0 0 2 0 0\n"));
    for (const int weapon : {8, 10}) const_cast<WeaponBute&>(*GetWeaponBute(weapon)).VVIPBuffFlag[0] = kExtraLives;
    OrderDescribed();
    Step(15);
    const int lives = CountLives();
    ASSERT_GT(lives, GetRoomInfo()->nBaseLife);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart(70);
    EXPECT_EQ(CountLives(), lives);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverLives, testing::Values("monsters", "racing"), HandedOver::NameOfSample);

/// Before his client says anything: it may go on with what he has.
struct HandedOverAmmo : HandedOver {};
TEST_P(HandedOverAmmo, IsAllThereAlsoThatOfItems) {
    constexpr int kMoreRounds = 6;  // ability
    Describe(GetParam());
    StartServer(0);
    engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "6 1 1 -1 0 0 0 10 0 0\n"));
    for (const int weapon : {1, 2, 4, 8}) const_cast<WeaponBute&>(*GetWeaponBute(weapon)).VVIPBuffFlag[0] = kMoreRounds;
    OrderDescribed();
    StepToRoundStart();
    Step(3);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    std::set<int> seen;
    for (int frame = 0; frame < 40 * 60 && seen.size() < 3; ++frame) {
        engine.RunFrame(kFrame);
        for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
            if (!character || !character->m_bAlive || !seen.insert(character->tCharacterIndex).second) continue;
            for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary, kTargetSlotMelee}) {
                const ResumedWeapon& known = state.m_Match.tSlot[character->tCharacterIndex].tWeapon[slot];
                const CWeapon* const weapon = GetWeapon(character->GetWeaponSlotItem(slot));
                EXPECT_EQ(weapon ? weapon->m_nWeaponId : kNoWeapon, known.nId);
                if (weapon) EXPECT_EQ(weapon->m_nClip + weapon->m_nReserve, known.nClip + known.nReserve);
            }
        }
        match->Update(kFrame);
    }
    EXPECT_GE(seen.size(), 3u);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverAmmo, testing::Values("bomb", "team-death-match"),
                         HandedOver::NameOfSample);

struct HandedOverMoney : MatchOfTwoServers {
    static std::map<int, int> Count() {
        std::map<int, int> money;
        for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
            if (character) money[character->tCharacterIndex] = character->m_nGameMoney;
        return money;
    }
};
TEST_F(HandedOverMoney, IsNotLost) {
    BeginSample("money");
    Step(25);
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character) character->AddGameMoney(static_cast<std::uint16_t>(1000 + 100 * character->tCharacterIndex));
    const std::map<int, int> before = Count();
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart();
    for (int i = 0; i < 100 && Count().size() < before.size(); ++i) Step(0.1f);
    Step(5);
    const std::map<int, int> after = Count();
    ASSERT_EQ(after.size(), before.size());
    for (const auto& [slot, money] : after) EXPECT_GE(money, before.at(slot)) << slot;
}

TEST_F(HandedOverMoney, HasBoughtArmor) {
    constexpr std::uint32_t kHelmet = 130, kBodyArmor = 131;  // of the sample
    BeginSample("money");
    Step(13);
    const auto countArmored = [] {
        return CountPlayers(IsLiving, [](const CCharacter& player) {
            const CArmor* const helmet = GetArmor(player.m_anArmorIndex[0]);
            const CArmor* const armor = GetArmor(player.m_anArmorIndex[1]);
            return helmet && helmet->m_nItemId == kHelmet && armor && armor->m_nItemId == kBodyArmor;
        });
    };
    ForEachPlayer(IsLiving, [](CCharacter& player) {
        player.SetStateByte(0, static_cast<std::uint8_t>(AcquireArmor(kHelmet)));
        player.SetStateByte(1, static_cast<std::uint8_t>(AcquireArmor(kBodyArmor)));
    });
    ASSERT_GE(countArmored(), 3);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    for (int i = 0; i < 600 && countArmored() < 3; ++i) Step(0.1f);
    EXPECT_GE(countArmored(), 3);
}

/// Who has loaded only when the next round runs begins it like the others: with his time to buy.
TEST_F(HandedOverMoney, CanBeSpentByWhoComesLate) {
    constexpr std::uint8_t kBuyTimeOver = 2;
    BeginSample("money");
    StepToRoundStart();
    Step(33);
    const auto isLiving = [](const auto& player) { return IsLiving(player->Slot()); };
    const auto index = std::ranges::find_if(match->Ground().players, isLiving) - match->Ground().players.begin();
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    ASSERT_TRUE(state.m_Match.bRoundInProgress);
    GoOnElsewhere(state);
    const auto place = match->Ground().players.begin() + index;
    const std::unique_ptr<host::MadeUpPlayer> late = std::move(*place);
    match->Ground().players.erase(place);
    StepToRoundStart();
    ASSERT_TRUE(late->Connect());
    for (int i = 0; i < 200 && g_pRoundMgr->m_bRoundStarted; ++i) Step(1);
    StepToRoundStart();
    late->Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    Step(2);
    ASSERT_TRUE(IsLiving(late->Slot()));
    ForgetMessages();
    late->Say(MSG_CS_BUYWEAPON, GAMEPROTO_CS_BUYWEAPON{.m_nWeaponId = late->WeaponIn(0)});
    EXPECT_NE(HeardOnce<GAMEPROTO_SC_BUYWEAPON_RESULT>(late->Client(), MSG_SC_BUYWEAPON_RESULT).m_nResult,
              kBuyTimeOver);
    late->Leave();
}

/// By which the awards of a death match go.
struct HandedOverDamage : MatchOfTwoServers {
    static std::map<int, MatchRecord> Note() {
        std::map<int, MatchRecord> records;
        for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
            if (character) records[character->tCharacterIndex] = character->m_tMatchRecord;
        return records;
    }
};
TEST_F(HandedOverDamage, IsNotLost) {
    BeginSample("free-for-all");
    Step(30);
    const std::map<int, MatchRecord> before = Note();
    ASSERT_TRUE(std::ranges::any_of(before, [](const auto& player) { return player.second.m_nMultiKills > 0; }));
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart();
    Step(5);
    const std::map<int, MatchRecord> after = Note();
    ASSERT_EQ(after.size(), before.size());
    for (const auto& [slot, record] : after) {
        EXPECT_GE(record.m_nDamageDealt, before.at(slot).m_nDamageDealt) << slot;
        EXPECT_GE(record.m_nHeadshots, before.at(slot).m_nHeadshots) << slot;
        EXPECT_GE(record.m_nMultiKills, before.at(slot).m_nMultiKills) << slot;
    }
}

/// The second server closes before anybody has come, and the third when only some have.
struct HandedOverTwice : HandedOver {};
TEST_P(HandedOverTwice, LosesNothing) {
    BeginSample(GetParam());
    Step(25);
    GAMEPROTO_SC_GAME_RUNNING_INFO first = HandOver();
    GoOnElsewhere(first);
    GAMEPROTO_SC_GAME_RUNNING_INFO second = HandOver();
    EXPECT_EQ(second.m_Match.fRoundTimeLeft, first.m_Match.fRoundTimeLeft);
    for (std::size_t team = 0; team < 2; ++team) {
        EXPECT_EQ(second.m_Match.tTeam[team].nRoundWins, first.m_Match.tTeam[team].nRoundWins);
        EXPECT_EQ(second.m_Match.tTeam[team].nDeaths, first.m_Match.tTeam[team].nDeaths);
    }
    GoOnElsewhere(second);
    const std::unique_ptr<host::MadeUpPlayer> late = HoldLastBack();
    StepToRoundStart(60);
    Step(5);
    GAMEPROTO_SC_GAME_RUNNING_INFO third = HandOver();
    const int slot = late->Slot();
    EXPECT_TRUE(third.m_Match.tSlot[slot].bInUse);
    EXPECT_EQ(third.m_Match.tSlot[slot].anScore, first.m_Match.tSlot[slot].anScore);
    EXPECT_EQ(third.m_Match.tSlot[slot].nEP, first.m_Match.tSlot[slot].nEP);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverTwice, testing::Values("team-death-match", "bomb", "monsters", "coins"),
                         HandedOver::NameOfSample);

/// In one round of many lives the dead come back, on the other server as well.
struct HandedOverDead : HandedOver {
    /// By himself: all may be of one team.
    void Kill(int victim) {
        for (int i = 0; i < 50 && IsLiving(victim); ++i) {
            DamageStruct{.m_fDamageAmount = 500}.Send({}, g_pCharacterMgr->GetCharacter(victim)->m_hObject, true);
            if (IsLiving(victim)) Step(0.1f);
        }
        ASSERT_FALSE(IsLiving(victim));
    }
    bool ComesBack(int slot) {
        for (int i = 0; i < 200 && !IsLiving(slot); ++i) Step(0.1f);
        return IsLiving(slot);
    }
};
TEST_P(HandedOverDead, ComeBackThere) {
    BeginSample(GetParam());
    Step(15);
    const auto& players = match->Ground().players;
    const int quick = players[0]->Slot(), slow = players.back()->Slot();
    Kill(quick);
    Kill(slow);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);

    const std::unique_ptr<host::MadeUpPlayer> loading = HoldLastBack();
    ASSERT_TRUE(loading->Connect());
    StepToRoundStart(60);
    ASSERT_TRUE(g_pRoundMgr->m_bResumedRound);
    EXPECT_TRUE(ComesBack(quick));
    EXPECT_FALSE(IsLiving(slow));
    loading->Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    EXPECT_TRUE(ComesBack(slow));
    loading->Leave();
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverDead,
                         testing::Values("sheep", "weapon-master", "bots-kills", "bots-mixed", "team-death-match"),
                         HandedOver::NameOfSample);

/// The match may end before he has loaded.
struct HandedOverLoader : MatchOfTwoServers {};
TEST_F(HandedOverLoader, IsReportedWithHisLevel) {
    BeginSample("weapon-master");
    Step(15);
    const int slot = match->Ground().players.back()->Slot();
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    state.m_Match.tSlot[slot].anExtra[0] = 50;
    GoOnElsewhere(state);
    const std::unique_ptr<host::MadeUpPlayer> loading = HoldLastBack();
    StepToRoundStart();
    ASSERT_TRUE(loading->Connect());
    reports.clear();
    g_pRoundMgr->OnGameEnd();
    HearServerApp();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_GT(reports[0].m_nMasterLevel[slot], 1u);
    loading->Leave();
}

/// Who only watched and doesn't come along isn't paid for the time.
struct HandedOverObserver : MatchOfTwoServers {};
TEST_F(HandedOverObserver, EarnsNothingByStayingAway) {
    Describe("monsters");
    const int observer = description.room.users.rbegin()->first;
    description.room.users[observer].isObserver = true;
    StartServer(0);
    OrderDescribed();
    Step(25);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    state.m_Match.fRoundPlayTime = 130;
    GoOnElsewhere(state);
    std::erase_if(match->Ground().players, [=](const auto& player) { return player->Slot() == observer; });
    StepToRoundStart();
    reports.clear();
    g_pRoundMgr->OnGameEnd();
    HearServerApp();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_GT(reports[0].m_nGP[Player(0).Slot()], 0);
    EXPECT_EQ(reports[0].m_nGP[observer], 0);
}

/// Of a half with its number of rounds, whoever wins them.
struct HandedOverHalf : MatchOfTwoServers {};
TEST_F(HandedOverHalf, IsOverWhenAllItsRoundsWerePlayed) {
    Describe("bomb");
    description.room.rounds = 3;
    StartServer(0);
    OrderDescribed();
    GetRoomInfo()->bFlag2 = true;
    for (int i = 0; i < 600 && !IsDecided(); ++i) Step(1);
    ASSERT_TRUE(IsDecided());
    GAMEPROTO_SC_GAME_RUNNING_INFO late = HandOver();
    late.m_Match.tTeam[0].nRoundWins = 2;
    late.m_Match.tTeam[1].nRoundWins = 1;
    GoOnElsewhere(late);
    GetRoomInfo()->bFlag2 = true;
    reports.clear();
    Step(35);
    ASSERT_EQ(reports.size(), 1u) << "another round is played";
    EXPECT_EQ(reports[0].m_nWinner, 0);
}

/// While the sides change, the second team hasn't set off yet. It has as long as the first one took.
struct HandedOverPause : MatchOfTwoServers {};
TEST_F(HandedOverPause, IsFollowedByTheSecondEscape) {
    BeginSample("escape");
    for (int i = 0; i < 700 && !g_pRoundMgr->m_bTeamChange; ++i) Step(1);
    ASSERT_TRUE(g_pRoundMgr->m_bTeamChange && !g_pRoundMgr->m_bTeamChangeRoundStarted);
    const float seconds = g_pRoundMgr->m_fRoundTimeOverride;
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart();
    EXPECT_TRUE(g_pRoundMgr->m_bTeamsChanged);
    EXPECT_NEAR(g_pRoundMgr->m_fRoundTimeLeft, seconds, 3);
    Step(8);
    ForEachPlayer(IsLiving,
                  [&](CCharacter& player) { EXPECT_GT(player.m_nRespawnCount, 0) << "he begins at a start"; });
    EXPECT_GT(CountPlayers(IsLiving), 4);
}

/// People need their time to load, and not all the same.
struct HandedOverSlowly : HandedOver {};
TEST_P(HandedOverSlowly, WaitsForBothSides) {
    const auto runAlone = [&](int seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
        EXPECT_TRUE(reports.empty());
        EXPECT_FALSE(g_pRoundMgr->IsGameOver());
    };
    BeginSample(GetParam());
    Step(25);
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    reports.clear();
    runAlone(8);
    match->Update(kFrame);  // the first one enters
    runAlone(10);
    StepToRoundStart(30);
    EXPECT_TRUE(reports.empty());
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverSlowly,
                         testing::Values("bots-kills", "bots-mixed", "bots-bomb", "bomb", "team-death-match"),
                         HandedOver::NameOfSample);

/// Both sides have had their time.
struct HandedOverAlone : HandedOver {};
TEST_P(HandedOverAlone, WinsWhenTheOtherTeamStaysAway) {
    BeginSample(GetParam());
    Step(20);
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    reports.clear();
    std::erase_if(match->Ground().players, [](const auto& player) { return player->Who().team == 1; });
    for (int i = 0; i < 60 && reports.empty(); ++i) Step(1);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nWinner, 0);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverAlone, testing::Values("captains", "spy"), HandedOver::NameOfSample);

/// He goes again while the others load, who have more time.
struct HandedOverFirst : HandedOver {
    void ComeAndGo() {
        BeginSample(GetParam());
        Step(25);
        GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
        GoOnElsewhere(middle);
        reports.clear();
        leavers.clear();
        RunAlone(5);
        match->Update(kFrame);
        RunAlone(3);
        Player(0).Leave();
        RunAlone(3);
        EXPECT_TRUE(reports.empty());
        EXPECT_EQ(leavers.size(), 1u);
    }
    void RunAlone(int seconds) {
        for (int frame = 0; frame < seconds * 60; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
    }
};
TEST_P(HandedOverFirst, EndsNothing) {
    ComeAndGo();
    StepToRoundStart(30);
    Step(10);
    EXPECT_TRUE(reports.empty());
    EXPECT_FALSE(g_pRoundMgr->IsGameOver());
}
TEST_P(HandedOverFirst, IsFollowedByNobody) {
    ComeAndGo();
    RunAlone(40);
    ASSERT_EQ(reports.size(), 1u);
    for (const auto& player : match->Ground().players)
        EXPECT_EQ(std::ranges::count(reports[0].m_nUserNumber, GetUserInfoSlot(player->Slot())->nUserNumber),
                  player->Slot() == Player(0).Slot() ? 0 : 1);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverFirst,
                         testing::Values("bomb", "bots-kills", "coins", "monsters", "team-death-match"),
                         HandedOver::NameOfSample);

/// Those whose rule ends them by itself. It may do so while the players are still on their way to the other server.
struct EndedMeanwhile : HandedOver {};
TEST_P(EndedMeanwhile, IsReportedThereAlone) {
    Describe(GetParam());
    Shorten();
    StartServer(0);
    OrderDescribed();
    for (int i = 0; i < 1500 && !IsDecided() && reports.empty(); ++i) Step(1);
    ASSERT_TRUE(reports.empty() && IsDecided());
    HandOver();
    ForgetMessages();
    Step(40);
    match->End();
    engine.RunFrame(kFrame);
    HearServerApp();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nUserNumber, PerSlot<std::int32_t>{}) << "it is about nobody";
    EXPECT_FALSE(g_pRoundMgr->m_pGameEndReport) << "the clients believe that it is over";
}
INSTANTIATE_TEST_SUITE_P(Matches, EndedMeanwhile, testing::Values("spy", "infection", "front"));

/// Everybody comes in his time, and until then nobody has won.
struct HandedOverGathering : HandedOver {
    static const GatheringRule& Rule() { return dynamic_cast<const GatheringRule&>(*GetGameRule()); }
};
TEST_P(HandedOverGathering, WaitsForAllWhoPlayed) {
    Describe(GetParam());
    Shorten();
    StartServer(0);
    OrderDescribed();
    Step(25);
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    match->Update(kFrame);  // the first one enters
    for (int i = 0; i < 10 * 60; ++i) engine.RunFrame(kFrame);
    EXPECT_EQ(Rule().m_eState, kGatheringPlay);
    Step(10);
    EXPECT_EQ(Rule().m_eState, kGatheringPlay);

    for (int i = 0; i < 300 && Rule().m_eState != kGatheringWait; ++i) Step(1);
    GAMEPROTO_SC_GAME_RUNNING_INFO decided = HandOver();
    g_pRoundMgr->m_bHostExitReqSent = false;  // it goes on here as well, to compare
    reports.clear();
    Step(12);
    ASSERT_EQ(reports.size(), 1u);
    GoOnElsewhere(decided);
    Step(40);
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(reports[1].m_nBestPlayer, reports[0].m_nBestPlayer);
    for (int slot = 0; slot < kMaxPlayers; ++slot)  // some go on gathering
        EXPECT_GE(reports[1].m_nPickupScore[slot], reports[0].m_nPickupScore[slot]) << slot;
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverGathering, testing::Values("sheep", "coins"));

/// The party of a defence map goes on with the round in which it was, and with the core as it is.
struct HandedOverDefence : HandedOver {
    void StepToRound(int round) {
        for (int i = 0; i < 900 && GetRoomInfo()->nAILevel < round; ++i) Step(1);
        ASSERT_EQ(GetRoomInfo()->nAILevel, round);
    }
};

TEST_P(HandedOverDefence, GoesOnWithItsRound) {
    // The shipyard's party has another core by then, and the hard station an open door.
    const std::map<std::string, int> late = {{"shipyard", 3}, {"broken-station-hard", 5}};
    const int round = late.contains(GetParam()) ? late.at(GetParam()) : 2;
    BeginSample(GetParam());
    StepToRound(round);
    Step(20);
    TellRule(Pack(CoreDamageMessage{.m_nDamage = 3}), {});
    const int damage = dynamic_cast<const CGameRuleAI2Mode&>(*GetGameRule()).m_nCoreDamage;
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    reports.clear();
    Step(8);
    EXPECT_EQ(GetRoomInfo()->nAILevel, round);
    EXPECT_GE(dynamic_cast<const CGameRuleAI2Mode&>(*GetGameRule()).m_nCoreDamage, damage) << "it recovers once";
    for (int i = 0; i < 900 && GetRoomInfo()->nAILevel == round && !g_pRoundMgr->IsGameOver(); ++i) Step(1);
    EXPECT_TRUE(GetRoomInfo()->nAILevel == round + 1 || g_pRoundMgr->IsGameOver()) << "the round goes on to its end";
}
/// What its players had earned for their next weapons.
struct HandedOverFuel : MatchOfTwoServers {};
TEST_F(HandedOverFuel, IsNotLost) {
    constexpr int kEarned = 5000, kSpent = 1000;  // at most, meanwhile
    BeginSample("broken-station");
    Step(20);
    int people = 0;
    ForEachPerson<CAIModePlayerControllerEx>(PlaysInMatch, [&](CAIModePlayerControllerEx& player) {
        player.AddFuel(kEarned + 100 * player.tCharacterIndex);
        ++people;
    });
    ASSERT_GT(people, 1);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart();
    Step(10);
    ForEachPerson<CAIModePlayerControllerEx>(PlaysInMatch, [&](CAIModePlayerControllerEx& player) {
        EXPECT_GT(player.GetFuel(), kEarned - kSpent);
        EXPECT_LT(player.GetFuel(), 2 * kEarned) << "once";
        --people;
    });
    EXPECT_EQ(people, 0);
}

/// Its monsters are dead, and its points are paid.
struct HandedOverClearedRound : MatchOfTwoServers {};
TEST_F(HandedOverClearedRound, IsNotPlayedAgain) {
    BeginSample("shipyard");
    const auto getState = [] { return dynamic_cast<const CGameRuleAI2ModeEx&>(*GetGameRule()).m_nGameState; };
    for (int i = 0; i < 3000 && getState() != kStateRoundClear; ++i) Step(0.1f);
    ASSERT_EQ(getState(), kStateRoundClear);
    const int round = GetRoomInfo()->nAILevel;
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    StepToRoundStart();
    Step(5);
    EXPECT_EQ(GetRoomInfo()->nAILevel, round + 1);
}

/// The party of the tower begins its level anew, on its floor.
struct HandedOverTower : HandedOverDefence {};
TEST_P(HandedOverTower, GoesOnWithItsLevel) {
    BeginSample(GetParam());
    StepToRound(4);
    Step(10);
    const auto getFloor = [] {
        return dynamic_cast<const CAI3RiveRariv_GameRule&>(*GetGameRule()).m_Elevator.m_nFloorIndex;
    };
    EXPECT_EQ(getFloor(), 1);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    Step(25);
    EXPECT_EQ(GetRoomInfo()->nAILevel, 4);
    EXPECT_EQ(getFloor(), 1);
    reports.clear();
    for (int i = 0; i < 900 && reports.empty(); ++i) Step(1);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nOutcome, 1);
}
TEST_P(HandedOverTower, KeepsWhatThoseHaveFoundWhoStillLoad) {
    BeginSample(GetParam());
    StepToRound(4);
    Step(10);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    ASSERT_GT(match->Ground().players.size(), 2u);
    std::vector<std::unique_ptr<host::MadeUpPlayer>> loading;
    for (int i = 0; i < 2; ++i) loading.push_back(HoldLastBack());
    StepToRoundStart(60);
    for (const auto& player : loading) ASSERT_TRUE(player->Connect());
    Step(1);
    leavers.clear();
    reports.clear();
    loading[0]->Leave();
    for (int i = 0; i < 900 && reports.empty(); ++i) Step(1);
    ASSERT_EQ(leavers.size(), 1u);
    EXPECT_EQ(leavers[0].m_nBossKills, 1);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nBossKills[loading[1]->Slot()], 1);
    loading[1]->Leave();
}
INSTANTIATE_TEST_SUITE_P(Maps, HandedOverTower, testing::Values("tower"));

/// Whoever goes on in the last round has its bonus round before it, unless that is over.
struct HandedOverBonus : HandedOverDefence {
    static CGameRuleAI2ModeEx& Rule() { return dynamic_cast<CGameRuleAI2ModeEx&>(*GetGameRule()); }
    void StepWhile(bool isActive) {
        for (int i = 0; i < 900 && Rule().IsBonusRoundActive() == isActive && reports.empty(); ++i) Step(1);
        ASSERT_NE(Rule().IsBonusRoundActive(), isActive);
    }
};

TEST_P(HandedOverBonus, IsPlayedToItsEndOnce) {
    BeginSample(GetParam());
    StepWhile(false);
    Step(10);
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    GoOnElsewhere(state);
    reports.clear();
    story.clear();
    Step(30);
    EXPECT_TRUE(Rule().IsBonusRoundActive());
    EXPECT_FALSE(WasTold("care package falls")) << "those of the last round wait for it";
    EXPECT_GT(Rule().m_Bonus.m_nTarget, 0);
    EXPECT_EQ(Rule().m_nGoal, Rule().m_Bonus.m_nTarget);
    StepWhile(true);
    Step(15);
    state = HandOver();
    GoOnElsewhere(state);
    reports.clear();
    Step(15);
    EXPECT_FALSE(Rule().IsBonusRoundActive());
    EXPECT_EQ(GetRoomInfo()->nAILevel, Rule().m_nMaxRound);
}
INSTANTIATE_TEST_SUITE_P(Maps, HandedOverBonus, testing::Values("shipyard-easy", "battle-ship-easy"),
                         HandedOver::NameOfSample);

/// One that is won or lost stays so, and ends there like here.
struct HandedOverEnd : HandedOverDefence {
    static bool IsPlayed() {
        const auto* const defence = dynamic_cast<const CGameRuleAI2Mode*>(GetGameRule());
        return defence ? defence->m_End.IsPlayed() : GetAI3Rule()->m_End.IsPlayed();
    }
};
TEST_P(HandedOverEnd, IsReportedLikeHere) {
    BeginSample(GetParam());
    for (int i = 0; i < 1500 && IsPlayed(); ++i) Step(1);
    ASSERT_FALSE(IsPlayed());
    LetGo(description.room.users.begin()->second.number);  // he gets his part at once
    ASSERT_TRUE(reports.empty());
    GAMEPROTO_SC_GAME_RUNNING_INFO late = HandOver();
    g_pRoundMgr->m_bHostExitReqSent = false;  // it goes on here as well, to compare
    for (int i = 0; i < 40 && reports.empty(); ++i) Step(1);
    ASSERT_EQ(reports.size(), 1u);
    GoOnElsewhere(late);
    story.clear();
    for (int i = 0; i < 60 && reports.size() < 2; ++i) Step(1);
    ASSERT_EQ(reports.size(), 2u);
    EXPECT_EQ(reports[1].m_nOutcome, reports[0].m_nOutcome);
    ExpectSame(reports[1], reports[0]);
    EXPECT_FALSE(WasTold("of the monsters comes")) << testing::PrintToString(story);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverEnd,
                         testing::Values("broken-station", "broken-station-lost", "battle-ship-easy", "shipyard-lost",
                                         "tower"),
                         HandedOver::NameOfSample);

/// That of the canyon goes on with its stage, and with what it has decided.
struct HandedOverCanyon : HandedOverDefence {
    static CAI3DezivIdovur_GameRule& Rule() { return dynamic_cast<CAI3DezivIdovur_GameRule&>(*GetGameRule()); }
    void ExpectVictory() {
        reports.clear();
        for (int i = 0; i < 900 && reports.empty(); ++i) Step(1);
        ASSERT_EQ(reports.size(), 1u);
        EXPECT_EQ(reports[0].m_nOutcome, 1);
        EXPECT_EQ(reports[0].m_nAILevel, 3);
    }
};
TEST_F(HandedOverCanyon, GoesOnWithItsStage) {
    BeginSample("canyon");
    StepToRound(4);
    Step(10);
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    Step(15);
    EXPECT_EQ(GetRoomInfo()->nAILevel, 4);
    EXPECT_EQ(Rule().m_Missions.GetMissionState(kMissionFirstCores), kMissionCleared);
    EXPECT_EQ(Rule().m_Missions.GetMissionState(kMissionSecondCores), kMissionRunning);
    EXPECT_EQ(Rule().m_nMapPoint, 3);
    for (int i = 0; i < 900 && Rule().m_nGameState != kStateFinalResults; ++i) Step(1);
    GAMEPROTO_SC_GAME_RUNNING_INFO late = HandOver();
    GoOnElsewhere(late);
    for (const GameEndImage& report : reports)
        EXPECT_EQ(report.m_nUserNumber, PerSlot<std::int32_t>{}) << "the other server has reported the victory, too";
    ExpectVictory();
}

struct HandedOverMaster : HandedOver {};
TEST_F(HandedOverMaster, KeepsItsWinner) {
    BeginSample("weapon-master");
    for (int i = 0; i < 300 && !WasTold("is the weapon master"); ++i) Step(1);
    GAMEPROTO_SC_GAME_RUNNING_INFO late = HandOver();
    g_pRoundMgr->m_bHostExitReqSent = false;  // it goes on here as well, to compare
    Step(6);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_NE(reports[0].m_nMaster, 0xFFFFFFFF);
    GoOnElsewhere(late);
    Step(40);
    ASSERT_EQ(reports.size(), 2u) << "nobody has to win again";
    EXPECT_EQ(reports[1].m_nMaster, reports[0].m_nMaster);
    ExpectSame(reports[1], reports[0]);

    GoOnElsewhere(late);
    for (int frame = 0; frame < 20 * 60; ++frame) engine.RunFrame(kFrame);
    HearServerApp();
    ASSERT_EQ(reports.size(), 3u);
    EXPECT_EQ(reports[2].m_nMaster, reports[0].m_nMaster) << "also when nobody comes there";
}
TEST_F(HandedOverMaster, KeepsAWinnerWhoHasLeft) {
    BeginSample("weapon-master");
    for (int i = 0; i < 300 && !WasTold("is the weapon master"); ++i) Step(1);
    const int winner = GameRule_WeaponMaster::GetInstance().m_nMaster;
    ASSERT_GT(winner, 0);
    LetGo(winner);
    GAMEPROTO_SC_GAME_RUNNING_INFO late = HandOver();
    GoOnElsewhere(late);
    reports.clear();
    Step(40);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nMaster, static_cast<std::uint32_t>(winner));
}

struct HandedOverEscape : HandedOver {
    static GameRule_EscapeTeamMatch& Rule() { return GameRule_EscapeTeamMatch::GetInstance(); }
};
TEST_F(HandedOverEscape, HasItsVipAgain) {
    Describe("vip");
    description.room.rounds = 9;  // so that he dies in one of them
    StartServer(0);
    OrderDescribed();
    for (int i = 0; i < 600 && Rule().m_anEvents[0] == 0; ++i) Step(1);
    const auto events = Rule().m_anEvents;
    const auto kills = Rule().m_anVipKills;
    ASSERT_GT(events[0], 0);
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    StepToRoundStart();
    Step(1);
    ASSERT_TRUE(FindVip());
    EXPECT_TRUE(FindVip()->IsAlive());
    EXPECT_EQ(Rule().m_anEvents, events);
    EXPECT_EQ(Rule().m_anVipKills, kills);
}

struct HandedOverTagging : HandedOver {};
TEST_F(HandedOverTagging, HasItsGpsAgain) {
    const GameRule_TM2& rule = GameRule_TM2::GetInstance();
    BeginSample("tagging");
    for (int i = 0; i < 60 && !(rule.m_bGpsActive && rule.m_nRescues > 0); ++i) Step(1);
    ASSERT_GT(rule.m_nRescues, 0);
    const TaggingMatch before = rule;
    GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
    GoOnElsewhere(middle);
    StepToRoundStart();
    const CWeapon* const gps = GetWeapon(rule.m_nGps);
    ASSERT_TRUE(gps);
    EXPECT_TRUE(gps->m_bDropped);
    EXPECT_FALSE(rule.m_bGpsActive);
    EXPECT_EQ(rule.m_nKnockDowns, before.m_nKnockDowns);
    EXPECT_EQ(rule.m_nRescues, before.m_nRescues);
    EXPECT_EQ(rule.m_Teams[0].m_nRounds, before.m_Teams[0].m_nRounds);
    EXPECT_EQ(rule.m_Teams[1].m_nRounds, before.m_Teams[1].m_nRounds);
    EXPECT_EQ(rule.m_anPickUps, before.m_anPickUps);
}

struct HandedOverRace : HandedOver {
    static CGameRuleAIRacing& Rule() { return dynamic_cast<CGameRuleAIRacing&>(*GetGameRule()); }
    CCharacter& Somebody() { return *g_pCharacterMgr->GetCharacter(Player(1).Slot()); }
    void Race(float seconds) {
        BeginSample("racing");
        Step(seconds);
    }
    void GoOn() {
        GAMEPROTO_SC_GAME_RUNNING_INFO middle = HandOver();
        GoOnElsewhere(middle);
        reports.clear();
        StepToRoundStart(70);
    }
};
TEST_F(HandedOverRace, GoesOnBehindTheLastGateWithAllPoints) {
    Race(80);
    const int points = Somebody().m_tScore[kScoreAIKillScore], lives = Somebody().m_nBaseLife;
    ASSERT_EQ(Rule().FindRacer(Somebody().m_hObject)->m_nCheckpoints, 3);
    GoOn();
    EXPECT_GE(Somebody().m_tScore[kScoreAIKillScore], points);
    EXPECT_EQ(Somebody().m_nBaseLife, lives);
    EXPECT_EQ(Rule().FindRacer(Somebody().m_hObject)->m_nCheckpoints, 3);
    EXPECT_GT(Somebody().GetPosition().z, 1100) << "the gate stands at 1200, and he has set off";
}
TEST_F(HandedOverRace, StaysWonWhenTheWinnerHasLeft) {
    Race(100);
    for (int i = 0; i < 120 && !Rule().m_bIsFinish; ++i) Step(1);
    ASSERT_TRUE(Rule().m_bIsFinish);
    const int winner = Rule().m_nWinner;
    ASSERT_NE(winner, -1);
    LetGo(winner);
    GoOn();
    Step(8);
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].m_nModeUserNumber, winner);
    EXPECT_EQ(reports[0].m_nAILevel, 2);
}

INSTANTIATE_TEST_SUITE_P(Maps, HandedOverDefence,
                         testing::Values("broken-station", "broken-station-hard", "shipyard", "battle-ship"),
                         HandedOver::NameOfSample);

INSTANTIATE_TEST_SUITE_P(Matches, HandedOver, testing::ValuesIn(HandedOver::ListSample()), HandedOver::NameOfSample);

}  // namespace
