/*
 * Tests a grenade from the air to its end: how it bounces, and when each kind goes off. Throw puts
 * a grenade straight into the Flying phase with a given velocity, so no character has to throw it.
 * OnTouch then changes the velocity, while Update compares m_fElapsed with the limit of the
 * current phase.
 */
#include "equipment/grenade.h"

#include "character/damage.h"
#include "tests/support/armoury.h"

namespace {

struct Grenades : Armoury {
    Grenades() : Armoury({"(WeaponClass 6) (Range 10) (AmmoDamage 200)"}) {}

    CGrenade& Throw(int kind, const LTVector& velocity = {}) {
        auto& grenade = Create<CGrenade>("BaseClass", {.objectType = ObjectType::Model, .flags = kFlagVisible});
        grenade.m_nKind = kind;
        grenade.m_nWeaponId = 0;
        grenade.m_bAlive = true;
        grenade.m_nPhase = CGrenade::Phase::Flying;
        g_pPhysics->SetVelocity(grenade.m_hObject, velocity);
        return grenade;
    }
    static LTVector VelocityOf(const CGrenade& grenade) {
        LTVector velocity;
        g_pPhysics->GetVelocity(grenade.m_hObject, velocity);
        return velocity;
    }
};

TEST_F(Grenades, BounceOffTheLevelOnceInAnUpdate) {
    StartFight(kGameTypeTeamMatch);
    CGrenade& grenade = Throw(CGrenade::kPlain, {100, -200, 0});
    const HOBJECT floor = Create<BaseClass>("BaseClass", {.objectType = ObjectType::WorldModel}).m_hObject;
    const LTVector up{0, 1, 0}, before = VelocityOf(grenade);
    // A bounce counts once for each value of m_nUpdates, so the second touch of the floor below
    // changes nothing.
    grenade.m_nUpdates = 1;
    grenade.OnTouch({Add(0, 0).m_hObject, up, {}});
    EXPECT_EQ(VelocityOf(grenade), before) << "people don't stop it";

    grenade.OnTouch({floor, up, {0, 5, 0}});
    const LTVector after = VelocityOf(grenade);
    EXPECT_FLOAT_EQ(after.x, 35);
    // The push along the normal turns from -200 to 200 * 0.35 * 0.85 = 59.5, less the 5 of the
    // touch: 54.5. Along the floor 100 becomes 35.
    EXPECT_FLOAT_EQ(after.y, 200 * 0.35f * 0.85f - 5);
    grenade.OnTouch({floor, up, {}});
    EXPECT_EQ(VelocityOf(grenade), after);
    // A normal of zero length gives a zero vector, not a division by zero.
    EXPECT_EQ(ProjectOntoNormal({1, 2, 3}, {}), LTVector());
}

TEST_F(Grenades, GoOffAfterTheirFuse) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& bot = Add(0, 0);
    bot.m_nCharacterKind = kCharacterComputer;
    CGrenade &plain = Throw(CGrenade::kPlain), &smoke = Throw(CGrenade::kSmoke, {3000, 0, 0});
    const auto runTo = [&](float seconds) {
        for (CGrenade* const grenade : {&plain, &smoke}) {
            if (!grenade->m_bAlive) continue;
            // Sets the time instead of adding to it, so each call stands for a moment within the
            // current phase.
            grenade->m_fElapsed = seconds;
            grenade->Update();
        }
    };
    runTo(2);
    EXPECT_EQ(bot.m_nHealth, 100);
    runTo(2.1f);
    EXPECT_LE(bot.m_nHealth, 0);
    EXPECT_FALSE(plain.m_bAlive);
    // At 3000 units a second the smoke grenade doesn't open with the plain one, but after 10
    // seconds it does so even while moving.
    EXPECT_EQ(smoke.m_nPhase, CGrenade::Phase::Flying) << "still rolling";
    runTo(10.1f);
    EXPECT_EQ(smoke.m_nPhase, CGrenade::Phase::Smoking);
    // The time in the Smoking phase counts from its own start: at 5 seconds the smoke is still
    // there, just after that it ends.
    runTo(5);
    EXPECT_TRUE(smoke.m_bAlive);
    runTo(5.1f);
    EXPECT_FALSE(smoke.m_bAlive);
}

}  // namespace
