// A monster's life lasts from the moment when it leaves its pool until it is back there. The next one is somebody else.
#pragma once

#include "ai/server_object_base.h"

/// A monster or a controller whose own state begins anew with each life. `Life` holds what a life changes; what belongs
/// to the object, like its weapons, is an ordinary member of the class.
///
///     struct ScorpionLife {
///         int m_nStings = 3;
///         TimeController m_StingTimer;
///     };
///     class Scorpion : public WithLife<AIServerObjectEx, ScorpionLife> {
///         void OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) override { --m_nStings; }
///     };
///
/// So there is nothing to reset. Only what it has in the world, like objects that it has made, it takes back itself:
/// in OnDeath, and in ResetForReuse before that of its base. A controller's life begins with each spawn, after the
/// scripts have set the monster's values.
template <class Base, class Life>
class WithLife : public Base, public Life {
public:
    using Base::Base;
    using Base::Reset;

    void Reset() override {
        Base::Reset();
        static_cast<Life&>(*this) = Life();
    }
};

/// Whether a monster still lives the life in which this was made. Whatever hurts somebody may end the round, and then
/// the monster waits in its pool, or is another one already. A corpse is still the same.
///
///     const SameLife sameLife(*this);
///     StartAttack(0);
///     if (!sameLife) return;
class SameLife {
public:
    explicit SameLife(const AIServerObjectBase& monster) : m_Monster(monster), m_nIndex(monster.m_nAIIndex) {}
    explicit operator bool() const { return m_Monster.m_nAIIndex == m_nIndex; }

private:
    const AIServerObjectBase& m_Monster;  ///< the engine keeps a removed one to the end of the frame
    int m_nIndex;
};
