// Values of the scripts for bots. Many names aren't there, which is no fault.
#pragma once

#include "data/text_values.h"
#include "script/script_host.h"

#include <string>
#include <string_view>
#include <vector>

inline std::string ReadBotText(std::string_view name) {
    std::string text;
    if (HasScriptValue(name)) GetScriptString(name, text);
    return text;
}

inline std::vector<int> ReadBotNumbers(std::string_view name) { return ParseIntList(ReadBotText(name)); }

inline int ReadBotNumber(std::string_view name) {
    int number = 0;
    if (HasScriptValue(name)) GetScriptInt(name, number);
    return number;
}
