/*
 * Plays out the life of what players buy and set up on the defence maps: bought into the hand for
 * fuel, placed, upgraded, damaged, picked up, paid back or destroyed. The tests speak as clients
 * through messages and check the fuel, the weapon in hand, the object in the world and what each
 * player hears. Slot 8 is the buyer, slot 9 mostly the witness. A purchase has to be placed before
 * it exists in the world, and until then each way of losing it must return either the fuel or the
 * weapon, but not both.
 */
#include "character/damage.h"
#include "data/weapon_ids.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "modes/defence/defence_weapon.h"
#include "protocol/items.h"
#include "protocol/presence.h"
#include "protocol/weapon.h"
#include "shell/math.h"
#include "tests/support/defence_match.h"
#include "tests/support/gun_field.h"

namespace {

class DefenceWeapons : public DefenceMatch {
protected:
    // Gives what he has placed of that kind, or null when there is none, so it also serves to
    // check that one is gone.
    CAI2DefenceWeapon* Weapon(int slot, int kind) { return Player(slot).m_DefenceSystem.FindByKind(kind); }
    /// 0, or why not.
    int Place(int slot) {
        // The server answers a refusal and stays silent when the weapon is placed. So the answers
        // are counted before and after: no new one means 0, otherwise the newest carries the code.
        const std::size_t before = At(slot).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_USE_ACK);
        At(slot).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
        auto answers = Heard(At(slot).Client(), MSG_SC_AI2MODE_DEFENCEWEAPON_USE_ACK);
        return answers.size() == before ? 0 : static_cast<int>(answers.back().ReadBits(32));
    }
    void PickUp(int slot, int kind, HOBJECT weapon) {
        MessageWriter request = Pack(MSG_CS_AI2MODE_DEFENCEWEAPON_PICKUP);
        // The order matters: the kind comes first with 32 bits, then the object.
        request.WriteBits(static_cast<std::uint32_t>(kind), 32);
        request.WriteObject(weapon);
        At(slot).Say(request);
    }
    /// One that stands, looking where the player does.
    CAI2DefenceWeapon& BuyAndPlace(int slot, int kind, int category) {
        // EXPECT and not ASSERT, which can't be used in a function that returns a value. The short
        // run afterwards lets the weapon come into the world before its reference is handed out.
        EXPECT_EQ(Choose(slot, kind, category), kChoiceDone);
        EXPECT_EQ(Place(slot), 0);
        Run(0.05f);
        return *Weapon(slot, kind);
    }
    void Die() {
        Run(4);  // nothing hurts him at first
        DamageStruct{.m_fDamageAmount = 100000}.Send({}, Player(8).m_hObject, true);
        ASSERT_FALSE(Player(8).m_bAlive);
    }
    void BeginWithGunAndRope() {
        // The rope hangs around the origin, where TakeRope places the player. It is added to the
        // objects of the mounted gun, so one level serves each way of waiting.
        BeginDefence(std::string(GunField::kObjects) + "CRappelArea\n Name Rope\n Pos 0 90 0\n Dims 100 100 100\n");
    }
    void SitAtGun() { ASSERT_EQ(GunField{engine}.Use(At(8)), 8); }
    void TakeRope() {
        At(8).StandAt({0, 0, 0});
        At(8).AskForRope(true);
        ASSERT_TRUE(Player(8).m_bOnRappel);
    }
    // Goes by where the weapon looks now, not by the player. A negative distance gives a place
    // behind it. It reads the present position, so moving the weapon changes later results.
    static LTVector InFrontOf(const CAI2DefenceWeapon& weapon, float distance) {
        LTRotation rotation;
        g_pServer->GetRotation(weapon.m_hObject, rotation);
        return PlaceOf(weapon) + GetRotationForward(rotation) * distance;
    }
};

TEST_F(DefenceWeapons, IsBoughtPlacedUpgradedPickedUpAndLost) {
    BeginDefence();
    MatchClient &owner = At(8), &other = At(9);
    const std::uint16_t rifle = owner.Character().m_pWeapon->m_nWeaponId;
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryUpgrade), kChoiceWrongCategory) << "there is none to upgrade";
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    // He starts with 500 and a sentry gun costs 40. The claymore further down costs 30 and leaves
    // 470.
    EXPECT_EQ(Player(8).GetFuel(), 460);
    EXPECT_EQ(owner.Character().m_pWeapon->m_nWeaponId, 1257);
    EXPECT_NE(Choose(8, kDefencePlasmaShocker, kShopShocker), kChoiceDone) << "his hands are full";
    EXPECT_EQ(Place(8), 0);
    // Placing gives back the weapon he held before the purchase.
    EXPECT_EQ(owner.Character().m_pWeapon->m_nWeaponId, rifle);
    Run(0.2f);
    CAI2DefenceWeapon* const gun = Weapon(8, kDefenceSentryGun);
    ASSERT_NE(gun, nullptr);
    const HOBJECT handle = gun->m_hObject;
    const LTVector place = PlaceOf(handle), player = owner.Character().GetPosition();
    // The gun stands 120 in front of him, measured on the ground. Other tests rely on this
    // distance when they put somebody on that very spot.
    EXPECT_NEAR(HorizontalDistance(place, player), 120, 0.1f);
    EXPECT_NEAR(place.y, 60, 0.1f);
    EXPECT_EQ(gun->m_nHP, 300);

    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceWrongCategory);
    // The upgrade works on the gun that stands. It raises the maximum from 300 to 400 and fills
    // the health up to it, as the check after the shots shows.
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryUpgrade), kChoiceDone);
    const auto upgrade = other.Heard<GAMEPROTO_SC_DEFENCEWEAPON_UPGRADE>(MSG_SC_DEFENCEWEAPON_UPGRADE).at(0);
    EXPECT_EQ(upgrade.m_nGrade, 2);
    EXPECT_EQ(upgrade.m_nMaxHP, 400);

    using HP = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_HP;
    ForgetMessages();
    // Shots of clients do nothing to it, neither those of the other player nor those of its owner.
    // Damage that arises on the server does, and its new health is told to the owner alone.
    other.ShootObject(handle, 90);
    owner.ShootObject(handle, 90);
    EXPECT_EQ(gun->m_nHP, 400) << "a client could destroy what others have placed";
    DamageStruct{.m_fDamageAmount = 50}.Send({}, handle);
    EXPECT_EQ(owner.Heard<HP>(MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_HP).at(0).m_nHP, 350);
    EXPECT_EQ(other.CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_HP), 0u);

    // Three requests that must fail, each for one reason: the gun of somebody else, the wrong kind
    // for this object, and a distance of 400. The single acknowledgement counted later proves that
    // none of them got through.
    PickUp(9, kDefenceSentryGun, handle);
    PickUp(8, kDefencePlasmaShocker, handle);
    const LTVector feet = owner.Feet();
    owner.StandAt(feet - LTVector{0, 0, 400});
    PickUp(8, kDefenceSentryGun, handle);
    EXPECT_FALSE(gun->m_bPickedUp) << "he doesn't reach it";
    owner.StandAt(feet);
    PickUp(8, kDefenceSentryGun, handle);
    EXPECT_TRUE(gun->m_bPickedUp);
    EXPECT_EQ(other.CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_PICKUP_ACK), 1u);
    // In the hand the second grade is another weapon than the first, which was 1257.
    EXPECT_EQ(owner.Character().m_pWeapon->m_nWeaponId, 1258);
    EXPECT_EQ(Place(8), 0);
    using Recreate = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_RECREATE;
    // Picking up and placing keeps the same object with its 350 health and grade 2. Otherwise a
    // damaged gun could be repaired by carrying it about.
    const auto again = other.Heard<Recreate>(MSG_SC_AI2MODE_DEFENCEWEAPON_RECREATE).at(0);
    EXPECT_EQ(again.m_hWeapon, handle);
    EXPECT_EQ(again.m_nHP, 350);
    EXPECT_EQ(again.m_nGrade, 2);

    ForgetMessages();
    DamageStruct{.m_fDamageAmount = 1000}.Send({}, handle);
    Run(0.1f);
    using Remove = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_REMOVE;
    const auto removals = other.Heard<Remove>(MSG_SC_AI2MODE_DEFENCEWEAPON_REMOVE);
    ASSERT_EQ(removals.size(), 1u);
    EXPECT_TRUE(removals[0].m_bDestroyed);
    EXPECT_EQ(g_pServer->ObjectOf(handle), nullptr);
    EXPECT_EQ(Weapon(8, kDefenceSentryGun), nullptr);
    // Clearing what he has placed leaves the grade he has reached, so the next gun is offered at
    // the upgraded category. ResetAIMode takes the grade back, and the first category is right
    // again.
    Player(8).m_DefenceSystem.ClearAll();
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun + 1), kChoiceDone) << "the next one has his grade";
    Player(8).ResetAIMode();
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone) << "a new match";
}

/// The engine shows newcomers an object with its last creation message.
TEST_F(DefenceWeapons, AreShownAsTheyStandToWhoComesInTheMiddle) {
    BeginDefence();
    CAI2DefenceWeapon& gun = BuyAndPlace(8, kDefenceSentryGun, kShopSentryGun);
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryUpgrade), kChoiceDone);
    DamageStruct{.m_fDamageAmount = 50}.Send({}, gun.m_hObject);
    Run(0.1f);
    const auto& created = engine.sent.creationMessages;
    // Searches from the end, since the object has more than one creation message by now and the
    // last one counts. The first was written with grade 1 and full health.
    const auto shown = std::find_if(created.rbegin(), created.rend(),
                                    [&](const SentMessage& message) { return message.object == gun.m_hObject; });
    ASSERT_NE(shown, created.rend());
    MessageReader message = shown->Reader();
    // The reader has no way to jump, so the fields before the grade are read in their order and
    // widths and dropped. Then come grade 2 and 400 less 50 health.
    for (const int bits : {16, 16, 32, 8, 8}) message.ReadBits(bits);
    for (int i = 0; i < 5; ++i) message.ReadFloat();  // its ranges and times
    EXPECT_EQ(message.ReadBits(8), 2u);
    EXPECT_EQ(message.ReadBits(32), 350u);
}

TEST_F(DefenceWeapons, NeedsGroundAndRoom) {
    BeginDefence("box -500 0 500  500 300 520\n");
    const int kGun = kDefenceSentryGun, kClaymore = kDefenceAutoClaymore;
    struct Case {
        const char* what;
        int kind, category;
        LTVector feet;
        int code;
    };
    for (const auto& [what, kind, category, feet, code] : {
             // The wall begins at z 500, which is 240 ahead of z 260. The gun needs more room than
             // that, while the claymore fits with only 150 left.
             Case{"a wall in 240 cm", kGun, kShopSentryGun, {0, 0, 260}, 2},
             Case{"a claymore by the wall", kClaymore, kShopClaymore, {0, 0, 350}, 0},
             Case{"no ground in 220 cm", kGun, kShopSentryGun, {0, 0, 1850}, 2},
             Case{"somebody stands there", kGun, kShopSentryGun, {1000, 0, -120}, 3},
             Case{"somebody stands there, but it is small", kClaymore, kShopClaymore, {1000, 0, -120}, 0},
         }) {
        SCOPED_TRACE(what);
        At(9).StandAt({1000, 0, 0});
        At(8).StandAt(feet);
        Run(0.1f);
        // Without a turn he looks along z, towards the wall and towards the other player. The
        // distances of the cases hold for this direction alone.
        g_pServer->SetRotation(At(8).Object(), {});
        ASSERT_EQ(Choose(8, kind, category), kChoiceDone);
        EXPECT_EQ(Place(8), code);
        // Clears up for either result: what is still in the hand is paid back, what stands is
        // removed without payment. That leaves 500 after a refusal and 470 after a claymore was
        // placed, and the last line of the loop fills up to 500 for the next case.
        Player(8).m_DefenceSystem.RefundHeld(Player(8));
        Player(8).m_DefenceSystem.RemoveAllPlaced();
        EXPECT_EQ(Player(8).GetFuel(), code == 0 ? 470 : 500) << "what he couldn't place is paid back";
        Player(8).AddFuel(500 - Player(8).GetFuel());
    }
    // The other player is sent away first, so that the refusal can be due to the monster alone.
    At(9).StandAt({-1000, 0, 0});
    At(8).StandAt({1000, 0, -120});
    AddMonster({1000, 90, 0});
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    EXPECT_EQ(Place(8), 3) << "a monster stands there";
}

TEST_F(DefenceWeapons, IsPaidBackToWhoDiesBeforeHeHasPlacedIt) {
    BeginDefence();
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    Die();
    EXPECT_EQ(Player(8).GetFuel(), 500);
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceRefused) << "the dead buy nothing";
}

TEST_F(DefenceWeapons, IsPaidBackToWhomAMonsterSeizes) {
    BeginDefence();
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    ASSERT_TRUE(Player(8).ChangeToModeWeaponA(kCarriedWeapon));
    EXPECT_EQ(Player(8).GetFuel(), 500);
    // Returning from the weapon of the seizure must not put the purchase back into his hand. He
    // would have it together with the fuel already returned.
    Player(8).ChangeToModeWeaponB();
    EXPECT_FALSE(Player(8).HoldsSpecialItem());
}

TEST_F(DefenceWeapons, IsNotFree) {
    BeginDefence();
    for (const int kind : {-1, 5, 7, 8, 10, 12, 14, 200})
        for (const int category : {0, 7, 25}) EXPECT_NE(Choose(8, kind, category), kChoiceDone) << kind;
    // With nothing bought in his hand the answer is 1. The pickup names the other player's
    // character as the weapon, which must give him nothing either.
    EXPECT_EQ(Place(8), 1);
    PickUp(8, kDefenceSentryGun, At(9).Object());
    EXPECT_EQ(Player(8).GetFuel(), 500);
    EXPECT_FALSE(Player(8).HoldsSpecialItem());

    const auto item = GetWeapon(CreateWeapon(1263, 8));  // lent, as special weapons are
    // Puts a defence weapon into his hand past the shop. Refunds go by what was paid and not by
    // what is held, or each of the three calls would make fuel from nothing.
    Player(8).m_pWeapon = item;
    for (int i = 0; i < 3; ++i) Player(8).m_DefenceSystem.RefundHeld(Player(8));
    EXPECT_EQ(Player(8).GetFuel(), 500) << "nobody has paid for it";
}

/// Who holds one without having paid for it.
TEST_F(DefenceWeapons, IsPlacedByBuyersAlone) {
    BeginDefence();
    CAI2DefenceWeapon& gun = BuyAndPlace(8, kDefenceSentryGun, kShopSentryGun);
    // The gun he did pay for is destroyed first, so no purchase is left that could cover the one
    // he gets next.
    DamageStruct{.m_fDamageAmount = 1000}.Send({}, gun.m_hObject);
    Run(0.1f);
    // Fills each of the seven slots, so the weapon is in his hand whichever slot he is using.
    for (std::uint8_t slot = 0; slot < 7; ++slot) Player(8).OnSetWeaponSlot({.m_nSlot = slot, .m_nWeaponId = 1257});
    ASSERT_EQ(At(8).Character().m_pWeapon->m_nWeaponId, 1257);
    EXPECT_EQ(Place(8), 1);
    EXPECT_EQ(Weapon(8, kDefenceSentryGun), nullptr);
}

/// He had a grenade in his hand when he bought it.
TEST_F(DefenceWeapons, IsStillInHandAfterAMountedGunAndARope) {
    BeginWithGunAndRope();
    At(8).TakeWeapon(kTargetSlotThrowable1);
    const CWeapon* const grenade = Player(8).m_pWeapon;
    ASSERT_EQ(Choose(8, kDefenceAutoClaymore, kShopClaymore), kChoiceDone);
    // A mounted gun and a rope take the hand as well and give it back afterwards. They must return
    // the claymore and not overwrite the memory of the grenade, which is due once the claymore is
    // placed.
    SitAtGun();
    At(8).Say(Pack(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ));
    EXPECT_TRUE(Player(8).HoldsSpecialItem());
    for (const bool isStart : {true, false}) {
        At(8).AskForRope(isStart);
        EXPECT_EQ(Player(8).m_bOnRappel, isStart);
    }
    EXPECT_EQ(Place(8), 0);
    EXPECT_EQ(Player(8).m_pWeapon, grenade);
}

TEST_F(DefenceWeapons, IsStillInHandAfterAFoundRifle) {
    BeginDefence();
    const CWeapon* const rifle = Player(8).m_pWeapon;
    At(8).Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotPrimary});
    const CWeapon* const pistol = Player(8).m_pWeapon;
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    // The rifle goes into its empty slot while the sentry gun stays in his hand. After placing he
    // gets the pistol he held when he bought, not the weapon picked up last.
    At(8).Say(MSG_CS_PICKUPWEAPONREQ, GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = rifle->m_nHandle});
    ASSERT_EQ(Player(8).GetWeaponSlotItem(kTargetSlotPrimary), rifle->m_nHandle);
    EXPECT_EQ(Place(8), 0);
    EXPECT_EQ(Player(8).m_pWeapon, pistol);
}

TEST_F(DefenceWeapons, SentryGunShootsWhatItSees) {
    BeginDefence();
    const CAI2DefenceWeapon& gun = BuyAndPlace(8, kDefenceSentryGun, kShopSentryGun);
    // The gun sees ahead only: nothing happens to a monster 300 behind it, though that is half the
    // distance at which the next one is shot.
    AI2ServerObject& behind = AddMonster(InFrontOf(gun, -300));
    Run(2);
    EXPECT_EQ(behind.m_nHealth, 1000);
    AI2ServerObject& monster = AddMonster(InFrontOf(gun, 600), 100);
    Run(3);
    EXPECT_FALSE(monster.m_bAlive);
    using Fire = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE;
    // Firing is announced once for a target and its end once, not shot by shot.
    EXPECT_EQ(At(9).Heard<Fire>(MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE).size(), 1u) << "of four shots";
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE_STOP), 1u);

    AI2ServerObject& next = AddMonster(InFrontOf(gun, 600));
    Run(1);
    EXPECT_LT(next.m_nHealth, 1000);
    // The target disappears without dying. The gun has to notice this by itself and send the stop,
    // as no death tells it.
    g_pAIServerObjectManager->DeleteAIObject(next);
    Run(0.2f);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE_STOP), 2u) << "it aims at nothing for ever";
}

TEST_F(DefenceWeapons, AutoClaymoreGoesOffOnce) {
    BeginDefence();
    const CAI2DefenceWeapon& mine = BuyAndPlace(8, kDefenceAutoClaymore, kShopClaymore);
    // The handle is copied because the claymore goes with its explosion, and the reference must
    // not be used after that. The places are taken before it is moved, since they follow its
    // position.
    const HOBJECT handle = mine.m_hObject;
    const LTVector before = InFrontOf(mine, 200), place = InFrontOf(mine, 0);
    // 100 down for the claymore and 100 up for the monster make a height of 200, which is out of
    // reach. Back in its place 100 remain, and it goes off.
    g_pServer->SetPosition(handle, place - LTVector{0, 100, 0});
    AI2ServerObject &monster = AddMonster(before + LTVector{0, 100, 0}), &behind = AddMonster(InFrontOf(mine, -200));
    Run(0.5f);
    EXPECT_EQ(monster.m_nHealth, 1000) << "two metres higher";
    g_pServer->SetPosition(handle, place);
    Run(0.5f);
    EXPECT_EQ(monster.m_nHealth, 500);
    EXPECT_EQ(behind.m_nHealth, 1000);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM), 1u);
    EXPECT_EQ(g_pServer->ObjectOf(handle), nullptr);
}

TEST_F(DefenceWeapons, AutoClaymoreHurtsWhomNothingKillsYet) {
    BeginDefence();
    const CAI2DefenceWeapon& mine = BuyAndPlace(8, kDefenceAutoClaymore, kShopClaymore);
    AI2ServerObject& monster = AddMonster(InFrontOf(mine, -200));
    // While the cap holds, the damage may be smaller than the 500 of the test before, so just some
    // loss is asked for.
    monster.StartHitCap(60);
    g_pServer->SetPosition(monster.m_hObject, InFrontOf(mine, 150));
    Run(0.5f);
    EXPECT_LT(monster.m_nHealth, 1000);
}

TEST_F(DefenceWeapons, AutoClaymoreMeetsTheFeetOfTallMonsters) {
    BeginDefence();
    const CAI2DefenceWeapon& mine = BuyAndPlace(8, kDefenceAutoClaymore, kShopClaymore);
    AddMonster(InFrontOf(mine, 150), 1000, "Disaster", 170);
    Run(0.5f);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM), 1u);
}

TEST_F(DefenceWeapons, PlasmaShockerHoldsUpOneAfterTheOther) {
    BeginDefence();
    const CAI2DefenceWeapon& shocker = BuyAndPlace(8, kDefencePlasmaShocker, kShopShocker);
    // The nearest of the three can't be hurt yet, so the shocker has to pass it over and take the
    // one behind.
    AddMonster(InFrontOf(shocker, 200)).m_bRestrictDamage = true;  // nothing hurts it yet
    AI2ServerObject &first = AddMonster(InFrontOf(shocker, 300)), &second = AddMonster(InFrontOf(shocker, 400));
    Run(2.1f);
    EXPECT_LT(first.m_fMoveSpeedRate, 1);
    EXPECT_EQ(second.m_fMoveSpeedRate, 1);
    // Makes the slowness of the first last past the second shot. The shocker then finds it still
    // held up and turns to the next. The list has an entry here because the first shot has put one
    // in.
    first.m_mapSpeedModifiers.begin()->second.duration = 10;
    Run(2);
    EXPECT_LT(second.m_fMoveSpeedRate, 1);
    using Fire = GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SHOCKER_FIRE;
    const auto shots = At(9).Heard<Fire>(MSG_SC_AI2MODE_DEFENCEWEAPON_SHOCKER_FIRE);
    ASSERT_EQ(shots.size(), 2u);
    EXPECT_EQ(shots[0].m_nTarget, first.GetAIIndex());
    EXPECT_EQ(shots[1].m_nTarget, second.GetAIIndex());
}

TEST_F(DefenceWeapons, HealingBaseHealsForSomeTime) {
    BeginDefence();
    CAI2DefenceSystem& system = Player(8).m_DefenceSystem;  // the shop of this map has none
    // Goes past the shop: first the choice, then the handing over, which needs the choice. The &&
    // keeps this order and stops if the first fails.
    ASSERT_TRUE(system.SelectForPurchase(Player(8), kDefenceHealingBase) && system.GiveHeldItem(Player(8)));
    ASSERT_EQ(Place(8), 0);
    const HOBJECT base = Weapon(8, kDefenceHealingBase)->m_hObject;
    At(8).Character().m_nHealth = At(9).Character().m_nHealth = 50;
    Run(5);
    // Two healings in five seconds bring about 22 together, so some 11 each. The message about
    // them reaches the other player too, although he is out of range and gains nothing.
    EXPECT_NEAR(At(8).Character().m_nHealth, 72, 3) << "every two seconds what it gives in one";
    EXPECT_EQ(At(9).Character().m_nHealth, 50) << "he is too far away";
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_RECOVERY_HP), 2u);
    Run(26);
    EXPECT_EQ(g_pServer->ObjectOf(base), nullptr);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_REMOVE), 1u);
}

TEST_F(DefenceWeapons, GoesWithItsOwner) {
    BeginDefence();
    const HOBJECT gun = BuyAndPlace(8, kDefenceSentryGun, kShopSentryGun).m_hObject;
    At(8).Leave();
    Run(0.1f);
    EXPECT_EQ(g_pServer->ObjectOf(gun), nullptr);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_DEFENCEWEAPON_REMOVE), 1u);
}

struct UnplacedDefenceWeapon : DefenceWeapons, testing::WithParamInterface<std::string> {
    /// It waits below the gun or the rope then.
    void SitDownOrTakeRope() {
        // For the third value, InHand, neither line applies and the weapon simply stays in his
        // hand.
        if (GetParam() == "AtAMountedGun") SitAtGun();
        if (GetParam() == "OnARope") TakeRope();
    }
};

TEST_P(UnplacedDefenceWeapon, IsRepairedWhenWhoHasPickedItUpDies) {
    BeginWithGunAndRope();
    CAI2DefenceWeapon& gun = BuyAndPlace(8, kDefenceSentryGun, kShopSentryGun);
    DamageStruct{.m_fDamageAmount = static_cast<float>(gun.m_nMaxHP / 2)}.Send({}, gun.m_hObject, true);
    PickUp(8, kDefenceSentryGun, gun.m_hObject);
    SitDownOrTakeRope();
    Die();
    // Nothing is paid back here, unlike for a weapon that has not been placed yet. He keeps the
    // same gun in his system, back from half to full health, and the price stays spent.
    EXPECT_EQ(Player(8).GetFuel(), 460);
    EXPECT_FALSE(Player(8).HoldsSpecialItem());
    EXPECT_EQ(Weapon(8, kDefenceSentryGun), &gun);
    EXPECT_EQ(gun.m_nHP, gun.m_nMaxHP);
}

TEST_P(UnplacedDefenceWeapon, IsPaidBackToWhoChangesHisBag) {
    BeginWithGunAndRope();
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    SitDownOrTakeRope();
    // Asks twice, because the second change finds the hand empty and must not pay again. It would
    // be 540 then.
    for (int i = 0; i < 2; ++i) At(8).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_EQ(Player(8).GetFuel(), 500);
}

TEST_F(DefenceWeapons, IsPaidBackAsAWholeAndPlacedAgainForItsPrice) {
    BeginDefence();
    CAI2DefenceWeapon& gun = BuyAndPlace(8, kDefenceSentryGun, kShopSentryGun);
    const int damaged = gun.m_nMaxHP / 2;
    DamageStruct{.m_fDamageAmount = static_cast<float>(gun.m_nMaxHP - damaged)}.Send({}, gun.m_hObject, true);
    PickUp(8, kDefenceSentryGun, gun.m_hObject);
    At(8).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    // The full 40 come back although the gun has lost half its health. In return the next purchase
    // brings the same object with the same damage and costs 40 again, so changing the bag repairs
    // nothing.
    EXPECT_EQ(Player(8).GetFuel(), 500);
    EXPECT_EQ(&BuyAndPlace(8, kDefenceSentryGun, kShopSentryGun), &gun);
    EXPECT_EQ(gun.m_nHP, damaged);
    EXPECT_EQ(Player(8).GetFuel(), 460);
}

TEST_P(UnplacedDefenceWeapon, IsPaidBackToWhoGetsASpecialWeapon) {
    BeginWithGunAndRope();
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    SitDownOrTakeRope();
    g_pSpecialWeaponMgr->AddSpecialWeapon(1, "", *FindSpecialWeaponSource(12));
    // The 1 is the number under which the line before has entered the weapon, the 8 is the slot.
    // The gift takes the hand, so the purchase has to be paid back, also when it waits below a
    // mounted gun or a rope.
    g_pSpecialWeaponMgr->GiveToPlayer(1, 8);
    Run(1);
    EXPECT_EQ(Player(8).GetFuel(), 500);
    const CWeapon* const special = Player(8).GetWeaponChangeWeapon();
    ASSERT_TRUE(special);
    EXPECT_GT(special->m_nClip, 0) << "also at a mounted gun";
}

// The values serve as names of the tests too, and these allow letters and digits but no spaces or
// hyphens. SitDownOrTakeRope compares the same texts, so change them in both places.
INSTANTIATE_TEST_SUITE_P(All, UnplacedDefenceWeapon, testing::Values("InHand", "AtAMountedGun", "OnARope"),
                         [](const auto& info) { return info.param; });

}  // namespace
