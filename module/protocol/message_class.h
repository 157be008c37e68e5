#pragma once

#include "engine/message.h"


