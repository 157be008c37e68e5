// What nearly every test needs, precompiled.
#pragma once

#include "engine/common_headers.h"

#include <gtest/gtest.h>
