// Who leaves a match and comes back begins like everybody, but is paid for nothing twice and has no used items again.
#pragma once

class CCharacter;

/// Once he is reported. His items stay as he leaves them, too, until the server application seats him anew.
void RememberLeaver(const CCharacter& character);

bool HasBeenHere(int userNumber);  ///< and left

/// Once he has a place in the match again. Does nothing for others.
void WelcomeBack(CCharacter& character);

void ForgetLeavers();  ///< with the match
