// Matches of the sample go on on another server, which has a process of its own: nothing is left there of the first
// one.
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "modes/nano/vazu6/rule.h"
#include "modes/team/spy/rule.h"
#include "modes/wave/wave_rule.h"
#include "protocol/presence.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "tests/match/match_player.h"
#include "tests/support/trial.h"
#include "tests/support/weapon_spot.h"

#include <sys/mman.h>
#include <functional>
#include <optional>

namespace {

// The first server usually plays in a trial, a process that ends with its globals. Only the
// RoomExtInfo comes back, through shared memory, and the second server takes the match up from
// that alone.
struct MatchOfTwoServers : MatchPlayer {
    /// What processes tell each other.
    template <class Value>
    struct Shared {
        // Has to be made before the trial starts, since the child inherits the mapping and what it
        // writes is then seen here. The value is built in place and its destructor is not run, so
        // it must not own memory of its own.
        Shared() : m_pValue(new (Map()) Value) {}
        ~Shared() { munmap(m_pValue, sizeof(Value)); }
        // A copy would unmap the same memory a second time.
        Shared(const Shared&) = delete;
        static void* Map() {
            return mmap(nullptr, sizeof(Value), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        }
        Value* const m_pValue;
    };
    using State = GAMEPROTO_SC_GAME_RUNNING_INFO;

    static void Run(unsigned seconds, const std::function<void()>& play) {
        // An empty result means that the trial went well. Anything else becomes a failure of the
        // test here, which still goes on.
        EXPECT_EQ(EndTrial(StartTrial(seconds, play)), "");
    }
    /// Of the described match, on the first server.
    RoomExtInfo HandOverAfter(const std::function<void()>& play) {
        const Shared<RoomExtInfo> match;
        Run(600, [&] {
            StartServer(0);
            OrderDescribed();
            play();
            *match.m_pValue = HandOver().m_Match;
        });
        // The copy for the caller is made before `match` unmaps its memory.
        return *match.m_pValue;
    }
    void GoOnHere(const RoomExtInfo& match) {
        // The description must be the one that the first server had, because the state is laid
        // over a match that has been ordered already.
        StartServer(0);
        OrderDescribed();
        TakeUp(match);
    }
    // Apart from GoOnHere for a play within HandOverAfter, where the server is started and the
    // match ordered before the play begins.
    void TakeUp(const RoomExtInfo& match) {
        State state;
        state.m_Match = match;
        for (ResumeRecord& user : state.m_Match.tSlot) user.anExtra = {0xFFFFFFFF, 12345};  // nobody reads it
        Resume(state);
    }

    // The order counts: the engine runs its frame, then the messages to the server application are
    // heard, and then the made-up players act on the result.
    void Step(float seconds) {
        for (; seconds > 0; seconds -= kFrame) {
            engine.RunFrame(kFrame);
            HearServerApp();
            match->Update(kFrame);
        }
    }
    void StepToRoundStart() {
        // Looks once a second for up to 40 seconds, so the round may already be nearly a second
        // old on return.
        for (int i = 0; i < 40 && !g_pRoundMgr->m_bRoundStarted; ++i) Step(1);
        ASSERT_TRUE(g_pRoundMgr->m_bRoundStarted);
    }
    /// While nobody else comes.
    void StepAlone(int seconds) {
        // The match isn't updated here, so its players neither connect nor act while the server's
        // time passes.
        for (int frame = 0; frame < seconds * 60; ++frame) engine.RunFrame(kFrame);
        HearServerApp();
    }
    /// He comes to the other server when the test says so.
    std::unique_ptr<host::MadeUpPlayer> HoldLastBack() {
        // The player leaves the list that the match updates, and the caller owns him. From then on
        // he connects, enters and leaves only when the test tells him to.
        std::unique_ptr<host::MadeUpPlayer> last = std::move(match->Ground().players.back());
        match->Ground().players.pop_back();
        return last;
    }
    std::unique_ptr<host::MadeUpPlayer> HoldBack(int slot) {
        // Moves the one in this slot behind all others, where HoldLastBack takes him. Somebody
        // must be in the slot, or another player would be held back. The others may change their
        // order.
        std::ranges::partition(match->Ground().players, [=](const auto& player) { return player->Slot() != slot; });
        return HoldLastBack();
    }
    void Kill(int victim) {
        // One blow may not be enough, so it is repeated every tenth of a second for up to five
        // seconds. An empty slot counts as not living and passes at once.
        for (int i = 0; i < 50 && IsLiving(victim); ++i) {
            DamageStruct{.m_fDamageAmount = 500}.Send({}, g_pCharacterMgr->GetCharacter(victim)->m_hObject, true);
            if (IsLiving(victim)) Step(0.1f);
        }
        ASSERT_FALSE(IsLiving(victim));
    }
    // True in the time between the decision of a match and its end. Three game types keep this in
    // a rule of their own, while the others are asked through the round manager.
    static bool IsDecided() {
        if (GetGameType() == kGameTypeWave) return GetWaveRule()->m_bGameOver;
        if (GetGameType() == kGameTypeSpy)
            return Spy::GameRule_Spy::GetInstance().m_nState == Spy::RuleState::BeforeGameEnd;
        if (GetGameType() == kGameTypeVazu6) return GameRule_Vazu6::GetInstance().m_nState == Vazu6State::BeforeGameEnd;
        return g_pRoundMgr->IsGameOver() && !g_pRoundMgr->m_bGameEnded;
    }
    // Counts lines, not occurrences: a line that has the part twice counts once.
    auto CountTold(std::string_view part) const {
        return std::ranges::count_if(story, [=](const std::string& line) { return line.find(part) != line.npos; });
    }
};

// Plays a match once to its end, notes its state at up to four moments on the way, and later has
// each of these states finished by a server of its own.
struct HandedOver : MatchOfTwoServers, testing::WithParamInterface<std::string> {
    // Lives in shared memory. The pointer to the name holds in the trials too, because they are
    // copies of this process and the literal is at the same address.
    struct Move {
        const char* m_pMoment;
        bool m_bKnown = false;
        RoomExtInfo m_Match;
    };
    struct Moves {
        // The position in this list is the number that PlayAndNote passes to `note`.
        std::array<Move, 4> m_All{
            {{"before its start"}, {"in a round"}, {"between two rounds"}, {"when it is decided"}}};
    };

    void PlayAndNote(Moves& moves) {
        const auto note = [&](std::size_t moment, bool isNow) {
            Move& move = moves.m_All[moment];
            // Only the first occurrence of a moment is kept.
            if (!isNow || move.m_bKnown) return;
            // The match is handed over in a further process, so the one played here knows nothing
            // of it and goes on to the next moment. The result comes back because `move` is in
            // shared memory.
            Run(60, [&] { move.m_Match = HandOver().m_Match; });
            move.m_bKnown = true;
        };
        StartServer(0);
        OrderDescribed();
        Step(0.5f);
        note(0, !g_pRoundMgr->m_bRoundStarted);
        for (int second = 0; second < 1500 && reports.empty(); ++second) {
            Step(1);
            const bool isOver = IsDecided(), isRound = g_pRoundMgr->m_bRoundStarted;
            // After 20 seconds there is something that could get lost, such as scores and a round
            // under way.
            note(1, second >= 20 && isRound && !isOver);
            // The last step may have brought the report. Without this look at it, a finished match
            // would be noted as one between two rounds.
            note(2, second >= 20 && !isRound && !isOver && reports.empty());
            note(3, isOver && reports.empty());
        }
        EXPECT_EQ(reports.size(), 1u);
    }
    void EndOnce(const RoomExtInfo& before) {
        GoOnHere(before);
        for (int i = 0; i < 1500 && reports.empty(); ++i) Step(1);
        ASSERT_EQ(reports.size(), 1u) << LastLines(story);
        // Time in which a second report would show itself.
        Step(20);
        EXPECT_EQ(reports.size(), 1u);
        if (!CountsWonRounds(*GetRoomInfo())) return;
        // Rounds won on the first server and those won here must add up: with 2 and 1 brought
        // along and 3 told in this story, the report has to show 6.
        EXPECT_EQ(reports[0].m_nWins[0] + reports[0].m_nWins[1],
                  before.tTeam[0].nRoundWins + before.tTeam[1].nRoundWins + CountTold("has won the round"));
    }
};
TEST_P(HandedOver, EndsOnce) {
    Describe(GetParam());
    Shorten();
    const Shared<Moves> moves;
    Run(1200, [&] { PlayAndNote(*moves.m_pValue); });
    // Every match has a time before its start and a round. The other two moments depend on the
    // mode and may be missing.
    EXPECT_TRUE(moves.m_pValue->m_All[0].m_bKnown && moves.m_pValue->m_All[1].m_bKnown);
    for (const Move& move : moves.m_pValue->m_All) {
        SCOPED_TRACE(move.m_pMoment);
        // Each state is finished in a process of its own, so that no second server finds anything
        // left by the one before it.
        if (move.m_bKnown) Run(600, [&] { EndOnce(move.m_Match); });
    }
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOver, testing::ValuesIn(HandedOver::ListSample()), HandedOver::NameOfSample);

/// Who only watches does so there, too. Who doesn't come is reported as he was.
struct HandedOverCrowd : HandedOver {};
TEST_P(HandedOverCrowd, WatchesOrStaysAway) {
    Describe(GetParam());
    Shorten();
    std::map<int, host::RoomUser>& users = description.room.users;
    // The observer has the last slot and the missing one the second, so the room needs at least
    // three users for them to be different people.
    const int observer = users.rbegin()->first, missing = std::next(users.begin())->first;
    users[observer].isObserver = true;
    const RoomExtInfo before = HandOverAfter([&] { Step(25); });
    GoOnHere(before);
    // He is taken out only after the match was ordered, so the room and the handed over state
    // still count on him.
    std::erase_if(match->Ground().players, [=](const auto& player) { return player->Slot() == missing; });
    for (int i = 0; i < 600 && reports.empty(); ++i) {
        Step(1);
        EXPECT_FALSE(IsLiving(observer));
    }
    ASSERT_EQ(reports.size(), 1u);
    const GameEndImage& report = reports[0];
    EXPECT_EQ(report.m_nEP[observer] + report.m_nGP[observer] + report.m_nDeaths[observer], 0);
    EXPECT_EQ(report.m_nUserNumber[missing], users.at(missing).number);
    // He never came here, so his numbers can only be those that the first server handed over.
    EXPECT_EQ(report.m_nKills[missing], before.tSlot[missing].anScore[0]);
    EXPECT_EQ(report.m_nDeaths[missing], before.tSlot[missing].anScore[1]);
    EXPECT_EQ(report.m_nEP[missing], before.tSlot[missing].nEP);
    EXPECT_EQ(report.m_nGP[missing], before.tSlot[missing].nGP);
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverCrowd, testing::Values("coins", "ghost-injection", "team-death-match"),
                         HandedOver::NameOfSample);

/// The weapons that the map gives.
struct HandedOverWeapons : MatchOfTwoServers {};
TEST_F(HandedOverWeapons, LieThereAgain) {
    Describe("team-death-match");
    GoOnHere(HandOverAfter([&] { Step(15); }));
    const WeaponSpot spot;
    ObjectCreateInfo info;
    info.name = "WeaponSpot1";
    // Placed before the round is taken up, so that the spot is there when the weapons are laid
    // out.
    ASSERT_TRUE(g_pServer->CreateObject(g_pServer->FindClass("CSoccerRespawnPoint"), info));
    StepToRoundStart();
    EXPECT_TRUE(g_pRoundMgr->m_bResumedRound);
    // Exactly one: the weapon is neither missing nor laid down twice.
    EXPECT_EQ(std::ranges::count(WeaponSpot::ListGround(), WeaponSpot::kWeapon), 1);
}

/// The second server closes before anybody has come.
struct HandedOverTwice : MatchOfTwoServers {};
TEST_F(HandedOverTwice, LosesNothing) {
    Describe("bomb");
    const RoomExtInfo first = HandOverAfter([&] { Step(25); });
    GoOnHere(first);
    // Handed over again without a single step between, so none of the players had an occasion to
    // connect. What is in the second state must come straight from the first.
    const RoomExtInfo second = HandOver().m_Match;
    EXPECT_EQ(second.fRoundTimeLeft, first.fRoundTimeLeft);
    for (const auto& [slot, user] : description.room.users) {
        EXPECT_EQ(second.tSlot[slot].nUserNumber, user.number);
        EXPECT_EQ(second.tSlot[slot].anScore, first.tSlot[slot].anScore);
    }
}

TEST_F(HandedOverTwice, KeepsWhoIsStillOnHisWay) {
    Describe("bomb");
    const RoomExtInfo first = HandOverAfter([&] { Step(5); });
    GoOnHere(first);
    // Taken from the end one after the other: `away` is the last player and never connects,
    // `loading` the one before him, who connects but doesn't enter.
    const std::unique_ptr<host::MadeUpPlayer> away = HoldLastBack(), loading = HoldLastBack();
    ASSERT_TRUE(loading->Connect());
    Step(5);
    ASSERT_TRUE(g_pRoundMgr->m_bResumedRound);
    const RoomExtInfo second = HandOver().m_Match;
    for (const int slot : {away->Slot(), loading->Slot()}) {
        const ResumeRecord &before = first.tSlot[slot], &now = second.tSlot[slot];
        // The round has gone on for the others, yet the records of these two must still be those
        // of living players with their weapons.
        EXPECT_TRUE(before.ComesBackAlive() && now.ComesBackAlive());
        EXPECT_EQ(now.nUserNumber, before.nUserNumber);
        EXPECT_EQ(now.nGP, before.nGP);
        EXPECT_EQ(now.tWeapon[kTargetSlotPrimary].nId, before.tWeapon[kTargetSlotPrimary].nId);
    }
    // He is no longer among the match's players, so the test has to close his line itself.
    loading->Leave();
}

TEST_F(HandedOverTwice, HasOneBombThoughItsLastCarrierIsStillOnHisWay) {
    Describe("bomb");
    const RoomExtInfo first = HandOverAfter([&] {
        Step(10);
        // Ends the round, so that the match is handed over between two rounds. Slots without a
        // player pass through Kill unharmed.
        for (int slot = 8; slot < kMaxPlayers; ++slot) Kill(slot);
        Step(1);
    });
    ASSERT_FALSE(first.bRoundInProgress);
    const auto hasBomb = [](const ResumeRecord& user) {
        return user.bInUse && user.tWeapon[kTargetSlotBomb].nId != kNoWeapon;
    };
    const auto carrier = std::ranges::find_if(first.tSlot, hasBomb);
    ASSERT_NE(carrier, first.tSlot.end());
    const auto slot = carrier - first.tSlot.begin();
    // The second server plays in a trial as well, and its state is handed over once the new round
    // has begun without the last carrier.
    const RoomExtInfo second = HandOverAfter([&] {
        TakeUp(first);
        const std::unique_ptr<host::MadeUpPlayer> away = HoldBack(static_cast<int>(slot));
        StepToRoundStart();
    });
    // None would mean that the bomb got lost with him. Two would mean that somebody new got one
    // while his old record kept another.
    EXPECT_EQ(std::ranges::count_if(second.tSlot, hasBomb), 1);
    EXPECT_FALSE(second.tSlot[slot].ComesBackAlive()) << "it is another round";
    EXPECT_EQ(second.tSlot[slot].nGP, carrier->nGP);
}

/// Somebody comes back to another place while both lines are still open there. What he and its last owner have done is
/// reported already.
TEST_F(HandedOverTwice, TakesNothingFromThoseWhoWereReplaced) {
    Describe("bomb");
    StartServer(0);
    OrderDescribed();
    Step(10);
    std::vector<int> killers;
    for (int i = 0; i < 60 && killers.size() < 2; ++i) {
        Step(1);
        // Filled anew each second. Otherwise one player with a kill would be entered again and
        // again and count as two.
        killers.clear();
        for (const auto& player : match->Ground().players)
            if (g_pCharacterMgr->GetCharacter(player->Slot())->m_tScore[kScoreKills] > 0)
                killers.push_back(player->Slot());
    }
    ASSERT_GE(killers.size(), 2u);
    // The user of the second slot is ordered into the first, which replaces its owner there. No
    // frame runs before the handover, so both old lines are still open.
    OrderLate(killers[0], description.room.users.at(killers[1]));
    const RoomExtInfo next = HandOver().m_Match;
    for (const int slot : {killers[0], killers[1]}) EXPECT_FALSE(next.tSlot[slot].bInUse) << slot;
}

/// In one round of many lives the dead come back, on the other server as well.
struct HandedOverDead : HandedOver {
    bool ComesBack(int slot) {
        // Up to 200 steps of a tenth, which is 20 seconds.
        for (int i = 0; i < 200 && !IsLiving(slot); ++i) Step(0.1f);
        return IsLiving(slot);
    }
};
TEST_P(HandedOverDead, ComeBackThere) {
    Describe(GetParam());
    const int quick = description.room.users.begin()->first;
    // The last human player, or the same as `quick` if the room has only computers. He is the one
    // who will take long to load.
    int slow = quick;
    for (const auto& [slot, user] : description.room.users)
        if (!user.isComputer) slow = slot;
    GoOnHere(HandOverAfter([&] {
        Step(15);
        // Nothing but these deaths lies between here and the handover, so the state has little
        // time to bring the first of them back to life.
        Kill(quick);
        Kill(slow);
    }));
    const std::unique_ptr<host::MadeUpPlayer> loading = HoldBack(slow);
    ASSERT_TRUE(loading->Connect());
    StepToRoundStart();
    ASSERT_TRUE(g_pRoundMgr->m_bResumedRound);
    EXPECT_TRUE(ComesBack(quick));
    // His time to come back may be over, but he is connected without having finished loading and
    // must not be put into the round yet.
    EXPECT_FALSE(IsLiving(slow));
    // Tells the server that he has loaded, after which he has to come back like the other one.
    loading->Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    EXPECT_TRUE(ComesBack(slow));
    loading->Leave();
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverDead,
                         testing::Values("weapon-master", "bots-kills", "bots-mixed", "team-death-match"),
                         HandedOver::NameOfSample);

/// Where only some come back, they do so also when they load after the round has been taken up.
struct HandedOverGhost : HandedOverDead {};
TEST_F(HandedOverGhost, ComesBackThere) {
    Describe("ghost-injection");
    // More than a second must be left, so that he is still dead when the state is taken.
    const auto isWaiting = [](int slot) { return !IsLiving(slot) && g_pRoundMgr->GetTimeToRespawn(slot) > 1; };
    const RoomExtInfo before = HandOverAfter([&] {
        for (int i = 0; i < 600 && !(g_pRoundMgr->m_bRoundStarted && isWaiting(15)); ++i) Step(0.1f);
    });
    // The search above gives up after 60 seconds without a word. This check notices it.
    ASSERT_GT(before.tSlot[15].fRespawnTime, 0);
    GoOnHere(before);
    StepToRoundStart();
    EXPECT_TRUE(ComesBack(15));
}

/// People need their time to load, and not all the same.
struct HandedOverSlowly : HandedOver {};
TEST_P(HandedOverSlowly, WaitsForBothSides) {
    Describe(GetParam());
    GoOnHere(HandOverAfter([&] { Step(25); }));
    StepAlone(8);
    // A single update, so that one player is there and the rest are still missing.
    match->Update(kFrame);  // the first one enters
    StepAlone(6);
    // With people on one side only, the server must neither give that side the victory nor end the
    // match.
    EXPECT_TRUE(reports.empty());
    EXPECT_FALSE(g_pRoundMgr->IsGameOver());
    StepToRoundStart();
    Step(3);
    EXPECT_TRUE(reports.empty());
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverSlowly,
                         testing::Values("bots-kills", "bots-bomb", "bomb", "coins", "spy", "team-death-match"),
                         HandedOver::NameOfSample);

/// Who comes after the start of such a round only watches.
struct HandedOverBetweenRounds : HandedOver {};
TEST_P(HandedOverBetweenRounds, WaitsForAll) {
    Describe(GetParam());
    GoOnHere(HandOverAfter([&] {
        Step(20);
        // In this game type the handover has to wait for a pause, for up to another minute. The
        // other types are handed over after the 20 seconds, whatever their round is doing.
        for (int i = 0; i < 60 && GetGameType() == kGameTypeLightTeamMatch && g_pRoundMgr->m_bRoundStarted; ++i)
            Step(1);
    }));
    const std::unique_ptr<host::MadeUpPlayer> last = HoldLastBack();
    // All but one have had time to come by now, and the round must still wait for him.
    Step(9);
    EXPECT_FALSE(g_pRoundMgr->m_bRoundStarted);
    ASSERT_TRUE(last->Enter());
    Step(1);
    EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted);
    last->Leave();
}
INSTANTIATE_TEST_SUITE_P(Matches, HandedOverBetweenRounds,
                         testing::Values("front", "light-team-match", "spy", "captains", "kings"),
                         HandedOver::NameOfSample);

/// Those whose rule ends them by itself. It may do so while the players are still on their way to the other server.
struct EndedMeanwhile : HandedOver {};
TEST_P(EndedMeanwhile, IsReportedThereAlone) {
    Describe(GetParam());
    Shorten();
    StartServer(0);
    OrderDescribed();
    // Stops in the short time when the result is fixed but not yet reported, which is when the
    // handover is tried.
    for (int i = 0; i < 1500 && !IsDecided() && reports.empty(); ++i) Step(1);
    ASSERT_TRUE(reports.empty() && IsDecided());
    HandOver();
    ForgetMessages();
    // Long enough for the old server's rule to run to its own end, although the match has been
    // given away.
    Step(40);
    match->End();
    // One more frame after the end lets the server send its report, which is then heard.
    engine.RunFrame(kFrame);
    HearServerApp();
    ASSERT_EQ(reports.size(), 1u);
    // A report still comes, but with a user number of zero in every slot, so that nobody's result
    // is counted on both servers.
    EXPECT_EQ(reports[0].m_nUserNumber, PerSlot<std::int32_t>{}) << "it is about nobody";
    EXPECT_FALSE(g_pRoundMgr->m_pGameEndReport) << "the clients believe that it is over";
}
INSTANTIATE_TEST_SUITE_P(Matches, EndedMeanwhile, testing::Values("spy", "infection", "front"));

}  // namespace
