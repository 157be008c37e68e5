// Attacks that follow each other faster than the weapon allows.

#include "cheat/most_damage.h"
#include "cheat/options.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <algorithm>
#include <utility>

namespace {

// The numbers are the sub-codes under which offences are reported; kNone is negative to stay apart
// from them. kCombo and kAxe share 4, so filters and kick points kept by sub-code can't tell the
// two apart.
enum Offence { kNone = -1, kHostInterval = 0, kClientInterval = 1, kGunInterval = 3, kCombo = 4, kAxe = 4 };

constexpr int kFastKnifeAllowance = 200;  // ms
constexpr int kGrenadeAlarm = 28;

const CAttackSpeedHackOption& Option() { return GetCheckOption<CAttackSpeedHackOption>(); }

/// How much may come at once after a pause of the line, ms.
int GetSlack() { return std::max(Option().m_nMaxPingForSkip, kSlowLine); }

// Two clocks are judged: interval is what the server measured between two messages,
// m_nFireInterval what the client states. Only the measured one gets m_nTimeDiffTolerance, since
// the line can squeeze messages together. With a limit of 500 and a tolerance of 50, 440 measured
// is kHostInterval, while 460 measured with 490 stated is kClientInterval.
Offence JudgeKnife(std::int64_t interval, const GAMEPROTO_CS_CLIENTFIRE& fire) {
    const CAttackSpeedHackOption& option = Option();
    int clientInterval = fire.m_nFireInterval;
    // Adding 200 ms to both intervals has the same effect as lowering each limit below by 200: a
    // measured 300 is then judged as 500.
    if (FindRowMatch(g_pServer->GetHostTable(kItemAbilityTable), kAbilityFastKnives, 1, 0, -1, 0, 0)) {
        interval += kFastKnifeAllowance;
        clientInterval += kFastKnifeAllowance;
    }
    // A burst count above 1 ends the judgement here: only the stated interval counts, against a
    // limit of its own.
    if (fire.m_nBurstCount > 1) return clientInterval < option.m_nTimeComboDiffTolerance ? kCombo : kNone;
    if (interval < option.m_nMinKnifeAttackSpeed - option.m_nTimeDiffTolerance) return kHostInterval;
    if (clientInterval >= option.m_nMinKnifeAttackSpeed) return kNone;
    PrintLog(PrintLevel::Information, "!hack invalid TimeDiff: %d, OptionTime: %d", clientInterval,
             option.m_nMinKnifeAttackSpeed);
    return kClientInterval;
}

/// Milliseconds between two shots.
int GetShortestInterval(const WeaponBute& weapon, bool isBurst) {
    // A result of 0 means no limit, since no interval that isn't negative lies below it. The
    // percent is used as a plain factor: 600 ms at 0.5 give 300. It applies to intervals from the
    // weapon's record; limits that come straight from the options stay as they are.
    const CAttackSpeedHackOption& option = Option();
    const auto shorten = [&](double interval) {
        return TruncateToInt32(interval * static_cast<double>(option.m_fWeaponShootDelayPercent));
    };
    switch (weapon.WeaponClass) {
        case kWeaponClassShotgun:
            if (weapon.ShotInterval > 0) return shorten(weapon.ShotInterval);
            return option.m_nShotgunSpeedLimit == -1 ? 0 : option.m_nShotgunSpeedLimit;
        case kWeaponClassSubmachineGun:
        case kWeaponClassRifle:
        case kWeaponClassMachineGun:
            if (weapon.ShotInterval <= 0) return 0;
            return shorten(isBurst ? weapon.ContinuousShotInterval : weapon.ShotInterval);
        case kWeaponClassSniper:
            return weapon.ZoomStatusLockFire ? option.m_nSniperShootDelayTime : option.m_nSniperShootDelayTimeSingle;
        default: return 0;
    }
}

/// By the server's clock, whatever the client says.
int GetHardInterval(const WeaponBute& weapon) {
    // The lesser of both paces counts, so that a change between single shots and bursts isn't
    // taken for haste. Intervals of 100 and 60 with a factor of 0.5 give 50 and 30, and 30 is
    // used. A burst pace of 0 sets no limit and must not win the minimum.
    const int single = GetShortestInterval(weapon, false), burst = GetShortestInterval(weapon, true);
    const int shortest = burst > 0 ? std::min(single, burst) : single;
    // A sniper's 0 is kept, as it comes from the options. For other classes 0 may only mean that
    // GetShortestInterval knows no limit, so the record's own intervals are taken instead.
    if (shortest > 0 || weapon.WeaponClass == kWeaponClassSniper) return shortest;
    const double held = weapon.ContinuousShotInterval, interval = weapon.ShotInterval;  // of bursts, too
    return TruncateToInt32((held > 0 ? std::min(held, interval) : interval) *
                           static_cast<double>(Option().m_fWeaponShootDelayPercent));
}

// Guns of the primary slot are judged by the stated interval alone; IsAheadOfTime is what holds
// them to the server's clock. The measured interval matters to blows only, and blows without
// m_bCombo pass.
Offence Judge(std::uint32_t interval, const WeaponBute& weapon, const GAMEPROTO_CS_CLIENTFIRE& fire) {
    if (weapon.TargetSlot == kTargetSlotSecondary) return kNone;
    if (weapon.TargetSlot != kTargetSlotPrimary || fire.m_bKnifeAttack)
        return fire.m_bCombo ? JudgeKnife(interval, fire) : kNone;
    return fire.m_nFireInterval < GetShortestInterval(weapon, fire.m_nBurstCount > 0) ? kGunInterval : kNone;
}

bool IsReported(CPlayerObj& player, const WeaponBute& weapon, const GAMEPROTO_CS_CLIENTFIRE& fire) {
    attackSpeedHackInfo_t& info = player.m_AttackSpeedHackInfo;
    // The time is noted before any return, so a charged shot or the first one after Reset isn't
    // judged itself, but the next one is measured from it. 0 stands for no shot yet.
    const std::uint32_t last = std::exchange(info.m_nLastShot, g_pServer->Milliseconds());
    if (last == 0 || fire.m_nChargeShotId != kNoWeapon) return false;
    const Offence offence = Judge(info.m_nLastShot - last, weapon, fire);
    // True only once the player is reported; an offence that was merely counted doesn't refuse the
    // shot.
    return offence != kNone && GetUserInfoSlot(player.tCharacterIndex) &&
           ReportOptionHack(Option(), &player, offence, info.m_nOffences);
}

/// Then it does no harm, but a slow line is no offence. Pistols are free.
bool IsAheadOfTime(CPlayerObj& player, const WeaponBute& weapon, const GAMEPROTO_CS_CLIENTFIRE& fire) {
    const bool isBlow = fire.m_bKnifeAttack || weapon.TargetSlot == kTargetSlotMelee ||
                        weapon.WeaponClass == kWeaponClassKnife;  // whatever the client calls it
    if (!isBlow && weapon.TargetSlot != kTargetSlotPrimary) return false;
    const std::uint16_t weaponId = isBlow ? kNoWeapon : weapon.WeaponId;  // all blows have one pace
    auto& shots = player.m_AttackSpeedHackInfo.m_Shots;
    auto known = std::ranges::find(shots, weaponId, &std::pair<std::uint16_t, Pace>::first);
    // A weapon gets its entry at its first shot. The iterator is taken anew from insert, as the
    // old one need not survive the insertion.
    if (known == shots.end()) known = shots.insert(known, {weaponId, {}});
    return !known->second.Take(g_pServer->Milliseconds(), isBlow ? kFastestBlow : GetHardInterval(weapon), GetSlack());
}

}  // namespace

void HackAttackSpeed::Reset(CPlayerObj* player) {
    // m_nOffences is left alone, so offences add up over resets, while early axe throws are
    // counted afresh.
    attackSpeedHackInfo_t& info = player->m_AttackSpeedHackInfo;
    info.m_nLastShot = 0;
    info.m_nThrows = 0;
    info.m_Shots.clear();
}

bool HackAttackSpeed::Check(CPlayerObj* player, const GAMEPROTO_CS_CLIENTFIRE& fire) {
    const WeaponBute* const weapon = GetWeaponBute(fire.m_nWeaponId);
    // Messages that stop here don't touch m_nLastShot, so the next judged shot is measured from
    // the last one that got past this point.
    if (!IsCheckActiveFor(Option(), player) || !weapon || weapon->TargetSlot < 0 ||
        weapon->TargetSlot > kTargetSlotMelee || player->m_nPing > std::int64_t{Option().m_nMaxPingForSkip})
        return false;
    const bool isReported = IsReported(*player, *weapon, fire), isAhead = IsAheadOfTime(*player, *weapon, fire);
    return isReported || isAhead;  // both have counted
}

bool HackAttackSpeed::CheckThrowAxe(CPlayerObj* player, std::uint32_t lastThrow) {
    const CAttackSpeedHackOption& option = Option();
    if (!IsCheckActiveFor(option, player)) return false;
    // Rage shortens the interval: 1000 ms at a rate of 1.25 become 800.
    int interval = option.m_nThrowAxeIntervalTime;
    if (player->m_bRageState)
        interval = TruncateToInt32(interval / static_cast<double>(player->m_fRageStateAttackSpeedRate));

    const std::uint32_t now = g_pServer->Milliseconds();
    // The unsigned difference stays right when the clock wraps around, and comparing in 64 bits
    // keeps a negative interval from turning into a huge one.
    if (now - lastThrow < std::int64_t{interval}) {
        PrintLog(PrintLevel::Information, "[THROWAXE]Rage=%s Name=%s", player->m_bRageState ? "Y" : "N",
                 player->GetName());
        PrintLog(PrintLevel::Information, "IT=%ld PT=%ld NT=%ld", interval,
                 lastThrow + static_cast<std::uint32_t>(interval), now);
        int& throws = player->m_AttackSpeedHackInfo.m_nThrows;
        // Early throws are let through until they exceed the permission: with a count of 3, the
        // fourth since Reset is refused.
        if (++throws > option.m_nThrowAxePermissionCount) {
            ReportOptionHack(option, player, kAxe, throws);
            return true;
        }
    }
    // Early throws within the permission get here too and become the last throw. A refused one
    // doesn't.
    player->m_nLastAxeThrow = now;
    return false;
}

bool HackGrenadeType::OnVerificationAck(CPlayerObj* player, int value, int subCode) {
    // Answers about a dead player are ignored, and so are values below the alarm: 27 does nothing,
    // 28 counts an offence. True only when that offence leads to a report.
    const auto& option = GetCheckOption<CGrenadeTypeHackOption>();
    return IsCheckActiveFor(option, player) && player->m_bAlive && value >= kGrenadeAlarm &&
           ReportOptionHack(option, player, subCode, player->m_GrenadeTypeHackInfo.m_nOffences);
}
