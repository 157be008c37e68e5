// Who takes part in a match, and who doesn't: people who watch, who still load, and who come late.
#include "rules/participants.h"

#include "equipment/explosive.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "player/player_obj.h"
#include "protocol/damage.h"
#include "protocol/game_end.h"
#include "protocol/items.h"
#include "protocol/match_notices.h"
#include "protocol/player_requests.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "protocol/skills.h"
#include "protocol/throwing.h"
#include "rules/round_mgr.h"
#include "tests/support/played_match.h"

namespace {

// Matches played by simulated clients, with some of the users only watching.
struct Participants : PlayedMatch {
    void BeginWatched(host::Room ordered, std::initializer_list<int> players, std::initializer_list<int> observers) {
        // merge keeps a user who is already there, so computer players that a test has put into
        // the room stay as they are. The observer flag is set last because it is written into the
        // merged entries.
        ordered.users.merge(Users(players));
        ordered.users.merge(Users(observers));
        for (const int slot : observers) ordered.users[slot].isObserver = true;
        Begin(std::move(ordered));
    }
};

TEST_F(Participants, ObserversEarnNothing) {
    BeginWatched({.gameType = kGameTypeTeamMatch, .rounds = 1}, {0, 1, 8, 9}, {2, 10});
    Run(4);
    Kill(At(0), At(8));
    // With 8 and 9 dead nobody who plays is left on that side. The observer in slot 10 must not
    // keep the round going.
    Kill(At(0), At(9));
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nRoundsWon[1], 1);
    // Slot 1 has killed nobody and is still paid, so the zeros of the observers below do not come
    // from a match that pays nothing.
    EXPECT_GT(report.m_nEP[1], 0);
    for (const int observer : {2, 10}) {
        EXPECT_EQ(report.m_nRoundsWon[observer] + report.m_nRoundsSurvived[observer], 0);
        EXPECT_EQ(report.m_nEP[observer], 0);
        EXPECT_EQ(report.m_nGP[observer], 0);
    }
}

/// Whatever his client says.
TEST_F(Participants, ObserversChangeNothing) {
    host::Room watched{.gameType = kGameTypeTeamMatch};
    watched.users[9] = {.isComputer = true, .character = 1};
    BeginWatched(std::move(watched), {0, 8}, {1});
    Run(4);  // then his respawn protects nobody any more
    ForgetMessages();
    CCharacter& computer = *g_pCharacterMgr->GetCharacter(9);
    const int health = computer.m_nHealth;
    const std::uint16_t grenade = At(0).WeaponIn(kTargetSlotThrowable1);
    const GAMEPROTO_CS_DAMAGE hit{
        .m_nWeaponId = grenade, .m_nDamage = 500, .m_nAttacker = 0, .m_hTarget = computer.m_hObject};
    At(0).StandAt(computer.GetPosition() + LTVector{0, 0, 500});
    At(0).TakeWeapon(kTargetSlotThrowable1);
    // The grenade is really thrown by slot 0. The same damage message can therefore succeed when
    // he sends it at the end, and the sender is the only difference between the two attempts.
    At(0).Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = At(0).Eyes(), .m_nWeaponId = grenade});
    MatchClient& observer = At(1);
    observer.StandAt(observer.Feet());
    ForgetMessages();
    // Taken before the refused messages and compared after one more movement. Messages that are
    // ignored still have to use up their place in the sequence, or the next one would look like a
    // miss.
    const int misses = observer.Character().m_nSequenceMisses;
    observer.Say(MSG_CS_DAMAGE, hit);
    observer.Say(MSG_CS_STUN_PLAYER, GAMEPROTO_CS_STUN_PLAYER{.m_nPlayer = 8});
    observer.Say(MSG_CS_SPRAY, GAMEPROTO_CS_SPRAY{});
    observer.Say(MSG_CS_START_SETUP_C4, GAMEPROTO_CS_START_SETUP_C4{.m_nPlayer = 1});
    EXPECT_EQ(computer.m_nHealth, health);
    // None of the four messages may lead to an answer or be passed on to anybody.
    EXPECT_TRUE(engine.sent.messages.empty());
    observer.StandAt(observer.Feet());
    EXPECT_EQ(observer.Character().m_nSequenceMisses, misses) << "it counts all the same";
    At(0).Say(MSG_CS_DAMAGE, hit);
    EXPECT_FALSE(computer.m_bAlive) << "whoever plays reports what his grenades do";
}

TEST_F(Participants, NobodyWinsAgainstAnObserver) {
    // One player may begin alone here, and the only user on the other side watches. If he were
    // taken for an enemy, the round would count and could be won at once.
    BeginWatched({.gameType = kGameTypeTeamMatch, .startWithAnyPlayer = true}, {0}, {8});
    Run(10);
    EXPECT_FALSE(g_pRoundMgr->m_bCountedRound);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 0u);
}

TEST_F(Participants, ObserversBecomeNoMutants) {
    BeginWatched({.gameType = kGameTypeNano}, {0, 8, 9}, {1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 13, 14, 15});
    Run(24);
    // All sixteen slots are taken, but only three users play. Nine players would already give two
    // mutants, so a single one shows that the observers were not counted, and the check of the
    // living shows that a player was chosen.
    EXPECT_EQ(CountPlayers(IsLiving, [](const CCharacter& player) { return player.m_bNano; }), 1);
}

/// The match is forced to start without a whole team.
struct MissingTeam : PlayedMatch, testing::WithParamInterface<int> {};

TEST_P(MissingTeam, IsWaitedForWhileItLoads) {
    // Named before Begin, so that the whole second team is still loading when the match starts.
    loading = {8, 9, 10};
    Begin({.gameType = GetParam(), .rounds = 3, .users = Users({0, 1, 2, 8, 9, 10})});
    Run(20);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 0u);
    EXPECT_FALSE(g_pRoundMgr->m_bCountedRound);
    // Only slots 0, 1 and 2; who still loads has no place in the world yet.
    EXPECT_EQ(CountPlayers(IsInWorld), 3);

    for (const int slot : loading) At(slot).FinishLoading();
    Run(20);
    EXPECT_TRUE(g_pRoundMgr->m_bCountedRound);
    // The count runs from the start of the match, so the waiting must not have ended a round on
    // the way either.
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 0u);
    // Slots from 8 up are the team that was missing.
    EXPECT_GT(CountPlayers(IsLiving, [](const CCharacter& player) { return player.tCharacterIndex >= 8; }), 0);

    // Now the team is gone and not just late, so there is nothing to wait for and the match goes
    // to the other side.
    for (const int slot : loading) At(slot).Leave();
    EXPECT_EQ(RunToReport().m_nWinner, 0);
}

TEST_P(MissingTeam, LosesWhenItDoesNotCome) {
    loading = {8};
    Begin({.gameType = GetParam(), .rounds = 3, .users = Users({0, 1, 8})});
    // He leaves without ever having finished loading. The waiting has to end with him, or the
    // match would never reach its report.
    At(8).Leave();
    EXPECT_EQ(RunToReport().m_nWinner, 0);
}

TEST_P(MissingTeam, IsWaitedForWhereOneMayBeginAlone) {
    // These users belong to the room but have not connected. They come in through Enter, while
    // those in loading are already there and need FinishLoading.
    away = {8, 9, 10};
    Begin({.gameType = GetParam(), .rounds = 3, .startWithAnyPlayer = true, .users = Users({0, 1, 2, 8, 9, 10})});
    Run(20);
    for (const int slot : away) ASSERT_TRUE(At(slot).Enter());
    Run(20);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_ROUNDEND), 0u);
    EXPECT_TRUE(g_pRoundMgr->m_bCountedRound);
    EXPECT_GT(CountPlayers(IsLiving, [](const CCharacter& player) { return player.tCharacterIndex >= 8; }), 0);
}

INSTANTIATE_TEST_SUITE_P(Modes, MissingTeam,
                         testing::Values(kGameTypeTeamMatch, kGameTypeLightTeamMatch, kGameTypeSpy,
                                         kGameTypeCaptainMatch));

TEST_F(Participants, WhoStillLoadsGetsNoBombAndNoPay) {
    // Seven of the eight on this side are loading. If the bomb could go to any of them, slot 0
    // would rarely be the one to have it.
    loading = {1, 2, 3, 4, 5, 6, 7};
    Begin({.gameType = kGameTypeTeamMatch, .rounds = 1, .users = Users({0, 1, 2, 3, 4, 5, 6, 7, 8})});
    EXPECT_NE(At(0).Character().GetWeaponSlotItem(kTargetSlotBomb), kNoWeapon);
    At(0).TakeWeapon(kTargetSlotPrimary);
    Run(4);
    Kill(At(0), At(8));
    const GameEndImage report = RunToReport();
    EXPECT_GT(report.m_nEP[0], 0);
    // They were on the winning side, so only their loading can explain that they get nothing.
    for (const int slot : loading) EXPECT_EQ(report.m_nEP[slot], 0);
}

TEST_F(Participants, NobodyIsPaidForABombWhileTheEnemiesLoad) {
    loading = {8};
    // Slot 0 is never moved, so the site has to be wide enough to cover the place where he starts.
    Begin({.gameType = kGameTypeTeamMatch, .rounds = 3, .users = Users({0, 8})},
          "C4AreaObject\n Name Site\n Pos 0 50 0\n Index 0\n Dims 2500 200 2500\n");
    // The rest of the test means nothing if the round already counts.
    ASSERT_FALSE(g_pRoundMgr->m_bCountedRound);
    // User number 100 is slot 0. His points are read before he plants, to be compared at the end.
    const int before = g_pRoundMgr->m_EPMgr.LogUserEP(100);
    At(0).TakeWeapon(kTargetSlotBomb);
    Run(1);
    // The animation of the upper body does the planting, with the bomb already in his hand.
    At(0).Animate("M-shoot-c4-upper", MatchClient::kUpperBody);
    RunUntil([] { return IsC4Planted(); });
    // Nobody is there to defuse it, so once it is gone it has exploded. Both events did happen,
    // and the zeros below mean that they were not credited.
    RunUntil([] { return !IsC4Planted(); });
    Run(1);
    const ScoreBlock& score = At(0).Character().m_tScore;
    EXPECT_EQ(score[kScoreBombsPlanted] + score[kScoreBombsExploded], 0);
    EXPECT_EQ(g_pRoundMgr->m_EPMgr.LogUserEP(100), before);
}

/// His client has crashed while the enemies still loaded.
TEST_F(Participants, WhoMissesTheStartHasHisLifeInTheRound) {
    loading = {8};
    Begin({.gameType = kGameTypeTeamMatch, .rounds = 3, .users = Users({0, 1, 8})});
    At(1).Leave();
    At(8).FinishLoading();
    RunUntil([this] { return At(8).IsAlive(); });
    // The round is under way by now, so his return is a late one.
    Run(5);
    // His first return finds the life he has not used in this round. He leaves with it, and the
    // second return finds nothing left.
    for (const bool isFirst : {true, false}) {
        ASSERT_TRUE(At(1).Enter());
        Run(1);
        EXPECT_EQ(At(1).IsAlive(), isFirst) << "but one is enough";
        At(1).Leave();
    }
}

/// The first half has gone to who is there: one more round would decide the match.
TEST_F(Participants, NobodyWinsTheSecondHalfWhileTheEnemiesLoad) {
    loading = {8};
    Begin({.gameType = kGameTypeTeamMatch, .rounds = 5, .users = Users({0, 8})},
          "C4AreaObject\n Name Site\n Pos 0 50 0\n Index 0\n Dims 2500 200 2500\n");
    RoomInfo& half = *GetRoomInfo();
    half.bFixedStarts = half.bHandicap = true;
    // Team 0 brings five rounds from the first half and the other team none. This is written into
    // the room after Begin, before the bomb can decide anything.
    half.anTeamHandicap = {5, 0};
    At(0).TakeWeapon(kTargetSlotBomb);
    Run(1);
    At(0).Animate("M-shoot-c4-upper", MatchClient::kUpperBody);
    RunUntil([] { return IsC4Planted(); });
    RunUntil([] { return !IsC4Planted(); });
    // Time enough after the explosion for a won round to be followed by the end of the match.
    Run(15);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_GAMEEND), 0u);
    At(8).FinishLoading();
    RunUntil([this] { return At(8).IsAlive(); });
    // With the enemy alive in the world the match has begun to count, so the early explosion has
    // not spoilt it.
    EXPECT_TRUE(g_pRoundMgr->m_bCountedRound);
}

struct Trainees : Participants, testing::WithParamInterface<GameType> {};
// Runs for a tutorial and for a weapon training, which differ in how much a hit does and in who
// comes back.
TEST_P(Trainees, ComeBackWhereNoClockEndsTheTraining) {
    host::Room ordered{.gameType = GetParam(), .respawnTime = 3, .users = Users({0})};
    ordered.users[11] = {.isComputer = true, .character = 1};
    Begin(std::move(ordered));
    CCharacter& dummy = *g_pCharacterMgr->GetCharacter(11);
    Run(7);  // his respawn protects him for a while
    ASSERT_TRUE(dummy.m_bAlive);
    At(0).ShootObject(dummy.m_hObject, 20, 4);
    EXPECT_EQ(dummy.m_bAlive, GetParam() != kGameTypeTutorial) << "where one hit is enough";
    // The shots may have left the dummy alive, so he is killed here in either case and both game
    // types go on from the same state.
    dummy.OnDeath(nullptr, {});
    At(0).Character().OnDeath(nullptr, {});
    // Twice the respawn time of 3. The dummy stays dead in both game types, and the player is back
    // only in the weapon training.
    Run(6);
    EXPECT_FALSE(dummy.m_bAlive);
    EXPECT_EQ(At(0).IsAlive(), GetParam() == kGameTypeWeaponTraining);
}
INSTANTIATE_TEST_SUITE_P(Matches, Trainees, testing::Values(kGameTypeTutorial, kGameTypeWeaponTraining));

TEST_F(Participants, OfATrainingDontEndItForEachOther) {
    Begin({.gameType = kGameTypeWeaponTraining, .respawnTime = 3, .users = Users({0, 1})});
    At(0).Say(MSG_CS_TUTORIAL_END, GAMEPROTO_CS_TUTORIAL_END{});
    Run(1);
    // With two trainees in the room the request of one must not end the match for the other.
    EXPECT_EQ(At(1).CountHeard(MSG_SC_GAMEEND), 0u);
    At(0).Leave();
    At(1).Say(MSG_CS_TUTORIAL_END, GAMEPROTO_CS_TUTORIAL_END{});
    Run(1);
    // Slot 1 is alone now, so his own request is enough.
    EXPECT_EQ(At(1).CountHeard(MSG_SC_GAMEEND), 1u);
}

TEST_F(Participants, WhoComesBetweenTwoRoundsHasHisCard) {
    host::Room ordered{.gameType = kGameTypeSuperSoldierTM, .rounds = 3, .users = Users({0, 8, 9})};
    for (auto& [slot, user] : ordered.users) user.techCard = {.type = kCardMedic};
    // Slot 9 is kept out of the first round, so the death of slot 8 alone ends it.
    away = {9};
    Begin(std::move(ordered));
    At(0).TakeWeapon(kTargetSlotPrimary);
    Run(4);
    Kill(At(0), At(8));
    Run(1);
    // The case is only tested if he enters in the pause, so both sides of it are asserted: the
    // pause here, and the next round before his card is looked for.
    ASSERT_TRUE(g_pRoundMgr->IsBetweenRounds());
    ASSERT_TRUE(At(9).Enter());
    Run(10);
    ASSERT_FALSE(g_pRoundMgr->IsBetweenRounds());
    EXPECT_TRUE(At(9).IsAlive());
    EXPECT_TRUE(FindTechCard(At(9).Object()));
}

/// Everybody is his own team there.
struct FreeForAll : PlayedMatch, testing::WithParamInterface<int> {};

TEST_P(FreeForAll, AnybodyMayBeVotedOut) {
    Begin({.gameType = GetParam(), .winType = kWinByTime, .goal = 5, .users = Users({0, 1, 8, 9})});
    // The target is given by number, 100 plus his slot, and by name.
    GAMEPROTO_CS_FORCELEAVE_REQUEST request{.m_nTargetUserNumber = 108};
    request.m_Target = At(8).Who().name;
    At(0).Say(MSG_CS_FORCELEAVE_REQUEST, request);
    // By their slots 1 and 8 would be on different sides in a team match. Here everybody is asked,
    // and the votes of 1 and 9 are enough.
    ASSERT_EQ(At(1).CountHeard(MSG_SC_FORCELEAVE_POLLSTART), 1u);
    for (const int slot : {1, 9})
        At(slot).Say(MSG_CS_FORCELEAVE_POLLSELECT, GAMEPROTO_CS_FORCELEAVE_POLLSELECT{.m_bAgrees = true});
    Run(5);
    EXPECT_TRUE(At(8).WasThrownOut());
    EXPECT_FALSE(At(0).WasThrownOut());
}

INSTANTIATE_TEST_SUITE_P(Modes, FreeForAll, testing::Values(kGameTypeDeathMatch));

TEST_F(Participants, ADeathMatchIsWonByItsWinner) {
    // A goal of one kill, so the first one decides the match. Slot 5 does nothing, to show that
    // nobody shares the victory with the winner.
    Begin({.gameType = kGameTypeDeathMatch, .winType = kWinByKills, .goal = 1, .rounds = 1, .users = Users({2, 5, 9})});
    Run(4);
    At(2).TakeWeapon(kTargetSlotPrimary);
    Run(1);
    Kill(At(2), At(9));
    const GameEndImage report = RunToReport();
    for (const int slot : {2, 5, 9}) EXPECT_EQ(report.m_nRoundsWon[slot], slot == 2) << slot;
    const auto ends = At(9).Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0) << "clients know him by his place";
    const auto help = At(9).Heard<GAMEPROTO_SC_HELPMSG>(MSG_SC_HELPMSG);
    // back() must not be called on an empty list, so this has to stop the test.
    ASSERT_FALSE(help.empty());
    EXPECT_EQ(help.back().m_nKind, kHelpFirstTeamWon);
}

}  // namespace
