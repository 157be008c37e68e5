// Camera shots that a map shows by itself, switches that only its events know, and missions.
#include "ai/level/camera_events.h"
#include "ai/level/event_switch.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "protocol/level_events.h"
#include "protocol/object_messages.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/ai/level/events_fixture.h"

namespace {

struct MapEvents : PlayedMatch {};
struct Missions : EventsFixture {};

TEST_F(MapEvents, CameraShotsComeInEveryRound) {
    engine.SetTable(kOptionsTable, host::ParseHostTable("name:t value:i\nUSE_AI_MODE 1\n", "000_options.txt"));
    // The first round shows rows 1, 2 and 4, told apart by their seconds: 1, 2 and 3. Row 1 starts
    // at 2.5 and leads to row 2, which names rows 3 and 4; row 3 would wait until 99. The three
    // end at 8.5, within the ten seconds run below. Row 4 names row 2 again, which must not start
    // a second time. Rows 6 and 7 differ in map and game type.
    engine.SetTable(kEventCameraTable, host::ParseHostTable(R"(
number:i map:i game_type:i stage:i round:i start_time:f link:i unused_7:i duration:f text_1..5:t next:i end:i
1 11 11 0 1  2.5 0 0  1 First  - - - -  2 0
2 11 11 0 1  0   1 0  2 Second - - - -  3 4
3 11 11 0 1  99  0 0  9 Never  - - - -  0 0
4 11 11 0 1  0   1 0  3 Last   - - - -  2 0
5 11 11 0 2  5   0 0  5 Second - - - -  0 0
6 12 11 0 1  0   0 0  9 Never  - - - -  0 0
7 11 24 0 1  0   0 0  9 Never  - - - -  0 0
)",
                                                            "047_event_cameras.txt"));
    Begin({.gameType = kGameTypeAI, .winType = 5, .users = {{8, {.character = 1, .weapons = {101}}}}});
    const auto shown = [&] {
        std::vector<float> seconds;
        for (const auto& shot : At(8).Heard<GAMEPROTO_SC_EVENT_CAMERA>(MSG_SC_EVENT_START_CAMERA))
            seconds.push_back(shot.m_fSeconds);
        return seconds;
    };
    for (int round = 0; round < 2; ++round) {
        Run(10);
        EXPECT_EQ(shown(), (std::vector<float>{1, 2, 3}));
        // Without this the second pass would still hold the three shots of the first.
        ForgetMessages();
        g_pRoundMgr->StartRound();
    }
    Run(6);
    // Row 5 starts at 5. Six seconds of the old level have passed, so a clock that ran on would
    // show it within the four seconds after EndLevel; it has to wait for the three after those.
    ForgetMessages();
    RoundEndEventAI::GetInstance().EndLevel(2);
    Run(4);
    EXPECT_EQ(shown(), std::vector<float>{}) << "its time counts from the start of its level";
    Run(3);
    EXPECT_EQ(shown(), std::vector<float>{5});
}

/// Its time begins with broken objects. Who joins before tells nobody that it runs.
TEST_F(Missions, BeginWithNoNewcomer) {
    SetRows("053_ai_bonus_missions", "11 0 2 60 3 0 0 1\n");
    SetEvents({{.id = 1, .action = 0, .param = 1001}});
    // User 10 is held back until the mission runs, so that its start message can be told from the
    // one that user 8 got.
    away = {10};
    Begin({.gameType = kGameTypeAI, .winType = 5, .users = Users({8, 9, 10})});
    Fire(1);
    Run(2);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI_BONUS_STAGE_START), 1u);
    ForgetMessages();
    ASSERT_TRUE(At(10).Enter());
    Run(1);
    EXPECT_EQ(At(10).CountHeard(MSG_SC_AI_BONUS_STAGE_START), 1u);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI_BONUS_STAGE_TIME), 0u);
}

TEST_F(MapEvents, SwitchesStandForWhatTheLevelDoesNotHave) {
    Begin();
    const HOBJECT handle = CreateEventSwitch("Gate");
    EXPECT_EQ(g_pServer->FindObjects("Gate"), std::vector{handle});
    // Sends one message without a sender and reads the switch back. Its state carries over to the
    // next call, so the order below matters: use turns it on, two toggles turn it off and on
    // again, release turns it off.
    const auto isOnAfter = [&](std::uint32_t number) {
        MessageWriter message;
        message.WriteBits(number, 32);
        g_pServer->SendToObject(message, {}, handle);
        return dynamic_cast<const LevelObject&>(*g_pServer->ObjectOf(handle)).IsSwitchedOn();
    };
    EXPECT_FALSE(isOnAfter(kObjectMessageReset));
    EXPECT_TRUE(isOnAfter(kObjectMessageUse));
    EXPECT_TRUE(isOnAfter(256 + kObjectMessageUse)) << "the low 8 bits count";
    EXPECT_FALSE(isOnAfter(kObjectMessageToggleSwitch));
    EXPECT_TRUE(isOnAfter(kObjectMessageToggleSwitch));
    EXPECT_FALSE(isOnAfter(kObjectMessageRelease));
}

}  // namespace
