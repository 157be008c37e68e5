#include "equipment/in_game_item.h"
#include "host/data_files.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "tests/world/level_fixture.h"
#include "world/door.h"
#include "world/jump_stand.h"
#include "world/sheep_respawn_point.h"

namespace {

struct SmallObjects : LevelFixture {};

TEST_F(SmallObjects, OfTheSampleLevelPlayTogether) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    CCharacter& player = Add(0, 0);

    MessageWriter use = Pack(kObjectMessageUse);
    use.WriteBits(1, 1);
    g_pServer->SendToObject(use, player.m_hObject, Find("ScreenSwitch"));
    RunFor(2);
    for (const char* const screen : {"ScreenLeft", "ScreenRight"}) {
        LTVector closed;
        g_pServer->GetPosition(Find(screen), closed);
        EXPECT_GT(Find<Door>(screen).GetSlidPosition().y, closed.y + 50) << screen;
    }

    g_pServer->SetPosition(player.m_hObject, {0, 50, -2800});
    RunFor(0.3f);
    EXPECT_TRUE(Find<JumpStand>("HomeStand").FindUser(&player, false));

    auto beams = GetCreated(MSG_SC_LASERPOINT), zones = GetCreated(MSG_SC_LASERPOINT_ACTIVEZONE);
    ASSERT_EQ(beams.size(), 1u);
    ASSERT_EQ(zones.size(), 1u);
    GAMEPROTO_SC_LASER_POINT beam;
    EXPECT_TRUE(beam.Read(beams[0]));
    EXPECT_EQ(beam.m_fDistance, 370);
    GAMEPROTO_SC_LASER_ACTIVE_ZONE zone;
    EXPECT_TRUE(zone.Read(zones[0]));
    EXPECT_EQ(zone.m_LinkedObject, "ShedBeam");
    auto rooms = GetCreated(MSG_SC_INDOORVOLUME);
    ASSERT_EQ(rooms.size(), 1u);
    LTVector dims;
    rooms[0].ReadRaw(&dims, 96);
    EXPECT_EQ(dims, (LTVector{200, 125, 195}));

    EXPECT_EQ(Find<SheepRespawnPoint>("SheepRespawnPoint1").GetIndex(), 1);
    EXPECT_EQ(Find<SheepRespawnPoint>("SheepRespawnPoint1").GetType(), 6);
    EXPECT_TRUE(g_pCommon->Flags(Find("WestWall"), FlagWord::Main) & kFlagSolid);
    AddInGameItem();
    EXPECT_TRUE(GetInGameItem(0)->m_bActive);
}

TEST_F(SmallObjects, InGroupsHearWhatTheGroupHears) {
    constexpr const char* kDoor = "    OpenType Trigger(OnOff)\n    SlidingVelocity 0 100 0\n";
    std::string level = R"(
CGroupObject
    Name     Outer
    Object1  Inner
    Object2  Outer
    Object3  Gate
    Object5  Wicket
CGroupObject
    Name     Inner
    Object1  Missing
    Object2  Outer
    Object3  Hatch
)";
    for (const char* const door : {"Gate", "Hatch", "Wicket"})
        level += "Door\n    Name " + std::string(door) + "\n    Dims 5 50 50\n" + kDoor;
    StartLevel(level);
    EXPECT_NE(m_Log.find("Inner: there is no object \"Missing\""), std::string::npos) << m_Log;

    MessageWriter open = Pack(kObjectMessageUse);
    open.WriteBits(Door::kOpening, 8);
    g_pServer->SendToObject(open, {}, Find("Outer"));
    RunFor(2);
    EXPECT_GT(Find<Door>("Gate").GetSlidPosition().y, 50);
    EXPECT_GT(Find<Door>("Hatch").GetSlidPosition().y, 50);
    EXPECT_EQ(Find<Door>("Wicket").GetSlidPosition().y, 0) << "the list ends at the first gap";
}

}  // namespace
