// The trick gauge of a racer: tricks, flags and monsters fill it, and boosting empties it.
#pragma once

#include "engine/message.h"
#include "shell/numbers.h"

#include <cstdint>
#include <string>

/// What fills the gauge, as the clients know it. Game points for tricks have the same numbers.
enum TrickKind : int {
    kBalanceTrick = 1,
    kHighBalanceTrick = 2,
    kSkiJump = 3,
    kHighSkiJump = 4,
    kFlagPassed = 6,
};

class CTrickGaugeSystem {
public:
    CTrickGaugeSystem() = default;
    explicit CTrickGaugeSystem(std::uint8_t player) : m_nPlayer(player) {}

    void Add(int amount, int kind);  ///< nothing during a boost
    void Update();                   ///< each frame

    // Behind the numbers of the client's requests.

    void OnBoostStart(MessageReader message);
    void OnBoostEnd();

    void OnDeath();
    void StartUnlimited(bool argument);
    void EndUnlimited();

    bool IsBoosting() const { return m_bBoosting; }
    int GetValue() const { return m_nValue; }

private:
    void EndBoost(bool tellPlayer);
    void Watch();
    void Drain();

    std::uint8_t m_nPlayer = kNoPlayer;
    int m_nValue = 0;
    bool m_bBoosting = false;
    bool m_bUnlimited = false;
    bool m_bWatched = false;  ///< until the client ends the boost
    // Milliseconds of the engine's clock.
    std::uint32_t m_nBoostStart = 0;
    std::uint32_t m_nDrained = 0;  ///< so far the boost is paid for
};

/// "USN = 1001, PlayerIndex = 8", for the log.
std::string DescribeRacer(std::uint8_t player);
