/*
 * Loads the map table from a file and from host rows and checks the records, the count, the
 * messages and the kind of the current map. The fixture starts a server for each test, and its
 * Load writes bf009.ltc and reads it in. The two sources differ in form: the host numbers its maps
 * from 1 and the file from 0, and a host load also needs the table of spot weapon groups, which
 * has to be set first.
 */
#include "data/map_bute.h"

#include "data/host_tables.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/numbers.h"
#include "shell/shell_state.h"
#include "tests/support/packed_tables.h"
#include "tests/support/table_fixture.h"

namespace {

/// "first first+1 ...", with any text between.
std::string Numbers(int first, int count, const char* between = " ") {
    std::string text;
    for (int i = 0; i < count; ++i) text += (i > 0 ? between : "") + std::to_string(first + i);
    return text;
}

/// "stem1 first stem2 first+1 ..." for the columns of a host table.
std::string Columns(const std::string& stem, int first, int count) {
    std::string text;
    for (int i = 0; i < count; ++i) text += stem + std::to_string(i + 1) + " " + std::to_string(first + i) + " ";
    return text;
}

struct Maps : TableFixture {
    void Load(std::string_view lists) {
        WriteTable("bf009.ltc", lists);
        ASSERT_TRUE(LoadMapButeTable());
    }

    TableServer server = Start();
};

TEST_F(Maps, AreTheSameFromFileAndHost) {
    std::string cameras, columns;
    // Camera i gets the seven numbers from 10 * i to 10 * i + 6, so a value tells its camera and
    // part. The file takes all 70 in a row.
    for (int i = 0; i < 10; ++i) cameras += Numbers(10 * i, 7) + " ";
    for (int i = 0; i < 10; ++i) {
        // The host has separate columns for three positions and four rotations, each numbered on
        // from 1 through all cameras. Part 6 of camera 1 is camera_rotation_8 (4 * 1 + 6 - 2) with
        // the value 16.
        for (int part = 0; part < 7; ++part) {
            columns += (part < 3 ? "camera_position_" + std::to_string(3 * i + part + 1)
                                 : "camera_rotation_" + std::to_string(4 * i + part - 2)) +
                       " " + std::to_string(10 * i + part) + " ";
        }
    }
    Load(
        "(Map (MapIndex 0) (MapName Yard) (MapFileName yard.dat) (MapNaviFileName yard.nav) (MapLobbyIcon a)"
        " (MapRoomIcon b) (LoadingTexFileNameGR c) (LoadingTexFileNameBL d) (MapSearchSubName e)"
        " (TeamToGiveExplosive 1) (MapRuleType 2) (MapRuleSubType 12) (MaxPlayers 4) (MapTurns 5) (RevitalizeMap 1)"
        " (NewMap 1) (RandomRespawnTeamDeathMatch 1) (NewObserverCameraMode 1)"
        " (DefaultCameraPositionAndRotation 1 2 3 0.4 0.5 0.6) (C4CameraPosAndRotA 4 5 6 0.7 0.8 0.9)"
        " (C4CameraPosAndRotB 7 8 9 1 1.1 1.2) (OrthoCameraPosAndRot 1 2 3 4 5 6) (OrthoWidthHeight 640 480)"
        " (AdditionalConsoleString one) (AdditionalConsoleString two) (HellPosY -500) (MinimapFileNameGR f)"
        " (MinimapFileNameBL g) (MinimapWidth 100) (MinimapHeight 200) (MusicName h) (WaterEnvSound i)"
        " (Environment 1) (FXname snow) (EmissionInterval 0.5) (ParticlesPerEmission 6) (GravityAccel -7)"
        " (EmissionMaxSize 8) (LimitY 9.5) (SightDist 10.5) (StartOffsetY 11.5) (MapRezFileAndCheckSum m.rez ff)"
        " (TexRezFileAndCheckSum t.rez fffffffe) (UseWeapons 0 1 0 1 0 1) (UsableBag 0) (Synopsis 3,8,12)"
        " (CameraPosAndQuat " +
        cameras + "))");
    EXPECT_EQ(server.errors, "");
    const std::vector<std::byte> fromFile = CopyTable("CMapButeMgr");
    const MapBute& map = *GetMapBute(0);
    EXPECT_EQ(map.CameraPositions[9], (LTVector{90, 91, 92}));
    // Rotations are stored by part first and camera second: [3][1] is the fourth part of camera 1.
    EXPECT_EQ(map.CameraRotations[3][1], 16);
    EXPECT_EQ(map.HellPosY, -500);
    // Checksums are hexadecimal in the file, so ff is 255. The host has signed numbers, and its -2
    // has the same 32 bits as fffffffe.
    EXPECT_EQ(map.MapCheckSum, 255u);
    EXPECT_EQ(map.SynopsisFirst, 3);
    EXPECT_EQ(map.SynopsisLast, 12);
    EXPECT_EQ(map.EPRate, 1);

    std::filesystem::remove(m_Folder / "rez/butes/bf009.ltc");
    // A host load fails without this table. The group -1 in the row below then picks none from it.
    server->SetTable(kSpotWeaponTable, host::ParseHostTable("id:i weapons:i[]\n1 1", "groups"));
    // Host map 1 is MapIndex 0. Fractions are cut off, so 6.9 particles equal the file's 6, and
    // use_weapons_2, 4 and 6 stand for the file's 0 1 0 1 0 1.
    server.SetHostRows(
        "001_maps.txt",
        "1 Yard yard.dat yard.nav a b c d e 1 2 12 4 5 1 1 1 1 1 2 3 0.4 0.5 0.6 4 5 6 0.7 0.8 0.9 7 8 9 1"
        " 1.1 1.2\n " +
            columns + "\n " + Columns("ortho_camera_", 1, 6) +
            "ortho_width 640 ortho_height 480 additional_console_string one,two hell_pos_y -500"
            " minimap_file_name_gr f minimap_file_name_bl g minimap_width 100 minimap_height 200"
            " music_name h water_env_sound i fx_name snow environment 1 emission_interval 0.5"
            " particles_per_emission 6.9 gravity_accel -7 emission_max_size 8 limit_y 9.5 sight_dist 10.5"
            " start_offset_y 11.5 map_rez_file m.rez map_check_sum 255 tex_rez_file t.rez tex_check_sum -2"
            " use_weapons_2 1 use_weapons_4 1 use_weapons_6 1 synopsis 3,8,12 ep_rate 1 spot_weapon_group -1");
    ASSERT_TRUE(LoadMapButeTable());
    EXPECT_EQ(FirstDifference(CopyTable("CMapButeMgr"), fromFile), -1);
}

TEST_F(Maps, FromAFileTakeWhatIsThere) {
    Load(
        "(Map (MapIndex 0) (Environment 0) (FXname snow) (Synopsis 5) (SpotWeaponType7 70)"
        " (C4CameraPosAndRotA 1 2 3) (C4CameraPosAndRotB 1 2 3 0 0 0))"
        "(Map (MapIndex 1) (SpotWeaponType1)) (Map (MapIndex 5)) (Map (MapIndex 600)) (Map (MapName none))");
    // Maps 0, 1 and 5 have places and make the count 3. The count is also the limit for
    // GetMapBute, so map 5 can't be reached although it has a place.
    EXPECT_EQ(GetMapButeCount(), 3);
    for (const int index : {-1, 3, 5, 600, 1000, 65535}) EXPECT_EQ(GetMapBute(index), nullptr) << index;

    const MapBute& map = *GetMapBute(0);
    // With Environment 0 the FXname is not kept.
    EXPECT_EQ(map.FXname, "");
    EXPECT_EQ(map.SynopsisFirst, 5);
    EXPECT_EQ(map.SynopsisLast, 0);
    EXPECT_TRUE(map.HasSpotWeapons);
    EXPECT_EQ(map.SpotWeaponType[6], 70);
    // SpotWeaponType7 fills element 6, and the other 99 of the 100 hold kNoWeapon.
    EXPECT_EQ(std::ranges::count(map.SpotWeaponType, kNoWeapon), 99);
    EXPECT_TRUE(map.UsableBag);
    EXPECT_EQ(map.C4CameraPositionA, (LTVector{1, 2, 3}));
    // Without its angles a camera gets its position, but the rotation stays at zero. Angles of 0 0
    // 0 do give a rotation, with w = 1.
    EXPECT_EQ(map.C4CameraRotationA.w, 0);
    EXPECT_EQ(map.C4CameraRotationB.w, 1);
    EXPECT_FALSE(GetMapBute(1)->HasSpotWeapons);
}

TEST_F(Maps, SayWhichListsAreShortAndWhichChecksumsAreNone) {
    Load(
        "(Map (MapIndex 0)\n(C4CameraPosAndRotA 1 2 3)\n(OrthoCameraPosAndRot 1 2)\n(OrthoWidthHeight 640)\n"
        "(CameraPosAndQuat 1 2 3 4 5 6 7)\n(UseWeapons 1)\n(MapRezFileAndCheckSum m.rez)\n"
        "(TexRezFileAndCheckSum t.rez 0xFE))\n(Map (MapIndex 1)\n(MapRezFileAndCheckSum m.rez size))");
    for (const char* error :
         {":2: \"C4CameraPosAndRotA\" needs 6 values", ":3: \"OrthoCameraPosAndRot\" needs 6 values",
          ":4: \"OrthoWidthHeight\" needs 2 values", ":5: \"CameraPosAndQuat\" needs 70 values",
          ":6: \"UseWeapons\" needs 6 values", ":7: \"MapRezFileAndCheckSum\" needs 2 values",
          ":10: \"MapRezFileAndCheckSum\" can't hold \"size\""}) {
        EXPECT_NE(server.errors.find(error), std::string::npos) << error << " is missing in:\n" << server.errors;
    }
    EXPECT_EQ(std::ranges::count(server.errors, '\n'), 7) << server.errors;
    // A short list is still used as far as it goes: 7 is the fourth rotation part of camera 0.
    EXPECT_EQ(GetMapBute(0)->CameraRotations[3][0], 7);
    EXPECT_EQ(GetMapBute(0)->TexCheckSum, 0xFEu);
}

TEST_F(Maps, NeverCountMoreThanTheyHavePlacesFor) {
    std::string lists;
    // 600 lists for 512 places give 88 maps twice, and the count has to stop at 512.
    for (int i = 0; i < 600; ++i) lists += "(Map (MapIndex " + std::to_string(i % 512) + "))";
    Load(lists);
    EXPECT_EQ(GetMapButeCount(), 512);
    EXPECT_EQ(GetMapBute(511)->MapIndex, 511);
    EXPECT_EQ(GetMapBute(512), nullptr);
}

TEST_F(Maps, FromTheHostTakeTheirSpotWeapons) {
    // The rows name a group of 100 weapons, one of two, one that doesn't exist, and none at all.
    const std::string rows = "1\n    spot_weapon_group 4\n2\n    spot_weapon_group 5\n3\n    spot_weapon_group 6\n4";
    server.SetHostRows("001_maps.txt", rows);
    EXPECT_FALSE(LoadMapButeTable());  // there are no groups

    server->SetTable(kSpotWeaponTable,
                     host::ParseHostTable("id:i weapons:i[]\n4 " + Numbers(10, 100, ",") + "\n5 1,2", "groups"));
    ASSERT_TRUE(LoadMapButeTable());
    EXPECT_EQ(GetMapButeCount(), 4);
    EXPECT_TRUE(GetMapBute(0)->HasSpotWeapons);
    // Group 4 runs from 10 to 109, so the last of the 100 elements is 10 + 99.
    EXPECT_EQ(GetMapBute(0)->SpotWeaponType[99], 109);
    // A group that is too small, unknown or not given leaves zeros, where a file leaves kNoWeapon.
    for (const int noGroup : {1, 2, 3}) {
        EXPECT_FALSE(GetMapBute(noGroup)->HasSpotWeapons);
        EXPECT_EQ(GetMapBute(noGroup)->SpotWeaponType[0], 0);
    }
}

TEST_F(Maps, DecideTheKindOfTheCurrentOne) {
    // The start uses the packed tables. The folder is changed after it, so that Load finds the
    // maps written here.
    server->SetDataFolders({PackedTables()});
    ASSERT_EQ(server->Start(0), StartResult::Ok);
    server->SetDataFolders({m_Folder});
    Load("(Map (MapIndex 0)) (Map (MapIndex 1) (MapRuleSubType 12))");
    EXPECT_EQ(GetCurrentMapKind(), -1);
    // MapRuleSubType 12 of map 1 decides the kind. Changing the index is enough, without another
    // load.
    g_pSShell->m_nMapIndex = 1;
    EXPECT_EQ(GetCurrentMapKind(), kMapKindSoccer);
}

}  // namespace
