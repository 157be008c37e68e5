/*
 * Defines a Wave volume that tracks no objects: touches are not recorded, so membership tests
 * fail.
 */
#include "world/volume.h"

// Passes the message to the base class unchanged; this body does not call the other handlers
// itself.
[[gnu::weak]] std::uint32_t WaveVolume::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] void WaveVolume::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {}
[[gnu::weak]] void WaveVolume::OnUpdate() {}
[[gnu::weak]] void WaveVolume::OnTouch(HOBJECT object, float force) {}
[[gnu::weak]] void WaveVolume::OnAllObjectsCreated() {}
[[gnu::weak]] void WaveVolume::ReadProp(ObjectCreateInfo& info) {}
[[gnu::weak]] void WaveVolume::RemoveObject(HOBJECT object) {}
[[gnu::weak]] bool WaveVolume::IsTouching(HOBJECT object) const { return false; }
// An empty handle means not found, in line with IsTouching.
[[gnu::weak]] HOBJECT WaveVolume::FindObject(HOBJECT object) const { return {}; }
[[gnu::weak]] void WaveVolume::ClearObjects() {}
