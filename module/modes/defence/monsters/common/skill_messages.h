// What all clients hear when a monster begins one of its special moves, and when that is over.
#pragma once

#include "ai/server_object_base.h"
#include "protocol/message_class.h"
#include "shell/senders.h"

#include <vector>

namespace monster_skills {

// The argument's C++ type picks the overload and so the format on the wire: 0 goes out as 32 bits
// of integer, 0.0f as a float. A double fits neither better and doesn't compile.
inline void Write(MessageWriter& message, std::int32_t value) {
    message.WriteBits(static_cast<std::uint32_t>(value), 32);
}
inline void Write(MessageWriter& message, float value) { message.WriteFloat(value); }
inline void Write(MessageWriter& message, const LTVector& value) { message.WriteDirection(value); }
inline void Write(MessageWriter& message, HOBJECT value) { message.WriteObject(value); }
// The count goes first, as 32 bits, so that the reader knows how many vectors follow; an empty
// list sends just a 0.
inline void Write(MessageWriter& message, const std::vector<LTVector>& values) {
    Write(message, static_cast<std::int32_t>(values.size()));
    for (const LTVector& value : values) Write(message, value);
}

template <class... Values>
void SendTo(HCLIENT client, MessageNumber number, const AIServerObjectBase& monster, const Values&... values) {
    // Kind and index come before all values and tell the reader which monster is meant. The fold
    // then writes the values from left to right, so the order of the caller's arguments is the
    // order in which they must be read.
    MessageWriter message = Pack(number);
    Write(message, monster.GetAIKind());
    Write(message, monster.GetAIIndex());
    (Write(message, values), ...);
    SendToClient(message, client);
}
template <class... Values>
void Send(MessageNumber number, const AIServerObjectBase& monster, const Values&... values) {
    // The empty client handle addresses all clients.
    SendTo({}, number, monster, values...);
}

}  // namespace monster_skills

/// Whole numbers, floats and vectors travel as they are: SendSkillStart(*this, kSkillDash, 0).
template <class... Values>
void SendSkillStart(const AIServerObjectBase& monster, const Values&... values) {
    monster_skills::Send(MSG_SC_AI2MODE_ACTIVE_AI_SKILL, monster, values...);
}
template <class... Values>
void SendSkillEnd(const AIServerObjectBase& monster, const Values&... values) {
    monster_skills::Send(MSG_SC_AI2MODE_ACTIVE_AI_ENDSKILL, monster, values...);
}
