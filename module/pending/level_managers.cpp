// Managers of level objects that nobody enters yet.
#include "ai/level/event_objects.h"
#include "modes/wave/buff_manager.h"


[[gnu::weak]] CBuffManager& CBuffManager::GetInstance() {
    static CBuffManager manager;
    return manager;
}
[[gnu::weak]] CBuffBase* CBuffManager::FindBuffById(std::uint32_t id) { return nullptr; }
[[gnu::weak]] void CBuffManager::DispelAll(HOBJECT target, int mode) {}
[[gnu::weak]] void CBuffManager::Clear() {}
