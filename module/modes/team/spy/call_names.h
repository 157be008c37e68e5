// The made-up names of a round: the team's pattern with a number that nobody else in the team has.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <string>

namespace Spy {

/// Of team 0, and of any other. With a place for one number; a pattern that wants anything else is taken as it is.
using CallNamePatterns = std::array<std::string, 2>;

CallNamePatterns LoadCallNamePatterns();

class CallNumbers {
public:
    void Draw();
    /// 0 for whoever comes after the eighth of his team.
    int Get(std::uint8_t team, int place) const;

private:
    static constexpr int kNumbers = 8;  ///< for each team

    std::array<std::array<int, kNumbers>, 2> m_Numbers{};
};

std::string MakeCallName(const CallNamePatterns& patterns, std::uint8_t team, int number);

}  // namespace Spy
