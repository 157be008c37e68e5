// The base of all states of bots, and the one in which they walk about.
#pragma once

#include "bots/bot.h"
#include "bots/controller.h"
#include "bots/strategic_route.h"
#include "engine/server.h"
#include "engine/types.h"
#include "shell/timers.h"

#include <boost/container/static_vector.hpp>

#include <cstdint>
#include <memory>
#include <string_view>

class AIBotState : public AIState {
public:
    AIBotState(bool moves, int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller);

    void Start() override {}
    void Update() override {}

protected:
    const BotTuning& GetTuning() const;
    HOBJECT FindEnemy(bool skipsBots = false) const;  ///< as far as it sees; null for none
    bool TakeEnemyInSight();  ///< as its target, and decides what to do with him; false when there is none
    bool SeesTarget() const;
    int DrawReadyDelay() const;  ///< ms
    int DrawBurstLength() const;
    static bool IsOver(TimeController& timer);  ///< also one that was never started
    int Decide(BotEvent event) { return m_Controller.DecideNextState(m_eKind, event); }

    AIServerObject_Bot& m_Bot;
    AIObjectController_Bot& m_Controller;
};

/// Both limits are included; the minimum where they are the wrong way round.
int DrawBotValue(int minimum, int maximum);

/// Null for a kind that bots don't have.
std::unique_ptr<AIState> CreateAIBotState(int kind, AIServerObject_Bot& bot, AIObjectController_Bot& controller);

/// Walks the routes of the map's script.
class AIBotState_DefaultMove : public AIBotState {
public:
    AIBotState_DefaultMove(AIServerObject_Bot& bot, AIObjectController_Bot& controller);

    void Enter() override;
    void Update() override;
    void Exit() override;

    void Reset() { m_Life = {}; }  ///< with each life
    void NextPath();               ///< when it has arrived, or has done something else
    void NoMoveDie();
    bool DoingPointJump() const { return m_Life.bJumps && m_Bot.m_Walk.m_bOnPath; }
    bool IsNextLinkJump() const { return m_Life.route.IsNextLinkJump(); }
    bool IsUsingOwnStrategicLists(int team) const { return m_Life.m_tMyTeam == team && m_Life.bOwnLists; }
    int GetStrategicListIndex() const { return m_Life.m_nStrategicAreaType; }

private:
    static constexpr int kMostTries = 101;

    struct Life {
        StrategicRoute route;
        std::uint8_t m_tMyTeam = 255;   ///< when the route was chosen
        int m_nStrategicAreaType = -1;  ///< which of the lists for its weapon; -1 for none of them
        bool bOwnLists = false;         ///< of snipers: those for their weapon
        bool bJumps = false;            ///< to the point that the route leads to

        // Points of the route that it can't reach from where it stands.

        bool bSearches = false;
        int nTries = 0;
        boost::container::static_vector<int, kMostTries> unreachable;

        TimeController rest;  ///< nothing helps for the moment
        bool bToldWhy = false;
    };

    void RefreshTeam();
    template <class Count>
    int DrawWeaponClass(Count&& count);  ///< whose lists it follows
    bool ChooseList();
    void GoOnAlongRoute();
    bool ReturnToRoute();
    void SearchReachablePoint();
    bool IsAtRoutePoint() const;
    void TakeRoutePoint(bool jumps = false);  ///< it is on its way there, and follows the route again
    void TryGrenade(int chance);
    void GiveUp(PrintLevel level, std::string_view why);

    Life m_Life;
};
