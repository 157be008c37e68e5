// A monster with the skills that a test writes, and a player whom it hunts, on a wide floor:
//
//     TEST_F(MonsterSkills, …) {
//         Start("1 1 2000 5000 1.5");  // skill 1: type, duration, cool-down, its values
//         ASSERT_TRUE(monster->UseSkillById(kSkillSpeed));
//         Run(1);
#pragma once

#include "ai/skills/ai_destruct_skill.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_manager.h"
#include "data/host_tables.h"
#include "host/module_link.h"
#include "protocol/skills.h"
#include "tests/ai/monsters_fixture.h"

class SkillsFixture : public MonstersFixture {
protected:
    using MonstersFixture::MonstersFixture;

    static constexpr const char* kSkillColumns =
        "id:i type:i duration:i cool_down:i p_1..6:f animation_1..4:t usable_in_action:i extra:i\n";
    static constexpr const char* kSetColumns =
        "id:i rate_0..3:f skill_0..3:i condition_0..3:i threshold_0..19:f chance_0..19:f\n";

    /// Third weapon of a fixture that needs one with a high number: there may be no gaps below it.
    static std::string GetOtherWeapons(int last) {
        std::string text;
        for (int id = 3; id <= last; ++id)
            text += ") (Weapon (WeaponIndex " + std::to_string(id) + ") (ModelFileName gun.ltb) (TargetSlot 2)";
        return text;
    }

    /// The skills 1 to 4 belong to its set. Of more monsters, the keys go on from 1.
    void Start(const std::string& skills, int monsters = 1, const std::string& set = "1 1 1 1 1 1 2 3 4 3 3 3 3\n") {
        engine.SetModel("monster.ltb", {.animations = {{"Begin", 400, {30, 70, 30}, {}},
                                                       {"Run", 1000, {30, 70, 30}, {{"Skill", 500}}},
                                                       {"RunUntilTheVeryEnd", 300, {30, 70, 30}, {}}}});
        SetTable(kSkillTable, kSkillColumns + skills);
        SetTable(kSkillSetTable, kSetColumns + set);
        std::string rows;
        for (int key = 1; key <= monsters; ++key) rows += Row(std::to_string(key) + " 1 10 1 2 0");
        StartMonsters(rows);
        SetTable(kAIModelTable,
                 "id:i kind:i model:t motion_model:t value_2:f value_3:i\n1 1 monster.ltb monster.ltb 1 1\n");
        host::Level level =
            host::ParseLevel(m_sPlaces, "test", LinkModule(&SetMasterDatabase, &ObjectDLLSetup).classes);
        level.boxes = {{{-2000, -20, -2000}, {2000, 0, 2000}}};
        engine.SetLevel("test", std::move(level));
        StartWorld();
        player = &AddPlayer(8, 1);
        g_pServer->SetPosition(player->m_hObject, {1000, 70, 0});
        Run(0.5f);
        for (int key = 1; key <= monsters; ++key) Prepare(Monster(key));
        monster = &Monster(1);
        ForgetMessages();
    }
    void Prepare(AIServerObject& one) {
        g_pServer->SetPosition(one.m_hObject, {0, 70, static_cast<float>(one.m_nOwnerIndex - 1) * 200});
        one.m_fMoveSpeed = 200;
        one.m_AIData.fDamageScale = 1;
        one.SetSkillSet(1);
        one.SetTarget(kAITargetCharacter, player->m_hObject);
    }
    void Run(float seconds) {
        for (float time = 0; time < seconds; time += 0.05f) engine.RunFrame(0.05f);
    }
    /// Of the skill. Answers how long it took.
    float RunToEnd() {
        float time = 0;
        for (; time < 90 && monster->m_pCurrentSkill; time += 0.05f) Run(0.05f);
        return time;
    }
    void EndByClient(SkillType type) {
        GAMEPROTO_SC_ENDSKILL_REQ request;
        request.m_nSkill = static_cast<std::int16_t>(type);
        request.m_nAIIndex = monster->GetAIIndex();
        Request(*player, &CPlayerObj::OnEndSkill, request);
    }
    /// Of skills, as the player has heard of them.
    std::vector<int> GetPhases() {
        std::vector<int> phases;
        for (const auto& notice : Heard<GAMEPROTO_SC_SKILL_CHANGEPHASE>(*player, MSG_SC_SKILL_CHANGEPHASE))
            phases.push_back(notice.m_nPhase);
        return phases;
    }

    std::string m_sPlaces;  ///< objects of the level, set before the start
    AIServerObject* monster = nullptr;
    CPlayerObj* player = nullptr;
};
