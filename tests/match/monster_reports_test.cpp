// What clients report of bosses and their skills, by one who makes it all up: of every monster, in every frame.
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "ai/skills/skill.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "protocol/skills.h"
#include "tests/match/match_player.h"

#include <cmath>

namespace {

// The helpers only send. The test takes the monsters' health before and after a batch of reports,
// with no frame in between, so a difference can only come from the reports themselves.
class MonsterReports : public MatchPlayer {
protected:
    // Leaves the dead out, so a monster that a report kills or revives changes the keys of the map
    // and not just a number. Comparing two such maps therefore covers both life and health.
    static std::map<int, int> GetHealth() {
        std::map<int, int> health;
        for (const auto& [index, monster] : g_pAIServerObjectManager->m_mapAIObjects)
            if (monster->m_bAlive) health[index] = monster->m_nHealth;
        return health;
    }
    void ReportSkill(host::MadeUpPlayer& liar, std::uint32_t type, int monster) {
        GAMEPROTO_CS_INTERRUPT_SKILL_REQ interrupt{.m_nSkillType = static_cast<std::uint16_t>(type),
                                                   .m_nAIIndex = monster};
        engine.ReceiveFromClient(liar.Client(), Pack(MSG_CS_INTERRUPT_SKILL_REQ, interrupt));  // nobody counts it
        GAMEPROTO_SC_ENDSKILL_REQ end;
        end.m_nSkill = static_cast<std::int16_t>(type);
        end.m_nAIIndex = monster;
        liar.Say(MSG_CS_END_SKILL, end);
    }
    void ReportSockets(host::MadeUpPlayer& liar, int monster, float place) {
        GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ destroyed;
        destroyed.m_nAIIndex = monster;
        liar.Say(MSG_CS_PASSIVEWEAK_DESTROY_REQ, destroyed);
        GAMEPROTO_CS_CATAPULT_SOCKET eight{.m_nAIIndex = monster};
        eight.m_vSockets.fill({place, 100, place});
        liar.Say(MSG_CS_CATAPULT_SOCKET, eight);
        GAMEPROTO_CS_FRAGMEN_SOCKET two{.m_nAIIndex = monster};
        two.m_vSockets.fill({place, 100, place});
        liar.Say(MSG_CS_FRAGMEN_SOCKET, two);
        // The fragment is the monster's own index, the same with its lowest bit flipped, and a
        // negative one: for monster 2 these are 2, 3 and -1.
        for (const int fragment : {monster, monster ^ 1, -1})
            liar.Say(MSG_CS_FRAGMEN_CATAPULT_BOOM,
                     GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM{.m_nAIIndex = monster, .m_nFragment = fragment});
    }
    /// Decoys and defence weapons: the monster as a weapon, and numbers that are none.
    void ReportWeapons(host::MadeUpPlayer& liar, HOBJECT monster, int number) {
        liar.Say(
            MSG_CS_SPECIALWEAPON_DECOY,
            GAMEPROTO_CS_SPECIALWEAPON_DECOY{.m_nValue = static_cast<std::uint8_t>(number), .m_vVector = {1, 0, 0}});
        for (const MessageNumber request : {MSG_CS_AI2MODE_DEFENCEWEAPON_CHOICE, MSG_CS_AI2MODE_DEFENCEWEAPON_USE,
                                            MSG_CS_AI2MODE_DEFENCEWEAPON_PICKUP, MSG_CS_AI2MODE_TESLASHOT_FIRE,
                                            MSG_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO})
            for (const bool startsWithMonster : {false, true}) {
                // Each request goes out once with the number in front and once with the object, so
                // a handler that reads either of them first meets a value of the kind it expects.
                MessageWriter message = Pack(request);
                if (startsWithMonster) message.WriteObject(monster);
                message.WriteBits(static_cast<std::uint32_t>(number), 32);
                message.WriteObject(monster);
                // Neither x < limit nor x > limit holds for NAN, so a range check that is written
                // only one way round lets it through.
                for (int i = 0; i < 8; ++i) message.WriteFloat(NAN);
                engine.ReceiveFromClient(liar.Client(), message);
            }
    }
};

TEST_F(MonsterReports, ThatAreMadeUpHarmNoMonsterAndNoMatch) {
    constexpr std::size_t kLiar = 4;
    constexpr float kPlaces[] = {NAN, INFINITY, -1e30f, 0, 4000};
    BeginSample("boss-arena");
    int frame = 0, told = 0;
    for (; frame < 900 * 60 && !match->IsOver(); ++frame) {
        RunFrame();
        host::MadeUpPlayer& liar = Player(kLiar);
        // A liar who isn't inside sends nothing, but the match still goes on to its end.
        if (!liar.IsInside() || match->IsOver() || frame % 5 != 0) continue;
        // Taken after the frame, or the fighting within it would look like the work of the
        // reports.
        const std::map<int, int> before = GetHealth();
        for (const int index : {-1, 0, 1, 2, 3, 0x7FFFFFFF}) {
            for (std::uint32_t type = 0; type <= kSkillTypeCount; ++type)
                if (frame % 600 < 60) ReportSkill(liar, type, index);
            ReportSockets(liar, index, kPlaces[frame % std::size(kPlaces)]);
            AIServerObjectBase* const monster = g_pAIServerObjectManager->GetAIObject(index);
            // Without a monster the index itself serves as the object, so -1 becomes 0xFFFFFFFF.
            // The number runs from -2 to 23 in steps of 5, as only frames divisible by 5 get here.
            ReportWeapons(liar, monster ? monster->m_hObject : HOBJECT{static_cast<std::uint32_t>(index)},
                          frame % 30 - 2);
            told += monster != nullptr;
        }
        ASSERT_EQ(GetHealth(), before) << frame;
    }
    // Guards against a match in which the indices met hardly any monster and the comparisons
    // proved little. Each index with a monster counts once per batch.
    EXPECT_GT(told, 500);
    EXPECT_TRUE(match->IsOver() && match->WentWell() && WasTold("Team 1 has won the round")) << LastLines(story);
    // The four players before the liar must stay; whether he himself is thrown out is left open.
    for (std::size_t player = 0; player < kLiar; ++player)
        EXPECT_FALSE(WasTold(Player(player).Who().name + " was thrown out"));
}

}  // namespace
