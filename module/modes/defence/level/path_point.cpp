/*
 * Gets a path point's two numbers out of its object name and reports the point to the rule once
 * all objects exist.
 */
#include "modes/defence/level/path_point.h"

#include "protocol/object_messages.h"
#include "shell/class_registration.h"

#include <charconv>

REGISTER_CLASS(AI2PatternObject);

/// Its name is both numbers: "3_2". What is missing stays 0.
void AI2PatternObject::OnPrecreate(ObjectCreateInfo& info, bool) {
    const char* const end = info.name.data() + info.name.size();
    const auto [rest, error] = std::from_chars(info.name.data(), end, m_nGroup);
    // A failed from_chars leaves its target alone: "3" gives 3 and 0, "x_2" gives 0 and 0.
    if (error == std::errc() && rest != end && *rest == '_') std::from_chars(rest + 1, end, m_nOrder);
}

void AI2PatternObject::OnAllObjectsCreated() { TellRule(Pack(kObjectMessagePathPointAdded), m_hObject); }
