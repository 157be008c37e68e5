/*
 * Checks how a character comes back to life: its health, lives, protection and place, and what
 * clients are told. Respawn starts a new life by the rules of the room's game type, while
 * ResumedRespawn goes on from a record of an interrupted match. The two exclude each other: a new
 * life uses up the player's records, so resuming has to come first. Tests that respawn the same
 * character several times reset the values they look at, because each life leaves its own behind.
 */
#include "protocol/player.h"
#include "protocol/roles.h"
#include "tests/support/fighters.h"

namespace {

struct Respawn : FightFixture {
    GAMEPROTO_SC_PLAYERRESPAWN HearRespawn(HCLIENT client) const {
        return HeardOnce<GAMEPROTO_SC_PLAYERRESPAWN>(client, MSG_SC_PLAYERRESPAWN);
    }
};

TEST_F(Respawn, RestoresTheHealthOfTheGameType) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& character = Add(0, 0);
    const struct {
        int gameType;
        bool nano;
        int health, maximum, ceiling;
    } cases[] = {
        {kGameTypeTeamMatch, false, 100, 100, 0},   {kGameTypeNano, false, 100, 150, 0},
        {kGameTypeNano, true, 6000, 150, 6000},     {kGameTypeZeda4, true, 7, 150, 0},
        {kGameTypeNanoSpecial, false, 100, 150, 0},
    };
    for (const auto& expected : cases) {
        GetRoomInfo()->nGameType = expected.gameType;
        // All three start at values that none of the defaults use, so it shows which are set and
        // which are kept.
        character.m_nHealth = 7;
        character.m_nMaxHealth = 150;
        character.m_nHealthCeiling = 900;
        // A human gets 100 points and loses the ceiling. A mutant gets 6000 for both in one game
        // type, but in Zeda4 his 7 points stay, as his health isn't set here. The maximum of 150
        // falls to 100 only in the team match.
        character.Respawn(expected.nano, 0, -1);
        EXPECT_EQ(character.m_nHealth, expected.health) << expected.gameType;
        EXPECT_EQ(character.m_nMaxHealth, expected.maximum) << expected.gameType;
        EXPECT_EQ(character.m_nHealthCeiling, expected.ceiling) << expected.gameType;
        EXPECT_EQ(character.m_bNano, expected.nano);
    }
    character.m_nHealthCeiling = 900;
    // With this flag the ceiling was set on purpose, so the respawn must not reset it.
    character.m_bNanoHealthSet = true;
    character.Respawn(true, 0, -1);
    EXPECT_EQ(character.m_nHealthCeiling, 900);
}

TEST_F(Respawn, CountsLivesAndProtectsByTheGameType) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& character = Add(0, 0);
    const struct {
        int gameType, winType;
        bool counted;
        int lives;
        float protection;
    } cases[] = {
        {kGameTypeTeamMatch, kWinByRounds, true, 6, 1},     {kGameTypeTeamMatch, kWinByRounds, false, 5, 3},
        {kGameTypeZeda4, kWinByRounds, true, 6, 3},         {kGameTypeLimitedWeapons, kWinByRounds, true, 6, 1},
        {kGameTypeLimitedWeapons, kWinByKills, true, 1, 3}, {kGameTypeDeathMatch, kWinByKills, true, 1, 2},
        {kGameTypeWeaponMaster, kWinByKills, false, 1, 2},
    };
    // By rounds, a counted round raises the lives from 5 to 6 and any other leaves 5. By kills
    // they are set to 1, counted or not. Limited weapons is listed under both win types, since its
    // protection changes from 1 to 3 seconds with them.
    for (const auto& expected : cases) {
        GetRoomInfo()->nGameType = expected.gameType;
        GetRoomInfo()->nWinType = expected.winType;
        g_pRoundMgr->m_bCountedRound = expected.counted;
        character.m_tScore[kScoreLives] = 5;
        character.Respawn(false, 0, -1);
        EXPECT_EQ(character.m_tScore[kScoreLives], expected.lives) << expected.gameType;
        EXPECT_TRUE(character.m_bSuperMode);
        EXPECT_EQ(character.m_fSuperModeTime, expected.protection) << expected.gameType;
    }
}

TEST_F(Respawn, IsToldToEverybodyWithoutAPlace) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& character = Add(3, 0);
    character.m_nBaseLife = 2;
    character.m_nSecondLife = 3;
    character.m_setDamagers.set(1);
    *g_pRoundMgr->GetRespawnInfo(3) = {.m_nReviver = 9, .m_nRevived = 3};
    // A record of the same user, which the respawn below has to give up.
    GetRoomExtInfo()->tSlot[5] = {.bInUse = true, .nUserNumber = character.m_nUsn};
    character.Respawn(false, 0, 12);

    const GAMEPROTO_SC_PLAYERRESPAWN notice = HearRespawn(client);
    EXPECT_FALSE(notice.m_bResumed);
    EXPECT_EQ(notice.m_nPlayer, 3);
    EXPECT_EQ(notice.m_nRespawnCode, 12);
    EXPECT_EQ(notice.m_hPlayer, character.m_hObject);
    // He has been given no start, and the notice says so with the invalid vector instead of
    // sending his present place.
    EXPECT_EQ(notice.m_vPosition, kInvalidVector);
    // Both kinds of life together: 2 + 3.
    EXPECT_EQ(notice.m_nStock, 5);
    EXPECT_EQ(notice.m_nTeamSlots, (std::array<std::uint8_t, 2>{9, 3}));
    EXPECT_TRUE(character.m_setDamagers.none());
    EXPECT_EQ(character.m_nRespawnCount, 1u);
    EXPECT_FALSE(character.ResumedRespawn(false)) << "a new life ends what is left of the old match";
}

TEST_F(Respawn, LeavesACharacterWithoutAStartWhereItStands) {
    StartFight(kGameTypeTeamMatch);
    CCharacter& character = Add(0, 0);
    const LTVector place{100, 200, -300};
    const LTRotation rotation{0, 1, 0, 0};
    g_pServer->SetPosition(character.m_hObject, place);
    g_pServer->SetRotation(character.m_hObject, rotation);
    // A falling speed, which would carry over into the new life if it weren't cleared.
    g_pPhysics->SetVelocity(character.m_hObject, {0, -900, 0});
    character.Respawn(false, 0, -1);
    EXPECT_EQ(character.GetPosition(), place);
    EXPECT_EQ(character.m_vRespawnPos, place);
    LTRotation now;
    g_pServer->GetRotation(character.m_hObject, now);
    EXPECT_EQ(now, rotation);
    // Begins away from zero, so the zeros below must come from the engine.
    LTVector velocity{1, 1, 1};
    g_pPhysics->GetVelocity(character.m_hObject, velocity);
    EXPECT_EQ(velocity, LTVector{});
}

TEST_F(Respawn, PutsComputerPlayersOfATestRoomBack) {
    StartFight(kGameTypeAI);
    GetRoomInfo()->bStartWithAnyPlayer = true;
    const HCLIENT client = engine.AddClient();
    CCharacter& computer = Add(9, 0);
    computer.m_nCharacterKind = kCharacterComputer;
    g_pServer->SetPosition(computer.m_hObject, {1, 2, 3});
    computer.Respawn(false, 0, -1);
    // The first respawn finds no earlier place and remembers this one for the next.
    EXPECT_EQ(computer.GetPosition(), (LTVector{1, 2, 3})) << "it hasn't been anywhere before";
    g_pServer->SetPosition(computer.m_hObject, {500, 0, 0});
    // The first respawn may have sent messages as well; only those of the second are counted.
    ForgetMessages();
    computer.Respawn(false, 0, -1);
    EXPECT_EQ(computer.GetPosition(), (LTVector{1, 2, 3}));
    EXPECT_EQ(Heard(client, MSG_SC_VELOCITY).size(), 1u);
}

TEST_F(Respawn, InAResumedMatchGoesOnFromTheNewestRecord) {
    StartFight(kGameTypeTeamMatch);
    const HCLIENT client = engine.AddClient();
    CCharacter& character = Add(3, 0);
    auto& records = GetRoomExtInfo()->tSlot;
    // Two records belong to this user and the one between them to another. The one in the later
    // slot is to win.
    records[2] = {.bInUse = true, .nUserNumber = character.m_nUsn, .nHealth = 30};
    records[4] = {.bInUse = true, .nUserNumber = character.m_nUsn + 1, .nHealth = 40};
    records[9] = {.bInUse = true, .nUserNumber = character.m_nUsn, .nHealth = 55, .position = {1, 2, 3}};
    character.m_bAlive = false;
    character.m_bSuperMode = false;

    ASSERT_TRUE(character.ResumedRespawn(true));
    EXPECT_TRUE(HearRespawn(client).m_bResumed);
    EXPECT_EQ(Heard(client, MSG_SC_NANOGHOST_INDEX).size(), 1u);
    EXPECT_TRUE(character.m_bAlive && character.m_bNano && !character.m_bSuperMode);
    // 55 comes from slot 9; slot 2 would have given 30.
    EXPECT_EQ(character.m_nHealth, 55);
    EXPECT_EQ(character.GetPosition(), (LTVector{1, 2, 3}));
    // Both of his records are given up, also the one not used, or a later call would find it. The
    // other user's stays.
    EXPECT_TRUE(!records[2].bInUse && records[4].bInUse && !records[9].bInUse);

    character.m_nHealth = 10;
    // With no record left the call fails and changes nothing, so the 10 points remain.
    EXPECT_FALSE(character.ResumedRespawn(false));
    EXPECT_EQ(character.m_nHealth, 10);
}

}  // namespace
