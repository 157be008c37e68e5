// Notices that name nothing but one player or one object, or nothing at all.
#pragma once

#include "protocol/message_class.h"

struct PlayerNotice : GAMEPROTO_SC_COMMON<PlayerNotice, Check::Off> {
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
    }
};

using GAMEPROTO_SC_AICONTROLLER = PlayerNotice;  ///< whose client drives the computer players
using GAMEPROTO_SC_ATTACKSUCCESS_PLAYER = PlayerNotice;
using GAMEPROTO_SC_C4_CARRIEDBY = PlayerNotice;
using GAMEPROTO_SC_CANCEL_DEFUSE_C4 = PlayerNotice;
using GAMEPROTO_SC_CANCEL_SETUP_C4 = PlayerNotice;
using GAMEPROTO_SC_DAMAGE_CAMPING_REGION_UI_VIEWDAMAGE = PlayerNotice;
using GAMEPROTO_SC_ELECTRICATTACKEFFECT = PlayerNotice;
using GAMEPROTO_SC_INCREASE_DECIDE_NANO = PlayerNotice;
using GAMEPROTO_SC_NANOGHOST_END_EVE_OF_DEATH = PlayerNotice;
using GAMEPROTO_SC_NANOGHOST_EVE_OF_DEATH = PlayerNotice;
using GAMEPROTO_SC_SOCCER_CHANGE_UPDATE_USER = PlayerNotice;  ///< whose client moves the ball
using GAMEPROTO_SC_SOCCER_PICKUP_BALL = PlayerNotice;
using GAMEPROTO_SC_STUN_PLAYER = PlayerNotice;
using GAMEPROTO_SC_TANGO_HP_RESET = PlayerNotice;
using GAMEPROTO_SC_TEAMMATCH_ASSIST_NOTIFY = PlayerNotice;
using GAMEPROTO_SC_WIN_FALCUSTOM = PlayerNotice;  ///< has won the weapon of the level

struct ObjectNotice : GAMEPROTO_SC_COMMON<ObjectNotice, Check::Off> {
    HOBJECT m_hObject;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hObject);
    }
};

using GAMEPROTO_SC_DELAYTRIGGER_PLAYEFFECT = ObjectNotice;
using GAMEPROTO_SC_DELAYTRIGGER_PLAYSOUND = ObjectNotice;
using GAMEPROTO_SC_GET_MYWEAPON = ObjectNotice;  ///< the weapon in the player's own hand
using GAMEPROTO_SC_PARTS_DAMAGE = ObjectNotice;
using GAMEPROTO_SC_REMOVE_PARTS_ACK = ObjectNotice;
using GAMEPROTO_SC_WAVE_RESPAWN = ObjectNotice;  ///< the player himself

/// `Pack` with the number alone writes the same.
struct BareNotice : GAMEPROTO_SC_COMMON<BareNotice, Check::Off> {
    template <class Archive>
    void Fields(Archive&) {}
};
using GAMEPROTO_SC_1000_DAMAGE_TO_NANOGHOST = BareNotice;  ///< a thousand more, as points for the player
using GAMEPROTO_SC_ACK_CANDEFUSEC4 = BareNotice;
using GAMEPROTO_SC_AMMORELOAD_CERTIFY = BareNotice;
using GAMEPROTO_SC_BUYTIMEEND = BareNotice;
using GAMEPROTO_SC_FORCELEAVE_POLLINPROGRESS = BareNotice;  ///< for late joiners
using GAMEPROTO_SC_JUMA_ENDSKILL = BareNotice;
using GAMEPROTO_SC_NANO_REGAIN_HP_END = BareNotice;
using GAMEPROTO_SC_SETSOUNDITEM_INFO = BareNotice;
using GAMEPROTO_SC_SET_COMPLETPICKWEAPON = BareNotice;  ///< also answers a pick-up that was refused
