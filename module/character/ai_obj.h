#pragma once

#include "character/character.h"

class CAIObj : public CCharacter {};
