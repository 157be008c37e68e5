// Messages about what lies in a level for players to take: weapons, items, supply boxes, special weapons.
#pragma once

#include "protocol/message_class.h"

/// Somebody has taken a weapon from the ground; without a player it has gone by itself.
struct GAMEPROTO_SC_PICKUPWEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PICKUPWEAPON, Check::Off> {
    std::uint16_t m_nWeaponHandle = kNoWeapon;
    LTVector m_vPosition;
    std::uint8_t m_nPlayer = kNoPlayer;

    // Whatever archive comes in runs through the same calls, so their order and widths are the
    // layout of the message. Swapping two calls or changing a width breaks the exchange with a
    // peer that keeps the old layout.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponHandle, 16);
        ar.Raw(m_vPosition);
        ar.Bits(m_nPlayer, 8);
    }
};

/// A client asks again for a weapon that lies on the ground.
struct GAMEPROTO_CS_DROPPEDWEAPON_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_DROPPEDWEAPON_REQ, Check::On> {
    // As wide as the handle in GAMEPROTO_SC_PICKUPWEAPON, so a handle from there fits here
    // unchanged.
    std::uint16_t m_nWeaponHandle = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponHandle, 16);
    }
};

// Tells clients that an item lies in the level, under an index of 8 bits that
// GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED uses too.
struct GAMEPROTO_SC_INGAME_ITEM_DROPPED : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INGAME_ITEM_DROPPED, Check::Off> {
    LTVector m_vPosition;
    std::uint8_t m_nIndex = 0;
    std::uint8_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Direction(m_vPosition);
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nKind, 8);
    }
};

struct GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INGAME_ITEM_DISAPPEARED, Check::Off> {
    std::uint8_t m_nIndex = 255;
    // Signed and 32 bits wide, with -1 as its default; the other messages here use 8 bits and
    // kNoPlayer, so convert between the two.
    std::int32_t m_nPlayer = -1;
    std::int32_t m_nEffect = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nPlayer, 32);
        ar.Bits(m_nEffect, 32);
    }
};

// Places a supply box with its id, position, rotation and kind.
struct GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN, Check::Off> {
    std::int32_t m_nBoxId = -1;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::uint8_t m_nKind = 0;
    bool m_bFlag = false;
    std::array<float, 2> m_fValues = {2, 0};
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBoxId, 32);
        ar.Position(m_vPosition);
        ar.Rotation(m_rRotation);
        ar.Bits(m_nKind, 8);
        ar.Flag(m_bFlag);
        // No count is sent, so the array's size is part of the layout: by default 2 travels first,
        // then 0.
        for (float& value : m_fValues) ar.Float(value);
        ar.Bits(m_nValue, 8);
    }
};

struct GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX, Check::Off> {
    // Starts at 0, not at -1 as in the respawn message, so an id left unset looks like that of box
    // 0.
    std::int32_t m_nBoxId = 0;
    std::int32_t m_nKind = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBoxId, 32);
        // Takes 32 bits here but 8 in the respawn message: a kind of 300 would fit here and not
        // there.
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nValue, 32);
    }
};

struct GAMEPROTO_SC_SPECIALWEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPECIALWEAPON, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nKind = 0;
    std::uint8_t m_nCode = 255;
    bool m_bAmmoLimited = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nCode, 8);
        ar.Flag(m_bAmmoLimited);
    }
};

struct GAMEPROTO_SC_SPECIALWEAPON_COUNTDOWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPECIALWEAPON_COUNTDOWN, Check::Off> {
    HOBJECT m_hObject;
    // Since 255 is taken as the end mark, 254 is the longest time that can be sent, and 0 is still
    // a time.
    std::uint8_t m_nSeconds = 0;  ///< 255: over
    bool m_bFirst = false;
    bool m_bSecond = false;
    std::uint16_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nSeconds, 8);
        ar.Flag(m_bFirst);
        ar.Flag(m_bSecond);
        // Twice as wide as the kind in GAMEPROTO_SC_SPECIALWEAPON, so the two calls can't be
        // swapped.
        ar.Bits(m_nKind, 16);
    }
};

struct GAMEPROTO_SC_SPECIALWEAPON_GRENADEPOS : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPECIALWEAPON_GRENADEPOS, Check::Off> {
    // Travels as text, not as coordinates, so the name must fit MessageText<13>.
    MessageText<13> m_Position;  ///< the name of a place
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Position);
        ar.Bits(m_nPlayer, 8);
    }
};
