#include "equipment/explosive.h"

[[gnu::weak]] std::uint32_t CExplosive::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] void CExplosive::Reset() {}
[[gnu::weak]] bool CExplosive::Plant(const LTVector& position, const LTRotation& rotation, std::uint8_t planter,
                                     int planterUserNumber, bool keepPosition) {
    return false;
}
[[gnu::weak]] void CExplosive::Update() {}
[[gnu::weak]] void CExplosive::Explode() {}
[[gnu::weak]] void CExplosive::DefuseSuccess(int userNumber) {}
[[gnu::weak]] bool CExplosive::IsDefusingUser(std::uint8_t slot) const { return false; }
[[gnu::weak]] bool CExplosive::CanStartDefuse(const LTVector& position) const { return false; }
[[gnu::weak]] bool CExplosive::IsDefuserOutOfRange(std::uint8_t slot, const LTVector& position) const { return false; }
[[gnu::weak]] bool CExplosive::CheckDetected(const LTVector& position) { return false; }
[[gnu::weak]] void CExplosive::AnnouncePlanted() {}
[[gnu::weak]] void CExplosive::AnnounceReset() {}
[[gnu::weak]] float GetBombTime() { return 0; }
