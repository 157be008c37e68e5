/*
 * Checks the shot info messages, the reload and the rounds that a head kill gives back. A test
 * puts a weapon in the player's hand through m_pWeapon, sets its rounds, calls a method of the
 * player and compares the newest message, read by GetLast, with the weapon's fields.
 */
#include "player/player_obj.h"
#include "tests/player/weapons_fixture.h"

namespace {

constexpr std::uint16_t kRifle = 1, kPistol = 2, kLauncher = 3;

struct ShotInfo : WeaponsFixture {
    ShotInfo()
        : WeaponsFixture({"",
                          "(WeaponClass 3) (AmmoPerMagazine 30) (MaxAmmo 90) (ThrowAmmoPerMagazine 4) "
                          "(VVIPBuffFlag 12)",
                          "(TargetSlot 1) (AmmoPerMagazine 10) (MaxAmmo 20) (VVIPBuffFlag 40)",
                          "(AmmoPerMagazine 1) (MaxAmmo 3)"}) {}
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
    }
    // Without a message the test is marked as failed and gets an empty one, as back() of an empty
    // vector is undefined.
    GAMEPROTO_SC_SHOTINFO GetLast() {
        const auto heard = Heard<GAMEPROTO_SC_SHOTINFO>(*player, MSG_SC_SHOTINFO);
        EXPECT_FALSE(heard.empty());
        return heard.empty() ? GAMEPROTO_SC_SHOTINFO{} : heard.back();
    }
    CPlayerObj* player = nullptr;
};

TEST_F(ShotInfo, TellsTheRoundsOfTheWeaponInUse) {
    player->SendAIShotInfo();
    player->SendShotInfo();
    EXPECT_EQ(CountHeard(*player, MSG_SC_SHOTINFO), 0u);

    CWeapon& rifle = Give(*player, kRifle, 0);
    CWeapon& launcher = Give(*player, kLauncher, 1);
    player->m_pWeapon = &rifle;
    rifle.m_nClip = 7;
    player->SendShotInfoEx();
    EXPECT_EQ(GetLast().m_nWeaponHandle, rifle.m_nHandle);
    EXPECT_EQ(GetLast().m_nClip, 7);
    EXPECT_EQ(GetLast().m_nMaxClip, 30);
    EXPECT_EQ(GetLast().m_nReserve, 90);
    EXPECT_EQ(GetLast().m_nThrowMagazine, 4);
    EXPECT_TRUE(GetLast().m_bFullNotice);

    // The flag alone sends nothing, not even the rifle's rounds. Only with m_pAltWeapon set too
    // does the launcher's handle go out.
    player->m_bAltWeapon = true;
    ForgetMessages();
    player->SendAIShotInfo();
    EXPECT_EQ(CountHeard(*player, MSG_SC_SHOTINFO), 0u);
    player->m_pAltWeapon = &launcher;
    player->SendAIShotInfo();
    EXPECT_EQ(GetLast().m_nWeaponHandle, launcher.m_nHandle);
    EXPECT_EQ(GetLast().m_nMaxClip, 1);
    EXPECT_EQ(GetLast().m_nWeaponId, kRifle) << "the weapon as a whole";
    // The rifle had 7 rounds, so SendShotInfo fills it before it tells. The 30 can't be the
    // launcher's, whose magazine holds 1.
    player->SendShotInfo();
    EXPECT_EQ(GetLast().m_nClip, 30) << "refilled";
}

TEST_F(ShotInfo, ConfirmsEveryReload) {
    EXPECT_TRUE(player->OnReload());
    CWeapon& rifle = Give(*player, kRifle, 0);
    player->m_pWeapon = &rifle;
    rifle.m_nClip = 10;
    EXPECT_TRUE(player->OnReload());
    EXPECT_EQ(CountHeard(*player, MSG_SC_AMMORELOAD_CERTIFY), 2u);
    EXPECT_EQ(rifle.m_nClip, 30);
    rifle.CancelReload();
    EXPECT_EQ(rifle.m_nClip, 10);
    // With 1 round before and 2 shots after the reload, going back would leave -1, so the cancel
    // keeps the new magazine: 30 - 2 = 28.
    rifle.m_nClip = 1;
    EXPECT_TRUE(player->OnReload());
    EXPECT_TRUE(rifle.ConsumeShot());
    EXPECT_TRUE(rifle.ConsumeShot());
    rifle.CancelReload();
    EXPECT_EQ(rifle.m_nClip, 28) << "the old magazine had no second shot";
}

TEST_F(ShotInfo, AHeadKillAddsRounds) {
    SetAbilities("12 1 1 3 1 0 1 8.9 0 0\n40 1 1 0 0 0 0 1 0 0\n");
    GetUserInfoSlot(0)->tBag[0].anWeapon = {kRifle, kPistol};
    player->BuildItemEffectList();
    CWeapon& rifle = Give(*player, kRifle, 0);
    player->m_pWeapon = &rifle;
    rifle.m_nClip = 15;
    EXPECT_FALSE(player->ApplyAmmoItemBonus(kPistol));
    // The bonus of 8.9 counts as 8 whole rounds: 15 + 8 = 23, then 31 is cut to the magazine's 30,
    // and a full one stays at 30.
    for (const int clip : {23, 30, 30}) {
        EXPECT_TRUE(player->ApplyAmmoItemBonus(kRifle));
        EXPECT_EQ(GetLast().m_nClip, clip);
    }
    EXPECT_FALSE(GetLast().m_bItemBonus);

    player->m_pWeapon = &Give(*player, kPistol, 1);
    EXPECT_TRUE(player->HasAmmoItemBonus());
    player->m_pWeapon->m_nOwner = 5;
    EXPECT_FALSE(player->HasAmmoItemBonus()) << "his own weapons only";
    GetRoomInfo()->nGameType = kGameTypeWeaponMaster;
    EXPECT_FALSE(player->ApplyAmmoItemBonus(kPistol));

    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    GetUserInfoSlot(0)->tBag[0] = {};
    EXPECT_FALSE(player->ApplyAmmoItemBonus(kPistol)) << "somebody else's weapon";
    // Bag 0 no longer has the pistol, but an id noted as picked up counts too, even while m_nOwner
    // is 5.
    player->RememberPickedWeaponId(kPistol);
    EXPECT_TRUE(player->ApplyAmmoItemBonus(kPistol));
}

}  // namespace
