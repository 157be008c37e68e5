// Messages about damage and death: who hurts whom, and what the dying learn.
#pragma once

#include "player/hit_record.h"
#include "protocol/message_class.h"

/// Tells a player who has hurt him.
struct GAMEPROTO_SC_DAMAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DAMAGE, Check::Off> {
    std::uint8_t m_nAttacker = kNoPlayer;
    LTVector m_vSourcePos;
    std::uint8_t m_nDamage = 0;  ///< whole points, the low byte
    std::uint8_t m_nDamageType = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAttacker, 8);
        ar.Raw(m_vSourcePos);
        ar.Bits(m_nDamage, 8);
        ar.Bits(m_nDamageType, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Flag(m_bFlag);
    }
};

/// Damage that the client works out himself, as that of his own explosives.
struct GAMEPROTO_CS_DAMAGE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_DAMAGE, Check::On> {
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint16_t m_nDamage = 0;
    std::uint8_t m_nDamageType = 0;
    std::uint8_t m_nAttacker = kNoPlayer;
    bool m_bSelf = false;  ///< the sender has taken it, else the target
    HOBJECT m_hTarget;
    LTVector m_vSourcePos;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nDamage, 16);
        ar.Bits(m_nDamageType, 8);
        ar.Bits(m_nAttacker, 8);
        ar.Flag(m_bSelf);
        ar.Object(m_hTarget);
        ar.Raw(m_vSourcePos);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nDamage); }
};

/// Damage that one use of a weapon has done to monsters.
struct GAMEPROTO_CS_DAMAGE_AI : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_DAMAGE_AI, Check::On> {
    struct Target {
        HOBJECT m_hObject;
        std::uint16_t m_nDamage = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Object(m_hObject);
            ar.Bits(m_nDamage, 16);
        }
    };

    std::uint8_t m_nAttacker = kNoPlayer;
    MessageList<Target, 50> m_Targets;
    std::int8_t m_nDamageType = -1;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vSourcePos;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAttacker, 8);
        const std::uint32_t count = ar.Count(m_Targets, 8);
        const bool isNegative = count >= 128;  // announces nobody
        ar.Elements(m_Targets, isNegative ? 0 : count, [&](Target& target) { target.Fields(ar); });
        ar.Bits(m_nDamageType, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Direction(m_vSourcePos);
    }
};

struct GAMEPROTO_CS_FLASHBANG_CHECK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_FLASHBANG_CHECK, Check::On> {
    bool m_bEnded = false;  ///< the player sees again, else he has been blinded
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bEnded);
        ar.Flag(m_bFlag);
    }
};

struct GAMEPROTO_SC_YOUDEAD : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_YOUDEAD, Check::HostKey> {
    HOBJECT m_hKiller;
    std::uint16_t m_nRoomTime = 65535;
    float m_fRespawnTime = 0;  ///< seconds
    bool m_bWeaponScannable = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hKiller);
        ar.Bits(m_nRoomTime, 16);
        ar.Float(m_fRespawnTime);
        ar.Flag(m_bWeaponScannable);
    }
};

/// What a player has done in the life that ends.
struct GAMEPROTO_SC_HITINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HITINFO, Check::Off> {
    std::array<HitStatistics, 10> m_Hits;
    float m_fAccuracy = 0;  ///< percent
    float m_fKillPercentage = 0;
    std::int32_t m_nCounter = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        for (HitStatistics& hit : m_Hits) HitFields(ar, hit);
        ar.Float(m_fAccuracy);
        ar.Float(m_fKillPercentage);
        ar.Bits(m_nCounter, 32);
    }

private:
    /// Byte for byte as it lies in memory, with zeros in its gaps.
    template <class Archive>
    static void HitFields(Archive& ar, HitStatistics& hit) {
        auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof hit>>(hit);
        bytes[offsetof(HitStatistics, m_bKilled) + 1] = 0;
        std::fill(bytes.begin() + offsetof(HitStatistics, m_nRank) + 1, bytes.end(), std::uint8_t{0});
        ar.Raw(bytes);
        if constexpr (Archive::kReads) hit = std::bit_cast<HitStatistics>(bytes);
    }
};

struct GAMEPROTO_SC_ASSIST_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ASSIST_INFO, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;  ///< who has helped to kill
    std::uint8_t m_nVictim = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nVictim, 8);
    }
};
