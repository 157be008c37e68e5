// Managers of level objects that nobody enters yet.
#include "ai/level/event_objects.h"
#include "modes/kings/map_point.h"
#include "modes/wave/buff_manager.h"

[[gnu::weak]] void CreateAIEventObject() {}
[[gnu::weak]] void DestroyAIEventObject() {}
[[gnu::weak]] void CreateDropBoxHandler() {}
[[gnu::weak]] void DestroyDropBoxHandler() {}
[[gnu::weak]] void SendAIEventStateTo(HCLIENT client) {}
[[gnu::weak]] void PlayAICutScene(int scene) {}
[[gnu::weak]] void SendDropBoxesTo(HCLIENT client, bool joinedLate) {}
[[gnu::weak]] bool g_bUnlimitedTackle = false;
[[gnu::weak]] bool g_bUnlimitedRoundKick = false;

[[gnu::weak]] void KingsMapPointRegistry::Clear() {}

[[gnu::weak]] CBuffManager& CBuffManager::GetInstance() {
    static CBuffManager manager;
    return manager;
}
[[gnu::weak]] CBuffBase* CBuffManager::FindBuffById(std::uint32_t id) { return nullptr; }
[[gnu::weak]] void CBuffManager::DispelAll(HOBJECT target, int mode) {}
[[gnu::weak]] void CBuffManager::Clear() {}
