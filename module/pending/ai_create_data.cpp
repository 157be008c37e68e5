/*
 * Weak defaults without any records: Load still reports success, so callers learn of the lack from
 * Get's null.
 */
#include "data/ai_create_data.h"

[[gnu::weak]] bool AICreateDataManager::Load() { return true; }
[[gnu::weak]] void AICreateDataManager::Clear() {}
[[gnu::weak]] const AICreateData* AICreateDataManager::Get(int) const { return nullptr; }
[[gnu::weak]] bool FillAIModelCreateData(AICreateData&, int) { return false; }
[[gnu::weak]] int MapKindCode(int) { return 11; }
