// Whether all floats of a message are numbers. A client can send others, and they spread: what is compared with them is
// false, what is reckoned with them is none either. So it is with the distance between places that are too far away.
#pragma once

#include "protocol/message_fields.h"
#include "shell/math.h"

#include <cmath>

/// An archive like those in message_fields.h.
class NumberCheck : public ListFields<NumberCheck> {
public:
    static constexpr bool kReads = false;

    bool Result() const { return m_bRight; }

    void Float(float value) { m_bRight &= std::isfinite(value); }
    void Position(const LTVector& vector) { m_bRight &= std::isfinite(4 * VectorLengthSqr(vector)); }
    void Direction(const LTVector& vector) { Position(vector); }
    void Rotation(const LTRotation& r) { m_bRight &= IsFinite({r.x, r.y, r.z}) && std::isfinite(r.w); }
    void Raw(const LTVector& vector) { Position(vector); }
    void Raw(const LTRotation& rotation) { Rotation(rotation); }

    // Numbers in any case.
    void Flag(bool) {}
    template <class T>
    void Bits(const T&, BitWidth) {}
    template <class T>
    void Bits64(const T&) {}
    void Whole(float, BitWidth) {}
    void Player5(std::uint8_t) {}
    void Object(HOBJECT) {}
    template <std::size_t kCapacity>
    void Text(const MessageText<kCapacity>&) {}
    template <std::size_t kSize>
    void Raw(const std::array<std::uint8_t, kSize>&) {}

    template <class T, std::size_t kCapacity>
    std::uint32_t Count(const MessageList<T, kCapacity>& list, BitWidth) {
        return static_cast<std::uint32_t>(list.size());
    }
    template <class T, std::size_t kCapacity, class Layout>
    void Elements(MessageList<T, kCapacity>& list, std::uint32_t, const Layout& layout) {
        for (T& element : list) layout(element);
    }

private:
    bool m_bRight = true;
};

template <class Message>
bool HasOnlyNumbers(Message& message) {
    NumberCheck ar;
    message.BeforeHeader(ar);
    message.Fields(ar);
    message.AfterCheck(ar);
    return ar.Result();
}
