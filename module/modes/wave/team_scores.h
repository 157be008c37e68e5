// The scores of a Wave match, for everybody outside it.
#pragma once

#include <array>
#include <cstdint>

struct WaveTeamScores {
    std::array<std::uint16_t, 2> m_nTeams{};
    std::uint16_t m_nValue = 0;  ///< of the match, only for the clients
};

WaveTeamScores GetWaveTeamScores();
