/*
 * Parses the text that describes a match and checks what comes of it, from the parsed description
 * to the room on a running server. Mistakes come as a TextFileError that begins with the file name
 * and the line. Most tests call ParseMatch alone; OrderedRoom also starts the engine and passes
 * the result to OrderMatch, after which the room and user tables can be read.
 */
#include "host/match_file.h"

#include "host/demo_match.h"
#include "host/text_file.h"
#include "shell/room_info.h"
#include "tests/server/server_fixture.h"

#include <set>
#include <sstream>

namespace {

// The text opens with a byte order mark, which must not become part of the first word. Indented
// lines belong to the player above them. Slots follow the team and not the order of lines: team 1
// begins at 8, so Anna gets 8, the computer 9 and Ben, who comes last, 0.
TEST(MatchFile, SaysWhatIsPlayedAndByWhom) {
    const host::MatchDescription match = host::ParseMatch(
        "\xEF\xBB\xBFmap 7\n"
        "game team-death-match  # a comment\n"
        "kills 50\n"
        "minimum 3\n"
        "player Anna 1\n"
        "    weapons 101 102\n"
        "computer 1\n"
        "player Ben 0\n",
        "test");
    EXPECT_EQ(match.map, 7);
    EXPECT_EQ(match.minimumPlayers, 3);
    EXPECT_EQ(match.room.gameType, kGameTypeTeamDeathMatch);
    EXPECT_EQ(match.room.winType, 1);
    EXPECT_EQ(match.room.goal, 50);
    ASSERT_EQ(match.room.users.size(), 3u);
    EXPECT_EQ(match.room.users.at(8).weapons, (std::vector<std::int32_t>{101, 102}));
    EXPECT_TRUE(match.room.users.at(9).isComputer);
    EXPECT_EQ(match.room.users.at(0).id, "Ben");
}

TEST(MatchFile, NamesEveryGameType) {
    // The names come from the parser's own error text, which lists them after "but:". A game type
    // that is added without a name therefore fails here. If nothing were thrown, the list would
    // stay empty and the sets would differ.
    std::string names;
    try {
        host::ParseMatch("game chess\n", "test");
    } catch (const host::TextFileError& error) {
        names = std::string(error.what()).substr(std::string(error.what()).find("but:") + 4);
    }
    std::set<int> types;
    std::istringstream words(names);
    for (std::string name; words >> name;)
        types.insert(host::ParseMatch("map 1\ngame " + name + "\nplayer Anna 0\n", "test").room.gameType);
    // NanoSpecial is put in by itself; the loop adds the unbroken range of the others.
    std::set<int> expected{kGameTypeNanoSpecial};
    for (int type = kGameTypeOfMap; type <= kGameTypeWeaponMaster; ++type) expected.insert(type);
    EXPECT_EQ(types, expected);
}

/// What the server makes of it.
struct OrderedRoom : ServerFixture {};
// The engine must have its folders and be started before the match is ordered. The match has
// load-world 0, so the room is filled while no object comes into being.
TEST_F(OrderedRoom, HasWhatTheMatchFileSays) {
    engine.SetDataFolders({PackedTables(), "sample", "sample/worlds"});
    ASSERT_EQ(engine.Start(0), StartResult::Ok);
    const host::MatchDescription match = host::ParseMatch(
        "map 24\ngame defence\nsub-type 7\nload-world 0\nvariant 6\ncaptains 1\ntags 1\nwire-bomb 1\n"
        "expansion 1\naxes 1\n"
        "player Anna 0\n  tech-card 2 3 140 141\n  defence-weapon 4 5\n  observer 1\n",
        "test");
    EXPECT_EQ(match.mapOptions.subType, 7);
    ASSERT_EQ(host::OrderMatch(engine, match).size(), 1u);
    EXPECT_TRUE(engine.objects.All().empty()) << "no world";
    const RoomInfo& room = *GetRoomInfo();
    EXPECT_EQ(room.nGameType, kGameTypeAI2);
    EXPECT_EQ(room.nDifficulty, kDifficultyNormal);
    EXPECT_EQ(room.nThrowAxe, 1);
    EXPECT_FALSE(room.bThrowOption) << "flash and smoke grenades are for all";
    EXPECT_TRUE(room.bDecideMatch && room.bTagOption && room.bWireBomb && room.bZeda4Expansion);
    const UserInfo& anna = *GetUserInfoSlot(0);
    EXPECT_TRUE(anna.bObserver);
    EXPECT_EQ(anna.tBag[0].tTechCard.nType, 2);
    EXPECT_EQ(anna.tBag[0].tTechCard.nLevel, 3);
    EXPECT_EQ(anna.tBag[0].tTechCard.anGem[1], 141);
    EXPECT_EQ(anna.nDefenceWeaponType, 4);
    // The server's level is one above the number in the file, so 5 becomes 6, while the type stays
    // 4 as written.
    EXPECT_EQ(anna.nDefenceWeaponLevel, 6);
}

TEST(MatchFile, MistakesAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"game bomb\n", "test:1: the match has no map"},
        {"map 1\ncomputer 0\n", "test:1: the match has no player"},
        {"player \"\" 0\n", "test:1: a name has 1 to 12 letters"},
        {"map 1\nmap\n", "test:2: expected: map NUMBER"},
        {"map 1\nbots 3\n", "test:2: expected: bots LEVEL WEAPONS  # "},
        {"map 1\nrounds many\n", "test:2: \"many\" is no whole number"},
        {"map 1\nrounds 2\nrounds 3\n", "test:3: \"rounds\" is set twice"},
        {"player Anna 0\n  weapons 1\nplayer Ben 1\n  weapons 1\n  weapons 2\n", "test:5: \"weapons\" is set twice"},
        {"map 512\n", "test:1: 512 isn't from 1 to 511"},
        {"map 1\n  weapons 5\n", "test:2: there is no player above this line"},
        {"player Anna 2\n", "test:1: 2 isn't from 0 to 1"},
        {"player Anna 0\nplayer Anna 1\n", "test:2: there are two players \"Anna\""},
        {"player Z 1\nplayer A 0\nplayer B 0\nplayer C 0\nplayer D 0\nplayer E 0\nplayer F 0\nplayer G 0\nplayer H 0\n"
         "player I 0\n",
         "test:10: the team is full"},
        {"player Anna 0\n  weapons 1 2 3 4 5 6 7\n", "test:2: there are more than 6"},
        {"people nobody.txt\n", "test:1: people can't be read from nobody.txt"},
        {"people .\n", "test:1: people can't be read from .: Is a directory"},
        {"game 77\n", "test:1: there is no game \"77\""},
        {"game chess\n", "test:1: there is no game \"chess\", but: of-map bomb"},
    };
    for (const auto& [text, error] : cases) {
        try {
            host::ParseMatch(text, "test");
            // A text that is accepted is a failure too, but the loop goes on to the other cases.
            ADD_FAILURE() << text;
        } catch (const host::TextFileError& what) {
            // The message only has to begin with the expected text, so long lists and hints can be
            // cut short in the table.
            EXPECT_EQ(std::string(what.what()).find(error), 0u) << what.what();
        }
    }
}

}  // namespace
