/*
 * Gathers the living players once in slot order, then hands them out at random without repeats.
 */
#include "ai/skills/living_players.h"

#include "ai/skills/skill_routines.h"
#include "character/find_character.h"
#include "shell/random.h"

LivingPlayers::LivingPlayers(int lastSlot) {
    for (int slot = kFirstAIModeSlot; slot <= lastSlot; ++slot)
        if (CCharacter* const player = GetCharacterInSlot(slot); IsAliveTarget(player)) m_Players[m_nCount++] = player;
}

CCharacter* LivingPlayers::Draw() {
    if (m_nCount == 0) return nullptr;
    const auto drawn = m_Players.begin() + Rand() % static_cast<int>(m_nCount);
    CCharacter* const player = *drawn;
    // Closes the gap so that slot order survives. Drawing the second of three moves the third down
    // and leaves two.
    std::move(drawn + 1, m_Players.begin() + static_cast<std::ptrdiff_t>(m_nCount--), drawn);
    return player;
}
