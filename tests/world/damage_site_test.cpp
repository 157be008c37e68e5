/*
 * Switches a damage site on for a limited time and tells from the health of two characters whom it
 * hurts and when it stops.
 */
#include "world/damage_site.h"

#include "protocol/object_messages.h"
#include "tests/world/level_fixture.h"

#include <bit>

namespace {

struct DamageSites : LevelFixture {};

TEST_F(DamageSites, HurtThoseInsideUntilTheirTimeIsOver) {
    StartLevel(R"(
DamageSite
    Name             Acid
    Dimension        100 100 100
    DamagePerUpdate  2
)");
    const auto& acid = Find<DamageSite>("Acid");
    CCharacter& inside = Add(0, 0);
    CCharacter& onFace = Add(1, 0);
    g_pServer->SetPosition(inside.m_hObject, {0, 99, 0});
    g_pServer->SetPosition(onFace.m_hObject, {0, 100, 0});

    MessageWriter order = Pack(kObjectMessageDamageSiteOnFor);
    // The duration travels as the raw bits of a float.
    order.WriteBits(std::bit_cast<std::uint32_t>(10.0f), 32);
    g_pServer->SendToObject(order, {}, acid.m_hObject);
    // The 10 seconds are over, but the site acts every 3: still on at 11.5, it goes off at its
    // next turn without hurting, so 3 * 2 points are lost.
    RunFor(11.5f);
    EXPECT_TRUE(acid.IsOn());
    RunFor(5);
    EXPECT_FALSE(acid.IsOn());
    EXPECT_EQ(inside.m_nHealth, 94) << "after 3, 6 and 9 seconds";
    EXPECT_EQ(onFace.m_nHealth, 100);
}

}  // namespace
