// A request as the player's own client sends it: next in the sequence.
#pragma once

#include "player/player_obj.h"

template <class Message>
bool Request(CPlayerObj& player, bool (CPlayerObj::*handler)(MessageReader), Message message) {
    message.m_nSequence = static_cast<std::uint8_t>(player.m_nLastSequence + 1);
    MessageWriter writer;
    message.Write(writer);
    return (player.*handler)(writer);
}
