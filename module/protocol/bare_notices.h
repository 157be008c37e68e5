// Notices whose number says it all. `Pack(MSG_SC_…)` alone writes the same.
#pragma once

#include "protocol/message_class.h"

struct BareNotice : GAMEPROTO_SC_COMMON<BareNotice, Check::Off> {
    template <class Archive>
    void Fields(Archive&) {}
};
using GAMEPROTO_SC_1000_DAMAGE_TO_NANOGHOST = BareNotice;  ///< a thousand more, as points for the player
using GAMEPROTO_SC_ACK_CANDEFUSEC4 = BareNotice;
using GAMEPROTO_SC_AMMORELOAD_CERTIFY = BareNotice;
using GAMEPROTO_SC_BUYTIMEEND = BareNotice;
using GAMEPROTO_SC_JUMA_ENDSKILL = BareNotice;
using GAMEPROTO_SC_NANO_REGAIN_HP_END = BareNotice;
using GAMEPROTO_SC_SETSOUNDITEM_INFO = BareNotice;
using GAMEPROTO_SC_SET_COMPLETPICKWEAPON = BareNotice;  ///< also answers a pick-up that was refused
