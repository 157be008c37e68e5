// Sums of whole numbers that tables, scripts or orders name.
#ifndef SHELL_CAPPED_SUM_H
#define SHELL_CAPPED_SUM_H

#include <algorithm>
#include <cstdint>
#include <limits>

/// The nearest number that there is: whoever has the most points keeps them, however many more he gets.
constexpr std::int32_t CappedSum(std::int32_t value, std::int64_t more) {
    using Limits = std::numeric_limits<std::int32_t>;
    return static_cast<std::int32_t>(std::clamp<std::int64_t>(value + more, Limits::min(), Limits::max()));
}

#endif
