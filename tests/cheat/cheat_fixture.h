// Players whose claims are checked:
//
//     TEST_F(SoccerCheck, …) {
//         Activate<CSoccerHackOption>().m_fBallDropDistanceMax = 500;
//         HackSoccer::CheckDropDistance(player, landing);
//         EXPECT_EQ(player->m_SoccerHackInfo.m_nOffences, 1);
//     }
#pragma once

#include "cheat/options.h"
#include "tests/player/combat_fixture.h"

#include <functional>

class CheatFixture : public CombatFixture {
protected:
    ~CheatFixture() override {
        for (const auto& restore : m_Restore) restore();
    }

    /// The options of a check, as an empty section has them. Offences are counted and nobody is kicked for them.
    template <class Option>
    Option& Activate() {
        Option& option = GetCheckOption<Option>();
        m_Restore.emplace_back([&option] { option = Option(); });
        option.m_bActive = true;
        option.m_nCode = 1;
        return option;
    }

    /// A floor at height 0, and a wall of 20 cm at x = 500 that stops bullets.
    static host::Level Room() {
        host::Level level;
        level.boxes = {{{-3000, -20, -3000}, {3000, 0, 3000}, 1}, {{500, 0, -3000}, {520, 300, 3000}, 1}};
        return level;
    }

    /// A grown body whose feet are at that point.
    Fighter& AddBody(std::uint8_t slot, const LTVector& feet) {
        Fighter& player = AddPlayer(slot, slot % 2);
        g_pPhysics->SetDims(player.m_hObject, {30, 90, 30});
        g_pServer->SetPosition(player.m_hObject, feet + LTVector{0, kHalfHeight, 0});
        return player;
    }
    static constexpr float kHalfHeight = 90.5f;

private:
    std::vector<std::function<void()>> m_Restore;
};
