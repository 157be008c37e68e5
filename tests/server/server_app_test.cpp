/*
 * Sends orders of the server application to a running match and checks what becomes of rooms,
 * people, rounds and results. A test encodes an order, passes it to the engine through Order and
 * then looks at shared global state, such as the user slots, the room info and the managers of
 * characters and rounds, or at the messages the engine has recorded. A room is ordered before its
 * people join, and ForgetMessages comes before the step whose messages are counted. Kicked people
 * don't leave at once, so the tests run nine frames of half a second before they look at the
 * connections.
 */
#include "host/server_app.h"

#include "character/character_mgr.h"
#include "cheat/game_option.h"
#include "equipment/distribution_box.h"
#include "player/player_obj.h"
#include "player/replay_records.h"
#include "protocol/items.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/running_game.h"
#include "protocol/throwing.h"
#include "protocol/user_stat.h"
#include "rules/round_mgr.h"
#include "shell/shell_state.h"
#include "tests/server/server_fixture.h"
#include "tests/support/reports.h"

#include <bit>
#include <limits>

namespace {

using host::OrderRoom;
using host::Room;
using host::RoomUser;

class ServerApp : public ServerFixture {
protected:
    // The match is begun before the test body, so even the first room order meets a world that is
    // already there.
    void SetUp() override { StartMatch(); }

    // The result is 0 for a map that gets loaded, but also for unknown order numbers, so a 0 alone
    // doesn't prove that an order had an effect.
    std::uint32_t Order(const MessageWriter& order) { return engine.ReceiveFromServerApp(order); }
    // Counts just the notices that consist of their 8-bit number. One with content is left out:
    // MapLoaded, for example, has another 16 bits for the map.
    auto CountNotices(AppNotice notice) const {
        return std::ranges::count_if(engine.sent.messages, [=](const SentMessage& message) {
            return IsNotice(message, notice) && message.bitCount == 8;
        });
    }
    /// Those who have left the match.
    std::vector<std::int32_t> GetReportedUsers() const {
        // Repeated reports stay in the list, so a comparison with a list of one number also shows
        // that nobody was reported twice.
        std::vector<std::int32_t> users;
        for (const UserStatImage& report : ReadReports<UserStatImage>(engine, AppNotice::UserReport))
            users.push_back(report.m_nUserNumber);
        return users;
    }
    // The reader is a parameter by value, so reading the notice here moves a copy and not the
    // caller's reader.
    static std::int32_t MinorCode(MessageReader kick) {
        GAMEPROTO_SC_SERVER_KICKED notice;
        notice.Read(kick);
        return notice.m_nMinorCode;
    }
};

// Builds an order by hand: 8 bits for its number, then 32 bits for each value. Numbers(27, {11})
// has 40 bits. With an empty list only the number is written, and the caller appends the rest.
MessageWriter Numbers(std::uint32_t order, std::initializer_list<std::uint32_t> values) {
    MessageWriter message;
    message.WriteBits(order, 8);
    for (const std::uint32_t value : values) message.WriteBits(value, 32);
    return message;
}

/// A whole match by nothing but orders.
TEST_F(ServerApp, OrdersAMatchFromTheMapToItsEnd) {
    engine.SetLevel("Arena.dat", {});
    ForgetMessages();
    EXPECT_EQ(Order(host::OrderMap(1, kGameTypeTeamMatch)), 0u);
    // This refers to an element of the recorded messages. It is read to its end before the next
    // order, because further messages may move the elements.
    const SentMessage& answer = engine.sent.messages.back();
    ASSERT_EQ(answer.to, SentMessage::To::ServerApp);
    MessageReader loaded = answer.Reader();
    EXPECT_EQ(loaded.ReadBits(8), static_cast<std::uint32_t>(AppNotice::MapLoaded));
    EXPECT_EQ(loaded.ReadBits(16), 1u);

    // The keys are slots, not positions in a list: anna gets slot 0 and ben slot 8, and those
    // between stay empty.
    const Room room{.rounds = 3,
                    .users = {{0, {.id = "anna", .number = 11, .weapons = {101, 110}}},
                              {8, {.id = "ben", .number = 12, .team = 1}}}};
    Order(OrderRoom(room));
    Order(host::OrderMinimumPlayers(1));
    // The order carries 101 and 110 while the slot holds 1 in its first weapon place, so it
    // doesn't keep the numbers as they were sent.
    EXPECT_EQ(GetUserInfoSlot(0)->tBag[0].anWeapon[0], 1);
    Join("anna");
    const HCLIENT ben = Join("ben");
    // Carla isn't in the room that was ordered. She has to be announced before she joins, because
    // people the server doesn't expect are turned away.
    Order(OrderLateUser(room, 1, {.id = "carla", .number = 13}));
    const HCLIENT carla = Join("carla");
    EXPECT_EQ(CountNotices(AppNotice::ClientEntered), 3);
    EXPECT_EQ(CountNotices(AppNotice::MatchMayStart), 0);
    // 14 frames of 0.5 seconds are 7 seconds. The notice isn't there right after the three joins,
    // and it comes once in this time, not once for each person.
    for (int i = 0; i < 14; ++i) engine.RunFrame(0.5f);
    EXPECT_EQ(CountNotices(AppNotice::MatchMayStart), 1);
    EXPECT_FALSE(engine.Shell()->IsMatchOver());

    // A kick names the user number, here carla's 13, and not her slot 1.
    Order(host::OrderKick(13));
    for (int i = 0; i < 9; ++i) engine.RunFrame(0.5f);
    EXPECT_FALSE(engine.IsConnected(carla));
    EXPECT_TRUE(engine.IsConnected(ben));
    Order(host::OrderKickAll());
    for (int i = 0; i < 9; ++i) engine.RunFrame(0.5f);
    EXPECT_FALSE(engine.IsConnected(ben));
    EXPECT_EQ(CountNotices(AppNotice::ClientLeft), 2) << "the first of them ends the match, the other is in its report";
    EXPECT_EQ(CountNotices(AppNotice::AllKicked), 1);
    engine.EndWorld();

    // This map order gives 1 where the one for map 1 gave 0, so a caller can tell the two outcomes
    // apart by the result.
    EXPECT_EQ(Order(host::OrderMap(511)), 1u);
}

// --- The room

TEST_F(ServerApp, ComputerPlayersGetNamesAndCharacters) {
    // People and computer players are mixed on purpose: the slots 3 and 9 show that names follow
    // the count of computer players, while user numbers follow the slot.
    Room room{.users = {{0, {.id = "anna", .number = 1}},
                        {3, {.name = "third", .team = 2, .isComputer = true}},
                        {8, {.id = "ben", .number = 2, .team = 1}},
                        {9, {.team = 1, .isComputer = true}}}};
    Order(OrderRoom(room));
    // The name "third" from the order doesn't become the user ID. The generated IDs count up from
    // 00, so slot 3 has 00 and slot 9 has 01.
    EXPECT_EQ(GetUserInfoSlot(3)->szUserID, " BOTS00");
    EXPECT_EQ(GetUserInfoSlot(9)->szUserID, " BOTS01");
    // The number is the slot minus 95, here -92. It is negative for each slot and differs between
    // slots, so it can't be mistaken for the positive numbers that people have in these tests.
    EXPECT_EQ(GetUserInfoSlot(3)->nUserNumber, 3 - 95);
    // Four places are taken, but the two computer players don't count as users.
    EXPECT_EQ(GetUserCount(), 2);
    EXPECT_EQ(CountLogged("SetRoomInfo - MaxUserNum : 2"), 1);
    // Computer players have their characters as soon as the room is ordered. Anna and ben have
    // none yet, because they haven't joined.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        EXPECT_EQ(g_pCharacterMgr->GetCharacter(slot) != nullptr, slot == 3 || slot == 9) << slot;
    EXPECT_EQ(g_pCharacterMgr->GetCharacter(9)->m_nCharacterKind, kCharacterComputer);

    // Without people there is a complaint, but a room.
    room.users.erase(0);
    room.users.erase(8);
    // The two computer players are still in this order, so the count of 0 comes from the missing
    // people and not from an empty room.
    Order(OrderRoom(room));
    EXPECT_EQ(GetUserCount(), 0);
    EXPECT_EQ(CountLogged("!err: CLTServerShell::ServerAppMessageFn(), line_1828\nsRoomInfo.iMaxUserNum : 0"), 1);
}

// One game type with the team that is sent for slot 5 and what must be found afterwards, first
// from the room order and then from an order for a late joiner.
struct TeamCase {
    int gameType;
    int team;  ///< as it is sent
    // The first is nTeam of the user slot, the second what GetSlotTeamIndex gives for the score
    // board.
    int storedTeam, boardTeam;
    // The same two values after the user was ordered once more as a late joiner. They can differ
    // from those above, so both ways have to be checked.
    int lateTeam, lateBoardTeam;
};

/// A user of slot 5, in the room from the start, and as a late joiner.
TEST_F(ServerApp, TeamsFollowTheGameType) {
    const TeamCase cases[] = {
        {kGameTypeTeamMatch, 1, 1, 6, 1, 6}, {kGameTypeTeamDeathMatch, 9, 9, 6, 9, 6}, {kGameTypeNano3, 3, 5, 6, 5, 6},
        {kGameTypeSheep, 3, 5, 6, 5, 6},     {kGameTypeKings, 3, 3, 6, 5, 6},          {kGameTypeAI2, 0, 1, 1, 1, 6},
    };
    for (const TeamCase& expected : cases) {
        SCOPED_TRACE(expected.gameType);
        const RoomUser user{.id = "anna", .number = 1, .team = static_cast<std::int8_t>(expected.team)};
        const Room room{.gameType = expected.gameType, .users = {{5, user}}};
        Order(OrderRoom(room));
        EXPECT_EQ(GetUserInfoSlot(5)->nTeam, expected.storedTeam);
        EXPECT_EQ(GetSlotTeamIndex(5), expected.boardTeam);
        // Slot 4 was ordered for nobody, and -1 keeps it apart from any line of the board.
        EXPECT_EQ(GetSlotTeamIndex(4), -1);
        Order(OrderLateUser(room, 5, user));
        EXPECT_EQ(GetUserInfoSlot(5)->nTeam, expected.lateTeam);
        EXPECT_EQ(GetSlotTeamIndex(5), expected.lateBoardTeam);
    }
}

// Each case orders 7 rounds and a goal of 9, so other values in the room info come from the game
// type. Limited weapons appears twice because its win type decides: 0 keeps the 7 rounds, 1 leaves
// a single one. The tutorial sets both to 1, and the AI game drops the goal to 0.
TEST_F(ServerApp, GameTypesDecideTheRounds) {
    struct Case {
        int gameType, winType, rounds, goal;
    };
    for (const auto& [gameType, winType, rounds, goal] :
         {Case{kGameTypeTeamMatch, 0, 7, 9}, Case{kGameTypeDeathMatch, 1, 1, 9}, Case{kGameTypeLimitedWeapons, 0, 7, 9},
          Case{kGameTypeLimitedWeapons, 1, 1, 9}, Case{kGameTypeTutorial, 0, 1, 1}, Case{kGameTypeAI, 6, 7, 0}}) {
        SCOPED_TRACE(gameType);
        Order(OrderRoom({.gameType = gameType, .winType = winType, .goal = 9, .rounds = 7}));
        EXPECT_EQ(GetRoomInfo()->nRoundLimit, rounds);
        EXPECT_EQ(GetRoomInfo()->nGoal, goal);
        EXPECT_EQ(GetRoomInfo()->bTeamChange, false);
    }
    // Escape is the one type here that switches the team change on. It comes after six rooms
    // without it, so the flag must have been set by this order.
    Order(OrderRoom({.gameType = kGameTypeEscape, .goal = 2}));
    EXPECT_TRUE(GetRoomInfo()->bTeamChange);
    // A negative round limit is kept as it is and not raised to 0 or 1.
    Order(OrderRoom({.rounds = -1}));
    EXPECT_EQ(GetRoomInfo()->nRoundLimit, -1);
}

TEST_F(ServerApp, NothingOfTheLastRoomIsLeft) {
    // The first room leaves something of several kinds behind: two computer players, the character
    // of a connected person and an event for the end of the round.
    Order(
        OrderRoom({.users = {{0, {.id = "anna", .number = 1}}, {3, {.isComputer = true}}, {9, {.isComputer = true}}}}));
    Join("anna");
    EXPECT_NE(g_pRoundMgr->m_pRoundEndEvent, nullptr);
    // The box is put in by hand, so that there is one for the next room order to clear away.
    CDistributionBoxMgr::Instance().m_Boxes[5] = {.m_nId = 5};

    // Slot 3 is left out and slot 9 is ordered again. That way one order shows both that old
    // computer players go and that new ones come.
    Order(
        OrderRoom({.gameType = kGameTypeSpy, .users = {{0, {.id = "anna", .number = 1}}, {9, {.isComputer = true}}}}));
    EXPECT_NE(g_pCharacterMgr->GetCharacter(0), nullptr) << "people stay";
    EXPECT_EQ(g_pCharacterMgr->GetCharacter(3), nullptr);
    EXPECT_NE(g_pCharacterMgr->GetCharacter(9), nullptr);
    // These are anna, who is still connected, and the computer player of slot 9. A character left
    // over from slot 3 would make it three.
    EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 2);
    EXPECT_EQ(g_pRoundMgr->m_pRoundEndEvent, nullptr) << "its rule ends the rounds";
    EXPECT_TRUE(CDistributionBoxMgr::Instance().m_Boxes.empty());
}

TEST_F(ServerApp, ExtremeNumbersDoNoHarm) {
    // The lowest int has no positive counterpart, and subtracting one from it overflows, which is
    // undefined in C++. Code that calculates with a limit or goal must cope with it.
    constexpr int kLowest = std::numeric_limits<int>::min();
    Order(OrderRoom({.winType = kLowest, .goal = kLowest, .rounds = kLowest, .users = {{3, {.isComputer = true}}}}));
    // The value arrives unchanged, and the computer player below shows that the order was carried
    // out to its end in spite of such numbers.
    EXPECT_EQ(GetRoomInfo()->nWinType, kLowest);
    EXPECT_NE(g_pCharacterMgr->GetCharacter(3), nullptr);
}

// --- Kicks

TEST_F(ServerApp, KicksOneAndThenAllAndPlaysOn) {
    // The room has each kind of user: players, an observer and a computer player. Only those with
    // a client can hear a kick, and the observer must be among them.
    const Room room{.users = {{0, {.id = "anna", .number = 11}},
                              {1, {.id = "ben", .number = 12}},
                              {2, {.id = "olga", .number = 13, .isObserver = true}},
                              {8, {.team = 1, .isComputer = true}}}};
    Order(OrderRoom(room));
    const HCLIENT anna = Join("anna"), ben = Join("ben"), olga = Join("olga");
    ForgetMessages();
    Order(host::OrderKick(12));
    // The notice goes to the one who is kicked and not to everybody.
    EXPECT_EQ(Heard(anna, MSG_SC_SERVER_KICKED).size(), 0u);
    ASSERT_EQ(Heard(ben, MSG_SC_SERVER_KICKED).size(), 1u);
    // The minor code tells the client which kick it was: 3 when one user is kicked, 1 when all
    // are.
    EXPECT_EQ(MinorCode(Heard(ben, MSG_SC_SERVER_KICKED)[0]), 3);
    for (int i = 0; i < 9; ++i) engine.RunFrame(0.5f);
    EXPECT_FALSE(engine.IsConnected(ben));
    EXPECT_TRUE(engine.IsConnected(anna));

    ForgetMessages();
    Order(host::OrderKickAll());
    for (const HCLIENT client : {anna, olga}) {
        ASSERT_EQ(Heard(client, MSG_SC_SERVER_KICKED).size(), 1u);
        EXPECT_EQ(MinorCode(Heard(client, MSG_SC_SERVER_KICKED)[0]), 1);
    }
    EXPECT_EQ(CountNotices(AppNotice::AllKicked), 1);
    // The computer player has no connection that could close, so his character is gone right after
    // the order. Those of the people follow while the frames run below.
    EXPECT_EQ(g_pCharacterMgr->GetCharacter(8), nullptr);
    // The slots are emptied at once, before the connections close. Slot 15 was never used and must
    // not get a leftover team by the clearing either.
    EXPECT_EQ(GetUserInfoSlot(0)->nUserNumber, 0);
    EXPECT_EQ(GetUserInfoSlot(15)->nTeam, 0);
    for (int i = 0; i < 9; ++i) engine.RunFrame(0.5f);
    // Now the people's characters are gone as well, since their connections have closed.
    EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 0);

    // The next room has users again, whatever the last one had.
    Order(OrderRoom(room));
    // After everybody was kicked, a new room order is enough to open the game again. Without that
    // the next match would be over before it began.
    EXPECT_FALSE(g_pRoundMgr->IsGameOver());
}

/// Their lines close after the next room was ordered.
TEST_F(ServerApp, PeopleOfTheLastMatchChangeNothingInTheNextOne) {
    Order(OrderRoom({.users = {{0, {.id = "anna", .number = 11}}}}));
    const HCLIENT anna = Join("anna");
    // The match is marked as resumed because this sets flags outside the user slots, and the order
    // to kick everybody has to take those back, too.
    GAMEPROTO_SC_GAME_RUNNING_INFO running;
    running.m_Match.bResumed = true;
    MessageWriter resume = Numbers(19, {});
    running.Write(resume);
    Order(resume);
    Order(host::OrderKickAll());
    // Both flags are cleared by the order itself. If that waited for anna's connection to close,
    // it would hit the next room.
    EXPECT_FALSE(GetRoomExtInfo()->bResumed);
    EXPECT_FALSE(g_pRoundMgr->m_bNoForceEnd);

    // Anna is still connected at this point, and ben is now ordered for slot 0, which was hers.
    // Anything done for that slot when she leaves could strike him.
    Order(OrderRoom({.users = {{0, {.id = "ben", .number = 12}}, {8, {.id = "carla", .number = 13, .team = 1}}}}));
    Join("carla");
    ForgetMessages();
    for (int i = 0; i < 9; ++i) engine.RunFrame(0.5f);
    EXPECT_FALSE(engine.IsConnected(anna));
    // A report here would book a result of the old match in the new one, or give ben a result
    // although he hasn't even joined.
    EXPECT_EQ(GetReportedUsers(), std::vector<std::int32_t>{});
    EXPECT_FALSE(g_pRoundMgr->m_bGameEnded);
    EXPECT_EQ(g_pRoundMgr->m_nGameWinner, kNoTeam);  // nobody has left this match
}

TEST_F(ServerApp, NobodyWaitsForAStartAfterAllWereKicked) {
    Order(OrderRoom({.users = {{0, {.id = "anna", .number = 11}}}}));
    Join("anna");
    Order(host::OrderKickAll());
    // Earlier notices are dropped after the kick, so the count below covers just the time in which
    // nobody is left.
    ForgetMessages();
    // 80 frames are 40 seconds, far longer than the 7 in which the first test gets its notice. A
    // countdown that had gone on would show up.
    for (int i = 0; i < 80; ++i) engine.RunFrame(0.5f);
    EXPECT_EQ(CountNotices(AppNotice::MatchMayStart), 0);
}

TEST_F(ServerApp, ResultsAreBookedToWhoHasPlayed) {
    const Room room{.users = {{0, {.id = "anna", .number = 11}}, {8, {.id = "ben", .number = 12, .team = 1}}}};
    Order(OrderRoom(room));
    const HCLIENT anna = Join("anna");
    Join("ben");
    Order(host::OrderKick(11));
    // Slot 0 goes to carla while anna's connection is still closing. From here on the slot holds
    // 13, although the one who leaves is 11.
    Order(OrderLateUser(room, 0, {.id = "carla", .number = 13}));
    for (int i = 0; i < 9; ++i) engine.RunFrame(0.5f);
    EXPECT_FALSE(engine.IsConnected(anna));
    // The report has to name 11. Looking the number up in the slot only when the connection closes
    // would give carla's 13.
    EXPECT_EQ(GetReportedUsers(), std::vector{11});
}

// --- Late joiners

TEST_F(ServerApp, LateJoinerTakesOverHisOldPlace) {
    // The number 11 is also the slot in this room, but the resumed record lies in slot 2. It can
    // therefore be found by the user number alone.
    const RoomUser anna{.id = "anna", .number = 11};
    const Room room{.users = {{11, anna}}};
    Order(OrderRoom(room));
    GAMEPROTO_SC_GAME_RUNNING_INFO running;
    running.m_Match.bResumed = true;
    // The record holds what anna had on the other server: a position, and a weapon in place 6 that
    // must not vanish when the record is removed.
    running.m_Match.tSlot[2] = {.bInUse = true, .nUserNumber = 11, .position = {1, 2, 3}};
    running.m_Match.tSlot[2].tWeapon[6].nId = 40;
    MessageWriter resume = Numbers(19, {});
    running.Write(resume);
    Order(resume);
    // A resumed match sets this flag as well, and it stays until all are kicked or replaced by
    // another state.
    EXPECT_TRUE(g_pRoundMgr->m_bNoForceEnd);
    EXPECT_EQ(GetRoomExtInfo()->tSlot[2].tWeapon[6].nId, 40);

    // Anna moves from slot 11 to slot 4. The old slot must be released, or she would be in the
    // room twice with one number.
    Order(OrderLateUser(room, 4, anna));
    EXPECT_FALSE(GetUserInfoSlot(11)->bInUse);
    EXPECT_TRUE(GetUserInfoSlot(4)->bInUse);
    // The slot has a copy that is read separately, so it must show the new user, too.
    EXPECT_EQ(GetUserInfoSlotCopy(4)->szUserID, "anna");
    // Her weapon from place 6 now lies at 1, 2, 3, where the record had her. The record can go
    // after that without losing it.
    EXPECT_TRUE(GetRoomExtInfo()->bBombDropped);
    EXPECT_EQ(GetRoomExtInfo()->bombPosition, (LTVector{1, 2, 3}));
    EXPECT_FALSE(GetRoomExtInfo()->tSlot[2].bInUse);

    // There is no such slot: only what the resumed match has of him goes.
    GetRoomExtInfo()->tSlot[3] = {.bInUse = true, .nUserNumber = 11};
    // Slots run from 0 to 15, so 16 seats nobody. Anna must not lose slot 4 for it.
    Order(OrderLateUser(room, 16, anna));
    EXPECT_FALSE(GetRoomExtInfo()->tSlot[3].bInUse);
    EXPECT_TRUE(GetUserInfoSlot(4)->bInUse);
}

TEST_F(ServerApp, ALateJoinerHasALineOfHisOwnOnTheScoreBoard) {
    const Room room{.gameType = kGameTypeSheep, .users = {{1, {.id = "anna", .number = 11}}}};
    Order(OrderRoom(room));
    Order(OrderLateUser(room, 9, {.id = "ben", .number = 12}));
    EXPECT_EQ(GetSlotTeamIndex(1), 2);
    EXPECT_EQ(GetSlotTeamIndex(9), 10);
}

TEST_F(ServerApp, LateJoinerTakesThePlaceOfAComputerPlayer) {
    const Room room{.users = {{0, {.id = "anna", .number = 11}}, {9, {.team = 1, .isComputer = true}}}};
    Order(OrderRoom(room));
    ASSERT_NE(g_pCharacterMgr->GetCharacter(9), nullptr);
    // The character of the computer player goes with the order, before ben joins, so the slot is
    // free when he comes.
    Order(OrderLateUser(room, 9, {.id = "ben", .number = 12, .team = 1}));
    EXPECT_EQ(g_pCharacterMgr->GetCharacter(9), nullptr) << "nobody plays under another one's name";
    EXPECT_EQ(g_pCharacterMgr->GetCharacterByClient(Join("ben")), g_pCharacterMgr->GetCharacter(9));
}

TEST_F(ServerApp, NobodySeatsHimselfInAnOrderedMatch) {
    Room room{.users = {{0, {.id = "anna", .number = 11}}, {8, {.id = "ben", .number = 12, .team = 1}}}};
    Order(OrderRoom(room));
    const HCLIENT stranger = engine.AddClient("-UserName=eve -Team=0");
    // Eve asks for a team herself, but no order names her, so she is turned away at the entrance.
    EXPECT_FALSE(engine.EnterWorld(stranger));
    room.startWithAnyPlayer = true;
    // The flag belongs to the room, so changing it in the test has no effect until the room is
    // ordered again.
    Order(OrderRoom(room));
    EXPECT_TRUE(engine.EnterWorld(engine.AddClient("-UserName=eve -Team=0")));
}

/// The people of such a room come one by one.
TEST_F(ServerApp, ARoomThatWasOrderedForNobodyOpensWithItsFirstUser) {
    // With nobody in the order there is no user to play, and the game counts as over until the
    // first late joiner is announced.
    const Room room;
    Order(OrderRoom(room));
    EXPECT_TRUE(g_pRoundMgr->IsGameOver());
    Order(OrderLateUser(room, 0, {.id = "anna", .number = 11}));
    EXPECT_FALSE(g_pRoundMgr->IsGameOver());
    EXPECT_EQ(GetUserCount(), 1);

    // The room is empty again, but not as before: it was cleared by a kick and not ordered empty.
    // A late joiner doesn't open it this time.
    Order(host::OrderKickAll());
    Order(OrderLateUser(room, 1, {.id = "ben", .number = 12}));
    EXPECT_EQ(GetUserCount(), 0) << "nobody has ordered another match";
}

TEST_F(ServerApp, AMatchStartsWithMorePeopleThanWereOrdered) {
    const Room room{.users = {{0, {.id = "anna", .number = 11}}, {8, {.id = "ben", .number = 12, .team = 1}}}};
    Order(OrderRoom(room));
    // Carla makes three, while the room order had two. The number of people to wait for has to
    // grow with each late joiner.
    Order(OrderLateUser(room, 1, {.id = "carla", .number = 13}));
    for (const char* const user : {"anna", "carla", "ben"}) {
        // This is checked before each update. In the last round anna and carla are ready, which is
        // as many as the room had at first, and it still isn't enough.
        EXPECT_FALSE(g_pRoundMgr->m_bEverybodyReady);
        Send(Join(user), Pack(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{}));
    }
    EXPECT_TRUE(g_pRoundMgr->m_bEverybodyReady);
}

TEST_F(ServerApp, ReadsTheGameOptionsForEachRoom) {
    const Room room{.users = {{0, {.id = "anna", .number = 11}}}};
    Order(OrderRoom(room));
    // The file changes while the server runs, so the new interval can be seen only if the second
    // room order reads the options again.
    WriteFile("GameOption.ini", "[Common]\nversion=1\n[ping]\npingInterval=7000\n");
    Order(OrderRoom(room));
    EXPECT_EQ(CGameOption::GetInstance().GetPingInterval(), 7000);
    // The options are one instance for the whole process. Loading the plain file puts them back,
    // so that the interval doesn't reach other tests.
    WriteFile("GameOption.ini", "[Common]\nversion=1\n");
    CGameOption::GetInstance().Load();
}

// --- Matches from another server

TEST_F(ServerApp, WhoHasntComeYetIsntReportedWhenHisPlaceIsGivenAway) {
    const Room room{.users = {{0, {.id = "anna", .number = 11}}, {8, {.team = 1, .isComputer = true}}}};
    Order(OrderRoom(room));
    GAMEPROTO_SC_GAME_RUNNING_INFO running;
    running.m_Match.bResumed = true;
    // Anna has scores from the other server but never joins here, so there is a result in her slot
    // without a person who has played.
    running.m_Match.tSlot[0] = {.bInUse = true, .nUserNumber = 11, .anScore = {4, 2}, .nEP = 70};
    // The computer player is known by the number his slot gives him, 8 - 95 = -87, which is the
    // same on both servers.
    running.m_Match.tSlot[8] = {.bInUse = true, .nUserNumber = 8 - 95, .anScore = {3, 1}};
    MessageWriter resume = Numbers(19, {});
    running.Write(resume);
    Order(resume);
    EXPECT_EQ(g_pCharacterMgr->GetCharacter(8)->m_tScore[kScoreKills], 3) << "the computer player was there before";

    ForgetMessages();
    // Giving the slot away normally raises the question of whose result it holds. Here nobody has
    // left, so none may be sent.
    Order(OrderLateUser(room, 0, {.id = "ben", .number = 12}));
    EXPECT_TRUE(GetReportedUsers().empty());
}

TEST_F(ServerApp, NobodyWaitsForMorePlayersThanThereCanBe) {
    // One more than there are slots could never be reached, and a match that waited for it would
    // never start. The order leaves the flag off.
    Order(host::OrderMinimumPlayers(kMaxPlayers + 1));
    EXPECT_FALSE(g_pSShell->m_bStartWithMinimum);
}

TEST_F(ServerApp, NothingIsResumedFromADamagedOrder) {
    GAMEPROTO_SC_GAME_RUNNING_INFO running;
    running.m_Match.bResumed = true;
    // Two ways to damage an order: one breaks off too early, the other is complete but has a value
    // that is no number.
    MessageWriter whole, cut = Numbers(19, {}), noNumber = Numbers(19, {});
    running.Write(whole);
    MessageReader words = whole;
    // 100 words of 32 bits are 400 bytes, so this order ends before the running info does.
    for (int i = 0; i < 100; ++i) cut.WriteBits(words.ReadBits(32), 32);
    // A NaN is neither less nor greater than any number, so it has to be looked for on its own.
    // The length of this order gives no hint.
    running.m_Match.tSlot[2].position.y = std::numeric_limits<float>::quiet_NaN();
    running.Write(noNumber);
    for (const MessageWriter* const order : {&cut, &noNumber}) {
        Order(*order);
        // The info was marked as resumed before it was written, so the flag stays off only if the
        // order is refused as a whole.
        EXPECT_FALSE(GetRoomExtInfo()->bResumed);
    }
}

// --- The host leaves

TEST_F(ServerApp, HostPlayerHandsOverTheMatch) {
    const HCLIENT host = Join("host");
    CCharacter& character = *g_pCharacterMgr->GetCharacterByClient(host);
    // The slot is needed several times: for the user info, for the host's place and for finding
    // his record in the answer.
    const std::uint8_t slot = character.tCharacterIndex;
    GetUserInfoSlot(slot)->nUserNumber = character.m_nUsn = 77;
    // This is more than 16 bits can hold, to show what becomes of such a count on its way into the
    // record.
    GetUserInfoSlot(slot)->tBag[6].nShotCount = 70000;
    character.m_nHealth = 55;
    character.m_tScore[kScoreDeaths] = 4;
    character.m_tScore[kScoreHeadKills] = 8;
    character.m_nInventoryCount = 1;
    character.m_aInventory[0] = {.nId = 5, .nCount = 3, .nUses = 9};
    g_pRoundMgr->m_fRoundPlayTime = 12.5f;
    g_pRoundMgr->m_TeamTable.m_Teams[1].m_nRoundWins = 3;
    g_pRoundMgr->m_TeamTable.m_Teams[2].m_nRoundWins = 4;  // there are two teams
    g_pRoundMgr->m_anRoundEndReasons = {1, 2, 3};
    // The server has to know who the host is, because both messages of the handover are looked for
    // at his client.
    g_pSShell->m_nHostSlot = slot;
    ForgetMessages();
    Order(Numbers(18, {}));

    const auto stat = HeardOnce<GAMEPROTO_SC_HOST_USER_STAT>(host, MSG_SC_HOST_USER_STAT);
    EXPECT_EQ(stat.m_nUserNumber, 77);
    EXPECT_EQ(stat.m_nDeaths, 4);
    const auto running = HeardOnce<GAMEPROTO_SC_GAME_RUNNING_INFO>(host, MSG_SC_GAME_RUNNING_INFO);
    EXPECT_TRUE(running.m_Match.bResumed);
    EXPECT_EQ(running.m_Match.fRoundPlayTime, 12.5f);
    EXPECT_EQ(running.m_Match.tTeam[1].nRoundWins, 3);
    EXPECT_EQ(running.m_Match.tTeam[2].nRoundWins, 0);
    EXPECT_EQ(running.m_Match.anRoundEndReason, (std::array<std::int32_t, 7>{})) << "only the other side fills it";
    const ResumeRecord& record = running.m_Match.tSlot[slot];
    EXPECT_TRUE(record.bInUse);
    EXPECT_EQ(record.nHealth, 55);
    // Deaths are at index 1 and head kills at index 5. Two different values at distant places show
    // that the scores aren't shifted.
    EXPECT_EQ(record.anScore, (std::array<std::int32_t, 7>{0, 4, 0, 0, 0, 8, 0}));
    // A free weapon place in a used record is marked with kNoWeapon. In the unused record of slot
    // 15 the same place holds plain 0.
    EXPECT_EQ(record.tWeapon[7].nId, kNoWeapon);
    // The record keeps the low 16 bits, so 70000 arrives as 4464.
    EXPECT_EQ(record.anShotCount[6], 70000 - 65536);
    EXPECT_EQ(record.tItem[0].nUses, 9u);
    const ResumeRecord& empty = running.m_Match.tSlot[15];
    EXPECT_FALSE(empty.bInUse);
    EXPECT_EQ(empty.tWeapon[7].nId, 0);
    // An unused record stays all zero, even here, where a rotation that turns nothing would have
    // 1.
    EXPECT_EQ(empty.rotation.w, 0);
    EXPECT_TRUE(g_pRoundMgr->m_bHostExitReqSent);
}

// --- Items that monsters drop, and their chances

TEST_F(ServerApp, DropResultsAreBookedAndAnswered) {
    const HCLIENT client = Join("anna");
    CCharacter& character = *g_pCharacterMgr->GetCharacterByClient(client);
    // The order names a user number, so the slot must have one for the character to be found.
    GetUserInfoSlot(character.tCharacterIndex)->nUserNumber = 11;
    // Two items with different serials, so that each result below can be matched with one of them
    // or with none.
    character.m_aInventory[0] = {.nId = 5, .nSerial = 100};
    character.m_aInventory[1] = {.nId = 6, .nSerial = 101};
    character.m_nDropTotal = 10;
    ForgetMessages();
    // Writes the order field by field: the user, a 16-bit count and a 32-bit failure, then for
    // each result 32 bits of outcome, a 64-bit serial and a 16-bit value. The count is given
    // separately and needn't match the results that follow.
    const auto answer = [&](std::uint32_t count, std::uint32_t failure,
                            std::initializer_list<std::array<std::uint64_t, 3>> results) {
        MessageWriter order = Numbers(27, {11});
        order.WriteBits(count, 16);
        order.WriteBits(failure, 32);
        for (const auto& [result, serial, value] : results) {
            order.WriteBits(static_cast<std::uint32_t>(result), 32);
            order.WriteBits64(serial);
            order.WriteBits(static_cast<std::uint32_t>(value), 16);
        }
        Order(order);
    };

    // With a failure for the whole order, the count is added to the total, 10 + 3 = 13, and the
    // client hears nothing.
    answer(3, 5, {});
    EXPECT_EQ(character.m_nDropTotal, 13);
    EXPECT_EQ(Heard(client, MSG_SC_AIITEM_DEC).size(), 0u);

    // Only the first result has both outcome 0 and a serial from the inventory, so one drop is
    // confirmed. Outcomes 3 and 7 turn their values into 65535. The last has outcome 0 with an
    // unknown serial: its value 4 is passed on, but it isn't counted.
    answer(4, 0, {{0, 100, 1}, {3, 101, 2}, {7, 101, 3}, {0, 999, 4}});
    const auto notice = HeardOnce<GAMEPROTO_SC_AIITEM_DEC>(client, MSG_SC_AIITEM_DEC);
    EXPECT_EQ(notice.m_nCount, 1);
    EXPECT_TRUE(notice.m_bLimit);
    EXPECT_EQ(notice.m_nValue, (std::array<std::uint16_t, 4>{1, 65535, 65535, 4}));
    EXPECT_EQ(character.m_nConfirmedDrops, 1u);
    // The total goes from 13 to 14, so it doesn't grow by the four results that were announced.
    EXPECT_EQ(character.m_nDropTotal, 14);

    // More are announced than there are: the empty places of the inventory have serial 0, too.
    answer(65535, 0, {});
    EXPECT_EQ(character.m_nConfirmedDrops, 1u);

    // A computer player has no client, and the others don't hear of his items.
    character.m_nCharacterKind = kCharacterComputer;
    ForgetMessages();
    answer(0, 0, {});
    EXPECT_EQ(Heard(client, MSG_SC_AIITEM_DEC).size(), 0u);
}

/// Where he was before still has his number.
TEST_F(ServerApp, DropResultsFindWhoHasComeBackToAnotherSlot) {
    const RoomUser anna{.id = "anna", .number = 11};
    const Room room{.users = {{2, anna}}};
    Order(OrderRoom(room));
    // Anna's number is now in slot 2 and in slot 4, but she is to play in 4. A search that stops
    // at the first slot with 11 would miss her character.
    Order(OrderLateUser(room, 4, anna));
    const CCharacter& character = *g_pCharacterMgr->GetCharacterByClient(Join("anna"));
    MessageWriter refused = Numbers(27, {11});
    refused.WriteBits(3, 16);
    refused.WriteBits(5, 32);
    Order(refused);
    // The total starts at 0 and takes the 3 of the refused order, which shows that it reached her
    // character.
    EXPECT_EQ(character.m_nDropTotal, 3);
}

TEST_F(ServerApp, ProbabilityTablesEndWithTheirMessage) {
    // A fixed seed makes the picks below the same in each run.
    SeedRandom(1);  // two draws of ten thousand are beyond 100 %
    // After the large first number there is data for a single table: number 3, limit 20 and four
    // percentages. That table must arrive whole although the message ends behind it.
    MessageWriter order = Numbers(26, {0x7FFFFFFF, 3, 20});
    // The bits of each double are sent unchanged as a 64-bit integer, not as a rounded value.
    for (const double percentage : {100.0, 0.0, 0.0, 0.0}) order.WriteBits64(std::bit_cast<std::uint64_t>(percentage));
    Order(order);
    EXPECT_EQ(g_pProbabilityTables->GetLimit(3), 20);
    // The first entry has all of the 100 percent, so the pick is index 0. Table 0 wasn't sent, and
    // -1 says that there is nothing to pick.
    EXPECT_EQ(g_pProbabilityTables->Pick(3), 0);
    EXPECT_EQ(g_pProbabilityTables->Pick(0), -1);
}

TEST_F(ServerApp, UnknownOrdersChangeNothing) {
    std::vector<ServerState> states;
    engine.onServerState = [&](ServerState state, int) { states.push_back(state); };
    for (const std::uint32_t number : {5u, 29u, 50u, 255u}) EXPECT_EQ(Order(Numbers(number, {})), 0u);
    // Four orders are sent but three states are reported, so one of these numbers passes without a
    // state.
    EXPECT_EQ(states, std::vector<ServerState>(3, ServerState::Other));
    Order(Numbers(20, {}));
    EXPECT_TRUE(g_pSShell->m_bAbnormalState);
}

// --- What late joiners see

TEST_F(ServerApp, AttachedEffectsAreShownAgain) {
    // Both records are stored under 3. The second replaces the first, so a late joiner gets just
    // the effect that is there now.
    StoreAttachFxRecord(3, {.m_nKind = 1, .m_nPlayer = 3, .m_nValue = 7, .m_nEffect = 500, .m_Name = "Smoke"});
    StoreAttachFxRecord(3, {.m_nKind = 2, .m_nPlayer = 3, .m_nValue = 8, .m_nEffect = 501, .m_Name = "Fire"});
    const HCLIENT client = Join();
    // This is the slot of the one who is told. The 3 in the record is the player who has the
    // effect, and the two must not be mixed up.
    const int slot = g_pCharacterMgr->GetCharacterByClient(client)->tCharacterIndex;
    ForgetMessages();
    SendAttachFxListToPlayer(slot);
    const auto effect = HeardOnce<GAMEPROTO_SC_ATTACH_FX_ACK>(client, MSG_SC_ATTACH_FX_ACK);
    EXPECT_EQ(effect.m_Name, "Fire");
    EXPECT_EQ(effect.m_nPlayer, 3);
    EXPECT_EQ(effect.m_nValue, 8);

    RemoveAttachFxRecord(3);
    ForgetMessages();
    SendAttachFxListToPlayer(slot);
    // Without a record no message is sent at all, not even an empty list.
    EXPECT_EQ(engine.sent.messages.size(), 0u);
}

}  // namespace
