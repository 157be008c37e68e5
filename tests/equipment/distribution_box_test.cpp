/*
 * Runs the supply box manager through a round: handing out boxes by weight, spawning them on a
 * timer, giving their contents and numbering them. The manager is a single shared instance, so
 * SetUp loads the places for the map and calls Init before each test. SpawnBoxes and the timer in
 * Update fill free start points, while SpawnBoxAt puts down a box directly. PickUpBox removes a
 * box, frees its place and tells the clients.
 */
#include "equipment/distribution_box.h"
#include "data/distribution_box_bute.h"
#include "equipment/weapon.h"
#include "protocol/pickups.h"
#include "shell/shell_state.h"
#include "tests/support/fighters.h"

#include <algorithm>
#include <set>

namespace {

// The sample has eight places on its arena, and five boxes: two with a weapon (type 0), three with ammunition.
struct SupplyBoxes : FightFixture {
    void SetUp() override {
        StartFight(kGameTypeNano);
        g_pSShell->m_nMapIndex = 1;
        ASSERT_TRUE(manager.LoadBoxStartPoints());
        manager.Init(false);
    }
    // Counts by definition, which isn't the box type: in this sample definition 0 holds ammunition
    // and definition 1 the weapon.
    int CountOf(int definition) const {
        return static_cast<int>(std::ranges::count(manager.m_Boxes, definition,
                                                   [](const auto& entry) { return entry.second.m_nDefinition; }));
    }
    int AddBox(int definition) {
        manager.SpawnBoxAt(definition, {}, {});
        // The boxes are sorted by number, so the last one is the newest as long as the numbers
        // haven't begun again.
        return manager.m_Boxes.rbegin()->first;
    }
    // Moves the clock in one jump and updates once, so a wait that spans several intervals still
    // gives the manager a single update.
    void Wait(std::uint32_t milliseconds) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + milliseconds);
        manager.Update();
    }

    CDistributionBoxMgr& manager = CDistributionBoxMgr::Instance();
};

TEST_F(SupplyBoxes, AreSharedOutByTheirWeights) {
    EXPECT_FALSE(manager.SpawnBoxes(5));
    EXPECT_EQ(CountOf(0), 3);
    EXPECT_EQ(CountOf(1), 2);
    // This call places nothing: it finds the round of five used up, starts the next one and
    // returns true, and the count stays at 5.
    EXPECT_TRUE(manager.SpawnBoxes(1)) << "all are out: the next round of them begins";
    EXPECT_EQ(manager.m_Boxes.size(), 5u);

    // Five are asked for, but with five of the eight places taken just three more fit.
    manager.SpawnBoxes(5);
    EXPECT_EQ(manager.m_Boxes.size(), 8u) << "no more places";
    std::set<int> places;
    for (const auto& [id, box] : manager.m_Boxes) places.insert(box.m_nStartPoint);
    EXPECT_EQ(places.size(), 8u);

    const HCLIENT client = engine.AddClient();
    // Nobody is in slot 0, yet the box goes and its place is free again, which leaves seven to
    // send.
    manager.PickUpBox(manager.m_Boxes.begin()->first, 0);
    EXPECT_EQ(manager.m_FreeStartPoints.size(), 1u);
    ForgetMessages();
    manager.SendAllBoxes(client);
    EXPECT_EQ(Heard(client, MSG_SC_DISTRIBUTIONBOX_RESPAWN).size(), 7u);
}

TEST_F(SupplyBoxes, ComeInPairsForManyPlayers) {
    constexpr std::uint32_t kInterval = 50'000;
    for (std::uint8_t slot = 0; slot < 9; ++slot) Add(slot, slot % 2);
    // Observers don't count: eight players get one box, and once the ninth joins in, two more
    // come, which makes three.
    GetUserInfoSlot(8)->bObserver = true;
    Wait(kInterval);
    EXPECT_EQ(manager.m_Boxes.size(), 1u);
    GetUserInfoSlot(8)->bObserver = false;
    Wait(kInterval);
    EXPECT_EQ(manager.m_Boxes.size(), 3u);
}

TEST_F(SupplyBoxes, OfTheLastRoundDisappear) {
    const HCLIENT client = engine.AddClient();
    manager.SpawnBoxes(2);
    ForgetMessages();
    manager.Init(true);
    EXPECT_EQ(Heard(client, MSG_SC_DESTROY_DISTRIBUTIONBOX).size(), 2u);
}

TEST_F(SupplyBoxes, AppearInTime) {
    Wait(49'999);
    EXPECT_TRUE(manager.m_Boxes.empty());
    Wait(1);
    EXPECT_EQ(manager.m_Boxes.size(), 1u);
    for (std::uint8_t slot = 0; slot < 9; ++slot) Add(slot, slot);
    Wait(50'000);
    EXPECT_EQ(manager.m_Boxes.size(), 3u) << "two at once for more than eight players";
    // In this game type the interval passes without a new box.
    GetRoomInfo()->nGameType = kGameTypeZeda4;
    Wait(50'000);
    EXPECT_EQ(manager.m_Boxes.size(), 3u);
}

TEST_F(SupplyBoxes, GiveWhatTheTakerCanUse) {
    const HCLIENT client = engine.AddClient();
    CCharacter &soldier = Add(0, 0), &hero = Add(1, 1), &mutant = Add(2, 2);
    hero.m_bHero = true;
    mutant.m_bNano = true;
    EXPECT_EQ(manager.PickUpBox(AddBox(1), 0), BoxResult::Weapon);
    ASSERT_TRUE(GetWeapon(soldier.GetWeaponSlotItem(kTargetSlotPrimary)));
    EXPECT_EQ(GetWeapon(soldier.GetWeaponSlotItem(kTargetSlotPrimary))->m_nWeaponId,
              GetDistributionBoxBute(1)->WeaponType);
    // A hero gets ammunition even from a weapon box, and his primary slot stays empty.
    EXPECT_EQ(manager.PickUpBox(AddBox(1), 1), BoxResult::Ammo);
    EXPECT_EQ(hero.GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    EXPECT_EQ(manager.PickUpBox(AddBox(1), 2), BoxResult::Nothing);
    EXPECT_EQ(manager.PickUpBox(AddBox(0), 15), BoxResult::Nothing) << "nobody there";
    EXPECT_TRUE(manager.m_Boxes.empty()) << "a box that is touched goes, whatever it gave";
    EXPECT_EQ(Heard(client, MSG_SC_DESTROY_DISTRIBUTIONBOX).size(), 4u);
    // An unknown number sends no message, so the count stays at four.
    EXPECT_EQ(manager.PickUpBox(12345, 0), BoxResult::Nothing);
    EXPECT_EQ(Heard(client, MSG_SC_DESTROY_DISTRIBUTIONBOX).size(), 4u);
}

TEST_F(SupplyBoxes, HaveNumbersThatBeginAgain) {
    const int kept = AddBox(0);
    int highest = 0;
    // The numbers from 0 to 10'000 are 10'001, and the kept box holds one, so this many further
    // boxes must use some number twice. Had one of them taken the kept number, the map would hold
    // one box instead of two.
    for (int i = 0; i < 10'001; ++i) {
        manager.SpawnBoxAt(1, {}, {});
        ASSERT_EQ(manager.m_Boxes.size(), 2u) << "the old box keeps its number";
        const int id =
            std::ranges::find_if(manager.m_Boxes, [=](const auto& entry) { return entry.first != kept; })->first;
        highest = std::max(highest, id);
        manager.m_Boxes.erase(id);
    }
    EXPECT_EQ(highest, 10'000);
}

}  // namespace
