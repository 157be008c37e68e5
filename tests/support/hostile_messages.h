// Messages as a client that wants to do harm makes them up: right in form and wild in content, damaged, or nonsense.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <random>
#include <vector>

/// What the client knows of the match. With it, some of what he makes up is nearly honest.
struct HostileSender {
    struct Character {
        HOBJECT object;
        LTVector position;
        int aiIndex = -1;  ///< of a monster
    };

    std::uint8_t sequence = 0;  ///< that the module expects of him next
    std::uint8_t slot = 0;
    int weaponSlot = 0;
    std::uint16_t weaponId = kNoWeapon;  ///< in hand
    std::uint16_t weaponHandle = kNoWeapon;
    LTVector position;
    std::vector<Character> characters;  ///< all, he himself among them, and what players have placed
};

HostileSender GetKnowledge(std::uint8_t slot);

class HostileMessages {
public:
    explicit HostileMessages(unsigned seed) : m_Random(seed) {}

    MessageReader Next(const HostileSender& sender);          ///< good until the next one
    MessageReader NextForCards(const HostileSender& sender);  ///< in the Wave modes
    /// What a client has said in a match, with changes or without.
    MessageReader Repeat(MessageReader recorded, const HostileSender& sender);
    int LastNumber() const { return m_nNumber; }

    std::uint32_t Below(std::uint32_t limit) { return static_cast<std::uint32_t>(m_Random() % limit); }
    template <class T>
    const T& OneOf(const std::vector<T>& choices) {
        return choices[Below(static_cast<std::uint32_t>(choices.size()))];
    }

private:
    MessageReader Keep(const MessageWriter& message);
    void Damage();

    std::mt19937 m_Random;
    std::array<std::uint32_t, 6> m_anSubjects{};  ///< places in the list of known messages
    std::vector<std::byte> m_Bytes;
    std::size_t m_nBits = 0;
    int m_nNumber = 0;
};
