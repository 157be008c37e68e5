#include "world/damage_site.h"

[[gnu::weak]] std::uint32_t DamageSite::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] std::uint32_t DamageSite::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    return BaseClass::ObjectMessageFn(sender, message);
}
[[gnu::weak]] void DamageSite::SetOn(bool on) {}
