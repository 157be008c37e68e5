// Every kind of skill in the sample, broken off in the middle in every way. Nothing of it may stay.
#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/parked_monsters.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_manager.h"
#include "ai/states/controller.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/parts.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "protocol/monster_notices.h"
#include "rules/ai_levels.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "tests/match/match_player.h"
#include "tests/support/allocations.h"

#include <cmath>
#include <fstream>
#include <regex>
#include <set>

namespace {

// Runs every skill that the skill sets name on one monster and checks that breaking it off, absurd
// numbers or many steps leave nothing behind. Begin sets up a match that doesn't end by itself,
// and Start brings monster and victim into a state in which the skill can begin. Use waits until
// it is under way, BreakOff ends it, and TakeOthers removes the other monsters before the next
// turn. Monsters and victims come and go, so the tests look them up again after each wait instead
// of keeping pointers.
constexpr int kFirstSet = 101, kKinds = 64, kHealth = 100000, kFirstHeldItem = 900;

// The monster dies, it gets another skill set, the client asks for the end, or the victim leaves
// the match.
enum class Way { Death, OtherSkills, Message, VictimLeaves };

struct BrokenOffSkills : MatchPlayer {
    /// One ogre after the other, without skills of his own, and those whom he may throw.
    void Begin() {
        // The first row brings the ogre again after 0.1, the others need 3, so a new one is soon
        // there when a skill has ended with his death.
        engine.SetTable(
            kAIControlTable,
            host::ParseHostTable("control_key:i map:i round:i control_type:i object_type_id:i count:i time_mode:i "
                                 "time_value:i spawn_param:i respawn_interval:f stat_id:i ai_table_index:i weapon_id:i "
                                 "linked_ai_index:i burrow_key:i start_state:i destination_key:i\n"
                                 "1 11 1 0  3 9999 2 0       1 0.1  1 101 3 -1 -1 2 -1\n"
                                 "2 11 1 0 11 9999 0 1000000 1 3    1 101 1 -1 -1 2 -1\n"
                                 "3 11 1 0 12 9999 0 1000000 1 3    1 101 2 -1 -1 2 -1\n"
                                 "4 11 1 2  1 9999 2 0       1 3    1 101 1 -1 -1 2 -1\n",
                                 "25"));
        // A quota of 9999 and a limit of 999999 keep the level from ending during the many turns.
        engine.SetTable(kAILevelTable,
                        host::ParseHostTable("map:i stage:i level:i kill_quota:i base_life:i time_limit:i "
                                             "start_point_0..4:i burrow_chance:i ammo_rate:f\n"
                                             "11 0 1 9999 9 999999 0 1 2 3 4 101 1\n",
                                             "27"));
        Describe("monsters");
        // Leaves the two lowest slots, so somebody is still in the match while Player(0) is away.
        auto& users = description.room.users;
        while (users.size() > 2) users.erase(std::prev(users.end()));
        StartServer(description.room.gameType);
        OrderDescribed();
        Run(10);
    }
    // Takes only a living, spawned monster with owner index 1. TakeOthers goes by the same index
    // and spares it.
    static AIServerObject* FindMonster() {
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (auto* const one = dynamic_cast<AIServerObject*>(object);
                one && one->m_bAlive && one->m_bSpawned && one->m_nOwnerIndex == 1)
                return one;
        return nullptr;
    }
    CPlayerObj* Victim() const { return dynamic_cast<CPlayerObj*>(GetCharacterInSlot(Player(0).Slot())); }
    bool IsVictimAlive() const { return Player(0).IsAlive() && Victim() && Victim()->m_bAlive; }

    // Health is set after each frame, so wounds don't add up, though a heavy enough blow within
    // one frame still kills. With kFrame as the time, exactly one frame runs.
    void RunUnhurt(float seconds) {
        for (; seconds > 0; seconds -= kFrame) {
            RunFrame();
            for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
                if (CCharacter* const player = GetCharacterInSlot(slot); player && player->m_bAlive)
                    player->m_nHealth = 10000;
            if (AIServerObject* const monster = FindMonster()) monster->m_nHealth = kHealth;
        }
    }
    /// The first free ones: always the same, unless a skill has kept some.
    std::vector<const TimeController*> GetFreeTimers() const {
        // Takes eight before it gives any back, so that they are eight different ones. The
        // pointers are only compared afterwards: one that a skill has kept can't be among them,
        // and another stands in its place.
        std::vector<TimeController*> taken;
        for (int i = 0; i < 8; ++i) taken.push_back(timers->CreateController());
        for (TimeController* const timer : taken) timers->Remove(timer);
        return {taken.begin(), taken.end()};
    }

    // State, target and place are settled before the skill set is given, and one frame passes
    // before the skill is used. The skill is answered whether or not it has begun; it belongs to
    // the monster's list, so it must not be used once the set is changed.
    Skill* Start(AIServerObject& monster, int set, std::uint32_t type) {
        const bool isFlying =
            IsOneOf(static_cast<int>(type), kSkillGrab, kSkillSpinAttackTwohand, kSkillSpinAttackOnehand);
        monster.m_eBehaviorState = isFlying ? kAIStateRandomNode : kAIStateMove;
        monster.m_pController->ChangeState(monster.m_eBehaviorState);
        monster.m_nPhaseValue = 1;
        // RunUnhurt holds the health at 100000, so the monster stays at half of its 200000.
        monster.m_AIData.nMaxHealth = 2 * kHealth;
        monster.m_vKindTarget = monster.GetPosition() + LTVector{0, 200, 0};
        // This skill is about parts of the body, so they have to exist before it begins.
        if (type == kSkillPassiveWeakness) EXPECT_TRUE(CParts::CreateParts(monster.m_hObject, 1));
        // 150 units beside the monster, close enough to be a target; Use moves him closer for a
        // grab.
        g_pServer->SetPosition(Victim()->m_hObject, monster.GetPosition() + LTVector{150, 0, 0});
        monster.SetTarget(kAITargetCharacter, Victim()->m_hObject);
        monster.SetSkillSet(set);
        RunUnhurt(kFrame);
        Skill* const skill = monster.m_pSkillList->GetSkill(type);
        monster.UseSkill(skill);
        return skill;
    }
    /// Answers whether it runs.
    bool Use(AIServerObject& monster, int set, std::uint32_t type) {
        const Skill* const skill = Start(monster, set, type);
        RunUnhurt(0.3f);  // the shortest wind-up takes 0.4 s
        if (type == kSkillPassiveWeakness) BreakParts();
        // A grab needs somebody to catch. The victim is put where the monster is in every frame
        // until he is carried, for 600 frames at the most.
        for (int frame = 0; frame < 600 && type == kSkillGrab && !Victim()->m_bCarriedByGrab; ++frame) {
            g_pServer->SetPosition(Victim()->m_hObject, monster.GetPosition());
            RunUnhurt(kFrame);
        }
        // Holds both ways: a grab must have caught him by now, and no other skill may carry him.
        EXPECT_EQ(Victim()->m_bCarriedByGrab, type == kSkillGrab);
        // Read before BreakOff changes the skill set, while the pointer from Start still holds.
        return skill->m_bActive;
    }
    void BreakParts() const {
        // The sphere is wide enough for the whole map, so parts are found wherever the monster has
        // gone.
        for (const HOBJECT object : g_pServer->ObjectsInSphere({}, 1e6f, kFindAnything))
            if (CParts::FindPart(object))
                DamageStruct{.m_fDamageAmount = 5000, .m_eDamageType = kDamageShot}.Send(Victim()->m_hObject, object,
                                                                                         true);
    }
    // Each way ends the skill from another side. After VictimLeaves the caller has to let
    // Player(0) enter again, since Victim and IsVictimAlive go by his slot.
    void BreakOff(AIServerObject& monster, std::uint32_t type, Way way) {
        GAMEPROTO_SC_ENDSKILL_REQ request;
        request.m_nSkill = static_cast<std::int16_t>(type);
        request.m_nAIIndex = monster.GetAIIndex();
        switch (way) {
            case Way::Death: monster.Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit); break;
            case Way::OtherSkills: monster.SetSkillSet(-1); break;
            case Way::Message: Player(0).Say(MSG_CS_END_SKILL, request); break;
            case Way::VictimLeaves: Player(0).Leave(); break;
        }
    }
    /// Those whom it has thrown. Answers how many still wait for that.
    static int TakeOthers() {
        int parked = 0;
        // Goes by indices and looks each one up again, so a monster that has gone in the meantime
        // gives null and is skipped.
        for (const int index : g_pAIServerObjectManager->GetAIIndices()) {
            auto* const one = dynamic_cast<AIServerObject*>(g_pAIServerObjectManager->GetAIObject(index));
            if (!one || !one->m_bAlive || one->m_nOwnerIndex == 1) continue;
            // Has to be asked before the monster is deleted. Parked ones are removed as well, so
            // one failure doesn't spill over into the next skill.
            parked += IsParked(*one);
            g_pAIServerObjectManager->DeleteAIObject(*one);
        }
        return parked;
    }

    // Set by LeaveNothing before its first call of GetFreeTimers, which relies on it.
    TimeControllerManager* timers = nullptr;
};

TEST_F(BrokenOffSkills, LeaveNothing) {
    Begin();
    ASSERT_TRUE(FindMonster());
    // The timers are reached only through a skill, so the first set is put on for a moment. It has
    // to contain kSkillDash.
    FindMonster()->SetSkillSet(kFirstSet);
    timers = FindMonster()->m_pSkillList->GetSkill(kSkillDash)->m_pTimers;
    FindMonster()->SetSkillSet(-1);
    RunFrame();
    // Taken while no skill of the monster runs; every later turn has to find the same eight.
    const auto freeTimers = GetFreeTimers();

    std::map<std::uint32_t, int> used;
    const HostTable& sets = *g_pServer->GetHostTable(kSkillSetTable);
    // Sets are numbered without gaps from kFirstSet on; the first missing id ends the loop.
    for (int set = kFirstSet; sets.FindRowById(set); ++set)
        for (int place = 0; place < 4; ++place) {
            // The columns 5 to 8 hold the ids of up to four skills, and 0 marks a free place.
            const int skillId = sets.FindRowById(set).Int(5 + place);
            if (skillId == 0) continue;
            // Ids are the type plus 100, so 107 is type 7.
            const auto type = static_cast<std::uint32_t>(skillId - 100);
            for (const Way way : {Way::Death, Way::OtherSkills, Way::Message, Way::VictimLeaves}) {
                SCOPED_TRACE(testing::Message() << "type " << type << ", way " << static_cast<int>(way));
                for (int frame = 0; frame < 1800 && !(FindMonster() && IsVictimAlive()); ++frame) RunFrame();
                ASSERT_TRUE(FindMonster() && IsVictimAlive());
                // Death may delete the monster, so only its index is kept, and find answers null
                // for one that is gone or dead.
                const int index = FindMonster()->GetAIIndex();
                // Adds 0 when the skill doesn't run, but the entry exists from then on. So the
                // size of the map tells which types were tried, and the number how often they ran.
                used[type] += Use(*FindMonster(), set, type);
                BreakOff(*FindMonster(), type, way);
                RunUnhurt(1);
                // He comes back before the checks, so that what is left on him or on his weapons
                // shows too.
                if (way == Way::VictimLeaves) ASSERT_TRUE(Player(0).Enter());
                const auto find = [&] {
                    auto* const one = dynamic_cast<AIServerObject*>(g_pAIServerObjectManager->GetAIObject(index));
                    return one && one->m_bAlive ? one : nullptr;
                };
                if (find()) find()->SetSkillSet(-1);  // some skills go on without the victim
                RunUnhurt(find() ? 2 : 5);            // as long as a corpse lies
                // After Way::Death there is nobody to look at, and only the victim, the others and
                // the timers are checked.
                if (const AIServerObject* const monster = find()) {
                    EXPECT_FALSE(monster->m_pCurrentSkill || monster->m_bSkillLock);
                    EXPECT_TRUE(monster->m_bCanEngage);
                    // These two are left out of the check of the speed; all others must have given
                    // it back.
                    if (type != kSkillDash && type != kSkillAssassinFury) EXPECT_EQ(monster->m_fMoveSpeedRate, 1);
                }
                if (const CPlayerObj* const victim = Victim()) {
                    EXPECT_FALSE(victim->m_bCarriedByGrab || victim->m_bHeldByTornado || victim->m_bModeWeapon);
                    // Ids from 900 on are things that a skill puts into his hands, so a lower one
                    // means that he has a weapon of his own again.
                    EXPECT_TRUE(victim->m_pWeapon && victim->m_pWeapon->m_nWeaponId < kFirstHeldItem);
                }
                EXPECT_EQ(TakeOthers(), 0) << "are parked";
                EXPECT_EQ(GetFreeTimers(), freeTimers);
            }
        }
    EXPECT_EQ(used.size(), std::size_t{kKinds});
    // Four ways make 4, so a type that stands in two sets and runs each time would fail here with
    // 8.
    for (const auto& [type, times] : used)
        if (type != kSkillLowerLaser) EXPECT_EQ(times, 4) << type;
}

/// The sample's skills, with the same number everywhere.
HostTable MakeSkills(float number) {
    // Ids, types and animation names stay in their columns, so a table that was made here can
    // serve as the sample for the next number.
    const HostTable& sample = *g_pServer->GetHostTable(kSkillTable);
    HostTable skills({"id", "type", "duration", "cool_down", "p_1", "p_2", "p_3", "p_4", "p_5", "p_6", "animation_1",
                      "animation_2", "animation_3", "animation_4", "usable_in_action", "extra"});
    // A plain cast of 1e30 or NaN to an integer is undefined in C++, so the whole-number columns
    // get what TruncateToInt32 makes of it.
    const std::int32_t whole = TruncateToInt32(number);
    for (int i = 0; i < sample.GetRowCount(); ++i) {
        const HostRow row = sample.GetRowAt(i);
        skills.AddRow({row.Int(0), row.Int(1), whole, whole, number, number, number, number, number, number,
                       row.Text(10), row.Text(11), row.Text(12), row.Text(13), 0, 0});
    }
    return skills;
}

void SetScriptValues(const std::string& number) {
    for (const char* const name : {"AI", "AIBossArena", "AIBossArena_BigBear"}) {
        const std::string text = ReadFile(std::string("sample/scripts/Script/") + name + ".nut");
        // Finds names with these beginnings at the start of a line. With the number 0, a line such
        // as AI_X <- 5 is followed by running AI_X <- 0; which replaces the value in the running
        // scripts.
        const std::regex value("\\n((AI_|Arena_)\\w+) *<-");
        for (std::sregex_iterator found(text.begin(), text.end(), value), end; found != end; ++found)
            EXPECT_TRUE(RunScriptString((*found)[1].str() + " <- " + number + ";"));
    }
}

TEST_F(BrokenOffSkills, GoByWhateverNumbersTheyHave) {
    Begin();
    // The number goes into the table and the text into the scripts. NaN can't be written there, so
    // a string stands where a number is expected.
    for (const auto& [number, text] : {std::pair(0.0f, "0"), {-1e30f, "-1e30"}, {1e30f, "1e30"}, {NAN, "\"much\""}}) {
        engine.SetTable(kSkillTable, MakeSkills(number));
        SetScriptValues(text);
        const HostTable& sets = *g_pServer->GetHostTable(kSkillSetTable);
        for (int set = kFirstSet; sets.FindRowById(set); ++set)
            for (int place = 0; place < 4; ++place) {
                // A free place has 0, which gives -100 and is skipped.
                const int type = sets.FindRowById(set).Int(5 + place) - 100;
                if (type < 0) continue;
                SCOPED_TRACE(testing::Message() << "type " << type << ", " << text);
                for (int frame = 0; frame < 1800 && !(FindMonster() && IsVictimAlive()); ++frame) RunFrame();
                ASSERT_TRUE(FindMonster() && IsVictimAlive());
                AIServerObject& monster = *FindMonster();
                const int index = monster.GetAIIndex();
                // The result is ignored, since with such numbers a skill needn't begin; it only
                // has to do no harm.
                Start(monster, set, static_cast<std::uint32_t>(type));
                RunUnhurt(2);
                // The monster may be gone by now. Its address is compared with what the index
                // gives before anything of it is touched.
                if (g_pAIServerObjectManager->GetAIObject(index) == &monster) monster.SetSkillSet(-1);
                EXPECT_EQ(TakeOthers(), 0);
            }
    }
    std::set<std::string> faults;
    // Inserting a line a second time fails, so each wrong value may be told only once, however
    // many skills read it.
    for (const std::string& line : log)
        if (line.find(" is no number in the scripts") != line.npos) EXPECT_TRUE(faults.insert(line).second) << line;
    EXPECT_GT(faults.size(), 40u);
}

TEST_F(BrokenOffSkills, TakeNoMemoryWithTheirSteps) {
    Begin();
    const HostTable& sets = *g_pServer->GetHostTable(kSkillSetTable);
    for (const bool isMeasured : {false, true})  // the first time, pools grow
        for (int set = kFirstSet; sets.FindRowById(set); ++set)
            for (int place = 0; place < 4; ++place) {
                const int type = sets.FindRowById(set).Int(5 + place) - 100;
                if (type < 0) continue;
                for (int frame = 0; frame < 1800 && !(FindMonster() && IsVictimAlive()); ++frame) RunFrame();
                ASSERT_TRUE(FindMonster() && IsVictimAlive());
                AIServerObject& monster = *FindMonster();
                const int index = monster.GetAIIndex();
                Start(monster, set, static_cast<std::uint32_t>(type));
                int taken = 0;
                for (int frame = 0; frame < 180; ++frame) {
                    RunUnhurt(kFrame);
                    // What the test itself would keep of sent messages must not count as memory of
                    // the skills.
                    engine.sent.isOn = false;
                    // Over 180 frames this adds 9 seconds to the time that the frames take.
                    engine.clock.milliseconds += 50;  // much of what is due comes now
                    taken += CountAllocations([&] {
                        g_pSkillManager->Update();
                        // The update may have removed the monster, so it is looked up again before
                        // its list is used.
                        if (g_pAIServerObjectManager->GetAIObject(index) == &monster && monster.m_pSkillList)
                            monster.m_pSkillList->ChooseSkill();
                    });
                    engine.sent.isOn = true;
                }
                // Its volley parks eight new monsters: each begins a life, with a place among them all and lists of its
                // own. Whom a grab catches is lent a new weapon, which begins a group of linked ones.
                const int allowed = type == kSkillCatapult ? 8 * 16 : type == kSkillGrab ? 2 : 0;
                if (isMeasured) EXPECT_LE(taken, allowed) << "type " << type;
                if (g_pAIServerObjectManager->GetAIObject(index) == &monster) monster.SetSkillSet(-1);
                // Thrown monsters are removed each time, so the next skill is measured without
                // them.
                TakeOthers();
            }
}

}  // namespace
