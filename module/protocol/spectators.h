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

struct GAMEPROTO_SBC_SPECTATOR_BASICINFO_SYNC : GAMEPROTO_SC_COMMON<GAMEPROTO_SBC_SPECTATOR_BASICINFO_SYNC> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nArmor = 0;
    std::int32_t m_nHealth = 0;
    std::int32_t m_nKills = 0;
    std::int32_t m_nDeaths = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nArmor, 32);
        ar.Bits(m_nHealth, 32);
        ar.Bits(m_nKills, 32);
        ar.Bits(m_nDeaths, 32);
    }
};

/// Of the weapon in hand.
struct GAMEPROTO_SBC_SPECTATOR_AMMOINFO_SYNC : GAMEPROTO_SC_COMMON<GAMEPROTO_SBC_SPECTATOR_AMMOINFO_SYNC> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int16_t m_nClip = 0;
    std::int16_t m_nReserve = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nClip, 16);
        ar.Bits(m_nReserve, 16);
    }
};

struct GAMEPROTO_SBC_SPECTATOR_SACKINFO_SYNC : GAMEPROTO_SC_COMMON<GAMEPROTO_SBC_SPECTATOR_SACKINFO_SYNC> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nSlot = 0;  ///< in hand
    std::array<std::uint16_t, 8> m_nWeaponIds{kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon,
                                              kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nSlot, 32);
        for (std::uint16_t& weapon : m_nWeaponIds) ar.Bits(weapon, 16);
    }
};

struct GAMEPROTO_SBC_SPECTATOR_UPDATETOTALDAMAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SBC_SPECTATOR_UPDATETOTALDAMAGE> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nDamage = 0;  ///< that he has done

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nDamage, 32);
    }
};

struct GAMEPROTO_SBC_SPECTATOR_POS_ROT : GAMEPROTO_SC_COMMON<GAMEPROTO_SBC_SPECTATOR_POS_ROT> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;
    LTVector m_vAngles;  ///< pitch, yaw, roll

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPosition);
        ar.Raw(m_vAngles);
    }
};

struct GAMEPROTO_SBC_SPECTATOR_SHOTINFO_SYNC : GAMEPROTO_SC_COMMON<GAMEPROTO_SBC_SPECTATOR_SHOTINFO_SYNC> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint32_t m_nShots = 0;
    std::uint32_t m_nHits = 0;
    std::uint32_t m_nHeadKills = 0;
    std::uint32_t m_nStreakKills = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nShots, 32);
        ar.Bits(m_nHits, 32);
        ar.Bits(m_nHeadKills, 32);
        ar.Bits(m_nStreakKills, 32);
    }
};
