/*
 * Checks the grid that sorts monsters into cells by their position, so that a search looks at a
 * place's own cell and those around it. The fixture creates monsters on the server and places
 * them, but a test has to insert them into its grid itself. After that the grid learns of a move
 * through UpdateCell, and Remove takes the monster out of the cell it is in by then.
 */
#include "ai/manager/body_grid.h"

#include "tests/ai/monsters_fixture.h"
#include "tests/support/allocations.h"

namespace {

struct BodyGrid : MonstersFixture {
    AIServerObject& MakeMonster(const LTVector& position) {
        auto& monster = Create<AIServerObject>("AIServerObject");
        g_pServer->SetPosition(monster.m_hObject, position);
        return monster;
    }
};

TEST_F(BodyGrid, FindsWhoStandsNear) {
    StartMatch(kGameTypeAI);
    AIObjectGrid grid({-500, 0, -300}, {500, 0, 300});  // five cells in a row, and five rows
    AIServerObject& monster = MakeMonster({0, 0, 0});
    AIServerObject& other = MakeMonster({10, 0, 10});
    grid.Insert(&monster);
    grid.Insert(&other);
    // Cells 200 wide give this number: 500 / 200 is column 2, 300 / 200 is row 1, and 1 * 5 + 2 =
    // 7.
    EXPECT_EQ(monster.GetGridCell(), 7);

    // Slots without a cell stay null and are not counted. The five rows start at -300 and reach
    // 700, beyond the given corner of 300, so z 699 is still inside while 9999 is not. NAN must be
    // refused before it becomes an index.
    const struct {
        LTVector place;
        bool isInside;
        int cells, monsters;
    } cases[] = {{{0, 0, 0}, true, 9, 2},     {{199, 0, 0}, true, 9, 2},   {{0, 0, 299}, true, 9, 2},
                 {{0, 0, -299}, false, 1, 0}, {{-501, 0, 0}, false, 0, 0}, {{0, 0, 699}, true, 5, 0},
                 {{0, 0, 9999}, false, 0, 0}, {{NAN, 0, 0}, false, 0, 0}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(testing::Message() << expected.place.x << ", " << expected.place.z);
        std::array<AIGridCell*, 9> cells{};
        EXPECT_EQ(grid.GetNeighbours(cells, expected.place), expected.isInside);
        int known = 0, monsters = 0;
        for (const AIGridCell* const cell : cells) {
            if (!cell) continue;
            ++known;
            monsters += static_cast<int>(cell->m_vecObjects.size());
        }
        EXPECT_EQ(known, expected.cells);
        EXPECT_EQ(monsters, expected.monsters);
    }
}

TEST_F(BodyGrid, FollowsMonstersWithoutTakingMemory) {
    StartMatch(kGameTypeAI);
    AIObjectGrid grid({0, 0, 0}, {5000, 0, 5000});
    AIServerObject& monster = MakeMonster({100, 0, 100});
    grid.Insert(&monster);
    const auto walk = [&](float from, float to) {
        for (float x = from; x < to; x += 50) {
            g_pServer->SetPosition(monster.m_hObject, {x, 0, 300});
            grid.UpdateCell(&monster);
        }
    };
    walk(100, 1000);
    // The first walk may still allocate. The second goes on through cells where the monster has
    // not been, and must do without.
    EXPECT_EQ(CountAllocations([&] { walk(1000, 4900); }), 0);
    std::array<AIGridCell*, 9> cells{};
    ASSERT_TRUE(grid.GetNeighbours(cells, {4850, 0, 300}));
    // The walk ends at 4850, and slot 0 is the cell of the place itself.
    EXPECT_EQ(cells[0]->m_vecObjects, std::vector<AIServerObjectBase*>{&monster});
    grid.Remove(&monster);
    EXPECT_TRUE(cells[0]->m_vecObjects.empty());
}

}  // namespace
