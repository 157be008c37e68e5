#include "data/ai_create_data.h"

AICreateDataManager::AICreateDataManager() = default;
AICreateDataManager::~AICreateDataManager() = default;
