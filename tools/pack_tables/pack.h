// Makes packed tables out of readable ones. data/packed_text.h describes the format.
#pragma once

#include "data/packed_text.h"

#include <string>
#include <string_view>
#include <vector>

std::vector<std::byte> PackText(std::string_view text, const PackKey& key);

/// Puts blanks in the place of comments, which begin with "#" outside of quotes: the lines keep their numbers.
std::string BlankComments(std::string text);
