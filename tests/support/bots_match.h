// A match against bots, on an open field.
#pragma once

#include "bots/bot.h"
#include "bots/bot_path_point.h"
#include "bots/bot_path_script.h"
#include "bots/controller.h"
#include "bots/path_points.h"
#include "nav/nav_mesh_manager.h"
#include "player/player_obj.h"
#include "tests/support/ground.h"
#include "tests/support/played_match.h"

#include <cmath>
#include <deque>

// How far a character's position lies above the ground it stands on.
inline constexpr float kBodyHeight = 140;

/// Anna in slot 0 against bots in 8 and 9, which stand still until the test says something.
struct BotsMatch : PlayedMatch {
    // Starts the match, swaps the map's navigation for one flat box plus the given objects, and
    // only then places everybody. The messages of this preparation are dropped at the end, so a
    // test sees just its own.
    void BeginWith(std::string_view objects = {}, int weaponMode = 0, int level = 5) {
        host::Room ordered{.gameType = kGameTypeBotDeathMatch, .winType = 1, .goal = 50, .respawnTime = 3};
        ordered.botLevel = level;
        ordered.botWeaponMode = weaponMode;
        ordered.users = Users({0});
        ordered.users[8].isComputer = ordered.users[9].isComputer = true;
        Begin(std::move(ordered), objects, 26);
        GetNavigationManager()->ReleaseAll();
        LoadNavigation(*GetNavigationManager(), "box -5000 -50 -5000  5000 0 5000\n" + std::string(objects));
        // Without states the bots have nothing to do and stay where they are put.
        for (const int slot : {8, 9}) Bot(slot).GetController()->ClearStates();
        Run(5);  // nobody is protected any more
        for (const int slot : {8, 9}) ASSERT_TRUE(Bot(slot).IsAlive());
        Put(At(0).Character(), {0, 0, 0});
        Put(Bot(8), {0, 0, 1000});
        Put(Bot(9), {0, 0, 4500});
        ForgetMessages();
    }

    // Throws std::bad_cast if the character in the slot isn't a bot.
    static AIServerObject_Bot& Bot(int slot) {
        return dynamic_cast<AIServerObject_Bot&>(*g_pCharacterMgr->GetCharacter(slot));
    }
    /// The place is that of the ground below.
    static void Put(CCharacter& character, const LTVector& place) {
        g_pServer->SetPosition(character.m_hObject, place + LTVector{0, kBodyHeight, 0});
    }
    static void Look(AIServerObject_Bot& bot, const LTVector& direction) {
        // Yaw 0 looks along +z, and {1, 0, 0} gives a quarter turn. The height of the direction is
        // ignored.
        bot.SetGunDirection({.yaw = std::atan2(direction.x, direction.z)});
    }
    /// Where it stands on the ground.
    static LTVector Feet(AIServerObject_Bot& bot) { return bot.GetPosition() - LTVector{0, kBodyHeight, 0}; }

    void AddPathPoint(int index, const LTVector& place, const std::string& area = "") {
        m_Points.push_back({.position = place + LTVector{0, kBodyHeight, 0},
                            .pointIndex = index,
                            .areaName = area,
                            .areaId = AIBotPathScriptManager::RegisterName(area)});
        // The manager gets a pointer to the element, which must stay valid while more points are
        // added.
        AIBotPathPointMgr::GetInstance().AddPoint(&m_Points.back());
    }
    // Runs before m_Points is destroyed, so the manager isn't left with pointers to dead points.
    ~BotsMatch() override { AIBotPathPointMgr::GetInstance().Clear(); }

private:
    // A deque doesn't move its elements when it grows at the end; a vector would.
    std::deque<AIBotPathPointData> m_Points;
};
