#pragma once

#include "character/character.h"

class CPlayerObj : public CCharacter {};
