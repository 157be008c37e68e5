// The whole file goes with the first line of the real class.
#include "modes/wave/wave_object.h"

std::uint32_t WaveObject::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    return LevelObject::ObjectMessageFn(sender, message);
}
void WaveObject::TakeDamage(HOBJECT, DamageStruct&) {}
void WaveObject::OnPrecreate(ObjectCreateInfo&, bool) {}
void WaveObject::OnUpdate() {}
void WaveObject::OnAllObjectsCreated() {}
void WaveObject::OnDestroyed(HOBJECT, const DamageStruct&) {}
