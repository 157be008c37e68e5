/*
 * Runs a shield's charge: Start arms it, Tick watches the time, and Finish ends it, with a blast
 * when time is up or without one if the caller wants none. The blast hurts only what IsInFront
 * accepts. SetOwner belongs before the end, since the blast and the notice use the owner and team
 * it stores.
 */
#include "modes/wave/cards/explosion_shield.h"

#include "character/damage_types.h"
#include "modes/wave/cards/card_blast.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <numbers>

REGISTER_CLASS(CExplosionShield);

void CExplosionShield::SetOwner(const CPlayerObj& owner) {
    m_hOwner = owner.m_hObject;
    m_nOwnerIndex = owner.tCharacterIndex;
    if (const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(m_hOwner)) m_nTeam = info->m_TeamIndex;
}

void CExplosionShield::Start(const Charge& charge) {
    m_bActive = true;
    m_Charge = charge;
    // A fresh timer, so nothing of an earlier run, such as m_bDone, carries over.
    m_Timer = {};
    m_Timer.Start(ToMilliseconds(charge.m_fTime));
}

void CExplosionShield::Tick() {
    if (!m_bActive) return;
    m_Timer.Update(g_pServer->Milliseconds());
    if (m_Timer.m_bDone) Finish(true);
}

void CExplosionShield::Finish(bool explode) {
    if (!m_bActive) return;
    // Cleared first, so a call that comes back here during the blast does nothing.
    m_bActive = false;
    if (explode) Explode();
    MessageWriter notice = Pack(MSG_SC_TECHCARD_SHIELD_BOOM);
    notice.WriteBits(m_nOwnerIndex, 8);
    notice.WriteBits(explode, 1);
    notice.WriteDirection(GetPosition());
    notice.WriteRotation(GetRotation());
    SendToClient(notice, {});
}

/// Whoever is near it is hurt on all sides.
bool CExplosionShield::IsInFront(const LTVector& position) const {
    constexpr float kNear = 150;
    LTVector direction = position - GetPosition();
    // Measured with the height, before that is dropped for the angle.
    if (VectorLength(direction) <= kNear) return true;
    direction.y = 0;
    const float angle = AngleBetween(GetRotationForward(GetRotation()), Normalized(direction));
    // The angle counts to either side of the forward direction: with 60, someone 50 degrees to the
    // left is hit, someone at 70 is not, and the whole arc is 120 degrees.
    return angle * 180 / std::numbers::pi_v<float> <= m_Charge.m_fAngle;
}

void CExplosionShield::Explode() const {
    const LTVector centre = GetPosition();
    std::vector<BlastHit> hits = FindBlastHits(centre, m_Charge.m_fRadius, m_Charge.m_fDamage);
    std::erase_if(hits, [this](const BlastHit& hit) { return !IsInFront(hit.m_vPosition); });
    // If the owner's object is gone, the shield itself stands as the sender.
    CardBlast{.m_hSender = g_pServer->ObjectOf(m_hOwner) ? m_hOwner : m_hObject,
              .m_nTeam = m_nTeam,
              .m_Hit = {.m_vSourcePos = centre, .m_tWeaponType = kCardWeaponShield, .m_eDamageType = kDamageExplosion}}
        .Deal(hits);
}
