// How fast a player moves by his own reports, against what his character, his weapon and the level allow. A window of
// reports is open until he has gone as far as he may in one second; his own clock counts the time.

#include "character/lookups.h"
#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/basic_player_info.h"
#include "data/weapon_bute.h"
#include "modes/arcade/big_head.h"
#include "modes/arcade/soccer.h"
#include "player/carry.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/mounted_object.h"
#include "world/moving_part.h"
#include "world/sub_zone.h"

#include <cmath>

namespace {

// Adds up the distance and time of a player's move reports and reports him when he goes farther
// than his limit allows. Detect is the way in: it leaves out reports that say nothing about his
// own speed, checks their number and time steps, and feeds the rest to a window in
// speedHackInfo_t, which JudgeWindow measures. Reset starts that record anew, while Forget empties
// just the window. The zone factors are shared by all players, so ResetZoneFactors has to come
// before the zones of a level are added.
enum Offence {
    kShortTimeStep = 0,
    kLongTimeStep = 1,
    kTooFar = 2,
    kDuckedTooFast = 3,
    kLeftMount = 4,
    kLeftHold = 5,
    kNoTimeSteps = 6,
    kTooManyReports = 7,
};

constexpr int kReportsToLand = 6;  // on the ground, in a row
constexpr float kLeastMove = 0.1f;

// The client counts hundredths of a second.
constexpr std::uint32_t kShortestStep = 9;
constexpr std::uint32_t kSecond = 100;
constexpr std::uint32_t kTenth = 10;

// Of the level's zones, as far as they make players faster.
bool g_bHasSubGravity = false;
float g_fZoneAcceleration = 0;
float g_fZoneSpeedFactor = 1;

const CMoveSpeedOption& Option() { return GetCheckOption<CMoveSpeedOption>(); }

// A sample count of 0 is what empties the window: the next report overwrites the old samples. The
// wrong time steps, knock-back and offences noted so far stay.
void Forget(speedHackInfo_t& info) {
    info.m_nSamples = 0;
    info.m_nDuckRun = 0;
    info.m_bDuckRunFound = false;
}

bool Report(CPlayerObj& player, Offence offence, bool force = false) {
    return ReportOptionHack(Option(), &player, offence, player.m_SpeedHackInfo.m_nOffences, force);
}

// Needs a user slot, which CanBeJudged has checked before a report gets this far.
void Log(const CPlayerObj& player, Offence offence) {
    Option().LogHack(*GetUserInfoSlot(player.tCharacterIndex), offence);
}

bool IsSettling(speedHackInfo_t& info) {
    if (!info.m_bSettling) return false;
    // With a skip count of 5, six reports after Reset are passed over: the sixth ends the settling
    // but still answers true, and the seventh is the first to be judged.
    if (++info.m_nSettleCount > Option().m_nSkipCountCheckPacket) {
        info.m_bSettling = false;
        info.m_nSettleCount = 0;
        Forget(info);
        info.m_fUnitTime = 0;
        // 0 marks that no report has come yet, so the pause before the next one isn't taken for
        // time between reports.
        info.m_nLastPacketTime = 0;
        info.m_nUnitPackets = 0;
    }
    return true;
}

/// More reports in a while than an honest client sends. `reported` tells how it ended.
bool IsFlooding(CPlayerObj& player, std::uint32_t now, bool& reported) {
    const CMoveSpeedOption& option = Option();
    speedHackInfo_t& info = player.m_SpeedHackInfo;
    if (option.m_fUnitTimePacketSend == -1) return false;
    if (info.m_nLastPacketTime != 0) {
        ++info.m_nUnitPackets;
        info.m_fUnitTime += static_cast<float>(now - info.m_nLastPacketTime) * 0.001f;
    }
    info.m_nLastPacketTime = now;
    if (info.m_nUnitPackets == 0 || info.m_fUnitTime < option.m_fUnitTimePacketSend) return false;

    // Both go back to 0 before they are judged, so the next stretch starts from nothing whatever
    // the result.
    const int packets = std::exchange(info.m_nUnitPackets, 0);
    const float time = std::exchange(info.m_fUnitTime, 0.0f);
    if (packets < option.m_nMaxCountPacketSendUnitTime) return false;
    const UserInfo& user = *GetUserInfoSlot(player.tCharacterIndex);
    PrintLog(PrintLevel::Information, "!hack: USN: %s, NAME: %s, CODE: %d_%d, UnitTime: %2f, PacketCount: %d",
             std::to_string(static_cast<std::uint32_t>(user.nUserNumber)), user.szUserCharname, 1, kTooManyReports,
             time, packets);
    // This offence isn't counted yet, hence the 1 added before the comparison with the limit.
    const bool force = option.IsOverLimit(CappedSum(info.m_nOffences + 1, option.m_nReviselimitCount));
    reported = Report(player, kTooManyReports, force);
    return true;
}

void AddSample(speedHackInfo_t& info, const MoveSample& sample) {
    if (info.m_nSamples++ == 0) info.m_Oldest = sample;
    info.m_Newest = sample;
    info.m_nDuckRun = sample.m_bDuck ? info.m_nDuckRun + 1 : 0;
    // The test for 0 keeps a standing sample from passing as a run if the option asks for 0 ducks
    // or fewer.
    if (info.m_nDuckRun == 0 || info.m_nDuckRun < Option().m_nNeedDuckCount) return;
    info.m_DuckRunEnd = sample;
    // Stays set when he stands up again, so a run is judged even if it ended before the window
    // did.
    info.m_bDuckRunFound = true;
}

/// The next sample of a window that has some.
MoveSample Continue(speedHackInfo_t& info, const LTVector& position, std::uint32_t step, bool ducks,
                    std::uint16_t weaponId) {
    const MoveSample& last = info.m_Newest;
    const float distance = HorizontalDistance(position, last.m_vPosition);
    const bool hasChangedWeapon = weaponId != std::exchange(info.m_nLastWeapon, weaponId);
    // Distance gone with another weapon may have had another limit, so its sum starts over; the
    // time runs on.
    const bool startsAnew = hasChangedWeapon && Option().m_bCheckMoveSpeedPenalty;
    // Distance and time are sums since the window began: 40 units in 10 hundredths and then 30 in
    // 10 make 70 in 20.
    MoveSample sample{.m_vPosition = position,
                      .m_nTime = last.m_nTime + step,
                      .m_fDistance = distance + (startsAnew ? 0 : last.m_fDistance),
                      .m_bDuck = ducks};
    // A run needs a ducked sample before it to measure from. The second sample of a window adds
    // nothing yet: ducking all along in steps of 10 gives 0 there and 10 at the third.
    if (ducks && last.m_bDuck && info.m_nSamples > 1) {
        sample.m_nDuckTime = last.m_nDuckTime + step;
        sample.m_fDuckDistance = distance + (startsAnew ? 0 : last.m_fDuckDistance);
    }
    return sample;
}

/// The client's clock against itself and against ours. Answers the offence, -1 for none.
int CheckTimeStep(CPlayerObj& player, std::uint32_t lastTime, float distance, std::uint32_t step, std::uint32_t now) {
    const CMoveSpeedOption& option = Option();
    if (!option.m_bCheckTimeDiff) return -1;
    speedHackInfo_t& info = player.m_SpeedHackInfo;
    // Taken before the ping can end the check, or the next step would be measured across two
    // reports.
    const auto hostStep = static_cast<float>(now - std::exchange(info.m_nLastHostTime, now)) * 0.001f;
    // A maximum of 0 or less turns the check off, as no ping is below 0.
    if (player.m_nPing >= static_cast<std::uint32_t>(std::max(option.m_nMaxPingForTimeCheck, 0))) return -1;
    if (lastTime == 0 || distance <= kLeastMove) return -1;

    int offence = -1;
    const auto judge = [&](bool isWrong, Offence kind) {
        // Both kinds of wrong step share the count, and a right one doesn't lower it. With a skip
        // count of 2 the third is an offence.
        if (!isWrong || ++info.m_nTimeDiffCount <= option.m_nSkipCountTimeDiff) return;
        Log(player, kind);
        offence = kind;
    };
    judge(step < kShortestStep, kShortTimeStep);
    // The client claims more time than has passed here: 0.1 s with a tolerance of 0.15 doesn't
    // cover a step of 30 hundredths.
    judge(option.m_bCheckHostTime && hostStep + option.m_fHostTimeTolerance < static_cast<float>(step) / kSecond,
          kLongTimeStep);
    return offence;
}

float GetGravityRatio(CPlayerObj& player, float ratio) {
    if (!g_bHasSubGravity) return ratio;
    // Never below 1. Unless he boosts, this replaces the given ratio: a rate of 0.5 and an
    // acceleration of 3 turn 0.8 into 1.5.
    const float gravityRatio = std::max(Option().m_fSubAccelationRate * g_fZoneAcceleration, 1.0f);
    return IsBoosting(player) ? std::max(ratio, gravityRatio) : gravityRatio;
}

/// Whether the player moves by his own feet on a stage that throws him about. Once thrown he isn't judged until he has
/// landed for good and leaves the ground again.
bool CheckLandingState(CPlayerObj& player, float& ratio) {
    speedHackInfo_t& info = player.m_SpeedHackInfo;
    if (CSubZoneMgr::GetInstance().IsInAccelerationZone(player.m_hObject)) {
        ratio = GetGravityRatio(player, ratio);
        info.m_bWeightless = true;
    }
    if (!info.m_bWeightless) return true;

    const bool isOnGround = g_pPhysics->IsOnGround(player.m_hObject);
    info.m_nGroundCount = isOnGround ? info.m_nGroundCount + 1 : 0;
    // Six reports on the ground arm the wait, and the first one in the air after them ends the
    // weightless time. If he bounces off sooner, the count starts over.
    if (info.m_nGroundCount >= kReportsToLand) {
        info.m_bLandingWait = true;
    } else if (std::exchange(info.m_bLandingWait, false)) {
        info.m_bWeightless = false;
        Forget(info);
    }
    return false;
}

/// In soccer the level's fastest zone counts everywhere, else the one that he is in. Slower ones don't lower the limit.
float GetZoneSpeedFactor(CPlayerObj& player) {
    if (!CSubZoneMgr::GetInstance().HasZones()) return 1;
    if (IsSoccerMap()) return g_fZoneSpeedFactor;
    player.UpdateCurrentZone();
    return std::max(player.m_tCurrentRegion->m_fMovementSpeedRate, 1.0f);
}

/// What the speed limit is multiplied by. False: he can't be judged now.
bool GetSpeedRatio(CPlayerObj& player, std::uint16_t weaponId, float& ratio) {
    const CMoveSpeedOption& option = Option();
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    const int gameType = GetGameType();
    ratio = 1;
    if (IsBoosting(player))
        ratio = option.m_fBoostingSkillRatio;
    else if (option.m_bCheckMoveSpeedPenalty && weapon &&
             IsOneOf(weapon->WeaponClass, kWeaponClassSniper, kWeaponClassMachineGun))
        ratio = 1 - weapon->MoveSpeedPenalty;

    if (IsAIGameType(gameType) && player.m_SpeedHackInfo.m_nMapMoveKind == kStageArena) {  // it throws players
        if (!CheckLandingState(player, ratio)) return false;
    } else {
        ratio = GetGravityRatio(player, ratio);
    }
    // The factors multiply: a penalty of 0.2 leaves 0.8, and a zone of 1.5 makes it 1.2.
    // AdjustSpeedToMode is handed the product so far, so it has to come after the zone.
    ratio *= GetZoneSpeedFactor(player);
    ratio = AdjustSpeedToMode(player, ratio, weaponId);
    if (IsThrowingAxeRoom() && player.m_bRageState) ratio *= player.m_fRageStateMoveSpeedRate;
    return true;
}

/// A part of the usual speed. Some moves look like ducking and aren't slower.
float GetDuckRatio(CPlayerObj& player, bool keepDuckRate) {
    if ((player.m_Tackle.m_bTackling || player.m_bSprint) && !keepDuckRate) return 1;
    float ratio = 1;
    const BasicPlayerInfoBute* const body = GetBody(GetCharacterTypeOfUser(GetUserInfoSlot(player.tCharacterIndex)));
    if (body && GetDashSpeedLimit(player) == 0) ratio = body->MovementDuckWalkRate;
    if (IsThrowingAxeRoom() && player.m_bRageState) ratio *= player.m_fRageStateMoveSpeedRate;
    return ratio;
}

bool CheckDuckSpeed(CPlayerObj& player, float limit, float addedRatio, bool keepDuckRate) {
    const speedHackInfo_t& info = player.m_SpeedHackInfo;
    if (!info.m_bDuckRunFound) return false;
    const MoveSample& run = info.m_DuckRunEnd;
    const float seconds = static_cast<float>(run.m_nDuckTime) / kSecond;
    if (seconds == 0) {
        PrintLog(PrintLevel::Debug, "AccTime: %f", seconds);
        return false;
    }
    const float speed = run.m_fDuckDistance / seconds;
    const float duckRatio = GetDuckRatio(player, keepDuckRate);
    const float optionRatio = Option().m_fMaxDistRatioByDuck + 1 + addedRatio;
    // With a limit of 500, a duck rate of 0.5 and 0.2 from the option, 300 units a second are
    // allowed; knock-back adds to the 0.2.
    if (duckRatio * limit * optionRatio >= speed) return false;
    PrintLog(PrintLevel::Information,
             "HackMoveSpeed::Detect[ DistPerSec:%f,DuckRatio:%f,Limit:%f fGameOptionRatio:%f ]", speed, duckRatio,
             limit, optionRatio);
    Log(player, kDuckedTooFast);
    return true;
}

/// Whether he has gone farther than he could in the time since the window began.
bool HasGoneTooFar(CPlayerObj& player, float limit, float ratio, float knock, std::uint16_t weaponId) {
    const speedHackInfo_t& info = player.m_SpeedHackInfo;
    const float excess = info.m_Newest.m_fDistance - limit;
    // JudgeWindow comes here only past the first second; an earlier time would wrap around, being
    // unsigned. A window of 125 hundredths gives 2 tenths, one of 105 still gives 1.
    const std::uint32_t units = std::max((info.m_Newest.m_nTime - kSecond) / kTenth, 1u);
    // Reset makes the compensation a tenth of the plain limit, so each further tenth of a second
    // earns its share: at 50 and a ratio of 1, 2 tenths cover an excess of 100 but not 101.
    if (static_cast<float>(units) * info.m_fCompensation * (ratio + knock) >= excess) return false;
    if (Option().m_bCheckMoveSpeedPenalty)
        PrintLog(PrintLevel::Information, "HackMoveSpeed::Detect[ WeaponType:%d,Ratio:%f,distForCompensation:%f ]",
                 weaponId, ratio, excess);
    PrintLogMsg(kLogMovesTooFast, player.tCharacterIndex, excess, units, IsBoosting(player));
    Log(player, kTooFar);
    return true;
}

float GetKnockRatio(const speedHackInfo_t& info) {
    const int gameType = GetGameType();
    const bool counts = HasTrait(gameType, kCountsKnockBack);
    return info.m_bKnockBack && counts ? Option().m_fKnockbackRatio : 0;
}

/// What he may reach in a second. When he may no longer be so fast he hears of it late, and then is judged anew.
float FollowLimit(speedHackInfo_t& info, float limit) {
    constexpr std::uint32_t kLateReports = 1000;  // ms
    const std::uint32_t now = g_pServer->Milliseconds();
    // A higher limit holds at once, a lower one a second after the old one was last confirmed:
    // from 600 to 500 he keeps 600 until then.
    if (limit < info.m_fAllowed) {
        if (now - info.m_nAllowedTime < kLateReports) return info.m_fAllowed;
        // What was gathered under the old limit could look too fast under the new one.
        Forget(info);
    }
    info.m_fAllowed = limit;
    info.m_nAllowedTime = now;
    return limit;
}

bool JudgeWindow(CPlayerObj& player, std::uint16_t weaponId, bool keepDuckRate) {
    speedHackInfo_t& info = player.m_SpeedHackInfo;
    float ratio = 1;
    if (!GetSpeedRatio(player, weaponId, ratio)) return false;

    const float dash = GetDashSpeedLimit(player);
    const float limit = FollowLimit(info, ratio * (dash > 0 ? dash : info.m_fSpeedLimit));
    // FollowLimit may just have emptied the window, and HasGoneTooFar needs more than a second in
    // it.
    if (info.m_nSamples == 0 || info.m_Newest.m_nTime <= kSecond) return false;
    const float knock = GetKnockRatio(info);
    // Within the limit the window stays open and gathers on; just the ducking is judged.
    if (info.m_Newest.m_fDistance <= limit)
        return CheckDuckSpeed(player, limit, knock, keepDuckRate) && Report(player, kDuckedTooFast);

    // Cleared after its ratio has been read, so a knock widens the limits no longer than until one
    // window closes.
    info.m_bKnockBack = false;
    const bool isTooFar = HasGoneTooFar(player, limit, ratio, knock, weaponId);
    const bool isDuckTooFast = !isTooFar && CheckDuckSpeed(player, limit, knock, keepDuckRate);
    // Comes after both checks, since they read the window. It closes whatever they found.
    Forget(info);
    return (isTooFar || isDuckTooFast) && Report(player, isTooFar ? kTooFar : kDuckedTooFast);
}

/// What moves him isn't his own speed.
bool IsCarried(CPlayerObj& player, const LTVector& place) {
    return IsCarriedAt(player, place) || IsOnMovingPart(place, GetDims(player));
}

bool CanBeJudged(const CPlayerObj* player) {
    return IsCheckActiveFor(Option(), player) && TakesPart(*player) && GetUserInfoSlot(player->tCharacterIndex);
}

float GetPlainSpeedLimit(const CPlayerObj& player, const UserInfo& user) {
    const CMoveSpeedOption& option = Option();
    const RoomInfo& room = *GetRoomInfo();
    // The first case that fits wins, so a player with m_bNano set in Nano3 gets the limit for
    // m_bNano and not the one of that mode.
    const int limit = room.nGameType == kGameTypeGhostMatch && user.nTeam == room.nHiddenTeam ? option.m_nMaxDistGhost
                      : player.m_bNano                                                   ? option.m_nMaxDistNanoGhost
                      : IsOneOf(room.nGameType, kGameTypeNano3, kGameTypeZeda4Expansion) ? option.m_nMaxDistNano3Normal
                                                                                         : option.m_nMaxDistNormal;
    return static_cast<float>(limit);
}

}  // namespace

// ---- Zones of the level. Each may only widen the limits.

void HackMoveSpeed::ResetZoneFactors() {
    // The zones can only raise these values, so without this a level would keep the limits of the
    // one before.
    g_bHasSubGravity = false;
    g_fZoneAcceleration = 0;
    g_fZoneSpeedFactor = 1;
}

void HackMoveSpeed::MarkSubGravityZone() { g_bHasSubGravity = true; }

void HackMoveSpeed::AddSubGravityZone(float acceleration) {
    g_fZoneAcceleration = std::max(g_fZoneAcceleration, acceleration);
}

void HackMoveSpeed::AddZoneSpeedFactor(float rate) { g_fZoneSpeedFactor = std::max(g_fZoneSpeedFactor, rate); }

// ---- The player's record

void HackMoveSpeed::Reset(CPlayerObj* player) {
    if (!player) return;
    speedHackInfo_t& info = player->m_SpeedHackInfo;
    const int offences = info.m_nOffences;
    // Kept like the offences, or the next host step would be measured from 0.
    const std::uint32_t lastHostTime = info.m_nLastHostTime;
    const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex);
    const float limit = user ? GetPlainSpeedLimit(*player, *user) : info.m_fSpeedLimit;
    info = {};
    info.m_nOffences = offences;
    info.m_nLastHostTime = lastHostTime;
    info.m_fSpeedLimit = limit;
    info.m_fCompensation = limit * 0.1f;
    info.m_bSettling = true;
    info.m_bPassMap = Lists(Option().m_PassMapIndex, GetCurrentMapIndex());
    if (IsAIGameType(GetGameType())) info.m_nMapMoveKind = GetAIStageKind();
}

void HackMoveSpeed::ResetIfActive(CPlayerObj* player) {
    if (IsCheckActiveFor(Option(), player)) Reset(player);
}

void HackMoveSpeed::FlagCompensation(CCharacter* character) {
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    // Holds until JudgeWindow closes a window or Reset wipes the record.
    if (g_pRoundMgr && IsCheckActiveFor(Option(), player)) player->m_SpeedHackInfo.m_bKnockBack = true;
}

void HackMoveSpeed::SetBoostZone(CPlayerObj* player, std::uint8_t countdown) {
    if (!IsCheckActiveFor(Option(), player)) return;
    player->m_SpeedHackInfo.m_bBoostZone = true;
    // Detect passes over this many reports and resets the record at the last: 3 goes to 2, then to
    // 1, then comes Reset. 0 acts like 1.
    player->m_SpeedHackInfo.m_nBoostCountdown = countdown;
}

// ---- Reports

bool HackMoveSpeed::Detect(CPlayerObj* player, std::uint16_t weaponId, const GAMEPROTO_CS_VELANDROT& report) {
    if (!CanBeJudged(player)) return false;
    speedHackInfo_t& info = player->m_SpeedHackInfo;
    if (info.m_bPassMap || IsSettling(info)) return false;

    constexpr std::uint32_t kLateSeat = 2000;  // ms: until then his client may not know that he is at the weapon
    const CMountedObject* const mount = player->m_bMounted ? FindMountOf(*player) : nullptr;
    if (mount && mount->GetUseTime() > kLateSeat && !mount->IsWithinReach(report.m_vPosition)) {
        PrintLog(PrintLevel::Information, "MountedObject has moved");
        return Report(*player, kLeftMount, true);
    }
    if (info.m_bBoostZone) {
        if (info.m_nBoostCountdown > 1)
            --info.m_nBoostCountdown;
        else
            Reset(player);
        return false;
    }
    if (IsCarried(*player, report.m_vPosition) || g_pRoundMgr->m_nNoDeathState == CRoundMgr::NoDeathState::Countdown) {
        Forget(info);
        return false;
    }

    const CMoveSpeedOption& option = Option();
    // A limit of -1 turns this off. Zero steps are counted in all, not in a row: with a limit of 5
    // the sixth is reported.
    if (option.m_nClientZeroTimeCheckCount != -1 && report.m_nInterval == 0 &&
        ++info.m_nZeroTimeCount > option.m_nClientZeroTimeCheckCount)
        return Report(*player, kNoTimeSteps);
    const std::uint32_t now = g_pServer->Milliseconds();
    bool isReported = false;
    if (IsFlooding(*player, now, isReported)) return isReported;

    const std::uint32_t step = report.m_nInterval;
    if (info.m_nSamples == 0) {
        // The first sample has no distance, just a place to measure from. m_bRelay tells here
        // whether he ducks.
        AddSample(info, {.m_vPosition = report.m_vPosition, .m_nTime = step, .m_bDuck = report.m_bRelay});
        return false;
    }
    const MoveSample last = info.m_Newest;
    AddSample(info, Continue(info, report.m_vPosition, step, report.m_bRelay, weaponId));
    const float distance = HorizontalDistance(report.m_vPosition, last.m_vPosition);
    const int offence = CheckTimeStep(*player, last.m_nTime, distance, step, now);
    if (offence != -1) {
        // The window's time is a sum of such steps and is of no use after a wrong one.
        Forget(info);
        return Report(*player, static_cast<Offence>(offence));
    }
    return JudgeWindow(*player, weaponId, report.m_bSpeedCheck);
}

bool HackMoveSpeed::CheckHoldPosition(CPlayerObj* player, const GAMEPROTO_CS_VELANDROT& report) {
    if (!CanBeJudged(player)) return false;
    const speedHackInfo_t& info = player->m_SpeedHackInfo;
    if (info.m_nSamples == 0) return false;
    if (HorizontalDistance(report.m_vPosition, info.m_Oldest.m_vPosition) > Option().m_fAllowDistance)
        Report(*player, kLeftHold, true);
    // True means that there was a place to compare with, not that he left it.
    return true;
}
