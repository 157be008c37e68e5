/*
 * Puts characters on and off the two kinds of jump stand and compares the stands' own lists with
 * what clients are told. The plain stand finds its users by itself while frames run, so a
 * character has to be moved first and time has to pass before the list is read. The stand of the
 * canyon is driven by hand, through StartUse, SetToggleTimer and Update, and its messages show for
 * whom it is open.
 */
#include "world/jump_stand.h"
#include "player/player_obj.h"
#include "protocol/world_machines.h"
#include "rules/respawn_info.h"
#include "tests/world/level_fixture.h"

namespace {

struct JumpStands : LevelFixture {
    // Runs some frames after the move, since the stand notices who is on it only as time passes.
    void MoveTo(const CCharacter& character, const LTVector& position) {
        g_pServer->SetPosition(character.m_hObject, position);
        RunFor(0.3f);
    }
    /// What a player has heard last of the stand.
    static std::pair<bool, bool> State(std::vector<MessageReader> heard) {
        // With nothing heard the message keeps its initial values. Of several messages the last
        // one counts, so the state is the newest the client knows.
        GAMEPROTO_SC_AI3JUMPSTAND_ENABLE state;
        if (!heard.empty()) state.Read(heard.back());
        return {state.m_bEnabled, state.m_bTimed};
    }
};

constexpr std::string_view kLevel = R"(
JumpStand
    Name            Stand
    Pos             1000 0 0
    Dims            100 100 100
    StandIndex      4
    PathStartNode   3
    PathEndNode     7
    NodeMovingTime  500
AI3JumpStand
    Name            Canyon
    Pos             2000 0 0
    Dims            100 100 100
    StartUse        1
)";

TEST_F(JumpStands, KnowWhoStandsOnThem) {
    StartLevel(kLevel);
    auto& stand = Find<JumpStand>("Stand");
    // Both ends of the path count: nodes 3 to 7 are five, and 5 * 500 = 2500.
    EXPECT_EQ(stand.m_nMovingTime, 2500);
    ASSERT_EQ(GetCreated(MSG_SC_JUMPSTAND_ALLOCATE).size(), 1u);
    GAMEPROTO_SC_JUMPSTAND_ALLOCATE notice;
    EXPECT_TRUE(notice.Read(GetCreated(MSG_SC_JUMPSTAND_ALLOCATE)[0]));
    EXPECT_EQ(notice.m_hStand, stand.m_hObject);
    EXPECT_EQ(notice.m_nIndex, 4);
    EXPECT_EQ(notice.m_nEndNode, 7);
    EXPECT_EQ(notice.m_vPosition, (LTVector{1000, 0, 0}));
    ASSERT_EQ(GetCreated(MSG_SC_AI3JUMPSTAND_ALLOCATE).size(), 1u);
    // A copy of the reader, which moves on as the notice is read. The single bit behind the common
    // part is StartUse, so the order of the two reads matters.
    MessageReader canyon = GetCreated(MSG_SC_AI3JUMPSTAND_ALLOCATE)[0];
    EXPECT_TRUE(notice.Read(canyon));
    // The canyon's stand has no StandIndex in the level.
    EXPECT_EQ(notice.m_nIndex, -1);
    EXPECT_EQ(canyon.ReadBits(1), 1u);

    CCharacter &player = Add(0, 0), &other = Add(1, 0), &bot = Add(2, 0), &dead = Add(3, 0);
    GetUserInfoSlot(2)->bComputer = true;
    dead.m_bAlive = false;
    for (const CCharacter* const character : {&player, &other, &bot, &dead}) MoveTo(*character, {1050, 0, 0});
    // All four are on the stand, but the computer player in slot 2 and the dead one in slot 3 are
    // no users.
    EXPECT_EQ(stand.m_Users, (std::vector<std::uint8_t>{0, 1}));
    EXPECT_TRUE(stand.FindUser(&player, false));
    EXPECT_FALSE(stand.FindUser(&bot, true));
    EXPECT_FALSE(stand.FindUser(nullptr, true));

    // Three ways to stop being a user follow: walking off, dying and, further down, leaving the
    // match.
    MoveTo(player, {500, 0, 0});
    other.m_bAlive = false;
    RunFor(0.3f);
    EXPECT_TRUE(stand.m_Users.empty());

    MoveTo(player, {1050, 0, 0});
    EXPECT_EQ(stand.m_Users, std::vector<std::uint8_t>{0});
    g_pCharacterMgr->DeleteCharacter(0);
    RunFor(0.3f);
    EXPECT_TRUE(stand.m_Users.empty()) << "he has left the match";
}

// The path may run downwards, here from node 2 to node 0. A has no PathIndex and is the end, so
// the player is still held at 0 0 9000 after 15 seconds and is free four seconds later.
TEST_F(JumpStands, CarryAsLongAsTheirPathLasts) {
    StartLevel(R"(
JumpStand
    Name            Stand
    PathStartNode   2
    PathEndNode     0
    NodeMovingTime  4000
PathNode
    Name            A
    Pos             0 0 9000
PathNode
    Name            B
    Pos             0 900 5000
    PathIndex       1
PathNode
    Name            C
    Pos             0 900 2000
    PathIndex       2
)");
    auto& player = dynamic_cast<CPlayerObj&>(*g_pServer->ClientObject(Join()));
    Find<JumpStand>("Stand").Throw(player);
    RunFor(15);
    EXPECT_TRUE(IsCarriedAt(player, {0, 0, 9000}));
    RunFor(4);
    EXPECT_FALSE(IsCarriedAt(player, {0, 0, 9000}));
}

TEST_F(JumpStands, OfTheCanyonOpenForSomeTime) {
    StartLevel(kLevel);
    auto& stand = Find<AI3JumpStand>("Canyon");
    const HCLIENT client = Join(), other = Join();
    const std::uint8_t slot = g_pCharacterMgr->GetCharacterByClient(client)->tCharacterIndex;
    ForgetMessages();

    stand.StartUse(true, slot, 3);
    stand.StartUse(true, 15, 3);  // nobody there
    // One warp only: the call for the empty slot 15 reaches nobody.
    EXPECT_EQ(Heard(client, MSG_SC_PLAYER_WARP).size(), 1u);
    EXPECT_EQ(State(Heard(client, MSG_SC_AI3JUMPSTAND_ENABLE)), std::pair(true, false));
    // Of the three seconds two are left after the first update and one after the second, and the
    // third closes the stand for this player alone.
    for (const bool open : {true, true, false}) {
        stand.Update(1);
        EXPECT_EQ(State(Heard(client, MSG_SC_AI3JUMPSTAND_ENABLE)), std::pair(open, false));
    }
    EXPECT_TRUE(stand.m_Uses.empty());
    EXPECT_TRUE(Heard(other, MSG_SC_AI3JUMPSTAND_ENABLE).empty());

    stand.StartUse(true, slot, 3);
    g_pCharacterMgr->DeleteCharacter(slot);
    stand.Update(1);
    EXPECT_TRUE(stand.m_Uses.empty()) << "the next player in his slot has nothing to do with it";
    EXPECT_FALSE(stand.m_bEnabled);

    stand.SetToggleTimer(0.5f);
    // The half second isn't over at 0.3 but is at 0.6. The third update sends nothing more, so the
    // toggle happens once, and everybody hears of it.
    stand.Update(0.3f);
    EXPECT_FALSE(stand.m_bEnabled);
    stand.Update(0.3f);
    stand.Update(0.3f);
    EXPECT_EQ(Heard(other, MSG_SC_AI3JUMPSTAND_ENABLE).size(), 1u);
    EXPECT_EQ(State(Heard(other, MSG_SC_AI3JUMPSTAND_ENABLE)), std::pair(true, true));
}

}  // namespace
