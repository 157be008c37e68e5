/*
 * Runs the areas in which mutants are slowed. StiffActivator opens a StiffObject for a client's
 * request that passes its checks and TakeLanding, and drops it when its time is over. The area
 * announces itself when it is made and remembers in m_Nanos who is inside, so that messages and
 * debuffs go out only when a mutant enters or leaves. Its destructor announces the end.
 */
#include "modes/nano/vazu6/stiffness.h"

#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "modes/nano/vazu6/debuffs.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace Nano {

namespace {

// The first ids of a round are used once, the others again and again.
constexpr int kFirstRepeatedId = 127, kIdEnd = 255;
constexpr std::size_t kMostAreas = kIdEnd - kFirstRepeatedId;  // so that no two have the same

}  // namespace

// ---- One area

StiffObject::StiffObject(HOBJECT owner, const LTVector& position, std::uint16_t weaponId, std::uint8_t id)
    : m_hOwner(owner), m_vPosition(position), m_nWeaponId(weaponId), m_nId(id) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    // Without the weapon's data the time left stays 0, so the first Update reports the area as
    // over.
    if (!weapon) return;
    m_fRadius = weapon->Range;
    m_fTimeLeft = weapon->StiffEffectDuration;
    m_fStiffness = weapon->StiffEffectMoveSpeedPenalty;
    SendArea(true, {});
}

StiffObject::~StiffObject() {
    SendArea(false, {});
    // No further Update will see these mutants leave, so their debuff has to be ended here.
    for (const HOBJECT nano : m_Nanos) SetStiff(false, nano);
}

bool StiffObject::Update(float seconds) {
    m_fTimeLeft -= seconds;
    if (m_fTimeLeft <= 0) return false;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character || !character->m_bNano) continue;
        const HOBJECT nano = character->m_hObject;
        if (VectorDistance(m_vPosition, character->GetPosition()) <= m_fRadius) {
            // The insertion succeeds only for a mutant who wasn't inside yet, so staying inside
            // doesn't start the debuff again on every update.
            if (m_Nanos.insert(nano).second) SetStiff(true, nano);
        } else if (m_Nanos.erase(nano) > 0) {
            SetStiff(false, nano);
        }
    }
    return true;
}

void StiffObject::SetStiff(bool on, HOBJECT nano) const {
    SendStiff(on, nano, {});
    SendDebuff(m_hOwner, nano, on, kDebuffSlow, m_fStiffness);
}

void StiffObject::SendStateTo(HCLIENT client) const {
    SendArea(true, client);
    // Only the message is repeated for this client; SetStiff would start the debuff a second time.
    for (const HOBJECT nano : m_Nanos) SendStiff(true, nano, client);
}

void StiffObject::SendArea(bool on, HCLIENT client) const {
    SendToClient(Pack(MSG_SC_STIFFAREA_ACTIVATE, GAMEPROTO_SC_STIFFAREA_ACTIVATE{.m_bOn = on,
                                                                                 .m_vPosition = m_vPosition,
                                                                                 .m_nWeaponId = m_nWeaponId,
                                                                                 .m_hOwner = m_hOwner,
                                                                                 .m_nArea = m_nId}),
                 client);
}

void StiffObject::SendStiff(bool on, HOBJECT nano, HCLIENT client) const {
    SendToClient(
        Pack(MSG_SC_STIFF,
             GAMEPROTO_SC_STIFF{
                 .m_bOn = on, .m_nWeaponId = m_nWeaponId, .m_hOwner = m_hOwner, .m_hMutant = nano, .m_nArea = m_nId}),
        client);
}

// ---- All of a player

void StiffActivator::Open(const GAMEPROTO_CS_STIFFAREA_ACTIVATE& request) {
    if (!request.m_bOn || request.m_nPlayer != m_Owner.tCharacterIndex || m_Areas.size() >= kMostAreas) return;
    if (!TakeLanding(m_Owner, request.m_nWeaponId, request.m_vPosition)) return;
    // Built in place, as a StiffObject can't be copied: a copy's destructor would announce the end
    // of an area that is still open.
    m_Areas.emplace_back(m_Owner.m_hObject, request.m_vPosition, request.m_nWeaponId, TakeId());
}

std::uint8_t StiffActivator::TakeId() {
    const auto id = static_cast<std::uint8_t>(m_nNextId);
    // The ids run from 0 to 254 and then from 127 to 254 over and over; 255 is never given out.
    if (++m_nNextId == kIdEnd) m_nNextId = kFirstRepeatedId;
    return id;
}

void StiffActivator::Update(float seconds) {
    // Removing an area destroys it, and that is what closes it for the clients and frees its
    // mutants.
    m_Areas.remove_if([=](StiffObject& area) { return !area.Update(seconds); });
}

void StiffActivator::SendStateTo(HCLIENT client) const {
    if (!g_pCharacterMgr->GetCharacterByClient(client)) return;
    for (const StiffObject& area : m_Areas) area.SendStateTo(client);
}

}  // namespace Nano
