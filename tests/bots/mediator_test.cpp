/*
 * Checks that a mediator and its colleagues can be destroyed in either order, and that a colleague
 * reports only to the mediator it joined last.
 */
#include "bots/squads/mediator.h"

#include <optional>
#include <utility>

namespace {

struct Command : CMediatorClass {
    std::pair<int, int> m_Heard;

    void Notify(int id, int event) override { m_Heard = {id, event}; }
};

TEST(Mediator, WhicheverGoesFirstLeavesTheOtherWithoutIt) {
    std::optional<Command> first(std::in_place);
    Command second;
    CColleagueClass stays;
    {
        // Destroyed while it is still a member, so it has to sign off by itself.
        CColleagueClass goes;
        first->AddColleague(goes);
        first->AddColleague(stays);
    }
    stays.SendToMediator(3, kSquadBotArrived);
    EXPECT_EQ(first->m_Heard, std::pair(3, 5));

    second.AddColleague(stays);
    // Must not cut the link to the second one, or event 4 would be lost.
    first->RemoveColleague(stays);  // it has another one now
    first.reset();
    stays.SendToMediator(4, kC4CarrierDied);
    EXPECT_EQ(second.m_Heard, std::pair(4, 2));

    second.RemoveColleague(stays);
    stays.SendToMediator(5, kSquadBotEngages);
    EXPECT_EQ(second.m_Heard, std::pair(4, 2));
}

}  // namespace
