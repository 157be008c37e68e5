/*
 * Follows a hit from its sender to the object it is meant for. DamageStruct::Send packs one hit
 * into a message, and RadiusDamage::Apply sends one to each object it reaches, with a strength
 * that depends on distance and, for a flash, on the view. Target unpacks the messages and keeps
 * them, while BlindedFighter stops at ApplyDamage and notes the strength.
 */
#include "character/damage.h"
#include "character/damage_types.h"

#include "tests/support/fighters.h"

#include <numbers>

namespace {

struct Target : BaseClass {
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override {
        // The leading 32 bits have to be read before ReadFromMessage, which begins at the current
        // position. The bit count holds the layout fast: a field added or widened would change it.
        EXPECT_EQ(message.ReadBits(32), 1u);
        EXPECT_EQ(message.BitCount(), 230u);
        m_hSender = sender;
        m_Hits.emplace_back().ReadFromMessage(message);
        return 1;
    }

    HOBJECT m_hSender;
    std::vector<DamageStruct> m_Hits;
};

struct BlindedFighter : CCharacter {
    bool ApplyDamage(HOBJECT, DamageStruct& hit) override {
        // The -1 makes a hit of another type stand out from a weak flash.
        m_fBlinded = hit.m_eDamageType == kDamageFlash ? hit.m_fDamageAmount : -1;
        return true;
    }

    float m_fBlinded = 0;
};

struct Damage : FightFixture {
    Target& AddTarget(const LTVector& position) { return Create<Target>("BaseClass", {.position = position}); }
};

}  // namespace

TEST_F(Damage, ArrivesAsItWasSent) {
    StartMatch();
    Target& target = AddTarget({});
    const Target& sender = AddTarget({1, 2, 3});
    DamageStruct hit{
        .m_vSourcePos = {7, 7, 7}, .m_fDamageAmount = 12.5f, .m_eDamageType = kDamageReflected, .m_nHitNode = 2};
    hit.m_bKnifeAttack = hit.m_bFirstHit = hit.m_bReportOnDeath = true;
    hit.m_nBurstCount = 9;
    // This flag isn't carried over: it is sent as false and arrives as true.
    hit.m_bShowHit = false;

    // With a sender, his position replaces the source position in the hit; without one, the 7, 7,
    // 7 goes out as it is. Without a target nothing is sent.
    EXPECT_TRUE(hit.Send(sender.m_hObject, target.m_hObject));
    EXPECT_TRUE(hit.Send({}, target.m_hObject));
    EXPECT_FALSE(hit.Send(sender.m_hObject, {}));

    ASSERT_EQ(target.m_Hits.size(), 2u);
    const DamageStruct& first = target.m_Hits[0];
    EXPECT_EQ(first.m_vSourcePos, (LTVector{1, 2, 3}));
    EXPECT_EQ(target.m_Hits[1].m_vSourcePos, (LTVector{7, 7, 7})) << "without a sender";
    EXPECT_EQ(first.m_fDamageAmount, 12.5f);
    EXPECT_EQ(first.m_eDamageType, 43);
    EXPECT_EQ(first.m_nHitNode, 2);
    EXPECT_EQ(first.m_tWeaponType, kNoWeapon);
    EXPECT_EQ(first.m_nAttackKind, 255);
    EXPECT_EQ(first.m_nBurstCount, 9);
    EXPECT_TRUE(first.m_bKnifeAttack && first.m_bFirstHit && first.m_bReportOnDeath && first.m_bShowHit);
    EXPECT_FALSE(first.m_bNoDamageNotice || first.m_bNoHitEffects || first.m_bSubWeaponShot);
}

TEST_F(Damage, OnlyAForcedOneReachesWhoCantBeHurt) {
    StartFight(kGameTypeTeamMatch);
    // A character outside the player slots takes no hits in a team match unless the last argument
    // forces them, but a wave match lets them through.
    const CCharacter& monster = Create<CCharacter>("CCharacter");  // in no player slot
    EXPECT_FALSE(DamageStruct{}.Send({}, monster.m_hObject));
    EXPECT_TRUE(DamageStruct{}.Send({}, monster.m_hObject, true));
    GetRoomInfo()->nGameType = kGameTypeWave;
    EXPECT_TRUE(DamageStruct{}.Send({}, monster.m_hObject));
}

TEST_F(Damage, OfAnExplosionFallsOffAndNeverHeals) {
    StartMatch();
    // Damage falls off evenly towards the edge: 50 of 200 units away leaves 100 * (1 - 50 / 200) =
    // 75.
    const Target& near = AddTarget({50, 0, 0});
    Target& large = AddTarget({250, 0, 0});
    // The centre is 250 away but the near side is at 150, so the object is hit. Its strength goes
    // by the centre and would be 100 * (1 - 250 / 200) = -25, so it is held at 0.
    g_pPhysics->SetDims(large.m_hObject, {100, 10, 10});
    const Target& far = AddTarget({300, 0, 0});

    RadiusDamage explosion{.m_fRadius = 200, .m_fDamage = 100, .m_tWeaponType = 5};
    EXPECT_TRUE(explosion.Apply());
    ASSERT_EQ(near.m_Hits.size(), 1u);
    EXPECT_EQ(near.m_Hits[0].m_fDamageAmount, 75);
    EXPECT_EQ(near.m_Hits[0].m_eDamageType, kDamageExplosion);
    EXPECT_EQ(near.m_Hits[0].m_tWeaponType, 5);
    ASSERT_EQ(large.m_Hits.size(), 1u) << "its edge lies in the sphere";
    EXPECT_EQ(large.m_Hits[0].m_fDamageAmount, 0);
    EXPECT_TRUE(far.m_Hits.empty());

    // An empty sphere is turned down before anything is sent.
    explosion.m_fRadius = 0;
    EXPECT_FALSE(explosion.Apply());
    EXPECT_EQ(near.m_Hits.size(), 1u);
}

TEST_F(Damage, OfAFlashDependsOnTheView) {
    host::Level level;
    level.boxes.push_back({{-500, -50, -300}, {500, 500, -250}, 1});
    StartMatch(0, level);
    auto& fighter = Add<BlindedFighter>(0, 0);
    fighter.m_nCharacterKind = kCharacterComputer;
    RadiusDamage flash{.m_vCenter = {0, 47, 100}, .m_fRadius = 200, .m_bFlashMode = true, .m_bIncludePlayers = true};
    // The flash is about 110.5 away, which leaves about 44.8. Looking into it multiplies that by
    // 1.75 to 78.3, and looking away halves it to 22.4.
    const float nearness = (200 - std::hypot(47.0f, 100.0f)) / 200 * 100;

    flash.Apply();
    EXPECT_NEAR(fighter.m_fBlinded, nearness * 1.75f, 0.01f) << "looks into it";
    g_pServer->SetRotation(fighter.m_hObject, RotationFromEuler(0, std::numbers::pi_v<float>, 0));
    flash.Apply();
    EXPECT_NEAR(fighter.m_fBlinded, nearness * 0.5f, 0.01f) << "looks away";

    // He still looks along negative Z, now towards the flash, and a radius of 1000 easily reaches
    // him. What keeps the value at 0 is the wall between z = -300 and -250.
    fighter.m_fBlinded = 0;
    flash.m_vCenter = {0, 47, -350};
    flash.m_fRadius = 1000;
    flash.Apply();
    EXPECT_EQ(fighter.m_fBlinded, 0) << "behind a wall";
}
