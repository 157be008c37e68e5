// Messages about the things of a level that players use and that move: mounted weapons, movers, scanners, ropes,
// triggers, and zones with their own gravity.
#pragma once

#include "protocol/message_class.h"

// --- Mounted weapons and mortars

struct GAMEPROTO_SC_MOUNTED_WEAPON_SITE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MOUNTED_WEAPON_SITE, Check::Off> {
    HOBJECT m_hMount;
    // Fields() passes both corners on as they stand and does not sort them, so whoever fills the
    // message has to put the smaller coordinates into the Min vector, here and for the weapon's
    // box.
    LTVector m_vTriggerMin;  ///< who stands in this box can use the weapon
    LTVector m_vTriggerMax;
    LTVector m_vWeaponMin;
    LTVector m_vWeaponMax;
    std::uint8_t m_nIndex = 0;
    std::uint8_t m_nType = 0;

    // One list serves whichever archive is passed in. The members go through it in the order of
    // the calls, and the calls hand over no names, so moving, adding or resizing a line changes
    // the layout for sender and receiver alike, and both have to be built from the same list. The
    // method is not const because an archive that reads must be able to fill the members.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hMount);
        ar.Raw(m_vTriggerMin);
        ar.Raw(m_vTriggerMax);
        ar.Raw(m_vWeaponMin);
        ar.Raw(m_vWeaponMax);
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nType, 8);
    }
};

// The struct hands itself to its base as a template argument, so the base can reach Fields() at
// compile time and no virtual call is needed. A copied struct must name itself there, not the one
// it was copied from.
struct GAMEPROTO_SC_INIT_MOUNTED_WEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_MOUNTED_WEAPON, Check::Off> {
    HOBJECT m_hMount;
    HOBJECT m_hWeapon;
    LTRotation m_rRotation;
    std::uint8_t m_nIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hMount);
        ar.Object(m_hWeapon);
        ar.Raw(m_rRotation);
        ar.Bits(m_nIndex, 8);
    }
};

struct GAMEPROTO_SC_MOUNTED_WEAPON_SITE_ACK : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MOUNTED_WEAPON_SITE_ACK, Check::Off> {
    // Starts as a refusal: an answer that grants the weapon has to set this explicitly.
    bool m_bGranted = false;
    std::uint8_t m_nIndex = 0;
    std::uint8_t m_nType = 0;
    // Starts as kNoPlayer, so that a message in which nobody was filled in does not point at the
    // player of slot 0.
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bGranted);
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nType, 8);
        ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_SC_RELEASE_MOUNTED_WEAPON_ACK
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RELEASE_MOUNTED_WEAPON_ACK, Check::Off> {
    // Travels in 16 bits, so the count can run from 0 to 65535, while player and index have 8 bits
    // each.
    std::uint16_t m_nAmmo = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAmmo, 16);
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nIndex, 8);
    }
};

struct GAMEPROTO_SC_ENABLE_MOUNTED_WEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ENABLE_MOUNTED_WEAPON, Check::Off> {
    // Wider than the 8-bit index of the other mounted weapon messages. The default 0xFFFF (65535)
    // lies outside their range of 0 to 255, so an index left unset cannot be mistaken for one of
    // theirs.
    std::uint16_t m_nIndex = 0xFFFF;
    bool m_bEnabled = false;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
        ar.Flag(m_bEnabled);
        ar.Bits(m_nPlayer, 8);
    }
};

// --- Movers and scanners

struct GAMEPROTO_SC_MOVELOCATION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MOVELOCATION, Check::Off> {
    // The name is all that this message carries. There is no object handle, so the receiver has to
    // find the mover by its text.
    MessageText<63> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Name);
    }
};

struct GAMEPROTO_SC_MOVELOCATION_MOVE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MOVELOCATION_MOVE, Check::Off> {
    float m_fSeconds = 0;
    LTVector m_vTarget;
    MessageText<63> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSeconds);
        // Position() is a different archive call from the Raw() that the weapon boxes use.
        // Exchanging one for the other can change what is sent, even though both take the same
        // vector.
        ar.Position(m_vTarget);
        ar.Text(m_Name);
    }
};

struct GAMEPROTO_SC_MOVINGSCANNER : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MOVINGSCANNER, Check::Off> {
    float m_fUpdateTime = 0;
    float m_fDimOffsetY = 0;
    LTVector m_vCheckZoneDim;
    MessageText<32> m_NormalEffect;
    MessageText<32> m_ActiveEffect;
    MessageText<32> m_ActiveSound;
    MessageText<32> m_Name;
    MessageText<32> m_MovingSound;
    // -1 stands apart from node numbers counted from 0. It goes out in the full 32 bits of its
    // type, so the sign is kept.
    std::int32_t m_nStartNode = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fUpdateTime);
        ar.Float(m_fDimOffsetY);
        ar.Raw(m_vCheckZoneDim);
        // Five texts of the same type follow each other, with the name between the two sounds.
        // Swapping two of these calls still compiles but puts the texts into the wrong members on
        // a side that was not rebuilt.
        ar.Text(m_NormalEffect);
        ar.Text(m_ActiveEffect);
        ar.Text(m_ActiveSound);
        ar.Text(m_Name);
        ar.Text(m_MovingSound);
        ar.Bits(m_nStartNode, 32);
    }
};

struct GAMEPROTO_CHANGE_MOVINGSCANNER_POINT : GAMEPROTO_SC_COMMON<GAMEPROTO_CHANGE_MOVINGSCANNER_POINT, Check::Off> {
    HOBJECT m_hScanner;
    // Both nodes start at 0, not at -1 as m_nStartNode does above, so a message whose nodes were
    // left unset looks the same as one that names node 0. The sender must fill in both.
    std::int32_t m_nOldNode = 0;
    std::int32_t m_nNewNode = 0;
    MessageText<63> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hScanner);
        ar.Bits(m_nOldNode, 32);
        ar.Bits(m_nNewNode, 32);
        ar.Text(m_Name);
    }
};

// --- Ropes and sliding walls

struct GAMEPROTO_SC_INIT_RAPPEL_AREA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_RAPPEL_AREA, Check::Off> {
    LTVector m_vDims;
    std::uint8_t m_nArea = 0;
    // Nodes have 8 bits here, so a rope's nodes must lie in 0 to 255. The scanners above use 32
    // bits and the jump stands below 16, so a node number cannot be moved freely between these
    // messages.
    std::uint8_t m_nStartNode = 0;
    std::uint8_t m_nEndNode = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Direction(m_vDims);
        ar.Bits(m_nArea, 8);
        ar.Bits(m_nStartNode, 8);
        ar.Bits(m_nEndNode, 8);
    }
};

struct GAMEPROTO_SC_RAPPEL_VELANDROT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RAPPEL_VELANDROT, Check::Off> {
    std::uint8_t m_nArea = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    LTVector m_vVelocity;
    LTVector m_vRotation;
    float m_fValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nArea, 8);
        ar.Bits(m_nPlayer, 16);
        ar.Direction(m_vVelocity);
        ar.Position(m_vRotation);
        ar.Float(m_fValue);
    }
};

/// One step of the way that players slide down.
struct GAMEPROTO_SC_SLIDINGWALL_NODE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SLIDINGWALL_NODE, Check::Off> {
    // The step carries no number of its own, just its area. With several steps in one area, a
    // receiver can tell them apart by their points or by the order in which they come.
    std::uint8_t m_nArea = 0;
    LTVector m_vStart;
    LTVector m_vEnd;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nArea, 8);
        ar.Position(m_vStart);
        ar.Position(m_vEnd);
        ar.Rotation(m_rRotation);
    }
};

// --- Sounds and sprinklers

struct GAMEPROTO_SC_INIT_SOUNDPOINT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_SOUNDPOINT, Check::Off> {
    HOBJECT m_hObject;
    LTVector m_vPosition;
    MessageText<63> m_Sound;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Position(m_vPosition);
        ar.Text(m_Sound);
    }
};

struct GAMEPROTO_SPRINKLER : GAMEPROTO_SC_COMMON<GAMEPROTO_SPRINKLER, Check::Off> {
    HOBJECT m_hObject;
    float m_fLiveTime = 0;
    float m_fRadius = 0;
    std::array<MessageText<31>, 6> m_Effects;  ///< effect and sound of the start, of the time between, and of the end

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Float(m_fLiveTime);
        ar.Float(m_fRadius);
        // No count goes ahead of the texts: both sides take it from the size of the array. Another
        // size than 6 would shift whatever is read after the texts, and an unused entry still has
        // to be sent.
        for (auto& effect : m_Effects) ar.Text(effect);
    }
};

// --- Triggers

struct GAMEPROTO_SC_TRIGGER_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_TRIGGER_INFO, Check::Off> {
    HOBJECT m_hTrigger;
    bool m_bEnabled = false;
    // Filled by a reader just when the trigger is enabled. After a message for a disabled one,
    // these hold whatever they held before, so look at m_bEnabled first.
    std::array<HOBJECT, 2> m_hTargets;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTrigger);
        // The flag must go through the archive before the test below. A reader learns from it
        // whether two more handles follow, and if it came later, the test would use the member's
        // old value and the reader would lose its place in the message.
        ar.Flag(m_bEnabled);
        if (m_bEnabled) {
            for (HOBJECT& target : m_hTargets) ar.Object(target);
        }
    }
};

struct GAMEPROTO_SC_TRIGGER_ONOFF_REPLAY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_TRIGGER_ONOFF_REPLAY, Check::Off> {
    // Both models travel whatever m_bOn says, so the receiver knows the model of the other state
    // as well.
    MessageText<63> m_OnModel;
    MessageText<63> m_OffModel;
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_OnModel);
        ar.Text(m_OffModel);
        ar.Flag(m_bOn);
    }
};

// --- Twisters

/// A twister's way through the level. All legs travel, used or not, as a fixed image.
struct GAMEPROTO_SC_INIT_TWISTER : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_INIT_TWISTER, Check::Off> {
    // A part of the twister message and not a message itself: it has no common base, and the outer
    // Fields() calls this one directly.
    struct Leg {
        std::int32_t m_nMoveTime = 0;
        // The braces matter because Raw() is given the whole array and not just the text. Without
        // them, the bytes behind the terminator would be indeterminate. A key may have at most 127
        // characters, since the last byte is needed for the 0.
        std::array<std::uint8_t, 128> m_EventKey{};  ///< ends with a 0
        std::int32_t m_nFirstNode = 0;
        std::int32_t m_nLastNode = 0;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nMoveTime, 32);
            ar.Raw(m_EventKey);
            ar.Bits(m_nFirstNode, 32);
            ar.Bits(m_nLastNode, 32);
        }
    };

    std::uint8_t m_nIndex = 0;
    std::uint16_t m_nFirstNode = 0;
    std::uint16_t m_nLastNode = 0;
    // The message has no count of the legs in use. One leg holds 4 + 128 + 4 + 4 = 140 bytes of
    // values, so the eight make 1120 bytes in each such message, however short the way is.
    std::array<Leg, 8> m_Legs;
    MessageText<127> m_Sound;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nFirstNode, 16);
        ar.Bits(m_nLastNode, 16);
        for (Leg& leg : m_Legs) leg.Fields(ar);
        ar.Text(m_Sound);
    }
};

// --- Jump stands

/// The AI3 stands add a flag: whether it is open.
struct GAMEPROTO_SC_JUMPSTAND_ALLOCATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_JUMPSTAND_ALLOCATE, Check::Off> {
    HOBJECT m_hStand;
    // Index and nodes are signed, with -1 for not set, and go out in 16 bits. Their largest value
    // is thus 32767, not 65535.
    std::int16_t m_nIndex = -1;
    std::int16_t m_nStartNode = -1;
    std::int16_t m_nEndNode = -1;
    std::int32_t m_nNodeTime = 0;
    LTVector m_vPosition;
    LTVector m_vDims;
    LTRotation m_rRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hStand);
        ar.Bits(m_nIndex, 16);
        ar.Bits(m_nStartNode, 16);
        ar.Bits(m_nEndNode, 16);
        ar.Bits(m_nNodeTime, 32);
        // Raw() is used for position, size and rotation here, while the sliding wall's node uses
        // Position() and Rotation(). Keep the calls as they are unless both sides change together.
        ar.Raw(m_vPosition);
        ar.Raw(m_vDims);
        ar.Raw(m_rRotation);
    }
};

struct GAMEPROTO_SC_AI3JUMPSTAND_ENABLE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AI3JUMPSTAND_ENABLE, Check::Off> {
    std::int16_t m_nIndex = -1;
    bool m_bEnabled = false;
    bool m_bTimed = false;  ///< the stand's own timer has changed it

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 16);
        ar.Flag(m_bEnabled);
        ar.Flag(m_bTimed);
    }
};

/// A client wants to jump, or has landed.
struct GAMEPROTO_CS_JUMPSTAND_TRY_USE : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_JUMPSTAND_TRY_USE, Check::Off> {
    // The name for the end of a jump is an alias of this very type. The struct cannot tell the two
    // cases apart, so the kind of message has to, and a member added for one case is sent in the
    // other too.
    HOBJECT m_hStand;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hStand);
    }
};
using GAMEPROTO_CS_JUMPSTAND_END = GAMEPROTO_CS_JUMPSTAND_TRY_USE;

// Start and end share this type through an alias as well. It names the user and not the stand, so
// a receiver that needs the stand must know it from elsewhere.
struct GAMEPROTO_SC_JUMPSTAND_USE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_JUMPSTAND_USE, Check::Off> {
    HOBJECT m_hUser;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hUser);
    }
};
using GAMEPROTO_SC_JUMPSTAND_END = GAMEPROTO_SC_JUMPSTAND_USE;

// --- Zones

/// What SubZoneProps says, for the clients.
struct GAMEPROTO_SC_SUBGRAVITY_ZONE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SUBGRAVITY_ZONE, Check::Off> {
    LTVector m_vGravity;
    LTVector m_vAcceleration;
    // Thirteen values without names, matched by position alone. A rate put into the middle of
    // SubZoneProps has to be put into the same place here, or the later ones shift by one.
    std::array<float, 13> m_fRates{};  ///< as they follow each other in SubZoneProps
    bool m_bCanMoveInAir = false;
    LTVector m_vObjectGravity;
    float m_fObjectSpeedRate = 0;
    float m_fPriority = 0;
    MessageText<127> m_Name;
    float m_fSoundLoop = 0;
    float m_fSoundStartTime = 0;
    float m_fSoundIntervalTime = 0;
    MessageText<127> m_SoundPath;
    bool m_bWater = false;
    // Sent independently of m_bWater: Fields() has no condition, so dry zones carry the water,
    // sound and effect members too.
    bool m_bSurfaceOfWater = false;
    float m_fNonFrictionTime = 0;
    MessageText<127> m_FxName;
    LTVector m_vFxPosition;
    LTRotation m_rFxRotation;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Direction(m_vGravity);
        ar.Direction(m_vAcceleration);
        for (float& value : m_fRates) ar.Float(value);
        ar.Flag(m_bCanMoveInAir);
        ar.Direction(m_vObjectGravity);
        ar.Float(m_fObjectSpeedRate);
        ar.Float(m_fPriority);
        ar.Text(m_Name);
        ar.Float(m_fSoundLoop);
        ar.Float(m_fSoundStartTime);
        ar.Float(m_fSoundIntervalTime);
        ar.Text(m_SoundPath);
        ar.Flag(m_bWater);
        ar.Flag(m_bSurfaceOfWater);
        ar.Float(m_fNonFrictionTime);
        ar.Text(m_FxName);
        ar.Raw(m_vFxPosition);
        ar.Raw(m_rFxRotation);
    }
};
