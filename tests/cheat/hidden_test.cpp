/*
 * Plays a client that is asked at intervals for the checksum of the weapon in its hand. Ask lets
 * enough time pass for the next question, and Answer hands in a reply the way a message would:
 * first the heartbeat, then the sums. Offences come from wrong sums, too many unanswered
 * questions, too many empty replies, the wrong game type and shots before the respawn is
 * confirmed.
 */
#include "protocol/match_course.h"
#include "protocol/presence.h"
#include "tests/cheat/cheat_fixture.h"

namespace {

/// A client that is asked about its files.
struct Hidden : CheatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        g_pRoundMgr->m_bGameEnded = false;
        player = &AddPlayer(0, 0);
        player->m_hClient = engine.AddClient("asked");
        player->m_bRespawnAck = true;
        Arm(*player, kRifle);
        option = &Activate<CHiddenHackOption>();
        option->m_fHeartBeatIntervalTime = 2;
        // -1 turns both counts off, so a test sees just the limit it sets itself.
        option->m_nHeartBeatCheckMaxCount = option->m_nButeCheckMaxCount = -1;
        option->m_bCheckBute = true;
        HackHidden::Reset(player);
        ForgetMessages();
    }
    void TearDown() override { player->m_hClient = {}; }

    /// The next question.
    GAMEPROTO_SC_HEARTBEAT_CHECK Ask() {
        // Older questions are forgotten, since exactly one is expected. 2.5 s is more than the
        // interval of 2, so one is due at each call.
        ForgetMessages();
        HackHidden::Update(player, 2.5f);
        return HeardOnce<GAMEPROTO_SC_HEARTBEAT_CHECK>(player->m_hClient, MSG_SC_HEARTBEAT_CHECK);
    }
    void Answer(const HackHidden::ButeChecksum& sums, int gameType = kGameTypeTeamMatch) {
        GAMEPROTO_CS_HEARTBEAT_ACK answer;
        answer.m_nCrc = sums.m_nCrc;
        answer.m_nChecksum = sums.m_nChecksum;
        HackHidden::OnHeartBeatAck(player, gameType);
        HackHidden::CheckBute(player, answer);
    }
    int Offences() const { return player->m_HiddenHackInfo.m_nOffences; }

    Fighter* player = nullptr;
    CHiddenHackOption* option = nullptr;
};

}  // namespace

TEST_F(Hidden, ClientsKnowTheirWeapons) {
    EXPECT_EQ(Ask().m_nValue, kRifle);
    EXPECT_EQ(Ask().m_nValue, -1) << "one question at a time";
    const HackHidden::ButeChecksum right = HackHidden::WeaponButeChecksum(kRifle);
    Answer(right);
    EXPECT_EQ(Offences(), 0);
    Answer({7, 7});
    EXPECT_EQ(Offences(), 0) << "nobody has asked";

    Ask();
    // The server's data changes and the client still answers with the old sum. The sum is worked
    // out anew, so the two differ.
    Change(kRifle).AmmoDamage += 1;
    EXPECT_NE(HackHidden::WeaponButeChecksum(kRifle), right);
    Answer(right);
    EXPECT_EQ(Offences(), 1);
    Answer(right, kGameTypeNano);
    EXPECT_EQ(Offences(), 2) << "plays something else";
}

TEST_F(Hidden, SilenceIsCounted) {
    option->m_nHeartBeatCheckMaxCount = 3;
    // Three unanswered questions are tolerated, and the fourth is an offence.
    for (const int offences : {0, 0, 0, 1}) {
        Ask();
        EXPECT_EQ(Offences(), offences);
    }
    // Also sets the offences back to 0, from which the second half counts.
    HackHidden::Reset(player);
    option->m_nHeartBeatCheckMaxCount = -1;
    option->m_nButeCheckMaxCount = 2;
    for (const int offences : {0, 0, 1}) {
        Ask();
        // Zero sums aren't treated like wrong ones, which offend at once. Two of them are let
        // pass.
        Answer({0, 0});
        EXPECT_EQ(Offences(), offences);
    }
}

TEST_F(Hidden, BareHandsSettleNothingAndOffendNobody) {
    option->m_nButeCheckMaxCount = 2;
    // Without a weapon the question names none (-1), and ten empty answers stay free although the
    // limit is 2.
    player->m_pWeapon = nullptr;
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(Ask().m_nValue, -1);
        Answer({0, 0});
    }
    EXPECT_EQ(Offences(), 0);
}

TEST_F(Hidden, TheFirstReportsAfterARespawnAreForgiven) {
    option->m_nMaxSkipCount = 2;
    // Two packets are let pass. In the third round the unconfirmed respawn offends, and the first
    // question goes out as well.
    for (const int offences : {0, 0, 1}) {
        HackHidden::CheckOnFire(player, false);
        HackHidden::Update(player, 2.5f);
        EXPECT_EQ(Offences(), offences);
        EXPECT_EQ(Heard(player->m_hClient, MSG_SC_HEARTBEAT_CHECK).size(), static_cast<std::size_t>(offences));
        HackHidden::CountPacket(player);
    }
    HackHidden::CheckOnFire(player, true);
    EXPECT_EQ(Offences(), 1);
}
