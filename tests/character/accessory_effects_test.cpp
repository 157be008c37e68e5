/*
 * Fills a user's accessories by hand and checks that loading his slot adds up equal effects, here
 * 10 + 15 = 25, while main functions are judged separately.
 */
#include "character/accessory_effects.h"

#include "shell/room_info.h"

#include <gtest/gtest.h>

TEST(AccessoryEffects, AddUpAndMayLackAMainFunction) {
    UserInfo& user = *GetUserInfoSlot(3);
    user = {};
    user.bInUse = true;
    user.tAccessory[0] = {.nMainFunction = 0, .tEffect = {{{.nId = kAccessoryReflect, .nValue = 10}}}};
    user.tAccessory[1] = {.nMainFunction = 1, .tEffect = {{{.nId = kAccessoryReflect, .nValue = 15}}}};
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;

    AccessoryEffects effects;
    effects.LoadSlot(3);
    EXPECT_EQ(effects.GetValue(3, kAccessoryReflect), 25);
    EXPECT_EQ(effects.GetValue(3, kAccessoryHeal), 0);

    // The state takes the second one's 15 out of the sum, while the inactive first one still gives
    // its 10.
    user.tAccessory[1].nState = 2;
    user.tAccessory[0].bActive = false;
    effects.LoadSlot(3);
    EXPECT_EQ(effects.GetValue(3, kAccessoryReflect), 10) << "anew, and without the one that doesn't count";
    EXPECT_FALSE(effects.HasMainFunction(3, 0)) << "switched off";
    EXPECT_TRUE(effects.HasMainFunction(3, 1)) << "only its effects don't count";
    // Takes effect without another LoadSlot.
    GetRoomInfo()->nGameType = kGameTypeVazu6;
    EXPECT_FALSE(effects.HasMainFunction(3, 1));
    // The slot outlives this test.
    user = {};
}
