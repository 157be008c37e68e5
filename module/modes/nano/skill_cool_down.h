// How long mutants have to wait for a skill.
#pragma once

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "shell/globals.h"
#include "shell/timers.h"

#include <algorithm>
#include <cstdint>

inline constexpr TimeController kReady{.m_bDone = true, .m_fValue = 1};

inline HostRow FindSkill(int skill) {
    const HostTable* const skills = g_pServer->GetHostTable(kSkillTable);
    return skills ? skills->FindRowById(skill) : HostRow{};
}

/// Without a row for the skill it is ready at once.
inline void CoolDown(TimeController& timer, int skill) {
    if (const HostRow row = FindSkill(skill))
        timer.Start(static_cast<std::uint32_t>(std::max(row.Int("duration"), 0)));
    else
        timer = kReady;
}
