// Messages cross on their way. When a player comes to life or is put somewhere else, his client goes on for a moment as
// if nothing had happened. What it says then is no offence, and concerns nobody in the new life:
//
//     ExpectRespawnAck(player);                        // the client has just been told
//     if (SpeaksOfOldLife(player)) return;             // this was on its way
//
// Most requests leave that to the dispatcher: kOfThisLife in player/dispatch.h.
#pragma once

#include "engine/types.h"
#include "shell/pace.h"

#include <cstdint>
#include <optional>

class CPlayerObj;

/// What is known of it. Times are those of the clock, ms.
struct ClientTalk {
    std::uint32_t lastMessage = 0;
    int messages = 0;       ///< since the last one whose number was checked
    int respawns = 0;       ///< that the client hasn't acknowledged yet
    bool isWarped = false;  ///< and hasn't reported the new place yet
    LTVector place;         ///< where the last respawn or warp has put the player
    std::uint32_t placed = 0;
    std::optional<std::uint32_t> turned;
    std::optional<std::uint32_t> boost;  ///< when it was seen last
    Pace firstUpdates;                   ///< after the first
    int respawnNotices = 0;              ///< those for observers, too, that he may still acknowledge
    bool isWatching = false;             ///< he was told so last; in a captain match those who wait are alive
    std::optional<std::uint32_t> moved;  ///< when he was last seen to go somewhere else
    // How much faster than usual he was told to be.
    float courseSpeed = 1;
    float clawSpeed = 1;  ///< with that weapon in hand
};

// Whoever tells a client of something that changes what it should say.
void ExpectRespawnAck(CPlayerObj& player);
void ExpectObserverAck(CPlayerObj& player);                     ///< he only watches from now on
void ExpectArrival(CPlayerObj& player, const LTVector& place);  ///< after a warp, which isn't acknowledged
void ExpectTurn(CPlayerObj& player);                            ///< nor is one that turns him
/// Puts him where he is now. False: another respawn is on its way, or he was told of none.
bool TakeRespawnAck(CPlayerObj& player);

// Whoever judges what the client says.
bool SpeaksOfOldLife(const CPlayerObj& player);
bool SpeaksOfOldPlace(CPlayerObj& player, const LTVector& report);  ///< the checks begin anew with the first from there
bool MayNotKnowItsView(CPlayerObj& player);                         ///< for a while after a turn, and then once more

/// A boost goes on for his client when the server has just ended it. Ask at each report.
bool MayStillBoost(CPlayerObj& player, bool isOn);

void NoteMessage(CPlayerObj& player);      ///< each one, before its handler
int TakeMessageCount(CPlayerObj& player);  ///< since the last call
