/*
 * Checks what a client hears when a player's character gets its first update. That update gathers
 * the user's data, the room's state and the character's own values into one description, tells who
 * is alive and clears traces of the slot's earlier owner. In a resumed match the old record
 * decides whether the player comes in dead. The data must be in place before the update, since the
 * notices are made from it at once.
 */
#include "protocol/match_course.h"
#include "protocol/player.h"
#include "tests/support/fighters.h"

namespace {

struct Joining : FightFixture {};

TEST_F(Joining, DescribesThePlayerAndWhoIsAlive) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& enemy = Add(9, 1);
    // Slot 2 is about to be taken by the newcomer, so his bit must go and the bit of slot 3 must
    // stay.
    enemy.m_setDamagers.set(2).set(3);
    CCharacter& character = Add(2, 1);
    // This makes the description say dead and also keeps him off the list of the living below.
    character.m_bAlive = false;
    character.m_nSniperZoom = 4;
    character.m_aInventory[0] = {.nId = 700, .nType = 79, .nValue = 3, .nCount = 2};
    character.m_nInventoryCount = 1;
    UserInfo& user = *GetUserInfoSlot(2);
    user.szUserCharname = "anna";
    user.nRank = 12;
    // The three tables arrive as separate fields, so each gets a value of its own at an index
    // other than 0, which shows up mixed-up places.
    user.tWeaponKill[6][1].nKills = 33;
    user.tAccessory[1].anValue[2] = 44;
    user.tClientBlock[33] = 55;
    g_pRoundMgr->GetRespawnInfo(2)->m_bObserver = true;
    character.OnMsgFirstUpdate();

    const auto description = HeardOnce<GAMEPROTO_SC_PLAYERIN>(client, MSG_SC_PLAYERIN);
    EXPECT_EQ(description.m_nPlayer, 2);
    EXPECT_EQ(description.m_nTeam, 1);
    EXPECT_EQ(description.m_Name, "anna");
    EXPECT_EQ(description.m_nUsn, character.m_nUsn);
    EXPECT_EQ(description.m_nLevel, 12);
    EXPECT_EQ(description.m_nSniperZoom, 4);
    ASSERT_EQ(description.m_Inventory.size(), 1u);
    EXPECT_EQ(description.m_Inventory[0].m_nType, 79);
    EXPECT_EQ(description.m_nUserTable[6][1], 33);
    EXPECT_EQ(description.m_nMoreUserValues[1], 44);
    EXPECT_EQ(description.m_Loadout[33], 55);
    EXPECT_TRUE(description.m_bDead && description.m_bObserver && !description.m_bComputerControlled);

    const auto alive = HeardOnce<GAMEPROTO_SC_PLAYERALIVESTATE>(client, MSG_SC_PLAYERALIVESTATE);
    // Just the enemy in slot 9 lives; the newcomer is in the game but dead.
    for (int slot = 0; slot < kMaxPlayers; ++slot) EXPECT_EQ(alive.m_bPlayers[slot], slot == 9) << slot;
    EXPECT_EQ(character.GetName(), "anna");
    EXPECT_EQ(character.m_tMissionProgress.m_nRank, 12);
    // Of the bits 2 and 3 only 3 is left: a newcomer gets no credit for damage done from his slot
    // before him.
    EXPECT_EQ(enemy.m_setDamagers, 1 << 3);
}

TEST_F(Joining, InAResumedMatchSaysWhoComesBackAlive) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& character = Add(2, 1);
    // The record lies in slot 0 and the player in slot 2, so it can only be found by user number.
    ResumeRecord& record = GetRoomExtInfo()->tSlot[0];
    record = {.bInUse = true, .nUserNumber = character.m_nUsn, .nHealth = 1};
    const auto isDead = [&] {
        // HeardOnce wants a single notice, so those of the previous round have to go first.
        ForgetMessages();
        character.OnMsgFirstUpdate();
        return HeardOnce<GAMEPROTO_SC_PLAYERIN>(client, MSG_SC_PLAYERIN).m_bDead;
    };
    EXPECT_TRUE(isDead());
    // The record alone changes nothing; it counts once the round itself is a resumed one.
    g_pRoundMgr->m_bResumedRound = true;
    EXPECT_FALSE(isDead());
    // A record with no health left brings its player back dead. It is still in use here: asking
    // doesn't use it up.
    record.nHealth = 0;
    EXPECT_TRUE(isDead());
}

}  // namespace
