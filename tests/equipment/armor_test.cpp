/*
 * Sends single hits through CArmor::AbsorbDamage and then works the shared pool behind
 * AcquireArmor, GetArmor and ReleaseArmor. The table test builds a fresh CArmor for each row, sets
 * its fields directly and reads back the damage and level that AbsorbDamage changes by reference.
 * The pool tests go by number instead: a number stays taken until it is released, and what an
 * earlier wearer did to the armour must not reach the next one.
 */
#include "equipment/armor.h"
#include "character/damage_types.h"
#include "tests/support/armoury.h"

#include <set>

namespace {

// Items of the sample: a helmet (level 0, half a point for each point of damage), and body armour (level 1, 0.8
// points).
constexpr std::uint32_t kHelmet = 130;
constexpr std::uint32_t kBodyArmor = 131;

// A weapon's place in this list is the number that the cases use: 0 is their default, 1 is the
// knife. The knife also has a ratio of 0.5 for body armour, yet its whole hit gets through, so the
// ratio doesn't decide that case.
struct Armor : Armoury {
    Armor()
        : Armoury({"(ArmorDamageRatioPerNode0 0 0.25 0.5 0 0.25) (ArmorDamageRatioPerNode1 0.5 0.01 0.25 0 0.6)",
                   "(WeaponClass 7) (SubType 4) (ArmorDamageRatioPerNode1 0.5)"}) {}
    void SetUp() override { StartFight(kGameTypeTeamMatch); }
};

// A shot of 40 at ratio 0.5 leaves 20 to stop, which costs 20 * 0.8 = 16 of 100 points. When 5
// should be stopped at a cost of 4 and just 3 points are left, the team match lets 6 through and
// keeps the extra points. Wave stops all 5, taking the fourth point from the extra ones (10
// becomes 9) or waiving it if there are none.
TEST_F(Armor, LetsPartOfAHitThroughAndWearsOut) {
    const struct {
        const char* what;
        int gameType, damageType, hitNode;
        std::uint8_t points;
        std::uint16_t extra;
        int damage, through;
        int pointsLeft, extraLeft;
        // These two stay last, so that rows which use body armour and weapon 0 can leave them out.
        std::uint32_t item = kBodyArmor;
        std::uint16_t weapon = 0;
    } cases[] = {
        {"a shot", kGameTypeTeamMatch, kDamageShot, 0, 100, 0, 40, 20, 84, 0},
        {"more than is left", kGameTypeTeamMatch, kDamageShot, 0, 3, 10, 10, 6, 0, 10},
        {"the extra points", kGameTypeTeamMatch, kDamageShot, 0, 0, 3, 10, 6, 0, 0},
        {"none left", kGameTypeTeamMatch, kDamageShot, 0, 0, 0, 10, 10, 0, 0},
        {"a node that isn't covered", kGameTypeTeamMatch, kDamageShot, 1, 100, 0, 10, 10, 100, 0},
        {"no such node", kGameTypeTeamMatch, kDamageShot, -1, 100, 0, 10, 10, 100, 0},
        {"an explosion", kGameTypeTeamMatch, kDamageExplosion, 0, 100, 0, 10, 6, 96, 0},
        {"an explosion on a helmet", kGameTypeTeamMatch, kDamageExplosion, 1, 100, 0, 10, 5, 98, 0, kHelmet},
        {"a fall", kGameTypeTeamMatch, kDamageFall, 0, 100, 0, 10, 10, 100, 0},
        {"a knife that pierces", kGameTypeTeamMatch, kDamageMelee, 0, 100, 0, 10, 10, 100, 0, kBodyArmor, 1},
        {"against monsters", kGameTypeAI, kDamageShot, 0, 100, 0, 10, 6, 96, 0},
        {"twice lowered", kGameTypeVazu6, kDamageShot, 0, 100, 0, 40, 10, 76, 0},
        {"a strike in Wave", kGameTypeWave, 18, 0, 100, 0, 10, 6, 96, 0},
        {"all points in Wave", kGameTypeWave, kDamageShot, 0, 3, 10, 10, 5, 0, 9},
        {"forgiven in Wave", kGameTypeWave, kDamageShot, 0, 3, 0, 10, 5, 0, 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        GetRoomInfo()->nGameType = each.gameType;
        CArmor armor;
        armor.SetArmorItem(each.item);
        armor.m_nPoints = each.points;
        armor.m_nExtraPoints = each.extra;
        // Neither armour of the sample has level 3, so a 3 afterwards means that AbsorbDamage left
        // the level alone.
        int damage = each.damage, level = 3;
        armor.AbsorbDamage(each.damageType, each.hitNode, damage, each.weapon, level);
        EXPECT_EQ(damage, each.through);
        EXPECT_EQ(armor.GetArmorPoints(), each.pointsLeft);
        EXPECT_EQ(armor.GetExtraArmorPoints(), each.extraLeft);
        const bool hasHelped = each.through != each.damage;
        EXPECT_EQ(level, !hasHelped ? 3 : each.item == kHelmet ? 0 : 1);
    }
}

// A free place is kept for its old kind while others are free: body armour passes over the
// helmet's place, and the next helmet gets it back with full points.
TEST_F(Armor, OfThePoolIsUsedAgain) {
    const int first = AcquireArmor(kHelmet), second = AcquireArmor(kHelmet);
    EXPECT_NE(first, second);
    GetArmor(first)->EnableExtraArmor();
    GetArmor(first)->ClearArmorPoints();
    ReleaseArmor(first);
    EXPECT_NE(AcquireArmor(kBodyArmor), first);
    EXPECT_EQ(AcquireArmor(kHelmet), first);
    EXPECT_EQ(GetArmor(first)->GetArmorPoints(), 100);
    EXPECT_EQ(GetArmor(first)->GetExtraArmorPoints(), 1000);
    // Extra points read as 0 while the armour isn't equipped.
    GetArmor(first)->m_bEquipped = false;
    EXPECT_EQ(GetArmor(first)->GetExtraArmorPoints(), 0);
    ReleaseArmor(first);  // as the curse has left it
    EXPECT_EQ(AcquireArmor(kHelmet), first);
    EXPECT_EQ(GetArmor(first)->GetArmorPoints(), 100);
    EXPECT_EQ(AcquireArmor(0xFFFFFFFF), kNoArmor);
}

TEST_F(Armor, NeverRunsOutOfNumbers) {
    // A set drops duplicates, so its size shows that the numbers differ, and its first element is
    // the lowest of them.
    std::set<int> worn;
    for (std::size_t i = 0; i < kMaxArmors; ++i) worn.insert(AcquireArmor(kHelmet));
    EXPECT_EQ(worn.size(), kMaxArmors);
    EXPECT_EQ(*worn.begin(), 0);
    EXPECT_EQ(AcquireArmor(kBodyArmor), kNoArmor);
    ReleaseArmor(5);
    EXPECT_EQ(AcquireArmor(kBodyArmor), 5) << "another kind takes a free place";
    EXPECT_EQ(GetArmor(5)->m_nItemId, kBodyArmor);
    // Numbers without an armour give null, and releasing them does nothing.
    for (const int none : {-1, 128, 255}) {
        EXPECT_EQ(GetArmor(none), nullptr);
        ReleaseArmor(none);
    }
}

}  // namespace
