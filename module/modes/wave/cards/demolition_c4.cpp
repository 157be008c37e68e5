/*
 * Follows a thrown charge from launch to blast without simulating it: its place is computed from
 * launch position, velocity and time. Launch has to come first, since nothing else but Adhere
 * changes an inactive charge. Adhere stores the two flight times between which the charge struck,
 * and GetRestPosition casts a ray between the matching points to find the surface. Explode takes
 * that point as its centre. Detonate ends the active phase but leaves the object for the card to
 * remove.
 */
#include "modes/wave/cards/demolition_c4.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "modes/wave/cards/card_blast.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/replication.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>
#include <optional>

REGISTER_CLASS(CDemolitionC4);

namespace {

/// No throw takes longer.
bool IsFlightTime(float seconds) {
    constexpr float kLongestFlight = 20;
    // Both ends are allowed, and NaN fails both comparisons, so it is refused too.
    return seconds >= 0 && seconds <= kLongestFlight;
}

}  // namespace

void CDemolitionC4::Launch(const TechCard& card, const LTVector& position, const LTRotation& rotation,
                           const Charge& charge) {
    m_hOwner = card.m_hOwner;
    const PlayerReplicationInfo* const info = card.GetReplication();
    // Without replication info there is no team, and the charge stays inactive.
    if (!info) return;
    m_nTeam = info->m_TeamIndex;
    m_vLaunchPos = position;
    m_rRotation = rotation;
    constexpr float kUsualSpeed = 3800;
    const WeaponBute* const weapon = GetWeaponBute(card.m_wCardWeapon);
    // The speed comes from the weapon's data, or is 3800 if there is none, along the forward
    // direction of the rotation.
    m_vLaunchVel = (weapon ? weapon->ThrowVelocity : kUsualSpeed) * GetRotationForward(rotation);
    CallScriptFunction("SetDefaultData_Demolition");
    GetScriptFloat("DemoltionDamageBonus", m_fStructureBonus);
    m_Charge = charge;
    m_bActive = true;
    m_bStuck = false;
}

void CDemolitionC4::SetFlight(const LTVector& position, const LTVector& velocity) {
    // Once stuck, the curve must not move, because GetRestPosition still derives the place from
    // it.
    if (!m_bActive || m_bStuck) return;
    m_vLaunchPos = position;
    m_vLaunchVel = velocity;
}

LTVector CDemolitionC4::GetFlightPosition(float seconds) const {
    // Half the acceleration, as the formula multiplies it by the square of the time. A level throw
    // at 3800 is, after one second, about 3800 ahead and 2750 lower; after two, 7600 ahead and
    // 11000 lower.
    constexpr LTVector kHalfAcceleration{0.5f, -2750, 0.5f};  // the clients fly it like this
    return m_vLaunchPos + seconds * m_vLaunchVel + seconds * seconds * kHalfAcceleration;
}

bool CDemolitionC4::Adhere(MessageReader message) {
    const auto slot = static_cast<int>(message.ReadBits(8));
    const float from = message.ReadFloat(), to = message.ReadFloat();
    const bool isStuck = message.ReadBits(1) != 0;
    const LTVector position = message.ReadDirection();
    // Everything is read and checked before anything is stored, so a refused message leaves the
    // charge as it was. True only means that the message was accepted; whether it sticks is
    // m_bStuck.
    if (!IsFlightTime(from) || !IsFlightTime(to) || !IsFinite(position)) return false;
    m_fStickTimeFrom = from;
    m_fStickTimeTo = to;
    m_bStuck = isStuck;
    g_pServer->SetPosition(m_hObject, position);

    if (const CCharacter* const carrier = GetCharacterInSlot(slot)) {
        MessageWriter notice = Pack(MSG_SC_TECHCARD_DEMOLITION_C4_ADHERE);
        notice.WriteDirection(GetFlightPosition(from));
        notice.WriteBits(carrier->tCharacterIndex, 8);
        SendToPlayer(notice, carrier->m_hObject);
    }
    return true;
}

LTVector CDemolitionC4::GetRestPosition() const {
    LTVector from = GetFlightPosition(m_fStickTimeFrom), to = GetFlightPosition(m_fStickTimeTo);
    std::optional<CastHit> hit;
    // Two zero times give a segment without length, which can't hit anything. So the search goes
    // 100 back and 100 ahead of the launch position, along the direction of the throw.
    if (m_fStickTimeFrom == 0 && m_fStickTimeTo == 0) {
        constexpr float kReach = 100;
        const LTVector reach = kReach * Normalized(m_vLaunchVel);
        from = m_vLaunchPos - reach;
        to = m_vLaunchPos + reach;
        hit = g_pServer->CastSegment(from, to, kCastSight, [](HOBJECT object) { return CardIntersectFilter(object); });
    } else {
        hit = g_pServer->CastSegment(from, to, kCastSight);
    }
    // With no hit, or one on an object the filter refuses, the end of the segment serves as the
    // place.
    if (!hit || !CardIntersectFilter(hit->object)) return to;
    LTVector halfExtents;
    g_pPhysics->GetDims(m_hObject, halfExtents);
    // Moved off the surface by half the model's size, so that the centre of the blast does not lie
    // in the wall.
    return hit->point + halfExtents.x * hit->normal;
}

bool CDemolitionC4::TakeDamage(HOBJECT attacker, float amount) {
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(attacker);
    // Teammates can't damage it, but its owner can.
    if (!m_bActive || !info || (info->m_TeamIndex == m_nTeam && attacker != m_hOwner)) return false;
    // Takes no more than what is left, so the hit points stop at 0 and a huge amount can't
    // overflow the int. With 50 left, 80 takes 50 and the charge has to explode; 20.7 takes 20 and
    // leaves 30.
    m_Charge.m_nHP -= TruncateToInt32(std::min<double>(amount, std::max(m_Charge.m_nHP, 0)));
    return m_Charge.m_nHP <= 0;
}

void CDemolitionC4::Detonate(bool explode) {
    if (!m_bActive || !g_pServer->ObjectOf(m_hOwner)) return;
    // Cleared before the blast, so a charge goes off once; later calls return above.
    m_bActive = false;
    MessageWriter notice = Pack(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_BOOM);
    notice.WriteObject(m_hOwner);
    notice.WriteBits(explode, 1);
    SendToClient(notice, {});
    if (explode) Explode();
}

void CDemolitionC4::Explode() const {
    const LTVector centre = GetRestPosition();
    std::vector<BlastHit> hits = FindBlastHits(centre, m_Charge.m_fRadius, m_Charge.m_fDamage);
    // Structures take the bonus on top: 1000 with a bonus of 0.5 becomes 1500.
    for (BlastHit& hit : hits)
        if (hit.m_bStructure) hit.m_fDamage += hit.m_fDamage * m_fStructureBonus;
    CardBlast{.m_hSender = m_hOwner,
              .m_nTeam = m_nTeam,
              .m_Hit = {.m_vSourcePos = centre,
                        .m_tWeaponType = kCardWeaponCharge,
                        .m_eDamageType = kDamageExplosion,
                        .m_bNoDamageNotice = true}}
        .Deal(hits);
}
