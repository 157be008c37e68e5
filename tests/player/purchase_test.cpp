/*
 * Checks buying weapons and using items, and above all what refuses them. Purchases puts one
 * player with 600 in money and ten seconds to buy into a money match. Buy sends a request and
 * gives back the result code; Own puts an item into the inventory, and Use spends it. An item that
 * heals works in two steps: Use must be acknowledged first, and then the request for its effect is
 * granted once.
 */
#include "protocol/purchase.h"

#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "tests/player/life_fixture.h"

namespace {

// The numbers are the places in the list given to LifeFixture below, where 0 is taken by the empty
// entry.
enum : std::uint16_t { kRifle = 1, kKnife, kFrag, kSmoke };
constexpr std::uint16_t kKit = 140, kChance = 141;  // items of the sample

struct Purchases : LifeFixture {
    Purchases()
        : LifeFixture({"", "(TargetSlot 0) (WeaponClass 3) (WeaponPrice 500) (AmmoPerMagazine 30) (MaxAmmo 90)",
                       "(TargetSlot 2) (WeaponClass 7) (WeaponPrice 0)",
                       "(TargetSlot 3) (WeaponClass 6) (WeaponPrice 100) (AmmoPerMagazine 1)",
                       "(TargetSlot 5) (WeaponClass 6) (WeaponPrice 100) (AmmoPerMagazine 1)"}) {}

    void SetUp() override {
        StartFight(kGameTypeMoneyMatch);
        player = &AddPlayer(0, 0);
        GetUserInfoSlot(0)->tBag[0].anWeapon = {kRifle, kNoWeapon, kKnife, kNoWeapon, kNoWeapon, kNoWeapon};
        g_pRoundMgr->GetRespawnInfo(0)->m_fBuyTimeLeft = 10;
        // Enough for one rifle at 500, with 100 left.
        player->m_nGameMoney = 600;
    }
    int Buy(std::uint16_t weaponId) {
        ForgetMessages();
        player->OnBuyWeapon({.m_nWeaponId = weaponId});
        const auto results = Heard<GAMEPROTO_SC_BUYWEAPON_RESULT>(*player, MSG_SC_BUYWEAPON_RESULT);
        // -1 unless there was exactly one answer, so a missing or doubled one can't pass for a
        // result.
        return results.size() == 1 ? results[0].m_nResult : -1;
    }
    // The record of the item table and the inventory entry must agree in kind and value, so both
    // are set here. The record is const to others and is changed in place.
    void Own(std::uint16_t item, int useKind, int value, int count) {
        auto& record = const_cast<ItemBute&>(*GetItemBute(item));
        record.Func4Number = static_cast<std::uint16_t>(useKind);
        record.Func5Number = value;
        record.CountType = 1;
        player->m_aInventory[0] = {.nId = item,
                                   .nType = static_cast<std::uint16_t>(useKind),
                                   .nValue = value,
                                   .nCount = static_cast<std::uint16_t>(count)};
        player->m_nInventoryCount = 1;
    }
    void Use(std::uint16_t item) {
        GAMEPROTO_CS_USEFUNCITEM_REQ request{.m_nItemId = item};
        // One after the last number noted for the player, wrapping from 255 to 0.
        request.m_nSequence = static_cast<std::uint8_t>(player->m_nLastSequence + 1);
        MessageWriter message;
        request.Write(message);
        EXPECT_TRUE(player->OnUseFuncItemReq(message));
    }

    CPlayerObj* player = nullptr;
};

}  // namespace

TEST_F(Purchases, AnswerWhyNot) {
    EXPECT_EQ(Buy(99), 6) << "there is no such weapon";
    player->m_nGameMoney = 499;
    EXPECT_EQ(Buy(kRifle), 1);
    player->m_nGameMoney = 600;
    EXPECT_EQ(Buy(kKnife), 6) << "all checks are passed, but it can't be bought";
    // The refused purchase still sends him his score.
    EXPECT_EQ(CountHeard(*player, MSG_SC_SCORE), 1u);
    EXPECT_EQ(Buy(kRifle), 0);
    EXPECT_EQ(player->m_nGameMoney, 100);
    EXPECT_NE(player->GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);

    g_pRoundMgr->GetRespawnInfo(0)->m_fBuyTimeLeft = 0;
    // The same unknown weapon gave 6 while there was time. Now the answer is 2, so the time is
    // checked before the weapon.
    EXPECT_EQ(Buy(99), 2);
}

TEST_F(Purchases, KeepToTheWeaponsOfTheRoom) {
    GetRoomInfo()->nWeaponMode = kRoomNoGuns;
    EXPECT_EQ(Buy(kRifle), 6) << "there are only knives";
    // 600 would have paid for the rifle, so it was the mode of the room that refused it, and
    // nothing was taken.
    EXPECT_EQ(player->m_nGameMoney, 600);
}

/// Throwing weapons lie in the order of the bag, and are bought into their own slots.
TEST_F(Purchases, PutAGrenadeIntoItsOwnSlot) {
    UserInfo& user = *GetUserInfoSlot(0);
    // In the bag the smoke grenade comes before the other, while the table names target slot 5 for
    // it and 3 for kFrag. The test lays the smoke grenade into slot 3, where the bag's order would
    // put it.
    user.tBag[0].anWeapon = {kNoWeapon, kNoWeapon, kKnife, kSmoke, kFrag, kNoWeapon};
    const std::uint16_t smoke = CreateWeapon(kSmoke, 0);
    // A loaded grenade is what makes the next purchase fail, so the clip is filled.
    GetWeapon(smoke)->FillClip();
    player->SetWeaponSlotItem(kTargetSlotThrowable1, smoke);
    EXPECT_EQ(Buy(kSmoke), 5) << "there is a loaded one in another slot";
    EXPECT_EQ(Buy(kFrag), 0);
    const CWeapon* const bought = GetWeapon(player->GetWeaponSlotItem(kTargetSlotThrowable1));
    ASSERT_TRUE(bought);
    EXPECT_EQ(bought->m_nWeaponId, kFrag) << "what was there gives way";
    EXPECT_EQ(player->m_pWeapon, bought);
    EXPECT_EQ(Buy(kFrag), 4) << "he has it";

    // With this item he may carry both. The smoke grenade goes to its own slot this time, and the
    // one bought before stays.
    user.tItem[0].nType = kUseMoreGrenades;
    EXPECT_EQ(Buy(kSmoke), 0);
    EXPECT_NE(player->GetWeaponSlotItem(kTargetSlotThrowable1), kNoWeapon);
    EXPECT_NE(player->GetWeaponSlotItem(kTargetSlotThrowable3), kNoWeapon);
}

TEST_F(Purchases, NeverTakeHealth) {
    Own(kKit, kUseBoost, 20, 1);
    // Far above what a boost would normally reach. Cutting the sum to an upper limit would lower
    // his health here.
    player->m_nHealth = 3000;  // a mutant
    Use(kKit);
    player->OnApplyFuncItemEffect({.m_nUseKind = kUseBoost, .m_fAmount = 20});
    EXPECT_EQ(player->m_nHealth, 3000);
}

TEST_F(Purchases, HealsOnceForEachUse) {
    Own(kKit, kUseHeal, 20, 1);
    GetRoomInfo()->nHealLimit = 1;
    player->m_nHealth = 50;
    const GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ effect{.m_nUseKind = kUseHeal, .m_fAmount = 20};
    player->OnApplyFuncItemEffect(effect);
    EXPECT_EQ(player->m_nHealth, 50) << "he hasn't used it";

    player->m_bAlive = false;
    // The refused use doesn't spend the item: the single one he has still works below.
    Use(kKit);
    EXPECT_EQ(CountHeard(*player, MSG_SC_USEFUNCITEM_ACK), 0u) << "it is too late";
    player->m_bAlive = true;

    Use(kKit);
    EXPECT_EQ(CountHeard(*player, MSG_SC_USEFUNCITEM_ACK), 1u);
    player->OnApplyFuncItemEffect(effect);
    // The second request has no use behind it, so 50 becomes 70 and not 90.
    player->OnApplyFuncItemEffect(effect);
    EXPECT_EQ(player->m_nHealth, 70);

    ForgetMessages();
    Use(kKit);
    EXPECT_EQ(CountHeard(*player, MSG_SC_USEFUNCITEM_ACK), 0u) << "there was one";
    // A new one is put in to separate the two refusals: before, the inventory was empty; now it
    // isn't, but the room's limit of one heal is reached.
    player->m_aInventory[0].nCount = 1;
    Use(kKit);
    player->OnApplyFuncItemEffect(effect);
    EXPECT_EQ(player->m_nHealth, 70) << "the room allows one";
    EXPECT_EQ(CountHeard(*player, MSG_SC_APPLY_FUNCITEMEFFECT_ACK), 1u) << "but it is used up";
}

TEST_F(Purchases, RevivesTheUser) {
    Own(kChance, kUseRevive, 0, 2);
    GetRoomInfo()->nReviveLimit = 3;
    player->m_bAlive = false;
    g_pRoundMgr->GetRespawnInfo(0)->m_bDead = true;
    g_pRoundMgr->GetRespawnInfo(0)->m_fTimeToRespawn = kNoRespawn;
    Use(kChance);
    const auto answers = Heard<GAMEPROTO_SC_USEFUNCITEM_ACK>(*player, MSG_SC_USEFUNCITEM_ACK);
    ASSERT_EQ(answers.size(), 1u);
    // One of the two items is left, and two of the three revivals the room allows.
    EXPECT_EQ(answers[0].m_nCount, 1);
    EXPECT_EQ(answers[0].m_nUsesLeft, 2);
    EXPECT_EQ(answers[0].m_fEffect, 1);
    EXPECT_NE(g_pRoundMgr->GetTimeToRespawn(0), kNoRespawn);
}

/// He waits for his next life, and mates lie beside him.
TEST_F(Purchases, ReviveWhomTheyAreFor) {
    Own(kChance, kUseRevive, 0, 2);
    GetRoomInfo()->nReviveLimit = 3;
    // The limit is held as a square, so this is a distance of 250.
    GetRoomInfo()->fReviveDistance = 250 * 250;
    CPlayerObj& mate = AddPlayer(1, 0);
    player->m_nBaseLife = 1;
    mate.m_nBaseLife = 0;
    for (const int slot : {0, 1}) {
        RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[slot];
        record.m_bReady = record.m_bDead = true;
        record.m_fReviveCountdown = 5;
        // The user has a respawn coming in 20, his mate has none. That is what decides who gets
        // the revival.
        record.m_fTimeToRespawn = slot == 0 ? 20 : kNoRespawn;
    }
    player->m_bAlive = mate.m_bAlive = false;
    Use(kChance);
    const auto answers = Heard<GAMEPROTO_SC_USEFUNCITEM_ACK>(mate, MSG_SC_USEFUNCITEM_ACK);
    ASSERT_EQ(answers.size(), 1u);
    // The list is indexed by slot, so this entry is the mate's.
    EXPECT_EQ(answers[0].m_nPlayers[1], 1);
    EXPECT_NE(g_pRoundMgr->GetTimeToRespawn(1), kNoRespawn);
    // His own wait is as before, so the item wasn't spent on him.
    EXPECT_EQ(g_pRoundMgr->GetTimeToRespawn(0), 20);
}
