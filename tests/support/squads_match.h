// A bomb match with squads of bots, in which the sample's arena has its path points and a bomb site.
#pragma once

#include "bots/squads/squad.h"
#include "bots/squads/squad_bot.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "tests/support/played_match.h"

#include <gtest/gtest.h>

#include <string>

// People sit in slots 0 and 8, bots in 1, 2, 9 and 10. BeginWithSquads comes first, since the
// other helpers need its characters.
struct SquadsMatch : PlayedMatch {
    // The two boxes lengthen the field from z = 2000 to 3000 at both ends, so that Flag1 and Flag3
    // at 2500 have ground below them.
    static constexpr const char* kPlaces = R"(
box -2000 -50 -3000  2000 0 -2000
box -2000 -50  2000  2000 0  3000
C4AreaObject
    Name   BombSite
    Pos    0 50 0
    Index  0
    Dims   250 100 250
AIBotPathPoint
    Name        Flag1
    Pos         0 90 -2500
    PointIndex  1
AIBotPathPoint
    Name        Flag2
    Pos         0 90 0
    PointIndex  2
AIBotPathPoint
    Name        Flag3
    Pos         0 90 2500
    PointIndex  3
AIBotPathPoint
    Name        Flag4
    Pos         1600 90 0
    PointIndex  4
)";
    static constexpr LTVector kSite{0, 0, 0};

    /// A person and two bots in each team.
    void BeginWithSquads(int level, const std::string& more = {}) {
        host::Room ordered{.gameType = kGameTypeBotTeamMatch, .goal = 5, .botLevel = level, .botWeaponMode = 0};
        ordered.users = Users({0, 8});
        // Naming a new slot creates its user; Begin then adds id, number and team, but no client.
        for (const int slot : {1, 2, 9, 10}) ordered.users[slot].isComputer = true;
        Begin(std::move(ordered), kPlaces + more);
        // Squads aren't there at once; the check below makes sure that each bot has got his.
        Run(4);
        for (const int slot : {1, 2, 9, 10}) ASSERT_TRUE(Bot(slot).GetMediator()) << slot;
    }
    /// Whoever of the attackers has it loses it there.
    static void DropC4(const LTVector& place) {
        for (const int slot : {0, 1, 2, 8, 9, 10}) {
            CWeapon* const c4 = GetWeapon(GetCharacterInSlot(slot)->GetWeaponSlotItem(kTargetSlotBomb));
            if (!c4) continue;
            c4->Drop(place, {}, true, false);
            // People are no squad bots, so Squad would throw for them.
            if (IsOneOf(slot, 0, 8)) continue;
            // The flag falls before the order is issued anew, so the squad gets it as one without
            // the bomb.
            Squad(slot).m_bCarriesC4 = false;
            Squad(slot).ReissueOrder(kOrderFallback);
        }
    }
    static AIServerObject_Squad_Bot& Bot(int slot) {
        return dynamic_cast<AIServerObject_Squad_Bot&>(*GetCharacterInSlot(slot));
    }
    static CSquadAIServerObject& Squad(int slot) {
        return dynamic_cast<CSquadAIServerObject&>(*Bot(slot).GetMediator());
    }
};
