/*
 * Checks which start places GameStartPoint hands out under the different game types. A test starts
 * a fight, creates named objects or fills the table of m_Starts by hand, and then asks for the
 * place of a slot or draws one. Objects stand 100 units apart along x, so the x of a place tells
 * which object it came from.
 */
#include "world/start_point.h"

#include "tests/support/fighters.h"

namespace {

class StartPoints : public FightFixture {
protected:
    /// The objects stand at their number in metres.
    void PlaceObjects(const std::string& name, std::initializer_list<int> numbers) {
        for (const int number : numbers) {
            ObjectCreateInfo info;
            info.name = name + std::to_string(number);
            info.position.x = static_cast<float>(number) * 100;
            g_pServer->CreateObject(g_pServer->FindClass("GameStartPoint"), info);
        }
    }
    /// -1 for no place.
    int GetNumber(std::uint8_t slot, const StartPointQuery& query = {}) {
        const auto place = m_Starts.GetStartPoint(slot, query);
        return place ? static_cast<int>(place->m_vPosition.x / 100) : -1;
    }

    GameStartPoint m_Starts;
};

constexpr std::initializer_list<int> kSixteen{0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15};

TEST_F(StartPoints, OfATeamAreSharedOutAmongItsPlayers) {
    StartFight(kGameTypeTeamMatch);
    PlaceObjects("GameStartPoint", kSixteen);
    for (std::uint8_t slot = 0; slot < 10; ++slot) Add(slot, slot < 9 ? 1 : 0);

    // Team 1 has the odd places: slot 2 gets 2 * 2 + 1 = 5. Eight players use them up, so the
    // ninth gets 255 although even places are still free.
    for (std::uint8_t slot = 0; slot < 8; ++slot) EXPECT_EQ(m_Starts.ClaimStartSlot(slot, false), slot * 2 + 1);
    EXPECT_EQ(m_Starts.ClaimStartSlot(8, false), 255) << "a ninth player";
    EXPECT_EQ(m_Starts.ClaimStartSlot(9, false), 0);
    m_Starts.ReleaseSlot(2);
    EXPECT_EQ(m_Starts.ClaimStartSlot(8, false), 5);

    m_Starts.ShuffleStartSlots();
    std::vector<int> numbers;
    // Shuffling may change who has which place but not the set of places, hence the sorting. Slot
    // 2 is left out because it gave up its claim.
    for (const std::uint8_t slot : {0, 1, 3, 4, 5, 6, 7, 8}) numbers.push_back(GetNumber(slot));
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector<int>{1, 3, 5, 7, 9, 11, 13, 15}));
    EXPECT_EQ(GetNumber(2), -1) << "without a claim";

    // Fixed starts pass over the claims: slot 3 now has 6, or 7 once the sides have changed.
    GetRoomInfo()->bFixedStarts = true;
    EXPECT_EQ(GetNumber(3), 6);
    EXPECT_EQ(GetNumber(3, {.m_bSidesChanged = true}), 7);
}

TEST_F(StartPoints, FollowTheGameType) {
    StartFight(kGameTypeEscape);
    PlaceObjects("GameStartPoint", kSixteen);
    PlaceObjects("GameStartPoint", {19});
    EXPECT_EQ(GetNumber(9), 3);
    EXPECT_EQ(GetNumber(9, {.m_bSidesChanged = true}), 2);
    g_pRoundMgr->m_nNoDeathState = CRoundMgr::NoDeathState::Running;
    EXPECT_EQ(GetNumber(9), 19);
    // Without an escape place the usual 3 is the answer. The object created next is found even
    // though places were asked for before; 77 comes from its x of 7700, not from the 0 in its
    // name.
    EXPECT_EQ(GetNumber(9, {.m_bEscape = true}), 3);
    ObjectCreateInfo exit;
    exit.name = "EscapeGameStartPoint0";
    exit.position.x = 7700;
    g_pServer->CreateObject(g_pServer->FindClass("GameStartPoint"), exit);
    EXPECT_EQ(GetNumber(9, {.m_bEscape = true}), 77);

    GetRoomInfo()->nGameType = kGameTypeAI2;
    EXPECT_EQ(GetNumber(10), 2);
    EXPECT_EQ(GetNumber(3), 0);
    EXPECT_EQ(GetNumber(16), -1);

    GetRoomInfo()->nGameType = kGameTypeTutorial;
    PlaceObjects("gr_respawn_", {5});
    m_Starts.m_Claims[0].m_nOwner = 12;
    m_Starts.m_Claims[1].m_nOwner = 4;
    ASSERT_TRUE(m_Starts.GetRespawnPoint(12));
    EXPECT_EQ(m_Starts.GetRespawnPoint(12)->m_vPosition.x, 500);
    EXPECT_FALSE(m_Starts.GetRespawnPoint(4));
}

TEST_F(StartPoints, AreNeverTakenFromUnusedPlaces) {
    StartFight(kGameTypeNano);
    EXPECT_EQ(GetNumber(0), -1) << "nothing is loaded";
    // The table is filled by hand here, so no search of the level may replace it.
    m_Starts.m_bNeedsPlacing = false;
    m_Starts.m_nPlaceCount = 300;  // a table may have more than there is room for
    m_Starts.m_Places[5] = {{{500, 0, 0}, {}}, true};
    m_Starts.m_Places[47] = {{{4700, 0, 0}, {}}, true};
    std::set<int> numbers;
    for (int i = 0; i < 100; ++i) numbers.insert(GetNumber(0));
    EXPECT_EQ(numbers, (std::set<int>{5, 47}));
    m_Starts.m_nPlaceCount = 2;  // the next map is smaller
    // Neither place below the new count is in use, so the answer is the first used one of the
    // table.
    EXPECT_EQ(GetNumber(0), 5);
}

TEST_F(StartPoints, DrawnAtRandomComeAgainHoweverFewThereAre) {
    StartFight(kGameTypeTeamDeathMatch);
    for (const int count : {1, 5, 20}) {
        m_Starts.Reset();
        m_Starts.m_nPlaceCount = count;
        for (int i = 0; i < 50; ++i) m_Starts.DrawStartPoint();
        std::set<int> numbers(m_Starts.m_Bag.begin(), m_Starts.m_Bag.end());
        numbers.insert(m_Starts.m_Recent.begin(), m_Starts.m_Recent.end());
        EXPECT_EQ(numbers.size(), static_cast<std::size_t>(count));
        // At least one place stays out of the recent ones, so a draw never runs dry: of 1 place
        // none is remembered, of 5 there are 4, of 20 there are 16.
        EXPECT_EQ(m_Starts.m_Recent.size(), static_cast<std::size_t>(std::min(count - 1, 16)));
    }
}

TEST_F(StartPoints, OfTheLevelAreForEverybodyFightingAlone) {
    StartFight(kGameTypeDeathMatch);
    PlaceObjects("ActiveStartPoint", {0, 1, 2, 4});
    std::set<int> numbers;
    for (int i = 0; i < 200; ++i) numbers.insert(GetNumber(0));
    EXPECT_EQ(numbers, (std::set<int>{0, 1, 2})) << "up to the first gap";
}

}  // namespace
