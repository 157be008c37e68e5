// What a player does, as far as it gives him away, and what he earns for spies.

#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/team/spy/doubt_gauge.h"
#include "modes/team/spy/player.h"
#include "modes/team/spy/quests.h"
#include "modes/team/spy/user_info.h"
#include "protocol/fire.h"
#include "protocol/presence.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

using Spy::DoubtEvent;

namespace {

// Serves both as the wait until the next update and as the time that the gauge is told has passed,
// so the two stay equal.
constexpr float kDoubtInterval = 0.1f;  // seconds

/// What an animation message says of a blow.
enum BlowAction : std::uint8_t { kKnife = 2, kKnifeBigShot = 3 };
// Compared with the message's m_nClientValue, while the actions above are compared with its
// m_nAction.
enum BlowValue : std::uint8_t { kGunKnife = 8, kOtherBigShot = 16 };

/// Places of the deaths in the statistics.
enum { kSpyBySpy = 11, kSpyByRegular = 12, kRegularBySpy = 13 };

}  // namespace

// ---- Life

void SpyPlayerCtrlr::Update() {
    CPlayerObj::Update();
    if (!IsHiddenSpy() || !m_pDoubt) return;
    // Set after the base class's update, so that this interval is the last one asked for while he
    // is hidden.
    g_pServer->SetNextUpdate(m_hObject, kDoubtInterval);
    m_pDoubt->Update(kDoubtInterval);
}

void SpyPlayerCtrlr::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    // Emptied before the new life begins, so a bomb from the last one isn't carried over.
    SetWeaponSlotItem(kTargetSlotBomb, kNoWeapon);
    CPlayerObj::Respawn(nano, option, respawnCode);
    m_bBombActor = false;
    if (!IsSpy()) return;
    // Runs after the base class's respawn and for spies only, who have no ammunition but that of
    // supply boxes. His role must therefore be known before he respawns. Slots for which GetWeapon
    // finds nothing are skipped.
    for (const int slot : {kTargetSlotPrimary, kTargetSlotSecondary, kTargetSlotThrowable1, kTargetSlotThrowable2,
                           kTargetSlotThrowable3})
        if (CWeapon* const gun = GetWeapon(GetWeaponSlotItem(slot))) RegisterWeaponAndSubs(*gun);
    if (m_hClient) SendAIShotInfo();  // it has just heard of full ones
}

void SpyPlayerCtrlr::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // The base class is called last, so this still tells a first death from a repeated one, which
    // exposes nobody and earns nothing.
    if (m_bAlive) {
        if (IsHiddenSpy()) ChangeSpyState(SpyState::Exposed, SpyReason::Died);
        // CreditKiller needs m_bBombActor, so the flag is cleared only after it. The exposure
        // before it does no harm, as an exposed spy still counts as a spy.
        if (g_pRoundMgr && g_pRoundMgr->IsRoundInProgressForRule()) CreditKiller(killer);
        m_bBombActor = false;
    }
    CPlayerObj::OnDeath(killer, blow);
}

/// Nobody earns anything for his own death.
void SpyPlayerCtrlr::CreditKiller(CCharacter* killer) {
    const auto* const player = dynamic_cast<SpyPlayerCtrlr*>(killer);
    if (!player || player == this) return;
    // A spy's death is worth one point to any other player. If the victim was busy with the bomb,
    // a killer who is a spy gets one more: two for a spy who was planting, one for a regular
    // player who was defusing.
    if (IsSpy()) Spy::AddPoints(*killer, 1);
    if (m_bBombActor && player->IsSpy()) Spy::AddPoints(*killer, 1);
    // Counted in the victim's statistics, not the killer's. A regular player killed by another has
    // no place there.
    if (IsSpy())
        ++m_nSpyStatistics[player->IsSpy() ? kSpyBySpy : kSpyByRegular];
    else if (player->IsSpy())
        ++m_nSpyStatistics[kRegularBySpy];
}

// ---- Blows and shots

void SpyPlayerCtrlr::OnMsgAnim(const GAMEPROTO_CS_ANIM& report) {
    CPlayerObj::OnMsgAnim(report);
    const auto raise = [this](DoubtEvent event) {
        // Tested for each event, because one message can raise two. With the default gains and a
        // factor of 1, action 2 with value 8 adds 30 + 45 = 75; if the first exposes him, the
        // second is dropped.
        if (m_nSpyState == SpyState::Active && m_pDoubt) m_pDoubt->OnDoubtEvent(event);
    };
    if (report.m_nAction == kKnife) raise(DoubtEvent::Knife);
    if (report.m_nAction == kKnifeBigShot) raise(DoubtEvent::KnifeBigShot);
    if (report.m_nClientValue == kGunKnife) raise(DoubtEvent::GunKnife);
    if (report.m_nClientValue == kOtherBigShot) raise(DoubtEvent::KnifeBigShot);
}

void SpyPlayerCtrlr::OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) {
    // A charged shot of a hidden spy is dropped whole, before the base class sees it.
    if (fire.m_nChargeShotId != kNoWeapon && IsHiddenSpy()) return;
    CPlayerObj::OnMsgClientFire(fire);
    // Knife attacks are left out here because OnMsgAnim counts them.
    if (m_nSpyState != SpyState::Active || fire.m_bKnifeAttack || !m_pDoubt) return;
    const WeaponBute* const record = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    // A shot without a weapon record counts as a gun shot. Weapons of other slots, such as
    // throwables, add nothing.
    if (!record || IsOneOf(record->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary))
        m_pDoubt->OnDoubtEvent(DoubtEvent::GunShot);
}

// ---- The bomb

/// Clients may say so of anybody, at any time. It counts only for him who has the bomb.
void SpyPlayerCtrlr::SendStartSetupC4(std::uint8_t player, float setupTime) {
    CPlayerObj::SendStartSetupC4(player, setupTime);
    // The base class has handled the message by now; these checks decide only about exposure, the
    // actor flag and the quests.
    if (player != tCharacterIndex || !m_bAlive || GetWeaponSlotItem(kTargetSlotBomb) == kNoWeapon) return;
    if (IsHiddenSpy()) ChangeSpyState(SpyState::Exposed, SpyReason::Plants);
    // Makes his death worth more to a spy, and lets SendCancelSetupC4 know that there is something
    // to cancel. OnBombEvent clears it once the bomb is planted.
    m_bBombActor = true;
    Quest::InGameQuestManager::GetInstance().OnObjectiveEvent(m_hObject, Quest::ObjectiveEvent::PlantingStarted);
}

void SpyPlayerCtrlr::SendCancelSetupC4(std::uint8_t player) {
    CPlayerObj::SendCancelSetupC4(player);
    // Without a start that counted, a cancellation isn't told to the quests.
    if (player != tCharacterIndex || !m_bBombActor) return;
    m_bBombActor = false;
    Quest::InGameQuestManager::GetInstance().OnObjectiveEvent(m_hObject, Quest::ObjectiveEvent::PlantingCancelled);
}
