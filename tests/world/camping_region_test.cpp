/*
 * Moves one character in and out of a region of his team and follows his Damage_CampingRecord from
 * idle through counting and warning to damage. Pass drives it: it sets the round clock and updates
 * both regions by hand. Home is the camper's region, and Tower belongs to the other team unless a
 * test begins again with another one. The record's flags, the warnings sent and his health show
 * how far he has got.
 */
#include "world/camping_region.h"
#include "protocol/notices.h"
#include "protocol/world.h"
#include "tests/world/level_fixture.h"

namespace {

/// One region for each team. The round's clock stands still but for Pass.
class CampingRegions : public LevelFixture {
protected:
    static constexpr float kStart = 300;

    void SetUp() override { Begin("TEAM_INDEX_BLACK_LIST"); }
    // A test may call this again after SetUp. That starts another level, and m_pCamper then points
    // to the new character.
    void Begin(const std::string& teamOfTower) {
        StartLevel(R"(
Damage_CampingRegion
    Name  Home
    Dims  100 50 300
    Team  TEAM_INDEX_GLOBAL_RISK
Damage_CampingRegion
    Name  Tower
    Pos   9000 0 0
    Dims  100 50 300
    Team  )" + teamOfTower);
        m_pCamper = &AddTracked(8, 1);
        RunFrames(2);  // clients have to know him before he can be hurt
    }
    CCharacter& AddTracked(std::uint8_t slot, std::uint8_t team) {
        CCharacter& character = Add(slot, team);
        character.m_pCampingTracker = std::make_unique<Damage_CampingRecord>();
        character.m_pCampingTracker->Init(character.m_hObject);
        character.m_pCampingTracker->OnRespawn();
        return character;
    }
    Damage_CampingRecord& Record() const { return *m_pCamper->m_pCampingTracker; }
    // A height of 5000 is far beyond the Dims and still counts as inside, so y doesn't matter to
    // the regions. Along x, 200 is inside Home and 201 outside.
    void MoveTo(float x) { g_pServer->SetPosition(m_pCamper->m_hObject, {x, 5000, 0}); }

    /// The regions look five times a second.
    void Pass(float seconds) {
        // Adding 0.5 rounds to the nearest step: 19.8 seconds are 99 steps even if the float
        // product falls just short of 99.
        for (int step = 0; step < static_cast<int>(seconds * 5 + 0.5f); ++step) {
            ++m_nSteps;
            // Deriving the time from a whole number of steps keeps float errors from adding up.
            // The steps run on through a test, so a Pass continues where the last one ended.
            g_pRoundMgr->m_fRoundTimeLeft = kStart - static_cast<float>(m_nSteps) / 5;
            for (const char* const region : {"Home", "Tower"})
                g_pServer->ObjectOf(Find(region))->EngineMessageFn(EngineMessage::Update, nullptr, 0);
        }
    }
    std::size_t CountWarnings(bool shown) const {
        std::size_t count = 0;
        for (const auto& warning : Heard<GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING>(
                 {}, MSG_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING)) {
            EXPECT_EQ(warning.m_nPlayer, 8);
            count += warning.m_bShow == shown;
        }
        return count;
    }

    CCharacter* m_pCamper = nullptr;
    int m_nSteps = 0;
};

TEST_F(CampingRegions, HurtWhoStaysAfterAWarning) {
    // The clock is set before OnRespawn, so the new count and the first Pass go by the same 300
    // seconds.
    g_pRoundMgr->m_fRoundTimeLeft = kStart;
    Record().OnRespawn();
    const CCharacter& enemy = AddTracked(0, 0);
    MoveTo(200);
    // The warning is due after 20 seconds: none at 19.8, there by 20.2. At 30.8 he is still
    // unhurt, and the 3 seconds up to 33.8 cost him 9 points.
    Pass(19.8f);
    EXPECT_EQ(CountWarnings(true), 0u);
    Pass(0.4f);
    EXPECT_GT(CountWarnings(true), 0u);
    Pass(10.6f);
    EXPECT_EQ(m_pCamper->m_nHealth, 100);
    Pass(3);
    EXPECT_EQ(m_pCamper->m_nHealth, 91);
    EXPECT_EQ(enemy.m_nHealth, 100) << "it isn't his region";

    Hit(*m_pCamper, enemy, 10);
    EXPECT_EQ(CountWarnings(false), 1u) << "who fights may stay";
    EXPECT_TRUE(Record().m_bIdle);
}

TEST_F(CampingRegions, CountFromTheEntryAndStopForAPause) {
    MoveTo(201);
    Pass(0.2f);
    EXPECT_TRUE(Record().m_bIdle);
    MoveTo(0);
    // After an entry from outside the short count applies. Stays of 4.8 seconds don't add up
    // across the break of 0.2; the second has to pass 5 by itself, which it does with the next
    // Pass.
    Pass(4.8f);
    MoveTo(201);
    Pass(0.2f);
    MoveTo(0);
    Pass(4.8f);
    EXPECT_TRUE(Record().m_bShortCount) << "it has begun again";
    Pass(1);
    EXPECT_TRUE(Record().m_bWarning);
    // A warning lasts about 10 seconds inside before damage begins. These 5, the later 4 and the
    // rest of the second before stay just under that, and one more second completes it.
    Pass(5);
    MoveTo(201);
    Pass(4);
    MoveTo(0);
    Pass(4);
    EXPECT_TRUE(Record().m_bWarning) << "the pause doesn't count";
    Pass(1);
    EXPECT_TRUE(Record().m_bDamaging);
    MoveTo(201);
    // 5.4 seconds outside end it, where 4 merely paused it. Damage had begun less than a second
    // before he left, too short to cost him health.
    Pass(5.4f);
    EXPECT_TRUE(Record().m_bIdle);
    EXPECT_EQ(m_pCamper->m_nHealth, 100);
}

TEST_F(CampingRegions, WarnNobodyAfterHisDeathOrAfterTheRound) {
    g_pRoundMgr->m_fRoundTimeLeft = kStart;
    Record().OnRespawn();
    MoveTo(0);
    Pass(21);
    EXPECT_TRUE(Record().m_bWarning);
    m_pCamper->OnDeath(nullptr, {});
    EXPECT_EQ(CountWarnings(false), 1u);
    // He is revived by hand so that the loop can warn him again.
    m_pCamper->m_bAlive = true;
    for (const bool leaves : {false, true}) {
        Record().OnRespawn();
        MoveTo(0);
        Pass(21);
        // Leaving pauses the warning. The respawn then sends a pause notice besides the one that
        // withdraws the warning; if he stayed inside, there is no pause to end.
        if (leaves) MoveTo(201), Pass(1);
        ForgetMessages();
        Record().OnRespawn();
        EXPECT_EQ(CountWarnings(false), 1u);
        EXPECT_EQ(Heard({}, MSG_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNINGPAUSE).size(), leaves);
    }
}

TEST_F(CampingRegions, AreForOneTeamAlsoWhereEverybodyIsOne) {
    GetRoomInfo()->nGameType = kGameTypeDeathMatch;
    g_pRoundMgr->m_fRoundTimeLeft = kStart;
    Record().OnRespawn();
    const CCharacter& other = AddTracked(5, 5);
    // Both stand on the same spot, so their teams alone tell them apart.
    for (const HOBJECT object : {other.m_hObject, m_pCamper->m_hObject}) g_pServer->SetPosition(object, {0, 5000, 0});
    Pass(20.4f);
    EXPECT_TRUE(Record().m_bWarning);
    EXPECT_FALSE(other.m_pCampingTracker->m_bWarning);
}

TEST_F(CampingRegions, OfOneTeamDisturbEachOther) {
    // Now both regions are for his team. Being outside Tower undoes the count that Home begins, so
    // even 30 seconds bring no warning where 20 would do with one region.
    Begin("TEAM_INDEX_GLOBAL_RISK");
    g_pRoundMgr->m_fRoundTimeLeft = kStart;
    Record().OnRespawn();
    MoveTo(0);
    Pass(30);
    EXPECT_EQ(CountWarnings(true), 0u) << "he is always outside one of them";
}

TEST_F(CampingRegions, CountAsLongAsTheyExist) {
    const auto& regions = Damage_CampingRegionManager::GetInstance();
    EXPECT_TRUE(regions.IsActive());
    GetRoomInfo()->nGameType = kGameTypeBigHead;
    EXPECT_FALSE(regions.IsActive());
    // With the game type set back, the next false can come from the removal alone.
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    for (const char* const region : {"Home", "Tower"}) g_pServer->RemoveObject(Find(region));
    RunFrames(2);
    EXPECT_FALSE(regions.IsActive());
}

}  // namespace
