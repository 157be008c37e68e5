/*
 * Keeps one warhead registry that creates no warheads; client messages are ignored.
 */
#include "equipment/warheads.h"

[[gnu::weak]] WarheadRegistry& WarheadRegistry::GetInstance() {
    static WarheadRegistry object;
    return object;
}
[[gnu::weak]] void WarheadRegistry::OnClientFire(HOBJECT sender, MessageReader message) {}
[[gnu::weak]] void WarheadRegistry::OnClientBoom(HOBJECT sender, MessageReader message) {}
[[gnu::weak]] void WarheadRegistry::UpdateAll(float seconds) {}
[[gnu::weak]] void WarheadRegistry::ReleaseAll() {}
// False means no shot was made, matching Add, whose null result has to be checked before use.
[[gnu::weak]] bool WarheadRegistry::Fire(CCharacter* shooter, int kind, std::uint16_t weaponId) { return false; }
[[gnu::weak]] CWarhead* WarheadRegistry::Add(std::uint32_t shotKey, int kind) { return nullptr; }
