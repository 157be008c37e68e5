/*
 * Checks that a wreck created with a team number as its user value keeps that team in its flags
 * and names it in its creation message.
 */
#include "protocol/message_numbers.h"
#include "shell/globals.h"
#include "tests/support/match_fixture.h"

namespace {

TEST_F(MatchFixture, AWreckTellsItsTeamToEveryClient) {
    StartMatch();
    const BaseClass* const wreck =
        g_pServer->CreateObject(g_pServer->FindClass("Wave_OneWayBrokenHummerTower"), {.userValue = 1});
    ASSERT_NE(wreck, nullptr);
    RunFrames();
    // The mask leaves the low seven bits, so the eighth may be set.
    EXPECT_EQ(g_pCommon->Flags(wreck->m_hObject, FlagWord::User) & 0x7F, 1u);
    ASSERT_FALSE(engine.sent.creationMessages.empty());
    MessageReader message = engine.sent.creationMessages.back().Reader();
    EXPECT_EQ(message.ReadBits(16), MSG_SC_WAVEOBJECT_BROKEN_HUMMERTOWER);
    EXPECT_EQ(message.ReadBits(8), 1u);
    EXPECT_EQ(message.ReadBits(8), 4u);
}

}  // namespace
