// The steps in which a player joins: what he is told of the others, of the round and of the level. Only for first
// updates, which a client sends when it has loaded the level. Bodies: join.cpp, join_round.cpp
//
// What the round has become since its start belongs into DescribeRound, what a person looks like into DescribeRoles
// there. Before all this, at the entry, server/clients.cpp has told him the map and the room.
#pragma once

#include "engine/message.h"

class CCharacter;
class CPlayerObj;
struct GAMEPROTO_SC_PLAYERIN;

/// Answers the request: all steps, and what is the same in each mode.
bool OnFirstUpdate(CPlayerObj& player, MessageReader message);

void StartConnection(CPlayerObj& player);
/// Only those who were there before know the weapon of his character.
GAMEPROTO_SC_PLAYERIN DescribeForNewcomer(CCharacter& other);
void SendDescription(const CPlayerObj& player, GAMEPROTO_SC_PLAYERIN description);
void SendAnimations(const CPlayerObj& player, const CCharacter& other);
void DescribeLevel(CPlayerObj& player, bool isFirst);  ///< what its objects have become since the start of the round

void DescribeRound(CPlayerObj& player);
void SendAttachedEffectsTo(int slot);
