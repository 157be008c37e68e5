/*
 * Sends numbers and messages through a small table of requests and checks which handler runs and
 * what the caller gets back. A row joins a number to an Answer made from a method of TestPlayer,
 * and may add a condition. The handlers note their calls in m_Calls, as the value read or as -1
 * where there is none.
 */
#include "player/dispatch.h"

#include "shell/room_info.h"
#include "tests/support/match_fixture.h"

namespace {

struct Request : GAMEPROTO_CS_COMMON<Request> {
    std::uint8_t m_nValue = 0;
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

/// A mode's player with requests of its own.
class TestPlayer : public CPlayerObj {
public:
    void OnRead(const Request& request) { m_Calls.push_back(request.m_nValue); }
    // Takes the message unread, and its result is passed on by Answer.
    bool OnRaw(MessageReader message) { return message.ReadBits(8) == 1; }
    void OnNothing() { m_Calls.push_back(-1); }

    std::vector<int> m_Calls;
};

constexpr ClientRequest kRequests[] = {
    {10, Answer<&TestPlayer::OnRead>},
    {20, Answer<&TestPlayer::OnRead>, kSkipBroken},
    {30, Answer<&TestPlayer::OnNothing>},
    {40, Answer<&TestPlayer::OnNothing>, kOfLiving},
    {50, Answer<&TestPlayer::OnNothing>, kForPractice},
};

}  // namespace

struct ClientRequests : MatchFixture {};

TEST_F(ClientRequests, ReachTheirHandler) {
    StartMatch();
    TestPlayer player;
    MessageWriter right, broken;
    Request request;
    request.m_nValue = 7;
    request.Write(right);
    // Five bits where the field needs eight. Row 10 still calls its handler, with the value 0,
    // while row 20 skips it; both count as handled.
    broken.WriteBits(0, 5);
    for (int number : {10, 20, 30}) EXPECT_TRUE(HandleRequest(kRequests, player, number, right)) << number;
    EXPECT_EQ(player.m_Calls, (std::vector{7, 7, -1}));

    player.m_Calls.clear();
    for (int number : {10, 20}) EXPECT_TRUE(HandleRequest(kRequests, player, number, broken)) << number;
    EXPECT_EQ(player.m_Calls, std::vector{0}) << "only 20 leaves a broken message alone";

    // Numbers before and between the rows belong to nobody, and only these return false.
    for (int number : {0, 11, 31}) EXPECT_FALSE(HandleRequest(kRequests, player, number, right)) << number;

    MessageWriter one;
    one.WriteBits(1, 8);
    EXPECT_TRUE(Answer<&TestPlayer::OnRaw>(player, one, 0));
    EXPECT_FALSE(Answer<&TestPlayer::OnRaw>(player, broken, 0)) << "what the handler says is the answer";
}

TEST_F(ClientRequests, AreForWhomTheirRowNames) {
    StartMatch(kGameTypeTeamMatch);
    TestPlayer player;
    const auto isHandled = [&](int number) {
        player.m_Calls.clear();
        // A request that is refused for its condition also returns true, so only the list tells
        // whether the handler ran.
        EXPECT_TRUE(HandleRequest(kRequests, player, static_cast<std::uint16_t>(number), MessageWriter()));
        return !player.m_Calls.empty();
    };
    for (const bool isAlive : {true, false}) {
        player.m_bAlive = isAlive;
        EXPECT_TRUE(isHandled(30));
        EXPECT_EQ(isHandled(40), isAlive);
    }
    RoomInfo& room = *GetRoomInfo();
    // Either the setting of the room or the game type is enough for kForPractice, so each is tried
    // without the other.
    room.bStartWithAnyPlayer = false;
    EXPECT_FALSE(isHandled(50));
    room.bStartWithAnyPlayer = true;
    EXPECT_TRUE(isHandled(50));
    room.bStartWithAnyPlayer = false;
    room.nGameType = kGameTypeWeaponTraining;
    EXPECT_TRUE(isHandled(50));
}
