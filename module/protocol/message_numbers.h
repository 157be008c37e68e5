// The number that every message between module and clients begins with, in 16 bits. message_list.inc lists them.
//
//   MSG_CS_  from a client             MSG_SBC_  to spectators
//   MSG_SC_  to clients (also MSC_SC_) MSG_CC_   about event controllers
//
// A few names mislead about the direction. Clients send MSG_SC_AI_ADD_REQ, MSG_SC_AIBURROWSITE_REQ,
// MSG_SC_DODGEZONEFIND, MSG_SC_JUMA_BOSSDESTROYOBJECT_REQ, MSG_SC_ZUMA_BOSS_DODIVE_REQ,
// MSG_SC_RACINGMODE_USER_TRICK_RIDE, MSG_SC_AI_COMBINE_ACK and MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_REQ.
#ifndef PROTOCOL_MESSAGE_NUMBERS_H
#define PROTOCOL_MESSAGE_NUMBERS_H

#include <cstdint>

enum MessageNumber : std::uint16_t {
#define MESSAGE(number, name) name = number,
#include "protocol/message_list.inc"
#undef MESSAGE
    MESSAGE_ID_NUM  ///< how many there are
};

/// For log lines. Answers a text for any number, also for one that no message has.
const char* GetMessageName(int number);

#endif
