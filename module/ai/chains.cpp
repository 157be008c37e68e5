/*
 * Ties AIChainGroups to its manager and defaults its destructor out of line.
 */
#include "ai/chains.h"

AIChainGroups::AIChainGroups(AIServerObjectManager& manager) : m_Manager(manager) {}
AIChainGroups::~AIChainGroups() = default;
