// Matches from the order to the report, with people who join late, leave, vanish or are thrown out, and with one who
// attacks the server.
#include "character/character_mgr.h"
#include "cheat/game_option.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/round.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "tests/match/match_player.h"
#include "tests/support/hostile_messages.h"

namespace {

// Plays matches of many game types from start to end and checks the story, the scores and who is
// still inside. Begin orders a match, Run and RunFrame move its time, players and the server
// application disturb it, and RunToEnd finishes it. Moved and Attacked build on EveryKind, so they
// are run once for each Kind as well, while WholeMatch holds tests of chosen kinds. The story, the
// room's description and the global managers outlive a match, so tests that play several clear the
// story where they count or compare its lines.
struct EveryKind : MatchPlayer, testing::WithParamInterface<MatchPlayer::Kind> {};

TEST_P(EveryKind, IsPlayedToItsEnd) {
    Begin(GetParam());
    EXPECT_TRUE(RunToEnd(400)) << LastLines(story);
    EXPECT_TRUE(match->WentWell()) << LastLines(story);
    EXPECT_TRUE(WasAnybodyHit()) << LastLines(story);
    // The space behind the id keeps it from matching a longer id that begins alike.
    for (const auto& [slot, user] : description.room.users)
        EXPECT_TRUE(WasTold("  " + user.id + " ")) << "is missing in the results";
}

// Each entry becomes a test of its own, and what it doesn't name keeps the default of Kind. Types
// that can be won by kills or by time are listed once for each.
constexpr MatchPlayer::Kind kKinds[] = {
    {.gameType = kGameTypeTeamMatch},
    {.gameType = kGameTypeTeamMatch, .mapKind = kMapKindGrenadeAndKnife},
    {.gameType = kGameTypeTeamMatch, .mapKind = kMapKindNeckAttack},
    {.gameType = kGameTypeTeamMatch, .mapKind = kMapKindRocketAndKnife},
    {.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 10},
    {.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 1},
    {.gameType = kGameTypeTeamDeathMatch, .mapKind = kMapKindNoDeathTime, .winType = kWinByTime, .goal = 2},
    {.gameType = kGameTypeGhostMatch},
    {.gameType = kGameTypeDeathMatch, .winType = kWinByKills, .goal = 5},
    {.gameType = kGameTypeDeathMatch, .winType = kWinByTime, .goal = 1},
    {.gameType = kGameTypeLimitedWeapons},
    {.gameType = kGameTypeOneWay},
    {.gameType = kGameTypeMoneyMatch},
    {.gameType = kGameTypeGhostElimination},
    {.gameType = kGameTypeNano},
    {.gameType = kGameTypeNano3},
    {.gameType = kGameTypeZeda4Expansion},
    {.gameType = kGameTypeZeda4},
    {.gameType = kGameTypeLightTeamMatch},
    {.gameType = kGameTypeSpy},
    {.gameType = kGameTypeCaptainMatch},
};
INSTANTIATE_TEST_SUITE_P(Matches, EveryKind, testing::ValuesIn(kKinds), EveryKind::NameOf);

class WholeMatch : public MatchPlayer {};

TEST_F(WholeMatch, GoesOnWhoeverComesAndGoes) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 2}, 10);
    Run(20);
    ASSERT_TRUE(WasTold("Round 1 begins"));

    Player(0).Leave();
    Run(5);
    EXPECT_TRUE(Player(0).Enter()) << "he may come back";
    engine.LeaveWorld(Player(1).Client());  // his game has ended, his line hasn't
    Run(5);
    // The order names a user by his number, which is looked up in the room by the player's slot.
    engine.ReceiveFromServerApp(host::OrderKick(description.room.users.at(Player(2).Who().slot).number));
    Run(5);
    EXPECT_TRUE(WasTold(Player(2).Who().name + " was thrown out"));

    const HCLIENT client = JoinLate();
    Run(5);
    // The late one goes without a Leave: his client is simply removed.
    engine.RemoveClient(client);

    EXPECT_TRUE(RunToEnd(200)) << LastLines(story);
    // Player 0 has come back and the others here were never touched. Players 1 and 2 are gone and
    // aren't asked for.
    for (const std::size_t stayed : {0, 3, 4, 9}) EXPECT_TRUE(Player(stayed).IsInside()) << stayed;
}

TEST_F(WholeMatch, PeopleVoteOneOut) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 2});
    Run(10);
    host::MadeUpPlayer& target = Player(2);
    // The number is 100 plus the slot, so 102 for a target in slot 2.
    GAMEPROTO_CS_FORCELEAVE_REQUEST request{.m_nTargetUserNumber = 100 + target.Who().slot};
    request.m_Target = target.Who().name;
    Player(0).Say(MSG_CS_FORCELEAVE_REQUEST, request);
    // Player 0 has made the request and player 2 is its target, so the other six of the eight
    // agree.
    for (const std::size_t voter : {1, 3, 4, 5, 6, 7})
        Player(voter).Say(MSG_CS_FORCELEAVE_POLLSELECT, GAMEPROTO_CS_FORCELEAVE_POLLSELECT{.m_bAgrees = true});
    Run(20);
    EXPECT_TRUE(WasTold(target.Who().name + " was thrown out")) << LastLines(story);
    // Exactly one of eight is gone, so the vote has hit nobody else.
    EXPECT_EQ(std::ranges::count_if(match->Ground().players, [](const auto& player) { return player->IsInside(); }), 7);
}

TEST_F(WholeMatch, FollowsTenOthersInOneProcess) {
    const Kind kind{.gameType = kGameTypeTeamMatch};
    Begin(kind, 4);
    std::size_t weapons = 0;
    for (int played = 0; played < 10; ++played) {
        SCOPED_TRACE(played);
        ASSERT_TRUE(RunToEnd(200)) << LastLines(story);
        EXPECT_TRUE(match->WentWell());
        match->End();
        // The size is taken after the first match, so what that one adds isn't held against the
        // later ones. With 100 weapons then, one more left by each match would reach 105 in the
        // sixth and fail.
        if (played == 0) weapons = static_cast<std::size_t>(GetWeaponTableSize());
        EXPECT_LE(GetWeaponTableSize(), weapons + 4) << "each match leaves weapons behind";
        story.clear();
        Order(kind, 4);
    }
}

struct Moved : EveryKind {
    auto CountTold(std::string_view part) const {
        // Counts lines, not finds: a line that holds the part twice adds one.
        return std::ranges::count_if(story, [=](const std::string& line) { return line.find(part) != line.npos; });
    }
};

/// To another server, where everybody goes on with what he had.
TEST_P(Moved, GoesOnWhereItWas) {
    Begin(GetParam());
    Run(40);
    // The state is taken while the match still runs, before End and EndWorld do away with it.
    GAMEPROTO_SC_GAME_RUNNING_INFO state = HandOver();
    // This refers into state, which therefore has to keep its values until the last comparison
    // below.
    const RoomExtInfo& before = state.m_Match;
    match->End();
    engine.EndWorld();
    ForgetMessages();
    // From here on the story holds only what happens after the move, which the counts of deaths
    // and rounds below rely on.
    story.clear();
    Order(GetParam(), 8);
    Resume(state);

    for (int frame = 0; frame < 60 && !Player(0).IsAlive(); ++frame) RunFrame();
    // Only somebody alive in a running round has a place and health to go on with. Kinds that
    // begin the round anew put him elsewhere, so they are left out.
    if (const ResumeRecord& first = before.tSlot[0];
        first.nHealth > 0 && before.bRoundInProgress && !HasTrait(GetParam().gameType, kBeginsRoundAnew)) {
        CCharacter& character = *g_pCharacterMgr->GetCharacter(0);
        // He may have been hit and have walked a little in the frames since, hence no exact
        // comparison.
        EXPECT_LE(character.m_nHealth, first.nHealth);
        EXPECT_LT(vectors::Length(character.GetPosition() - first.position), 10);
    }
    EXPECT_TRUE(RunToEnd(400)) << LastLines(story);
    EXPECT_TRUE(match->WentWell()) << LastLines(story);
    for (const auto& [slot, user] : description.room.users) {
        // Deaths since the move, by somebody's hand or otherwise. With 3 handed over and 2 told
        // since, the score must be 5.
        const auto died = CountTold(" kills " + user.id + " ") + CountTold(user.id + " dies");
        EXPECT_EQ(g_pCharacterMgr->GetCharacter(slot)->m_tScore[kScoreDeaths], before.tSlot[slot].anScore[1] + died)
            << user.id;
    }
    const auto& teams = g_pRoundMgr->m_TeamTable;
    if (GetParam().gameType == kGameTypeTeamMatch) {
        // Each round told as won since the move adds one to what was handed over: 1 and 2 before
        // and one more make 4.
        EXPECT_EQ(teams.GetRoundWins(0) + teams.GetRoundWins(1),
                  before.tTeam[0].nRoundWins + before.tTeam[1].nRoundWins + CountTold("has won the round"));
    }
}
// Forty seconds are played before the move, and the match has to go on after it, so the goals and
// rounds must not be reached too early.
constexpr MatchPlayer::Kind kMovedKinds[] = {
    {.gameType = kGameTypeTeamMatch, .rounds = 4},
    {.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 20},
    {.gameType = kGameTypeDeathMatch, .winType = kWinByTime, .goal = 1},
    {.gameType = kGameTypeLightTeamMatch, .rounds = 4},
    {.gameType = kGameTypeSpy, .rounds = 3},
    {.gameType = kGameTypeCaptainMatch, .rounds = 2},
    {.gameType = kGameTypeVazu6, .rounds = 2},
};
INSTANTIATE_TEST_SUITE_P(Matches, Moved, testing::ValuesIn(kMovedKinds), EveryKind::NameOf);

TEST_F(WholeMatch, TrustsHonestPlayersWhateverItChecks) {
    // The strict options lie in the folder before the first match begins. An earlier run may have
    // left a file there, and without overwrite_existing the copy would throw.
    std::filesystem::create_directories(folder);
    std::filesystem::copy_file("sample/strict/GameOption.ini", folder / "GameOption.ini",
                               std::filesystem::copy_options::overwrite_existing);
    for (const Kind& kind : {Kind{.gameType = kGameTypeTeamDeathMatch, .winType = kWinByTime, .goal = 2},
                             Kind{.gameType = kGameTypeTeamMatch}, Kind{.gameType = kGameTypeLightTeamMatch},
                             Kind{.gameType = kGameTypeSpy}, Kind{.gameType = kGameTypeCaptainMatch}}) {
        Begin(kind, 16);
        EXPECT_TRUE(RunToEnd(200));
        EXPECT_TRUE(match->WentWell()) << LastLines(story);
        match->End();
    }
    const auto isReport = [](const std::string& line) { return line.starts_with("!hack"); };
    // The text behind << is evaluated only on failure, when there is a report to show. Otherwise
    // find_if would give the end, which must not be dereferenced.
    EXPECT_EQ(std::ranges::count_if(log, isReport), 0) << *std::ranges::find_if(log, isReport);

    WriteFile("GameOption.ini", "[Common]\nversion=1\n");  // the tests after this one want no checks
    // The options are shared by the whole process, so writing the file isn't enough: they have to
    // be read again. The checks above are EXPECTs, which don't leave the test, so a failed one
    // doesn't keep this from being reached.
    EXPECT_TRUE(CGameOption::GetInstance().Load());
}

// ---- An attacker

std::vector<MatchPlayer::Kind> AllKinds() {
    std::vector<MatchPlayer::Kind> kinds = {{.gameType = kGameTypeTeamMatch, .mapKind = kMapKindSoccer},
                                            {.gameType = kGameTypeAI, .mapKind = kMapKindRacing},
                                            {.gameType = kGameTypeZeda4Expansion, .rounds = 5, .expansion = true}};
    // Takes every number between the two types, so a type added between them is tested without a
    // change here.
    for (int gameType = kGameTypeTeamMatch; gameType <= kGameTypeWeaponMaster; ++gameType)
        kinds.push_back({.gameType = gameType, .goal = 5, .rounds = 5});
    return kinds;
}

struct Attacked : EveryKind {
    void Attack(const host::MadeUpPlayer& attacker, HostileMessages& messages) {
        // Up to three messages a frame. His state is asked before each, since the last one may
        // have got him thrown out.
        for (int i = 0; i < 3 && attacker.IsInside() && !attacker.WasThrownOut(); ++i)
            engine.ReceiveFromClient(attacker.Client(), messages.Next(GetKnowledge(kAttacker)));
    }
    int CountKillsOfHonestPlayers() const {
        int kills = 0;
        for (const auto& player : match->Ground().players)
            if (player.get() != &Player(kAttacker))
                kills += g_pCharacterMgr->GetCharacter(player->Who().slot)->m_tScore[kScoreKills];
        return kills;
    }
    /// With these settings no monsters come, and mutants in kGameTypeVazu6 infect before anybody kills.
    static bool HasEnemies() { return !IsAIGameType(GetParam().gameType) && GetParam().gameType != kGameTypeVazu6; }
    /// Two at a time, and the others wait.
    static bool IsDuel() { return GetParam().gameType == kGameTypeCaptainMatch; }
    /// The first mutants take their time, and so do duels; and the front of kGameTypeWave is a long walk.
    static float GetTimeUntilKills() {
        const int gameType = GetParam().gameType;
        // The first case that fits decides: 60 seconds for the wave, 40 for transformations and
        // duels, 20 for the rest.
        return gameType == kGameTypeWave ? 60 : IsTransformationGameType(gameType) || IsDuel() ? 40 : 20;
    }
    /// For one person, who ends it when he likes.
    static bool IsTraining() { return IsOneOf(GetParam().gameType, kGameTypeTutorial, kGameTypeWeaponTraining); }
    // Used as the index of the player and in Tell as his slot too. The kinds with a spectator
    // below also name 7, so these have to change together.
    static constexpr std::size_t kAttacker = 7;
};

/// He may shoot and throw like everybody. But nobody else is thrown out, and the others live, hit and score.
TEST_P(Attacked, HonestPlayersStayAndPlay) {
    Begin(GetParam(), 16);
    HostileMessages messages(Seed());
    host::MadeUpPlayer& attacker = Player(kAttacker);
    std::array<bool, kMaxPlayers> hasLived{};
    const float seconds = GetTimeUntilKills();
    for (float time = 0; time < seconds; time += kFrame) {
        RunFrame();
        // Gathered over all frames, because somebody who has lived may be dead when the time is
        // up.
        for (std::size_t i = 0; i < kMaxPlayers; ++i) hasLived[i] |= Player(i).IsAlive();
        // Once thrown out he comes back and goes on, though not in the first three seconds.
        // Whether he is let in isn't checked.
        if (!attacker.IsInside() && time > 3) attacker.Enter();
        Attack(attacker, messages);
    }
    for (std::size_t i = 0; i < 16; ++i) {
        if (i == kAttacker) continue;
        EXPECT_TRUE(Player(i).IsInside() && !Player(i).WasThrownOut()) << Player(i).Who().name;
        EXPECT_TRUE(hasLived[i] || IsTraining() || IsDuel()) << Player(i).Who().name;
    }
    // Whoever is there to be killed, the honest ones must have got at least one kill between them.
    if (HasEnemies() && !IsTraining()) EXPECT_GT(CountKillsOfHonestPlayers(), 0);
}
INSTANTIATE_TEST_SUITE_P(Matches, Attacked, testing::ValuesIn(AllKinds()), EveryKind::NameOf);

/// Somebody who only watches, or has died for good.
struct AttackedFromOutside : Attacked {
    /// What is told of 40 seconds, with an attacker or with a silent client in his place.
    std::vector<std::string> Tell(bool attacks) {
        // Both runs have to begin alike, so the clock, the sent messages and the story of the run
        // before are reset.
        engine.clock = {};
        engine.sent.Clear();
        story.clear();
        Begin(GetParam(), 16);
        HostileMessages messages(Seed());
        const host::MadeUpPlayer& attacker = Player(kAttacker);
        // A spectator is never alive and counts as having played from the start. Anybody else must
        // have been seen alive once, or the time before his first spawn would pass for death.
        bool hasPlayed = GetParam().spectator >= 0;
        for (std::uint32_t frame = 0; frame < 40 * 60; ++frame) {
            RunFrame();
            hasPlayed |= attacker.IsAlive();
            // While he lives his messages may rightly change the match, so he sends them only when
            // he doesn't.
            if (attacks && hasPlayed && !attacker.IsAlive()) Attack(attacker, messages);
            // The cast gives null if there is no character or one of another class, and then there
            // is no timer to hold.
            if (auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(kAttacker)))
                player->m_fKickTimer = 0;  // he could leave, which changes the match by right
            SRand(frame);                  // however often he has made the server draw
            // This comes after the messages, so the next frame draws the same numbers in both
            // runs: frame 6 starts from seed 5.
            SeedRandom(frame);
        }
        match->End();
        return story;
    }
};

TEST_P(AttackedFromOutside, TheMatchGoesAsIfHeWereSilent) {
    const std::vector<std::string> expected = Tell(false);
    // Both stories must agree in every line and in their order.
    EXPECT_EQ(Tell(true), expected);
    // Two empty stories would be equal as well.
    EXPECT_GT(expected.size(), 30u) << "too little has happened";
}
INSTANTIATE_TEST_SUITE_P(Matches, AttackedFromOutside,
                         testing::Values(MatchPlayer::Kind{.gameType = kGameTypeTeamMatch, .rounds = 1},
                                         MatchPlayer::Kind{.gameType = kGameTypeTeamMatch, .spectator = 7},
                                         MatchPlayer::Kind{.gameType = kGameTypeTeamDeathMatch, .spectator = 7},
                                         MatchPlayer::Kind{.gameType = kGameTypeGhostMatch, .spectator = 7},
                                         MatchPlayer::Kind{.gameType = kGameTypeKings},
                                         MatchPlayer::Kind{.gameType = kGameTypeKings, .spectator = 7}));

}  // namespace
