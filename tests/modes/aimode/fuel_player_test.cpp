/*
 * Checks how a player of the AI modes earns fuel, spends it on defence weapons and gets his own
 * weapon back after holding something else. Most tests put a player in slot 8, act on him directly
 * or send a request through the shop rule, and then look at his weapons, his fuel and what his
 * client has heard. An item in hand, a monster's hold and a mounted gun each replace his weapon
 * for a while, and the tests end these states in different orders. The last test runs a whole
 * match to see that the player's systems go with him.
 */
#include "equipment/weapon.h"
#include "host/server_app.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/aimode/ai_mode_rule_ex.h"
#include "protocol/object_messages.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "tests/player/life_fixture.h"

namespace {

constexpr int kClaymoreItem = 1263;

/// Whatever he has chosen works.
struct Buyer : CAIModePlayerControllerEx {
    // The last argument is left untouched. Returning true lets the purchase go on to the payment.
    bool UseDefenceWeapon(int, int, int&) override { return true; }
};

// Chooses the way a purchase takes: with m_bGivesItems he must receive an item, without it
// UseDefenceWeapon decides.
struct Shop : CGameRule_AIModeEx {
    bool IsBuyingCategory(int) override { return m_bGivesItems; }
    bool m_bGivesItems = false;
};

class FuelPlayer : public LifeFixture {
protected:
    // The weapon table, where the place in the list is the weapon's number. Number 0 is empty, 1
    // is a primary weapon, 2 and 3 go into the melee slot, and 4 is a special weapon with a single
    // shot.
    FuelPlayer()
        : LifeFixture({"", "(TargetSlot 0)", "(TargetSlot 2)", "(TargetSlot 2)",
                       "(TargetSlot 0) (SpecialWeaponType 18) (AmmoPerMagazine 1)"}) {}
    void SetUp() override { StartFight(kGameTypeAI3); }

    Buyer& AddBuyer() {
        auto& player = AddPlayer<Buyer>(8, 1);
        g_pServer->SetClientObject(player.m_hClient, &player);
        // His fuel system is there once the frames have run, so a test can use it right after this
        // call.
        RunFrames();
        EXPECT_NE(player.GetSystem<CAIFuel>(), nullptr);
        return player;
    }
    int Choose(const Buyer& player, int kind, int category) {
        ForgetMessages();
        MessageWriter request = Pack(MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE);
        request.WriteBits(static_cast<std::uint32_t>(kind), 32);
        request.WriteBits(static_cast<std::uint32_t>(category), 32);
        shop.OnClientMessage(player.m_hClient, request);
        auto answers = MatchFixture::Heard(player.m_hClient, MSG_SC_AI2MODE_DEFENCEWEAPON_CHOICE_ACK);
        // The first number of the one answer. No answer or several give -1, so either fails the
        // comparison in the test.
        return answers.size() == 1 ? static_cast<int>(answers[0].ReadBits(32)) : -1;
    }
    Shop shop;
};

TEST_F(FuelPlayer, EarnsFuelAndPaysWithIt) {
    Buyer& player = AddBuyer();
    player.AddFuel(70);
    auto notices = MatchFixture::Heard(player.m_hClient, MSG_SC_AI2MODE_FUEL_NOTIFY);
    ASSERT_EQ(notices.size(), 1u);
    EXPECT_EQ(notices[0].ReadBits(8), 8u);
    EXPECT_EQ(notices[0].ReadBits(32), 70u);

    // A category that doesn't fit the kind costs nothing: the next purchase still finds all 70.
    EXPECT_EQ(Choose(player, kDefenceSentryGun, kShopSentryGun + 1), kChoiceWrongCategory);
    EXPECT_EQ(Choose(player, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    // 70 less the price of 40. The remaining 30 are too little for a second one.
    EXPECT_EQ(player.GetFuel(), 30);
    EXPECT_EQ(player.m_nDefenceWeaponUses, 1);
    EXPECT_EQ(Choose(player, kDefenceSentryGun, kShopSentryGun), kChoiceTooExpensive);

    // Now he has exactly the price, so the refusal below isn't for lack of fuel.
    player.AddFuel(10);
    shop.m_bGivesItems = true;
    EXPECT_EQ(Choose(player, kDefenceSentryGun, kShopSentryGun), kChoiceRefused) << "the tables have no such item";
    EXPECT_EQ(player.GetFuel(), 40);
    EXPECT_EQ(player.m_nDefenceWeaponUses, 1) << "he has got nothing";
    // Fuel stops at 0 and doesn't become negative.
    player.AddFuel(-1000);
    EXPECT_EQ(player.GetFuel(), 0);
}

TEST_F(FuelPlayer, HasHisWeaponBackOnceTheItemIsPutAway) {
    Buyer& player = AddBuyer();
    const CWeapon &gun = Give(player, 1, kTargetSlotPrimary), &knife = Give(player, 2, kTargetSlotMelee);
    player.ChangeWeapon(kTargetSlotPrimary);
    ASSERT_EQ(player.m_pWeapon, &gun);
    CWeapon& item = *GetWeapon(CreateWeapon(3, 8));
    // The table above has no such item, so weapon 3 is given its number.
    item.m_nWeaponId = kClaymoreItem;
    player.m_DefenceSystem.m_HeldItems[kClaymoreItem] = item.m_nHandle;

    EXPECT_FALSE(player.PutItemAway());
    // Taking the same item twice must not make the item itself the weapon to return to. The gun
    // has to come back below.
    for (int i = 0; i < 2; ++i) ASSERT_TRUE(player.TakeItemInHand(item.m_nHandle));
    EXPECT_EQ(player.m_pWeapon, &item);
    // While he holds the item he can neither change his weapon nor drop it, be it forced or at his
    // own request.
    EXPECT_FALSE(player.ChangeWeapon(kTargetSlotMelee));
    player.ForceDropWeapon();
    player.OnReqDropWeapon({.m_nSlot = kTargetSlotPrimary});
    EXPECT_EQ(player.m_pWeapon, &item);
    EXPECT_TRUE(player.PutItemAway());
    EXPECT_EQ(player.m_pWeapon, &gun);
    EXPECT_EQ(player.GetWeaponSlotItem(kTargetSlotPrimary), gun.m_nHandle);

    ForgetMessages();
    // With the item put away the same call works again: the gun falls and the knife takes its
    // place.
    player.ForceDropWeapon();
    EXPECT_TRUE(gun.m_bDropped);
    EXPECT_EQ(player.m_pWeapon, &knife);
    EXPECT_EQ(CountHeard(player, MSG_SC_AIMODE_FORCEDROPWEAPON), 1u);
    ASSERT_TRUE(player.TakeItemInHand(item.m_nHandle));
    player.OnDeath(nullptr, {});
    // Dying ends the holding of the item, but the item isn't left lying on the ground.
    EXPECT_FALSE(item.m_bDropped);
    EXPECT_FALSE(player.HoldsSpecialItem());
}

TEST_F(FuelPlayer, HasHisWeaponBackWhenAMonsterLetsHimGo) {
    Buyer& player = AddBuyer();
    const CWeapon& gun = Give(player, 1, kTargetSlotPrimary);
    Give(player, 2, kTargetSlotMelee);
    player.ChangeWeapon(kTargetSlotPrimary);
    CWeapon& item = *GetWeapon(CreateWeapon(3, 8));
    item.m_nWeaponId = kClaymoreItem;
    player.m_DefenceSystem.m_HeldItems[kClaymoreItem] = item.m_nHandle;
    ASSERT_TRUE(player.TakeItemInHand(item.m_nHandle));

    // The monster takes hold while he has the item in hand, so two replacements lie over his gun.
    ASSERT_TRUE(player.ChangeToModeWeaponA(3));
    EXPECT_FALSE(player.TakeItemInHand(item.m_nHandle));
    // More than enough for the price of 40, so the refusal has another reason.
    player.AddFuel(100);
    shop.m_bGivesItems = true;
    EXPECT_EQ(Choose(player, kDefenceSentryGun, kShopSentryGun), kChoiceRefused);
    EXPECT_EQ(player.m_nDefenceWeaponUses, 0) << "he would have paid for an item that he can't hold";

    player.ChangeToModeWeaponB();
    // The gun comes back and not the item that he held when he was caught.
    EXPECT_EQ(player.m_pWeapon, &gun);
    EXPECT_TRUE(player.ChangeWeapon(kTargetSlotMelee));

    // This time death ends the hold, without the call that would normally let him go.
    ASSERT_TRUE(player.ChangeToModeWeaponA(3));
    player.OnDeath(nullptr, {});
    player.Respawn(false, 0, kNoPlayer);
    player.OnMsgWearSackReq({.m_nBag = 0});
    EXPECT_FALSE(player.m_bModeWeapon) << "he could never open a box or buy anything again";
}

TEST_F(FuelPlayer, HearsAtAMountedGunThatASpecialWeaponHasTakenHisItem) {
    Buyer& player = AddBuyer();
    Give(player, 1, kTargetSlotPrimary);
    Give(player, 2, kTargetSlotMelee);
    player.ChangeWeapon(kTargetSlotMelee);
    CWeapon& item = *GetWeapon(CreateWeapon(3, 8));
    item.m_nWeaponId = kClaymoreItem;
    player.m_DefenceSystem.m_HeldItems[kClaymoreItem] = item.m_nHandle;
    ASSERT_TRUE(player.TakeItemInHand(item.m_nHandle));
    // Now the item lies under the mounted gun, and the swap below takes it away without his
    // leaving the gun.
    player.TakeMountedWeapon({}, *GetWeapon(CreateWeapon(1, kNoPlayer)), 5);
    ForgetMessages();
    player.StartSpecialWeaponSwap(4, false);
    const auto notices = Heard<GAMEPROTO_SC_SET_WEAPONSLOT>(player, MSG_SC_SET_WEAPONSLOT);
    ASSERT_FALSE(notices.empty());
    // The last notice is what his client goes by. It must name his knife, number 2, and no longer
    // the item in that slot.
    EXPECT_EQ(notices.back().m_Slots[kTargetSlotMelee].m_nWeaponId, 2);
}

TEST_F(FuelPlayer, FiresHisExclusiveWeaponWhileItIsLoaded) {
    Buyer& player = AddBuyer();
    Give(player, 4, kTargetSlotPrimary);
    player.SetCurrentWeapon(kTargetSlotPrimary, {});
    ForgetMessages();
    for (int i = 0; i < 2; ++i) {
        GAMEPROTO_CS_AIEXCLUSIVEWEAPON_FIRE fire;
        fire.m_nWeaponId = 4;
        // Continues his sequence, so that neither request counts as a miss.
        fire.m_nSequence = static_cast<std::uint8_t>(player.m_nLastSequence + 1);
        player.m_ExclusiveWeapon.m_fCharge = 1;
        shop.OnClientMessage(player.m_hClient, Pack(MSG_CS_AI2MODE_TESLASHOT_FIRE, fire));
        // The first request fires the only round and uses up the charge, leaving 0. The second
        // finds the clip empty and leaves the charge at 1, so the expected charge equals i.
        EXPECT_EQ(player.m_ExclusiveWeapon.m_fCharge, i);
    }
    EXPECT_EQ(CountHeard(player, MSG_SC_AI2MODE_TESLASHOT_THROWGRENADE), 1u);
    EXPECT_EQ(player.m_nSequenceMisses, 0);
}

TEST_F(FuelPlayer, IsHealedByTheBestBaseOnceASecond) {
    Buyer& player = AddBuyer();
    player.m_nHealth = 10;
    player.AddHealRegistration(9, 1, 5, {}, 100);
    // A second registration of the same base doesn't replace the first, so base 9 stays at 5.
    player.AddHealRegistration(9, 1, 50, {}, 100);
    player.AddHealRegistration(10, 1, 7, {}, 100);
    // The strongest one is 1000 units away and reaches only 100.
    player.AddHealRegistration(11, 1, 30, {1000, 0, 0}, 100);
    for (int i = 0; i < 4; ++i) {
        engine.RunFrame(0.5f);
        player.OnUpdated();
    }
    // Four half seconds make two healings by the best base in reach: 10 + 2 * 7. They aren't added
    // up over the bases.
    EXPECT_EQ(player.m_nHealth, 24);
    player.RemoveHealRegistration(10);
    engine.RunFrame(1);
    player.OnUpdated();
    // Without base 10 the 5 of base 9 is the best that is left.
    EXPECT_EQ(player.m_nHealth, 29);
}

TEST_F(FuelPlayer, ChargesHisOwnWeapon) {
    Buyer& player = AddBuyer();
    player.AddSystem("CAIFuelAutoCharging");
    player.OnMatchStart();
    MessageWriter rate = Pack(kNoticeFuelRate);
    rate.WriteFloat(2);
    // The rate goes to the charging system's own object, while the notice about the placed weapon
    // below goes to the player.
    g_pServer->SendToObject(rate, player.m_hObject, player.GetSystem<CAIFuelAutoCharging>()->m_hObject);
    const auto isChargedAfter = [&](float seconds) {
        engine.RunFrame(seconds);
        player.OnUpdated();
        return player.m_DefenceSystem.m_bAI3Charged;
    };
    EXPECT_FALSE(isChargedAfter(1.5f));
    // 1.5 and 0.5 seconds make up the 2 seconds of the rate.
    EXPECT_TRUE(isChargedAfter(0.5f));
    g_pServer->SendToObject(Pack(kObjectMessagePlacedWeaponGone), {}, player.m_hObject);
    // Losing the placed weapon takes the charge away, and the full 2 seconds are needed again.
    EXPECT_FALSE(isChargedAfter(0));
    EXPECT_TRUE(isChargedAfter(2));
}

TEST(FuelPurchases, CountsPurchasesByGroup) {
    CGameRule_AIModeEx rule;
    for (const int kind : {0, 1, 2, 3, 4, 6, 7, 14, -1}) rule.OnAIModePlayerInit(kind);
    // With the purchase above these are 301 of one kind. The count has to stop at 255, where 8
    // bits would wrap round to 45.
    for (int i = 0; i < 300; ++i) rule.OnAIModePlayerInit(4);
    EXPECT_EQ(rule.m_anPurchases, (std::array<std::uint8_t, 6>{1, 1, 1, 1, 1, 255}));
}

struct FuelMatch : MatchFixture {};

TEST_F(FuelMatch, WhoLeavesTakesHisSystemsAlong) {
    engine.SetDataFolders({PackedTables(), "sample/worlds", "sample"});
    StartMatch();
    engine.ReceiveFromServerApp(host::OrderMap(1, kGameTypeAI3));
    // The room has to know the user before he joins under the same id.
    engine.ReceiveFromServerApp(
        host::OrderRoom({.gameType = kGameTypeAI3, .users = {{8, {.id = "anna", .number = 11}}}}));
    const HCLIENT client = Join("anna");
    auto* const player = dynamic_cast<CAIModePlayerControllerEx*>(g_pCharacterMgr->GetCharacterByClient(client));
    ASSERT_NE(player, nullptr);
    player->AddFuel(5);
    EXPECT_EQ(Heard(client, MSG_SC_AI2MODE_FUEL_NOTIFY).size(), 1u);
    // The handle is taken while the player exists, because his object can't be asked after he has
    // left.
    const HOBJECT fuel = player->GetSystem<CAIFuel>()->m_hObject;
    engine.RemoveClient(client);
    // The check comes after these frames, which give the removal time to take effect.
    RunFrames(2);
    EXPECT_EQ(g_pServer->ObjectOf(fuel), nullptr);
}

}  // namespace
