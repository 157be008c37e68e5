// Messages about the places and things of a level: sites, doors, breakable objects, lasers. Most travel with the object
// to every client that gets to know it.
#pragma once

#include "protocol/message_class.h"

// --- Sites and regions

struct GAMEPROTO_SC_BOMBSITES : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BOMBSITES, Check::HostKey> {
    // Part of the list below, not a message of its own. Both vectors go out raw, position first.
    struct Site {
        LTVector m_vPosition;
        LTVector m_vDims;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Raw(m_vPosition);
            ar.Raw(m_vDims);
        }
    };

    MessageList<Site, 5> m_Sites;

    template <class Archive>
    void Fields(Archive& ar) {
        // Sends the count and the sites in one call, which works because no other field has to
        // stand between them. The list type holds five sites at most.
        ar.BoundedList(m_Sites, 8);
    }
};

// Describes the area completely, with its object, place and rotation, so the receiver needs no
// earlier message to place it.
struct GAMEPROTO_SC_LADDERAREA : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_LADDERAREA, Check::Off> {
    HOBJECT m_hObject;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    LTVector m_vHalfExtents;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Raw(m_vHalfExtents);
    }
};

// Neither a handle nor a position is sent, only the size and an index; the place has to come from
// the object that the message travels with.
struct GAMEPROTO_SC_AMMOSUPPLYSITE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_AMMOSUPPLYSITE, Check::Off> {
    LTVector m_vDims;
    std::uint16_t m_nIndex = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vDims);
        ar.Bits(m_nIndex, 16);
    }
};

// Holds what stays fixed about the site, again without handle or position. Switching it on and off
// is left to GAMEPROTO_SC_DAMAGESITE_STATE, which names the site by its handle.
struct GAMEPROTO_SC_DAMAGESITE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DAMAGESITE, Check::Off> {
    LTVector m_vDims;
    std::int32_t m_nType = 0;
    bool m_bShowEffect = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vDims);
        ar.Bits(m_nType, 32);
        ar.Flag(m_bShowEffect);
    }
};

struct GAMEPROTO_SC_MAP_REGION : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MAP_REGION, Check::Off> {
    // Stands first on the wire and varies in length, so the fields behind it have no fixed offset.
    MessageText<255> m_Name;
    HOBJECT m_hObject;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    LTVector m_vDims;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Name);
        ar.Object(m_hObject);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Raw(m_vDims);
    }
};

/// Warns a player who stays too long, and takes the warning away.
struct GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING
    : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bShow = false;
    float m_fSecondsLeft = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        // This bool takes 32 bits instead of a flag. Using Flag here would move the seconds behind
        // it and break a peer that still expects the wide form.
        ar.Bits(m_bShow, 32);
        // Sent even when the warning is taken away, so the length does not depend on m_bShow.
        ar.Float(m_fSecondsLeft);
    }
};

using GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNINGPAUSE = GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWWARNING;

struct GAMEPROTO_SC_ESCAPE_SUCCESS : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ESCAPE_SUCCESS, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int32_t m_nHealth = 0;
    std::uint16_t m_nBonusSteps = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nHealth, 32);
        ar.Bits(m_nBonusSteps, 16);
    }
};

struct GAMEPROTO_SC_DAMAGESITE_STATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DAMAGESITE_STATE, Check::Off> {
    // Picks the site, since this message can come long after the one that described it.
    HOBJECT m_hSite;
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hSite);
        ar.Flag(m_bOn);
    }
};

struct GAMEPROTO_SC_WORLD_END_POINT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_WORLD_END_POINT, Check::Off> {
    LTVector m_vPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
    }
};

// Also known as GAMEPROTO_SC_AI_FLAG_OBJECT through an alias. Both names are one type, so a field
// added here changes both messages, and overloads cannot tell them apart.
struct GAMEPROTO_SC_ANTISNOWVOLUME : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ANTISNOWVOLUME, Check::Off> {
    LTVector m_vDims;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vDims);
    }
};

using GAMEPROTO_SC_AI_FLAG_OBJECT = GAMEPROTO_SC_ANTISNOWVOLUME;

/// A player has entered the volume.
struct GAMEPROTO_SC_START_CAMERA_VOLUME : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_START_CAMERA_VOLUME, Check::Off> {
    std::int8_t m_nIndex = 0;
    std::int16_t m_nPlayer = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 8);
        ar.Bits(m_nPlayer, 16);
    }
};

// --- Breakable objects

struct GAMEPROTO_SC_BREAKABLE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BREAKABLE, Check::Off> {
    // What one stage of damage looks and sounds like; the message holds up to three.
    struct Stage {
        MessageText<31> m_Effect;
        MessageText<31> m_HitEffect;
        MessageText<31> m_BreakEffect;
        MessageText<31> m_Sound;

        template <class Archive>
        void Fields(Archive& ar) {
            // The braced list of pointers compiles only while all four texts have the same
            // capacity. Its order is the wire order, so it must not be rearranged on one side
            // alone.
            for (auto* text : {&m_Effect, &m_HitEffect, &m_BreakEffect, &m_Sound}) ar.Text(*text);
        }
    };

    std::uint16_t m_nDamageable = 0;
    MessageList<Stage, 3> m_Stages;
    std::uint8_t m_nState = 0;
    LTVector m_vSubPosition;
    LTRotation m_rSubRotation;
    MessageText<31> m_SubEffect;  ///< empty: no second object
    bool m_bFalls = false;
    std::array<MessageText<31>, 2> m_FallTexts;
    bool m_bShowsHealth = false;
    std::int32_t m_nHealth = 0;

    // Three parts are optional, and each follows a flag that says whether it is there. A reader
    // leaves the members of a skipped part untouched, so it should start from a fresh message, or
    // old values remain.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDamageable, 16);
        // The count comes before the state and the stages after it; with two stages the order is
        // 2, state, stage, stage.
        const std::uint32_t stages = ar.Count(m_Stages, 8);
        ar.Bits(m_nState, 8);
        ar.Elements(m_Stages, stages, [&](auto& stage) { stage.Fields(ar); });
        // A writer derives the flag from the text; a reader starts with whatever the text holds,
        // and Flag then replaces it with the received value. That is why it is a local that can
        // change and why the test comes after the call.
        bool hasSubEffect = m_SubEffect != "";
        ar.Flag(hasSubEffect);
        if (hasSubEffect) {
            ar.Position(m_vSubPosition);
            ar.Rotation(m_rSubRotation);
            ar.Text(m_SubEffect);
        }
        ar.Flag(m_bFalls);
        // Tests the member that Flag has just written or filled in, so both directions take the
        // same branch.
        if (m_bFalls) {
            for (auto& text : m_FallTexts) ar.Text(text);
        }
        ar.Flag(m_bShowsHealth);
        // Without the flag no health is sent, and a fresh reader keeps 0, which then does not mean
        // that the object is destroyed.
        if (m_bShowsHealth) ar.Bits(m_nHealth, 32);
    }
};

struct GAMEPROTO_SC_BREAKABLE_STATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_BREAKABLE_STATE, Check::Off> {
    HOBJECT m_hObject;
    std::uint8_t m_nState = 0;
    LTVector m_vPosition;
    // Sent again with each change of state, in the same 16 bits as in GAMEPROTO_SC_BREAKABLE, so a
    // new state can bring a new value.
    std::uint16_t m_nDamageable = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nState, 8);
        ar.Raw(m_vPosition);
        ar.Bits(m_nDamageable, 16);
    }
};

// Updates the health alone, in the same 32 bits that GAMEPROTO_SC_BREAKABLE uses for it.
struct GAMEPROTO_SC_HPOBJECT_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_HPOBJECT_INFO, Check::Off> {
    HOBJECT m_hObject;
    std::int32_t m_nHealth = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nHealth, 32);
    }
};

// --- Doors

struct GAMEPROTO_SC_DOOR_STATE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DOOR_STATE, Check::Off> {
    // Needed because the message stands alone; GAMEPROTO_SC_DOOR has no handle of the door itself,
    // only of its parent.
    HOBJECT m_hDoor;
    std::uint8_t m_nState = 0;
    float m_fOpened = 0;  ///< how far
    bool m_bReset = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hDoor);
        ar.Bits(m_nState, 8);
        ar.Float(m_fOpened);
        ar.Flag(m_bReset);
    }
};

struct GAMEPROTO_SC_DOOR : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DOOR, Check::Off> {
    std::uint8_t m_nState = 0;
    float m_fTravel = 0;
    LTVector m_vVelocity;
    HOBJECT m_hParent;
    MessageText<63> m_OpeningSound;
    MessageText<63> m_ClosingSound;
    bool m_bHasEffect = false;
    LTVector m_vEffectPosition;
    LTRotation m_rEffectRotation;
    MessageText<63> m_Effect;
    std::uint16_t m_nDamageable = 0;  ///< 0: there are no hits to show
    MessageText<63> m_HitEffect;
    MessageText<63> m_HitSound;
    bool m_bHasOpenEffect = false;
    MessageText<63> m_OpenEffect;
    LTVector m_vOpenEffectPosition;
    LTRotation m_rOpenEffectRotation;
    LTVector m_vVisibleBoxPosition;
    LTVector m_vVisibleBoxDims;

    // The length depends on three conditions, each tested right after the field that decides it.
    // Skipped members keep their old values in a reader.
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nState, 8);
        // A float that goes through Whole with a width of 16, unlike m_fOpened, which uses Float;
        // the two calls are not interchangeable on the wire.
        ar.Whole(m_fTravel, 16);
        ar.Direction(m_vVelocity);
        ar.Object(m_hParent);
        ar.Text(m_OpeningSound);
        ar.Text(m_ClosingSound);
        ar.Flag(m_bHasEffect);
        // Covers only the place and rotation. The name of the effect follows outside the condition
        // and is sent in either case, even when empty.
        if (m_bHasEffect) {
            ar.Direction(m_vEffectPosition);
            ar.Rotation(m_rEffectRotation);
        }
        ar.Text(m_Effect);
        ar.Bits(m_nDamageable, 16);
        // The number doubles as the flag: 0 ends this part at once, while 1 or more is followed by
        // both hit texts.
        if (m_nDamageable != 0) {
            ar.Text(m_HitEffect);
            ar.Text(m_HitSound);
        }
        ar.Flag(m_bHasOpenEffect);
        // The visible box belongs to this part too, so a door without an opening effect sends no
        // box.
        if (m_bHasOpenEffect) {
            ar.Text(m_OpenEffect);
            ar.Direction(m_vOpenEffectPosition);
            ar.Rotation(m_rOpenEffectRotation);
            ar.Direction(m_vVisibleBoxPosition);
            ar.Direction(m_vVisibleBoxDims);
        }
    }
};

// --- Lasers

struct GAMEPROTO_SC_LASER_POINT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_LASER_POINT, Check::Off> {
    // The beam is given by direction and length alone; its starting point is not sent and has to
    // come from the object.
    LTVector m_vDirection;
    float m_fDistance = 0;
    MessageText<31> m_Effect;
    MessageText<31> m_TouchEffect;
    MessageText<31> m_Sound;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vDirection);
        ar.Float(m_fDistance);
        ar.Text(m_Effect);
        ar.Text(m_TouchEffect);
        ar.Text(m_Sound);
    }
};

struct GAMEPROTO_SC_LASER_ACTIVE_ZONE : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_LASER_ACTIVE_ZONE, Check::Off> {
    LTVector m_vDims;
    // Names the other object by text, not by a handle, so the receiver has to look it up by that
    // name.
    MessageText<63> m_LinkedObject;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vDims);
        ar.Text(m_LinkedObject);
    }
};
