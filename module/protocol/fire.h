// A client's shots. The client finds out itself what a bullet hits, and reports it.
#pragma once

#include "protocol/message_class.h"

#include <span>

/// One object that a bullet has gone through.
struct ClientHit {
    LTVector m_vPoint;
    LTVector m_vDirection;
    std::uint8_t m_nHitKind = 0;
    HOBJECT m_hObject;
    std::uint16_t m_nDamage = 0;
    std::uint32_t m_nHitNode = 0;
    std::uint16_t m_nNodeChecksum = 0;
    std::uint16_t m_nNodeIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPoint);
        ar.Direction(m_vDirection);
        ar.Bits(m_nHitKind, 8);
        ar.Object(m_hObject);
        ar.Bits(m_nDamage, 16);
        ar.Bits(m_nHitNode, 32);
        ar.Bits(m_nNodeChecksum, 16);
        ar.Bits(m_nNodeIndex, 16);
    }
};

/// What one bullet of a shot has hit.
struct ClientBullet {
    std::uint8_t m_nHitCount = 0;  ///< as the client says it
    std::array<ClientHit, 4> m_Hits;

    std::span<ClientHit> Hits() { return std::span(m_Hits).first(std::min<std::size_t>(m_nHitCount, m_Hits.size())); }

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nHitCount, 8);
        for (ClientHit& hit : Hits()) hit.Fields(ar);
    }
};

/// A shot. Clients stop at 8 bullets of 4 hits, whatever their counts say.
struct GAMEPROTO_CS_CLIENTFIRE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_CLIENTFIRE, Check::On> {
    /// Nothing on the server but the rotation is used.
    struct Extra {
        LTRotation m_rRotation;
        std::array<float, 2> m_fValues{};
        std::uint16_t m_nValue1 = 0;
        std::uint32_t m_nValue2 = 0;
        std::uint8_t m_nValue3 = 0;
        std::array<std::uint32_t, 2> m_nValues{};
        bool m_bFlag = false;
        float m_fValue = 0;
        std::array<LTVector, 16> m_vPoints;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Raw(m_rRotation);
            for (float& value : m_fValues) ar.Float(value);
            ar.Bits(m_nValue1, 16);
            ar.Bits(m_nValue2, 32);
            ar.Bits(m_nValue3, 8);
            for (std::uint32_t& value : m_nValues) ar.Bits(value, 32);
            ar.Flag(m_bFlag);
            ar.Float(m_fValue);
            for (LTVector& point : m_vPoints) ar.Raw(point);
        }
    };

    std::uint8_t m_nBulletCount = 0;  ///< as the client says it
    std::uint16_t m_nWeaponId = 0xFFFF;
    LTVector m_vPosition;
    LTVector m_vDirection;
    std::array<ClientBullet, 8> m_Bullets;
    bool m_bKnifeAttack = false;
    std::uint8_t m_nAttackVariant = 255;
    bool m_bBroadcastFlag = false;
    std::uint16_t m_nFireInterval = 600;
    std::uint32_t m_nClientValue = 0;
    bool m_bCombo = false;  ///< only a knife attack can be one
    std::uint16_t m_nFireTime = 0;
    bool m_bHasExtra = false;
    Extra m_Extra;
    std::uint8_t m_nAttackKind = 0;
    std::uint8_t m_nBurstCount = 0;
    std::array<float, 2> m_fViewAngles{};  ///< yaw, pitch
    std::array<float, 2> m_fViewChanges{};
    std::uint16_t m_nChargeShotId = 0xFFFF;  ///< the weapon that a charged shot was fired with
    LTVector m_vCharge;
    bool m_bShotFlagA = false;
    bool m_bShotFlagB = false;
    std::uint32_t m_nDamageLimit = 0xFFFFFFFF;
    std::uint64_t m_nDamageSum = 0;  ///< of all hits; both sums 0: the client doesn't say
    std::uint64_t m_nNodeSum = 0;

    std::span<ClientBullet> Bullets() {
        return std::span(m_Bullets).first(std::min<std::size_t>(m_nBulletCount, m_Bullets.size()));
    }

    /// Keeps the low 16 bits of every hit node: the upper ones only count in the sum. More than 8 bullets count as 1.
    void WalkHitEntries();

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBulletCount, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Raw(m_vPosition);
        ar.Direction(m_vDirection);
        for (ClientBullet& bullet : Bullets()) bullet.Fields(ar);
        ar.Flag(m_bKnifeAttack);
        ar.Bits(m_nAttackVariant, 8);
        ar.Flag(m_bBroadcastFlag);
        ar.Bits(m_nFireInterval, 16);
        ar.Bits(m_nClientValue, 32);
        if (m_bKnifeAttack) ar.Flag(m_bCombo);
        ar.Bits(m_nFireTime, 16);
        ar.Flag(m_bHasExtra);
        if (m_bHasExtra) m_Extra.Fields(ar);
        ar.Bits(m_nAttackKind, 8);
        ar.Bits(m_nBurstCount, 8);
        for (float& angle : m_fViewAngles) ar.Float(angle);
        for (float& change : m_fViewChanges) ar.Float(change);
        ar.Bits(m_nChargeShotId, 16);
        ar.Direction(m_vCharge);
        ar.Flag(m_bShotFlagA);
        ar.Flag(m_bShotFlagB);
        ar.Bits(m_nDamageLimit, 32);
        ar.Bits64(m_nDamageSum);
        ar.Bits64(m_nNodeSum);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nWeaponId); }
};
