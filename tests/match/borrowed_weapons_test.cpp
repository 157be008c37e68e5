// Somebody sits at a machine gun, hangs on a rope or is carried away, and something else happens to his weapons.
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "protocol/purchase.h"
#include "protocol/running_game.h"
#include "rules/round_end_ai.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "tests/support/gun_field.h"

namespace {

// Puts a borrowed weapon in a player's hands and checks that what happens meanwhile reaches the
// right one: refills, purchases, a hand-over and a time that runs out. GunnersRifle remembers the
// rifle before its owner takes the gun, so that its tests can compare both weapons. SeizedFighter
// borrows through Seize and gives back through LetGo, and its tests put the disturbing event
// before or between the two.
constexpr std::uint16_t kRifle = 1, kKnife = 10;

struct GunnersRifle : PlayedMatch {
    void Begin(int gameType) {
        PlayedMatch::Begin(
            {.gameType = gameType, .rounds = 9},
            std::string(GunField::kObjects) + "AmmoSupplySite\n Name Site\n Pos 0 90 0\n Dims 90 90 90\n");
        // Has to come before the gun is used, because afterwards the primary slot answers with the
        // gun, as the last line of Begin checks.
        rifle = GetWeapon(At(0).Character().GetWeaponSlotItem(kTargetSlotPrimary));
        ASSERT_EQ(GunField{engine}.Use(At(0)), 0);
        Run(0.1f);
        ASSERT_NE(At(0).WeaponIn(kTargetSlotPrimary), kRifle);
    }
    CWeapon* rifle = nullptr;
};

TEST_F(GunnersRifle, IsNotFilledInPlaceOfTheGun) {
    Begin(kGameTypeTeamMatch);
    CWeapon& gun = *At(0).Character().m_pWeapon;
    // Both weapons start with the same 5 and 0, so their clips show later which of them was
    // served.
    for (CWeapon* const weapon : {rifle, &gun}) {
        weapon->SetClipAmmo(5);
        weapon->SetReserveAmmo(0);
    }
    At(0).AskForAmmunition();
    EXPECT_EQ(At(0).CountHeard(MSG_SC_RECHARGEALLWEAPON), 1u);
    EXPECT_EQ(gun.m_nClip, gun.GetMaxClip());
    gun.SetClipAmmo(1);
    gun.Reload();
    EXPECT_GT(gun.m_nClip, 1);
    At(0).Say(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ);
    EXPECT_EQ(At(0).Character().m_pWeapon, rifle);
    // The refill and the reload above were for the gun, so the rifle still has its 5 rounds.
    EXPECT_EQ(rifle->m_nClip, 5);
}

TEST_F(GunnersRifle, GetsNoneOfTheRoundsThatAreSoldForTheGun) {
    Begin(kGameTypeMoneyMatch);
    CPlayerObj& anna = At(0).Character();
    anna.AddGameMoney(3000);
    const int money = anna.m_nGameMoney;
    anna.m_pWeapon->SetReserveAmmo(0);
    rifle->SetReserveAmmo(0);
    At(0).Say(MSG_CS_BUYAMMO, GAMEPROTO_CS_BUYAMMO{.m_nSlot = kTargetSlotPrimary, .m_bFull = true});
    EXPECT_LT(anna.m_nGameMoney, money);
    EXPECT_GT(anna.m_pWeapon->m_nReserve, 0);
    EXPECT_EQ(rifle->m_nReserve, 0);
}

TEST_F(GunnersRifle, GoesAlongToAnotherServer) {
    Begin(kGameTypeTeamMatch);
    engine.ReceiveFromServerApp(host::OrderHandOver());
    const auto state = HeardOnce<GAMEPROTO_SC_GAME_RUNNING_INFO>({}, MSG_SC_GAME_RUNNING_INFO);
    // The state names the rifle although he still sits at the gun, so what is handed over is his
    // own weapon.
    EXPECT_EQ(state.m_Match.tSlot[0].tWeapon[kTargetSlotPrimary].nId, kRifle);
    Run(0.1f);
    EXPECT_EQ(At(0).WeaponIn(kTargetSlotPrimary), kRifle) << "his client says there what it has";
}

/// In a match against monsters.
struct SeizedFighter : PlayedMatch {
    void SetUp() override {
        constexpr int kQuarry = 11, kEasy = 5;
        Begin({.gameType = kGameTypeAI, .winType = kEasy, .users = Users({8, 9})},
              "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 300 300 300\n", kQuarry);
        At(8).StandAt({0, 0, 0});
    }
    void Seize() const { EXPECT_TRUE(Anna().ChangeToModeWeaponA(kCarriedWeapon)); }
    void LetGo() {
        Anna().SendChangeRealWeapon();
        Anna().ChangeToModeWeaponB();
        Run(0.1f);
    }
    CPlayerObj& Anna() const { return At(8).Character(); }
    // Without a weapon this is -1, so a comparison fails there instead of following a null
    // pointer.
    int InHand() const { return Anna().m_pWeapon ? Anna().m_pWeapon->m_nWeaponId : -1; }
};

TEST_F(SeizedFighter, HasHisKnifeAgainAfterARope) {
    At(8).AskForRope(true);
    ASSERT_TRUE(Anna().m_bOnRappel);
    Seize();
    EXPECT_FALSE(Anna().m_bOnRappel);
    LetGo();
    EXPECT_EQ(InHand(), kRifle);
    EXPECT_EQ(At(8).WeaponIn(kTargetSlotMelee), kKnife);
}

TEST_F(SeizedFighter, DoesNotKeepALevelWeaponWhoseTimeIsOver) {
    ASSERT_TRUE(RoundEndEventAI::GetInstance().GiveLevelWeapon(&Anna(), 6, 40));
    Seize();
    // The time runs out while he is carried, so LetGo has to bring back the rifle and not the
    // level weapon.
    g_pRoundMgr->SendEndFALCustomTime();
    LetGo();
    EXPECT_EQ(InHand(), kRifle);
    EXPECT_EQ(At(8).WeaponIn(kTargetSlotPrimary), kRifle);
}

}  // namespace
