#pragma once

#include "engine/object.h"

class CCharacter : public BaseClass {};
