// Messages of the mutant modes: dash, roar and stance of the human boss, stiffness, levels, infections.
#pragma once

#include "protocol/message_class.h"

/// Kinds of mutants ("NanoType"), as far as the code asks for single ones.
enum NanoKind : int {
    kNanoFirst = 1,  ///< the first mutants of a round
    kNanoUsual = 2,  ///< whoever is infected
    kNanoClawed = 14,
    kNanoHero = 17,
    kNanoOtherHero = 20,  ///< in Zeda4 matches and on maps of the human boss
    kNanoArmoured = 28,
    kNanoFallenTerminator = 32,
    kNanoTerminator = 33,
};

/// What players can do beside their weapons ("NanoSkill", rows of kSkillTable): most of them mutants, and kBoostSkill
/// and kWeaponSkill those who fight monsters.
enum PlayerSkill : int {
    kBoostSkill = 8,
    kThrowSkill = 9,
    kHardSkin = 10,
    kWeaponSkill = 23,
    kParasiteSkill = 76,
    kSilentSkill = 78,  ///< its kind keeps the skill of the one before
};

// --- The human boss

struct GAMEPROTO_CS_MOVE_DASH : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_MOVE_DASH, Check::On> {
    std::int16_t m_nDirection = 0;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDirection, 16);
        ar.Raw(m_rRotation);
    }
};

struct GAMEPROTO_SC_MOVE_DASH : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MOVE_DASH, Check::Off> {
    HOBJECT m_hObject;
    std::int16_t m_nDirection = 0;
    LTVector m_vDash;
    std::array<float, 2> m_fValues{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nDirection, 16);
        ar.Raw(m_vDash);
        for (float& value : m_fValues) ar.Float(value);
    }
};

/// Tells a player whether he has the roar, and can use it now.
struct GAMEPROTO_SC_ROAR_READY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ROAR_READY, Check::Off> {
    HOBJECT m_hObject;
    bool m_bEnabled = false;
    bool m_bReady = false;
    float m_fCoolDown = 0;  ///< seconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Flag(m_bEnabled);
        ar.Flag(m_bReady);
        ar.Float(m_fCoolDown);
    }
};

struct GAMEPROTO_SC_STANCE_CHANGE_READY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_STANCE_CHANGE_READY, Check::Off> {
    HOBJECT m_hObject;
    bool m_bEnabled = false;
    bool m_bReady = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Flag(m_bEnabled);
        ar.Flag(m_bReady);
    }
};

struct GAMEPROTO_SC_STANCE_CHANGE_ACTIVATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_STANCE_CHANGE_ACTIVATE, Check::Off> {
    HOBJECT m_hObject;
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Flag(m_bOn);
    }
};

// --- Areas in which mutants grow stiff

struct GAMEPROTO_CS_STIFFAREA_ACTIVATE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_STIFFAREA_ACTIVATE, Check::On> {
    bool m_bOn = false;
    LTVector m_vPosition;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Position(m_vPosition);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_SC_STIFFAREA_ACTIVATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_STIFFAREA_ACTIVATE, Check::Off> {
    bool m_bOn = false;
    LTVector m_vPosition;
    std::uint16_t m_nWeaponId = kNoWeapon;
    HOBJECT m_hOwner;
    std::uint8_t m_nArea = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Position(m_vPosition);
        ar.Bits(m_nWeaponId, 16);
        ar.Object(m_hOwner);
        ar.Bits(m_nArea, 8);
    }
};

/// A mutant has become stiff, or can move again.
struct GAMEPROTO_SC_STIFF : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_STIFF, Check::Off> {
    bool m_bOn = false;
    std::uint16_t m_nWeaponId = kNoWeapon;
    HOBJECT m_hOwner;
    HOBJECT m_hMutant;
    std::uint8_t m_nArea = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Bits(m_nWeaponId, 16);
        ar.Object(m_hOwner);
        ar.Object(m_hMutant);
        ar.Bits(m_nArea, 8);
    }
};

// --- Levels, infections, kills

struct GAMEPROTO_SC_NANO_LEVEL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_NANO_LEVEL, Check::Off> {
    HOBJECT m_hObject;
    std::uint8_t m_nLevel = 0;
    bool m_bNano = false;
    std::int32_t m_nExperience = 0;
    std::int32_t m_nRequired = 0;  ///< experience, for the next level

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nLevel, 8);
        ar.Flag(m_bNano);
        ar.Bits(m_nExperience, 32);
        ar.Bits(m_nRequired, 32);
    }
};

struct GAMEPROTO_SC_ZEDA4EX_PARASITE_INFECTION_INDEX
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ZEDA4EX_PARASITE_INFECTION_INDEX, Check::Off> {
    std::uint8_t m_nKind = 0;           ///< 1: it begins, 2: removed by hits, 3: stopped by a shield
    std::uint8_t m_nOther = kNoPlayer;  ///< who has infected the player, or freed him
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bInfected = false;
    float m_fTime = 0;  ///< seconds

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nOther, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bInfected);
        ar.Float(m_fTime);
    }
};

struct GAMEPROTO_SC_ZEDA4EX_NANOGHOST_INDEX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ZEDA4EX_NANOGHOST_INDEX, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nInfector = kNoPlayer;
    std::uint8_t m_nNanoId = kNanoUsual;
    std::uint16_t m_nMaxHealth = 0;
    std::int32_t m_nValue = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;  ///< the parasite

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nInfector, 8);
        ar.Bits(m_nNanoId, 8);
        ar.Bits(m_nMaxHealth, 16);
        ar.Bits(m_nValue, 32);
        ar.Bits(m_nWeaponId, 16);
    }
};

struct GAMEPROTO_SC_FIRSTKILL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FIRSTKILL, Check::Off> {
    HOBJECT m_hKiller;
    HOBJECT m_hVictim;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hKiller);
        ar.Object(m_hVictim);
    }
};
