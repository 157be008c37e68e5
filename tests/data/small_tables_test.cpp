/*
 * Loads the small game tables from a file, from shared memory left by an earlier server and from
 * the hosting server's rows, and checks that the records are the same byte for byte. The first
 * test runs through kSources, which holds one sample per table in both spellings. The next two put
 * wrong or unfinished blocks into shared memory before a server starts and expect the file to win.
 * The others load into one running server and check start values, limits, duplicates and broken
 * fields.
 */
#include "data/basic_player_info.h"
#include "data/bot_name.h"
#include "data/match_item_bute.h"
#include "data/mission_bute.h"
#include "data/model_bute.h"
#include "data/nano_character_bute.h"
#include "data/sound_bute.h"
#include "data/texture_bute.h"
#include "data/tp_bute.h"
#include "shell/globals.h"
#include "tests/support/table_fixture.h"

namespace {

// One table with the same content written as file lists and as host rows. The table's name also
// names its shared memory, so it has to be the name the loader uses.
struct Source {
    const char *table, *file, *lists;
    const char *hostFile, *rows;  ///< null when the hosting server never has the table
    bool (*load)();
};

// The samples hold more than plain values. Textures stand out of order in the file and in order in
// the rows. The model row has a column too many, and the third PVHandArmSkinFiles has no place, so
// the row leaves X out. A second TPInfo must change nothing. The five LoseTP amounts share one
// quoted cell, where a double space counts as one.
constexpr Source kSources[] = {
    {"CBasicPlayerInfoButeMgr", "bf019.ltc",
     "(BasicPlayerInfo (BasicPlayerInfoType 1) (MovementSpeed 2) (MovementWalkRate 3) (MovementDuckWalkRate 4)"
     " (MovementSideMoveRate 5) (MovementFBRunAnimRate 6) (MovementLRRunAnimRate 7) (MovementFBWalkAnimRate 8)"
     " (MovementLRWalkAnimRate 9) (MovementAccelation 10) (MovementFriction 11) (JumpTime 12) (JumpVelocity 13)"
     " (JumpLandedWaitTime 14) (JumpLandedNoJumpTimeRate 15) (JumpRepeatPenaltyMoveRate 16)"
     " (JumpRepeatPenaltyHeightRate 17) (JumpLandedMovePenaltyTimeRate 18) (JumpLandedMovePenaltyMoveRate 19)"
     " (PVPosDefault 20 21 22) (PVRotationDefault 23 24 25) (PVModelFOV 26) (PVModelAspect 27) (PVOnlyMoveFlipTime 28)"
     " (PVOnlyMoveGap 29 30 31) (DamagePenaltyTime 32) (DamagePenaltyMoveRate 33) (C4PlantTime 34) (C4DefuseTime 35)"
     " (MaxCanDefuseDistance 36) (CharacterHiddenAlpha 37) (CharacterHiddenWalkAlpha 38) (CharacterHiddenRunAlpha 39)"
     " (MovementHiddenRate 40) (CrossHairColor 41) (CrossHairColorRedChangeRate 42) (CrossHairColorGreenChangeRate 43)"
     " (CrossHairColorBlueChangeRate 44))",
     "016_basic_player_values.txt",
     "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24 25 26 27 28 29 30 31 32 33 34 35 36 37 38 39 40 41"
     " 42 43 44",
     LoadBasicPlayerInfoTable},
    {"CBotNameButeMgr", "bf018.ltc", "(BotNameInfo (BotName Ash)) (BotNameInfo)", "015_bot_names.txt", "Ash\n\"\"",
     LoadBotNameTable},
    {"CSoundButeMgr", "bf007.ltc", "(Sound (SoundName door)) (Sound) (Sound (SoundName Door))", "005_sounds.txt",
     "door\n\"\"\nDoor", LoadSoundButeTable},
    {"CModelButeMgr", "bf006.ltc",
     "(ModelNode (ModelType 1) (ModelNodeName Head) (DamageFactor 2) (Priority 3) (Dimension 4 5 6)"
     " (ObjectColor 7 8 9 10) (RelativePos 11 12 13) (ModelNodeType 14))",
     "007_model_nodes.txt", "1 Head 2 3 4 5 6 7 8 9 10 11 12 13 14 0 unused", LoadModelButeTable},
    {"CTextureButeMgr", "bf008.ltc",
     "(Texture (TextureType 1)) (Texture (TextureType 0) (ImpactFXNum 2) (ImpactFX1 A) (ImpactFX2 B) (ImpactFX3 C)"
     " (ImpactFX4 D) (ImpactFX5 E) (ScalableImpactFX 3) (BulletMarkFX F) (LeftFootstepSoundName G)"
     " (RightFootstepSoundName H) (LandingSoundName I) (JumpSoundName J) (HitSoundName1 K) (HitSoundName2 L)"
     " (HitSoundName3 M) (WallShotEnabled 4) (PerfectWallShotEnabled 5) (NanoLeftFootstepSoundName N)"
     " (NanoRightFootstepSoundName O) (NanoLandingSoundName P) (NanoJumpSoundName Q) (EdgeShotEnabled 6))",
     "008_textures.txt", "0 2 A B C D E 3 F G H I J K L M 4 5 N O P Q 6\n1", LoadTextureButeTable},
    {"CTPButeMgr", "bf030.ltc",
     "(TPInfo (GameStartTP 1) (MaxTP 2) (MinTP 3) (WinTP 4) (LoseTP 5 6 7 8 9) (C4TP 10) (C4WinTP 11) (KillTP 12)"
     " (TeamKillTP 13)) (TPInfo (MaxTP 99))",
     "012_game_money.txt", "1 2 3 4 \"5 6 7  8 9\" 10 11 12 13\n99", LoadTPButeTable},
    {"CNanoCharacterButeMgr", "bf036.ltc",
     "(NanoCharacter (NanoType 33) (NanoAbility 2) (NanoSkill 3) (NanoAddHP 4) (NanoSkillWeaponIndex 5)"
     " (NextLevelNanoType 6) (ModelFileName A) (ChildModelFileName B) (RenderStyleFile C) (RenderStyleFile1 D)"
     " (SkinFileName E) (SkinFileName1 F) (SkinFileName2 G) (SocketModelFileName1 H) (SocketSkinFileName1 I)"
     " (SocketModelFileName2 J) (SocketSkinFileName2 K) (PVHandArmSkinFiles L) (PVHandArmSkinFiles M)"
     " (PVHandArmSkinFiles X) (AttachEffectName N) (ModelScale 1.5) (NormalDamage 7) (BigShotDamage 8))"
     "(NanoCharacter (NanoType 34)) (NanoCharacter (NanoType -1))",
     "033_nano_characters.txt", "33 2 3 4 5 6 A B C D E F G H I J K L M N 1.5 7 8\n34\n-1", LoadNanoCharacterButeTable},
    {"CMissionButeMgr", "bf015.ltc",
     "(Mission (RankType 8) (Use1 1) (Use2 2) (MissionType1 3) (MissionType2 4) (GoalNum1 5) (GoalNum2 6))", nullptr,
     nullptr, LoadMissionButeTable},
};

struct SmallTables : TableFixture {};

TEST_F(SmallTables, AreTheSameFromEverySource) {
    for (const Source& source : kSources) {
        SCOPED_TRACE(source.table);
        WriteTable(source.file, source.lists);
        std::vector<std::byte> fromFile;
        host::SharedBlocks other(m_Name);  // keeps the memory while the servers come and go
        {
            // The braces end this server before the next one starts, so nothing but the shared
            // memory is left of it.
            TableServer server = Start();
            g_pServer->SetTableMappingOn();
            ASSERT_TRUE(source.load());
            fromFile = CopyTable(source.table);
            // Finding the block also makes this object hold it, without which it could go away
            // together with the first server.
            ASSERT_FALSE(other.Find(source.table + std::string("Mapping")).empty());
        }
        // With the file gone, the second server can get the table from shared memory alone.
        std::filesystem::remove(m_Folder / "rez/butes" / source.file);
        {
            TableServer server = Start();
            g_pServer->SetTableMappingOn();
            ASSERT_TRUE(source.load());
            // FirstDifference gives the place of the first unequal byte, and -1 when there is
            // none.
            EXPECT_EQ(FirstDifference(CopyTable(source.table), fromFile), -1);
        }
        if (!source.hostFile) continue;
        // Mapping stays off for this server and the file is gone, so the rows are the one source
        // left, although the shared block still exists.
        TableServer server = Start();
        server.SetHostRows(source.hostFile, source.rows);
        ASSERT_TRUE(source.load());
        EXPECT_EQ(FirstDifference(CopyTable(source.table), fromFile), -1);
    }
}

TEST_F(SmallTables, OfFixedSizeTakeNoOtherSizeFromSharedMemory) {
    WriteTable("bf030.ltc", "(TPInfo (MaxTP 5))");
    // Neither is the size of the record, and the block is otherwise complete, so its size is the
    // one reason to turn it down.
    for (const std::uint32_t size : {48u, 104u}) {
        // The block is two words of header, the size and the state, followed by the records. The
        // 7s would show up as MaxTP if the block were taken.
        std::vector<std::uint32_t> words(2 + size / 4, 7);
        words[0] = size;
        words[1] = 2;  // complete
        host::SharedBlocks other(m_Name);
        const std::span<const std::byte> bytes = std::as_bytes(std::span(words));
        // The block has to be there before the server starts, as if another server had left it.
        std::ranges::copy(bytes, other.Create("CTPButeMgrMapping", bytes.size()).begin());
        TableServer server = Start();
        g_pServer->SetTableMappingOn();
        ASSERT_TRUE(LoadTPButeTable());
        EXPECT_EQ(GetTPBute()->MaxTP, 5);
    }
}

TEST_F(SmallTables, OfFixedSizeTakeNoHalfFilledBlock) {
    WriteTable("bf030.ltc", "(TPInfo (MaxTP 5))");
    constexpr std::size_t records = sizeof(TPBute);
    for (const bool isFilled : {false, true}) {
        host::SharedBlocks other(m_Name);
        // This kind of block has no header: the records come first and a mark behind them tells
        // whether they are whole. Its name is the table's, without "Mapping".
        const std::span<std::byte> block = other.Create("CTPButeMgr", records + 4);
        std::ranges::fill(block.first(records / 2), std::byte{1});
        block[records] = std::byte{isFilled};
        TableServer server = Start();
        g_pServer->SetSharedBlockOn(true);
        ASSERT_TRUE(LoadTPButeTable());
        // An unmarked block is filled from the file, which gives 5. A marked one is taken as it
        // is, and its bytes of 1 and 0 can't make a 5.
        EXPECT_EQ(GetTPBute()->MaxTP == 5, !isFilled);
        // The span looks straight into the shared memory, so it shows what the load wrote there.
        EXPECT_EQ(block[records], std::byte{1}) << "now it is whole";
    }
}

struct LoadedTables : TableFixture {
    /// Answers what the log says.
    std::string Load(const char* file, std::string_view lists, bool (*load)()) {
        // Emptied first, so that the answer holds the complaints of this load and not those of
        // earlier ones.
        server.errors.clear();
        WriteTable(file, lists);
        EXPECT_TRUE(load());
        return server.errors;
    }

    TableServer server = Start();
};

TEST_F(LoadedTables, GivePlayersTheirPresets) {
    EXPECT_EQ(Load("bf019.ltc", "(BasicPlayerInfo (C4PlantTime 3)) (BasicPlayerInfo)", LoadBasicPlayerInfoTable), "");
    const BasicPlayerInfoBute& info = *GetBasicPlayerInfoBute(0);
    EXPECT_EQ(info.C4PlantTime, 3);
    // Fields left out of a list keep start values, and many of those aren't zero.
    EXPECT_EQ(info.MovementLRWalkAnimRate, 1);
    EXPECT_EQ(info.JumpRepeatPenaltyHeightRate, 0.2f);
    EXPECT_EQ(info.CrossHairColorBlueChangeRate, 1000);
    // An empty list still makes a record, so there are two.
    EXPECT_TRUE(GetBasicPlayerInfoBute(1));
    EXPECT_FALSE(GetBasicPlayerInfoBute(2));
}

TEST_F(LoadedTables, KeepAsManyBotNamesAsFit) {
    std::string lists = "(BotNameInfo (BotName Abcdefghijklmnopq))";
    // With the long name this makes 130 lists, two more than the table holds; the last two are
    // dropped.
    for (int i = 1; i < 130; ++i) lists += "(BotNameInfo (BotName Bot" + std::to_string(i) + "))";
    Load("bf018.ltc", lists, LoadBotNameTable);
    EXPECT_EQ(GetBotNameCount(), 128);
    // Names are cut to 13 characters.
    EXPECT_EQ(GetBotName(0)->Name, "Abcdefghijklm");
    EXPECT_EQ(GetBotName(127)->Name, "Bot127");
    EXPECT_FALSE(GetBotName(128));
    EXPECT_FALSE(GetBotName(-1));
}

TEST_F(LoadedTables, FindSoundsByName) {
    Load("bf007.ltc", "(Sound (SoundName a)) (Sound) (Sound (SoundName b)) (Sound (SoundName a))", LoadSoundButeTable);
    // Any number but a likely answer will do: it shows below that asking for an empty name leaves
    // the variable alone, while an unknown name sets it to kNoSound.
    std::uint16_t number = 7;
    EXPECT_FALSE(FindSoundButeIndex("", &number));
    EXPECT_EQ(number, 7);
    EXPECT_EQ(FindSoundButeIndex("b", &number)->Name, "b");
    // The nameless sound takes number 1, so "b" is 2. Numbers follow the order of the lists, gaps
    // in the names included.
    EXPECT_EQ(number, 2);
    EXPECT_TRUE(FindSoundButeIndex("a", &number));
    // Of two sounds with the same name the later one is found.
    EXPECT_EQ(number, 3);
    EXPECT_FALSE(FindSoundButeIndex("B", &number));
    EXPECT_EQ(number, kNoSound);
    EXPECT_EQ(GetSoundButeCount(), 4);

    std::string rows;
    // kMaxSounds rows are already too many. The load is refused, and the sounds of the load before
    // it are gone too.
    for (int i = 0; i < kMaxSounds; ++i) rows += "x\n";
    server.SetHostRows("005_sounds.txt", rows);
    EXPECT_FALSE(LoadSoundButeTable());
    EXPECT_FALSE(FindSoundButeIndex("a", &number));
}

TEST_F(LoadedTables, KnowTheNodesOfEachModelType) {
    const std::string complaint =
        Load("bf006.ltc",
             "(ModelNode (ModelType 0)) (ModelNode (ModelType 0) (Radius 10)) (ModelNode (ModelType 1))"
             "(ModelNode (ModelType 1) (Radius 10) (Dimension 1 2 3)) (ModelNode (ModelType 1) (RelativePos 4 5))"
             "(ModelNode (ModelType 3)) (ModelNode (ModelType 200)) (ModelNode (ModelType -1))",
             LoadModelButeTable);
    EXPECT_NE(complaint.find("\"RelativePos\" needs 3 values"), std::string::npos);
    const auto range = [](int type) {
        const ModelNodeRange range = GetModelNodeRange(static_cast<std::uint8_t>(type));
        return std::pair(range.m_nFirst, range.m_nLast);
    };
    EXPECT_EQ(range(0), std::pair(0, 1));
    // Nodes 2, 3 and 4 are of type 1: the range begins right after node 1, the last of type 0.
    EXPECT_EQ(range(1), std::pair(2, 4));
    // The first node of type 3 is number 5, but its range begins at 1, as if the empty type 2
    // ended at node 0. Callers can therefore meet nodes of other types within a range.
    EXPECT_EQ(range(3), std::pair(1, 5)) << "the type before it has no nodes";
    // Type 200 has a node in the file and still gets no range.
    for (const int none : {2, 200}) EXPECT_TRUE(GetModelNodeRange(static_cast<std::uint8_t>(none)).IsEmpty());
    // A radius without a dimension fills all three sides; node 3 gives both and keeps its own
    // dimension.
    EXPECT_EQ(GetModelBute(1)->Dimension, (LTVector{10, 10, 10}));
    EXPECT_EQ(GetModelBute(3)->Dimension, (LTVector{1, 2, 3}));
    // Two values out of three set nothing, rather than half a position.
    EXPECT_EQ(GetModelBute(4)->RelativePos, LTVector());
}

TEST_F(LoadedTables, CountTexturesWithoutGaps) {
    Load("bf008.ltc", "(Texture (TextureType 0) (ImpactFX1 Dust) (JumpSoundName Hop)) (Texture (TextureType 10))",
         LoadTextureButeTable);
    // Effect names are turned into small letters, while names of sounds keep theirs.
    EXPECT_EQ(GetTextureBute(0)->ImpactFX[0], "dust");
    EXPECT_EQ(GetTextureBute(0)->JumpSoundName, "Hop");
    // Two textures were read, so number 10 is out of reach although a list has that type.
    EXPECT_FALSE(GetTextureBute(10));

    server.SetHostRows("008_textures.txt", "5\n6");
    ASSERT_TRUE(LoadTextureButeTable());
    // Host rows are numbered by their order, not by their type: the second row is number 1 and has
    // type 6. They also win over the file that is still there.
    EXPECT_EQ(GetTextureBute(1)->TextureType, 6);
}

TEST_F(LoadedTables, PayNothingForLossesWithoutAllFiveAmounts) {
    const std::string complaint = Load("bf030.ltc", "(TPInfo (WinTP 5) (LoseTP 1 2 3 4))", LoadTPButeTable);
    EXPECT_NE(complaint.find("\"LoseTP\" needs 5 values"), std::string::npos);
    EXPECT_EQ(GetTPBute()->WinTP, 5);
    // Four amounts for five places leave all five at 0, while WinTP from the same list is kept.
    EXPECT_EQ(GetTPBute()->LoseTP, (std::array<std::int32_t, 5>{}));
}

TEST_F(LoadedTables, ReachUpToTheHighestRankWithMissions) {
    Load("bf015.ltc",
         "(Mission (RankType 8) (GoalNum1 3)) (Mission (RankType 256) (GoalNum1 2)) (Mission (RankType 55))",
         LoadMissionButeTable);
    // 256 doesn't fit into a byte and wraps to rank 0.
    EXPECT_EQ(GetMissionBute(0)->GoalNum1, 2);
    // Ranks between those in the file exist with empty goals, so callers get a record and not
    // null.
    EXPECT_EQ(GetMissionBute(5)->GoalNum1, 0);
    EXPECT_EQ(GetMissionBute(8)->GoalNum1, 3);
    // The list for rank 55 names no missions and doesn't make the table longer; it ends after rank
    // 8.
    EXPECT_FALSE(GetMissionBute(9));
}

TEST_F(LoadedTables, HaveMutantsFromNumberOneOn) {
    Load("bf036.ltc",
         "(NanoCharacter (NanoType 0) (NanoAddHP 1)) (NanoCharacter (NanoType 2) (NanoAddHP 5) (NanoSkill 6))"
         "(NanoCharacter (NanoType 2) (NanoSkill 7))",
         LoadNanoCharacterButeTable);
    for (const int none : {-1, 0, 1, 34}) EXPECT_FALSE(GetNanoCharacterBute(none)) << none;
    // A second list for the same mutant goes on top of the first: the skill becomes 7 and the
    // health of 5 stays.
    EXPECT_EQ(GetNanoCharacterBute(2)->NanoAddHP, 5);
    EXPECT_EQ(GetNanoCharacterBute(2)->NanoSkill, 7);
}

TEST_F(LoadedTables, DrawMatchItemsByTheirWeights) {
    // Place n of ItemTypeGroup is the weight of the item in group n.
    constexpr std::string_view kLists =
        "(MatchItemInfo (MatchItemName Kit) (UsedType 1) (MaxUsedTime 2) (ItemValue 1.5)"
        " (ItemTypeGroup 0 0 3 0 0 0 0 0 0 0))"
        "(MatchItemInfo (ItemTypeGroup -5 0 1 0 0 0 0 0 0 2))";
    // Fetches the items and groups anew at each call, because a load builds the groups again.
    const auto check = [] {
        const MatchItemBute* const kit = GetMatchItemBute(0);
        const MatchItemBute* const other = GetMatchItemBute(1);
        EXPECT_EQ(kit->MatchItemName, "Kit");
        EXPECT_EQ(kit->MaxUsedTime, 2);
        EXPECT_EQ(kit->ItemValue, 1.5f);
        // A weight is the number of times an item stands in the group: 3 for the kit and 1 for the
        // other, so an even draw picks the kit three times out of four.
        EXPECT_EQ(*GetMatchItemGroup(2), (MatchItemGroup{kit, kit, kit, other}));
        EXPECT_EQ(*GetMatchItemGroup(9), (MatchItemGroup{other, other}));
        // The weight of -5 counts as none and takes nothing away.
        EXPECT_TRUE(GetMatchItemGroup(0)->empty());
        // Places without a list still have a record that knows its number.
        EXPECT_EQ(GetMatchItemBute(9)->Number, 9u);
    };
    for (int i = 0; i < 2; ++i) {  // the second time weights aren't added to the old ones
        Load("bf027.ltc", kLists, LoadMatchItemButeTable);
        check();
    }
    for (const int none : {-1, 10}) EXPECT_FALSE(GetMatchItemBute(none) || GetMatchItemGroup(none));

    std::filesystem::remove(m_Folder / "rez/butes/bf027.ltc");
    // The rows hold the ten weights in one cell, split at commas, where the file has ten values.
    server.SetHostRows("020_match_items.txt", "Kit 1 2 1.5 0,0,3,0,0,0,0,0,0,0\n\"\" 0 0 0 -5,0,1,0,0,0,0,0,0,2");
    ASSERT_TRUE(LoadMatchItemButeTable());
    check();
}

}  // namespace
