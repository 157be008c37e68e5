// What made-up players do in the missions of a Kings match.
#pragma once

#include "host/mode_play.h"

#include <array>
#include <memory>

namespace host {

inline constexpr int kKingsCommanderRole = 3, kKingsFollowerRole = 4;

using KingsRoles = std::array<int, kMaxPlayers>;  ///< by slot

/// Plays for everybody in a single mission. Any number will do as its kind.
std::unique_ptr<ModePlay> MakeKingsMission(int kind, Playground& ground, const KingsRoles& roles);

}  // namespace host
