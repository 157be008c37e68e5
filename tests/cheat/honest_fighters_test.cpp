// Honest fighters with real messages, on a server that refuses what can't be.
#include "cheat/options.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/player_requests.h"
#include "protocol/weapon.h"
#include "shell/room_info.h"
#include "tests/support/defence_match.h"

namespace {

// Slot 0 shoots at slot 8, who stands 350 away along z. The three options outlive a test, so the
// fixture copies them when it is built and its destructor writes the copies back, even after a
// failed assertion. Otherwise one test's settings would reach the next.
struct HonestFighters : PlayedMatch {
    ~HonestFighters() override {
        anim = animBefore;
        knife = knifeBefore;
        items = itemsBefore;
    }
    void Begin(std::string_view objects = {}) {
        PlayedMatch::Begin({}, objects);
        At(0).StandAt({0, 0, 0});
        At(8).StandAt({0, 0, 350});
        Run(4);  // nobody is hurt just after his respawn
    }
    /// Whether her shot or blow does.
    bool Hurts() {
        // Health is compared around the call, so a shot that the server refuses looks just like
        // one that misses.
        const int before = At(8).Character().m_nHealth;
        At(0).Shoot(At(8), 5);
        return At(8).Character().m_nHealth < before;
    }
    /// The same for something special that she does with her rifle.
    bool Hurts(GAMEPROTO_CS_CLIENTFIRE fire, std::uint16_t damage = 5) {
        const int before = At(8).Character().m_nHealth;
        fire.m_nBulletCount = 1;
        if (fire.m_nWeaponId == kNoWeapon) fire.m_nWeaponId = At(0).WeaponIn(kTargetSlotPrimary);
        fire.m_vPosition = At(0).Eyes();
        fire.m_Bullets[0].m_nHitCount = 1;
        fire.m_Bullets[0].m_Hits[0] = {
            .m_vPoint = At(8).Middle(), .m_hObject = At(8).Object(), .m_nDamage = damage, .m_nHitNode = 4};
        At(0).Say(MSG_CS_CLIENTFIRE, fire);
        return At(8).Character().m_nHealth < before;
    }
    /// A shot of a burst, in which so many are left.
    bool HurtsInBurst(std::uint8_t shots) { return Hurts({.m_nBurstCount = shots}); }
    void Reload(std::uint32_t milliseconds) {
        At(0).Say(MSG_CS_AMMORELOAD, GAMEPROTO_CS_AMMORELOAD{.m_nValue = milliseconds});
    }
    /// What is changed there lasts as long as the test.
    WeaponBute& Rifle() { return const_cast<WeaponBute&>(*GetWeaponBute(At(0).WeaponIn(kTargetSlotPrimary))); }

    CAnimHackOption& anim = GetCheckOption<CAnimHackOption>();
    const CAnimHackOption animBefore = anim;
    CKnifeHack& knife = GetCheckOption<CKnifeHack>();
    const CKnifeHack knifeBefore = knife;
    CItemAbuseOption& items = GetCheckOption<CItemAbuseOption>();
    const CItemAbuseOption itemsBefore = items;
};

// A reload binds only the weapon it was for. The round with the cancellation has to come first:
// the other one leaves the rifle's reload open, and nothing here would end it.
TEST_F(HonestFighters, ShootWithAnotherWeaponThanTheyReload) {
    Begin();
    anim.m_bActive = true;
    ASSERT_TRUE(Hurts());
    // A handle, which names this one rifle, as the cancellation needs; WeaponIn gives the number
    // of its kind, by which its record is found.
    const std::uint16_t rifle = At(0).Character().GetWeaponSlotItem(kTargetSlotPrimary);
    const auto take = [&](int slot) { At(0).TakeWeapon(slot), Run(0.2f); };
    for (const bool isCanceled : {true, false}) {
        Reload(2500);
        Run(0.2f);
        take(kTargetSlotSecondary);
        EXPECT_TRUE(Hurts());
        if (isCanceled)
            At(0).Say(MSG_CS_AMMORELOAD_CANCELED, GAMEPROTO_CS_AMMORELOAD_CANCELED{.m_nWeaponHandle = rifle});
        take(kTargetSlotPrimary);
        // Three runs of 0.2 seconds lie between the announcement and this shot, so 0.6 of 2.5
        // seconds are over. Only a cancelled reload lets it through.
        EXPECT_EQ(Hurts(), isCanceled) << "the rifle isn't loaded any sooner";
    }
}

TEST_F(HonestFighters, ShootWhenTheirReloadWasInterruptedByFreshAmmunition) {
    Begin("AmmoSupplySite\n Name Site\n Pos 0 90 0\n Dims 100 100 100\n");
    anim.m_bActive = true;
    ASSERT_TRUE(Hurts());
    Reload(2500);
    At(0).AskForAmmunition();
    ASSERT_EQ(At(0).CountHeard(MSG_SC_RECHARGEALLWEAPON), 1u);
    Run(0.1f);
    EXPECT_TRUE(Hurts());
}

// Both shots come 0.2 seconds after the change, which is short of the 600 ms ban. With no delay on
// the line the shot is refused, with a ping of 300 it counts.
TEST_F(HonestFighters, ShootAsSoonAsTheyHaveChangedTheirWeapon) {
    Begin();
    anim.m_bActive = true;
    anim.m_anBanFireTimeByChange.fill(600);
    for (const auto& [slot, ping] : {std::pair(kTargetSlotSecondary, 0.0f), {kTargetSlotPrimary, 300.0f}}) {
        engine.SetPing(At(0).Client(), ping);
        At(0).Say(MSG_CS_PING, GAMEPROTO_CS_PING{});
        At(0).TakeWeapon(slot);
        Run(0.2f);
        EXPECT_EQ(Hurts(), ping > 0) << "a slow line has held back the change, and not the shot";
    }
}

// A burst counts down the shots that are left: 3, 2, 1. Shots of a burst already begun still count
// after the reload is announced, while a count of 3 opens a new burst and has to wait for the
// reload.
TEST_F(HonestFighters, EndTheBurstInWhichTheyReload) {
    Begin();
    anim.m_bActive = true;
    Rifle().GunAttributes[kRightClickFlags] = WeaponFlag::ThreeRepeatFireMode;
    EXPECT_TRUE(HurtsInBurst(3));
    Reload(2500);
    EXPECT_TRUE(HurtsInBurst(2));
    Run(0.1f);
    EXPECT_TRUE(HurtsInBurst(1));
    EXPECT_FALSE(HurtsInBurst(3)) << "that is another one";
    Run(0.3f);
    Reload(2500);
    EXPECT_FALSE(HurtsInBurst(2)) << "no reload makes up for the one before";

    Run(0.5f);
    At(0).TakeWeapon(kTargetSlotSecondary);
    Run(0.2f);
    const std::uint16_t pistol = At(0).WeaponIn(kTargetSlotSecondary);
    const_cast<WeaponBute*>(GetWeaponBute(pistol))->GunAttributes[kRightClickFlags] = WeaponFlag::ThreeRepeatFireMode;
    EXPECT_TRUE(Hurts({.m_nWeaponId = pistol, .m_nBurstCount = 3}));
    Reload(1000);
    EXPECT_TRUE(Hurts({.m_nWeaponId = pistol, .m_nBurstCount = 2})) << "the rifle's reload doesn't count";
}

// The reload is announced after the first shot and given up after the third. The clip must then be
// short by just those three rounds and the reserve untouched.
TEST_F(HonestFighters, LoseNoRoundsWhenTheyBreakOffAReloadInABurst) {
    Begin();
    anim.m_bActive = true;
    Rifle().GunAttributes[kRightClickFlags] = WeaponFlag::ThreeRepeatFireMode;
    const CWeapon& rifle = *At(0).Character().m_pWeapon;
    const int clip = rifle.m_nClip, reserve = rifle.m_nReserve;
    EXPECT_TRUE(HurtsInBurst(3));
    Reload(2500);
    EXPECT_TRUE(HurtsInBurst(2));
    EXPECT_TRUE(HurtsInBurst(1));
    At(0).TakeWeapon(kTargetSlotSecondary);
    At(0).Say(MSG_CS_AMMORELOAD_CANCELED, GAMEPROTO_CS_AMMORELOAD_CANCELED{.m_nWeaponHandle = rifle.m_nHandle});
    EXPECT_EQ(rifle.m_nClip, clip - 3);
    EXPECT_EQ(rifle.m_nReserve, reserve);
    At(0).TakeWeapon(kTargetSlotPrimary);
    Run(0.3f);
    EXPECT_TRUE(HurtsInBurst(3));
}

// The reloads begin at 0, 0.3 and 0.6 seconds, and the first shot comes at 0.9, in the middle of
// the last one. The second comes at about 1.1 and is let through; three reloads added up would
// take 1.8 seconds.
TEST_F(HonestFighters, ShootBetweenTwoRoundsThatTheyLoad) {
    Begin();
    anim.m_bActive = true;
    for (int round = 0; round < 3; ++round) {
        Reload(600);
        Run(0.3f);
    }
    EXPECT_FALSE(Hurts());
    Run(0.2f);
    EXPECT_TRUE(Hurts()) << "only the last one counts";
}

// A weapon listed in m_CashWeapon needs the item paired with it, here 7001, which the test gives
// only to slot 9. The check must tell a gun picked up from the ground from one that comes out of
// her own bag.
TEST_F(HonestFighters, ShootWithGunsThatOthersHaveBought) {
    host::Room ordered{.users = Users({0, 8, 9})};
    ordered.users[9].weapons = {102, 108, 110};
    PlayedMatch::Begin(ordered);
    items.m_bActive = items.m_bKickUser = true;
    const std::uint16_t sold = At(9).WeaponIn(kTargetSlotPrimary);
    items.m_CashWeapon = {{sold, 7001}};
    GetUserInfoSlot(9)->tItem[0].nId = 7001;
    Run(4);
    At(8).StandAt({0, 0, 350});
    const auto drop = [&](int slot) {
        At(slot).StandAt({slot * 100.0f, 0, 0});
        Run(0.1f);
        At(slot).Say(MSG_CS_REQ_DROPWEAPON, GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = kTargetSlotPrimary, .m_nClip = 30});
        Run(1);
    };
    // Taken before the drop, because afterwards the slot no longer leads to this gun.
    const CWeapon& found = *GetWeapon(At(9).Character().GetWeaponSlotItem(kTargetSlotPrimary));
    drop(9);
    drop(0);
    At(0).StandAt(found.m_vDropPosition);
    At(0).Say(MSG_CS_PICKUPWEAPONREQ, GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = found.m_nHandle,
                                                                   .m_vPosition = At(0).Middle(),
                                                                   .m_vWeaponPosition = found.m_vDropPosition});
    At(0).TakeWeapon(kTargetSlotPrimary);
    Run(1);
    ASSERT_EQ(At(0).WeaponIn(kTargetSlotPrimary), sold);
    EXPECT_TRUE(Hurts());
    EXPECT_FALSE(At(0).Character().m_bHackReported);
    // The same gun in the same hands; only her bag now claims it, and she was never given item
    // 7001.
    GetUserInfoSlot(0)->tBag[0].anWeapon[0] = sold;
    EXPECT_FALSE(Hurts()) << "what she brings along must be hers";
}

// The message names the pistol's kind while the rifle is still in her hands and loading. It counts
// because m_nVVIPWeapon holds a weapon of that kind.
TEST_F(HonestFighters, ShootWithTheWeaponOfTheirKindWhileTheyReload) {
    Begin();
    anim.m_bActive = true;
    CPlayerObj& player = At(0).Character();
    player.m_nVVIPWeapon = CreateWeapon(At(0).WeaponIn(kTargetSlotSecondary), 0);
    GetWeapon(player.m_nVVIPWeapon)->FillUp();
    Reload(2500);
    EXPECT_TRUE(Hurts({.m_nWeaponId = At(0).WeaponIn(kTargetSlotSecondary)}));
}

TEST_F(HonestFighters, LookAroundAndChooseAnotherBagWhenTheyAreDead) {
    engine.SetDataFolders({"sample/strict", PackedTables(), "sample"});
    Begin();
    At(8).Shoot(At(0), 120, 2);
    ASSERT_FALSE(At(0).Character().m_bAlive);
    // Each move covers 3800 in half a second, which would be 7600 a second for a living player.
    for (const float x : {-1900.0f, 1900.0f, -1900.0f, 1900.0f}) {
        At(0).StandAt({x, 500, 1900});
        Run(0.5f);
    }
    EXPECT_FALSE(At(0).Character().m_bHackReported) << "that is only her camera";
    At(0).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_FALSE(At(0).Character().m_bHackReported) << "for her next life";
    for (ICheckHack* const option : GetCheckOptions()) option->m_bActive = false;  // the tests after this one
}

TEST_F(HonestFighters, StrikeWithTheKnivesOfTheirGuns) {
    engine.SetDataFolders({"sample/strict", PackedTables(), "sample"});
    Begin();
    // 100 away is within the knife range of 200 that the rifle's record gets below, and the damage
    // claimed later equals the 50 in that record.
    At(8).StandAt({0, 0, 100});
    WeaponBute& rifle = Rifle();
    rifle.HaveKnife = 1;
    rifle.GunKnifeRange = 200;
    rifle.GunKnifeAmmoDamage = 50;
    Run(2);
    EXPECT_TRUE(Hurts({.m_bKnifeAttack = true}, 50));
    EXPECT_FALSE(At(0).Character().m_bHackReported);
    for (ICheckHack* const option : GetCheckOptions()) option->m_bActive = false;  // the tests after this one
}

// The victim is 350 away. With a range of 400 in the weapon's record the blow is fair; once the
// record is put back, the same blow from the same place is reported.
TEST_F(HonestFighters, StrikeAsFarAsTheirWeaponReaches) {
    Begin();
    knife.m_bActive = knife.m_bKickUser = true;
    knife.m_nCode = 7;
    const CWeapon* const weapon = GetWeapon(At(0).Character().GetWeaponSlotItem(kTargetSlotMelee));
    auto& record = const_cast<WeaponBute&>(*weapon->m_pRecord);
    const WeaponBute before = record;
    record.SelectKnifeAttackRange = {400, 0, 0};
    At(0).TakeWeapon(kTargetSlotMelee);
    Run(1);
    EXPECT_TRUE(Hurts());
    EXPECT_FALSE(At(0).Character().m_bHackReported);
    record = before;
    Hurts();
    EXPECT_TRUE(At(0).Character().m_bHackReported);
}

struct HonestDefenders : DefenceMatch {
    ~HonestDefenders() override { knife = knifeBefore; }
    /// Answers whether that is reported.
    bool Strike(const AIServerObjectBase& monster, const LTVector& point) {
        GAMEPROTO_CS_CLIENTFIRE blow{.m_nBulletCount = 1,
                                     .m_nWeaponId = At(8).WeaponIn(kTargetSlotMelee),
                                     .m_vPosition = At(8).Eyes(),
                                     .m_bKnifeAttack = true};
        blow.m_Bullets[0].m_nHitCount = 1;
        blow.m_Bullets[0].m_Hits[0] = {
            .m_vPoint = point, .m_hObject = monster.m_hObject, .m_nDamage = 50, .m_nHitNode = 4};
        At(8).Say(MSG_CS_CLIENTFIRE, blow);
        // This is the flag as it stands, not the verdict on this blow alone, so a test has to put
        // the blow that should be reported last.
        return At(8).Character().m_bHackReported;
    }

    CKnifeHack& knife = GetCheckOption<CKnifeHack>();
    const CKnifeHack knifeBefore = knife;
};

// The monster starts 100 away and is moved to 1600. A late blow at its old place does no harm and
// isn't held against her; a blow at its new place is.
TEST_F(HonestDefenders, MayStrikeLateAtMonstersThatHaveGone) {
    BeginDefence();
    knife.m_bActive = knife.m_bKickUser = true;
    knife.m_nPositionGap = 1'000'000;
    At(8).TakeWeapon(kTargetSlotMelee);
    const LTVector near = At(8).Middle() + LTVector{0, 0, 100}, far = near + LTVector{0, 0, 1500};
    const AI2ServerObject& monster = AddMonster(near);
    EXPECT_FALSE(Strike(monster, near));
    const int health = monster.m_nHealth;
    EXPECT_LT(health, 1000);
    g_pServer->SetPosition(monster.m_hObject, far);
    EXPECT_FALSE(Strike(monster, near));
    EXPECT_EQ(monster.m_nHealth, health);
    EXPECT_TRUE(Strike(monster, far)) << "no knife reaches there";
}

}  // namespace
