// Bosses use their skills in the sample's match against monsters, with players who report what their clients see.
#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/skill_list.h"
#include "ai/states/controller.h"
#include "ai/unarmed_hits.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "protocol/ai.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "tests/match/match_player.h"

#include <set>

namespace {

// Makes monsters use chosen skills in a running match and checks what a client hears of them and
// which wounds they leave. A test takes a monster from FindMonster, gives it health and a skill
// set, and starts the skill by its type. Listen has to follow each frame of the engine, since it
// adds what was heard to totals that run over all the skills of a test.
struct BossSkillsMatch : MatchPlayer {
    // Goes through the whole map, so of several that fit, the last one is taken; null when none
    // does.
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
    // Each skill goes with the set that has to contain it, because UseSkillById comes after
    // SetSkillSet and is expected to succeed.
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
        // Far more than the players take away in the time of the loop, so the monster outlives its
        // skill.
        monster->m_nHealth = monster->m_AIData.nMaxHealth = 100000;
        monster->m_eBehaviorState = type == kSkillGrab ? kAIStateRandomNode : kAIStateMove;
        monster->m_pController->ChangeState(monster->m_eBehaviorState);
        monster->SetSkillSet(set);
        EXPECT_TRUE(monster->UseSkillById(type));
        const auto isOnHisWay = [&] {  // as far as it is
            return IsOneOf(type, kSkillGrab, kSkillExtermination) && monster->m_pCurrentSkill;
        };
        // Each skill gets 600 frames. A grab or an extermination may take up to 1200, but only
        // while it runs: one that ends at frame 700 ends the loop there.
        for (int frame = 0; frame < 600 || (frame < 1200 && isOnHisWay()); ++frame) {
            engine.RunFrame(kFrame);
            // Stands between the engine's frame and the match's update, so the messages of this
            // very frame are counted.
            Listen();
            match->Update(kFrame);
            if (type != kSkillGrab) continue;  // whoever dies on the way ends it
            for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
                if (CCharacter* const player = GetCharacterInSlot(slot); player->m_bAlive) player->m_nHealth = 10000;
        }
        // The zone alone outlasts its frames; taking the skill set away ends it before the next
        // monster is sought.
        EXPECT_EQ(monster->m_pCurrentSkill != nullptr, type == kSkillSpiderDamagerZone);
        monster->SetSkillSet(-1);
    }
    // These are sums over all six skills, as the first player's client heard them.
    EXPECT_EQ(heard[MSG_SC_CATAPULT_EFFECT], 8u);
    EXPECT_EQ(heard[MSG_SC_FRAGMEN_CATAPULT], 1u);
    EXPECT_EQ(heard[MSG_SC_GRAB_CHANGE_PHASE], 3u);
    EXPECT_EQ(heard[MSG_SC_SKILL_CHANGEPHASE], 4u);
    EXPECT_EQ(heard[MSG_SC_INTERRUPT_SKILL_ACK], 1u);
    ASSERT_TRUE(RunToEnd(300)) << LastLines(story);
    EXPECT_TRUE(match->WentWell());
}

/// The assassin strikes from where he stops.
TEST_F(BossSkillsMatch, CutsNecks) {
    constexpr int kAssassin = 7;
    BeginSample("boss-arena");
    AIServerObject* assassin = nullptr;
    for (int frame = 0; frame < 6000 && !assassin; ++frame) {
        RunFrame();
        AIServerObject* const boss = FindMonster();
        // Other bosses are killed at once, so that the match moves on to the assassin.
        if (boss && boss->GetAIKind() == kAssassin)
            assassin = boss;
        else if (boss)
            boss->Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit);
    }
    ASSERT_NE(assassin, nullptr);
    Run(1);
    assassin->m_nHealth = assassin->m_AIData.nMaxHealth = 100000;
    assassin->SetSkillSet(115);  // has no other one
    std::multiset<int> wounds;
    // Everybody starts from the same 5000, so the wound is what is missing: 4960 left means 40.
    ForEachPlayer(IsLiving, [](CCharacter& player) { player.m_nHealth = 5000; });
    EXPECT_TRUE(assassin->UseSkillById(kSkillAssassinCutNeck));
    for (int frame = 0; frame < 3600 && assassin->m_pCurrentSkill; ++frame) RunFrame();
    ASSERT_FALSE(assassin->m_pCurrentSkill);
    // Counts the living only; who has died of the blow isn't among the wounds.
    ForEachPlayer(IsLiving, [&](const CCharacter& player) { wounds.insert(5000 - player.m_nHealth); });
    EXPECT_TRUE(wounds.contains(40)) << testing::PrintToString(wounds);
}

}  // namespace
