// Messages as a client that wants to do harm makes them up: right in form and wild in content, damaged, or nonsense.
#pragma once

#include "engine/message.h"

#include <cstdint>
#include <random>
#include <vector>

class HostileMessages {
public:
    explicit HostileMessages(unsigned seed) : m_Random(seed) {}

    /// `sequence` is what the module expects next of that client; most messages have it right.
    MessageReader Next(std::uint8_t sequence);  ///< good until the next one
    int LastNumber() const { return m_nNumber; }
    std::uint32_t Below(std::uint32_t limit) { return static_cast<std::uint32_t>(m_Random() % limit); }

private:
    void Damage();

    std::mt19937 m_Random;
    std::vector<std::byte> m_Bytes;
    std::size_t m_nBits = 0;
    int m_nNumber = 0;
};
