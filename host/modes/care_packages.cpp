/*
 * Remembers for each slot which boxes the server has announced to that player, and has him ask for
 * them. Find gives the mode a place to send him to, and Touch asks once he is near. Asking removes
 * nothing: a box leaves the map only when Hear gets its destruction.
 */
#include "host/modes/care_packages.h"

#include "host/mode_play.h"
#include "protocol/items.h"
#include "protocol/pickups.h"

#include <algorithm>

namespace host {

void CarePackages::HearEverybody(std::uint32_t number) const {
    if (number == MSG_SC_AI2MODE_CAREPACKAGE_APPEAR) m_Ground.tell("A care package falls.");
}

void CarePackages::Hear(const MadeUpPlayer& player, std::uint32_t number, MessageReader message) {
    Taker& taker = m_Takers[player.Slot()];
    if (number == MSG_SC_DISTRIBUTIONBOX_RESPAWN) {
        const auto box = Read<GAMEPROTO_SC_DISTRIBUTIONBOX_RESPAWN>(message);
        taker.boxes[box.m_nBoxId] = box.m_vPosition;
    } else if (number == MSG_SC_DESTROY_DISTRIBUTIONBOX) {
        const auto box = Read<GAMEPROTO_SC_DESTROY_DISTRIBUTIONBOX>(message);
        // The erase comes first, so boxes that others took vanish too. Only the taker's own copy
        // is told, and only once.
        if (taker.boxes.erase(box.m_nBoxId) > 0 && box.m_nPlayer == player.Slot())
            m_Ground.tell(player.Who().name + " takes a care package.");
    }
}

std::optional<LTVector> CarePackages::Find(const MadeUpPlayer& player) const {
    const Taker& taker = m_Takers[player.Slot()];
    return taker.boxes.empty() ? std::nullopt : std::optional(taker.boxes.begin()->second);
}

void CarePackages::Touch(MadeUpPlayer& player) {
    Taker& taker = m_Takers[player.Slot()];
    const auto box =
        std::ranges::find_if(taker.boxes, [&](const auto& entry) { return ModePlay::IsNear(player, entry.second); });
    // Near a box he asks again every second until it is gone.
    if (box == taker.boxes.end() || player.Time() < taker.next) return;
    taker.next = player.Time() + 1;
    player.Say(MSG_CS_TOUCH_DISTRIBUTIONBOX, GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX{.m_nBoxId = box->first});
}

}  // namespace host
