// The report is read here as the server application reads it: by the places of its bytes.

#include "protocol/game_end.h"
#include "data/host_tables.h"
#include "player/player_obj.h"
#include "rules/rewards.h"
#include "tests/support/fighters.h"
#include "tests/support/reports.h"

#include <cstring>

namespace {

// In bytes. Behind the leading byte of the notice this makes 8 + 24056 * 8 = 192456 bits.
constexpr std::size_t kReportSize = 24056;

// Starts as zeros, which is what a test expects of a place it doesn't fill. Offsets aren't
// checked, so offset and size together must stay within kReportSize.
struct ReportBytes : std::vector<std::uint8_t> {
    ReportBytes() : std::vector<std::uint8_t>(kReportSize) {}

    template <class T>
    T Get(std::size_t offset) const {
        // Copied out instead of cast, since the bytes needn't be aligned for T.
        T value;
        std::memcpy(&value, data() + offset, sizeof value);
        return value;
    }
    // Takes the low bytes of the value, which come first on a little-endian machine. It can't
    // write more than 8 bytes, the size of the value.
    void Put(std::size_t offset, std::size_t bytes, std::int64_t value) { std::memcpy(data() + offset, &value, bytes); }
    // Writes no terminating zero: shorter texts rely on the zeros already there, and the 11
    // characters of "FULLCODE-01" fill their place completely.
    void Put(std::size_t offset, std::string_view text) { std::memcpy(data() + offset, text.data(), text.size()); }
};

class GameEnd : public FightFixture {
protected:
    /// A match of a team against another, which the first has won by 3 to 1.
    void StartTeams(int gameType) {
        // Must come first, because the lines below replace the room's data and the match state for
        // the test.
        StartFight(gameType);
        *GetRoomInfo() = {.nGameType = gameType};
        g_pRoundMgr->m_bGameEnded = false;
        g_pRoundMgr->m_nGameWinner = 0;
        g_pRoundMgr->m_TeamTable.m_Teams[0] = {.m_nPlayers = 1, .m_nRoundWins = 3};
        g_pRoundMgr->m_TeamTable.m_Teams[1] = {.m_nPlayers = 1, .m_nRoundWins = 1};
        // Drops what the start has sent, so that only messages of the end are counted.
        ForgetMessages();
    }

    // Returns the match reports sent since messages were last forgotten, and then forgets all
    // messages, also those to clients. What a client has heard must therefore be looked up before
    // this is called.
    std::vector<ReportBytes> TakeReports() {
        std::vector<ReportBytes> reports;
        for (const SentMessage& message : engine.sent.messages) {
            if (!IsNotice(message, AppNotice::MatchReport)) continue;
            MessageReader reader = message.Reader();
            // Skips the byte in front of the report, so that offsets count from the report itself.
            reader.ReadBits(8);
            EXPECT_EQ(message.bitCount, 8 + kReportSize * 8);
            reader.ReadRaw(reports.emplace_back().data(), kReportSize * 8);
        }
        ForgetMessages();
        return reports;
    }
    // Expects exactly one report. Without any it returns zeros, so the caller's reads stay within
    // bounds while the test fails on the count.
    ReportBytes End() {
        g_pRoundMgr->OnGameEnd();
        const std::vector<ReportBytes> reports = TakeReports();
        EXPECT_EQ(reports.size(), 1u);
        return reports.empty() ? ReportBytes{} : reports[0];
    }
};

/// A player in slot 1 with something else in each of his books.
void FillBooks(CPlayerObj& player, std::uint32_t now) {
    // The value tells its entry: 307 in the report comes from entry 7. All are above 255, so a
    // place of one byte shows that it keeps only the low part.
    for (int i = 0; i < kScoreEntries; ++i) player.m_tScore[i] = 300 + i;
    player.m_nShotCount = 8;
    player.m_nShotHitCount = 7;
    // One millisecond short of 62 seconds; the report must say 61, so the time is rounded down.
    player.m_nJoinTime = now - 61999;
    player.m_nDamageDealt = 5000;
    player.m_nFuncItemUses = 2;
    player.m_nFiveKillSurvivals = 6;
    player.m_nGhostMatchKills = 8;
    // Each entry holds its own index, so the report shows in which order the entries are taken.
    player.m_anAwardKind = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10};
    player.m_nAwardCount = 55;
    player.m_nAwardReward = 70000;
    player.m_nInventoryCount = 1;
    player.m_aInventory[0] = {.nId = 4001, .nSerial = 0x1122334455667788, .nUses = 9};

    UserInfo& user = *GetUserInfoSlot(1);
    user.szUserCharname = "Anna";
    user.szText3 = "third";
    user.nValue7 = 12345;
    user.szRewardCode = {"FULLCODE-01", "B", "C"};
    for (int bag = 0; bag < kBagCount; ++bag) user.tBag[bag].nShotCount = static_cast<std::uint32_t>(20 + bag);
    user.tWeaponKill[6][2] = {.nSerial = 0x8877665544332211, .nKills = 17};
}

// Writes what FillBooks has put into slot 1 to the places where the report must have it. An offset
// is the start of an array over the slots plus the size of one slot's part: user numbers begin at
// 700 with 4 bytes each, so that of slot 1 is at 704. It must run after the empty places are
// filled with 0xFF, since it writes over some of them.
void ExpectBooks(ReportBytes& report) {
    constexpr std::size_t s = 1;
    report.Put(55 + 14 * s, "Anna");
    report.Put(892 + 15 * s, "third");
    for (std::size_t k = 0; k < 3; ++k)
        report.Put(13276 + 11 * s + 176 * k, std::array<const char*, 3>{"FULLCODE-01", "B", "C"}[k]);
    for (std::size_t k = 0; k < 7; ++k) report.Put(1298 + 14 * s + 2 * k, 2, static_cast<std::int64_t>(20 + k));
    // Score entries 8 to 18 and 19 to 29 go to two arrays, each with 11 numbers of 2 bytes for a
    // slot, hence the 22.
    for (std::size_t k = 0; k < 11; ++k) {
        report.Put(1522 + 22 * s + 2 * k, 2, static_cast<std::int64_t>(308 + k));
        report.Put(1874 + 22 * s + 2 * k, 2, static_cast<std::int64_t>(319 + k));
    }
    // The report has its own order of awards, and entry 0 isn't among them.
    constexpr int kAwards[] = {1, 5, 2, 3, 4, 6, 8, 7, 10, 9};
    for (std::size_t k = 0; k < std::size(kAwards); ++k) report.Put(23004 + 20 * s + 2 * k, 2, kAwards[k]);
    // Each weapon takes 8 bytes, of which the two after the short number stay zero. Entries 104
    // and 105 belong to the first weapon, 106 and 107 to the next.
    for (std::size_t k = 0; k < 6; ++k) {  // the weapons' counters are halves of the score's entries
        report.Put(16732 + 48 * s + 8 * k, 2, static_cast<std::int64_t>(404 + 2 * k));
        report.Put(16732 + 48 * s + 8 * k + 4, 4, static_cast<std::int64_t>(405 + 2 * k));
    }
    // Some values are worked out: 87 is the percentage of 7 hits in 8 shots, rounded down, and 330
    // - 256 = 74 is what one byte keeps of 330. The weapon kill at [6][2] lies 240 bytes into the
    // slot's part, as (6 * 3 + 2) * 12.
    const struct {
        std::size_t offset, bytes;
        std::int64_t value;
    } fields[] = {
        {280 + 2 * s, 2, 300},
        {312 + 2 * s, 2, 301},
        {344 + 2 * s, 2, 302},
        {408 + 2 * s, 2, 307},
        {504 + s, 1, 1},
        {520 + 4 * s, 4, 61},
        {700 + 4 * s, 4, 101},
        {764 + 4 * s, 4, 305},
        {828 + 4 * s, 4, 306},
        {1132 + 4 * s, 4, 12345},
        {2226 + s, 1, 330 - 256},
        {2242 + s, 1, 331 - 256},
        {2258 + s, 1, 332 - 256},
        {2274 + 2 * s, 2, 333},
        {2306 + s, 1, 334 - 256},
        {2322 + 2 * s, 2, 335},
        {2354 + 2 * s, 2, 336},
        {2386 + 2 * s, 2, 7},
        {2418 + 2 * s, 2, 337},
        {2482 + 2 * s, 2, 87},
        {2514 + 60 * s, 2, 4001},
        {3476 + 120 * s, 4, 4001},
        {5400 + 240 * s, 8, 0x1122334455667788},
        {9240 + 120 * s, 4, 9},
        {13144 + 2 * s, 2, 370},
        {13180 + 2 * s, 2, 371},
        {13212 + 2 * s, 2, 372},
        {13244 + 2 * s, 2, 373},
        {15092 + 4 * s, 4, 343},
        {15156 + 2 * s, 2, 6},
        {15188 + 2 * s, 2, 8},
        {15228 + 4 * s, 4, 8},
        {16205 + s, 1, 2},
        {22876 + 2 * s, 2, 416},
        {22908 + 2 * s, 2, 55},
        {22940 + 4 * s, 4, 70000},
        {17994 + 252 * s + 240, 8, static_cast<std::int64_t>(0x8877665544332211)},
        {17994 + 252 * s + 248, 4, 17},
    };
    for (const auto& field : fields) report.Put(field.offset, field.bytes, field.value);
}

// Compares the whole report, so a field that moves, changes its size or is filled unexpectedly
// fails here, even if no expectation names it.
TEST_F(GameEnd, EveryByteIsWhereTheServerApplicationLooksForIt) {
    StartTeams(kGameTypeTeamMatch);
    FillBooks(Add<CPlayerObj>(1, 1), g_pServer->Milliseconds());
    GetRoomInfo()->bReadyAtOnce = true;
    CRoundMgr& match = *g_pRoundMgr;
    match.m_nGameEndReason = 1;
    match.m_anRoundEndReasons = {1, 2, 3, 4, 5, 6, 7};
    match.m_TeamTable.m_anObjective = {11, 12};
    // One byte is sent for each of these, so -1 arrives as 255.
    match.m_TeamTable.m_anTeamCounter = {-1, 4};
    match.m_nDecidingKiller = 1;
    match.m_nFirstKillState = 2;
    match.m_nFirstKiller = 1;
    match.m_nAceUser = 101;
    match.m_AIStats = {.m_nLevelWeapons = 3,
                       .m_nBiggestHit = 900,
                       .m_nBiggestHitWeapon = 33,
                       .m_anBossHealth = {1000, 2000, 3000, 40}};
    // The report has the length of the section instead of its two times: 450 - 100 = 350.
    match.m_AIStats.m_Sections[1] = {.m_nPlayers = 5, .m_nFunctionItems = 6, .m_nStart = 100, .m_nStop = 450};
    match.m_anSectionDeaths[1] = 8;

    ReportBytes expected;
    // Empty places hold -1, which is 0xFF in every byte. For 16 slots with 30 items each that is
    // 1920 bytes of ids and 3840 of serials; the 64 bytes below are 16 user numbers.
    std::fill_n(expected.begin() + 3476, 1920, 0xFF);
    std::fill_n(expected.begin() + 5400, 3840, 0xFF);
    std::fill_n(expected.begin() + 700, 64, 0xFF);
    ExpectBooks(expected);
    const struct {
        std::size_t offset, bytes;
        std::int64_t value;
    } fields[] = {
        {20, 1, 1},     {21, 1, 2},      {22, 2, 3},       {24, 2, 1},       {54, 1, 1},       {680, 4, 1},
        {684, 1, 0},    {688, 4, 3},     {692, 4, 1},      {696, 2, 11},     {698, 2, 12},     {1288, 1, 1},
        {1290, 1, 1},   {1292, 4, 2},    {1296, 1, 255},   {13176, 4, 101},  {14488, 1, 3},    {14490, 2, 900},
        {14492, 2, 33}, {14494, 1, 40},  {14496, 4, 1000}, {14500, 4, 2000}, {14504, 4, 3000}, {14524, 1, 1},
        {14525, 1, 5},  {14528, 4, 350}, {14532, 1, 8},    {14533, 1, 6},    {17992, 1, 255},  {17993, 1, 4},
    };
    for (const auto& field : fields) expected.Put(field.offset, field.bytes, field.value);
    for (std::size_t k = 0; k < 7; ++k) expected.Put(1196 + 4 * k, 4, static_cast<std::int64_t>(k + 1));

    const ReportBytes report = End();
    // Stops at the first difference, as one shifted field would make thousands of later bytes
    // differ too.
    for (std::size_t i = 0; i < kReportSize; ++i) ASSERT_EQ(report[i], expected[i]) << "byte " << i;
    // The final report uses up the shot counts of the bags.
    EXPECT_EQ(GetUserInfoSlot(1)->tBag[6].nShotCount, 0u);
}

TEST_F(GameEnd, GoesOutOnce) {
    StartTeams(kGameTypeTeamMatch);
    const HCLIENT client = Join();
    ForgetMessages();
    std::string log;
    engine.onPrint = [&](PrintLevel, std::string_view text) { log += text; };
    g_pRoundMgr->OnGameEnd();
    // The callback refers to the local log, so it must be gone before that is destroyed; it also
    // keeps the second call below out of the text.
    engine.onPrint = {};
    EXPECT_EQ(log,
              "OnGameEnd()\r\n!m_bHostExitReqSent\r\n"
              "!m_bGameEndAlreadySent && !(g_pSShell->GetAbnormalState())\r\nm_bGameEndAlreadySent Set TRUE\r\n");
    ASSERT_EQ(Heard(client, MSG_SC_GAMEEND).size(), 1u);
    EXPECT_EQ(TakeReports().size(), 1u);
    // The flag set by the first call makes this one send nothing at all, neither to clients nor to
    // the server application.
    g_pRoundMgr->OnGameEnd();
    EXPECT_EQ(engine.sent.messages.size(), 0u);
}

// The report still goes out, but the players' part is left at zero: user number 0 stands where
// slot 1 has his, and not even the -1 of an empty slot is written. Such a report doesn't set the
// flag that blocks the next one.
TEST_F(GameEnd, SaysNothingOfThePlayersWhenTheHostLeaves) {
    StartTeams(kGameTypeTeamMatch);
    Add(1, 1);
    g_pRoundMgr->m_bHostExitReqSent = true;
    const ReportBytes report = End();
    EXPECT_EQ(report.Get<std::int32_t>(700 + 4), 0);
    EXPECT_FALSE(g_pRoundMgr->m_bGameEndAlreadySent);
}

TEST_F(GameEnd, NamesTheWinnerByTheRulesOfTheGameType) {
    struct Case {
        int gameType, players0, winner, winnerScore, loserScore, wins0, wins1;
    };
    // With players on both sides the rounds decide, 3 to 1. If side 0 is empty, side 1 wins even
    // with 1 to 3, and the scores are given from the winner's view. Escape then reports rounds of
    // 0 to 1, a death match names nobody (255), and the nano type goes by the team counters, 5
    // against -2.
    for (const Case& c : {Case{kGameTypeTeamMatch, 1, 0, 3, 1, 3, 1}, Case{kGameTypeTeamMatch, 0, 1, 1, 3, 3, 1},
                          Case{kGameTypeEscape, 0, 1, 1, 0, 0, 1}, Case{kGameTypeDeathMatch, 1, 255, 0, 0, 0, 0},
                          Case{kGameTypeNano, 1, 1, 5, -2, 0, 0}}) {
        SCOPED_TRACE(c.gameType);
        StartTeams(c.gameType);
        g_pRoundMgr->m_TeamTable.m_Teams[0].m_nPlayers = c.players0;
        if (c.players0 == 0) g_pRoundMgr->m_nGameEndReason = 2;
        g_pRoundMgr->m_TeamTable.m_anTeamCounter = {-2, 5};
        const ReportBytes report = End();
        EXPECT_EQ(report[684], c.winner);
        EXPECT_EQ(report.Get<std::int32_t>(688), c.winnerScore);
        EXPECT_EQ(report.Get<std::int32_t>(692), c.loserScore);
        EXPECT_EQ(report.Get<std::uint16_t>(22), c.wins0);
        EXPECT_EQ(report.Get<std::uint16_t>(24), c.wins1);
    }
}

// With bFixedStarts an end for reason 2 is reported as reason 3, and kills and items stay zero
// although the player's books are full. Time played (61 seconds, at 520 + 4) and the winner are
// still reported.
TEST_F(GameEnd, AMatchAgainstNobodyEarnsNothing) {
    StartTeams(kGameTypeTeamMatch);
    FillBooks(Add<CPlayerObj>(1, 1), g_pServer->Milliseconds());
    GetRoomInfo()->bFixedStarts = true;
    g_pRoundMgr->m_TeamTable.m_Teams[0].m_nPlayers = 0;
    g_pRoundMgr->m_nGameEndReason = 2;
    const ReportBytes report = End();
    EXPECT_EQ(report.Get<std::int32_t>(680), 3);
    EXPECT_EQ(report[684], 1) << "the winner is named all the same";
    EXPECT_EQ(report[1288], 255);
    EXPECT_EQ(report.Get<std::uint16_t>(282), 0) << "kills";
    EXPECT_EQ(report.Get<std::int32_t>(3476 + 120), 0) << "items";
    EXPECT_EQ(report.Get<std::uint32_t>(524), 61u) << "but he was there";
}

TEST_F(GameEnd, OfOnePlayerLeavesHisShotsForTheFinalReport) {
    HostTable levels({"map"});
    levels.AddRow({1});
    engine.SetTable(kAILevelTable, std::move(levels));
    StartTeams(kGameTypeAI);
    const HCLIENT first = Join(), second = Join();
    // Join chooses the slot, so it is looked up by the client.
    const std::uint8_t slot = g_pCharacterMgr->GetCharacterByClient(first)->tCharacterIndex;
    UserInfo& user = *GetUserInfoSlot(slot);
    user.bInUse = true;
    user.nUserNumber = g_pCharacterMgr->GetCharacter(slot)->m_nUsn = 70;
    user.tBag[0].nShotCount = 9;
    GetRoomInfo()->nAILevel = 12;
    ForgetMessages();

    // Sends the end to this one player only: the second client hears nothing, the server
    // application gets no report, and the 9 shots stay in the bag, unlike after OnGameEnd.
    EXPECT_TRUE(g_pRoundMgr->OnPlayerGameEnd(slot));
    EXPECT_EQ(Heard(second, MSG_SC_GAMEEND).size(), 0u);
    std::vector<MessageReader> heard = Heard(first, MSG_SC_GAMEEND);
    ASSERT_EQ(heard.size(), 1u);
    const auto report = NewGameEndReport();
    ASSERT_TRUE(report->Read(heard[0]));
    EXPECT_EQ(report->m_nUserNumber[slot], 70);
    EXPECT_EQ(report->m_nShotCount[slot][0], 9);
    EXPECT_EQ(report->m_nAILevel, 12);
    EXPECT_EQ(TakeReports().size(), 0u);
    EXPECT_EQ(user.tBag[0].nShotCount, 9u);
}

// Slots 3 and 4 are human and slot 5 is a computer player. The match goes on while slot 4 is there
// and ends with reason 2 when only the computer player is left.
TEST_F(GameEnd, ComesWhenTheLastHumanHasLeft) {
    StartTeams(kGameTypeTeamMatch);
    for (const std::uint8_t slot : {3, 4, 5}) {
        g_pRoundMgr->m_RespawnInfo[slot] = {.m_bInUse = true, .m_hCharacter = Add(slot, 1).m_hObject};
    }
    g_pCharacterMgr->GetCharacter(5)->m_nCharacterKind = kCharacterComputer;
    g_pRoundMgr->m_nFirstKiller = g_pRoundMgr->m_nDecidingKiller = 4;

    EXPECT_TRUE(g_pRoundMgr->RemovePlayer(3));
    // Slots end at 15, so there is nobody to remove.
    EXPECT_FALSE(g_pRoundMgr->RemovePlayer(16));
    EXPECT_EQ(g_pRoundMgr->m_nFirstKiller, 4);
    EXPECT_EQ(TakeReports().size(), 0u);
    // The two killer fields that name the leaving player are cleared, so a later user of his slot
    // isn't taken for him.
    EXPECT_TRUE(g_pRoundMgr->RemovePlayer(4));
    EXPECT_EQ(g_pRoundMgr->m_nFirstKiller, kNoPlayer);
    EXPECT_EQ(g_pRoundMgr->m_nDecidingKiller, kNoPlayer);
    const std::vector<ReportBytes> reports = TakeReports();
    ASSERT_EQ(reports.size(), 1u);
    EXPECT_EQ(reports[0].Get<std::int32_t>(680), 2);
}

TEST_F(GameEnd, OnlyAHumanWhoLeavesIsMissedByTheHumanBoss) {
    StartTeams(kGameTypeZeda4);
    CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
    teams.m_bStageActive = true;
    teams.m_nStage = 8;
    Add(0, 0);
    for (const std::uint8_t slot : {1, 2}) {
        CCharacter& character = Add(slot, 0);
        character.m_bAlive = true;
        // Slot 1 leaves as a mutant and the stage stays at 8; slot 2 leaves as a human and it
        // falls to 7.
        character.m_bNano = slot == 1;
        g_pRoundMgr->m_RespawnInfo[slot] = {.m_bInUse = true, .m_hCharacter = character.m_hObject};
        g_pRoundMgr->RemovePlayer(slot);
        EXPECT_EQ(teams.m_nStage, slot == 1 ? 8 : 7);
    }
}

TEST_F(GameEnd, PointsOfAMatchAgainstMonstersHaveALimit) {
    StartTeams(kGameTypeAI);
    CEPMgr& book = g_pRoundMgr->m_EPMgr;
    book.RegisterUser(7);
    // 100 gives 175, and at that rate 2858 is the first number to pass the limit of 5000 (2857
    // gives 4999.75). The two large ones would give 35000 and 70000, more than 16 bits hold with
    // and without a sign, and must be cut to 5000 as well.
    for (const auto& [earned, reported] : {std::pair(100, 175), {2858, 5000}, {20000, 5000}, {40000, 5000}}) {
        book.m_Records[0].m_nRunningEP = book.m_Records[0].m_nBasicEP = earned;
        EXPECT_EQ(CalcGameEndEP(7, 0), reported) << earned;
        EXPECT_EQ(CalcGameEndPoints2(7, 0, true), reported) << earned;
    }
}

TEST_F(GameEnd, TheFirstOfEqualKillersIsTheTopOne) {
    StartTeams(kGameTypeTeamMatch);
    std::vector<CCharacter*> characters;
    for (const int kills : {3, 5, 5}) {
        // The count of characters so far is the next slot, which makes the user numbers 100, 101
        // and 102.
        CCharacter& character = Add(static_cast<std::uint8_t>(characters.size()), 0);
        character.m_tScore[kScoreKills] = kills;
        character.m_tMatchRecord.m_nUserNumber = character.m_nUsn;
        characters.push_back(&character);
    }
    int userNumber = 0;
    EXPECT_TRUE(g_pRoundMgr->FindTopKiller(characters, userNumber));
    EXPECT_EQ(userNumber, 101);
    // The two equals without the weaker one before them yield no top killer, and the number is set
    // to -1.
    EXPECT_FALSE(g_pRoundMgr->FindTopKiller(std::span(characters).last(2), userNumber));
    EXPECT_EQ(userNumber, -1);
    EXPECT_FALSE(g_pRoundMgr->FindTopKiller({}, userNumber));
}

TEST(GameEndPoints, AreATenthOfTheScore) {
    // 123.9 is rounded down. Below, a negative score earns 0, and a tenth of two thousand million
    // is cut to 99,999,998.
    EXPECT_EQ(CalcGameEndPointRewardDelta(500, 1239), 123);
    EXPECT_EQ(CalcGameEndPointRewardDelta(0, -50), 0);
    EXPECT_EQ(CalcGameEndPointRewardDelta(0, 2'000'000'000), 99'999'998);
}

}  // namespace
