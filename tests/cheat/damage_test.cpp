/*
 * Checks the damage a client claims against what its weapon can do: per shot, per packet, by
 * distance, by hit box and against monsters. The fixture gives the rifle round numbers so that the
 * limits can be worked out by hand, and lets the host judge in team matches and against monsters.
 * A test then changes the weapon or the shared option and sends claims just below and above the
 * limit. Refused claims show up as offences of the player or, in some checks, as m_bHackReported.
 */
#include "character/damage_types.h"
#include "data/model_bute.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "protocol/cheat.h"
#include "protocol/fire.h"
#include "shell/utils.h"
#include "tests/cheat/cheat_fixture.h"
#include "tests/support/allocations.h"

#include <limits>

namespace {

constexpr int kChest = 4;  // of the sample's players

struct DamageCheck : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        option = &Activate<CDamageHackOption>();
        option->m_HostCheckMatchType = {kGameTypeTeamMatch, kGameTypeAI};
        player = &AddPlayer(0, 0);
        HackDamageHack::InitPlayer(player);

        WeaponBute& rifle = Change(kRifle);
        rifle.AmmoDamage = 50;
        rifle.DamageFactorByDistance = 0.01f;
        rifle.DamageVariantionFactor = 0;
        // Each node takes plain damage except node 1, which takes four times as much.
        rifle.DamageRatioPerNode.fill(1);
        rifle.DamageRatioPerNode[1] = 4;
    }
    // Claims a rifle hit at that many metres along x, 100 units each. The damage travels in 16
    // bits, so 65535 is the most that can be claimed.
    bool Shoot(int damage, int node = kChest, float metres = 0) {
        return HackDamageHack::OnReceiveShotPacket(player, {.m_nWeaponId = kRifle,
                                                            .m_vHitPoint = {metres * 100, 0, 0},
                                                            .m_nDamage = static_cast<std::uint16_t>(damage),
                                                            .m_nHitNode = static_cast<std::uint8_t>(node)});
    }
    int Offences() const { return player->m_DamageHackInfo.m_nOffences; }

    CDamageHackOption* option = nullptr;
    Fighter* player = nullptr;
};

}  // namespace

TEST_F(DamageCheck, AllowsWhatTheWeaponCanDo) {
    // The limits follow damage × node ratio × (1 - 0.01 × metres) × 1.2 + 20. For node 1 that is
    // 50 × 4 × 1.2 + 20 = 260, and at 50 m it is 50 × 0.5 × 1.2 + 20 = 50.
    const struct {
        float ammoDamage;
        int node;
        float metres;
        int limit;  // with 20 added
    } cases[] = {{50, kChest, 0, 80}, {50, 1, 0, 260}, {50, kChest, 50, 50}, {60000, kChest, 10, 64820}};
    for (const auto& [ammoDamage, node, metres, limit] : cases) {
        Change(kRifle).AmmoDamage = ammoDamage;
        player->m_DamageHackInfo.m_nOffences = 0;
        EXPECT_TRUE(Shoot(limit - 1, node, metres)) << limit;
        EXPECT_EQ(Offences(), 0) << limit;
        EXPECT_FALSE(Shoot(limit + 1, node, metres)) << limit;
        EXPECT_EQ(Offences(), 1) << limit;
    }
    Change(kRifle).AmmoDamage = 60000;
    // 60000 × 1.2 + 20 is more than 16 bits hold. Cut down to them, the limit would be 6484 and
    // this shot would be refused.
    EXPECT_TRUE(Shoot(65535)) << "a limit of 72020";
}

TEST_F(DamageCheck, JudgesOneShotInAWhile) {
    // With equal bounds the pause after a judged shot is exactly 5. The second shot falls into it
    // and passes unjudged, though it claims just as much.
    option->m_nMinIntervalTime = option->m_nMaxIntervalTime = 5;
    EXPECT_FALSE(Shoot(500));
    EXPECT_TRUE(Shoot(500));
    HackDamageHack::AddTime(player, 5);
    EXPECT_FALSE(Shoot(500));
}

TEST_F(DamageCheck, ToleratesSomeShotsAtMonsters) {
    GetRoomInfo()->nGameType = kGameTypeAI;
    option->m_nInvalidDmgCount = 2;
    Change(kRifle).AIModeAmmoDamage = 50;
    // All three shots are refused, but the first two don't count as offences. Refusing and
    // counting are separate here.
    for (const int offences : {0, 0, 1}) {
        EXPECT_FALSE(Shoot(500));
        EXPECT_EQ(Offences(), offences);
    }
}

TEST_F(DamageCheck, AsksOtherClients) {
    // With the host's list empty the shot itself is accepted, and the verdict is left to the
    // answers of the others.
    option->m_HostCheckMatchType = {};
    option->m_ClientCheckMatchType = {kGameTypeTeamMatch};
    // Three may be asked, but there are two others, and both get the request.
    option->m_nSendUserCount = 3;
    Fighter& second = AddPlayer(7, 1);
    Fighter& third = AddPlayer(9, 0);
    second.m_hClient = engine.AddClient("a");
    third.m_hClient = engine.AddClient("b");
    HackDamageHack::InitPlayer(player);
    ForgetMessages();
    HackDamageHack::OnVerificationAck(&second, 0);
    EXPECT_EQ(Offences(), 0) << "nobody has asked";

    EXPECT_TRUE(Shoot(500));
    EXPECT_EQ(Heard(second.m_hClient, MSG_SC_DAMAGEHACK_VERIFICATION_REQ).size(), 1u);
    EXPECT_EQ(Heard(third.m_hClient, MSG_SC_DAMAGEHACK_VERIFICATION_REQ).size(), 1u);
    EXPECT_EQ(engine.sent.messages.back().delivery, Delivery::Unreliable);
    HackDamageHack::OnVerificationAck(&second, 0);
    // A repeated answer from the same player isn't counted again. The offence comes with the
    // second player's answer.
    HackDamageHack::OnVerificationAck(&second, 0);
    EXPECT_EQ(Offences(), 0);
    HackDamageHack::OnVerificationAck(&third, 0);
    EXPECT_EQ(Offences(), 1);
    second.m_hClient = third.m_hClient = {};
}

TEST_F(DamageCheck, ComparesSums) {
    option->m_nDamageHitNodetypeCheckCount = 2;
    GAMEPROTO_CS_CLIENTFIRE fire;
    // The damage and the node sit in different bullets and hits, so the sums match only if all of
    // them are added up: 30 and 4.
    fire.m_Bullets[0].m_Hits[0].m_nDamage = 30;
    fire.m_Bullets[3].m_Hits[1].m_nHitNode = 4;
    EXPECT_FALSE(HackDamageHack::CheckDamageTotals(player, fire)) << "an old client";
    fire.m_nDamageSum = 30, fire.m_nNodeSum = 4;
    EXPECT_FALSE(HackDamageHack::CheckDamageTotals(player, fire));
    // One too many. Two mismatches are tolerated by the count of 2, and the third is reported.
    fire.m_nDamageSum = 31;
    EXPECT_FALSE(HackDamageHack::CheckDamageTotals(player, fire));
    EXPECT_FALSE(HackDamageHack::CheckDamageTotals(player, fire));
    EXPECT_FALSE(player->m_bHackReported);
    EXPECT_TRUE(HackDamageHack::CheckDamageTotals(player, fire));
    EXPECT_TRUE(player->m_bHackReported);
}

TEST_F(DamageCheck, ComparesHitBoxes) {
    option->m_bHitNodeDimsCheck = true;
    const LTVector dimension = GetModelBute(kChest)->Dimension;
    // The checksum runs over the raw bytes of the server's own dimensions. One more differs even
    // at 65535, where it wraps to 0.
    const std::uint16_t checksum = UpdateCrc16(0, std::as_bytes(std::span(&dimension, 1)));
    EXPECT_TRUE(HackDamageHack::CheckHitBox(player, checksum, kChest, {}));
    EXPECT_FALSE(player->m_bHackReported);
    EXPECT_FALSE(HackDamageHack::CheckHitBox(player, checksum + 1, kChest, {}));
    EXPECT_TRUE(player->m_bHackReported);
}

TEST_F(DamageCheck, LimitsReportedDamage) {
    // One point above the 50 of the weapon is still allowed. Without a weapon there is nothing to
    // compare with, and 500 passes.
    EXPECT_TRUE(HackDamageHack::CheckDamagePacket(player, kRifle, 51, kDamageExplosion));
    EXPECT_FALSE(HackDamageHack::CheckDamagePacket(player, kRifle, 52, kDamageExplosion));
    EXPECT_TRUE(HackDamageHack::CheckDamagePacket(player, kNoWeapon, 500, kDamageExplosion));
    // As a 16-bit number this would be 4464, and a claim of 60000 would be refused.
    Change(kRifle).AmmoDamage = 70000;
    EXPECT_TRUE(HackDamageHack::CheckDamagePacket(player, kRifle, 60000, kDamageExplosion));
}

TEST_F(DamageCheck, KnowsHowFarAWeaponReaches) {
    option->m_fMaxDist = 100;
    option->m_nMaxCount = 2;
    Change(kRifle).Range = 1000;
    const HOBJECT victim = AddPlayer(2, 1).m_hObject;  // at x = 1000
    const auto isTooFar = [&](float x) {
        return HackDamageHack::CheckDamageSource(player, {x, 0, 0}, victim, kRifle, 0);
    };
    // The victim at 1000, the range of 1000 and the tolerance of 100 add up to 2100, which is
    // still within reach.
    EXPECT_FALSE(isTooFar(2100));
    EXPECT_TRUE(isTooFar(2101));
    EXPECT_FALSE(player->m_bHackReported);
    // The second finding reaches the count of 2 and is reported, which also shows that a distance
    // that isn't a number counts as too far.
    EXPECT_TRUE(isTooFar(std::numeric_limits<float>::quiet_NaN()));
    EXPECT_TRUE(player->m_bHackReported);
}

TEST_F(DamageCheck, LimitsDamageToMonsters) {
    // -1 sets no maximum. Otherwise the damage is cut, not refused, and a critical hit raises the
    // ceiling by the player's rate: 100 × 1.5 = 150.
    const struct {
        int maximum;
        bool isCritical;
        float damage, applied;
    } cases[] = {{-1, true, 900, 900}, {100, false, 99, 99}, {100, false, 101, 100}, {100, true, 200, 150}};
    player->m_fVVIPCriticalRate = 1.5f;
    for (const auto& [maximum, isCritical, damage, applied] : cases) {
        option->m_nMaximumDamage = maximum;
        EXPECT_EQ(HackDamageHack::ClampAIDamage(player, kRifle, damage, isCritical), applied);
    }
}

TEST_F(DamageCheck, ThrowsOnlyWhatIsInHand) {
    EXPECT_TRUE(HackDamageHack::CheckThrowGrenadeType(player, kGrenade, kGrenade, 3));
    EXPECT_EQ(Offences(), 0);
    // One thing is wrong each time: the slot, a weapon that is no grenade, then two weapons that
    // differ. Each costs one offence.
    EXPECT_FALSE(HackDamageHack::CheckThrowGrenadeType(player, kGrenade, kGrenade, 2));
    EXPECT_FALSE(HackDamageHack::CheckThrowGrenadeType(player, kRifle, kRifle, 3));
    EXPECT_FALSE(HackDamageHack::CheckThrowGrenadeType(player, kGrenade, kRifle, 3));
    EXPECT_EQ(Offences(), 3);
}

/// Only on the maps where they are placed. Elsewhere a claymore has a slot of its own.
TEST_F(DamageCheck, ThrowsDefenceItemsFromAnySlot) {
    constexpr std::uint16_t kClaymore = 1184;
    // The mode is among the checked ones, so the success below comes from the rule for these items
    // and not from a check that is switched off.
    option->m_HostCheckMatchType.push_back(kGameTypeAI2);
    Change(kClaymore).WeaponClass = kWeaponClassGrenade;
    EXPECT_FALSE(HackDamageHack::CheckThrowGrenadeType(player, kClaymore, kClaymore, 0));
    GetRoomInfo()->nGameType = kGameTypeAI2;
    EXPECT_TRUE(HackDamageHack::CheckThrowGrenadeType(player, kClaymore, kClaymore, 0));
}

// 30 is below the limit of 80, so this measures the path of an accepted shot.
TEST_F(DamageCheck, TakesNoMemoryForAShot) {
    EXPECT_EQ(CountAllocations([&] { Shoot(30); }), 0);
}
