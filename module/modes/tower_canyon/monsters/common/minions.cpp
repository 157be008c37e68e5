/*
 * Makes a monster by kind and name, places it and strips it of rewards, so that a caller gets a
 * summoned one in a single call.
 */
#include "modes/tower_canyon/monsters/common/minions.h"

#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/server_object.h"

AI3ServerObject* CreateMinion(int kindId, std::string_view name) {
    AI3ServerObjectManager* const monsters = GetAI3Manager();
    return monsters ? dynamic_cast<AI3ServerObject*>(monsters->CreateAI3Object(kindId, name, name)) : nullptr;
}

void EarnsNothing(AI3ServerObject& minion) {
    minion.m_AIData.fKillExperience = 0;
    minion.m_bScoreDamage = false;
}

AI3ServerObject* CallMinion(int kindId, std::string_view name, const LTVector& position, const LTRotation& rotation) {
    AI3ServerObject* const minion = CreateMinion(kindId, name);
    if (!minion) return nullptr;
    // The manager can't be null here: without one CreateMinion would have returned null.
    GetAI3Manager()->PlaceAt(*minion, position, rotation);
    EarnsNothing(*minion);
    minion->m_bSummoned = true;
    return minion;
}
