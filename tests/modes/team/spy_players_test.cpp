// What players of the spy match do, and what the others hear of it.

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/team/spy/player.h"
#include "modes/team/spy/quests.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/spy.h"
#include "rules/round_mgr.h"
#include "tests/support/played_match.h"

namespace {

constexpr float kWaitForActivity = 25.5f;

class SpyPlayers : public PlayedMatch {
protected:
    void BeginSpyRound() {
        host::Room room{.gameType = kGameTypeSpy, .rounds = 2};
        for (const int slot : {0, 1, 2, 3, 8, 9, 10, 11})
            room.users[slot] = {.character = 1 + slot % 2, .clothes = {slot}, .weapons = {101, 108, 110, 112}};
        Begin(room);
        for (const int slot : {0, 1, 2, 3, 8, 9, 10, 11}) {
            const int team = slot / 8;
            if (Player(slot).IsSpy())
                m_nSpies[team] = slot;
            else
                m_Regulars[team].push_back(slot);
        }
        ASSERT_TRUE(m_nSpies[0] >= 0 && m_nSpies[1] >= 0);
    }
    SpyPlayerCtrlr& Player(int slot) const { return dynamic_cast<SpyPlayerCtrlr&>(At(slot).Character()); }
    MatchClient& Spy(int team = 0) const { return At(m_nSpies[team]); }
    MatchClient& Regular(int team, int number = 0) const { return At(m_Regulars[team][number]); }
    SpyPlayerCtrlr& Of(const MatchClient& client) const { return Player(client.Slot()); }

    /// Far from one another.
    void Scatter() {
        for (const auto& [slot, user] : room.users)
            At(slot).StandAt({slot % 8 * 600.0f - 900, 0, slot < 8 ? -1500.0f : 1500.0f});
        Run(0.1f);
    }
    void Kill(MatchClient& killer, MatchClient& victim) {
        killer.TakeWeapon(0);
        for (int shots = 0; shots < 12 && Of(victim).m_bAlive; ++shots) killer.Shoot(victim, 30), Run(0.2f);
        ASSERT_FALSE(Of(victim).m_bAlive);
    }

    std::array<int, 2> m_nSpies{-1, -1};
    std::array<std::vector<int>, 2> m_Regulars;
};

TEST_F(SpyPlayers, HiddenSpiesWearEachOthersLooksAndOnlyTheyKnowIt) {
    BeginSpyRound();
    Run(kWaitForActivity);
    EXPECT_EQ(Of(Spy()).m_nSpyState, SpyState::Active);
    const auto own = Spy().Heard<GAMEPROTO_SC_SET_SPYSTATE>(MSG_SC_SET_SPYSTATE);
    ASSERT_EQ(own.size(), 2u);
    for (const auto& notice : own) EXPECT_EQ(notice.m_nState, notice.m_nPlayer == Spy().Slot() ? 2 : 0);
    EXPECT_EQ(Spy().CountHeard(MSG_SC_INGAME_QUEST), 1u);
    for (const auto& notice : Regular(0).Heard<GAMEPROTO_SC_SET_SPYSTATE>(MSG_SC_SET_SPYSTATE))
        EXPECT_EQ(notice.m_nState, 0);
    EXPECT_EQ(Regular(0).CountHeard(MSG_SC_INGAME_QUEST), 0u);

    Of(Spy()).SendCharacterChange(Regular(0).Client());
    ForgetMessages();
    Spy().TakeWeapon(2);
    Spy().Shoot(Regular(1), 10);
    const auto looks = Regular(0).Heard<GAMEPROTO_SC_CHARACTER_CHANGE>(MSG_SC_CHARACTER_CHANGE);
    ASSERT_EQ(looks.size(), 1u);
    EXPECT_EQ(looks[0].m_nDressItems[0], room.users.at(Spy().Slot()).clothes[0]) << "his own again";
    const auto exposed = Regular(0).Heard<GAMEPROTO_SC_SET_SPYSTATE>(MSG_SC_SET_SPYSTATE);
    ASSERT_EQ(exposed.size(), 1u);
    EXPECT_EQ(exposed[0].m_nState, 3);
    EXPECT_EQ(exposed[0].m_nReason, static_cast<int>(SpyReason::HasHurt));
    EXPECT_EQ(Of(Spy()).m_nSpyStatistics, (std::array<std::uint8_t, 14>{1, 0, 0, 0, 0, 0, 0, 1}));
}

}  // namespace
