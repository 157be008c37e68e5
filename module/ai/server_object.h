#pragma once

#include "character/character.h"

class AIServerObjectBase : public CCharacter {};
class AIServerObject : public CCharacter {};
