// How fast a player plants and defuses the bomb.

#include "character/achievements.h"
#include "character/lookups.h"
#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/basic_player_info.h"
#include "data/item_bute.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/room_info.h"

namespace {

// Lies beyond the values of BombWork, so the log can tell it from both.
constexpr int kWithoutStart = 2;  // logged in place of the work

const CC4KitAbuse& Option() { return GetCheckOption<CC4KitAbuse>(); }

/// How much faster he is with one is up to his client.
bool HasKit(CPlayerObj& player, BombWork work) {
    // A bomb kit covers both kinds of work, a defuse kit only defusing. Check lets the holder pass
    // without looking at the time.
    return player.FindInventoryEntry(kUseBombKit) ||
           (work == BombWork::Defuses && player.FindInventoryEntry(kUseDefuseKit));
}

/// Seconds; 0 when nothing says how long it takes.
float GetRequiredTime(const CPlayerObj& player, const UserInfo& user, BombWork work) {
    // Without a body the 0 lets Check pass him, as no elapsed time is shorter. With one,
    // m_pAchieve must be set, since it is dereferenced for the bonus.
    const BasicPlayerInfoBute* const body = GetBody(GetCharacterTypeOfUser(&user));
    if (!body) return 0;
    return ApplyStatBonusByType(*player.m_pAchieve, kAchieveBombTime,
                                work == BombWork::Plants ? body->C4PlantTime : body->C4DefuseTime);
}

}  // namespace

void HackC4Kit::Reset(CPlayerObj* player) {
    c4kitAbuseInfo_t& info = player->m_C4KitAbuseInfo;
    // Empties both starts; the plant animation and the count of offences are kept.
    info.m_Starts = {};
    info.m_bLoggedWithoutStart = false;
}

void HackC4Kit::InitAnims(CPlayerObj* player, int gameType) {
    Reset(player);
    const int animation = g_pServer->Model()->FindAnimation(
        player->m_hObject, gameType == kGameTypeTagging ? "M-shoot-GPS-upper" : "M-shoot-c4-upper");
    // A negative answer is stored as 0, which OnStart doesn't accept as the start of planting.
    player->m_C4KitAbuseInfo.m_nPlantAnimation = static_cast<std::uint16_t>(std::max(animation, 0));
}

void HackC4Kit::OnStart(CPlayerObj* player, BombWork work, std::uint16_t animation) {
    c4kitAbuseInfo_t& info = player->m_C4KitAbuseInfo;
    // Planting starts only with the animation that InitAnims found, defusing with any. A repeated
    // start sets the clock anew.
    const bool startsPlanting = work == BombWork::Plants && animation != 0 && animation == info.m_nPlantAnimation;
    if (!startsPlanting && work != BombWork::Defuses) return;
    info.m_Starts[static_cast<std::size_t>(work)] = g_pServer->Milliseconds();
}

bool HackC4Kit::Check(CPlayerObj* player, BombWork work) {
    const CC4KitAbuse& option = Option();
    const UserInfo* const user = player ? GetUserInfoSlot(player->tCharacterIndex) : nullptr;
    if (!IsCheckActiveFor(option, player) || !user || HasKit(*player, work)) return false;
    c4kitAbuseInfo_t& info = player->m_C4KitAbuseInfo;
    const auto start = info.m_Starts[static_cast<std::size_t>(work)];
    if (!start) {
        // Work without a start is refused each time, but logged only once until Reset.
        if (!std::exchange(info.m_bLoggedWithoutStart, true)) option.LogHack(*user, kWithoutStart);
        return true;
    }
    const double elapsed = (g_pServer->Milliseconds() - *start) / 1000.0;
    // The tolerance is added to the elapsed time: for 3 seconds of work and a tolerance of 0.3,
    // 2.8 seconds pass and 2.6 don't. Even then the work is refused only when ReportOptionHack
    // reports the player.
    if (GetRequiredTime(*player, *user, work) <= elapsed + option.m_fTimeTolerance) return false;
    option.LogHack(*user, static_cast<int>(work));
    return ReportOptionHack(option, player, static_cast<int>(work), info.m_nOffences);
}
