#include "protocol/purchase.h"

#include "equipment/armor.h"
#include "protocol/items.h"
#include "tests/player/life_fixture.h"

namespace {

constexpr std::uint16_t kHelmet = 130, kBodyArmor = 131;  // of the sample

struct ArmorRequests : LifeFixture {
    ArmorRequests() : LifeFixture({""}) {}

    void SetUp() override {
        StartFight(kGameTypeTeamMatch);
        player = &AddPlayer(0, 0);
        GetUserInfoSlot(0)->aDressItemInfoIndex = {kHelmet, kBodyArmor, -1, -1, -1, -1, -1};
        g_pRoundMgr->GetRespawnInfo(0)->m_fBuyTimeLeft = 1;
    }
    int PutOn(std::uint8_t slot, std::uint16_t item) {
        ForgetMessages();
        GAMEPROTO_CS_SETARMOR_REQ request{.m_nSlot = slot, .m_nItemId = item};
        request.m_nSequence = static_cast<std::uint8_t>(player->m_nLastSequence + 1);
        MessageWriter message;
        request.Write(message);
        EXPECT_TRUE(player->OnSetArmorReq(message));
        const auto results = Heard<GAMEPROTO_SC_SETARMOR_RESULT>(*player, MSG_SC_SETARMOR_RESULT);
        return results.size() == 1 ? results[0].m_nResult : -1;
    }

    CPlayerObj* player = nullptr;
};

}  // namespace

TEST_F(ArmorRequests, AnswerWhyNot) {
    EXPECT_EQ(PutOn(1, 1234), 4) << "not his";
    EXPECT_EQ(PutOn(2, kBodyArmor), 4) << "only against mutants";
    for (const int slot : {3, 255}) EXPECT_EQ(PutOn(static_cast<std::uint8_t>(slot), kBodyArmor), 4) << slot;
    player->m_anArmorIndex[0] = 7;
    EXPECT_EQ(PutOn(0, kHelmet), 5);
    GetRoomInfo()->nStartMoney = 1;
    player->m_nGameMoney = 599;
    EXPECT_EQ(PutOn(1, kBodyArmor), 7);
    g_pRoundMgr->GetRespawnInfo(0)->m_fBuyTimeLeft = 0;
    EXPECT_EQ(PutOn(1, kBodyArmor), 6);
}

TEST_F(ArmorRequests, TakeThePrice) {
    if (AcquireArmor(kHelmet) == kNoArmor) GTEST_SKIP() << "armour isn't built yet";
    EXPECT_EQ(PutOn(0, kHelmet), 0) << "free without a money setting";
    GetRoomInfo()->nStartMoney = 1;
    player->m_nGameMoney = 600;
    EXPECT_EQ(PutOn(1, kBodyArmor), 1);
    EXPECT_EQ(player->m_nGameMoney, 0);
}
