// The machine itself: its start and end, and the loading of scripts.

#include "script/script_host.h"

#include "data/ini_reader.h"
#include "data/text_values.h"
#include "script/binding.h"
#include "script/functions.h"
#include "script/scramble.h"
#include "shell/byte_reader.h"
#include "shell/globals.h"
#include "shell/log.h"

#include <squirrel3/sqstdaux.h>
#include <squirrel3/sqstdblob.h>
#include <squirrel3/sqstdio.h>
#include <squirrel3/sqstdmath.h>
#include <squirrel3/sqstdstring.h>
#include <squirrel3/sqstdsystem.h>

#include <algorithm>
#include <array>
#include <cstdarg>
#include <cstdio>
#include <optional>

namespace {

constexpr SQInteger kStackSize = 1024;

HSQUIRRELVM s_Machine = nullptr;
// Set by InitScriptVM before any script is loaded, and used by ReadSource.
ScriptCipher s_Cipher;

/// The engine begins a new line each time, so line ends at either end are left out.
void Print(PrintLevel level, const char* format, std::va_list values) {
    std::array<char, 2048> line{};  // what is longer is cut
    std::vsnprintf(line.data(), line.size(), format, values);
    std::string_view text = line.data();
    // Of a text of line ends alone nothing is left: the first search finds no place and min takes
    // off the whole length, then npos + 1 is 0.
    text.remove_prefix(std::min(text.find_first_not_of('\n'), text.size()));
    text = text.substr(0, text.find_last_not_of('\n') + 1);
    if (!text.empty()) g_pServer->Print(level, text);
}

// The machine's print callbacks aren't told a level, so each level has a function of its own.
template <PrintLevel level>
void ScriptPrint(HSQUIRRELVM, const SQChar* format, ...) {
    std::va_list values;
    va_start(values, format);
    Print(level, format, values);
    va_end(values);
}

void RegisterLibraries() {
    const ScriptStack stack(s_Machine);
    // Each library registers itself in the table on top of the stack.
    sq_pushroottable(s_Machine);
    sqstd_register_bloblib(s_Machine);
    sqstd_register_iolib(s_Machine);
    sqstd_register_systemlib(s_Machine);
    sqstd_register_mathlib(s_Machine);
    sqstd_register_stringlib(s_Machine);
}

struct ScriptSource {
    std::string path;
    std::string text;
};

std::optional<std::string> ReadFile(const std::string& path) {
    const std::unique_ptr<DataStream> stream = g_pServer->OpenDataFile(path);
    if (!stream) return {};
    return ReadWhole<std::string>(*stream);
}

// The path in the answer is that of the file that was read, so errors name the scrambled one where
// it was taken.
std::optional<ScriptSource> ReadSource(std::string_view path) {
    const std::string plain(path), scrambled = plain + ".enc";
    if (const auto bytes = ReadFile(scrambled)) return ScriptSource{scrambled, DescrambleScript(*bytes, s_Cipher)};
    if (auto text = ReadFile(plain)) return ScriptSource{plain, std::move(*text)};
    return {};
}

bool Compile(const ScriptSource& source) { return CompileScript(s_Machine, source.text, source.path.c_str()); }

// Needs the compiled script on top of the stack. The root table is what the script works on, and
// counts as the one argument. The script may have defined names that were missing, so the list of
// those begins anew, even after an error.
bool RunCompiled() {
    sq_pushroottable(s_Machine);
    const bool isDone = CallScriptClosure(s_Machine, 1);
    ForgetMissingScriptNames();
    return isDone;
}

bool Run(const ScriptSource& source) {
    const ScriptStack stack(s_Machine);
    return Compile(source) && RunCompiled();
}

std::string GetLastError() {
    const ScriptStack stack(s_Machine);
    sq_getlasterror(s_Machine);
    return ReadScriptText(s_Machine, -1);
}

}  // namespace

HSQUIRRELVM GetScriptMachine() { return s_Machine; }

void InitScriptVM() {
    // A second start closes the machine of the first, which would be lost otherwise.
    ReleaseScriptVM();
    CIniReader settings;
    settings.Load(".\\Setting.ini", CIniReader::Echo::Off);
    s_Cipher =
        ParseScriptCipher(settings.GetString("GameMgmt", "ScriptKey"), settings.GetString("GameMgmt", "ScriptLetters"));

    s_Machine = sq_open(kStackSize);
    // Line events are compiled into a script, so this has to be on before the first one is.
    sq_enabledebuginfo(s_Machine, SQTrue);  // the hook of machine.cpp hears of each line
    sq_setprintfunc(s_Machine, ScriptPrint<PrintLevel::Information>, ScriptPrint<PrintLevel::Error>);
    RegisterLibraries();
    sqstd_seterrorhandlers(s_Machine);
    BindScriptFunctions();
}

void ReleaseScriptVM() {
    if (!s_Machine) return;
    ForgetMissingScriptNames();
    ForgetScriptTypes();
    // s_Machine is null before the closing begins, so whatever asks GetScriptMachine during it
    // finds none.
    CloseScriptMachine(std::exchange(s_Machine, nullptr));
}

bool LoadScriptFile(std::string_view path) {
    if (!s_Machine) return false;
    const std::optional<ScriptSource> source = ReadSource(path);
    if (!source) return false;
    const ScriptStack stack(s_Machine);
    // Compiling and running are apart here, unlike in Run, because GetLastError is wanted for a
    // failed compile alone: CallScriptClosure has already printed what fails later.
    if (!Compile(*source)) {
        PrintLog(PrintLevel::Error, "%s : %s", source->path, GetLastError());
        return false;
    }
    return RunCompiled();
}

void LoadScriptFileLowercase(std::string_view path) {
    if (!s_Machine) return;
    std::optional<ScriptSource> source = ReadSource(path);
    if (!source) return;
    // Texts in quotes are changed as well, and names in scripts are case-sensitive: what the file
    // calls Monster_HP is found only as monster_hp.
    source->text = ToLowerCopy(source->text);
    if (!Run(*source)) PrintLog(PrintLevel::Error, "'%s' Script Error!", path);
}

// The path is empty, so errors in such a text come without a file name. Without a machine the
// answer is false, and nothing is compiled.
bool RunScriptString(std::string_view text) { return s_Machine && Run({"", std::string(text)}); }
