// The base of the monsters of the defence maps.
#pragma once

#include "ai/server_object_ex.h"

class AI2ServerObject : public AIServerObjectEx {};
