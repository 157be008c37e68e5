// Which handler answers which client message. A table of them is plain data, for the player and for each mode's player
// with messages of its own, in ascending order of their numbers:
//
//     constexpr ClientRequest kRequests[] = {
//         {MSG_CS_ANIM, Answer<&CPlayerObj::OnMsgAnim>, kReportBroken | kCheckSequence},
//         {MSG_CS_NANO_TRANSFORM_REQ, Answer<&CPlayerObj::OnNanoTransformReq>, kReportBroken},  // reads it itself
//         {MSG_CS_CREATE_SOCCERBALL_REQUEST, Answer<&CPlayerObj::OnCreateSoccerBall>},  // has nothing to read
//     };
//
// A handler is a member of the player's class, or a function that takes the player first. It had better get its message
// read: one with a float that is no number is then ignored, though it counts in the sequence and nobody is reported.
#pragma once

#include "player/client_talk.h"
#include "player/player_obj.h"
#include "protocol/message_class.h"
#include "protocol/number_check.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <span>
#include <type_traits>

enum RequestFlag : unsigned {
    kReportBroken = 0x1,   ///< whoever sends it with a wrong check byte is reported
    kCheckSequence = 0x2,  ///< for handlers that get the message read; those that read it check by themselves
    kSkipBroken = 0x4,     ///< a broken one isn't handled. The others are, with what could be read.
    kOwnNumbers = 0x8,     ///< the handler has an answer of its own to floats that are no numbers
    kOfThisLife = 0x10,    ///< what was said in the life before only counts in the sequence
    kOfPlayers = 0x20,     ///< the same for what somebody says who only watches the match
    kOfLiving = 0x40,      ///< and who is dead, or waits for a fight. Not for requests whose answer the client awaits.
    kForPractice = 0x80,   ///< and in every match that is no training, nor in a test room: such requests are for tools
    kOfFighters = 0x100,   ///< only captains who wait for a fight may not; the dead may have said it before

    kPlayed = kReportBroken | kCheckSequence | kOfThisLife | kOfPlayers,  ///< most of what players do
};

struct ClientRequest {
    std::uint16_t number;
    /// False when the message was broken.
    bool (*answer)(CPlayerObj& player, MessageReader message, unsigned flags);
    unsigned flags = 0;
};

template <class Message, class Player, class Handler>
bool AnswerRead(Handler handler, Player& player, MessageReader message, unsigned flags) {
    std::remove_const_t<Message> request;
    const bool isRight = request.Read(message);
    if (flags & kCheckSequence) player.CheckMessageSequence(request.m_nSequence);
    if (!isRight && (flags & kSkipBroken)) return false;
    if ((flags & kOfThisLife) && SpeaksOfOldLife(player)) return isRight;
    if ((flags & kOwnNumbers) || HasOnlyNumbers(request)) std::invoke(handler, player, request);
    return isRight;
}

// What a handler looks like decides what it gets.
template <class Player, class Result, class Message>
bool AnswerWith(Result (Player::*handler)(Message&), CPlayerObj& player, MessageReader message, unsigned flags) {
    return AnswerRead<Message>(handler, static_cast<Player&>(player), message, flags);
}
template <class Player, class Result, class Message>
bool AnswerWith(Result (*handler)(Player&, Message&), CPlayerObj& player, MessageReader message, unsigned flags) {
    return AnswerRead<Message>(handler, static_cast<Player&>(player), message, flags);
}
template <class Player>
bool AnswerWith(bool (Player::*handler)(MessageReader), CPlayerObj& player, MessageReader message, unsigned) {
    return (static_cast<Player&>(player).*handler)(message);
}
template <class Player>
bool AnswerWith(void (Player::*handler)(MessageReader), CPlayerObj& player, MessageReader message, unsigned) {
    (static_cast<Player&>(player).*handler)(message);
    return true;
}
template <class Player, class Result>
bool AnswerWith(Result (Player::*handler)(), CPlayerObj& player, MessageReader, unsigned) {
    (static_cast<Player&>(player).*handler)();
    return true;
}
template <class Player, class Result, class Message>
bool AnswerWith(Result (*handler)(Player*, Message&), CPlayerObj& player, MessageReader message, unsigned flags) {
    const auto withAddress = [=](Player& self, Message& request) { handler(&self, request); };
    return AnswerRead<Message>(withAddress, static_cast<Player&>(player), message, flags);
}
template <class Player>
bool AnswerWith(bool (*handler)(Player&, MessageReader), CPlayerObj& player, MessageReader message, unsigned) {
    return handler(static_cast<Player&>(player), message);
}
template <class Player>
bool AnswerWith(void (*handler)(Player&, MessageReader), CPlayerObj& player, MessageReader message, unsigned) {
    handler(static_cast<Player&>(player), message);
    return true;
}
template <class Player>
bool AnswerWith(void (*handler)(Player&), CPlayerObj& player, MessageReader, unsigned) {
    handler(static_cast<Player&>(player));
    return true;
}

template <auto kHandler>
bool Answer(CPlayerObj& player, MessageReader message, unsigned flags) {
    return AnswerWith(kHandler, player, message, flags);
}

/// For a static_assert beside a table.
constexpr bool IsInOrder(std::span<const ClientRequest> requests) {
    return std::ranges::adjacent_find(requests, std::ranges::greater_equal{}, &ClientRequest::number) == requests.end();
}

/// Finds the message's handler, runs it, and reports the player when it says so. `message` stands behind the number.
/// False when the table doesn't have the number.
bool HandleRequest(std::span<const ClientRequest> requests, CPlayerObj& player, std::uint16_t number,
                   MessageReader message);
