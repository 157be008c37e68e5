// Messages of the small modes: grenade knife, tagging, special knife, bomb scene, racing, sheep and coins.
#pragma once

#include "protocol/message_class.h"

#include <array>

// --- Boxes with grenades, in the grenade-knife mode

struct GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX, Check::Off> {
    // -1 stands for no box, as 0 may be a real id. GAMEPROTO_SC_DESTROY_GRENADE_KNIFE_DROPBOX
    // starts with the same id in the same 32 bits, so change the width in both or in neither.
    std::int32_t m_nBoxId = -1;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    bool m_bLate = false;  ///< told to a late joiner

    // The order of these calls is the layout of the message: a member that is moved, added or left
    // out here shifts whatever comes behind it. The archive gets references that aren't const, so
    // one list can serve to fill the members as well as to send them.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBoxId, 32);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Flag(m_bLate);
    }
};

/// Announces the next box.
using GAMEPROTO_SC_NOTIFY_GRENADE_KNIFE_DROPBOX = GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX;

// Takes back a box by the id it was created with. Position and rotation come again, so a client
// can place what it shows without looking the box up first.
struct GAMEPROTO_SC_DESTROY_GRENADE_KNIFE_DROPBOX
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DESTROY_GRENADE_KNIFE_DROPBOX, Check::Off> {
    std::int32_t m_nBoxId = -1;
    std::uint8_t m_nPlayer = kNoPlayer;  ///< who has opened it
    LTVector m_vPosition;
    LTRotation m_rRotation;
    bool m_bTeammate = false;  ///< the receiver got his grenade through somebody else

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBoxId, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Flag(m_bTeammate);
    }
};

/// The times of the boxes, in seconds.
struct GAMEPROTO_SC_GRENADEKNIFE_CHEAT_RESPAWN_TIME
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_GRENADEKNIFE_CHEAT_RESPAWN_TIME, Check::Off> {
    // Four floats in a row carry no label, so two of them exchanged in Fields would still be read
    // without an error. They are seconds: a minute and a half is 90.0f, not 90000 as in the
    // messages that count milliseconds.
    float m_fFirst = 0;
    float m_fInterval = 0;
    float m_fLifetime = 0;
    float m_fNotifyOffset = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fFirst);
        ar.Float(m_fInterval);
        ar.Float(m_fLifetime);
        ar.Float(m_fNotifyOffset);
    }
};

// --- Tagging mode

/// A player helps another one up.
struct GAMEPROTO_SC_TAGGING : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_TAGGING, Check::Off> {
    // The default 0 is none of the four states, so the sender has to set this.
    std::uint8_t m_nState = 0;  ///< 1: begins, 2: refused, 3: cancelled, 4: done
    std::uint8_t m_nRescuer = kNoPlayer;
    std::uint8_t m_nPlayer = kNoPlayer;
    // Signed, so that -1 can mean no slot. It travels as 0xFFFF, and only a signed 16-bit member
    // turns that back into -1.
    std::int16_t m_nWeaponSlot = -1;
    std::uint32_t m_nTime = 0;  ///< clock, milliseconds

    template <class Archive>
    void Fields(Archive& ar) {
        // The rescuer goes out before the player he helps, while TaggingRequest names the player
        // first. The two have the same type, so an exchange compiles and is only noticed in the
        // game.
        ar.Bits(m_nState, 8);
        ar.Bits(m_nRescuer, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponSlot, 16);
        ar.Bits(m_nTime, 32);
    }
};

/// A client tells that one player helps another one up: as long as the value isn't the time at which he has done it.
/// There is neither header nor check byte, as in the next one.
struct TaggingRequest : GAMEPROTO_SC_COMMON<TaggingRequest, Check::Off> {
    // Objects here, but player numbers in GAMEPROTO_SC_TAGGING: whoever makes one message out of
    // the other has to translate both players.
    HOBJECT m_hPlayer;  ///< who is down
    HOBJECT m_hRescuer;
    // One number tells three cases: 0 when he stops, the time at which he has done it, and
    // anything else while he is still at it. A time of 0 couldn't be told from a stop.
    std::uint32_t m_nValue = 0;  ///< 0: he stops

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hPlayer);
        ar.Object(m_hRescuer);
        ar.Bits(m_nValue, 32);
    }
};

/// Where the GPS has come to rest, which only clients know.
struct GpsRestReport : GAMEPROTO_SC_COMMON<GpsRestReport, Check::Off> {
    std::uint16_t m_nValues[2] = {};
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        // Each value is taken by reference. With a copy, a reading archive would fill the copy and
        // leave the member at 0.
        for (std::uint16_t& value : m_nValues) ar.Bits(value, 16);
        ar.Raw(m_vPosition);
    }
};

// The start is a point on the clock and not a length, so a client that gets the message late can
// still count from the right moment.
struct GroggyNotice : GAMEPROTO_SC_COMMON<GroggyNotice, Check::Off> {
    std::uint8_t m_nAttacker = kNoPlayer;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint32_t m_nStart = 0;  ///< clock, milliseconds
    // Signed 16 bits end at 32767, so a larger amount has to be limited before it is stored here.
    std::int16_t m_nGroggyPV = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAttacker, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nStart, 32);
        ar.Bits(m_nGroggyPV, 16);
    }
};

/// Somebody has picked the GPS up: the bombers come when its time is over. Milliseconds.
struct GpsActivateNotice : GAMEPROTO_SC_COMMON<GpsActivateNotice, Check::Off> {
    // The whole time and the rest are both sent, so progress can be shown at once: with 30000 and
    // 12000, 18000 milliseconds or 60 percent are over. Both are unsigned, so a rest must not be
    // taken below zero: 100 - 200 would give 4294967196.
    std::uint32_t m_nDuration = 0;
    std::uint32_t m_nLeft = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDuration, 32);
        ar.Bits(m_nLeft, 32);
    }
};

/// The places where the GPS can be.
struct GpsSpotsNotice : GAMEPROTO_SC_COMMON<GpsSpotsNotice, Check::Off> {
    // There is no count: three places go out each time, and the message can't say that fewer are
    // meant.
    std::array<LTVector, 3> m_vSpots;

    template <class Archive>
    void Fields(Archive& ar) {
        for (LTVector& spot : m_vSpots) ar.Raw(spot);
    }
};

/// Somebody has seen the place where it is.
struct GpsSpottedNotice : GAMEPROTO_SC_COMMON<GpsSpottedNotice, Check::Off> {
    LTVector m_vSpot;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vSpot);
    }
};

/// This mode's GAMEPROTO_CS_PICKUPWEAPONREQ.
struct GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ, Check::On> {
    // The one message of this header with GAMEPROTO_CS_COMMON and Check::On. The others use
    // GAMEPROTO_SC_COMMON and Check::Off, so this base is no pattern for them.
    std::uint16_t m_nWeaponHandle = kNoWeapon;
    std::uint8_t m_nSlot = 255;
    // Not usable as a position until the key is taken out again. Xor undoes itself: a coordinate
    // of 120 with the key 5 is sent as 125, and 125 xor 5 is 120.
    LTVector m_vPlayer;  ///< whole numbers, each xored with the first key
    LTVector m_vWeapon;  ///< the same with the second key
    std::uint32_t m_nPlayerKey = 0;
    std::uint32_t m_nWeaponKey = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponHandle, 16);
        ar.Bits(m_nSlot, 8);
        ar.Raw(m_vPlayer);
        ar.Raw(m_vWeapon);
        // The keys lie behind the vectors, so a reader takes in the whole message before it can
        // turn either vector back. Exchanged keys give wrong coordinates and no error.
        ar.Bits(m_nPlayerKey, 32);
        ar.Bits(m_nWeaponKey, 32);
    }
};

// Bomb and camera are given by plain vectors next to each other, so nothing but their order in
// Fields tells them apart.
struct GAMEPROTO_SC_BOMBSCENE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BOMBSCENE, Check::Off> {
    bool m_bCamerasLoaded = false;
    LTVector m_vBomb;
    LTVector m_vCamera;
    LTRotation m_rCamera;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bCamerasLoaded);
        ar.Raw(m_vBomb);
        ar.Raw(m_vCamera);
        ar.Raw(m_rCamera);
    }
};

// --- The special knife's warhead

struct KnifeShot {
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vStart;
    LTVector m_vVector;
    LTRotation m_rRotation;

    // A shot has no message base of its own. The client's message, the acknowledgement and each
    // entry of RocketsNotice call this function, so a change here changes the layout of all three
    // at once.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Raw(m_vStart);
        ar.Raw(m_vVector);
        ar.Raw(m_rRotation);
    }
};

/// There is neither header nor check byte.
struct GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_SPEICIAL_KNIFE_WARHEAD_SHOOT, Check::Off> {
    KnifeShot m_Shot;

    template <class Archive>
    void Fields(Archive& ar) {
        // Only hands the archive on. Nothing is put around the nested shot, so its members lie in
        // the message as if they were listed here.
        m_Shot.Fields(ar);
    }
};

// Repeats the whole shot and adds a time, which RocketBoomReport brings back and RocketBoomNotice
// repeats. Time and player together tell which rocket is meant.
struct GAMEPROTO_SC_SPEICIAL_KNIFE_WARHEAD_SHOOT_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SPEICIAL_KNIFE_WARHEAD_SHOOT_ACK, Check::Off> {
    KnifeShot m_Shot;
    std::uint32_t m_nTime = 0;  ///< clock, milliseconds
    std::int32_t m_nValue = 0;
    float m_fDamage = 0;
    float m_fRange = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Shot.Fields(ar);
        ar.Bits(m_nTime, 32);
        ar.Bits(m_nValue, 32);
        // Damage goes before range here, but RocketsNotice has range before damage. Both are
        // floats, so lines copied from one to the other would mix them up without an error.
        ar.Float(m_fDamage);
        ar.Float(m_fRange);
    }
};

/// A client says that his player's rocket has gone off. There is neither header nor check byte.
struct RocketBoomReport : GAMEPROTO_SC_COMMON<RocketBoomReport, Check::Off> {
    // Serves as the rocket's name: the client sends back the number he was given, not his own
    // clock, or it no longer fits the shot that was announced.
    std::uint32_t m_nTime = 0;  ///< of the shot, as all clients were told
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nValue = 0;  ///< passed on
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTime, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nValue, 32);
        ar.Raw(m_vPosition);
    }
};

// Follows a RocketBoomReport, but without the position and with the hit flag ahead of the value,
// so the two layouts part right behind the player.
struct RocketBoomNotice : GAMEPROTO_SC_COMMON<RocketBoomNotice, Check::Off> {
    std::uint32_t m_nTime = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bHit = false;
    std::int32_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTime, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bHit);
        ar.Bits(m_nValue, 32);
    }
};

/// The rockets in the air, for whoever comes.
struct RocketsNotice : GAMEPROTO_SC_COMMON<RocketsNotice, Check::Off> {
    struct Rocket {
        std::uint32_t m_nTime = 0;
        KnifeShot m_Shot;
        // Lets a newcomer put the rocket where it is by now: with 500 he starts it half a second
        // along its way and not at m_vStart.
        std::uint32_t m_nElapsed = 0;  ///< milliseconds

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nTime, 32);
            m_Shot.Fields(ar);
            ar.Bits(m_nElapsed, 32);
        }
    };

    // Twice as many rockets as there can be players. This is a limit for all of them together, not
    // two for each player.
    MessageList<Rocket, 2 * kMaxPlayers> m_Rockets;
    float m_fRange = 0;
    float m_fDamage = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        // Count and entries are handled apart because range and damage stand between them, where
        // ar.List leaves no gap. The count is kept in a local, since Elements needs it only after
        // the two floats.
        const std::uint32_t count = ar.Count(m_Rockets, 16);
        ar.Float(m_fRange);
        ar.Float(m_fDamage);
        ar.Elements(m_Rockets, count, [&](Rocket& rocket) { rocket.Fields(ar); });
    }
};

// --- Ghost matches

/// What players carry that the other clients must know.
struct VolumeItem {
    // An entry is one item of one player, so somebody who carries three of them takes up three
    // entries.
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nItem = 0;
    float m_fValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nItem, 16);
        ar.Float(m_fValue);
    }
};

struct VolumeItemsNotice : GAMEPROTO_SC_COMMON<VolumeItemsNotice, Check::Off> {
    // 64 entries are shared by all players. That is well below 255, the highest number that 8 bits
    // can hold; a limit above it would also need a wider number in Fields.
    MessageList<VolumeItem, 64> m_Items;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Items, 8);
    }
};

// --- Racing: where players ride a trick, as the level's designer has set it

struct GAMEPROTO_SC_RACINGBALANCETRICK_CREATE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RACINGBALANCETRICK_CREATE, Check::Off> {
    // 65535 is the highest 16-bit number and stands for something that isn't set, here and in the
    // nodes, indices and effect types below. 0 can't do that, since it may be a real index.
    std::uint16_t m_nIndex = 65535;
    bool m_bFailType = false;
    bool m_bHighTrickType = false;
    LTVector m_vDims;
    std::int32_t m_nNodeMovingTime = 0;
    std::int32_t m_nCheckKeyInterval = 0;
    std::uint16_t m_nPathStartNode = 65535;
    std::uint16_t m_nPathEndNode = 65535;
    std::uint16_t m_nPlayJumpStartNode = 65535;
    std::uint16_t m_nPlayJumpLandingNode = 65535;
    std::uint16_t m_nSubDimsStartIndex = 65535;
    std::uint16_t m_nSubDimsEndIndex = 65535;
    std::uint16_t m_nMountEffectType = 65535;
    std::uint16_t m_nMountEffectPlayNode = 65535;
    std::uint16_t m_nLandingEffectType = 65535;
    std::uint16_t m_nLandingEffectPlayNode = 65535;
    std::uint16_t m_nSoundStartNode = 65535;
    std::uint16_t m_nSoundEndNode = 65535;
    MessageText<64> m_SoundPath;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
        ar.Flag(m_bFailType);
        ar.Flag(m_bHighTrickType);
        ar.Raw(m_vDims);
        ar.Bits(m_nNodeMovingTime, 32);
        ar.Bits(m_nCheckKeyInterval, 32);
        // Twelve 16-bit numbers follow one another from here, all with the same type and default.
        // Neither the compiler nor a reader notices two in the wrong order, so compare them with
        // the members above after a change.
        ar.Bits(m_nPathStartNode, 16);
        ar.Bits(m_nPathEndNode, 16);
        ar.Bits(m_nPlayJumpStartNode, 16);
        ar.Bits(m_nPlayJumpLandingNode, 16);
        ar.Bits(m_nSubDimsStartIndex, 16);
        ar.Bits(m_nSubDimsEndIndex, 16);
        ar.Bits(m_nMountEffectType, 16);
        ar.Bits(m_nMountEffectPlayNode, 16);
        ar.Bits(m_nLandingEffectType, 16);
        ar.Bits(m_nLandingEffectPlayNode, 16);
        ar.Bits(m_nSoundStartNode, 16);
        ar.Bits(m_nSoundEndNode, 16);
        ar.Text(m_SoundPath);
    }
};

// Keeps the order of GAMEPROTO_SC_RACINGBALANCETRICK_CREATE but leaves out the fail flag, the
// mount effect and the sounds. It isn't a shorter start of that message: the missing flag already
// shifts everything behind the index.
struct GAMEPROTO_SC_RACINGSCHANZE_CREATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RACINGSCHANZE_CREATE, Check::Off> {
    // Starts at 0 and not at 65535 as in the balance trick, so the default can't be told from a
    // real index 0.
    std::uint16_t m_nIndex = 0;
    bool m_bHighTrickType = false;
    LTVector m_vDims;
    std::int32_t m_nNodeMovingTime = 0;
    std::int32_t m_nCheckKeyInterval = 0;
    std::uint16_t m_nPathStartNode = 65535;
    std::uint16_t m_nPathEndNode = 65535;
    std::uint16_t m_nPlayJumpStartNode = 65535;
    std::uint16_t m_nPlayJumpLandingNode = 65535;
    std::uint16_t m_nSubDimsStartIndex = 65535;
    std::uint16_t m_nSubDimsEndIndex = 65535;
    std::uint16_t m_nLandingEffectType = 65535;
    std::uint16_t m_nLandingEffectPlayNode = 65535;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
        ar.Flag(m_bHighTrickType);
        ar.Raw(m_vDims);
        ar.Bits(m_nNodeMovingTime, 32);
        ar.Bits(m_nCheckKeyInterval, 32);
        ar.Bits(m_nPathStartNode, 16);
        ar.Bits(m_nPathEndNode, 16);
        ar.Bits(m_nPlayJumpStartNode, 16);
        ar.Bits(m_nPlayJumpLandingNode, 16);
        ar.Bits(m_nSubDimsStartIndex, 16);
        ar.Bits(m_nSubDimsEndIndex, 16);
        ar.Bits(m_nLandingEffectType, 16);
        ar.Bits(m_nLandingEffectPlayNode, 16);
    }
};

// The index is signed here, unlike in the two messages above, so it ends at 32767 and not at
// 65535.
struct GAMEPROTO_SC_TRICKCHECKBOX_ALLOCATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_TRICKCHECKBOX_ALLOCATE, Check::Off> {
    std::int16_t m_nIndex = 0;
    LTVector m_vDims;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
        ar.Raw(m_vDims);
    }
};

// Holds a single node, so a course of 40 nodes takes 40 messages. Course and index say where the
// node belongs.
struct GAMEPROTO_SC_CREATE_PATHNODE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CREATE_PATHNODE, Check::Off> {
    std::uint8_t m_nCourse = 0;
    std::int16_t m_nIndex = 0;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCourse, 8);
        ar.Bits(m_nIndex, 16);
        // The one vector of this header that goes through Position instead of Raw. Both ends have
        // to use the same call for it.
        ar.Position(m_vPosition);
    }
};

// --- Racing: what racers report. There is neither header nor check byte.

struct GAMEPROTO_CS_RACINGMODE_BALANCETRICK_PASS
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_RACINGMODE_BALANCETRICK_PASS, Check::Off> {
    // The trick comes as an object and as an index, so a receiver can hold one against the other.
    HOBJECT m_hTrick;
    std::int16_t m_nIndex = 0;
    bool m_bHigh = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTrick);
        ar.Bits(m_nIndex, 16);
        ar.Flag(m_bHigh);
    }
};

// Looks like the balance trick's report, but its index has 32 bits instead of 16. The flag
// therefore lies 16 bits further back, and the two can't share a reader.
struct GAMEPROTO_CS_RACINGMODE_SCHANZE_PASS : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_RACINGMODE_SCHANZE_PASS, Check::Off> {
    HOBJECT m_hTrick;
    std::int32_t m_nIndex = 0;
    bool m_bHigh = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTrick);
        ar.Bits(m_nIndex, 32);
        ar.Flag(m_bHigh);
    }
};

struct GAMEPROTO_CS_RACINGMODE_TRICKGAUGE_BOOSTING_START
    : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_RACINGMODE_TRICKGAUGE_BOOSTING_START, Check::Off> {
    // 0.2f is the float nearest to 0.2 and doesn't equal the double 0.2, so a receiver that checks
    // it has to compare with 0.2f.
    float m_fSign = 0.2f;  ///< always this one

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSign);
    }
};

/// He has reached the twister of a course.
struct GAMEPROTO_CS_TWISTER_COURSE_START_REQ : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_TWISTER_COURSE_START_REQ, Check::Off> {
    std::uint8_t m_nCourse = 0;
    std::uint8_t m_nValue = 0;  ///< for the other clients
    HOBJECT m_hObject;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCourse, 8);
        ar.Bits(m_nValue, 8);
        ar.Object(m_hObject);
        ar.Raw(m_vPosition);
    }
};

/// A client couldn't make a model.
struct GAMEPROTO_CS_CLIENT_ERROR_NOTIFY : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_CLIENT_ERROR_NOTIFY, Check::Off> {
    // Look at this before using the other members: they have their meaning only with 1. The
    // default is 0, so a sender has to set it.
    std::int32_t m_nType = 0;  ///< 1; others have other fields
    std::int32_t m_nLocation = 0;
    // The braces set the four numbers to 0. Without them, an array of plain numbers in a local
    // message would start with whatever was in memory.
    std::array<std::int32_t, 4> m_nValues{};
    bool m_bFlag = false;
    std::int32_t m_nLastValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nType, 32);
        ar.Bits(m_nLocation, 32);
        for (std::int32_t& value : m_nValues) ar.Bits(value, 32);
        ar.Flag(m_bFlag);
        ar.Bits(m_nLastValue, 32);
    }
};

// --- Racing: what racers are told

struct GAMEPROTO_SC_TWISTER_COURSE_START_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_TWISTER_COURSE_START_ACK, Check::Off> {
    // Starts as true, so a sender that means the opposite has to clear it.
    bool m_bStarts = true;
    std::uint8_t m_nValue = 0;
    std::uint8_t m_nCourse = 0;
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bStarts);
        // Value before course, the reverse of the request. Both are single bytes: in the request's
        // order, course 2 with value 7 would arrive as course 7 with value 2.
        ar.Bits(m_nValue, 8);
        ar.Bits(m_nCourse, 8);
        ar.Raw(m_vPosition);
    }
};

/// He crosses the line first: the race is over.
struct GAMEPROTO_SC_FINISH_RACING : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FINISH_RACING, Check::Off> {
    // An object, while GAMEPROTO_SC_RACINGMODE_BOOSTING_NOTIFY names its racer by player number.
    HOBJECT m_hPlayer;
    std::int32_t m_nPoints = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hPlayer);
        ar.Bits(m_nPoints, 32);
    }
};

struct GAMEPROTO_SC_CAMERAANGLE_TOUCH : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_CAMERAANGLE_TOUCH, Check::Off> {
    std::int32_t m_nUpDown = 0;  ///< angles
    std::int32_t m_nLeftRight = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nUpDown, 32);
        ar.Bits(m_nLeftRight, 32);
    }
};

// Several kinds of points share this message, and m_nKind decides how the trick and the change are
// to be read. The total is sent along, so a client needn't add up changes himself.
struct GAMEPROTO_SC_RACINGMODE_GAMEPOINT_ADD : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RACINGMODE_GAMEPOINT_ADD, Check::Off> {
    std::uint16_t m_nKind = 0;  ///< 0 checkpoint, 1 trick, 2 none: the total alone, 3 finish, 4 combo
    std::uint16_t m_nTrick = 0;
    HOBJECT m_hPlayer;
    std::int32_t m_nTotal = 0;
    // Look at m_nKind first: with kind 4, a 3 here means three kills and not three points.
    std::int32_t m_nChange = 0;  ///< of a combo: its kills

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 16);
        ar.Bits(m_nTrick, 16);
        ar.Object(m_hPlayer);
        ar.Bits(m_nTotal, 32);
        ar.Bits(m_nChange, 32);
    }
};

struct GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_ADD
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_ADD, Check::Off> {
    // Signed, so the message has room for a loss as well: -10 comes back as -10.
    std::int16_t m_nAmount = 0;
    std::uint8_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAmount, 16);
        ar.Bits(m_nKind, 8);
    }
};

// Carries a state and no duration, so a second message with m_bOn false is needed to end it. The
// same holds for GAMEPROTO_SC_RACINGMODE_BOOSTING_NOTIFY.
struct GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_INFINITE
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RACINGMODE_TRICKGAUGE_INFINITE, Check::Off> {
    bool m_bOn = false;
    bool m_bArgument = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Flag(m_bArgument);
    }
};

struct GAMEPROTO_SC_RACINGMODE_BOOSTING_NOTIFY
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RACINGMODE_BOOSTING_NOTIFY, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bBoosting = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bBoosting);
    }
};

/// Who rides something special.
struct GAMEPROTO_SC_RACINGMODE_SPECIALRACINGITEM_SETTING_INFO
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RACINGMODE_SPECIALRACINGITEM_SETTING_INFO, Check::Off> {
    struct Item {
        std::uint8_t m_nPlayer = kNoPlayer;
        std::uint16_t m_nEffect = 0;
        std::int32_t m_nItem = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nPlayer, 8);
            ar.Bits(m_nEffect, 16);
            ar.Bits(m_nItem, 32);
        }
    };
    // Enough for one entry for each player; a second entry for somebody would take another
    // player's room.
    MessageList<Item, kMaxPlayers> m_Items;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.List(m_Items, 8);
    }
};

// --- Sheep and coins, which follow the player who picked them up. Their ids are objects as numbers, 0 for none.

struct GAMEPROTO_SC_SHEEP_CREATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SHEEP_CREATE, Check::Off> {
    // Point and player tell two cases apart: one that lies on the map follows nobody and has
    // kNoPlayer below.
    std::int32_t m_nPoint = 0;           ///< where it lies
    std::uint8_t m_nPlayer = kNoPlayer;  ///< whom it follows
    std::uint32_t m_nId = 0;
    LTVector m_vPosition;
    // 32 bits here, but 8 in GAMEPROTO_SC_SHEEP_FOLLOW and GAMEPROTO_SC_COIN_RESPAWN. Kinds have
    // to stay below 256, as 256 would become 0 there.
    std::int32_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPoint, 32);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nId, 32);
        ar.Raw(m_vPosition);
        ar.Bits(m_nKind, 32);
    }
};

/// He wants to pick one up.
struct GAMEPROTO_CS_SHEEP_FOLLOW : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_SHEEP_FOLLOW, Check::Off> {
    std::uint32_t m_nId = 0;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nId, 32);
        ar.Bits(m_nPlayer, 8);
    }
};

// Starts with the player, unlike the client's message of the same name, which starts with the id.
struct GAMEPROTO_SC_SHEEP_FOLLOW : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SHEEP_FOLLOW, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nOldPlayer = kNoPlayer;
    // Entries with the same index in m_nIds and m_nKinds belong together. Seven of each go out
    // however many are in use: with two followers, five of the ids are 0.
    std::array<std::uint32_t, 7> m_nIds{};
    std::array<std::uint8_t, 7> m_nKinds{};
    bool m_bSpecialKill = false;
    std::uint16_t m_nScore = 0;  ///< what the player gains

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nOldPlayer, 8);
        // All ids first, then all kinds: 7 times 32 and 7 times 8 bits, 280 together. A single
        // loop over both would alternate them and give another layout.
        for (std::uint32_t& id : m_nIds) ar.Bits(id, 32);
        for (std::uint8_t& kind : m_nKinds) ar.Bits(kind, 8);
        ar.Flag(m_bSpecialKill);
        ar.Bits(m_nScore, 16);
    }
};

/// A player's coins are back on the map.
struct GAMEPROTO_SC_COIN_RESPAWN : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_COIN_RESPAWN, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    // Four arrays of five are read side by side: entry 3 of each gives the id, point, position and
    // kind of the same coin. An unused place is known by its id of 0, so check that before the
    // other three.
    std::array<std::uint32_t, 5> m_nIds{};
    std::array<std::int32_t, 5> m_nPoints{};
    std::array<LTVector, 5> m_vPositions;
    std::array<std::uint8_t, 5> m_nKinds{};
    bool m_bBanked = false;  ///< the player had completed a chain

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        // Each array goes out whole before the next one starts, so a reader has a complete coin
        // only after the last kind.
        for (std::uint32_t& id : m_nIds) ar.Bits(id, 32);
        for (std::int32_t& point : m_nPoints) ar.Bits(point, 32);
        for (LTVector& position : m_vPositions) ar.Raw(position);
        for (std::uint8_t& kind : m_nKinds) ar.Bits(kind, 8);
        ar.Flag(m_bBanked);
    }
};
