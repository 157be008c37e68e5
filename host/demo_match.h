// A match with made-up players, told as it happens: they join, fight, plant and defuse, and leave again.
#pragma once

#include "host/message_log.h"
#include "host/mode_play.h"

#include <array>
#include <bitset>
#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

struct GameEndImage;

namespace host {

struct MatchDescription;

/// Orders a match from the module, and answers who plays in it. Nobody does when the map can't be loaded.
std::vector<Person> OrderMatch(HeadlessEngine& engine, const MatchDescription& match);

/// What the players know before they enter. `sample` is the folder of the readable tables.
Playground MakePlayground(HeadlessEngine& engine, const std::filesystem::path& sample, const MatchDescription& match,
                          std::function<void(std::string_view)> tell);

class DemoMatch {
public:
    /// The world must have started.
    DemoMatch(Playground ground, const std::vector<Person>& players);

    void Update(float seconds);      ///< after each frame
    void Add(const Person& person);  ///< who comes late, and whom the server knows by then
    void End();                      ///< everybody who is still there leaves
    const Playground& Ground() const { return m_Ground; }
    Playground& Ground() { return m_Ground; }
    bool IsOver() const { return m_bOver; }
    bool WentWell() const { return m_bWentWell; }

private:
    struct Grenade {
        double time = 0;  ///< when it explodes
        LTVector position;
        std::uint16_t weapon = 0;
        std::uint8_t thrower = kNoPlayer;
    };

    void HintAtUnarmed(const MadeUpPlayer& player, float seconds);
    void Listen();
    void HearEverybody(std::uint32_t number, MessageReader message);
    void HearServerApp(MessageReader message);
    void HearOfTheWorld();
    void TellOfDeath(MessageReader message, const char* kills, const char* dies);  ///< in words
    std::string NameMonsterThatKilled(int slot) const;  ///< empty for none
    void TellWinner(const GameEndImage& report);
    void TellResults(const GameEndImage& report);
    std::string Score() const;

    Playground m_Ground;
    double m_fTime = 0;
    std::array<float, kMaxPlayers> m_Unarmed{};  ///< for how many seconds each has been, up to the hint
    std::size_t m_nEntered = 0;
    std::vector<Grenade> m_Grenades;
    std::vector<SentMessage> m_Heard;
    int m_nRound = 0;
    int m_nScore[2] = {};                  ///< of the teams: rounds, or kills in a team death match
    std::bitset<kMaxPlayers> m_BrokeNeck;  ///< with his last kill
    bool m_bOver = false;
    bool m_bWentWell = true;
};

}  // namespace host
