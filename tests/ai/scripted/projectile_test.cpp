/*
 * Throws projectiles in a running match and checks whom they hurt, when they do it and when their
 * objects go away. Throw creates the server object from a launch, AddTarget puts a player in
 * place, and time passes in engine frames of 0.1 s. The expected health follows from the flight
 * time and from the distance between player and landing point.
 */
#include "ai/scripted/projectile.h"

#include "modes/aimode/ai_mode_player.h"
#include "modes/aimode/ai_mode_rule.h"
#include "protocol/message_class.h"
#include "rules/rule_object.h"
#include "tests/player/life_fixture.h"

namespace {

struct Projectiles : LifeFixture {
    Projectiles() : LifeFixture({"", ""}) {}
    void SetUp() override { StartFight(kGameTypeAI); }

    // The launch is a parameter of Throw, so the pointer in userData is good only until Throw
    // returns.
    void Throw(ProjectileLaunch launch) {
        g_pServer->CreateObject(g_pServer->FindClass("Wind_Projectile"), {.userData = &launch});
    }
    CPlayerObj& AddTarget(std::uint8_t slot, const LTVector& place) {
        CPlayerObj& player = AddPlayer<AIModePlayerController>(slot, 1);
        player.m_bFirstUpdateDone = true;
        g_pServer->SetPosition(player.m_hObject, place);
        return player;
    }
};

TEST_F(Projectiles, HurtEverybodyWhereTheyLand) {
    const CPlayerObj& hit = AddTarget(8, {1000, 0, 100});
    const CPlayerObj& other = AddTarget(9, {1000, 0, 900});
    engine.RunFrame(0.1f);
    ForgetMessages();
    Throw({.target = {1000, 0, 0}, .angle = 45, .speed = 500, .damage = 30, .radius = 300});
    engine.RunFrame(0.1f);
    ASSERT_EQ(engine.sent.creationMessages.size(), 1u);
    MessageReader message = engine.sent.creationMessages[0].Reader();
    EXPECT_EQ(message.ReadBits(16), static_cast<std::uint32_t>(MSG_SC_GAMEOBJECT_CREATE));
    EXPECT_EQ(message.ReadBits(16), kObjectProjectile);
    const HOBJECT projectile = message.ReadObject();
    // 1000 units at 500 a second take 2 s. At 45 degrees the middle point lies as high as it is
    // far away, at 500, 500.
    EXPECT_EQ(std::pair(message.ReadFloat(), message.ReadFloat()), std::pair(2.0f, 0.0f));
    EXPECT_EQ(message.ReadPosition(), LTVector{});
    EXPECT_NEAR(VectorDistance(message.ReadPosition(), {500, 500, 0}), 0, 0.01);
    EXPECT_EQ(message.ReadPosition(), (LTVector{1000, 0, 0}));

    // With the frame after the throw this makes 1.9 s, still in the air, and four more frames pass
    // the 2 s. One player is 100 from the landing point, inside the radius of 300, the other 900.
    for (int i = 0; i < 18; ++i) engine.RunFrame(0.1f);
    EXPECT_EQ(hit.m_nHealth, 100);
    for (int i = 0; i < 4; ++i) engine.RunFrame(0.1f);
    EXPECT_EQ(hit.m_nHealth, 70);
    EXPECT_EQ(other.m_nHealth, 100);
    EXPECT_EQ(CountHeard(other, MSG_SC_GAMEOBJECT_DESTROY), 1u);
    EXPECT_EQ(g_pServer->ObjectOf(projectile), nullptr);
}

TEST_F(Projectiles, DontOutliveTheMatch) {
    const CPlayerObj& target = AddTarget(8, {1000, 0, 0});
    engine.RunFrame(0.1f);
    Throw({.target = {1000, 0, 0}, .speed = 100, .damage = 30, .radius = 300});
    engine.RunFrame(0.1f);
    ForgetMessages();
    RuleObject<CGameRule_AIMode>().ReleaseMatchObjects();
    EXPECT_EQ(CountHeard(target, MSG_SC_GAMEOBJECT_DESTROY), 1u);
    // At speed 100 it would have landed after 10 s, so 12 s are enough to notice a late blow.
    for (int i = 0; i < 120; ++i) engine.RunFrame(0.1f);
    EXPECT_EQ(target.m_nHealth, 100);
}

TEST_F(Projectiles, LandAtOnceWithoutSpeed) {
    const CPlayerObj& hit = AddTarget(8, {1000, 0, 0});
    engine.RunFrame(0.1f);
    // NaN fails every ordered comparison, so a plain test for speed <= 0 would let it through.
    // Three throws of 10 leave 70 of 100.
    for (const float speed : {0.0f, -5.0f, std::numeric_limits<float>::quiet_NaN()}) {
        ForgetMessages();
        Throw({.target = {1000, 0, 0}, .speed = speed, .damage = 10, .radius = 100});
        for (int i = 0; i < 3; ++i) engine.RunFrame(0.1f);
        EXPECT_EQ(CountHeard(hit, MSG_SC_GAMEOBJECT_DESTROY), 1u) << speed;
    }
    EXPECT_EQ(hit.m_nHealth, 70);
}

}  // namespace
