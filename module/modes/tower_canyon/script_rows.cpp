/*
 * Cuts a script's text at its commas and returns the parts in their order, with blanks around them
 * kept.
 */
#include "modes/tower_canyon/script_rows.h"

#include "script/script_host.h"

#include <sstream>

std::vector<std::string> ReadScriptRow(const std::string& name) {
    std::string text;
    GetScriptString(name, text);
    std::istringstream stream(text);
    std::vector<std::string> values;
    while (std::getline(stream, text, ','))
        if (!text.empty()) values.push_back(text);
    return values;
}
