// Who leaves a match and comes back finds what he had, and not what newcomers get.
#pragma once

class CCharacter;

/// Once he is reported. His items stay as he leaves them, too, until the server application seats him anew.
void RememberLeaver(const CCharacter& character);

bool HasBeenHere(int userNumber);  ///< and left

/// Whether he had no life left when he went.
bool HasDiedForGood(int userNumber);

/// Once he has a place in the match again. Does nothing for others.
void WelcomeBack(CCharacter& character);

void ForgetLeavers();        ///< with the match
void RenewLivesOfLeavers();  ///< as everybody's
