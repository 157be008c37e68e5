/*
 * Checks places that do something for players who stand in them: bomb sites, ammunition supplies
 * and the exits of the escape mode. Levels are built from text and started as a match with its
 * round already running. Exit tests move the clock by hand and call the region manager themselves,
 * so waiting times can be checked to the millisecond. One test plays a full match, as it needs the
 * change of sides.
 */
#include "player/player_obj.h"
#include "protocol/round.h"
#include "protocol/throwing.h"
#include "protocol/world.h"
#include "tests/support/fighters.h"
#include "tests/support/played_match.h"
#include "world/ammo_supply_site.h"
#include "world/bomb_sites.h"
#include "world/map_region.h"

namespace {

class Sites : public FightFixture {
protected:
    void StartLevel(int gameType, std::string_view level) {
        const ModuleLink module = LinkModule(&SetMasterDatabase, &ObjectDLLSetup);
        StartMatch(0, host::ParseLevel(level, "test", module.classes));
        *GetRoomInfo() = {.nGameType = gameType};
        // No round is played here, so the flag is set by hand for the rules that look at it.
        g_pRoundMgr->m_bRoundStarted = true;
    }
};

TEST_F(Sites, OfBombsComeFromTheLevel) {
    StartLevel(kGameTypeTeamMatch, R"(
C4AreaObject
    Pos   1000 0 0
    Index 3
    Dims  300 0 0
C4AreaObject
    Pos   1000 0 200
    Index 4
    Dims  50 50 50
C4AreaObject
    Pos   0 0 0
    Index 5
    Dims  300 0 0
GameStartPoint
    Name  C4Area0
    Pos   -5000 0 0
)");
    CBombSites& sites = CBombSites::GetInstance();
    // Runs after the level has started, because it turns start points such as C4Area0 into sites
    // and needs them to exist.
    sites.FillDefaultSites();
    // With only x in its Dims the site is round, with a radius of 300 around 1000. The border
    // itself still belongs to it.
    EXPECT_EQ(sites.FindSiteAt({1300, 0, 0}), 3);
    EXPECT_EQ(sites.FindSiteAt({1301, 0, 0}), CBombSites::kNoSite);
    // The point is 160 from site 3 and within its radius, and also inside site 4, which begins at
    // z 200 - 50 = 150.
    EXPECT_EQ(sites.FindSiteAt({1000, 0, 160}), 4) << "the higher of two";
    EXPECT_EQ(sites.FindSiteAt({-5800, 0, 0}), 0);
    // Site 3 is 1000 away, site 4 about 1020 because of its z of 200.
    EXPECT_EQ(sites.GetNearestSiteIndex({2000, 0, 0}), 3);
    LTVector position;
    EXPECT_FALSE(sites.GetSitePosition(1, position));
    EXPECT_TRUE(sites.GetSitePosition(4, position));

    const HCLIENT client = Join();
    ForgetMessages();
    sites.SendToClient(client);
    const auto heard = HeardOnce<GAMEPROTO_SC_BOMBSITES>(client, MSG_SC_BOMBSITES);
    // Five entries stand for the numbers 0 to 4, so the area with index 5 isn't among them.
    // Numbers without a site are filled with a place far outside the world, which keeps position
    // and number in step.
    ASSERT_EQ(heard.m_Sites.size(), 5u);
    EXPECT_EQ(heard.m_Sites[1].m_vPosition, (LTVector{-100000, -100000, -100000}));
    EXPECT_EQ(heard.m_Sites[0].m_vDims, (LTVector{800, 0, 0}));
}

TEST_F(Sites, OfAmmunitionReachFurtherThanTheirSize) {
    StartLevel(kGameTypeTeamMatch, R"(
AmmoSupplySite
    Name  Round
    Dims  100 0 0
    Index 7
AmmoSupplySite
    Name  Square
    Dims  50 50 50
)");
    // Any object will do for the question, so a start point is created at the wanted distance
    // along x; the sites themselves stand at the origin.
    const auto isInside = [](const char* name, float distance) {
        const auto* const site = dynamic_cast<AmmoSupplySite*>(g_pServer->ObjectOf(g_pServer->FindObjects(name)[0]));
        ObjectCreateInfo info;
        info.position.x = distance;
        return site->IsInside(g_pServer->CreateObject(g_pServer->FindClass("GameStartPoint"), info)->m_hObject);
    };
    // The limit lies between 140 and 142 for a size of 100, which is about 1.4 times the size.
    EXPECT_TRUE(isInside("Round", 140));
    EXPECT_FALSE(isInside("Round", 142));
    EXPECT_TRUE(isInside("Square", 90));
    EXPECT_FALSE(isInside("Square", 100));
}

class Escape : public Sites {
protected:
    void SetUp() override {
        StartLevel(kGameTypeEscape, R"(
MapRegion
    Name  mapregion0
    Pos   1000 0 0
    Dims  100 100 100
)");
        // Some wins to start from, so that a test can change the number in either direction.
        g_pRoundMgr->m_TeamTable.m_Teams[0].m_nRoundWins = 5;
        ForgetMessages();
    }
    static void LetLive(CCharacter& character, float seconds) {
        // Moves the start of the life back instead of letting time pass, which would also count as
        // waiting at the exit.
        character.m_fLifeStart = g_pServer->GameTime() - seconds;
    }
    CCharacter& AddAtExit(std::uint8_t slot) {
        CCharacter& character = Add(slot, 0);
        PutAt(character, {1050, 0, 0});
        // Just over the 3 seconds that somebody must have lived before he may get away. The region
        // spans 900 to 1100, so 1050 is inside.
        LetLive(character, 3.1f);
        return character;
    }
    /// Answers who has got away meanwhile.
    std::vector<int> Pass(std::uint32_t milliseconds) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + milliseconds);
        // The update is called once for each step of time, so an escape falls due in the very call
        // that reaches its moment.
        g_pMapRegionMgr->Update();
        std::vector<int> slots;
        for (const auto& escape : Heard<GAMEPROTO_SC_ESCAPE_SUCCESS>({}, MSG_SC_ESCAPE_SUCCESS)) {
            slots.push_back(escape.m_nPlayer);
            bonusSteps = escape.m_nBonusSteps;
        }
        ForgetMessages();
        return slots;
    }
    using Slots = std::vector<int>;
    int bonusSteps = 0;  ///< of the last escape
};

TEST_F(Escape, TakesATenthOfASecondAndLetsOneGoAtATime) {
    AddAtExit(1);
    AddAtExit(2);
    // Slot 3 has lived too briefly, and slot 4 is on the other team; neither may turn up in the
    // results below.
    LetLive(AddAtExit(3), 2.9f);
    PutAt(Add(4, 1), {1050, 0, 0});
    // The first update merely notices them, however much time has passed. The wait of 100 ms
    // starts here and ends after 99 + 1.
    EXPECT_EQ(Pass(10000), Slots{});
    EXPECT_EQ(Pass(99), Slots{});
    EXPECT_EQ(Pass(1), Slots{1});
    EXPECT_EQ(Pass(4999), Slots{});
    // The second player has long waited enough but has to keep 5000 ms of distance from the first:
    // 4999 + 1.
    EXPECT_EQ(Pass(1), Slots{2});
    EXPECT_EQ(Pass(10000), Slots{});
}

TEST_F(Escape, IsOverForTheDead) {
    CCharacter& character = AddAtExit(1);
    EXPECT_EQ(Pass(10000), Slots{});
    character.m_bAlive = false;
    EXPECT_EQ(Pass(200), Slots{});
}

struct EscapeMatch : PlayedMatch {};

/// Shots are refused then, too.
TEST_F(EscapeMatch, GrenadesHurtNobodyWhileTheSidesChange) {
    // With a goal of 1 the first escape already brings about the change of sides.
    Begin({.gameType = kGameTypeEscape, .goal = 1, .respawnTime = 3},
          "MapRegion\n Name MapRegion0\n Pos 0 90 0\n Dims 100 100 100\n");
    MatchClient &escaper = At(0), &thrower = At(1), &victim = At(8);
    Run(9);
    thrower.TakeWeapon(kTargetSlotThrowable1);
    Run(1);
    escaper.StandAt({0, 0, 0});
    RunUntil([] { return g_pRoundMgr->m_bTeamChange; });
    ASSERT_TRUE(g_pRoundMgr->m_bTeamChange);
    Run(1);
    const std::uint16_t grenade = thrower.WeaponIn(kTargetSlotThrowable1);
    thrower.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = thrower.Eyes(), .m_nWeaponId = grenade});
    // Reports the explosion right at the victim, so that only the refusal can explain his full
    // health.
    victim.SufferExplosion(victim.Middle(), grenade, thrower.Slot());
    EXPECT_EQ(victim.Character().m_nHealth, 100);
}

TEST_F(Escape, IsWorthMoreAmongManyPlayers) {
    for (const std::uint8_t slot : {1, 2}) AddAtExit(slot);
    for (const std::uint8_t slot : {3, 8, 9}) Add(slot, 1);
    // Five players are in the match now, which is worth one step; the sixth raises it to three.
    Pass(10000);
    EXPECT_EQ(Pass(100), Slots{1});
    EXPECT_EQ(bonusSteps, 1);
    Add(10, 1);
    GetUserInfoSlot(10)->bObserver = true;
    EXPECT_EQ(Pass(5000), Slots{2});
    EXPECT_EQ(bonusSteps, 3) << "observers count, too";
}

TEST_F(Escape, ShowsEverybodyOnTheRadarWhenNobodyGetsAway) {
    const auto pass = [&](std::uint32_t milliseconds) {
        engine.SetMilliseconds(g_pServer->Milliseconds() + milliseconds);
        g_pMapRegionMgr->Update();
        return g_pMapRegionMgr->IsAllPlayerRadarShown();
    };
    EXPECT_FALSE(pass(1000));
    // Counted from the first update: 119999 + 1 makes the 120000 ms without an escape.
    EXPECT_FALSE(pass(119999));
    EXPECT_TRUE(pass(1));
    EXPECT_EQ(Heard({}, MSG_SC_SHOW_ALLPLAYER_RADAR).size(), 1u);
    --g_pRoundMgr->m_TeamTable.m_Teams[0].m_nRoundWins;
    // A changed number of round wins ends the display, even when it has gone down.
    EXPECT_FALSE(pass(1));
}

}  // namespace
