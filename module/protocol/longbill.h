// What the clients hear of the gunman in the canyon, his explosive and his gas. What his objects say of themselves
// when they come is in modes/tower_canyon/monsters/longbill_objects.cpp.
#pragma once

#include "protocol/message_class.h"
#include "protocol/monster_notices.h"
#include "protocol/notices.h"

/// He aims, or begins a series of shots.
struct LongbillAimNotice : GAMEPROTO_SC_COMMON<LongbillAimNotice, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nAIKind = -1;
    std::int8_t m_nTarget = -1;  ///< slot
    float m_fSeconds = 0;        ///< that he aims, or that lie between his shots

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nAIKind, 32);
        ar.Bits(m_nTarget, 8);
        ar.Float(m_fSeconds);
    }
};
using GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_AIMSHOOTING_STARTAIM = LongbillAimNotice;
using GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_NOTIFY_SHOOT_INTERVAL = LongbillAimNotice;

struct GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_AIMSHOOTING_FIRE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_AIMSHOOTING_FIRE, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nAIKind = -1;
    std::int8_t m_nTarget = -1;  ///< slot
    bool m_bHit = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nAIKind, 32);
        ar.Bits(m_nTarget, 8);
        ar.Flag(m_bHit);
    }
};

struct GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_HIDINGSHOOTING_NOTIFY_DIR
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_HIDINGSHOOTING_NOTIFY_DIR, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nAIKind = -1;
    bool m_bLeft = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nAIKind, 32);
        ar.Flag(m_bLeft);
    }
};

/// To a player who gets into the gas or out of it.
struct GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON, Check::Off> {
    bool m_bPoisoned = false;
    float m_fSpeedRate = 0;  ///< of his usual speed

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bPoisoned);
        ar.Float(m_fSpeedRate);
    }
};

struct GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_INFO_UPDATE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_INFO_UPDATE, Check::Off> {
    std::int32_t m_nSeconds = 0;  ///< since he has planted it

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSeconds, 32);
    }
};

using GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_BOOM = ObjectNotice;
using GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_ACK = ObjectNotice;
using GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_DISAPPEAR = ObjectNotice;

/// A player works on the explosive of that monster: he begins, stops, or has done enough.
using GAMEPROTO_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_START = MonsterNotice;
using GAMEPROTO_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_STOP = MonsterNotice;
using GAMEPROTO_CS_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4 = MonsterNotice;
