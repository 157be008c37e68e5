/*
 * Runs small scripts against the native classes they can use, and checks both what arrives in the
 * C++ objects and what scripts read back. With() hands an object to a script function for one call
 * and turns each logged line into a failure, since script errors show up in the log. Text()
 * evaluates an expression through a global variable. The tests go from vectors and single members
 * to lists and monsters, and end with misuse, which must be refused with a log entry.
 */
#include "ai/scripted/weapon.h"
#include "character/damage.h"
#include "modes/defence/server_object.h"
#include "modes/tower_canyon/server_object.h"
#include "modes/tower_canyon/weapon.h"
#include "modes/wave/replication.h"
#include "script/ai_mode_records.h"
#include "script/script_host.h"
#include "tests/server/server_fixture.h"

namespace {

struct ScriptClasses : ServerFixture {
    void SetUp() override {
        ASSERT_EQ(engine.Start(0), StartResult::Ok);
        // Lines logged during the start would otherwise count as failures in With().
        log.clear();
    }

    /// Runs the script with the object as "o".
    template <class T>
    void With(T& object, const std::string& script) {
        // The script becomes the body of a function, so its locals end with the call, while names
        // made with "<-" stay and can be read by Text() afterwards.
        ASSERT_TRUE(RunScriptString("function Test(o) { " + script + " }")) << script;
        CallScriptFunction("Test", object);
        for (const std::string& line : log) ADD_FAILURE() << line;
    }
    std::string Text(const std::string& expression) const {
        std::string value;
        // The value is stored in a global because running a script reports only success. If it
        // fails, the text returned is empty.
        EXPECT_TRUE(RunScriptString("::answer <- " + expression));
        GetScriptString("answer", value);
        return value;
    }
};

TEST_F(ScriptClasses, VectorsCanBeCalculatedWith) {
    RunScriptString(
        "function V(x, y, z) { local v = LTVector(); v.x = x; v.y = y; v.z = z; return v }"
        "function Show(v) { return format(\"%g %g %g\", v.x, v.y, v.z) }");
    EXPECT_EQ(Text("Show(V(1, 2, 3) + V(1, 1, 1))"), "2 3 4");
    // The sign is the opposite of the usual right-handed product, where x cross y gives +z.
    EXPECT_EQ(Text("Show(V(1, 0, 0).cross(V(0, 1, 0)))"), "0 0 -1");
    EXPECT_EQ(Text("V(1, 2, 3).dot(V(4, 5, 6))"), "32");
    // The vector is changed in place, so the clone shows whether it is a real copy. A zero vector
    // has no direction and must stay zero.
    RunScriptString("v <- V(3, 0, 4); copy <- clone v; v.normaize(); zero <- V(0, 0, 0); zero.normaize()");
    // The three texts follow each other without a gap: "0.6 0 0.8", "3 0 4" and "0 0 0".
    EXPECT_EQ(Text("Show(v) + Show(copy) + Show(zero)"), "0.6 0 0.83 0 40 0 0");
}

TEST_F(ScriptClasses, MembersTakeWhatFitsThem) {
    DamageStruct hit;
    With(hit,
         "o.m_fDamageAmount = 7; o.m_tWeaponType = 40000; o.m_eDamageType = 2.9; o.m_bKnifeAttack = \"x\";"
         "weapon <- o.m_tWeaponType");
    EXPECT_EQ(std::tuple(hit.m_fDamageAmount, hit.m_tWeaponType, hit.m_eDamageType, hit.m_bKnifeAttack),
              std::tuple(7.0f, 40000, 2, true));
    // The member holds 40000, but scripts read it as a signed 16-bit number: 40000 - 65536 =
    // -25536.
    EXPECT_EQ(Text("weapon"), "-25536");
    // These four count as false. Other values, like the text "x" above, count as true.
    for (const char* none : {"0", "0.0", "false", "null"}) {
        hit.m_bKnifeAttack = true;
        With(hit, std::string("o.m_bKnifeAttack = ") + none);
        EXPECT_FALSE(hit.m_bKnifeAttack) << none;
    }

    PlayerReplicationInfo player;
    With(player, "o.m_TechCardType = 70000; o.m_Health = o.m_Level + 41");
    // Kept in 16 bits: 70000 - 65536 = 4464.
    EXPECT_EQ(player.m_TechCardType, 4464);
    // A new player has level 1, so 1 + 41 = 42.
    EXPECT_EQ(player.m_Health, 42);

    stNameData name;
    With(name, "o.strName = 12; o.nCount = true");
    EXPECT_EQ(name.strName, "12");
    EXPECT_EQ(name.nCount, 1);
}

TEST_F(ScriptClasses, ListsAreFilledWithCopies) {
    RespawnDataScriptArray rows;
    // The same row goes in twice with a change in between. The first entry must keep round 3,
    // which shows that push_back copies the row, and the copy must include the list inside it.
    With(rows,
         "local row = RespawnData(); row.m_Round = 3; local ai = RespawnAIDataEx(); ai.m_AIName = \"Crawler\";"
         "ai.m_AICount = 2; row.push_back(ai); o.push_back(row); row.m_Round = 4; o.push_back(row)");
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].m_Round, 3);
    EXPECT_EQ(rows[1].m_Round, 4);
    ASSERT_EQ(rows[1].m_AIList.size(), 1u);
    EXPECT_EQ(rows[1].m_AIList[0].m_AIName, "Crawler");

    RespawnTeamindexScriptArray teams;
    With(teams, "o.push_back(2, \"Crawler\"); o.push_back(3, \"Crawler\")");
    // The name is the key, so the second call replaces team 2 with 3 instead of adding an entry.
    EXPECT_EQ(teams.m_Teams, (std::map<std::string, int>{{"Crawler", 3}}));

    AI3FatalCantonStartPointScriptArray points;
    // The first argument is the key: the second push to 5 replaces the point stored there.
    With(points, "local p = AI3StartPointInfo(); p.m_nStandIndex = 1; o.push(5, p); p.m_nStandIndex = 2; o.push(5, p)");
    ASSERT_EQ(points.size(), 1u);
    EXPECT_EQ(points[5].m_nStandIndex, 2);
}

TEST_F(ScriptClasses, MonstersAndTheirWeaponsAreTuned) {
    AI3ServerObject monster;
    With(monster,
         "o.Speed = 3; o.RandomSerchInterval = 0; o.HP = 900; o.NaviType = 1; o.StuckLifeTime = 2.5;"
         "o.SetAgroType(AgroType.LEAST_HP, 2, true); o.AddWeapon(\"AI3Weapon\", \"Claw\")");
    EXPECT_EQ(std::tuple(monster.m_fMoveSpeed, monster.m_bRandomSearchInterval, monster.m_nHP, monster.m_nSearchFlag,
                         monster.m_fStuckLifeTime),
              std::tuple(3, false, 900, 1, 2.5f));

    AI3Weapon weapon;
    // Setting an index past the end makes the list longer and fills the gap with zeros. A negative
    // or huge index must be ignored, or the list would grow to billions of entries.
    With(weapon,
         "o.SetFireRange(2, 15.0); o.SetFireType(0, WeaponType.CUSTOM_FIRE); o.SetFireAttackDelay(-1, 9);"
         "o.SetFireAttackDelay(2000000000, 9); o.SetFireAttackDelay(1, 0.5)");
    // Scripts give the range in units a hundred times larger: 15.0 becomes 1500.
    EXPECT_EQ(weapon.m_FireRange, (std::vector<float>{0, 0, 1500}));
    EXPECT_EQ(weapon.m_FireType[0], 2);
    EXPECT_EQ(weapon.m_FireAttackDelay, (std::vector<float>{0, 0.5f}));
    // Reading outside the list gives 0 and doesn't make it longer.
    EXPECT_EQ(weapon.GetFireAttackDelay(7), 0);
    EXPECT_EQ(weapon.GetFireAttackDelay(-1), 0);
}

TEST_F(ScriptClasses, EveryClassCanBeMadeByScripts) {
    constexpr const char* kClasses[] = {"LTVector",
                                        "PlayerReplicationInfo",
                                        "DamageStruct",
                                        "AIServerObjectEx",
                                        "AIWeaponEx",
                                        "AI3Weapon",
                                        "AI2Object",
                                        "WindArray",
                                        "AI2RespawnData",
                                        "AI2ControlNameData",
                                        "AI2ControlData",
                                        "AI2EventRespawnData",
                                        "AI2ControlDataArray",
                                        "AI2BonusRespawnData",
                                        "AI2BonusRespawnDataArray",
                                        "RespawnAIData",
                                        "RespawnAIDataEx",
                                        "RespawnData",
                                        "RespawnDataArray",
                                        "TeamindexArray",
                                        "AI2BattleShip_SearchLightData",
                                        "AI2BattleShip_SearchLightDataContainer",
                                        "AI2BattleShip_SearchLightData_AI",
                                        "AI2BattleShip_SearchLightDataContainer_AI",
                                        "AI2BattleShip_SearchLightData_DefenceCore",
                                        "AI2BattleShip_SearchLightDataContainer_DefenceCore",
                                        "AI3RespawnData",
                                        "AI3RespawnDataArry",
                                        "AI3ServerObject",
                                        "AI3RiveRarivDZData",
                                        "AI3DamageZoneDataArry",
                                        "AI3StartPointArry",
                                        "AI3StartPointInfo",
                                        "ScriptLoader",
                                        "AiMissionInfo",
                                        "AiMissionInfoArray",
                                        "AI3JumpStandArry",
                                        "AI3JumpStandInfo"};
    // Each object replaces the one before in "kept", so the objects are also released again along
    // the way.
    for (const char* name : kClasses) EXPECT_TRUE(RunScriptString(std::string("kept <- ") + name + "()")) << name;
}

TEST_F(ScriptClasses, MisuseIsAnErrorOfTheScript) {
    RespawnDataScriptArray rows;
    // Keep() holds on to its argument after the call has ended. Odd has a constructor that doesn't
    // call the one of LTVector, so the native part is never made.
    RunScriptString("function Keep(o) { kept <- o } class Odd extends LTVector { constructor() {} }");
    // From here on "kept" refers to a list that was lent for one call, and using it must fail
    // rather than reach the C++ object.
    CallScriptFunction("Keep", rows);
    for (const char* misuse : {
             "kept.push_back(RespawnData())",             // the list of a call that is over
             "RespawnDataArray().push_back(LTVector())",  // another class
             "RespawnDataArray().push_back(5)",           // no object at all
             "RespawnDataArray().push_back()",            // nothing
             "LTVector().x = \"far\"",                    // no number
             "LTVector().w = 1",                          // no such member
             "Odd().x = 1",                               // made without its native part
             "LTVector.dot.call(7, LTVector())",
             "clone AI2Object()",
         }) {
        // Cleared each time, so that every misuse has to log an error of its own.
        log.clear();
        EXPECT_FALSE(RunScriptString(misuse)) << misuse;
        EXPECT_FALSE(log.empty()) << misuse;
    }
    // A constructor called like a function leaves alone what isn't a new object.
    EXPECT_TRUE(RunScriptString(
        "foreach (other in [LTVector, LTVector(), RespawnData(), {}, 5]) LTVector.constructor.call(other)"));
    // A type that scripts were never told about. Passing it must log one line.
    struct Unknown {
    } unknown;
    log.clear();
    CallScriptFunction("Keep", unknown);
    EXPECT_EQ(log.size(), 1u);
}

}  // namespace
