/*
 * Provides weak script functions that run no script and find no value. Loading, running and lookup
 * calls that return a bool report false, while CallScript and the setup functions return silently.
 */
#include "script/script_host.h"

[[gnu::weak]] void InitScriptVM() {}
[[gnu::weak]] void RegisterScriptClasses() {}
[[gnu::weak]] void ReleaseScriptVM() {}
[[gnu::weak]] bool LoadScriptFile(std::string_view) { return false; }
[[gnu::weak]] void LoadScriptFileLowercase(std::string_view) {}
[[gnu::weak]] bool RunScriptString(std::string_view) { return false; }
// On false the output keeps its earlier value: a variable preset to 5 is still 5, so callers can
// place a default there first. The float, string and class lookups behave the same way.
[[gnu::weak]] bool GetScriptInt(std::string_view, std::int32_t&) { return false; }
[[gnu::weak]] bool GetScriptFloat(std::string_view, float&) { return false; }
[[gnu::weak]] bool GetScriptString(std::string_view, std::string&) { return false; }
[[gnu::weak]] bool GetScriptClassInt(std::string_view, std::string_view, int&) { return false; }
[[gnu::weak]] bool GetScriptClassFloat(std::string_view, std::string_view, float&) { return false; }
[[gnu::weak]] bool GetScriptClassString(std::string_view, std::string_view, std::string&) { return false; }
[[gnu::weak]] void CallScript(std::string_view, std::string_view, std::initializer_list<ScriptArgument>) {}
