// Squads of the Wave mode on a plain: where they walk, whom they attack, and how they divide and meet.
#include "ai/manager/object_manager.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/smoke_volume.h"
#include "modes/wave/squads/squad_ai.h"
#include "modes/wave/structures/wave_object.h"
#include "modes/wave/wave_rule.h"
#include "nav/nav_mesh_manager.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "shell/math.h"
#include "tests/support/ground.h"
#include "tests/support/played_match.h"

#include <set>
#include <string>

namespace {

// The height is fixed at 90, so place.y is ignored. The number goes into the name, as in
// AIRespawnPoint1, by which another object can refer to this one. The path is copied into a
// std::string because %s reads up to a terminating zero, which a string_view needn't have.
std::string RespawnPoint(int number, int team, const LTVector& place, std::string_view path, int members = 4) {
    return FormatString(
        "Wave_AIRespawnPoint\n Name AIRespawnPoint%d\n Pos %g 90 %g\n AI_PROTO_ID 101\n AI_PATTERN 101\n"
        " AI_WEAPON_ID 101\n AI_START_VALUE 1\n AI_RESPAWN_TIME 1000\n AI_TEAMINDEX %d\n AI_PATH %s\n"
        " AI_MEMBER_COUNT %d\n",
        number, place.x, place.z, team, std::string(path).c_str(), members);
}

struct Squads : PlayedMatch {
    // When this returns, 1.5 seconds have passed and the soldiers are out, so tests count them at
    // once and their own timings go on from there. The plain is loaded before that time runs.
    void Start(std::string_view objects) {
        Begin({.gameType = kGameTypeWave}, objects);
        LoadPlain(*g_pNavMeshManager);
        Run(1.5f);
    }
    static std::vector<AIServerObject_Wave*> Soldiers(int team) {
        std::vector<AIServerObject_Wave*> soldiers;
        // The cast gives null for other kinds of AI object, and these are passed over, as are the
        // dead. Each call counts anew who is left of the team.
        for (const int index : g_pAIServerObjectManager->GetAIIndices())
            if (auto* const soldier = dynamic_cast<AIServerObject_Wave*>(g_pAIServerObjectManager->GetAIObject(index));
                soldier && soldier->m_bAlive && soldier->m_nTeam == team)
                soldiers.push_back(soldier);
        return soldiers;
    }
    static std::vector<WaveSquadAI*> FindSquads(int team = 0) {
        // The set is ordered by address, which says nothing of a squad's age or place, so a test
        // with two squads can't rely on which comes first.
        std::set<WaveSquadAI*> squads;
        for (const HOBJECT object : g_pServer->ObjectsInSphere({}, 100000, kFindSquads))
            if (auto* const squad = dynamic_cast<WaveSquadAI*>(g_pServer->ObjectOf(object)); squad->m_nTeam == team)
                squads.insert(squad);
        return {squads.begin(), squads.end()};
    }
};

TEST(WedgePattern, PutsTwoBehindOne) {
    const auto list = [](int baseStep) {
        std::string places;
        WedgePattern pattern(baseStep);
        for (int i = 0; i < 7; ++i) {
            // Next moves the pattern on and GetRow tells the row it has come to, so Next goes
            // first. Left and right are listed one row behind the centre: while GetRow still
            // answers 0, they give L1 and R1.
            const int place = pattern.Next();
            places += "CLR"[place] + std::to_string(pattern.GetRow() + (place == WedgePattern::kCentre ? 0 : 1)) + " ";
        }
        return places;
    };
    EXPECT_EQ(list(kFirstFormation), "C0 L1 R1 C2 R3 C4 R5 ");
    EXPECT_EQ(list(kWalkingFormation), "C0 L1 R1 C2 L3 R3 C4 ");
}

TEST_F(Squads, FallWhenTheMatchIsDecided) {
    Start(RespawnPoint(1, 0, {1500, 0, -1900}, "Middle") + RespawnPoint(2, 1, {1500, 0, 1900}, "Middle") +
          "WaveAIPath\n Name Middle\n Pos 1500 90 0\n");
    // Without soldiers at the start, the last check would pass for nothing.
    ASSERT_FALSE(Soldiers(0).empty());
    // Three points decide the match for team 1, yet its own soldiers have to fall as well.
    GetWaveRule()->AddTeamPoints(1, 3);
    Run(0.5f);
    EXPECT_TRUE(Soldiers(0).empty() && Soldiers(1).empty());
}

TEST_F(Squads, MarchAndFightEachOther) {
    // They start 3800 apart and walk to the same point halfway, so they have to meet.
    Start(RespawnPoint(1, 0, {1500, 0, -1900}, "Middle") + RespawnPoint(2, 1, {1500, 0, 1900}, "Middle") +
          "WaveAIPath\n Name Middle\n Pos 1500 90 0\n");
    ASSERT_EQ(Soldiers(0).size(), 4u);
    ASSERT_EQ(Soldiers(1).size(), 4u);
    ASSERT_EQ(FindSquads().size(), 1u);
    EXPECT_EQ(FindSquads()[0]->GetMemberCount(), 4);
    Run(40);
    // Eight set out, so any smaller number means that somebody fell. Which side wins is left open.
    EXPECT_LT(Soldiers(0).size() + Soldiers(1).size(), 8u);
    EXPECT_GT(At(0).CountHeard(MSG_SC_WAVE_AI_FIRE), 0u);
}

TEST_F(Squads, DivideMeetAndEnd) {
    // Fork names two next points, and that divides the squad. Left and Right lie 900 to either
    // side and both lead to Last, so the two parts walk equally far and arrive together.
    Start(RespawnPoint(1, 0, {-1900, 0, 0}, "Fork", 5) +
          "WaveAIPath\n Name Fork\n Pos -1500 90 0\n NextPath1 Left\n NextPath2 Right\n"
          "WaveAIPath\n Name Left\n Pos -500 90 -900\n NextPath1 Last\n"
          "WaveAIPath\n Name Right\n Pos -500 90 900\n NextPath1 Last\n"
          "WaveAIPath\n Name Last\n Pos 1800 90 0\n");
    for (const auto& [slot, user] : room.users) At(slot).Character().m_bInSmoke = true;  // nobody attacks them
    ASSERT_EQ(FindSquads().size(), 1u);
    Run(2);
    const auto squads = FindSquads();
    ASSERT_EQ(squads.size(), 2u);
    // Five can't be halved, and as a set it doesn't matter which squad got the third man.
    EXPECT_EQ(std::set({squads[0]->GetMemberCount(), squads[1]->GetMemberCount()}), (std::set{2, 3}));
    for (const WaveSquadAI* const squad : squads)
        squad->ForEachMember([&](const AIServerObject_Wave& soldier, int place) {
            // Dividing moves soldiers into another squad, so the soldier's own pointer and slot
            // have to agree with the list that the squad keeps.
            EXPECT_EQ(soldier.GetSquad(), squad);
            EXPECT_EQ(soldier.m_nSquadSlot, place);
        });
    Run(8.5f);
    ASSERT_EQ(FindSquads().size(), 1u) << "they walk the same way again";
    EXPECT_EQ(FindSquads()[0]->GetMemberCount(), 5);

    // No time passes before the check: a squad is gone with its last member, not at some later
    // update.
    for (AIServerObject_Wave* const soldier : Soldiers(0)) soldier->SelfKill();
    EXPECT_TRUE(FindSquads().empty());
}

TEST_F(Squads, KeepToWhatTheLevelMayAskFor) {
    // A million members are cut to 16, and minus three give no squad. The first path names nothing
    // at all; the second names an object that is there but is a respawn point. Team 7 doesn't
    // exist and mustn't upset the start.
    Start(RespawnPoint(1, 0, {-1900, 0, 0}, "Nowhere", 1000000) +
          RespawnPoint(2, 1, {1900, 0, 0}, "AIRespawnPoint1", -3) + RespawnPoint(3, 7, {}, "Nowhere"));
    EXPECT_EQ(Soldiers(0).size(), 16u);
    ASSERT_EQ(FindSquads().size(), 1u);
    EXPECT_EQ(FindSquads()[0]->GetPathPoint(), nullptr);
    EXPECT_TRUE(FindSquads(1).empty());
}

TEST_F(Squads, SurroundWhomTheySeeWhenTheSmokeIsGone) {
    Start(RespawnPoint(1, 1, {-1500, 0, -1900}, "Here", 4) + "WaveAIPath\n Name Here\n Pos -1500 90 -1900\n");
    MatchClient& anna = At(0);
    anna.StandAt({-1500, 0, -700});
    At(1).StandAt({-1300, 0, -700});
    // This cloud lasts 12 seconds and the later one 2. When 11.5 seconds have passed, the short
    // one is long gone, and its end mustn't make Anna visible while the other still covers her.
    CreateSmokeVolume({-1500, 90, -700}, 12000);
    Run(0.5f);
    EXPECT_TRUE(anna.Character().m_bInSmoke);
    ASSERT_EQ(FindSquads(1).size(), 1u);
    const WaveSquadAI& squad = *FindSquads(1)[0];
    // The squad outlives its leader, so the reference stays good. Three members are left, and the
    // plan below has three entries.
    squad.GetLeader()->SelfKill();
    CreateSmokeVolume({-1500, 90, -700}, 2000);
    Run(11);
    EXPECT_TRUE(anna.Character().m_bInSmoke) << "one cloud is left";
    EXPECT_FALSE(squad.m_hTarget);
    // The moment of the attack isn't exact, so this looks every tenth of a second, for 3 seconds
    // at most, and stops while the plan is fresh.
    for (int i = 0; i < 30 && squad.GetStateName() != kSquadAttack; ++i) Run(0.1f);
    EXPECT_FALSE(anna.Character().m_bInSmoke);
    EXPECT_EQ(squad.m_nTargetType, int{kTargetPlayer});
    ASSERT_EQ(squad.m_vecPlannedStates,
              (std::vector<int>{kWaveStateSmartMove, kWaveStateNormalMove, kWaveStateSmartMove}));
    LTVector target;
    ASSERT_TRUE(g_pServer->GetPosition(squad.m_hTarget, target));
    squad.ForEachMember([&](const AIServerObject_Wave& soldier, int) {
        // The places lie on a circle of 700 around the target, not around the squad.
        EXPECT_NEAR(HorizontalDistance(squad.GetFormationSlot(soldier.m_nSquadSlot), target), 700, 1);
    });
    EXPECT_NEAR(squad.GetFormationSlot(1).x, target.x, 250) << "the second one stands nearest to where they came from";
    EXPECT_LT(squad.GetFormationSlot(1).z, target.z);
}

TEST_F(Squads, HurtTowers) {
    Start(RespawnPoint(1, 0, {0, 0, -1900}, "Ahead") + "WaveAIPath\n Name Ahead\n Pos 0 90 1900\n" +
          "WaveTowerFactory\n Name Tower\n Pos 0 20 1000\n Rotation 0 180 0\n Team 1\n TurreType Normal_Group1\n");
    // This puts the players 1900 to the side of the squad's way, so the tower is what it meets.
    // Slots from 8 on belong to the other team.
    for (const auto& [slot, user] : room.users) At(slot).StandAt({-1900, 0, slot < 8 ? -1900.0f : 1900.0f});
    const std::vector<HOBJECT> towers = g_pServer->ObjectsInSphere({}, 5000, kFindPlacedWeapons);
    ASSERT_EQ(towers.size(), 1u);
    const auto& tower = dynamic_cast<const WaveObject&>(*g_pServer->ObjectOf(towers[0]));
    const int health = tower.m_nHealth;
    Run(20);
    EXPECT_LT(tower.m_nHealth, health);
}

TEST_F(Squads, HearOfLanesAndAreas) {
    // Dims count from the middle to each side: North reaches from 1200 to 1600 and East from 1600
    // to 1800. The soldier walks through both along x.
    Start(RespawnPoint(1, 0, {1000, 0, -1900}, "Ahead", 1) + "WaveAIPath\n Name Ahead\n Pos 1900 90 -1900\n" +
          "AILineVolume\n Pos 1400 100 -1900\n Dims 200 100 100\n LineType mid\n"
          "AIMidAttackVolume\n Name North\n Pos 1400 100 -1900\n Dims 200 100 100\n ExceptAttackVolum South\n"
          "AIMidAttackVolume\n Name East\n Pos 1700 100 -1900\n Dims 100 100 100\n"
          "GuideVolume\n Pos 0 100 0\n Dims 100 100 100\n Team BL_TEAM\n MessageType GetMortar\n");
    for (const auto& [slot, user] : room.users) At(slot).Character().m_bInSmoke = true;
    ASSERT_EQ(Soldiers(0).size(), 1u);
    AIServerObject_Wave& soldier = *Soldiers(0)[0];
    for (int i = 0; i < 40 && soldier.m_strExceptVolume.empty(); ++i) Run(0.1f);
    EXPECT_EQ(soldier.m_strMidAttackVolume, "North");
    EXPECT_EQ(soldier.m_strExceptVolume, "South");
    // At 1680 he is well inside East and out of North. Leaving North mustn't wipe out the name
    // that East has given him.
    for (int i = 0; i < 40 && soldier.GetPosition().x < 1680; ++i) Run(0.1f);
    EXPECT_EQ(soldier.m_strMidAttackVolume, "East") << "one ends where the other begins";
    ASSERT_NE(soldier.GetSquad(), nullptr);
    EXPECT_EQ(soldier.GetSquad()->m_nViewMode, int{WaveSquadSight::kViewCone});

    MatchClient &anna = At(0), &ben = At(8);
    for (int visits = 0; visits < 2; ++visits)
        for (const LTVector& place : {LTVector{0, 0, 0}, LTVector{500, 0, 0}}) {
            anna.StandAt(place);
            ben.StandAt(place + LTVector{0, 0, 40});
            Run(0.5f);
        }
    EXPECT_EQ(anna.CountHeard(MSC_SC_GUIDE_MESSAGE), 1u) << "the first time only";
    EXPECT_EQ(ben.CountHeard(MSC_SC_GUIDE_MESSAGE), 0u);
}

}  // namespace
