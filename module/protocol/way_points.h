// Messages about way points, and the helicopters that fly along them.
#pragma once

#include "protocol/message_class.h"

struct WayPointFields {
    std::uint16_t m_nIndex = 0;
    std::uint8_t m_nType = 0;
    MessageText<32> m_Name;
    float m_fTime = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
        ar.Bits(m_nType, 8);
        ar.Text(m_Name);
        ar.Float(m_fTime);
    }
};

struct GAMEPROTO_SC_WAYPOINT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WAYPOINT, Check::Off> {
    WayPointFields m_Point;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Point.Fields(ar);
    }
};

struct GAMEPROTO_SC_ESCAPE_TEAMMATCH_WAYPOINT
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ESCAPE_TEAMMATCH_WAYPOINT, Check::Off> {
    WayPointFields m_Point;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Point.Fields(ar);
        ar.Raw(m_vPosition);
    }
};

/// Brings a creep in the wave modes.
struct GAMEPROTO_SC_NJ_CARGO_HELICOPTER : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NJ_CARGO_HELICOPTER, Check::Off> {
    std::uint16_t m_nPointCount = 0;
    std::array<std::uint8_t, 10> m_nPoints{};
    std::uint8_t m_nLanding = 0;    ///< what it does at the end
    std::uint32_t m_nElapsed = 0;   ///< milliseconds since the launch
    std::uint32_t m_nBaseTime = 0;  ///< milliseconds; the flight takes one more for each cm
    std::uint32_t m_nDistance = 0;  ///< cm
    std::uint8_t m_nCreepKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPointCount, 16);
        for (std::uint8_t& point : m_nPoints) ar.Bits(point, 8);
        ar.Bits(m_nLanding, 8);
        ar.Bits(m_nElapsed, 32);
        ar.Bits(m_nBaseTime, 32);
        ar.Bits(m_nDistance, 32);
        ar.Bits(m_nCreepKind, 8);
    }
};

/// Starts when the escorted VIP has died.
struct GAMEPROTO_SC_ESCAPE_TEAMMATCH_HELICOPTER
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ESCAPE_TEAMMATCH_HELICOPTER, Check::Off> {
    std::uint16_t m_nPointCount = 0;
    std::uint16_t m_nPoint = 0;  ///< where it is
    std::array<std::uint8_t, 10> m_nPoints{};
    bool m_bUnderWay = false;  ///< told to a late joiner
    std::uint8_t m_nState = 0;
    LTVector m_vPosition;
    std::uint32_t m_nTimeLeft = 0;  ///< milliseconds to the next point

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPointCount, 16);
        ar.Bits(m_nPoint, 16);
        for (std::uint8_t& point : m_nPoints) ar.Bits(point, 8);
        ar.Flag(m_bUnderWay);
        ar.Bits(m_nState, 8);
        ar.Direction(m_vPosition);
        ar.Bits(m_nTimeLeft, 32);
    }
};
