// Messages of the checks for cheats: what the clients measure, and what they answer.
#pragma once

#include "protocol/message_class.h"

/// Limits for the checks that a client runs itself. Each type has its own values.
struct GAMEPROTO_SC_HACK_PARAMETER : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_HACK_PARAMETER, Check::On> {
    std::uint8_t m_nType = 0;
    MessageList<float, 7> m_fValues;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nType, 8);
        ar.List(m_fValues, 8, [&](auto& value) { ar.Float(value); });
    }
};

/// A client's verdict on another player, in answer to several kinds of checks.
struct GAMEPROTO_CS_HACK_VERIFICATION_ACK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_HACK_VERIFICATION_ACK, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nValue = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nValue, 8);
    }
};

/// Asks a client to work out another player's shot again.
struct GAMEPROTO_SC_DAMAGEHACK_VERIFICATION_REQ
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DAMAGEHACK_VERIFICATION_REQ, Check::Off> {
    std::uint8_t m_nAttacker = kNoPlayer;
    LTVector m_vStart;
    LTVector m_vHit;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint8_t m_nDamage = 0;
    std::uint8_t m_nHitKind = 0;
    std::uint32_t m_nClientValue = 0;  ///< passed on as the shot had it

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAttacker, 8);
        ar.Raw(m_vStart);
        ar.Raw(m_vHit);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nDamage, 8);
        ar.Bits(m_nHitKind, 8);
        ar.Bits(m_nClientValue, 32);
    }
};

/// The damage that a client has worked out for a character. Clients stop at 8 entries of 4 values, whatever they
/// announce; all numbers of values stand before the first value.
struct GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    MessageList<MessageList<std::uint16_t, 4>, 8> m_Entries;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        const std::uint32_t entries = std::min(ar.Count(m_Entries, 8), 8u);
        ar.Elements(m_Entries, entries, [&](auto& values) { values.resize(std::min(ar.Count(values, 8), 4u)); });
        for (auto& values : m_Entries) {
            for (std::uint16_t& value : values) ar.Bits(value, 16);
        }
    }
};

/// How much a client shows through smoke (kind 1: the weapon's id, then the opacity) or of a flash (kind 2: the other
/// way round).
struct GAMEPROTO_CS_PARA_CHECK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_PARA_CHECK, Check::On> {
    std::uint8_t m_nKind = 0;
    float m_fFirst = 0;
    float m_fSecond = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Float(m_fFirst);
        ar.Float(m_fSecond);
    }
};

/// What a client finds in its own files, items and clothes. The type says which of the lists matter.
struct GAMEPROTO_CS_CHECK_TEX : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_CHECK_TEX, Check::On> {
    static constexpr std::size_t kRecordValues = 10;

    std::uint8_t m_nType = 255;
    std::uint16_t m_nWeaponId = kNoWeapon;
    MessageList<MessageText<16>, 8> m_Checksums;
    MessageList<std::uint16_t, 30> m_FuncItems;
    std::array<std::uint16_t, 7> m_nDressItems{};  ///< kNoItem for none
    std::int16_t m_nRecordCount = 0;               ///< of resource records, as the client says it
    MessageList<std::array<std::uint16_t, kRecordValues>, 4096 / kRecordValues> m_Records;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nType, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.List(m_Checksums, 8, [&](auto& checksum) { ar.Text(checksum); });
        ar.List(m_FuncItems, 8, [&](auto& item) { ar.Bits(item, 16); });
        for (std::uint16_t& value : m_nDressItems) ar.Bits(value, 16);
        m_nRecordCount = static_cast<std::int16_t>(ar.Count(m_Records, 16));
        ar.Elements(m_Records, std::max<std::int16_t>(m_nRecordCount, 0), [&](auto& record) {
            for (std::uint16_t& value : record) ar.Bits(value, 16);
        });
    }
};

/// A client has seen somebody pick up a weapon that lay elsewhere.
struct GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_DROPPED_WEAPONHACKCHECK, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vDropped;
    LTVector m_vPickedUp;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vDropped);
        ar.Raw(m_vPickedUp);
        ar.Flag(m_bFlag);
    }
};
