/*
 * Runs a charge from arming to its end. Arm sets the place, the blast and the explosion timer;
 * OnUpdate then advances that timer and, while somebody defuses, a second one. Whichever is done
 * first leads to Explode or OnDefused, and both tell the clients and hand the object back to the
 * manager. Client messages choose or clear the defuser, who is kept as a handle and looked up anew
 * each time. The throwable kind differs in where it is armed and in that it can be moved once,
 * when it sticks.
 */
#include "modes/kings/objects/defuse_c4.h"

#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/item_bute.h"
#include "modes/kings/kings.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/objects/zone.h"
#include "player/player_obj.h"
#include "protocol/kings_missions.h"
#include "protocol/read_request.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <utility>

REGISTER_CLASS(CKingsServerObjectC4DefuseC4);
REGISTER_CLASS(CKingsServerObjectC4DefuseC4Throwable);

namespace {

constexpr float kDeepestGround = 5000;

// Looks straight down for the first piece of level below the position. From a height of 200 above
// a floor at 0 it returns the point at 0; with nothing below, the end of the ray at -4800.
LTVector FindGround(const LTVector& position) {
    // Characters and other objects don't count as ground, otherwise a charge could come to rest on
    // a player and hang in the air when he walks off.
    const auto isLevel = [](HOBJECT object) {
        return g_pCommon->TypeOf(object) == ObjectType::WorldModel || g_pPhysics->IsWorldObject(object);
    };
    const LTVector bottom = position - LTVector{0, kDeepestGround, 0};
    const auto hit = g_pServer->CastSegment(position, bottom, kCastSight, isLevel);
    return hit ? hit->point : bottom;
}

}  // namespace

// The slot in a request is only a claim: it has to match the character that belongs to the sending
// client, so nobody can act for another player. The cast also turns a missing character into null.
CPlayerObj* FindC4User(HCLIENT client, std::uint8_t player) {
    auto* const character = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByClient(client));
    const bool mayAct = character && character->tCharacterIndex == player && character->IsAlive();
    return mayAct && !character->IsComputerPlayer() ? character : nullptr;
}

// ---- Arming

void CKingsServerObjectC4DefuseC4::Arm(const LTVector& position, const LTRotation& rotation, std::uint32_t time,
                                       const C4Blast& blast) {
    ArmAt(FindGround(position), rotation, time, blast);
}

void CKingsServerObjectC4DefuseC4::ArmAt(const LTVector& position, const LTRotation& rotation, std::uint32_t time,
                                         const C4Blast& blast) {
    SetPosition(position);
    SetRotation(rotation);
    m_Blast = blast;
    m_Explosion.Start(time);
    // The object may come from the pool with the defuser of its last use, who would otherwise go
    // on defusing this charge.
    m_hDefuser = {};
    g_pServer->SetNextUpdate(m_hObject, kMissionObjectInterval);
}

/// It flies: the thrower's client says where it sticks.
void CKingsServerObjectC4DefuseC4Throwable::Arm(const LTVector& position, const LTRotation& rotation,
                                                std::uint32_t time, const C4Blast& blast) {
    // A reused charge may have stuck in its last use; without this Stick would refuse the new
    // place. ArmAt is called directly because Arm of the base class would drop the charge to the
    // ground.
    m_bStuck = false;
    ArmAt(position, rotation, time, blast);
}

// These values reach clients only through OnAnnounced, so set them before the manager's next
// Update. Clients that know the charge already aren't told of a change.
void CKingsServerObjectC4DefuseC4Throwable::SetThrowerInfo(bool thrown, const LTRotation& rotation,
                                                           std::uint8_t player) {
    m_bThrown = thrown;
    m_rThrower = rotation;
    m_nThrower = player;
}

bool CKingsServerObjectC4DefuseC4Throwable::Stick(const LTVector& position, const LTRotation& rotation) {
    // The exchange reads and sets the flag in one step: the first call moves the charge, later
    // ones change nothing and return false.
    if (std::exchange(m_bStuck, true)) return false;
    SetPosition(position);
    SetRotation(rotation);
    return true;
}

void CKingsServerObjectC4DefuseC4::OnAnnounced(HCLIENT client) {
    SendToClient(Pack(MSG_SC_KINGS_OBJECT_INIT_DEFUSEC4,
                      GAMEPROTO_SC_KINGS_OBJECT_INIT_DEFUSEC4{
                          .m_nKind = kKingsObjectC4,
                          .m_hObject = m_hObject,
                          .m_nHandle = m_hObject.id,
                          .m_nObjectId = m_nObjectId,
                          .m_nExplosionTime = static_cast<std::int32_t>(m_Explosion.m_nDuration),
                          .m_vPosition = GetPosition(),
                          .m_rRotation = GetRotation(),
                          .m_bThrown = m_bThrown,
                          .m_rThrower = m_rThrower,
                          .m_nThrower = m_nThrower}),
                 client);
}

// ---- The end

void CKingsServerObjectC4DefuseC4::OnUpdate() {
    const std::uint32_t now = g_pServer->Milliseconds();
    m_Explosion.Update(now);
    // The explosion is checked first, so it wins when both timers end in the same update.
    // Returning here matters too: asking for another update would wake an object that is back in
    // the pool.
    if (m_Explosion.m_bDone) return Explode();
    // The defuse timer advances only while there is a living defuser. What is left of a broken
    // attempt does no harm, as the next request starts the timer again.
    if (const CCharacter* const defuser = GetDefuser()) {
        m_Defuse.Update(now);
        if (m_Defuse.m_bDone) return OnDefused(*defuser);
    }
    g_pServer->SetNextUpdate(m_hObject, kMissionObjectInterval);
}

/// It is gone before anybody is hurt.
void CKingsServerObjectC4DefuseC4::Explode() {
    // Has to be read before RemoveObject, which parks the object at an invalid position; distances
    // would be measured from there.
    const LTVector place = GetPosition();
    const C4Blast blast = m_Blast;
    MessageWriter notice = Pack(MSG_SC_KINGS_C4DEFUSE_BOOM);
    notice.WriteBits(static_cast<std::uint32_t>(m_nObjectId), 32);
    SendToClient(notice, {});
    // RemoveObject sends nothing by itself, so the notice above is how the clients learn that the
    // charge is gone.
    m_pManager->RemoveObject(this);

    // The test of the radius also keeps the division below from dividing by zero: a charge without
    // a radius hurts nobody.
    for (int slot = 0; slot < kMaxPlayers && blast.m_fRadius > 0; ++slot) {
        CCharacter* const victim = GetCharacterInSlot(slot);
        if (!victim || !victim->IsAlive() || GetKingsRole(victim) != kKingsFollower) continue;
        const float distance = VectorDistance(victim->GetPosition(), place);
        if (distance > blast.m_fRadius) continue;
        // Damage falls in a straight line to one half at the edge. With radius 400 and power 100
        // it is 100 in the middle, 75 at a distance of 200 and 50 at 400.
        const DamageStruct hit{.m_vSourcePos = place,
                               .m_fDamageAmount = (1 - distance / (2 * blast.m_fRadius)) * blast.m_fPower,
                               .m_tWeaponType = blast.m_tWeaponType,
                               .m_eDamageType = kDamageExplosion};
        hit.Send({}, victim->m_hObject, victim->IsComputerPlayer());
    }
}

CCharacter* CKingsServerObjectC4DefuseC4::GetDefuser() const {
    CCharacter* const defuser = FindCharacterById(m_hDefuser);
    return defuser && defuser->IsAlive() ? defuser : nullptr;
}

void CKingsServerObjectC4DefuseC4::OnDefused(const CCharacter& defuser) {
    SendToClient(
        Pack(MSG_SC_KINGS_OBJECT_DESTROY, GAMEPROTO_SC_KINGS_OBJECT_DESTROY{.m_hObject = m_hObject,
                                                                            .m_nHandle = m_hObject.id,
                                                                            .m_nObjectId = m_nObjectId,
                                                                            .m_nPlayer = defuser.tCharacterIndex}),
        {});
    SendPlaySound("DefuseSuccess", defuser.m_hObject);
    m_pManager->RemoveObject(this);
}

// ---- Who defuses it

void CKingsServerObjectC4DefuseC4::OnClientMessage(HCLIENT client, MessageReader message) {
    // Each object gets each client message, so other numbers are normal here. Reading the number
    // moves the reader on, and the handlers start at the body.
    switch (message.ReadBits(16)) {
        case MSG_CS_KINGS_REQ_C4DEFUSE: return OnDefuseRequest(client, message);
        case MSG_CS_KINGS_REQ_C4CANCEL: return OnCancelRequest(client, message);
        default: return;
    }
}

void CKingsServerObjectC4DefuseC4::OnDefuseRequest(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_KINGS_REQ_C4DEFUSE>(message);
    // All charges see the request, so the id picks the one that is meant. A living defuser keeps
    // others out; one who has died or left doesn't.
    if (!request || request->m_nObjectId != m_nObjectId || GetDefuser()) return;
    CPlayerObj* const player = FindC4User(client, request->m_nPlayer);
    if (!player || VectorDistance(player->GetPosition(), GetPosition()) > m_Blast.m_fRadius) return;
    m_Defuse.Start(request->m_nTime);
    m_hDefuser = player->m_hObject;
    const bool hasKit = player->FindInventoryEntry(kUseDefuseKit) || player->FindInventoryEntry(kUseBombKit);
    SendToClient(Pack(MSG_SC_KINGS_ACK_C4DEFUSE,
                      GAMEPROTO_SC_KINGS_ACK_C4DEFUSE{
                          .m_nPlayer = player->tCharacterIndex, .m_nTime = request->m_nTime, .m_bKit = hasKit}),
                 client);
    SendPlaySound("DefuseStart", player->m_hObject);
}

void CKingsServerObjectC4DefuseC4::OnCancelRequest(HCLIENT client, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_KINGS_REQ_C4CANCEL>(message);
    if (!request || request->m_nObjectId != m_nObjectId) return;
    const CPlayerObj* const character = FindC4User(client, request->m_nPlayer);
    // Only the one who is defusing can cancel. Clearing the handle is enough, since OnUpdate then
    // leaves the defuse timer alone.
    if (character && character->m_hObject == m_hDefuser) m_hDefuser = {};
}
