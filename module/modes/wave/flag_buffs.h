// What the buffs of a commander's flags do for their bearers.
#pragma once

#include "engine/types.h"

class CBuffBase;
class CCharacter;
struct DamageStruct;

float GetImmortalTime(const CBuffBase& buff);  ///< seconds in which he fights on after a fatal hit
void HealByFlag(CBuffBase& buff, float damage, HOBJECT victim);
void ExplodeByFlag(CBuffBase& buff, const LTVector& point, CCharacter& shooter, const DamageStruct& hit);
