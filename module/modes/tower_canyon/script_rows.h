// Lists in the scripts of tower and canyon are texts, whose commas part their values.
#pragma once

#include <string>
#include <vector>

std::vector<std::string> ReadScriptRow(const std::string& name);  ///< empty values are left out
