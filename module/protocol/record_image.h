// Records that the hosting server application takes as they lie in memory: little-endian, every value at its fixed
// place, every byte of the gaps a named zero. Their classes are therefore plain memory without padding, which
// `IsRecordImage` checks.
#pragma once

#include "data/record_types.h"
#include "engine/message.h"
#include "protocol/message_fields.h"
#include "protocol/server_app.h"
#include "shell/numbers.h"

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <string_view>
#include <type_traits>

template <class T>
using PerSlot = std::array<T, kMaxPlayers>;

/// The place of the engine's own message fields, which are of no use to anybody else.
using ImageHeader = std::array<std::uint8_t, 20>;

template <std::size_t kBytes>
using ImageGap = std::array<std::uint8_t, kBytes>;

/// What was done with a weapon, and against its bearer.
struct ReportedWeaponUse {
    std::int16_t m_nWeaponId = 0;
    std::int16_t m_nKills = 0;
    std::uint32_t m_nDeaths = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nKills, 16);
        ar.Bits(m_nDeaths, 32);
    }
};

/// What a player did in a Wave match.
struct ReportedWaveStats {
    std::uint32_t m_nDmgToPlayer = 0;
    std::uint32_t m_nDmgToNPC = 0;
    std::uint32_t m_nDmgToBD = 0;
    std::uint32_t m_nDmgFromPlayer = 0;
    std::uint32_t m_nDmgFromNPC = 0;
    std::uint16_t m_nUseSkill = 0;
    std::uint16_t m_nMortarKill = 0;
    std::uint16_t m_nAirStrikeKill = 0;
    std::uint8_t m_nMortarDeath = 0;
    std::uint8_t m_nAirStrikeDeath = 0;
    std::uint8_t m_nMortarUse = 0;
    std::uint8_t m_nMortarBrekDB = 0;
    ImageGap<2> m_Gap{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDmgToPlayer, 32);
        ar.Bits(m_nDmgToNPC, 32);
        ar.Bits(m_nDmgToBD, 32);
        ar.Bits(m_nDmgFromPlayer, 32);
        ar.Bits(m_nDmgFromNPC, 32);
        ar.Bits(m_nUseSkill, 16);
        ar.Bits(m_nMortarKill, 16);
        ar.Bits(m_nAirStrikeKill, 16);
        ar.Bits(m_nMortarDeath, 8);
        ar.Bits(m_nAirStrikeDeath, 8);
        ar.Bits(m_nMortarUse, 8);
        ar.Bits(m_nMortarBrekDB, 8);
    }
};

// Several fields of one width.

template <class Archive, class T, std::size_t kCount>
void AllBits(Archive& ar, std::array<T, kCount>& values, BitWidth width) {
    for (T& value : values) ar.Bits(value, width);
}
template <class Archive, std::size_t kCount>
void AllFlags(Archive& ar, std::array<bool, kCount>& values) {
    for (bool& value : values) ar.Flag(value);
}

template <class Archive, std::size_t kSize, std::size_t kCapacity>
void TextField(Archive& ar, FixedText<kSize, kCapacity>& field) {
    MessageText<kCapacity> text = field.View();
    ar.Text(text);
    if constexpr (Archive::kReads) field = std::string_view(text);
}

template <class Image, std::size_t kBytes>
inline constexpr bool IsRecordImage =
    sizeof(Image) ==
    kBytes&& std::is_standard_layout_v<Image>&& std::has_unique_object_representations_v<Image>&& std::endian::native
    == std::endian::little;

/// For the server application: a notice with the record as it lies there.
template <class Image>
MessageWriter PackImage(AppNotice notice, const Image& image) {
    static_assert(std::has_unique_object_representations_v<Image>);
    MessageWriter message = Pack(notice);
    message.WriteRaw(&image, sizeof(Image) * 8);
    return message;
}
