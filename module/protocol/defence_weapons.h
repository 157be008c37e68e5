// What players ask for around their defence weapons, and what clients are told of those that stand in the level. None
// of these has a header or a check byte.
#pragma once

#include "protocol/message_class.h"

// A choice is two plain numbers, each sent in full 32 bits although only part of the kind counts:
// a kind of 0x102 counts as 2.
struct GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_CHOICE, Check::Off> {
    std::int32_t m_nKind = 0;  ///< the low 8 bits count
    std::int32_t m_nCategory = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        // The calls in Fields are the layout of the message. Their order and widths decide what
        // the other end reads, so a change here has to be made on both sides at once; reordering
        // the members alone changes nothing.
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nCategory, 32);
    }
};

struct GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_PICKUP
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_PICKUP, Check::Off> {
    std::int32_t m_nKind = 0;
    // Names the one weapon that is meant, since several of a kind may stand in the level.
    HOBJECT m_hWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 32);
        ar.Object(m_hWeapon);
    }
};

/// A shot has hit the shield of a jet-pack demolisher.
struct GAMEPROTO_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT, Check::Off> {
    HOBJECT m_hPart;
    // Starts at -1, so that a message nobody filled in doesn't point at the AI with index 0.
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nWeapon = 0;
    LTVector m_vPoint;  ///< nobody needs it

    template <class Archive>
    void Fields(Archive& ar) {
        // Sends the bare id in 32 bits, where most messages here hand the whole handle to
        // ar.Object. The two calls needn't produce the same bits, so one can't replace the other
        // on one side alone.
        ar.Bits(m_hPart.id, 32);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nWeapon, 32);
        // Travels all the same, because the layout includes it.
        ar.Raw(m_vPoint);
    }
};

/// Where the client has seen the muzzle of a weapon.
struct GAMEPROTO_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AIMODE_DEFENCEWEAPON_SOCKETINFO, Check::Off> {
    HOBJECT m_hWeapon;
    std::int32_t m_nKind = 0;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nKind, 32);
        // Position and Rotation are other encodings than the Raw used for a recreated weapon.
        // GAMEPROTO_SC_FIRE takes Raw where a point has to be exact and Position otherwise, so
        // don't count on every bit of these values.
        ar.Position(m_vPosition);
        ar.Rotation(m_rRotation);
    }
};

// ---- To clients

struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_REMOVE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_REMOVE, Check::Off> {
    HOBJECT m_hWeapon;
    // False stands for a weapon that goes without being destroyed.
    bool m_bDestroyed = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Flag(m_bDestroyed);
    }
};

/// One that was picked up stands again.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_RECREATE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_RECREATE, Check::Off> {
    HOBJECT m_hWeapon;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::int32_t m_nGrade = 0;
    std::int32_t m_nHP = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        // Place and turn go unpacked here, unlike those in the socket message.
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Bits(m_nGrade, 32);
        // Grade and HP travel along, so that the weapon needn't come back as a new one. There is
        // no maximum HP in this message.
        ar.Bits(m_nHP, 32);
    }
};

struct GAMEPROTO_SC_DEFENCEWEAPON_UPGRADE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DEFENCEWEAPON_UPGRADE, Check::Off> {
    HOBJECT m_hWeapon;
    std::uint8_t m_nOwner = kNoPlayer;
    // One byte is enough, as only the low 8 bits of a kind count; the requests above spend 32 bits
    // on it.
    std::uint8_t m_nKind = 0;
    std::int32_t m_nGrade = 0;
    // Only the maximum changes hands here; the current HP has its own message below.
    std::int32_t m_nMaxHP = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nOwner, 8);
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nGrade, 32);
        ar.Bits(m_nMaxHP, 32);
    }
};

/// Of a sentry gun or a plasma shocker.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_HP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_HP, Check::Off> {
    HOBJECT m_hWeapon;
    std::uint8_t m_nOwner = kNoPlayer;
    std::int32_t m_nHP = 0;
    std::int32_t m_nMaxHP = 0;
    // The message holds no earlier HP to compare with, so the flag has to say that the change was
    // a repair.
    bool m_bRepaired = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nOwner, 8);
        ar.Bits(m_nHP, 32);
        // Both values go each time, so a client can work out the share without remembering
        // anything: 300 of 1200 is a quarter.
        ar.Bits(m_nMaxHP, 32);
        ar.Flag(m_bRepaired);
    }
};

/// The first shot at a new target.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE, Check::Off> {
    HOBJECT m_hWeapon;
    std::uint8_t m_nOwner = kNoPlayer;
    std::int32_t m_nTarget = -1;  ///< AI index
    float m_fTargetHeight = 0;    ///< y of its place

    template <class Archive>
    void Fields(Archive& ar) {
        // The drones use this very type under another name for their own fire message, so a change
        // to these fields changes theirs as well.
        ar.Object(m_hWeapon);
        ar.Bits(m_nOwner, 8);
        ar.Bits(m_nTarget, 32);
        ar.Float(m_fTargetHeight);
    }
};

/// It turns to and fro again.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE_STOP
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SENTRYGUN_FIRE_STOP, Check::Off> {
    HOBJECT m_hWeapon;
    std::uint8_t m_nOwner = kNoPlayer;
    float m_fSweepElapsed = 0;  ///< seconds
    // The elapsed time alone fits two places of the sweep, one on the way out and one on the way
    // back; this flag tells them apart.
    bool m_bSweepsBack = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nOwner, 8);
        ar.Float(m_fSweepElapsed);
        ar.Flag(m_bSweepsBack);
    }
};

struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CLAYMORE_BOOM, Check::Off> {
    HOBJECT m_hWeapon;
    std::uint8_t m_nOwner = kNoPlayer;
    // True unless the sender clears it, which it must do for a claymore that goes without a blast.
    bool m_bExploded = true;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nOwner, 8);
        ar.Flag(m_bExploded);
    }
};

// Carries no owner, unlike the sentry gun's message, so the weapon's handle is all that a client
// can go by.
struct GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SHOCKER_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_SHOCKER_FIRE, Check::Off> {
    HOBJECT m_hWeapon;
    std::int32_t m_nTarget = -1;  ///< AI index

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nTarget, 32);
    }
};
