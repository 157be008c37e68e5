/*
 * Builds levels of twister legs and path nodes as text and checks the course that clients are
 * told, then the searches for nodes. A volume names its first leg, each leg names its end nodes
 * and the leg after it, and nodes are chained by name. The course has to come out finite and
 * readable even if these chains form rings, lead nowhere or are too long.
 */
#include "world/twister.h"
#include "ai/level/sl_node.h"
#include "tests/world/level_fixture.h"

namespace {

struct Twisters : LevelFixture {
    GAMEPROTO_SC_INIT_TWISTER StartCourse(const std::string& level) {
        StartLevel(level);
        GAMEPROTO_SC_INIT_TWISTER course;
        EXPECT_EQ(GetCreated(MSG_SC_TWISTER_COURSE_INIT).size(), 1u);
        // A loop rather than an index, so that a missing message fails the test above without
        // reading past the end.
        for (MessageReader& message : GetCreated(MSG_SC_TWISTER_COURSE_INIT)) EXPECT_TRUE(course.Read(message));
        return course;
    }
    static std::string Leg(const std::string& name, const std::string& start, const std::string& end,
                           const std::string& next) {
        return "TwistVolumeInfo\n    Name " + name + "\n    StartNode " + start + "\n    EndNode " + end +
               "\n    NextVolumeInfo " + next + "\n";
    }
    // An empty next name ends the chain of nodes.
    static std::string Node(int index, const std::string& next) {
        return "SLNode\n    Name N" + std::to_string(index) + "\n    Type twisterwaypoint\n    Index " +
               std::to_string(index) + (next.empty() ? "" : "\n    NextNode " + next) + "\n";
    }
};

constexpr const char* kVolume = "TwisterVolume\n    Name Storm\n    Index 2\n    StartInfoObj First\n";

TEST_F(Twisters, TellTheirWay) {
    const auto course = StartCourse(kVolume + Leg("First", "N4", "N6", "Second") +
                                    "TwistVolumeInfo\n    Name Second\n    MoveTime 300\n    EvenyKey spin\n"
                                    "    StartNode N6\n    EndNode N7\n" +
                                    Node(4, "N5") + Node(5, "N6") + Node(6, "N7") + Node(7, ""));
    EXPECT_EQ(course.m_nIndex, 2);
    // The whole course runs from the first node of the first leg to the last node of the last one,
    // 4 to 7, though the legs meet at 6.
    EXPECT_EQ(course.m_nFirstNode, 4);
    EXPECT_EQ(course.m_nLastNode, 7);
    EXPECT_EQ(course.m_Legs[0].m_nMoveTime, 0) << "what an editor offers doesn't count";
    EXPECT_EQ(course.m_Legs[1].m_nMoveTime, 300);
    EXPECT_EQ(course.m_Legs[1].m_nFirstNode, 6);
    EXPECT_EQ(reinterpret_cast<const char*>(course.m_Legs[1].m_EventKey.data()), std::string("spin"));
    // Legs that the level doesn't have stay zero.
    EXPECT_EQ(course.m_Legs[2].m_nLastNode, 0);
    EXPECT_EQ(m_Log.find("no way"), std::string::npos) << m_Log;
}

TEST_F(Twisters, SurviveWhatLevelsCanSay) {
    // Both the legs and the nodes go round in a ring that never reaches N9, and one name is that of another object.
    const auto ring = StartCourse(kVolume + Leg("First", "N4", "N5", "Second") + Leg("Second", "N5", "N9", "Third") +
                                  Leg("Third", "Storm", "N4", "First") + Node(4, "N5") + Node(5, "N4") + Node(9, ""));
    EXPECT_EQ(ring.m_Legs[0].m_nLastNode, 5);
    // From N5 the nodes lead to N4 and back, so the search has to give up; the leg stays in the
    // course without a last node.
    EXPECT_EQ(ring.m_Legs[1].m_nLastNode, 0);
    // Third leads back to First, which isn't added a second time.
    EXPECT_EQ(ring.m_Legs[3].m_nLastNode, 0);
    EXPECT_NE(m_Log.find("Second: no way leads from \"N5\" to \"N9\""), std::string::npos) << m_Log;
    EXPECT_NE(m_Log.find("Third: \"Storm\" doesn't belong to a twister"), std::string::npos) << m_Log;
}

TEST_F(Twisters, HaveAtMostEightLegs) {
    // First and L2 to L9 make nine legs. L8 is the eighth and alone ends at N3, so a last node of
    // 3 shows that it still counts and that L9, which ends at N2, doesn't.
    std::string level = kVolume + Leg("First", "N1", "N2", "L2") + Node(1, "N2") + Node(2, "N3") + Node(3, "");
    for (int i = 2; i <= 9; ++i)
        level += Leg("L" + std::to_string(i), i == 8 ? "N2" : "N1", i == 8 ? "N3" : "N2", "L" + std::to_string(i + 1));
    const auto course = StartCourse(level);
    EXPECT_EQ(course.m_nLastNode, 3);
    EXPECT_NE(m_Log.find("Storm: a twister has at most 8 legs"), std::string::npos) << m_Log;
}

TEST_F(Twisters, FindNodesByTypeAndPlace) {
    StartLevel(R"(
SLNode
    Name   Far
    Index  5
    Pos    0 0 100
SLNode
    Name   Near
    Index  6
    Pos    0 900 10
SLNode
    Name   Other
    Index  5
    Type   RappelWayPoint
)");
    // Far and Other share the index 5, so the type has to decide between them.
    EXPECT_EQ(FindSLNodeHandle(5, kSLNodeNormal), Find("Far"));
    EXPECT_EQ(FindSLNodeHandle(5, kSLNodeRappel), Find("Other"));
    EXPECT_EQ(FindSLNodeHandle(5, 8), HOBJECT{});
    EXPECT_EQ(FindNearestSLNode(kSLNodeNormal, {0, 900, 0}, {}, 100)->GetIndex(), 6) << "height doesn't count";
    EXPECT_EQ(FindNearestSLNode(kSLNodeNormal, {}, {}, 10), nullptr);
    // Here height does count: Near is 900 up and out of reach, which leaves Far, exactly 100 away.
    EXPECT_EQ(FindRandomSLNodeInRadius(kSLNodeNormal, {}, 100)->GetIndex(), 5);
    std::vector<SLNode*> nodes;
    CollectSLNodesInRadius(nodes, kSLNodeNormal, {0, 900, 0}, 1000, true);
    ASSERT_EQ(nodes.size(), 2u);
    // The level lists Far first, so this order shows that the nodes were sorted by distance.
    EXPECT_EQ(nodes[0]->GetIndex(), 6);

    g_pServer->RemoveObject(Find("Far"));
    // The removal is given a frame to take effect before the lookups, which must not return the
    // old handle.
    RunFrames();
    EXPECT_EQ(FindSLNodeHandle(5, kSLNodeNormal), HOBJECT{});
    EXPECT_EQ(FindSLNodeHandle(6, kSLNodeNormal), Find("Near"));
}

}  // namespace
