/*
 * Checks how messages lie bit by bit on the wire, above all the big one that describes a running
 * match. The match is filled with values that count up along the expected order, packed, and then
 * read by hand in pieces of fixed width, so a field that is swapped, missing or of another width
 * breaks the row at its place. At the end the same packed message is unpacked and packed again,
 * and the bytes must not differ.
 */
#include "protocol/items.h"
#include "protocol/running_game.h"
#include "protocol/server_app.h"
#include "protocol/throwing.h"

#include <gtest/gtest.h>

#include "tests/protocol/round_trip.h"

namespace {

TEST(ServerAppMessages, RoundTrip) {
    ExpectRoundTrips<PROTO_SERVERAPPMSG_INIT, GAMEPROTO_SC_AIITEM_DEC, GAMEPROTO_SC_REMOVEGRENADE>();
    EXPECT_EQ(BitsAfterNumber<PROTO_SERVERAPPMSG_INIT>(), 41u);
}

/// Reads numbers of one width that follow one another.
void ExpectRow(MessageReader& message, unsigned width, int count, std::uint32_t first) {
    // ASSERT_EQ leaves just this helper, so after a broken row the test reads on from the wrong
    // place; the first failure is the one to look at.
    for (int i = 0; i < count; ++i)
        ASSERT_EQ(message.ReadBits(width), first + static_cast<std::uint32_t>(i)) << "bit " << message.BitPosition();
}

/// The order of the fields, by values that count up along it.
TEST(ServerAppMessages, RunningMatchInWireOrder) {
    GAMEPROTO_SC_GAME_RUNNING_INFO info;
    RoomExtInfo& match = info.m_Match;
    match.bResumed = match.bRoundCounts = match.bBombDropped = true;
    for (int team = 0; team < 16; ++team) match.tTeam[team] = {4 * team, 4 * team + 1, 4 * team + 2, 4 * team + 3};
    match.fRoundPlayTime = 2.5f;
    match.nBombPlanter = 70000;
    match.nGrenadeCount = 5;
    match.tGrenade[4] = {.nWeapon = 7, .velocity = {0, 0, 8}, .fTime = 9, .nThrower = 10};
    // A reason travels in 8 bits, so of 256 to 262 the low bytes 0 to 6 arrive.
    for (int reason = 0; reason < 7; ++reason) match.anRoundEndReason[reason] = 256 + reason;
    ResumeRecord& user = match.tSlot[0];
    user = {.bInUse = true, .nUserNumber = 100, .nHealth = 101, .anScore = {102, 103, 104, 105, 106, 107, 108}};
    user.bPresent = true;
    user.fBuyTime = 30;
    user.nWeaponSlot = 6;
    for (std::uint16_t slot = 0; slot < 8; ++slot) user.tWeapon[slot] = {slot, false, 50, 51};
    user.anExtra = {52, 53};
    user.position.z = 54;
    // Sent in 16 bits: 70000 - 65536 = 4464, which begins the row of eleven that ends with the
    // last shot count, 4474.
    user.nEP = 70000;
    user.nGP = 4465;
    user.nBaseEP = 4466;
    user.nBaseGP = 4467;
    for (std::uint16_t i = 0; i < 7; ++i) user.anShotCount[i] = 4468 + i;
    for (std::uint16_t i = 0; i < 11; ++i) {
        user.anCounterA[i] = 200 + 2 * i;
        user.anCounterB[i] = 201 + 2 * i;
    }
    user.anResult = {1, 2, 3};
    user.nResult = 300;
    user.nLastResult = 4;
    user.nItemCount = 5;
    // The serial number isn't sent: 32 + 16 + 3 * 32 bits make the 144 of an item, and after 62
    // and 63 comes 66.
    user.tItem[29] = {.nId = 60, .nType = 61, .nValue = 62, .nCount = 63, .nSerial = 64, .nUses = 66};
    match.tSlot[15].nUserNumber = 115;

    const MessageWriter packed = Pack(MSG_SC_GAME_RUNNING_INFO, info);
    MessageReader message = packed;
    message.ReadBits(16);
    EXPECT_EQ(message.ReadBits(1), 1u);
    ExpectRow(message, 32, 64, 0);
    EXPECT_EQ(message.ReadBits(2), 2u);
    EXPECT_EQ(message.ReadFloat(), 0);
    EXPECT_EQ(message.ReadFloat(), 2.5f);
    message.ReadBits64();
    EXPECT_EQ(message.ReadBits(1), 0u);
    message.ReadFloat();
    EXPECT_EQ(message.ReadBits(32), 70000u);
    EXPECT_EQ(message.ReadBits(1), 1u);
    message.ReadPosition();
    EXPECT_EQ(message.ReadBits(8), 5u);
    // Four grenades of 16 + 2 * 96 + 32 + 8 = 248 bits are passed over to reach the fifth.
    for (int i = 0; i < 4 * 248 / 8; ++i) message.ReadBits(8);
    EXPECT_EQ(message.ReadBits(16), 7u);
    message.ReadPosition();
    EXPECT_EQ(message.ReadPosition().z, 8);
    EXPECT_EQ(message.ReadFloat(), 9);
    EXPECT_EQ(message.ReadBits(8), 10u);
    ExpectRow(message, 8, 7, 0);

    const std::size_t slotStart = message.BitPosition();
    EXPECT_EQ(message.ReadBits(1), 1u);
    ExpectRow(message, 32, 9, 100);
    EXPECT_EQ(message.ReadBits(2), 2u);
    message.ReadFloat();
    EXPECT_EQ(message.ReadFloat(), 30);
    EXPECT_EQ(message.ReadBits(8), 6u);
    for (std::uint32_t slot = 0; slot < 8; ++slot) {
        // The slot's number together with its flag of one bit, which is false and adds nothing.
        EXPECT_EQ(message.ReadBits(17), slot);
        ExpectRow(message, 16, 2, 50);
    }
    ExpectRow(message, 32, 2, 52);
    EXPECT_EQ(message.ReadPosition().z, 54);
    EXPECT_EQ(message.ReadRotation().w, 1);
    ExpectRow(message, 16, 11, 4464);
    ExpectRow(message, 16, 22, 200);
    ExpectRow(message, 8, 3, 1);
    EXPECT_EQ(message.ReadBits(16), 300u);
    ExpectRow(message, 8, 2, 4);
    for (int i = 0; i < 29 * 144 / 8; ++i) message.ReadBits(8);
    EXPECT_EQ(message.ReadBits(32), 60u);
    EXPECT_EQ(message.ReadBits(16), 61u);
    ExpectRow(message, 32, 2, 62);
    EXPECT_EQ(message.ReadBits(32), 66u);
    const std::size_t slotBits = message.BitPosition() - slotStart;
    // All 16 slots take the same room, used or not, and nothing follows the last.
    EXPECT_EQ(packed.BitCount(), slotStart + 16 * slotBits);

    bool isRight = false;
    auto received = Unpack<GAMEPROTO_SC_GAME_RUNNING_INFO>(packed, isRight);
    EXPECT_TRUE(isRight);
    EXPECT_EQ(received.m_Match.tSlot[0].nEP, 70000 - 65536);
    ExpectSameBytes(Pack(MSG_SC_GAME_RUNNING_INFO, received), packed);
}

}  // namespace
