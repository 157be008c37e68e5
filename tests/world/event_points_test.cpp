// Camera shots and effects at marked points of a level.
#include "ai/level/event_info.h"
#include "protocol/object_messages.h"
#include "shell/shell_state.h"
#include "tests/world/level_fixture.h"
#include "world/camera_point.h"
#include "world/effect_point.h"

namespace {

struct EventPoints : LevelFixture {};

/// The level's camera events: they go on with another shot when one is over.
struct NextShot : BaseClass {
    // The message holds the play-camera number and then the 7 that the test gave StartFromAction,
    // each in 32 bits, so they must be read in this order. The answer is whatever StartFromObject
    // returns, and with it the scene goes on to the shot begun here.
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        EXPECT_EQ(message.ReadBits(32), kObjectMessagePlayCamera);
        EXPECT_EQ(message.ReadBits(32), 7u);
        const CameraEventInfo shot{.duration = 1};
        return g_pCameraPointMgr->StartFromObject(&shot);
    }
};

TEST_F(EventPoints, AreShownByCameraShots) {
    // Two points share a name but for its case. Both are sent to clients, so the indices follow
    // the order of the level: Gate 0, Tower 1, GATE 2.
    StartLevel("CameraPoint\n    Name Gate\n    Pos 1 2 3\nCameraPoint\n    Name Tower\nCameraPoint\n    Name GATE\n");
    g_pCameraPointMgr->SendPointData();
    const auto points = Heard<GAMEPROTO_SC_POINT_DATA>({}, MSG_SC_EVENT_CAMERA_DATA);
    ASSERT_EQ(points.size(), 1u);
    ASSERT_EQ(points[0].m_Points.size(), 3u);
    EXPECT_EQ(points[0].m_Points[0].m_vPosition, (LTVector{1, 2, 3}));
    EXPECT_EQ(points[0].m_Points[0].m_nValue, 255);

    EXPECT_FALSE(g_pCameraPointMgr->StartFromAction(nullptr));
    g_pSShell->m_hCameraEventObject = Create<NextShot>("BaseClass").m_hObject;
    const AIEventInfo event{.m_strParam = {"tower", "gate", "missing"}, .m_fDelay = 2.5f, .m_nParam = 2012};
    EXPECT_TRUE(g_pCameraPointMgr->StartFromAction(&event, 7));
    const auto shots = Heard<GAMEPROTO_SC_EVENT_CAMERA>({}, MSG_SC_EVENT_START_CAMERA);
    ASSERT_EQ(shots.size(), 1u);
    // The names are looked up without regard to case: tower is point 1, and gate is point 0, the
    // first of the two. The unknown name and the two places the event leaves empty are 255.
    EXPECT_EQ(shots[0].m_nPoints, (std::array<std::uint8_t, 5>{1, 0, 255, 255, 255}));
    EXPECT_EQ(shots[0].m_nMode, 1);
    EXPECT_EQ(shots[0].m_fSeconds, 2.5f);

    const std::uint32_t start = g_pServer->Milliseconds();
    // Nothing is forgotten between the calls, so the counts add up over the whole scene. The first
    // shot, sent before the clock moves, is the 1 that the pairs begin with.
    const auto updateAt = [&](std::uint32_t milliseconds) {
        engine.SetMilliseconds(start + milliseconds);
        g_pCameraPointMgr->Update();
        return std::pair(Heard({}, MSG_SC_EVENT_START_CAMERA).size(), Heard({}, MSG_SC_EVENT_END_CAMERA).size());
    };
    // A shot is over 100 ms after its own time, here at 2500 + 100 = 2600. The second lasts a
    // second from there, so the scene ends at 2600 + 1000 + 100 = 3700. The end is sent once,
    // however late the next update comes.
    EXPECT_EQ(updateAt(2599), std::pair(1ul, 0ul));
    EXPECT_EQ(updateAt(2600), std::pair(2ul, 0ul)) << "the next shot begins, and the scene goes on";
    EXPECT_EQ(updateAt(3699), std::pair(2ul, 0ul));
    EXPECT_EQ(updateAt(3700), std::pair(2ul, 1ul));
    EXPECT_EQ(updateAt(9999), std::pair(2ul, 1ul));
}

TEST_F(EventPoints, ShowEffects) {
    StartLevel(R"(
EffectPoint
    Name  doorway_fx
EffectPoint
    Name  Smoke
EffectPoint
    Name  Burrow_12
EffectPoint
    Name  burrow_3
    Pos   1 2 3
EffectPoint
    Name  burrow_03
EffectPoint
    Name  burrowed
)");
    g_pEffectPointList->SendPointData();
    // Smoke alone is left for this list: the doorway and the burrows have no place in it, not even
    // the burrowed one without a number.
    ASSERT_EQ(Heard<GAMEPROTO_SC_POINT_DATA>({}, MSG_SC_EVENT_EFFECT_DATA).at(0).m_Points.size(), 1u);
    g_pBurrowEffectMap->SendPointData();
    const auto burrows = Heard<GAMEPROTO_SC_POINT_DATA>({}, MSG_SC_BURROW_EFFECT_DATA).at(0).m_Points;
    // A burrow needs a number after its underscore. Here 12, 3 and 03 have one, but 03 is 3 again,
    // and the first keeps its position. The list is sorted by number, not by the order of the
    // level.
    ASSERT_EQ(burrows.size(), 2u);
    EXPECT_EQ(burrows[0].m_nValue, 3);
    EXPECT_EQ(burrows[0].m_vPosition, (LTVector{1, 2, 3}));
    EXPECT_EQ(burrows[1].m_nValue, 12);

    // Puts the outcome in words. With no message sent, the return value tells a point that isn't
    // known from a known one whose event does nothing, as kind 2006 does. Older messages go first,
    // so that effects[0] belongs to this event.
    const auto start = [&](const char* point, int kind) {
        ForgetMessages();
        const AIEventInfo event{.m_nEventID = 70000, .m_strParam = {point}, .m_nParam = kind};
        const bool isKnown = g_pEffectPointList->StartEffect(&event, {});
        const auto effects = Heard<GAMEPROTO_SC_EVENT_EFFECT>({}, MSG_SC_EVENT_START_EFFECT);
        if (effects.empty()) return std::string(isKnown ? "nothing" : "unknown");
        EXPECT_EQ(effects[0].m_nIndex, 0);
        // Only 16 bits of the event's number are sent: 70000 - 65536 = 4464.
        EXPECT_EQ(effects[0].m_nNumber, 4464);
        return std::string(effects[0].m_bStart ? "start" : "end") + (effects[0].m_bSecond ? " repeating" : "");
    };
    EXPECT_EQ(start("smoke", 2003), "start");
    EXPECT_EQ(start("smoke", 2004), "start repeating");
    EXPECT_EQ(start("smoke", 2005), "end");
    EXPECT_EQ(start("smoke", 2006), "nothing");
    EXPECT_EQ(start("doorway_fx", 2003), "unknown");
}

// The numbers 0 to 35 make 36 points of each kind, one more than a list sends. The last one, 35,
// is left out of the message and named in the log.
TEST_F(EventPoints, BeyondWhatClientsKnowAreReported) {
    std::string level;
    for (int i = 0; i < 36; ++i) {
        for (const char* const name : {"CameraPoint\n    Name Camera", "EffectPoint\n    Name burrow_"})
            level += name + std::to_string(i) + "\n";
    }
    StartLevel(level);
    g_pCameraPointMgr->SendPointData();
    g_pBurrowEffectMap->SendPointData();
    EXPECT_EQ(Heard<GAMEPROTO_SC_POINT_DATA>({}, MSG_SC_EVENT_CAMERA_DATA).at(0).m_Points.size(), 35u);
    EXPECT_EQ(Heard<GAMEPROTO_SC_POINT_DATA>({}, MSG_SC_BURROW_EFFECT_DATA).at(0).m_Points.size(), 35u);
    EXPECT_NE(m_Log.find("Camera35: "), std::string::npos) << m_Log;
    EXPECT_NE(m_Log.find("burrow_35: "), std::string::npos);
}

}  // namespace
