/*
 * Keeps the pointer to its owner, and does nothing else when it is made or destroyed.
 */
#include "ai/inventory.h"

AIInventory::AIInventory(AIServerObjectEx* owner) : m_pOwner(owner) {}
AIInventory::~AIInventory() = default;
