// Messages about the weapons of a player: which one is in hand, what lies in his slots and bags, its ammunition.
#pragma once

#include "protocol/message_class.h"

struct GAMEPROTO_CS_REQ_CHANGEWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_CHANGEWEAPON, Check::On> {
    std::uint8_t m_nSlot = 8;
    std::uint16_t m_nClip = 0;  ///< rounds left in the weapon that is put away
    std::uint8_t m_nOldSlot = 8;
    std::int32_t m_nFireBanTime = 0;  ///< ms
    bool m_bKnife = false;
    std::int32_t m_nWeaponHandle = -1;  ///< of the weapon that is put away

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nClip, 16);
        ar.Bits(m_nOldSlot, 8);
        ar.Bits(m_nFireBanTime, 32);
        ar.Flag(m_bKnife);
        ar.Bits(m_nWeaponHandle, 32);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nSlot + m_nOldSlot); }
};

/// Changes to the weapon that the one in hand turns into when it is fully charged.
struct GAMEPROTO_CS_REQ_SUBLINKWEAPON : GAMEPROTO_CS_REQ_CHANGEWEAPON {};

/// Changes to the weapon that is linked with the one in hand.
struct GAMEPROTO_CS_REQ_LINKWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_LINKWEAPON, Check::On> {
    std::uint8_t m_nSlot = 8;
    std::int32_t m_nWeaponId = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nWeaponId, 32);
    }
};

struct GAMEPROTO_SC_ACK_LINKWEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_ACK_LINKWEAPON, Check::Off> {
    bool m_bAck = false;  ///< of a mode, or the server has changed the weapon by itself

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bAck);
    }
};

/// The same, forced by the game.
struct GAMEPROTO_CS_REQ_FORCECHANGEWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_FORCECHANGEWEAPON, Check::On> {
    std::int32_t m_nForceValue = 0;
    std::uint8_t m_nSlot = 8;
    std::int32_t m_nWeaponId = -1;

    template <class Archive>
    void BeforeHeader(Archive& ar) {
        ar.Bits(m_nForceValue, 32);
    }
    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nWeaponId, 32);
    }
};

struct GAMEPROTO_CS_AI_REQ_CHANGEWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_REQ_CHANGEWEAPON, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nSlot = 8;
    std::uint16_t m_nClip = 0;
    std::uint8_t m_nOldSlot = 8;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nClip, 16);
        ar.Bits(m_nOldSlot, 8);
    }
};

/// Swaps the two parts of the weapon in hand, as a rifle and its launcher.
struct GAMEPROTO_CS_REQ_SWAPSUBWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_SWAPSUBWEAPON, Check::On> {
    std::uint8_t m_nSlot = 0;
    std::uint16_t m_nValue = 0;
    std::array<std::int32_t, 3> m_nValues{};
    std::uint8_t m_nMode = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nValue, 16);
        for (std::int32_t& value : m_nValues) ar.Bits(value, 32);
        ar.Bits(m_nMode, 8);
    }
};

struct GAMEPROTO_SC_ACK_SWAPSUBWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_ACK_SWAPSUBWEAPON, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    bool m_bSecondPart = false;  ///< is in use
    std::uint8_t m_nMode = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Flag(m_bSecondPart);
        ar.Bits(m_nMode, 8);
    }
};

/// Changes to the melee weapon that chance has given.
struct GAMEPROTO_CS_SET_RANDOM_KNIFE : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SET_RANDOM_KNIFE, Check::On> {
    std::uint8_t m_nSlot = 8;
    std::uint16_t m_nClip = 0;  ///< rounds left in the weapon that is put away
    std::uint8_t m_nOldSlot = 8;
    std::int32_t m_nFireBanTime = 0;
    bool m_bKnife = false;
    bool m_bFlag = false;
    std::int32_t m_nWeaponHandle = -1;  ///< of the weapon that is put away

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nClip, 16);
        ar.Bits(m_nOldSlot, 8);
        ar.Bits(m_nFireBanTime, 32);
        ar.Flag(m_bKnife);
        ar.Flag(m_bFlag);
        ar.Bits(m_nWeaponHandle, 32);
    }
    std::uint8_t BodySum() const { return static_cast<std::uint8_t>(m_nSlot + m_nOldSlot); }
};

/// A weapon is held in another way.
struct GAMEPROTO_CS_MOTION_CHANGE_NOTIFY : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_MOTION_CHANGE_NOTIFY, Check::On> {
    bool m_bAlternate = false;
    std::uint16_t m_nMotion = 0;
    std::int16_t m_nMotionValue = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bAlternate);
        ar.Bits(m_nMotion, 16);
        ar.Bits(m_nMotionValue, 16);
    }
};

struct GAMEPROTO_SC_MOTION_CHANGE_NOTIFY : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_MOTION_CHANGE_NOTIFY, Check::Off> {
    HOBJECT m_hPlayer;
    bool m_bAlternate = false;
    std::uint16_t m_nMotion = 0;
    std::int16_t m_nMotionValue = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hPlayer);
        ar.Flag(m_bAlternate);
        ar.Bits(m_nMotion, 16);
        ar.Bits(m_nMotionValue, 16);
    }
};

/// Asks for the weapon that a skill gives.
struct GAMEPROTO_CS_JUMA_CHANGEWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_JUMA_CHANGEWEAPON, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::int8_t m_nSkill = 0;
    std::uint8_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nSkill, 8);
        ar.Bits(m_nValue, 8);
    }
};

/// Tells everybody which weapon a player has got in hand.
struct PlayerWeaponNotice : GAMEPROTO_SC_COMMON<PlayerWeaponNotice, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
    }
};

using GAMEPROTO_SC_JUMA_WEAPONCHANGE = PlayerWeaponNotice;  ///< by a skill or out of the level
using GAMEPROTO_SC_NANO_WEAPONCHANGE = PlayerWeaponNotice;

/// Puts an effect on the weapon that a player has in hand.
struct GAMEPROTO_SC_ATTACH_QVWEAPON_FX : GAMEPROTO_CS_COMMON<GAMEPROTO_SC_ATTACH_QVWEAPON_FX, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;
    MessageText<29> m_Effect;
    MessageText<29> m_Socket;
    bool m_bFlag = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Text(m_Effect);
        ar.Text(m_Socket);
        ar.Flag(m_bFlag);
    }
};

// --- Slots and bags

/// One of the things that are mounted on a weapon. Clients know its lowest four bytes, and get them in an order of
/// their own.
template <class Archive>
void WeaponPartFields(Archive& ar, std::uint32_t& part) {
    std::uint32_t whole = 0;
    for (const unsigned shift : {0, 16, 8, 24}) {
        auto byte = static_cast<std::uint8_t>(part >> shift);
        ar.Bits(byte, 8);
        whole |= std::uint32_t{byte} << shift;
    }
    part = whole;
}

struct GAMEPROTO_SC_SET_WEAPONSLOT : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SET_WEAPONSLOT, Check::HostKey> {
    struct Slot {
        std::uint16_t m_nWeaponId = kNoWeapon;
        bool m_bFlag = false;
    };

    std::uint8_t m_nSlot = 0;  ///< in use
    std::array<Slot, 8> m_Slots;
    bool m_bBagChanged = false;
    std::int8_t m_nBag = -1;
    std::uint32_t m_nOptionFlags = 0;
    float m_fChangeTime = 0;
    std::uint32_t m_nValue = 0;
    std::array<std::uint32_t, 5> m_nParts{};  ///< what is mounted on the first weapon
    bool m_bRandomSelect = false;
    bool m_bLinkMode = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        for (Slot& slot : m_Slots) {
            ar.Bits(slot.m_nWeaponId, 16);
            ar.Flag(slot.m_bFlag);
        }
        ar.Flag(m_bBagChanged);
        ar.Bits(m_nBag, 8);
        ar.Bits(m_nOptionFlags, 32);
        ar.Float(m_fChangeTime);
        ar.Bits(m_nValue, 32);
        for (std::uint32_t& part : m_nParts) WeaponPartFields(ar, part);
        ar.Flag(m_bRandomSelect);
        ar.Flag(m_bLinkMode);
    }
};

/// Puts a weapon into a slot.
struct GAMEPROTO_CS_SET_WEAPONSLOT : GAMEPROTO_SC_COMMON<GAMEPROTO_CS_SET_WEAPONSLOT, Check::On> {
    std::uint8_t m_nSlot = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nWeaponId, 16);
    }
};

/// Changes to another bag.
struct GAMEPROTO_CS_WEAR_SACK_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_WEAR_SACK_REQ, Check::On> {
    std::int8_t m_nBag = -1;
    std::uint8_t m_nChecksumCount = 0;            ///< as the client says it: more than 8 are an offence
    MessageList<MessageText<16>, 8> m_Checksums;  ///< of how the weapons look, for each slot
    bool m_bLinkSlot2 = false;
    bool m_bLinkSlot0 = false;
    bool m_bKeepId = true;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBag, 8);
        const std::uint32_t count = ar.Count(m_Checksums, 8);
        if constexpr (Archive::kReads) m_nChecksumCount = static_cast<std::uint8_t>(count);
        ar.Elements(m_Checksums, count, [&](auto& checksum) { ar.Text(checksum); });
        ar.Flag(m_bLinkSlot2);
        ar.Flag(m_bLinkSlot0);
        ar.Flag(m_bKeepId);
    }
};

struct GAMEPROTO_CS_REQ_DROPWEAPON : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_REQ_DROPWEAPON, Check::On> {
    std::uint8_t m_nSlot = 8;
    std::uint16_t m_nClip = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSlot, 8);
        ar.Bits(m_nClip, 16);
    }
    std::uint8_t BodySum() const { return m_nSlot; }
};

/// A weapon lies on the ground.
struct GAMEPROTO_SC_DROPWEAPON : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DROPWEAPON, Check::Off> {
    HOBJECT m_hObject;
    std::uint16_t m_nWeaponHandle = kNoWeapon;
    std::uint16_t m_nWeaponId = kNoWeapon;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    std::uint8_t m_nValid = 1;
    std::uint8_t m_nPlayer = kNoPlayer;  ///< who has dropped it
    std::array<std::uint32_t, 5> m_nParts{};

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
        ar.Bits(m_nWeaponHandle, 16);
        ar.Bits(m_nWeaponId, 16);
        ar.Raw(m_vPosition);
        ar.Raw(m_rRotation);
        ar.Bits(m_nValid, 8);
        ar.Bits(m_nPlayer, 8);
        for (std::uint32_t& part : m_nParts) WeaponPartFields(ar, part);
    }
};

/// Shows where a weapon lies that carries a ghost's gauge.
struct GAMEPROTO_SC_DRAW_DROPWEAPON_POS : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_DRAW_DROPWEAPON_POS, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponHandle = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponHandle, 16);
    }
};

struct GAMEPROTO_CS_PICKUPWEAPONREQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_PICKUPWEAPONREQ, Check::On> {
    std::uint16_t m_nWeaponHandle = kNoWeapon;
    std::uint8_t m_nBag = 255;
    LTVector m_vPosition;  ///< of the player
    LTVector m_vWeaponPosition;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponHandle, 16);
        ar.Bits(m_nBag, 8);
        ar.Raw(m_vPosition);
        ar.Raw(m_vWeaponPosition);
    }
};

// --- Ammunition

struct GAMEPROTO_SC_SHOTINFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_SHOTINFO, Check::HostKey> {
    std::uint16_t m_nWeaponHandle = kNoWeapon;
    std::uint16_t m_nClip = 0;
    std::uint16_t m_nMaxClip = 0;
    std::uint16_t m_nReserve = 0;
    std::uint16_t m_nMaxReserve = 0;
    std::uint16_t m_nWeaponId = kNoWeapon;
    bool m_bItemBonus = false;
    bool m_bFullNotice = false;
    std::uint16_t m_nThrowMagazine = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nWeaponHandle, 16);
        ar.Bits(m_nClip, 16);
        ar.Bits(m_nMaxClip, 16);
        ar.Bits(m_nReserve, 16);
        ar.Bits(m_nMaxReserve, 16);
        ar.Bits(m_nWeaponId, 16);
        ar.Flag(m_bItemBonus);
        ar.Flag(m_bFullNotice);
        ar.Bits(m_nThrowMagazine, 16);
    }
};

struct GAMEPROTO_CS_AMMORELOAD : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AMMORELOAD, Check::On> {
    std::uint32_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nValue, 32);
    }
};

struct GAMEPROTO_CS_AI_AMMORELOAD : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_AI_AMMORELOAD, Check::On> {
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
    }
};

struct GAMEPROTO_CS_RELOAD_FINISH : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_RELOAD_FINISH, Check::On> {
    std::uint16_t m_nTime = 65535;  ///< ms that it took

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nTime, 16);
    }
};

/// Loads other bullets, or turns the double magazine.
struct BulletRequest : GAMEPROTO_CS_COMMON<BulletRequest, Check::On> {
    bool m_bOn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
    }
};

struct GAMEPROTO_CS_REQ_CHANGEBULLET : BulletRequest {};
struct GAMEPROTO_CS_REQ_CHANGEDUALMAG : BulletRequest {};

struct BulletNotice : GAMEPROTO_CS_COMMON<BulletNotice, Check::On> {
    bool m_bOn = false;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Bits(m_nPlayer, 8);
    }
};

using GAMEPROTO_SC_ACK_CHANGEBULLET = BulletNotice;
using GAMEPROTO_SC_ACK_CHANGEDUALMAG = BulletNotice;

// --- Sights and sensors

struct GAMEPROTO_CS_SNIPER_ZOOMIN : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SNIPER_ZOOMIN, Check::On> {
    std::uint16_t m_nZoom = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nZoom, 16);
    }
};

struct GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT, Check::On> {
    std::uint8_t m_nFirst = 255;
    std::uint8_t m_nSecond = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nFirst, 8);
        ar.Bits(m_nSecond, 8);
    }
};

struct GAMEPROTO_CS_SPECIALWEAPON_ATTACHSENSOR
    : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_SPECIALWEAPON_ATTACHSENSOR, Check::On> {
    MessageText<13> m_Name;
    HOBJECT m_hTarget;
    std::int16_t m_nValue = -1;
    std::uint8_t m_nIndex = 255;
    HOBJECT m_hSensor;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Text(m_Name);
        ar.Object(m_hTarget);
        ar.Bits(m_nValue, 16);
        ar.Bits(m_nIndex, 8);
        ar.Object(m_hSensor);
    }
};

// --- Weapons that are mounted in the level

/// Asks for the state of a mounted weapon.
struct GAMEPROTO_CS_INIT_MOUNTED_WEAPON_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_INIT_MOUNTED_WEAPON_REQ, Check::On> {
    HOBJECT m_hWeapon;
    std::uint8_t m_nIndex = 255;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hWeapon);
        ar.Bits(m_nIndex, 8);
    }
};

struct GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ : GAMEPROTO_CS_COMMON<GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ, Check::On> {
    HOBJECT m_hUser;
    HOBJECT m_hWeapon;
    std::uint8_t m_nIndex = 255;  ///< counts without an object

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hUser);
        ar.Object(m_hWeapon);
        ar.Bits(m_nIndex, 8);
    }
};
