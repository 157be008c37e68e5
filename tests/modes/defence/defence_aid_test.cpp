// What helps the players of the defence maps: care packages with their boxes, the electric claw, and bombers.
#include "protocol/defence_aid.h"
#include "equipment/weapon.h"
#include "protocol/items.h"
#include "protocol/object_messages.h"
#include "protocol/pickups.h"
#include "protocol/weapon.h"
#include "shell/room_info.h"
#include "tests/support/defence_match.h"
#include "world/level_object.h"
#include "world/start_point.h"

namespace {

// The numbers in the position lists of the scripts mean these markers: 1 is ItemBox01, and so on.
constexpr std::string_view kLevel = R"(
GameStartPoint
    Name ItemBox01
    Pos  -500 0 500
GameStartPoint
    Name ItemBox02
    Pos  500 0 500
GameStartPoint
    Name ItemBox03
    Pos  0 0 1000
)";

class DefenceAid : public DefenceMatch {
protected:
    using Appearance = GAMEPROTO_SC_AI2MODE_CAREPACKAGE_APPEAR;
    using Box = GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN;
    using Gone = GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX;
    using Blow = GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_ATTACK;

    /// After two seconds of the first round fuel falls on two places, though three are wanted, and a claw on the third
    /// when the core is half dead. Some rows are short, or name a list that isn't there.
    DefenceAid() {
        // The scripts are added in the constructor, so they are in place before BeginDefence
        // starts a match. A test that wants other values adds its own text under the same path
        // first.
        m_Scripts.Add("Script_Host/AI2_BrokenStationHard/AI2_BrokenStationHardDropBox.nut", R"(
            AI2BrokenStationHardDropBox_SustainTime <- 5.0;
            AI2BrokenStationHardDropEventCount <- 6;
            AI2BrokenStationHardDropEvent1 <- "1,1";
            AI2BrokenStationHardDropEvent2 <- "1,1,2, 0,1,1,3,3";
            AI2BrokenStationHardDropEvent3 <- "2,50, 0,2,2,1,1";
            AI2BrokenStationHardDropEvent4 <- "1,1,0, 2,2,2,1,1";
            AI2BrokenStationHardDropEvent5 <- "1,1,0, 0,2,3,1,1";
            AI2BrokenStationHardDropEvent6 <- "";
            AI2BrokenStationHardDropPositionListCount <- 2;
            AI2BrokenStationHardDropPositionList1 <- "1,2,77";
            AI2BrokenStationHardDropPositionList2 <- "3";
            AI2BrokenStationHardDropItemListCount <- 3;
            AI2BrokenStationHardDropItemList1 <- "5";
            AI2BrokenStationHardDropItemList2 <- "7";
            AI2BrokenStationHardDropItemList3 <- "";)");
        // The two appear times go out to the players in the message of each package, and the
        // charge value is what a box of fuel adds.
        m_Scripts.Add("Script_Host/AI2_Shipyard/AI2_DropBox.nut", R"(
            AI2DropBox_DropBoxModelAppearTime <- 1.5;
            AI2DropBox_AirPlaneModelAppearTime <- 0.5;
            AI2ShipyardSpecialBox_FuelCharge_ChargeValue <- 40;)");
        // Ranges are given in hundreds of units: 12.0 becomes 1200 in the settings message. The
        // damping belongs to the place in the chain, so 100 damage turns into 100, 50 and 25.
        m_Scripts.Add("Script_Host/AI2SpecialWeapon/AI2SpecialWeapon_ElectricClaw.nut", R"(
            AI2SpecialWeapon_ElectricClaw_Damage <- 100;
            AI2SpecialWeapon_ElectricClaw_TargetSearchRange <- 12.0;
            AI2SpecialWeapon_ElectricClaw_TargetSearchAngle <- 30.0;
            AI2SpecialWeapon_ElectricClaw_ChainSearchRange <- 5.0;
            AI2SpecialWeapon_ElectricClaw_VaildChainAngle <- 60.0;
            AI2SpecialWeapon_ElectricClaw_BonusMoveSpeed <- 1.5;
            AI2SpecialWeapon_ElectricClaw_MaxTargetCount <- 3;
            AI2SpecialWeapon_ElectricClaw_DamageDamping_Bounce1 <- 1.0;
            AI2SpecialWeapon_ElectricClaw_DamageDamping_Bounce2 <- 0.5;
            AI2SpecialWeapon_ElectricClaw_DamageDamping_Bounce3 <- 0.25;)");
        // The first run comes after the start delay and one cycle, 1 + 4 = 5 seconds, and its
        // first blow one second of damage delay later. The first pattern is cut short on purpose
        // of the test and the second has all its parts.
        m_Scripts.Add("Script_Host/AI2_Shipyard/AI2_AirBomberEvent.nut", R"(
            AI2_ShipyardAirBomberEvent_StartDelay <- 1.0;
            AI2_ShipyardAirBomberEvent_BomberCycle <- 4.0;
            AI2_ShipyardAirBomberEvent_BomberDamageDelay <- 1.0;
            AI2_ShipyardAirBomberEvent_BomberDamage <- 100;
            AI2_ShipyardAirBomberEvent_AirPlanePatternCount <- 2;
            AI2_ShipyardAirBomberEvent_AirPlanePattern1 <- "9,1";
            AI2_ShipyardAirBomberEvent_AirPlanePattern2 <- "30,1,0 1.0 1.0";)");
    }

    // The level has no core object, so the damage goes straight to the rule as a message without a
    // sender.
    static void HurtCore(int damage) { TellRule(Pack(CoreDamageMessage{.m_nDamage = damage}), {}); }

    static bool IsOccupied(std::string_view marker) {
        // A wrong marker name or a wrong type of object throws here, so a slip in a test can't
        // pass for an empty marker.
        const HOBJECT object = g_pServer->FindObjects(marker).at(0);
        return dynamic_cast<GameStartPoint&>(*g_pServer->ObjectOf(object)).IsBoxOccupied();
    }

    /// True when he gets it.
    bool Take(int slot, const Box& box) {
        // He has to stand at the box when he touches it. Older messages are dropped first, since
        // an earlier box would otherwise count as an answer; callers also rely on this when they
        // count what the other player has heard since.
        At(slot).StandAt(box.m_vPosition);
        ForgetMessages();
        At(slot).Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId = box.m_nBoxId});
        const auto answers = At(slot).Heard<Gone>(MSG_SC_DESTROY_DISTRIBUTIONBOX);
        return answers.size() == 1 && answers[0].m_nBoxId == box.m_nBoxId;
    }

    std::vector<Blow> Strike(int slot, int target) {
        ForgetMessages();
        At(slot).Say(MSG_CS_AI2MODE_ELECTRICCLAW_ATTACK, GAMEPROTO_CS_AI2MODE_ELECTRICCLAW_ATTACK{.m_nTarget = target});
        // The answer is read from player 9 and not from the one who strikes, which shows that the
        // others are told of the blow.
        return At(9).Heard<Blow>(MSG_SC_AI2MODE_ELECTRICCLAW_ATTACK);
    }
};

TEST_F(DefenceAid, PackagesFallOneAfterTheOther) {
    BeginDefence(kLevel);
    // The event is due after 2 seconds. At 1.5 nobody has heard of it, at 2.2 the first package is
    // there, and the second follows within the next 3.
    Run(1.5f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_SHOW_UI), 0u);
    Run(0.7f);
    EXPECT_EQ(At(8).Heard<Appearance>(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR).size(), 1u);
    Run(3);
    const auto packages = At(8).Heard<Appearance>(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR);
    ASSERT_EQ(packages.size(), 2u);
    // The order of the places is left open: markers 1 and 2 give 3 either way. Number 77 on the
    // same list has no marker and brings no package.
    EXPECT_EQ(packages[0].m_nMarker + packages[1].m_nMarker, 3);
    EXPECT_EQ(packages[0].m_nItem, 5);
    EXPECT_EQ(packages[0].m_fBoxTime, 1.5f);
    EXPECT_EQ(packages[0].m_fPlaneTime, 0.5f);
    // The notice belongs to the whole event, so two packages still give only one.
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_SHOW_UI), 1u);
    EXPECT_TRUE(IsOccupied("ItemBox01") && IsOccupied("ItemBox02") && !IsOccupied("ItemBox03"));

    // 499 is one point short of half the core's health. The next single point makes it 500, and
    // only then does the package for the third marker fall.
    HurtCore(499);
    Run(0.1f);
    EXPECT_FALSE(IsOccupied("ItemBox03"));
    HurtCore(1);
    Run(0.1f);
    EXPECT_TRUE(IsOccupied("ItemBox03"));
}

TEST_F(DefenceAid, PackagesWaitForTheFirstRound) {
    // The match waits 5 seconds before its first round, and the 2 seconds of the event start with
    // the round. So the notice is due at 7: nothing may come by 5.5, and it must be there by 7.5.
    m_Scripts.Add("Script_Host/AI2_Defence/AI2BaseData.nut",
                  "AI2_MAXROUND_EASY <- 3; AI2_NumofGameClearPoint <- 1000; AI2_WaitGameStartTime <- 5;"
                  "function InitializeToAI_BrokenStation(name, monster) {}");
    BeginDefence(kLevel);
    Run(5.5f);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_SHOW_UI), 0u) << "the match has only just opened";
    Run(2);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_AI2MODE_CAREPACKAGE_SHOW_UI), 1u);
}

TEST_F(DefenceAid, BoxesHaveAShareForEverybody) {
    BeginDefence(kLevel);
    Run(4);
    const auto boxes = At(8).Heard<Box>(MSG_SC_DISTRIBUTIONBOX_RESPAWN);
    ASSERT_EQ(boxes.size(), 2u);
    const int fuel = Player(8).GetFuel();
    // The 40 come from the charge value in the script. As long as player 9 has not had his share,
    // only the taker is told that the box is gone, and a second touch gives him nothing.
    EXPECT_TRUE(Take(8, boxes[0]));
    EXPECT_EQ(Player(8).GetFuel(), fuel + 40);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_DESTROY_DISTRIBUTIONBOX), 0u) << "his share is still there";
    EXPECT_FALSE(Take(8, boxes[0]));
    EXPECT_EQ(Player(8).GetFuel(), fuel + 40);
    // This was the last open share, so now the box really goes and player 8 hears of it as well.
    // Take has cleared the older messages, so the one he counts is new.
    EXPECT_TRUE(Take(9, boxes[0]));
    EXPECT_EQ(At(8).CountHeard(MSG_SC_DESTROY_DISTRIBUTIONBOX), 1u) << "now it is gone";

    // Player 8 has had his share of this box and only player 9 is still owed one. When he leaves,
    // the box has to notice by itself that nobody remains, or it would hold its marker for good.
    EXPECT_TRUE(Take(8, boxes[1]));
    At(9).Leave();
    ForgetMessages();
    Run(2);
    EXPECT_EQ(At(8).CountHeard(MSG_SC_DESTROY_DISTRIBUTIONBOX), 1u) << "nobody is left who could take it";
    EXPECT_FALSE(IsOccupied("ItemBox01") || IsOccupied("ItemBox02"));
}

/// And nobody sees one that he has taken, also when he comes back.
TEST_F(DefenceAid, WhoComesInTheMiddleSeesItAll) {
    BeginDefence(kLevel);
    AddMonster({0, 90, 1500});
    Run(4);
    const auto boxes = At(8).Heard<Box>(MSG_SC_DISTRIBUTIONBOX_RESPAWN);
    ASSERT_EQ(boxes.size(), 2u);
    // Player 8 leaves his share of this box untouched, so it is still standing when player 9
    // returns. That it isn't shown to him is due to his having taken it, not to its being gone.
    EXPECT_TRUE(Take(9, boxes[0]));
    At(9).Leave();
    Run(0.5f);
    // What he heard before he left must not be counted among what he is shown on his return.
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    Run(0.5f);
    const auto shown = At(9).Heard<Box>(MSG_SC_DISTRIBUTIONBOX_RESPAWN);
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0].m_nBoxId, boxes[1].m_nBoxId);
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI_ADD), 1u) << "and the monsters, too";
}

/// He can't change to another weapon as long as he has it.
TEST_F(DefenceAid, GunsOutOfBoxesAreReloaded) {
    // Replaces the box script of the fixture: a single event after one second, one place and one
    // item, so there is exactly one box to take.
    m_Scripts.Add("Script_Host/AI2_BrokenStationHard/AI2_BrokenStationHardDropBox.nut", R"(
        AI2BrokenStationHardDropEventCount <- 1;
        AI2BrokenStationHardDropEvent1 <- "1,1,1, 0,1,1,1,1";
        AI2BrokenStationHardDropPositionListCount <- 1;
        AI2BrokenStationHardDropPositionList1 <- "1";
        AI2BrokenStationHardDropItemListCount <- 1;
        AI2BrokenStationHardDropItemList1 <- "2";)");
    BeginDefence(kLevel);
    Run(2);
    const auto boxes = At(8).Heard<Box>(MSG_SC_DISTRIBUTIONBOX_RESPAWN);
    ASSERT_EQ(boxes.size(), 1u);
    ASSERT_TRUE(Take(8, boxes[0]));
    // The reference is taken after the box, because the box is what puts the gun into his hands.
    const CWeapon& gun = *Player(8).m_pWeapon;
    // With a health of 60000 the monster outlives all 20 shots of 50, which take 1000 at most. The
    // limit of 20 ends the loop even if the clip never ran dry.
    const AI2ServerObject& monster = AddMonster({0, 90, 1000}, 60000);
    for (int shots = 0; shots < 20 && gun.m_nClip > 0; ++shots) {
        At(8).ShootObject(monster.m_hObject, 50);
        Run(2);
    }
    // An empty clip must not cost him the gun, or there would be nothing to reload.
    ASSERT_TRUE(Player(8).HasSpecialWeapon());
    ASSERT_EQ(gun.m_nClip, 0);
    // Reloading takes two messages. The time between them matches the 2000 milliseconds that both
    // of them name, and the clip is full only after the second.
    At(8).Say(MSG_CS_AMMORELOAD, GAMEPROTO_CS_AMMORELOAD{.m_nValue = 2000});
    Run(2);
    At(8).Say(MSG_CS_RELOAD_FINISH, GAMEPROTO_CS_RELOAD_FINISH{.m_nTime = 2000});
    EXPECT_EQ(gun.m_nClip, gun.GetMaxClip());
}

TEST_F(DefenceAid, BoxesStayForSomeTimeOnTheHardMap) {
    BeginDefence(kLevel);
    // After 9 seconds the boxes are older than the 5 seconds of the script and still stand, as
    // that limit holds only on the hard map. The difficulty is looked at while the match runs, so
    // changing it clears them soon after.
    Run(9);
    EXPECT_TRUE(IsOccupied("ItemBox01") && IsOccupied("ItemBox02"));
    GetRoomInfo()->nDifficulty = kDifficultyHard;
    Run(1.1f);
    EXPECT_FALSE(IsOccupied("ItemBox01") || IsOccupied("ItemBox02"));
}

TEST_F(DefenceAid, ClawStrikesSeveralMonsters) {
    BeginDefence(kLevel);
    EXPECT_TRUE(Strike(8, 0).empty()) << "he has none";
    // Half of the core's health at one blow brings the claw at once. Hardly any time has passed,
    // so the fuel of the first event isn't there yet and this is the only box.
    HurtCore(500);
    Run(0.1f);
    const auto boxes = At(8).Heard<Box>(MSG_SC_DISTRIBUTIONBOX_RESPAWN);
    ASSERT_EQ(boxes.size(), 1u);
    ASSERT_TRUE(Take(8, boxes[0]));
    // Player 8 took the box, yet player 9 has the settings too: he needs them to show the claw of
    // another.
    const auto settings =
        At(9).Heard<GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_SETTING_VALUE>(MSG_SC_AI2MODE_ELECTRICCLAW_SETTING_VALUE);
    ASSERT_FALSE(settings.empty());
    EXPECT_EQ(settings[0].m_fTargetRange, 1200);
    ASSERT_TRUE(Take(9, boxes[0])) << "each gets his own";
    EXPECT_TRUE(Player(8).HasSpecialWeapon() && Player(9).HasSpecialWeapon());

    // Seen from the origin, one monster stands behind, and one at 1500 is beyond the range of
    // 1200. The two at the sides are about 224 units from the target, inside the chain range of
    // 500. The one at x 300 would be near enough, but the chain ends at three.
    At(8).StandAt({0, 0, 0});
    AI2ServerObject& behind = AddMonster({0, 90, -200});
    AI2ServerObject& target = AddMonster({0, 90, 500});
    AI2ServerObject& left = AddMonster({-200, 90, 600});
    AI2ServerObject& right = AddMonster({200, 90, 600});
    AI2ServerObject& fourth = AddMonster({300, 90, 700});
    AI2ServerObject& far = AddMonster({0, 90, 1500});
    auto blows = Strike(8, target.m_nAIIndex);
    ASSERT_EQ(blows.size(), 1u);
    EXPECT_EQ(blows[0].m_nPlayer, 8);
    ASSERT_EQ(blows[0].m_Targets.size(), 3u);
    EXPECT_EQ(blows[0].m_Targets[0], target.m_nAIIndex);
    EXPECT_EQ(target.m_nHealth, 900);
    EXPECT_EQ(left.m_nHealth, 950);
    EXPECT_EQ(right.m_nHealth, 975);
    // Each of the three has 1000 at the start, so a sum of 3000 means that none of them was
    // touched.
    EXPECT_EQ(behind.m_nHealth + fourth.m_nHealth + far.m_nHealth, 3000);

    EXPECT_TRUE(Strike(8, target.m_nAIIndex).empty()) << "too soon";
    Run(0.11f);
    // A strike without a proper target is still answered, with an empty list, while a player
    // without a claw gets no answer at all. No time passes between these strikes and the good one
    // after them, so a miss doesn't start the wait.
    for (const int wrong : {far.m_nAIIndex, behind.m_nAIIndex, 9999, -1}) {
        blows = Strike(8, wrong);
        ASSERT_EQ(blows.size(), 1u);
        EXPECT_TRUE(blows[0].m_Targets.empty());
    }
    EXPECT_EQ(Strike(8, target.m_nAIIndex).at(0).m_Targets.size(), 3u);
    EXPECT_EQ(target.m_nHealth, 800);

    At(9).Leave();
    Run(0.1f);
    ForgetMessages();
    ASSERT_TRUE(At(9).Enter());
    EXPECT_EQ(At(9).CountHeard(MSG_SC_AI2MODE_ELECTRICCLAW_SETTING_VALUE), 1u) << "of who still has one";
}

TEST_F(DefenceAid, BombersHitTheBossTwice) {
    BeginDefence(kLevel);
    auto& rule = dynamic_cast<CGameRuleAI2Mode&>(*GetGameRule());
    rule.m_nMaxRound = 20;
    // The system is added when the match is already running, so its creation has to be completed
    // by hand.
    rule.CreateSubSystem("CAI2BomberSystem");
    g_pServer->CompleteCreation(rule.m_SubSystems.back());
    AI2ServerObject& boss = AddMonster({0, 90, 500});
    boss.m_bBossHP = true;
    const auto count = [this] { return At(8).CountHeard(MSG_SC_AI2MODE_SHIPYARD_AIRBOMB); };
    // Without a RoundEvent nothing is set off, however long the boss has been there.
    Run(6);
    EXPECT_EQ(count(), 0u);

    GetRoomInfo()->nAILevel = 15;
    rule.RoundEvent();
    // The run is due 5 seconds after the event: not yet at 4.9, but heard by 5.8. The boss is
    // still whole then, since the blows fall at about 6 and, with the gap of one second, at about
    // 7. So 900 is seen at 6.3 and 800 at 7.3.
    Run(4.9f);
    EXPECT_EQ(count(), 0u);
    Run(0.9f);
    const auto runs = At(8).Heard<GAMEPROTO_SC_AI2MODE_SHIPYARD_AIRBOMB>(MSG_SC_AI2MODE_SHIPYARD_AIRBOMB);
    ASSERT_EQ(runs.size(), 1u);
    EXPECT_EQ(runs[0].m_nBoss, boss.m_nAIIndex);
    EXPECT_TRUE(runs[0].m_bFirst && !runs[0].m_bSecond);
    EXPECT_EQ(runs[0].m_fGap, 1);
    EXPECT_EQ(boss.m_nHealth, 1000);
    Run(0.5f);
    EXPECT_EQ(boss.m_nHealth, 900);
    Run(1);
    EXPECT_EQ(boss.m_nHealth, 800);
    GetRoomInfo()->nAILevel = 16;
    rule.RoundEvent();
    Run(6);
    // The messages were never cleared, so a count of 1 is still the run of level 15; level 16 has
    // brought none.
    EXPECT_EQ(count(), 1u);
}

}  // namespace
