/*
 * Weak defaults that keep no camping record, so Update returns 0 each time. The manager is a
 * function-local static, built on first use and then shared.
 */
#include "world/camping_region.h"

[[gnu::weak]] void Damage_CampingRecord::Init(HOBJECT character) {}
[[gnu::weak]] void Damage_CampingRecord::OnRespawn() {}
[[gnu::weak]] void Damage_CampingRecord::Reset() {}
[[gnu::weak]] void Damage_CampingRecord::SetInside(bool inside) {}
[[gnu::weak]] int Damage_CampingRecord::Update() { return 0; }
[[gnu::weak]] Damage_CampingRegionManager& Damage_CampingRegionManager::GetInstance() {
    static Damage_CampingRegionManager object;
    return object;
}
