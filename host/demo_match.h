// A short match with made-up players, to see that everything works together.
#pragma once

#include "engine/types.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class HeadlessEngine;

/// The players enter one after the other, the first one jumps, everybody hears of it, and all leave again.
class DemoMatch {
public:
    struct Person {
        std::string name;
        std::string introduction;  ///< what his client says to the engine
    };
    using Teller = std::function<void(std::string_view)>;

    /// The world must have started. `tell` gets a line for each thing that happens.
    DemoMatch(HeadlessEngine& engine, const std::vector<Person>& players, float seconds, Teller tell);

    void Update(float time);  ///< after each frame, with the seconds since the match's start
    void End();               ///< everybody who is still there leaves
    bool WentWell() const { return m_bWentWell; }

private:
    struct Player : Person {
        HCLIENT client;
        bool isInside = false;
        bool hasHeard = false;
    };
    struct Event {
        float time;
        std::function<void()> happens;
    };

    void Enter(Player& player);
    void Leave(Player& player);
    void Jump(Player& player);
    void Listen();
    void CheckWhoHeard();
    void Fail(std::string_view what);

    HeadlessEngine& m_Engine;
    Teller m_Tell;
    std::vector<Player> m_Players;
    std::vector<Event> m_Events;  ///< by time
    std::size_t m_nNextEvent = 0;
    bool m_bWentWell = true;
};
