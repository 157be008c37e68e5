/*
 * Checks how a match goes on from a stored state: players find their records again, a finished
 * round leads to the next, a decided match ends, grenades are thrown again and level objects are
 * told. The state lies in the extended room info; a test fills it and sets bResumed before the
 * round manager reads it. Two small classes note the calls made to them.
 */
#include "protocol/object_messages.h"
#include "protocol/throwing.h"
#include "tests/rules/round_fixture.h"

namespace {

struct Comer : CCharacter {
    // The assignment is also the result, so the call is noted and reported as a success in one
    // step.
    bool ResumedRespawn(bool) override { return m_bCameBack = true; }
    bool m_bCameBack = false;
};

struct RoundStartListener : BaseClass {
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        m_Heard.push_back(message.ReadBits(32));
        // The list grows while the caller walks it, which may move its storage. The caller cannot
        // rely on iterators or references across this call.
        g_pRoundMgr->m_RoundStartObjects.push_back({});  // others may enter meanwhile
        return 1;
    }
    std::vector<std::uint32_t> m_Heard;
};

struct Resume : RoundFixture {
    // The entry is the place in the stored list, the slot is where the player sits now. Times are
    // made from the slot, so a wrong match shows: slot 2 has a buy time of 2 and a respawn time of
    // 12.
    ResumeRecord& Know(std::uint8_t entry, std::uint8_t slot, int health) {
        ResumeRecord& record = GetRoomExtInfo()->tSlot[entry];
        record.bInUse = true;
        record.nUserNumber = 100 + slot;
        record.nHealth = health;
        record.fBuyTime = static_cast<float>(slot);
        record.fRespawnTime = 10.0f + slot;
        return record;
    }
};

TEST_F(Resume, PutsPlayersBackByTheirUserNumber) {
    StartFight(kGameTypeTeamDeathMatch);
    RoomExtInfo& match = *GetRoomExtInfo();
    auto& alive = Enter<Comer>(1, 0);
    auto& dead = Enter<Comer>(2, 0);
    auto& unknown = Enter<Comer>(3, 0);
    match.bResumed = match.bRoundInProgress = true;
    match.fRoundTimeLeft = 33;
    Know(2, 1, 50);  // not in the order of the slots
    // Health 0 means that he was dead. His item in weapon slot 6 is what has to lie on the ground
    // afterwards, at the position set below.
    Know(1, 2, 0).tWeapon[6].nId = 77;
    match.tSlot[1].position = {1, 2, 3};
    GetRoomInfo()->fRespawnTime = 5;

    g_pRoundMgr->ResumeRound();
    EXPECT_TRUE(alive.m_bCameBack && !dead.m_bCameBack && !unknown.m_bCameBack);
    EXPECT_EQ(g_pRoundMgr->GetBuyTimeLeft(1), 1);
    EXPECT_EQ(g_pRoundMgr->GetTimeToRespawn(2), 12);
    // No record has user number 103, so the respawn time of the room applies to him.
    EXPECT_EQ(g_pRoundMgr->GetTimeToRespawn(3), 5);
    // A record is released once its player is back.
    EXPECT_FALSE(match.tSlot[2].bInUse);
    EXPECT_TRUE(match.bBombDropped) << "the dead player carried it";
    EXPECT_EQ(match.bombPosition, (LTVector{1, 2, 3}));
    EXPECT_EQ(g_pRoundMgr->m_fRoundTimeLeft, 33);
    EXPECT_TRUE(g_pRoundMgr->m_bResumedRound);
}

TEST_F(Resume, AFinishedRoundIsFollowedByTheNext) {
    StartFight(kGameTypeTeamMatch);
    Enter(1, 0);
    Enter(9, 1);
    RoomExtInfo& match = *GetRoomExtInfo();
    // bRoundInProgress stays false, so a new round begins, but the two wins of team 1 are kept.
    match.bResumed = true;
    match.tTeam[1].nRoundWins = 2;
    g_pRoundMgr->StartRound();
    EXPECT_TRUE(g_pRoundMgr->m_bRoundStarted && !g_pRoundMgr->m_bResumedRound);
    EXPECT_EQ(g_pRoundMgr->m_TeamTable.GetRoundWins(1), 2);
}

TEST_F(Resume, AMatchThatWasDecidedEndsWithItsWinner) {
    StartFight(kGameTypeTeamMatch);
    Enter(1, 0);
    Enter(9, 1);
    GetRoomInfo()->nRoundLimit = 4;
    RoomExtInfo& match = *GetRoomExtInfo();
    match.bResumed = true;
    match.tTeam[1].nRoundWins = 4;
    g_pRoundMgr->m_bRoundStarted = g_pRoundMgr->m_bGameEnded = false;
    // The pause is over, so only m_bNoForceEnd can hold back the end, although four wins already
    // reach the limit.
    g_pRoundMgr->m_fWaitTimeLeftBetweenRounds = -1;
    g_pRoundMgr->m_bNoForceEnd = true;
    g_pRoundMgr->UpdateBetweenRounds();
    EXPECT_FALSE(g_pRoundMgr->m_bGameEnded) << "others may still be on their way";
    g_pRoundMgr->m_bNoForceEnd = false;
    g_pRoundMgr->UpdateBetweenRounds();
    EXPECT_TRUE(g_pRoundMgr->m_bGameEnded);
    EXPECT_EQ(g_pRoundMgr->m_nGameWinner, 1);
}

TEST_F(Resume, ThrowsAtMostFiveGrenades) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    g_pRoundMgr->ResumeRound();
    EXPECT_FALSE(g_pRoundMgr->m_bResumedRound) << "there is nothing to resume";
    GetRoomExtInfo()->bResumed = true;
    GetRoomExtInfo()->nGrenadeCount = 7;
    g_pRoundMgr->ResumeRound();
    EXPECT_EQ(Heard(client, MSG_SC_THROWGRENADE).size(), 5u);
}

TEST_F(Resume, LevelObjectsHearOfTheRoundStart) {
    StartFight(kGameTypeTeamMatch);
    auto& listener = Create<RoundStartListener>("BaseClass");
    const HOBJECT gone = Create<RoundStartListener>("BaseClass").m_hObject;
    engine.RunFrame();
    g_pServer->RemoveObject(gone);
    // The removed object comes first: the walk must pass over its handle and still reach the
    // listener behind it. The second walk also meets the empty handles that the listener has
    // added.
    g_pRoundMgr->m_RoundStartObjects = {gone, listener.m_hObject};
    g_pRoundMgr->NotifyRegisteredObjectsRoundStart();
    g_pRoundMgr->NotifyRegisteredObjectsOfPlayer({});
    EXPECT_EQ(listener.m_Heard, (std::vector<std::uint32_t>{kObjectMessageReset, kObjectMessageStateRequest}));
}

}  // namespace
