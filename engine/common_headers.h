// What nearly every source file needs. It is precompiled; files include what they use all the same.
// Those of our own have include guards in place of #pragma once: the compiler cache may hand out a precompiled header
// that another checkout has made, and then their paths and times don't tell the compiler that it has read them.
#pragma once

#include "engine/host_table.h"
#include "engine/message.h"
#include "engine/object.h"
#include "engine/server.h"
#include "engine/types.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <boost/container/static_vector.hpp>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <random>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>
