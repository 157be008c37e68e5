#include "player/dispatch.h"

#include <algorithm>

bool HandleRequest(std::span<const ClientRequest> requests, CPlayerObj& player, std::uint16_t number,
                   MessageReader message) {
    const auto request = std::ranges::lower_bound(requests, number, {}, &ClientRequest::number);
    if (request == requests.end() || request->number != number) return false;
    NoteMessage(player);
    const bool isRight = request->answer(player, message, request->flags);
    if (!isRight && (request->flags & kReportBroken) && !player.IsBeingKicked()) player.OnHackDetected(2, 5, number);
    return true;
}
