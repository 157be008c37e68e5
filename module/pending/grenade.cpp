#include "equipment/grenade.h"

[[gnu::weak]] std::uint32_t CGrenade::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] void CGrenade::Update() {}
[[gnu::weak]] void CGrenade::OnTouch(const Contact& contact) {}
[[gnu::weak]] void CGrenade::Explode() {}
[[gnu::weak]] LTVector ProjectOntoNormal(const LTVector& v, const LTVector& normal) { return {}; }
