/*
 * Loads the sample level and checks that objects which refer to each other by name really work
 * together, from a switch and its screens to a laser beam and its zone. One player is placed where
 * he is needed, time is run on, and the messages kept from the creation of the level are read
 * back.
 */
#include "equipment/in_game_item.h"
#include "host/data_files.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "tests/world/level_fixture.h"
#include "world/door.h"
#include "world/jump_stand.h"
#include "world/sheep_respawn_point.h"

namespace {

struct SampleLevel : LevelFixture {};

TEST_F(SampleLevel, HasObjectsThatPlayTogether) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    CCharacter& player = Add(0, 0);

    MessageWriter use = Pack(kObjectMessageUse);
    use.WriteBits(1, 1);
    // The player is named as the sender, since a switch is used by somebody; the single bit
    // belongs to the message's contents.
    g_pServer->SendToObject(use, player.m_hObject, Find("ScreenSwitch"));
    RunFor(2);
    for (const char* const screen : {"ScreenLeft", "ScreenRight"})
        EXPECT_GT(Find<Door>(screen).GetSlidPosition().y, PlaceOf(Find(screen)).y + 50) << screen;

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
    // The volume's size is three raw floats, 3 * 32 = 96 bits.
    rooms[0].ReadRaw(&dims, 96);
    EXPECT_EQ(dims, (LTVector{200, 125, 195}));

    EXPECT_EQ(Find<SheepRespawnPoint>("SheepRespawnPoint1").GetIndex(), 1);
    EXPECT_EQ(Find<SheepRespawnPoint>("SheepRespawnPoint1").GetType(), 6);
    EXPECT_TRUE(g_pCommon->Flags(Find("WestWall"), FlagWord::Main) & kFlagSolid);
    AddInGameItem();
    EXPECT_TRUE(GetInGameItem(0)->m_bActive);
}

}  // namespace
