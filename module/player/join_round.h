// What a player who joins is told of a round that is going on. Only for join.cpp.
#pragma once

class CPlayerObj;

void DescribeRound(CPlayerObj& player);
void SendAttachedEffectsTo(int slot);
