// The steps in which a player joins: what he is told of the others, of the round and of the level. Only for first
// updates. Bodies: join.cpp, join_round.cpp
#pragma once

class CCharacter;
class CPlayerObj;
struct GAMEPROTO_SC_PLAYERIN;

void StartConnection(CPlayerObj& player);
/// Only those who were there before know the weapon of his character.
GAMEPROTO_SC_PLAYERIN DescribeForNewcomer(CCharacter& other);
void SendDescription(const CPlayerObj& player, GAMEPROTO_SC_PLAYERIN description);
void SendAnimations(const CPlayerObj& player, const CCharacter& other);
void DescribeLevel(CPlayerObj& player, bool isFirst);  ///< what its objects have become since the start of the round

void DescribeRound(CPlayerObj& player);
void SendAttachedEffectsTo(int slot);
