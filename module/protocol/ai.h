// Messages about computer players and monsters: how they move, fight, appear and die. Most go to all clients, those
// about computer players only to the client that drives them.
#pragma once

#include "protocol/message_class.h"

// --- Computer players

struct GAMEPROTO_SC_AI_SET_WEAPONSLOT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_SET_WEAPONSLOT, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nSlot = 0;  ///< the one in hand
    // All eight travel, whatever is filled. There is no count, so an empty slot shows by
    // kNoWeapon.
    std::array<std::uint16_t, 8> m_nWeaponIds = {kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon,
                                                 kNoWeapon, kNoWeapon, kNoWeapon, kNoWeapon};

    // The order of the calls is the layout of the message, and the same function serves reading
    // and writing. Moving a call or changing a width needs the same change in the client. Here it
    // comes to 8 + 8 + 8 * 16 = 144 bits, or 18 bytes.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nSlot, 8);
        for (std::uint16_t& weapon : m_nWeaponIds) ar.Bits(weapon, 16);
    }
};

struct GAMEPROTO_SC_AI_DAMAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_DAMAGE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vDirection;
    // One byte, where GAMEPROTO_CS_AI_DAMAGE has two. The sender has to cap larger values at 255:
    // 300 stored here would become 44.
    std::uint8_t m_nDamage = 0;
    std::uint8_t m_nDamageType = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        // Sent with Raw, while other messages here send directions with Direction. The two calls
        // can't be swapped on one side alone.
        ar.Raw(m_vDirection);
        ar.Bits(m_nDamage, 8);
        ar.Bits(m_nDamageType, 8);
    }
};

// The dead player is named by number, the killer by object, so a killer need not be a player.
struct GAMEPROTO_SC_AI_YOUDEAD : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_YOUDEAD, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    HOBJECT m_hKiller;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Object(m_hKiller);
    }
};

// Position and rotation each go through their own call of the archive, not through Raw.
struct GAMEPROTO_SC_AI_RESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_RESPAWN, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vPosition;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Position(m_vPosition);
        ar.Rotation(m_rRotation);
    }
};

// The ammunition of one weapon, named by its handle and not by its weapon id. The four counts take
// 32 bits each, which makes 152 bits or 19 bytes with the player and the handle.
struct GAMEPROTO_SC_AI_SHOTINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_SHOTINFO, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponHandle = kNoWeapon;
    std::int32_t m_nClip = 0;
    std::int32_t m_nMaxClip = 0;
    std::int32_t m_nReserve = 0;
    // Holds its place at the end of the message and goes out as 0 unless someone sets it.
    std::int32_t m_nUnused = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponHandle, 16);
        ar.Bits(m_nClip, 32);
        ar.Bits(m_nMaxClip, 32);
        ar.Bits(m_nReserve, 32);
        ar.Bits(m_nUnused, 32);
    }
};

struct GAMEPROTO_SC_AI_SCORE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_SCORE, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nHealth = 0;
    // Lies between health and kills on the wire. Without it the three values behind it would move
    // up by two bytes and be misread.
    std::uint16_t m_nUnused = 0;
    std::uint16_t m_nKills = 0;
    std::uint16_t m_nDeaths = 0;
    // Ends at 65535. A larger sum has to be capped before it is stored, or 70000 would become
    // 4464.
    std::uint16_t m_nGameMoney = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nHealth, 16);
        ar.Bits(m_nUnused, 16);
        ar.Bits(m_nKills, 16);
        ar.Bits(m_nDeaths, 16);
        ar.Bits(m_nGameMoney, 16);
    }
};

/// The client that drives the computer players reports whom one of them has hit.
struct GAMEPROTO_CS_AI_DAMAGE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_DAMAGE, Check::On> {
    std::uint8_t m_nAttacker = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;
    // The full 16 bits; GAMEPROTO_SC_AI_DAMAGE has room for 8, so a value can't simply be copied
    // over.
    std::uint16_t m_nDamage = 0;
    std::uint8_t m_nDamageType = 0;
    std::uint8_t m_nVictim = kNoPlayer;
    bool m_bKnifeAttack = false;

    // Attacker and victim are both player numbers but don't lie side by side: weapon, damage and
    // damage type come between them.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAttacker, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nDamage, 16);
        ar.Bits(m_nDamageType, 8);
        ar.Bits(m_nVictim, 8);
        ar.Flag(m_bKnifeAttack);
    }
};

// --- Movement of monsters

/// A jump along a parabola.
struct AIJump {
    float m_fSpeed = 1;
    // The defaults make no usable jump by themselves, as the flight time is 0. The sender fills in
    // speed, angle, time and both ends.
    float m_fGravity = 9.8f;
    float m_fAngle = 1;
    float m_fFlightTime = 0;
    float m_fClockRate = 1;
    LTVector m_vTarget;
    LTVector m_vStart;
    // Says which monster jumps; -1 stands for none.
    std::int32_t m_nAIIndex = -1;

    // Not a message of its own. The jump messages call it for their first part, so a change here
    // alters all of them at once.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSpeed);
        ar.Float(m_fGravity);
        ar.Float(m_fAngle);
        ar.Float(m_fFlightTime);
        ar.Float(m_fClockRate);
        ar.Position(m_vTarget);
        ar.Position(m_vStart);
        ar.Bits(m_nAIIndex, 32);
    }
};

// Nothing but the jump. GAMEPROTO_SC_AIR_ROUNDKICK is the same type under a second name and so
// shares any change made here.
struct GAMEPROTO_SC_AIWALLNAVIJUMP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIWALLNAVIJUMP, Check::Off> {
    AIJump m_Jump;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Jump.Fields(ar);
    }
};

using GAMEPROTO_SC_AIR_ROUNDKICK = GAMEPROTO_SC_AIWALLNAVIJUMP;

/// Tells a late joiner of a jump that has begun.
struct GAMEPROTO_SC_AIWALLNAVIJUMP_JOIN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIWALLNAVIJUMP_JOIN, Check::Off> {
    AIJump m_Jump;
    // Lets the client begin partway along the parabola instead of at m_vStart.
    float m_fElapsed = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Jump.Fields(ar);
        // Follows the whole jump, so the part before it matches GAMEPROTO_SC_AIWALLNAVIJUMP field
        // by field.
        ar.Float(m_fElapsed);
    }
};

// One layout under three names, by way of the aliases below. A field added for one of them is sent
// for the others too.
struct GAMEPROTO_SC_AIVELOCITY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AIVELOCITY, Check::Off> {
    LTVector m_vPosition;
    LTVector m_vVelocity;
    LTVector m_vDirection;  ///< GAMEPROTO_SC_AIWALLNAVIROT: away from the wall that it walks on
    std::int32_t m_nAIIndex = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Position(m_vPosition);
        // The velocity travels in the encoding for directions, not in the one for positions.
        ar.Direction(m_vVelocity);
        ar.Direction(m_vDirection);
        ar.Bits(m_nAIIndex, 32);
    }
};

using GAMEPROTO_SC_AIWALLNAVIROT = GAMEPROTO_SC_AIVELOCITY;
using GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_POS_VELOCITY = GAMEPROTO_SC_AIVELOCITY;

// Has the index in front and the position through Raw, the other way round from
// GAMEPROTO_SC_AIVELOCITY, which puts the index last and uses Position.
struct GAMEPROTO_SC_AI_FORCE_POS : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_FORCE_POS, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Raw(m_vPosition);
    }
};

/// A flight along a curve through three points, or a fall.
struct GAMEPROTO_SC_FAST_DROP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FAST_DROP, Check::Off> {
    bool m_bFlying = false;
    // Names the monster by index alone; no object is sent.
    std::int32_t m_nAIIndex = -1;
    LTVector m_vStart;
    LTVector m_vEnd;
    // Lies between the other two on the curve but comes after both on the wire.
    LTVector m_vMiddle;
    std::uint8_t m_nKind = 0;  ///< 1: a curve, 0: a fall

    // The layout doesn't depend on m_nKind: a fall carries all three points too, and the kind
    // itself comes last, when they have been read.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bFlying);
        ar.Bits(m_nAIIndex, 32);
        ar.Raw(m_vStart);
        ar.Raw(m_vEnd);
        ar.Raw(m_vMiddle);
        ar.Bits(m_nKind, 8);
    }
};

struct GAMEPROTO_SC_SET_STRAIGHTFLY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SET_STRAIGHTFLY, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // Travels beside both ends although they would give a distance too. Nothing here ties the
    // three together, so the sender has to keep them in agreement.
    float m_fDistance = 0;
    float m_fSpeed = 0;
    LTVector m_vStart;
    LTVector m_vEnd;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Float(m_fDistance);
        ar.Float(m_fSpeed);
        ar.Raw(m_vStart);
        ar.Raw(m_vEnd);
    }
};

// Moves an object named by its handle, so there is no AI index. With a move time of 1500, the way
// from start to end takes 1.5 seconds.
struct GAMEPROTO_SC_INIT_MOVE_INV_Y : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_MOVE_INV_Y, Check::Off> {
    HOBJECT m_hObject;
    LTVector m_vStart;
    LTVector m_vEnd;
    std::int32_t m_nMoveTime = 0;  ///< milliseconds
    float m_fRotation = 0;
    float m_fProgress = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Raw(m_vStart);
        ar.Raw(m_vEnd);
        ar.Bits(m_nMoveTime, 32);
        ar.Float(m_fRotation);
        ar.Float(m_fProgress);
    }
};

/// One axis is left out: the ground gives the height.
struct GAMEPROTO_SC_WAVE_AI_POSVEL : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WAVE_AI_POSVEL, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // The y of both vectors exists in memory but isn't sent. A reader must not take it for a
    // height.
    LTVector m_vPosition;
    LTVector m_vVelocity;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        // Gives the order position x, position z, velocity x, velocity z. With the index that is
        // 32 + 4 * 16 = 96 bits, or 12 bytes.
        for (LTVector* vector : {&m_vPosition, &m_vVelocity}) {
            // Whole numbers in 16 bits: a fraction such as the .7 of 12.7 is lost.
            ar.Whole(vector->x, 16);
            ar.Whole(vector->z, 16);
        }
    }
};

/// On racing maps a client reports which monster has run into a player, and which flag was passed.
struct GAMEPROTO_CS_AI_COLLISION : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_COLLISION, Check::On> {
    HOBJECT m_hObject;
    // A 32-bit number with -1 for nobody, unlike the 8 bits and kNoPlayer of most messages here.
    std::int32_t m_nPlayer = -1;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nPlayer, 32);
        ar.Raw(m_vPosition);
    }
};

// Same fields in the same order as GAMEPROTO_CS_AI_COLLISION. The contents can't tell the two
// apart, just the message type does.
struct GAMEPROTO_CS_AI_FLAGOBJ_PASS : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_FLAGOBJ_PASS, Check::On> {
    HOBJECT m_hObject;
    std::int32_t m_nPlayer = -1;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nPlayer, 32);
        ar.Raw(m_vPosition);
    }
};

/// A client moves a monster. There is neither header nor check byte.
struct GAMEPROTO_CS_AI_DEAD_POS : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_AI_DEAD_POS, Check::Off> {
    HOBJECT m_hObject;
    LTVector m_vPosition;

    // It comes from a client but is built on the base of the server's messages, with the check
    // off. That is what leaves just the object and the position on the wire.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Raw(m_vPosition);
    }
};

// --- State of monsters

/// A monster has appeared.
struct GAMEPROTO_SC_AI_ADD : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_ADD, Check::Off> {
    // Object and AI index are both sent, so the client can connect the two: many later messages
    // name the monster by index alone.
    HOBJECT m_hObject;
    LTVector m_vPosition;
    LTVector m_vDirection;  ///< of the escorted VIP: pitch, yaw and roll
    std::int32_t m_nAIIndex = -1;
    std::uint16_t m_nWeaponId = kNoWeapon;
    // 255 means that no kind has been set; 0 is a value like any other. The same holds for
    // m_nTeam.
    std::uint8_t m_nAIKind = 255;
    std::uint16_t m_nAITableIndex = 0;
    std::int32_t m_nMaxHealth = 0;
    bool m_bFlagA = false;
    bool m_bFlagB = false;
    std::uint8_t m_nTeam = 255;

    // GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ADD is this same type, so the escorted VIP fills the
    // same fields in the same order.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Position(m_vPosition);
        ar.Direction(m_vDirection);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nAIKind, 8);
        ar.Bits(m_nAITableIndex, 16);
        ar.Bits(m_nMaxHealth, 32);
        ar.Flag(m_bFlagA);
        ar.Flag(m_bFlagB);
        ar.Bits(m_nTeam, 8);
    }
};

using GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ADD = GAMEPROTO_SC_AI_ADD;

// Unlike GAMEPROTO_SC_AI_ADD it has no position, weapon, kind or health. Its team starts at 0, not
// at 255.
struct GAMEPROTO_SC_WAVE_AI_ADD : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WAVE_AI_ADD, Check::Off> {
    HOBJECT m_hObject;
    std::int32_t m_nAIIndex = -1;
    std::uint8_t m_nTeam = 0;
    bool m_bUpgraded = false;
    bool m_bCountsPlayerKills = false;
    std::uint8_t m_nSquadValue = 0;
    std::uint16_t m_nCreationValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nTeam, 8);
        ar.Flag(m_bUpgraded);
        ar.Flag(m_bCountsPlayerKills);
        ar.Bits(m_nSquadValue, 8);
        ar.Bits(m_nCreationValue, 16);
    }
};

// The monster is named by index alone, without its object. The fields add up to 32 + 8 + 16 + 8 =
// 64 bits, or 8 bytes.
struct GAMEPROTO_SC_WAVE_AI_DIE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WAVE_AI_DIE, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    // Stays kNoPlayer unless a player is entered as the killer.
    std::uint8_t m_nKiller = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::uint8_t m_nBonus = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nKiller, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nBonus, 8);
    }
};

// Carries a number and a name side by side. Both are sent each time, whichever of them is filled.
struct GAMEPROTO_SC_AI_ANIMATION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_ANIMATION, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::uint16_t m_nAnimation = 0;
    LTVector m_vVector;
    MessageText<31> m_Name;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nAnimation, 16);
        ar.Direction(m_vVector);
        ar.Text(m_Name);
        ar.Flag(m_bFlag);
    }
};

// Carries the object as well as the index, like GAMEPROTO_SC_AI_ADD.
struct GAMEPROTO_SC_AI_DISAPPEAR : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_DISAPPEAR, Check::Off> {
    HOBJECT m_hObject;
    LTVector m_vPosition;
    std::int32_t m_nAIIndex = -1;
    // Starts as true, so a sender that wants the other case has to clear it.
    bool m_bShown = true;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Position(m_vPosition);
        ar.Bits(m_nAIIndex, 32);
        ar.Flag(m_bShown);
    }
};

struct GAMEPROTO_SC_AI_COMBINEDATA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_COMBINEDATA, Check::Off> {
    std::int32_t m_nPartner = 0;  ///< AI index
    // Both indices start at 0 and not at -1 as elsewhere. As 0 can be a real index, a sender that
    // forgets one would name a monster by mistake.
    std::int32_t m_nAIIndex = 0;
    std::uint8_t m_nKind = 0;
    MessageText<31> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPartner, 32);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nKind, 8);
        ar.Text(m_Name);
    }
};

struct GAMEPROTO_SC_AI_SLOWTYPE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI_SLOWTYPE, Check::Off> {
    HOBJECT m_hObject;
    // Signed and 16 bits wide, while the value that goes with it has 32.
    std::int16_t m_nSlowType = 0;
    std::int32_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nSlowType, 16);
        ar.Bits(m_nValue, 32);
    }
};

/// A player's weapon slows monsters down.
struct GAMEPROTO_CS_SET_SLOW_AI : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SET_SLOW_AI, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // Room for 50 objects, fewer than the 8-bit count in front of them can express.
    MessageList<HOBJECT, 50> m_Objects;
    std::uint8_t m_nValue = 255;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vDirection;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        // Count and elements are handled in two steps, not by List, so that the count can be
        // judged before an object is read.
        const std::uint32_t count = ar.Count(m_Objects, 8);
        // A count from 128 on would be negative as a signed byte and is taken as no objects. With
        // 200, the next byte is already m_nValue; with 3, three objects come first.
        ar.Elements(m_Objects, count < 128 ? count : 0, [&](auto& object) { ar.Object(object); });
        ar.Bits(m_nValue, 8);
        ar.Bits(m_nWeaponId, 16);
        ar.Direction(m_vDirection);
    }
};

/// Tells the attacker what his damage adds to his boost.
struct GAMEPROTO_SC_ADD_BOOSTING_GAGE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ADD_BOOSTING_GAGE, Check::Off> {
    HOBJECT m_hObject;
    std::uint8_t m_nAttacker = kNoPlayer;
    // Has 32 bits, so a hit of more than 255 fits, which it would not in GAMEPROTO_SC_AI_DAMAGE.
    std::int32_t m_nDamage = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nAttacker, 8);
        ar.Bits(m_nDamage, 32);
    }
};

/// A protected monster has healed the player.
struct GAMEPROTO_SC_ADD_HP_VVIPBUFF : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ADD_HP_VVIPBUFF, Check::Off> {
    // Signed, with -1 as long as nothing has been entered; the health after it is unsigned.
    std::int16_t m_nValue = -1;
    std::uint16_t m_nHealth = 0;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 16);
        ar.Bits(m_nHealth, 16);
        // The detour through a signed byte makes the widening to 16 bits repeat the sign: 255
        // becomes -1 and then 0xFFFF, while player 3 stays 0x0003.
        auto player = static_cast<std::int8_t>(m_nPlayer);  // nobody travels as 16 ones
        ar.Bits(player, 16);
        // Needed when reading, where Bits has filled the local variable and not the member: -1
        // turns back into 255. When writing, it puts back the same number.
        m_nPlayer = static_cast<std::uint8_t>(player);
    }
};

/// Health of what a player has hit, with his score.
struct GAMEPROTO_SC_HPINFO_AI : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HPINFO_AI, Check::Off> {
    // One entry of the list. Its own Fields gives the layout of each element, so a new field here
    // lengthens the message once per target.
    struct Target {
        HOBJECT m_hObject;
        std::int32_t m_nHealth = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Object(m_hObject);
            ar.Bits(m_nHealth, 32);
        }
    };

    // At most 50 targets, which the 8-bit count of List can hold.
    MessageList<Target, 50> m_Targets;
    std::uint8_t m_nAttacker = kNoPlayer;
    // A second number beside m_nAttacker, with 32 bits and -1 as its empty value. The two aren't
    // interchangeable.
    std::int32_t m_nUserNumber = -1;
    std::int32_t m_nScore = 0;
    bool m_bFlag = true;
    std::uint8_t m_nDamageOverTime = 0;

    // The list comes first, so where the attacker and the score begin depends on how many targets
    // there are.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Targets, 8);
        ar.Bits(m_nAttacker, 8);
        ar.Bits(m_nUserNumber, 32);
        ar.Bits(m_nScore, 32);
        ar.Flag(m_bFlag);
        ar.Bits(m_nDamageOverTime, 8);
    }
};

// --- Parts of large monsters

struct GAMEPROTO_SC_ADD_PARTS_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ADD_PARTS_ACK, Check::Off> {
    HOBJECT m_hPart;
    std::int32_t m_nAIIndex = -1;
    // -1 until a node of the model is entered, as 0 may be a real one.
    std::int32_t m_nModelNode = -1;
    std::int32_t m_nPartId = 0;
    // Has to be filled from the same part as m_hPart; nothing here checks that they agree.
    std::uint32_t m_nPartHandle = 0;  ///< the part again, as a number

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hPart);
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nModelNode, 32);
        ar.Bits(m_nPartId, 32);
        ar.Bits(m_nPartHandle, 32);
    }
};

// Names the part by its object alone, without the index of the monster or the part id.
struct GAMEPROTO_SC_CHANGE_PROP_PARTS_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CHANGE_PROP_PARTS_ACK, Check::Off> {
    HOBJECT m_hPart;
    std::uint8_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hPart);
        ar.Bits(m_nState, 8);
    }
};

// --- Drawn by clients in test matches

struct GAMEPROTO_SC_DEBUG_PATH : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DEBUG_PATH, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    std::array<LTVector, 20> m_vPoints;
    // How many of the 20 points count. The sender has to cut longer paths, as the array can't
    // grow.
    std::uint8_t m_nPointCount = 0;
    std::uint32_t m_nColor = 0xFFFF0000;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        // Sends all 20 points, even for a path of three. The count comes behind them and so can't
        // shorten the message.
        for (LTVector& point : m_vPoints) ar.Raw(point);
        ar.Bits(m_nPointCount, 8);
        ar.Bits(m_nColor, 32);
    }
};

// A single segment between two points, so it needs no count. The colour starts out the same as
// that of GAMEPROTO_SC_DEBUG_PATH.
struct GAMEPROTO_SC_DEBUG_LINE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DEBUG_LINE, Check::Off> {
    std::int32_t m_nAIIndex = -1;
    LTVector m_vStart;
    LTVector m_vEnd;
    std::uint32_t m_nColor = 0xFFFF0000;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Raw(m_vStart);
        ar.Raw(m_vEnd);
        ar.Bits(m_nColor, 32);
    }
};
