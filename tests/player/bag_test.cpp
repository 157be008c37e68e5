// A player changes to another one of his bags.

#include "character/weapon_steps.h"
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "protocol/nano.h"
#include "protocol/weapon.h"
#include "tests/player/life_fixture.h"
#include "tests/support/sample_tables.h"

#include <functional>
#include <vector>

namespace {

// Puts one player into a match, lets him ask for one of his bags and checks what then lies in his
// weapon slots. Start has to come first in a test, because the player and the contents of his bags
// come from it. Wear hands a request to the player's own handler, and GetIds reads the slots back
// as weapon ids. Where two weapons share an id, or where reuse matters, the tests compare handles
// or the size of the weapon table instead.
enum : std::uint16_t { kRifle = 1, kPistol, kKnife, kFlash, kSmoke, kBoom, kSniper, kBomb, kClaws, kAxe };
constexpr std::uint16_t kNone = kNoWeapon;

struct Bags : LifeFixture {
    // A row's position is the weapon's id, so the rows have to keep the order of the enum: kFlash
    // is 4 and belongs to the row with TargetSlot 4, behind the empty row 0 and three others.
    Bags()
        : LifeFixture(
              {"", "(TargetSlot 0) (WeaponClass 3) (AmmoPerMagazine 30) (MaxAmmo 90)", "(TargetSlot 1) (WeaponClass 0)",
               "(TargetSlot 2) (WeaponClass 7)", "(TargetSlot 4) (WeaponClass 6) (SubType 1) (AmmoPerMagazine 1)",
               "(TargetSlot 3) (WeaponClass 6) (SubType 2) (AmmoPerMagazine 1)",
               "(TargetSlot 3) (WeaponClass 6) (AmmoPerMagazine 1)", "(TargetSlot 0) (WeaponClass 4)",
               "(TargetSlot 6) (WeaponClass 9)", "(TargetSlot 2) (WeaponClass 7)", "(TargetSlot 2) (WeaponClass 7)"}) {}

    void Start(int gameType) {
        StartFight(gameType);
        player = &AddPlayer(0, 0);
        auto& bags = GetUserInfoSlot(0)->tBag;
        bags[0].anWeapon = {kRifle, kPistol, kKnife, kFlash, kSmoke, kBoom};
        bags[1].anWeapon = {kSniper, kNone, kKnife, kNone, kNone, kNone};
    }
    // The result is true for refused bag numbers too, so a test also has to look at m_nBag or at
    // the slots to know whether he has changed.
    bool Wear(int bag) {
        return Request(*player, &CPlayerObj::OnMsgWearSackReq,
                       GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = static_cast<std::int8_t>(bag)});
    }
    std::vector<std::uint16_t> GetIds() const {
        std::vector<std::uint16_t> ids;
        for (int slot = 0; slot < 6; ++slot) {
            const CWeapon* const weapon = GetHeldWeapon(player->GetWeaponSlotItem(slot));
            ids.push_back(weapon ? weapon->m_nWeaponId : kNone);
        }
        return ids;
    }

    CPlayerObj* player = nullptr;
};

using Ids = std::vector<std::uint16_t>;

}  // namespace

TEST_F(Bags, FillTheSlots) {
    Start(kGameTypeTeamMatch);
    EXPECT_TRUE(Wear(0));
    EXPECT_EQ(GetIds(), (Ids{kRifle, kPistol, kKnife, kFlash, kSmoke, kBoom})) << "grenades in the order of the bag";
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kRifle);
    EXPECT_EQ(player->m_nPrevBag, 0);

    int size = 0;
    for (int i = 0; i < 20; ++i) {
        EXPECT_TRUE(Wear(1));
        EXPECT_EQ(GetIds(), (Ids{kSniper, kNone, kKnife, kNone, kNone, kNone}));
        EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kSniper);
        EXPECT_TRUE(Wear(0));
        // Both bags have now been filled within the loop, so the weapons that it needs exist.
        // Without reuse each further round would add eight entries, two for bag 1 and six for bag
        // 0.
        if (i == 0) size = GetWeaponTableSize();
    }
    EXPECT_EQ(GetWeaponTableSize(), size) << "the old weapons are used again";

    for (const int none : {-1, 7, 127, -128}) {
        EXPECT_TRUE(Wear(none));
        EXPECT_EQ(player->m_nBag, 0) << none;
    }
    // Bag 1 was accepted in the loop above, so it is the flag alone that keeps him at bag 0.
    player->m_bHumanBoss = true;
    EXPECT_TRUE(Wear(1));
    EXPECT_EQ(player->m_nBag, 0);
}

TEST_F(Bags, FollowTheRulesOfTheMatch) {
    struct Case {
        int m_nGameType;
        std::function<void()> m_SetUp;
        Ids m_Ids;
    };
    const Ids meleeOnly{kNone, kNone, kKnife, kNone, kNone, kNone};
    const std::vector<Case> cases{
        {kGameTypeTeamDeathMatch, [] {}, {kRifle, kPistol, kKnife, kFlash, kNone, kNone}},
        {kGameTypeOneWay, [] { GetRoomInfo()->nWeaponMode = kRoomNoGuns; }, meleeOnly},
        {kGameTypeOneWay,
         [] { GetRoomInfo()->nWeaponMode = kRoomNoPrimary; },
         {kNone, kPistol, kKnife, kNone, kNone, kNone}},
        {kGameTypeGhostMatch, [] { GetRoomInfo()->nHiddenTeam = GetUserInfoSlot(0)->nTeam = 1; }, meleeOnly},
        {kGameTypeGhostElimination, [this] { player->m_bFuryGhost = true; }, meleeOnly},
        {kGameTypeLimitedWeapons, [] {}, {kRifle, kPistol, kKnife, kNone, kNone, kNone}},
        {kGameTypeZeda4, [] {}, meleeOnly},
    };
    Start(kGameTypeTeamMatch);
    GetRoomInfo()->bThrowOption = false;
    for (const Case& match : cases) {
        GetRoomInfo()->nGameType = match.m_nGameType;
        // The mode and the ghost are set back before each row's own settings. The teams are not:
        // the rows after the ghost match run with team 1 hidden and the player in it.
        GetRoomInfo()->nWeaponMode = kRoomAllWeapons;
        player->m_bFuryGhost = false;
        match.m_SetUp();
        EXPECT_TRUE(Wear(0));
        EXPECT_EQ(GetIds(), match.m_Ids) << match.m_nGameType << " " << GetRoomInfo()->nWeaponMode;
    }
}

TEST_F(Bags, GiveAMutantItsClaws) {
    Start(kGameTypeNano);
    engine.SetTable(kNanoWeaponTable, host::ParseHostTable("level:i weapon_2:i\n0 9\n", "34"));
    player->m_bNano = true;
    player->m_nNanoCharacterId = kNanoUsual;
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(Wear(0));
        EXPECT_EQ(GetIds(), (Ids{kNone, kNone, kClaws, kNone, kNone, kNone}));
    }
}

TEST_F(Bags, LeaveTheWeaponOfTheCharactersTypeAlone) {
    Start(kGameTypeTeamMatch);
    EXPECT_TRUE(Wear(0));
    player->m_nBagWeapon = player->GetWeaponSlotItem(kTargetSlotSecondary);
    // Both pistols have the same id, so only their handles tell them apart. The bag's pistol waits
    // in m_nBagWeapon while this one has its slot; the change to bag 1 releases the first and
    // keeps the second.
    player->m_nCharacterWeapon = CreateWeapon(kPistol, 0);
    player->SetWeaponSlotItem(kTargetSlotSecondary, player->m_nCharacterWeapon);
    const std::uint16_t own = player->m_nCharacterWeapon, hidden = player->m_nBagWeapon;
    EXPECT_TRUE(Wear(1));
    EXPECT_TRUE(GetHeldWeapon(own));
    EXPECT_FALSE(GetHeldWeapon(hidden));
}

TEST_F(Bags, WaitWithTheirWeaponsForWhoHasTheItem) {
    Start(kGameTypeAI);
    player->m_aInventory[0] = {.nId = 5, .nType = kUseKeepBags};
    player->m_nInventoryCount = 1;
    EXPECT_TRUE(Wear(0));
    // The handle is kept and not the id: a new rifle would have the same id, but the very same
    // weapon has to come back.
    const std::uint16_t rifle = player->GetWeaponSlotItem(kTargetSlotPrimary);
    EXPECT_TRUE(Wear(1));
    const int size = GetWeaponTableSize();
    for (int i = 0; i < 5; ++i) {
        EXPECT_TRUE(Wear(0));
        EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), rifle);
        EXPECT_TRUE(Wear(1));
    }
    EXPECT_EQ(GetWeaponTableSize(), size);

    EXPECT_TRUE(Wear(0));
    player->OnReqDropWeapon({.m_nSlot = 0, .m_nClip = 30});
    EXPECT_EQ(GetIds()[0], kNone);
    player->OnPickUpWeaponReq({.m_nWeaponHandle = rifle});
    EXPECT_TRUE(Wear(1));
    EXPECT_TRUE(Wear(0));
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), rifle) << "what he has picked up is his bag's again";

    // Without guns in the bags he keeps the kind that he has found.
    GetRoomInfo()->nWeaponMode = kRoomNoGuns;
    player->m_anPickedWeapon[0] = kSniper;
    player->m_anDefaultWeapon[1] = kPistol;
    // Creating both weapons anew at each of the twenty changes would add forty entries; the limit
    // below allows three.
    for (int i = 0; i < 20; ++i) {
        EXPECT_TRUE(Wear(i % 2));
        EXPECT_EQ(GetIds()[0], kSniper);
        EXPECT_EQ(GetIds()[1], kPistol);
    }
    EXPECT_LE(GetWeaponTableSize(), size + 3);
}

TEST_F(Bags, AreForAxesInAnAxeRoom) {
    Start(kGameTypeTeamMatch);
    GetRoomInfo()->nThrowAxe = 1;
    engine.SetTable(kItemAbilityTable, MakeTable("061_item_abilities.txt", "37 1 1 -1 0 0 0 10\n"));
    auto& flags = const_cast<WeaponBute*>(GetWeaponBute(kSniper))->VVIPBuffFlag;
    flags[0] = 37;
    // The bomb lies in the last place of the bag but goes to the slot for bombs, which GetIds does
    // not read. So the list ends with kNone and the bomb is looked up by itself.
    GetUserInfoSlot(0)->tBag[0].anWeapon[5] = kBomb;
    for (int i = 0; i < 3; ++i) {
        EXPECT_TRUE(Wear(0));
        EXPECT_EQ(GetIds(), (Ids{kNone, kNone, kAxe, kNone, kNone, kNone}));
        const CWeapon* const bomb = GetWeapon(player->GetWeaponSlotItem(kTargetSlotBomb));
        ASSERT_TRUE(bomb);
        EXPECT_EQ(bomb->m_nWeaponId, kBomb);
    }
}

TEST_F(Bags, GiveNoSecondBomb) {
    Start(kGameTypeTeamMatch);
    for (const int bag : {0, 1}) GetUserInfoSlot(0)->tBag[bag].anWeapon[5] = kBomb;
    EXPECT_TRUE(Wear(0));
    ASSERT_NE(player->GetWeaponSlotItem(kTargetSlotBomb), kNoWeapon);
    EXPECT_TRUE(player->DropWeapon(kTargetSlotBomb));
    // Bag 0 is worn at the start, so each step is a real change, to a bag that lists a bomb. The
    // dropped one must still not be replaced.
    for (const int bag : {1, 0, 1}) {
        EXPECT_TRUE(Wear(bag));
        EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotBomb), kNoWeapon);
    }
}

TEST_F(Bags, TakeAScannedWeapon) {
    Start(kGameTypeTeamMatch);
    UserInfo& user = *GetUserInfoSlot(0);
    user.bScanOffered = true;
    user.anScanWeaponState = {7};
    // Place 0 is the rifle's. With m_bReady set, the next change of bag puts the sniper there,
    // takes the 7 over as the state of its first part and keeps the old bag in tBagBackup.
    player->m_ScannedWeapon = {.m_nWeaponId = kSniper, .m_nSlot = 0, .m_bReady = true};
    EXPECT_TRUE(Wear(0));
    EXPECT_EQ(GetIds()[0], kSniper);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kSniper);
    EXPECT_EQ(user.tBag[0].anWeapon[0], kSniper);
    EXPECT_TRUE(user.tBagBackup.bValid);
    EXPECT_EQ(user.tBagBackup.tBag.anWeapon[0], kRifle) << "it comes back after his death";
    EXPECT_EQ(user.tWeaponState[0][0].tParts[0], 7u);
    EXPECT_FALSE(player->m_ScannedWeapon.m_bReady);

    // A grenade takes the place of its kind, if he has the item for more than one.
    user.tItem[0].nType = kUseMoreGrenades;
    g_pRoundMgr->m_nGameType = kGameTypeTeamMatch;
    // Slot 3 is offered, but the bag has its smoke grenade in place 4, so 4 is the place that is
    // saved. The sniper from before is undone, which brings the rifle back.
    player->m_ScannedWeapon = {.m_nWeaponId = kSmoke, .m_nSlot = 3, .m_bReady = true};
    EXPECT_TRUE(Wear(0));
    EXPECT_EQ(user.tBagBackup.nSlot, 4);
    EXPECT_EQ(user.tBag[0].anWeapon[0], kRifle) << "one at a time";

    // The offer is refused and yet used up: the slots stay as the bag has them, and m_bReady is
    // cleared.
    player->m_ScannedWeapon = {.m_nWeaponId = kBomb, .m_nSlot = 6, .m_bReady = true};
    EXPECT_TRUE(Wear(0));
    EXPECT_EQ(GetIds(), (Ids{kRifle, kPistol, kKnife, kFlash, kSmoke, kBoom})) << "no bag has a place for a bomb";
    EXPECT_FALSE(player->m_ScannedWeapon.m_bReady);
}
