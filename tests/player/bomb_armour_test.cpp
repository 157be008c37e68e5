/*
 * Sends armour requests and bomb notices through a player object and reads the answers from the
 * messages that the engine has recorded. SetUp gives the player in slot 0 three dress items and
 * time to buy, so that a test has to spoil only the condition it is about. PutOn makes the whole
 * round trip and returns the result code. The tests about the bomb start from the same player.
 */
#include "protocol/purchase.h"

#include "equipment/explosive.h"
#include "protocol/items.h"
#include "protocol/notices.h"
#include "tests/player/life_fixture.h"

namespace {

constexpr std::uint16_t kHelmet = 130, kBodyArmor = 131, kRuby = 170;  // of the sample

struct ArmorRequests : LifeFixture {
    ArmorRequests() : LifeFixture({""}) {}

    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
        GetUserInfoSlot(0)->aDressItemInfoIndex = {kHelmet, kBodyArmor, kRuby, -1, -1, -1, -1};
        g_pRoundMgr->GetRespawnInfo(0)->m_fBuyTimeLeft = 1;
    }
    // Returns -1 unless exactly one answer was heard, so a missing or doubled answer fails against
    // each code the tests expect.
    int PutOn(std::uint8_t slot, std::uint16_t item) {
        ForgetMessages();
        GAMEPROTO_CS_SETARMOR_REQ request{.m_nSlot = slot, .m_nItemId = item};
        // The request carries the number after the last one the player has taken; the cast wraps
        // 255 to 0.
        request.m_nSequence = static_cast<std::uint8_t>(player->m_nLastSequence + 1);
        MessageWriter message;
        request.Write(message);
        EXPECT_TRUE(player->OnSetArmorReq(message));
        const auto results = Heard<GAMEPROTO_SC_SETARMOR_RESULT>(*player, MSG_SC_SETARMOR_RESULT);
        return results.size() == 1 ? results[0].m_nResult : -1;
    }

    CPlayerObj* player = nullptr;
};

struct Planting : ArmorRequests {};

}  // namespace

TEST_F(ArmorRequests, AnswerWhyNot) {
    EXPECT_EQ(PutOn(1, 1234), 4) << "not his";
    EXPECT_EQ(PutOn(2, kBodyArmor), 4) << "only against mutants";
    for (const int slot : {3, 255}) EXPECT_EQ(PutOn(static_cast<std::uint8_t>(slot), kBodyArmor), 4) << slot;
    player->m_anArmorIndex[0] = 7;
    EXPECT_EQ(PutOn(0, kHelmet), 5);
    GetRoomInfo()->nStartMoney = 1;
    // One short of the price, which TakeThePrice pays in full with 600.
    player->m_nGameMoney = 599;
    EXPECT_EQ(PutOn(1, kBodyArmor), 7);
    // The money is still short, so the 6 shows that the time is checked before the price.
    g_pRoundMgr->GetRespawnInfo(0)->m_fBuyTimeLeft = 0;
    EXPECT_EQ(PutOn(1, kBodyArmor), 6);
}

TEST_F(ArmorRequests, TakeThePrice) {
    EXPECT_EQ(PutOn(0, kRuby), 4) << "no armour";
    EXPECT_EQ(PutOn(0, kHelmet), 0) << "free without a money setting";
    EXPECT_EQ(PutOn(1, kHelmet), 4) << "he has one head";
    GetRoomInfo()->nStartMoney = 1;
    player->m_nGameMoney = 600;
    // A paid piece answers 1 where the free one answered 0.
    EXPECT_EQ(PutOn(1, kBodyArmor), 1);
    EXPECT_EQ(player->m_nGameMoney, 0);
}

/// It would be gone with his next life.
TEST_F(ArmorRequests, AreOnlyForTheLiving) {
    GetRoomInfo()->nStartMoney = 1;
    player->m_nGameMoney = 600;
    player->m_bAlive = false;
    EXPECT_EQ(PutOn(0, kHelmet), 4);
    EXPECT_EQ(player->m_nGameMoney, 600);
}

TEST_F(Planting, IsSeenByAll) {
    const CPlayerObj& enemy = AddPlayer(8, 1);
    const auto plant = [&](std::uint8_t slot) {
        ForgetMessages();
        player->OnStartSetupC4({.m_fTime = 3.5f, .m_nPlayer = slot});
        return Heard<GAMEPROTO_SC_START_SETUP_C4>(enemy, MSG_SC_START_SETUP_C4);
    };
    for (const std::uint8_t nobody : {std::uint8_t{1}, kNoPlayer}) EXPECT_TRUE(plant(nobody).empty()) << +nobody;
    for (const std::uint8_t slot : {std::uint8_t{0}, std::uint8_t{8}}) {  // also of others
        const auto notices = plant(slot);
        ASSERT_EQ(notices.size(), 1u);
        EXPECT_EQ(notices[0].m_nPlayer, slot);
        EXPECT_EQ(notices[0].m_fTime, 3.5f);
        EXPECT_FALSE(notices[0].m_bKit);
    }
}

TEST_F(Planting, LateJoinersLearnWhereTheBombIs) {
    ASSERT_TRUE(g_pExplosive);
    // Site and timer are set first, so that the silence of the first call is due to the state
    // alone.
    g_pExplosive->m_nSite = 1;
    g_pExplosive->m_fTimer = 12;
    player->SendBombInfoToIntruder();
    EXPECT_EQ(CountHeard(*player, MSG_SC_C4_INFO_FOR_INTRUDER), 0u) << "nobody has planted it";
    g_pExplosive->m_nState = BombState::Planted;
    player->SendBombInfoToIntruder();
    const auto notices = Heard<GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY>(*player, MSG_SC_C4_INFO_FOR_INTRUDER);
    ASSERT_EQ(notices.size(), 1u);
    EXPECT_EQ(notices[0].m_fTimeLeft, 12);
    EXPECT_EQ(notices[0].m_nSite, 1);
}
