// A request as the player's own client sends it: next in the sequence.
#pragma once

#include "player/dispatch.h"

/// What the dispatcher does with the handler's row.
template <class Result, class Argument, class Message>
bool Request(CPlayerObj& player, Result (CPlayerObj::*handler)(Argument), Message message,
             unsigned flags = kCheckSequence | kSkipBroken) {
    message.m_nSequence = static_cast<std::uint8_t>(player.m_nLastSequence + 1);
    MessageWriter writer;
    message.Write(writer);
    return AnswerWith(handler, player, writer, flags);
}
