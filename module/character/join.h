// How a player is described to those who don't know him yet.
#pragma once

class CCharacter;
struct GAMEPROTO_SC_PLAYERIN;

/// Fills in what the description says of every player. Lives, rage, charge shots and the echo are for those to add who
/// describe players to a newcomer.
void DescribePlayer(CCharacter& character, GAMEPROTO_SC_PLAYERIN& description);
