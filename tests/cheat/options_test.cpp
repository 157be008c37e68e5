/*
 * Writes sections of keys as text, lets each option read its own and checks the values it ends up
 * with: units, limits, defaults and lists whose count doesn't fit. The text goes through one
 * shared reader, which the fixture empties afterwards. Loading an option again shows what falls
 * back to a default and what stays.
 */
#include "cheat/options.h"
#include "data/ini_reader.h"

#include <gtest/gtest.h>

namespace {

struct CheckOptions : testing::Test {
    ~CheckOptions() override { CIniReader::GetInstance().Clear(); }

    static void Load(ICheckHack& option, std::string_view keys) {
        CIniReader::GetInstance().Parse("[" + std::string(option.SectionName()) + "]\n" + std::string(keys));
        EXPECT_TRUE(option.Load());
    }
};

}  // namespace

TEST_F(CheckOptions, SayWhatAnOffenceMeans) {
    CAutoAimOption option;
    Load(option,
         "active = 1\ncode = 30\nkickUser = 1\nlimitCount = 2\nKickoutFilters = 3, -1, 7\n"
         "KickSubCodeCount = 3\nKickSubCode = 4, 4, 5\nKickPoint = 0.5, 2, 0.29");
    EXPECT_TRUE(option.IsActive());
    EXPECT_EQ(option.m_nCode, 30);
    EXPECT_FALSE(option.IsOverLimit(2));
    EXPECT_TRUE(option.IsOverLimit(3));
    EXPECT_EQ(option.m_KickoutFilters, (std::set{3, 7}));
    // Points are given in units and kept as whole hundredths, cut off: 0.5 is 50 and 0.29 becomes
    // 28. Sub code 4 is listed twice and its first entry, 0.5, counts rather than 2; a code that
    // isn't listed, like 9, gets 100.
    EXPECT_EQ(option.GetKickPoint(4), 50);
    EXPECT_EQ(option.GetKickPoint(5), 28) << "0.29 is a little less";
    EXPECT_EQ(option.GetKickPoint(9), 100);

    Load(option, "KickSubCodeCount = 3\nKickSubCode = 4, , 6\nKickPoint = 1, 2, 3");
    EXPECT_EQ(option.GetKickPoint(6), 300) << "a gap doesn't move what follows";
    // Gives code 4 a value other than the 100 of an unlisted code, so that the check at the end
    // can tell a kept table from an emptied one.
    Load(option, "KickSubCodeCount = 1\nKickSubCode = 4\nKickPoint = 0.5");

    Load(option, "");
    EXPECT_FALSE(option.IsActive());
    EXPECT_FALSE(option.IsOverLimit(99));
    EXPECT_TRUE(option.m_KickoutFilters.empty());
    EXPECT_EQ(option.GetKickPoint(4), 50) << "only another table replaces it";
}

TEST_F(CheckOptions, ListsHoldWhatIsThere) {
    CEarthHackOption earth;
    Load(earth, "PassMapCount = 3\nPassMapIndex = 300, 44,");
    EXPECT_EQ(earth.m_PassMapIndex, (std::vector{300, 44}));
    EXPECT_TRUE(earth.IsPassMap(300));
    EXPECT_FALSE(earth.IsPassMap(0));
    Load(earth, "PassMapCount = 1\nPassMapIndex = 300, 44");
    EXPECT_FALSE(earth.IsPassMap(44));

    CItemAbuseOption items;
    // Entry 2 lacks its item, 3 isn't there, and 4 repeats weapon 500, so only the first entry is
    // kept.
    Load(items, "TotalCashWeaponCount = 4\nCashWeapon1 = 500, 7001\nCashWeapon2 = 9\nCashWeapon4 = 500, 1");
    EXPECT_EQ(items.m_CashWeapon, (std::map<int, int>{{500, 7001}}));
    EXPECT_EQ(items.GetCashWeapon(500), 7001);
    EXPECT_EQ(items.GetCashWeapon(0), -1);
    Load(items, "TotalCashWeaponCount = 2147483647\nCashWeapon1 = 500, 7001");  // ends
    EXPECT_EQ(items.GetCashWeapon(500), 7001);
}

TEST_F(CheckOptions, AllStandsForEveryGameType) {
    CWallHackOption wall;
    Load(wall, "ClientCheckMatchType = All\nHostCheckMatchTypeCount = 2\nHostCheckMatchType = 1, 5, 9");
    EXPECT_EQ(wall.m_ClientCheckMatchType.size(), 37u);
    EXPECT_EQ(wall.m_HostCheckMatchType, (std::vector{1, 5}));

    // Here the count rules even over the word for all types: without one the list stays empty,
    // with 50 it takes 0 to 36 and no more.
    CFullbag bag;
    Load(bag, "SkipMatchTypes = all");
    EXPECT_FALSE(bag.IsSkipMatchType(0));
    Load(bag, "SkipMatchTypeCount = 50\nSkipMatchTypes = all");
    EXPECT_TRUE(bag.IsSkipMatchType(36));
    EXPECT_FALSE(bag.IsSkipMatchType(37));
}

TEST_F(CheckOptions, KeepTheirOwnUnits) {
    CAnimHackOption anim;
    Load(anim, "timeCheckAfterRespawn = 2.5\nBanFireTimeByReload_12 = 7");
    EXPECT_EQ(anim.m_nTimeCheckAfterRespawn, 2500u);
    EXPECT_EQ(anim.m_anBanFireTimeByReload[12], 7);
    CFlashBangHackOption flash;
    Load(flash, "");
    EXPECT_EQ(flash.m_nMaxFlashBangTime, 10000u);

    CEscapeWarpOption warp;
    for (const char* const distance : {"RespawnDist = 10", "RespawnDist = 0"}) {
        Load(warp, distance);
        EXPECT_EQ(warp.m_fRespawnDistSqr, 100) << distance;
    }
    CCheckUserPositionHackOption position;
    // The second count is raised to the general one, 3 to 5, unless it is larger, like 7, or 0,
    // which stays as it is.
    for (const auto& [count, kept] : {std::pair(3, 5), {7, 7}, {0, 0}}) {
        Load(position, "MaxFlyPacketCount = 5\nNonGravityZoneMaxFlyPacketCount = " + std::to_string(count));
        EXPECT_EQ(position.m_nNonGravityZoneMaxFlyPacketCount, kept);
    }
}
