// Which kind of mutant a player may ask for.
#pragma once

class CCharacter;

/// He has to grow into a higher grade than his own, and bosses are made by the rules. Body: nano.cpp
bool MayChooseKind(const CCharacter& mutant, int nanoId);
