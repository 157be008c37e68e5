/*
 * Runs the end conditions of the game modes against prepared situations. Start chooses one, makes
 * it the event of the round manager and begins a round; the tests then change deaths, scores, bomb
 * or clock. CheckRoundEnd has to come before GetResult, because it decides whether the round is
 * over and stores the result that GetResult hands out. Later checks in a test work on the same
 * event and world, so Revive or a direct assignment sets up the next situation. Hidden2Elimination
 * has a smaller setup with an event object of its own.
 */
#include "rules/round_end_event.h"

#include "character/find_character.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "modes/arcade/tagging/rule.h"
#include "protocol/notices.h"
#include "rules/round_end_bomb.h"
#include "rules/round_end_events.h"
#include "shell/random.h"
#include "tests/rules/round_fixture.h"

#include <optional>
#include <set>

namespace {

/// Two players on each side, in slots 0, 1, 8 and 9.
class RoundEndEvents : public RoundFixture {
protected:
    IRoundEndEvent& Start(RoundEndEventKind kind, RoomInfo room) {
        StartFight(room.nGameType);
        *GetRoomInfo() = room;
        for (const std::uint8_t slot : {0, 1, 8, 9}) Enter(slot, TeamOfSlot(slot));
        IRoundEndEvent& event = GetRoundEndEvent(kind);
        // Has to be set before Revive, which starts the round through the manager's pointer.
        g_pRoundMgr->SetRoundEndEvent(&event);
        Revive();
        return event;
    }
    // Resets deaths, clock and the counted flag, then starts the round. Scores and team entries
    // are not touched here, so tests that change them set them again themselves.
    void Revive() {
        for (const std::uint8_t slot : {0, 1, 8, 9}) {
            g_pRoundMgr->m_RespawnInfo[slot].m_bDead = false;
            g_pCharacterMgr->GetCharacter(slot)->m_bAlive = true;
        }
        g_pRoundMgr->m_fRoundTimeLeft = 100;
        g_pRoundMgr->m_bCountedRound = true;
        g_pRoundMgr->m_pRoundEndEvent->OnRoundStart();
    }
    // A death is recorded both in the respawn entry and on the character, and both are set so that
    // they agree.
    static void Kill(const std::vector<int>& slots) {
        for (const int slot : slots) {
            g_pRoundMgr->m_RespawnInfo[slot].m_bDead = true;
            g_pCharacterMgr->GetCharacter(slot)->m_bAlive = false;
        }
    }
    // Leaving out the deaths sets them to 0; they do not keep their old value.
    static int Kills(int slot, int kills, int deaths = 0) {
        ScoreBlock& score = g_pCharacterMgr->GetCharacter(slot)->m_tScore;
        score[kScoreDeaths] = deaths;
        return score[kScoreKills] = kills;
    }
    // Slots in the order in which the messages were sent, each read from the first 8 bits.
    std::vector<int> Carriers() {
        std::vector<int> slots;
        for (MessageReader message : Heard({}, MSG_SC_C4_CARRIEDBY)) slots.push_back(message.ReadBits(8));
        return slots;
    }
};

TEST_F(RoundEndEvents, ABombRoundIsDecidedByTheBombTheSurvivorsAndTheClock) {
    IRoundEndEvent& event = Start(RoundEndEventKind::C4, {.nGameType = kGameTypeTeamMatch});
    using enum BombState;
    using Reason = RoundEndReason;
    struct Case {
        BombState bomb;
        std::uint8_t bombTeam;
        std::vector<int> dead;
        float timeLeft;
        // Empty where the round has to go on.
        std::optional<RoundResult> result;
        bool isCounted = true;
    };
    const std::vector<int> kNobody, kFirst = {0, 1}, kSecond = {8, 9}, kAll = {0, 1, 8, 9};
    // Each row gives bomb, bomb side, dead, clock and result. A bomb that exploded or was defused
    // decides even if the side that profits is dead. While it is planted, neither the clock nor
    // the death of the bomb side ends the round. When time runs out the side without the bomb
    // wins; with no bomb side the survivors count, then health.
    const Case cases[] = {
        {None, 0, kNobody, 100, {}},
        {None, 0, kNobody, -1, {}},  // without a limit
        {Exploded, 1, kNobody, 100, RoundResult{1, kNoTeam, true, false, Reason::Exploded}},
        {Exploded, 0, kFirst, 100, RoundResult{0, kNoTeam, true, false, Reason::ExplodedNobodyLeft}},
        {Defused, 1, kNobody, 100, RoundResult{0, kNoTeam, true, false, Reason::Defused}},
        {Defused, 0, kFirst, 100, RoundResult{1, kNoTeam, true, false, Reason::DefusedNobodyLeft}},
        {None, 0, kFirst, 100, RoundResult{1}},
        {None, 0, kAll, 100, RoundResult{kNoTeam}},
        {None, 0, kFirst, 100, {}, false},
        {Planted, 0, kFirst, 0, {}},  // the others still have to defuse it
        {Planted, 0, kSecond, 100, RoundResult{0, kNoTeam, false, false, Reason::EliminatedWhilePlanted}},
        {Planted, 1, kAll, 100, RoundResult{0, kNoTeam, false, false, Reason::EliminatedWhilePlanted}},
        {None, 0, {8}, 0, RoundResult{1, kNoTeam, false, true, Reason::BombTimeOver}},
        {None, 1, {0}, 0, RoundResult{0, kNoTeam, false, true, Reason::BombTimeOver}},
        {None, kNoTeam, {0}, 0, RoundResult{1, kNoTeam, false, true, Reason::BombTimeOver}},
        {None, kNoTeam, kNobody, 0, RoundResult{0, kNoTeam, false, true, Reason::BombTimeOver}},  // by health
    };
    // Needed by the last row: two are alive on each side, so the lower health of side 1 gives the
    // round to side 0.
    g_pCharacterMgr->GetCharacter(9)->m_nHealth = 40;
    for (int number = 0; const Case& c : cases) {
        SCOPED_TRACE(number++);
        Revive();
        Kill(c.dead);
        // These settings come after Revive, which would overwrite the clock and the counted flag.
        GetRoomInfo()->nBombTeam = c.bombTeam;
        g_pExplosive->m_nState = c.bomb;
        g_pRoundMgr->m_fRoundTimeLeft = c.timeLeft;
        g_pRoundMgr->m_bCountedRound = c.isCounted;
        ForgetMessages();
        ASSERT_EQ(event.CheckRoundEnd(), c.result.has_value());
        // A round that goes on must not be reported, and one that ends is reported once.
        EXPECT_EQ(engine.sent.messages.size(), c.result ? 1u : 0u) << "the server application hears of it";
        const RoundResult result = event.GetResult(), expected = c.result.value_or(RoundResult{});
        EXPECT_EQ(result.m_nRoundWinner, expected.m_nRoundWinner);
        EXPECT_EQ(result.m_bObjective, expected.m_bObjective);
        EXPECT_EQ(result.m_bTimeOver, expected.m_bTimeOver);
        EXPECT_EQ(result.m_nReason, expected.m_nReason);
    }
}

TEST_F(RoundEndEvents, OneAttackerHasTheBombOrAllOfThem) {
    const auto bombOf = [](int slot) { return GetUserInfoSlot(slot)->anWeapon.back(); };
    IRoundEndEvent& event = Start(RoundEndEventKind::C4, {.nGameType = kGameTypeTeamMatch, .nBombTeam = 1});
    ASSERT_NE(FindBombWeapon(), kNoWeapon);
    std::set<int> chosen;
    for (int round = 0; round < 40; ++round) {
        // Start has already begun a round and named a carrier, and each pass names another, so old
        // messages would spoil the count.
        ForgetMessages();
        event.OnRoundStart();
        ASSERT_EQ(Carriers().size(), 1u);
        const int carrier = Carriers()[0];
        chosen.insert(carrier);
        // Checks the others as well: whoever carried the bomb in the round before must have lost
        // it.
        for (const int slot : {0, 1, 8, 9}) EXPECT_EQ(bombOf(slot), slot == carrier ? FindBombWeapon() : kNoWeapon);
    }
    // Both attackers have to turn up in the 40 rounds. If the pick is even, one of them is missed
    // with a chance of 2 in 2 to the power of 40.
    EXPECT_EQ(chosen, (std::set{8, 9}));

    GetRoomInfo()->bFixedStarts = true;
    ForgetMessages();
    event.OnRoundStart();
    // With fixed starts the pick is no longer random and falls on the first attacker.
    EXPECT_EQ(Carriers(), std::vector{8});

    IRoundEndEvent& light = GetRoundEndEvent(RoundEndEventKind::LightTeamMatch);
    g_pRoundMgr->SetRoundEndEvent(&light);
    ForgetMessages();
    light.OnRoundStart();
    EXPECT_EQ(Carriers(), (std::vector{8, 9}));
}

TEST_F(RoundEndEvents, MoneyComfortsTheDeadLosers) {
    IRoundEndEvent& event = Start(RoundEndEventKind::C4, {.nGameType = kGameTypeTeamMatch});
    const TPBute& money = *GetTPBute();
    event.m_Result = {.m_nRoundWinner = 0};
    EXPECT_EQ(event.GetGameMoney(0, false), money.WinTP);
    event.m_Result.m_bObjective = true;
    EXPECT_EQ(event.GetGameMoney(0, true), money.WinTP + money.C4WinTP);
    // A loser who survived gets nothing; the payments below are for the dead.
    EXPECT_EQ(event.GetGameMoney(1, false), 0);
    for (const int streak : {1, 3, 5, 9}) {
        // The streak belongs to the winning side and sets what the losers get. It is capped at 5,
        // so a streak of 9 pays LoseTP[4], the same as a streak of 5.
        g_pRoundMgr->m_TeamTable.m_Teams[0].m_nWinStreak = streak;
        EXPECT_EQ(event.GetGameMoney(1, true), money.LoseTP[std::min(streak, 5) - 1]) << streak;
    }
}

TEST_F(RoundEndEvents, ADeathMatchIsWonByKillsThenByFewerDeaths) {
    IRoundEndEvent& event =
        Start(RoundEndEventKind::DeathMatch, {.nGameType = kGameTypeDeathMatch, .nWinType = kWinByKills, .nGoal = 10});
    Kills(8, 9);
    EXPECT_FALSE(event.CheckRoundEnd());
    Kills(8, 10);
    EXPECT_TRUE(event.CheckRoundEnd());
    // The winner is a slot here and not a side.
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 8);

    GetRoomInfo()->nWinType = kWinByTime;
    // Slot 8 still has 10 kills, but with a match won by time the goal no longer ends it.
    EXPECT_FALSE(event.CheckRoundEnd());
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    const auto winner = [&] {
        EXPECT_TRUE(event.CheckRoundEnd());
        return event.GetResult().m_nRoundWinner;
    };
    // Both have 10 kills, so 3 deaths beat 4. With 4 each there is no winner.
    Kills(9, 10, 3);
    Kills(8, 10, 4);
    EXPECT_EQ(winner(), 9);
    Kills(9, 10, 4);
    EXPECT_EQ(winner(), kNoTeam);
    for (const int slot : {0, 1, 8, 9}) Kills(slot, 0, slot == 1 ? 0 : 2);
    EXPECT_EQ(winner(), 1) << "also without any kill";
    Kills(8, 0, 1);
    // Slot 1 has the fewest deaths, but an observer is passed over. Slot 8 follows with 1 death
    // against 2.
    GetUserInfoSlot(1)->bObserver = true;
    EXPECT_EQ(winner(), 8);
}

TEST_F(RoundEndEvents, ATeamDeathMatchIsWonByScoreThenByFewerDeaths) {
    IRoundEndEvent& event = Start(RoundEndEventKind::TeamDeathMatch,
                                  {.nGameType = kGameTypeTeamDeathMatch, .nWinType = kWinByKills, .nGoal = 10});
    auto& teams = g_pRoundMgr->m_TeamTable.m_Teams;
    const auto winner = [&] {
        EXPECT_TRUE(event.CheckRoundEnd());
        return event.GetResult().m_nRoundWinner;
    };
    teams[0].m_nRoundWins = 9;
    EXPECT_FALSE(event.CheckRoundEnd());
    teams[0].m_nRoundWins = 10;
    EXPECT_EQ(winner(), 0);
    // The goal is still reached and the round still ends, but nobody is named as its winner.
    GetRoomInfo()->bFixedStarts = true;
    EXPECT_EQ(winner(), kNoTeam);
    GetRoomInfo()->bFixedStarts = false;

    for (const int winType : {kWinByKills, kWinByTime}) {
        SCOPED_TRACE(winType);
        GetRoomInfo()->nWinType = winType;
        // Both sides stay below the goal of 10, so the clock has to decide under either way of
        // winning. 7 beats 5; at 7 each, 7 deaths beat 8; with both equal nobody wins.
        teams[0] = {.m_nPlayers = 2, .m_nRoundWins = 5, .m_nDeaths = 8};
        teams[1] = {.m_nPlayers = 2, .m_nRoundWins = 7, .m_nDeaths = 7};
        g_pRoundMgr->m_fRoundTimeLeft = -1;
        EXPECT_FALSE(event.CheckRoundEnd()) << "a round without a limit";
        g_pRoundMgr->m_fRoundTimeLeft = 0;
        EXPECT_EQ(winner(), 1);
        teams[0].m_nRoundWins = 7;
        EXPECT_EQ(winner(), 1);
        teams[0].m_nDeaths = 7;
        EXPECT_EQ(winner(), kNoTeam);
    }
}

TEST_F(RoundEndEvents, BothSidesHaveToEscape) {
    IRoundEndEvent& event = Start(RoundEndEventKind::Escape, {.nGameType = kGameTypeEscape, .nGoal = 3});
    auto& teams = g_pRoundMgr->m_TeamTable.m_Teams;
    // The count runs down in this mode: 1 keeps the round going and 0 wins it. Side 1 already
    // stands at 0 but does not win, because its turn comes after the change of sides.
    teams[0].m_nRoundWins = 1;
    teams[1].m_nRoundWins = 0;
    EXPECT_FALSE(event.CheckRoundEnd());
    teams[0].m_nRoundWins = 0;
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 0);

    // m_bTeamsChanged says whose turn it is, and m_bTeamChange that the pause is still on. In the
    // pause the 0 of side 1 does not count yet.
    g_pRoundMgr->m_bTeamsChanged = g_pRoundMgr->m_bTeamChange = true;
    EXPECT_FALSE(event.CheckRoundEnd()) << "in the pause";
    g_pRoundMgr->m_bTeamChange = false;
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 1);
    teams[1].m_nRoundWins = 1;
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 0) << "they have held out";
}

TEST_F(RoundEndEvents, MutantsWinWhenNobodyElseIsLeft) {
    IRoundEndEvent& event = Start(RoundEndEventKind::Boss, {.nGameType = kGameTypeNano3});
    const auto winner = [&]() -> int { return event.CheckRoundEnd() ? event.GetResult().m_nRoundWinner : -1; };
    CCharacter& mutant = *g_pCharacterMgr->GetCharacter(0);
    // While the countdown runs, the lack of mutants means nothing. Once it is below 0, the same
    // lack is a win for side 1.
    g_pRoundMgr->m_fNanoCountdown = 5;
    EXPECT_EQ(winner(), -1) << "before there are any";
    g_pRoundMgr->m_fNanoCountdown = -1;
    EXPECT_EQ(winner(), 1);
    mutant.m_bNano = true;
    EXPECT_EQ(winner(), -1);
    Kill({1, 8, 9});
    EXPECT_EQ(winner(), 0);

    Revive();
    Kill({0});
    // A dead mutant with a respawn time keeps the round open. Without one he is gone for good and
    // side 1 wins.
    g_pRoundMgr->m_RespawnInfo[0].m_fTimeToRespawn = 3;
    EXPECT_EQ(winner(), -1) << "he comes back";
    g_pRoundMgr->m_RespawnInfo[0].m_fTimeToRespawn = kNoRespawn;
    EXPECT_EQ(winner(), 1);
    g_pRoundMgr->m_RespawnInfo[0].m_fTimeToRespawn = 3;
    // The clock goes before the pending respawn, so side 1 wins although the mutant would return.
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    EXPECT_EQ(winner(), 1);
}

TEST_F(RoundEndEvents, SoldiersDontWinWhenAllAreInfected) {
    for (const int type : {kGameTypeNano, kGameTypeNanoSpecial}) {
        IRoundEndEvent& event = Start(RoundEndEventKind::Boss, {.nGameType = type});
        g_pRoundMgr->m_fNanoCountdown = -1;
        for (const int slot : {0, 1, 8, 9}) {
            // The check runs before the slot is infected. At slot 0 there is no mutant and the
            // round is over; at 1, 8 and 9 both kinds are present and it goes on.
            EXPECT_EQ(event.CheckRoundEnd(), slot == 0) << slot;  // at first there is no mutant
            g_pCharacterMgr->GetCharacter(slot)->m_bNano = true;
        }
        EXPECT_TRUE(event.CheckRoundEnd());
        EXPECT_EQ(event.GetResult().m_nRoundWinner, 0) << type;
    }
}

TEST_F(RoundEndEvents, ATaggingRoundEndsByDefusingBombersOrSurvivors) {
    IRoundEndEvent& event = Start(RoundEndEventKind::TM2, {.nGameType = kGameTypeTagging});
    GameRule_TM2& rule = GameRule_TM2::GetInstance();
    const auto winner = [&]() -> int { return event.CheckRoundEnd() ? event.GetResult().m_nRoundWinner : -1; };
    EXPECT_TRUE(Carriers().empty());
    EXPECT_EQ(winner(), -1);

    // The round goes to the side of whoever defuses the bomb, so his side is set first.
    GetUserInfoSlot(9)->nTeam = 1;
    g_pRoundMgr->m_bCountedRound = false;
    g_pExplosive->m_nState = BombState::Planted;
    g_pExplosive->DefuseSuccess(109);
    EXPECT_EQ(winner(), -1);
    // The defusing happened while the round did not count. It is not lost and decides as soon as
    // the round counts.
    g_pRoundMgr->m_bCountedRound = true;
    EXPECT_EQ(winner(), 1);
    EXPECT_EQ(event.GetResult().m_nReason, RoundEndReason::Defused);

    Revive();
    rule.m_bBombScene = rule.m_bGpsActive = rule.m_bGpsExpired = true;
    rule.m_nBombWinner = 0;
    EXPECT_EQ(winner(), 0);
    // The check uses up this flag, so the same expiry cannot end a second round.
    EXPECT_FALSE(rule.m_bGpsExpired);
    EXPECT_TRUE(event.GetResult().m_bObjective);
    // The instance is shared, and its scene would otherwise carry over into the checks that
    // follow.
    rule = {};

    Revive();
    Kill({0, 1});
    EXPECT_EQ(winner(), 1);
}

TEST_F(RoundEndEvents, EachWorldHasOneBomb) {
    StartMatch();
    const CExplosive* const bomb = g_pExplosive;
    ASSERT_NE(bomb, nullptr);
    const WeaponBute* const weapon = GetWeaponBute(bomb->m_nWeaponId);
    ASSERT_NE(weapon, nullptr);
    EXPECT_EQ(weapon->WeaponClass, kWeaponClassBomb);
    // A second setup keeps the bomb that is there, so the pointer must not change.
    g_pRoundMgr->SetupC4Models(kGameTypeTeamMatch);
    EXPECT_EQ(g_pExplosive, bomb);
    g_pRoundMgr->RemoveC4Object();
    EXPECT_EQ(g_pExplosive, nullptr);
}

// Sides alternate by slot: 0 and 2 are on side 0, 1 and 3 on side 1. The event is not attached to
// the manager and reaches it through m_pOwner.
struct Hidden2Elimination : FightFixture {
    void Start() {
        StartFight(kGameTypeGhostElimination);
        event.m_pOwner = g_pRoundMgr;
        for (const int slot : {0, 1, 2, 3}) {
            Add(static_cast<std::uint8_t>(slot), slot % 2);
            g_pRoundMgr->m_RespawnInfo[slot].m_bInUse = true;
        }
    }
    // Marks the respawn entries alone, which is enough for this event.
    void Kill(std::initializer_list<int> slots) {
        for (const int slot : slots) g_pRoundMgr->m_RespawnInfo[slot].m_bDead = true;
    }

    CRoundEndEventHidden2Elimination event;
};

TEST_F(Hidden2Elimination, TheLastTeamWins) {
    // Before Start the event has no owner yet and has to answer false.
    EXPECT_FALSE(event.CheckRoundEnd());
    Start();
    Kill({0});
    EXPECT_FALSE(event.CheckRoundEnd());
    Kill({2});
    g_pRoundMgr->m_bCountedRound = false;
    EXPECT_FALSE(event.CheckRoundEnd());
    g_pRoundMgr->m_bCountedRound = true;
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 1);
    EXPECT_FALSE(event.GetResult().m_bTimeOver);
    EXPECT_EQ(event.GetGameMoney(1, false), 4500);
    // The streak of the winners raises what a dead loser gets, here to 3200 at three wins in a
    // row.
    g_pRoundMgr->m_TeamTable.m_Teams[1].m_nWinStreak = 3;
    EXPECT_EQ(event.GetGameMoney(0, true), 3200);
    Kill({1, 3});
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, kNoTeam);
}

TEST_F(Hidden2Elimination, TheClockAndAVoteDecideToo) {
    Start();
    // Two are alive on each side, so the end of time brings no winner. With slot 1 dead it is 2 to
    // 1 for side 0.
    g_pRoundMgr->m_fRoundTimeLeft = 0;
    EXPECT_TRUE(event.CheckRoundEnd());
    EXPECT_EQ(event.GetResult().m_nRoundWinner, kNoTeam);
    EXPECT_TRUE(event.GetResult().m_bTimeOver);
    Kill({1});
    event.CheckRoundEnd();
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 0);

    // A vote goes before the survivors: side 0 still leads 2 to 1, yet side 1 wins with 5 against
    // 3.
    g_pRoundMgr->m_bDecisionVote = g_pRoundMgr->m_bDecisionReached = true;
    auto& teams = g_pRoundMgr->m_TeamTable.m_Teams;
    teams[0].m_nRoundDeaths = 3;
    teams[1].m_nRoundDeaths = 5;
    event.CheckRoundEnd();
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 1);
    // At 5 each the best single player decides, here slot 2 with 9 for side 0.
    teams[0].m_nRoundDeaths = 5;
    GetCharacterInSlot(2)->m_nLifeKills = 9;
    event.CheckRoundEnd();
    EXPECT_EQ(event.GetResult().m_nRoundWinner, 0);
    // Now the best players are level too and the winner is drawn. The fixed seed makes the 20
    // draws the same in each run, and both sides have to come up.
    GetCharacterInSlot(3)->m_nLifeKills = 9;
    SeedRandom(1);
    std::set<int> winners;
    for (int i = 0; i < 20; ++i) {
        event.CheckRoundEnd();
        winners.insert(event.GetResult().m_nRoundWinner);
    }
    EXPECT_EQ(winners, (std::set<int>{0, 1}));
}

}  // namespace
