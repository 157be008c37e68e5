#pragma once

#include "engine/object.h"

class CExplosive : public BaseClass {};
