// Messages about bosses: their skills, and what they leave behind in a level.
#pragma once

#include "protocol/message_class.h"

// --- Lasers and beams

struct GAMEPROTO_SC_LOWERLASER_SET : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_LOWERLASER_SET, Check::Off> {
    std::uint8_t m_nState = 0;
    // Signed, so that -1 can mean no monster. This index has 32 bits wherever it appears in this
    // header.
    std::int32_t m_nAIIndex = -1;
    std::uint8_t m_nTarget = kNoPlayer;
    // Nothing in Fields depends on m_nState, so this is sent in each state. Away from the end of a
    // rest it isn't set and mustn't be taken for a skill.
    std::uint16_t m_nSkillId = 0;  ///< only at the end of a rest, like the next one
    std::uint8_t m_nSkillSet = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nState, 8);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nTarget, 8);
        ar.Bits(m_nSkillId, 16);
        ar.Bits(m_nSkillSet, 8);
    }
};

// The point comes before the index here, while GAMEPROTO_SC_EYELASER_TARGETING_NODE leads with the
// index. The default index is 0 and not -1, so one that was never set looks like monster 0.
struct GAMEPROTO_SC_EYELASER_TARGETING : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_EYELASER_TARGETING, Check::Off> {
    LTVector m_vTarget;
    std::int32_t m_nAIIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vTarget);
        ar.Bits(m_nAIIndex, 32);
    }
};

// Gives a run of nodes with a start and a speed instead of one point, so clients can move the aim
// themselves without a message for each step. If it began at 10000 and the clock says 12500, it
// has been moving for 2.5 seconds.
struct GAMEPROTO_SC_EYELASER_TARGETING_NODE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_EYELASER_TARGETING_NODE, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nSkillType = 0;
    std::uint16_t m_nFirstNode = 0;
    std::uint16_t m_nLastNode = 0;
    std::uint32_t m_nStartTime = 0;  ///< milliseconds
    float m_fSpeed = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nSkillType, 32);
        ar.Bits(m_nFirstNode, 16);
        ar.Bits(m_nLastNode, 16);
        ar.Bits(m_nStartTime, 32);
        ar.Float(m_fSpeed);
    }
};

struct GAMEPROTO_SC_MULTIBEAM_BEAM : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MULTIBEAM_BEAM, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::array<LTVector, 3> m_vBeams;
    // Must stay within 0 and 3, the size of m_vBeams, though its type allows far more.
    std::int32_t m_nBeamCount = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        // Three points go out whatever the count is, and the count comes only behind them. A
        // reader takes in all three and then uses as many as it says: with 2, the third is passed
        // over.
        for (LTVector& point : m_vBeams) ar.Raw(point);
        ar.Bits(m_nBeamCount, 32);
    }
};

// --- Shots and throws

struct GAMEPROTO_SC_AI_FIRECANNON_FIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_FIRECANNON_FIRE, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    LTVector m_vTarget;
    // Names the shell for later: GAMEPROTO_SC_AI_DELAYFIRE lists shell ids of the same type.
    std::int32_t m_nShellId = 0;
    std::uint8_t m_nSkillType = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Raw(m_vTarget);
        ar.Bits(m_nShellId, 32);
        ar.Bits(m_nSkillType, 8);
    }
};

// Equals GAMEPROTO_SC_AI_FIRECANNON_FIRE up to the target, then has one byte for the target's
// index where the other has shell id and skill type.
struct GAMEPROTO_SC_AI_BIGBEAR_CANNON_FIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_BIGBEAR_CANNON_FIRE, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    LTVector m_vTarget;
    std::uint8_t m_nTargetIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Raw(m_vTarget);
        ar.Bits(m_nTargetIndex, 8);
    }
};

struct GAMEPROTO_SC_FRAGMEN_CATAPULT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FRAGMEN_CATAPULT, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // Ends the list together with the -1: for three fragments this is 3, and entry 3 holds -1.
    // With 20 fragments there is no room for a -1, and the count alone tells the end.
    std::uint8_t m_nCount = 0;
    std::array<std::int32_t, 20> m_nFragments{};  ///< AI indices; the sender puts -1 behind the last one

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nCount, 8);
        // All 20 numbers are sent each time, 640 bits, even for one fragment. Entries behind the
        // -1 mean nothing: the array starts with zeros, and 0 is no end mark.
        for (std::int32_t& fragment : m_nFragments) ar.Bits(fragment, 32);
    }
};

struct GAMEPROTO_SC_PLAY_CATAPULT_SOUND : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PLAY_CATAPULT_SOUND, Check::Off> {
    std::uint16_t m_nSound = 0;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSound, 16);
        // Goes through Position, unlike the targets of the shots above, which use Raw. Sender and
        // reader have to agree on the call.
        ar.Position(m_vPosition);
    }
};

/// Where a skill strikes: one player, a point, or nodes of the level, as the skill wants it.
struct GAMEPROTO_SC_PHOENIX_TARGETINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_PHOENIX_TARGETINFO, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // Decides which of the members below count. All of them are sent anyway, so those that the
    // skill doesn't use arrive with their defaults and are to be left alone.
    std::uint8_t m_nSkillType = 255;
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;
    // 255 marks an unused place. It is written out ten times because {255} would set the first
    // entry only and leave the other nine at 0, which would look like node 0.
    std::array<std::uint8_t, 10> m_nNodes = {255, 255, 255, 255, 255, 255, 255, 255, 255, 255};
    std::array<std::int32_t, 10> m_nNodeValues{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nSkillType, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPosition);
        // All nodes go first, then all values, 80 and 320 bits. Value 4 belongs to node 4, so both
        // arrays have to be filled in the same order.
        for (std::uint8_t& node : m_nNodes) ar.Bits(node, 8);
        for (std::int32_t& value : m_nNodeValues) ar.Bits(value, 32);
    }
};

struct GAMEPROTO_SC_GRAB_LINE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_GRAB_LINE, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // Ten points without a count, so the message can't say that a line has fewer.
    std::array<LTVector, 10> m_vPoints;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        for (LTVector& point : m_vPoints) ar.Raw(point);
    }
};

/// The armoured engineer has died, and his shells still fly.
struct GAMEPROTO_SC_AI_DELAYFIRE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_DELAYFIRE, Check::Off> {
    std::int32_t m_nAIIndex = 0;
    // Tells how many of the five places are in use, so it mustn't exceed 5. With 2, entries 0 and
    // 1 of m_vTargets and m_nShellIds form the pairs of target and shell, and the rest is to be
    // ignored.
    std::int32_t m_nCount = 0;
    std::array<LTVector, 5> m_vTargets;
    std::array<std::int32_t, 5> m_nShellIds{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nCount, 32);
        for (LTVector& target : m_vTargets) ar.Raw(target);
        for (std::int32_t& shellId : m_nShellIds) ar.Bits(shellId, 32);
    }
};

/// A monster flies out of the boss's catapult.
struct GAMEPROTO_SC_CATAPULT_EFFECT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CATAPULT_EFFECT, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::uint8_t m_nShot = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nShot, 8);
    }
};

/// A player throws a decoy.
struct GAMEPROTO_CS_SPECIALWEAPON_DECOY : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SPECIALWEAPON_DECOY, Check::On> {
    std::uint8_t m_nValue = 255;
    LTVector m_vVector;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 8);
        // Uses Direction, the third way to send a vector beside Raw and Position, so a reader
        // can't treat it like the targets above.
        ar.Direction(m_vVector);
    }
};

// --- Clients know where the sockets of a model are, and report them. There is neither header nor check byte.

struct GAMEPROTO_CS_CATAPULT_SOCKET : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_CATAPULT_SOCKET, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // The three socket reports differ only in the number of points: 8, 2 and 10. No count is sent,
    // so the type alone fixes the length, and a reader of the wrong type would take too little or
    // too much.
    std::array<LTVector, 8> m_vSockets;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        for (LTVector& point : m_vSockets) ar.Raw(point);
    }
};

struct GAMEPROTO_CS_FRAGMEN_SOCKET : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_FRAGMEN_SOCKET, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::array<LTVector, 2> m_vSockets;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        for (LTVector& point : m_vSockets) ar.Raw(point);
    }
};

struct GAMEPROTO_CS_GET_EVENT_SOCKET : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_GET_EVENT_SOCKET, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::array<LTVector, 10> m_vSockets;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        for (LTVector& point : m_vSockets) ar.Raw(point);
    }
};

// --- Effects and places

struct GAMEPROTO_SC_SET_EFFECT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SET_EFFECT, Check::Off> {
    std::int32_t m_nValueA = 0;
    MessageText<31> m_Node;  ///< of the model that carries the effect
    MessageText<31> m_Effect;
    std::int16_t m_nValueB = 0;
    std::int32_t m_nValueC = -1;
    LTVector m_vPosition;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValueA, 32);
        // Node and effect are texts of the same type, so exchanging these two lines compiles and
        // asks for an effect by the name of a node.
        ar.Text(m_Node);
        ar.Text(m_Effect);
        ar.Bits(m_nValueB, 16);
        ar.Bits(m_nValueC, 32);
        ar.Raw(m_vPosition);
        ar.Flag(m_bFlag);
    }
};

// Carries no name of an effect, only the object and a flag.
struct GAMEPROTO_SC_STOPEFFECT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_STOPEFFECT, Check::Off> {
    bool m_bFlag = false;
    HOBJECT m_hObject;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bFlag);
        ar.Object(m_hObject);
    }
};

/// Monsters of one kind have met in a chain, and have gone together.
struct GAMEPROTO_SC_JUMASCORE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_JUMASCORE, Check::Off> {
    std::uint8_t m_nCount = 0;
    std::int32_t m_nScore = 0;
    // -1 means no kind. It travels as 255, and the signed type turns it back into -1; in an
    // unsigned member a test for -1 would fail.
    std::int8_t m_nKind = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCount, 8);
        ar.Bits(m_nScore, 32);
        ar.Bits(m_nKind, 8);
    }
};

/// How long a dead monster stays in sight.
struct GAMEPROTO_SC_DIEDISAPPERTIME_SET : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DIEDISAPPERTIME_SET, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // Seconds with a fraction, not milliseconds like the eye laser's start time: two and a half
    // seconds are 2.5.
    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Float(m_fSeconds);
    }
};

struct GAMEPROTO_SC_BOSSTOMAKEROT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BOSSTOMAKEROT, Check::Off> {
    HOBJECT m_hObject;
    std::int32_t m_nAIIndex = -1;
    LTVector m_vVector;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nAIIndex, 32);
        ar.Position(m_vVector);
    }
};

struct GAMEPROTO_SC_AIBURROWSITE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIBURROWSITE, Check::Off> {
    std::int32_t m_nIndex = 0;
    // Half the size along each axis: 50 makes the box 100 wide. A full size stored here would
    // double it.
    LTVector m_vHalfExtents;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 32);
        ar.Raw(m_vHalfExtents);
    }
};

struct ZoneBox {
    LTVector m_vHalfExtents;
    LTVector m_vPosition;

    // Called for the zones as well as for the boss's targets, so a change here alters both lists.
    // Size and place go through Direction and Position, not through Raw as in
    // GAMEPROTO_SC_AIBURROWSITE.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Direction(m_vHalfExtents);
        ar.Position(m_vPosition);
    }
};

// One type under two names: a member added for the wall effects would also appear in
// GAMEPROTO_SC_DROPBOX_DESTROYZONE.
struct GAMEPROTO_SC_WALLEFFECTZONE_POS : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WALLEFFECTZONE_POS, Check::Off> {
    MessageList<ZoneBox, 10> m_Zones;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Zones, 8);
    }
};

using GAMEPROTO_SC_DROPBOX_DESTROYZONE = GAMEPROTO_SC_WALLEFFECTZONE_POS;

/// The objects that a boss can destroy.
struct GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_POS
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_POS, Check::Off> {
    struct Target {
        // The number by which GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_ACK names an object, in the same
        // 16 bits. It is sent with each box, so it needn't match the place in the list.
        std::uint16_t m_nIndex = 0;
        ZoneBox m_Box;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nIndex, 16);
            m_Box.Fields(ar);
        }
    };

    MessageList<Target, 60> m_Targets;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Targets, 8);
    }
};

struct GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_ACK, Check::Off> {
    std::uint16_t m_nIndex = 0;
    LTVector m_vPosition;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
        // Raw here, but Position for the same kind of place in ZoneBox, so the reading code of the
        // list can't be reused.
        ar.Raw(m_vPosition);
        ar.Flag(m_bFlag);
    }
};
