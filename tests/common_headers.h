// What nearly every test needs, precompiled.
#pragma once

#include "module/common_headers.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
