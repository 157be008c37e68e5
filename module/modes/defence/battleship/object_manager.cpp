/*
 * Leaves the sending to the base class and, when that succeeds without a particular client, tells
 * the rule the monster's AI index.
 */
#include "modes/defence/battleship/object_manager.h"

#include "ai/server_object_base.h"
#include "protocol/object_messages.h"
#include "world/level_object.h"

bool AI2BattleShipServerObjectManager::SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) {
    if (!AI2ServerObjectManager::SendAIAdd(object, client, catchUp)) return false;
    if (!client) TellRule(Pack(MonsterAnnouncedMessage{.m_nAIIndex = object->GetAIIndex()}), {});
    return true;
}
