// Messages out of order, broken ones, and what happens to whoever sends them.

#include "cheat/options.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "rules/round_end_bomb.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"
#include "tests/server/server_fixture.h"

namespace {

// The tests here play a client that misbehaves in a running match: requests go in through the
// client's connection or straight to the player object, and the answers are read back from the
// notices sent and the lines logged.
class Integrity : public ServerFixture {
protected:
    void SetUp() override {
        StartMatch();
        client = Join();
        player = dynamic_cast<CPlayerObj*>(g_pServer->ClientObject(client));
        ASSERT_NE(player, nullptr);
        g_pRoundMgr->m_bEverybodyReady = true;
        // Joining sends messages and writes log lines of its own; both are dropped so that the
        // tests count just what they cause.
        ForgetMessages();
        log.clear();
    }

    // Sends the 16-bit number and nothing after it, so a handler that expects a body finds none.
    void SendNumber(int number) {
        MessageWriter message;
        message.WriteBits(static_cast<std::uint32_t>(number), 16);
        Send(client, message);
    }
    /// The codes of the kick notices so far.
    std::vector<int> Kicks() const {
        std::vector<int> codes;
        for (const auto& notice : Heard<GAMEPROTO_SC_SERVER_KICKED>(client, MSG_SC_SERVER_KICKED)) {
            // EXPECT and not ASSERT, because the fatal macros of GoogleTest return without a value
            // and don't compile in a function that returns one.
            EXPECT_EQ(notice.m_nMajorCode, 2);
            codes.push_back(notice.m_nMinorCode);
        }
        return codes;
    }
    std::vector<std::string> Logged(std::string_view beginning) const {
        std::vector<std::string> lines;
        std::ranges::copy_if(log, std::back_inserter(lines),
                             [=](const std::string& line) { return line.starts_with(beginning); });
        return lines;
    }

    HCLIENT client;
    CPlayerObj* player = nullptr;
};

TEST_F(Integrity, MessagesWithoutHandlerAreOnlyLogged) {
    constexpr std::string_view kLine = "ERROR!!!! - OBJECT_OnMessage()_Unhandled Message";
    for (const int number : {0, 1, 2, 21, 240, 561, 563, 781, 783, 1176, 65535}) {
        // Cleared for each number, so that the size of 1 below belongs to this number and not to
        // an earlier one.
        log.clear();
        SendNumber(number);
        EXPECT_EQ(Logged(kLine).size(), 1u) << number;
    }
    log.clear();
    // These have handlers, so even without a body they must neither be logged as unhandled nor
    // lead to a kick.
    for (const int number : {MSG_CS_FROGJUMP, MSG_CS_TECHCARD_ACTIVE_PLAY, MSG_CS_WAVE_MARKSMAN_FIRE_SECURITY_CHECK})
        SendNumber(number);
    EXPECT_TRUE(Logged(kLine).empty());
    EXPECT_TRUE(Kicks().empty());
}

TEST_F(Integrity, ABrokenMessageIsReportedWhereItsCheckCounts) {
    // Both messages are broken in the same way, yet the bare ping is let pass and the bare name is
    // reported with minor code 5.
    SendNumber(MSG_CS_PING);
    EXPECT_TRUE(Kicks().empty());
    SendNumber(MSG_CS_PLAYERNAME);
    EXPECT_EQ(Kicks(), std::vector{5});
    EXPECT_TRUE(Logged("OnHackDetected(Reason:2)").at(0).ends_with("CODE : 5 MESSAGEID : 22"));
}

TEST_F(Integrity, AWrongSequenceDoesntStopTheMessage) {
    // The sequence 77 isn't the one due after joining: it counts as one miss, and the animation is
    // passed on all the same.
    GAMEPROTO_CS_PV_ANIM request{.m_Animation = {.m_nAnimation = 3}};
    request.m_nSequence = 77;
    Send(client, Pack(MSG_CS_PV_ANIM, request));
    EXPECT_EQ(player->m_nSequenceMisses, 1);
    EXPECT_EQ(Heard(client, MSG_SC_PV_ANIM).size(), 1u);
}

/// Honest clients send such messages now and then, and must not be dropped for it.
TEST_F(Integrity, WhatIsNoNumberIsIgnored) {
    // Sends the same request with infinity and then with 1. The second run proves that the request
    // is otherwise valid, so the silence in the first is due to the number alone.
    const auto check = [this](MessageNumber number, MessageNumber notice, const auto& make) {
        for (const float value : {INFINITY, 1.0f}) {
            ForgetMessages();
            auto request = make(value);
            // The next sequence in line, cast to a byte so that 255 is followed by 0; otherwise
            // the check would count misses of its own.
            request.m_nSequence = static_cast<std::uint8_t>(player->m_nLastSequence + 1);
            Send(client, Pack(number, request));
            EXPECT_EQ(Heard(client, notice).size(), value == 1 ? 1u : 0u) << GetMessageName(number) << ' ' << value;
            // An ignored request still moves the sequence on, or the client's next message would
            // look like a miss.
            EXPECT_EQ(player->m_nLastSequence, request.m_nSequence) << GetMessageName(number);
            EXPECT_TRUE(Kicks().empty());
        }
    };
    // With the value 1 each request has to be answered, so the player is alive, has acknowledged
    // his respawn and carries the bomb.
    player->m_bAlive = player->m_bRespawnAck = true;
    player->SetWeaponSlotItem(kTargetSlotBomb, CreateWeapon(FindBombWeapon(), player->tCharacterIndex));
    check(MSG_CS_VELANDROT, MSG_SC_VELOCITY, [](float value) {
        return GAMEPROTO_CS_VELANDROT{.m_vPosition = {value, 0, 0}};
    });
    check(MSG_CS_SPRAY, MSG_SC_SPRAY, [](float value) {
        return GAMEPROTO_CS_SPRAY{.m_Spray = {.m_vDirection = {0, 0, value}}};
    });
    check(MSG_CS_START_SETUP_C4, MSG_SC_START_SETUP_C4,
          [](float value) { return GAMEPROTO_CS_START_SETUP_C4{.m_fTime = value, .m_nPlayer = 0}; });
    EXPECT_EQ(player->m_nSequenceMisses, 0);
}

TEST_F(Integrity, EachFurtherFaultIsReportedAgain) {
    // Repeating 9 is a miss every time, and reports start with the fourth: calls four to six give
    // three times 6. Each bare name message then adds another 6 for its sequence and a 5 for its
    // missing body.
    for (int i = 0; i < 6; ++i) player->CheckMessageSequence(9);
    const float deadline = player->m_fKickTimer;
    for (int i = 0; i < 2; ++i) SendNumber(MSG_CS_PLAYERNAME);
    EXPECT_EQ(Kicks(), (std::vector{6, 6, 6, 6, 5, 6, 5}));
    // Later faults send further notices but don't put off the kick.
    EXPECT_EQ(player->m_fKickTimer, deadline);
    EXPECT_EQ(Logged("[2_6]Final").size(), 1u) << "the log would fill the disk";
}

TEST_F(Integrity, TheMouseTellsOfTurningFirst) {
    MessageWriter message;
    message.WriteBits(MSG_CS_UPDATE_MOUSE_REQ, 16);
    // Thirteen zero bits stand before the floats, of which the first must arrive as yaw and the
    // second as pitch.
    message.WriteBits(0, 13);
    for (const float value : {1.0f, 2.0f, 0.0f, 0.0f}) message.WriteFloat(value);
    Send(client, message);
    EXPECT_EQ(player->GetAutoAimInfo().m_fBaseYaw, 1) << "as in a shot";
    EXPECT_EQ(player->GetAutoAimInfo().m_fBasePitch, 2);
}

TEST_F(Integrity, OnlyWhoPractisesEndsTheMatch) {
    GAMEPROTO_CS_TUTORIAL_END request;
    // Nothing here resets the flag between the two, so the team match, which must leave it false,
    // comes first.
    for (const int gameType : {kGameTypeTeamMatch, kGameTypeTutorial}) {
        GetRoomInfo()->nGameType = gameType;
        Send(client, Pack(MSG_CS_TUTORIAL_END, request));
        EXPECT_EQ(g_pRoundMgr->m_bTutorialEnded, gameType == kGameTypeTutorial);
    }
}

TEST_F(Integrity, TheFourthMissIsReportedWithTheHistory) {
    player->m_nLastSequence = 253;
    player->m_nMessage = 7;
    // Nineteen calls run through 254, 255 and 0 to 16 without a gap.
    for (int sequence = 254; sequence < 254 + 19; ++sequence) player->CheckMessageSequence(sequence & 0xFF);
    EXPECT_EQ(player->m_nSequenceMisses, 0) << "it begins again after 255";

    // After 16 each of these is a miss: 100 instead of 17, 100 instead of 101, 102 instead of 101.
    // The 200 below is the fourth.
    for (const int sequence : {100, 100, 102}) player->CheckMessageSequence(static_cast<std::uint8_t>(sequence));
    EXPECT_TRUE(Kicks().empty());
    player->CheckMessageSequence(200);
    EXPECT_EQ(Kicks(), std::vector{6});
    // The history holds 19 + 4 = 23 checks: two lines take the first twenty and the final one the
    // last three. Sequences are printed as signed bytes, the received one before its predecessor,
    // so 254 after 253 reads -2,-3 and 200 reads -56.
    ASSERT_EQ(Logged("[2_6]MsgID:").size(), 2u);
    EXPECT_TRUE(Logged("[2_6]MsgID:")[0].starts_with("[2_6]MsgID:0,7,-2,-3__0,7,-1,-2__0,7,0,-1__"));
    EXPECT_EQ(Logged("[2_6]Final"),
              std::vector<std::string>{"[2_6]Final MsgID:0,7,100,100__0,7,102,100__0,7,-56,102__"});

    // These 299 calls go on from 200 in order, far more than the history keeps; the oldest entries
    // make way and the newest, 499 & 0xFF = 243, stays at the back.
    for (int sequence = 201; sequence < 500; ++sequence) player->CheckMessageSequence(sequence & 0xFF);
    EXPECT_EQ(player->m_SequenceHistory.size(), 50u);
    EXPECT_EQ(player->m_SequenceHistory.back().m_nReceived, 499 & 0xFF);
}

TEST_F(Integrity, TheFirstAnnouncedKickHolds) {
    // A negative delay arms the timer with 2, and the later request for 5 doesn't move it.
    player->ArmKickTimer(-1);
    EXPECT_EQ(player->m_fKickTimer, 2);
    player->ArmKickTimer(5);
    EXPECT_EQ(player->m_fKickTimer, 2);

    g_pRoundMgr->m_bEverybodyReady = false;
    // Ten frames of half a second make 5 seconds, well past the timer's 2.
    for (int i = 0; i < 10; ++i) engine.RunFrame(0.5f);
    EXPECT_FALSE(engine.IsConnected(client)) << "a kick before the match counts as well";
}

TEST_F(Integrity, ACheatCheckLeavesItsFirstReason) {
    CEarthHackOption option;
    player->NotifyHacking(option, 0);
    EXPECT_EQ(Logged("Hack Code Error").size(), 1u) << "its options were never loaded";
    EXPECT_EQ(player->m_fKickTimer, 0);

    option.m_nCode = 9;
    // Both sub codes are announced to the client, but the kick record keeps 3, the first.
    for (const int subCode : {3, 4}) player->NotifyHacking(option, subCode);
    EXPECT_EQ(Heard(client, MSG_SC_NOTIFY_HACKING).size(), 2u);
    EXPECT_EQ(player->m_fKickTimer, 5);
    KickInfo info;
    EXPECT_TRUE(player->GetKickInfo(info));
    EXPECT_TRUE(info.m_bSet);
    EXPECT_EQ(info.m_nCode, 9);
    EXPECT_EQ(info.m_nSubCode, 3);
    EXPECT_EQ(info.m_nKickPoint, 100);
}

TEST_F(Integrity, TheProbeOfThePositionCheckGoesWithItsPlayer) {
    const HOBJECT probe = g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), {})->m_hObject;
    player->GetHackState().m_hProbe = probe;
    engine.RemoveClient(client);
    // The removal gets two frames to take effect before the probe's handle is looked up.
    RunFrames(2);
    EXPECT_EQ(g_pServer->ObjectOf(probe), nullptr);
}

TEST_F(Integrity, DamageLogHasAFileForEachDay) {
    const std::filesystem::path before = std::filesystem::current_path(), logs = folder / "logs";
    std::filesystem::create_directories(logs);
    // The log goes to the current directory. That belongs to the whole process, so it is set back
    // before the checks.
    std::filesystem::current_path(logs);
    WriteDamageValidCheckLog("[Invalid Damage][Anna]");
    // A percent sign has to come through as plain text and not be taken for a format.
    WriteDamageValidCheckLog("100% sure");
    std::filesystem::current_path(before);

    const std::filesystem::path file = *std::filesystem::directory_iterator(logs);
    EXPECT_TRUE(file.filename().string().starts_with("DamageValidCheckLog_20")) << file;
    std::ifstream lines(file);
    std::string first, second;
    std::getline(lines, first);
    std::getline(lines, second);
    // The first ten characters of a line are left out of the comparison; substr throws if the line
    // is shorter than that.
    EXPECT_EQ(first.substr(10), "[Invalid Damage][Anna]");
    EXPECT_EQ(second.substr(10), "100% sure");
}

}  // namespace
