/*
 * Loads character types and the item models that belong to them, then turns a type, an item, a
 * team and a game type into the model, skins and render styles to show. The tables can come from
 * text files, from shared memory or from host rows, and the tests compare their bytes to prove
 * that the source makes no difference. An item names its owner by bute type, where 1 is the public
 * table and other numbers lead to a character type's own table. The last test runs the same chain
 * over the packed sample tables.
 */
#include "data/character_type.h"

#include "data/item_bute.h"
#include "data/item_converter.h"
#include "data/item_model_bute.h"
#include "data/map_bute.h"
#include "data/table_memory.h"
#include "engine/object.h"
#include "host/data_files.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "tests/support/packed_tables.h"
#include "tests/support/table_fixture.h"

using host::SharedBlocks;

namespace {

struct CharacterTypes : TableFixture {
    // Call this only while a TableServer from Start() is alive. A failed assertion in here returns
    // from Load alone, so the calling test carries on.
    void Load(std::string_view lists) {
        WriteTable("bf023.ltc", lists);
        ASSERT_TRUE(LoadCharacterTypeTable());
    }
};

TEST_F(CharacterTypes, AreTheSameFromFileAndHost) {
    TableServer server = Start();
    // Repeated keys fill the next slot of the same field. The ninth RenderStyle finds no slot and
    // is dropped, which is why the host row below stops at 7. In the flag list the gap between the
    // commas takes no slot and 260 wraps to 4, giving 31 and 4.
    Load(
        "(CharacterType (RealCharacterType 3) (GRModelFile a) (BLModelFile b) (GRTextureFile c) (BLTextureFile d)"
        " (GRTextureFile2 e) (BLTextureFile2 f) (ChildModelFile g) (RenderStyle 0) (RenderStyle 1) (RenderStyle 2)"
        " (RenderStyle 3) (RenderStyle 4) (RenderStyle 5) (RenderStyle 6) (RenderStyle 7) (RenderStyle 8)"
        " (GRPVArmModel h) (BLPVArmModel i) (GRPVArmTextureFile j) (BLPVArmTextureFile k) (GRPVHandTextureFile l)"
        " (BLPVHandTextureFile m) (ItemName n) (ItemID o) (ItemCode p) (ButeType 5) (XLSMsgIndex 6) (IsWoman 1)"
        " (HUDEffectPath q) (HUDLinePath r) (ResourceName s) (ClientBasicPlayerInfoButeType 7) (WearStateDress 1)"
        " (WearStateDress 0) (WearStateDress 1) (HUDSlidingGagePath t) (HUDSlidingGageLinePath u)"
        " (VVIPCharBuffFlag 31,,260))");
    EXPECT_EQ(server.errors, "");
    const std::vector<std::byte> fromFile = CopyTable("CCharacterTypeButeMgr");
    // The file has to go before the second load, or the table would be read from it again and the
    // host rows would prove nothing.
    std::filesystem::remove(m_Folder / "rez/butes/bf023.ltc");
    server.SetHostRows("006_character_types.txt",
                       "3 a b c d e f g 0 1 2 3 4 5 6 7 h i j k l m n o p 5 6 1 q r s 7 1 0 1 0 0 0 0 8 9 t u 31 4");
    ASSERT_TRUE(LoadCharacterTypeTable());
    // The result -1 means that no byte differs.
    EXPECT_EQ(FirstDifference(CopyTable("CCharacterTypeButeMgr"), fromFile), -1);
}

TEST_F(CharacterTypes, AreFoundByTypeAndItem) {
    TableServer server = Start();
    Load(
        "(CharacterType (ButeType 5) (ItemID first))"  // stands for none
        "(CharacterType (ButeType 5) (ItemID CHARACTER1) (ItemCode abcde))"
        "(CharacterType (ButeType 5) (ItemID sale) (ItemCode xyz))");
    EXPECT_EQ(GetCharacterTypeCount(), 3);
    // Record 0 counts towards the total but can't be fetched, so the valid indexes here are 1 and
    // 2.
    for (const int index : {-1, 0, 3}) EXPECT_EQ(GetCharacterTypeBute(index), nullptr);
    // Records 0, 1 and 2 all have bute type 5. The search passes over 0 and returns the first of
    // the others.
    EXPECT_EQ(FindCharacterTypeByButeType(5), GetCharacterTypeBute(1));
    EXPECT_EQ(FindCharacterTypeByButeType(6), nullptr);
    EXPECT_EQ(GetPrivateItemTableByButeType(6), nullptr);

    struct Case {
        int itemType;
        const char *code, *character, *sale;
        int index;
    };
    // The item type decides which text is compared, and 0 is the answer for no match. Type 2 uses
    // the item code without regard to case: ABCDEF finds abcde, but the shorter ABCD doesn't.
    // Types 0 and 1 use the character ID, also ignoring case, and character1x still finds
    // CHARACTER1. Type 3 uses the ID of the first period and is strict about case, so SALE finds
    // nothing, and first gives 0 because record 0 stands for none.
    for (const Case& each : {Case{2, "ABCDEF", "", "", 1}, Case{2, "ABCD", "", "", 0}, Case{2, "XYZ", "", "", 2},
                             Case{0, "", "character1x", "", 1}, Case{1, "", "Sale", "", 2}, Case{5, "", "-", "", 0},
                             Case{3, "", "", "sale", 2}, Case{3, "", "", "SALE", 0}, Case{3, "", "", "first", 0}}) {
        ItemBute item;
        item.ItemType = each.itemType;
        item.ItemCode = std::string_view(each.code);
        item.CharacterID = std::string_view(each.character);
        item.Periods[0].ItemID = std::string_view(each.sale);
        EXPECT_EQ(FindCharacterTypeIndexByItem(item), each.index) << each.itemType << each.code << each.character;
    }
}

TEST(BuffFlags, AreLookedUpAndAllowed) {
    const std::array<std::uint8_t, 10> none{}, some{0, 54, 60};
    // A 0 is found in the list that also holds 54 and 60, but not in the one made up of zeros
    // alone.
    EXPECT_TRUE(ContainsByte10(some, 60));
    EXPECT_TRUE(ContainsByte10(some, 0));
    EXPECT_FALSE(ContainsByte10(none, 0));
    EXPECT_TRUE(IsVVIPFlagAllowed(some, 54, kGameTypeTeamMatch));
    EXPECT_FALSE(IsVVIPFlagAllowed(some, 55, kGameTypeTeamMatch));
    // Being in the list isn't enough: 60 is there and is still refused in a team match.
    EXPECT_FALSE(IsVVIPFlagAllowed(some, 60, kGameTypeTeamMatch));
    // These game types refuse even 54, which the team match above allows.
    for (const int type : {5, 11, 12, 14, 18, 19, 24, 26, 31, 32, 101}) EXPECT_FALSE(IsVVIPFlagAllowed(some, 54, type));
}

// Shared by the private and public records below. The text has no closing bracket, so that each
// caller can add keys of its own before ending the record.
constexpr const char* kModelKeys =
    " (ItemType 1) (SocketItemTargetType 2) (GRSocketItemModelFile a) (BLSocketItemModelFile b) (GRTexFile e)"
    " (BLTexFile f) (1stRenderStyle i) (2ndRenderStyle j) (SocketSecondModelFile m) (SecondTexFile n) (ItemName o)"
    " (HaveClanmark 1) (ClanmarkRS_3Tex p) (ClanmarkRS_4Tex q) (RotateDir 3) (IsSkipRenderSocketType 1)"
    " (SkipRenderSocketType 4)";

TEST_F(CharacterTypes, HaveItemModelsOfTheirOwnFromEverySource) {
    const std::string model = std::string("(Item (ItemIndex 1)") + kModelKeys + " (GRTexFile2 g) (BLTexFile2 h))";
    const std::string type = "(CharacterType (RealCharacterType 9) (ButeType 5) (ButePath rez\\butes\\own.ltc))";
    // Index 512 is one past the last place, 511, and must be passed over without spoiling the
    // load.
    WriteTable("own.ltc", model + "(Item (ItemIndex 0) (ItemType 3)) (Item (ItemIndex 512))");
    SharedBlocks other(m_Name);  // keeps the memory while the servers come and go
    std::vector<std::byte> fromFile;
    {
        TableServer server = Start();
        // Mapping has to be on before the load, so that the tables end up in named shared memory
        // where the next server can find them.
        g_pServer->SetTableMappingOn();
        Load("(CharacterType (RealCharacterType 0))" + type);
        // The private table is named after RealCharacterType, here 9, while lookups go by
        // ButeType, here 5.
        for (const char* name : {"CCharacterTypeButeMgr", "CPrivateItemButeMgr9"})
            other.Find(std::string(name) + "Mapping");
        ASSERT_NE(GetCharacterItemBute(5, 1), nullptr);
        EXPECT_EQ(GetCharacterItemBute(5, 1)->GRTexFile2, "g");
        // The record never mentions this field, so true is the default.
        EXPECT_TRUE(GetCharacterItemBute(5, 1)->BounceWhenHit);
        EXPECT_EQ(GetCharacterItemBute(5, 0), nullptr);  // not worn on the body
        EXPECT_EQ(GetCharacterItemBute(5, 2), nullptr);
        EXPECT_EQ(GetCharacterItemBute(6, 1), nullptr);
        fromFile = CopyTable("CPrivateItemButeMgr9");
    }
    // With the files gone, the second server can only get its tables from the memory that is still
    // held.
    std::filesystem::remove_all(m_Folder / "rez");
    {
        TableServer server = Start();
        g_pServer->SetTableMappingOn();
        ASSERT_TRUE(LoadCharacterTypeTable());
        ASSERT_NE(GetCharacterItemBute(5, 1), nullptr);
        EXPECT_EQ(FirstDifference(CopyTable("CPrivateItemButeMgr9"), fromFile), -1);
    }
    // Mapping stays off for this server, so it reads the host rows instead of the shared blocks.
    TableServer server = Start();
    // The first number is the owner's real character type and the second is the item index. Row 0
    // 2 1 belongs to the public table, so item 2 of type 9 stays missing.
    server.SetHostRows("004_item_models.txt",
                       "9 1 1 2 a b c d e f g h i j - - m n o 1 p q 1 3 1 4\n"
                       "9 0 3\n    bounce_when_hit 1\n0 2 1\n9 512 1");
    server.SetHostRows("006_character_types.txt", "0\n9\n    bute_type 5");
    ASSERT_TRUE(LoadCharacterTypeTable());
    const ItemModelBute* const fromHost = GetCharacterItemBute(5, 1);
    ASSERT_NE(fromHost, nullptr);
    EXPECT_EQ(fromHost->HostText2, "-");
    // The row has c in this column, but a private table doesn't take it over.
    EXPECT_EQ(fromHost->GRWSocketItemModelFile, "");
    EXPECT_EQ(fromHost->SkipRenderSocketType, 4);
    EXPECT_EQ(GetCharacterItemBute(5, 2), nullptr);
}

TEST_F(CharacterTypes, ShareTheItemModelsOfThePublicTable) {
    TableServer server = Start();
    WriteTable("bf024.LTC", std::string("(PublicItem (ItemIndex 0)") + kModelKeys +
                                " (GRWSocketItemModelFile c) (BLWSocketItemModelFile d) (BounceWhenHit no))"
                                "(PublicItem (ItemIndex 1) (ItemType 2)) (PublicItem (ItemIndex 5) (ItemType 1))");
    ASSERT_TRUE(LoadPublicItemButeTable());
    // Owner 1 leads to the very same record as the public table, not to a copy.
    EXPECT_EQ(GetCharacterItemBute(1, 0), GetPublicItemBute(0));
    EXPECT_TRUE(GetPublicItemBute(0)->IsPublicItem);
    EXPECT_FALSE(GetPublicItemBute(0)->BounceWhenHit);
    EXPECT_EQ(GetPublicItemBute(0)->BLWSocketItemModelFile, "d");
    EXPECT_NE(GetCharacterItemBute(1, 1), nullptr);
    EXPECT_EQ(GetCharacterItemBute(1, 5), nullptr);  // the third record can only be number 2
    for (const int noOwner : {2, 3}) EXPECT_EQ(GetCharacterItemBute(noOwner, 0), nullptr);

    // Unlike a record in the file, a host row keeps the index it names, so 5 is filled here. The
    // row of owner 9 isn't public.
    server.SetHostRows("004_item_models.txt", "9 1 1\n0 5 1 2 a b c d e f g h i j - - m n o 1 p q 0 3 1 4");
    ASSERT_TRUE(LoadPublicItemButeTable());
    EXPECT_EQ(GetPublicItemBute(5)->GRTexFile2, "g");
    // The earlier load gave this record type 2, so 0 shows that loading again clears what was
    // there.
    EXPECT_EQ(GetPublicItemBute(1)->ItemType, 0);
    EXPECT_NE(GetPublicItemBute(511), nullptr);
    EXPECT_EQ(GetPublicItemBute(512), nullptr);
}

/// Model, motion model, skins and render styles that aren't empty.
std::string Show(const ObjectCreateInfo& look) {
    // Every later file brings its own leading space, so a look without a model starts with a
    // space, as in the Eve case below.
    std::string text = look.modelFile;
    for (const auto* files : {&look.childModels, &look.skins, &look.renderStyles})
        for (const std::string& file : *files) text += file.empty() ? "" : " " + file;
    return text;
}

TEST_F(CharacterTypes, DecideHowCharactersLook) {
    TableServer server = Start();
    WriteTable("own.ltc", "(Item (ItemIndex 0) (ItemType 1) (GRTexFile own.dtx))");
    WriteTable("bf024.LTC", "(PublicItem (ItemIndex 0) (ItemType 1) (GRTexFile gr) (BLTexFile bl))");
    // The records are numbered 0 to 3: an empty one, a man with his own item table, a woman, and
    // the one with bute type 32 that supplies the fury ghost.
    Load(
        "(CharacterType)"
        "(CharacterType (RealCharacterType 1) (ButeType 5) (ButePath rez\\butes\\own.ltc) (GRModelFile gr.ltb)"
        " (BLModelFile bl.ltb) (ChildModelFile moves.ltb) (GRTextureFile gr1) (BLTextureFile bl1) (GRTextureFile2 gr2)"
        " (BLTextureFile2 bl2) (RenderStyle style))"
        "(CharacterType (RealCharacterType 2) (IsWoman 1) (ResourceName Eve))"
        "(CharacterType (ButeType 32) (BLModelFile fury.ltb) (BLTextureFile fury) (ChildModelFile m) (RenderStyle r))");
    ASSERT_TRUE(LoadPublicItemButeTable());

    struct Case {
        int type, owner, item, team, gameType;
        bool second;
        const char* look;  ///< null when there is none
    };
    // Team 1 takes the GR files, and the other teams here take BL. A public item's texture gets
    // the resource name added, so bl with Eve becomes bl_Eve.dtx, while a private one is used as
    // it stands. Item 9 doesn't exist: that gives no look, unless second is set, which falls back
    // to the character's second texture, or the player is a ghost. Team 0 makes ghosts in game
    // types 3 and 17, but in 26 only the motion model changes.
    const Case cases[] = {
        {1, 1, 0, 1, 1, false, "gr.ltb moves.ltb gr1 gr_.dtx style"},
        {1, 5, 0, 1, 1, false, "gr.ltb moves.ltb gr1 own.dtx style"},
        {2, 1, 0, 2, 1, false, " bl_Eve.dtx"},
        {1, 1, 9, 2, 1, true, "bl.ltb moves.ltb bl1 bl2 style"},
        {1, 1, 0, 0, 26, false, "bl.ltb Models\\Character\\M-Motion.ltb bl1 bl_.dtx style"},
        {2, 1, 9, 0, 3, false,
         "Models\\Character\\ghost_woman.ltb Models\\Character\\M_MOTION_BLUE.LTB"
         " ModelTextures\\Character\\Public\\ghost_woman.dtx ModelTextures\\Character\\Public\\ghost_woman.dtx"
         " Models\\Character\\NinjaTranslucent.ltb"},
        {1, 1, 0, 1, 3, false, "gr.ltb moves.ltb gr1 gr_.dtx style"},
        {1, 1, 9, 0, 17, false,
         "fury.ltb m fury \\MODELTEXTURES\\CHARACTER\\FURYGHOST\\Fire.dtx"
         " \\MODELTEXTURES\\CHARACTER\\FURYGHOST\\Water.dtx r"},
        {2, 1, 9, 0, 16, false, nullptr},  // there is no such ghost for women
        {1, 1, 9, 1, 1, false, nullptr},
        {0, 1, 0, 1, 1, false, nullptr},
        {4, 1, 0, 1, 1, false, nullptr},
    };
    const CItemConverterCharacter converter;
    for (const Case& each : cases) {
        ObjectCreateInfo look;
        const bool hasLook = converter.Convert(each.type, each.type, each.owner, each.item,
                                               static_cast<std::uint8_t>(each.team), each.gameType, look, each.second);
        EXPECT_EQ(hasLook, each.look != nullptr) << Show(look);
        if (!each.look) continue;
        EXPECT_EQ(Show(look), each.look);
        EXPECT_EQ(look.objectType, ObjectType::Model);
        EXPECT_EQ(look.flags, 0x010C2A03u);
        EXPECT_EQ(look.flags2, 8u);
    }
    ObjectCreateInfo untouched{.name = "x"};
    // The first two arguments differ here, which is refused before anything is written to the
    // look.
    EXPECT_FALSE(converter.Convert(1, 2, 1, 0, 1, 1, untouched, false));
    EXPECT_EQ(untouched.name, "x");
}

TEST(SampleTables, FitTogether) {
    TableServer server(PackedTables(), "sample-tables-test");
    ASSERT_TRUE(LoadAllTables());
    const host::DataFiles levels({"sample/worlds"}), models({"sample"});
    // Map 0 is left out, and the count check after the loop makes sure that at least one map was
    // tried.
    for (int i = 1; i < GetMapButeCount(); ++i)
        EXPECT_TRUE(levels.ReadDescription(GetMapBute(i)->MapFileName)) << GetMapBute(i)->MapFileName.View();
    EXPECT_GT(GetMapButeCount(), 1);

    int characters = 0;
    for (std::uint32_t i = 0; i < kMaxItems; ++i) {
        const ItemBute* const item = GetItemBute(i);
        if (!item || item->ItemType != 2) continue;
        ++characters;
        const int type = FindCharacterTypeIndexByItem(*item);
        const ItemBute* const clothes = FindItemButeByCode(item->DefaultDress[1]);
        // This must stop the test, because clothes is dereferenced below.
        ASSERT_TRUE(clothes) << item->ItemName.View();
        ObjectCreateInfo look;
        // Follows the chain a real character needs: the item gives the type, its default dress
        // code gives the clothes, and those name the owner and index of the item model.
        EXPECT_TRUE(CItemConverterCharacter().Convert(type, type, clothes->ItemButeType, clothes->ItemIndexInBute, 1,
                                                      kGameTypeBotDeathMatch, look, false));
        for (const std::string& file : {look.modelFile, look.childModels.front()})
            EXPECT_TRUE(models.ReadDescription(file)) << file;
    }
    // Without a single character item the loop would pass without checking anything.
    EXPECT_GT(characters, 0);
}

}  // namespace
