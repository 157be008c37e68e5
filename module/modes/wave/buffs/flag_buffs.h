// What the buffs of a commander's flags do for their bearers.
#pragma once

#include "engine/types.h"

class CBuffBase;
class CCharacter;
struct DamageStruct;

// Their parameters. An immortal's is the number of seconds.

struct FlagHealParameters {
    float m_fPerRun = 0;     ///< health, each second
    float m_fPerDamage = 0;  ///< of what he does, as a part
};

struct FlagAdvanceParameters {
    float m_fMakeTime = 0;  ///< until the next explosion, ms
    float m_fDamage = 0;
    float m_fRadius = 0;  ///< cm
};

float GetImmortalTime(const CBuffBase& buff);  ///< seconds in which he fights on after a fatal hit
void HealByFlag(CBuffBase& buff, float damage, HOBJECT victim);
void ExplodeByFlag(CBuffBase& buff, const LTVector& point, CCharacter& shooter, const DamageStruct& hit);

float GetFlagBuffStrength(const CBuffBase& buff);  ///< of two flags of one kind, the stronger one counts
