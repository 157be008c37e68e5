/*
 * Checks what a respawn sends to the player and what it resets in him. Each test starts a fight,
 * adds a player, changes his fields or the room's, calls Respawn or ResumedRespawn and looks at
 * the messages and fields left behind. The game type counts at the time of the call, so a test can
 * change it between two calls without a new fight. ResumedRespawn works from the player's slot in
 * GetRoomExtInfo(), which has to be filled beforehand.
 */
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/movement.h"
#include "protocol/notices.h"
#include "protocol/weapon.h"
#include "tests/player/life_fixture.h"

namespace {

// The numbers are places in the list of attribute texts below, which starts with an empty text at
// 0, so both have to change together. The bow's SubWeaponIndex 5 is kArrow.
constexpr std::uint16_t kRifle = 1, kKnife = 2, kBomb = 3, kBow = 4, kArrow = 5;

struct PlayerRespawn : LifeFixture {
    PlayerRespawn()
        : LifeFixture({"", "(TargetSlot 0) (WeaponClass 3)", "(TargetSlot 2) (WeaponClass 7)",
                       "(TargetSlot 6) (WeaponClass 9)",
                       "(TargetSlot 0) (GunAttributes (RightClickAttributes (ChargeShot))) (SubWeaponIndex 5) "
                       "(RespawnChargingTime 4.0) (ChargingTime 9.0)",
                       ""}) {}
};

TEST_F(PlayerRespawn, TellsThePlayerHowHeStands) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(3, 0);
    // A reference, so the checks after Respawn see the new values while the message has those from
    // before: {9, 255} is sent, and m_nReviver is 3 afterwards.
    RespawnInfo& info = *g_pRoundMgr->GetRespawnInfo(3);
    info.m_nReviver = 9;
    info.m_nRevived = 255;
    GetRoomInfo()->nReviveLimit = 5;
    player.m_nFuncItemUses = 2;
    // Sent as 2 + 3 = 5 lives, with the 4 extra ones told separately. The limit of 5 revives less
    // the 2 used items leaves 3.
    player.m_nBaseLife = 2;
    player.m_nSecondLife = 3;
    player.m_nExtraLife = 4;
    player.Respawn(false, 0, 255);

    const auto heard = Heard<GAMEPROTO_SC_RESPAWN>(player, MSG_SC_RESPAWN);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_FALSE(heard[0].m_bObserver || heard[0].m_bResumed);
    EXPECT_EQ(heard[0].m_vPosition, player.m_vRespawnPos);
    EXPECT_EQ(heard[0].m_nLives, 5);
    EXPECT_EQ(heard[0].m_nExtraLives, 4);
    EXPECT_EQ(heard[0].m_nRevivesLeft, 3);
    EXPECT_EQ(heard[0].m_nRecordSlots, (std::array<std::uint8_t, 2>{9, 255})) << "as they were";
    EXPECT_EQ(heard[0].m_nRandomSeed, player.m_tRandom.GetHistory().back());
    EXPECT_EQ(info.m_nReviver, 3);
    EXPECT_EQ(player.m_nChecker, kNoPlayer) << "nobody else is there";
    EXPECT_EQ(CountHeard(player, MSG_SC_NANO_REGAIN_HP_END), 0u) << "nothing was healing him";

    ForgetMessages();
    // For an observer Respawn stops after its one message. m_bDecision shows it, since a full
    // respawn clears that flag.
    info.m_bObserver = true;
    player.m_bDecision = true;
    player.Respawn(false, 0, 255);
    ASSERT_EQ(engine.sent.messages.size(), 1u);
    EXPECT_TRUE(Heard<GAMEPROTO_SC_RESPAWN>(player, MSG_SC_RESPAWN).at(0).m_bObserver);
    EXPECT_TRUE(player.m_bDecision) << "nothing else happens";
}

TEST_F(PlayerRespawn, TakesTheShieldAwayAndFindsNoWeapon) {
    StartFight(kGameTypeNano);
    CPlayerObj& player = AddPlayer(0, 0);
    player.SetWeaponSlotItem(kTargetSlotPrimary, CreateWeapon(kRifle, 0));
    player.GiveAntiNanoShield();  // from a supply box, without any armour
    ForgetMessages();
    player.Respawn(false, 0, -1);
    EXPECT_EQ(CountHeard(player, MSG_SC_ANTI_NANO_SHIELD_COUNT), 1u);
    // The rifle from the slot is told again as picked up, but Respawn must not note its id as one
    // the player has found.
    EXPECT_EQ(CountHeard(player, MSG_SC_PICKUPWEAPON), 1u);
    EXPECT_FALSE(player.HasPickedWeaponId(kRifle)) << "it was his before";
}

TEST_F(PlayerRespawn, OnlyTheFirstTellsTheTime) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    const struct {
        int gameType;
        std::uint32_t message;
    } cases[] = {{kGameTypeTeamMatch, MSG_SC_ROUNDTIMELEFT},
                 {kGameTypeWave, MSG_SC_WAVEROUNDTIME},
                 {kGameTypeAI2, MSG_SC_ROUNDPASSEDTIME},
                 {kGameTypeAI, MSG_SC_ROUNDTIMELEFT}};
    for (const auto& expected : cases) {
        GetRoomInfo()->nGameType = expected.gameType;
        // Set once for each game type: the first Respawn tells the time and clears the flag, so
        // the second must send 0 of these messages.
        player.m_bFirstRespawn = true;
        for (const std::size_t count : {1u, 0u}) {
            ForgetMessages();
            player.Respawn(false, 0, -1);
            EXPECT_EQ(CountHeard(player, expected.message), count) << expected.gameType;
        }
    }
}

TEST_F(PlayerRespawn, TellsOfTheBombAndOfWeaponsOnTheGround) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    for (const std::uint16_t weaponId : {kRifle, kBomb})
        GetWeapon(CreateWeapon(weaponId, kNoPlayer))->Drop({1, 2, 3}, {}, true, false);
    ForgetMessages();
    player.Respawn(false, 0, -1);
    EXPECT_EQ(CountHeard(player, MSG_SC_DROPWEAPON), 2u);
    EXPECT_EQ(CountHeard(player, MSG_SC_C4_CARRIEDBY), 0u);

    GetRoomInfo()->nGameType = kGameTypeAI;
    ForgetMessages();
    player.Respawn(false, 0, -1);
    EXPECT_EQ(CountHeard(player, MSG_SC_DROPWEAPON), 0u);

    // What is known of the player from before, under his own m_nUsn. ResumedRespawn uses it up:
    // the second call below returns false and sends nothing.
    GetRoomExtInfo()->tSlot[0] = {.bInUse = true, .nUserNumber = player.m_nUsn, .nHealth = 50};
    // A rifle is put in the bomb's place on purpose, since the carrier message depends on that
    // place being filled and not on the kind of weapon.
    GetRoomExtInfo()->tSlot[0].tWeapon[kTargetSlotBomb].nId = kRifle;
    ForgetMessages();
    ASSERT_TRUE(player.ResumedRespawn(false));
    const auto dropped = Heard<GAMEPROTO_SC_DROPWEAPON>(player, MSG_SC_DROPWEAPON);
    ASSERT_EQ(dropped.size(), 1u) << "in every game type, but only bombs";
    EXPECT_EQ(dropped[0].m_nWeaponId, kBomb);
    EXPECT_EQ(CountHeard(player, MSG_SC_C4_CARRIEDBY), 1u) << "whatever it is";
    const auto heard = Heard<GAMEPROTO_SC_RESPAWN>(player, MSG_SC_RESPAWN);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_TRUE(heard[0].m_bResumed);
    EXPECT_EQ(heard[0].m_nRandomSeed, 1u);

    ForgetMessages();
    EXPECT_FALSE(player.ResumedRespawn(false)) << "nothing is known of him any more";
    EXPECT_TRUE(engine.sent.messages.empty());
}

TEST_F(PlayerRespawn, MakesTheChargeWeaponsOfTheBagsReady) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    GetUserInfoSlot(0)->tBag[6].anWeapon[0] = kBow;
    player.Respawn(false, 0, -1);
    EXPECT_TRUE(Heard<GAMEPROTO_SC_RESPAWN>(player, MSG_SC_RESPAWN).at(0).m_bChargeWeapons);
    ASSERT_EQ(player.m_ChargeRecords.size(), 1u);
    // The reference is read again after the second Respawn, so that call has to renew this record
    // in place instead of making a new one.
    ChargeRecord& charge = player.m_ChargeRecords[kBow];
    const std::uint16_t arrow = charge.m_nChargeWeapon;
    ASSERT_TRUE(GetWeapon(arrow));
    EXPECT_EQ(GetWeapon(arrow)->m_nWeaponId, kArrow);
    // The bow's RespawnChargingTime of 4 s less 1 gives 3. Its ChargingTime of 9 s would show here
    // if it were taken instead.
    EXPECT_EQ(charge.m_fTime, 3.0f);

    // As after a finished charge. Respawn must start the 3 s again but keep the arrow already made
    // instead of making a second.
    charge = {.m_nChargeWeapon = charge.m_nChargeWeapon, .m_fTime = 0, .m_bCharged = true, .m_bPending = false};
    player.Respawn(false, 0, -1);
    EXPECT_EQ(charge.m_fTime, 3.0f);
    EXPECT_TRUE(charge.m_bPending && !charge.m_bCharged);
    EXPECT_EQ(charge.m_nChargeWeapon, arrow);
}

TEST_F(PlayerRespawn, NeedsNoChangeOfWeaponBeforeAChargedShot) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    GetUserInfoSlot(0)->tBag[0].anWeapon[0] = kBow;
    player.Respawn(false, 0, -1);
    player.SetWeaponSlotItem(kTargetSlotPrimary, CreateWeapon(kBow, 0));
    player.m_pWeapon = GetWeapon(player.GetWeaponSlotItem(kTargetSlotPrimary));
    player.m_nCurrentWeaponSlot = kTargetSlotPrimary;
    for (const std::size_t shots : {0u, 1u}) {
        // The first pass leaves 3 - 2 = 1 s, so the shot is refused and the count stays 0. The
        // second goes past zero and the shot counts.
        player.UpdateChargeShot(2);  // 4 s, and 1 less
        GAMEPROTO_CS_CLIENTFIRE fire;
        fire.m_nWeaponId = kBow;
        fire.m_nChargeShotId = kArrow;
        fire.m_nBulletCount = 1;
        fire.m_vPosition = player.GetPosition();
        player.OnMsgClientFire(fire);
        EXPECT_EQ(player.m_nShotCount, shots);
    }
}

TEST_F(PlayerRespawn, StartsAfreshAlsoWithoutClientOrBag) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    // Without a client the fields below must still be reset, but m_bFirstRespawn stays set, so
    // that the time is told once there is somebody to hear it.
    player.m_hClient = {};
    player.m_bNano = true;  // and no bag was worn yet: there is no knife to give back
    player.m_PickedWeaponIds = {kRifle};
    player.m_Boost = {.m_bActive = true, .m_nPoints = 500};
    player.m_bRespawnAck = player.m_bDecision = player.m_bReloadRunning = player.m_Carry.m_bOn = true;
    player.m_BagCache[2][0].m_nWeapon = CreateWeapon(kRifle, 0);
    player.Respawn(false, 0, -1);
    EXPECT_TRUE(player.m_PickedWeaponIds.empty());
    EXPECT_EQ(player.m_Boost.m_nPoints, 0);
    EXPECT_FALSE(player.m_bRespawnAck || player.m_bDecision || player.m_bReloadRunning || player.m_Carry.m_bOn);
    EXPECT_EQ(player.m_BagCache[2][0].m_nWeapon, kNoWeapon);
    EXPECT_TRUE(player.m_bFirstRespawn) << "his client hasn't heard the time yet";

    // Now the bag he wears has a knife, and Respawn gives it back to him in the melee slot.
    GetUserInfoSlot(0)->tBag[1].anWeapon[kTargetSlotMelee] = kKnife;
    player.m_bNano = true;
    player.m_nBag = 1;
    player.Respawn(false, 0, -1);
    const CWeapon* const knife = GetWeapon(player.GetWeaponSlotItem(kTargetSlotMelee));
    ASSERT_TRUE(knife);
    EXPECT_EQ(knife->m_nWeaponId, kKnife);
}

TEST_F(PlayerRespawn, KeepsTheStatisticsOnlyInTheEscapeMode) {
    StartFight(kGameTypeTeamMatch);
    CPlayerObj& player = AddPlayer(0, 0);
    // Both the game type and the option have to be right: option 1 in a team match keeps nothing,
    // nor does the escape mode with option 0.
    const struct {
        int gameType;
        std::uint32_t option;
        std::size_t left;
    } cases[] = {{kGameTypeTeamMatch, 1, 0}, {kGameTypeEscape, 0, 0}, {kGameTypeEscape, 1, 1}};
    for (const auto& expected : cases) {
        GetRoomInfo()->nGameType = expected.gameType;
        player.m_HitRecords.resize(1);
        player.Respawn(false, expected.option, -1);
        EXPECT_EQ(player.m_HitRecords.size(), expected.left) << expected.gameType;
    }
}

}  // namespace
