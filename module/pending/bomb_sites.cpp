/*
 * Weak defaults for a map without bomb sites: SetSite refuses, and point lookups find no site. The
 * ammo supply site passes its engine messages to BaseClass and counts no object as inside.
 */
#include "world/bomb_sites.h"

[[gnu::weak]] CBombSites& CBombSites::GetInstance() {
    static CBombSites object;
    return object;
}
[[gnu::weak]] void CBombSites::Clear() {}
[[gnu::weak]] bool CBombSites::SetSite(int index, HOBJECT object, const LTVector& halfExtents) { return false; }
[[gnu::weak]] void CBombSites::FillDefaultSites() {}
// On false, position keeps the caller's value.
[[gnu::weak]] bool CBombSites::GetSitePosition(int index, LTVector& position) const { return false; }
[[gnu::weak]] std::uint16_t CBombSites::FindSiteAt(const LTVector& point) const { return kNoSite; }
// Index 0 does not prove that a site exists; GetSitePosition still answers false for it.
[[gnu::weak]] int CBombSites::GetNearestSiteIndex(const LTVector& point) const { return 0; }
[[gnu::weak]] void CBombSites::SendToClient(HCLIENT client) {}
[[gnu::weak]] std::uint32_t AmmoSupplySite::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] bool AmmoSupplySite::IsInside(HOBJECT object) const { return false; }
