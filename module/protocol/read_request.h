// How rules, managers and sub-systems read what a client sends them. Players' requests are read in player/dispatch.h.
#pragma once

#include "engine/message.h"
#include "protocol/number_check.h"

#include <optional>

/// From behind the message's number. Nothing when it is cut, has a wrong check byte, or a float that is no number:
///
///     const auto request = ReadRequest<GAMEPROTO_CS_JUMPSTAND_TRY_USE>(message);
///     if (!request || !IsJumpStand(request->m_hStand)) return;
///
/// What the numbers mean is still the reader's to check: slots, indices, handles, and who may ask.
template <class Message>
std::optional<Message> ReadRequest(MessageReader message) {
    std::optional<Message> request(std::in_place);
    if (!request->Read(message) || !HasOnlyNumbers(*request)) request.reset();
    return request;
}
