// Bags are changed and weapons dropped at the respawn point, before the first shot.

#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/table_searches.h"
#include "equipment/weapon.h"
#include "player/bag_rules.h"
#include "player/client_talk.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/room_info.h"

namespace {

// Sub-codes of the reports. The first three come from CheckBag, which can refuse the change;
// kWrongPickUp comes from CheckPickUp, which only reports.
enum Offence { kTooFar = 0, kAfterShot = 1, kAfterDrop = 2, kWrongPickUp = 3 };

constexpr float kUsualDistance = 2500;

const CFullbag& Option() { return GetCheckOption<CFullbag>(); }

/// Where bags are changed all over the map. The dead and who wait for a fight choose one for the next.
bool IsFree(const CPlayerObj& player, const UserInfo& user) {
    const int type = GetGameType();
    return !IsInPlay(player) || player.m_bNano || player.m_bFuryGhost || IsAIGameType(type) ||
           (g_pRoundMgr && g_pRoundMgr->m_bTeamsChanged) ||
           (type == kGameTypeGhostMatch && user.nTeam == GetRoomInfo()->nHiddenTeam);
}

bool IsNearRespawn(const CPlayerObj& player) {
    // The map's value is multiplied by 100 before it is compared with positions: 30 allows 3000
    // plus the tolerance, and the limit itself is still near. 0 selects kUsualDistance, so it
    // can't be used to allow no distance at all.
    const float metres = GetCurrentMapRow().Real("bag_distance");
    LTVector position;
    g_pServer->GetPosition(player.m_hObject, position);
    return VectorDistance(position, player.m_vRespawnPos) <=
           (metres != 0 ? metres * 100 : kUsualDistance) + Option().m_fDistTolerance;
}

// Logs the offence even when it is only counted. The result is that of ReportOptionHack, so
// changes go through until the player is reported.
bool Report(CPlayerObj& player, const UserInfo& user, Offence offence) {
    Option().LogHack(user, offence);
    return ReportOptionHack(Option(), &player, offence, player.m_FullbagInfo.m_nOffences);
}

}  // namespace

void HackFullbag::Reset(CPlayerObj* player) {
    fullbagInfo_t& info = player->m_FullbagInfo;
    info.m_bFired = info.m_bDropped = false;
    // The first shots after a reset are forgiven, see CountFire.
    info.m_bFireSkip = true;
    info.m_nSkippedShots = 0;
}

// Leaves m_nSkippedShots as it is, so shots skipped earlier still count when the skip is turned on
// again.
void HackFullbag::SetFireSkip(CPlayerObj* player, bool skip) { player->m_FullbagInfo.m_bFireSkip = skip; }

void HackFullbag::CountFire(CPlayerObj* player, bool melee, bool thrown) {
    if (melee) return;
    fullbagInfo_t& info = player->m_FullbagInfo;
    // Decided before the count goes up, so the shot that exceeds m_nSkipCountFire ends the skip
    // but is still forgiven itself. With a count of 2, three gun shots leave no mark and the
    // fourth sets m_bFired. A throw ends the skip and sets m_bFired at once.
    const bool isForgiven = info.m_bFireSkip && !thrown;
    if (thrown || (isForgiven && ++info.m_nSkippedShots > Option().m_nSkipCountFire)) {
        info.m_bFireSkip = false;
        info.m_nSkippedShots = 0;
    }
    if (!isForgiven) info.m_bFired = true;
}

void HackFullbag::MarkDropped(CPlayerObj* player) { player->m_FullbagInfo.m_bDropped = true; }

bool HackFullbag::CheckBag(CPlayerObj* player) {
    const CFullbag& option = Option();
    const UserInfo* const user = player ? GetUserInfoSlot(player->tCharacterIndex) : nullptr;
    // For a null player user is null too, and the condition ends before IsFree would dereference
    // them.
    if (!IsCheckActiveFor(option, player) || !user || IsFree(*player, *user) || SpeaksOfOldLife(*player)) return false;
    if (option.m_bCheckDist && GetGameType() != kGameTypeLimitedWeapons && !IsNearRespawn(*player))
        return Report(*player, *user, kTooFar);
    // Comes after the distance on purpose of order: game types skipped here are spared only the
    // checks of shots and drops.
    if (option.IsSkipMatchType(GetGameType())) return false;
    const fullbagInfo_t& info = player->m_FullbagInfo;
    if (option.m_bCheckFire && info.m_bFired) return Report(*player, *user, kAfterShot);
    if (option.m_bCheckDropWeapon && info.m_bDropped) return Report(*player, *user, kAfterDrop);
    return false;
}

void HackFullbag::CheckPickUp(CPlayerObj* player, std::uint16_t weaponHandle) {
    const CWeapon* const weapon = GetWeapon(weaponHandle);
    if (!IsCheckActiveFor(Option(), player) || !weapon || !weapon->m_pRecord) return;
    if (GetGameType() == kGameTypeLimitedWeapons && !IsForWeaponMap(*weapon->m_pRecord))
        ReportOptionHack(Option(), player, kWrongPickUp, player->m_FullbagInfo.m_nOffences);
}
