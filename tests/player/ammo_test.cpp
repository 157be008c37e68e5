// Ammunition from supply sites and capsules, and the second part of a weapon.

#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "protocol/items.h"
#include "protocol/weapon.h"
#include "tests/player/life_fixture.h"

namespace {

// Follows the ammunition that players get from supply sites, from the second part of a weapon and
// from capsules. Start puts player 8 into a match with a rifle in his hand. UseSite and Swap then
// send the requests of his client, and the tests count the messages and look at clips and
// reserves. The numbers given here are places in the fixture's list of weapon records, so the two
// must stay in the same order.
enum : std::uint16_t { kRifle = 1, kLauncher, kBroken, kMedicGun };

struct Supplies : LifeFixture {
    // The rifle's second part is number 2, the launcher, with a clip of 1 and 3 in reserve. Number
    // 3 names a part 99 that isn't in the list.
    Supplies()
        : LifeFixture({"", "(TargetSlot 0) (AmmoPerMagazine 30) (MaxAmmo 90) (SubWeaponIndex 2)",
                       "(TargetSlot 0) (AmmoPerMagazine 1) (MaxAmmo 3)", "(TargetSlot 0) (SubWeaponIndex 99)",
                       "(TargetSlot 6) (AmmoPerMagazine 1) (MaxAmmo 5)"}) {}

    // Forgets the messages last, so that the tests count from zero. They call it before anything
    // else, as it also starts the match and sets the clock.
    CPlayerObj& Start(int gameType) {
        StartFight(gameType);
        GetRoomInfo()->fAIAmmoRate = 1;
        engine.SetMilliseconds(100000);
        CPlayerObj& player = AddPlayer(8, 0);
        player.m_pWeapon = &Give(player, kRifle, kTargetSlotPrimary);
        ForgetMessages();
        return player;
    }
    // Lets the given number of milliseconds pass before the request is sent. Its single bit is
    // false when he begins and true when he is done.
    void UseSite(CPlayerObj& player, bool done, std::uint32_t later, bool force) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + later);
        MessageWriter message;
        message.WriteBits(done, 1);
        player.OnUseAmmoSupplySiteReq(message, force);
    }
    // Mode 3 has no effect that is tested here. It just has to come back in the answer.
    void Swap(CPlayerObj& player, std::uint8_t slot) { player.OnReqSwapSubWeapon({.m_nSlot = slot, .m_nMode = 3}); }
};

}  // namespace

TEST_F(Supplies, TakeTheirTimeInMatchesAgainstMonsters) {
    CPlayerObj& player = Start(kGameTypeAI);
    // Counts all messages since Start, so a refusal shows as a number that stays the same.
    const auto count = [&] { return CountHeard(player, MSG_SC_RECHARGEALLWEAPON); };
    UseSite(player, true, 0, true);
    EXPECT_EQ(count(), 0u) << "he hasn't begun";
    UseSite(player, false, 0, true);
    // 899 ms are too few, and one more makes 900, which is enough. The early try doesn't break off
    // what he has begun.
    UseSite(player, true, 899, true);
    EXPECT_EQ(count(), 0u);
    UseSite(player, true, 1, true);
    EXPECT_EQ(count(), 1u);
    UseSite(player, false, 0, true);
    // Too late as well: 1501 ms after the beginning it no longer counts, and the number stays at
    // 1.
    UseSite(player, true, 1501, true);
    EXPECT_EQ(count(), 1u);
}

TEST_F(Supplies, ReachOnlyWhoMayHaveThem) {
    CPlayerObj& player = Start(kGameTypeTeamMatch);
    const auto count = [&] { return CountHeard(player, MSG_SC_RECHARGEALLWEAPON); };
    UseSite(player, false, 0, false);
    EXPECT_EQ(count(), 0u) << "he stands beside it";

    player.m_nBag = 1;
    // Clears the marks in all bags, so that those found below come from this one call.
    for (auto& bag : player.m_BagCache) bag[0].m_bRefill = bag[1].m_bRefill = bag[2].m_bRefill = false;
    player.SendRechargeAllWeapon(true);
    EXPECT_EQ(count(), 1u);
    EXPECT_TRUE(player.m_BagCache[0][1].m_bRefill);
    EXPECT_FALSE(player.m_BagCache[0][2].m_bRefill);
    EXPECT_FALSE(player.m_BagCache[1][0].m_bRefill) << "the worn one is full already";

    // Changes the rifle's shared record, to try several types on one weapon.
    auto& record = *const_cast<WeaponBute*>(player.m_pWeapon->m_pRecord);
    // Takes both sides of each border: 17 isn't filled but 18 is, 25 is but 26 isn't.
    for (const auto& [type, isFilled] : {std::pair{5, false}, {17, false}, {18, true}, {25, true}, {26, false}}) {
        ForgetMessages();
        record.SpecialWeaponType = static_cast<std::uint8_t>(type);
        player.SendRechargeAllWeapon(true);
        EXPECT_EQ(count(), isFilled ? 1u : 0u) << type;
    }
}

TEST_F(Supplies, FeedTheSecondPartOfAWeapon) {
    CPlayerObj& player = Start(kGameTypeTeamMatch);
    // The rifle is in slot 0, so a request for slot 1 gets no answer.
    Swap(player, 1);
    EXPECT_TRUE(Heard({}, MSG_SC_ACK_SWAPSUBWEAPON).empty()) << "another weapon is in hand";

    Swap(player, 0);
    ASSERT_TRUE(player.m_pAltWeapon);
    EXPECT_TRUE(player.m_bAltWeapon);
    // The part is made at the first swap, full by its own record.
    EXPECT_EQ(player.m_pAltWeapon->m_nClip, 1);
    EXPECT_EQ(player.m_pAltWeapon->m_nReserve, 3);
    // Empties the clip as a mark: a launcher made anew would have 1 in it again.
    EXPECT_TRUE(player.m_pAltWeapon->ConsumeShot());
    const CWeapon* const launcher = player.m_pAltWeapon;
    Swap(player, 0);
    EXPECT_FALSE(player.m_bAltWeapon);
    Swap(player, 0);
    EXPECT_EQ(player.m_pAltWeapon, launcher);
    EXPECT_EQ(launcher->m_nClip, 0) << "it is the same one";
    // Three swaps bring three answers: to the second part, back, and to it again.
    const auto notices = Heard<GAMEPROTO_SC_ACK_SWAPSUBWEAPON>(player, MSG_SC_ACK_SWAPSUBWEAPON);
    ASSERT_EQ(notices.size(), 3u);
    EXPECT_TRUE(notices[0].m_bSecondPart);
    EXPECT_EQ(notices[0].m_nMode, 3);
    EXPECT_FALSE(notices[1].m_bSecondPart);

    CWeapon& rifle = *player.m_pWeapon;
    // A second rifle of the same kind, so the launcher can't be found by the weapon's number
    // alone.
    player.m_pWeapon = &Give(player, kRifle, kTargetSlotSecondary);
    // The weapon is changed by hand here, so the flag has to be put back by hand too. Otherwise
    // the next swap would lead back to the first part.
    player.m_bAltWeapon = false;
    Swap(player, 0);
    EXPECT_EQ(player.m_pAltWeapon->m_nClip, 1) << "each weapon has its own";
    player.m_pWeapon = &rifle;
    player.m_bAltWeapon = false;
    Swap(player, 0);
    EXPECT_EQ(player.m_pAltWeapon, launcher);
    EXPECT_EQ(launcher->m_nClip, 0) << "a change of weapons fills nothing";

    player.m_pAltWeapon->FillClip();
    // A lent weapon whose record names no second part. The swap must not touch the launcher that
    // still hangs on him from the rifle.
    player.m_pWeapon = &Give(player, kLauncher, kTargetSlotSecondary);
    player.m_bAltWeapon = false;
    player.m_bLentWeapon = true;
    Swap(player, 0);
    EXPECT_EQ(launcher->m_nClip, 1) << "that of another weapon stays as it is";

    CPlayerObj& other = AddPlayer(9, 0);
    other.m_pWeapon = &Give(other, kBroken, kTargetSlotPrimary);
    Swap(other, 0);
    EXPECT_FALSE(other.m_bAltWeapon) << "there is no such part";
}

TEST_F(Supplies, ComeAsCapsulesToo) {
    CPlayerObj& player = Start(kGameTypeAI);
    GetRoomInfo()->anFuncWeapon[0] = kMedicGun;
    player.m_nInventoryCount = kOwnedItemCount;
    EXPECT_FALSE(player.AddDroppedHpCapsule()) << "no room";
    player.m_nInventoryCount = 0;

    int place = 0;
    while (GetItemButeSlot(static_cast<std::uint16_t>(place))->ItemIndex == -1) ++place;
    // The first filled place in the item table becomes a healing capsule that loads a gun. The
    // search before has no end of its own, so the table needs at least one item.
    auto& item = const_cast<ItemBute&>(*GetItemButeSlot(static_cast<std::uint16_t>(place)));
    item.Func4Number = kUseHeal;
    item.Func5Number = kCapsuleWeapon;

    // The gun for capsules waits behind the other one.
    player.m_anSpareWeapon[kSpareFunctionWeapon] = Give(player, kMedicGun, kTargetSlotBomb).m_nHandle;
    // Takes the gun out of its slot, so that it is found among the spare weapons alone and has to
    // be brought out.
    player.SetWeaponSlotItem(kTargetSlotBomb, kNoWeapon);
    player.m_nItemAmmoKind = kOtherItemWeapon;
    CWeapon& gun = *GetWeapon(player.m_anSpareWeapon[kSpareFunctionWeapon]);
    const int rounds = gun.m_nReserve;
    // The first capsule makes a new entry in the inventory, the second raises its count to 2. Each
    // puts one round into the reserve.
    for (const int expected : {1, 2}) {
        ForgetMessages();
        ASSERT_TRUE(player.AddDroppedHpCapsule());
        EXPECT_EQ(player.m_nInventoryCount, 1);
        EXPECT_EQ(player.m_aInventory[0].nCount, expected);
        EXPECT_EQ(gun.m_nReserve, rounds + expected);
        EXPECT_EQ(player.m_pWeapon, &gun);
        const auto notice = Heard<GAMEPROTO_SC_ADDDROPPEDFUNCITEM>(player, MSG_SC_ADDDROPEDHPCAPSULE);
        ASSERT_EQ(notice.size(), 1u);
        EXPECT_EQ(notice[0].m_nPlayer, expected == 1 ? 8 : 255) << "he has the item already";
    }

    // At a mounted gun the capsule still brings its round, the third, but it must not put the
    // other gun into his hands.
    player.TakeMountedWeapon({}, *GetWeapon(CreateWeapon(kRifle, kNoPlayer)), 5);
    const CWeapon* const mounted = player.m_pWeapon;
    ASSERT_TRUE(player.AddDroppedHpCapsule());
    EXPECT_EQ(gun.m_nReserve, rounds + 3);
    EXPECT_EQ(player.m_pWeapon, mounted) << "he stays at his gun";
    EXPECT_EQ(player.m_nCurrentWeaponSlot, kTargetSlotPrimary);
}

/// A round may be lost by time while he lives.
TEST_F(Supplies, KeepTheCapsulesOfWhoLivesOnInTheNextRound) {
    constexpr std::uint16_t kCapsule = 142;  // of the sample
    CPlayerObj& player = Start(kGameTypeAI);
    GetRoomInfo()->anFuncWeapon[0] = kMedicGun;
    GetRoomInfo()->nHealLimit = 99;
    player.m_aInventory[0] = {.nId = kCapsule, .nType = kUseHeal, .nValue = kCapsuleWeapon, .nCount = 2};
    player.m_nInventoryCount = 1;
    const auto count = [&] {
        const CWeapon* const gun = GetWeapon(player.GetWeaponSlotItem(kTargetSlotBomb));
        // Clip and reserve together, since it doesn't matter here which of them holds a round.
        // Without a gun it is -1, which can't be mistaken for an empty one.
        return gun ? gun->m_nClip + gun->m_nReserve : -1;
    };
    // Dead, so that the first respawn arms him from the inventory: two capsules, two rounds.
    player.m_bAlive = false;
    player.Respawn(false, 0, -1);
    ASSERT_EQ(count(), 2);
    ASSERT_TRUE(player.AddDroppedHpCapsule());
    // This time he is still alive. The round that he picked up must stay, so it is 3, and not the
    // 2 that he began with.
    player.Respawn(false, 0, -1);
    EXPECT_EQ(count(), 3);
}
