/*
 * Computes the launch speed for a target 800 away and 120 higher, then flies the parabola for the
 * resulting time and expects to arrive there. Throws that can't be made are refused and leave the
 * caller's speed untouched.
 */
#include "nav/flight.h"

#include <gtest/gtest.h>

TEST(Flight, ThrownThingsLandWhereTheyShould) {
    float speed = 0, distance = 0, height = 0;
    ASSERT_TRUE(CalcLaunchSpeed(800, 120, 9.8f, 0.7f, speed));
    GetParabolaPoint(speed, 0.7f, CalcFlightTime(800, speed, 0.7f), 9.8f, distance, height);
    EXPECT_NEAR(distance, 800, 0.1);
    EXPECT_NEAR(height, 120, 0.1);
}

TEST(Flight, WhatCannotFlyIsTold) {
    float speed = 5;
    EXPECT_FALSE(CalcLaunchSpeed(800, 900, 9.8f, 0.7f, speed)) << "too flat";
    EXPECT_FALSE(CalcLaunchSpeed(0, 0, 9.8f, 0.7f, speed)) << "no way to go";
    EXPECT_EQ(speed, 5);
    EXPECT_EQ(CalcFlightTime(800, 0, 0), 0);
    EXPECT_EQ(CalcFlightTime(800, -5, 0), 0);
}
