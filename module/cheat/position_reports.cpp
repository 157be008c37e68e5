// Where a player says that he is: through walls, too high, in the air for too long, outside the level.

#include "ai/level/ladder_area.h"
#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "cheat/position_steps.h"
#include "modes/kings/kings.h"
#include "modes/nano/vazu6/vazu6.h"
#include "player/carry.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "world/moving_part.h"
#include "world/sub_zone.h"

#include <cmath>
#include <limits>

namespace {

// Judges the positions that a player's own client reports. PushPosition stores each one and, where
// the host checks, sends it through CheckHostMovement, which looks for wind, carrying, walls,
// ground and flight in that order. IsInAir sets the take-off height and CheckFlight measures from
// it, so both depend on Land to clear the jump. CheckLevitation and CheckDamageZoneBox work on the
// movement report itself. Wall passes have their own count, and the other findings end in Report.
enum Offence {
    kWallPass = 5,
    kNanoJump = 6,
    kJump = 7,
    kFly = 8,
    kJumpInZone = 11,
    kFlyInZone = 12,
    kLevitation = 14,
    kOutsideZone = 15,
};

constexpr int kCertain = 99;           // offences after which one more is over any limit
constexpr int kOldestZoneVersion = 3;  // of the level's box; what older clients send can't be relied on

const CCheckUserPositionHackOption& Option() { return GetCheckOption<CCheckUserPositionHackOption>(); }

// The counter is the one that clients' jump and fly findings add to, so offences of different
// kinds sum up.
void Report(CPlayerObj& player, Offence offence) {
    ReportOptionHack(Option(), &player, offence, player.m_UserPositionHackInfo.m_nOffences);
}

// Zeros in the two ratios mean that no zone has been met since take-off. AddZone and CheckFlight
// raise them with std::max, so the first real value replaces them.
void Land(CheckUserPositionHackInfo_t& info, float height) {
    info.m_fTakeOffHeight = height;
    info.m_fZoneRatio = info.m_fJumpRate = 0;
    info.m_nAirbornePackets = 0;
    info.m_bOnGround = true;
}

/// The first reports after a reset or a detection only count.
bool IsPassed(CheckUserPositionHackInfo_t& info) {
    // With a limit of 5, five reports are let through and the sixth is judged. The cast makes -1
    // the largest unsigned number, so practically all are let through. CheckLevitation draws on
    // the same count.
    if (info.m_nPassedPackets >= static_cast<std::uint32_t>(Option().m_nMaxPassPositionCount)) return false;
    ++info.m_nPassedPackets;
    // The height of 0 does no harm: with m_bOnGround set, IsInAir takes the real height at the
    // first report from the air.
    Land(info, 0);
    return true;
}

/// How much higher and longer than elsewhere one jumps in the player's zone; none where that can't be told.
std::optional<float> GetZoneRatio(const CPlayerObj& player) {
    if (player.m_tCurrentRegion->m_bNoZone) return 1.0f;  // another kind of volume
    const float gravity = std::abs(player.m_tCurrentRegion->m_vGravity.y);
    if (std::abs(Option().m_fSubGravityValue) < 0.0001f || gravity < 0.0001f) return {};
    // Weaker gravity gives a higher ratio: with an option value of 1, half the usual gravity
    // yields 2.
    return Option().m_fSubGravityValue * kUsualGravity / gravity;
}

void AddZone(const CPlayerObj& player, CheckUserPositionHackInfo_t& info) {
    // The highest ratio of the jump is kept. Who leaves a zone of 2 for one of 1 is still allowed
    // 2 until he lands. A ratio that can't be told counts as 1.
    info.m_fZoneRatio = std::max(info.m_fZoneRatio, GetZoneRatio(player).value_or(1));
    info.m_fJumpRate = std::max(info.m_fJumpRate, player.m_tCurrentRegion->m_fJumpHeightRate);
}

/// Whoever still rises has just left the ground, or passes an edge, and what has thrown him up takes him on.
void TouchGround(const CPlayerObj& player, CheckUserPositionHackInfo_t& info) {
    // Land clears both values, so they are set aside for the case that he still rises.
    const float zoneRatio = info.m_fZoneRatio, jumpRate = info.m_fJumpRate;
    Land(info, info.m_vPosition.y);
    if (info.m_vPosition.y <= info.m_vPreviousPos.y) return;
    info.m_fZoneRatio = zoneRatio;
    info.m_fJumpRate = jumpRate;
    AddZone(player, info);
}

/// Whether the report may come from thin air at all.
bool IsInAir(CPlayerObj& player) {
    CheckUserPositionHackInfo_t& info = player.m_UserPositionHackInfo;
    if (player.m_tCurrentRegion->m_bWater || g_pPhysics->StandsOn(player.m_hObject) ||
        g_pLadderAreaTable->IsInLadderArea(info.m_vPosition) || IsOnMovingPart(info.m_vPosition, GetDims(player))) {
        TouchGround(player, info);
        return false;
    }
    // Ground up to m_fMaxStandOnDistance below him counts as standing.
    const LTVector below = info.m_vPosition - LTVector{0, Option().m_fMaxStandOnDistance, 0};
    if (g_pPhysics->IsPathBlocked(player.m_hObject, info.m_vPosition, below)) {
        TouchGround(player, info);
        return false;
    }
    // The first report from the air only fixes the take-off height. If it says 100 and the next
    // says 150, CheckFlight sees a rise of 50.
    if (!info.m_bOnGround) return true;
    info.m_fTakeOffHeight = info.m_vPosition.y;
    info.m_bOnGround = false;
    AddZone(player, info);  // he may leave it with this jump
    return false;
}

void CheckFlight(CPlayerObj& player, bool nano) {
    const CCheckUserPositionHackOption& option = Option();
    CheckUserPositionHackInfo_t& info = player.m_UserPositionHackInfo;
    ++info.m_nAirbornePackets;
    const bool isInZone = static_cast<bool>(g_pServer->ContainersOf(player.m_hObject).front());
    // Outside a container the ratio is 1. Inside, it may be missing, and then neither a normal
    // jump nor the length of the flight is judged.
    const auto zone = isInZone ? GetZoneRatio(player) : 1.0f;
    info.m_fZoneRatio = std::max(info.m_fZoneRatio, zone.value_or(1));
    // The floor of 1 keeps a region with a lower rate from shrinking the allowed height.
    info.m_fJumpRate = std::max({info.m_fJumpRate, player.m_tCurrentRegion->m_fJumpHeightRate, 1.0f});
    std::optional<Offence> jump;
    const float rise = info.m_vPosition.y - info.m_fTakeOffHeight;
    if (rise > 0) {
        if (!nano && !zone) return;
        // A normal limit of 100 with a zone ratio of 2 and a jump rate of 1.5 allows 300. The nano
        // limit ignores the zone ratio and takes only the jump rate.
        const float allowed = nano ? option.m_fMaxNanoJumpHeight : option.m_fMaxNormalJumpHeight * info.m_fZoneRatio;
        if (rise > allowed * info.m_fJumpRate) {
            // The next reports are let through again, and IsPassed lands him in the record, so one
            // jump isn't reported with every packet.
            info.m_nPassedPackets = 0;
            if (SkipDetection(player) != Skip::Dropped) jump = nano ? kNanoJump : isInZone ? kJumpInZone : kJump;
        }
    }
    if (!zone) return;
    // With 30 packets and a ratio of 1.25 the product is 37.5, so the 38th report in the air is
    // over. A count of -1 becomes the largest unsigned number and leaves flights practically
    // unlimited.
    const auto longest =
        static_cast<double>(static_cast<std::uint32_t>(option.m_nMaxFlyPacketCount)) * info.m_fZoneRatio;
    // A flight that lasts too long takes precedence over a jump that is too high, so a report
    // leads to one offence at most.
    if (info.m_nAirbornePackets > std::floor(longest)) {
        info.m_nPassedPackets = 0;
        Report(player, isInZone ? kFlyInZone : kFly);
    } else if (jump) {
        Report(player, *jump);
    }
}

/// Whom a zone throws up may go on as high as that takes him, until he lands.
void BeCarriedByWind(CheckUserPositionHackInfo_t& info) {
    Land(info, info.m_vPosition.y);
    info.m_bOnGround = false;
    // An infinite rate makes the allowed height infinite. The length of the flight is still
    // judged, since it depends on the zone ratio alone.
    info.m_fJumpRate = std::numeric_limits<float>::infinity();
}

void CheckHostMovement(CPlayerObj& player, bool nano) {
    CheckUserPositionHackInfo_t& info = player.m_UserPositionHackInfo;
    // IsPassed comes first, so reports on exempt maps use up the count as well.
    if (IsPassed(info) || info.m_bPositionPassMap) return;
    if (CSubZoneMgr::GetInstance().IsInAccelerationZone(player.m_hObject) || IsAtKingsJumpSpot(info.m_vPosition))
        return BeCarriedByWind(info);
    if (IsCarriedAt(player, info.m_vPosition)) return Land(info, info.m_vPosition.y);
    // The probe is swept only if he has moved, and ways through moved parts are exempt. For a
    // player already reported, a blocked way ends the check without being counted. Otherwise,
    // below the wall limit, the report goes on to the air check.
    if (info.m_vPreviousPos != info.m_vPosition &&
        g_pPhysics->IsPathBlocked(info.m_hProbe, info.m_vPreviousPos, info.m_vPosition) &&
        !IsWayThroughMovedPart(info.m_vPreviousPos, info.m_vPosition, GetDims(player)) &&
        (player.m_bHackReported || CountWallPass(player, kWallPass)))
        return;
    if (IsInAir(player)) CheckFlight(player, nano);
}

/// One report more in which a value stays as it was, or one less.
void CountStill(float& last, float now, float tolerance, int& still) {
    // std::exchange stores the new value and compares the old one. With a tolerance of 1, the
    // heights 50, 50.5, 50.2 and 60 after a last height of 0 give counts of 0, 1, 2 and 1. A
    // change takes back one step and doesn't clear the count.
    if (std::abs(std::exchange(last, now) - now) <= tolerance)
        ++still;
    else if (still > 0)
        --still;
}

bool IsMovedByAIMode(CPlayerObj& player) {
    return IsAIGameType(GetGameType()) && (player.QueryRuleForPlayer() || player.IsAlwaysFalse189());
}

bool CanLevitate(CPlayerObj& player, const LTVector& position) {
    const SubZoneProps& zone = *player.m_tCurrentRegion;
    return !IsMovedByAIMode(player) && !(GetGameType() == kGameTypeVazu6 && IsCutCoolingDown(&player)) &&
           !CSubZoneMgr::GetInstance().IsInAccelerationZone(player.m_hObject) && !zone.m_bWater &&
           !zone.m_bSurfaceOfWater && !g_pLadderAreaTable->IsInLadderArea(position);
}

void OnLevitation(CPlayerObj& player) {
    CheckUserPositionHackInfo_t& info = player.m_UserPositionHackInfo;
    // Counted before the skip is asked, so a dropped detection still brings the final count
    // nearer.
    ++info.m_nLevitations;
    if (SkipDetection(player) == Skip::Dropped) return;
    // With a final count of 3, the first two levitations only raise m_bLevitating and the third is
    // reported. The flag keeps one long hover from counting again with every report.
    if (info.m_nLevitations < Option().m_nFinalHackCount) {
        info.m_bLevitating = true;
        return;
    }
    // Lifts the shared counter so that this single report is enough.
    info.m_nOffences = kCertain;
    Report(player, kLevitation);
}

}  // namespace

void HackCheckUserPosition::PushPosition(CPlayerObj* player, const LTVector& position) {
    if (!IsCheckActiveFor(Option(), player)) return;
    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    info.m_vPreviousPos = std::exchange(info.m_vPosition, position);
    // The checks read m_tCurrentRegion, so the zone must be brought up to date before them.
    // Positions are stored even without the host's check, because the clients' findings and the
    // freeze check use them.
    player->UpdateCurrentZone();
    if (info.m_bHostCheck && player->IsAlive()) CheckHostMovement(*player, player->m_bNano);
}

void HackCheckUserPosition::CheckLevitation(CPlayerObj* player, const GAMEPROTO_CS_VELANDROT& report) {
    const CCheckUserPositionHackOption& option = Option();
    if (!IsCheckActiveFor(option, player) || option.m_nLevitationCheckCount == -1 || !player->IsAlive()) return;
    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    if (IsCarriedAt(*player, report.m_vPosition)) {
        info.m_nSameHeight = info.m_nSameSpeed = 0;
        return;
    }
    // IsPassed stands after the exemptions for map and scene, so those reports don't use up its
    // count.
    if (info.m_bPassMap || info.m_bPositionPassMap || info.m_nEventScene == 1 || IsPassed(info) ||
        !CanLevitate(*player, report.m_vPosition))
        return;

    if (player->m_bSuperJump || report.m_bReset || !report.m_bMoveState) info.m_nSameHeight = info.m_nSameSpeed = 0;
    if (player->m_bSuperJump) return;
    // A report without m_bMoveState ends the hover. The same report has cleared both counts above,
    // so the next hover starts from zero.
    if (!report.m_bMoveState) info.m_bLevitating = false;
    if (!report.m_bMoveState || info.m_bLevitating) return;

    const float allowance = report.m_fHeight * 100;
    CountStill(info.m_fLastVerticalSpeed, report.m_vReference.y, allowance + option.m_fVelocityGapLimit,
               info.m_nSameSpeed);
    CountStill(info.m_fLastHeight, report.m_vPosition.y, allowance + option.m_fPositionGapLimit, info.m_nSameHeight);
    // One steady value is enough, be it height or vertical speed. With a limit of 20, a count of
    // 21 is a levitation.
    if (std::max(info.m_nSameSpeed, info.m_nSameHeight) > option.m_nLevitationCheckCount) OnLevitation(*player);
}

void HackCheckUserPosition::OnDamageZoneBox(CPlayerObj* player, const GAMEPROTO_CS_DZBOXSIZE& message) {
    if (!IsCheckActiveFor(Option(), player)) return;
    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    info.m_vZoneMin = message.m_vMin;
    info.m_vZoneMax = message.m_vMax;
    info.m_nZoneVersion = static_cast<int>(message.m_nVersion);
    // Until this is set, neither CheckDamageZoneBox nor IsInOwnBox uses the box. A later message
    // replaces the box and its version.
    info.m_bZoneReceived = true;
    PrintLog(PrintLevel::Information, "[DZBox1]CharIndex:%d, Min.x:%f, Min.y:%f, Min.z:%f", player->tCharacterIndex,
             info.m_vZoneMin.x, info.m_vZoneMin.y, info.m_vZoneMin.z);
    PrintLog(PrintLevel::Information, "[DZBox2]Max.x:%f, Max.y:%f, Max.z:%f, DZVer:%d", info.m_vZoneMax.x,
             info.m_vZoneMax.y, info.m_vZoneMax.z, info.m_nZoneVersion);
    if (info.m_nZoneVersion < 1)
        PrintLog(PrintLevel::Information, "Use the Old Version DamageZone.. Not detect hacking..");
}

void HackCheckUserPosition::CheckDamageZoneBox(CPlayerObj* player, const GAMEPROTO_CS_VELANDROT& report) {
    const CCheckUserPositionHackOption& option = Option();
    if (!IsCheckActiveFor(option, player) || player->m_bHackReported || !player->IsAlive()) return;
    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    if (!info.m_bZoneReceived || info.m_bPositionPassMap) return;
    // Reset sets this count to 0, so the first reports after it are left out again.
    if (info.m_nZonePacketsSkipped < option.m_nDZCheckPacketSkipCount) {
        ++info.m_nZonePacketsSkipped;
        return;
    }
    const LTVector& position = report.m_vPosition;
    // The order matters, since the increment comes last: only positions outside a box of a recent
    // enough version count. Positions inside don't take anything back, so with a limit of 5 the
    // sixth one outside is over, even if they weren't in a row.
    if (option.m_nDZBoxInCheckCount == -1 || info.m_nZoneVersion < kOldestZoneVersion ||
        IsPointInBox(position, info.m_vZoneMin, info.m_vZoneMax) ||
        ++info.m_nOutsideZone <= option.m_nDZBoxInCheckCount)
        return;

    PrintLog(PrintLevel::Information, "[DZBox3]CharIndex:%d, charPos.x:%f, charPos.y:%f, charPos.z:%f",
             player->tCharacterIndex, position.x, position.y, position.z);
    PrintLog(PrintLevel::Information, "[DZBox4]Min.x:%f, Min.y:%f, Min.z:%f", info.m_vZoneMin.x, info.m_vZoneMin.y,
             info.m_vZoneMin.z);
    PrintLog(PrintLevel::Information, "[DZBox5]Max.x:%f, Max.y:%f, Max.z:%f, DZVer:%d", info.m_vZoneMax.x,
             info.m_vZoneMax.y, info.m_vZoneMax.z, info.m_nZoneVersion);
    if (option.m_nDZBoxInCheckCount < 0) return;  // below 0 it is only logged
    // As with levitation, one report is made to suffice, since the limit above has already been
    // passed.
    info.m_nOffences = kCertain;
    Report(*player, kOutsideZone);
}
