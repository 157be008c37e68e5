// A match with made-up players, told as it happens: they join, fight, plant and defuse, and leave again.
#pragma once

#include "host/made_up_player.h"
#include "host/message_log.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct GameEndImage;

namespace host {

struct MatchDescription;

/// Orders a match from the module, and answers who plays in it. Nobody does when the map can't be loaded.
std::vector<Person> OrderMatch(HeadlessEngine& engine, const MatchDescription& match);

class DemoMatch {
public:
    using Teller = std::function<void(std::string_view)>;

    /// The world must have started. `tell` gets a line for each thing that happens.
    DemoMatch(Playground ground, const std::vector<Person>& players, Teller tell);

    void Update(float seconds);  ///< after each frame
    void End();                  ///< everybody who is still there leaves
    const Playground& Ground() const { return m_Ground; }
    bool IsOver() const { return m_bOver; }
    bool WentWell() const { return m_bWentWell; }

private:
    struct Grenade {
        double time = 0;  ///< when it explodes
        LTVector position;
        std::uint16_t weapon = 0;
        std::uint8_t thrower = kNoPlayer;
    };

    void Listen();
    void HearEverybody(std::uint32_t number, MessageReader message);
    void HearServerApp(MessageReader message);
    void TellOfDeath(MessageReader message);
    void TellResults(const GameEndImage& report);
    void Explode(const Grenade& grenade);
    const MadeUpPlayer* InSlot(int slot) const;
    std::string NameOf(int slot) const;
    std::string Score() const;

    Playground m_Ground;
    Teller m_Tell;
    double m_fTime = 0;
    std::size_t m_nEntered = 0;
    std::vector<Grenade> m_Grenades;
    std::vector<SentMessage> m_Heard;
    int m_nRound = 0;
    int m_nScore[2] = {};  ///< of the teams: rounds, or kills in a team death match
    bool m_bOver = false;
    bool m_bWentWell = true;
};

}  // namespace host
