// What a client reports about himself: that he is there, his body, aim and mouse, his name and his calls, with the
// answers that all get to see.
#pragma once

#include "protocol/message_class.h"

#include <array>

// --- Requests whose number says it all

struct BareRequest : GAMEPROTO_CS_COMMON<BareRequest, Check::On> {
    template <class Archive>
    void Fields(Archive&) {}
};
/// The client has loaded the world.
struct GAMEPROTO_CS_FIRSTUPDATE : BareRequest {};
struct GAMEPROTO_CS_DEFUSEC4_SUCCESS : BareRequest {};
struct GAMEPROTO_CS_CANCELDEFUSEC4 : BareRequest {};
struct GAMEPROTO_CS_GO_DECISION : BareRequest {};
struct GAMEPROTO_CS_NANO_REGAIN_HP_START : BareRequest {};
struct GAMEPROTO_CS_NANO_REGAIN_HP_CANCEL : BareRequest {};
struct GAMEPROTO_CS_KNOCKBACK_ACK : BareRequest {};
/// The one that the server sends.
struct GAMEPROTO_CS_SOCCER_FADESTART : BareRequest {};

// --- Presence

/// Asks for the description of another player.
struct GAMEPROTO_CS_PLAYERIN_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_PLAYERIN_REQ, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nValue = 255;  ///< only logged
    std::uint8_t m_nEcho = 0;     ///< comes back with the description

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nValue, 8);
        ar.Bits(m_nEcho, 8);
    }
};

/// Answers GAMEPROTO_SC_HEARTBEAT_CHECK.
struct GAMEPROTO_CS_HEARTBEAT_ACK : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_HEARTBEAT_ACK, Check::On> {
    std::int32_t m_nGameType = 0;
    float m_fPitchChange = 0;  ///< of the mouse, since the last answer
    float m_fYawChange = 0;
    std::uint16_t m_nCrc = 0;  ///< of the record that the server has asked about, like the checksum; 0: no answer
    std::uint32_t m_nChecksum = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nGameType, 32);
        ar.Float(m_fYawChange);
        ar.Float(m_fPitchChange);
        ar.Bits(m_nCrc, 16);
        ar.Bits(m_nChecksum, 32);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nGameType); }
};

/// With what a player goes on in a resumed match.
struct GAMEPROTO_CS_CLIENT_RESUME_INFO : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_CLIENT_RESUME_INFO, Check::On> {
    struct Weapon {
        std::uint16_t m_nWeaponId = kNoWeapon;
        bool m_bHasAmmo = false;  ///< else he gets what the weapon comes with
        std::int32_t m_nClip = 0;
        std::int32_t m_nReserve = 0;
        bool m_bFlag = false;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Bits(m_nWeaponId, 16);
            ar.Flag(m_bHasAmmo);
            ar.Bits(m_nClip, 32);
            ar.Bits(m_nReserve, 32);
            ar.Flag(m_bFlag);
        }
    };

    std::uint8_t m_nHealth = 0;  ///< 0: he was dead
    std::uint8_t m_nWeaponSlot = 0;
    std::array<Weapon, 8> m_Weapons;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nHealth, 8);
        ar.Bits(m_nWeaponSlot, 8);
        for (Weapon& weapon : m_Weapons) weapon.Fields(ar);
    }
};

struct GAMEPROTO_CS_SET_CHARATER : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_SET_CHARATER, Check::On> {
    std::int32_t m_nCharacterItem = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nCharacterItem, 32);
    }
};

// --- Body and mouse

struct GAMEPROTO_CS_ANIM : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_ANIM, Check::On> {
    std::uint16_t m_nAnimation = 0xFFFF;
    std::uint8_t m_nTracker = 0;
    bool m_bLooping = false;
    float m_fRate = 0;  ///< 0 is the usual rate
    bool m_bInZone = false;
    std::uint8_t m_nAction = 0;
    std::uint8_t m_nClientValue = 0;
    MessageText<63> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAnimation, 16);
        ar.Bits(m_nTracker, 8);
        ar.Flag(m_bLooping);
        ar.Float(m_fRate);
        ar.Flag(m_bInZone);
        ar.Bits(m_nAction, 8);
        ar.Bits(m_nClientValue, 8);
        ar.Text(m_Name);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nTracker + m_nAnimation); }
};

/// The same for a computer player whom this client runs.
struct GAMEPROTO_CS_AI_ANIM : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_ANIM, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nAnimation = 0xFFFF;
    std::uint8_t m_nTracker = 0;
    bool m_bLooping = false;
    float m_fRate = 0;
    bool m_bInZone = false;
    std::uint8_t m_nAction = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nAnimation, 16);
        ar.Bits(m_nTracker, 8);
        ar.Flag(m_bLooping);
        ar.Float(m_fRate);
        ar.Flag(m_bInZone);
        ar.Bits(m_nAction, 8);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nAnimation); }
};

struct GAMEPROTO_CS_ANIM_RATE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_ANIM_RATE, Check::On> {
    std::uint8_t m_nTracker = 0;
    float m_fRate = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTracker, 8);
        ar.Float(m_fRate);
    }
};

/// An animation that the server only passes on.
struct RelayedAnimation {
    std::int32_t m_nAnimation = -1;
    bool m_bLooping = false;
    float m_fRate = 1;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAnimation, 32);
        ar.Flag(m_bLooping);
        ar.Float(m_fRate);
        ar.Flag(m_bFlag);
    }
};

struct GAMEPROTO_CS_PV_ANIM : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_PV_ANIM, Check::On> {
    RelayedAnimation m_Animation;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Animation.Fields(ar);
    }
};

struct GAMEPROTO_SC_PV_ANIM : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_PV_ANIM, Check::On> {
    RelayedAnimation m_Animation;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        m_Animation.Fields(ar);
        ar.Player5(m_nPlayer);
    }
};

struct GAMEPROTO_CS_GUNDIRROT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_GUNDIRROT, Check::On> {
    LTVector m_vAngles;  ///< only the first two travel

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_vAngles.x);
        ar.Float(m_vAngles.y);
    }
    std::uint8_t BodySum() const { return TruncateToUInt8(m_vAngles.y); }
};

struct GAMEPROTO_CS_UPDATE_MOUSE_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_UPDATE_MOUSE_REQ, Check::On> {
    float m_fPitch = 0;
    float m_fYaw = 0;
    std::array<float, 2> m_fUnused{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fYaw);
        ar.Float(m_fPitch);
        for (float& value : m_fUnused) ar.Float(value);
    }
};

struct GAMEPROTO_CS_LANDINGSTATE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_LANDINGSTATE, Check::On> {
    float m_fValue = 0;
    std::int32_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fValue);
        ar.Bits(m_nState, 32);
    }
    std::uint8_t BodySum() const { return TruncateToUInt8(m_fValue); }
};

/// Takes a rope or lets it go.
struct GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ, Check::On> {
    std::uint8_t m_nArea = 0;
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bStart = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nArea, 8);
        ar.Bits(m_nPlayer, 16);
        ar.Flag(m_bStart);
    }
};

/// Tells everybody who has jumped. The client has sent MSG_CS_FROGJUMP, which has no fields.
struct GAMEPROTO_SC_FROGJUMP : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_FROGJUMP, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Player5(m_nPlayer);
    }
};

// --- Name and calls

struct GAMEPROTO_CS_PLAYERNAME : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_PLAYERNAME, Check::On> {
    MessageText<13> m_Name;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Name);
    }
};

struct GAMEPROTO_CS_CHAT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_CHAT, Check::On> {
    MessageText<100> m_Text;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Text);
    }
};

struct GAMEPROTO_CS_RADIO_MSG : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_RADIO_MSG, Check::On> {
    std::uint8_t m_nRadio = 255;  ///< which of the calls
    MessageText<255> m_Text;
    std::array<std::uint8_t, 3> m_nValues{};
    bool m_bToAll = false;  ///< not only to his team

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nRadio, 8);
        ar.Text(m_Text);
        for (std::uint8_t& value : m_nValues) ar.Bits(value, 8);
        ar.Flag(m_bToAll);
    }
};

struct GAMEPROTO_SC_RADIO_MSG : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_RADIO_MSG, Check::Off> {
    std::uint8_t m_nRadio = 255;
    std::uint8_t m_nPlayer = kNoPlayer;
    MessageText<255> m_Text;
    std::array<std::uint8_t, 3> m_nValues{};  ///< as the caller has sent them

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nRadio, 8);
        ar.Bits(m_nPlayer, 8);
        ar.Text(m_Text);
        for (std::uint8_t& value : m_nValues) ar.Bits(value, 8);
    }
};
