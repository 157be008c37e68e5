// Where a player looks when he shoots, and whether hits throw him back.

#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "player/client_talk.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"

namespace {

// Compares the view angles a client reports with those the server expects, and watches for hits
// whose knock-back goes unanswered. The base angles in m_AutoAimInfo are set or shifted from
// outside, and Check adds the client's accumulated change to them. OnHit and OnAck raise and lower
// a waiting count, which Detect judges by the time since the last hit.
const CAutoAimOption& AimOption() { return GetCheckOption<CAutoAimOption>(); }
const CKnockBackHackOption& KnockBackOption() { return GetCheckOption<CKnockBackHackOption>(); }

}  // namespace

void HackAutoAim::Reset(CPlayerObj* player) {
    if (IsCheckActiveFor(AimOption(), player)) player->m_AutoAimInfo.m_nOffences = 0;
}

void HackAutoAim::SetBaseFromRotation(CPlayerObj* player, const LTRotation& rotation) {
    const EulerAngles angles = QuaternionToEuler(rotation);
    SetBase(player, angles.pitch, angles.yaw);
}

void HackAutoAim::AddBase(CPlayerObj* player, float pitch, float yaw) {
    player->m_AutoAimInfo.m_fBasePitch += pitch;
    player->m_AutoAimInfo.m_fBaseYaw += yaw;
}

void HackAutoAim::SetBase(CPlayerObj* player, float pitch, float yaw) {
    player->m_AutoAimInfo.m_fBasePitch = pitch;
    player->m_AutoAimInfo.m_fBaseYaw = yaw;
}

bool HackAutoAim::Check(CPlayerObj* player, float pitch, float yaw, float pitchChange, float yawChange) {
    if (!IsCheckActiveFor(AimOption(), player) || !IsFighting(*player) || SpeaksOfOldLife(*player)) return false;
    AutoAimInfo_t& info = player->m_AutoAimInfo;
    // The change is counted from the base, not from the last message, so a match leaves the base
    // alone. A base of 1.0 and a change of 0.2 expect 1.2.
    const float expectedPitch = info.m_fBasePitch + pitchChange, expectedYaw = info.m_fBaseYaw + yawChange;
    const float gap = AimOption().m_fMouseRotGap;
    if (IsNear(pitch, expectedPitch, gap) && IsNear(yaw, expectedYaw, gap)) return false;

    // Moves the base to fit the reported angles, so one jump is not found again with the next
    // message. Reporting 1.5 with a change of 0.2 gives a base of 1.3. Excused players get the new
    // base too.
    SetBase(player, pitch - pitchChange, yaw - yawChange);
    if (MayNotKnowItsView(*player)) return false;
    ReportOptionHack(AimOption(), player, 0, info.m_nOffences);
    PrintLog(PrintLevel::Information, "Hack Auto Aim [%d]: Client(%.3f, %.3f) Host(%.3f, %.3f) Accumed(%.3f, %.3f)\n",
             player->tCharacterIndex, pitch, yaw, expectedPitch, expectedYaw, pitchChange, yawChange);
    return true;
}

void HackKnockBack::Reset(CPlayerObj* player) {
    if (IsCheckActiveFor(KnockBackOption(), player)) player->m_KnockBackInfo = {};
}

void HackKnockBack::OnHit(CPlayerObj* player) {
    ++player->m_KnockBackInfo.m_nWaiting;
    player->m_KnockBackInfo.m_nLastHit = g_pServer->Milliseconds();
}

void HackKnockBack::OnAck(CPlayerObj* player) {
    int& waiting = player->m_KnockBackInfo.m_nWaiting;
    if (waiting < 1) {
        PrintLog(PrintLevel::Information, "KnockBack : DecreaseWait[%d] - Warnning!\n", waiting);
        // An answer without a hit must not push the count below 0, so it is raised to 1 and then
        // lowered.
        waiting = 1;
    }
    --waiting;
}

bool HackKnockBack::Detect(CPlayerObj* player) {
    const CKnockBackHackOption& option = KnockBackOption();
    if (!IsCheckActiveFor(option, player) || !IsFighting(*player)) return false;
    KnockBackInfo_t& info = player->m_KnockBackInfo;
    // Each new hit restarts the wait for all that are open. With a wait time of 5, hits at 0 and 3
    // seconds are judged from 8 seconds on.
    const double seconds = (g_pServer->Milliseconds() - info.m_nLastHit) / 1000.0;
    if (info.m_nWaiting == 0 || seconds < option.m_fWaitTime) return false;

    ReportOptionHack(option, player, 0, info.m_nOffences);
    PrintLog(PrintLevel::Information, "KnockBack Detected : time[%f] waitCount[%d] hackCount[%d]\n", seconds,
             info.m_nWaiting, info.m_nOffences);
    // The same hits are not reported twice. An answer that still arrives later ends in OnAck's
    // warning.
    info.m_nWaiting = 0;
    return true;
}
