// What the records of data tables are made of: plain values, because servers on one machine share the records.
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

/// A text in a field of `Size` bytes, filled up with zeros. What doesn't fit is cut; the last byte stays zero.
template <std::size_t Size, std::size_t Capacity = Size - 1>
struct FixedText {
    std::array<char, Size> m_Text{};

    constexpr FixedText() = default;
    constexpr FixedText(const char* text) { *this = std::string_view(text); }
    constexpr FixedText(std::string_view text) { *this = text; }
    constexpr FixedText& operator=(std::string_view text) {
        const std::size_t length = std::min({text.size(), text.find('\0'), Capacity});
        std::fill(std::copy_n(text.begin(), length, m_Text.begin()), m_Text.end(), '\0');
        return *this;
    }

    constexpr std::string_view View() const {
        return {m_Text.data(),
                static_cast<std::size_t>(std::find(m_Text.begin(), m_Text.end(), '\0') - m_Text.begin())};
    }
    constexpr operator std::string_view() const { return View(); }
    constexpr const char* c_str() const requires(Capacity < Size) { return m_Text.data(); }
    constexpr bool empty() const { return m_Text.front() == '\0'; }
    friend constexpr bool operator==(const FixedText& a, std::string_view b) { return a.View() == b; }
};

template <std::size_t Size, std::size_t Capacity, std::size_t OtherSize, std::size_t OtherCapacity>
constexpr bool operator==(const FixedText<Size, Capacity>& a, const FixedText<OtherSize, OtherCapacity>& b) {
    return a.View() == b.View();
}

/// A text that may fill its whole field, without a zero at the end.
template <std::size_t Size>
using FullText = FixedText<Size, Size>;

/// The start value of every element of a list.
template <class Value>
struct Every {
    Value value;

    template <class Element, std::size_t Count>
    constexpr operator std::array<Element, Count>() const {
        std::array<Element, Count> list{};
        list.fill(static_cast<Element>(value));
        return list;
    }
};
