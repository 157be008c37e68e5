/*
 * Sends throws, launches and damage claims to a player's handlers and checks what is broadcast and
 * how much health the victim loses. A throw that is accepted goes out with a create time and is
 * remembered as a launch. A later damage claim has to name that time, and it uses the launch up.
 * So the tests read the time from the broadcast, or note a launch themselves when the throw
 * doesn't matter. Messages pile up until they are forgotten, which lets a test prove that a second
 * throw was silent by still finding just one.
 */
#include "character/damage_types.h"
#include "protocol/throwing.h"

#include "character/lookups.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "tests/player/combat_fixture.h"

#include <limits>

namespace {

// Comparisons with this are false, so a check of the form "farther than the limit" would let it
// through.
constexpr float kNotANumber = std::numeric_limits<float>::quiet_NaN();

struct Throws : CombatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        thrower = &AddPlayer(0, 0);
        victim = &AddPlayer(1, 1);
        ForgetMessages();
    }
    // The handler returns true for a refused throw as well, so this proves only that the request
    // was taken. Whether anything flew has to be read from the messages.
    void Throw(std::uint16_t weaponId, const LTVector& from = {}, const LTVector& velocity = {0, 0, 900}) {
        EXPECT_TRUE(
            Request(*thrower, &CPlayerObj::OnMsgThrowGrenade,
                    GAMEPROTO_CS_THROWGRENADE{.m_vPosition = from, .m_vVelocity = velocity, .m_nWeaponId = weaponId},
                    kCheckSequence | kOwnNumbers));
    }
    /// In an axe room.
    void ArmWithAxe() {
        // The axe does 50, and node 4 doubles it. With the tenth that is added on top, the most
        // that a claim can get is 55 at node 2 and 110 at node 4.
        GetRoomInfo()->nThrowAxe = 1;
        WeaponBute& axe = Change(kKnife);
        axe.SubType = kThrowingAxe;
        axe.AmmoDamage = 50;
        axe.DamageRatioPerNode[2] = 1;
        axe.DamageRatioPerNode[4] = 2;
        Arm(*thrower, kKnife);
    }

    Fighter* thrower = nullptr;
    Fighter* victim = nullptr;
};

}  // namespace

TEST_F(Throws, BeginAtTheThrower) {
    GetRoomInfo()->nGameType = kGameTypeTutorial;  // they are free there
    Arm(*thrower, kGrenade);
    // The thrower stands at the origin. A claim 560 units away is shown as it is; at 560.5, or
    // with a coordinate that is no number, the throw still happens but begins at his own position.
    const std::pair<LTVector, LTVector> cases[] = {
        {{560, 0, 0}, {560, 0, 0}}, {{560.5f, 0, 0}, {0, 0, 0}}, {{0, kNotANumber, 0}, {0, 0, 0}}};
    for (const auto& [claimed, shown] : cases) {
        ForgetMessages();
        Throw(kGrenade, claimed);
        EXPECT_EQ(HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE).m_vPosition, shown);
    }
    ForgetMessages();
    // Unlike a bad position, a bad velocity can't be replaced, so the throw is dropped.
    Throw(kGrenade, {}, {kNotANumber, 0, 0});
    Throw(kRifle);
    EXPECT_TRUE(Heard({}, MSG_SC_THROWGRENADE).empty()) << "no velocity; not in hand";
}

TEST_F(Throws, TakeGrenadesAway) {
    CWeapon& grenade = Arm(*thrower, kGrenade, true);
    grenade.m_nClip = 1;
    // The slot is filled by hand, so that the test can see it emptied when the last grenade
    // leaves.
    thrower->m_nCurrentWeaponSlot = kTargetSlotThrowable1;
    thrower->SetWeaponSlotItem(kTargetSlotThrowable1, grenade.m_nHandle);
    g_pRoundMgr->m_fRoundPlayTime = 12.5f;
    Throw(kGrenade);
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE).m_fRoundTime, 12.5f);
    EXPECT_EQ(thrower->GetWeaponSlotItem(kTargetSlotThrowable1), kNoWeapon) << "it was the last one";
    // Nothing is left to throw, so the check below still finds the one message of the first throw.
    Throw(kGrenade);
    HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE);
}

TEST_F(Throws, OfAxesMayHurtOnce) {
    ArmWithAxe();
    Throw(kKnife);
    const std::uint32_t time = HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE).m_nCreateTime;

    // A claim that would be accepted as it stands. Each case below changes one field of a copy, so
    // a refusal can have no other cause.
    const GAMEPROTO_CS_THROWING_DAMAGE claim{.m_nAttacker = 0,
                                             .m_nDamage = 30,
                                             .m_hTarget = victim->m_hObject,
                                             .m_nDamageType = kDamageShot,
                                             .m_nWeaponId = kKnife,
                                             .m_vHitPoint = {500, 0, 0},
                                             .m_nCreateTime = time,
                                             .m_nHitPart = 4};
    struct Case {
        const char* what;
        std::function<void(GAMEPROTO_CS_THROWING_DAMAGE&)> change;
    };
    const Case refused[] = {
        {"another throw", [](auto& hit) { ++hit.m_nCreateTime; }},
        {"in another player's name", [](auto& hit) { hit.m_nAttacker = 1; }},
        {"too far away", [](auto& hit) { hit.m_vHitPoint.z = 500.5f; }},
        {"nowhere", [](auto& hit) { hit.m_vHitPoint.z = kNotANumber; }},
        {"no damage", [](auto& hit) { hit.m_nDamage = -5; }},
        {"an unknown weapon", [](auto& hit) { hit.m_nWeaponId = 9999; }},
    };
    for (const Case& test : refused) {
        GAMEPROTO_CS_THROWING_DAMAGE hit = claim;
        test.change(hit);
        thrower->OnThrowingDamage(hit);
        EXPECT_EQ(victim->m_nHealth, 100) << test.what;
    }

    // Refusals don't use up the launch: the same claim is turned down here and for being late, and
    // is still accepted afterwards.
    g_pRoundMgr->m_bTeamChange = true;
    thrower->OnThrowingDamage(claim);
    EXPECT_EQ(victim->m_nHealth, 100) << "the sides change";
    g_pRoundMgr->m_bTeamChange = false;
    // A launch may hurt for 10000 milliseconds, the last one included.
    engine.SetMilliseconds(time + 10001);
    thrower->OnThrowingDamage(claim);
    EXPECT_EQ(victim->m_nHealth, 100) << "too late";
    engine.SetMilliseconds(time + 10000);

    thrower->OnThrowingDamage(claim);
    // The claim of 30 is below the 110 that the axe could do at node 4, so it is taken as it is:
    // 100 - 30 = 70.
    EXPECT_EQ(victim->m_nHealth, 70);
    EXPECT_TRUE(Heard({}, MSG_SC_DAMAGE).empty()) << "all clients have seen the axe";
    ASSERT_EQ(thrower->m_Reports.size(), 1u);
    EXPECT_EQ(thrower->m_Reports[0].m_nHitNode, 30u) << "his statistics show the reported damage there";
    thrower->OnThrowingDamage(claim);
    EXPECT_EQ(victim->m_nHealth, 70) << "the ticket is used up";
}

/// Nobody breaks a neck with an axe: that would count three times.
TEST_F(Throws, CountAsOneKillWhateverTheyAreCalled) {
    ArmWithAxe();
    Throw(kKnife);
    // With 10 left, the claimed 30 kills. The claim calls it a broken neck, yet the score must
    // rise by one.
    victim->m_nHealth = 10;
    thrower->OnThrowingDamage(
        {.m_nAttacker = 0,
         .m_nDamage = 30,
         .m_hTarget = victim->m_hObject,
         .m_nDamageType = kDamageBrokenNeck,
         .m_nWeaponId = kKnife,
         .m_vHitPoint = {500, 0, 0},
         .m_nCreateTime = HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE).m_nCreateTime,
         .m_nHitPart = 4});
    EXPECT_FALSE(victim->m_bAlive);
    EXPECT_EQ(thrower->m_tScore[kScoreKills], 1);
}

TEST_F(Throws, OfTheDeadAreGrenadesAtMost) {
    thrower->m_bAlive = false;
    ArmWithAxe();
    Throw(kKnife);
    EXPECT_TRUE(Heard({}, MSG_SC_THROWGRENADE).empty());
    // No launch may be noted either, since a damage claim could use it even though nobody saw the
    // axe.
    EXPECT_FALSE(GetLaunchAge(*thrower, kKnife)) << "it could hurt somebody";
    Arm(*thrower, kGrenade, true);
    // A grenade that was on its way at death still flies, but from the place of death and not from
    // the claimed 9000. At 1001 milliseconds after the death it is too late.
    thrower->m_vDeathPlace = {0, 0, 400};
    thrower->m_nDeathClock = g_pServer->Milliseconds();
    Throw(kGrenade, {9000, 0, 0});
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE).m_vPosition, thrower->m_vDeathPlace);
    engine.SetMilliseconds(thrower->m_nDeathClock + 1001);
    Throw(kGrenade);
    HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE);  // no other one
}

TEST_F(Throws, HurtAsMuchAsTheWeaponDoesAndATenthMore) {
    ArmWithAxe();
    victim->m_nHealth = 1000;
    int health = 1000;
    // The claimed 900 is cut down to what the axe does: 50 * 2 * 1.1 = 110 at node 4 and 50 * 1 *
    // 1.1 = 55 at node 2. Nodes 30 and 4000000000 have no ratio set here and count as 1; the huge
    // one must not be used as an index unchecked.
    for (const auto& [part, damage] : {std::pair{4u, 110}, {2u, 55}, {30u, 55}, {4000000000u, 55}}) {
        // A millisecond more gives each launch a create time of its own, apart from the one used
        // up before.
        engine.SetMilliseconds(g_pServer->Milliseconds() + 1);
        NoteLaunch(*thrower, {.weaponId = kKnife});
        thrower->OnThrowingDamage({.m_nAttacker = 0,
                                   .m_nDamage = 900,
                                   .m_hTarget = victim->m_hObject,
                                   .m_nDamageType = kDamageShot,
                                   .m_nWeaponId = kKnife,
                                   .m_vHitPoint = {500, 0, 0},
                                   .m_nCreateTime = g_pServer->Milliseconds(),
                                   .m_nHitPart = part});
        EXPECT_EQ(victim->m_nHealth, health -= damage) << part;
    }
}

// The claim names the rifle, whose sub weapon is the axe. The limit has to come from the axe, 50 *
// 1.1 = 55, and not from the rifle's 500.
TEST_F(Throws, HurtAsWhatFliesDoes) {
    ArmWithAxe();
    WeaponBute& other = Change(kRifle);
    other.SubWeaponIndex = kKnife;
    other.AmmoDamage = 500;
    victim->m_nHealth = 1000;
    Throw(kKnife);
    thrower->OnThrowingDamage(
        {.m_nAttacker = 0,
         .m_nDamage = 900,
         .m_hTarget = victim->m_hObject,
         .m_nDamageType = kDamageShot,
         .m_nWeaponId = kRifle,
         .m_vHitPoint = {500, 0, 0},
         .m_nCreateTime = HeardOnce<GAMEPROTO_SC_THROWGRENADE>({}, MSG_SC_THROWGRENADE).m_nCreateTime,
         .m_nHitPart = 2});
    EXPECT_EQ(victim->m_nHealth, 945) << "it is the axe that hits, whatever weapon throws such";
}

TEST_F(Throws, OfACharactersOwnWeaponCostOneRoundForThree) {
    Change(kKnife).WeaponClass = kWeaponClassPistol;
    Change(kKnife).SubType = kCharacterPistol;
    CWeapon& weapon = Arm(*thrower, kKnife, true);
    const GAMEPROTO_CS_THROWGRENADE request{.m_nWeaponId = kKnife};
    weapon.m_nClip = 3;
    thrower->m_nBagWeapon = CreateWeapon(kRifle, 0);
    engine.SetMilliseconds(10000);

    // Three throws at the same moment make one burst. The round is paid with the third, so the
    // clip reads 3, 3, 2.
    for (const int clip : {3, 3, 2}) {
        EXPECT_TRUE(thrower->ThrowBurstGrenade(request));
        EXPECT_EQ(weapon.m_nClip, clip);
    }
    EXPECT_EQ(Heard({}, MSG_SC_THROWGRENADE).size(), 3u);
    // 149 milliseconds after the burst a throw costs a round but sends nothing. At 150 the next
    // one goes out, which makes four messages.
    engine.SetMilliseconds(10149);
    EXPECT_TRUE(thrower->ThrowBurstGrenade(request));
    EXPECT_EQ(weapon.m_nClip, 1) << "too early: paid for, but not thrown";
    engine.SetMilliseconds(10150);
    EXPECT_TRUE(thrower->ThrowRapidGrenade(request));
    EXPECT_EQ(Heard({}, MSG_SC_THROWGRENADE).size(), 4u);
    EXPECT_EQ(thrower->GetWeaponSlotItem(kTargetSlotSecondary), thrower->m_nBagWeapon) << "the bag's weapon is back";
}

TEST_F(Throws, OfLaunchersNeedAPermitForEach) {
    Arm(*thrower, kRifle);
    CWeapon& launcher = *GetWeapon(CreateWeapon(kShotgun, 0));
    thrower->m_pAltWeapon = &launcher;
    thrower->m_bAltWeapon = true;
    // Slot 9 is a false sender. The broadcast has to carry 0, the slot of the player who really
    // sent it.
    GAMEPROTO_SC_FIRESUBWEAPON launch{.m_nWeaponId = kShotgun, .m_nPlayer = 9};
    MessageWriter message;
    launch.Write(message);
    EXPECT_TRUE(thrower->OnFireSubWeapon(message));
    EXPECT_TRUE(Heard({}, MSG_SC_FIRESUBWEAPON).empty());

    // One permit for two requests: the first uses it up, and the second is ignored without
    // dropping the client.
    thrower->m_bSubWeaponPermit = true;
    EXPECT_TRUE(thrower->OnFireSubWeapon(message));
    EXPECT_TRUE(thrower->OnFireSubWeapon(message));
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_FIRESUBWEAPON>({}, MSG_SC_FIRESUBWEAPON).m_nPlayer, 0)
        << "not who the client names";

    thrower->m_bSubWeaponPermit = true;
    // The linked weapon is no longer the one that the message names. Having that one in another
    // slot doesn't help, so the count stays at one.
    launcher.m_nWeaponId = kRifle;
    thrower->SetWeaponSlotItem(kTargetSlotSecondary, CreateWeapon(kShotgun, 0));
    EXPECT_TRUE(thrower->OnFireSubWeapon(message)) << "not what is linked, but no reason to throw him out";
    EXPECT_EQ(Heard({}, MSG_SC_FIRESUBWEAPON).size(), 1u);

    // He drops it while the launch that he was granted is on its way.
    ForgetMessages();
    // The knife is in hand now, so the launch can be justified only by the weapon that the permit
    // was given for: the rifle, whose sub weapon is the shotgun. The claimed position is too far
    // off and is replaced by his own.
    Change(kRifle).SubWeaponIndex = kShotgun;
    thrower->m_bAltWeapon = false;
    thrower->m_bSubWeaponPermit = true;
    thrower->m_nPermittedWeapon = kRifle;
    Arm(*thrower, kKnife);
    launch.m_vPosition = {9000, 0, 0};
    MessageWriter late;
    launch.Write(late);
    EXPECT_TRUE(thrower->OnFireSubWeapon(late));
    EXPECT_EQ(HeardOnce<GAMEPROTO_SC_FIRESUBWEAPON>({}, MSG_SC_FIRESUBWEAPON).m_vPosition, thrower->GetPosition());
}

TEST_F(Throws, AndOtherWeaponsMayBeForbiddenByTheRoom) {
    struct Case {
        int mode;
        std::vector<std::uint16_t> allowed;
    };
    constexpr std::uint16_t kSniperRifle = 4, kPistol = 8;
    // The knife is allowed in all of these modes, the grenade only where everything is.
    const Case cases[] = {{kRoomAllWeapons, {kRifle, kSniperRifle, kShotgun, kPistol, kKnife, kGrenade}},
                          {kRoomNoGuns, {kKnife}},
                          {kRoomNoPrimary, {kPistol, kKnife}},
                          {kRoomSnipers, {kSniperRifle, kKnife}},
                          {kRoomNoExplosives, {kRifle, kSniperRifle, kShotgun, kPistol, kKnife}},
                          {kRoomShotguns, {kShotgun, kKnife}}};
    for (const auto& [mode, allowed] : cases) {
        GetRoomInfo()->nWeaponMode = mode;
        std::vector<std::uint16_t> answer;
        // Asked in the order in which the lists above are written, because the comparison depends
        // on order.
        for (const std::uint16_t id : {kRifle, kSniperRifle, kShotgun, kPistol, kKnife, kGrenade})
            if (thrower->CanUseThrowOption(*GetWeaponBute(id))) answer.push_back(id);
        EXPECT_EQ(answer, allowed) << mode;
    }
}
