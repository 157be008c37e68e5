// Missions as they are played: who does what the card says, and who doesn't.

#include "character/damage.h"
#include "character/damage_types.h"
#include "cheat/options.h"
#include "equipment/weapon.h"
#include "modes/kings/objects/object_manager.h"
#include "protocol/damage.h"
#include "protocol/kings_missions.h"
#include "protocol/weapon.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "tests/modes/kings/kings_match.h"
#include "tests/support/hostile_messages.h"
#include "tests/support/packed_tables.h"
#include "world/breakable.h"

#include <unistd.h>
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <limits>

namespace {

// Builds one object in the level's text form, at height 90. Several of them can be joined and
// handed to BeginMission.
std::string Mark(const std::string& type, const std::string& name, int x, int z) {
    return type + "\n Name " + name + "\n Pos " + std::to_string(x) + " 90 " + std::to_string(z) + "\n";
}

/// Slot 0 commands, and the others stand on the other side of the field, far from each other.
class Mission : public KingsMissionTest {
protected:
    // The match has to be in the mission before the followers are moved, or its own placing would
    // come afterwards. slot * 200 - 1000 puts slots 1, 2, 8 and 9 at x -800, -600, 600 and 800.
    void BeginMission(MissionCardKind kind, std::string_view objects, std::string_view scripts, int time = 12) {
        PlayMission(kind, time, {0, 1, 2, 8, 9}, objects, scripts, true);
        for (const int slot : {1, 2, 8, 9}) At(slot).StandAt({slot * 200.0f - 1000, 0, 1800});
    }
    void StandNear(int slot, float x, float z) { At(slot).StandAt({x, 0, z}); }
    void Fall(int slot, float damage) {
        DamageStruct{.m_fDamageAmount = damage, .m_eDamageType = kDamageLanding}.Send({}, At(slot).Object());
    }
    // 300 steps of 0.25 seconds are 75 seconds, well above the default mission time of 12. The
    // loop stops at any change of stage, and the assertion then accepts the result only.
    void EndMission() {
        for (int i = 0; i < 300 && Stage() == kKingsMission; ++i) Run(0.25f);
        ASSERT_EQ(Stage(), kKingsResult);
    }
    std::vector<KingsRole> Results() const { return {Role(1), Role(2), Role(8), Role(9)}; }
    static const std::map<int, HOBJECT>& Objects() {
        return GameRule_KingsMode::GetInstance().GetObjectManager()->GetObjects();
    }
    static bool IsShown(const char* name) {
        return (g_pCommon->Flags(g_pServer->FindObjects(name).at(0), FlagWord::Main) & kFlagVisible) != 0;
    }
    // Reading moves a reader on, so each message is copied in the loop and the caller's stay at
    // their beginning.
    static std::vector<int> FirstBits(const std::vector<MessageReader>& messages, unsigned bits) {
        std::vector<int> values;
        for (MessageReader message : messages) values.push_back(static_cast<int>(message.ReadBits(bits)));
        return values;
    }
    static constexpr KingsRole kWon = kKingsSucceeded, kLost = kKingsFailed;
};

// ---- Items

TEST_F(Mission, AnItemForEachFollower) {
    // One item lies at x -600 and one at 600, where the commander stands. Slot 1 takes the first;
    // slot 2 is 50 away from the second, but gets nothing while the commander is there. After the
    // 2 seconds until an item comes back, slot 1 takes his again and has a score of 2.
    BeginMission(kCardGetItem,
                 Mark("KingsMode_GetObjectLevel", "KingsMode_GetObjectLevel0", 1900, 0) +
                     Mark("KingsMode_GetObjectItem", "KingsMode_GetObjectItem0", -600, 0) +
                     Mark("KingsMode_GetObjectItem", "KingsMode_GetObjectItem0", 600, 0),
                 "Kings_GetItem_MaxLevelCount <- 1; Kings_GetItem_ObjectRegenTime <- 2;");
    ASSERT_EQ(Objects().size(), 2u);
    EXPECT_TRUE(IsShown("KingsMode_GetObjectLevel0"));
    StandNear(1, -600, 0);
    StandNear(0, 600, 0);
    StandNear(2, 650, 0);
    Run(1);
    using Score = GAMEPROTO_SC_KIGNS_MISSIONCARD_SCORE_INFO;
    ASSERT_EQ(At(9).CountHeard(MSG_SC_KIGNS_MISSIONCARD_SCORE_INFO), 1u) << "the commander keeps the other one away";
    Run(2);
    const std::vector<Score> scores = At(9).Heard<Score>(MSG_SC_KIGNS_MISSIONCARD_SCORE_INFO);
    ASSERT_EQ(scores.size(), 2u) << "it is there again";
    EXPECT_EQ(scores[1].m_nPlayer, 1);
    EXPECT_EQ(scores[1].m_nScore, 2);
    At(0).Shoot(At(2), 50);
    EXPECT_EQ(At(2).Character().m_nHealth, 100);
    EndMission();
    EXPECT_EQ(Results(), (std::vector{kWon, kLost, kLost, kLost}));
    EXPECT_FALSE(IsShown("KingsMode_GetObjectLevel0"));
    EXPECT_TRUE(Objects().empty());
}

TEST_F(Mission, WhoHasAnItemCantFallToHisDeath) {
    // Both marks have the same type, and the name decides: the first becomes an item, and
    // CSubGravityZoneSpot0 a spot that clients are told of. So just one spot is heard, the one at
    // x 500.
    BeginMission(kCardDeathJump,
                 Mark("KingsMode_DeathJumpItem", "KingsMode_DeathJumpItem0", 0, 0) +
                     Mark("KingsMode_DeathJumpItem", "CSubGravityZoneSpot0", 500, 0),
                 "Kings_DeathJump_MaxLevelCount <- 1; Kings_DeathJump_ObjectRegenTime <- 30;");
    using Spots = GAMEPROTO_SC_KINGS_OBJECT_CREATE_DEATHJUMP_LEVEL;
    const Spots spots = At(1).Heard<Spots>(MSG_SC_KINGS_OBJECT_CREATE_DEATHJUMP_LEVEL).at(0);
    ASSERT_EQ(spots.m_Spots.size(), 1u);
    EXPECT_EQ(spots.m_Spots[0], (LTVector{500, 90, 0}));
    StandNear(1, 0, 0);
    Run(1);
    // 500 is five times the full health. Slot 1 has taken the item and lives; slot 2 has none and
    // dies.
    for (const int slot : {1, 2}) Fall(slot, 500);
    EXPECT_TRUE(At(1).Character().m_bAlive);
    EXPECT_FALSE(At(2).Character().m_bAlive);
    EndMission();
    EXPECT_EQ(Results(), (std::vector{kWon, kLost, kLost, kLost}));
}

TEST_F(Mission, ItsSpotsLetPeopleJumpHigher) {
    auto& option = GetCheckOption<CCheckUserPositionHackOption>();
    // Saves the option and resets it in one step, so the mission begins with default settings. The
    // last line of the test puts the old ones back.
    const CCheckUserPositionHackOption before = std::exchange(option, {});
    BeginMission(kCardDeathJump,
                 Mark("KingsMode_DeathJumpItem", "KingsMode_DeathJumpItem0", 0, 0) +
                     Mark("KingsMode_DeathJumpItem", "CSubGravityZoneSpot0", 500, 0),
                 "Kings_DeathJump_MaxLevelCount <- 1; Kings_DeathJump_ObjectRegenTime <- 30;");
    option.m_bActive = option.m_bKickUser = true;
    option.m_nCode = 23;
    option.m_HostCheckMatchType = {kGameTypeKings};
    option.m_fMaxNormalJumpHeight = 150;
    option.m_fMaxStandOnDistance = 20;
    option.m_nMaxFlyPacketCount = 200;
    option.m_fSubGravityValue = 1;
    option.m_fBoxScale = 0.5f;
    HackCheckUserPosition::InitPlayer(&At(1).Character());
    // Stands still for a second, then jumps along a curve: 1000 * time - 1000 * time * time is
    // highest at half a second with 250, above the allowed 150. Meanwhile he moves 400 sideways
    // and lands there.
    const auto isReportedAfterJump = [&](float x) {
        StandNear(1, x, 0);
        for (int i = 0; i < 10; ++i) StandNear(1, x, 0), Run(0.1f);
        for (float time = 0; time < 1; time += 0.05f) {
            At(1).StandAt({x + 400 * time, 1000 * time - 1000 * time * time, 0});
            Run(0.05f);
        }
        StandNear(1, x + 400, 0);
        return At(1).Character().m_bHackReported;
    };
    // The jump from the spot has to come first, because nothing here clears a report once it is
    // made. After the other jump this one would look reported, too.
    EXPECT_FALSE(isReportedAfterJump(500));
    EXPECT_TRUE(isReportedAfterJump(-900)) << "there is no spot";
    option = before;
}

struct MissionGeometry : Mission, testing::WithParamInterface<std::pair<MissionCardKind, const char*>> {};

// The mission shows an object of the level, which has to be hidden again even when the match is
// released with the mission still running.
TEST_P(MissionGeometry, GoesWithAMatchThatEndsBefore) {
    const auto& [kind, name] = GetParam();
    BeginMission(kind, Mark("KingsMode_GetObjectLevel", name, 1900, 0),
                 "Kings_GetItem_MaxLevelCount <- 1; Kings_MateJump_FieldCount <- 1;");
    EXPECT_TRUE(IsShown(name));
    GameRule_KingsMode::GetInstance().ReleaseMatchObjects();
    EXPECT_FALSE(IsShown(name));
}
INSTANTIATE_TEST_SUITE_P(Kinds, MissionGeometry,
                         testing::Values(std::pair{kCardGetItem, "KingsMode_GetObjectLevel0"},
                                         std::pair{kCardMateJump, "KingMode_MateJump0"}));

// ---- Boxes

TEST_F(Mission, WhoFallsBelowTheBoxesDies) {
    // Two boxes at x 0 and 300, with the points 5000 and 5001 above them, make two places for four
    // followers.
    std::string boxes;
    for (int i = 0; i < 2; ++i)
        boxes += "Breakable\n Name Breakable" + std::to_string(1000 + i) + "\n Pos " + std::to_string(i * 300) +
                 " 40 0\n Dims 100 40 100\n Damage1 10\n Damage2 10\n Damage3 10\n";
    BeginMission(kCardCubeCube, boxes + Point(5000, 0, 0) + Point(5001, 300, 0) + Point(999, 0, 500), "");
    EXPECT_EQ(At(1).Character().GetPosition(), (LTVector{-800, 90, 1800}));
    const auto placed = At(9).Heard<GAMEPROTO_SC_KINGS_POSANDROTATION>(MSG_SC_KINGS_POSANDROTATION);
    ASSERT_EQ(placed.size(), 2u) << "the level has no more places";
    EXPECT_EQ(placed[1].m_nPlayer, 2);
    EXPECT_EQ(placed[1].m_vPosition, (LTVector{300, 90, 0}));
    const auto* const box =
        dynamic_cast<Breakable*>(g_pServer->ObjectOf(g_pServer->FindObjects("Breakable1000").at(0)));
    EXPECT_TRUE(box->IsActive());

    At(1).StandAt({0, -60, 1800});  // his middle is at 30
    // 0.8 seconds are still within the first span, in which nobody dies for being too low; 0.8 +
    // 0.4 = 1.2 are beyond it.
    Run(0.8f);
    EXPECT_TRUE(At(1).Character().m_bAlive) << "at first everybody has to find his place";
    Run(0.4f);
    EXPECT_FALSE(At(1).Character().m_bAlive);
    EndMission();
    EXPECT_EQ(Results(), (std::vector{kLost, kWon, kWon, kWon}));
    EXPECT_FALSE(box->IsActive());
}

TEST_F(Mission, BoxesAreBrokenWithGunsOnly) {
    const auto getGrenade = [this] { return At(0).Character().GetWeaponSlotItem(kTargetSlotThrowable1); };
    BeginMission(kCardCubeCube, "", "");
    EndMission();
    RunTo(kKingsChoice);
    EXPECT_TRUE(GetWeapon(getGrenade()));
    At(0).Say(MSG_CS_KINGS_REQ_MISSION_CHOICE_CHANGE, Choice{.m_nOffer = 0, .m_bFinal = true});
    RunTo(kKingsPreparation);
    // The mission takes the grenade away in its preparation. A request for a bag after that leaves
    // the primary weapon in place and mustn't bring the grenade back.
    EXPECT_FALSE(GetWeapon(getGrenade()));
    At(0).Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
    EXPECT_TRUE(GetWeapon(At(0).Character().GetWeaponSlotItem(kTargetSlotPrimary)));
    EXPECT_FALSE(GetWeapon(getGrenade())) << "another bag brings him none";
}

TEST_F(Mission, WithoutBoxesNobodyFalls) {
    BeginMission(kCardCubeCube, "", "");
    EndMission();
    EXPECT_EQ(Results(), (std::vector{kWon, kWon, kWon, kWon}));
}

// ---- Rock, paper, scissors

TEST_F(Mission, TheBetterAnswerSurvives) {
    // The points 1, 2 and 3 are the fields for the answers 0, 1 and 2. They are 900 apart with a
    // radius of 200, so nobody stands on two.
    BeginMission(kCardRockPaperScissors, Point(1, -900, 0) + Point(2, 0, 0) + Point(3, 900, 0),
                 R"(Kings_RockPaperScissorsPosInfo <- "1,2,3"; Kings_RPS_AnswerRadius <- 200; Kings_RPS_MaxRound <- 2;
                    Kings_RPS_DrawDamage <- 30; Kings_RPS_NoneSelectDamage <- 100; Kings_RPS_DefeatDamage <- 60;
                    Kings_RPS_StageTime_ChoiceCommander <- 2; Kings_RPS_StageTime_ChoiceFollower <- 2;
                    Kings_RPS_StageTime_Result <- 1;)");
    using Answer = GAMEPROTO_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER;
    using Notice = GAMEPROTO_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER;
    // Slot 8 doesn't command, and 3 lies beyond the answers 0 to 2; only the third request is a
    // proper one.
    At(8).Say(MSG_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER, Answer{.m_nAnswer = 2, .m_bFinal = true});
    At(0).Say(MSG_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER, Answer{.m_nAnswer = 3, .m_bFinal = true});
    At(0).Say(MSG_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER, Answer{.m_nAnswer = 0, .m_bFinal = true});
    StandNear(1, -900, 0);
    StandNear(2, 0, 0);
    StandNear(8, 900, 0);
    Run(1);
    EXPECT_EQ(At(2).Heard<Notice>(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER).at(0).m_nAnswer, 1);
    ForgetMessages();
    At(2).Shoot(At(1), 50);
    // He may still change his mind.
    At(0).Say(MSG_CS_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER, Answer{.m_nAnswer = 2, .m_bFinal = true});
    Run(1.5f);
    const Notice none = At(9).Heard<Notice>(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER).at(0);
    EXPECT_EQ(none.m_nAnswer, 2);
    EXPECT_EQ(none.m_nResult, 3);
    Run(1);
    // The commander ends with 2. Answer 0 beats it, so slot 1 keeps 100; answer 1 loses, so slot 2
    // has 100 - 60 = 40; answer 2 is a draw, so slot 8 has 100 - 30 = 70. Slot 9 stands on no
    // field and loses all 100. Had the first answer, 0, still counted, slot 1 would have had the
    // draw.
    EXPECT_EQ(At(1).Character().m_nHealth, 100);
    EXPECT_EQ(At(2).Character().m_nHealth, 40);
    EXPECT_EQ(At(8).Character().m_nHealth, 70);
    EXPECT_FALSE(At(9).Character().m_bAlive) << "he has no answer";
    EXPECT_EQ(At(1).CountHeard(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_BOMB), 1u);

    At(8).Leave();
    ForgetMessages();
    Run(2.5f);
    EXPECT_EQ(At(0).CountHeard(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_COMMANDER_ANSWER), 1u) << "one is drawn for him";
    EndMission();
    // The drawn answer is left to chance. Slot 2 has 40 left: a win keeps them, a draw leaves 10,
    // and a defeat costs 60 and kills him, so the expected role depends on whether he is alive.
    EXPECT_EQ(Role(2), At(2).Character().m_bAlive ? kWon : kLost);
    EXPECT_EQ(Role(9), kLost);
}

// ---- Fields for mates

TEST_F(Mission, SoManyMatesOnOneField) {
    // The first two lie too close together for both of them.
    BeginMission(kCardMate, Point(1, -900, 0) + Point(2, -700, 0) + Point(3, 900, 0),
                 R"(Kings_Mate_GoalPersons <- 2; Kings_Mate_FieldCount <- 3; Kings_Mate_FieldRadius <- 150;
                    Kings_Mate_RespawnInfo <- "1,2,3,4";)");
    // Points 1 and 2 are 200 apart, less than two radii of 150, so only one of them gets a field.
    // Point 4 isn't in the level and is passed over, which leaves two fields instead of three.
    ASSERT_EQ(Objects().size(), 2u);
    // Slots 1 and 2 stand at x 920 and 940, inside the field around 900. Slot 8 at -800 is 100
    // away from both points on the left, so he is on a field whichever of them got it.
    for (const int slot : {1, 2}) StandNear(slot, 900.0f + static_cast<float>(slot) * 20, 0);
    StandNear(8, -800, 0);
    Run(1);
    const auto Sounds = [&](int slot) {
        std::vector<std::string> names;
        for (const auto& sound : At(slot).Heard<GAMEPROTO_SC_KINGS_PLAY_FMOD_EVENT>(MSG_SC_KINGS_PLAY_FMOD_EVENT))
            names.emplace_back(sound.m_Event.c_str());
        return names;
    };
    EXPECT_EQ(Sounds(1), (std::vector<std::string>{"KingModeSuccess"}));
    EXPECT_TRUE(Sounds(8).empty());
    StandNear(9, 900, 0);
    Run(1);
    EXPECT_EQ(Sounds(9), (std::vector<std::string>{"KingModeFail"})) << "one too many";
    // At z 300 he is about 316 from either point on the left and so on no field. The two who stay
    // at 900 are complete again and win.
    StandNear(9, -800, 300);
    Run(1);
    At(0).Shoot(At(8), 50);
    EXPECT_EQ(At(8).Character().m_nHealth, 100);
    EndMission();
    EXPECT_EQ(Results(), (std::vector{kWon, kWon, kLost, kLost}));
}

TEST_F(Mission, MatesOnACompleteFieldAreSafe) {
    BeginMission(kCardMateJump,
                 Point(1, -900, 0) + Point(2, 900, 0) +
                     Mark("KingsMode_GetObjectLevel", "KingMode_MateJump0", 1900, 0) +
                     Mark("KingsMode_DeathJumpItem", "CSubGravityZoneSpot100", 0, 0),
                 R"(Kings_MateJump_GoalPersons <- 2; Kings_MateJump_FieldCount <- 1; Kings_MateJump_FieldRadius <- 150;
                    Kings_MateJump_RespawnInfo <- "1,2,3";)");
    ASSERT_EQ(Objects().size(), 2u);
    EXPECT_TRUE(IsShown("KingMode_MateJump0"));
    EXPECT_EQ(At(1).CountHeard(MSG_SC_KINGS_OBJECT_CREATE_DEATHJUMP_LEVEL), 1u);
    for (const int slot : {1, 2}) StandNear(slot, 900, 0);
    StandNear(8, -900, 0);
    Run(1);
    ForgetMessages();
    // Slots 1 and 2 fill their field, so slot 1 isn't even told of a hit. Slot 8 is alone on the
    // other field: he is told, but loses no health.
    for (const int slot : {1, 8}) At(0).Shoot(At(slot), 50);
    const auto SeesHit = [&](int slot) {
        return std::ranges::any_of(At(slot).Heard<GAMEPROTO_SC_DAMAGE>(MSG_SC_DAMAGE),
                                   [](const GAMEPROTO_SC_DAMAGE& hit) { return hit.m_nWeaponId != kNoWeapon; });
    };
    EXPECT_FALSE(SeesHit(1));
    EXPECT_TRUE(SeesHit(8)) << "it only doesn't hurt";
    EXPECT_EQ(At(8).Character().m_nHealth, 100);
    EndMission();
    EXPECT_EQ(Results(), (std::vector{kWon, kWon, kLost, kLost}));
    EXPECT_FALSE(IsShown("KingMode_MateJump0"));
    EXPECT_TRUE(FindKingsPlayer(&At(1).Character())->m_bMateJumpExposed);
}

TEST_F(Mission, AMateWhoLeavesTheGameIsMissedWhenTheNextOneComesOrGoes) {
    // One field for exactly two, and three stand on it. When slot 9 leaves the game the field
    // doesn't notice, and no message comes. Slot 8 then steps on and off again, which makes it
    // count anew and find the right two.
    BeginMission(kCardMate, Point(1, 900, 0),
                 R"(Kings_Mate_GoalPersons <- 2; Kings_Mate_FieldCount <- 1; Kings_Mate_FieldRadius <- 150;
                    Kings_Mate_RespawnInfo <- "1";)");
    for (const int slot : {1, 2, 9}) StandNear(slot, 900, 0);
    Run(1);
    ForgetMessages();
    At(9).Leave();
    Run(1);
    EXPECT_EQ(At(1).CountHeard(MSG_SC_KINGS_OBJECT_MESSAGE), 0u) << "they still are one too many";
    StandNear(8, 900, 0);
    Run(1);
    StandNear(8, -900, 0);
    Run(1);
    EndMission();
    for (const int slot : {1, 2}) EXPECT_EQ(Role(slot), kWon);
}

// ---- Attackers

class AttackedMission : public Mission {
protected:
    /// Until the mission is over.
    void Attack(std::uint8_t slot) {
        HostileMessages messages(1);
        // 900 frames of 1/60 second are 15 seconds, more than the 12 of the mission, so it has to
        // end inside the loop. Up to three messages go out in a frame, and none once the sender is
        // no longer inside.
        for (int frame = 0; frame < 900 && Stage() == kKingsMission; ++frame) {
            for (int i = 0; i < 3 && At(slot).IsInside(); ++i)
                Send(At(slot).Client(), messages.Next(GetKnowledge(slot)));
            Run(1.0f / 60);
        }
        ASSERT_EQ(Stage(), kKingsResult);
        // The sender himself may have been thrown out, but none of the others may be.
        for (const int other : {0, 1, 2, 8, 9}) EXPECT_TRUE(other == slot || At(other).IsInside()) << other;
    }
};

struct HostileFollower : AttackedMission, testing::WithParamInterface<std::pair<MissionCardKind, KingsRole>> {};

/// The others do nothing, and get what they get for it.
TEST_P(HostileFollower, ChangesNothingForTheOthers) {
    const auto& [kind, result] = GetParam();
    std::string points;
    // Gives the missions points to find under these ids. point % 30 * 100 - 1500 spreads them in
    // x: 0 goes to -1500 and 29 to 1400. All are at z -600, 2400 away from the idle followers.
    for (const int point :
         {0, 16, 17, 18, 20, 22, 24, 28, 29, 999, 1001, 1002, 1003, 1004, 2001, 2011, 3000, 3001, 7000, 7001})
        points += Point(point, point % 30 * 100 - 1500, -600);
    BeginMission(kind, points, "");
    Attack(9);
    for (const int slot : {1, 2, 8}) EXPECT_EQ(Role(slot), result) << slot;
    EXPECT_EQ(Role(0), kKingsCommander);
}
// Where doing nothing is enough, success is expected; where the card asks for a deed, it is
// failure.
INSTANTIATE_TEST_SUITE_P(
    Kinds, HostileFollower,
    testing::Values(std::pair{kCardGrenade, kKingsSucceeded}, std::pair{kCardSpecialAction, kKingsSucceeded},
                    std::pair{kCardMate, kKingsFailed}, std::pair{kCardC4Defuse, kKingsSucceeded},
                    std::pair{kCardThrowAxe, kKingsSucceeded}, std::pair{kCardGetItem, kKingsFailed},
                    std::pair{kCardShootFixedTarget, kKingsSucceeded},
                    std::pair{kCardShootFloatTarget, kKingsSucceeded}, std::pair{kCardDeathJump, kKingsFailed},
                    std::pair{kCardRockPaperScissors, kKingsFailed},
                    std::pair{kCardSpeedSpecialAction, kKingsSucceeded},
                    std::pair{kCardShootMoveTarget, kKingsSucceeded}, std::pair{kCardCubeCube, kKingsSucceeded},
                    std::pair{kCardMateJump, kKingsFailed}, std::pair{kCardShootNumberTarget, kKingsSucceeded},
                    std::pair{kCardLaserTrap, kKingsFailed}));

struct HostileCommander : AttackedMission, testing::WithParamInterface<MissionCardKind> {};

/// He may win, and hurt whom he likes.
TEST_P(HostileCommander, DoesntStopTheMission) {
    // With neither points nor scripts, the missions also have to manage in an empty level. The
    // checks are in Attack: the mission ends, and the others are still inside.
    BeginMission(GetParam(), "", "");
    Attack(0);
}
INSTANTIATE_TEST_SUITE_P(Kinds, HostileCommander,
                         testing::Values(kCardThrowBomb, kCardC4Defuse, kCardThrowAxe, kCardRockPaperScissors,
                                         kCardLaserTrap));

// ---- Charges

/// With a weapon that the commander can throw.
class Charges : public Mission {
protected:
    // The sample's weapons are followed by dummies from 20 to 1537, so that there is no gap before
    // 1538. That one goes into slot 7 and has a single shot in its magazine.
    Charges() {
        std::string weapons = BlankComments(ReadFile("sample/butes/bf005-weapons.txt"));
        for (int id = 20; id < kThrown; ++id)
            weapons += "(Weapon (WeaponIndex " + std::to_string(id) + ") (WeaponName DummyWeapon))\n";
        weapons += "(Weapon (WeaponIndex " + std::to_string(kThrown) +
                   ") (TargetSlot 7) (AmmoPerMagazine 1) (ModelFileName gun.ltb))\n";
        std::filesystem::create_directories(m_Folder / "rez/butes");
        std::ofstream(m_Folder / "rez/butes/bf005.ltc", std::ios::binary) << PackLikeSample(weapons);
        engine.SetDataFolders({m_Folder, PackedTables(), "sample"});
    }
    ~Charges() override { std::filesystem::remove_all(m_Folder); }

    void BeginWithCharges(int count) {
        std::string points;  // all in one place, as charges may lie on any
        for (int i = 0; i <= 50; ++i) points += Point(i, 0, 0);
        // The shortest and longest times are equal, which takes chance out: a planted charge goes
        // off after 5 seconds, a thrown one after 2. The raw string begins with the semicolon that
        // ends the count before it.
        BeginMission(kCardC4Defuse, points,
                     "Kings_C4Defuse_C4PlantRespawnCount <- " + std::to_string(count) +
                         R"(; Kings_C4Defuse_C4PlantDistance <- 400; Kings_C4Defuse_C4PlantPower <- 100;
                         Kings_C4Defuse_C4PlantTime_Min <- 5; Kings_C4Defuse_C4PlantTime_Max <- 5;
                         Kings_C4Defuse_C4PlantWeaponType <- 15; Kings_C4Defuse_C4ThrowTerm <- 1;
                         Kings_C4Defuse_C4ThrowTime_Min <- 2; Kings_C4Defuse_C4ThrowTime_Max <- 2;)");
    }

    static constexpr int kThrown = 1538;
    using Defuse = GAMEPROTO_CS_KINGS_REQ_C4DEFUSE;
    using Cancel = GAMEPROTO_CS_KINGS_REQ_C4CANCEL;

private:
    // The process id keeps test programs that run side by side from sharing, and deleting, one
    // folder. The member is set before the constructor's body writes into it.
    std::filesystem::path m_Folder = std::filesystem::temp_directory_path() / ("charges-" + std::to_string(getpid()));
};

TEST_F(Charges, GoOffUnlessSomebodyDefusesThem) {
    BeginWithCharges(2);
    ASSERT_EQ(Objects().size(), 2u);
    const int first = Objects().begin()->first;
    EXPECT_NEAR(PlaceOf(Objects().begin()->second).y, 0, 0.01) << "on the ground";

    // Slot 1 asks while still at z 1800, and slot 2 asks in the name of slot 1. Had either been
    // accepted, the short time of 10 would let the charge vanish within the next half second.
    At(1).Say(MSG_CS_KINGS_REQ_C4DEFUSE, Defuse{.m_nObjectId = first, .m_nPlayer = 1, .m_nTime = 10});
    StandNear(1, 0, 0);
    StandNear(2, 300, 0);
    StandNear(0, 0, 0);
    At(2).Say(MSG_CS_KINGS_REQ_C4DEFUSE, Defuse{.m_nObjectId = first, .m_nPlayer = 1, .m_nTime = 10});
    Run(0.5f);
    EXPECT_EQ(Objects().size(), 2u) << "the one was too far away, and the other named somebody else";
    // Now slot 1 is at the charge. Slot 2 cancels under his own number, which must not stop slot
    // 1, and within 1.3 seconds the charge is gone.
    At(1).Say(MSG_CS_KINGS_REQ_C4DEFUSE, Defuse{.m_nObjectId = first, .m_nPlayer = 1, .m_nTime = 1000});
    At(2).Say(MSG_CS_KINGS_REQ_C4CANCEL, Cancel{.m_nObjectId = first, .m_nPlayer = 2});
    Run(1.3f);
    ASSERT_EQ(Objects().size(), 1u);
    EXPECT_EQ(At(9).Heard<GAMEPROTO_SC_KINGS_OBJECT_DESTROY>(MSG_SC_KINGS_OBJECT_DESTROY).at(0).m_nPlayer, 1);

    // 0.5 + 1.3 + 4 = 5.8 seconds are more than the 5 after which a charge goes off. Ids are given
    // one after another, so the one that is left is first + 1.
    Run(4);
    EXPECT_EQ(FirstBits(FindHeard(engine, At(9).Client(), MSG_SC_KINGS_C4DEFUSE_BOOM), 32), (std::vector{first + 1}));
    EXPECT_EQ(At(1).Character().m_nHealth, 12) << "90 of 400 cm away";
    EXPECT_EQ(At(0).Character().m_nHealth, 100);
    Fall(9, 500);
    EXPECT_EQ(At(9).Character().m_nHealth, 100);
    EndMission();
    EXPECT_EQ(Results(), (std::vector{kWon, kWon, kWon, kWon}));
}

struct EndlessMission : Mission, testing::WithParamInterface<std::pair<MissionCardKind, const char*>> {};

// The largest int is given as a count. The mission has to cut it down, say so in the log and still
// come to its end.
TEST_P(EndlessMission, HasAsMuchAsThereCanBe) {
    const auto& [kind, scripts] = GetParam();
    bool isReported = false;
    engine.onPrint = [&](PrintLevel, std::string_view line) {
        isReported |= line.find("is 2147483647, and can't be more than") != line.npos;
    };
    BeginMission(kind, Point(0, 0, 0), scripts);
    EndMission();
    // The function writes to a local variable, so it has to be removed before the test returns and
    // the variable is gone.
    engine.onPrint = {};
    EXPECT_TRUE(isReported);
}
INSTANTIATE_TEST_SUITE_P(Kinds, EndlessMission,
                         testing::Values(std::pair(kCardC4Defuse, "Kings_C4Defuse_C4PlantRespawnCount <- 2147483647;"),
                                         std::pair(kCardGetItem, "Kings_GetItem_MaxLevelCount <- 2147483647;"),
                                         std::pair(kCardCubeCube,
                                                   "KM_CUBE_CUBE_MAX_LEVEL <- 2147483647;"
                                                   "function GetKingsModeCubeCount(layer) {"
                                                   "    ::KM_CUBE_CUBE_BOX_COUNT <- 2147483647; }")));

TEST_F(Charges, AreThrownByTheCommander) {
    BeginWithCharges(0);
    using Throw = GAMEPROTO_CS_KINGS_REQ_CREATE_THROWABLE_C4;
    using Stick = GAMEPROTO_CS_KINGS_REQ_ADHERE_THROWABLE_C4;
    const Throw request{.m_nPlayer = 0, .m_vPosition = {0, 150, 0}};
    // The commander gets a charge after one second, so this request is too early; 1.2 seconds
    // later he holds one.
    At(0).Say(MSG_CS_KINGS_REQ_CREATE_THROWABLE_C4, request);
    EXPECT_TRUE(Objects().empty()) << "he has none yet";
    Run(1.2f);
    EXPECT_EQ(At(0).Character().GetCurrentWeaponSlot(), kTargetSlotThrowableC4);
    constexpr float kNone = std::numeric_limits<float>::quiet_NaN();
    // NaN compares false with every number, so a plain range check may let it through; a rotation
    // that holds one must not create a charge. Of the five proper requests only one does.
    At(0).Say(MSG_CS_KINGS_REQ_CREATE_THROWABLE_C4, Throw{.m_nPlayer = 0, .m_rRotation = {0, kNone, 0, 1}});
    for (int i = 0; i < 5; ++i) At(0).Say(MSG_CS_KINGS_REQ_CREATE_THROWABLE_C4, request);
    ASSERT_EQ(Objects().size(), 1u) << "one at a time";
    EXPECT_EQ(At(1).CountHeard(MSG_SC_KINGS_REQ_CREATE_THROWABLE_C4), 1u);
    const HOBJECT charge = Objects().begin()->second;
    Run(0.5f);
    const auto told = At(1).Heard<GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4>(MSG_SC_KINGS_OBJECT_INIT_DEFUSEC4).at(0);
    EXPECT_TRUE(told.m_bThrown);
    EXPECT_EQ(told.m_nThrower, 0);
    EXPECT_EQ(told.m_vPosition, request.m_vPosition);

    StandNear(1, 900, 0);
    const Stick stick{.m_hCharge = charge, .m_nPlayer = 0, .m_vPosition = {900, 90, 0}};
    // Four requests, one answer: slot 1 isn't the thrower, the first from slot 0 sticks, the next
    // has NaN in its place, and the last comes when the charge sticks already.
    At(1).Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4, stick);
    At(0).Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4, stick);
    At(0).Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4, Stick{.m_hCharge = charge, .m_nPlayer = 0, .m_vPosition = {kNone}});
    At(0).Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4, Stick{.m_hCharge = charge, .m_nPlayer = 0});
    EXPECT_EQ(At(2).CountHeard(MSG_SC_KINGS_ACK_ADHERE_THROWABLE_C4), 1u) << "it sticks once";
    Run(2);
    EXPECT_FALSE(At(1).Character().m_bAlive);
    At(0).Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4, stick);
    EXPECT_EQ(At(2).CountHeard(MSG_SC_KINGS_ACK_ADHERE_THROWABLE_C4), 2u) << "it has gone off: everybody hears of it";

    // With the 2 seconds before, more than the one second between charges has passed, so he has
    // another. The count of answers goes on from 2, as no messages are forgotten in between.
    Run(0.5f);
    At(0).Say(MSG_CS_KINGS_REQ_CREATE_THROWABLE_C4, request);
    ASSERT_EQ(Objects().size(), 1u);
    At(0).Say(MSG_CS_KINGS_REQ_ADHERE_THROWABLE_C4,
              Stick{.m_hCharge = Objects().begin()->second, .m_nPlayer = 0, .m_vPosition = {900, 90, 0}});
    EXPECT_EQ(At(2).CountHeard(MSG_SC_KINGS_ACK_ADHERE_THROWABLE_C4), 3u) << "the next one sticks, too";
    EndMission();
    // Slot 1 stood where the first charge stuck. The other followers have stayed at z 1800, far
    // from both charges, and win by being alive.
    EXPECT_EQ(Results(), (std::vector{kLost, kWon, kWon, kWon}));
}

}  // namespace
