#include "player/client_talk.h"

#include "cheat/checks.h"
#include "player/player_obj.h"
#include "shell/globals.h"

#include <array>
#include <map>
#include <optional>

namespace {

// ms. Patience has an end: nobody gains by never acknowledging anything.
constexpr std::uint32_t kPatienceForLife = 10000;
constexpr std::uint32_t kPatienceForPlace = 3000;
constexpr std::uint32_t kPatienceForSide = 5000;
constexpr std::uint32_t kPatienceForMotion = 1000;

constexpr float kArrivalDistance = 100;  // a report from so near to the new place comes from there

struct Talk {
    std::uint32_t lastMessage = 0;  ///< clock, ms, like the other times
    int messages = 0;               ///< since the last one whose number was checked
    int respawns = 0;               ///< that the client hasn't acknowledged yet
    bool isWarped = false;          ///< and hasn't reported the new place yet
    LTVector place;                 ///< where the last respawn or warp has put the player
    std::uint32_t placed = 0;
    bool isTurned = false;
    std::uint32_t turned = 0;
    std::array<std::optional<std::uint32_t>, 2> motions;  ///< when each was seen last
    bool isMutant = false;                                ///< the player's side at the last message
    bool hasChangedSides = false;
    std::uint32_t sideChange = 0;
};
std::map<const CPlayerObj*, Talk> g_Talks;
std::pair<const CPlayerObj*, Talk*> g_LastTalk;  // each message asks for the same one several times

Talk& TalkWith(const CPlayerObj& player) {
    if (g_LastTalk.first != &player) g_LastTalk = {&player, &g_Talks[&player]};
    return *g_LastTalk.second;
}

bool IsWithin(std::uint32_t start, std::uint32_t length) { return g_pServer->Milliseconds() - start < length; }

}  // namespace

void ExpectRespawnAck(CPlayerObj& player) {
    Talk& talk = TalkWith(player);
    ++talk.respawns;
    talk.isWarped = false;
    talk.place = player.GetPosition();
    talk.placed = g_pServer->Milliseconds();
}

void ExpectArrival(CPlayerObj& player, const LTVector& place) {
    player.m_vReportedPos = player.m_vRespawnPos = place;
    RestartPlaceChecks(&player, place);
    Talk& talk = TalkWith(player);
    talk.isWarped = true;
    talk.place = place;
    talk.placed = g_pServer->Milliseconds();
}

void ExpectTurn(const CPlayerObj& player) {
    Talk& talk = TalkWith(player);
    talk.isTurned = true;
    talk.turned = g_pServer->Milliseconds();
}

bool TakeRespawnAck(CPlayerObj& player) {
    Talk& talk = TalkWith(player);
    if (talk.respawns == 0) return true;
    if (--talk.respawns > 0) return false;
    // What came in the meantime has moved him back to where he was.
    player.m_vReportedPos = talk.place;
    g_pServer->SetPosition(player.m_hObject, talk.place);
    return true;
}

bool SpeaksOfOldLife(const CPlayerObj& player) {
    const Talk& talk = TalkWith(player);
    return talk.respawns > 0 && IsWithin(talk.placed, kPatienceForLife);
}

bool SpeaksOfOldPlace(CPlayerObj& player, const LTVector& report) {
    if (SpeaksOfOldLife(player)) return true;
    Talk& talk = TalkWith(player);
    if (!talk.isWarped) return false;
    const bool hasArrived = VectorDistance(report, talk.place) <= kArrivalDistance;
    if (!hasArrived && IsWithin(talk.placed, kPatienceForPlace)) return true;
    talk.isWarped = false;
    if (hasArrived) RestartPlaceChecks(&player, report);
    return false;
}

bool HasJustChangedSides(const CPlayerObj& player) {
    const Talk& talk = TalkWith(player);
    return talk.hasChangedSides && IsWithin(talk.sideChange, kPatienceForSide);
}

bool MayNotKnowItsView(const CPlayerObj& player) {
    Talk& talk = TalkWith(player);
    return std::exchange(talk.isTurned, talk.isTurned && IsWithin(talk.turned, kPatienceForPlace));
}

bool MayStillMove(const CPlayerObj& player, Motion motion, bool isOn) {
    std::optional<std::uint32_t>& seen = TalkWith(player).motions[static_cast<std::size_t>(motion)];
    if (isOn) seen = g_pServer->Milliseconds();
    return seen && IsWithin(*seen, kPatienceForMotion);
}

void NoteMessage(const CPlayerObj& player) {
    Talk& talk = TalkWith(player);
    talk.lastMessage = g_pServer->Milliseconds();
    ++talk.messages;
    if (std::exchange(talk.isMutant, player.m_bNano) == player.m_bNano) return;
    talk.hasChangedSides = true;
    talk.sideChange = talk.lastMessage;
}

int TakeMessageCount(const CPlayerObj& player) { return std::exchange(TalkWith(player).messages, 0); }

std::uint32_t GetLastMessageTime(const CPlayerObj& player) { return TalkWith(player).lastMessage; }

void ForgetTalk(const CPlayerObj& player) {
    g_LastTalk = {};
    g_Talks.erase(&player);
}
