/*
 * Keeps for each player what his client has been told but may not have caught up with, so that
 * late messages are judged by what he could know. The Expect functions note such a notice; an
 * acknowledgement, a report from the new place or the end of patience settles it. Respawns and
 * warps share one place and one time, so the newer replaces the older.
 */
#include "player/client_talk.h"

#include "cheat/checks.h"
#include "player/player_obj.h"
#include "shell/globals.h"

#include <utility>

namespace {

// ms. Patience has an end: nobody gains by never acknowledging anything.
constexpr std::uint32_t kPatienceForLife = 10000;
constexpr std::uint32_t kPatienceForPlace = 3000;
constexpr std::uint32_t kPatienceForMotion = 1000;

constexpr float kArrivalDistance = 100;  // a report from so near to the new place comes from there

// The end is exclusive: with a length of 3000, 2999 ms still count and 3000 don't. Without a start
// nothing is running.
bool IsWithin(std::optional<std::uint32_t> start, std::uint32_t length) {
    return start && g_pServer->Milliseconds() - *start < length;
}

}  // namespace

void ExpectRespawnAck(CPlayerObj& player) {
    ClientTalk& talk = player.m_Talk;
    ++talk.respawns;
    ++talk.respawnNotices;
    talk.isWarped = talk.isWatching = false;
    talk.place = player.GetPosition();
    talk.placed = g_pServer->Milliseconds();
}

void ExpectObserverAck(CPlayerObj& player) {
    ++player.m_Talk.respawnNotices;
    player.m_Talk.isWatching = true;
}

void ExpectArrival(CPlayerObj& player, const LTVector& place) {
    player.m_vReportedPos = player.m_vRespawnPos = place;
    RestartPlaceChecks(&player, place);
    ClientTalk& talk = player.m_Talk;
    talk.isWarped = true;
    talk.place = place;
    talk.placed = g_pServer->Milliseconds();
}

void ExpectTurn(CPlayerObj& player) { player.m_Talk.turned = g_pServer->Milliseconds(); }

bool TakeRespawnAck(CPlayerObj& player) {
    ClientTalk& talk = player.m_Talk;
    if (talk.respawnNotices == 0) return false;
    --talk.respawnNotices;
    if (talk.respawns == 0) return true;
    // Told of two respawns, he answers twice: the first answer brings 2 to 1 and moves nobody, the
    // second brings 1 to 0 and puts him in place.
    if (--talk.respawns > 0) return false;
    // What came in the meantime has moved him back to where he was.
    player.m_vReportedPos = talk.place;
    g_pServer->SetPosition(player.m_hObject, talk.place);
    return true;
}

bool SpeaksOfOldLife(const CPlayerObj& player) {
    const ClientTalk& talk = player.m_Talk;
    // Running out of time leaves the count alone, so a late acknowledgement still finds its
    // respawn.
    return talk.respawns > 0 && IsWithin(talk.placed, kPatienceForLife);
}

bool SpeaksOfOldPlace(CPlayerObj& player, const LTVector& report) {
    if (SpeaksOfOldLife(player)) return true;
    ClientTalk& talk = player.m_Talk;
    if (!talk.isWarped) return false;
    const bool hasArrived = VectorDistance(report, talk.place) <= kArrivalDistance;
    // The mark outlives the excuse: between 3000 and 10000 ms a report from elsewhere is judged,
    // yet an arrival still restarts the checks.
    talk.isWarped = !hasArrived && IsWithin(talk.placed, kPatienceForLife);
    if (hasArrived) RestartPlaceChecks(&player, report);
    return !hasArrived && IsWithin(talk.placed, kPatienceForPlace);
}

bool MayNotKnowItsView(CPlayerObj& player) {
    std::optional<std::uint32_t>& turned = player.m_Talk.turned;
    // Read before the reset: turned at 0 and next asked at 5000, the answer is still true, then
    // false until another turn.
    const bool isTurned = turned.has_value();
    if (!IsWithin(turned, kPatienceForPlace)) turned.reset();
    return isTurned;
}

bool MayStillBoost(CPlayerObj& player, bool isOn) {
    std::optional<std::uint32_t>& seen = player.m_Talk.boost;
    if (isOn) seen = g_pServer->Milliseconds();
    return IsWithin(seen, kPatienceForMotion);
}

void NoteMessage(CPlayerObj& player) {
    ClientTalk& talk = player.m_Talk;
    talk.lastMessage = g_pServer->Milliseconds();
    ++talk.messages;
}

int TakeMessageCount(CPlayerObj& player) { return std::exchange(player.m_Talk.messages, 0); }
