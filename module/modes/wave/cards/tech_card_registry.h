// Which player has which card: the one in force, and the one that is set aside while a temporary card stands in for it.
#pragma once

#include "engine/types.h"
#include "modes/wave/cards/tech_card.h"

#include <cstdint>

TechCard* FindSavedTechCard(HOBJECT player);
bool IsCardType(std::uint16_t type);      ///< there is such a card
bool IsBaseCardType(std::uint16_t type);  ///< one that a Joker can draw

// These take the old card away. False, and no card, for a type that there isn't.

bool ReplaceTechCard(CCharacter* player, std::uint16_t type);
/// For one use; a Joker card draws another type. `previous` hands its flag on and may be null.
bool SwapToTemporaryCard(CCharacter* player, std::uint16_t type, const TechCard* previous);

void RemoveTechCard(HOBJECT player);
void RemoveSavedTechCard(HOBJECT player);
void EndTechCardContinuous(HOBJECT player, std::uint8_t reason);
void StopTechCardActive(HOBJECT player);
void ForgetCoolDowns(HOBJECT player);  ///< of the cards that he had before: in a new life all are ready

// The course of a match.

void CreateTechCardsForMatch();
void ReleaseTechCards();
void UpdateTechCards(float seconds);
void ReloadTechCardScripts();
void OnTechCardLogIn(HCLIENT client, std::uint8_t slot);
void OnTechCardLogOut(HCLIENT client, std::uint8_t slot);
