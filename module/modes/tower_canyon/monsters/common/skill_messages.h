// What the clients hear of the skills of tower and canyon monsters. Whole numbers, floats, vectors and objects travel
// as they are: AnnounceSkillStep(*this, kBigLeap, 2).
#pragma once

#include "modes/defence/monsters/common/skill_messages.h"

namespace monster_skills {

/// What travels in less than 32 bits: AnnounceSkillStep(*this, kBreath, AsByte(step), AsFlag(m_bLeft)).
struct NarrowValue {
    std::uint32_t value;
    unsigned bits;
};
inline void Write(MessageWriter& message, const NarrowValue& value) { message.WriteBits(value.value, value.bits); }

}  // namespace monster_skills

inline monster_skills::NarrowValue AsByte(int value) { return {static_cast<std::uint32_t>(value), 8}; }
inline monster_skills::NarrowValue AsFlag(bool value) { return {value, 1}; }

template <class... Values>
void AnnounceSkill(const AIServerObjectBase& monster, const Values&... values) {
    monster_skills::Send(MSG_SC_AI3MODE_ACTIVE_AI_SKILL, monster, values...);
}
template <class... Values>
void AnnounceSkillStep(const AIServerObjectBase& monster, const Values&... values) {
    monster_skills::Send(MSG_SC_AI3MODE_AI_SKILL_INFO, monster, values...);
}
/// To one client, who has joined late.
template <class... Values>
void TellSkillStep(HCLIENT client, const AIServerObjectBase& monster, const Values&... values) {
    monster_skills::SendTo(client, MSG_SC_AI3MODE_AI_SKILL_INFO, monster, values...);
}
