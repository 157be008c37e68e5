#include "character/character.h"

#include <gtest/gtest.h>

TEST(Character, KeepsTheUseOfEachWeaponApart) {
    CCharacter character;
    character.SetWeaponUse(0, 2, {kNoWeapon, 65535, 4000000000u});
    character.SetWeaponUse(1, 0, {7, 1, 2});

    const WeaponUse melee = character.GetWeaponUse(0, 2);
    EXPECT_EQ(melee.m_nWeaponId, kNoWeapon);
    EXPECT_EQ(melee.m_nHitsTaken, 65535);
    EXPECT_EQ(melee.m_nHits, 4000000000u);
    EXPECT_EQ(character.GetWeaponUse(1, 0).m_nWeaponId, 7);
    EXPECT_EQ(character.m_tScore[kScoreAssists], 0);
}
