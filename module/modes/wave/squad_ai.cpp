/*
 * A squad without a will of its own: it drops commands, reports no path point, and only looks up
 * stored formation slots, with zero for a number out of range.
 */
#include "modes/wave/squad_ai.h"

#include "shell/class_registration.h"

REGISTER_CLASS(WaveSquadAI);

WaveSquadAI::WaveSquadAI() = default;
WaveSquadAI::~WaveSquadAI() = default;

void WaveSquadAI::OnCommand(int /*command*/, MessageReader /*message*/) {}

LTVector WaveSquadAI::GetFormationSlot(int member) const {
    const auto slot = static_cast<std::size_t>(member);
    return slot < m_vecFormationSlots.size() ? m_vecFormationSlots[slot] : LTVector{};
}

std::optional<LTVector> WaveSquadAI::GetPathPointPosition() const { return {}; }
