// Matches against monsters, for everybody outside their rules.
#pragma once

#include "engine/types.h"
#include "shell/globals.h"
#include "shell/numbers.h"

#include <cstdint>
#include <string_view>

void SendAIModeNotice(int slot);      ///< of unlimited ammunition, to a player or, with -1, to all
bool IsAttackableAIKind(int aiKind);  ///< defence weapons leave some monsters alone

inline constexpr int kLogTagAI3 = 3;  ///< names mode and player before the text
void AIModePlayerLog(int slot, int tag, std::string_view text);

/// Weapon id of a rocket launcher with rules of its own. The scripts name it.
extern std::uint16_t g_nSpecialRpgKnifeWeapon;
void ReadSpecialRpgKnifeWeaponIndex();
