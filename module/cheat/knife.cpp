// How far a knife reaches.

#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/weapon_bute.h"
#include "player/attack.h"
#include "player/player_obj.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

// Judges a blade's hit by the distance between shooter and target, and counts twisted necks.
// InitPlayer has to run for each map, as it notes whether Check skips that map. NoteCarry keeps
// the greatest distance that a player may be carried between two reports, and Check adds it to the
// blade's reach.
enum Offence { kTooFar = 0, kTwistedNecks = 1 };

const CKnifeHack& Option() { return GetCheckOption<CKnifeHack>(); }

bool IsBlade(const WeaponBute& weapon) {
    return weapon.WeaponClass == kWeaponClassKnife || weapon.GunAttributes[kRightClickFlags] == WeaponFlag::Stab;
}

/// Of its farthest blow, whichever that is.
float GetReach(const WeaponBute& weapon) {
    // Starts at 0, so a negative range can't lower it: 150 and 180 here and 200 in an array give
    // 200.
    float reach = std::max({0.0f, weapon.GunKnifeRange, weapon.KnifeLinkAttackRange});
    for (const auto& ranges : {weapon.KnifeNormalRange, weapon.KnifeBigshotRange, weapon.KnifeNormalRange2,
                               weapon.KnifeBigshotRange2, weapon.SelectKnifeAttackRange})
        reach = std::max(reach, std::ranges::max(ranges));
    return reach;
}

/// From one report to the next.
float GetCarryDistance(CPlayerObj& player) {
    constexpr float kReportTime = 0.1f;  // seconds
    if (player.m_Carry.m_bFlight && player.m_Carry.IsAt(player.GetPosition()))
        return std::sqrt(kMuzzleDistanceSqr);  // no attack begins farther away
    // A limit of 800 units a second adds 80.
    return GetDashSpeedLimit(player) * kReportTime;
}

}  // namespace

void HackKnife::InitPlayer(CPlayerObj* player) {
    player->m_KnifeHackInfo.m_bPassMap = Lists(Option().m_PassMapIndex, GetCurrentMapIndex());
}

bool HackKnife::IsWithinPositionGap(float distanceSqr) {
    // The option is compared with a squared distance: 10000 allows a gap of 100.
    return Option().IsActive() && distanceSqr <= static_cast<float>(Option().m_nPositionGap);
}

bool HackKnife::Check(CPlayerObj* player, const LTVector& shooter, std::uint16_t weaponId, const LTVector& target,
                      bool melee) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!IsCheckActiveFor(Option(), player) || !melee || !weapon || !IsBlade(*weapon)) return false;
    knifeHackInfo_t& info = player->m_KnifeHackInfo;
    if (info.m_bPassMap || !GetUserInfoSlot(player->tCharacterIndex)) return false;

    // Comes before the reach is added up, so that this moment's carrying counts.
    NoteCarry(player);
    const float reach = GetReach(*weapon) + info.m_fCarried;
    const float tolerance = Option().m_fDistTolerance * 100;
    // Squares are added, not lengths: reach 200 and tolerance 100 allow the root of 50000, about
    // 224 units, not 300.
    if (VectorDistanceSqr(shooter, target) <= reach * reach + tolerance * tolerance) return false;
    return ReportOptionHack(Option(), player, kTooFar, info.m_nOffences);
}

void HackKnife::NoteCarry(CPlayerObj* player) {
    float& carried = player->m_KnifeHackInfo.m_fCarried;
    carried = std::max(carried, GetCarryDistance(*player));
}

void HackKnife::CountTwistNeck(CPlayerObj* player) {
    const int limit = Option().m_nTwistNeckDetectCount;
    if (!IsCheckActiveFor(Option(), player) || limit == -1) return;
    knifeHackInfo_t& info = player->m_KnifeHackInfo;
    // With a limit of 3 the first four calls count and the fifth reports. The count then stays at
    // 4, so later calls report too.
    if (info.m_nTwistedNecks <= limit)
        ++info.m_nTwistedNecks;
    else
        ReportOptionHack(Option(), player, kTwistedNecks, info.m_nOffences, true);
}
