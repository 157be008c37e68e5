/*
 * Adds three things to the common monster manager: pooled classes chosen by object type, a list of
 * decoys, and a flag on the shared arena rule when a boss dies. The rule acts on that flag in its
 * own update.
 */
#include "modes/aimode/arena_manager.h"

#include "ai/server_object_base.h"
#include "ai/states/node_states.h"
#include "data/ai_tables.h"
#include "modes/aimode/arena_bosses.h"
#include "modes/aimode/arena_rule.h"
#include "rules/rule_object.h"
#include "shell/globals.h"

#include <algorithm>

bool BossAIServerObjectManager::Init() {
    const bool isReady = AIServerObjectManager::Init();
    // Built even when the base reports failure; the result is the base's alone.
    BuildBonusRoundPatterns();
    return isReady;
}

void BossAIServerObjectManager::Clear() {
    AIServerObjectManager::Clear();
    m_Decoys.clear();
}

void BossAIServerObjectManager::OnAIObjectDied(AIServerObjectBase* object) {
    AIServerObjectManager::OnAIObjectDied(object);
    if (object && object->m_bBossHP)
        static_cast<BossarenaGameRule&>(RuleObject<BossarenaGameRule>()).m_bBossDied = true;
}

std::string BossAIServerObjectManager::GetPooledClass(int objectTypeId) const {
    const auto type = FindAIObjectTypeRow(objectTypeId);
    // The type's class is used only if the server knows it; otherwise the base chooses.
    return type && g_pServer->FindClass(type->strClassName) ? type->strClassName
                                                            : AIServerObjectManager::GetPooledClass(objectTypeId);
}

void BossAIServerObjectManager::AddDecoy(HOBJECT decoy) {
    // A decoy added twice keeps its first place.
    if (!std::ranges::count(m_Decoys, decoy)) m_Decoys.push_back(decoy);
}

void BossAIServerObjectManager::RemoveDecoy(HOBJECT decoy) { std::erase(m_Decoys, decoy); }

const std::vector<HOBJECT>* GetArenaDecoys(const AIServerObjectManager* manager) {
    const auto* const arena = dynamic_cast<const BossAIServerObjectManager*>(manager);
    // Points into the manager, so it mustn't outlive it.
    return arena ? &arena->GetDecoys() : nullptr;
}
