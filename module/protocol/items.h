// Messages about items, effects, the bomb and the soccer ball.
#pragma once

#include "protocol/message_class.h"

// Names the item and nothing else. The counts, the effect and the players are in
// GAMEPROTO_SC_USEFUNCITEM_ACK.
struct GAMEPROTO_CS_USEFUNCITEM_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_USEFUNCITEM_REQ, Check::On> {
    std::uint16_t m_nItemId = kNoItem;

    // The order and widths of these calls are the layout of the message, here and in the structs
    // below. A call that is moved, widened or left out shifts everything after it, so both ends
    // must change together.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nItemId, 16);
    }
};

struct GAMEPROTO_SC_USEFUNCITEM_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_USEFUNCITEM_ACK, Check::Off> {
    std::uint16_t m_nItemId = 0;
    std::uint16_t m_nCount = 0;     ///< still there
    std::uint16_t m_nUsesLeft = 0;  ///< the room limits them
    float m_fEffect = 0;            ///< its whole part travels
    /// Who uses the item, and on whom; the other way round in AI3 matches.
    std::array<std::uint8_t, 2> m_nPlayers = {kNoPlayer, kNoPlayer};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nItemId, 16);
        ar.Bits(m_nCount, 16);
        ar.Bits(m_nUsesLeft, 16);
        // The fraction is lost here: 37.8 arrives as 37, and an effect below 1 as 0.
        ar.Whole(m_fEffect, 32);
        // Nothing in the message tells which of the two orders applies, so the reader has to know
        // the mode of the match.
        for (std::uint8_t& player : m_nPlayers) ar.Bits(player, 8);
    }
};

// Holds no player, unlike GAMEPROTO_SC_APPLY_FUNCITEMEFFECT_ACK, so the receiver has to know by
// other means who asks.
struct GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ, Check::On> {
    std::uint16_t m_nUseKind = 0;
    float m_fAmount = 0;
    std::uint16_t m_nCheckValue = 0;  ///< the health that the client knows of

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nUseKind, 16);
        ar.Float(m_fAmount);
        ar.Bits(m_nCheckValue, 16);
    }
};

// Repeats the kind and the amount of the request and adds the health, the player and the result.
// The two floats travel differently: 2.5 in both arrives as 2.5 in m_fAmount, but as 2 in
// m_fResult.
struct GAMEPROTO_SC_APPLY_FUNCITEMEFFECT_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_APPLY_FUNCITEMEFFECT_ACK, Check::Off> {
    std::uint16_t m_nUseKind = 0;
    float m_fAmount = 0;
    std::uint16_t m_nHealth = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    float m_fResult = 0;  ///< its whole part travels

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nUseKind, 16);
        ar.Float(m_fAmount);
        ar.Bits(m_nHealth, 16);
        ar.Bits(m_nPlayer, 8);
        ar.Whole(m_fResult, 32);
    }
};

/// A player has found an item that stays his.
struct GAMEPROTO_SC_ADDDROPPEDFUNCITEM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ADDDROPPEDFUNCITEM, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // The id is text here, while the messages about using an item carry it as a 16-bit number.
    MessageText<11> m_ItemId;
    MessageText<6> m_ItemCode;
    std::uint64_t m_nSerial = 0;
    std::array<std::uint16_t, 5> m_nExpiry{};  ///< year, month, day, hour, minute
    std::array<std::int32_t, 3> m_nValues{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Text(m_ItemId);
        ar.Text(m_ItemCode);
        // The serial needs all 64 bits. Cut to 32, 4294967297 would arrive as 1 and name another
        // item.
        ar.Bits64(m_nSerial);
        // No count goes ahead of either array: five values and then three travel, filled or not.
        // Another array size is therefore another layout.
        for (std::uint16_t& value : m_nExpiry) ar.Bits(value, 16);
        for (std::int32_t& value : m_nValues) ar.Bits(value, 32);
    }
};

struct GAMEPROTO_CS_INGAME_ITEMPICKED : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_INGAME_ITEMPICKED, Check::On> {
    // Starts at 255, the highest value of 8 bits, so that an index nobody has set does not pass
    // for entry 0.
    std::uint8_t m_nIndex = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 8);
    }
};

struct GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX, Check::On> {
    std::int32_t m_nBoxId = 0;
    // Starts false, so a client has to ask for the removal alone expressly.
    bool m_bRemoveOnly = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBoxId, 32);
        ar.Flag(m_bRemoveOnly);
    }
};

// --- Effects that a client attaches to a player

struct GAMEPROTO_CS_ATTACH_FX_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_ATTACH_FX_REQ, Check::On> {
    std::uint8_t m_nKind = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nValue = 255;
    // The highest value of 16 bits. It travels like any other number, since no field of this
    // message is conditional.
    std::uint16_t m_nEffect = 65535;
    MessageText<255> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nValue, 8);
        ar.Bits(m_nEffect, 16);
        ar.Text(m_Name);
    }
};

// Has the same fields as the request, but the value comes before the player here. Both are 8 bits
// wide, so a reader that takes the request's order would swap them without any error in length.
struct GAMEPROTO_SC_ATTACH_FX_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ATTACH_FX_ACK, Check::Off> {
    std::uint8_t m_nKind = 0;
    std::uint8_t m_nValue = 255;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nEffect = 65535;
    MessageText<255> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nValue, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nEffect, 16);
        ar.Text(m_Name);
    }
};

// Carries no effect number, unlike GAMEPROTO_CS_ATTACH_FX_REQ. What is to go is described by the
// kind, player, value and name.
struct GAMEPROTO_CS_DETACH_FX_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_DETACH_FX_REQ, Check::On> {
    std::uint8_t m_nKind = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nValue = 255;
    MessageText<255> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nValue, 8);
        ar.Text(m_Name);
    }
};

// Names no player, though the request does, so a receiver has only the kind, value and name to
// find the effect by.
struct GAMEPROTO_SC_DETACH_FX_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DETACH_FX_ACK, Check::Off> {
    std::uint8_t m_nKind = 0;
    std::uint8_t m_nValue = 255;
    MessageText<255> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nValue, 8);
        ar.Text(m_Name);
    }
};

// --- The bomb

/// Asks where the bomb is.
struct GAMEPROTO_CS_C4HOBJECT_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_C4HOBJECT_REQ, Check::On> {
    HOBJECT m_hBomb;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hBomb);
    }
};

struct GAMEPROTO_SC_C4DETECTED : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_C4DETECTED, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;  ///< who has found it
    // The bomb is numbered among the weapons, so an unset id is kNoWeapon and not kNoItem.
    std::uint16_t m_nBombId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nBombId, 16);
    }
};

/// Where the bomb is; without an object, that there is none.
struct GAMEPROTO_SC_SENDC4OBJECT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SENDC4OBJECT, Check::Off> {
    HOBJECT m_hBomb;
    bool m_bPlanted = false;
    // Signed, so that -1 can stand for no site; it travels as 16 set bits and must be read back as
    // a signed number.
    std::int16_t m_nSite = -1;
    LTVector m_vPosition;

    // Every field travels even when there is no bomb. A reader must take the flag, the site and
    // the position too, and judge by the object whether they mean anything.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hBomb);
        ar.Flag(m_bPlanted);
        ar.Bits(m_nSite, 16);
        ar.Raw(m_vPosition);
    }
};

/// Tells a late joiner of the planted bomb.
struct GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INTRUDED_USER_C4_NOTIFY, Check::Off> {
    float m_fTimeLeft = 0;  ///< seconds
    // Unsigned, unlike the site in GAMEPROTO_SC_SENDC4OBJECT: this message is about a planted
    // bomb, so it has no value for a missing site.
    std::uint16_t m_nSite = 0;
    HOBJECT m_hBomb;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fTimeLeft);
        ar.Bits(m_nSite, 16);
        ar.Object(m_hBomb);
    }
};

struct GAMEPROTO_CS_START_SETUP_C4 : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_START_SETUP_C4, Check::On> {
    float m_fTime = 0;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fTime);
        ar.Bits(m_nPlayer, 8);
    }
};

// Begins with the two fields of the client's message and adds the kit and the site behind them.
struct GAMEPROTO_SC_START_SETUP_C4 : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_START_SETUP_C4, Check::Off> {
    float m_fTime = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bKit = false;
    std::uint16_t m_nSite = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fTime);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bKit);
        ar.Bits(m_nSite, 16);
    }
};

// Holds neither time nor site, just the player whose planting ends.
struct GAMEPROTO_CS_CANCEL_SETUP_C4 : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_CANCEL_SETUP_C4, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
    }
};

// Laid out like GAMEPROTO_SC_START_SETUP_C4, but without the site at the end.
struct GAMEPROTO_SC_START_DEFUSE_C4 : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_START_DEFUSE_C4, Check::Off> {
    float m_fTime = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bKit = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fTime);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bKit);
    }
};

// The client states the time itself and names no player.
struct GAMEPROTO_CS_REQ_CANDEFUSEC4 : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_CANDEFUSEC4, Check::On> {
    float m_fDefuseTime = 0;  ///< seconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fDefuseTime);
    }
};

/// A bomb that goes off by itself has been planted.
struct GAMEPROTO_SC_EXPLOSIVE_PLANT : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_EXPLOSIVE_PLANT, Check::On> {
    // This message is built on the CS base with Check::On, although its name says SC. The
    // countdown message below does the same; the other SC messages here use the SC base with
    // Check::Off.
    std::uint8_t m_nPlayer = kNoPlayer;
    float m_fTimeLeft = 0;  ///< seconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Float(m_fTimeLeft);
    }
};

/// How long the bomb can still be planted.
struct GAMEPROTO_SC_C4PLANT_COUNTDOWN : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_C4PLANT_COUNTDOWN, Check::On> {
    float m_fTimeLeft = 0;  ///< seconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fTimeLeft);
    }
};

// --- The soccer ball

struct GAMEPROTO_CS_SOCCER_PICKUP_BALL : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SOCCER_PICKUP_BALL, Check::On> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

struct GAMEPROTO_CS_SOCCER_DROP_BALL : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SOCCER_DROP_BALL, Check::On> {
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
    }
};

// Gives a position alone, without the ball object or a player.
struct GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS, Check::On> {
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
    }
};

struct GAMEPROTO_CS_SOCCER_BALLGOAL_IN : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SOCCER_BALLGOAL_IN, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPosition);
    }
};

struct GAMEPROTO_SC_SOCCER_DROP_BALL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SOCCER_DROP_BALL, Check::Off> {
    HOBJECT m_hBall;
    LTVector m_vPosition;
    LTRotation m_rRotation;    ///< a ball that rolls already has its velocity here
    // Decides how m_rRotation is to be read, but travels after it. A reader must therefore hold
    // the rotation back until the kind is known: with 2 it is a velocity.
    std::uint8_t m_nKind = 1;  ///< 0 kicked, 1 dropped, 2 rolls already
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hBall);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nPlayer, 8);
    }
};

/// What has become of the items that killed monsters have dropped for the player.
struct GAMEPROTO_SC_AIITEM_DEC : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIITEM_DEC, Check::Off> {
    std::uint16_t m_nCount = 0;  ///< granted ones
    bool m_bLimit = false;       ///< there will be no more
    // All four travel every time, also those that still hold 65535.
    std::array<std::uint16_t, 4> m_nValue{65535, 65535, 65535, 65535};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCount, 16);
        ar.Flag(m_bLimit);
        for (std::uint16_t& value : m_nValue) ar.Bits(value, 16);
    }
};
