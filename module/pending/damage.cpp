#include "character/damage.h"

[[gnu::weak]] bool DamageStruct::Send(HOBJECT sender, HOBJECT victim, bool forced) const { return false; }
[[gnu::weak]] void DamageStruct::ReadFromMessage(MessageReader message) {}
[[gnu::weak]] bool RadiusDamage::Apply() const { return false; }

[[gnu::weak]] bool IsDamageableTarget(HOBJECT victim) { return false; }
[[gnu::weak]] bool CheckTeamMatchDamageGuard(HOBJECT sender, const DamageStruct& hit) { return true; }
