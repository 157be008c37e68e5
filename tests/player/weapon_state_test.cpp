// What clients say of their own weapons, and of the bomb.

#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/player.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/weapon.h"
#include "rules/resume.h"
#include "tests/player/life_fixture.h"

#include <limits>

namespace {

// The values follow the order of the property strings below, where the empty string takes 0.
enum : std::uint16_t { kRifle = 1, kPistol, kMachineGun, kGrenade, kCannon };

struct WeaponState : LifeFixture {
    WeaponState()
        : LifeFixture({"", "(TargetSlot 0) (WeaponClass 3) (AmmoPerMagazine 30) (MaxAmmo 90)",
                       "(TargetSlot 1) (WeaponClass 0) (AmmoPerMagazine 8) (MaxAmmo 16)",
                       "(TargetSlot 0) (WeaponClass 5) (AmmoPerMagazine 100) (MaxAmmo 100) (SpecialWeaponType 5)",
                       "(TargetSlot 3) (WeaponClass 7) (AmmoPerMagazine 2)",
                       "(TargetSlot 0) (WeaponClass 5) (AmmoPerMagazine 20) (MaxAmmo 20) (SpecialWeaponType 4)"}) {}

    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
    }
    // Leaves 10 rounds in the clip, fewer than the rifle, machine gun and cannon can hold, so that
    // a reload shows. The slot is selected first, which makes the weapon the one in the hand.
    CWeapon& Hold(std::uint16_t weaponId) {
        CWeapon& weapon = Give(*player, weaponId, kTargetSlotPrimary);
        player->SetCurrentWeapon(kTargetSlotPrimary, {});
        weapon.m_nClip = 10;
        return weapon;
    }

    CPlayerObj* player = nullptr;
};

}  // namespace

TEST_F(WeaponState, ReloadsUnlessItIsTakenBackWhenItIsEmpty) {
    const struct {
        std::uint16_t weapon;
        bool isSpecial, reloads;
    } cases[] = {{kRifle, false, true}, {kRifle, true, true}, {kMachineGun, true, true}, {kCannon, true, false}};
    // Being the special weapon isn't enough to forbid a reload. The cannon, whose
    // SpecialWeaponType is 4, stays at 10, while the machine gun with type 5 goes to 100 and the
    // rifle without a type to 30.
    for (const auto& [weapon, isSpecial, reloads] : cases) {
        const CWeapon& held = Hold(weapon);
        player->m_nSpecialWeapon = isSpecial ? held.m_nHandle : kNoWeapon;
        player->OnAmmoReload({});
        EXPECT_EQ(held.m_nClip, reloads ? held.GetMaxClip() : 10) << weapon << isSpecial;
    }
}

TEST_F(WeaponState, CancelsOnlyAnOwnReload) {
    CWeapon& own = Hold(kRifle);
    CWeapon& other = Give(AddPlayer(8, 1), kRifle, kTargetSlotPrimary);
    // Both weapons remember a clip of 3 to go back to. The player's own drops from 10 to 3; the
    // other keeps its 30, because knowing a handle doesn't make the weapon his.
    for (CWeapon* const weapon : {&own, &other}) {
        weapon->m_nReloadClip = 3;
        player->OnAmmoReloadCanceled({.m_nWeaponHandle = weapon->m_nHandle});
    }
    EXPECT_EQ(own.m_nClip, 3);
    EXPECT_EQ(other.m_nClip, 30);
}

TEST_F(WeaponState, LosesNoRoundsWhenItIsDroppedDuringAReload) {
    CWeapon& rifle = Hold(kRifle);
    Give(*player, kPistol, kTargetSlotSecondary);
    rifle.m_nReserve = 40;
    // The reload counts from its start: the clip is at 30 at once, while the client still has 10.
    // Dropping the weapon with a clip of 10 has to undo that, back to 10 and 40. The cancellation
    // that comes late must not move rounds a second time.
    player->OnAmmoReload({});
    ASSERT_EQ(rifle.m_nClip, 30);
    player->OnReqDropWeapon({.m_nSlot = kTargetSlotPrimary, .m_nClip = 10});
    player->OnAmmoReloadCanceled({.m_nWeaponHandle = rifle.m_nHandle});
    ASSERT_TRUE(rifle.m_bDropped);
    EXPECT_EQ(rifle.m_nClip, 10);
    EXPECT_EQ(rifle.m_nReserve, 40);
}

TEST_F(WeaponState, RequestedWeaponsDontPileUp) {
    // Each request replaces the rifle of the one before, which has to be released. Otherwise the
    // weapon table would grow by one with every round.
    for (int i = 0; i < 10; ++i) {
        player->OnSetWeaponSlot({.m_nSlot = 0, .m_nWeaponId = kRifle});
        player->SetCurrentWeapon(kTargetSlotPrimary, {});
    }
    EXPECT_LE(GetWeaponTableSize(), 2);
    ASSERT_TRUE(player->m_pWeapon);
    EXPECT_EQ(player->m_pWeapon->m_nClip, 30);

    // Here the replaced weapon is the one in the hand, and no SetCurrentWeapon follows. m_pWeapon
    // must already point to the new weapon, not to the released one.
    player->OnSetWeaponSlot({.m_nSlot = 0, .m_nWeaponId = kMachineGun});
    ASSERT_TRUE(player->m_pWeapon);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kMachineGun) << "it takes the released one's place in the hand";
    EXPECT_EQ(player->m_pWeapon->m_nHandle, player->GetWeaponSlotItem(kTargetSlotPrimary));
    player->OnSetWeaponSlot({.m_nSlot = 200, .m_nWeaponId = kRifle});
    player->m_bAlive = false;
    player->OnSetWeaponSlot({.m_nSlot = 0, .m_nWeaponId = kRifle});
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kMachineGun) << "the dead get none";
}

TEST_F(WeaponState, MovesFromTheAcknowledgedRespawnOn) {
    player->OnRespawnAck({});
    EXPECT_FALSE(player->m_bRespawnAck) << "he was told of none";
    ExpectRespawnAck(*player);
    // The first acknowledgement ends the waiting. The repeated one must not start the player off
    // again, so only one velocity message goes out.
    player->OnRespawnAck({.m_vPosition = {1, 2, 3}});
    player->OnRespawnAck({.m_vPosition = {1, 2, 3}});
    EXPECT_TRUE(player->m_bRespawnAck && player->m_bTransformAllowed);
    EXPECT_EQ(CountHeard(*player, MSG_SC_VELOCITY), 1u);
}

TEST_F(WeaponState, GoesOnWithTheWeaponsOfTheOldMatch) {
    // The player is in slot 0 and his record in slot 5, so it has to be found by the user number
    // and not by the position.
    ResumeRecord& record = GetRoomExtInfo()->tSlot[5];
    record = {.bInUse = true, .nUserNumber = player->m_nUsn, .nHealth = 90};
    record.tWeapon[0] = {.nId = kRifle, .nClip = 10, .nReserve = 20};
    // The old match knows nothing of a pistol, but the user has one in a bag. That is enough for
    // the report to bring it, with a full 8 and 16 as it tells no ammunition.
    GetUserInfoSlot(player->tCharacterIndex)->tBag[2].anWeapon[1] = kPistol;
    GAMEPROTO_CS_CLIENT_RESUME_INFO report{.m_nHealth = 80, .m_nWeaponSlot = 1};
    report.m_Weapons[0] = {.m_nWeaponId = kRifle, .m_bHasAmmo = true, .m_nClip = 7, .m_nReserve = 20};
    report.m_Weapons[1] = {.m_nWeaponId = kPistol};
    report.m_Weapons[2] = {.m_nWeaponId = kPistol};  // it has another slot
    record.tWeapon[kTargetSlotThrowable2] = {.nId = kGrenade, .nClip = 1};
    report.m_Weapons[kTargetSlotThrowable2] = {.m_nWeaponId = kGrenade};
    record.tWeapon[kTargetSlotBomb].nId = kRifle;

    player->OnClientResumeInfo(report);
    EXPECT_EQ(record.nHealth, 90) << "who is alive has come back already";
    player->m_bAlive = false;
    player->OnClientResumeInfo(report);
    EXPECT_EQ(record.nHealth, 80);
    EXPECT_FALSE(record.bDead);
    EXPECT_EQ(record.nWeaponSlot, 1);
    EXPECT_EQ(record.tWeapon[0].nClip, 7);
    EXPECT_EQ(record.tWeapon[1].nClip, 8);
    EXPECT_EQ(record.tWeapon[1].nReserve, 16);
    EXPECT_EQ(record.tWeapon[2].nId, kNoWeapon);
    EXPECT_EQ(record.tWeapon[kTargetSlotThrowable2].nId, kGrenade);
    EXPECT_EQ(record.tWeapon[kTargetSlotThrowable2].nClip, 1) << "he has thrown the other one";
    EXPECT_EQ(record.tWeapon[kTargetSlotBomb].nId, kRifle) << "the client has no say in who carries the bomb";

    // Health may fall but not rise: after 80 a report of 255 changes nothing. The machine gun is
    // neither in the record nor in a bag, and the 5000 rounds are cut to the 8 + 16 that the
    // pistol can have.
    report.m_nHealth = 255;
    report.m_Weapons[0] = {.m_nWeaponId = kMachineGun};
    report.m_Weapons[1] = {.m_nWeaponId = kPistol, .m_bHasAmmo = true, .m_nClip = 5000, .m_nReserve = 5000};
    player->OnClientResumeInfo(report);
    EXPECT_EQ(record.nHealth, 80);
    EXPECT_EQ(record.tWeapon[0].nId, kNoWeapon) << "he never had it";
    EXPECT_EQ(record.tWeapon[1].nClip + record.tWeapon[1].nReserve, 8 + 16);
    record.bDead = true;
    player->OnClientResumeInfo(report);
    EXPECT_TRUE(record.bDead);
    // The record lies in the room's data, so it is emptied for whoever uses that slot next.
    record = {};
}

TEST_F(WeaponState, TellsWhereTheBombIs) {
    // The query is answered before anything is planted too, with site -1 and no planted bomb.
    player->OnBombQuery({});
    ASSERT_TRUE(g_pExplosive);
    g_pExplosive->m_nState = BombState::Planted;
    g_pExplosive->m_nSite = 1;
    player->OnBombQuery({});
    const auto answers = Heard<GAMEPROTO_SC_SENDC4OBJECT>(*player, MSG_SC_SENDC4OBJECT);
    ASSERT_EQ(answers.size(), 2u);
    EXPECT_FALSE(answers[0].m_bPlanted);
    EXPECT_EQ(answers[0].m_nSite, -1);
    EXPECT_TRUE(answers[1].m_bPlanted);
    EXPECT_EQ(answers[1].m_hBomb, g_pExplosive->m_hObject);
}

TEST_F(WeaponState, LeavesTheCharactersOfOthersAlone) {
    std::int32_t& character = GetUserInfoSlot(8)->tCharItemInfoIndex;
    // The player sits in slot 0, yet his request sets the character of slot 8 as long as nobody
    // has it. Once bInUse is set only the user of slot 8 can change it, which the last request
    // shows with 1.
    player->OnSetCharacter({.m_nCharacterItem = 2});
    EXPECT_EQ(character, 2);
    GetUserInfoSlot(8)->bInUse = true;
    player->OnSetCharacter({.m_nCharacterItem = 3});
    EXPECT_EQ(character, 2) << "somebody has the slot, though he hasn't come in yet";
    AddPlayer(8, 1).OnSetCharacter({.m_nCharacterItem = 1});
    EXPECT_EQ(character, 1);
}

TEST_F(WeaponState, DefusesThePlantedBomb) {
    ASSERT_TRUE(g_pExplosive);
    g_pExplosive->m_nState = BombState::Planted;
    g_pExplosive->m_vPosition = {5000, 0, 0};
    player->OnDefuseStart({.m_fDefuseTime = 10});
    EXPECT_EQ(CountHeard(*player, MSG_SC_START_DEFUSE_C4), 0u) << "too far away";

    // The bomb is moved to the position that the player last reported, so the distance is no
    // longer a reason to refuse him.
    g_pExplosive->m_vPosition = player->m_vReportedPos;
    player->OnDefuseStart({.m_fDefuseTime = 10});
    EXPECT_EQ(CountHeard(*player, MSG_SC_ACK_CANDEFUSEC4), 1u);
    const auto starts = Heard<GAMEPROTO_SC_START_DEFUSE_C4>(*player, MSG_SC_START_DEFUSE_C4);
    ASSERT_EQ(starts.size(), 1u);
    EXPECT_EQ(starts[0].m_fTime, 10);
    EXPECT_TRUE(g_pExplosive->IsBeingDefusedBy(player->m_nUsn));
    player->OnDefuseSuccess({});
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Defused);
}
