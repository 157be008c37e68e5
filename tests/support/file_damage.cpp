/*
 * Damages the contents of a file at random: Bytes works on raw bytes, Text on numbers, lists and
 * lines, with a turn of Bytes now and then. The draws go through Below to one generator, so the
 * same seed and the same order of calls give the same damage. Both take the contents by value and
 * return the changed copy.
 */
#include "tests/support/file_damage.h"

#include <algorithm>
#include <string_view>

namespace {

constexpr std::string_view kDigits = "0123456789";

}  // namespace

std::string FileDamage::Bytes(std::string file) {
    // For 5 bytes the place is 0 to 4 and the length 1 to 5; an empty file gives 0 and 1, which
    // the string calls below accept, since they clip lengths at the end.
    const std::size_t place = Below(file.size()), length = 1 + Below(std::min<std::size_t>(file.size(), 200));
    switch (Below(5)) {
        case 0: file.resize(place); break;
        case 1: file.insert(place, file.substr(place, length)); break;
        case 2: file.erase(place, length); break;
        default:
            for (std::size_t flips = 1 + Below(4); flips > 0 && !file.empty(); --flips)
                file[Below(file.size())] ^= static_cast<char>(1 << Below(8));
    }
    return file;
}

std::string FileDamage::Text(std::string file) {
    for (std::size_t changes = 1 + Below(6); changes > 0; --changes) {
        switch (Below(8)) {
            case 0: file = Bytes(std::move(file)); break;
            case 1: EmptyList(file); break;
            case 2: DropLine(file); break;
            default: ReplaceNumber(file);
        }
    }
    return file;
}

std::string FileDamage::Number() {
    constexpr std::string_view kNumbers[] = {
        "-1",    "0",   "1",   "2147483647", "-2147483648", "4294967296", "255",     "65535", "65536", "1e38", "-1e38",
        "1e-40", "nan", "inf", "-2",         "-inf",        "0.001",      "1000000", "16",    "",      "x"};
    return std::string(kNumbers[Below(std::size(kNumbers))]);
}

void FileDamage::ReplaceNumber(std::string& file) {
    // The search can begin inside a number: from the third digit of "1234" only "34" is replaced.
    const std::size_t start = file.find_first_of(kDigits, Below(file.size()));
    if (start == file.npos) return;
    const std::size_t end = std::min(file.find_first_not_of("0123456789.", start), file.size());
    const bool isNegative = start > 0 && file[start - 1] == '-';
    // A minus sign goes with its digits: in "x=-12" start is 3, and three characters from 2 on are
    // replaced.
    file.replace(start - isNegative, end - start + isNegative, Number());
}

void FileDamage::EmptyList(std::string& file) {
    const std::size_t start = file.find('(', Below(file.size())), end = file.find(')', start);
    if (start != file.npos && end != file.npos) file.erase(start + 1, end - start - 1);
}

void FileDamage::DropLine(std::string& file) {
    // Takes a line with the newline before it: "a\nb\nc" becomes "a\nc". The first line therefore
    // stays.
    const std::size_t start = file.find('\n', Below(file.size()));
    if (start != file.npos) file.erase(start, std::min(file.find('\n', start + 1), file.size()) - start);
}
