/*
 * Keeps the set of bombs that are still to go off and forwards air strikes to the
 * FighterBomberManager singleton. Init and Clear empty the set but leave the id counter running.
 */
#include "modes/aimode/ai_mode_support.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "modes/wave/strikes/fighter_bomber.h"
#include "shell/globals.h"

void AIModeSupport::Init() { m_Bombs.clear(); }

void AIModeSupport::Update() { FighterBomberManager::GetInstance().Update(); }

void AIModeSupport::Clear() {
    m_Bombs.clear();
    FighterBomberManager::GetInstance().Clear();
}

void AIModeSupport::StartAirStrike(CCharacter* owner, int bossDamage, int score) {
    AIServerObject* const boss = g_pAIServerObjectManager ? g_pAIServerObjectManager->FindBossAIObject() : nullptr;
    // Without an owner or a boss the call does nothing.
    if (owner && boss) FighterBomberManager::GetInstance().CallStrikeEC(owner, boss->GetPosition(), bossDamage, score);
}

// With the counter at 4 it registers 4 and 5 and returns 4; after 65535 the ids go on at 0.
std::uint16_t AIModeSupport::RegisterBombs() {
    const std::uint16_t first = m_nNextBomb;
    for (int i = 0; i < 2; ++i) m_Bombs.insert(m_nNextBomb++);
    return first;
}

int AIModeSupport::GetBombCount() const { return static_cast<int>(m_Bombs.size()); }

void AIModeSupport::OnBombExploded(std::uint16_t bomb) { m_Bombs.erase(bomb); }
