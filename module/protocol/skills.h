// Messages about skills, of players and of monsters, and about transformed players.
#pragma once

#include "protocol/message_class.h"

/// What a monster can do beside its plain attack.
enum SkillType : std::uint32_t {
    // The numbers are written out and have gaps, so a new entry doesn't shift the ones after it.
    // Keep existing values as they are: a changed one would mean another skill to a peer that
    // still has the old table.
    kSkillDash = 0,
    kSkillSpeed = 1,
    kSkillPlain2 = 2,  ///< these five only take their time
    kSkillPlain3 = 3,
    // Lies among the plain ones by number but isn't one of them: the five are 2, 3, 5, 6 and 7.
    kSkillSelfDestruct = 4,
    kSkillPlain5 = 5,
    kSkillPlain6 = 6,
    kSkillPlain7 = 7,
    kSkillLockOn = 11,
    kSkillCharge = 12,
    kSkillBurrowRespawn = 13,
    kSkillLaser = 14,
    kSkillSwing = 15,
    kSkillWeakness = 16,
    kSkillMultiLaser = 17,
    kSkillRollingLaser = 18,
    kSkillJumaRangeBoom = 19,
    kSkillJumaBackStep = 20,
    kSkillJumaStop = 21,
    kSkillJumaGroupBoom = 22,
    kSkillSpiderDamagerZone = 24,
    kSkillLowerLaser = 25,
    kSkillPassiveWeakness = 26,
    kSkillJumaNone = 27,
    kSkillRollingLaser2 = 28,
    kSkillMultiLaser2 = 29,
    kSkillMultiLockOn = 31,
    kSkillLockOn2 = 32,
    kSkillCharge2 = 33,
    kSkillCatapult = 34,
    kSkillEyeLaser = 37,
    kSkillTwinLaser = 38,
    kSkillAIDestruct = 40,
    kSkillEyeLaserCircle = 41,
    kSkillEyeLaserLine = 42,
    kSkillFragmen = 43,
    kSkillTwinLaser2 = 44,
    kSkillGrab = 45,
    kSkillSpinAttackTwohand = 46,
    kSkillSpinAttackOnehand = 47,
    kSkillExtermination = 48,
    kSkillCubeLaser = 50,
    kSkillCubePoison = 51,
    kSkillFloorBreath = 52,
    kSkillCubeLaserControl = 53,
    kSkillCubePoisonControl = 54,
    kSkillPoisonBoom = 55,
    kSkillFireCannon = 57,
    kSkillSpinAttack = 58,
    kSkillDashAttack = 59,
    kSkillAssassinInvisible = 60,
    kSkillAssassinFury = 61,
    kSkillAssassinSpinAttack = 62,
    kSkillAssassinCutNeck = 63,
    kSkillBigBearAmbush = 66,
    kSkillBigBearRoar = 67,
    kSkillBossPhoenixBreath = 68,
    kSkillBossPhoenixFeather = 69,
    kSkillBossPhoenixTornado = 70,
    kSkillMultiBeam = 71,
    kSkillLaserWave = 72,
    kSkillBigBearCannon = 73,
    kSkillBigBearGatling = 74,
    kSkillBigBearLauncher = 75,
    // One past the highest possible value, not the number of names above, because the gaps count
    // too. A table indexed by skill type needs 77 entries, 0 to 76, and some of them have no name
    // here.
    kSkillTypeCount = 77,
};

struct GAMEPROTO_SC_USED_SKILL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_USED_SKILL, Check::Off> {
    // Starts as kNoPlayer, so a skill without a target can be sent with this field left alone.
    std::uint8_t m_nTarget = kNoPlayer;
    // 16 bits, though SkillType is based on 32. The values above end well below 65535, so nothing
    // is lost. The default 0 is the same number as kSkillDash, so it can't serve as a mark for no
    // skill.
    std::uint16_t m_nSkillType = 0;
    LTVector m_vPosition;
    // Signed and 32 bits wide, so that -1 can stand for no monster.
    std::int32_t m_nAIIndex = -1;
    std::uint16_t m_nSkillId = 0;
    std::uint16_t m_nAttackPower = 0;
    std::uint8_t m_nSkillSet = 0;
    bool m_bPhase = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTarget, 8);
        ar.Bits(m_nSkillType, 16);
        // The position goes between the skill type and the monster's index. A reader that skips it
        // would take its bits for the index and the fields behind it.
        ar.Raw(m_vPosition);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nSkillId, 16);
        ar.Bits(m_nAttackPower, 16);
        ar.Bits(m_nSkillSet, 8);
        ar.Flag(m_bPhase);
    }
};

/// A player's own skill begins or ends.
struct SkillReport : GAMEPROTO_CS_COMMON<SkillReport, Check::On> {
    // The whole body of a report. Whether the skill begins or ends isn't in here; that has to come
    // from which message it is.
    std::uint8_t m_nSkill = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSkill, 8);
    }
};

// Both reports inherit layout and defaults from SkillReport, so a field added there changes the
// two at once. The common base is given SkillReport as its type, not the derived struct, so it
// can't tell the two apart by that parameter.
struct GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL : SkillReport {};
struct GAMEPROTO_CS_NANO_REPORT_END_SKILL : SkillReport {};

struct GAMEPROTO_CS_INTERRUPT_SKILL_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_INTERRUPT_SKILL_REQ, Check::On> {
    std::uint16_t m_nSkillType = 0;
    std::int32_t m_nAIIndex = -1;
    // The answer, GAMEPROTO_SC_INTERRUPT_SKILL_ACK, has the same three fields with the same
    // widths, so a request can be answered by copying them over one by one.
    std::uint16_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSkillType, 16);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nValue, 16);
    }
};

struct GAMEPROTO_SC_INTERRUPT_SKILL_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INTERRUPT_SKILL_ACK, Check::Off> {
    std::uint16_t m_nSkillType = 0;
    std::int32_t m_nAIIndex = -1;
    std::uint16_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        // Same order as in the request, 16 + 32 + 16 = 64 bits. The two structs are separate
        // because their bases and their Check differ, so a change to one isn't carried over to the
        // other.
        ar.Bits(m_nSkillType, 16);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nValue, 16);
    }
};

struct GAMEPROTO_CS_STUN_PLAYER : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_STUN_PLAYER, Check::On> {
    // The player named in the message. Who sends it isn't part of the fields.
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
    }
};

// --- Nano modes

struct GAMEPROTO_CS_NANO_TRANSFORM_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_NANO_TRANSFORM_REQ, Check::On> {
    // Just the kind that is wanted. The request doesn't name the player, so the receiver has to
    // know him from the connection or another source.
    std::uint8_t m_nNanoKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nNanoKind, 8);
    }
};

struct GAMEPROTO_CS_NANO_SPECIALWEAPON_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_NANO_SPECIALWEAPON_REQ, Check::On> {
    std::uint8_t m_nWeapon = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeapon, 8);
    }
};

struct GAMEPROTO_CS_ABSORB_DEAD_NANO : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_ABSORB_DEAD_NANO, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;  ///< the dead one

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_SC_ABSORBED_DEAD_NANO_INDEX : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ABSORBED_DEAD_NANO_INDEX, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // The second of two player numbers, the one who was absorbed. Both have the same type and
    // width, so mixing them up goes unnoticed by the compiler and turns the roles around.
    std::uint8_t m_nAbsorbed = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nAbsorbed, 8);
    }
};

/// A shield has saved a player from an infection.
struct GAMEPROTO_SC_DEFENSE_NANO_ATTACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DEFENSE_NANO_ATTACK, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // Whose attack was held off. As long as it is kNoPlayer, the message names just the player who
    // was saved.
    std::uint8_t m_nInfector = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nInfector, 8);
    }
};

// --- Monsters

struct GAMEPROTO_SC_ZUMABOSS_DODIVE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ZUMABOSS_DODIVE, Check::Off> {
    std::uint8_t m_nKind = 0;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nValue, 8);
    }
};

/// Comes from a client.
struct GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ, Check::Off> {
    std::uint8_t m_nKind = 0;
    // Starts at 255, the largest value of 8 bits, while the same field in
    // GAMEPROTO_SC_ZUMABOSS_DODIVE starts at 0. Copying a default request into that message
    // therefore doesn't give its default.
    std::uint8_t m_nValue = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nValue, 8);
    }
};

/// A client doesn't know a monster yet.
struct GAMEPROTO_CS_AI_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_REQ, Check::On> {
    // Starts at 0, not at -1 as the other monster indices in these messages do, so an unset
    // request can't be told from one for index 0.
    std::int32_t m_nAIIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
    }
};

struct GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ
    : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ, Check::On> {
    // -1 until it is set, so a request that was not filled in names no monster.
    std::int32_t m_nAIIndex = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
    }
};
