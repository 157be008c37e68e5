/*
 * Loads creation data from host rows and checks where each lands: row number n goes to index n -
 * 1, within as many places as there are rows.
 */
#include "data/ai_create_data.h"

#include "tests/support/table_fixture.h"

namespace {

using Texts = std::vector<std::string>;

TEST(AICreateData, HasAsManyPlacesAsTheTableHasRows) {
    TableServer server({}, "ai-create-data-test");
    AICreateDataManager models;
    EXPECT_TRUE(models.Load());
    // Loading without rows still succeeds but leaves no place to get.
    EXPECT_FALSE(models.Get(0));

    server.SetHostRows("021_ai_models.txt",
                       "1 7 body motion \"\" b c 300 4 5 r1 r2 r3 6 1.5\n2 126 ghost\n5 0 five\n8 0 eight\n9 0 nine");
    EXPECT_TRUE(models.Load());
    const AICreateData& first = *models.Get(0);
    EXPECT_EQ(first.m_CreateInfo.modelFile, "body");
    EXPECT_EQ(first.m_CreateInfo.childModels, Texts{"motion"});
    EXPECT_EQ(first.m_CreateInfo.skins, (Texts{"", "b", "c"}));
    EXPECT_EQ(first.m_CreateInfo.renderStyles, (Texts{"r1", "r2", "r3"}));
    EXPECT_EQ(first.m_CreateInfo.flags, 0x018C2A03u);
    // The value wraps at 256, so 300 is kept as 44.
    EXPECT_EQ(first.m_nValue1, 300 - 256);
    EXPECT_EQ(first.m_fValue2, 1.5f);
    EXPECT_EQ(first.m_nValue3, 4);
    EXPECT_EQ(first.m_nValue4, 6u);
    EXPECT_EQ(models.Get(1)->m_CreateInfo.skins.size(), 6u);
    // No row is numbered 3, so index 2 exists with empty fields. Five rows give indexes 0 to 4.
    EXPECT_EQ(models.Get(2)->m_CreateInfo.modelFile, "");
    EXPECT_EQ(models.Get(4)->m_CreateInfo.modelFile, "five");
    EXPECT_FALSE(models.Get(5)) << "8 and 9 have none";
    EXPECT_FALSE(models.Get(-1));
}

}  // namespace
