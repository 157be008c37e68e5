// Grenades of bot matches: clients report where one goes off, and the server hurts or blinds whoever is near.
#pragma once

#include "engine/message.h"
#include "engine/types.h"

#include <cstdint>
#include <set>
#include <utility>

namespace BotMode {

/// A part of the match's record, in all matches with bots.
class RuleProcessor_BotMode_Grenade {
public:
    void HandleGrenadeBoom(HCLIENT client, MessageReader message);  ///< MSG_CS_GRENADEBOOM_INFO, from behind its number

private:
    std::set<std::pair<std::uint32_t, HOBJECT>> m_Handled;  ///< key, thrower
};

}  // namespace BotMode
