#pragma once

#include "engine/object.h"

class WaveVolume : public BaseClass {};
