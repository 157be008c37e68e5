// Weapons of killers that their victims may scan, and marks on the map.

#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/item_ability.h"
#include "player/player_obj.h"
#include "protocol/match_course.h"
#include "protocol/movement.h"
#include "protocol/player_requests.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace {

int Round(float value) { return TruncateToInt32(value + 0.5); }

// Rounds to whole seconds before it multiplies, so 2.6 s become 3000 ms and 0.4 s become 0.
std::uint32_t RoundToMilliseconds(float seconds) { return static_cast<std::uint32_t>(Round(seconds)) * 1000; }

/// Soon after the death, and not too often.
bool Scan(CPlayerObj& player, const UserInfo& user) {
    // Time since the death that m_ScannedWeapon recorded. A scan at exactly the end of the window
    // is already too late.
    const std::uint32_t elapsed = g_pServer->Milliseconds() - player.m_ScannedWeapon.m_nDeathTime;
    const WeaponBute* const weapon = GetWeaponBute(user.nScanWeapon);
    if (elapsed >= player.GetVvipScanWindow() || !weapon) return false;
    // A limit of 0 refuses every scan. Only a granted scan is counted, so refusals use up nothing.
    if (g_pRoundMgr->GetRequestCount(user.nUserNumber) >= player.GetVvipScanLimit()) return false;
    g_pRoundMgr->AddRequestCount(user.nUserNumber);
    player.m_ScannedWeapon.m_nWeaponId = weapon->WeaponId;
    player.m_ScannedWeapon.m_nSlot = weapon->TargetSlot;
    return true;
}

}  // namespace

void CPlayerObj::OnVvipScan(const GAMEPROTO_CS_VVIP_SCAN&) {
    const UserInfo* const user = GetPresentUser(tCharacterIndex);
    if (!user || !g_pRoundMgr) return;
    // On a refusal the weapon and slot in m_ScannedWeapon keep their old values, so m_bReady
    // decides whether they may be used.
    m_ScannedWeapon.m_bReady = Scan(*this, *user);
    // Sent for refusals too. The count is read after Scan and so includes the scan just granted.
    SendToClient(Pack(MSG_SC_VVIP_SCAN_RES, GAMEPROTO_SC_VVIP_SCAN{.m_nScans = static_cast<std::uint8_t>(
                                                                       g_pRoundMgr->GetRequestCount(user->nUserNumber)),
                                                                   .m_bSuccess = m_ScannedWeapon.m_bReady}),
                 m_hClient);
}

/// A refusal is only for the player himself.
void CPlayerObj::OnVvipThere(const GAMEPROTO_CS_VVIP_THERE& request) {
    const CWeapon* const weapon = GetActiveWeapon();
    const WeaponBute* const record = weapon ? weapon->m_pRecord : nullptr;
    // Without a marker ability on the active weapon there is no answer at all, not even a refusal.
    if (!record || !ContainsByte10(record->VVIPBuffFlag, kAbilityMarker)) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    // A refusal leaves m_nMarkerTime alone, so asking too early doesn't prolong the wait. With an
    // interval of 5000 and a marker at 10000, 15000 is refused and 15001 granted.
    if (now - m_ScannedWeapon.m_nMarkerTime <= GetVvipMarkerInterval())
        return SendToClient(Pack(MSG_SC_VVIP_THERE_RES, GAMEPROTO_SC_VVIP_THERE{}), m_hClient);
    m_ScannedWeapon.m_nMarkerTime = now;
    SendToClient(Pack(MSG_SC_VVIP_THERE_RES, GAMEPROTO_SC_VVIP_THERE{.m_vPosition = request.m_vPosition,
                                                                     .m_nPlayer = tCharacterIndex,
                                                                     .m_bGranted = true,
                                                                     .m_nTeam = GetTeamOfSlotIndex(tCharacterIndex)}),
                 {});
}

// ---- What his items allow

int CPlayerObj::GetVvipScanLimit() {
    // Without the ability the limit is 0, which makes Scan refuse.
    const HostRow row = FindItemAbility(*this, kAbilityScan);
    return row ? Round(row.Real("value_1")) : 0;
}

// Comes from the same ability as the limit: value_1 is the number of scans, value_2 the window in
// seconds.
std::uint32_t CPlayerObj::GetVvipScanWindow() {
    return RoundToMilliseconds(FindItemAbility(*this, kAbilityScan).Real("value_2"));
}

std::uint32_t CPlayerObj::GetVvipMarkerInterval() {
    return RoundToMilliseconds(FindItemAbility(*this, kAbilityMarker, true).Real("value_2"));
}
