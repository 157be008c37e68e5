/*
 * Plays rounds of the captain match, where one player of each team fights while the others wait,
 * and checks who comes next and what is announced. BeginRound opens a room and runs it to the
 * first fight, and RunToNextFight goes on to a later one. Fighter looks up who fights at the
 * moment, so a reference taken from it still names the same person after his place has changed
 * hands. HearResult expects exactly one result among the messages not yet forgotten, so tests drop
 * older ones before they bring about the next.
 */
#include "modes/team/captain_match.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "cheat/options.h"
#include "equipment/weapon.h"
#include "modes/team/captain/match.h"
#include "player/player_obj.h"
#include "protocol/captain_match.h"
#include "protocol/game_end.h"
#include "protocol/match_notices.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/support/gun_field.h"
#include "tests/support/packed_tables.h"
#include "tests/support/played_match.h"

namespace {

using EndInfo = GAMEPROTO_SC_CAPTAIN_MATCH_END_INFO;

constexpr int kReserve = 3;  // slot of somebody who may be tagged

class Captains : public PlayedMatch {
protected:
    void BeginRound(std::initializer_list<int> slots) {
        host::Room room{.gameType = kGameTypeCaptainMatch, .rounds = 1, .decidesMatch = true, .tags = true};
        room.users = Users(slots);
        // The reserve is in the room as an observer, so a list with slot 3 in it has one fighter
        // fewer than it has slots.
        if (room.users.contains(kReserve)) room.users[kReserve].isObserver = true;
        Begin(room);
        RunUntil(MSG_SC_CAPTAIN_MATCH_START_INFO);
        Run(3);  // at first nothing hurts
    }
    void RunUntil(std::uint32_t number) {
        // Older messages go first, or a notice from an earlier fight would end the wait at once.
        // 200 steps of 0.1 allow 20 seconds before the test fails.
        ForgetMessages();
        for (int i = 0; i < 200 && At(room.users.begin()->first).CountHeard(number) == 0; ++i) Run(0.1f);
        ASSERT_GT(At(room.users.begin()->first).CountHeard(number), 0u);
    }
    void RunToNextFight() {
        RunUntil(MSG_SC_CAPTAIN_MATCH_START_INFO);
        Run(3);
    }
    MatchClient& Fighter(int team) const {
        // Whether he is inside is asked before his character is, because some tests have a player
        // leave and look for a fighter afterwards.
        for (const auto& [slot, user] : room.users)
            if (user.team == team && At(slot).IsInside() && GetCaptainState(&At(slot).Character()) == kCaptainFights)
                return At(slot);
        throw std::runtime_error("nobody fights");
    }
    EndInfo HearResult() {
        // Waits up to 2 seconds, in 20 steps of 0.1. If nothing comes, an empty result is
        // returned, so the caller's checks fail without reaching into an empty list.
        for (int i = 0; i < 20 && Fighter0().CountHeard(MSG_SC_CAPTAIN_MATCH_END_INFO) == 0; ++i) Run(0.1f);
        const auto results = Fighter0().Heard<EndInfo>(MSG_SC_CAPTAIN_MATCH_END_INFO);
        EXPECT_EQ(results.size(), 1u);
        return results.empty() ? EndInfo{} : results[0];
    }
    MatchClient& Fighter0() const { return At(room.users.begin()->first); }  ///< hears what all hear
};

TEST_F(Captains, TheWinnerFightsOnUntilATeamIsUsedUp) {
    BeginRound({0, 1, 8, 9});
    MatchClient &winner = Fighter(0), &first = Fighter(1);
    // Slots 0 and 1 are team 0 here. Either may begin, so the one who waits is worked out from the
    // one who fights.
    MatchClient& waiting = At(winner.Slot() == 0 ? 1 : 0);
    EXPECT_EQ(GetCaptainState(&waiting.Character()), kCaptainWaits);
    first.Shoot(waiting, 30);
    EXPECT_EQ(waiting.Character().m_nHealth, 100) << "he doesn't fight";

    first.Shoot(winner, 30);
    const int health = winner.Character().m_nHealth;
    EXPECT_LT(health, 100);
    Kill(winner, first);
    EndInfo result = HearResult();
    EXPECT_EQ(result.m_nKind, kFightDecided);
    EXPECT_EQ(result.m_nWinner, 0);
    EXPECT_EQ(result.m_nPlayers, (std::array{winner.Slot(), first.Slot()}));
    EXPECT_EQ(result.m_nEvents[0][0], kBattleFastWin);
    EXPECT_EQ(result.m_nEvents[0][1], kBattleWinner);
    EXPECT_EQ(result.m_nEvents[1][0], kBattleLoser);
    EXPECT_EQ(GetBattlePoints(&winner.Character()), 30);  // FastWin and Winner of the sample's script
    EXPECT_EQ(GetBattlePoints(&waiting.Character()), 1);

    RunToNextFight();
    MatchClient& second = Fighter(1);
    EXPECT_EQ(&Fighter(0), &winner);
    EXPECT_NE(&second, &first);
    // The winner takes his wounds along into the next fight, while his new opponent starts with
    // 100.
    EXPECT_EQ(winner.Character().m_nHealth, health);
    EXPECT_EQ(second.Character().m_nHealth, 100);
    ForgetMessages();
    Kill(winner, second);
    result = HearResult();
    EXPECT_EQ(result.m_nKind, kRoundDecided);
    EXPECT_EQ(result.m_nResult, 2) << "fights that he has won";
    EXPECT_TRUE(result.m_bMatchDecided);
    Run(1);
    const auto ends = waiting.Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0);
    EXPECT_EQ(ends[0].m_nSecond, 0) << "the match, too";

    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWins[0], 1) << "a round is won once";
    // 30 are from the first fight, as checked above, and the second adds 15 + 10 + 10 + 20 = 55,
    // which makes 85.
    EXPECT_EQ(report.m_nBattlePoints[winner.Slot()],
              30u + 15 + 10 + 10 + 20);  // the round, fast, in a row, and the win
    EXPECT_EQ(report.m_nStreaks[winner.Slot()], 1);
    // Events are numbered from 1 and the array from 0. Two fights give one team two wins and the
    // other two defeats.
    EXPECT_EQ(report.m_nBattleEvents[0][kBattleWinner - 1], 2);
    EXPECT_EQ(report.m_nBattleEvents[1][kBattleLoser - 1], 2);
}

TEST_F(Captains, WhoeverHasDoneMoreWinsWhenTheTimeIsOver) {
    BeginRound({0, 1, 8, 9});
    MatchClient &winner = Fighter(1), &loser = Fighter(0);
    // He deals 20 and takes 10, so both live when the 60 seconds are over and the damage decides.
    // The win is still entered as a kill, though nobody has died.
    winner.Shoot(loser, 20);
    loser.Shoot(winner, 10);
    ForgetMessages();
    Run(60);
    const EndInfo result = HearResult();
    EXPECT_EQ(result.m_nWinner, 1);
    EXPECT_EQ(winner.Character().m_tScore[kScoreKills], 1);
    EXPECT_EQ(GetCaptainState(&loser.Character()), kCaptainHasFought);
}

TEST_F(Captains, StrictServersLetThoseLookAroundWhoHaveFought) {
    // The folders are set before the room opens, so that the match begins under the strict
    // settings.
    engine.SetDataFolders({"sample/strict", PackedTables(), "sample"});
    BeginRound({0, 1, 8, 9});
    MatchClient &winner = Fighter(1), &loser = Fighter(0);
    winner.Shoot(loser, 20);
    loser.Shoot(winner, 10);
    Run(60);  // the time is over, and he lives
    RunToNextFight();
    ASSERT_TRUE(loser.Character().m_bAlive);
    GetCheckOption<CHiddenHackOption>().m_nButeCheckMaxCount = 1;  // who has nothing in hand can't tell its record
    // The x coordinate jumps between -1500 and 1500, which is 3000 units every 0.2 seconds and far
    // too fast for somebody on foot.
    for (int i = 0; i < 20; ++i) loser.StandAt({i % 2 * 3000 - 1500.0f, 500, 1900}), Run(0.2f);
    EXPECT_FALSE(loser.Character().m_bHackReported) << "that is only his camera";
    loser.Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_FALSE(loser.Character().m_bHackReported) << "for his next fight";
    loser.Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotPrimary});
    EXPECT_NE(loser.Character().GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon) << "not for those who fight now";
    for (ICheckHack* const option : GetCheckOptions()) option->m_bActive = false;  // the tests after this one
}

TEST_F(Captains, WhoHasLostByTimeLeavesTheNextFightAlone) {
    BeginRound({0, 1, 8, 9});
    MatchClient &winner = Fighter(1), &loser = Fighter(0);
    winner.Shoot(loser, 20);
    Run(60);
    RunToNextFight();
    ASSERT_TRUE(loser.Character().m_bAlive);
    // The loser's throw must not be heard. The winner then sends the same request and is heard,
    // which shows that the silence is due to the loser's state and not to the message.
    for (MatchClient* const player : {&loser, &winner}) {
        player->TakeWeapon(kTargetSlotThrowable1);
        ForgetMessages();
        player->Say(MSG_CS_THROWGRENADE,
                    GAMEPROTO_CS_THROWGRENADE{.m_vPosition = player->Eyes(),
                                              .m_nWeaponId = player->WeaponIn(kTargetSlotThrowable1)});
        EXPECT_EQ(Fighter(0).CountHeard(MSG_SC_THROWGRENADE), player == &winner ? 1u : 0u);
    }
}

/// The team that has won has somebody else begin the next round.
TEST_F(Captains, WhoWaitsLeavesHisMachineGunToTheOthers) {
    // Slot 8 is alone in his team, so one kill decides a round. With nine rounds there is time for
    // the choice to fall on the other player of team 0.
    Begin({.gameType = kGameTypeCaptainMatch, .rounds = 9, .users = Users({0, 1, 8})}, GunField::kObjects);
    const GunField field{engine};
    MatchClient *winner = nullptr, *next = nullptr;
    for (int i = 0; i < 20; ++i) {  // chance decides who comes first
        RunToNextFight();
        Run(5);
        next = &Fighter(0);
        // The loop ends when winner is the one who last used the gun and next is somebody else. If
        // the same player begins again, he takes the gun and wins once more.
        if (winner && next != winner) break;
        winner = next;
        ASSERT_EQ(field.Use(*winner), winner->Slot());
        Run(0.2f);
        Kill(*winner, At(8));
    }
    ASSERT_NE(next, winner);
    EXPECT_FALSE(winner->Character().m_bLentWeapon);
    EXPECT_EQ(field.Use(*next), next->Slot());
}

/// For a moment he can still do so.
TEST_F(Captains, WhoSitsDownWhileHisResultIsShownLeavesTheGunToTheNextFight) {
    Begin({.gameType = kGameTypeCaptainMatch, .users = Users({0, 1, 8})},
          std::string(GunField::kObjects) + "CRappelArea\n Name Rope\n Pos 0 90 0\n Dims 300 300 300\n");
    const GunField field{engine};
    RunToNextFight();
    MatchClient& loser = Fighter(0);
    At(8).Shoot(loser, 20);
    ForgetMessages();
    Run(60);
    EXPECT_EQ(HearResult().m_nWinner, 1);
    // The result is out and the next fight hasn't begun, and in this gap the loser still gets the
    // gun. Once the fight starts, it has to be free for his team mate.
    ASSERT_EQ(field.Use(loser), loser.Slot());
    RunToNextFight();
    MatchClient& next = Fighter(0);
    ASSERT_NE(&next, &loser);
    EXPECT_EQ(field.Use(next), next.Slot());
    loser.AskForRope(true);
    EXPECT_FALSE(loser.Character().m_bOnRappel) << "nor does he take a rope any more";
}

TEST_F(Captains, AComputerPlayerWinsByHisDamage) {
    host::Room room{.gameType = kGameTypeCaptainMatch, .rounds = 1};
    room.users = Users({0, 8});
    room.users[8].isComputer = true;
    Begin(room);
    RunToNextFight();
    const HOBJECT person = At(0).Object(), computer = g_pCharacterMgr->GetCharacter(8)->m_hObject;
    // The computer player is reached through the character manager and not through a client, so
    // both hits are sent as damage, from the first object to the second.
    DamageStruct{.m_fDamageAmount = 20, .m_eDamageType = kDamageShot}.Send(computer, person);
    DamageStruct{.m_fDamageAmount = 10, .m_eDamageType = kDamageShot}.Send(person, computer);
    ForgetMessages();
    Run(60);
    EXPECT_EQ(HearResult().m_nWinner, 1);
}

TEST_F(Captains, ShowThePointsOfTheBestPlayerInEightBits) {
    // Slot 3 is left out because BeginRound would make him an observer. That leaves five players a
    // side, and five wins in a row carry the points beyond 255.
    BeginRound({0, 1, 2, 4, 5, 8, 9, 10, 11, 12});
    MatchClient& winner = Fighter(0);
    for (int fight = 0; fight < 5; ++fight) {
        // BeginRound has run to the first fight already, so there is no start to wait for before
        // the first kill.
        if (fight != 0) RunToNextFight();
        Kill(winner, Fighter(1));
    }
    Run(1);
    const int points = GetBattlePoints(&winner.Character());
    EXPECT_GT(points, 255);
    const auto best = At(8).Heard<GAMEPROTO_SC_ROUNDMVP>(MSG_SC_ROUNDMVP);
    ASSERT_EQ(best.size(), 1u);
    EXPECT_EQ(best[0].m_nUserNumber, winner.Character().m_nUsn);
    // Eight bits keep the remainder: 300 points, for example, would be shown as 44.
    EXPECT_EQ(best[0].m_nValues[0], points % 256);
}

TEST_F(Captains, AFighterHandsHisPlaceToAReserve) {
    BeginRound({0, 1, kReserve, 8, 9});
    MatchClient &tired = Fighter(0), &enemy = Fighter(1), &reserve = At(kReserve);
    reserve.Say(MSG_CS_ACCEPT_TAG);
    enemy.Say(MSG_CS_ACCEPT_TAG);
    EXPECT_EQ(enemy.CountHeard(MSG_SC_ACCEPT_TAG_RESULT), 0u) << "nobody has asked";

    tired.Say(MSG_CS_REQUEST_TAG);
    // Nobody answers for 6 seconds, and the request closes by itself. One notice tells of its
    // opening and one of its end.
    Run(6);
    auto requests = enemy.Heard<TagRequestNotice>(MSG_SC_REQUEST_TAG_RESULT);
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_TRUE(requests[0].m_bOpen);
    EXPECT_FALSE(requests[1].m_bOpen) << "nobody has come in time";

    tired.Say(MSG_CS_REQUEST_TAG);
    enemy.Say(MSG_CS_REQUEST_TAG);
    EXPECT_EQ(enemy.CountHeard(MSG_SC_REQUEST_TAG_RESULT), 3u) << "one at a time";
    reserve.Say(MSG_CS_ACCEPT_TAG);
    // The exchange ends the fight with a result of its own. The enemy stays for the next one, and
    // whoever has given up his place is no longer alive.
    EXPECT_EQ(HearResult().m_nKind, kTagAccepted);
    RunToNextFight();
    EXPECT_EQ(&Fighter(0), &reserve);
    EXPECT_EQ(&Fighter(1), &enemy);
    EXPECT_TRUE(reserve.IsAlive());
    EXPECT_FALSE(tired.IsAlive());
    ForgetMessages();
    Kill(reserve, enemy);
    EXPECT_EQ(HearResult().m_nEvents[0][0], kBattleTagAfterWin);
    EXPECT_EQ(reserve.Character().m_tScore[kScoreKills], 1);
}

TEST_F(Captains, ARequestGoesWithWhoHasMadeIt) {
    BeginRound({0, 1, 2, kReserve, 8, 9});
    MatchClient &leaver = Fighter(0), &enemy = Fighter(1);
    leaver.Say(MSG_CS_REQUEST_TAG);
    leaver.Leave();
    const auto requests = enemy.Heard<TagRequestNotice>(MSG_SC_REQUEST_TAG_RESULT);
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_FALSE(requests[1].m_bOpen);
    At(kReserve).Say(MSG_CS_ACCEPT_TAG);
    EXPECT_EQ(enemy.CountHeard(MSG_SC_ACCEPT_TAG_RESULT), 0u);
}

TEST_F(Captains, ADecidedRoundStaysWonWhenTheWinnerLeaves) {
    BeginRound({0, 1, 8, 9});
    // Team 0 loses its first player here, so the later winner is its last. He beats both opponents
    // and leaves before the round's end is announced, and his empty team must still be named as
    // the winner.
    Kill(Fighter(1), Fighter(0));
    RunToNextFight();
    MatchClient& winner = Fighter(0);
    Kill(winner, Fighter(1));
    RunToNextFight();
    ForgetMessages();
    Kill(winner, Fighter(1));
    EXPECT_EQ(HearResult().m_nKind, kRoundDecided);
    winner.Leave();
    Run(1);
    const auto ends = At(8).Heard<GAMEPROTO_SC_ROUNDEND>(MSG_SC_ROUNDEND);
    ASSERT_EQ(ends.size(), 1u);
    EXPECT_EQ(ends[0].m_nWinner, 0);
}

TEST_F(Captains, NobodyEarnsPointsForHisOwnDeath) {
    BeginRound({0, 1, 8, 9});
    MatchClient& winner = Fighter(0);
    Kill(winner, Fighter(1));
    RunToNextFight();
    ForgetMessages();
    const std::uint16_t grenade = GetWeapon(winner.Character().GetWeaponSlotItem(kTargetSlotThrowable1))->m_nWeaponId;
    // Up to ten grenades go off at his own feet and in his own name. His team's first event is
    // then a defeat, and he gets no win for a kill that was his own.
    for (int blast = 0; blast < 10 && winner.Character().m_bAlive; ++blast)
        winner.SufferExplosion(winner.Feet(), grenade, winner.Slot());
    ASSERT_FALSE(winner.Character().m_bAlive);
    EXPECT_EQ(HearResult().m_nEvents[0][0], kBattleLoser);
}

struct Leaver : Captains, testing::WithParamInterface<bool> {};

/// He has won his fight, and one of his team still waits.
TEST_P(Leaver, DoesntTakeTheRoundFromHisTeam) {
    // With three a side, team 0 loses one and then wins through the leaver. One of his team is
    // left waiting, so his going must not decide the round.
    BeginRound({0, 1, 2, 8, 9, 10});
    Kill(Fighter(1), Fighter(0));
    RunToNextFight();
    MatchClient& leaver = Fighter(0);
    Kill(leaver, Fighter(1));
    Run(GetParam() ? 6 : 2);  // the list is shown, or still the result
    leaver.Leave();
    // If he goes while the list is shown, he still counts for the fight that follows. One more
    // fight has to pass before his team mate takes the place.
    if (GetParam()) RunToNextFight();  // which he loses by it
    RunToNextFight();
    EXPECT_NE(&Fighter(0), &leaver);
    EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted);
    // Rounds are counted from 0, so this is still the first one.
    EXPECT_EQ(g_pRoundMgr->m_iCurrentRoundNum, 0);
}
INSTANTIATE_TEST_SUITE_P(WhileAResultOrTheListIsShown, Leaver, testing::Bool());

}  // namespace
