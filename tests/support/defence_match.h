// Matches on the defence maps with the people in the slots 8 and 9.
#pragma once

#include "ai/manager/object_manager.h"
#include "modes/defence/object_manager.h"
#include "modes/defence/player.h"
#include "modes/defence/rule.h"
#include "modes/defence/server_object.h"
#include "protocol/defence_weapons.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "tests/support/allocations.h"
#include "tests/support/own_scripts.h"
#include "tests/support/played_match.h"

/// With the rounds of the map, or those of the test's own scripts.
class DefenceRounds : public PlayedMatch {
protected:
    CAI2PlayerController& Player(int slot) { return dynamic_cast<CAI2PlayerController&>(At(slot).Character()); }
    /// What the shop answers.
    int Choose(int slot, int kind, int category) {
        MessageWriter request = Pack(MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE);
        request.WriteBits(static_cast<std::uint32_t>(kind), 32);
        request.WriteBits(static_cast<std::uint32_t>(category), 32);
        At(slot).Say(request);
        auto answers = Heard(At(slot).Client(), MSG_SC_AI2MODE_DEFENCEWEAPON_CHOICE_ACK);
        return answers.empty() ? -1 : static_cast<int>(answers.back().ReadBits(32));
    }

    /// The living ones that fit, in the order of their coming.
    template <class Fits>
    static std::vector<AI2ServerObject*> FindMonsters(Fits fits) {
        std::vector<AI2ServerObject*> found;
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects)
            if (auto* const monster = dynamic_cast<AI2ServerObject*>(object);
                monster && monster->m_bAlive && fits(*monster))
                found.push_back(monster);
        return found;
    }
    static std::vector<AI2ServerObject*> Find(std::string_view kind) {
        return FindMonsters([=](const AI2ServerObject& monster) { return monster.HasTypeName(kind); });
    }
    /// Those whose deaths count: not the crawlers that they leave.
    static std::vector<AI2ServerObject*> Monsters() {
        return FindMonsters([](const AI2ServerObject& monster) { return monster.CountsForRule(); });
    }
};

/// With only those monsters that the test puts there.
class DefenceMatch : public DefenceRounds {
protected:
    DefenceMatch() { engine.SetDataFolders({m_Scripts.folder, PackedTables(), "sample"}); }

    /// They stand 10 m apart, look along z, and have fuel.
    void BeginDefence(std::string_view objects = {}, int map = 0) {
        Begin({.gameType = kGameTypeAI2, .users = Users({8, 9})}, objects, map);
        ASSERT_NE(dynamic_cast<CGameRuleAI2Mode*>(GetGameRule()), nullptr);
        Rule().m_bSpawnPaused = true;
        for (const int slot : {8, 9}) {
            At(slot).StandAt({slot * 1000.0f - 8500, 0, 0});
            Player(slot).AddFuel(500);
        }
        Run(0.1f);
        ForgetMessages();
    }

    static CGameRuleAI2Mode& Rule() { return dynamic_cast<CGameRuleAI2Mode&>(*GetGameRule()); }
    /// The numbers of skills in the notices about monsters.
    std::vector<int> HeardSkills(MessageNumber number) const {
        std::vector<int> skills;
        for (MessageReader notice : Heard(At(8).Client(), number)) {
            notice.ReadBits(32);
            notice.ReadBits(32);
            skills.push_back(static_cast<int>(notice.ReadBits(32)));
        }
        return skills;
    }
    /// `row` is the kind's in host table 22. It sees as far as 30 m.
    AI2ServerObject& AddMonster(const LTVector& place, int health = 1000, const char* kind = "AI2ServerObject",
                                int row = 1) {
        auto& manager = dynamic_cast<AI2ServerObjectManager&>(*g_pAIServerObjectManager);
        AI2ServerObject& monster = *manager.CreateAI2Object(row, kind);
        monster.m_pNodeGraph = &Rule().m_WayPoints;
        monster.SetKindId(row);
        monster.LoadKindRecord();
        monster.m_nHP = health;
        monster.m_fSearchRange = 30;
        if (monster.m_fMoveSpeed == 0) monster.m_fMoveSpeed = 400;  // of kinds whose speed stands with the map
        monster.ApplyTuning();
        monster.SetOwnerManager(&manager);
        monster.OnSpawn(place, {}, 0);
        manager.QueuePendingAdd(&monster);
        Run(0.05f);
        return monster;
    }

    /// Those in which it takes memory for more than the list of what is near, and makes nothing new: shots are objects.
    /// Nobody hears what it does in them.
    int CountGreedySteps(AI2ServerObject& monster, int seconds) {
        int count = 0;
        for (int i = 0; i < 10 * seconds && monster.m_bAlive; ++i) {
            const int list = CountAllocations(engine, [&] {
                g_pServer->ObjectsInSphere(PlaceOf(monster), monster.GetSearchRange(),
                                           kFindPlayers | kFindCores | kFindPlacedWeapons);
            });
            const std::size_t objects = engine.objects.All().size();
            const int taken = CountAllocations(engine, [&] { monster.Update(); });
            count += taken > list && engine.objects.All().size() == objects;
            Run(0.1f);
            for (const int slot : {8, 9}) Player(slot).m_nHealth = Player(slot).m_nMaxHealth;
        }
        return count;
    }

    OwnScripts m_Scripts{{"Script_Host/AI2_Defence/AI2BaseData.nut",
                          "AI2_MAXROUND_EASY <- 3; AI2_MAXROUND_NOMAL <- 3; AI2_NumofGameClearPoint <- 1000;"
                          "AI2_WaitGameStartTime <- 0; AI2_Rank <- 1; function GetAI2Rank(a, b, c) {}"
                          "function InitializeToAI_BrokenStation(name, monster) {}"}};
};
