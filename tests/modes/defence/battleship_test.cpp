// The BattleShip map: what its rule adds to the other defence maps.
#include "modes/defence/battleship/rule.h"

#include "ai/animation_names.h"
#include "ai/manager/object_manager.h"
#include "character/parts.h"
#include "data/host_tables.h"
#include "equipment/weapon.h"
#include "modes/defence/player.h"
#include "modes/defence/server_object.h"
#include "protocol/ai.h"
#include "protocol/air_strike.h"
#include "protocol/defence_weapons.h"
#include "protocol/level_events.h"
#include "protocol/object_messages.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "tests/support/defence_match.h"
#include "tests/support/gun_field.h"
#include "tests/support/reports.h"
#include "tests/support/sample_tables.h"

namespace {

constexpr int kMap = 44;

/// Two rounds: a big crawler and, in the last one, the boss. Between them at most three cocoons.
class Battleship : public DefenceRounds {
protected:
    // The core stands at x = 1800, and way point 1 in front of it leads to itself, so the path
    // ends there. TeamIndex matches the numbers in BattleShip_SetTeamIndex: one start point for
    // team 1, the crawler and the boss, and two for team 4, the boss's cocoons. The gun, its two
    // boxes and the rope area lie where SitAtGun and the rope test put their players.
    static constexpr const char* kLevel = R"(
DefenseCore
    Name Core
    Pos 1800 100 0
AI2StartPoint
    Name AI2StartPoint1
    Pos -1500 90 0
    GroupType 1
    Index 101
    NextIndex 1
    TeamIndex 1
AI2StartPoint
    Name AI2StartPoint2
    Pos -1000 90 1000
    GroupType 1
    Index 102
    NextIndex 1
    TeamIndex 4
AI2StartPoint
    Name AI2StartPoint3
    Pos -1000 90 -1000
    GroupType 1
    Index 103
    NextIndex 1
    TeamIndex 4
AI2MapWayPoint
    Index 1
    Pos 1700 90 0
    NextIndex 1
AI2PatternObject
    Name 1_0
    Pos -500 90 500
AI2PatternObject
    Name 1_1
    Pos -500 90 0
AI2PatternObject
    Name 1_2
    Pos -500 90 -500
GameStartPoint
    Name ItemBox01
    Pos 500 0 500
CMountedObject
    Name Gun
    Pos 1000 90 60
    MountedType 1
    LocationTrigger GunPlace
    LocationWeapon GunRoom
WorldModel
    Name GunPlace
    Pos 1000 90 0
    Dims 100 100 100
WorldModel
    Name GunRoom
    Pos 1000 90 60
    Dims 20 20 20
CRappelArea
    Name  Rope
    Pos   0 90 -1500
    Dims  100 100 100
    Start RopeTop
    End   RopeTop
SLNode
    Name  RopeTop
    Pos   0 300 -1500
    Type  RappelWayPoint
    Index 1
)";

    // Members are built before this body runs, so the script folder can already be named here. A
    // test may still add scripts to it until Begin.
    Battleship() { engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"}); }

    void Begin() {
        constexpr int kEasy = 5;
        PlayedMatch::Begin({.gameType = kGameTypeAI2, .winType = kEasy, .rounds = 1, .users = Users({8, 9})}, kLevel,
                           kMap);
    }
    // The cast to a reference throws if another rule is running, so a wrong map fails at once.
    CGameRule_AI2BattleShip& Rule() { return dynamic_cast<CGameRule_AI2BattleShip&>(*GetGameRule()); }
    // Returns the first living or left-over object that Find yields, at once if there is one, and
    // nullptr after 400 steps of 0.1, which is 40 in all. Callers have to check for null.
    AI2ServerObject* Await(std::string_view kind) {
        for (int i = 0; i < 400 && Find(kind).empty(); ++i) Run(0.1f);
        const std::vector<AI2ServerObject*> found = Find(kind);
        return found.empty() ? nullptr : found.front();
    }
    // Slot 8 does the shooting, so he has to be alive and armed. The script gives monsters 400
    // health, which is 8 hits of 50 if nothing alters them; 100 tries leave ample room. A failed
    // ASSERT leaves this helper only, not the test that calls it.
    void KillNext(std::string_view kind) {
        AI2ServerObject* const monster = Await(kind);
        ASSERT_NE(monster, nullptr) << kind;
        for (int shots = 0; shots < 100 && monster->m_bAlive; ++shots) {
            At(8).ShootObject(monster->m_hObject, 50);
            Run(0.1f);
        }
        ASSERT_FALSE(monster->m_bAlive) << kind;
    }
    // The point lies inside the GunPlace box of kLevel, and the Run lets the new position take
    // effect before he asks for the gun. m_bLentWeapon then tells that he holds it.
    void SitAtGun(int slot) {
        At(slot).StandAt({1000, 0, 0});
        Run(0.1f);
        GunField{engine}.SitDown(At(slot));
        ASSERT_TRUE(Player(slot).m_bLentWeapon);
    }

    // The goals are 5 * 1 - 4 = 1 kill for round 1 and 5 * 2 - 4 = 6 for round 2, though each
    // sends one monster. So the crawler's death ends its round, while round 2 needs the boss's
    // death or six kills. Four cocoons finish the bonus round. Light 1 belongs to round 1, light 2
    // to the boss and light 3 to the core; the last one shines for 1.0 and then rests for 1.0,
    // times that the core test counts on.
    const OwnScripts m_Scripts{{"Script_Host/AI2_Defence/AI2BaseData.nut",
                                "AI2_MAXROUND_EASY <- 2; AI2_Rank <- 1; function GetAI2Rank(a, b, c) {}"},
                               {"Script_Host/AI2_BattleShip/AI2BattleShip_BaseData.nut", R"(
            AI2BattleShip_NumofGameClearPoint <- 5;
            BATTLESHIP_AI2_MAXROUND_EASY <- 9;
            RB_BulletTime_TimeAugment <- 1.0;
            RB_BulletTime_GlobalFactor <- 0.5;
            AI2_RoundClearPoint <- 0;
            function GetBattleShipRoundClearPoint(round) {}
            function InitializeToAI_BattleShip(name, monster) { monster.HP = 400; monster.Speed = 1; })"},
                               {"Script_Host/AI2_BattleShip/AI2_BattleShipBonusSystem.nut", R"(
            BattleShip_AI2_ClearCocoonCount <- 4;
            BattleShip_AI2_RespawnIntervalTime <- 1.0;
            BattleShip_AI2_BonusRoundReward_CoinRate_Player2 <- 10000;)"},
                               {"Script_Host/AI2_BattleShip/AI2_BattleShip_RespawnData.nut", R"(
            function BattleShip_SetRespawnData(rows) {
                foreach (round, kind in {[1] = "BigCrawler", [2] = "ReactorBehemoth"}) {
                    local row = RespawnData(), entry = RespawnAIData();
                    row.m_Round = round;
                    row.m_TotalAICount = 5 * round - 4; // the boss alone doesn't reach the goal
                    entry.m_AIName = kind;
                    entry.m_AICount = 1;
                    row.push_back(entry);
                    rows.push_back(row);
                }
            })"},
                               {"Script_Host/AI2_BattleShip/AI2BattleShip_RespawnInfo.nut", R"(
            function BattleShip_SetTeamIndex(teams) {
                teams.push_back(1, "BigCrawler");
                teams.push_back(1, "ReactorBehemoth");
                teams.push_back(4, "BossChildCocoon");
            })"},
                               {"Script_Host/AI2_BattleShip/AI2_BattleShipSearchLightSystem.nut", R"(
            function AI2BattleShip_SetSearchLightSystem(lights) {
                local light = AI2BattleShip_SearchLightData();
                light.nLightNodeIndex = 1;
                light.nRoundNum = 1;
                light.fDulationTime = 100.0;
                light.push_back(60);
                lights.push_back(light);
            }
            function AI2BattleShip_SetSearchLightSystem_AI(lights) {
                local light = AI2BattleShip_SearchLightData_AI();
                light.nLightNodeIndex = 2;
                light.nRoundNum = 2;
                light.fDulationTime = 100.0;
                light.nAITableIndex = 55;
                lights.push_back(light);
            }
            function AI2BattleShip_SetSearchLightSystem_DefenceCore(lights) {
                local light = AI2BattleShip_SearchLightData_DefenceCore();
                light.nLightNodeIndex = 3;
                light.fDulationTime = 1.0;
                light.fCoolTime = 1.0;
                lights.push_back(light);
            })"}};
};

TEST_F(Battleship, IsWonByItsLastBoss) {
    constexpr std::uint16_t kRod = 1615;
    // Gives light and mode in the order heard since the last ForgetMessages, so a wrong order
    // fails as well as a wrong light.
    const auto lightsOf = [this](int slot) {
        std::vector<std::pair<int, int>> lights;
        for (const auto& plot : At(slot).Heard<GAMEPROTO_SC_STAGELIGHT_PLOT>(MSG_SC_STAGELIGHT_PLOT))
            lights.emplace_back(plot.m_nLight, plot.m_nMode);
        return lights;
    };
    using Lights = std::vector<std::pair<int, int>>;
    away = {9};
    Begin();
    ASSERT_NE(Await("BigCrawler"), nullptr);
    EXPECT_EQ(lightsOf(8), (Lights{{1, 1}}));
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(0.5f);
    // Who joins in the middle of the round is told of the light that is already on. Slot 8 knows
    // it and must not hear it again.
    EXPECT_EQ(lightsOf(9), (Lights{{1, 1}}));
    EXPECT_TRUE(lightsOf(8).empty());
    KillNext("BigCrawler");
    Run(0.5f);
    // The crawler was the round's whole goal, so its death ends the round, and mode 0 puts the
    // light out long before its 100.0 are over.
    EXPECT_EQ(lightsOf(8), (Lights{{1, 0}}));
    ForgetMessages();
    Run(5);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_ALLSCORES), 1u) << "with the next round";

    // The bonus round. A throw lets the thrower strike once.
    for (int kills = 0; kills < 4; ++kills) {
        AI2ServerObject* const cocoon = Await("BonusCocoon");
        ASSERT_NE(cocoon, nullptr);
        const GAMEPROTO_CS_AI2MODE_LIGHTNINGROD_FIRE strike{.m_nTarget = cocoon->GetAIIndex()};
        // This strike has to fail, or the one after the throw would prove nothing.
        At(8).Say(MSG_CS_AI2MODE_LIGHTNINGROD_FIRE, strike);
        ASSERT_TRUE(cocoon->m_bAlive) << "without a throw";
        ASSERT_EQ(At(8).Character().m_pWeapon->m_nWeaponId, kRod);
        At(8).Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kRod});
        At(8).Say(MSG_CS_AI2MODE_LIGHTNINGROD_FIRE, strike);
        EXPECT_FALSE(cocoon->m_bAlive);
        Run(0.1f);
    }
    // Four kills, as many as BattleShip_AI2_ClearCocoonCount asks for, each with its own message.
    // The coins themselves are noted once, further down.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_BATTLESHIP_BONUSROUND_FARMINGCOIN), 4u);
    Run(1);
    EXPECT_NE(At(8).Character().m_pWeapon->m_nWeaponId, kRod) << "his own weapon is back";
    Run(4);
    EXPECT_EQ(CountNotices(engine, AppNotice::Coins), 1u);

    ForgetMessages();
    AI2ServerObject* const boss = Await("ReactorBehemoth");
    ASSERT_NE(boss, nullptr);
    Run(1);
    // The boss's light comes from the second light function of the script and has mode 4, where
    // the round's light had mode 1.
    EXPECT_EQ(lightsOf(8), (Lights{{2, 4}}));
    EXPECT_GT(Player(8).GetAttackMultiplier(), 1);
    KillNext("ReactorBehemoth");
    Run(3);
    const auto laps = At(8).Heard<GAMEPROTO_SC_TIME_LAPSE>(MSG_SC_TIME_LAPSE);
    // One message slows the time and one gives it back. The server must have no scale left either,
    // or the rest of the match would run at the wrong pace.
    ASSERT_EQ(laps.size(), 2u);
    EXPECT_TRUE(laps[0].m_bOn && !laps[1].m_bOn);
    EXPECT_FALSE(g_pServer->TimeScale());
    const GameEndImage report = RunToReport();
    // One kill of the six that round 2 asks for: here the boss's death wins, not the count.
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nAILevel, 2);
}

/// Nobody has paid for it: it is no fuel, and nobody gets one by filling a slot.
TEST_F(Battleship, LendsRodsForItsBonusRound) {
    constexpr std::uint16_t kRod = 1615;
    Begin();
    AI2ServerObject* const crawler = Await("BigCrawler");
    ASSERT_NE(crawler, nullptr);
    // Fills all seven slots, and the rod does get into his hand. Even so the throw and the strike
    // below do nothing: the right to strike hangs on the rod that the bonus round lends, not on
    // the weapon's number.
    for (std::uint8_t slot = 0; slot < 7; ++slot) Player(8).OnSetWeaponSlot({.m_nSlot = slot, .m_nWeaponId = kRod});
    ASSERT_EQ(At(8).Character().m_pWeapon->m_nWeaponId, kRod);
    At(8).Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kRod});
    At(8).Say(MSG_CS_AI2MODE_LIGHTNINGROD_FIRE,
              GAMEPROTO_CS_AI2MODE_LIGHTNINGROD_FIRE{.m_nTarget = crawler->GetAIIndex()});
    EXPECT_TRUE(crawler->m_bAlive);

    // More than the crawler's 400 health, and sent by nobody. The round ends all the same, so its
    // goal needs no killer.
    DamageStruct{.m_fDamageAmount = 5000}.Send({}, crawler->m_hObject, true);
    ASSERT_NE(Await("BonusCocoon"), nullptr);
    ASSERT_EQ(At(9).Character().m_pWeapon->m_nWeaponId, kRod);
    // Choosing a bag gives up the lent rod. A bought item would bring fuel back, as the test with
    // the sentry gun shows; this one must not.
    const int fuel = Player(9).GetFuel();
    At(9).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_EQ(Player(9).GetFuel(), fuel);
}

/// Also who was dead at its start, or comes in its middle: with the first bag of each life. Nobody has paid for it.
TEST_F(Battleship, LendsEverybodyARodInItsBonusRound) {
    constexpr std::uint16_t kRod = 1615;
    // The weapon may be null, for instance while a player is dead, and that counts as holding no
    // rod.
    const auto holdsRod = [&](int slot) {
        const CWeapon* const weapon = At(slot).Character().m_pWeapon;
        return weapon && weapon->m_nWeaponId == kRod;
    };
    away = {9};
    Begin();
    KillNext("BigCrawler");
    Run(1);
    // Dies in the pause before the bonus round, so he isn't there when the rods are handed out.
    DamageStruct{.m_fDamageAmount = 5000}.Send({}, Player(8).m_hObject, true);
    ASSERT_FALSE(Player(8).m_bAlive);
    for (int i = 0; i < 300 && !Rule().IsBonusRoundActive(); ++i) Run(0.1f);
    ASSERT_TRUE(Rule().IsBonusRoundActive());
    for (int i = 0; i < 300 && !Player(8).m_bAlive; ++i) Run(0.1f);
    ASSERT_TRUE(Player(8).m_bAlive);
    EXPECT_TRUE(holdsRod(8)) << "he was dead at its start";
    ASSERT_TRUE(At(9).Enter());
    for (int i = 0; i < 300 && !(Player(9).m_bAlive); ++i) Run(0.1f);
    EXPECT_TRUE(holdsRod(9)) << "he comes late";
    const int fuel = Player(8).GetFuel();
    At(8).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    // Time for the change of bags. The rod goes with the first bag of a life, so this second one
    // comes without it.
    Run(4);
    EXPECT_FALSE(holdsRod(8)) << "he has chosen another bag";
    DamageStruct{.m_fDamageAmount = 5000}.Send({}, Player(8).m_hObject, true);
    ASSERT_FALSE(Player(8).m_bAlive);
    // A new life brings a first bag again, and with it the rod he had given up.
    RunUntil([this] { return Player(8).m_bAlive; });
    ASSERT_TRUE(Rule().IsBonusRoundActive());
    EXPECT_TRUE(holdsRod(8)) << "he has died in it";
    // Read before the change of bags, so it covers that change as well as the death: neither has
    // paid for the rod.
    EXPECT_EQ(Player(8).GetFuel(), fuel);
    At(8).Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kRod});
    EXPECT_TRUE(Player(8).m_bLightningRod);
    // No cocoon is killed here, so the round has to run out by itself. The strike earned by the
    // throw above is still unused and must end with it.
    for (int i = 0; i < 900 && Rule().IsBonusRoundActive(); ++i) Run(0.1f);
    EXPECT_FALSE(Player(8).m_bLightningRod) << "no strike is left for the boss";
}

TEST_F(Battleship, LendsARodToWhoLeavesAMountedGun) {
    Begin();
    KillNext("BigCrawler");
    SitAtGun(9);
    ASSERT_NE(Await("BonusCocoon"), nullptr);
    // The round has begun, but he still holds the gun, so his rod has to wait until he lets go of
    // it.
    ASSERT_TRUE(Player(9).m_bLentWeapon);
    At(9).Say(Pack(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ));
    Run(1.5f);
    EXPECT_TRUE(Player(9).HoldsSpecialItem());
}

TEST_F(Battleship, TakesItsRodsBackAlsoFromWhoSitsAtAMountedGun) {
    Begin();
    KillNext("BigCrawler");
    // Keeps the pointer, so that the later check asks for the very same weapon object and not
    // merely for one of its kind.
    const CWeapon* const rifle = Player(9).m_pWeapon;
    ASSERT_NE(Await("BonusCocoon"), nullptr);
    ASSERT_TRUE(Player(9).HasTakenItem());
    SitAtGun(9);
    // The round ends while he sits, when his hands hold the gun and not the rod. The rod must be
    // taken back even so, or he would get it on leaving.
    RunUntil([this] { return !Rule().IsBonusRoundActive(); }, 90);
    ASSERT_FALSE(Rule().IsBonusRoundActive());
    const int fuel = Player(9).GetFuel();
    At(9).Say(Pack(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ));
    Run(0.1f);
    EXPECT_EQ(Player(9).m_pWeapon, rifle);
    At(9).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_EQ(Player(9).GetFuel(), fuel);
}

TEST_F(Battleship, PaysForWhatARodReplacesAlsoAtAMountedGun) {
    Begin();
    KillNext("BigCrawler");
    Player(9).AddFuel(100);
    // Read before the purchase, so the equal value below means that the whole price has come back,
    // and that this happens while he still sits at the gun.
    const int fuel = Player(9).GetFuel();
    ASSERT_EQ(Choose(9, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    SitAtGun(9);
    ASSERT_NE(Await("BonusCocoon"), nullptr);
    EXPECT_EQ(Player(9).GetFuel(), fuel);
    At(9).Say(Pack(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ));
    Run(3);
    EXPECT_EQ(Player(9).m_DefenceSystem.GetHeldKind(Player(9)), kDefenceLightningRod);
}

/// Who has bought something before his rod came keeps it.
TEST_F(Battleship, TakesNobodysOwnPurchaseBack) {
    Begin();
    Player(9).AddFuel(100);
    KillNext("BigCrawler");
    SitAtGun(9);
    ASSERT_NE(Await("BonusCocoon"), nullptr);
    At(9).Say(Pack(MSG_CS_RELEASE_MOUNTED_WEAPON_REQ));
    // There is no Run between leaving the gun and buying, so the purchase comes before the rod,
    // which would otherwise be in his hand a moment later.
    ASSERT_EQ(Choose(9, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    RunUntil([this] { return !Rule().IsBonusRoundActive(); }, 90);
    ASSERT_FALSE(Rule().IsBonusRoundActive());
    EXPECT_EQ(Player(9).m_DefenceSystem.GetHeldKind(Player(9)), kDefenceSentryGun);
}

TEST_F(Battleship, SellsUpgradesButNoWeaponsOnARope) {
    Begin();
    Player(8).AddFuel(500);
    // The middle of the Rope area in kLevel; from elsewhere he couldn't get onto the rope.
    At(8).StandAt({0, 0, -1500});
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
    Run(0.1f);
    At(8).AskForRope(true);
    ASSERT_TRUE(Player(8).m_bOnRappel);
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryUpgrade), kChoiceDone);
    // Read after the upgrade, so that the refused shocker alone is measured: a refusal must cost
    // nothing.
    const int fuel = Player(8).GetFuel();
    EXPECT_EQ(Choose(8, kDefencePlasmaShocker, kShopShocker), kChoiceRefused);
    EXPECT_EQ(Player(8).GetFuel(), fuel);
}

/// The first one falls five seconds after the first round has begun.
TEST_F(Battleship, LetsNoCarePackageFallInItsOpening) {
    Begin();
    // Nothing after 15 and one package after 20. With five seconds between the round's start and
    // the package, the opening ends 10 to 15 after Begin.
    Run(15);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR), 0u);
    Run(5);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR), 1u);
}

/// The first round is over before its package is due, and the bonus round's time begins at 0.
TEST_F(Battleship, LetsNoLateCarePackageFallInItsBonusRound) {
    // Has to come before Begin. The folder is already known to the engine from the constructor, so
    // adding the file is enough.
    m_Scripts.Add("Script_Host/AI2_BattleShip/AI2_BattleShipDropBox.nut", R"(
        AI2BattleShipDropEventCount <- 1;
        AI2BattleShipDropEvent1 <- "1,1,15, 0,1,1,1,1";
        AI2BattleShipDropPositionListCount <- 1;
        AI2BattleShipDropPositionList1 <- "1";
        AI2BattleShipDropItemListCount <- 1;
        AI2BattleShipDropItemList1 <- "5";)");
    Begin();
    KillNext("BigCrawler");
    ASSERT_NE(Await("BonusCocoon"), nullptr);
    Run(15);
    // Without this the zero below could also mean that the bonus round had ended. Nobody kills a
    // cocoon, so the count of four can't end it early.
    ASSERT_TRUE(Rule().IsBonusRoundActive());
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR), 0u);
}

TEST_F(Battleship, LeavesTheWinnersAlone) {
    Begin();
    KillNext("BigCrawler");
    // Goes straight to round 2: the bonus round is marked as done first, or StartRound would have
    // it still to come.
    GetRoomInfo()->nAILevel = 2;
    Rule().m_Bonus.m_bDone = true;
    Rule().StartRound();
    ASSERT_NE(Await("ReactorBehemoth"), nullptr);
    // Six kills are the goal of round 2 (5 * 2 - 4), so the match is won while the boss still
    // lives. The boss then has to vanish as well, which the empty list of monsters checks.
    for (int kills = 0; kills < 6; ++kills) {
        Rule().CreateAIObject("BigCrawler", {0, 90, 0}, {}, {}, true, -1);
        AI2ServerObject* const crawler = Await("BigCrawler");
        ASSERT_NE(crawler, nullptr);
        DamageStruct{.m_fDamageAmount = 5000}.Send(Player(8).m_hObject, crawler->m_hObject, true);
    }
    Run(1);
    EXPECT_TRUE(Rule().m_End.IsWon());
    EXPECT_TRUE(Monsters().empty());
    EXPECT_EQ(RunToReport().m_nOutcome, 1);
}

TEST_F(Battleship, LightsItsCoreWhenItIsHit) {
    Begin();
    ASSERT_NE(Await("BigCrawler"), nullptr);
    ForgetMessages();
    const auto hit = [] {
        g_pServer->SendToObject(Pack(CoreDamageMessage{.m_nDamage = 1}), {}, g_pRoundMgr->m_hObject);
    };
    const auto count = [this] { return At(8).Heard<GAMEPROTO_SC_STAGELIGHT_PLOT>(MSG_SC_STAGELIGHT_PLOT).size(); };
    // The times, counted from this hit: on at 0, off at 1.0, at rest until 2.0. The second hit at
    // 1.5 falls into the rest and adds nothing, so 2 messages are there at 2.0. The third at 3.0
    // lights it again, which makes 3.
    hit();
    Run(0.5f);
    EXPECT_EQ(count(), 1u);
    Run(1);
    hit();  // it rests
    Run(0.5f);
    EXPECT_EQ(count(), 2u) << "on and off";
    Run(1);
    hit();
    Run(0.5f);
    EXPECT_EQ(count(), 3u);
}

TEST_F(Battleship, CountsKillsByKindAndRound) {
    // The column counts stands for round 1, and pays for farming coins. In round 5 none of these
    // kinds counts; in round 15 the drone drops out too, though it still pays.
    struct Case {
        const char* kind;
        bool counts, countsInRound5, countsInRound15, pays;
    };
    Begin();
    // Keeps the round from sending monsters of its own while the test makes them one by one.
    Rule().m_bSpawnPaused = true;
    for (const Case& expected :
         {Case{"BigCrawler", true, false, true, true}, Case{"Crawler", false, false, false, false},
          Case{"BattleShipHarpoonDrone", true, false, false, true}, Case{"BossChildCocoon", false, false, false, false},
          Case{"CocoonSpeedilo", true, false, true, false},
          Case{"CocoonSuicideBoomCrawler", true, false, true, true}}) {
        AI2ServerObject* const monster = Rule().CreateAI2Object(expected.kind, {0, 0, 1});
        ASSERT_NE(monster, nullptr) << expected.kind;
        const auto countsIn = [&](int round) {
            GetRoomInfo()->nAILevel = static_cast<decltype(RoomInfo::nAILevel)>(round);
            return Rule().CountsAsKill(*monster);
        };
        EXPECT_EQ(countsIn(5), expected.countsInRound5) << expected.kind;
        EXPECT_EQ(countsIn(15), expected.countsInRound15) << expected.kind;
        // Round 1 is asked last on purpose of order: countsIn leaves its round set, and
        // PaysFarming below is then asked in round 1.
        EXPECT_EQ(countsIn(1), expected.counts) << expected.kind;
        EXPECT_EQ(Rule().PaysFarming(*monster), expected.pays) << expected.kind;
    }
}

/// Those that a round sends come with the animation of their row.
TEST_F(Battleship, ShowsMonstersThatHaveWaitedAsTheyStand) {
    // Gives the crawler a spawn animation, without which there would be nothing to show. It has to
    // be set before Begin.
    engine.SetTable(
        kAIObjectTypeTable,
        MakeTable("022_ai_object_types.txt", "168 BigCrawler 0 100\n    ai_kind 17  spawn_animation M-null-pose\n"));
    Begin();
    Rule().m_bSpawnPaused = true;
    const auto countShown = [this] {
        const auto shown = At(8).Heard<GAMEPROTO_SC_AI_ANIMATION>(MSG_SC_AI_ANIMATION);
        return std::ranges::count(shown, kAnimAppear, &GAMEPROTO_SC_AI_ANIMATION::m_nAnimation);
    };
    AI2ServerObject* const monster = Rule().CreateAI2Object("BigCrawler", {0, 0, 1});
    ASSERT_NE(monster, nullptr);
    Run(0.5f);
    // CreateAI2Object leaves the monster parked, and Unpark brings it into play where it then
    // stands, without the appearing animation. CreateAIObject below puts one straight into play,
    // with it. Nothing is forgotten in between, so the final 1 covers both.
    monster->Unpark({0, 90, 500});
    Run(0.5f);
    EXPECT_EQ(countShown(), 0);
    Rule().CreateAIObject("BigCrawler", {0, 90, 0}, {}, {}, true, -1);
    Run(0.5f);
    EXPECT_EQ(countShown(), 1);
}

TEST_F(Battleship, HasAPlaceForEachCocoonOfABoss) {
    Begin();
    Rule().m_bSpawnPaused = true;
    const auto count = [] { return g_pAIServerObjectManager->m_mapAIObjects.size(); };
    // kLevel has two start points for team 4. Twenty tries must fill both and put no second cocoon
    // on a taken one, so the count stops at 2.
    for (int i = 0; i < 20; ++i) Rule().SpawnAtStartPoints("BossChildCocoon", {}, 0);  // draws among all places
    Run(0.1f);
    EXPECT_EQ(count(), 2u);
    KillNext("BossChildCocoon");
    Run(6);
    // Read afresh instead of assumed to be 1, so whatever is still in the map after the death
    // doesn't matter. Twenty more tries may then add just one, for the place that has become free.
    const std::size_t left = count();
    for (int i = 0; i < 20; ++i) Rule().SpawnAtStartPoints("BossChildCocoon", {}, 5);
    Run(0.1f);
    EXPECT_EQ(count(), left + 1);
}

/// Its client says what a shot has hit: no more than that.
TEST_F(Battleship, LosesAShieldOnlyToShots) {
    constexpr int kShield = 19;
    away = {9};
    Begin();
    Rule().m_bSpawnPaused = true;
    AI2ServerObject* const monster = Rule().CreateAI2Object("JetPackDemolisher", {0, 0, 1});
    ASSERT_NE(monster, nullptr);
    monster->Unpark({0, 90, 500});
    Run(0.2f);
    HOBJECT part;
    // Tries the object numbers one after the other until a part with the shield's id turns up. If
    // none does, part stays empty and the ASSERT stops the test before the reference below is
    // taken.
    for (std::uint32_t id = 1; id < 10000 && !part; ++id)
        if (const CParts* const found = CParts::FindPart({id}); found && found->m_nPartId == kShield) part = {id};
    ASSERT_TRUE(part);
    const CParts& shield = *CParts::FindPart(part);
    const int whole = shield.m_nHealth, weapon = At(8).Character().m_pWeapon->m_nWeaponId;
    // Returns the whole loss since the start, not the loss from this one claim. An equal result
    // the second time therefore means that the second claim did nothing.
    const auto report = [&](int claimed) {
        At(8).Say(MSG_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT,
                  GAMEPROTO_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT{
                      .m_hPart = part, .m_nAIIndex = monster->GetAIIndex(), .m_nWeapon = claimed});
        return whole - shield.m_nHealth;
    };
    EXPECT_EQ(report(weapon), 0) << "he hasn't shot";
    // A shot at nothing and without damage is enough to earn one claim. The claim with the wrong
    // weapon that follows must not use it up, since the right one still has to work.
    At(8).ShootObject({}, 0);
    EXPECT_EQ(report(weapon + 1), 0) << "not with that";
    const int damage = report(weapon);
    EXPECT_GT(damage, 0);
    EXPECT_EQ(report(weapon), damage) << "once for each shot";

    // Destroys the shield before slot 9 is there, so he can learn of it only from what he is sent
    // on joining.
    CParts::SetPartsState(monster->m_hObject, kPartDestroyed);
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(0.5f);
    const auto states = At(9).Heard<GAMEPROTO_SC_CHANGE_PROP_PARTS_ACK>(MSG_SC_PARTS_CHANGE_PROPS_ACK);
    ASSERT_EQ(states.size(), 1u) << "who joins now would shoot at it for ever";
    EXPECT_EQ(states[0].m_hPart, part);
    EXPECT_EQ(states[0].m_nState, kPartDestroyed);
}

}  // namespace
