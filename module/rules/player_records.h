// What the round keeps about players and their teams, for those who know a slot, a character or its handle. Null or 255
// for none.
#pragma once

#include "engine/types.h"

#include <cstdint>

class CCharacter;
class CEPMgr;
class CRoundTeamTable;
struct RespawnInfo;

RespawnInfo* GetRespawnRecordOfSlot(int slot);
CRoundTeamTable* GetTeamTable();
CEPMgr* GetRoundRecordBlock();
std::uint8_t GetTeamOfSlotIndex(int slot);
std::uint8_t GetTeamRecordOfCharacter(const CCharacter* character);
std::uint8_t GetTeamOfCharacterHandle(HOBJECT object);
