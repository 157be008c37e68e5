#include "character/character_mgr.h"

#include <algorithm>

void CCharacterMgr::Forget(const CCharacter* character) {
    const auto slot = std::ranges::find(m_apCharacter, character);
    if (slot == m_apCharacter.end()) return;
    *slot = nullptr;
    --m_nCount;
    if (character->IsHuman()) --m_nHumanCount;
}
