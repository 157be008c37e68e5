#include "world/jump_stand.h"

[[gnu::weak]] void JumpStand::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {
    WaveVolume::OnPrecreate(info, createdFrom);
}
[[gnu::weak]] void JumpStand::OnAllObjectsCreated() {}
[[gnu::weak]] bool JumpStand::CanEnter(HOBJECT object) { return false; }
[[gnu::weak]] void JumpStand::OnEnter(HOBJECT object, float force) {}
[[gnu::weak]] void JumpStand::OnLeave(HOBJECT object) {}
[[gnu::weak]] void JumpStand::Register() {}
[[gnu::weak]] void JumpStand::SendCreateMessage() {}
[[gnu::weak]] bool JumpStand::FindUser(const CCharacter* character, bool remove) { return false; }
[[gnu::weak]] void JumpStand::RemoveUser(std::uint8_t slot) {}
[[gnu::weak]] void AI3JumpStand::OnPrecreate(ObjectCreateInfo& info, float createdFrom) {
    WaveVolume::OnPrecreate(info, createdFrom);
}
[[gnu::weak]] void AI3JumpStand::OnUpdate() {}
[[gnu::weak]] void AI3JumpStand::Register() {}
[[gnu::weak]] void AI3JumpStand::SendCreateMessage() {}
[[gnu::weak]] void AI3JumpStand::SetEnabled(bool on) {}
[[gnu::weak]] void AI3JumpStand::StartUse(bool on, std::uint8_t slot, float seconds) {}
[[gnu::weak]] void AI3JumpStand::Update(float seconds) {}
