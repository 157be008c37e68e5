/*
 * Checks the parts of a character that work without a running match: its score fields, a mutant's
 * growth, achievements and the lookup functions. The objects are made directly and called without
 * an engine. The room info is a global, so a test that sets it puts an empty one back at its end,
 * or the next test would run under its rules.
 */
#include "character/character.h"

#include "character/achievements.h"
#include "character/lookups.h"
#include "shell/numbers.h"

#include <gtest/gtest.h>

namespace {

TEST(Character, KeepsTheUseOfEachWeaponApart) {
    CCharacter character;
    // The values need the full 16 bits for kills and the full unsigned 32 bits for deaths. Writing
    // them must reach neither the other entry nor the scores.
    character.SetWeaponUse(0, 2, {kNoWeapon, 65535, 4000000000u});
    character.SetWeaponUse(1, 0, {7, 1, 2});

    const WeaponUse melee = character.GetWeaponUse(0, 2);
    EXPECT_EQ(melee.m_nWeaponId, kNoWeapon);
    EXPECT_EQ(melee.m_nKills, 65535);
    EXPECT_EQ(melee.m_nDeaths, 4000000000u);
    EXPECT_EQ(character.GetWeaponUse(1, 0).m_nWeaponId, 7);
    EXPECT_EQ(character.m_tScore[kScoreAssists], 0);
}

TEST(Character, PointsForMonstersStayInTheirRange) {
    SetRoomInfo({.nGameType = kGameTypeAI2});
    CCharacter character;
    character.m_tScore[kScoreAIKills] = -5;
    character.m_tScore[kScoreAIKillScore] = 1000000000;
    character.m_bAIObject = true;
    // A monster's own points aren't limited, so the -5 survives until the flag is cleared.
    character.ClampAIScore();
    EXPECT_EQ(character.m_tScore[kScoreAIKills], -5);
    character.m_bAIObject = false;
    character.ClampAIScore();
    EXPECT_EQ(character.m_tScore[kScoreAIKills], 0);
    EXPECT_EQ(character.m_tScore[kScoreAIKillScore], 999999980);
    SetRoomInfo({});
}

// Counts the growth steps that come from damage; one that comes from absorbing somebody doesn't
// count.
struct Mutant : CCharacter {
    int growths = 0;
    void OnAbsorbDeadNano(bool absorbed, bool byDamage) override { growths += !absorbed && byDamage; }
};

TEST(Character, AMutantGrowsWithEachStepOfDamage) {
    Mutant mutant;
    // Without a step the 700 is dropped, not saved up: otherwise the 250 below would make 950 and
    // nine growths.
    mutant.AddNanoDamage({.m_fDamageAmount = 700});  // the room has no step
    EXPECT_EQ(mutant.growths, 0);
    RoomInfo room;
    room.tNano.nDamageStep = 100;
    SetRoomInfo(room);
    // At a step of 100 this gives two growths and leaves 50. The 49 makes it 99, still short, and
    // the last 1 completes the third step.
    mutant.AddNanoDamage({.m_fDamageAmount = 250});
    EXPECT_EQ(mutant.growths, 2);
    mutant.AddNanoDamage({.m_fDamageAmount = 49});
    EXPECT_EQ(mutant.growths, 2);
    mutant.AddNanoDamage({.m_fDamageAmount = 1});
    EXPECT_EQ(mutant.growths, 3);
    SetRoomInfo({});
}

TEST(CharAchieve, EventsUseUpWhatIsLimited) {
    CCharAchieve achieve;
    // A limit of 1 allows a single use, while 0 means no limit.
    achieve.AddAchieve({.nMainCode = 1, .nLevel = 5, .nType = kAchieveHeadKill, .nValue = 10, .nLimitCount = 1});
    achieve.AddAchieve({.nMainCode = 1, .nLevel = 5, .nType = kAchieveNanoPick, .nValue = 10, .nLimitCount = 0});
    achieve.AddAchieve({.nMainCode = 1, .nLevel = 5, .nType = kAchieveSkillTime, .nValue = 500, .nLimitCount = 0});
    // Some kinds are on as soon as they are added; others wait for SetFlag.
    EXPECT_TRUE(achieve.GetFlag(kAchieveSkillTime));
    EXPECT_FALSE(achieve.GetFlag(kAchieveHeadKill));
    // The first round uses up the only head kill, so setting its flag again has no effect, whereas
    // the unlimited one comes on both times.
    for (const bool isOn : {true, false}) {
        achieve.SetFlag(kAchieveHeadKill, true);
        achieve.SetFlag(kAchieveNanoPick, true);
        EXPECT_EQ(achieve.GetFlag(kAchieveHeadKill), isOn);
        EXPECT_TRUE(achieve.GetFlag(kAchieveNanoPick));
    }
    // Clears what an event has switched on but not what is on from the start.
    achieve.ResetRoundFlags();
    EXPECT_FALSE(achieve.GetFlag(kAchieveNanoPick));
    EXPECT_TRUE(achieve.GetFlag(kAchieveSkillTime));

    EXPECT_FLOAT_EQ(ApplyStatBonusByType(achieve, kAchieveSkillTime, 200), 210);
    EXPECT_FLOAT_EQ(ApplyStatBonusByType(achieve, kAchieveBombTime, 200), 200);  // not there
    // A missing entry gives 0 for this kind, where the one above returns its input unchanged.
    EXPECT_FLOAT_EQ(ApplyStatBonusByType(achieve, kAchieveCoolTime, 200), 0);
    EXPECT_EQ(achieve.GetParam(kAchieveBombTime), -1);
}

TEST(Lookups, SpecialItemsAreFoundByKindAndBack) {
    // Kind 0 has a different item for each of the two grades, and both lead back to the same kind.
    for (const auto& [kind, grade, item] : {std::array{0, 1, 1257}, {0, 7, 1646}, {3, 9, 1265}, {12, 0, 1184}}) {
        EXPECT_EQ(GetSpecialItemId(kind, grade), item);
        EXPECT_EQ(GetSpecialItemKind(item), kind);
    }
    EXPECT_EQ(GetSpecialItemId(5, 0), kNoItem);
    EXPECT_EQ(GetSpecialItemKind(1), kNoItem);
}

TEST(Lookups, RingPointsBeginAlongZ) {
    std::vector<LTVector> points;
    MakeRingPoints(points, {1, 2, 3}, 10, 4);
    ASSERT_EQ(points.size(), 4u);
    // The first point lies 10 along Z from the centre and the second a quarter turn on, along X;
    // the height stays that of the centre.
    EXPECT_NEAR(VectorDistance(points[0], {1, 2, 13}), 0, 1e-4);
    EXPECT_NEAR(VectorDistance(points[1], {11, 2, 3}), 0, 1e-4);
    // A negative count adds no points and leaves the four in the list.
    MakeRingPoints(points, {}, 10, -1);
    EXPECT_EQ(points.size(), 4u);
}

}  // namespace
