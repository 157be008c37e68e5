// Shots. The client finds out itself what a bullet hits, and reports it; everybody then sees the shot.
#pragma once

#include "protocol/message_class.h"

#include <span>

/// As many as a count announces, if there are so many.
template <class T, std::size_t kCapacity>
std::span<T> FirstOf(std::array<T, kCapacity>& all, std::uint8_t count) {
    return std::span(all).first(std::min<std::size_t>(count, kCapacity));
}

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

    std::span<ClientHit> Hits() { return FirstOf(m_Hits, m_nHitCount); }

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
    std::uint16_t m_nWeaponId = kNoWeapon;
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
    std::uint16_t m_nChargeShotId = kNoWeapon;  ///< the weapon that a charged shot was fired with
    LTVector m_vCharge;
    bool m_bShotFlagA = false;
    bool m_bShotFlagB = false;
    std::uint32_t m_nDamageLimit = 0xFFFFFFFF;
    std::uint64_t m_nDamageSum = 0;  ///< of all hits; both sums 0: the client doesn't say
    std::uint64_t m_nNodeSum = 0;

    std::span<ClientBullet> Bullets() { return FirstOf(m_Bullets, m_nBulletCount); }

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

/// A shot of a computer-controlled character, from the client that runs them.
struct GAMEPROTO_CS_AI_CLIENTFIRE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_CLIENTFIRE, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;  ///< the character
    std::uint8_t m_nBulletCount = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vPosition;
    LTVector m_vDirection;
    std::array<ClientBullet, 8> m_Bullets;
    bool m_bKnifeAttack = false;  ///< takes no ammunition

    std::span<ClientBullet> Bullets() { return FirstOf(m_Bullets, m_nBulletCount); }

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nBulletCount, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Position(m_vPosition);
        ar.Direction(m_vDirection);
        for (ClientBullet& bullet : Bullets()) {
            ar.Bits(bullet.m_nHitCount, 8);
            for (ClientHit& hit : bullet.Hits()) {
                ar.Position(hit.m_vPoint);
                ar.Direction(hit.m_vDirection);
                ar.Bits(hit.m_nHitKind, 8);
                ar.Object(hit.m_hObject);
                ar.Bits(hit.m_nDamage, 16);
                ar.Bits(hit.m_nHitNode, 32);
            }
        }
        ar.Flag(m_bKnifeAttack);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nPlayer + m_nWeaponId); }
};

/// A shot as all clients see it.
struct GAMEPROTO_SC_FIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FIRE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    HOBJECT m_hShooter;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vDirection;
    std::uint8_t m_nBulletCount = 0;
    bool m_bExactPoints = false;  ///< clients are to check that the shot went through no wall
    std::array<ClientBullet, 8> m_Bullets;
    bool m_bKnifeAttack = false;
    std::uint8_t m_nItemEffect11 = 0;  ///< of the shooter's belongings, 0 for none
    std::uint8_t m_nItemEffect94 = 0;
    std::uint8_t m_nAttackVariant = 255;
    bool m_bBroadcastFlag = false;
    LTVector m_vPosition;
    bool m_bChargeShot = false;
    LTVector m_vCharge;
    bool m_bShotFlagA = false;
    bool m_bShotFlagB = false;

    std::span<ClientBullet> Bullets() { return FirstOf(m_Bullets, m_nBulletCount); }

    template <class Archive>
    void Fields(Archive& ar) {
        m_nBulletCount = Limited(m_nBulletCount);
        ar.Bits(m_nPlayer, 8);
        ar.Object(m_hShooter);
        ar.Bits(m_nWeaponId, 16);
        ar.Direction(m_vDirection);
        ar.Bits(m_nBulletCount, 4);
        ar.Flag(m_bExactPoints);
        for (ClientBullet& bullet : Bullets()) {
            bullet.m_nHitCount = Limited(bullet.m_nHitCount);
            ar.Bits(bullet.m_nHitCount, 4);
            for (ClientHit& hit : bullet.Hits()) HitFields(ar, hit);
        }
        ar.Flag(m_bKnifeAttack);
        ar.Bits(m_nItemEffect11, 8);
        ar.Bits(m_nItemEffect94, 8);
        ar.Bits(m_nAttackVariant, 8);
        ar.Flag(m_bBroadcastFlag);
        ar.Raw(m_vPosition);
        ar.Flag(m_bChargeShot);
        ar.Direction(m_vCharge);
        ar.Flag(m_bShotFlagA);
        ar.Flag(m_bShotFlagB);
    }

private:
    /// Counts come from the shooter's client. What is lost in 4 bits would shift all that follows.
    static std::uint8_t Limited(std::uint8_t count) { return std::min<std::uint8_t>(count, 15); }

    template <class Archive>
    void HitFields(Archive& ar, ClientHit& hit) {
        if (m_bExactPoints) {
            ar.Raw(hit.m_vPoint);
        } else {
            ar.Position(hit.m_vPoint);
        }
        ar.Position(hit.m_vDirection);
        ar.Bits(hit.m_nHitKind, 5);
        ar.Bits(hit.m_nHitNode, 5);
        ar.Object(hit.m_hObject);
    }
};

// --- Special shots

struct GAMEPROTO_CS_READY_CHARGE_SHOT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_READY_CHARGE_SHOT, Check::On> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

/// Tells everybody that a player's charge shot is spent, or has come back.
struct GAMEPROTO_SC_ACK_FIRE_CHARGE_SHOT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ACK_FIRE_CHARGE_SHOT, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bReady = false;
    float m_fRespawnChargingTime = 0;
    float m_fChargingTime = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bReady);
        ar.Float(m_fRespawnChargingTime);
        ar.Float(m_fChargingTime);
    }
};

/// Tells a player that he has got a weapon with a charge shot.
struct GAMEPROTO_SC_VVIP_CHARGESHOT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_VVIP_CHARGESHOT, Check::Off> {
    bool m_bCharge = false;
    float m_fRespawnChargingTime = 0;
    float m_fChargingTime = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bCharge);
        ar.Float(m_fRespawnChargingTime);
        ar.Float(m_fChargingTime);
    }
};

/// The launcher below a barrel is fired. The client's request has the same fields.
struct GAMEPROTO_SC_FIRESUBWEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FIRESUBWEAPON, Check::Off> {
    LTVector m_vPosition;
    LTVector m_vVelocity;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bFlagA = false;
    std::array<float, 3> m_fValues{};
    bool m_bFlagB = false;
    float m_fValue = 0;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Raw(m_vVelocity);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bFlagA);
        for (float& value : m_fValues) ar.Float(value);
        ar.Flag(m_bFlagB);
        ar.Float(m_fValue);
        ar.Bits(m_nValue, 8);
    }
};

/// A mortar is aimed, gets ready and fires. Clients send it too.
struct GAMEPROTO_SC_MORTAR_FIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MORTAR_FIRE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPositionA;
    LTVector m_vPositionB;
    float m_fCountdown = 0;
    std::uint32_t m_nValue = 0;  ///< the mortar's identifier when it gets ready, else what the client has sent

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPositionA);
        ar.Raw(m_vPositionB);
        ar.Float(m_fCountdown);
        ar.Bits(m_nValue, 32);
    }
};

/// A monster's burning shell has gone out.
struct GAMEPROTO_SC_AI_FIRECANNON_OUTFIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_FIRECANNON_OUTFIRE, Check::Off> {
    std::int32_t m_nAIIndex = 0;
    std::int32_t m_nShellId = 0;
    std::int8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nShellId, 32);
        ar.Bits(m_nValue, 8);
    }
};
