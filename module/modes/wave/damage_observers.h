// Who wants to hear of the damage that others take.
#pragma once

#include "engine/types.h"

#include <vector>

class BaseClass;
struct DamageStruct;

class DamageObserver {
public:
    virtual ~DamageObserver();  ///< leaves the registry

    /// Before the hit takes health; may change it.
    virtual void OnDamaged(BaseClass* victim, HOBJECT attacker, DamageStruct& hit) {}
};

/// Damage within a team is nobody's business.
class DamageObserverRegistry {
public:
    static DamageObserverRegistry& GetInstance();

    void Register(HOBJECT watched, DamageObserver& observer);
    void Unregister(HOBJECT watched, const DamageObserver& observer);  ///< once, if he is registered more than once
    void UnregisterPlayer(int slot);                                   ///< nobody watches him any more
    void UnregisterObserver(const DamageObserver& observer);
    void Clear() { m_Entries.clear(); }

    void NotifyDamage(HOBJECT victim, HOBJECT attacker, DamageStruct& hit);  ///< before the hit takes health

private:
    struct Entry {
        HOBJECT m_hWatched;
        DamageObserver* m_pObserver;
    };
    std::vector<Entry> m_Entries;  ///< in the order in which they came
};
