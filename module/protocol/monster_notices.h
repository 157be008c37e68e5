// Small notices about monsters, their skills and the objects around them.
#pragma once

#include "protocol/message_class.h"

// The aliases below all name this one type, so an overload can't tell them apart; only the message
// number at the front does. The derived struct is a type of its own with the same layout.
struct MonsterNotice : GAMEPROTO_SC_COMMON<MonsterNotice, Check::Off> {
    std::int32_t m_nAIIndex = -1;

    // One list of fields serves whatever archive is passed in, so packing and unpacking can't
    // drift apart. The order and widths of the calls are the layout of the message: a change here
    // must reach the clients too.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
    }
};
using GAMEPROTO_SC_AI_REMOVE = MonsterNotice;
using GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_REMOVE = MonsterNotice;
using GAMEPROTO_SC_GET_EVENT_SOCKET = MonsterNotice;
using GAMEPROTO_SC_WANDERING_EFFECT = MonsterNotice;
/// A client has hit the weak point.
struct GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ : MonsterNotice {};

// Names a kind of monster, not a single one, so it can't share MonsterNotice although the width is
// the same.
struct GAMEPROTO_SC_AIBOSS_EVENT_RESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIBOSS_EVENT_RESPAWN, Check::Off> {
    std::int32_t m_nAIKind = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIKind, 32);
    }
};

struct GAMEPROTO_SC_AIOBJECT_ONDAMAGE_MESG : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIOBJECT_ONDAMAGE_MESG, Check::Off> {
    std::int32_t m_nMessage = -1;  ///< what clients show when this kind of monster is hit

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nMessage, 32);
    }
};

/// What a scripted monster is doing now; its kind knows the numbers.
struct GAMEPROTO_SC_AIMODE_FSM_STATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIMODE_FSM_STATE, Check::Off> {
    // The kind is 16 bits wide here but 32 in GAMEPROTO_SC_AIBOSS_EVENT_RESPAWN, so the two fields
    // can't be exchanged without a change of layout.
    std::int16_t m_nAIKind = 0;
    std::int32_t m_nAIIndex = -1;
    std::uint8_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIKind, 16);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nState, 8);
    }
};

// The skill comes before the monster, the reverse of MonsterSwitchNotice and MonsterPhaseNotice,
// where the index leads.
struct SkillEndNotice : GAMEPROTO_SC_COMMON<SkillEndNotice, Check::Off> {
    // Holds at most 32767, while GAMEPROTO_SC_SKILL_CHANGEPHASE has 32 bits for its skill.
    std::int16_t m_nSkill = 0;
    std::int32_t m_nAIIndex = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSkill, 16);
        ar.Bits(m_nAIIndex, 32);
    }
};
using GAMEPROTO_SC_ENDSKILL = SkillEndNotice;
/// A client has ended the skill.
struct GAMEPROTO_SC_ENDSKILL_REQ : SkillEndNotice {};

struct MonsterSwitchNotice : GAMEPROTO_SC_COMMON<MonsterSwitchNotice, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Flag(m_bOn);
    }
};
using GAMEPROTO_SC_AI_DROPEFFECT_ENABLE = MonsterSwitchNotice;
using GAMEPROTO_SC_STOPMOVE = MonsterSwitchNotice;

// The index goes first and the phase second. Both are 32-bit numbers that start at -1, so
// exchanging them would compile without complaint.
struct MonsterPhaseNotice : GAMEPROTO_SC_COMMON<MonsterPhaseNotice, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nPhase = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nPhase, 32);
    }
};
using GAMEPROTO_SC_CLIENTPHASE = MonsterPhaseNotice;
using GAMEPROTO_SC_GRAB_CHANGE_PHASE = MonsterPhaseNotice;

// The phase leads and the index follows, the other way round than in MonsterPhaseNotice, so that
// struct can't serve as a base for this one.
struct GAMEPROTO_SC_SKILL_CHANGEPHASE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SKILL_CHANGEPHASE, Check::Off> {
    std::int32_t m_nPhase = 0;
    // Starts at 0 and not at -1 as in MonsterPhaseNotice: a sender that forgets to set it names
    // index 0 instead of none.
    std::int32_t m_nAIIndex = 0;
    std::int32_t m_nSkill = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPhase, 32);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nSkill, 32);
    }
};

struct GAMEPROTO_SC_GRAB_CATCH_PLAYER : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_GRAB_CATCH_PLAYER, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // A 32-bit number with -1 for nobody, unlike PlayerNotice, which has 8 bits and kNoPlayer.
    // Code that handles both must not compare them with the same constant.
    std::int32_t m_nPlayer = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nPlayer, 32);
    }
};

/// The wrong player has hit the barrier.
struct GAMEPROTO_SC_AI_BARRIER_EFFECT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_BARRIER_EFFECT, Check::Off> {
    // Starts at 0, so a forgotten index looks like a real one; the attacker below starts at -1.
    std::int32_t m_nAIIndex = 0;
    std::int32_t m_nAttacker = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nAttacker, 32);
    }
};

struct GAMEPROTO_SC_END_TEMPEFFECT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_END_TEMPEFFECT, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nEffect = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nEffect, 32);
    }
};

/// The monster walks along a line.
struct GAMEPROTO_SC_AI_DIRECTION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_DIRECTION, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // Signed and sent in 8 bits, so only -128 to 127 fits.
    std::int8_t m_nDirection = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nDirection, 8);
    }
};

// Finds its target by object handle and not by AI index. Health and maximum travel together, so
// the receiver can work out the share without an earlier message: 50 of 200 is a quarter.
struct GAMEPROTO_SC_CHAGE_AI_HP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CHAGE_AI_HP, Check::Off> {
    HOBJECT m_hObject;
    std::int32_t m_nHealth = 0;
    std::int32_t m_nMaxHealth = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nHealth, 32);
        ar.Bits(m_nMaxHealth, 32);
    }
};

// Both fields have the same type, so only their order tells the one that fires from its target.
struct GAMEPROTO_SC_WAVE_AI_FIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WAVE_AI_FIRE, Check::Off> {
    HOBJECT m_hObject;
    HOBJECT m_hTarget;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Object(m_hTarget);
    }
};

// --- From clients, without header and check byte

/// A fragment of the boss's catapult has exploded.
struct GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nFragment = -1;  ///< AI index

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nFragment, 32);
    }
};

struct GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ, Check::Off> {
    // Signed, so what a client sends can also be negative; the limit of 200 alone doesn't make it
    // an index.
    std::int16_t m_nIndex = 0;  ///< 200 and more: the objects of the hard level

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
    }
};

// --- Level objects, told to whoever comes to know them

struct GAMEPROTO_SC_BREAKABLELINK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BREAKABLELINK, Check::Off> {
    // Has room for 16 flags; 0 means that none is set.
    std::uint16_t m_nDamageable = 0;  ///< flags

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDamageable, 16);
    }
};

// The fields hold only a height and don't say which box it belongs to.
struct GAMEPROTO_SC_ELECTRICBOX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ELECTRICBOX, Check::Off> {
    float m_fHeight = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fHeight);
    }
};
