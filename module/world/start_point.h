#pragma once

#include "engine/object.h"

class GameStartPoint : public BaseClass {};
