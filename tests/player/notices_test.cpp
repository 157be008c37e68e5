/*
 * Checks the score messages players are sent and the choice of the ace. The fixture fills slots 1,
 * 4 and 6 and leaves gaps, so a slot can't be mistaken for a row of the board. Tests write scores
 * straight into the characters, call the sending or choosing method, and then read the messages
 * heard or the user number returned, which is 100 plus the slot.
 */
#include "protocol/notices.h"

#include "player/player_obj.h"
#include "player/score_board.h"
#include "protocol/round.h"
#include "protocol/score_board.h"
#include "tests/player/combat_fixture.h"

namespace {

struct Notices : CombatFixture {
    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        for (std::uint8_t slot : {1, 4, 6}) AddPlayer(slot, slot % 2);
        ForgetMessages();
    }
    // For the slots that SetUp fills. The cast to a reference throws if another kind of character
    // is there.
    static CPlayerObj& Player(int slot) { return dynamic_cast<CPlayerObj&>(*g_pCharacterMgr->GetCharacter(slot)); }
    static void SetScore(int slot, int kills, int deaths, int damage, int health) {
        CPlayerObj& player = Player(slot);
        player.m_tScore[kScoreKills] = kills;
        player.m_tScore[kScoreDeaths] = deaths;
        player.m_tScore[kScoreDamageGiven] = damage;
        player.m_nHealth = health;
    }
};

}  // namespace

TEST_F(Notices, ShowHealthByGameType) {
    // The health shown is cut by game type: 151 becomes 125 in a team match and 300 becomes 200 in
    // a death match, while the AI and nano types show it uncut.
    const struct {
        int gameType, health, shown;
    } cases[] = {{kGameTypeTeamMatch, 100, 100},  {kGameTypeTeamMatch, 151, 125}, {kGameTypeDeathMatch, 150, 150},
                 {kGameTypeDeathMatch, 300, 200}, {kGameTypeAI, 300, 300},        {kGameTypeNano3, 5000, 5000}};
    for (const auto& [gameType, health, shown] : cases) {
        GetRoomInfo()->nGameType = gameType;
        Player(1).m_nHealth = health;
        ForgetMessages();
        Player(1).SendAIScore();
        EXPECT_EQ(HeardOnce<GAMEPROTO_SC_SCORE>({}, MSG_SC_SCORE).m_nHealth, shown) << gameType;
    }
}

TEST_F(Notices, SendTheScoreBoardEverySeventhTime) {
    CPlayerObj& player = Player(1);
    player.OnScoreInfoOnOff();
    EXPECT_TRUE(Heard({}, MSG_SC_ALLSCORES).empty()) << "it is closed";
    player.m_bScoreBoard = true;
    SetScore(6, 3, 2, 0, 80);
    // One board in these seven calls and a second at the eighth: the first call with an open board
    // sends, and the next follows seven calls later. The call while it was closed doesn't count.
    for (int i = 0; i < 7; ++i) player.OnScoreInfoOnOff();
    const auto board = HeardOnce<GAMEPROTO_SC_ALLSCORES>({}, MSG_SC_ALLSCORES);
    ASSERT_EQ(board.m_Rows.size(), 3u);
    // Rows follow the slots without gaps, so slot 6 is in the third row.
    EXPECT_EQ(board.m_Rows[2].m_nUserNumber, 106);
    EXPECT_EQ(board.m_Rows[2].m_nKills, 3);
    EXPECT_EQ(board.m_nTeamScores.size(), 2u);
    player.OnScoreInfoOnOff();
    EXPECT_EQ(Heard({}, MSG_SC_ALLSCORES).size(), 2u);
}

TEST_F(Notices, SendEverybodyTheSameScoreBoardUntilItIsRenewed) {
    // Player 4 asks, and row 0 belongs to slot 1, the lowest one filled.
    const auto shownKills = [this] {
        ForgetMessages();
        Player(4).SendScoreBoardOnce();
        return HeardOnce<GAMEPROTO_SC_ALLSCORES>({}, MSG_SC_ALLSCORES).m_Rows[0].m_nKills;
    };
    SetScore(1, 1, 0, 0, 90);
    EXPECT_EQ(shownKills(), 1);
    SetScore(1, 2, 0, 0, 90);
    {
        // While this object lives, the first request builds the board and later ones get the same
        // until Renew. When it goes out of scope, boards are built afresh, so the 4 set last is
        // seen at once.
        SharedScoreBoard board;
        EXPECT_EQ(shownKills(), 2) << "not the one from before";
        SetScore(1, 3, 0, 0, 90);
        EXPECT_EQ(shownKills(), 2);
        board.Renew();
        EXPECT_EQ(shownKills(), 3);
        SetScore(1, 4, 0, 0, 90);
    }
    EXPECT_EQ(shownKills(), 4);
}

TEST_F(Notices, TellWhoIsTheAce) {
    const auto ace = [] { return Player(1).SelectAceUser(); };
    EXPECT_EQ(ace(), -1) << "nobody has a kill";
    // Both are equal in everything that is compared. The changes below show the order: kills, then
    // fewer deaths, then damage, then health.
    SetScore(1, 2, 1, 50, 90);
    SetScore(4, 2, 1, 50, 90);
    EXPECT_EQ(ace(), 101) << "the lower slot";
    g_pRoundMgr->m_nAceUser = 104;
    EXPECT_EQ(ace(), 104) << "an equal doesn't replace him";
    SetScore(1, 2, 1, 50, 91);
    EXPECT_EQ(ace(), 101);
    // 60 damage against 50 outweighs 1 health against 91.
    SetScore(4, 2, 1, 60, 1);
    EXPECT_EQ(ace(), 104);
    // No deaths against one outweighs the damage.
    SetScore(6, 2, 0, 0, 1);
    EXPECT_EQ(ace(), 106);
    GetUserInfoSlot(1)->bObserver = true;  // behind an empty slot everybody keeps his own flag
    // Slot 4 is the second player, index 1 in a list without gaps. If flags were looked up that
    // way, he would get the one of slot 1 and be passed over.
    SetScore(4, 3, 9, 0, 1);
    EXPECT_EQ(ace(), 104);
}
