// A user as the server application describes him: sixteen such blocks stand in the message of the room, and one in that
// of a late joiner. They carry the same fields, but for those that UserMessage decides.
#pragma once

#include "engine/message.h"

struct RoomInfo;
struct UserInfo;

enum class UserMessage { Room, LateJoin };

/// Into a new record. What the room has been told before decides which fields are there; the last user's tag option
/// goes into it.
void ReadUserBlock(MessageReader& message, UserMessage from, RoomInfo& room, UserInfo& user);

/// The one that SetSlotTeamIndex gets, for a user's number in the room. In most modes without teams each has his own.
int GetScoreBoardTeam(int gameType, int number);
