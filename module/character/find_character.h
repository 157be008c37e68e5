// Characters, for those who know a handle or a slot. Null, -1 or no client for none.
#pragma once

#include "engine/types.h"

class CCharacter;

CCharacter* FindCharacterById(HOBJECT object);
CCharacter* GetCharacterInSlot(int slot);
bool IsCharacterComputerSlot(HOBJECT object);
int GetUserNumberOfCharacter(const CCharacter* character);
/// Under which a match remembers what somebody has taken, found or used, also when he comes back: his user number, or
/// his slot where he has none.
int GetUserKey(const CCharacter& player);
HCLIENT GetClientOf(const CCharacter* character);  ///< null for a computer player, and for nobody
HCLIENT GetHostClient();                           ///< the client that acts for the server application
