/*
 * Takes a roar through ready, roaring and cooling, and tells its owner's client about each change.
 * Start and End come from the player, while Update does the work over time: it searches for
 * soldiers during the roar and counts the cool-down afterwards. m_Targets remembers who is
 * weakened and how far, so that a debuff can be taken back in the form in which it was applied.
 */
#include "modes/nano/vazu6/roar.h"

#include "character/character_mgr.h"
#include "data/vazu6_rule.h"
#include "modes/nano/vazu6/debuffs.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "rules/participants.h"
#include "shell/globals.h"

#include <utility>

namespace Nano {

NanoRoarActivator::NanoRoarActivator(const CPlayerObj& owner) : m_Owner(owner), m_hOwner(owner.m_hObject) {
    SendReady(true);
}

NanoRoarActivator::~NanoRoarActivator() {
    m_fCoolDown = 0;
    SendReady(false);
    ReleaseTargets();
}

void NanoRoarActivator::SendReady(bool enabled) const {
    g_pServer->SendToClient(
        Pack(MSG_SC_ROAR_READY, GAMEPROTO_SC_ROAR_READY{.m_hObject = m_hOwner,
                                                        .m_bEnabled = enabled,
                                                        .m_bReady = enabled && m_nState == State::Ready,
                                                        .m_fCoolDown = m_fCoolDown}),
        m_Owner.m_hClient, Delivery::Guaranteed);
}

void NanoRoarActivator::Start() {
    if (m_nState != State::Ready || !m_Owner.m_bAlive) return;
    m_nState = State::Roaring;
    SendReady(true);
}

void NanoRoarActivator::End() {
    if (m_nState != State::Roaring) return;
    m_nState = State::Cooling;
    m_fCoolDown = GetVazu6Rule().Real("roar_cool_down");
    ReleaseTargets();
    SendReady(true);
}

void NanoRoarActivator::Update(float seconds) {
    if (m_nState == State::Roaring) {
        FindTargets();
        UpdateTargets(seconds);
    }
    if (m_nState != State::Cooling) return;
    m_fCoolDown -= seconds;
    if (m_fCoolDown > 0) return;
    m_fCoolDown = 0;
    m_nState = State::Ready;
    SendReady(true);
}

void NanoRoarActivator::FindTargets() {
    const float range = GetVazu6Rule().Real("roar_range");
    LTVector position = m_Owner.m_vDeathPlace;  // the dead move on with their camera
    if (m_Owner.m_bAlive) g_pServer->GetPosition(m_hOwner, position);
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character) continue;
        const HOBJECT object = character->m_hObject;
        if (character->m_bNano) {
            m_Targets.erase(object);  // whoever becomes a mutant is rid of all that weakened him
        } else if (PlaysInMatch(*character) && VectorDistance(position, character->GetPosition()) <= range) {
            const auto [target, isNew] = m_Targets.try_emplace(object);
            // Only somebody new gets the debuff. For those already in the map this would repeat it
            // at every update.
            if (isNew) Apply(object, target->second, true);
        } else if (const auto gone = m_Targets.extract(object)) {
            // Out of reach he loses his entry and his time with it, so on his return he starts
            // again with the weaker debuff.
            Apply(object, gone.mapped(), false);
        }
    }
}

void NanoRoarActivator::UpdateTargets(float seconds) {
    constexpr float kEscalationTime = 1;
    for (auto& [soldier, target] : m_Targets) {
        target.m_fTime += seconds;
        if (target.m_bEscalated || target.m_fTime < kEscalationTime) continue;
        // Apply picks the kind by m_bEscalated, so the old debuff must be lifted before the flag
        // changes. With updates of 0.4 seconds this happens at the third, at 1.2.
        Apply(soldier, target, false);
        target.m_bEscalated = true;
        Apply(soldier, target, true);
    }
}

void NanoRoarActivator::ReleaseTargets() {
    // The map is emptied first, so a second call, as from the destructor after End, finds nothing
    // to lift.
    for (const auto& [soldier, target] : std::exchange(m_Targets, {})) Apply(soldier, target, false);
}

void NanoRoarActivator::Apply(HOBJECT soldier, const Target& target, bool apply) const {
    const int kind = target.m_bEscalated ? kDebuffDisarm : kDebuffSlow;
    SendDebuff(m_hOwner, soldier, apply, kind, GetVazu6Rule().Real(target.m_bEscalated ? "debuff_1" : "debuff_0"));
}

}  // namespace Nano
