// Senders that ask for characters. Those that don't stand in shell/senders.h.
#pragma once

#include "engine/message.h"
#include "engine/server.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <string_view>

class CCharacter;
struct DamageStruct;

/// To the player whose object it is, not to a computer player. To everybody when no character has the handle.
void SendToPlayer(MessageReader message, HOBJECT player, Delivery delivery = Delivery::Guaranteed);

/// Health of a monster or structure, in matches against monsters. Attacker and damage may be null.
void SendHPInfo(HOBJECT object, int health, std::uint8_t attackerSlot, bool hit, CCharacter* attacker,
                const DamageStruct* damage);

void SendAliveStates();  ///< to everybody: who of the sixteen lives

/// Health, kills and deaths of all sixteen. Body: spectators.cpp
void SendPlayerInfoTo(const CCharacter& observer);

// Sounds by name. The last argument is the slot that does NOT hear it.
void SendPlaySound(std::string_view sound, HOBJECT object, std::uint8_t excludedSlot = kNoPlayer);
void SendPlaySoundAt(std::string_view sound, const LTVector& position, std::uint8_t excludedSlot = kNoPlayer);

// Of one boss.
void SendJumaBackSound(std::string_view sound, HOBJECT object, bool flag);
void SendJumaElectricAttackEffect(std::int8_t value);
