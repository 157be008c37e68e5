/*
 * Checks the places where a room's game type, sub-type or map bends the common rules: objects made
 * on a client's request, file names of the hard map, damage records of the wave mode and the
 * resumed round. The hooks look up the room or take its values as arguments, so the tests set
 * these before each call. The same input can then give another answer, as with the weapon at the
 * end of the wave test.
 */
#include "rules/rule_hooks.h"

#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "host/server_app.h"
#include "modes/arcade/racing.h"
#include "protocol/match_course.h"
#include "rules/rule_selector.h"
#include "shell/map_kinds.h"
#include "tests/rules/round_fixture.h"

namespace {

struct RuleHooks : RoundFixture {
    // The sphere lies around the very position that TestObject asks for, high above the origin, to
    // keep the rest of the level out of the count.
    static std::size_t CountObjects() { return g_pServer->ObjectsInSphere({0, 5000, 0}, 1, kFindAnything).size(); }
    static MessageWriter TestObject() {
        // The reader takes the fields in this order: position, rotation, then the two file names.
        // A change here has to match it.
        MessageWriter message = Pack(MSG_CS_TEST_CREATE);
        message.WritePosition({0, 5000, 0});
        message.WriteRotation({});
        message.WriteString("box.ltb");
        message.WriteString("box.dtx");
        return message;
    }
};

TEST_F(RuleHooks, TestObjectsExistOnlyInTheTestRoom) {
    StartMatch();
    const HCLIENT client = Join();
    const CExplosive* const bomb = g_pExplosive;
    Send(client, TestObject());
    Send(client, TestObject());
    EXPECT_EQ(CountObjects(), 2u);
    EXPECT_EQ(g_pExplosive, bomb);
    // Each message removes one object, not all of them. The third finds none left and must do no
    // harm.
    for (const std::size_t left : {1, 0, 0}) {
        Send(client, Pack(MSG_CS_TEST_REMOVE));
        EXPECT_EQ(CountObjects(), left);
    }

    Send(client, TestObject());
    engine.ReceiveFromServerApp(host::OrderRoom({}));
    Send(client, TestObject());
    Send(client, Pack(MSG_CS_TEST_REMOVE));
    EXPECT_EQ(CountObjects(), 1u);
}

TEST_F(RuleHooks, OnlyTheHardDefenceMapHasFilesOfItsOwn) {
    GameRuleSelector selector;
    selector.SetGameType(kGameTypeAI2);
    const auto names = [&](std::uint8_t subType, int mapKind) {
        selector.SetSubType(subType);
        // The names are set afresh in each call, because the selector changes them in place and a
        // second suffix would otherwise join the first.
        std::string level = "maps/station.dat", mesh = "nav/station.obj.nav", wall = "nav/station.obj.nav2_wall";
        selector.ApplyHardMapFileName(level, mapKind);
        selector.ApplyHardNavMeshFileName(mesh, mapKind, 0, false);
        selector.ApplyHardNavMeshFileName(wall, mapKind, 2, true);
        return std::vector{level, mesh, wall};
    };
    const std::vector<std::string> usual = {"maps/station.dat", "nav/station.obj.nav", "nav/station.obj.nav2_wall"};
    // Sub-type 7 and this map are needed together. The suffix goes before the first dot of the
    // file name, so station.obj.nav becomes station_hard.obj.nav.
    EXPECT_EQ(names(7, kMapKindBrokenStation),
              (std::vector<std::string>{"maps/station_hard.dat", "nav/station_hard.obj.nav",
                                        "nav/station_hard.obj.nav2_wall"}));
    EXPECT_EQ(names(0, kMapKindBrokenStation), usual);
    EXPECT_EQ(names(7, kMapKindShipyard), usual);
}

TEST_F(RuleHooks, WaveDamageIsBookedByWhoHasDoneIt) {
    StartFight(kGameTypeWave);
    CCharacter &victim = Add(0, 0), &player = Add(8, 1), &monster = Add(9, 1), &tower = Add(10, 1);
    const auto setKind = [](const CCharacter& object, std::uint32_t kind) {
        // The full mask replaces the whole word, so no bit of an earlier kind remains.
        g_pCommon->SetFlags(object.m_hObject, FlagWord::Kind, kind, ~0u);
    };
    setKind(player, kKindPlayer);
    setKind(monster, kKindMonster);
    setKind(tower, kKindPlacedWeapon);
    RecordWaveDamageStats(&victim, player.m_hObject, 30);
    RecordWaveDamageStats(&victim, monster.m_hObject, 5);
    // The 100 of a placed weapon turn up in neither sum of the victim. The monster's 5 are booked
    // with the victim, but not as damage done by the monster.
    RecordWaveDamageStats(&victim, tower.m_hObject, 100);
    EXPECT_EQ(victim.m_WaveStats.m_nDmgFromPlayer, 30u);
    EXPECT_EQ(victim.m_WaveStats.m_nDmgFromNPC, 5u);
    EXPECT_EQ(player.m_WaveStats.m_nDmgToPlayer, 30u);
    EXPECT_EQ(monster.m_WaveStats.m_nDmgToPlayer, 0u);

    WeaponBute weapon;
    weapon.WeaponId = 688;
    EXPECT_TRUE(IsWaveSpecialWeapon(weapon));
    GetRoomInfo()->nGameType = kGameTypeTeamMatch;
    EXPECT_FALSE(IsWaveSpecialWeapon(weapon));
}

TEST_F(RuleHooks, AResumedRoundHasEverybodyAlive) {
    StartFight(kGameTypeTeamMatch);
    Enter(0, 0);
    CCharacter& dead = Enter(8, 1);
    dead.m_bAlive = false;
    // The whole record is replaced, and members not named here fall back to their defaults, so
    // ResumeRound has to put him into the round again itself. Slot 3 was never entered and must
    // stay out.
    g_pRoundMgr->m_RespawnInfo[8] = {
        .m_bInUse = true, .m_bReady = true, .m_bDead = true, .m_hCharacter = dead.m_hObject};
    GameRule().ResumeRound();
    EXPECT_TRUE(dead.m_bAlive);
    EXPECT_TRUE(g_pRoundMgr->m_RespawnInfo[8].IsAliveInRound());
    EXPECT_EQ(g_pRoundMgr->m_RespawnInfo[8].m_fBuyTimeLeft, 30);
    EXPECT_FALSE(g_pRoundMgr->m_RespawnInfo[3].m_bInRound);
}

}  // namespace
