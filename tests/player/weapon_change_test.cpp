/*
 * Puts a player's requests to change, link, charge, force and roll weapons to the server code, and
 * compares the weapon in the hand, the slots and the messages that went out with what is expected.
 * WeaponChange builds a small weapon table from property strings and puts a rifle, a pistol and a
 * knife into slots 0 to 2, with the rifle in the hand and the messages of the setup forgotten. The
 * tests start from there, mostly by calling a handler directly. Shared weapon and character
 * records that a test edits are put back.
 */
#include "data/nano_character_bute.h"
#include "player/client_talk.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "protocol/player.h"
#include "tests/player/weapons_fixture.h"

#include <set>

namespace {

// An id is the position of a property string in the constructor's list, counted from the empty
// string at 0. Positions 5 and 12 have no name here; 12 is the grenade's linked weapon. A string
// inserted in the middle would shift the ids after it, also those written inside other strings.
constexpr std::uint16_t kRifle = 1, kPistol = 2, kKnife = 3, kGrenade = 4;
constexpr std::uint16_t kScopedRifle = 6, kCharged = 7, kDice = 8, kFists = 9, kClaws = 10, kForced = 11;

struct WeaponChange : WeaponsFixture {
    // The strings refer to each other by id. The rifle links to 6, whose own link leads back to 1;
    // charged it gives 7, and a forced change with value 1 gives 11. The dice can become 9 or 10,
    // with 50 for each.
    WeaponChange()
        : WeaponsFixture(
              {"",
               "(AmmoPerMagazine 30) (MaxAmmo 90) (LinkWeaponIndex 6 1 -1 6 0) (WhenFullChargingLinkWeapon 7) "
               "(LinkWeaponModeCheck1 1 11)",
               "(TargetSlot 1) (AmmoPerMagazine 10) (MaxAmmo 20)",
               "(TargetSlot 2) (WeaponClass 7) (AmmoPerMagazine 1) (VVIPBuffFlag 53) "
               "(LinkWeaponModeCheck1 2 9)",
               "(TargetSlot 3) (WeaponClass 6) (SubType 1) (AmmoPerMagazine 1) (MaxAmmo 4) "
               "(LinkWeaponIndex 12 4 -1 0 0)",
               "(TargetSlot 4) (WeaponClass 6) (SubType 3) (AmmoPerMagazine 1) (MaxAmmo 1)",
               "(AmmoPerMagazine 20) (MaxAmmo 90) (LinkWeaponIndex 1 1 -1 7 0)", "(AmmoPerMagazine 5) (MaxAmmo 5)",
               "(TargetSlot 2) (WeaponClass 7) (AmmoPerMagazine 1) (VVIPBuffFlag 52) "
               "(RandomSelectWeaponIndex1 9 50) (RandomSelectWeaponIndex2 10 50)",
               "(TargetSlot 2) (WeaponClass 7) (AmmoPerMagazine 1)",
               "(TargetSlot 2) (WeaponClass 7) (AmmoPerMagazine 1)", "(AmmoPerMagazine 50) (MaxAmmo 50)",
               "(TargetSlot 3) (WeaponClass 6) (AmmoPerMagazine 2) (MaxAmmo 9) (ShotMinusAmmo 2) "
               "(LinkWeaponIndex 4 4 -1 0 0)"}) {}
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
        rifle = &Give(*player, kRifle, 0);
        pistol = &Give(*player, kPistol, 1);
        knife = &Give(*player, kKnife, 2);
        player->SetCurrentWeapon(kTargetSlotPrimary, {});
        ForgetMessages();
    }
    void Change(GAMEPROTO_CS_REQ_CHANGEWEAPON request) { player->OnReqChangeWeapon(request); }
    void Link(std::uint8_t slot, int weaponId) { player->OnReqLinkWeapon({.m_nSlot = slot, .m_nWeaponId = weaponId}); }

    CPlayerObj* player = nullptr;
    CWeapon *rifle = nullptr, *pistol = nullptr, *knife = nullptr;
};

TEST_F(WeaponChange, FollowsTheClient) {
    Change({.m_nSlot = 1, .m_nClip = 12, .m_nOldSlot = 0, .m_nWeaponHandle = rifle->m_nHandle});
    EXPECT_EQ(player->m_pWeapon, pistol);
    EXPECT_EQ(rifle->m_nClip, 12) << "what the client has shot";
    EXPECT_EQ(GetReport(*player).m_nSlot, 1);
    EXPECT_EQ(CountHeard(*player, MSG_SC_GET_MYWEAPON), 1u);

    Change({.m_nSlot = 0, .m_nClip = 99, .m_nOldSlot = 1, .m_nWeaponHandle = pistol->m_nHandle});
    EXPECT_EQ(pistol->m_nClip, 10) << "never more";
    // The rifle is in the hand by now, but the handle is the pistol's. A clip of 1 reported for
    // the wrong weapon must not overwrite the rifle's 12.
    Change({.m_nSlot = 1, .m_nClip = 1, .m_nOldSlot = 0, .m_nWeaponHandle = pistol->m_nHandle});
    EXPECT_EQ(rifle->m_nClip, 12) << "another weapon";

    CWeapon& grenade = Give(*player, kGrenade, 3);
    grenade.m_nClip = grenade.m_nReserve = 0;
    ForgetMessages();
    // Slot 3 has a grenade with nothing left in clip or reserve, slot 7 is empty and 200 is no
    // slot at all. The pistol stays in the hand, and each request is answered with a report of the
    // slots.
    for (const std::uint8_t slot : {3, 7, 200}) Change({.m_nSlot = slot});
    EXPECT_EQ(player->m_pWeapon, pistol);
    EXPECT_EQ(CountHeard(*player, MSG_SC_SET_WEAPONSLOT), 3u) << "the client is set right";
}

TEST_F(WeaponChange, IsRefusedWithoutAWord) {
    const struct {
        const char* what;
        std::function<void()> prepare;
    } cases[] = {{"a lent weapon", [&] { player->m_bLentWeapon = true; }},
                 {"in the tornado", [&] { player->m_bHeldByTornado = true; }},
                 {"on a rope", [&] { player->m_bOnRappel = true; }},
                 {"a special weapon", [&] { player->m_nSpecialWeapon = rifle->m_nHandle; }},
                 {"a grenade in a ghost match", [&] { GetRoomInfo()->nGameType = kGameTypeGhostElimination; }}};
    Give(*player, kGrenade, 3);
    for (const auto& test : cases) {
        test.prepare();
        Change({.m_nSlot = 3});
        EXPECT_TRUE(player->m_pWeapon == rifle && engine.sent.messages.empty()) << test.what;
        // Each case has to start without the obstacle of the one before. The game type isn't set
        // back, so the ghost match must stay last: earlier in the list it would refuse the grenade
        // for the cases after it too.
        player->m_bLentWeapon = player->m_bHeldByTornado = player->m_bOnRappel = false;
        player->m_nSpecialWeapon = kNoWeapon;
    }
}

TEST_F(WeaponChange, TakesTheRoundsToTheLinkedWeapon) {
    CWeapon& scoped = *rifle->GetLinkWeapon();
    player->m_nBag = 3;
    rifle->m_nClip = 25;
    rifle->m_nReserve = 40;
    // A link request has to name the weapon that is in the slot now. Slot 1 has the pistol and not
    // the rifle, slot 0 has the rifle and not the pistol, and -1 is no weapon.
    for (const auto& [slot, weaponId] : {std::pair{1, int{kRifle}}, {0, int{kPistol}}, {0, -1}}) {
        Link(static_cast<std::uint8_t>(slot), weaponId);
        EXPECT_EQ(player->m_pWeapon, rifle);
    }
    EXPECT_TRUE(engine.sent.messages.empty());

    Link(0, kRifle);
    EXPECT_EQ(player->m_pWeapon, &scoped);
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotPrimary), scoped.m_nHandle);
    EXPECT_EQ(player->m_BagCache[3][0].m_nWeapon, scoped.m_nHandle);
    // All 25 + 40 = 65 rounds move over: the linked weapon's magazine takes 20 and the other 45 go
    // into its reserve.
    EXPECT_EQ(scoped.m_nClip, 20);
    EXPECT_EQ(scoped.m_nReserve, 45);
    EXPECT_EQ(GetReport(*player).m_nValue, 3u);
    EXPECT_EQ(Heard<GAMEPROTO_SC_JUMA_WEAPONCHANGE>(*player, MSG_SC_JUMA_CHANGEWEAPON).at(0).m_nWeaponId, kScopedRifle);

    Link(0, kScopedRifle);
    EXPECT_EQ(player->m_pWeapon, rifle);
    EXPECT_EQ(rifle->m_nClip + rifle->m_nReserve, 65);
}

TEST_F(WeaponChange, IsNotAskedForInAnotherLife) {
    // Sends a request the way a client's message comes, packed and with the next sequence number.
    // That number is one byte, so the cast lets 0 follow 255.
    const auto ask = [&](MessageNumber number, auto request) {
        request.m_nSequence = static_cast<std::uint8_t>(player->m_nLastSequence + 1);
        player->OnMessage(player->m_hObject, Pack(number, request));
    };
    const GAMEPROTO_CS_REQ_LINKWEAPON link{.m_nSlot = 0, .m_nWeaponId = kRifle};
    // From here to TakeRespawnAck the server waits for the player to acknowledge a respawn, and
    // none of the four requests may take the rifle from his hand.
    ExpectRespawnAck(*player);
    ask(MSG_CS_REQ_CHANGEWEAPON, GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = kTargetSlotSecondary});
    ask(MSG_CS_REQ_LINKWEAPON, link);
    ask(MSG_CS_REQ_FORCECHANGEWEAPON,
        GAMEPROTO_CS_REQ_FORCECHANGEWEAPON{.m_nForceValue = 1, .m_nSlot = kTargetSlotPrimary});
    GAMEPROTO_CS_REQ_SUBLINKWEAPON charged;
    charged.m_nSlot = charged.m_nOldSlot = 0;
    ask(MSG_CS_REQ_SUBLINKCHANGEWEAPON, charged);
    EXPECT_EQ(player->m_pWeapon, rifle);
    for (const int answer : {MSG_SC_ACK_LINKWEAPON, MSG_SC_ACK_FORCECHANGEWEAPON, MSG_SC_ACK_SUBLINKCHANGEWEAPON})
        EXPECT_EQ(CountHeard(*player, static_cast<std::uint32_t>(answer)), 1u) << "the client waits for it";
    TakeRespawnAck(*player);
    // The same link request succeeds after the acknowledgement, so it was the waiting that held it
    // back and nothing in the request itself.
    ask(MSG_CS_REQ_LINKWEAPON, link);
    EXPECT_NE(player->m_pWeapon, rifle);
}

TEST_F(WeaponChange, PutsWholeThrowsIntoALinkedGrenade) {
    CWeapon& grenade = Give(*player, kGrenade, 3);
    CWeapon& twin = *grenade.GetLinkWeapon();
    // The linked grenade spends two rounds a throw and has a magazine of 2. With 1 + 0 rounds
    // there isn't one throw, so nothing changes. 1 + 1 fills the clip and leaves 0 in reserve, 1 +
    // 2 leaves 1 and 1 + 4 leaves 3.
    const struct {
        int clip, reserve;
        bool changes;
        int twinClip, twinReserve;
    } cases[] = {{1, 0, false, 0, 0}, {1, 1, true, 2, 0}, {1, 2, true, 2, 1}, {1, 4, true, 2, 3}};
    for (const auto& test : cases) {
        // The case before may have left the linked grenade in the slot, so the first one is put
        // back and selected again.
        player->SetWeaponSlotItem(kTargetSlotThrowable1, grenade.m_nHandle);
        player->SetCurrentWeapon(kTargetSlotThrowable1, {});
        grenade.m_nClip = static_cast<std::int16_t>(test.clip);
        grenade.m_nReserve = static_cast<std::int16_t>(test.reserve);
        Link(3, kGrenade);
        EXPECT_EQ(player->m_pWeapon == &twin, test.changes) << test.reserve;
        if (!test.changes) continue;
        EXPECT_EQ(twin.m_nClip, test.twinClip) << test.reserve;
        EXPECT_EQ(twin.m_nReserve, test.twinReserve) << test.reserve;
    }
}

/// The client names slots that aren't there, and before the first bag there is none to remember anything.
TEST_F(WeaponChange, StaysWithinThePlayer) {
    const auto charge = [&](std::uint8_t place, std::uint8_t slot) {
        GAMEPROTO_CS_REQ_SUBLINKWEAPON request;
        request.m_nSlot = slot;
        request.m_nOldSlot = place;
        player->OnReqSubLinkChangeWeapon(request);
    };
    const auto force = [&](std::uint8_t slot, int value) {
        player->OnReqForceChangeWeapon({.m_nForceValue = value, .m_nSlot = slot});
    };
    GetRoomInfo()->nGameType = kGameTypeAI;
    const auto getSlots = [&] {
        const auto& places = player->m_anWeaponSlot[0];
        return std::vector<std::uint16_t>(places.begin(), places.end());
    };
    const auto slots = getSlots();
    charge(8, 0);
    charge(0, 8);
    force(8, 1);
    force(255, 1);
    force(0, -1);
    EXPECT_EQ(getSlots(), slots);
    EXPECT_EQ(player->m_pWeapon, rifle);

    // The rifle is in the hand, so its charged weapon 7 goes into slot 1 with a full clip of 5.
    // The pistol that was there is in no slot any more and is released.
    charge(1, 1);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kCharged);
    EXPECT_EQ(player->m_pWeapon->m_nClip, 5);
    EXPECT_FALSE(GetHeldWeapon(pistol->m_nHandle)) << "nobody would ever give it back";

    player->SetCurrentWeapon(kTargetSlotPrimary, {});
    force(0, 1);
    EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kForced);
    EXPECT_EQ(player->m_pWeapon->m_nClip, 50);
    EXPECT_TRUE(GetHeldWeapon(player->GetWeaponSlotItem(kTargetSlotPrimary)));
    EXPECT_TRUE(GetHeldWeapon(rifle->m_nHandle)) << "a part of it is in slot 1";
    // With slot 1 emptied nothing made from the rifle is left in a slot, and only now is it
    // released.
    player->SetWeaponSlotItem(kTargetSlotSecondary, kNoWeapon);
    EXPECT_FALSE(GetHeldWeapon(rifle->m_nHandle));
}

TEST_F(WeaponChange, BringsTheLinkThatWaitsInTheSlot) {
    const std::uint16_t fists = knife->GetFlagLinkedWeapon(53)->m_nHandle;
    player->m_nBag = 0;
    player->m_BagCache[0][2].m_nWeapon = knife->m_nHandle;
    // The flag waits until the melee slot is taken into the hand. SetCurrentWeapon then puts the
    // linked weapon in the knife's place and clears the flag.
    player->m_bLinkSlot2 = true;
    player->SetCurrentWeapon(kTargetSlotMelee, {});
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotMelee), fists);
    EXPECT_TRUE(GetHeldWeapon(fists));
    EXPECT_FALSE(GetHeldWeapon(knife->m_nHandle));
    EXPECT_EQ(player->m_BagCache[0][2].m_nWeapon, fists) << "the old one may be somebody else's soon";
    EXPECT_FALSE(player->m_bLinkSlot2);
}

TEST_F(WeaponChange, RollsAnotherMeleeWeapon) {
    GetUserInfoSlot(0)->tBag[0].anWeapon[2] = kDice;
    player->BuildItemEffectList();
    const std::uint16_t dice = Give(*player, kDice, 2).m_nHandle;
    player->PrepareSlotWeaponCharge();
    ASSERT_TRUE(player->m_bRandomSlot2);
    player->SwitchWeaponSlot(kTargetSlotMelee, {});
    EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotMelee), dice) << "not when it comes into the hand";

    std::set<std::uint16_t> rolled;
    // A roll doesn't give the weapon that is there already. With two candidates they alternate
    // after the first roll, so twenty rounds are sure to bring both and don't depend on luck.
    for (int i = 0; i < 20; ++i) {
        const std::uint16_t before = player->GetWeaponSlotItem(kTargetSlotMelee);
        player->SwitchWeaponSlot(kTargetSlotMelee, {});
        const std::uint16_t now = player->GetWeaponSlotItem(kTargetSlotMelee);
        ASSERT_TRUE(GetHeldWeapon(now));
        EXPECT_TRUE(player->m_bRandomPicked && now != before);
        rolled.insert(GetWeapon(now)->m_nWeaponId);
    }
    EXPECT_EQ(rolled, (std::set<std::uint16_t>{kFists, kClaws}));
    EXPECT_FALSE(GetHeldWeapon(dice));
    player->SetCurrentWeapon(kTargetSlotMelee, {});
    EXPECT_TRUE(player->m_bRandomWeapon);

    const std::uint16_t lost = player->GetWeaponSlotItem(kTargetSlotMelee);
    const std::uint16_t weaponId = GetWeapon(lost)->m_nWeaponId;
    // The rolled weapon is released, and the next one created, for index 8, gets the same handle.
    // A roll that relied on a remembered handle would put another player's weapon into this slot.
    ReleaseWeaponWithLinked(lost);
    ASSERT_EQ(CreateWeapon(weaponId, 8), lost);
    player->SetWeaponSlotItem(kTargetSlotMelee, kNoWeapon);
    for (int i = 0; i < 20; ++i) {
        player->SwitchWeaponSlot(kTargetSlotMelee, {});
        EXPECT_NE(player->GetWeaponSlotItem(kTargetSlotMelee), lost) << "another player has it now";
    }
}

TEST_F(WeaponChange, RollsNothingForWhoMayNotChange) {
    GetUserInfoSlot(0)->tBag[0].anWeapon[2] = kDice;
    player->BuildItemEffectList();
    Give(*player, kDice, 2);
    player->PrepareSlotWeaponCharge();
    player->SwitchWeaponSlot(kTargetSlotMelee, {});
    const auto rolls = [&] {
        const std::uint16_t before = player->GetWeaponSlotItem(kTargetSlotMelee);
        player->OnSetRandomKnife({.m_nSlot = 2, .m_nOldSlot = 2});
        return player->GetWeaponSlotItem(kTargetSlotMelee) != before;
    };
    // The first roll proves that the setup can roll at all, so the refusal below is due to
    // m_bImmortal alone.
    EXPECT_TRUE(rolls());
    player->m_bImmortal = true;
    EXPECT_FALSE(rolls());
}

TEST_F(WeaponChange, TellsHowFarAChargeShotIs) {
    auto& record = const_cast<WeaponBute&>(*pistol->m_pRecord);
    const WeaponBute original = record;
    record.GunAttributes[kRightClickFlags] = WeaponFlag::ChargeShot;
    record.RespawnChargingTime = 4;
    record.ChargingTime = 9;
    player->m_bHasChargeWeapons = true;
    player->m_ChargeRecords[kPistol] = {
        .m_nChargeWeapon = WeaponPlace(rifle->m_nHandle), .m_fTime = 2, .m_bCharged = true, .m_bPending = false};
    player->SetCurrentWeapon(kTargetSlotSecondary, {});
    EXPECT_EQ(player->m_nChargeWeapon, rifle->m_nHandle);
    EXPECT_FALSE(player->m_ChargeRecords[kPistol].m_bCharged);
    ForgetMessages();
    player->AnnounceChargeState();
    // The first announcement sends the record's 4 and the stored time of 2. A pending charge with
    // a time of -0.5 sends 0.5 in the first place and the record's full 9 in the second.
    player->m_ChargeRecords[kPistol].m_bPending = true;
    player->m_ChargeRecords[kPistol].m_fTime = -0.5f;
    player->AnnounceChargeState();
    // The record belongs to the shared weapon table. It goes back before the ASSERT, because a
    // failing ASSERT leaves the test and would skip this line.
    record = original;
    const auto heard = Heard<GAMEPROTO_SC_ACK_FIRE_CHARGE_SHOT>(*player, MSG_SC_ACK_FIRE_CHARGE_SHOT);
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(std::pair(heard[0].m_fRespawnChargingTime, heard[0].m_fChargingTime), std::pair(4.0f, 2.0f));
    EXPECT_EQ(std::pair(heard[1].m_fRespawnChargingTime, heard[1].m_fChargingTime), std::pair(0.5f, 9.0f));
    EXPECT_TRUE(player->m_bChargeReady);
    EXPECT_EQ(player->m_fChargeTime, 3.0f);
}

TEST_F(WeaponChange, OfAMutantKeepsHisClaws) {
    auto& mutant = const_cast<NanoCharacterBute&>(*GetNanoCharacterBute(player->m_nNanoCharacterId));
    const std::uint16_t original = std::exchange(mutant.NanoSkillWeaponIndex, kGrenade);
    const auto ask = [&](std::uint8_t slot, int nanoId) {
        MessageWriter message;
        message.WriteBits(slot, 8);
        message.WriteBits(0, 8);
        message.WriteBits(static_cast<std::uint32_t>(nanoId), 8);
        EXPECT_TRUE(player->OnNano3ChangeWeapon(message));
    };
    ask(1, player->m_nNanoCharacterId);
    ask(0, player->m_nNanoCharacterId + 1);
    ask(0, player->m_nNanoCharacterId);
    EXPECT_TRUE(engine.sent.messages.empty()) << "he is human";
    player->m_bNano = true;
    // The second round finds the melee slot already empty. It must not write that over the knife,
    // which is kept as the spare melee weapon.
    for (int i = 0; i < 2; ++i) {
        ask(0, player->m_nNanoCharacterId);
        EXPECT_EQ(player->m_pWeapon->m_nWeaponId, kGrenade);
        EXPECT_EQ(player->m_nCurrentWeaponSlot, kTargetSlotThrowable1);
        EXPECT_EQ(player->GetWeaponSlotItem(kTargetSlotMelee), kNoWeapon);
        EXPECT_EQ(player->m_anSpareWeapon[kSpareMeleeWeapon], knife->m_nHandle);
    }
    mutant.NanoSkillWeaponIndex = original;
}

TEST_F(WeaponChange, FollowsAChangeOfMotion) {
    player->m_nVVIPWeapon = pistol->m_nHandle;
    const GAMEPROTO_CS_MOTION_CHANGE_NOTIFY toAlternate{.m_bAlternate = true, .m_nMotion = 77};
    player->OnMotionChangeNotify(toAlternate);
    EXPECT_TRUE(engine.sent.messages.empty()) << "only some character types can";
    SetCharacterAbility(*player, 62);
    // Motion 5 is passed on but shows no other weapon. Motion 77 then shows the pistol from
    // m_nVVIPWeapon, and the notice without m_bAlternate shows the rifle again, which makes three
    // notices and two weapons.
    player->OnMotionChangeNotify({.m_bAlternate = true, .m_nMotion = 5});
    EXPECT_EQ(CountHeard(*player, MSG_SC_SETCURWEAPON), 0u);
    player->OnMotionChangeNotify(toAlternate);
    player->OnMotionChangeNotify({.m_nMotion = 5});
    EXPECT_EQ(CountHeard(*player, MSG_SC_MOTION_CHANGE_NOTIFY), 3u);
    const auto shown = Heard<GAMEPROTO_SC_SETCURWEAPON>(*player, MSG_SC_SETCURWEAPON);
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(shown[0].m_nWeaponId, kPistol);
    EXPECT_EQ(shown[1].m_nWeaponId, kRifle);
}

}  // namespace
