// What time does to a player.

#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "tests/support/fighters.h"

namespace {

// Counts updates that run to their end and grabs that are released, and keeps the real weapon
// changes out of these tests.
struct TimedPlayer : CPlayerObj {
    void OnUpdated() override { ++m_nUpdates; }
    void SendChangeRealWeapon() override {}
    bool ChangeToModeWeaponB() override { return ++m_nReleases > 0; }

    int m_nUpdates = 0;
    int m_nReleases = 0;
};

class PlayerUpdate : public FightFixture {
protected:
    void Start(int gameType) {
        StartFight(gameType);
        GetRoomInfo()->bStartWithAnyPlayer = false;
        g_pRoundMgr->m_bEverybodyReady = true;
        player = &Add<TimedPlayer>(0, 0);
        // A first update sets the time from which the next one counts, so that later calls measure
        // just their own seconds.
        Pass(0.1f);
    }
    /// One update, so many seconds after the last one.
    void Pass(float seconds) {
        // Makes the update due almost at once, so it falls into the one long frame and sees the
        // whole span.
        g_pServer->SetNextUpdate(player->m_hObject, 0.001f);
        engine.RunFrame(seconds);
    }

    TimedPlayer* player = nullptr;
};

TEST_F(PlayerUpdate, TimedStatesEnd) {
    Start(kGameTypeTeamMatch);
    player->m_bSprint = true;
    player->m_fSprintTime = 2;
    player->m_bSuperMode = true;
    player->m_fSuperModeTime = 2.5f;
    // Both states draw on the same 10 seconds. Together they use 2 per second: 8 are gone after
    // four seconds, and all 10 after five.
    player->m_bRappelSlide = player->m_bRoundKick = true;
    player->m_fProtectedTime = 10;
    Pass(2);
    EXPECT_FALSE(player->m_bSprint);
    EXPECT_TRUE(player->m_bSuperMode);
    Pass(2);
    EXPECT_FALSE(player->m_bSuperMode);
    EXPECT_TRUE(player->m_bRappelSlide);
    Pass(1);
    EXPECT_FALSE(player->m_bRoundKick) << "two states use up their time twice as fast";

    // A negative time, one above the allowed range and one that is no number could otherwise last
    // very long or for ever. The next update ends them.
    for (const float impossible : {-1.0f, 31.0f, NAN}) {
        player->m_bSuperMode = true;
        player->m_fSuperModeTime = impossible;
        Pass(0.1f);
        EXPECT_FALSE(player->m_bSuperMode) << impossible;
    }
}

TEST_F(PlayerUpdate, TimesCountFromTheirStart) {
    Start(kGameTypeTeamMatch);
    RunFrames(114);  // the next update is near, and the last one far away
    // Both timers start long after the last update. If the next one charged them with the whole
    // span since then, they would end too early. One second has to end between 56 and 68 frames,
    // two between 116 and 128.
    player->StartSuperModeFor(1);
    player->ArmKickTimer(2);
    RunFrames(56);
    EXPECT_TRUE(player->m_bSuperMode);
    RunFrames(12);
    EXPECT_FALSE(player->m_bSuperMode);
    RunFrames(48);
    EXPECT_TRUE(player->IsBeingKicked());
    RunFrames(12);
    EXPECT_FALSE(player->IsBeingKicked());
}

TEST_F(PlayerUpdate, PlayingIsRewardedLaterAgainstMonsters) {
    for (const auto& [gameType, length] : {std::pair{kGameTypeTeamMatch, 280}, {kGameTypeAI, 600}}) {
        SCOPED_TRACE(gameType);
        // The same player serves both game types; only the room's type changes for the second.
        if (!player) Start(gameType);
        GetRoomInfo()->nGameType = gameType;
        // Three seconds are missing. One second later both clocks still run; after 3.5 the length
        // is passed, and both begin again at 0.
        player->m_fPlayTime = static_cast<float>(length) - 3;
        player->m_fAwardTime = 59;
        Pass(1);
        EXPECT_GT(player->m_fPlayTime, 0);
        EXPECT_GT(player->m_fAwardTime, 0);
        Pass(2.5f);
        EXPECT_EQ(player->m_fPlayTime, 0);
        EXPECT_EQ(player->m_fAwardTime, 0);
    }
}

TEST_F(PlayerUpdate, ARequestForAMonsterWaitsUntilItsClientMayKnowIt) {
    Start(kGameTypeAI);
    engine.SetMilliseconds(100000);
    // The request that is 1600 milliseconds old is due, and the one of 1400 has to wait. Another
    // 0.2 seconds make it old enough.
    for (const std::uint32_t age : {1600, 1400}) player->m_PendingAIRequests.push_back({100000 - age, {}});
    Pass(0.01f);
    ASSERT_EQ(player->m_PendingAIRequests.size(), 1u);
    EXPECT_EQ(player->m_PendingAIRequests[0].m_nTime, 98600u);
    // No update is forced here: the player's own schedule has to bring one in time.
    engine.RunFrame(0.2f);
    EXPECT_TRUE(player->m_PendingAIRequests.empty()) << "meanwhile the player is updated more often";
}

TEST_F(PlayerUpdate, EveryGrabLastsItsTime) {
    Start(kGameTypeAI);
    CWeapon& grabbed = *GetWeapon(CreateWeapon(1, player->tCharacterIndex));
    grabbed.m_nWeaponId = kCarriedWeapon;
    player->m_pWeapon = &grabbed;
    for (int grab = 1; grab <= 3; ++grab) {
        if (grab == 3) {  // he has taken another one in hand
            // The grabbed weapon is no longer in hand, so the release has to find it through the
            // saved handle.
            player->m_SavedWeapon.m_nModeWeapon = grabbed.m_nHandle;
            player->m_pWeapon = GetWeapon(CreateWeapon(1, player->tCharacterIndex));
        }
        player->m_bGrabbed = true;
        // Each grab counts from its own start and ends between 0.9 and 1.2 seconds, the second and
        // third no sooner or later than the first.
        player->m_fGrabStart = g_pServer->GameTime();
        Pass(0.9f);
        EXPECT_TRUE(player->m_bGrabbed) << grab;
        Pass(0.3f);
        EXPECT_FALSE(player->m_bGrabbed);
        EXPECT_EQ(player->m_nReleases, grab);
    }
    player->m_pWeapon = nullptr;
}

TEST_F(PlayerUpdate, ASkillThatNeverEndsDropsTheClient) {
    // A client that has really joined is needed, as the test asks whether it is dropped.
    StartMatch();
    g_pRoundMgr->m_bEverybodyReady = true;
    const HCLIENT client = Join();
    auto& joined = dynamic_cast<CPlayerObj&>(*g_pServer->ClientObject(client));
    joined.m_bSkillWeapon = true;
    joined.m_nSkillWeaponStart = g_pServer->Milliseconds();
    joined.m_nSkillWeaponDuration = 1000;
    for (const bool isLate : {false, true}) {
        // The skill should last 1000 milliseconds. The client is kept at 4000 after the start and
        // dropped at 4001.
        engine.SetMilliseconds(joined.m_nSkillWeaponStart + 4000 + isLate);
        joined.CheckSkillWeaponTime();
        engine.calls.Run([] {});
        EXPECT_EQ(engine.IsConnected(client), !isLate);
    }
}

TEST_F(PlayerUpdate, APracticeWithoutWeaponEndsEarly) {
    Start(kGameTypeTutorial);
    player->m_nUpdates = 0;
    Pass(1);
    // In the tutorial a player without a weapon leaves the update before OnUpdated is reached; in
    // a team match the same player gets there.
    EXPECT_EQ(player->m_nUpdates, 0);
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    Pass(1);
    EXPECT_EQ(player->m_nUpdates, 1);
}

TEST_F(PlayerUpdate, ChargesWhatIsInHand) {
    Start(kGameTypeTeamMatch);
    player->m_pWeapon = GetWeapon(CreateWeapon(1, player->tCharacterIndex));
    player->m_bHasChargeWeapons = true;
    // Record 5 isn't that of weapon 1 in his hand. It still charges, between one and two seconds
    // for a time of 1.5, but the news waits as pending.
    player->m_ChargeRecords[5] = {.m_fTime = 1.5f};
    Pass(1);
    EXPECT_FALSE(player->m_ChargeRecords[5].m_bCharged);
    Pass(1);
    EXPECT_TRUE(player->m_ChargeRecords[5].m_bCharged);
    EXPECT_TRUE(player->m_ChargeRecords[5].m_bPending) << "told when it is in hand";
    player->m_pWeapon = nullptr;
}

}  // namespace
