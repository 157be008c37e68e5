// Weapons that players drop and pick up.

#include "data/weapon_bute.h"
#include "protocol/combat.h"
#include "protocol/notices.h"
#include "protocol/weapon.h"
#include "tests/player/life_fixture.h"

#include <limits>

namespace {

// Each id is the place of the weapon's text in the list below; the empty text takes 0.
enum : std::uint16_t { kRifle = 1, kPistol, kKnife, kBomb, kChargeGun, kBoot };

// An owner and a finder of different teams. The owner begins with the rifle in hand and a knife,
// the finder with only a knife, so that his primary slot is free for what he picks up.
struct WeaponsOnTheGround : LifeFixture {
    WeaponsOnTheGround()
        : LifeFixture({"", "(TargetSlot 0) (AmmoPerMagazine 30) (MaxAmmo 90)", "(TargetSlot 1) (AmmoPerMagazine 7)",
                       "(TargetSlot 2)", "(TargetSlot 6) (WeaponClass 9) (AmmoPerMagazine 1)",
                       "(TargetSlot 0) (SubWeaponIndex 2) (RespawnChargingTime 9) "
                       "(GunAttributes (RightClickAttributes (ChargeShot)))",
                       "(WeaponClass 12)"}) {}

    void Start(int gameType) {
        StartFight(gameType);
        owner = &AddPlayer(0, 0);
        finder = &AddPlayer(8, 1);
        rifle = &Give(*owner, kRifle, kTargetSlotPrimary);
        Give(*owner, kKnife, kTargetSlotMelee);
        Give(*finder, kKnife, kTargetSlotMelee);
        // The qualified name calls the version of CCharacter itself, whatever a derived class puts
        // in its place.
        owner->CCharacter::SetCurrentWeapon(kTargetSlotPrimary, {});
        owner->m_nBag = 0;
        // The tests count messages from zero, so those of the preparation must go.
        ForgetMessages();
    }
    void Drop(int slot, int clip = 30) {
        owner->OnReqDropWeapon(
            {.m_nSlot = static_cast<std::uint8_t>(slot), .m_nClip = static_cast<std::uint16_t>(clip)});
    }
    // True only means that the message was dealt with, not that the player now has the weapon: a
    // handle that nobody knows gives true as well. The tests therefore look at slots and messages
    // too.
    bool PickUp(CPlayerObj& player, std::uint16_t weapon, const LTVector& position = {}) {
        return Request(player, &CPlayerObj::OnPickUpWeaponReq,
                       GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = weapon, .m_vPosition = position});
    }

    CPlayerObj* owner = nullptr;
    CPlayerObj* finder = nullptr;
    CWeapon* rifle = nullptr;
};

}  // namespace

TEST_F(WeaponsOnTheGround, ChangeHands) {
    Start(kGameTypeTeamMatch);
    Drop(kTargetSlotPrimary, 12);
    EXPECT_TRUE(rifle->m_bDropped);
    // The number in the request replaces the one the server had.
    EXPECT_EQ(rifle->m_nClip, 12) << "his client has shot since";
    EXPECT_EQ(owner->GetWeaponSlotItem(kTargetSlotPrimary), kNoWeapon);
    EXPECT_FALSE(owner->m_BagCache[0][0].m_bCreate) << "the bag has no new one";

    // The launcher is in use while the pistol is dropped. The 2 rounds of the request belong to
    // the pistol, so the launcher must keep its full 30.
    CWeapon& launcher = *GetWeapon(CreateWeapon(kRifle, 0));
    launcher.FillClip();
    owner->m_pAltWeapon = &launcher;
    owner->m_bAltWeapon = true;
    Give(*owner, kPistol, kTargetSlotSecondary);
    Drop(kTargetSlotSecondary, 2);
    EXPECT_EQ(launcher.m_nClip, 30) << "the pistol's rounds are no business of it";

    EXPECT_TRUE(PickUp(*finder, rifle->m_nHandle));
    EXPECT_EQ(finder->GetWeaponSlotItem(kTargetSlotPrimary), rifle->m_nHandle);
    EXPECT_EQ(CountHeard(*finder, MSG_SC_COMPLETE_PICK_WEAPON), 1u);
    // No weapon has this handle, yet an answer is sent. A position that is not a number gets none,
    // so the count stays at 2 below.
    EXPECT_TRUE(PickUp(*finder, 40000));
    EXPECT_EQ(CountHeard(*finder, MSG_SC_COMPLETE_PICK_WEAPON), 2u) << "the client waits for the answer";
    EXPECT_TRUE(PickUp(*finder, rifle->m_nHandle, {std::numeric_limits<float>::quiet_NaN(), 0, 0}));
    EXPECT_EQ(CountHeard(*finder, MSG_SC_COMPLETE_PICK_WEAPON), 2u);
}

/// Nobody kicks while he reloads.
TEST_F(WeaponsOnTheGround, AreNoLongerReloaded) {
    Start(kGameTypeTeamMatch);
    // With 5 rounds of 30 there is something to reload.
    rifle->SetClipAmmo(5);
    owner->OnAmmoReload({.m_nValue = 2000});
    // Enough to kill the owner in the middle of his reload, which drops the rifle.
    DamageStruct{.m_fDamageAmount = 500}.Send(finder->m_hObject, owner->m_hObject, true);
    ASSERT_TRUE(rifle->m_bDropped);
    EXPECT_TRUE(PickUp(*finder, rifle->m_nHandle));
    ASSERT_EQ(finder->m_pWeapon, rifle);
    finder->m_nVVIPBuffValue = 1;
    finder->OnSpecialKick({.m_nWeaponId = kBoot, .m_vPosition = finder->GetPosition()});
    // The kick is heard only if the rifle came to the finder without the reload of its former
    // owner.
    EXPECT_EQ(Heard({}, MSG_SC_SPECIAL_KICK).size(), 1u);
}

TEST_F(WeaponsOnTheGround, AreNotThoseThatAPlayerIsBoundTo) {
    Start(kGameTypeTeamMatch);
    // Binds the rifle through one member at a time and releases it again. The drop at the end of
    // the test succeeds, so the refusals came from the binding and not from the rifle.
    for (WeaponPlace* const bound : {&owner->m_nCharacterWeapon, &owner->m_nBossSkillWeapon, &owner->m_nSpecialWeapon,
                                     &owner->m_LevelWeapon.m_nWeapon}) {
        *bound = rifle->m_nHandle;
        Drop(kTargetSlotPrimary);
        EXPECT_FALSE(rifle->m_bDropped);
        *bound = kNoWeapon;
    }
    // The knife in slot 2 cannot be dropped, and the other numbers must change nothing either.
    for (const int slot : {2, 7, 8, 255}) Drop(slot);
    EXPECT_NE(owner->GetWeaponSlotItem(kTargetSlotMelee), kNoWeapon);
    Drop(kTargetSlotPrimary);
    EXPECT_TRUE(rifle->m_bDropped);
}

TEST_F(WeaponsOnTheGround, GiveNothingToWhoOnlyNamesThem) {
    Start(kGameTypeAI);
    GetRoomInfo()->nWeaponMode = kRoomNoGuns;
    const CWeapon& gun = Give(*owner, kChargeGun, kTargetSlotPrimary);
    EXPECT_TRUE(PickUp(*finder, gun.m_nHandle)) << "its owner has it in hand";
    EXPECT_EQ(finder->m_anPickedWeapon[0], kNoWeapon);
    EXPECT_TRUE(finder->m_ChargeRecords.empty());

    Drop(kTargetSlotPrimary);
    // The second request repeats one that is already fulfilled, and must not add a second record
    // for the same weapon.
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(PickUp(*finder, gun.m_nHandle));
    EXPECT_EQ(finder->m_anPickedWeapon[0], kChargeGun);
    ASSERT_EQ(finder->m_ChargeRecords.size(), 1u);
    EXPECT_EQ(finder->m_ChargeRecords[kChargeGun].m_fTime, 8);
}

TEST_F(WeaponsOnTheGround, WithTheBombAreForAttackers) {
    Start(kGameTypeTeamMatch);
    // The finder's team is the one that may carry the bomb. The owner is of team 0: he gets his
    // answer, so that his client does not wait, but not the bomb.
    GetRoomInfo()->nBombTeam = 1;
    CWeapon& bomb = Give(*owner, kBomb, kTargetSlotBomb);
    bomb.Drop({}, {}, true, true);
    EXPECT_TRUE(PickUp(*owner, bomb.m_nHandle));
    EXPECT_EQ(CountHeard(*owner, MSG_SC_C4_CARRIEDBY), 0u);
    EXPECT_EQ(CountHeard(*owner, MSG_SC_COMPLETE_PICK_WEAPON), 1u);
    const LTVector place = finder->GetPosition();
    g_pServer->SetPosition(finder->m_hObject, {1100, 0, 0});
    EXPECT_TRUE(PickUp(*finder, bomb.m_nHandle));
    EXPECT_EQ(CountHeard(*finder, MSG_SC_C4_CARRIEDBY), 0u) << "too far away";
    // The same request works from his former place, so distance alone decided before.
    g_pServer->SetPosition(finder->m_hObject, place);
    EXPECT_TRUE(PickUp(*finder, bomb.m_nHandle));
    const auto notices = Heard<GAMEPROTO_SC_C4_CARRIEDBY>(*finder, MSG_SC_C4_CARRIEDBY);
    ASSERT_EQ(notices.size(), 1u);
    EXPECT_EQ(notices[0].m_nPlayer, 8);
}

TEST_F(WeaponsOnTheGround, CarryTheGaugeOfAGhost) {
    Start(kGameTypeGhostElimination);
    Drop(kTargetSlotPrimary);
    rifle->m_nGhostState = 3;
    rifle->m_fGhostGauge = 250;
    CWeapon& pistol = Give(*finder, kPistol, kTargetSlotSecondary);
    finder->m_GhostGauge.m_nState = 2;
    finder->m_GhostGauge.m_fValue = 210;
    // The finder takes 250 and state 3 from the rifle, and his own 210 go into the pistol he
    // carries.
    EXPECT_TRUE(PickUp(*finder, rifle->m_nHandle));
    EXPECT_EQ(finder->m_GhostGauge.m_fValue, 250);
    EXPECT_EQ(finder->m_GhostGauge.m_nState, 3);
    EXPECT_EQ(pistol.m_fGhostGauge, 210) << "his own one waits there";
    // Emptied by hand, the gauge would show a second transfer at once. Without that rule a player
    // could refill it by asking for the same rifle again and again.
    finder->m_GhostGauge.m_fValue = 0;
    EXPECT_TRUE(PickUp(*finder, rifle->m_nHandle));
    EXPECT_EQ(finder->m_GhostGauge.m_fValue, 0) << "only once";
}
