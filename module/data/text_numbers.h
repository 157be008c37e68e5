// Numbers out of texts that people have written. Blanks and a sign may stand before a number, and what follows it
// doesn't count; a text without a number gives 0.
#pragma once

#include <cstdint>
#include <string_view>

std::int64_t ParseWhole(std::string_view text);
std::int32_t ParseInt(std::string_view text);  ///< the nearest one when it doesn't fit
double ParseReal(std::string_view text);       ///< never infinite, and always a number
bool IsNumber(std::string_view text);          ///< the whole text is one, blanks around it aside
