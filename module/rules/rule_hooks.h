#pragma once

#include "engine/types.h"


