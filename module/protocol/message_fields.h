// The three archives that run through the fields of a message class: one reads, one writes, one prints. What each
// function is for stands at the top of message_class.h.
#ifndef PROTOCOL_MESSAGE_FIELDS_H
#define PROTOCOL_MESSAGE_FIELDS_H

#include "engine/message.h"
#include "engine/types.h"

#include <algorithm>
#include <array>
#include <boost/container/static_vector.hpp>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

/// A text inside a message. What is longer than `kCapacity` letters is cut.
template <std::size_t kCapacity>
class MessageText {
public:
    static constexpr std::size_t kMaxLength = kCapacity;

    MessageText() = default;
    // Not explicit, so that a sender can put a literal or a std::string straight into a message
    // field.
    template <std::convertible_to<std::string_view> Text>
    MessageText(const Text& text) {
        // With a capacity of 13, a text of 15 letters loses its last two. The letters behind the
        // kept ones stay 0.
        const std::string_view kept = std::string_view(text).substr(0, kCapacity);
        std::copy(kept.begin(), kept.end(), m_Letters.begin());
    }

    const char* c_str() const { return m_Letters.data(); }
    // Ends at the first zero letter, so a text with a zero in the middle compares, travels and
    // prints only up to there.
    operator std::string_view() const { return m_Letters.data(); }
    friend bool operator==(const MessageText& text, std::string_view other) { return std::string_view(text) == other; }

private:
    // One letter more than the capacity, all zero at first. The constructor never fills the last
    // one, and c_str relies on it as the end of the text.
    std::array<char, kCapacity + 1> m_Letters{};
};

/// The width of a field, checked when the program is compiled.
struct BitWidth {
    unsigned count;
    // Being consteval, it takes only widths known at compile time, and reaching the throw stops
    // the build. This also keeps 0 out, for which FieldReader::Bits would shift by 32, and that is
    // undefined.
    consteval BitWidth(unsigned bits) : count(bits) {
        if (bits < 1 || bits > 32) throw "a field has 1 to 32 bits";
    }
};

// Numbers of 8 bytes don't fit and go through Bits64; floats go through Float or Whole.
template <class T>
concept BitField = (std::integral<T> || std::is_enum_v<T>)&&sizeof(T) <= 4;

// Keeps its elements inside the message object. Its capacity is fixed, so whoever adds elements
// has to look at the size first.
template <class T, std::size_t kCapacity>
using MessageList = boost::container::static_vector<T, kCapacity>;

/// What lists are for all three: a count, and elements.
template <class Archive>
class ListFields {
public:
    template <class T, std::size_t kCapacity, class Layout>
    void List(MessageList<T, kCapacity>& list, BitWidth width, const Layout& layout) {
        // Count has to run before Elements, and does so as its argument. Both come from the
        // archive itself, so one List serves for reading, writing and printing.
        Ar().Elements(list, Ar().Count(list, width), layout);
    }
    template <class T, std::size_t kCapacity>
    void List(MessageList<T, kCapacity>& list, BitWidth width) {
        List(list, width, [this](T& element) { element.Fields(Ar()); });
    }

    template <class T, std::size_t kCapacity, class Layout>
    void BoundedList(MessageList<T, kCapacity>& list, BitWidth width, const Layout& layout) {
        // Matters when reading: with room for 50 and 60 announced, 50 elements are read and the
        // next field starts right behind them. List would read all 60 and keep 50. Which one is
        // right depends on what the sender writes. When writing, the list never holds more than
        // its capacity, so the limit changes nothing.
        Ar().Elements(list, std::min<std::uint32_t>(Ar().Count(list, width), kCapacity), layout);
    }
    template <class T, std::size_t kCapacity>
    void BoundedList(MessageList<T, kCapacity>& list, BitWidth width) {
        BoundedList(list, width, [this](T& element) { element.Fields(Ar()); });
    }

private:
    // Holds only as long as an archive passes itself as the template argument, as the three below
    // do.
    Archive& Ar() { return static_cast<Archive&>(*this); }
};

// Fills the fields from a message. Its functions take references where the writer takes values,
// which is why Fields must hand over the members themselves and not copies.
class FieldReader : public ListFields<FieldReader> {
public:
    static constexpr bool kReads = true;

    explicit FieldReader(MessageReader& message) : m_Message(message) {}

    void Flag(bool& value) { value = m_Message.ReadBits(1) != 0; }
    template <BitField T>
    void Bits(T& value, BitWidth width) {
        const std::uint32_t bits = m_Message.ReadBits(width.count);
        if constexpr (std::signed_integral<T>) {
            const unsigned unused = 32 - width.count;
            // Moves the field's top bit to the top of 32 bits and back, which copies the sign into
            // the bits above. In 8 bits, 0xFE becomes 0xFE000000 and then -2. With 32 bits the
            // shift is 0 and nothing changes.
            value = static_cast<T>(static_cast<std::int32_t>(bits << unused) >> unused);
        } else {
            value = static_cast<T>(bits);
        }
    }
    template <std::integral T>
    requires(sizeof(T) == 8) void Bits64(T& value) { value = static_cast<T>(m_Message.ReadBits64()); }
    void Float(float& value) { value = m_Message.ReadFloat(); }
    void Whole(float& value, BitWidth width) {
        std::int32_t whole = 0;
        // Reads into a signed number, so that a negative whole part comes back negative. The
        // fraction didn't travel.
        Bits(whole, width);
        value = static_cast<float>(whole);
    }
    void Player5(std::uint8_t& player);
    void Object(HOBJECT& object) { object = m_Message.ReadObject(); }
    template <std::size_t kCapacity>
    void Text(MessageText<kCapacity>& text) {
        text = m_Message.ReadString(kCapacity);
    }
    void Position(LTVector& vector) { vector = m_Message.ReadPosition(); }
    void Direction(LTVector& vector) { vector = m_Message.ReadDirection(); }
    void Rotation(LTRotation& rotation) { rotation = m_Message.ReadRotation(); }
    void Raw(LTVector& vector) { m_Message.ReadRaw(&vector, 96); }
    void Raw(LTRotation& rotation) { m_Message.ReadRaw(&rotation, 128); }
    template <std::size_t kSize>
    void Raw(std::array<std::uint8_t, kSize>& bytes) {
        m_Message.ReadRaw(bytes.data(), kSize * 8);
    }

    // Gives back what the message announces, which can be more than the list holds. Code that uses
    // the number itself has to allow for that.
    template <class T, std::size_t kCapacity>
    std::uint32_t Count(const MessageList<T, kCapacity>&, BitWidth width) {
        return m_Message.ReadBits(width.count);
    }
    template <class T, std::size_t kCapacity, class Layout>
    void Elements(MessageList<T, kCapacity>& list, std::uint32_t count, const Layout& layout) {
        // What the list held before must not mix with what is read.
        list.clear();
        // The end of the message stops the loop too, so a huge count in a short message costs no
        // more than the elements that are there.
        for (; count > 0 && !m_Message.IsPastEnd(); --count) {
            T element{};
            layout(element);
            // Elements beyond the capacity are still read, so that the fields behind the list stay
            // in place; they just aren't kept. The second condition drops an element in whose
            // middle the message ended.
            if (list.size() < kCapacity && !m_Message.IsPastEnd()) list.push_back(element);
        }
    }

private:
    MessageReader& m_Message;
};

class FieldWriter : public ListFields<FieldWriter> {
public:
    static constexpr bool kReads = false;

    explicit FieldWriter(MessageWriter& message) : m_Message(message) {}

    void Flag(bool value) { m_Message.WriteBits(value, 1); }
    template <BitField T>
    void Bits(T value, BitWidth width) {
        m_Message.WriteBits(static_cast<std::uint32_t>(value), width.count);
    }
    template <std::integral T>
    requires(sizeof(T) == 8) void Bits64(T value) { m_Message.WriteBits64(static_cast<std::uint64_t>(value)); }
    void Float(float value) { m_Message.WriteFloat(value); }
    void Whole(float value, BitWidth width);
    // The low five bits of 255 are all set, which makes 31, and FieldReader::Player5 turns that
    // back into kNoPlayer.
    void Player5(std::uint8_t player) { m_Message.WriteBits(player, 5); }
    void Object(HOBJECT object) { m_Message.WriteObject(object); }
    template <std::size_t kCapacity>
    void Text(const MessageText<kCapacity>& text) {
        m_Message.WriteString(text);
    }
    void Position(const LTVector& vector) { m_Message.WritePosition(vector); }
    void Direction(const LTVector& vector) { m_Message.WriteDirection(vector); }
    void Rotation(const LTRotation& rotation) { m_Message.WriteRotation(rotation); }
    void Raw(const LTVector& vector) { m_Message.WriteRaw(&vector, 96); }
    void Raw(const LTRotation& rotation) { m_Message.WriteRaw(&rotation, 128); }
    template <std::size_t kSize>
    void Raw(const std::array<std::uint8_t, kSize>& bytes) {
        m_Message.WriteRaw(bytes.data(), kSize * 8);
    }

    /// No more than the width can announce.
    template <class T, std::size_t kCapacity>
    std::uint32_t Count(const MessageList<T, kCapacity>& list, BitWidth width) {
        // In 8 bits at most 255 can be announced, so a list of 300 goes out as 255. The limit is
        // worked out in 64 bits because a width of 32 would overflow a 32-bit shift.
        const auto count = static_cast<std::uint32_t>(std::min<std::uint64_t>(list.size(), (1ull << width.count) - 1));
        m_Message.WriteBits(count, width.count);
        return count;
    }
    template <class T, std::size_t kCapacity, class Layout>
    void Elements(MessageList<T, kCapacity>& list, std::uint32_t count, const Layout& layout) {
        // The count is the one announced, or fewer where the message class says so, and elements
        // beyond it are left out. The second condition keeps a count larger than the list from
        // reaching past its end.
        for (std::uint32_t i = 0; i < count && i < list.size(); ++i) layout(list[i]);
    }

private:
    MessageWriter& m_Message;
};

// Builds one line of text: the name, then each value with a space in front. It shows what the
// members hold, which can differ from what travels.
class FieldPrinter : public ListFields<FieldPrinter> {
public:
    static constexpr bool kReads = false;

    explicit FieldPrinter(std::string_view name) : m_Text(name) {}

    // Moves the text out, so it can only be called on a printer that is given up, as Describe
    // does.
    std::string Result() && { return std::move(m_Text); }

    void Flag(bool value) { AddWhole(value); }
    template <BitField T>
    void Bits(T value, BitWidth) {
        AddWhole(static_cast<std::int64_t>(value));
    }
    template <std::integral T>
    requires(sizeof(T) == 8) void Bits64(T value) { AddWhole(static_cast<std::int64_t>(value)); }
    void Float(float value) { AddFloat(value); }
    // Prints the fraction as well, though the writer cuts it: 2.7 is shown as 2.7 and travels as
    // 2.
    void Whole(float value, BitWidth) { Float(value); }
    void Player5(std::uint8_t player) { AddWhole(player); }
    void Object(HOBJECT object) { AddWhole(object.id); }
    template <std::size_t kCapacity>
    void Text(const MessageText<kCapacity>& text) {
        AddText(text);
    }
    void Position(const LTVector& vector);
    void Direction(const LTVector& vector) { Position(vector); }
    void Rotation(const LTRotation& rotation);
    void Raw(const LTVector& vector) { Position(vector); }
    void Raw(const LTRotation& rotation) { Rotation(rotation); }
    template <std::size_t kSize>
    void Raw(const std::array<std::uint8_t, kSize>& bytes) {
        for (const std::uint8_t byte : bytes) AddWhole(byte);
    }

    template <class T, std::size_t kCapacity>
    std::uint32_t Count(const MessageList<T, kCapacity>& list, BitWidth) {
        return static_cast<std::uint32_t>(list.size());
    }
    // Leaves the count aside and prints the whole list in brackets, also where the writer would
    // send fewer elements or none.
    template <class T, std::size_t kCapacity, class Layout>
    void Elements(MessageList<T, kCapacity>& list, std::uint32_t, const Layout& layout) {
        m_Text += " [";
        for (T& element : list) layout(element);
        m_Text += " ]";
    }

private:
    void AddWhole(std::int64_t value);
    void AddFloat(float value);
    void AddText(std::string_view text);

    std::string m_Text;
};

#endif
