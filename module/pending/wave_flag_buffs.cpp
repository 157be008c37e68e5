/*
 * Gives flag buffs zero immortal time, no healing and no explosion.
 */
#include "modes/wave/flag_buffs.h"

[[gnu::weak]] float GetImmortalTime(const CBuffBase&) { return 0; }
[[gnu::weak]] void HealByFlag(CBuffBase&, float, HOBJECT) {}
[[gnu::weak]] void ExplodeByFlag(CBuffBase&, const LTVector&, CCharacter&, const DamageStruct&) {}
