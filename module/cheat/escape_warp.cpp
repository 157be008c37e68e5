// Jumps from one reported position to the next, reports that come too fast, and a start far from the respawn point.

#include "character/line_time.h"
#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "equipment/weapon.h"
#include "modes/arcade/big_head.h"
#include "player/carry.h"
#include "player/player_obj.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/sub_zone.h"

#include <cmath>
#include <optional>
#include <utility>

namespace {

enum Offence { kWarp = 0, kTooManyReports = 1, kClientSaysSo = 2, kWarpInSubGravity = 3, kFarFromRespawn = 4 };

constexpr float kBigHeadTolerance = 0.2f;
constexpr std::uint32_t kReportInterval = 100;  // ms, of slow clients: a bad line brings several reports at once

// Of the level's zones.
bool g_bHasSubGravity = false;
float g_fGravityFactor = 1;

const CEscapeWarpOption& Option() { return GetCheckOption<CEscapeWarpOption>(); }

// Without a user slot nothing is reported, and the false tells the caller so.
bool Report(CPlayerObj& player, Offence offence) {
    return GetUserInfoSlot(player.tCharacterIndex) &&
           ReportOptionHack(Option(), &player, offence, player.m_EscapeWarpHackInfo.m_nOffences);
}

// In escape mode nobody is judged between rounds or once the teams have changed. OnWarpAck doesn't
// ask this.
bool IsCheckable(const CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player) || !TakesPart(*player)) return false;
    const bool isEscape = GetGameType() == kGameTypeEscape;
    if (Option().m_bOnlyCheckEscapeMode && !isEscape) return false;
    return !(isEscape && (g_pRoundMgr->IsBetweenRounds() || g_pRoundMgr->m_bTeamsChanged));
}

// The sum belongs to the entries, so the two must be cleared together.
void ForgetHistory(escapeWarpHackInfo_t& info) {
    info.m_History.clear();
    info.m_nAccumulated = 0;
}

// Reports at 1000, 1100 and 1250 ms are stored with 0, 100 and 150, and the sum is 250. The first
// entry of a history has no predecessor and so counts 0.
void AddEntry(escapeWarpHackInfo_t& info, const LTVector& position) {
    const std::uint32_t now = g_pServer->Milliseconds();
    const float height = info.m_History.empty() ? info.m_fFallHeight : info.m_History.back().m_vPosition.y;
    // Keeps the height at which a fall began: it follows the player while he climbs or stays
    // level, and stands still while he sinks. Heights of 50, 60, 40, 20 leave it at 60.
    if (position.y >= height) info.m_fFallHeight = position.y;
    const std::uint32_t elapsed = info.m_History.empty() ? 0 : now - info.m_nSampleTime;
    info.m_nSampleTime = now;
    info.m_nAccumulated += elapsed;
    info.m_History.push_back({position, elapsed});
}

/// The newest entry always stays: the next position is compared with it.
void DropOldest(escapeWarpHackInfo_t& info) {
    // CheckPacketTime empties a full history itself, so something is dropped only when
    // CheckDistance reported first or when the packet check is off.
    if (info.m_History.size() < static_cast<std::size_t>(std::max(Option().m_nPacketCountToCheck, 2))) return;
    info.m_nAccumulated -= info.m_History.front().m_nElapsed;
    info.m_History.erase(info.m_History.begin());
}

/// The farthest he may come from one report to the next, squared; none where he can't be judged.
std::optional<float> GetAllowedDistanceSqr(CPlayerObj& player, Offence& offence) {
    const CEscapeWarpOption& option = Option();
    const std::uint16_t weaponId = player.m_pWeapon ? player.m_pWeapon->m_nWeaponId : kNoWeapon;
    float allowed = option.m_fMaxDistDiff * AdjustSpeedToMode(player, 1, weaponId);
    // While the window of a movement skill is open, the sum of both distances replaces the limit,
    // and the mode's speed factor no longer applies.
    if (option.m_fMaxNanoSkillTime >= 0 && option.m_fMaxDistUseNanoSkill >= 0 && player.IsSkillMoveWindowOpen())
        allowed = option.m_fMaxDistUseNanoSkill + option.m_fMaxDistDiff;
    allowed *= allowed;
    offence = kWarp;
    if (g_bHasSubGravity) {
        // A rate of about zero means that levels with such zones aren't judged at all, not even by
        // the dash limit below.
        if (std::abs(option.m_fSubGravityDistRate) < 0.0001f) return {};
        // The factor acts on the squared distance: 4 allows only twice the way.
        allowed *= g_fGravityFactor * option.m_fSubGravityDistRate;
        offence = kWarpInSubGravity;
    }
    const float dash = GetDashSpeedLimit(player);
    // A positive dash limit replaces everything worked out above, but the offence stays as it was
    // set.
    return dash > 0 ? dash * dash : allowed;
}

/// How far gravity takes him from there until his next report. Whoever falls gets ever faster.
float GetLongestFall(CPlayerObj& player, float height) {
    // Needs a history whose newest entry is already the current report, since the time since the
    // last one is read from there.
    const escapeWarpHackInfo_t& info = player.m_EscapeWarpHackInfo;
    const float gravity = std::max(kUsualGravity, std::abs(player.m_tCurrentRegion->m_vGravity.y));
    const std::uint32_t time = std::max(info.m_History.back().m_nElapsed + GetLineTime(player), kReportInterval);
    const float seconds = static_cast<float>(time) / 1000;
    // The speed reached after falling from m_fFallHeight, v = sqrt(2gh); the return adds the way
    // gained in the interval, vt + gt²/2. Where gravity comes out as 2000, after 100 units and for
    // 0.1 s, that is 0.1 * (632 + 100), about 73.
    const float speed = std::sqrt(2 * gravity * std::max(info.m_fFallHeight - height, 0.0f));
    return seconds * (speed + gravity / 2 * seconds);
}

bool CheckDistance(CPlayerObj& player, const LTVector& previous, const LTVector& position) {
    Offence offence = kWarp;
    const auto allowed = GetAllowedDistanceSqr(player, offence);
    LTVector way = position - previous;
    // Only what gravity doesn't explain counts: with 73 allowed, a drop of 80 leaves 7 and one of
    // 60 leaves 0. Without the cap at 0 a slow fall would look like a climb. Ways upwards count in
    // full.
    if (way.y < 0) way.y = std::min(way.y + GetLongestFall(player, previous.y), 0.0f);
    const float distance = VectorLengthSqr(way);
    // The user slot is asked for here already, so that nothing is logged that Report would then
    // refuse.
    if (!allowed || distance < *allowed || !GetUserInfoSlot(player.tCharacterIndex)) return false;
    PrintLog(PrintLevel::Information, "[20_Log]DistSqr: %d, maxDistDiffSqr: %d", TruncateToInt32(distance),
             TruncateToInt32(*allowed));
    PrintPoint("[20_Log]lastPos.x: %f, y: %f, z: %f", previous);
    PrintPoint("[20_Log]curPos.x: %f, y: %f, z: %f", position);
    return Report(player, offence);
}

// Looks at separate groups of reports: with a count of 10 and a minimum of 300, ten that took 300
// ms or less together are too many. The group is forgotten whether or not it was too fast.
bool CheckPacketTime(CPlayerObj& player) {
    const CEscapeWarpOption& option = Option();
    escapeWarpHackInfo_t& info = player.m_EscapeWarpHackInfo;
    if (option.m_nPacketCountToCheck <= 0 ||
        info.m_History.size() < static_cast<std::size_t>(option.m_nPacketCountToCheck))
        return false;
    // Copied first, because ForgetHistory sets the sum to 0.
    const std::uint32_t accumulated = info.m_nAccumulated;
    ForgetHistory(info);
    return accumulated <= option.m_nMinAccumulatedPacketTime && Report(player, kTooManyReports);
}

/// Judges only the first position after a respawn, and only when it comes late: by then he has gone on unseen.
bool CheckRespawnDistance(CPlayerObj& player, const LTVector& position) {
    const CEscapeWarpOption& option = Option();
    escapeWarpHackInfo_t& info = player.m_EscapeWarpHackInfo;
    // Takes the time out of the record, so that the positions that follow find none and pass.
    const auto respawn = std::exchange(info.m_nRespawnTime, std::nullopt);
    if (!respawn) return false;
    const double time = (g_pServer->Milliseconds() - *respawn) / 1000.0;
    // A negative setting turns the check off. The time is in seconds: 4500 ms after the respawn
    // are 4.5.
    if (option.m_fRespawnCheckTime < 0 || time <= option.m_fRespawnCheckTime || option.m_fRespawnDistSqr < 0)
        return false;

    // Widens the limit of the squared distance, so the way itself grows only by the root of the
    // factor.
    const float factor = IsBigHead(&player) ? GetShowTimeSpeedFactor() + kBigHeadTolerance : 1;
    const float distance = VectorDistanceSqr(info.m_vRespawnPos, position);
    if (distance <= option.m_fRespawnDistSqr * factor) return false;
    PrintPoint("m_vRespawnPos X: %f, Y: %f, Z: %f", info.m_vRespawnPos);
    PrintPoint("playerPos X: %f, Y: %f, Z: %f", position);
    PrintLog(PrintLevel::Information, "%f", distance);
    return Report(player, kFarFromRespawn);
}

void Rearm(CPlayerObj& player) {
    // Starts the record anew, including the skipped packets. The respawn time is then removed,
    // since he didn't really respawn: otherwise his next position would be measured from the
    // respawn point.
    HackEscapeWarp::OnRespawn(&player);
    player.m_EscapeWarpHackInfo.m_nRespawnTime.reset();
}

/// After a respawn, or in a zone that speeds him up.
bool IsLeftAlone(CPlayerObj& player) {
    escapeWarpHackInfo_t& info = player.m_EscapeWarpHackInfo;
    if (!info.m_bStarted) {
        // With a setting of 3, the fourth packet sets the flag but is itself still left alone; the
        // fifth is the first to be judged.
        info.m_bStarted = ++info.m_nPacketsSinceRespawn > Option().m_nSkipPacketCountSinceRespawn;
        return true;
    }
    if (!info.m_bBoostZone) return false;
    // A countdown of 3 lets two packets count down and the third rearm the record; 0 and 1 rearm
    // it at the next packet.
    if (info.m_nBoostCountdown > 1)
        --info.m_nBoostCountdown;
    else
        Rearm(player);
    return true;
}

}  // namespace

// ---- Zones of the level: the widest counts, as the record doesn't say in which one a player is.

void HackEscapeWarp::ResetZoneFactors() {
    // Must come before the zones of a new level are added: AddSubGravityZone only ever raises the
    // factor, so an old one would stay.
    g_bHasSubGravity = false;
    g_fGravityFactor = 1;
}

void HackEscapeWarp::MarkSubGravityZone() { g_bHasSubGravity = true; }

void HackEscapeWarp::AddSubGravityZone(float acceleration) {
    // An acceleration of 2500 gives 2.5; anything up to 1000 leaves the factor at 1 or more.
    g_fGravityFactor = std::max(g_fGravityFactor, acceleration / 1000);
}

// ---- The player's record

void HackEscapeWarp::InitPlayer(CPlayerObj* player) {
    escapeWarpHackInfo_t& info = player->m_EscapeWarpHackInfo;
    info.m_bPassMap = Lists(Option().m_PassMapIndex, GetCurrentMapIndex());
    info.m_bRespawnSkip = Lists(Option().m_RespawnDistSkipMapIndex, GetCurrentMapIndex());
    info.m_bBoostZone = false;
    info.m_nBoostCountdown = 0;
    // The clamp keeps a negative setting from becoming a huge size in the cast, and a very large
    // one from reserving too much.
    info.m_History.reserve(static_cast<std::size_t>(std::clamp(Option().m_nPacketCountToCheck, 2, 1000)));
}

void HackEscapeWarp::OnRespawn(CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player)) return;
    escapeWarpHackInfo_t& info = player->m_EscapeWarpHackInfo;
    info.m_bStarted = false;
    info.m_nPacketsSinceRespawn = 0;
    ForgetHistory(info);
    info.m_bBoostZone = false;
    info.m_nBoostCountdown = 0;
    // The player's own respawn position must be set before this is called: both the respawn check
    // and the first fall start from it.
    info.m_vRespawnPos = player->m_vRespawnPos;
    info.m_fFallHeight = player->m_vRespawnPos.y;
    info.m_nRespawnTime = g_pServer->Milliseconds();
    info.m_bWarpReset = false;
    info.m_bRespawnSkip = Lists(Option().m_RespawnDistSkipMapIndex, GetCurrentMapIndex());
}

void HackEscapeWarp::SetBoostZone(CPlayerObj* player, std::uint8_t countdown) {
    if (!IsCheckActiveFor(Option(), player)) return;
    player->m_EscapeWarpHackInfo.m_bBoostZone = true;
    player->m_EscapeWarpHackInfo.m_nBoostCountdown = countdown;
}

// ---- Reports

bool HackEscapeWarp::OnPositionPacket(CPlayerObj* player, const LTVector& position) {
    if (!IsCheckable(player)) return false;
    escapeWarpHackInfo_t& info = player->m_EscapeWarpHackInfo;
    if (info.m_bPassMap || IsLeftAlone(*player)) return false;
    // Here the position is reported without being added to the history.
    if (!info.m_bRespawnSkip && CheckRespawnDistance(*player, position)) return true;
    if (info.m_History.empty()) {
        AddEntry(info, position);
        return false;
    }

    // A copy taken before AddEntry, after which back() would be the new position and each distance
    // 0.
    LTVector previous = info.m_History.back().m_vPosition;
    AddEntry(info, position);
    if (IsCarriedAt(*player, position)) {  // where that ends he is judged from there
        ForgetHistory(info);
        AddEntry(info, position);
        return false;
    }
    if (g_pRoundMgr->m_nNoDeathState == CRoundMgr::NoDeathState::Countdown) {
        ForgetHistory(info);
        // The history may still hold a position from the countdown. The flag makes the next
        // comparison one of the position with itself, distance 0.
        info.m_bWarpReset = true;
        return false;
    }
    if (std::exchange(info.m_bWarpReset, false)) previous = position;
    // A warp that is reported skips the packet check, so one packet brings one report at most.
    const bool isReported = CheckDistance(*player, previous, position) || CheckPacketTime(*player);
    DropOldest(info);
    return isReported;
}

void HackEscapeWarp::OnWarpAck(CPlayerObj* player) {
    if (IsCheckActiveFor(Option(), player) && TakesPart(*player)) Report(*player, kClientSaysSo);
}

void HackEscapeWarp::SendHackParameters(CPlayerObj* player) {
    // Sent even when the option is off, since the first value says whether it is active.
    SendHackParameter(*player, kParameterWarp,
                      {static_cast<float>(Option().IsActive()),
                       static_cast<float>(static_cast<std::uint8_t>(Option().m_nMaxSentPacketCount))});
}

float HackEscapeWarp::GetMaxNanoSkillTime() { return Option().m_fMaxNanoSkillTime; }
