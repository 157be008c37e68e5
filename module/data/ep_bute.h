// The experience table: what players earn and lose in each game type.
#pragma once

#include "data/record_types.h"

/// The sections of the table; the number is the place of a section's first word.
enum class EPSection {
    TeamMatch = 0,
    TeamDeathMatch = 41,
    DeathMatch = 65,
    KillBonus = 97,       ///< by index 1 to 54
    KilledPenalty = 152,  ///< by index 1 to 54
    GhostMatch = 207,     ///< all ghost matches
    NanoMatch = 248,
    AIMatch = 251,  ///< all matches against monsters; the third word is the factor of AI bonuses
    Nano3Match = 259,
    Zeda4Expansion = 262,
    LightTeamMatch = 265,
    CaptainMatch = 306,
    Kings = 348,
    Tagging = 353,
    EscapeTeamMatch = 375,
    WeaponMaster = 392,
};

struct EPBute {
    static constexpr int kWords = 426;

    std::array<std::int32_t, kWords> m_anWords{};
};
static_assert(sizeof(EPBute) == 1704);

bool LoadEPButeTable();
void ClearEPButeTable();
const EPBute* GetEPBute();                            ///< null when it is not loaded
const std::int32_t* GetEPSection(EPSection section);  ///< likewise
