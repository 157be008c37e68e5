// What the server application, or the host player's client in its place, hears of a user who leaves during the match.
#pragma once

#include "engine/types.h"

class CCharacter;
struct GAMEPROTO_SC_HOST_USER_STAT;
struct UserInfo;

// Both a leaving user's record and the host's own begin with these three. They need the round manager.

void FillUserEarnings(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character, const UserInfo& user);
void FillUserCounters(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character, const UserInfo& user);
void FillUserBelongings(GAMEPROTO_SC_HOST_USER_STAT& stat, const CCharacter& character);

/// The whole record, to the host player or the server application, if he has a place in this match. His slot must still
/// be his own.
void ReportLeavingUser(CCharacter& character);
