// How scripts are stored so that nobody reads them by chance: letters stand for 6 bits each, the highest first, and
// every letter is combined with a key byte. Other bytes between them mean nothing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

struct ScriptCipher {
    std::uint8_t key = 0;
    std::string letters;  ///< 64, for the values 0 to 63
};

/// Two hexadecimal digits, and the letters. Without any the key is 0, the letters are A to Z, a to z, 0 to 9, + and /.
ScriptCipher ParseScriptCipher(std::string_view key, std::string_view letters);

std::string DescrambleScript(std::string_view bytes, const ScriptCipher& cipher);
std::string ScrambleScript(std::string_view text, const ScriptCipher& cipher);
