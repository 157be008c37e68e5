#include "script/functions.h"

#include "script/binding.h"
#include "shell/globals.h"
#include "shell/random.h"

#include <cstdlib>

namespace {

constexpr std::size_t kLongestWeightList = 259;

void Log(const std::string& text) { g_pServer->Print(PrintLevel::Information, text); }

int RandomBelow(int limit) { return limit != 0 ? Rand() % limit : 0; }

/// Draws a place in a list of weights, "3,1,1". Empty ones don't count, and a weight of 0 is taken for 1.
int PickWeighted(const std::string& list) {
    WeightedVector<int> places;
    const std::string weights = list.substr(0, kLongestWeightList);
    int place = 0;
    for (std::size_t at = 0; (at = weights.find_first_not_of(',', at)) != std::string::npos;) {
        const auto weight = static_cast<int>(std::strtol(&weights[at], nullptr, 10));
        places.Add(weight != 0 ? weight : 1, place++);
        at = std::min(weights.find(',', at), weights.size());
    }
    return places.Pick();
}

}  // namespace

void BindScriptFunctions() {
    BindScriptFunction<Log>("log");
    BindScriptFunction<RandomBelow>("RAND");
    BindScriptFunction<PickWeighted>("WRAND");

    const HSQUIRRELVM machine = GetScriptMachine();
    const ScriptStack stack(machine);
    sq_pushconsttable(machine);
    PushScriptValue(machine, "VERSION");
    PushScriptValue(machine, "1.0.0");
    sq_newslot(machine, -3, SQFalse);
}
