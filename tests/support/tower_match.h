// Matches of the tower and, with another map, of the canyon: people in the slots 8 and 9, and only those monsters that
// the test puts there.
//
//     struct TowerMonsters : TowerMatch, testing::WithParamInterface<TowerKind> {};
//     TEST_P(TowerMonsters, FightAndComeBackAsNew) {
//         BeginTower();
//         LiveTwice(GetParam());
//     }
#pragma once

#include "ai/scripted/inventory.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/minions.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/rule.h"
#include "modes/tower_canyon/server_object.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "shell/globals.h"
#include "tests/support/played_match.h"

#include <functional>
#include <set>
#include <string>

struct TowerKind {
    const char* name;
    int row;                      ///< of host table 22
    std::set<std::string> moves;  ///< names of the animations that clients are told to play
    std::set<int> skills = {};    ///< that clients hear of, by MSG_SC_AI3MODE_ACTIVE_AI_SKILL
    bool hurts = true;
};

class TowerMatch : public PlayedMatch {
protected:
    /// They stand 10 m apart, look along z, and can be hurt. The first one has brought the weapon.
    void BeginTower(std::string_view objects = {}, int map = 0, host::DefenceWeapon weapon = {}) {
        host::Room match{.gameType = kGameTypeAI3, .users = Users({8, 9})};
        match.users[8].defenceWeapon = weapon;
        Begin(match, objects, map);
        ASSERT_NE(GetAI3Manager(), nullptr);
        for (const int slot : {8, 9}) At(slot).StandAt({static_cast<float>(slot) * 1000 - 8500, 0, 0});
        // The level goes on as long as somebody lives.
        AI3ServerObject& sleeper = AddMonster("FireSpeedilo", kSleeper, {1800, 90, 1800});
        sleeper.m_bHoldPosition = true;
        sleeper.m_fStuckLifeTime = 0;
        GetAI3Rule()->ClearRespawnGroups();
        Run(5);  // people are safe at first
        ForgetMessages();
    }

    AI3ServerObject& AddMonster(const char* name, int row, const LTVector& place, const LTRotation& rotation = {}) {
        AI3ServerObject* const monster = CreateMinion(row, name);
        if (!monster) throw std::runtime_error(std::string("no monster of kind ") + name);
        GetAI3Manager()->PlaceAt(*monster, place, rotation);
        Run(0.05f);
        return *monster;
    }

    /// What it does, as clients hear it, until it has done all of it, is dead or a minute has passed. Nobody dies of
    /// it.
    struct Deeds {
        std::set<std::string> moves;
        std::set<int> skills;
        bool hurts = false;
    };
    Deeds Watch(AI3ServerObject& monster, const TowerKind& kind, const std::function<void(int)>& eachStep = {}) {
        constexpr int kSteps = 600;
        const int index = monster.GetAIIndex();
        Deeds deeds;
        const auto isDone = [&] {
            return deeds.moves == kind.moves && deeds.skills == kind.skills && deeds.hurts == kind.hurts;
        };
        for (int i = 0; i < kSteps && monster.m_bAlive && !isDone(); ++i) {
            if (eachStep) eachStep(i);
            Run(0.1f);
            for (const int slot : {8, 9}) {
                CPlayerObj& player = At(slot).Character();
                deeds.hurts |= player.m_nHealth < player.m_nMaxHealth;
                player.m_nHealth = player.m_nMaxHealth;
            }
            for (const auto& notice : At(8).Heard<GAMEPROTO_SC_AI_ANIMATION>(MSG_SC_AI_ANIMATION))
                if (std::string name(notice.m_Name.c_str()); notice.m_nAIIndex == index && kind.moves.contains(name))
                    deeds.moves.insert(std::move(name));
            for (MessageReader notice : Heard(At(8).Client(), MSG_SC_AI3MODE_ACTIVE_AI_SKILL)) {
                notice.ReadBits(32);
                if (static_cast<int>(notice.ReadBits(32)) != index) continue;
                deeds.skills.insert(static_cast<int>(notice.ReadBits(32)));
            }
            ForgetMessages();
        }
        return deeds;
    }

    /// It comes from z = 1400, shows all that it can, and dies; the next one from its pool is as new.
    void LiveTwice(const TowerKind& kind, const std::function<void(AI3ServerObject&, int)>& eachStep = {}) {
        constexpr LTVector kStart{-500, 90, 1400};
        AI3ServerObject& monster = AddMonster(kind.name, kind.row, kStart);
        const std::vector<float> asNew = Describe(monster);
        const int index = monster.GetAIIndex();
        const Deeds deeds = Watch(monster, kind, [&](int step) {
            if (eachStep) eachStep(monster, step);
        });
        EXPECT_EQ(deeds.moves, kind.moves);
        EXPECT_EQ(deeds.skills, kind.skills);
        EXPECT_EQ(deeds.hurts, kind.hurts);
        for (int i = 0; i < 50 && monster.m_bAlive; ++i) {  // some are safe at times
            At(8).ShootObject(monster.m_hObject, 60000);
            Run(0.1f);
        }
        EXPECT_FALSE(monster.m_bAlive);

        for (int i = 0; i < 300 && monster.GetAIIndex() == index; ++i) Run(0.1f);  // time is slow after a boss's death
        AI3ServerObject& second = AddMonster(kind.name, kind.row, kStart);
        ASSERT_EQ(&second, &monster);
        EXPECT_NE(second.GetAIIndex(), index);
        EXPECT_EQ(Describe(second), asNew);
        EXPECT_FALSE(second.m_hPendingTarget || second.GetController()->IsBusy());
    }

private:
    static constexpr int kSleeper = 226;  ///< row of host table 22

    static std::vector<float> Describe(const AI3ServerObject& monster) {
        return {static_cast<float>(monster.m_nHealth),
                static_cast<float>(monster.m_nMaxHealth),
                monster.m_fMoveSpeed,
                monster.m_fMoveSpeedRate,
                monster.m_AIData.fDamageScale,
                monster.m_fSearchRange,
                monster.m_fBodyRadius,
                monster.m_fStuckLifeTime,
                static_cast<float>(monster.m_NamedValues.size()),
                static_cast<float>(monster.m_bGroggy),
                static_cast<float>(monster.GetMoveType())};
    }
};
