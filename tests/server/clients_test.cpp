/*
 * Lets clients join, leave and change their roles, and checks what the other clients and the
 * server application are told of it. The fixture starts a match, and the test engine records each
 * message with its receiver and its bits. The usual course is to join, to prepare the characters
 * and the room, to forget the messages so far, to do the one thing in question and to read the
 * record. Reports are compared down to single bytes, as their receivers depend on the layout. The
 * last tests call the senders of effects and health directly.
 */
#include "character/ai_controller.h"
#include "character/character_mgr.h"
#include "character/senders.h"
#include "player/player_obj.h"
#include "protocol/game_end.h"
#include "protocol/player.h"
#include "protocol/user_stat.h"
#include "rules/game_end_record.h"
#include "rules/round_mgr.h"
#include "shell/client_identity.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "tests/server/server_fixture.h"
#include "tests/support/reports.h"

namespace {

constexpr int kToServerApp = 10000;  ///< added to the numbers of what the server application hears
constexpr int kUserReport = kToServerApp + static_cast<int>(AppNotice::UserReport);
constexpr int kClientLeft = kToServerApp + static_cast<int>(AppNotice::ClientLeft);

class Clients : public ServerFixture {
protected:
    void SetUp() override {
        StartMatch();
        GetRoomInfo()->bStartWithAnyPlayer = false;
    }

    // For clients who are in the world and have a character, since the pointer is followed without
    // a check.
    CCharacter& CharacterOf(HCLIENT client) { return *g_pCharacterMgr->GetCharacterByClient(client); }

    /// The numbers of what was sent, of those that are listed, in order.
    std::vector<int> SentAmong(std::initializer_list<int> numbers) const {
        std::vector<int> sent;
        for (const SentMessage& message : engine.sent.messages) {
            const bool isToApp = message.to == SentMessage::To::ServerApp;
            MessageReader reader = message.Reader();
            // Notices to the application start with a number of eight bits, messages to clients
            // with one of sixteen. The same number may occur in both, hence the offset.
            const int number = static_cast<int>(reader.ReadBits(isToApp ? 8 : 16)) + (isToApp ? kToServerApp : 0);
            if (std::ranges::find(numbers, number) != numbers.end()) sent.push_back(number);
        }
        return sent;
    }

    // The bytes of the first user report on record, without the number in front, or nothing if
    // none was sent. A test that wants a later report has to forget the earlier ones.
    std::vector<std::uint8_t> UserStatImageSent() const {
        for (const SentMessage& message : engine.sent.messages) {
            if (!IsNotice(message, AppNotice::UserReport)) continue;
            MessageReader reader = message.Reader();
            reader.ReadBits(8);
            std::vector<std::uint8_t> image((message.bitCount - 8) / 8);
            reader.ReadRaw(image.data(), image.size() * 8);
            return image;
        }
        return {};
    }
};

TEST_F(Clients, LeavingIsToldInOrder) {
    const HCLIENT leaver = Join("leaver"), other = Join("other");
    CCharacter& character = CharacterOf(leaver);
    UserInfo& user = *GetUserInfoSlot(character.tCharacterIndex);
    user.nUserNumber = character.m_nUsn = 0x01020304;
    // Too long for its field, to show below where it is cut.
    user.szText3 = "a text of more than fourteen letters";
    character.m_tScore[kScoreKills] = 7;
    character.m_tScore[kScoreHeadDeaths] = 3;
    character.m_tScore[kScoreDamageGiven] = 513;
    character.m_nInventoryCount = 1;
    character.m_aInventory[0] = {.nId = 12, .nCount = 5, .nSerial = 99, .nUses = 6};
    engine.clock.milliseconds += 2999;
    // The leaver drives the computer players, so that his going has to hand this on to the other
    // client.
    g_pSShell->m_nAIController = character.tCharacterIndex;
    ForgetMessages();

    engine.LeaveWorld(leaver, 9);

    // The application hears first, then the clients. The last number of the list must not turn up:
    // it is listed to show that no host player is told when there is none.
    EXPECT_EQ(
        SentAmong({kUserReport, kClientLeft, MSG_SC_PLAYEROUT, MSG_SC_PLAYERALIVESTATE, MSG_SC_AICONTROLLER,
                   MSG_SC_HOST_USER_STAT}),
        (std::vector<int>{kUserReport, kClientLeft, MSG_SC_PLAYEROUT, MSG_SC_PLAYERALIVESTATE, MSG_SC_AICONTROLLER}));
    EXPECT_EQ(g_pSShell->m_nAIController, CharacterOf(other).tCharacterIndex);
    EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 1);

    const std::vector<std::uint8_t> image = UserStatImageSent();
    ASSERT_EQ(image.size(), 1192u);
    // Reads three bytes, the lowest first. The fourth byte of a 32-bit field is left out, so the
    // user number 0x01020304 shows as 0x020304.
    const auto number = [&](std::size_t at) { return image[at] | image[at + 1] << 8 | image[at + 2] << 16; };
    EXPECT_EQ(number(20), 7);
    EXPECT_EQ(image[24], 3);
    EXPECT_EQ(number(40), 0x020304);
    // Fourteen letters and a closing zero byte.
    EXPECT_EQ(std::string(image.begin() + 46, image.begin() + 61), std::string("a text of more\0", 15));
    // 513 is 0x0201: its two bytes differ, so a wrong order would be noticed.
    EXPECT_EQ(image[132] | image[133] << 8, 513);
    EXPECT_EQ(image[138], 1);
    EXPECT_EQ(number(140), 12);
    // The next entry is unused and has all bits set instead of zero. The numbers take four bytes
    // each, and the 120 bytes up to the counts at 260 have room for thirty.
    EXPECT_EQ(number(144), 0xFFFFFF);
    EXPECT_EQ(number(260), 5);
    EXPECT_EQ(number(384), 99);
    EXPECT_EQ(number(624), 6);
    EXPECT_EQ(number(872), 0);
    // Whole seconds: the 2999 milliseconds from above are cut to 2.
    EXPECT_EQ(number(976), 2);
    EXPECT_EQ(number(1112), 0);
}

TEST_F(Clients, HostPlayerHearsOfLeavers) {
    const HCLIENT host = Join("host"), leaver = Join("leaver");
    // With a host player the numbers of a leaver go to him and not to the application, which is
    // why no user report is found below.
    g_pSShell->m_nHostSlot = CharacterOf(host).tCharacterIndex;
    CharacterOf(leaver).m_tScore[kScoreDeaths] = 4;
    ForgetMessages();
    engine.LeaveWorld(leaver);
    const auto stat = HeardOnce<GAMEPROTO_SC_HOST_USER_STAT>(host, MSG_SC_HOST_USER_STAT);
    EXPECT_EQ(stat.m_nDeaths, 4);
    EXPECT_EQ(UserStatImageSent().size(), 0u);
    engine.LeaveWorld(host);
    EXPECT_EQ(UserStatImageSent().size(), 1192u) << "his own line closes: the application hears of him";
}

TEST_F(Clients, ReportIsForThoseWhoComeAfterTheEnd) {
    EXPECT_EQ(Heard(Join("early"), MSG_SC_GAMEEND).size(), 0u);

    const auto report = NewGameEndReport();
    report->m_nWinnerScore = 5;
    g_pRoundMgr->m_bGameEnded = false;
    SendGameEndToClients(*report);
    SendGameEndToServerApp(*report);
    // Eight bits for the number of the notice, then the report of 24056 bytes.
    EXPECT_EQ(engine.sent.messages.back().bitCount, 8u + 24056 * 8);
    ForgetMessages();

    // The report went out before this client came, so he must get it on joining.
    const HCLIENT late = Join("late");
    const auto heard = HeardOnce<GAMEPROTO_SS_GAMEEND>(late, MSG_SC_GAMEEND);
    EXPECT_EQ(heard.m_nWinnerScore, 5u);

    // Who leaves now is in the report already.
    ForgetMessages();
    engine.LeaveWorld(late);
    EXPECT_EQ(SentAmong({kUserReport, kClientLeft, MSG_SC_PLAYEROUT}), std::vector<int>{});
    // His character is removed all the same, and only the early client is left.
    EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 1);
}

/// The one who drives the computer players leaves as the last one: the next who comes must do it.
TEST_F(Clients, NextClientDrivesComputerPlayers) {
    engine.LeaveWorld(Join("first"));
    EXPECT_EQ(g_pSShell->m_nAIController, kNoPlayer);
    const HCLIENT second = Join("second");
    EXPECT_EQ(g_pSShell->m_nAIController, CharacterOf(second).tCharacterIndex);
}

TEST_F(Clients, ControllerMovesAwayFromPlayersWhoHaveIt) {
    const HCLIENT first = Join(), second = Join();
    const std::uint8_t firstSlot = CharacterOf(first).tCharacterIndex, secondSlot = CharacterOf(second).tCharacterIndex;
    g_pSShell->m_nAIController = firstSlot;
    FindAndSetAIControllerIndex();
    EXPECT_EQ(g_pSShell->m_nAIController, secondSlot);
    // An observer can't take over, so a further call leaves the second player in charge. Once he
    // counts as a computer player too, nobody is left.
    CharacterOf(first).m_nCharacterKind = kCharacterObserver;
    FindAndSetAIControllerIndex();
    EXPECT_EQ(g_pSShell->m_nAIController, secondSlot);
    GetUserInfoSlot(secondSlot)->bComputer = true;
    FindAndSetAIControllerIndex();
    EXPECT_EQ(g_pSShell->m_nAIController, kNoPlayer);
}

// A line of the client and the seat expected for it. A slot of -1 means that he gets no character.
struct OptionCase {
    const char* line;
    const char* name;
    int slot;
    int team;
    std::array<std::uint16_t, 4> weapons;
};

class ClientOptions : public Clients, public testing::WithParamInterface<OptionCase> {};

TEST_P(ClientOptions, SeatTestClients) {
    const OptionCase& expected = GetParam();
    // The seats of the started match are cleared, so that name, team and weapons can only come
    // from the line.
    for (int slot = 0; slot < kMaxPlayers; ++slot) *GetUserInfoSlot(slot) = {};
    const HCLIENT client = engine.AddClient(expected.line);
    const ClientIdentity identity = ParseClientUserName(client);
    EXPECT_EQ(identity.name, expected.name);
    engine.EnterWorld(client);
    if (expected.slot < 0) {
        EXPECT_EQ(g_pCharacterMgr->GetCharacterCount(), 0);
        return;
    }

    const UserInfo& user = *GetUserInfoSlot(expected.slot);
    EXPECT_EQ(user.szUserID, expected.name);
    EXPECT_EQ(user.nTeam, expected.team);
    for (int i = 0; i < 4; ++i) EXPECT_EQ(user.tBag[0].anWeapon[i], expected.weapons[i]);
    EXPECT_EQ(CharacterOf(client).tCharacterIndex, expected.slot);
}

// The first name has sixteen characters and is cut to twelve. Team 0 starts at slot 0, while team
// 1 and no team at all, which is stored as 255, both lead to slot 8. The last weapon given fills
// the places that remain: 3,4 becomes 3, 4, 4, 4. Capitals don't matter for the weapons, but the
// word for the name must be written exactly, or the whole line is taken as the name and nobody is
// seated.
INSTANTIATE_TEST_SUITE_P(
    Lines, ClientOptions,
    testing::Values(OptionCase{"-UserName=sixteenletterss1 -Team=1", "sixteenlette", 8, 1, {11, 1, 5, 7}},
                    OptionCase{"-Team=0 -weapons=3 -UserName=a", "a", 0, 0, {3, 3, 3, 3}},
                    OptionCase{"-UserName=b -WEAPONS=3,4", "b", 8, 255, {3, 4, 4, 4}},
                    OptionCase{"-username=b", "-username=b", -1, 0, {}}));

TEST_F(Clients, LastSlotOfANameGivesTheTeam) {
    // The same name has two slots that disagree. Being an observer comes from slot 2, but the team
    // from slot 5, and this is the hidden team, which makes him a ghost.
    for (const std::uint8_t slot : {2, 5})
        *GetUserInfoSlot(slot) = {.bInUse = true, .szUserID = "anna", .bObserver = slot == 2, .nTeam = slot};
    GetRoomInfo()->nGameType = kGameTypeGhostElimination;
    GetRoomInfo()->nHiddenTeam = 5;
    const HCLIENT client = Join("anna");
    EXPECT_EQ(CharacterOf(client).m_nCharacterKind, kCharacterObserver);
    EXPECT_TRUE(CharacterOf(client).m_bFuryGhost);
    EXPECT_EQ(Heard(client, MSG_SC_HIDDEN_TEAM_INDEX).at(0).ReadBits(8), 5u);
}

// --- Senders

TEST_F(Clients, EffectsNeedAPlace) {
    const LTVector place{1, 2, 3};
    const LTRotation rotation;
    const HOBJECT object = CharacterOf(Join()).m_hObject;
    ForgetMessages();
    log.clear();
    // The flag promises a position of its own, but none is passed, so the effect is dropped with
    // an error.
    PlayClientFX("smoke", object, {}, nullptr, nullptr, nullptr, kClientFXOwnPosition);
    EXPECT_TRUE(engine.sent.messages.empty());
    EXPECT_EQ(CountLogged("ERROR in PlayClientFX()!  Invalid position specified for FX: smoke!"), 1);

    PlayClientFX("smoke", object, {}, &place, &rotation, &place, kClientFXOwnPosition);
    ASSERT_EQ(engine.sent.messages.size(), 1u);
    EXPECT_EQ(engine.sent.messages[0].position, place);
    // Number, text, flags, place, rotation, the target with its place, the object, an end mark.
    EXPECT_EQ(engine.sent.messages[0].bitCount, 16u + 48 + 32 + 96 + 128 + 8 + 32 + 96 + 8 + 32 + 1);
}

TEST_F(Clients, HealthIsShownInMatchesAgainstMonsters) {
    const HCLIENT client = Join();
    CCharacter& attacker = CharacterOf(client);
    attacker.m_tScore[kScoreAIKillScore] = 2000000000;
    ForgetMessages();
    // In a team match nothing at all is sent, though the arguments are the same as below.
    SendHPInfo(attacker.m_hObject, 50, 1, true, &attacker, nullptr);
    EXPECT_TRUE(engine.sent.messages.empty());

    GetRoomInfo()->nGameType = kGameTypeAI;
    SendHPInfo(attacker.m_hObject, 50, 1, true, &attacker, nullptr);
    MessageReader info = Heard(client, MSG_SC_HP_INFO).at(0);
    info.ReadObject();
    EXPECT_EQ(info.ReadBits(32), 50u);
    EXPECT_EQ(info.ReadBits(8), 1u);
    EXPECT_EQ(info.ReadBits(1), 1u);
    // Each reading moves the reader on, so this field has to be passed over to get to the score.
    info.ReadBits(32);
    // The score of two thousand million is cut to the highest value that is sent.
    EXPECT_EQ(info.ReadBits(32), 99999998u);
}

}  // namespace
