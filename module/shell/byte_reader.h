// Binary files, number after number.
#pragma once

#include "engine/server.h"

#include <cstddef>
#include <cstring>
#include <span>
#include <vector>

/// All that the file holds, as a text or a vector of bytes.
template <class Bytes>
Bytes ReadWhole(DataStream& file) {
    file.Seek(0);
    Bytes bytes(file.Length(), typename Bytes::value_type{});
    bytes.resize(file.Read(bytes.data(), bytes.size()));
    return bytes;
}

/// Little-endian numbers, as far as there are any. Plain structures are read as they lie in memory.
class ByteReader {
public:
    explicit ByteReader(std::span<const std::byte> bytes) : m_Bytes(bytes) {}

    template <class Number>
    bool Read(Number& out) {
        if (m_Bytes.size() < sizeof out) return false;
        std::memcpy(&out, m_Bytes.data(), sizeof out);
        m_Bytes = m_Bytes.subspan(sizeof out);
        return true;
    }
    /// False, and nothing is read, when there aren't that many. Counts below 0 are such.
    template <class Number, class Count>
    bool ReadList(std::vector<Number>& out, Count count) {
        if (!Fits(count, sizeof(Number))) return false;
        out.resize(static_cast<std::size_t>(count));
        if (!out.empty()) std::memcpy(out.data(), m_Bytes.data(), out.size() * sizeof(Number));
        return Skip(out.size() * sizeof(Number));
    }
    bool Skip(std::size_t bytes) {
        if (m_Bytes.size() < bytes) return false;
        m_Bytes = m_Bytes.subspan(bytes);
        return true;
    }

    std::size_t Rest() const { return m_Bytes.size(); }
    /// Whether the rest can hold that many records of at least `size` bytes.
    template <class Count>
    bool Fits(Count count, std::size_t size) const {
        return !(count < Count{}) && static_cast<std::size_t>(count) <= m_Bytes.size() / size;
    }

private:
    std::span<const std::byte> m_Bytes;
};
