// Characters whom the round manager knows.
#pragma once

#include "shell/room_info.h"
#include "tests/support/fighters.h"

// Enter leaves a character that counts as alive: AddPlayer signs him up first, then team, respawn
// flags and m_bAlive are written directly, so they hold whatever AddPlayer has put there. Slots
// must be valid indexes.
class RoundFixture : public FightFixture {
protected:
    /// Alive in the round.
    template <class Character = CCharacter>
    Character& Enter(std::uint8_t slot, std::uint8_t team) {
        Character& character = Add<Character>(slot, team);
        EXPECT_TRUE(g_pRoundMgr->AddPlayer(slot, &character, team, false));
        g_pRoundMgr->m_TeamTable.m_Slots[slot].m_nTeam = team;
        RespawnInfo& record = g_pRoundMgr->m_RespawnInfo[slot];
        record.m_bReady = record.m_bInRound = true;
        record.m_bDead = false;
        character.m_bAlive = true;
        return character;
    }
};
