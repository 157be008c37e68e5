/*
 * Checks which weapons a player holds, how they are reported to his client, and which he may buy
 * or swap. Weapons are given into slots, a report is requested and its fields are compared with
 * the weapon data and the player's state; some of that state, such as the flag for a changed bag,
 * is used up by the report. The last tests deal with the weapon a character brings along, which
 * shares the secondary slot with the pistol of the bag. Weapons are referred to by handles, which
 * are used again after a release, so a stored handle may come to mean somebody else's weapon.
 */
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "player/bag_steps.h"
#include "player/player_obj.h"
#include "tests/player/weapons_fixture.h"

namespace {

// The ids are the places in the fixture's list of weapons below; adding a weapon in the middle
// shifts the ones after it.
constexpr std::uint16_t kRifle = 1, kPistol = 2, kKnife = 3, kGrenade = 4, kFlash = 5, kOwnPistol = 6;

struct Loadout : WeaponsFixture {
    Loadout()
        : WeaponsFixture({"", "(AmmoPerMagazine 30) (MaxAmmo 90) (VVIPBuffFlag 20) (MagicOptionFlag 5)",
                          "(TargetSlot 1) (AmmoPerMagazine 10) (MaxAmmo 20)",
                          "(TargetSlot 2) (WeaponClass 7) (LinkWeaponIndex 3 3 -1 7 0)",
                          "(TargetSlot 3) (WeaponClass 6) (AmmoPerMagazine 1) (MaxAmmo 1)",
                          "(TargetSlot 4) (WeaponClass 6) (AmmoPerMagazine 1) (MaxAmmo 1)",
                          "(TargetSlot 1) (SubType 16) (AmmoPerMagazine 3) (MaxAmmo 0)"}) {}
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
    }
    CPlayerObj* player = nullptr;
};

TEST_F(Loadout, IsReportedAsFarAsItCanBeUsed) {
    player->m_nCurrentWeaponSlot = kTargetSlotSecondary;
    player->SendWeaponSlotInfoToClient(0);
    EXPECT_EQ(CountHeard(*player, MSG_SC_SET_WEAPONSLOT), 0u) << "there is nothing in hand";

    // Effect 20, which the rifle carries, gets the value 0.5, the change time expected in the
    // second report.
    SetAbilities("20 1 1 -1 0 0 0 0.5 0 0\n");
    // Wider than 32 bits on purpose: the report carries the low half, 0x12345678, and drops the
    // 0x77.
    Give(*player, kRifle, 0).m_anLoadout[1] = 0x77'1234'5678;
    Give(*player, kKnife, 2).m_bItemOption = true;
    CWeapon& grenade = Give(*player, kGrenade, 3);
    CWeapon& flash = Give(*player, kFlash, 4);
    // With neither clip nor reserve the flash counts as used up and is left out of the report. The
    // grenade loses its clip alone, so the report loads the next one and lists it.
    flash.m_nClip = flash.m_nReserve = 0;
    grenade.m_nClip = 0;
    player->m_nCurrentWeaponSlot = kTargetSlotThrowable1;
    player->m_nPrevWeaponSlot = kTargetSlotPrimary;
    player->m_bBagChanged = true;
    player->m_nBag = 2;
    player->SendWeaponSlotInfoToClient(7);
    GAMEPROTO_SC_SET_WEAPONSLOT report = GetReport(*player);
    std::array<std::uint16_t, 8> ids;
    std::ranges::transform(report.m_Slots, ids.begin(), [](const auto& slot) { return slot.m_nWeaponId; });
    EXPECT_EQ(ids, (std::array<std::uint16_t, 8>{kRifle, kNoWeapon, kKnife, kGrenade, kNoWeapon, kNoWeapon, kNoWeapon,
                                                 kNoWeapon}));
    EXPECT_EQ(grenade.m_nClip, 1) << "the next one is ready";
    EXPECT_TRUE(report.m_Slots[2].m_bFlag && report.m_bBagChanged);
    EXPECT_EQ(report.m_nBag, 2);
    EXPECT_EQ(report.m_nValue, 7u);
    EXPECT_EQ(report.m_nParts[1], 0x12345678u);
    EXPECT_EQ(report.m_fChangeTime, 0) << "the old bag held nothing";
    // The first report remembers the rifle, and the second, asked for right after it, takes the
    // change time from there.
    EXPECT_EQ(player->m_nLastPrimaryId, kRifle);

    player->SendWeaponSlotInfoToClient(0);
    report = GetReport(*player);
    EXPECT_FALSE(report.m_bBagChanged) << "only once";
    EXPECT_EQ(report.m_fChangeTime, 0.5f) << "from the rifle";
    player->m_nCurrentWeaponSlot = kTargetSlotPrimary;
    player->SendWeaponSlotInfoToClient(0);
    // The option flags follow the weapon in hand; 5 is the rifle's MagicOptionFlag.
    EXPECT_EQ(GetReport(*player).m_nOptionFlags, 5u);
    player->m_nCurrentWeaponSlot = kTargetSlotMelee;
    player->m_bRandomWeapon = true;
    // With a random weapon the first report carries 9998 in place of the 1 passed in, and the next
    // one the 1 itself.
    for (const std::uint32_t value : {9998u, 1u}) {
        player->SendWeaponSlotInfoToClient(1);
        EXPECT_EQ(GetReport(*player).m_nValue, value);
        EXPECT_TRUE(GetReport(*player).m_bLinkMode);
    }
}

TEST_F(Loadout, SaysWhichWeaponsAreOwned) {
    // Any bag counts, not just the current one, and the flag at the same place comes back as the
    // item value, replacing the 9.
    GetUserInfoSlot(0)->tBag[6].anWeapon[4] = kGrenade;
    GetUserInfoSlot(0)->tBag[6].abWeaponFlag[4] = true;
    std::uint8_t item = 9;
    EXPECT_TRUE(player->FindOwnedWeaponItem(kGrenade, item));
    EXPECT_EQ(item, 1);
    EXPECT_FALSE(player->FindOwnedWeaponItem(kFlash, item));
    EXPECT_FALSE(player->FindOwnedWeaponItem(kNoWeapon, item)) << "an empty place is no weapon";

    engine.SetTable(kWeaponReplacementTable, host::ParseHostTable("weapon:i replacement:i\n1 2\n", "111"));
    // Both sides of a row count as listed, the weapon as well as its replacement.
    for (const auto [weaponId, isListed] : {std::pair{1, true}, {2, true}, {3, false}})
        EXPECT_EQ(IsInReplacementTable(static_cast<std::uint16_t>(weaponId)), isListed) << weaponId;
}

TEST_F(Loadout, AllowsOneKindOfGrenade) {
    // Checks each time that permission and code agree: code 0 means that he may buy.
    const auto buy = [&](std::uint16_t weaponId) {
        std::uint32_t code = 0;
        const bool mayBuy = player->CheckSpecialWeaponPurchase(weaponId, code);
        EXPECT_EQ(mayBuy, code == 0);
        return code;
    };
    CWeapon& grenade = Give(*player, kGrenade, 3);
    // Code 4 refuses a second grenade of the same kind and code 5 one of another kind; the rifle
    // isn't affected.
    EXPECT_EQ(buy(kGrenade), 4u);
    EXPECT_EQ(buy(kFlash), 5u);
    EXPECT_EQ(buy(kRifle), 0u);
    GetUserInfoSlot(0)->tItem[29].nType = kUseMoreGrenades;
    EXPECT_EQ(buy(kFlash), 0u);
    // A grenade that has been thrown no longer stands in the way of buying the same kind.
    grenade.m_nClip = 0;
    EXPECT_EQ(buy(kGrenade), 0u);
}

struct CharacterWeapon : Loadout {
    void SetUp() override {
        Loadout::SetUp();
        SetCharacterAbility(*player, 30);
        // The first value of the ability's row, 6, is the id of the weapon the character brings
        // along.
        SetAbilities("30 1 1 -1 0 0 0 6 2 0\n");
        bagWeapon = Give(*player, kPistol, 1).m_nHandle;
        // Comes last because it creates the character's weapon, for which ability and table must
        // be in place, and it has to find the pistol already in the slot.
        player->SetupWeaponSlots(false);
    }
    std::uint16_t GetShown() const { return player->GetWeaponSlotItem(kTargetSlotSecondary); }

    std::uint16_t bagWeapon = kNoWeapon;
};

TEST_F(CharacterWeapon, TakesTurnsWithTheWeaponOfTheBag) {
    ASSERT_TRUE(GetWeapon(player->m_nCharacterWeapon));
    CWeapon& own = *GetWeapon(player->m_nCharacterWeapon);
    EXPECT_EQ(own.m_nWeaponId, kOwnPistol);
    EXPECT_EQ(own.m_nClip, 3);
    for (const std::uint16_t shown : {bagWeapon, own.m_nHandle, bagWeapon, own.m_nHandle}) {
        EXPECT_TRUE(player->ToggleCharacterWeapon(kTargetSlotSecondary));
        EXPECT_EQ(GetShown(), shown);
    }
    // Going to another slot and back doesn't swap the two; that takes choosing the slot while it
    // is in hand.
    EXPECT_TRUE(player->ToggleCharacterWeapon(kTargetSlotPrimary));
    EXPECT_TRUE(player->ToggleCharacterWeapon(kTargetSlotSecondary));
    EXPECT_EQ(GetShown(), own.m_nHandle) << "as he left it";

    EXPECT_TRUE(player->ToggleCharacterWeapon(kTargetSlotSecondary));
    // This weapon has no reserve, so an empty clip makes it useless: the swap is refused and the
    // bag's pistol stays.
    own.m_nClip = 0;
    player->m_nCurrentWeaponSlot = kTargetSlotPrimary;
    EXPECT_FALSE(player->ToggleCharacterWeapon(kTargetSlotSecondary));
    EXPECT_EQ(GetShown(), bagWeapon);
    player->SetCurrentWeapon(kTargetSlotSecondary, {});
    EXPECT_EQ(player->m_nCurrentWeaponSlot, kTargetSlotPrimary) << "a refused change leaves the slot in hand";

    // With the bag's pistol gone too, a setup with false leaves the slot empty, while true brings
    // the character's weapon back.
    player->SetWeaponSlotItem(kTargetSlotSecondary, kNoWeapon);
    player->SetupWeaponSlots(false);
    EXPECT_EQ(GetShown(), kNoWeapon) << "it is empty";
    player->SetupWeaponSlots(true);
    EXPECT_EQ(GetShown(), own.m_nHandle);
    EXPECT_TRUE(player->IsPendingSlotWeapon(own.m_nHandle)) << "it gives way to one that he finds";
}

TEST_F(CharacterWeapon, IsGoneWhereTheModeForbidsIt) {
    const std::uint16_t own = player->m_nCharacterWeapon;
    // Shown in the slot before it is taken away, so the setup has to put the bag's pistol back as
    // well as release it.
    player->SetWeaponSlotItem(kTargetSlotSecondary, own);
    player->m_bHero = true;
    player->SetupWeaponSlots(true);
    EXPECT_EQ(GetShown(), bagWeapon);
    EXPECT_FALSE(GetHeldWeapon(own));

    // Hero state is taken off, so that the game type alone keeps the weapon from being created
    // again.
    player->m_bHero = false;
    for (const int type : {kGameTypeZeda4, kGameTypeLimitedWeapons, kGameTypeGhostMatch}) {
        GetRoomInfo()->nGameType = type;
        player->SetupWeaponSlots(true);
        EXPECT_EQ(player->m_nCharacterWeapon, kNoWeapon) << type;
    }
}

/// Released weapons are given to others.
TEST_F(CharacterWeapon, IsNeverSharedWithAnotherPlayer) {
    const std::uint16_t lost = player->m_nCharacterWeapon;
    ReleaseWeaponWithLinked(lost);
    // The new weapon must get the handle just released, or the test would prove nothing: the
    // player's stored handle now names a weapon of slot 8.
    ASSERT_EQ(CreateWeapon(kOwnPistol, 8), lost);
    // Two swaps, so that one of them would bring up the foreign weapon if the handle were taken at
    // its word.
    player->ToggleCharacterWeapon(kTargetSlotSecondary);
    player->ToggleCharacterWeapon(kTargetSlotSecondary);
    EXPECT_EQ(GetShown(), bagWeapon);
    player->SetupWeaponSlots(true);
    // The setup makes a new weapon under another handle, held by slot 0, instead of taking over
    // the one of slot 8.
    EXPECT_NE(player->m_nCharacterWeapon, lost);
    EXPECT_EQ(GetWeaponHolderSlot(player->m_nCharacterWeapon), 0);
}

}  // namespace
