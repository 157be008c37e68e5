/*
 * Creates and destroys the manager's owned helpers here, where their full types are known.
 */
#include "ai/object_manager.h"

#include "ai/body_grid.h"
#include "ai/chains.h"
#include "ai/spawn_work.h"

AIServerObjectManager::AIServerObjectManager()
    : m_pWork(std::make_unique<AISpawnWork>()), m_pChains(std::make_unique<AIChainGroups>(*this)) {}
AIServerObjectManager::~AIServerObjectManager() = default;
