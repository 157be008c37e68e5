/*
 * Sends one "use" message to a group and looks at which doors have slid, to show that groups hand
 * messages on to their members, other groups among them. Outer and Inner name each other, and
 * Outer also names itself, so the message must not go round for ever.
 */
#include "protocol/object_messages.h"
#include "tests/world/level_fixture.h"
#include "world/door.h"

namespace {

struct Groups : LevelFixture {};

TEST_F(Groups, PassOnWhatTheyHear) {
    constexpr const char* kDoor = "    OpenType Trigger(OnOff)\n    SlidingVelocity 0 100 0\n";
    std::string level = R"(
CGroupObject
    Name     Outer
    Object1  Inner
    Object2  Outer
    Object3  Gate
    Object5  Wicket
CGroupObject
    Name     Inner
    Object1  Missing
    Object2  Outer
    Object3  Hatch
)";
    for (const char* const door : {"Gate", "Hatch", "Wicket"})
        level += "Door\n    Name " + std::string(door) + "\n    Dims 5 50 50\n" + kDoor;
    StartLevel(level);
    EXPECT_NE(m_Log.find("Inner: there is no object \"Missing\""), std::string::npos) << m_Log;

    MessageWriter open = Pack(kObjectMessageUse);
    open.WriteBits(Door::kOpening, 8);
    // Hatch is reached only by way of Inner, whose missing first member must not end its list.
    // Outer has no Object4, so Wicket at Object5 is never told.
    g_pServer->SendToObject(open, {}, Find("Outer"));
    RunFor(2);
    EXPECT_GT(Find<Door>("Gate").GetSlidPosition().y, 50);
    EXPECT_GT(Find<Door>("Hatch").GetSlidPosition().y, 50);
    EXPECT_EQ(Find<Door>("Wicket").GetSlidPosition().y, 0) << "the list ends at the first gap";
}

}  // namespace
