// Votes, pings, effects and the other small things that clients tell each other.

#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/combat.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "tests/player/life_fixture.h"
#include "tests/support/played_match.h"

namespace {

// Puts two opponents into a running team fight: player in slot 0 on team 0, enemy in slot 8 on
// team 1. The teams are written into the user slots as well, since the handlers under test run
// against that room data.
struct SocialRequests : LifeFixture {
    SocialRequests() : LifeFixture({"(VVIPBuffFlag 61)"}) {}

    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
        enemy = &AddPlayer(8, 1);
        GetUserInfoSlot(0)->nTeam = 0;
        GetUserInfoSlot(8)->nTeam = 1;
    }

    CPlayerObj* player = nullptr;
    CPlayerObj* enemy = nullptr;
};

struct RadioCalls : PlayedMatch {};

}  // namespace

// Three players are present, so five votes from one of them would be a majority if votes were
// merely counted. The enemy's vote makes two different voters out of three, which is enough
// although slot 1 never votes.
TEST_F(SocialRequests, OneVoteForEachPlayer) {
    AddPlayer(1, 0);
    g_pRoundMgr->StartDecisionVote();
    for (int i = 0; i < 5; ++i) player->OnGoDecision({});
    EXPECT_FALSE(g_pRoundMgr->m_bDecisionReached);
    enemy->OnGoDecision({});
    EXPECT_TRUE(g_pRoundMgr->m_bDecisionReached);
}

// The slot in the request has to be the sender's own: 8 (the enemy) and 255 reach nobody, while 0
// is passed on to the enemy.
TEST_F(SocialRequests, NobodyStunsOthers) {
    for (const int slot : {8, 255}) player->OnStunPlayer({.m_nPlayer = static_cast<std::uint8_t>(slot)});
    EXPECT_EQ(CountHeard(*enemy, MSG_SC_STUN_PLAYER), 0u);
    player->OnStunPlayer({.m_nPlayer = 0});
    EXPECT_EQ(CountHeard(*enemy, MSG_SC_STUN_PLAYER), 1u);
}

// The newline inside the text and the escape character each become a question mark, so one chat
// message can't start a second log line or send terminal codes. The single newline at the end is
// the log's own.
TEST_F(SocialRequests, ChatIsOneLineInTheLog) {
    std::string log;
    engine.onPrint = [&](PrintLevel, std::string_view text) { log += text; };
    player->OnChat({.m_Text = std::string_view("/log one\ntwo\x1b[2J")});
    // The callback holds a reference to the local string, so it is taken out before the string
    // goes out of scope.
    engine.onPrint = {};
    EXPECT_EQ(log, "/log one?two?[2J\n");
}

TEST_F(SocialRequests, ARoundKickEndsAfterItsStart) {
    const auto request = [](bool start) {
        GAMEPROTO_CS_REQ_ROUNDKICK kick;
        kick.m_nPlayer = 0;
        kick.m_bStart = start;
        return kick;
    };
    // Protection needs both a game against the AI and a gauge of 10000. 9999 is too little there,
    // and a full gauge is no help in a team match.
    const struct {
        int gameType;
        float gauge;
        bool isProtected;
    } cases[] = {{kGameTypeTeamMatch, 10000, false}, {kGameTypeAI, 9999, false}, {kGameTypeAI, 10000, true}};
    for (const auto& [gameType, gauge, isProtected] : cases) {
        GetRoomInfo()->nGameType = gameType;
        player->m_fRoundKickGauge = gauge;
        player->m_bSuperMode = false;
        player->OnReqRoundKick(request(true));
        player->OnReqRoundKick(request(false));
        // Looked at after the end request too: the end of a kick that was granted doesn't cut the
        // protection short.
        EXPECT_EQ(player->m_bSuperMode, isProtected) << gameType << ' ' << gauge;
    }
    // This start is left open across a respawn. The end that arrives in the new life is forgiven
    // once; the next one has no start at all, and the client is dropped.
    player->OnReqRoundKick(request(true));
    player->Respawn(false, 0, -1);
    player->OnReqRoundKick(request(false));  // of the life before
    RunFrames();
    EXPECT_TRUE(engine.IsConnected(player->m_hClient));
    player->OnReqRoundKick(request(false));
    RunFrames();
    EXPECT_FALSE(engine.IsConnected(player->m_hClient));
}

TEST_F(SocialRequests, WatchingAnEnemyIsReported) {
    player->On3rdPlayerIndex({.m_nPlayer = 0});
    EXPECT_EQ(player->m_fKickTimer, 0);
    player->On3rdPlayerIndex({.m_nPlayer = 8});
    EXPECT_GT(player->m_fKickTimer, 0);
    EXPECT_EQ(player->m_n3rdPlayerIndex, 8) << "the view changes all the same";
    // The low byte of 0x1008 is 8, so an index cut down to a byte would pass for the enemy's slot.
    // The full value has to be checked, and it gives kNoPlayer.
    player->On3rdPlayerIndex({.m_nPlayer = 0x1008});
    EXPECT_EQ(player->m_n3rdPlayerIndex, kNoPlayer);
}

TEST_F(SocialRequests, EffectsNeedARoundAndTheRightTeam) {
    // With team 1 as the bomb team, kind 1 goes through for slot 8 and kind 2 for slot 0. The
    // other combinations, an unknown slot and a round that hasn't started send nothing.
    GetRoomInfo()->nBombTeam = 1;
    const auto attach = [this](std::uint8_t kind, std::uint8_t slot) {
        ForgetMessages();
        player->OnAttachFx({.m_nKind = kind, .m_nPlayer = slot, .m_Name = "smoke"});
        return CountHeard(*enemy, MSG_SC_ATTACH_FX_ACK);
    };
    EXPECT_EQ(attach(1, 0), 0u);
    EXPECT_EQ(attach(1, 8), 1u);
    EXPECT_EQ(attach(2, 0), 1u);
    EXPECT_EQ(attach(3, 8), 0u);
    EXPECT_EQ(attach(2, 99), 0u);
    g_pRoundMgr->m_bRoundStarted = false;
    EXPECT_EQ(attach(2, 0), 0u);
}

TEST_F(SocialRequests, MarksOnTheMapTakeTheirTime) {
    CWeapon& weapon = Give(*player, 0, kTargetSlotPrimary);
    player->m_pWeapon = &weapon;
    GAMEPROTO_CS_VVIP_THERE request;
    request.m_vPosition = {1, 2, 3};
    // The clock stands still between the two requests, so the second comes no time after the first
    // and is refused.
    engine.SetMilliseconds(5000);
    player->OnVvipThere(request);
    player->OnVvipThere(request);
    const auto own = Heard<GAMEPROTO_SC_VVIP_THERE>(*player, MSG_SC_VVIP_THERE_RES);
    ASSERT_EQ(own.size(), 2u);
    EXPECT_TRUE(own[0].m_bGranted);
    EXPECT_EQ(own[0].m_nTeam, 0);
    EXPECT_FALSE(own[1].m_bGranted);
    EXPECT_EQ(own[1].m_nPlayer, kNoPlayer);
    EXPECT_EQ(CountHeard(*enemy, MSG_SC_VVIP_THERE_RES), 1u) << "a refusal is no news for others";
}

TEST_F(RadioCalls, AreForOnesOwnSideOrForAll) {
    constexpr int kObserver = 2;
    // Slots 0 and 1 are on one side and 8 is on the other. The observer has a slot among the first
    // ones, yet his call to his own side reaches none of the three listeners.
    host::Room game{.users = Users({0, 1, kObserver, 8})};
    game.users[kObserver].isObserver = true;
    Begin(game);
    const auto call = [this](int caller, bool isToAll) {
        ForgetMessages();
        GAMEPROTO_CS_RADIO_MSG request;
        request.m_bToAll = isToAll;
        At(caller).Say(MSG_CS_RADIO_MSG, request);
        std::vector<int> listeners;
        // Exactly one message counts as hearing, so a listener who got the call twice would be
        // missing from the list. The caller is asked as well, because he hears himself.
        for (const int slot : {0, 1, 8})
            if (At(slot).CountHeard(MSG_SC_RADIO_MSG) == 1) listeners.push_back(slot);
        return listeners;
    };
    EXPECT_EQ(call(0, false), (std::vector{0, 1}));
    EXPECT_EQ(call(0, true), (std::vector{0, 1, 8}));
    EXPECT_EQ(At(0).Character().m_tMatchRecord.m_nRadioUses, 2);
    EXPECT_EQ(call(kObserver, false), std::vector<int>()) << "he sees both";
    EXPECT_EQ(call(kObserver, true), (std::vector{0, 1, 8}));
}
