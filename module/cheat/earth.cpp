// Players who sink into the ground: another client sees it, and the host looks for himself.

#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/utils.h"

namespace {

constexpr int kBelowGround = 0;

const CEarthHackOption& Option() { return GetCheckOption<CEarthHackOption>(); }

/// Whether the level is in the way straight down. The probe isn't solid: no character stops it, not even the player.
bool ProbeBelow(const LTVector& position) {
    // Null only when the probe can't be made; the answer is then false, so nobody is reported.
    const BaseClass* const probe = g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), {});
    if (!probe) return false;
    const HOBJECT object = probe->m_hObject;
    g_pPhysics->SetDims(object, {1, 1, 1});
    // The path ends m_fMaxYOffset lower: with an offset of 100, a player at y 250 is probed down
    // to y 150.
    const bool isBlocked =
        g_pPhysics->IsPathBlocked(object, position, position - LTVector{0, Option().m_fMaxYOffset, 0});
    // The probe must go before the return, or each answer would leave one more object in the
    // level.
    g_pServer->RemoveObject(object);
    return isBlocked;
}

}  // namespace

void HackEarth::InitPlayer(CPlayerObj* player) { SetChecker(player, 0); }

// Starts a fresh record and appoints the one client whose answers count. InitPlayer passes 0, so
// until somebody else is appointed that is character 0. A checker of kMaxPlayers or more leaves
// the old record as it was.
void HackEarth::SetChecker(CPlayerObj* player, std::uint8_t checker) {
    if (!IsCheckActiveFor(Option(), player) || checker >= kMaxPlayers) return;
    earthHackInfo_t& info = player->m_EarthHackInfo;
    info.m_nOffences = 0;
    info.m_nChecker = checker;
    info.m_bPassMap = Option().IsPassMap(GetCurrentMapIndex());
    PrintLog(PrintLevel::Debug, "idx[%d] : info{%x}.checker <= %d ===============\n", player->tCharacterIndex,
             player->m_hObject, checker);
}

void HackEarth::SendHackParameters(CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player)) return;
    SendHackParameter(*player, kParameterEarth,
                      {Option().m_fMaxYOffset, static_cast<float>(Option().m_nMinMovePacketCount)});
}

void HackEarth::OnVerificationAck(CPlayerObj* responder, std::uint8_t player) {
    CPlayerObj* const suspect = IsCheckActiveFor(Option(), responder) ? GetPlayerInSlot(player) : nullptr;
    if (!suspect || !IsInPlay(*suspect)) return;
    earthHackInfo_t& info = suspect->m_EarthHackInfo;
    // A client's word alone isn't enough: he must be the appointed checker, and the host's own
    // probe must agree. The probe comes last because it creates an object.
    if (info.m_nChecker != responder->tCharacterIndex || info.m_bPassMap || !ProbeBelow(suspect->GetPosition())) return;
    ReportOptionHack(Option(), suspect, kBelowGround, info.m_nOffences);
}
