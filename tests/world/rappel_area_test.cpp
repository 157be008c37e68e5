/*
 * Checks how rappel areas hand out ropes, judge who is in reach, pass on movement along a rope and
 * shield players on sliding walls. The tests on RappelAreas build a level from text, then call the
 * area or send a client's request straight to the server. Those on Ropes play a match between
 * clients in slots, so that rounds, deaths and weapon changes have their say. Requests name an
 * area by its number, and the first area of the level text is number 0. Heard messages add up
 * until ForgetMessages, so a test clears them right before the step it wants to count.
 */
#include "world/rappel_area.h"
#include "ai/level/map_tables.h"
#include "host/data_files.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/player_motion.h"
#include "protocol/presence.h"
#include "protocol/world_machines.h"
#include "rules/round_mgr.h"
#include "tests/support/gun_field.h"
#include "tests/support/played_match.h"
#include "tests/world/level_fixture.h"

namespace {

struct RappelAreas : LevelFixture {
    /// How often all hear of a player's movement.
    std::size_t Relay(CRappelArea& area, std::uint8_t player) {
        // Without this, movement relayed by earlier calls would be counted again and the result
        // would no longer be 0 or 1.
        ForgetMessages();
        area.RelayVelAndRot({.m_nPlayer = player, .m_vVelocity = {0, -200, 0}});
        return Heard({}, MSG_SC_RAPPEL_VELANDROT).size();
    }
    // Looks for ropes around the origin, although Roof stands at x 1000: ropes are counted where
    // they are created, not where they hang. The cast leaves out whatever else lies there.
    static std::size_t CountRopes() {
        std::size_t count = 0;
        for (const HOBJECT object : g_pServer->ObjectsInSphere({}, 1, kFindAnything))
            count += dynamic_cast<CRappel*>(g_pServer->ObjectOf(object)) != nullptr;
        return count;
    }
};

// Roof gets a proper start node and an end that names no object. Cliff starts from an object that
// exists but is an area, so both ways of naming a wrong node occur in one level.
constexpr std::string_view kLevel = R"(
CRappelArea
    Name   Roof
    Pos    1000 0 0
    Dims   100 100 100
    Start  Top
    End    Nobody
SLNode
    Name   Top
    Type   RappelWayPoint
    Index  4
CRappelArea
    Name   Cliff
    Start  Roof
)";

TEST_F(RappelAreas, HandTheirRopesOn) {
    StartLevel(kLevel);
    auto& roof = Find<CRappelArea>("Roof");
    EXPECT_TRUE(roof.TakeRope(1));
    EXPECT_TRUE(roof.TakeRope(2));
    EXPECT_EQ(CountRopes(), 2u);
    EXPECT_EQ(Relay(roof, 1), 1u);
    // A rope belongs to the area that gave it: player 1 holds one of Roof, so Cliff has nothing to
    // relay for him.
    EXPECT_EQ(Relay(Find<CRappelArea>("Cliff"), 1), 0u);

    EXPECT_TRUE(roof.TakeRope(1)) << "he has left the match with his rope, and somebody else got his slot";
    // Taking a rope twice must leave the player with a single one, or his movement would go out
    // twice.
    EXPECT_EQ(Relay(roof, 1), 1u);
    roof.ReleaseRope(1);
    // Player 7 never took a rope; releasing it must leave the others as they are.
    roof.ReleaseRope(7);
    EXPECT_EQ(Relay(roof, 1), 0u);
    EXPECT_TRUE(roof.TakeRope(3));
    // Player 3 gets the rope that player 1 gave back, so the count stays at two instead of growing
    // with each new user.
    EXPECT_EQ(CountRopes(), 2u);

    g_pServer->SendToObject(Pack(kObjectMessageReset), {}, roof.m_hObject);
    // A reset takes the ropes from both players at once. The sum is 0 only if neither of them is
    // relayed any more.
    EXPECT_EQ(Relay(roof, 2) + Relay(roof, 3), 0u);
}

TEST_F(RappelAreas, KnowWhoIsInside) {
    StartLevel(kLevel);
    const auto& roof = Find<CRappelArea>("Roof");
    EXPECT_EQ(FindRappelArea(0), &roof);
    // The level has two areas, numbers 0 and 1, so 2 is the first number past the end. Numbers
    // come from clients, hence the check of a negative one, too.
    EXPECT_EQ(FindRappelArea(2), nullptr);
    EXPECT_EQ(FindRappelArea(-1), nullptr);

    const HOBJECT player = Add(0, 0).m_hObject;
    g_pPhysics->SetDims(player, {20, 90, 20});
    // Moves the player along x only. Roof stands at 1000 and reach ends at 1220: its Dims give
    // 100, the player's own size 20, and the remaining 100 is extra reach.
    const auto isInsideAt = [&](float x) {
        g_pServer->SetPosition(player, {x, 0, 0});
        return roof.IsPlayerInside(player);
    };
    EXPECT_TRUE(isInsideAt(1219));
    EXPECT_FALSE(isInsideAt(1220)) << "touching isn't enough";
    EXPECT_FALSE(roof.IsPlayerInside(roof.m_hObject)) << "no player";
}

TEST_F(RappelAreas, LetPlayersDownFromTheCrateOfTheSampleLevel) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    const HCLIENT client = Join();
    auto& player = dynamic_cast<CPlayerObj&>(*g_pCharacterMgr->GetCharacterByClient(client));
    // Set by hand because this fixture plays no round that would bring him to life, and the dead
    // get no rope.
    player.m_bAlive = true;
    // Goes through the same message as a real client and returns what the server made of it, so a
    // refused start and a completed release both read as false.
    const auto request = [&](bool start) {
        Send(client, Pack(MSG_CS_RAPPEL_INTERACTIVE_REQ,
                          GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ{
                              .m_nArea = 0, .m_nPlayer = player.tCharacterIndex, .m_bStart = start}));
        return player.m_bOnRappel;
    };
    g_pServer->SetPosition(player.m_hObject, {0, 90, 600});
    EXPECT_FALSE(request(true));
    g_pServer->SetPosition(player.m_hObject, {-1400, 290, 600});
    EXPECT_TRUE(request(true));
    ForgetMessages();
    Send(client, Pack(MSG_CS_RAPPEL_VELANDROT,
                      GAMEPROTO_CS_RAPPEL_VELANDROT{
                          .m_nArea = 0, .m_nPlayer = player.tCharacterIndex, .m_vVelocity = {0, -200, 0}}));
    EXPECT_EQ(Heard({}, MSG_SC_RAPPEL_VELANDROT).size(), 1u);
    // While he holds the rope, a place 170 below the one where he took it is accepted, since 290 -
    // 120 is a way down the rope and not a jump.
    EXPECT_TRUE(IsCarriedAt(player, {-1400, 120, 600}));
    EXPECT_FALSE(IsCarriedAt(player, {2500, 120, 600})) << "no rope leads there";
    EXPECT_FALSE(request(false));
    EXPECT_TRUE(IsCarriedAt(player, {-1400, 120, 600})) << "said before he let go";
    // Positions sent before he let go may arrive late, so the rope's places stay valid for a while
    // after the release. After 1.1 seconds that time must be over.
    RunFor(1.1f);
    EXPECT_FALSE(IsCarriedAt(player, {-1400, 120, 600}));
}

struct Ropes : PlayedMatch {};

TEST_F(Ropes, AreLetGoInTheTimeWithoutDeath) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 30, .respawnTime = 3},
          "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 300 300 300\n");
    MatchClient &anna = At(0), &ben = At(8);
    CPlayerObj& character = anna.Character();
    Run(4);
    anna.StandAt({0, 0, 0});
    // Holding a rope replaces what is in the melee slot. The knife is noted beforehand so that its
    // return can be told from just any weapon.
    const std::uint16_t knife = anna.WeaponIn(kTargetSlotMelee);
    const auto ask = [&](bool start) {
        anna.AskForRope(start);
        Run(0.1f);
    };
    ask(true);
    ASSERT_TRUE(character.m_bOnRappel);
    ASSERT_NE(anna.WeaponIn(kTargetSlotMelee), knife);
    // Sets the state directly instead of waiting for the countdown, so that the following death
    // falls into the time in which nobody really dies.
    g_pRoundMgr->m_nNoDeathState = CRoundMgr::NoDeathState::Running;
    // Stops at the first counted death, as further shots would add more; the limit of 15 keeps the
    // loop from running on if shots do no harm.
    for (int shots = 0; shots < 15 && character.m_tScore[kScoreDeaths] == 0; ++shots) ben.Shoot(anna, 30), Run(0.2f);
    ASSERT_EQ(character.m_tScore[kScoreDeaths], 1);
    // The death is scored but he lives on, so nothing of a real death or respawn cleans up the
    // rope. He must still be able to let go of it himself.
    EXPECT_TRUE(character.m_bAlive);
    ask(false);
    EXPECT_EQ(anna.WeaponIn(kTargetSlotMelee), knife);
}

TEST_F(Ropes, AreLeftBehindLikeMountedWeaponsByWhoIsPutElsewhere) {
    Begin({.gameType = kGameTypeTeamDeathMatch, .winType = kWinByKills, .goal = 60, .respawnTime = 3},
          "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 300 300 300\n" + std::string(GunField::kObjects), 46);
    MatchClient &anna = At(0), &ben = At(8);
    Run(4);
    const std::uint16_t knife = anna.WeaponIn(kTargetSlotMelee), rifle = ben.WeaponIn(kTargetSlotPrimary);
    anna.StandAt({0, 0, 0});
    anna.AskForRope(true);
    // Use answers with the slot of the gun's user, which is 8 for ben. From here on one player
    // holds a rope and the other a mounted weapon.
    ASSERT_EQ(GunField{engine}.Use(ben), 8);
    Run(0.1f);
    ASSERT_NE(anna.WeaponIn(kTargetSlotMelee), knife);
    ASSERT_NE(ben.WeaponIn(kTargetSlotPrimary), rifle);

    g_pRoundMgr->StartNoDeathCountdown(false, {});  // all go back to their starts
    Run(0.1f);
    EXPECT_EQ(anna.WeaponIn(kTargetSlotMelee), knife);
    EXPECT_FALSE(anna.Character().m_bOnRappel);
    EXPECT_EQ(ben.WeaponIn(kTargetSlotPrimary), rifle);
    // The gun itself must be free again as well; giving ben his rifle back alone would leave it
    // occupied.
    EXPECT_EQ(CMountedObjectMgr::GetInstance().GetMount(0)->GetUser(), kNoPlayer);
}

TEST_F(Ropes, AreNotForTheDead) {
    Begin({}, "CRappelArea\n Name Roof\n Pos 0 90 0\n Dims 300 300 300\n");
    MatchClient &anna = At(0), &ben = At(8);
    Run(4);
    anna.StandAt({0, 0, 0});
    Kill(ben, anna);
    ForgetMessages();
    anna.AskForRope(true);
    // Heard through ben, because the answer goes to the other clients as well. It has to come even
    // for a refusal, with the flag off.
    const auto answers = ben.Heard<GAMEPROTO_SC_RAPPEL_INTERACTIVE_ACK>(MSG_SC_RAPPEL_INTERACTIVE_ACK);
    ASSERT_EQ(answers.size(), 1u) << "she waits for one";
    EXPECT_FALSE(answers[0].m_bOnRappel);
    EXPECT_EQ(anna.Character().m_pWeapon, nullptr);
}

TEST_F(Ropes, OfASlidingWallProtectNobodyInTheNextRound) {
    // Start and End name fly nodes here, which makes the area a sliding wall instead of a plain
    // rope.
    Begin({.rounds = 3},
          "CRappelArea\n Name Wall\n Pos 0 90 0\n Dims 300 300 300\n Start From\n End From\n"
          "AIFlyNode\n Name From\n Index 4\n");
    MatchClient &anna = At(0), &ben = At(8);
    Run(4);
    for (const int slot : {0, 1}) At(slot).TakeWeapon(kTargetSlotPrimary);
    Run(1.5f);
    // With both opponents dead the round is decided. Anna then takes hold of the wall in the pause
    // before the next round.
    for (const int slot : {8, 9}) Kill(anna, At(slot));
    Run(3.5f);
    anna.StandAt({0, 0, 0});
    anna.AskForRope(true);
    ASSERT_TRUE(anna.Character().m_bRappelSlide);
    RunUntil([&] { return ben.IsAlive(); });
    ben.TakeWeapon(kTargetSlotPrimary);
    // Protection after the start of a round must have run out first, or an unharmed anna would say
    // nothing about the slide.
    RunUntil([&] { return !anna.Character().m_bSuperMode; });
    Run(0.5f);
    ben.Shoot(anna, 30);
    EXPECT_LT(anna.Character().m_nHealth, 100);
}

TEST_F(RappelAreas, ReportEndsThatAreNoNodes) {
    StartLevel(kLevel);
    EXPECT_NE(m_Log.find("Roof: there is no object \"Nobody\""), std::string::npos);
    EXPECT_NE(m_Log.find("Cliff: \"Roof\" is no node"), std::string::npos);
    GAMEPROTO_SC_INIT_RAPPEL_AREA told;
    ASSERT_EQ(GetCreated(MSG_SC_INIT_RAPPEL_AREA).size(), 2u);
    // Messages come in the order of the level, so the first one is Roof's. Its start carries the
    // node's Index 4, and the missing end goes out as 0.
    told.Read(GetCreated(MSG_SC_INIT_RAPPEL_AREA)[0]);
    EXPECT_EQ(told.m_nStartNode, 4);
    EXPECT_EQ(told.m_nEndNode, 0);
}

/// Only some game types have fly nodes in their books.
struct SlidingWalls : RappelAreas {
    SlidingWalls() { g_pAIFlyNodeManager = &m_Nodes; }
    // The manager is a member and dies with the fixture; the global pointer must not outlive it
    // into the next test.
    ~SlidingWalls() override { g_pAIFlyNodeManager = nullptr; }
    AIFlyNodeManager m_Nodes;
};

TEST_F(SlidingWalls, ProtectAnewOnlyWhoHasLeftThem) {
    StartLevel(R"(
CRappelArea
    Name   Wall
    Pos    0 90 0
    Dims   100 100 100
    Start  From
    End    From
AIFlyNode
    Name   From
    Index  4
)");
    const HCLIENT client = Join();
    auto& player = dynamic_cast<CPlayerObj&>(*g_pCharacterMgr->GetCharacterByClient(client));
    player.m_bAlive = true;
    // Asks for the wall and returns the protection left: 10 after a fresh grant, otherwise
    // whatever the test had put there.
    const auto slide = [&] {
        Send(client, Pack(MSG_CS_RAPPEL_INTERACTIVE_REQ,
                          GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ{
                              .m_nArea = 0, .m_nPlayer = player.tCharacterIndex, .m_bStart = true}));
        return player.m_fProtectedTime;
    };
    // The server learns of leaving the wall from the note after a move, so each move is followed
    // by one, as if the player had sent it.
    const auto standAt = [&](float x) {
        g_pServer->SetPosition(player.m_hObject, {x, 90, 0});
        player.NoteWhetherHeLeftTheWall();
    };
    standAt(0);
    EXPECT_EQ(slide(), 10);
    player.m_fProtectedTime = 4;
    EXPECT_EQ(slide(), 4);
    player.m_fProtectedTime = 0;
    // Wipes what the earlier slides allowed. The check of his place below then depends on this
    // last request alone.
    player.m_Carry = {};
    slide();
    EXPECT_FALSE(player.m_bRappelSlide);
    EXPECT_TRUE(IsCarriedAt(player, {0, 90, 0})) << "he slides all the same";
    // 2000 is far outside the wall, whose Dims are 100. Having been away is what makes the next
    // slide count as a new one.
    standAt(2000);
    standAt(0);
    EXPECT_EQ(slide(), 10);
}

TEST_F(SlidingWalls, TellTheirNodesToWhoJoins) {
    StartLevel(R"(
CRappelArea
    Name   Wall
    Start  From
    End    To
CRappelArea
    Name   Endless
    Start  From
    End    Last
AIFlyNode
    Name   From
    Pos    1 0 0
    Index  4
AIFlyNode
    Name   To
    Pos    2 0 0
    Index  5
AIFlyNode
    Name   Last
    Index  2147483647
)");
    EXPECT_TRUE(Find<CRappelArea>("Wall").m_bSlidingWall);
    const HCLIENT client = Join();
    ForgetMessages();
    Find<CRappelArea>("Wall").SendSlidingWallNodes(client);
    const auto heard = Heard<GAMEPROTO_SC_SLIDINGWALL_NODE>(client, MSG_SC_SLIDINGWALL_NODE);
    ASSERT_EQ(heard.size(), 2u);
    // One message goes out for each index from start to end, leading from that node to the next: 4
    // to 5, then 5 to 6. No node has the index 6, so the second way ends at zero.
    EXPECT_EQ(heard[0].m_vStart, (LTVector{1, 0, 0}));
    EXPECT_EQ(heard[0].m_vEnd, (LTVector{2, 0, 0}));
    EXPECT_EQ(heard[1].m_vEnd, LTVector{}) << "there is no node after the last one";

    ForgetMessages();
    SendAllSlidingWallNodes(client);
    // Endless spans the indices 4 to 2147483647, which would be over two billion messages. It is
    // cut at 256, and Wall adds its 2.
    EXPECT_EQ(Heard(client, MSG_SC_SLIDINGWALL_NODE).size(), 2u + 256u);
}

}  // namespace
