// Messages about a player's state: how others see him enter, move his body, change weapons, die and return.
#pragma once

#include "protocol/message_class.h"

#include <array>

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
        std::uint16_t m_nType = 0;  ///< what it is good for
        std::int32_t m_nValue = 0;
        std::uint16_t m_nCount = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nType, 16);
            ar.Bits(m_nValue, 32);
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
    MessageList<MessageText<79>, 6> m_EditCheckTargets;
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
    std::int16_t m_nCharacterWeapon = -1;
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
        ar.Bits(m_nCharacterWeapon, 16);
        ar.Raw(m_Loadout);
    }
};

/// A player has left.
struct GAMEPROTO_SC_PLAYEROUT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYEROUT, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    HOBJECT m_hObject;
    std::uint8_t m_nReason = 0;
    std::uint16_t m_nKickCode = 0;
    std::uint16_t m_nKickSubCode = 0;
    std::array<std::uint16_t, 16> m_nBonusTotals{};  ///< what the items of those who stay give each player

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Object(m_hObject);
        ar.Bits(m_nReason, 8);
        ar.Bits(m_nKickCode, 16);
        ar.Bits(m_nKickSubCode, 16);
        for (std::uint16_t& bonusTotal : m_nBonusTotals) ar.Bits(bonusTotal, 16);
    }
};

struct GAMEPROTO_SC_PLAYERRESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYERRESPAWN, Check::Off> {
    bool m_bResumed = false;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nRespawnCode = kNoPlayer;  ///< the player whose client checks this one's movement
    HOBJECT m_hPlayer;
    LTVector m_vPosition{-100000, -100000, -100000};  ///< so far outside, clients take the object's position
    std::int32_t m_nStock = 0;
    std::array<std::uint8_t, 2> m_nTeamSlots = {255, 255};
    bool m_bRage = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bResumed);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nRespawnCode, 8);
        ar.Object(m_hPlayer);
        ar.Raw(m_vPosition);
        ar.Bits(m_nStock, 32);
        for (std::uint8_t& slot : m_nTeamSlots) ar.Bits(slot, 8);
        ar.Flag(m_bRage);
    }
};

/// The death of a player or a monster, or with another number a death that doesn't count.
struct GAMEPROTO_SC_PLAYERDIE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAYERDIE, Check::Off> {
    HOBJECT m_hVictim;
    std::uint8_t m_nVictim = kNoPlayer;
    std::uint8_t m_nAttacker = kNoPlayer;
    std::int32_t m_nDamageType = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint32_t m_nHitNode = 0;
    std::uint8_t m_nKillStreak = 1;  ///< the attacker's
    bool m_bFirstKill = false;       ///< of the match
    bool m_bKnifeAttack = false;
    bool m_bDecisive = false;  ///< reaches the goal of the match
    std::int32_t m_nAttackKind = -1;
    bool m_bNoHitEffects = false;
    bool m_bItemHeadshot = false;  ///< the attacker's item gives headshots an effect of their own
    std::int32_t m_nAIIndex = -1;  ///< of a monster
    float m_fRespawnTime = 60;     ///< seconds; monsters of the tower and the canyon: 1, or -1 when summoned
    bool m_bBoss = false;
    bool m_bAnnounced = false;  ///< clients show the monster's death
    std::int32_t m_nRewardScore = 0;
    std::uint8_t m_nRewardKind = 0;
    std::int16_t m_nRewardValue = 0;
    std::uint32_t m_nAchievements = 0;  ///< of the attacker: 2 headshot, 4 streak, 8 weapon
    std::int8_t m_nKillAnimation = 0;
    bool m_bSubWeapon = false;
    bool m_bLoadoutKill = false;
    std::array<std::int16_t, 2> m_nStageCounts{};
    std::uint8_t m_nLoadout = 0;
    bool m_bReportOnDeath = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hVictim);
        ar.Bits(m_nVictim, 8);
        ar.Bits(m_nAttacker, 8);
        ar.Bits(m_nDamageType, 16);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nHitNode, 8);
        ar.Bits(m_nKillStreak, 8);
        ar.Flag(m_bFirstKill);
        ar.Flag(m_bKnifeAttack);
        ar.Flag(m_bDecisive);
        ar.Bits(m_nAttackKind, 8);
        ar.Flag(m_bNoHitEffects);
        ar.Flag(m_bItemHeadshot);
        ar.Bits(m_nAIIndex, 32);
        ar.Float(m_fRespawnTime);
        ar.Flag(m_bBoss);
        ar.Flag(m_bAnnounced);
        ar.Bits(m_nRewardScore, 32);
        ar.Bits(m_nRewardKind, 8);
        ar.Bits(m_nRewardValue, 16);
        ar.Bits(m_nAchievements, 32);
        ar.Bits(m_nKillAnimation, 8);
        ar.Flag(m_bSubWeapon);
        ar.Flag(m_bLoadoutKill);
        for (std::int16_t& count : m_nStageCounts) ar.Bits(count, 16);
        ar.Bits(m_nLoadout, 8);
        ar.Flag(m_bReportOnDeath);
    }
};

/// The weapon that a character has taken in hand.
struct GAMEPROTO_SC_SETCURWEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SETCURWEAPON, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    HOBJECT m_hPlayer;
    HOBJECT m_hWeapon;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::int16_t m_nItemAmmoKind = -1;
    bool m_bDualMag = false;
    bool m_bSpecialBullet = false;
    std::array<float, 2> m_afScope{};
    std::int8_t m_nLoadout = 0;                  ///< the player's bag
    std::array<std::uint64_t, 5> m_anLoadout{};  ///< the weapon's; only the low halves travel
    std::int32_t m_nReserved = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Object(m_hPlayer);
        ar.Object(m_hWeapon);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nItemAmmoKind, 16);
        ar.Flag(m_bDualMag);
        ar.Flag(m_bSpecialBullet);
        for (float& value : m_afScope) ar.Float(value);
        ar.Bits(m_nLoadout, 8);
        for (std::uint64_t& serial : m_anLoadout) MixedBytes(ar, serial);
        ar.Bits(m_nReserved, 32);
    }

private:
    /// Clients expect the middle bytes in the wrong order.
    template <class Archive>
    static void MixedBytes(Archive& ar, std::uint64_t& serial) {
        std::uint64_t low = 0;
        for (const int shift : {0, 16, 8, 24}) {
            auto byte = static_cast<std::uint8_t>(serial >> shift);
            ar.Bits(byte, 8);
            low |= std::uint64_t{byte} << shift;
        }
        serial = low;
    }
};

/// A player turns the scope of the weapon in hand.
struct GAMEPROTO_CS_CHANGE_VSCOPE : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_CHANGE_VSCOPE, Check::Off> {
    std::uint8_t m_nKind = 0;
    float m_fValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Float(m_fValue);
    }
};

/// How far the scope of the weapon in hand magnifies.
struct GAMEPROTO_SC_CHANGE_VSCOPE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CHANGE_VSCOPE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::array<float, 2> m_afScope{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        for (float& value : m_afScope) ar.Float(value);
    }
};

struct GAMEPROTO_SC_CHECK_FIRSTSLOT_WEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CHECK_FIRSTSLOT_WEAPON, Check::Off> {
    bool m_bHasWeapon = false;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bHasWeapon);
        ar.Bits(m_nPlayer, 8);
    }
};
