/*
 * Fails as soon as IsDebugMode answers anything but false.
 */
#include "engine/registry.h"

TEST(Exports, NeverADebugBuild) { EXPECT_FALSE(IsDebugMode()); }
