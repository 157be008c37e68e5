#pragma once

#include "engine/types.h"

struct DamageStruct;
