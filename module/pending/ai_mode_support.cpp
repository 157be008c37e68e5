/*
 * Weak defaults under which air strikes have no effect. No bomb is registered, so RegisterBombs
 * and GetBombCount agree on 0.
 */
#include "modes/aimode/ai_mode_support.h"

[[gnu::weak]] void AIModeSupport::Init() {}
[[gnu::weak]] void AIModeSupport::Update() {}
[[gnu::weak]] void AIModeSupport::Clear() {}
[[gnu::weak]] void AIModeSupport::StartAirStrike(CCharacter* owner, int bossDamage, int score) {}
[[gnu::weak]] std::uint16_t AIModeSupport::RegisterBombs() { return 0; }
[[gnu::weak]] int AIModeSupport::GetBombCount() const { return 0; }
[[gnu::weak]] void AIModeSupport::OnBombExploded(std::uint16_t bomb) {}
