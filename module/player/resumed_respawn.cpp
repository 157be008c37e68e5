// A player comes back into a match that goes on from another server, with what his client still knows of him.

#include "cheat/checks.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/client_talk.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/movement.h"
#include "protocol/notices.h"
#include "protocol/player.h"
#include "protocol/presence.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kMostReportedHealth = 255;  // he has so much or more

using ReportedWeapon = GAMEPROTO_CS_CLIENT_RESUME_INFO::Weapon;

// Looks through all places of all his bags, not just the bag that he carries now.
bool IsInBags(const UserInfo& user, std::uint16_t weaponId) {
    return std::ranges::any_of(user.tBag, [=](const WeaponBag& bag) {
        return std::ranges::find(bag.anWeapon, weaponId) != bag.anWeapon.end();
    });
}

/// With the rounds that the client still has, or those that the weapon comes with. Nothing when it isn't his.
ResumedWeapon Resume(const ReportedWeapon& report, const ResumedWeapon& known, const UserInfo& user, int slot) {
    const WeaponBute* const bute = GetWeaponBute(report.m_nWeaponId);
    // A weapon that the record already has in this slot needs no further proof. Any other one must
    // belong into the slot by its own data and lie in one of his bags.
    const bool isKnown = known.nId == report.m_nWeaponId;
    // Grenades lie in any of the slots for them.
    if (!bute || (!isKnown && (bute->TargetSlot != slot || !IsInBags(user, report.m_nWeaponId)))) return {};
    // A weapon that the record didn't know starts with its full base ammunition, which is then
    // also the most that the client can claim for it.
    ResumedWeapon full{.nId = report.m_nWeaponId,
                       .nClip = GetWeaponBaseClip(report.m_nWeaponId),
                       .nReserve = GetWeaponBaseReserve(*bute, true)};
    if (isKnown) full = known;
    if (!report.m_bHasAmmo) return full;
    // Only the sum is binding, not how it is divided. From a known 30 and 90, a report of 25 and
    // 95 is taken as it is, while 30 and 120 becomes 30 and 90. Negative counts are taken as 0.
    const int rounds = std::max(full.nClip, 0) + std::max(full.nReserve, 0);  // a reload may be news
    const int clip = std::clamp(report.m_nClip, 0, rounds);
    full.nClip = clip;
    // The reserve gets at most what the clip has left of the sum, so both together never exceed
    // it.
    full.nReserve = std::clamp(report.m_nReserve, 0, rounds - clip);
    return full;
}

}  // namespace

void CPlayerObj::OnClientResumeInfo(const GAMEPROTO_CS_CLIENT_RESUME_INFO& report) {
    PrintLogMsg(kLogClientResumes, tCharacterIndex, report.m_nHealth);
    // The report only corrects the record from which he will be brought back. Once he is alive it
    // comes too late and changes nothing.
    ResumeRecord* const record = m_bAlive ? nullptr : FindResumeRecord(tCharacterIndex);
    if (!record || !record->ComesBackAlive()) return;

    // The report can lower the health but not raise it: a known 100 and a reported 60 give 60, a
    // known 40 and a reported 60 stay 40. A report of 255 may stand for more, so it leaves the
    // record alone.
    if (report.m_nHealth < kMostReportedHealth) record->nHealth = std::min<int>(record->nHealth, report.m_nHealth);
    record->bDead = report.m_nHealth == 0;
    record->nWeaponSlot = report.m_nWeaponSlot;
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        if (slot == kTargetSlotBomb) continue;  // who carries it is the match's to say
        ResumedWeapon& weapon = record->tWeapon[slot];
        // Each slot is checked against what the record had there before. What isn't accepted comes
        // back empty and so also removes the weapon that was known.
        weapon = Resume(report.m_Weapons[slot], weapon, *GetUserInfoSlot(tCharacterIndex), slot);
        if (weapon.nId == kNoWeapon) continue;
        PrintLog(PrintLevel::Debug, "Setting Weapontype %d For Character : %d\r\n", weapon.nId, tCharacterIndex);
    }
}

bool CPlayerObj::ResumedRespawn(bool nano) {
    // Clears what belongs to a single life before the character is brought back, so that nothing
    // set during the respawn is lost.
    static_cast<PlayerLife&>(*this) = {};
    if (!CCharacter::ResumedRespawn(nano)) {
        PrintLogMsg(kLogResumeFailed);
        return false;
    }
    GAMEPROTO_SC_RESPAWN notice{.m_bResumed = true};
    // Place and rotation are read back from the object after the respawn, so the notice tells the
    // client where he really stands.
    g_pServer->GetPosition(m_hObject, notice.m_vPosition);
    g_pServer->GetRotation(m_hObject, notice.m_rRotation);
    ResetPlayerChecks(this, m_nChecker);
    SendAIScore();
    SendWeapons();
    if (m_hClient) {
        SendWaveRespawn();
        // Takes the same rotation that the client is about to get, so that his next view is
        // compared with the right one.
        HackAutoAim::SetBaseFromRotation(this, notice.m_rRotation);
        g_pServer->SendToClient(Pack(MSG_SC_RESPAWN, notice), m_hClient, Delivery::Guaranteed);
        ExpectRespawnAck(*this);
        PrintLog(PrintLevel::Debug, "Sended MSG_SC_RESPAWN in ResumedRespawn() : %d\r\n", tCharacterIndex);
        // When the freeze time is already over, he is told so right after his respawn.
        if (g_pRoundMgr && g_pRoundMgr->m_fFreezeTimeLeft <= 0)
            g_pServer->SendToClient(Pack(MSG_SC_BUYSTOPTIMEEND), m_hClient, Delivery::Guaranteed);
    }
    AnnouncePlantedBomb();
    // What follows is only for the player's own screen, so a player without a client is done here.
    if (!m_hClient) return true;
    TellOfDroppedWeapons(*this, kTargetSlotBomb);
    if (GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon)
        SendToClient(Pack(MSG_SC_C4_CARRIEDBY, GAMEPROTO_SC_C4_CARRIEDBY{.m_nPlayer = tCharacterIndex}), m_hClient);
    return true;
}
