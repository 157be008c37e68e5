/*
 * Gives skills that react to reported sockets, fragments and owner death weak bodies which keep
 * nothing from one call to the next.
 */
#include "ai/skills/reported_skills.h"

[[gnu::weak]] void ServerPassiveWeaknessSkill::OnDestroyRequest() {}
[[gnu::weak]] void ServerCatapultSkill::SetSockets(const GAMEPROTO_CS_CATAPULT_SOCKET&) {}
[[gnu::weak]] void ServerFragmenSkill::OnSocketReport(const GAMEPROTO_CS_FRAGMEN_SOCKET&) {}
[[gnu::weak]] void ServerFragmenSkill::OnFragmentBoom(std::uint32_t) {}
[[gnu::weak]] void ServerFragmenSkill::OnOwnerDeath() {}
