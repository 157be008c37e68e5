#pragma once

#include "engine/types.h"

class IRoundEndEvent {};
