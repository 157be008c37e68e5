#include "modes/wave/damage_observers.h"

[[gnu::weak]] DamageObserverRegistry& DamageObserverRegistry::GetInstance() {
    static DamageObserverRegistry registry;
    return registry;
}
[[gnu::weak]] void DamageObserverRegistry::NotifyDamage(HOBJECT victim, HOBJECT attacker, DamageStruct& hit) {}
