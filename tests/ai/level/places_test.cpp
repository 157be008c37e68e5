// What designers place for monsters, and what a match against them finds of it.
#include "ai/level/burrow_site.h"
#include "ai/level/event_volume.h"
#include "ai/level/flag_object.h"
#include "ai/level/map_tables.h"
#include "ai/level/way_point.h"
#include "protocol/boss.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "rules/round_end_event.h"
#include "shell/random.h"
#include "shell/shell_state.h"
#include "tests/world/level_fixture.h"

namespace {

/// What the level's objects tell the rule.
struct Collector : IRoundEndEvent {
    std::uint32_t OnObjectMessage(HOBJECT sender, MessageReader message) override {
        const std::uint32_t number = message.ReadBits(32);
        // Elements in braces are evaluated from left to right, so first gets the earlier 32 bits
        // and second the later ones. As arguments in round brackets the two reads would have no
        // fixed order.
        m_Heard.push_back({sender, number, message.ReadBits(32), message.ReadBits(32)});
        return 1;
    }
    struct Notice {
        HOBJECT sender;
        // The zeros let a test write just the sender and the number for a notice that carries
        // nothing else.
        std::uint32_t number = 0, first = 0, second = 0;
        friend bool operator==(const Notice&, const Notice&) = default;
    };
    std::vector<Notice> m_Heard;
};

// Takes the place of the object that the shell reports events to, and keeps the number and the
// first value of what arrives.
struct Listener : BaseClass {
    std::uint32_t ObjectMessageFn(HOBJECT, MessageReader message) override {
        const std::uint32_t number = message.ReadBits(32);
        m_Heard.emplace_back(number, message.ReadBits(32));
        return 1;
    }
    std::vector<std::pair<std::uint32_t, std::uint32_t>> m_Heard;
};

class MonsterPlaces : public LevelFixture {
protected:
    // The round manager points to m_Rule, which is destroyed right after this body and before the
    // fixture's base. Clearing the pointer here keeps the teardown in the base from reaching a
    // dead rule.
    ~MonsterPlaces() override {
        if (g_pRoundMgr) g_pRoundMgr->m_pRoundEndEvent = nullptr;
    }
    void StartPlaces(std::string_view level) {
        const ModuleLink module = LinkModule(&SetMasterDatabase, &ObjectDLLSetup);
        ASSERT_EQ(engine.Start(kGameTypeAI, true, true, true), StartResult::Ok);
        // The level is parsed against the classes of the linked module, so the link has to come
        // first.
        engine.SetLevel("test", host::ParseLevel(level, "test", module.classes));
        ASSERT_TRUE(engine.LoadWorld("test") && engine.StartWorld());
        GetRoomInfo()->nGameType = kGameTypeAI;
        // The level's objects were created with the world, before the rule was set.
        // WayPointsTellTheRule depends on this order: it expects notices from the point that it
        // creates later, and none from those in the level.
        g_pRoundMgr->m_pRoundEndEvent = &m_Rule;
        RunFrames();
        m_Created = engine.sent.creationMessages;
    }
    Collector m_Rule;
};

TEST_F(MonsterPlaces, RegionsKnowTheMapPointsInside) {
    StartPlaces(R"(
AIMapPoint
    Name  AIMapPoint12
    Pos   50 0 0
AIMapPoint
    Name  AIMapPoint7b
    Pos   150 0 0
AIMapPoint
    Name  AIMapPoint
    Pos   0 0 100
AIMapRegion
    Name  Yard
    Dims  100 100 100
AIMapRegion
    Name  Field
    Dims  200 200 200
)");
    // A null list and an empty one both come back as empty, so it is the expected region that
    // tells a place outside (-1) from a region without points.
    const auto findPoints = [](const LTVector& place, int expected) {
        int region = -1;
        const std::vector<LTVector>* const points = g_pAIMapRegionManager->FindRegion(place, &region);
        EXPECT_EQ(region, expected);
        return points ? *points : std::vector<LTVector>();
    };
    EXPECT_TRUE(findPoints({}, 0).empty()) << "nobody is there yet";
    const LTVector unnumbered{0, 0, 100}, seven{150, 0, 0}, twelve{50, 0, 0};
    // Both joins and the second load of the same world must leave two regions and no doubled
    // points. A manager that kept its old entries would count four regions in the second pass.
    for (int world = 0; world < 2; ++world) {
        Join();
        Join();
        // The edge counts as inside: x is -100 for a region that reaches 100 from its centre, and
        // the unnumbered point lies at z 100. The place is in both regions, and region 0 answers.
        // The points come sorted by number, the unnumbered one first and 7 before 12, though the
        // level lists them the other way round.
        EXPECT_EQ(findPoints({-100, 0, 0}, 0), (std::vector{unnumbered, twelve}));
        EXPECT_EQ(findPoints({101, 0, 0}, 1), (std::vector{unnumbered, seven, twelve}));
        EXPECT_TRUE(findPoints({0, 201, 0}, -1).empty());
        EXPECT_EQ(g_pAIMapRegionManager->GetCount(), 2);
        EXPECT_EQ(g_pAIMapRegionManager->GetRegion(1)->m_strName, "Field");
        EXPECT_EQ(g_pAIMapRegionManager->GetRegion(2), nullptr);
        EXPECT_EQ(g_pAIMapRegionManager->GetRegion(-1), nullptr);
        ASSERT_TRUE(engine.LoadWorld("test") && engine.StartWorld());
    }
}

TEST_F(MonsterPlaces, AreFoundByTheirNumbers) {
    StartPlaces(R"(
AIMapNode
    Index          5
    NdexIndex      6
    Pos            1 0 0
AIMapNode
    Index          5
    NdexIndex      9
    Pos            2 0 0
MoveLimitPoint
    Index          -1
    Pos            0 30 0
Aero_AIRespawnPoint
    Index          4
    EndPointIndex  2
    Speed          20
    Pos            0 500 0
)");
    const AIMapNodeInfo* const node = g_pAIMapNodeManager->Find(5);
    ASSERT_NE(node, nullptr);
    // Two nodes share the index 5. The next index is that of the first node, 6 and not 9, while
    // the position is that of the second.
    EXPECT_EQ(node->m_nNextIndex, 6) << "the first one stays";
    EXPECT_EQ(node->m_vPosition.x, 2);
    // Being named as the next index of a node does not make 6 a node itself.
    EXPECT_EQ(g_pAIMapNodeManager->Find(6), nullptr);
    // A negative index is a key like others here, not a sign for a missing one.
    ASSERT_NE(g_pMoveLimitPointManager->Find(-1), nullptr);
    EXPECT_EQ(g_pMoveLimitPointManager->Find(-1)->m_vPosition.y, 30);
    const AeroRespawnInfo* const jump = g_pAIRespawnPointManager->FindAeroRespawnInfo(4);
    ASSERT_NE(jump, nullptr);
    EXPECT_EQ(jump->m_nEndPoint, 2);
    EXPECT_EQ(jump->m_fSpeed, 20);
    // The level gives no angle, so this is the default.
    EXPECT_EQ(jump->m_fAngle, 45);
    EXPECT_EQ(jump->m_vStart, (LTVector{0, 500, 0}));
}

TEST_F(MonsterPlaces, WayPointsTellTheRule) {
    StartPlaces(R"(
AI2MapWayPoint
    Name       Way
    Index      3
    NextIndex  4
AI2StartPoint
    Name       AI2StartPoint12
    TeamIndex  2
    GroupType  7
)");
    BaseClass* const late = g_pServer->CreateObject(g_pServer->FindClass("AI2StartPoint"), {});
    // The point has to be completed by hand, as it did not come with the level. It reports twice,
    // first as a start point and then as a way point, with itself as the sender.
    g_pServer->CompleteCreation(late->m_hObject);
    EXPECT_EQ(m_Rule.m_Heard, (std::vector<Collector::Notice>{{late->m_hObject, kObjectMessageStartPointAdded},
                                                              {late->m_hObject, kObjectMessageWayPointAdded}}));
    const auto& point = Find<AI2StartPoint>("AI2StartPoint12");
    // The level sets no start number; 12 comes from the end of the name.
    EXPECT_EQ(point.GetStartNumber(), 12);
    EXPECT_EQ(point.GetTeamIndex(), 2);
    EXPECT_EQ(point.GetGroupType(), 7);

    auto& bag = Find<AI2MapWayPoint>("Way");
    EXPECT_EQ(bag.GetNextIndex(), 4);
    EXPECT_EQ(bag.DrawFromBag(), -1);
    // The second argument is how many copies go in. Zero and a negative count add nothing, so the
    // bag stays empty and a draw still gives -1.
    bag.AddToBag(9, 0);
    bag.AddToBag(9, -5);
    EXPECT_EQ(bag.DrawFromBag(), -1);
    bag.AddToBag(1, 2);
    bag.AddToBag(2, 1);
    // The bag holds 1, 1 and 2. Three draws use it up and it fills again, so three draws in a row
    // from a full bag give the same numbers in some order; sorting takes the order out.
    for (int round = 0; round < 20; ++round) {
        std::array draws{bag.DrawFromBag(), bag.DrawFromBag(), bag.DrawFromBag()};
        std::ranges::sort(draws);
        EXPECT_EQ(draws, (std::array{1, 1, 2}));
    }
}

TEST_F(MonsterPlaces, EventVolumesTellWhoEnters) {
    StartPlaces(R"(
AI3EventVolume
    Index  3
    Dims   100 100 100
AI3EventVolume
    Index  4
    Type   1
    Dims   200 200 200
)");
    AI3EventVolumeRegistry& volumes = *g_pAI3EventVolumeRegistry;
    CCharacter &anna = Add(8, 1), &ben = Add(12, 1), &outsider = Add(0, 0);
    const auto place = [](const CCharacter& character, float x) {
        g_pServer->SetPosition(character.m_hObject, {x, 0, 0});
    };
    // One update of the volumes, with the notices of that update alone.
    const auto entering = [&] {
        m_Rule.m_Heard.clear();
        volumes.UpdateEventVolumes();
        return m_Rule.m_Heard;
    };
    const auto notice = [](std::uint32_t slot) { return Collector::Notice{{}, kObjectMessageEventVolume, slot, 3}; };
    using Notices = std::vector<Collector::Notice>;
    place(outsider, 0);
    place(anna, 100);
    place(ben, -100);
    // Both stand exactly on the edge of volume 3, which counts as inside. Volume 4 holds them too
    // but sends no notice. The outsider stands in the middle and is neither told nor counted.
    EXPECT_EQ(entering(), (Notices{notice(8), notice(12)}));
    EXPECT_EQ(volumes.CountPlayersInEventVolume(3), 2);
    // One step beyond volume 3 and still within volume 4. Ben has not moved and is not told again:
    // a notice tells of entering, not of being inside.
    place(anna, 101);
    EXPECT_EQ(entering(), Notices{});
    EXPECT_EQ(volumes.FindEventVolumeAt(&anna), 4);
    // Anna has left and come back, so she is told anew. Ben stays where he was, but the dead are
    // not counted, and no volume is found for him, which reads as 0.
    place(anna, 0);
    ben.m_bAlive = false;
    EXPECT_EQ(entering(), Notices{notice(8)});
    EXPECT_EQ(volumes.CountPlayersInEventVolume(3), 1);
    EXPECT_EQ(volumes.FindEventVolumeAt(&anna), 3);
    EXPECT_EQ(volumes.FindEventVolumeAt(&ben), 0);
    EXPECT_EQ(volumes.CountPlayersInEventVolume(99), 0);
}

TEST_F(MonsterPlaces, BurrowsAnswerForTwiceTheirSize) {
    StartPlaces(R"(
AIBurrowSite
    Name              Hole
    Pos               1000 0 0
    Dims              50 50 50
    ID_Index          6
    ID_Type           2
    RetryHoldingTime  1500
)");
    auto sites = GetCreated(MSG_SC_AIBURROWSITE);
    ASSERT_EQ(sites.size(), 1u);
    GAMEPROTO_SC_AIBURROWSITE told;
    EXPECT_TRUE(told.Read(sites[0]));
    EXPECT_EQ(told.m_nIndex, 6);
    EXPECT_EQ(told.m_vHalfExtents, (LTVector{50, 50, 50}));

    const HCLIENT client = Join();
    CCharacter& user = *g_pCharacterMgr->GetCharacterByClient(client);
    // The report counts from a living character, and this one has not been spawned by a round.
    user.m_bAlive = true;
    const HOBJECT player = user.m_hObject;
    Listener& events = Create<Listener>("BaseClass");
    g_pSShell->m_hAIEventObject = events.m_hObject;
    // Moves the player, sends the request as its client would, and returns how many messages the
    // listener got for it. The exchange empties the list, so the next report starts from zero.
    const auto report = [&](float x, std::uint32_t index) {
        g_pServer->SetPosition(player, {x, 0, 0});
        MessageWriter message;
        message.WriteBits(MSG_SC_AIBURROWSITE_REQ, 16);
        message.WriteBits(index, 32);
        Send(client, message);
        return std::exchange(events.m_Heard, {}).size();
    };
    // The site reaches 50 from x 1000, and twice that is 100: 1099 is within it, while 1100,
    // exactly at the end, is not. The third report stands in the middle but names index 5 instead
    // of 6.
    EXPECT_EQ(report(1099, 6), 1u);
    EXPECT_EQ(report(1100, 6), 0u);
    EXPECT_EQ(report(1000, 5), 0u);
    EXPECT_EQ(Find<AIBurrowSite>("Hole").GetType(), 2);
    EXPECT_EQ(Find<AIBurrowSite>("Hole").GetRetryTime(), 1500u);
    g_pSShell->m_hAIEventObject = {};
}

TEST_F(MonsterPlaces, FlagsAreBoxes) {
    StartPlaces("AIFlagObject\n    Name Flag\n    Pos 100 0 0\n    Dims 50 50 50\n");
    auto flags = GetCreated(MSG_SC_AI_FLAG_OBJECT);
    ASSERT_EQ(flags.size(), 1u);
    GAMEPROTO_SC_AI_FLAG_OBJECT told;
    EXPECT_TRUE(told.Read(flags[0]));
    EXPECT_EQ(told.m_vDims, (LTVector{50, 50, 50}));
    auto& flag = Find<AIFlagObject>("Flag");
    // The box reaches from 50 to 150, and its edge is outside, unlike the edges of map regions and
    // event volumes.
    EXPECT_TRUE(flag.IsInside({149, 0, 0}));
    EXPECT_FALSE(flag.IsInside({150, 0, 0}));
}

}  // namespace
