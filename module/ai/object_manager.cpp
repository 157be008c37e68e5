#include "ai/object_manager.h"

#include "ai/body_grid.h"

AIServerObjectManager::AIServerObjectManager() = default;
AIServerObjectManager::~AIServerObjectManager() = default;
