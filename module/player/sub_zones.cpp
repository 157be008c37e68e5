// A state begins when a client acknowledges its respawn, and ends once the player has left the zone; bots have none.
#include "player/sub_zones.h"

#include "player/player_obj.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/sub_zone.h"

namespace {

// Keeps track of whether a human player is still in an acceleration zone after respawning.
// ReportSubZonePosition starts the state in the player's m_SubZone and asks the zone manager for
// m_nZone. UpdatePlayerSubZoneState asks again later and clears m_bEntered once IsStillInSubZone
// finds the player gone.
bool HasState(const CPlayerObj* player) { return player && !player->m_bAIObject && !player->IsComputerPlayer(); }

bool IsInZone(const CPlayerObj& player) { return CSubZoneMgr::GetInstance().IsInAccelerationZone(player.m_hObject); }

}  // namespace

void ReportSubZonePosition(CPlayerObj* player, const LTVector& position) {
    if (!player) return;
    SubZoneState& state = player->m_SubZone;
    state.m_bEntered = IsSubZoneGameType() && HasState(player);
    if (!state.m_bEntered) return;
    state.m_vPosition = position;
    state.m_nZone = IsInZone(*player);
}

bool IsSubZoneEntered(const CPlayerObj* player) { return HasState(player) && player->m_SubZone.m_bEntered; }

bool IsOutsideSubZoneProtection(const CPlayerObj* player) {
    return !IsSubZoneEntered(player) || !player->m_bRespawnAck;
}

bool IsStillInSubZone(CPlayerObj* player) {
    if (!player || player->m_SubZone.m_nZone == 0) return false;
    // A set move-state flag counts as being inside, whatever the zone manager says. Once both
    // fail, m_nZone becomes 0 and later calls return false until a new report sets it.
    if (IsInZone(*player) || player->GetMoveStateFlag()) return true;
    player->m_SubZone.m_nZone = 0;
    return false;
}

bool UpdatePlayerSubZoneState(CPlayerObj* player) {
    if (IsOutsideSubZoneProtection(player)) return true;
    SubZoneState& state = player->m_SubZone;
    // A set m_bSkipNext is used up by one call, which leaves m_bEntered alone, so the next call
    // checks the zone as usual.
    if (IsOneOf(GetGameType(), kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM) && state.m_bSkipNext) {
        state.m_bSkipNext = false;
        return false;
    }
    if (IsStillInSubZone(player)) return true;
    state.m_bEntered = false;
    return false;
}
