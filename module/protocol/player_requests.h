// Small requests of clients, with the answers to them.
#pragma once

#include "protocol/message_class.h"

// Turns small client requests, and the answers to them, into bits and back. A message hands its
// members to an archive in a fixed order, and the same Fields serves writing and reading, so order
// and widths must stay equal on both sides. What surrounds the fields depends on the base class
// and its Check argument, not on CS or SC in the name. The spray messages share one nested block.
// Nothing here judges the values; that is left to whoever handles the message.
struct GAMEPROTO_CS_BOMBGRENADE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_BOMBGRENADE, Check::On> {
    std::uint16_t m_nGrenade = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nGrenade, 16);
    }
};

struct GAMEPROTO_CS_AMMORELOAD_CANCELED : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AMMORELOAD_CANCELED, Check::On> {
    std::uint16_t m_nWeaponHandle = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponHandle, 16);
    }
};

// --- Ping

/// How often the client shall report its ping.
struct GAMEPROTO_SC_PINGSET : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_PINGSET, Check::On> {
    // Unsigned and 16 bits wide, so the longest interval is 65535 ms, a little over a minute.
    std::uint16_t m_nInterval = 0;  ///< milliseconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nInterval, 16);
    }
};

struct GAMEPROTO_CS_PING : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_PING, Check::On> {
    // Signed, so a client can also report a negative ping; the handler has to allow for it.
    std::int16_t m_nPing = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPing, 16);
    }
};

// --- Mutants. These two have neither header nor check byte.

struct GAMEPROTO_CS_TRANSFORM_HUMANBOSS : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_TRANSFORM_HUMANBOSS, Check::Off> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

struct GAMEPROTO_CS_INCREASE_DECIDE_NANO : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_INCREASE_DECIDE_NANO, Check::Off> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

// --- Search for protected players

struct GAMEPROTO_CS_VVIP_SCAN : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_VVIP_SCAN, Check::On> {
    std::uint16_t m_nValue = 0xFFFF;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 16);
    }
};

struct GAMEPROTO_SC_VVIP_THERE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_VVIP_THERE, Check::Off> {
    LTVector m_vPosition;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bGranted = false;
    std::uint8_t m_nTeam = kNoTeam;

    template <class Archive>
    void Fields(Archive& ar) {
        // The position goes out even when m_bGranted is false, so a reader should look at the flag
        // before using it.
        ar.Raw(m_vPosition);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bGranted);
        ar.Bits(m_nTeam, 8);
    }
};

// --- Sprays: pictures, and two lines of text

struct Spray {
    // In a request this is only the number that the client has put there; whether it is his own is
    // for the handler to check.
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nItemId = 0;
    LTVector m_vPosition;
    LTVector m_vDirection;
    // Starts as true, unlike the other flags here, so a spray that nobody has filled in sends it
    // set.
    bool m_bFlag = true;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nItemId, 16);
        ar.Raw(m_vPosition);
        ar.Raw(m_vDirection);
        ar.Flag(m_bFlag);
    }
};

struct GAMEPROTO_CS_SPRAY : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SPRAY, Check::On> {
    Spray m_Spray;

    template <class Archive>
    void Fields(Archive& ar) {
        // Spray has no message base and adds just its own fields, so a change to its order or
        // widths changes all four spray messages at once.
        m_Spray.Fields(ar);
    }
};

struct GAMEPROTO_SC_SPRAY : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_SPRAY, Check::On> {
    Spray m_Spray;
    bool m_bHasAchievement = false;
    std::uint16_t m_nAchievement = 0;
    bool m_bUserFlag = false;
    std::uint8_t m_nUserValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Spray.Fields(ar);
        ar.Flag(m_bHasAchievement);
        // Travels even when m_bHasAchievement is false; making it conditional on one side would
        // shift all that follows.
        ar.Bits(m_nAchievement, 16);
        ar.Flag(m_bUserFlag);
        ar.Bits(m_nUserValue, 8);
    }
};

struct GAMEPROTO_CS_UCCSPRAY : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_UCCSPRAY, Check::On> {
    Spray m_Spray;
    std::uint8_t m_nValue = 0;
    MessageText<13> m_Text1;
    MessageText<13> m_Text2;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Spray.Fields(ar);
        ar.Bits(m_nValue, 8);
        // The texts come last, after the shared block and the value, in the same order as in the
        // answer.
        ar.Text(m_Text1);
        ar.Text(m_Text2);
    }
};

/// The texts arrive one letter shorter than a client may send them.
struct GAMEPROTO_SC_UCCSPRAY : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_UCCSPRAY, Check::On> {
    Spray m_Spray;
    std::uint8_t m_nValue = 0;
    MessageText<12> m_Text1;
    MessageText<12> m_Text2;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Spray.Fields(ar);
        ar.Bits(m_nValue, 8);
        ar.Text(m_Text1);
        ar.Text(m_Text2);
    }
};

// --- Soccer

struct GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;
    LTVector m_vVelocity;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPosition);
        // Sent without the steps of CoarseVelocity, so its limit of 2500 cm/s on each axis doesn't
        // hold here.
        ar.Raw(m_vVelocity);
    }
};
