// What nearly every test needs, precompiled.
#pragma once

#include "module/common_headers.h"

#include <gtest/gtest.h>
#include <filesystem>
#include <fstream>
