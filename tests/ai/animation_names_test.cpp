/*
 * Checks which animation name comes out for an animation number and a weapon, both for monsters
 * and for soldiers. The fixture fills a small weapon table, the tests start a match on it and then
 * compare returned names with literal ones. An empty name means that there is no such animation
 * for that weapon. One test depends on the order of its calls, since the second blow has to follow
 * the choice made for the first.
 */
#include "ai/animation_names.h"

#include "tests/support/armoury.h"

namespace {

// The first four are positions in the list of weapon records below, so the order there must not
// change. 999 lies beyond that list.
constexpr std::uint16_t kRifle = 0, kSword = 1, kBareKnife = 2, kGrenade = 3, kUnknown = 999;

// Sword and bare knife share weapon class 7, but the second has no knife attack name. That is why
// animation 9 gives M-bigshot_slash for one and nothing for the other.
struct AnimationNames : Armoury {
    AnimationNames()
        : Armoury({"(WeaponClass 3) (GViewAnimName rifle)",
                   "(WeaponClass 7) (GViewAnimName sword) (GViewKnifeAttackAnimName slash) "
                   "(NormalShot1GviewAnimName one) (NormalShot2GviewAnimName two)",
                   "(WeaponClass 7) (GViewAnimName knife)", "(WeaponClass 6) (TargetSlot 4)"}) {}
};

TEST_F(AnimationNames, BelongToTheMonstersWeapon) {
    StartMatch();
    struct Case {
        int animation;
        std::uint16_t weapon;
        bool withoutWeapon, jump;
        const char* name;
    };
    // An unknown weapon gives no name unless the caller asks for the one without weapon: animation
    // 0 with 999 is empty, then M-idle. At the upper end 57 still has a name, while 58 and -1 have
    // none.
    for (const Case& one :
         {Case{0, kRifle, false, false, "M-idle-rifle"}, Case{6, kRifle, false, true, "M-run-rifle"},
          Case{8, kRifle, false, false, "M-shoot-rifle-upper"}, Case{17, kRifle, false, false, "M-shoot-rifle-upper"},
          Case{9, kSword, false, false, "M-bigshot_slash"}, Case{9, kBareKnife, false, false, ""},
          Case{37, kRifle, false, false, "M-HitRoundKick"}, Case{48, kRifle, false, false, ""},
          Case{0, kUnknown, false, false, ""}, Case{0, kUnknown, true, false, "M-idle"},
          Case{6, kNoWeapon, false, false, "M-run"}, Case{6, kRifle, true, true, "M_Jump02"},
          Case{9, kRifle, true, false, "M-combo2_nano"}, Case{16, kRifle, true, false, "M-combo1"},
          Case{49, kNoWeapon, false, false, "M-Land"}, Case{57, kNoWeapon, false, false, "M-Rturn"},
          Case{58, kNoWeapon, false, false, ""}, Case{-1, kNoWeapon, false, false, ""}})
        EXPECT_EQ(GetAIAnimationName(one.animation, one.weapon, one.withoutWeapon, one.jump), one.name)
            << one.animation << " with " << one.weapon;
}

// Animation 16 must repeat the name that 8 has just picked, so 8 is asked first. Forty rounds give
// both variants ample chance to turn up.
TEST_F(AnimationNames, OfBlowsComeInPairs) {
    StartMatch();
    std::map<std::string, int> pairs;
    for (int pair = 0; pair < 40; ++pair) {
        const std::string first = GetAIAnimationName(8, kSword, false);
        EXPECT_EQ(GetAIAnimationName(16, kSword, false), first);
        ++pairs[first];
    }
    EXPECT_EQ(pairs.size(), 2u);
    EXPECT_TRUE(pairs.contains("M-combo1_one") && pairs.contains("M-combo2_two"));
}

TEST_F(AnimationNames, OfSoldiersTellWhatTheyDoWithTheirWeapon) {
    StartMatch();
    EXPECT_EQ(GetWaveAIAnimationName(6, kGrenade, 0), "M-run-grenade");
    EXPECT_EQ(GetWaveAIAnimationName(6, kRifle, 0), "M-run");
    EXPECT_EQ(GetWaveAIAnimationName(8, kGrenade, 1), "M-shoot-grenade");
    EXPECT_EQ(GetWaveAIAnimationName(28, kRifle, 2), "M-c-idle");
    EXPECT_EQ(GetWaveAIAnimationName(8, kRifle, 0), "");
    EXPECT_EQ(GetWaveAIAnimationName(33, kGrenade, 0), "Hit-Stun");
    EXPECT_EQ(GetWaveAIAnimationName(34, kGrenade, 0), "");
}

}  // namespace
