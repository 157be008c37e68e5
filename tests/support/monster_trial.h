// What each kind of monster of the defence maps has to stand: it comes, uses all its attacks and skills, hurts people,
// dies, and the next one from its pool is as new.
//
//     struct SeaMonsters : MonsterTrial {};
//     TEST_P(SeaMonsters, FightAndComeBackAsNew) { LiveTwice(); }
//     INSTANTIATE_TEST_SUITE_P(All, SeaMonsters,
//                              testing::Values(MonsterKind{.name = "SiceCrab", .row = 176, .attacks = {16, 8}}),
//                              MonsterTrial::GetName);
#pragma once

#include "modes/defence/controller.h"
#include "protocol/ai.h"
#include "script/script_host.h"
#include "shell/random.h"
#include "tests/support/defence_match.h"

#include <algorithm>
#include <set>

struct MonsterKind {
    const char* name;
    int row;                     ///< of host table 22
    std::set<int> attacks = {};  ///< by the animations that clients are told to play
    int skills = 0;              ///< so often at least clients hear that one begins
    bool hurts = true;
    bool isLed = false;        ///< it attacks only whom somebody else names
    const char* script = "0";  ///< values for this test
};

class MonsterTrial : public DefenceMatch, public testing::WithParamInterface<MonsterKind> {
public:
    static std::string GetName(const testing::TestParamInfo<MonsterKind>& info) { return info.param.name; }

protected:
    virtual void OnStep(AI2ServerObject& monster, int step) {}  ///< ten times a second

    /// People stand at (-500, 0, 0) and (500, 0, 0). It comes from z = 1400, and after 15 s it is hurt badly.
    void LiveTwice(std::string_view objects = {}) {
        SeedRandom(5);
        BeginDefence(objects);
        ASSERT_TRUE(RunScriptString(GetParam().script));
        Run(5);  // people are safe at first
        AI2ServerObject& monster = Spawn();
        const std::vector<float> asNew = Describe(monster);
        const int index = monster.GetAIIndex();
        Fight(monster);

        Run(12);
        ForgetMessages();
        AI2ServerObject& second = Spawn();
        ASSERT_EQ(&second, &monster);
        EXPECT_NE(second.GetAIIndex(), index);
        EXPECT_EQ(Describe(second), asNew);
        EXPECT_FALSE(second.m_hPendingTarget || second.m_hAggressor || second.GetController()->IsBusy());
        Fight(second);

        Run(12);
        EXPECT_LE(CountGreedySteps(Spawn(), 15), 1) << "only a new phase may take some";
    }

private:
    /// Until it has shown all that it can do, and then to its death.
    void Fight(AI2ServerObject& monster) {
        const MonsterKind& kind = GetParam();
        const int index = monster.GetAIIndex(), fuel = Player(8).GetFuel();
        std::set<int> attacks;
        std::size_t skills = 0;
        bool hurts = false;
        const auto isDone = [&] {
            return attacks == kind.attacks && skills >= static_cast<std::size_t>(kind.skills) && hurts == kind.hurts;
        };
        for (int i = 0; i < 600 && monster.m_bAlive && !(i > 50 && isDone()); ++i) {
            OnStep(monster, i);
            if (kind.isLed) monster.GetAI2Controller()->SetTargetCharacter(&Player(8));
            if (i == 150) At(8).ShootObject(monster.m_hObject, kHealth * 6 / 10);
            Run(0.1f);
            for (const int slot : {8, 9}) {
                hurts |= Player(slot).m_nHealth < Player(slot).m_nMaxHealth;
                Player(slot).m_nHealth = Player(slot).m_nMaxHealth;
            }
            skills += At(8).CountHeard(MSG_SC_AI2MODE_ACTIVE_AI_SKILL);
            for (const auto& notice : At(8).Heard<GAMEPROTO_SC_AI_ANIMATION>(MSG_SC_AI_ANIMATION))
                if (notice.m_nAIIndex == index && kind.attacks.contains(notice.m_nAnimation))
                    attacks.insert(notice.m_nAnimation);
            ForgetMessages();
        }
        EXPECT_EQ(attacks, kind.attacks);
        EXPECT_GE(skills, static_cast<std::size_t>(kind.skills));
        EXPECT_EQ(hurts, kind.hurts);

        if (monster.m_bAlive) {
            At(8).ShootObject(monster.m_hObject, 10 * kHealth);  // some take only a part of it
            EXPECT_EQ(Player(8).GetFuel(), fuel + monster.m_nFuel);
        }
        EXPECT_FALSE(monster.m_bAlive);
    }

    static constexpr int kHealth = 500;

    AI2ServerObject& Spawn() { return AddMonster({-500, 90, 1400}, kHealth, GetParam().name, GetParam().row); }
    static std::vector<float> Describe(const AI2ServerObject& monster) {
        return {static_cast<float>(monster.m_nHealth),
                static_cast<float>(monster.m_nMaxHealth),
                monster.m_fMoveSpeed,
                monster.m_fMoveSpeedRate,
                monster.m_AIData.fDamageScale,
                monster.m_fSearchRange,
                static_cast<float>(monster.m_nFuel),
                static_cast<float>(monster.m_nCoreDamage)};
    }
};
