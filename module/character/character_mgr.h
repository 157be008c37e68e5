// The characters of the sixteen player slots. Monsters are not among them.
#pragma once

#include "character/character.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

class CPlayerObj;

/// A character's line on the score board. Of a user who doesn't take part, ping, kills and deaths are -2.
struct ScoreBoardRecord {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::string m_szName;  ///< at most 13 characters
    std::int32_t m_nHealth = 0;
    std::int32_t m_nPing = 0;
    std::int32_t m_nUserNumber = -1;
    std::uint8_t m_nRank = 0;
    std::int32_t m_nAIScore = 0;  ///< a tenth of the points for monsters
    ScoreBlock m_tScore{};        ///< as the character has it
};

/// CreateCharacter: character_creation.cpp
class CCharacterMgr {
public:
    // Look-ups answer null when there is nobody. "Human" here is a person, who may be watching only; those whom
    // FindNextHumanSlot finds and GetPlayerCharacterCount counts take part.

    CCharacter* GetCharacter(int slot) const;
    CCharacter* GetCharacterByHandle(HOBJECT object) const;
    CCharacter* GetCharacterByClient(HCLIENT client) const;
    CCharacter* GetFirstHumanCharacter() const;
    CCharacter* FindHumanByUsn(int userNumber) const;
    CPlayerObj* FindWatcherOf(int slot) const;  ///< a player whom the client in that slot checks
    CCharacter* GetRandomAliveHuman() const;
    std::uint8_t GetSlotIndex(const CCharacter* character) const;                         ///< 255 when it isn't here
    int FindUserSlotByUserId(std::string_view userId) const;                              ///< -1 for none
    std::uint8_t FindNextHumanSlot(int slotToSkip);                                       ///< in turn; 255 for none
    std::span<CCharacter* const, kMaxPlayers> GetSlots() const { return m_apCharacter; }  ///< with nulls

    int GetCharacterCount() const { return m_nCount; }
    int GetPlayerCharacterCount() const { return m_nHumanCount; }
    int CountCharactersInPlay() const;

    /// For a user who is known to the room. A client without one is dropped. The client is null, and the bot number
    /// counts, for a computer player.
    CCharacter* CreateCharacter(HCLIENT client, std::uint8_t team, CharacterKind kind, int botNumber);
    void SetCharacter(CCharacter* character, int slot);     ///< deletes whoever was there
    void RemoveCharacter(CCharacter* character, int slot);  ///< only empties the slot
    void DeleteCharacter(int slot);                         ///< with its weapons and its object
    void Forget(const CCharacter* character);               ///< from its destructor

    void UpdateReversePing(float seconds, int slot);
    int GetBonusPerPlayerNum(int extraPlayers) const;  ///< percent
    void ApplyItemBonusTotals(std::span<std::uint16_t, kMaxPlayers> totals);
    /// One record for each character, in the order of the slots. Answers how many.
    int WriteCharacterNames(std::span<ScoreBoardRecord, kMaxPlayers> out) const;
    int GetScoreRank(int slot) const;                              ///< from 0, by kills
    int GetCharacterTypeByDressItems(const UserInfo* user) const;  ///< -1 for none

private:
    std::array<CCharacter*, kMaxPlayers> m_apCharacter{};
    int m_nCount = 0;
    int m_nHumanCount = 0;
    int m_nCursor = 0;              ///< of FindNextHumanSlot
    float m_fReversePingTimer = 0;  ///< seconds; -1 once the notice has gone out
};

/// Tells the observers whose attack has hit. Body: notices.cpp
void SendAttackSuccessToPlayers(std::uint8_t attacker);
