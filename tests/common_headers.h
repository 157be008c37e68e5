// What nearly every test needs, precompiled.
#pragma once

#include "engine/common_headers.h"
#include "protocol/message_class.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
