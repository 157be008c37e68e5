// Shots too soon after a reload or a change of weapons, and animations that nothing has caused.

#include "character/line_time.h"
#include "cheat/options.h"
#include "data/text_values.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cmath>

namespace {

// Refuses shots that come sooner than a reload or a change of weapons allows, and judges the
// animations that a client reports. SetReloadBanTime and SetFireBanTime start a ban in the
// player's m_AnimHackInfo; a reload also keeps a valid time tied to the weapon's handle.
// CheckFireTime weighs each shot against both by the server's clock. CheckAnim compares an
// animation with the server's model and, soon after a respawn, only arms a flag that Update
// reports later. Init has to find the down animations before CheckAnim can know them by index.
enum Offence { kWrongName = 0, kLiesDown = 0, kEarlyAnimation = 1, kUnknownKind = 2 };
// The first two are also kept as m_nBanSubCode, which tells later checks what started the ban. The
// third is used only in log lines.
enum LoggedOffence { kAfterReload = 3, kAfterChange = 4, kDuringReload = 5 };

// Reloads and changes are judged by class, up to a last one.
constexpr int kReloadClasses = 6;
// These limits also guard the lookup in the option's tables of shortest times. A weapon of a later
// class gets the caller's time unchanged.
constexpr int kChangeClasses = 10;

constexpr std::uint16_t kSlowReload = 908;  // a weapon with a minimum of its own
constexpr int kSlowReloadTime = 1850;       // ms

constexpr std::size_t kNameLength = 63;  // what the client's message holds

// Entry i here and entry i in kDownEnd are the two ends of one range, so both lists must keep the
// same order.
constexpr std::string_view kDownStart[] = {"M-c-down1", "M-c-Bdown", "Stdown-A"};
constexpr std::string_view kDownEnd[] = {"M-c-down2", "M-HE3Bdown_d", "Stdown-D_d"};

const CAnimHackOption& Option() { return GetCheckOption<CAnimHackOption>(); }

const WeaponBute* GetRecordInHand(const CPlayerObj& player) {
    const CWeapon* const weapon = player.GetActiveWeapon();
    return weapon ? weapon->m_pRecord : nullptr;
}

// ---- Bans

std::uint16_t GetHandleInHand(const CPlayerObj& player) {
    const CWeapon* const weapon = player.GetActiveWeapon();
    return weapon ? weapon->m_nHandle : kNoWeapon;
}

/// 0 for a weapon that can't be sped up.
double Stretch(std::uint32_t milliseconds, double speed) { return speed > 0 ? milliseconds / speed : 0; }

/// Milliseconds.
int GetShortestReload(const WeaponBute& weapon) {
    // The class is used as an index, so callers must have tested it against kReloadClasses.
    return weapon.WeaponId == kSlowReload ? kSlowReloadTime : Option().m_anBanFireTimeByReload[weapon.WeaponClass];
}

void StartBan(animHackInfo_t& info, double milliseconds, int subCode) {
    // Fractions are dropped before and after the rate: 1851.7 ms at a rate of 0.5 gives 1851, then
    // 925. The new ban replaces a running one, even a longer one.
    info.m_nBanTime = static_cast<std::uint32_t>(
        TruncateToInt32(std::trunc(milliseconds) * static_cast<double>(Option().m_fFireTimeCheckRate)));
    info.m_nBanStart = g_pServer->Milliseconds();
    info.m_nBanSubCode = subCode;
}

/// Weapons that fire as they like.
bool IsExempt(const WeaponBute* weapon) {
    // A missing weapon is not exempt. The bomb slot is exempt in AI modes only.
    return weapon &&
           (IsOneOf(weapon->WeaponId, 866, 1305, 1072, 980, 1018, 1699) || weapon->WeaponClass == kWeaponClassKnife ||
            (IsAIGameType(GetGameType()) && weapon->TargetSlot == kTargetSlotBomb));
}

bool EndsBan(const WeaponBute& weapon) {
    // Narrower than IsExempt: the other exempt weapons may fire, but the ban stays for the weapon
    // taken after them.
    return IsOneOf(weapon.WeaponId, 866, 1305) || weapon.WeaponClass == kWeaponClassKnife;
}

void LogTime(const CPlayerObj& player, std::string_view format, int subCode, std::uint32_t limit,
             std::uint16_t clientTime, std::uint32_t elapsed) {
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    const WeaponBute* const weapon = GetRecordInHand(player);
    if (!user) return;
    PrintLog(PrintLevel::Information, format, static_cast<std::uint32_t>(user->nUserNumber), user->szUserCharname,
             subCode, weapon ? weapon->WeaponId : -1, limit, clientTime, elapsed);
}

/// Reloading in the middle of a burst doesn't stop the burst.
bool EndsBurst(const CPlayerObj& player, const animHackInfo_t& info) {
    constexpr std::uint32_t kShotsLeft = 3;  // with the time that a client's frames add
    const WeaponBute* const weapon = GetRecordInHand(player);
    // Shots pass for three shot intervals plus the line time after the reload began. With an
    // interval of 100 ms and a line time of 50 that is 350 ms.
    return weapon && player.m_bReloadRunning && player.m_bReloadConfirmed &&
           g_pServer->Milliseconds() - info.m_nReloadBegin <=
               kShotsLeft * static_cast<std::uint32_t>(weapon->ContinuousShotInterval) + GetLineTime(player);
}

/// Is the reload still going on. It is forgotten once it is over. A slow line may have held back its start.
bool IsReloading(const CPlayerObj& player, animHackInfo_t& info, std::uint16_t clientTime) {
    const std::uint32_t elapsed = g_pServer->Milliseconds() - info.m_nValidStart;
    // The line time counts in the player's favour. For a valid time of 2000 ms, 1900 elapsed and
    // 150 of line time make 2050, so the reload is over.
    if (elapsed + GetLineTime(player) < info.m_nValidTime) {
        LogTime(player, "Hack: HostSide USN:%u Name:%s 19_%d : WPID: %d ValidTime=%d CDIFFT=%d HDIFFT=%d",
                kDuringReload, info.m_nValidTime, clientTime, elapsed);
        return true;
    }
    info.m_nValidTime = 0;
    return false;
}

bool IsBanned(const CPlayerObj& player, animHackInfo_t& info, std::uint16_t clientTime) {
    const std::uint32_t elapsed = g_pServer->Milliseconds() - info.m_nBanStart;
    // The client's own time is only logged; the decision below rests on the server's clock.
    if (clientTime < info.m_nBanTime)
        LogTime(player, "Hack: ClientSide USN:%u Name:%s 19_%d : WPID: %d BanTime=%d CDIFFT=%d HDIFFT=%d",
                info.m_nBanSubCode, info.m_nBanTime, clientTime, elapsed);
    // Unlike in IsReloading, a sum exactly equal to the limit still counts as too early.
    if (elapsed + GetLineTime(player) > info.m_nBanTime) {
        info.m_nBanTime = 0;
        return false;
    }
    LogTime(player, "Hack : HostSide USN:%u Name:%s 19_%d : WPID: %d BanTime=%d CDIFFT=%d HDIFFT=%d",
            info.m_nBanSubCode, info.m_nBanTime, clientTime, elapsed);
    return true;
}

// ---- Animations

void FindDownAnimations(HOBJECT object, animHackInfo_t& info) {
    for (std::size_t i = 0; i < info.m_anDownStart.size(); ++i) {
        const int start = g_pServer->Model()->FindAnimation(object, kDownStart[i]);
        const int end = g_pServer->Model()->FindAnimation(object, kDownEnd[i]);
        const bool isThere = start >= 0 && end >= 0;
        // If either end is missing the range becomes 1 to 0, which no index can fit.
        info.m_anDownStart[i] = isThere ? static_cast<std::uint32_t>(start) : 1;
        info.m_anDownEnd[i] = isThere ? static_cast<std::uint32_t>(end) : 0;
    }
}

// Both ends belong to the range, and so does every animation that the model lists between them.
bool IsDownAnimation(const animHackInfo_t& info, std::uint16_t animation) {
    for (std::size_t i = 0; i < info.m_anDownStart.size(); ++i)
        if (info.m_anDownStart[i] <= animation && animation <= info.m_anDownEnd[i]) return true;
    return false;
}

std::uint32_t GetTimeSinceRespawn(const animHackInfo_t& info) {
    return g_pServer->Milliseconds() - info.m_nRespawnTime;
}

}  // namespace

void HackAnim::Init(CPlayerObj* player) {
    // Without an object there is no model to search, and the ranges stay as they were.
    if (player->m_hObject) FindDownAnimations(player->m_hObject, player->m_AnimHackInfo);
    Reset(player);
}

void HackAnim::Reset(CPlayerObj* player) {
    animHackInfo_t& info = player->m_AnimHackInfo;
    info.m_nOffences = 0;
    // Starts the time after a respawn in which CheckAnim does not report a player at once.
    info.m_nRespawnTime = g_pServer->Milliseconds();
    info.m_bArmed = false;
    // Zero means that no ban and no reload is pending; the checks test for it.
    info.m_nBanTime = info.m_nValidTime = 0;
    info.m_nBanSubCode = 0;
}

void HackAnim::CancelReload(CPlayerObj* player, std::uint16_t weaponHandle) {
    if (!IsCheckActiveFor(Option(), player)) return;
    animHackInfo_t& info = player->m_AnimHackInfo;
    // Cancelling for any weapon but the one last reloaded changes nothing.
    if (info.m_nReloadWeapon != weaponHandle) return;
    info.m_nValidTime = 0;
    // A ban that a change of weapons has started since then stays in force.
    if (info.m_nBanSubCode == kAfterReload) info.m_nBanTime = 0;
}

void HackAnim::SetReloadBanTime(CPlayerObj* player, std::uint32_t milliseconds) {
    if (!IsCheckActiveFor(Option(), player)) return;
    animHackInfo_t& info = player->m_AnimHackInfo;
    double ban = milliseconds;
    const WeaponBute* const weapon = GetRecordInHand(*player);
    // The longer of the two times counts. 3000 ms at a ratio of 1.5 are 2000, but a shortest time
    // of 2200 for the class wins.
    if (weapon && weapon->WeaponClass < kReloadClasses)
        ban = std::max<double>(Stretch(milliseconds, weapon->ReloadAnimRatio), GetShortestReload(*weapon));
    StartBan(info, ban, kAfterReload);
    const std::uint16_t handle = GetHandleInHand(*player);
    // Needs the start time that StartBan has just set and the valid time of the previous reload,
    // so it must stand between the two.
    const bool goesOn = info.m_nBanStart - info.m_nValidStart < info.m_nValidTime;
    // A reload that follows on for the same weapon keeps its first beginning. Otherwise each one
    // would reopen the time in which EndsBurst lets shots pass.
    if (!goesOn || info.m_nReloadWeapon != handle) info.m_nReloadBegin = info.m_nBanStart;
    // A copy of its own, because a change of weapons overwrites the ban while the reload must
    // still be remembered.
    info.m_nValidTime = info.m_nBanTime;
    info.m_nValidStart = info.m_nBanStart;
    info.m_nReloadWeapon = handle;
}

void HackAnim::SetFireBanTime(CPlayerObj* player, std::uint32_t milliseconds, float bonus) {
    if (!IsCheckActiveFor(Option(), player)) return;
    double ban = milliseconds;
    const WeaponBute* const weapon = GetRecordInHand(*player);
    // The bonus speeds up the change: 1000 ms at ratio 1 with a bonus of 0.25 become 800, unless
    // the shortest time for the class is longer.
    if (weapon && weapon->WeaponClass < kChangeClasses)
        ban = std::max<double>(Stretch(milliseconds, weapon->ChangeWeaponAnimRatio * (1.0 + bonus)),
                               Option().m_anBanFireTimeByChange[weapon->WeaponClass]);
    StartBan(player->m_AnimHackInfo, ban, kAfterChange);
}

// Refuses nothing: it logs a reload that was too short, or forgets one that is over.
void HackAnim::CheckValidTime(CPlayerObj* player, std::uint16_t clientTime) {
    if (!IsCheckActiveFor(Option(), player) || !player->m_bAlive) return;
    animHackInfo_t& info = player->m_AnimHackInfo;
    if (info.m_nValidTime == 0) return;
    if (IsExempt(GetRecordInHand(*player))) {
        info.m_nValidTime = 0;
        return;
    }
    const std::uint32_t elapsed = g_pServer->Milliseconds() - info.m_nValidStart;
    if (clientTime < info.m_nValidTime)
        LogTime(*player, "Hack: ClientSide USN:%u Name:%s 19_%d : WPID: %d ValidTime=%d CDIFFT=%d HDIFFT=%d",
                kDuringReload, info.m_nValidTime, clientTime, elapsed);
    // No line time is added here, unlike in IsReloading.
    if (elapsed > info.m_nValidTime) {
        info.m_nValidTime = 0;
        return;
    }
    LogTime(*player, "Hack : HostSide USN:%u Name:%s 19_%d : WPID: %d ValidTime=%d CDIFFT=%d HDIFFT=%d", kDuringReload,
            info.m_nValidTime, clientTime, elapsed);
}

// True means that the shot came too early.
bool HackAnim::CheckFireTime(CPlayerObj* player, std::uint16_t fireTime, bool knifeAttack) {
    if (!IsCheckActiveFor(Option(), player) || !player->m_bAlive) return false;
    animHackInfo_t& info = player->m_AnimHackInfo;
    const WeaponBute* const weapon = GetRecordInHand(*player);
    if (IsExempt(weapon)) {
        info.m_nValidTime = 0;
        // The weapon can be used without a test, because IsExempt is false for null.
        if (EndsBan(*weapon)) info.m_nBanTime = 0;
        return false;
    }
    const bool isReloaded = info.m_nReloadWeapon == GetHandleInHand(*player);  // others may fire meanwhile
    if (isReloaded && info.m_nValidTime > 0) {
        // Has to come before IsReloading, which would refuse the last shots of the burst.
        if (EndsBurst(*player, info)) return false;
        if (IsReloading(*player, info, fireTime)) return true;
    }
    // A ban from a reload binds only the reloaded weapon; one from a change binds whichever weapon
    // is in hand.
    if (info.m_nBanTime == 0 || (info.m_nBanSubCode == kAfterReload && !isReloaded)) return false;
    // A knife attack ends the ban for the shots after it as well. It doesn't help during a reload,
    // which is judged above.
    if (knifeAttack) {
        info.m_nBanTime = 0;
        return false;
    }
    return IsBanned(*player, info, fireTime);
}

bool HackAnim::CheckAnim(CPlayerObj* player, std::uint16_t animation, std::uint8_t kind, std::string_view name) {
    const CAnimHackOption& option = Option();
    if (!IsCheckActiveFor(option, player) || !player->m_bAlive || !GetUserInfoSlot(player->tCharacterIndex))
        return false;
    animHackInfo_t& info = player->m_AnimHackInfo;
    bool isDown = IsDownAnimation(info, animation);
    if (option.m_bDieAnimChangehack) {
        if (const auto hostName = g_pServer->Model()->AnimationName(player->m_hObject, animation)) {
            const std::string expected = ToLowerCopy(*hostName);
            // The host's name can mark an animation as down even when its index lies outside the
            // known ranges.
            isDown |= expected.find("die") != expected.npos || expected.find("down") != expected.npos;
            // Case is ignored, and the host's name is cut to the length the client can send, so a
            // longer name still matches. A difference is reported at once, even right after a
            // respawn.
            if (std::string_view(expected).substr(0, kNameLength) != ToLowerCopy(name)) {
                PrintLog(PrintLevel::Information,
                         "!hack:Client ModelDB ERROR, aniIdx:%d, ClientAniName:%s, hostAniName:%s", animation, name,
                         expected);
                return ReportOptionHack(option, player, kWrongName, info.m_nOffences, true);
            }
        } else {
            // An index that the host's model doesn't know is only logged; the tests below still
            // judge it.
            PrintLog(PrintLevel::Information, "[19_0]INVALID AniIndex: %d, ClientAniName: %s", animation, name);
        }
    }

    if (player->IsAlwaysFalse189()) isDown = false;  // he was brought down
    const bool isKnownKind = IsOneOf(kind, 1, 2);
    if (isKnownKind && !isDown) {
        // A proper animation clears an earlier suspicion before Update reports it.
        info.m_bArmed = false;
        return false;
    }
    if (GetTimeSinceRespawn(info) < option.m_nTimeCheckAfterRespawn) {
        // Gives the client time to put it right. With a limit of 3000 ms, a down animation at 1000
        // arms the flag, and a proper one at 2000 clears it.
        info.m_bArmed = true;
        return false;
    }
    // An unknown kind gets here even when the animation is not a down one.
    return ReportOptionHack(option, player, isKnownKind ? kLiesDown : kUnknownKind, info.m_nOffences);
}

void HackAnim::Update(CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player) || !player->m_bAlive) return;
    animHackInfo_t& info = player->m_AnimHackInfo;
    // CheckAnim runs only when an animation is reported, so this pass finds the player who sends
    // no proper one before the time is up.
    if (info.m_bArmed && GetTimeSinceRespawn(info) > Option().m_nTimeCheckAfterRespawn)
        ReportOptionHack(Option(), player, kEarlyAnimation, info.m_nOffences);
}
