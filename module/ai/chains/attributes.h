// What the death of a monster in a chain does to those around it.
#pragma once

#include "engine/types.h"

#include <cstdint>

class AIServerObject;
class CCharacter;
struct DamageStruct;

/// skills/skill.h tells the skills that give them.
enum AIAttributeKind : int {
    kAttributeRangeBoom = 1,  ///< explodes
    kAttributeBackStep = 2,   ///< those behind it step back
    kAttributeStop = 3,       ///< or stop
    kAttributeGroupBoom = 4,
    kAttributeNone = 5,
};

class AIAttribute {
public:
    explicit AIAttribute(int kind) : m_nKind(kind) {}
    virtual ~AIAttribute();

    virtual int Apply(AIServerObject& monster, std::uint16_t weaponId, AIServerObject* other, CCharacter* damager) = 0;
    /// False beyond the range. The damage is less the farther away the target stands.
    virtual bool ComputeFalloffDamage(HOBJECT target, const LTVector& origin, float range, float maximum, int& damage);
    virtual int Trigger(AIServerObject& monster, const DamageStruct& hit) = 0;  ///< the hit that knocks it down
    virtual int Resolve(AIServerObject& monster) = 0;                           ///< a later one
    virtual void ReleaseGroup(int groupKey, int group);                         ///< counted from 1
    virtual void ReleaseGroupOf(int groupKey, AIServerObject& monster);

    int m_nKind;
};

AIAttribute* FindAIAttribute(int kind);  ///< null for other kinds
