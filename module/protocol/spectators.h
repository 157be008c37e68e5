// What the spectating server gets beside messages that the clients know.
#pragma once

#include "protocol/message_class.h"

#include <array>

/// Messages between the two have numbers of their own, of 16 bits.
enum SpectatorMessage : std::uint16_t {
    kSpectatorsAskForMatch = 0,
    kSpectatorsGetMatch = 1,
    kSpectatorsReportCount = 4,
};

/// A player at the moment when the spectators come.
struct CharacterInformation {
    struct Dress {
        std::uint8_t m_nPlace = 0;
        std::int32_t m_nItem = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nPlace, 8);
            ar.Bits(m_nItem, 32);
        }
    };
    struct Item {
        std::uint16_t m_nType = 0;
        std::int32_t m_nValue = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nType, 16);
            ar.Bits(m_nValue, 32);
        }
    };

    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nTeam = kNoTeam;
    std::int32_t m_nCharacterItem = 0;
    HOBJECT m_hObject;
    bool m_bComputer = false;
    MessageList<Dress, 7> m_Dress;
    std::int32_t m_nUserNumber = -1;
    MessageText<13> m_Name;
    HOBJECT m_hWeapon;
    std::uint16_t m_nWeaponId = kNoWeapon;
    MessageList<Item, 30> m_Items;
    std::array<std::uint32_t, 2> m_nAccessoryValue{};
    bool m_bAlive = false;
    LTVector m_vPosition;
    LTVector m_vAngles;  ///< pitch, yaw, roll
    std::uint8_t m_nSniperZoom = 0;
    std::uint8_t m_nRank = 0;
    std::array<std::uint8_t, 34> m_ClientBlock{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nTeam, 8);
        ar.Bits(m_nCharacterItem, 32);
        ar.Object(m_hObject);
        ar.Flag(m_bComputer);
        ar.List(m_Dress, 8);
        ar.Bits(m_nUserNumber, 32);
        ar.Text(m_Name);
        ar.Object(m_hWeapon);
        ar.Bits(m_nWeaponId, 16);
        ar.List(m_Items, 8);
        for (std::uint32_t& value : m_nAccessoryValue) ar.Bits(value, 32);
        ar.Flag(m_bAlive);
        ar.Raw(m_vPosition);
        ar.Raw(m_vAngles);
        ar.Bits(m_nSniperZoom, 8);
        ar.Bits(m_nRank, 8);
        ar.Raw(m_ClientBlock);
    }
};
