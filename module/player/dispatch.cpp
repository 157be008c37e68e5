#include "player/dispatch.h"

#include "rules/participants.h"
#include "rules/practice.h"

#include <algorithm>

namespace {

bool OnlyWatches(const CPlayerObj& player) { return GetPresentUser(player.tCharacterIndex) && !PlaysInMatch(player); }

/// Whoever may not is no offender, and hears nothing: he may have asked before he died.
bool MayAsk(const CPlayerObj& player, unsigned flags) {
    if ((flags & (kOfPlayers | kOfLiving)) && OnlyWatches(player)) return false;
    if ((flags & kOfLiving) && !player.IsAlive()) return false;
    if ((flags & (kOfLiving | kOfFighters)) && player.m_Talk.isWatching) return false;
    return !(flags & kForPractice) || IsPractice();
}

}  // namespace

bool HandleRequest(std::span<const ClientRequest> requests, CPlayerObj& player, std::uint16_t number,
                   MessageReader message) {
    // Movement and aim, most of all that clients say, have low numbers.
    constexpr std::size_t kStart = 16;
    if (requests.size() > kStart && number <= requests[kStart - 1].number) requests = requests.first(kStart);
    const auto request = std::ranges::lower_bound(requests, number, {}, &ClientRequest::number);
    if (request == requests.end() || request->number != number) return false;
    NoteMessage(player);
    if (!MayAsk(player, request->flags)) return true;
    const bool isRight = request->answer(player, message, request->flags);
    if (!isRight && (request->flags & kReportBroken)) player.OnHackDetected(kSendsNonsense, 5, number);
    return true;
}
