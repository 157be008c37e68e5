// From an offence to the report that ends a player's match.

#include "cheat/options.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"

// Counts an offence against its option and, once the limit is passed or the caller forces it, logs
// it and notifies the player object. Callers go through IsCheckActiveFor first, because
// ReportOptionHack uses the player pointer untested. HackManagerExitSkip and IsNotModelFilter
// serve other checks: one hands the same count to three of them, the other sorts objects for
// casts.
void ICheckHack::LogHack(const UserInfo& user, int subCode) const {
    PrintLogMsg(kLogHackReport, std::to_string(static_cast<std::uint32_t>(user.nUserNumber)), user.szUserCharname,
                m_nCode, subCode);
}

bool IsCheckActiveFor(const ICheckHack& option, const CPlayerObj* player) { return player && option.IsActive(); }

bool ReportOptionHack(const ICheckHack& option, CPlayerObj* player, int subCode, int& offences, bool force) {
    if (player->m_bHackReported) return true;
    // The caller's counter rises before the test, so this offence is included; a forced report
    // leaves the counter alone.
    if (!force && !option.IsOverLimit(++offences)) return false;
    if (const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex)) option.LogHack(*user, subCode);
    player->NotifyHacking(option, subCode);
    return true;
}

void HackManagerExitSkip(CPlayerObj* player) {
    const auto& option = GetCheckOption<CHackMgrOption>();
    if (!IsCheckActiveFor(option, player)) return;
    const auto reports = static_cast<std::uint8_t>(option.m_nCountForExitSkip);
    HackEscapeWarp::SetBoostZone(player, reports);
    HackCheckUserPosition::SetSkipCount(player, reports);
    HackMoveSpeed::SetBoostZone(player, reports);
}

bool IsNotModelFilter(HOBJECT object) {
    if (g_pPhysics->IsWorldObject(object)) return true;
    const auto type = g_pCommon->TypeOf(object);
    // An object without a known type is turned down just as a model is.
    return type && type != ObjectType::Model;
}
