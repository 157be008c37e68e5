// Messages about a player's state: how others see him enter, move his body, change, die and return.
#pragma once

#include "protocol/message_class.h"

/// Plays an animation on one of a character's trackers.
struct GAMEPROTO_SC_ANIM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ANIM, Check::Off> {
    std::uint16_t m_nAnimation = 0xFFFF;
    std::uint8_t m_nTracker = 0;  ///< the clients know 0 to 2
    bool m_bLooping = false;
    float m_fRate = 1;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bInZone = false;
    std::uint8_t m_nClientValue = 0;  ///< passed on as the client has sent it

    template <class Archive>
    void Fields(Archive& ar) {
        m_nTracker = std::min<std::uint8_t>(m_nTracker, 2);
        ar.Bits(m_nAnimation, 16);
        ar.Bits(m_nTracker, 3);
        ar.Flag(m_bLooping);
        ar.Float(m_fRate);
        ar.Player5(m_nPlayer);
        ar.Flag(m_bInZone);
        ar.Bits(m_nClientValue, 8);
    }
};

/// Describes a player to those who don't know him yet.
struct GAMEPROTO_SC_PLAYERIN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYERIN, Check::Off> {
    struct Item {
        std::uint16_t m_nItemId = 0;
        std::int32_t m_nKind = 0;
        std::uint16_t m_nCount = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nItemId, 16);
            ar.Bits(m_nKind, 32);
            ar.Bits(m_nCount, 32);
        }
    };

    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nTeam = kNoTeam;
    HOBJECT m_hPlayer;
    MessageText<13> m_Name;
    std::uint8_t m_nEcho = 0;  ///< comes back as the asking client has sent it
    std::array<std::int32_t, 7> m_nDefaultItems = {-1, -1, -1, -1, -1, -1, -1};
    std::array<std::int32_t, 2> m_nUserValues{};  ///< their low bytes travel
    std::uint8_t m_nLevel = 54;
    std::uint8_t m_nSlotTeam = kNoTeam;
    std::int32_t m_nCharacterItem = -1;
    bool m_bComputerControlled = false;
    std::int32_t m_nUsn = -1;
    bool m_bDead = true;
    bool m_bHost = false;
    bool m_bObserver = false;
    std::uint8_t m_nSniperZoom = 0;
    MessageList<Item, 30> m_Inventory;
    bool m_bCountdownPassed = false;
    std::uint16_t m_nLives = 0;
    bool m_bUserFlag = false;
    MessageList<MessageText<80>, 6> m_EditCheckTargets;
    std::array<std::int16_t, 16> m_nItemBonusTotals{};
    std::int16_t m_nDressItem = -1;
    std::int16_t m_nCharacterValue = -1;
    bool m_bChargeShot = false;
    std::array<std::int32_t, 2> m_nMoreUserValues{};
    bool m_bRage = false;
    std::array<std::array<std::int32_t, 3>, 7> m_nUserTable{};
    std::uint16_t m_nCharacterWord = 0;
    bool m_bUserMark = true;
    bool m_bTeamMismatch = true;
    std::int16_t m_nReserved = -1;
    std::array<std::uint8_t, 34> m_Loadout{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nTeam, 8);
        ar.Object(m_hPlayer);
        ar.Text(m_Name);
        ar.Bits(m_nEcho, 8);
        for (std::int32_t& item : m_nDefaultItems) ar.Bits(item, 32);
        for (std::int32_t& value : m_nUserValues) ar.Bits(value, 8);
        ar.Bits(m_nLevel, 8);
        ar.Bits(m_nSlotTeam, 8);
        ar.Bits(m_nCharacterItem, 32);
        ar.Flag(m_bComputerControlled);
        ar.Bits(m_nUsn, 32);
        ar.Flag(m_bDead);
        ar.Flag(m_bHost);
        ar.Flag(m_bObserver);
        ar.Bits(m_nSniperZoom, 8);
        ar.List(m_Inventory, 32);
        ar.Flag(m_bCountdownPassed);
        ar.Bits(m_nLives, 16);
        ar.Flag(m_bUserFlag);
        ar.List(m_EditCheckTargets, 8, [&](auto& name) { ar.Text(name); });
        for (std::int16_t& total : m_nItemBonusTotals) ar.Bits(total, 16);
        ar.Bits(m_nDressItem, 16);
        ar.Bits(m_nCharacterValue, 16);
        ar.Flag(m_bChargeShot);
        for (std::int32_t& value : m_nMoreUserValues) ar.Bits(value, 32);
        ar.Flag(m_bRage);
        for (auto& entry : m_nUserTable) {
            for (std::int32_t& value : entry) ar.Bits(value, 32);
        }
        ar.Bits(m_nCharacterWord, 16);
        ar.Flag(m_bUserMark);
        ar.Flag(m_bTeamMismatch);
        ar.Bits(m_nReserved, 16);
        ar.Raw(m_Loadout);
    }
};
