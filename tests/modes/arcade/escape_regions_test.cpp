/*
 * Puts CRegionController on a map with two boxes, at x 1500 and x -1500, and calls its Update by
 * hand. The callbacks append arrivals and departures to two strings, so one comparison shows who
 * came, where, how often and in what order. A region tells nothing until it is enabled, and then
 * only during Update.
 */
#include "modes/arcade/escape/regions.h"
#include "tests/support/played_match.h"

namespace {

struct EscapeRegions : PlayedMatch {};

TEST_F(EscapeRegions, TellWhoComesAndGoes) {
    Begin({},
          "MapRegion\n Name Quay0\n Pos 1500 100 0\n Dims 100 100 100\n"
          "MapRegion\n Name Quay1\n Pos -1500 100 0\n Dims 100 100 100\n");
    std::string once, always;
    const auto add = [](std::string& story) {
        return [&story](std::uint8_t player, const LTVector& place) {
            story += "+" + std::to_string(player) + (place.x > 0 ? "east " : "west ");
        };
    };
    CRegionController regions;
    EXPECT_FALSE(regions.AddRegion("Boat", {}));
    // The name Quay takes in both Quay0 and Quay1: arrivals at either side are told through this
    // one region.
    EXPECT_TRUE(regions.AddRegion("Quay", {.m_OnEnter = add(once), .m_OnLeave = [&](std::uint8_t player) {
                                               once += "-" + std::to_string(player) + " ";
                                           }}));
    EXPECT_TRUE(regions.AddRegion("Quay", {.m_OnEnter = add(always)})) << "the first one stays";
    // Repeating and for team 1 alone: two updates give "+8west " twice, and slot 0 never shows.
    EXPECT_TRUE(regions.AddRegion("Quay1", {.m_bRepeats = true, .m_nTeam = 1, .m_OnEnter = add(always)}));

    At(0).StandAt({-1500, 0, 0});
    At(8).StandAt({-1500, 0, 0});
    regions.Update();
    EXPECT_EQ(once + always, "") << "none is enabled";
    regions.EnableRegion("Quay");
    regions.EnableRegion("Quay1");
    regions.Update();
    regions.Update();
    EXPECT_EQ(once, "+0west ");
    EXPECT_EQ(always, "+8west +8west ");

    // His leaving is told although his arrival wasn't, since slot 0 had used up the only one.
    At(8).StandAt({0, 0, 0});
    regions.Update();
    EXPECT_EQ(once, "+0west -8 ");
    regions.ResetRegions();
    regions.EnableRegion("Quay");
    At(8).StandAt({1500, 0, 0});
    At(0).StandAt({0, 0, 0});
    regions.Update();
    EXPECT_EQ(once, "+0west -8 +8east ");
}

}  // namespace
