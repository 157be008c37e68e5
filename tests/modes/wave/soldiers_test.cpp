// Soldiers of the Wave mode on a plain of their own, with a squad that only listens.

#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/states/controller.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "host/host_tables.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/attack_point.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/squads/squad_ai.h"
#include "modes/wave/team_stats.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/random.h"
#include "tests/player/life_fixture.h"
#include "tests/support/allocations.h"
#include "tests/support/ground.h"

#include <string>
#include <vector>

namespace {

// The tests put Wave soldiers into a world with a flat floor and one wall, send them orders
// through OnCommand and let frames pass, then check where they are, what state they are in and
// what players and squads were told. Start comes first in each test, because soldiers need its
// tables, level, navigation and script values. AddSoldier then creates one, joins him to a squad
// and moves him to his place. This squad overrides OnCommand to record the notices instead of
// acting on them, so that all orders come from the test.
struct ListeningSquad : WaveSquadAI {
    void OnCommand(int command, MessageReader message) override {
        heard.push_back(command);
        about.push_back(message.ReadObject());
    }
    std::vector<int> heard;
    // Grows in step with heard: the entry at the same index is the object that the notice was
    // about.
    std::vector<HOBJECT> about;
};

// The height of a standing soldier's position above the floor, whose top is at 0.
constexpr float kOnGround = 91;

class Soldiers : public LifeFixture {
protected:
    // A weapon's number is its place in this list. Its WeaponClass picks the damage_class column
    // of the soldier's table in Start: weapon 1 has the factor 0.5, weapon 2 has 0 and weapon 3
    // has 1.
    Soldiers()
        : LifeFixture({"", "(WeaponClass 1)(StunTime 2)", "(WeaponClass 2)",
                       "(WeaponClass 0)(AttackPenaltyAI 1)(AttackPenaltyEndDistance 10)(AttackPenalty 0.5 2 0 0)"}) {}

    // The registry is global, and one test fills it with its own player. It must not outlive him.
    ~Soldiers() override { ClearReplicationRegistry(); }

    void Start(std::string_view places = "") {
        // The ids have to match what AddSoldier asks for: 5 for the prototype, 6 for the weapon
        // and 7 for the pattern. The tables are set before the engine starts.
        SetTable(kAIModelTable, "id:i kind:i model:t value_2:f\n1 1 Models\\Trooper.ltb 0.65\n");
        SetTable(kAIObjectTypeTable,
                 "id:i ai_kind:i health:i damage_class_0:f damage_class_1:f damage_class_2:f speed:f\n"
                 "5 1 100 1 0.5 0 400\n");
        SetTable(kAIWeaponTable, "id:i weapon:i attack_range:f sight_range:f\n6 1 2000 3000\n");
        SetTable(kAIDataTable, "id:i think_interval:i can_attack:i\n7 100 1\n");
        ASSERT_EQ(engine.Start(kGameTypeWave, true, true, true), StartResult::Ok);
        host::Level level = host::ParseLevel(places, "test", LinkModule(&SetMasterDatabase, &ObjectDLLSetup).classes);
        // A floor with its top at 0, and a wall 20 thick and 600 high. The wall stands between z
        // 2000 and 3000, away from the places that most tests use.
        level.boxes = {{{-5000, -20, -5000}, {5000, 0, 5000}}, {{1000, 0, 2000}, {1020, 600, 3000}}};
        engine.SetLevel("test", std::move(level));
        ASSERT_TRUE(engine.LoadWorld("test") && engine.StartWorld());
        GetRoomInfo()->nGameType = kGameTypeWave;
        // Set by hand, so that the tests need not wait for a round to begin.
        g_pRoundMgr->m_bRoundStarted = g_pRoundMgr->m_bCountedRound = true;
        LoadPlain(*g_pNavMeshManager);
        ASSERT_NE(g_pAIServerObjectManager, nullptr);
        g_pAIServerObjectManager->PrepareMatch();
        // The index is the one that soldiers are created with. The point hangs at 50, below the
        // height of a standing soldier, so he has to be put on the ground.
        g_pAIRespawnPointManager->AddWaveRespawnInfo(3, {.m_nIndex = 3, .m_vPosition = {100, 50, 200}});
        // At the rate 0 a deadly hit kills at once. The test of the last stand raises it.
        ASSERT_TRUE(RunScriptString("MoveSpeed <- 1.0; LastStandRate <- 0;"));
    }
    void SetTable(int id, const std::string& text) {
        engine.SetTable(id, host::ParseHostTable(text, std::to_string(id)));
    }

    /// In play, at a place on the ground, with 100 of health.
    AIServerObject_Wave& AddSoldier(int team, const LTVector& place, ListeningSquad* squad = nullptr) {
        AIServerObject_Wave* const soldier =
            WaveCreateAIObject({.index = 3, .prototypeId = 5, .pattern = 7, .weaponId = 6, .team = team}, 0, 0, true);
        EXPECT_NE(soldier, nullptr);
        // He joins before his first frame, because a soldier without a squad is soon killed off.
        if (squad) Order(*soldier, kSquadOrderJoin, squad->m_hObject, 0);
        RunFrames(1);
        // New soldiers wait in a list until this call. His place is set only afterwards, since
        // creation puts him at the respawn point.
        g_pAIServerObjectManager->FlushPendingAIAdds();
        g_pServer->SetPosition(soldier->m_hObject, place + LTVector{0, kOnGround, 0});
        // Whatever health creation gave him, the tests can count on exactly 100.
        soldier->m_nHealth = soldier->m_nMaxHealth = 100;
        return *soldier;
    }
    CPlayerObj& AddEnemy(std::uint8_t slot, std::uint8_t team) {
        CPlayerObj& player = AddPlayer(slot, team);
        g_pCommon->SetFlags(player.m_hObject, FlagWord::Kind, kKindPlayer, kKindPlayer);
        return player;
    }
    ListeningSquad& AddSquad(const LTVector& place) {
        auto& squad = Create<ListeningSquad>("BaseClass", {.position = place + LTVector{0, kOnGround, 0}});
        g_pServer->SetNextUpdate(squad.m_hObject, 0);
        // Forgets what the squad heard while it was being created.
        squad.heard.clear();
        squad.about.clear();
        return squad;
    }
    // The object goes first and the number second, in the order the soldier reads them. For a join
    // order the number is his slot in the formation.
    static void Order(AIServerObject_Wave& soldier, int order, HOBJECT object, std::uint32_t value) {
        MessageWriter message;
        message.WriteObject(object);
        message.WriteBits(value, 32);
        soldier.OnCommand(order, message);
    }
    // An attack order is laid out differently from the others: first the state to fight in, then
    // the kind of target, then the target.
    static void Attack(AIServerObject_Wave& soldier, int state, TargetKind kind, HOBJECT target) {
        MessageWriter message;
        message.WriteBits(static_cast<std::uint32_t>(state), 32);
        message.WriteBits(static_cast<std::uint32_t>(kind), 32);
        message.WriteObject(target);
        soldier.OnCommand(kSquadOrderAttack, message);
    }
    // Time passes in whole frames of 0.05 seconds, so a remainder costs a full frame.
    void Run(float seconds) {
        for (float time = 0; time < seconds; time += 0.05f) engine.RunFrame(0.05f);
    }
};

TEST_F(Soldiers, AppearAtTheirPointAndComeBackAsNew) {
    Start();
    const CPlayerObj& player = AddPlayer(0, 0);
    ListeningSquad& squad = AddSquad({});
    // Set before he joins, so that the announcement to the players can carry it.
    squad.m_nSquadNumber = 9;
    AIServerObject_Wave* soldier =
        WaveCreateAIObject({.index = 3, .prototypeId = 5, .pattern = 7, .weaponId = 6, .team = 1}, 0, 0, true);
    ASSERT_NE(soldier, nullptr);
    EXPECT_EQ(soldier->GetPosition(), LTVector(100, kOnGround, 200)) << "on the ground below the point";
    Order(*soldier, kSquadOrderJoin, squad.m_hObject, 4);
    RunFrames(2);
    g_pAIServerObjectManager->FlushPendingAIAdds();
    const auto announced = Heard<GAMEPROTO_SC_WAVE_AI_ADD>(player, MSG_SC_WAVE_AI_ADD);
    ASSERT_EQ(announced.size(), 1u);
    EXPECT_EQ(announced[0].m_nTeam, 1);
    EXPECT_TRUE(announced[0].m_bCountsPlayerKills);
    EXPECT_EQ(announced[0].m_nSquadValue, 9);
    EXPECT_EQ(announced[0].m_nCreationValue, 3);

    MessageWriter area = Pack(kObjectMessageAttackAreaEntered);
    area.WriteString("North");
    area.WriteString("South");
    g_pServer->SendToObject(area, soldier->m_hObject, soldier->m_hObject);
    // Joining the two strings checks both fields and their order at once.
    EXPECT_EQ(soldier->m_strMidAttackVolume + soldier->m_strExceptVolume, "NorthSouth");

    // Ten minutes later another one comes out of the pool, in the same body.
    const HOBJECT body = soldier->m_hObject;
    g_pAIServerObjectManager->DeleteAIObject(*soldier);
    EXPECT_EQ(soldier->GetSquad(), nullptr);
    // These 700 seconds are more than the 600 a soldier may live. If the next one kept the birth
    // time of the old one, the check below would kill him.
    engine.SetMilliseconds(engine.clock.Milliseconds() + 700000);
    AIServerObject_Wave& next = AddSoldier(0, {}, &squad);
    // Without the same body the rest would prove nothing about what is left over from the old
    // soldier.
    ASSERT_EQ(next.m_hObject, body);
    Run(1.5f);
    next.UpdateSelfKillCheck();
    EXPECT_TRUE(next.m_bAlive);
    EXPECT_EQ(next.m_strMidAttackVolume + next.m_strExceptVolume, "");
}

TEST_F(Soldiers, WalkToTheirPlaceInTheSquad) {
    Start();
    const CPlayerObj& player = AddPlayer(0, 0);
    ListeningSquad& squad = AddSquad({2000, 0, 0});
    squad.m_vecFormationSlots = {{}, {0, 0, 300}};
    AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
    // AddSoldier has given him slot 0. Slot 1 lies 300 further along z, so his goal becomes x
    // 2000, z 300.
    Order(soldier, kSquadOrderJoin, squad.m_hObject, 1);
    ForgetMessages();
    Run(2);
    const float after = soldier.GetPosition().x;
    EXPECT_GT(after, 200);
    // At the table's speed of 400 he would cover 800 in two seconds if he started at full speed.
    EXPECT_LT(after, 750) << "it gets going slowly";
    EXPECT_NEAR(soldier.GetPosition().y, kOnGround, 1);
    // He thinks every 100 milliseconds, which makes 20 steps in two seconds and a message for
    // every other one.
    const std::size_t told = CountHeard(player, MSG_SC_WAVE_AI_POSVEL);
    EXPECT_NEAR(static_cast<double>(told), 10, 2) << "every second step";
    // Moving and reporting happen constantly for each soldier, so neither may allocate memory.
    EXPECT_EQ(CountAllocations(engine, [&] { soldier.UpdateMovement(), soldier.SendMovingPosition(); }), 0);

    soldier.m_bMoveLocked = true;
    const LTVector bound = soldier.GetPosition();
    Run(0.5f);
    EXPECT_EQ(soldier.GetPosition(), bound);
    // Once unlocked he walks on to his place without a new order.
    soldier.m_bMoveLocked = false;
    Run(6);
    EXPECT_LT(VectorDistance(soldier.GetPosition(), {2000, kOnGround, 300}), 300);
    EXPECT_GT(CountHeard(player, MSG_SC_WAVE_AI_MOVESTOP), 0u);
    ForgetMessages();
    Run(1);
    EXPECT_EQ(CountHeard(player, MSG_SC_WAVE_AI_POSVEL), 0u) << "he stands";
}

TEST_F(Soldiers, LeaveAnEnemyWhenTheirSquadMovesOn) {
    Start();
    ListeningSquad& squad = AddSquad({});
    AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
    const AIServerObject_Wave& enemy = AddSoldier(1, {1500, 0, 0}, &AddSquad({}));
    squad.m_hTarget = enemy.m_hObject;
    squad.m_nTargetType = kTargetMonster;
    Attack(soldier, kWaveStateSittingFiring, kTargetMonster, enemy.m_hObject);
    Run(1.5f);
    // He must really be in the fight first, or his walking away would prove nothing.
    ASSERT_TRUE(soldier.m_bLineClear);
    // The enemy at 1500 is still within his range of 2000 when the order comes, so it is the order
    // that takes him away and not a lost target.
    g_pServer->SetPosition(squad.m_hObject, {0, kOnGround, -1500});
    Order(soldier, kSquadOrderJoin, squad.m_hObject, 0);
    Run(6);
    EXPECT_LT(soldier.GetPosition().z, -1200);
}

TEST_F(Soldiers, ShootThroughTheirOwnAtTheEnemy) {
    Start();
    const CPlayerObj& player = AddPlayer(0, 1);
    ListeningSquad& squad = AddSquad({});
    AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
    // Stands at 300, right in the line of fire to the enemy at 1000.
    const AIServerObject_Wave& friendly = AddSoldier(0, {300, 0, 0}, &squad);
    const AIServerObject_Wave& enemy = AddSoldier(1, {1000, 0, 0}, &AddSquad({}));
    squad.heard.clear();
    squad.m_hTarget = enemy.m_hObject;
    squad.m_nTargetType = kTargetMonster;
    std::vector<std::string> log;
    engine.onPrint = [&](PrintLevel, std::string_view text) {
        // Keeps only the lines about this attack, since other parts of the server print too.
        if (text.starts_with("WaveStandAttack")) log.emplace_back(text);
    };
    Attack(soldier, kWaveStateStandAttack, kTargetMonster, enemy.m_hObject);
    ForgetMessages();
    Run(1.5f);
    const auto shots = Heard<GAMEPROTO_SC_WAVE_AI_FIRE>(player, MSG_SC_WAVE_AI_FIRE);
    ASSERT_FALSE(shots.empty());
    EXPECT_EQ(shots[0].m_hTarget, enemy.m_hObject);
    EXPECT_EQ(friendly.m_nHealth, 100);
    EXPECT_LT(enemy.m_nHealth, 100);
    EXPECT_EQ(squad.heard, std::vector<int>{kSquadNoticeLineClear}) << "it hears of changes only";

    // Behind a wall.
    g_pServer->SetPosition(enemy.m_hObject, {2000, kOnGround, 2500});
    // The wall at x 1000 to 1020 is now between them. They are 1500 apart, which is still in
    // range, so only the wall can block the shot.
    g_pServer->SetPosition(soldier.m_hObject, {500, kOnGround, 2500});
    soldier.StandAttack(enemy.m_hObject);
    // The second failed attempt adds neither a notice nor a log line, because both report changes
    // only.
    soldier.StandAttack(enemy.m_hObject);
    // The callback refers to the local log, so it has to go before the test ends.
    engine.onPrint = {};
    EXPECT_EQ(squad.heard, (std::vector<int>{kSquadNoticeLineClear, kSquadNoticeLineBlocked}));
    EXPECT_EQ(log, (std::vector<std::string>{"WaveStandAttack AttackSuccess", "WaveStandAttack AttackFaild"}));
}

TEST_F(Soldiers, TakeDamageByTheirOwnRules) {
    Start();
    CPlayerObj& player = AddPlayer(0, 1);
    ListeningSquad& squad = AddSquad({});
    struct Case {
        std::uint16_t weapon;
        float amount;
        int health, slow;
    };
    // The factor of the weapon's class only says whether it hurts at all.
    for (const Case& test : {Case{1, 80, 20, 80}, Case{2, 80, 99, 0}, Case{kNoWeapon, 30, 70, 0}, Case{1, 1, 99, 1}}) {
        // Each case gets a new soldier, so that neither lost health nor slowing carries over.
        AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
        DamageStruct{.m_fDamageAmount = test.amount, .m_tWeaponType = test.weapon, .m_eDamageType = kDamageShot}.Send(
            player.m_hObject, soldier.m_hObject);
        // Weapon 1 takes the full 80 and leaves 20, where its factor of 0.5 would have left 60.
        // Weapon 2 with its factor 0 still takes 1. Only weapon 1, which has a StunTime, slows him
        // here, and by the amount of the damage.
        EXPECT_EQ(soldier.m_nHealth, test.health) << test.weapon << ": " << test.amount;
        EXPECT_EQ(soldier.m_nSlowAccum, test.slow);
    }
    AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
    Run(0.5f);
    const float speed = soldier.GetMoveSpeed();
    // The damage is only 1, so it is the weapon's own penalty that slows him. It wears off within
    // 2.5 seconds and gives back exactly the old speed.
    DamageStruct{.m_fDamageAmount = 1, .m_tWeaponType = 3, .m_eDamageType = kDamageShot}.Send(player.m_hObject,
                                                                                              soldier.m_hObject);
    EXPECT_LT(soldier.GetMoveSpeed(), speed);
    Run(2.5f);
    EXPECT_EQ(soldier.GetMoveSpeed(), speed);
}

TEST_F(Soldiers, MakeALastStand) {
    Start();
    const CPlayerObj& player = AddPlayer(0, 1);
    ASSERT_TRUE(RunScriptString("LastStandRate <- 101;"));
    ListeningSquad& squad = AddSquad({});
    AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
    Hit(player, soldier, 500);
    EXPECT_TRUE(soldier.m_bAlive);
    // The hit has only asked for the last stand, and the state changes later. An order that
    // arrives in between must not take its place.
    soldier.OnCommand(kSquadOrderMove, {});  // in the same frame
    Run(0.5f);
    EXPECT_EQ(soldier.GetStateKind(), kWaveStateLastStand);
    soldier.OnCommand(kSquadOrderMove, {});
    // He is alive after 4.5 seconds in all and dead after 6, so the last stand ends by itself
    // somewhere in between.
    Run(4);
    EXPECT_EQ(soldier.GetStateKind(), kWaveStateLastStand) << "no order ends it";
    EXPECT_TRUE(soldier.m_bAlive);
    Run(1.5f);
    EXPECT_FALSE(soldier.m_bAlive);

    AIServerObject_Wave& other = AddSoldier(0, {}, &squad);
    // The damage just equals his health, and the rate still calls for a last stand. Only the hit
    // node rules it out.
    DamageStruct{.m_fDamageAmount = 100, .m_eDamageType = kDamageShot, .m_nHitNode = 1}.Send(player.m_hObject,
                                                                                             other.m_hObject);
    EXPECT_FALSE(other.m_bAlive) << "not after a hit in the head";

    constexpr int kHarmless = 2;  // his table makes him proof against it
    AIServerObject_Wave& third = AddSoldier(0, {}, &squad);
    DamageStruct{.m_fDamageAmount = 500, .m_tWeaponType = kHarmless, .m_eDamageType = kDamageShot}.Send(
        player.m_hObject, third.m_hObject);
    EXPECT_EQ(third.m_nHealth, 99);
    // The same weapon that has just cost him 1 health kills him when he is its source, and the
    // last stand does not step in either.
    third.Kill(0, &third, kDamageExplosion, kHarmless);
    EXPECT_FALSE(third.m_bAlive) << "nothing saves him from himself";
}

TEST_F(Soldiers, TellOfTheirDeath) {
    Start();
    CPlayerObj& player = AddEnemy(0, 1);
    // Must follow AddEnemy, so that the registry knows the player whose kill is counted.
    RebuildReplicationRegistry(0);
    ListeningSquad& squad = AddSquad({});
    AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
    squad.heard.clear();
    squad.about.clear();
    // Killing a soldier raises the score and the wave kills but must leave this streak at 2.
    player.m_nKillStreak = 2;  // of other players
    const int index = soldier.GetAIIndex();
    DamageStruct{.m_fDamageAmount = 100, .m_tWeaponType = 1, .m_eDamageType = kDamageShot}.Send(player.m_hObject,
                                                                                                soldier.m_hObject);
    EXPECT_FALSE(soldier.m_bAlive);
    EXPECT_EQ(squad.heard, std::vector<int>{kSquadNoticeMemberDead});
    EXPECT_EQ(squad.about, std::vector<HOBJECT>{soldier.m_hObject});
    const auto deaths = Heard<GAMEPROTO_SC_WAVE_AI_DIE>(player, MSG_SC_WAVE_AI_DIE);
    ASSERT_EQ(deaths.size(), 1u);
    EXPECT_EQ(deaths[0].m_nAIIndex, index);
    EXPECT_EQ(deaths[0].m_nKiller, 0);
    EXPECT_EQ(deaths[0].m_nWeaponId, 1);
    EXPECT_EQ(player.m_WaveStats.m_nDmgToNPC, 100u);
    EXPECT_EQ(player.m_WaveStats.m_nDmgToPlayer, 0u);
    EXPECT_EQ(player.m_nWaveKills, 1);
    EXPECT_EQ(player.m_tScore[kScoreKills], 1);
    EXPECT_EQ(player.m_nKillStreak, 2);
    // He is already dead, so another hit must not announce his death again.
    Hit(player, soldier, 10);
    EXPECT_EQ(CountHeard(player, MSG_SC_WAVE_AI_DIE), 1u);
}

TEST_F(Soldiers, DieWhenNobodyNeedsThem) {
    Start();
    ListeningSquad& squad = AddSquad({});
    enum Reason { kNone, kNoSquad, kTooOld, kFarAway };
    // One reason at a time. The first pass has none and shows that the setup itself kills nobody.
    for (const Reason reason : {kNone, kNoSquad, kTooOld, kFarAway}) {
        AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
        if (reason == kNoSquad) soldier.ClearSquad();
        if (reason == kFarAway) g_pServer->SetPosition(squad.m_hObject, {50200, 0, 0});
        // One millisecond more than ten minutes. The soldier of the next pass is created after
        // this jump, so his age starts anew.
        if (reason == kTooOld) engine.SetMilliseconds(engine.clock.Milliseconds() + 600001);
        Run(1.2f);
        g_pAIServerObjectManager->ForEachWaveAIObject();
        EXPECT_EQ(soldier.m_bAlive, reason == kNone) << reason;
        // Brings the squad back, or the next soldier would be too far from it as well.
        g_pServer->SetPosition(squad.m_hObject, {});
    }
}

TEST_F(Soldiers, DieWhereNobodyGetsOut) {
    Start();
    // The plain that Start loaded has to go first, or its free ground would still be there.
    g_pNavMeshManager->ReleaseAll();
    LoadNavigation(*g_pNavMeshManager,
                   "box -3000 -50 -3000  3000 0 3000\n"
                   "Door\n    Pos 1000 200 0\n    Dims 200 200 200\n    IndexForAINavigator 7\n");
    const CPlayerObj& player = AddPlayer(0, 1);
    ListeningSquad& squad = AddSquad({0, 0, -600});
    // He stands in the middle of the door's area, while his squad waits outside it.
    AIServerObject_Wave& soldier = AddSoldier(0, {1000, 0, 0}, &squad);
    Attack(soldier, kWaveStateNormalMove, kTargetOther, {});
    Run(0.5f);
    EXPECT_FALSE(soldier.m_bAlive) << "within his own step";
    EXPECT_EQ(CountHeard(player, MSG_SC_WAVE_AI_DIE), 1u);
    EXPECT_EQ(squad.heard, std::vector<int>{kSquadNoticeMemberDead});
    // He dies in the middle of his own update. The state that was running then must not go on and
    // choose another one for him.
    EXPECT_EQ(soldier.GetStateKind(), kAIStateIdle) << "that state has no say any more";
}

TEST_F(Soldiers, HoldOneAttackPointEach) {
    Start(
        "AIAttackPoint\n    Pos 900 100 0\n    Team TEAM_INDEX_GLOBAL_RISK\n"
        "AIAttackPoint\n    Pos 1000 100 0\n    AttackSide Right\n"
        "AIAttackPoint\n    Pos 1100 100 0\n    AttackSide Stand\n    Team TEAM_INDEX_NONE\n");
    CPlayerObj& player = AddPlayer(0, 1);
    ListeningSquad& squad = AddSquad({});
    // The point at 1000 is the nearest, and the other two are equally far to either side.
    const LTVector near{1000, 0, 0};
    AIServerObject_Wave &first = AddSoldier(0, {}, &squad), &second = AddSoldier(0, {}, &squad),
                        &third = AddSoldier(0, {}, &squad);
    ASSERT_TRUE(first.CheckCoverPoint(near));
    EXPECT_EQ(first.GetAttackPoint()->GetAttackSide(), AIAttackPoint::kRight) << "the first one of its team";
    ASSERT_TRUE(second.CheckCoverPoint(near));
    EXPECT_EQ(second.GetAttackPoint()->GetAttackSide(), AIAttackPoint::kStand) << "that serves both teams";
    // The point at 900 is still free, but it belongs to the other team.
    EXPECT_FALSE(third.CheckCoverPoint(near));
    // His death gives his point back, and the third soldier can take it.
    Hit(player, first, 1000);
    EXPECT_TRUE(third.CheckCoverPoint(near));
    Order(second, kSquadOrderJoin, squad.m_hObject, 0);
    // The join order frees the point only when he acts on it, so a few frames have to pass.
    Run(0.3f);
    EXPECT_EQ(second.GetAttackPoint(), nullptr) << "he leaves the fight";
}

TEST_F(Soldiers, TakeCoverAndFireFromThere) {
    Start("AIAttackPoint\n    Pos 600 100 0\n");
    const CPlayerObj& player = AddPlayer(0, 1);
    ListeningSquad& squad = AddSquad({});
    AIServerObject_Wave& soldier = AddSoldier(0, {}, &squad);
    const AIServerObject_Wave& enemy = AddSoldier(1, {2000, 0, 0}, &AddSquad({}));
    // His place in the formation is at x 700, near the attack point at 600. That he ends up within
    // 45 of 600 shows that he chose the cover over his place.
    squad.m_vecFormationSlots = {{700, 0, 0}};
    squad.m_hTarget = enemy.m_hObject;
    squad.m_nTargetType = kTargetMonster;
    Attack(soldier, kWaveStateSmartMove, kTargetMonster, enemy.m_hObject);
    ForgetMessages();
    Run(6);
    EXPECT_EQ(soldier.GetStateKind(), kWaveStateCoverAttack);
    EXPECT_NEAR(soldier.GetPosition().x, 600, 45);
    EXPECT_GT(CountHeard(player, MSG_SC_WAVE_AI_FIRE), 0u);

    // Forces him out of his cover attack. The messages are cleared afterwards, so the shots
    // counted below are new ones and he has found back into the fight without an order.
    soldier.m_pController->ChangeState(kWaveStateStun);
    Run(0.5f);
    ForgetMessages();
    Run(4);
    EXPECT_GT(CountHeard(player, MSG_SC_WAVE_AI_FIRE), 0u) << "a grenade has driven him out of his cover";

    // Without a place he stays where he is.
    squad.m_vecFormationSlots.clear();
    Attack(soldier, kWaveStateSmartMove, kTargetMonster, enemy.m_hObject);
    Run(0.3f);
    EXPECT_EQ(soldier.GetStateKind(), kWaveStateSittingFiring);
}

}  // namespace
