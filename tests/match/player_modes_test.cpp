// Modes among players, with several matches in one process, people who come and go, a hostile one, and data that lacks
// something.
#include "character/character_mgr.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "host/mode_play.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/movement.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "tests/match/match_player.h"
#include "tests/support/allocations.h"
#include "tests/support/hostile_messages.h"

namespace {

// Sixteen made-up players fight matches of many game types, and the tests read the outcome from
// the story, the log and the characters. PlayerModes plays each entry of kKinds three ways:
// several matches in a row, with people coming and going, and with allocations counted. Incomplete
// takes a table or a file away first and expects one line about it and a match that still ends. A
// match is begun by Begin or Order and then moved on frame by frame; what a test changes in the
// data has to be in place before that.
struct PlayerModes : MatchPlayer, testing::WithParamInterface<MatchPlayer::Kind> {};

/// Whatever the ones before have left, with and without loading the world anew.
TEST_P(PlayerModes, ALaterMatchGoesLikeTheFirst) {
    std::vector<std::string> first;
    // Rounds 0 and 3 start a new server. Round 1 goes on with the old one and its loaded world,
    // round 2 with the old one but a world loaded anew.
    for (int played = 0; played < 4; ++played) {
        SCOPED_TRACE(played);
        const bool isNewServer = played % 3 == 0;
        if (isNewServer) {
            engine.clock = {};
            StartServer(GetParam().gameType);
        }
        description.mapOptions.loadWorld = played % 3 != 1;
        story.clear();
        Order(GetParam(), 16);
        for (std::uint32_t frame = 0; frame < 900 * 60 && !match->IsOver(); ++frame) {
            // Seeded from the frame alone, so a frame draws the same numbers in each round,
            // however many were drawn in the rounds before.
            SRand(frame);
            SeedRandom(frame);
            RunFrame();
        }
        ASSERT_TRUE(match->IsOver()) << LastLines(story);
        EXPECT_TRUE(match->WentWell()) << LastLines(story);
        EXPECT_TRUE(WasAnybodyHit()) << LastLines(story);
        match->End();
        engine.RunFrame(kFrame);
        ForgetMessages();  // the next one's players would look for what lay in this one
        if (first.empty()) first = story;
        // Round 0 is compared with itself; the real comparison is round 3, after two other matches
        // in the same process. Rounds 1 and 2 start from a used server and clock, so they need
        // only end well.
        if (isNewServer) ExpectSameStory(story, first);
    }
}

/// One of them is hostile. Nobody else is thrown out, and there is one report.
TEST_P(PlayerModes, EndOnceWhoeverComesAndGoes) {
    Begin(GetParam(), 16);
    std::mt19937 random(Seed());
    HostileMessages messages(Seed());
    constexpr std::size_t kAttacker = 7;
    float next = 5;
    for (float time = 0; time < 1500 && !match->IsOver(); time += kFrame) {
        RunFrame();
        if (const host::MadeUpPlayer& attacker = Player(kAttacker); attacker.IsInside() && !attacker.WasThrownOut())
            Send(attacker.Client(), messages.Next(GetKnowledge(attacker.Slot())));
        if (time < next) continue;
        // The pause is 0 to 3.98 seconds, stretched as the match goes on: at 300 seconds the
        // factor is 6, which makes it 23.88 at most. So the coming and going is thick at first and
        // thins out later.
        next = time + static_cast<float>(random() % 200) / 50 * (1 + time / 60);
        host::MadeUpPlayer& player = Player(random() % 16);
        EXPECT_TRUE(&player == &Player(kAttacker) || !player.WasThrownOut());
        // Whoever is outside comes back for certain, while whoever is inside leaves only half the
        // time, so the match doesn't run empty.
        if (!player.IsInside())
            EXPECT_TRUE(player.Enter());
        else if (random() % 2 == 0)
            player.Leave();
    }
    EXPECT_TRUE(match->IsOver()) << LastLines(story);
    // Ten seconds beyond the end, in which a second report would show up and spoil the count
    // below.
    Run(10);
    const auto isReport = [](const std::string& line) { return line.starts_with("The match is over"); };
    EXPECT_EQ(std::ranges::count_if(story, isReport), 1) << LastLines(story);
}

TEST_P(PlayerModes, TakeNoMemoryForMovesAndShots) {
    Begin(GetParam(), 16);
    int hits = 0, taken[2] = {};
    for (int frame = 0; frame < 70 * 60 && !match->IsOver(); ++frame) {
        RunFrame();
        if (frame % 6 != 0 || !match->Ground().isRoundRunning) continue;
        // Off while allocations are counted, and on again at the end of the same turn. The
        // `continue` further down belongs to the inner loop and can't skip that; one added to the
        // outer loop could.
        engine.sent.isOn = false;
        // Each of the sixteen gets his turn: frame 6 gives player 1, frame 90 player 15, and frame
        // 96 player 0 again.
        host::MadeUpPlayer& shooter = Player(static_cast<std::size_t>(frame / 6 % 16));
        auto* const character = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacter(shooter.Slot()));
        for (const auto& target : match->Ground().players) {
            CCharacter* const other = g_pCharacterMgr->GetCharacter(target->Slot());
            // Looks for the first living enemy. With at least 10 health he ordinarily survives the
            // one point of damage, so the shot is measured and not a death.
            if (!shooter.IsAlive() || !target->IsAlive() || !character || !character->m_pWeapon || !other ||
                other->m_nHealth < 10 || !match->Ground().mode->AreEnemies(shooter, *target))
                continue;
            const GAMEPROTO_CS_VELANDROT move{
                .m_bHasVelocity = true, .m_vVelocity = {300, 0, 0}, .m_vPosition = character->GetPosition()};
            taken[0] += CountAllocations([&] { shooter.Say(MSG_CS_VELANDROT, move); });
            GAMEPROTO_CS_CLIENTFIRE fire{.m_nWeaponId = character->m_pWeapon->m_nWeaponId};
            fire.m_nBulletCount = 1;
            fire.m_vDirection = {1, 0, 0};
            fire.m_vPosition = character->GetPosition();
            fire.m_Bullets[0].m_nHitCount = 1;
            fire.m_Bullets[0].m_Hits[0] = {
                .m_vPoint = other->GetPosition(), .m_hObject = other->m_hObject, .m_nDamage = 1, .m_nHitNode = 4};
            const int health = other->m_nHealth;
            // Who becomes a mutant by it, or a stronger one, is equipped anew; and big heads kill with one blow.
            const auto form = [&] { return std::tuple(character->m_nHealth, other->m_bNano, other->m_bAlive); };
            const auto before = form();
            // The allocations count only if `form` is the same afterwards. The target's own health
            // isn't part of it, so a plain hit from 100 to 99 still counts, while a death or a
            // change into a mutant is left out.
            const int needed = CountAllocations([&] { shooter.Say(MSG_CS_CLIENTFIRE, fire); });
            if (form() == before) taken[1] += needed;
            hits += other->m_nHealth < health;
            break;
        }
        engine.sent.isOn = true;
    }
    // Without this the test would also pass if the server ignored the shots, since those take no
    // memory either.
    EXPECT_GT(hits, 5);
    EXPECT_EQ(taken[0], 0) << "moves";
    EXPECT_EQ(taken[1], 0) << "shots, of which hit " << hits;
}

constexpr MatchPlayer::Kind kKinds[] = {
    {.gameType = kGameTypeZeda4Expansion, .rounds = 2, .expansion = true},
    {.gameType = kGameTypeVazu6, .rounds = 2},
    {.gameType = kGameTypeLightTeamMatch, .rounds = 2},
    {.gameType = kGameTypeLightTeamMatch, .rounds = 2, .wireBomb = true},
    {.gameType = kGameTypeSpy, .rounds = 2},
    {.gameType = kGameTypeCaptainMatch, .rounds = 2},
    {.gameType = kGameTypeKings},
    {.gameType = kGameTypeBigHead, .winType = kWinByTime, .goal = 1},
    {.gameType = kGameTypeWeaponMaster, .winType = kWinByTime, .goal = 2},
    {.gameType = kGameTypeSheep, .winType = kWinByTime, .goal = 5},
    {.gameType = kGameTypeCoin, .winType = kWinByTime, .goal = 2},
    {.gameType = kGameTypeTeamDeathMatch, .mapKind = kMapKindNeckAttack, .winType = kWinByKills, .goal = 30},
    {.gameType = kGameTypeTeamDeathMatch, .mapKind = kMapKindGrenadeAndKnife, .winType = kWinByKills, .goal = 30},
    {.gameType = kGameTypeTagging, .rounds = 2},
    {.gameType = kGameTypeEscapeTeamMatch, .rounds = 2},
    {.gameType = kGameTypeGhostElimination, .winType = 11, .rounds = 2},
    {.gameType = kGameTypeGhostInjection, .winType = 11, .rounds = 2},
};
// GoogleTest wants a different name for each parameter, so NameOf has to tell apart entries that
// share a game type and differ only in wireBomb or mapKind.
INSTANTIATE_TEST_SUITE_P(Matches, PlayerModes, testing::ValuesIn(kKinds), PlayerModes::NameOf);

// A match and the one thing it has to do without: either `table` is replaced by `rows`, or
// `emptyFile` is emptied. The unused half stays 0 or an empty string, which the test takes as
// nothing to do.
struct Lack {
    MatchPlayer::Kind kind;
    int table;  ///< has these rows, or 0
    const char* rows;
    const char* emptyFile;
    const char* told;
};
struct Incomplete : MatchPlayer, testing::WithParamInterface<Lack> {};

/// One line names what is missing, and the rest is played.
TEST_P(Incomplete, ComeToTheirEnd) {
    const auto& [kind, table, rows, emptyFile, told] = GetParam();
    // Both changes come before Begin, so that the match already starts with the gap.
    if (table != 0) engine.SetTable(table, host::ParseHostTable(rows, "test"));
    if (*emptyFile) WriteFile(emptyFile, "");
    Begin(kind, 16);
    EXPECT_TRUE(RunToEnd(600)) << LastLines(story);
    EXPECT_EQ(CountLogged(told), 1) << LastLines(log);
}
constexpr MatchPlayer::Kind kParasites{.gameType = kGameTypeZeda4Expansion, .expansion = true};
// In the first entry the only row of table 43 covers 1 to 14 players, but 16 take part, so the
// line has to name 15 and 16. Rows that consist of a heading alone leave a table without content,
// and for tables 75 and 81 the server is expected to call that missing.
constexpr Lack kLacks[] = {
    {kParasites, 43, "min_players:i max_players:i nanos:i heroes:i\n1 14 1 0\n", "",
     "Host table 43 has no row for 15, 16 players"},
    {kParasites, 0, "", "rez/butes/ZEDA4_DSTARTPOINT_Arena.ltc",
     "The map has no start for player 0 in game type 14. Players start anywhere."},
    {{.gameType = kGameTypeVazu6}, 75, "players:i\n", "", "Host table 75 is missing, which the match needs"},
    {{.gameType = kGameTypeLightTeamMatch},
     81,
     "round_time:f\n",
     "",
     "Host table 81 is missing, which the match needs"},
    {{.gameType = kGameTypeSpy}, 0, "", "rez/butes/Spy_StartPoint_Arena.ltc", "Could not find Startpoint 0"},
    {{.gameType = kGameTypeCaptainMatch},
     0,
     "",
     "Script/CaptainMatch/CaptainMatchRule.nut.enc",
     "The scripts lack CaptainMatchPlayTime, CaptainMatchFirstBattleListShowTime, "
     "CaptainMatchNormalBattleListShowTime, CaptainMatchTagResultShowTime, CaptainMatchNormalResultShowTime, "
     "CaptainMatchTeamTagCount, CaptainMatchTagAcceptTime"},
    {{.gameType = kGameTypeSpy},
     0,
     "",
     "Script/Mode/Spy/SpyRule.nut.enc",
     "The scripts lack RoundPlayTime, RoundWaitTime, SendStatsWaitTime, SpyActivityWaitTime, BombWeaponIndex"},
    {{.gameType = kGameTypeTagging},
     0,
     "",
     "Script/Mode/TM2/TM2.nut.enc",
     "The scripts lack GroggyTime, GroggyPV, TagHP, TagTime, TagDist"},
    {{.gameType = kGameTypeEscapeTeamMatch, .rounds = 3},
     22,
     "id:i\n",
     "",
     "No VIP can be made: host table 22 has no row 59"},
    {{.gameType = kGameTypeEscapeTeamMatch},
     0,
     "",
     "Script_Host/Mode/EscapeTeamMatch/EscapeTeamMatchRule.nut.enc",
     "The scripts lack AIVipCharacterType, AIVipWeaponButeIndex, BlackListEscaepUsersMax, StartMatchRoundPlayTime, "
     "BlackListEscapeLimitTime, BlackListEscapeRemainTime, BlackListEscapeIntervalTime"},
    {{.gameType = kGameTypeBigHead, .winType = kWinByTime, .goal = 1},
     0,
     "",
     "Script/Mode/BigHead/BigHead.nut.enc",
     "The scripts lack BHMODE_BIGHEAD_DAMAGE, BHMODE_BIGHEAD_KNIFEDAMAGE, BHMODE_BIGHEAD_SPEED, BHMODE_SHOWTIME_POINT, "
     "BHMODE_SHOWTIME, BHMODE_WEAPONINDEX, BHMODE_BONUS_KNIFE, BHMODE_BONUS_GRANADE, BHMODE_BONUS_HEADSHOT, "
     "BHMODE_BONUS_BIGHEADKILL, BHMODE_BONUS_WALLSHOT, BHMODE_POINT_LV1, BHMODE_POINT_LV2, BHMODE_POINT_LV3, "
     "BHMODE_POINT_LV4, BHMODE_POINT_LV5"},
    {{.gameType = kGameTypeWeaponMaster, .winType = kWinByTime, .goal = 1},
     0,
     "",
     "Script_Host/Mode/WeaponMaster/WeaponMaster_Level.nut.enc",
     "The scripts lack WeaponMaster_Max_Level, WeaponMaster_KillPoint"},
    {{.gameType = kGameTypeWeaponMaster, .winType = kWinByTime, .goal = 1},
     0,
     "",
     "Script_Host/Mode/WeaponMaster/WeaponMaster_Weapon.nut.enc",
     "The scripts lack GetWeaponMaster_WeaponData"},
    {{.gameType = kGameTypeSheep, .winType = 13},
     0,
     "",
     "Script/Mode/Sheep/SheepBaseData.nut.enc",
     "The scripts lack SheepMode_RoundTimeScoreMode"},
    {{.gameType = kGameTypeCoin, .winType = kWinByTime, .goal = 1},
     0,
     "",
     "rez/butes/Sheep_StartPoint_Meadow.ltc",
     "The map has no start for player 0 in game type 33. Players start anywhere."},
};
// No naming function is given, so GoogleTest numbers these by position, and an entry put in the
// middle renames those behind it.
INSTANTIATE_TEST_SUITE_P(Matches, Incomplete, testing::ValuesIn(kLacks));

}  // namespace
