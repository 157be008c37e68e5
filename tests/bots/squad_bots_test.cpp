// What the bots of squads do: their ways, their work on the bomb, their fights.
#include "bots/controller.h"
#include "bots/squads/actions.h"
#include "equipment/explosive.h"
#include "bots/squads/squad_match.h"
#include "equipment/weapon_item.h"
#include "shell/utils.h"
#include "player/player_obj.h"
#include "tests/support/squads_match.h"

#include <initializer_list>

namespace {

class SquadBots : public SquadsMatch {
protected:
    /// The round goes on as long as one of each team lives. He stands where no bot sees him.
    void LeaveOnly(std::initializer_list<int> bots, int person) {
        for (const int slot : {1, 2, 9, 10}) {
            if (std::ranges::find(bots, slot) != bots.end()) continue;
            g_pServer->SetPosition(Bot(slot).m_hObject, {0, 9000, 90000});
            Bot(slot).GetController()->ClearStates();
            Bot(slot).ClearMediator();
        }
        for (const int slot : {0, 8}) g_pServer->SetPosition(At(slot).Character().m_hObject, {0, 9000, 90000});
        (void)person;
    }
    template <class Condition>
    float RunUntil(float most, Condition&& condition) {
        float time = 0;
        for (; time < most && !condition(); time += 0.1f) Run(0.1f);
        return time;
    }
};

TEST_F(SquadBots, AttackersFetchAndPlantTheC4) {
    BeginWithSquads(3);
    for (const int slot : {0, 1, 2}) {
        CCharacter& character = *GetCharacterInSlot(slot);
        CWeapon* const bomb = GetWeapon(character.GetWeaponSlotItem(kTargetSlotBomb));
        if (!bomb) continue;
        std::printf("carrier %d\n", slot);
        character.SetWeaponSlotItem(kTargetSlotBomb, kNoWeapon);
        bomb->Drop({1000, 0, 1000}, {}, true, false);
    }
    LeaveOnly({1, 2}, 8);
    for (int i = 0; i < 30; ++i) {
        Run(1);
        for (const int slot : {1, 2})
            std::printf("%d: %d state %d order %d think %d %d bomb %d pos %.0f %.0f %.0f\n", i, slot, Bot(slot).GetController()->GetCurrentStateKind(), Squad(slot).GetOrder(), !Squad(slot).GetThink().FrontActionIsNot(kSquadActionMove), !Squad(slot).GetThink().FrontActionIsNot(kSquadActionPlantC4), Bot(slot).GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon, Bot(slot).GetPosition().x, Bot(slot).GetPosition().y, Bot(slot).GetPosition().z);
    }
    CWeapon* const bomb = FindDroppedC4();
    std::printf("bomb %p\n", (void*)bomb);
    if (bomb) {
        LTVector place;
        const bool there = g_pServer->GetPosition(bomb->m_hWorldObject, place);
        std::printf("there %d  %f %f %f  class %p team %d\n", there, place.x, place.y, place.z, (void*)dynamic_cast<CWeaponItem*>(g_pServer->ObjectOf(bomb->m_hWorldObject)), GetRoomInfo()->nBombTeam);
        std::printf("current %f %f\n", Squad(1).GetRoute().CurrentPoint().x, Squad(1).GetRoute().CurrentPoint().z);
        Bot(1).PickUpWeapon(*bomb);
    }
    EXPECT_LT(RunUntil(60, [] { return g_pExplosive->m_nState == BombState::Planted; }), 60);
    for (const int slot : {1, 2})
        std::printf("%d state %d order %d pos %f %f %f\n", slot, Bot(slot).GetController()->GetCurrentStateKind(), Squad(slot).GetOrder(), Bot(slot).GetPosition().x, Bot(slot).GetPosition().y, Bot(slot).GetPosition().z);
    EXPECT_EQ(g_pExplosive->m_nSite, 0);
}

TEST_F(SquadBots, DefendersDefuseTheC4) {
    BeginWithSquads(3);
    LeaveOnly({9, 10}, 0);
    ASSERT_TRUE(g_pExplosive->Plant(kSite, {}, 0, 100, true));
    const float time = RunUntil(40, [] { return g_pExplosive->m_nState != BombState::Planted; });
    for (const int slot : {9, 10})
        std::printf("%d state %d order %d pos %f %f %f\n", slot, Bot(slot).GetController()->GetCurrentStateKind(), Squad(slot).GetOrder(), Bot(slot).GetPosition().x, Bot(slot).GetPosition().y, Bot(slot).GetPosition().z);
    EXPECT_EQ(g_pExplosive->m_nState, BombState::Defused) << time;
}

}  // namespace
