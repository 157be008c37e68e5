// Files as a full disk, a bad copy or a slip of the keyboard leaves them.
#pragma once

#include <cstddef>
#include <random>
#include <string>

class FileDamage {
public:
    explicit FileDamage(unsigned seed) : m_Random(seed) {}

    std::string Bytes(std::string file);  ///< bits flipped, cut, a piece doubled or lost
    std::string Text(std::string file);   ///< also extreme numbers, empty lists, lines that are gone
    std::string Number();                 ///< that nobody expects

    std::size_t Below(std::size_t limit) { return limit == 0 ? 0 : m_Random() % limit; }

private:
    void ReplaceNumber(std::string& file);
    void EmptyList(std::string& file);
    void DropLine(std::string& file);

    std::mt19937 m_Random;
};
