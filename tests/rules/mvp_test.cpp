/*
 * Checks who is named best player of a round by kills or by damage, who may be a candidate, when
 * the notice is on at all, and what it tells of each player. One client listens for the notices;
 * TakeNotice reads the one that came and forgets it, so the next check sees only newer ones. Slots
 * 0 and 1 play on one side and slot 8 on the other, and a user number is 100 plus the slot.
 */
#include "protocol/match_notices.h"
#include "tests/rules/round_fixture.h"

namespace {

struct RoundMvp : RoundFixture {
    void SetUp() override {
        StartFight(kGameTypeOneWay);
        m_Client = engine.AddClient();
        for (const std::uint8_t slot : {0, 1, 8}) {
            Enter(slot, TeamOfSlot(slot));
            GetUserInfoSlot(slot)->nTeam = TeamOfSlot(slot);
        }
    }
    CCharacter& Player(int slot) { return *g_pCharacterMgr->GetCharacter(slot); }
    GAMEPROTO_SC_ROUNDMVP TakeNotice() {
        const auto notice = HeardOnce<GAMEPROTO_SC_ROUNDMVP>(m_Client, MSG_SC_ROUNDMVP);
        ForgetMessages();
        return notice;
    }

    HCLIENT m_Client;
};

TEST_F(RoundMvp, KillsDecideUnlessTwoHaveAsMany) {
    Player(0).m_nLifeKills = 3;
    Player(1).m_nLifeKills = 3;
    // The most kills of all, but on the side that has not won, so they must not count. The tie at
    // 3 then leaves the winners without a best killer.
    Player(8).m_nLifeKills = 9;
    EXPECT_FALSE(g_pRoundMgr->SendRoundMvpBestKiller(0));
    EXPECT_TRUE(Heard(m_Client, MSG_SC_ROUNDMVP).empty());
    Player(1).m_nLifeKills = 4;
    EXPECT_TRUE(g_pRoundMgr->SendRoundMvpBestKiller(0));
    const GAMEPROTO_SC_ROUNDMVP notice = TakeNotice();
    EXPECT_EQ(notice.m_nKind, 1);
    EXPECT_EQ(notice.m_nValues[0], 4);
    EXPECT_EQ(notice.m_nUserNumber, 101);
}

TEST_F(RoundMvp, DamageDecidesAmongTheWinners) {
    constexpr int kNobody = 6;
    EXPECT_FALSE(g_pRoundMgr->SendRoundMvpBestDamage(0));
    // Unlike the choice by kills, this one sends a notice even when it finds nobody and returns
    // false.
    EXPECT_EQ(TakeNotice().m_nKind, kNobody);
    Player(8).m_nLifeDamage = 50;
    EXPECT_FALSE(g_pRoundMgr->SendRoundMvpBestDamage(0)) << "none of them has done any";
    EXPECT_EQ(TakeNotice().m_nKind, kNobody);
    EXPECT_FALSE(g_pRoundMgr->SendRoundMvpBestDamage(3)) << "nobody has won";
    EXPECT_EQ(TakeNotice().m_nUserNumber, -1);
    Player(0).m_nLifeDamage = 300;
    EXPECT_TRUE(g_pRoundMgr->SendRoundMvpBestDamage(0));
    const GAMEPROTO_SC_ROUNDMVP notice = TakeNotice();
    EXPECT_EQ(notice.m_nUserNumber, 100);
    // 300 does not fit into a byte: 300 - 256 leaves 44.
    EXPECT_EQ(notice.m_nValues, (std::array<std::uint8_t, 3>{44, 0, 0})) << "there is room for 8 bits";
}

TEST_F(RoundMvp, MutantsWinAsTeam0) {
    GetRoomInfo()->nGameType = kGameTypeNano;
    Player(8).m_bNano = true;
    for (const std::uint8_t winner : {0, 1}) {
        // The nano flag decides here and not the team: slot 0 is of team 0, yet as a human he is a
        // candidate only when the winner is 1.
        EXPECT_EQ(IsRoundMvpCandidate(8, winner, &Player(8)), winner == 0);
        EXPECT_EQ(IsRoundMvpCandidate(0, winner, &Player(0)), winner == 1);
    }
}

TEST_F(RoundMvp, NeedsEnoughPlayersOnce) {
    const auto isOn = [](int gameType, int winType, int mostPlayers) {
        GetRoomInfo()->nGameType = gameType;
        GetRoomInfo()->nWinType = winType;
        g_pRoundMgr->m_nRoomMaxConnectUser = mostPlayers;
        return g_pRoundMgr->IsRoundMvpOn();
    };
    // Ten are enough and nine are not, a bot match is content with six, and where kills decide
    // even sixteen do not help.
    EXPECT_TRUE(isOn(kGameTypeOneWay, kWinByRounds, 10));
    EXPECT_FALSE(isOn(kGameTypeOneWay, kWinByRounds, 9));
    EXPECT_TRUE(isOn(kGameTypeBotTeamMatch, kWinByRounds, 6));
    EXPECT_FALSE(isOn(kGameTypeOneWay, kWinByKills, 16));
}

TEST_F(RoundMvp, NoticeDescribesThoseWhoPlayed) {
    Player(0).m_tMatchRecord.m_nUserNumber = 100;
    Player(0).m_nHealth = 66;
    Player(1).m_tMatchRecord.m_nUserNumber = 101;
    // He has a character and a match record like slot 0, so the observer flag alone keeps his
    // block empty. Slot 2 is empty because nobody is there.
    GetUserInfoSlot(1)->bObserver = true;
    GAMEPROTO_SC_ROUNDMVP notice;
    g_pRoundMgr->FillRoundMvpPlayerBlocks(notice);
    EXPECT_EQ(notice.m_Players[0].m_nUserNumber, 100);
    EXPECT_EQ(notice.m_Players[0].m_nHealth, 66);
    EXPECT_EQ(notice.m_Players[1].m_nUserNumber, -1) << "an observer in the round";
    EXPECT_EQ(notice.m_Players[2].m_nUserNumber, -1);
}

}  // namespace
