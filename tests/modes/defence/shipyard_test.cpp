// The Shipyard map: its rounds, the change of stage, the bonus round, the boss and the tower.
#include "ai/skills/parked_monsters.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/shipyard/rule.h"
#include "protocol/ai_rounds.h"
#include "protocol/defence_level.h"
#include "protocol/presence.h"
#include "protocol/sender_notices.h"
#include "protocol/weapon.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "tests/support/defence_match.h"
#include "tests/support/gun_field.h"

namespace {

/// Three rounds of two monsters. Before the second one the players fall back, before the third one drones come.
class Shipyard : public DefenceRounds {
protected:
    // Monsters start at index 101 and walk to waypoint 1 at x 1700, which lies inside the Finish
    // volume around the first core. The second core is 1500 further along z and has no such
    // volume. Node 50 is where the bonus drones come from. The rope and the gun stand at z -1500,
    // away from that path, for the tests that need a player busy with one of them.
    static constexpr const char* kLevel = R"(
DefenseCore
    Name Core
    Pos 1800 100 0
DefenseCore
    Name SecondCore
    Pos 1800 100 1500
AI2EventVolumeTrigger_Finish
    Name Finish
AI2EventVolume
    Pos 1800 100 0
    Dims 500 100 500
    TriggerEventName Finish
AI2StartPoint
    Name AI2StartPoint11
    Pos -1800 90 0
    GroupType 1
    Index 101
    NextIndex 1
    TeamIndex 4
AI2MapWayPoint
    Index 1
    Pos 1700 90 0
    NextIndex 1
SLNode
    Index 50
    Pos 0 90 0
AI2PatternObject
    Name 1_0
    Pos 0 90 500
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
CMountedObject
    Name Gun
    Pos 1000 90 -1440
    MountedType 1
    LocationTrigger GunPlace
    LocationWeapon GunRoom
WorldModel
    Name GunPlace
    Pos 1000 90 -1500
    Dims 100 100 100
WorldModel
    Name GunRoom
    Pos 1000 90 -1440
    Dims 20 20 20
)";

    // Members are built before this body runs, so the scripts' folder is there already when its
    // path is handed on.
    Shipyard() { engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"}); }

    // The easy grade makes the match last SHIPYARD_AI2_MAXROUND_EASY rounds, which the scripts
    // below set to 3. The rounds = 1 in the settings is not that number.
    void Begin() {
        constexpr int kEasy = 5, kShipyardMap = 43;
        PlayedMatch::Begin({.gameType = kGameTypeAI2, .winType = kEasy, .rounds = 1, .users = Users({8, 9})}, kLevel,
                           kShipyardMap);
    }

    // Throws if the match runs under another rule, so a wrong map or grade shows at the first use.
    static CShipyard_GameRuleAI2Mode& Rule() { return dynamic_cast<CShipyard_GameRuleAI2Mode&>(*GetGameRule()); }
    // Throws when the level has no object of that name, instead of going on with an empty handle.
    static HOBJECT Named(const char* name) { return g_pServer->FindObjects(name).at(0); }

    // Waits up to 40 s and then wants exactly this many, so it also fails when more have come.
    void RunToMonsters(std::size_t count) {
        for (int i = 0; i < 400 && Monsters().size() < count; ++i) Run(0.1f);
        ASSERT_EQ(Monsters().size(), count);
    }
    // Waits for both monsters first, or an empty field before the spawn would pass for a finished
    // round. A hit of 5000 is far above their 50 health. The list is fetched anew for each hit,
    // and the short run lets the dead drop out of it.
    void KillRound() {
        RunToMonsters(2);
        for (int hits = 0; hits < 100 && !Monsters().empty(); ++hits) {
            DamageStruct{.m_fDamageAmount = 5000}.Send(Player(8).m_hObject, Monsters().front()->m_hObject, true);
            Run(0.05f);
        }
        ASSERT_TRUE(Monsters().empty());
    }
    // Looks at the state every 0.1 s for up to 100 s, and returns at once if the state holds
    // already. A state shorter than one step could slip through unseen.
    void RunToState(int state) {
        for (int i = 0; i < 1000 && Rule().m_nGameState != state; ++i) Run(0.1f);
        ASSERT_EQ(Rule().m_nGameState, state);
    }
    std::size_t Count(MessageNumber number) { return Heard(At(8).Client(), number).size(); }

private:
    // Small numbers keep the matches short: three rounds of two BigCrawlers with 50 health, and a
    // change of stage at round 2. Some rows are there to be coped with: one names a kind that
    // doesn't exist, one promises 9 monsters and has 0, one belongs to round 0 and one has
    // priority 20. The bonus round lasts 20 s and sends up to 4 drones from node 50.
    const OwnScripts m_Scripts{{"Script_Host/AI2_Defence/AI2BaseData.nut",
                                "AI2_WaitGameStartTime <- 0.5;"
                                "AI2_Rank <- 1; function GetAI2Rank(a, b, c) {}"},
                               {"Script_Host/AI2_Shipyard/AI2Shipyard_BaseData.nut", R"(
            Shipyard_AI2_NumofGameClearPoint <- 3;
            SHIPYARD_AI2_MAXROUND_EASY <- 3;
            SHIPYARD_AI2_CHANGE_STAGE <- 2;
            function GetShipyardRoundClearPoint(round) { ::AI2_RoundClearPoint <- 7; }
            function InitializeToAI_ShipYard(name, monster) {
                monster.HP = 50; monster.Speed = 400; monster.CoreDamage = 2; monster.SearchRange = 0;
            })"},
                               {"Script_Host/AI2_Shipyard/AI2Shipyard_RespawnInfo.nut", R"(
            function Shipyard_SetTeamIndex(teams) { teams.push_back(4, "BigCrawler"); })"},
                               {"Script_Host/AI2_Shipyard/AI2_ShipYard_RespawnData.nut", R"(
            function Shipyard_AddRow(rows, round, priority, kind, count, total) {
                local row = RespawnData(), entry = RespawnAIData();
                row.m_Round = round;
                row.m_RespawnPrioirty = priority;
                row.m_TotalAICount = total;
                entry.m_AIName = kind;
                entry.m_AICount = count;
                row.push_back(entry);
                rows.push_back(row);
            }
            function Shipyard_SetRespawnData(rows) {
                for (local round = 1; round <= 3; ++round) Shipyard_AddRow(rows, round, 0, "BigCrawler", 2, 2);
                Shipyard_AddRow(rows, 2, 1, "Nobody", 5, 5);      // never comes
                Shipyard_AddRow(rows, 2, 2, "BigCrawler", 0, 9);  // promises more than it has
                Shipyard_AddRow(rows, 0, 0, "BigCrawler", 1, 1);
                Shipyard_AddRow(rows, 1, 20, "BigCrawler", 1, 1);
            })"},
                               {"Script_Host/AI2_Shipyard/AI2_BonusStageSystem.nut", R"(
            Shipyard_AI2_BonusRoundTime <- 20.0;
            Shipyard_AI2_BonusRoundReward_PlayerHPRecovery <- 30;
            Shipyard_AI2_BonusRoundReward_BaseHPRecovery <- 1;
            Shipyard_AI2_BonusRoundReward_PlayerAttackStrengthenTime <- 9.9;
            Shipyard_AI2_BonusRoundReward_PlayerAttackStrengthenRatio <- 1.5;
            function Shipyard_SetBonusRespawnData(rows) {
                local row = AI2BonusRespawnData();
                row.strAIClassName = "BigCrawler";
                row.nMaxCount = 4;
                row.nEjectIndex = 50;
                row.nPassIndex = 1;
                rows.push_back(row);
            })"}};
};

TEST_F(Shipyard, IsWonAfterABonusRound) {
    Begin();
    // Round 2 adds up what its rows promise: 2 + 5 + 9 = 16, though two monsters come. The row of
    // round 0 and the one with priority 20 leave no trace, or round 1 would have 3.
    EXPECT_EQ(Rule().m_RoundGoals, (std::vector<int>{2, 16, 2}));
    KillRound();
    RunToState(kStateRoundClear);
    EXPECT_EQ(Count(MSG_SC_AI2MODESHIPYARD_ROUNDEND), 1u);

    ForgetMessages();
    // Player 8 moves to GameStartPoint5 in the second stage, and this would have been the place of
    // player 9.
    g_pServer->RemoveObject(Named("GameStartPoint6"));
    const LTVector stays = PlaceOf(Player(9));
    RunToState(kStateStageChange);
    // Gives the position of the first message with this number among those sent. A number that was
    // not sent gets the position past the end, so a missing scene fails the comparison.
    const auto placeOf = [&](std::uint32_t number) {
        return std::ranges::find(engine.sent.messages, number,
                                 [](const SentMessage& message) { return message.Reader().ReadBits(16); }) -
               engine.sent.messages.begin();
    };
    EXPECT_LT(placeOf(MSG_SC_AI2MODE_SHIPYARD_SETEVENTSCENE), placeOf(MSG_SC_PLAYER_WARP)) << "it hides the way";
    EXPECT_EQ(Player(8).m_UserPositionHackInfo.m_nEventScene, 1);
    // The core changes when the next round starts, not with the scene: here it is still the first
    // one.
    EXPECT_EQ(Rule().m_hCore, Named("Core"));
    EXPECT_EQ(PlaceOf(Player(8).m_hObject).x, PlaceOf(Named("GameStartPoint5")).x);
    EXPECT_EQ(PlaceOf(Player(9)), stays) << "the second stage has no place for him";
    LTVector place;
    LTRotation rotation;
    // Without a start point in the second stage he falls back on one of the first, so that he can
    // still come back to life.
    EXPECT_EQ(Player(9).SelectRespawnPoint(place, rotation, false, 0), Named("GameStartPoint1"));
    const int health = Player(8).m_nHealth;
    DamageStruct{.m_fDamageAmount = 10}.Send({}, Player(8).m_hObject, true);
    EXPECT_EQ(Player(8).m_nHealth, health) << "nobody is hurt during the scene";
    RunToState(kStateRoundStart);
    EXPECT_EQ(Rule().m_hCore, Named("SecondCore"));
    EXPECT_EQ(Count(MSG_SC_AI2MODE_SHIPYARD_CHANGEDEFENCECORE), 1u);

    // Two kills must end the round although its goal is 16. If the rule waited for the other 14,
    // the match would stand still here.
    KillRound();  // nobody else can come
    // The state before the end of the bonus is the bonus round itself. Its target is the 4 of
    // nMaxCount in the script.
    RunToState(kStateBonusEnd - 1);
    EXPECT_EQ(Rule().m_Bonus.m_nTarget, 4);
    // Runs for up to 40 s, twice the time of the bonus round. Parked monsters are left out, as
    // they aren't in play.
    for (int i = 0; i < 400 && Rule().m_nGameState != kStateBonusEnd; ++i) {
        Run(0.1f);
        for (AI2ServerObject* const drone : Monsters())
            if (!IsParked(*drone))
                DamageStruct{.m_fDamageAmount = 5000}.Send(Player(8).m_hObject, drone->m_hObject, true);
    }
    EXPECT_EQ(Rule().m_Bonus.GetGrade(), 3);
    // The last round's two monsters are already set as the goal at the end of the bonus.
    EXPECT_EQ(Rule().m_nGoal - Rule().m_nProgress, 2) << "who joins now hears of the last round";
    // Low enough to show the whole reward: 50 + 30 = 80 when the round starts.
    Player(8).SetHealth(50);
    ForgetMessages();
    RunToState(kStateRoundStart);
    EXPECT_EQ(Player(8).m_nHealth, 80);
    const auto told = Heard<GAMEPROTO_SC_HPINFO>(At(9).Client(), MSG_SC_HP_INFO);
    // Player 9 hears of both players' health, and the first message is about player 8.
    ASSERT_EQ(told.size(), 2u);
    EXPECT_EQ(told[0].m_nHealth, 80);
    // Health comes back at once, but the stronger attack waits until the round is under way. It is
    // still 1 here and becomes the script's 1.5 once the monsters are there.
    EXPECT_EQ(Player(8).GetAttackMultiplier(), 1);
    RunToMonsters(2);
    EXPECT_EQ(Player(8).GetAttackMultiplier(), 1.5f) << "easy: from the last round's start on";
    KillRound();
    Run(2);
    ForgetMessages();
    // Leaves and returns after the last kill. The notice about him must give round 3, although the
    // count could have gone on to 4 by now.
    At(9).Leave();
    ASSERT_TRUE(At(9).Enter());
    auto progress = Heard(At(8).Client(), MSG_SC_AI2MODESHIPYARD_BREAKINTOINFO);
    ASSERT_FALSE(progress.empty());
    progress[0].ReadBits(32);
    EXPECT_EQ(progress[0].ReadBits(32), 3u) << "there is no fourth round";
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nWinner, 1);
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAILevel, 3);
    EXPECT_EQ(report.m_nUserNumber[8], 108);
}

TEST_F(Shipyard, PlayersTakeAWeaponAlongAlsoFromARope) {
    Begin();
    Player(8).AddFuel(500);
    // Stands him at the rope and places the sentry gun there, so that he has something standing in
    // the level while he climbs.
    At(8).StandAt({0, 0, -1500});
    ASSERT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
    ASSERT_EQ(Player(8).m_DefenceSystem.CountActive(kDefenceSentryGun), 1);
    Run(0.1f);
    At(8).AskForRope(true);
    ASSERT_TRUE(Player(8).m_bOnRappel);
    // The server reads the kind first and the object after it, so they must be written in this
    // order.
    MessageWriter request = Pack(MSG_CS_AI2MODE_DEFENCEWEAPON_PICKUP);
    request.WriteBits(kDefenceSentryGun, 32);
    request.WriteObject(Player(8).m_DefenceSystem.FindByKind(kDefenceSentryGun)->m_hObject);
    At(8).Say(request);
    EXPECT_EQ(Player(8).m_DefenceSystem.CountActive(kDefenceSentryGun), 1) << "his hands are full";
    KillRound();
    // The change of stage has to take him off the rope before it can put the gun into his hands.
    RunToState(kStateStageChange);
    Player(9).AddFuel(500);
    EXPECT_EQ(Choose(9, kDefenceRideTower, kShopRideTower), kChoiceRefused) << "that tower stays behind";
    EXPECT_FALSE(Player(8).m_bOnRappel);
    ASSERT_NE(Player(8).m_pWeapon, nullptr);
    // This weapon is what the sentry gun becomes in its owner's hands; the test with the mounted
    // gun expects the same number.
    EXPECT_EQ(Player(8).m_pWeapon->m_nWeaponId, 1257);
}

TEST_F(Shipyard, PlayersTakeAWeaponAlongAlsoFromAMountedGun) {
    Begin();
    Player(9).AddFuel(500);
    // The place matches GunPlace in kLevel, so that he can sit down at the mounted gun next to
    // him.
    At(9).StandAt({1000, 0, -1500});
    ASSERT_EQ(Choose(9, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    At(9).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
    ASSERT_EQ(Player(9).m_DefenceSystem.CountActive(kDefenceSentryGun), 1);
    Run(0.1f);
    GunField{engine}.SitDown(At(9));
    // While he sits there he holds a lent weapon. It must be gone after the change of stage, so
    // that the weapon in his hands is the sentry gun and not the mounted one.
    ASSERT_TRUE(Player(9).m_bLentWeapon);
    KillRound();
    RunToState(kStateStageChange);
    ASSERT_NE(Player(9).m_pWeapon, nullptr);
    EXPECT_EQ(Player(9).m_pWeapon->m_nWeaponId, 1257);
}

/// He was about to place another one, which is lost.
TEST_F(Shipyard, PlayersTakeAlongWhatStandsInTheLevel) {
    Begin();
    Player(8).AddFuel(500);
    At(8).StandAt({0, 0, -1500});
    // This one is chosen and placed, so it stands in the level. The claymore later is chosen but
    // not placed, so it is still in his hands when the stage changes.
    ASSERT_EQ(Choose(8, kDefencePlasmaShocker, kShopShocker), kChoiceDone);
    At(8).Say(MSG_CS_AI2MODE_DEFENCEWEAPON_USE);
    ASSERT_EQ(Player(8).m_DefenceSystem.CountActive(kDefencePlasmaShocker), 1);
    KillRound();
    const int fuel = Player(8).GetFuel();
    ASSERT_EQ(Choose(8, kDefenceAutoClaymore, kShopClaymore), kChoiceDone);
    const int rest = Player(8).GetFuel();
    ASSERT_LT(rest, fuel);
    RunToState(kStateStageChange);
    ASSERT_NE(Player(8).m_pWeapon, nullptr);
    EXPECT_EQ(Player(8).m_pWeapon->m_nWeaponId, 1265);
    // The claymore was paid for with fuel - rest and isn't paid back, while the shocker comes
    // along as weapon 1265.
    EXPECT_EQ(Player(8).GetFuel(), rest);

    At(9).Leave();
    Run(0.1f);
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    auto goals = Heard(At(9).Client(), MSG_SC_AI2MODE_CLEARMONSTERCOUNT_NOTIFY);
    // The last notice counts, in case there were several. Its 16 is the goal of round 2 with the
    // rows that promise too much, and the 0 before it says that nobody has been killed yet.
    ASSERT_FALSE(goals.empty());
    for (const std::uint32_t number : {3u, 0u, 16u, 2u}) EXPECT_EQ(goals.back().ReadBits(32), number);
}

TEST_F(Shipyard, IsWonByTheBossDeath) {
    Begin();
    RunToMonsters(2);
    // The flag is set by hand, as no boss is among these rows. Taking him off the field with the
    // others must not win the match, while killing him does.
    Monsters().front()->m_bBoss = true;
    Rule().RemoveAllMonsters();  // that is no victory
    Run(0.2f);
    EXPECT_FALSE(Rule().m_End.IsWon());
    RunToState(kStateRoundStart);
    RunToMonsters(2);
    Monsters().front()->m_bBoss = true;
    // Stands in for the spawn of a real boss, from which the clear time is counted. He is killed
    // 2.5 s later, and the report gives whole seconds: 2.
    Rule().m_nBossSpawn = g_pServer->Milliseconds();
    Run(2.5f);
    DamageStruct{.m_fDamageAmount = 5000}.Send(Player(8).m_hObject, Monsters().front()->m_hObject, true);
    const GameEndImage report = RunToReport();
    EXPECT_EQ(report.m_nOutcome, 1);
    EXPECT_EQ(report.m_nAI2ClearTime[8], 2u);
}

TEST_F(Shipyard, IsLostWithTheCore) {
    // Nobody shoots, so both monsters of round 1 walk to the core and take it. The report names
    // level 1, the round in which the match ended.
    Begin();
    const GameEndImage report = RunToReport();
    EXPECT_EQ(Count(MSG_SC_AI2MODE_SHIPYARD_SETEVENTSCENE), 1u);
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nOutcome, 0);
    EXPECT_EQ(report.m_nAILevel, 1);
}

TEST_F(Shipyard, IsLostWhenTheLastMonsterTakesTheCore) {
    Begin();
    for (int round = 1; round < 3; ++round) KillRound();
    // The bonus drones are left alone here, and the match goes on to the last round without their
    // reward.
    RunToState(kStateBonusEnd);
    RunToState(kStateRoundStart);
    ForgetMessages();
    const GameEndImage report = RunToReport();
    // The second arrival takes the core and leaves the last round without monsters in the same
    // moment. That must count as a defeat, not as a cleared round, and the end may be told once.
    EXPECT_EQ(Count(MSG_SC_AI2MODE_ENTERFINISHZONE), 2u) << "both have got there";
    EXPECT_EQ(Count(MSG_SC_GAMEEND), 1u);
    EXPECT_EQ(report.m_nWinner, 0);
    EXPECT_EQ(report.m_nOutcome, 0);
    EXPECT_EQ(report.m_nAILevel, 3);
}

TEST_F(Shipyard, OnePlayerAtATimeRidesTheTower) {
    Begin();
    // He has no fuel yet. A refusal for the price must leave the tower free, or nobody could ride
    // it afterwards.
    EXPECT_EQ(Choose(8, kDefenceRideTower, kShopRideTower), kChoiceTooExpensive);
    EXPECT_FALSE(Rule().m_bTowerTaken);
    for (const int slot : {8, 9}) Player(slot).AddFuel(500);
    EXPECT_EQ(Choose(8, kDefenceRideTower, kShopRideTower), kChoiceDone);
    // The ride costs 100: 500 - 100 = 400.
    EXPECT_EQ(Player(8).GetFuel(), 400);
    EXPECT_TRUE(Player(8).m_hTower);
    EXPECT_EQ(Choose(9, kDefenceRideTower, kShopRideTower), kChoiceTowerTaken);
    // Who rides can't buy anything else until he has come down.
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceRides);
    EXPECT_FALSE(Player(8).CanBeTargeted());
    // The request carries no name, so the server goes by the sender: player 9 can't end the ride
    // of player 8.
    At(9).Say(Pack(MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_REQ));
    EXPECT_TRUE(Player(8).m_hTower) << "it isn't his";
    At(8).Say(Pack(MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_REQ));
    EXPECT_FALSE(Player(8).m_hTower);
    Run(2);
    EXPECT_EQ(Choose(9, kDefenceRideTower, kShopRideTower), kChoiceDone);
    // Again 500 - 100, so his refused try before cost him nothing.
    EXPECT_EQ(Player(9).GetFuel(), 400);
    // A rider left over from the last match would block the tower, so setting the core back to
    // whole takes him off.
    Rule().SendCoreState(kCoreWhole);  // as the next match begins
    EXPECT_FALSE(Player(9).m_hTower);
}

/// Nothing is handed out for what the defence system refuses, nor paid.
TEST_F(Shipyard, SellsOnlyWhatItHas) {
    Begin();
    Player(8).AddFuel(500);
    // These pairs of kind and category aren't on sale. Refusals are above 0, and after all four he
    // must hold nothing and still have his 500 fuel.
    for (const auto& [kind, category] : {std::pair(7, 25), std::pair(6, 24), std::pair(0, 7), std::pair(200, 25)})
        EXPECT_GT(Choose(8, kind, category), 0) << kind;
    EXPECT_FALSE(Player(8).HoldsSpecialItem());
    EXPECT_EQ(Player(8).GetFuel(), 500);
    EXPECT_EQ(Choose(8, kDefenceSentryGun, kShopSentryGun), kChoiceDone);
    EXPECT_TRUE(Player(8).HoldsSpecialItem());

    g_pSpecialWeaponMgr->AddSpecialWeapon(1, "A", {.m_nWeaponId = 7}, 9);
    // Player 9 now holds a special weapon, which shuts him out of the shop for guns and for
    // upgrades alike.
    g_pSpecialWeaponMgr->GiveToPlayer(1, 9);
    EXPECT_EQ(Choose(9, kDefenceSentryGun, kShopSentryUpgrade), kChoiceHasSpecialWeapon) << "no upgrades either";
}

}  // namespace
