// Bosses use their skills in the sample's match against monsters, with players who report what their clients see.
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/skill_list.h"
#include "ai/states/controller.h"
#include "character/character.h"
#include "character/find_character.h"
#include "protocol/ai.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "rules/ai_levels.h"
#include "tests/match/match_player.h"

namespace {

struct BossSkillsMatch : MatchPlayer {
    static AIServerObject* FindMonster() {
        AIServerObject* found = nullptr;
        for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects) {
            auto* const monster = dynamic_cast<AIServerObject*>(object);
            if (monster && monster->m_bAlive && monster->m_bSpawned && !monster->m_bParksNobody) found = monster;
        }
        return found;
    }
    void Listen() {
        for (const std::uint32_t number : {MSG_SC_CATAPULT_EFFECT, MSG_SC_FRAGMEN_CATAPULT, MSG_SC_GRAB_CHANGE_PHASE,
                                           MSG_SC_SKILL_CHANGEPHASE, MSG_SC_INTERRUPT_SKILL_ACK})
            heard[number] += Heard(Player(0).Client(), number).size();
    }

    std::map<std::uint32_t, std::size_t> heard;
};

TEST_F(BossSkillsMatch, ComesToItsEnd) {
    BeginSample("monsters-hard");
    Run(5);
    for (const auto& [set, type] : {std::pair(118, kSkillGrab),
                                    {119, kSkillCatapult},
                                    {119, kSkillFragmen},
                                    {118, kSkillExtermination},
                                    {118, kSkillWeakness},
                                    {119, kSkillSpiderDamagerZone}}) {
        SCOPED_TRACE(type);
        for (int frame = 0; frame < 1800 && !FindMonster(); ++frame) RunFrame();
        AIServerObject* const monster = FindMonster();
        ASSERT_NE(monster, nullptr);
        monster->m_nHealth = monster->m_AIData.nMaxHealth = 100000;
        monster->m_eBehaviorState = type == kSkillGrab ? kAIStateRandomNode : kAIStateMove;
        monster->m_pController->ChangeState(monster->m_eBehaviorState);
        monster->SetSkillSet(set);
        EXPECT_TRUE(monster->UseSkillById(type));
        const auto isCarrying = [&] { return type == kSkillGrab && monster->m_pCurrentSkill; };  // as far as it likes
        for (int frame = 0; frame < 600 || (frame < 1200 && isCarrying()); ++frame) {
            engine.RunFrame(kFrame);
            Listen();
            match->Update(kFrame);
            if (type != kSkillGrab) continue;  // whoever dies on the way ends it
            for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
                if (CCharacter* const player = GetCharacterInSlot(slot); player->m_bAlive) player->m_nHealth = 10000;
        }
        EXPECT_EQ(monster->m_pCurrentSkill != nullptr, type == kSkillSpiderDamagerZone);
        monster->SetSkillSet(-1);
    }
    EXPECT_EQ(heard[MSG_SC_CATAPULT_EFFECT], 8u);
    EXPECT_EQ(heard[MSG_SC_FRAGMEN_CATAPULT], 1u);
    EXPECT_EQ(heard[MSG_SC_GRAB_CHANGE_PHASE], 3u);
    EXPECT_EQ(heard[MSG_SC_SKILL_CHANGEPHASE], 4u);
    EXPECT_EQ(heard[MSG_SC_INTERRUPT_SKILL_ACK], 1u);
    ASSERT_TRUE(RunToEnd(300)) << testing::PrintToString(story);
    EXPECT_TRUE(match->WentWell());
}

}  // namespace
