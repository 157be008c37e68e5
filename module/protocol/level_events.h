// Messages by which a level's events reach the players: texts, sounds, screen effects, camera shots, lights, and
// triggers that act later.
#pragma once

#include "protocol/message_class.h"

// --- Texts, sounds, music

struct GAMEPROTO_SC_AIEVENTMESSAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIEVENTMESSAGE, Check::Off> {
    std::uint8_t m_nAction = 0;
    std::uint16_t m_nParam = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAction, 8);
        // Has 16 bits, so the largest value is 65535; 70000 would be cut to 70000 - 65536 = 4464
        // on its way into the member.
        ar.Bits(m_nParam, 16);
    }
};

struct GAMEPROTO_SC_AIEVENT_SOUND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIEVENT_SOUND, Check::Off> {
    MessageText<259> m_Sound;
    std::uint8_t m_nMode = 0;
    bool m_bFlag = false;
    float m_fValue = 0;
    std::uint16_t m_nNumber = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Sound);
        ar.Bits(m_nMode, 8);
        ar.Flag(m_bFlag);
        ar.Float(m_fValue);
        ar.Bits(m_nNumber, 16);
    }
};

// Differs from the other messages of this file in its base, GAMEPROTO_CS_COMMON, and in having its
// check switched on. Whoever builds or reads it by hand cannot treat it like its neighbours.
struct GAMEPROTO_SC_SET_TRACKBGM : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_SET_TRACKBGM, Check::On> {
    MessageText<127> m_Track;
    bool m_bFirst = false;
    bool m_bSecond = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Track);
        ar.Flag(m_bFirst);
        ar.Flag(m_bSecond);
    }
};

// --- The screen

/// Time runs slower or faster.
struct GAMEPROTO_SC_TIME_LAPSE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_TIME_LAPSE, Check::Off> {
    // All three start at 0, not at 1, so a sender that wants normal speed for one of them has to
    // write 1 there. They travel whether m_bOn is set or not.
    std::array<float, 3> m_fFactors{};  ///< of the world, the players and the sounds
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        for (float& value : m_fFactors) ar.Float(value);
        ar.Flag(m_bOn);
    }
};

struct GAMEPROTO_SC_GRAY_SCREEN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_GRAY_SCREEN, Check::Off> {
    std::array<std::uint32_t, 6> m_nColors{};
    float m_fValue = 0;
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        // Six colours of 32 bits each, 24 bytes, without a count ahead of them.
        for (std::uint32_t& value : m_nColors) ar.Bits(value, 32);
        ar.Float(m_fValue);
        ar.Flag(m_bOn);
    }
};

struct GAMEPROTO_SC_AI_EVENT_FLASHBANG : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_EVENT_FLASHBANG, Check::Off> {
    std::array<float, 5> m_fValues{};
    // Milliseconds in a float: one and a half seconds are 1500. GAMEPROTO_SC_EVENT_CAMERA and the
    // delayed triggers below count in seconds instead, so a time cannot be copied between them
    // unconverted.
    float m_fTime = 0;  ///< milliseconds
    std::int32_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        for (float& value : m_fValues) ar.Float(value);
        ar.Float(m_fTime);
        ar.Bits(m_nValue, 32);
    }
};

struct GAMEPROTO_SC_AI_EVENT_CAM_JITTER : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_EVENT_CAM_JITTER, Check::Off> {
    std::array<LTVector, 4> m_vVectors;
    float m_fTime = 0;  ///< milliseconds

    template <class Archive>
    void Fields(Archive& ar) {
        for (LTVector& point : m_vVectors) ar.Raw(point);
        ar.Float(m_fTime);
    }
};

struct GAMEPROTO_SC_EVENT_UI_IMAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_EVENT_UI_IMAGE, Check::Off> {
    std::int32_t m_nParam = 0;
    float m_fTime = 0;  ///< milliseconds
    std::int32_t m_nMask = 0;
    std::array<float, 8> m_fValues{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nParam, 32);
        ar.Float(m_fTime);
        // The mask does not decide what is sent: all eight values follow, whatever its bits are,
        // and the size stays the same.
        ar.Bits(m_nMask, 32);
        for (float& value : m_fValues) ar.Float(value);
    }
};

/// How all sounds are changed.
struct GAMEPROTO_SC_DSP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DSP, Check::Off> {
    std::int32_t m_nPreset = 0;
    std::uint8_t m_nValue = 1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPreset, 32);
        ar.Bits(m_nValue, 8);
    }
};

// --- Camera shots and effects at marked points

struct GAMEPROTO_SC_EVENT_CAMERA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_EVENT_CAMERA, Check::Off> {
    // All five are spelled out because a shorter list such as {255} would leave the rest at 0,
    // which is a possible point number. Places that the sender does not fill thus keep 255, and
    // they travel too.
    std::array<std::uint8_t, 5> m_nPoints = {255, 255, 255, 255, 255};
    std::uint8_t m_nMode = 0;
    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        for (std::uint8_t& point : m_nPoints) ar.Bits(point, 8);
        ar.Bits(m_nMode, 8);
        ar.Float(m_fSeconds);
    }
};

struct GAMEPROTO_SC_POINT_DATA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_POINT_DATA, Check::Off> {
    struct Point {
        LTVector m_vPosition;
        LTRotation m_rRotation;
        std::uint8_t m_nValue = 255;

        // Makes a point an element that can describe itself, so the list below needs no function
        // for its elements.
        template <class Archive>
        void Fields(Archive& ar) {
            ar.Raw(m_vPosition);
            ar.Rotation(m_rRotation);
            ar.Bits(m_nValue, 8);
        }
    };

    MessageList<Point, 35> m_Points;

    template <class Archive>
    void Fields(Archive& ar) {
        // The 8 is the width of the count, which has ample room for 35 points. A capacity above
        // 255 would need a wider count on both sides.
        ar.List(m_Points, 8);
    }
};

struct GAMEPROTO_SC_EVENT_EFFECT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_EVENT_EFFECT, Check::Off> {
    bool m_bStart = false;
    bool m_bSecond = false;
    std::uint8_t m_nIndex = 0;
    std::uint16_t m_nNumber = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bStart);
        ar.Flag(m_bSecond);
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nNumber, 16);
    }
};

// --- Stage lights

struct GAMEPROTO_SC_INIT_STAGELIGHT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_STAGELIGHT, Check::Off> {
    // Unsigned here, but signed in the two messages below. A light has to stay within 32767 to
    // keep its number: 40000 would turn into 40000 - 65536 = -25536 there.
    std::uint16_t m_nLight = 0;
    float m_fSpeed = 0;
    float m_fMinRadius = 0;
    float m_fMaxRadius = 0;
    LTVector m_vColor;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nLight, 16);
        ar.Float(m_fSpeed);
        ar.Float(m_fMinRadius);
        ar.Float(m_fMaxRadius);
        ar.Direction(m_vColor);
    }
};

/// Where a light goes: along nodes, or after somebody.
struct GAMEPROTO_SC_STAGELIGHT_PLOT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_STAGELIGHT_PLOT, Check::Off> {
    std::int16_t m_nLight = -1;
    std::uint8_t m_nMode = 1;
    std::int16_t m_nTarget = -1;
    HOBJECT m_hObject;
    std::int32_t m_nValue = -1;
    MessageList<std::int16_t, 100> m_Nodes;

    template <class Archive>
    void Fields(Archive& ar) {
        // Mode, target, object and nodes all travel in each mode, so the receiver has to pick
        // those that its mode needs; the others may still hold their defaults, such as -1 for the
        // target.
        ar.Bits(m_nLight, 16);
        ar.Bits(m_nMode, 8);
        ar.Bits(m_nTarget, 16);
        ar.Object(m_hObject);
        ar.Bits(m_nValue, 32);
        // Plain numbers have no Fields of their own, so the list is told how to treat each one: 16
        // bits, after a count of 8 bits that covers the 100 nodes it can hold.
        ar.List(m_Nodes, 8, [&](auto& node) { ar.Bits(node, 16); });
    }
};

struct GAMEPROTO_SC_STAGELIGHT_PROP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_STAGELIGHT_PROP, Check::Off> {
    std::int32_t m_nMask = 0;  ///< which of the next four count: 1, 2, 4, 8
    std::int16_t m_nLight = 0;
    float m_fSpeed = 0;
    float m_fMinRadius = 0;
    float m_fMaxRadius = 0;
    LTVector m_vColor;
    float m_fTime = 0;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        // Nothing below depends on the mask; every value is sent, and the receiver has to leave
        // alone those whose bit is missing. A mask of 5 = 1 + 4 selects the first and the third of
        // the four. The time and the flag at the end have no bit.
        ar.Bits(m_nMask, 32);
        ar.Bits(m_nLight, 16);
        ar.Float(m_fSpeed);
        ar.Float(m_fMinRadius);
        ar.Float(m_fMaxRadius);
        ar.Direction(m_vColor);
        ar.Float(m_fTime);
        ar.Flag(m_bFlag);
    }
};

// --- Zones and nodes

struct GAMEPROTO_SC_CHANGE_ZONE_PROPS : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CHANGE_ZONE_PROPS, Check::Off> {
    // These numbers travel in the message, so a new type needs a new number, and the existing ones
    // must keep theirs.
    enum Type : std::uint8_t { kWhole = 0, kFloat = 1, kFlag = 2, kVector = 3 };

    HOBJECT m_hZone;
    std::uint8_t m_nProperty = 0;
    Type m_nType = kWhole;  ///< says which of the values travels
    std::int32_t m_nValue = 0;
    float m_fValue = 0;
    bool m_bValue = false;
    LTVector m_vValue;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hZone);
        ar.Bits(m_nProperty, 8);
        // Must come before the tests below, since a reading archive fills m_nType here and they
        // then decide what to read next. Tested earlier, it would still be kWhole and the wrong
        // value would be taken from the message.
        ar.Bits(m_nType, 8);
        // One value at most follows, and the other members keep what they held. With type 2,
        // kFlag, m_bValue is sent and m_nValue, m_fValue and m_vValue are not. A number above 3
        // fits none of the tests, so the message ends after the type.
        if (m_nType == kWhole) ar.Bits(m_nValue, 32);
        if (m_nType == kFloat) ar.Float(m_fValue);
        if (m_nType == kFlag) ar.Flag(m_bValue);
        if (m_nType == kVector) ar.Raw(m_vValue);
    }
};

struct GAMEPROTO_SC_INIT_NODE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_NODE, Check::Off> {
    std::uint16_t m_nNode = 0;
    std::uint8_t m_nType = 0;
    std::uint16_t m_nNextNode = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nNode, 16);
        ar.Bits(m_nType, 8);
        // Same width as m_nNode, since both number nodes. GAMEPROTO_SC_STAGELIGHT_PLOT lists its
        // nodes as signed 16 bits, which agrees with these up to 32767.
        ar.Bits(m_nNextNode, 16);
    }
};

// --- Delayed triggers

struct GAMEPROTO_SC_DELAYTRIGGER_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DELAYTRIGGER_INFO, Check::Off> {
    HOBJECT m_hTrigger;
    float m_fSecondsLeft = 0;
    bool m_bFired = false;
    MessageText<127> m_Sound;
    MessageText<127> m_Effect;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTrigger);
        // The time and both texts are sent even if m_bFired is set, so look at the flag before
        // starting a countdown from the time.
        ar.Float(m_fSecondsLeft);
        ar.Flag(m_bFired);
        ar.Text(m_Sound);
        ar.Text(m_Effect);
    }
};

struct GAMEPROTO_SC_DELAYTRIGGER_SHOWMESSAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DELAYTRIGGER_SHOWMESSAGE, Check::Off> {
    std::int32_t m_nMessage = 0;
    float m_fSeconds = 0;
    std::uint32_t m_nColor = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nMessage, 32);
        ar.Float(m_fSeconds);
        ar.Bits(m_nColor, 32);
    }
};
