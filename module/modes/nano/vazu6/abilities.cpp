/*
 * Gives a mutant who stands still his health back and switches a player's thermal vision.
 * Ability::Update compares the owner's position with the last one and calls OnStill or OnMoved,
 * and a move starts the wait of either ability anew. Waits and ticks are read from the vazu6 rule
 * whenever a timer is set. Clients hear of health gained, of its end, and of vision that changes.
 */
#include "modes/nano/vazu6/abilities.h"

#include "character/find_character.h"
#include "data/vazu6_rule.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/player_health.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

namespace Nano {

namespace {

constexpr int kQuickRegainWeapon = 2;  // level of the mutant's own weapon

/// Computer players have no client.
void Tell(const CCharacter& character, MessageReader message) {
    g_pServer->SendToClient(message, GetClientOf(&character), Delivery::Guaranteed);
}

void TellRegainEnds(const CCharacter& character) { Tell(character, Pack(MSG_SC_NANO_REGAIN_HP_END)); }

}  // namespace

void Ability::Reset(CCharacter& owner) {
    // Taken now, so that the first Update does not see a move from an old position.
    m_vLastPosition = owner.GetPosition();
    Restart();
}

void Ability::Update(CCharacter& owner, float seconds) {
    const LTVector position = owner.GetPosition();
    if (position == m_vLastPosition) return OnStill(owner, seconds);
    m_vLastPosition = position;
    OnMoved(owner);
}

// ---- Health comes back

NanoHpRegeneration::NanoHpRegeneration(CCharacter& owner) {
    const WeaponBute* const weapon = owner.m_pWeapon ? owner.m_pWeapon->m_pRecord : nullptr;
    if (owner.m_nSpecialWeaponLevel == kQuickRegainWeapon && weapon)
        m_fWaitReduction = weapon->HPRecoveryStartTimeReduce;
    // Must follow the reduction, which Restart subtracts: a regain_wait of 3 with a reduction of 1
    // gives 2.
    Reset(owner);
}

void NanoHpRegeneration::Restart() {
    m_nState = State::Waiting;
    m_fTimer = GetVazu6Rule().Real("regain_wait") - m_fWaitReduction;
}

void NanoHpRegeneration::OnMoved(CCharacter& owner) {
    if (m_nState != State::Waiting) TellRegainEnds(owner);
    Restart();
}

void NanoHpRegeneration::Interrupt(CCharacter& owner) {
    // Nothing to end in the other states: Waiting has not begun, and Tick told of the end when it
    // went to Full.
    if (m_nState == State::Regenerating) TellRegainEnds(owner);
    Restart();
}

void NanoHpRegeneration::OnStill(CCharacter& owner, float seconds) {
    if (m_nState == State::Full) {
        if (owner.m_nHealth == owner.m_nHealthCeiling) return;
        // Health that differs from the ceiling again is regained without a new wait, after one
        // tick.
        m_nState = State::Regenerating;
        m_fTimer = GetVazu6Rule().Real("regain_tick");
        return;
    }
    m_fTimer -= seconds;
    if (m_fTimer > 0) return;
    if (m_nState == State::Waiting) {
        m_nState = State::Regenerating;
        // The next update in the same place therefore ticks at once.
        m_fTimer = 0;
    } else {
        Tick(owner);
        m_fTimer = GetVazu6Rule().Real("regain_tick");
    }
}

void NanoHpRegeneration::Tick(CCharacter& owner) {
    // Seen one tick after the ceiling is reached, so the last gain is still reported before the
    // end.
    if (owner.m_nHealth == owner.m_nHealthCeiling) {
        m_nState = State::Full;
        return TellRegainEnds(owner);
    }
    const float divisor = GetVazu6Rule().Real("regain_divisor");
    if (!(divisor > 0)) return;
    // A ceiling of 1005, a divisor of 10 and health of 400 give 100.5 + 400, cut to 500.
    owner.SetHealthClamped(TruncateToInt32(static_cast<double>(owner.m_nHealthCeiling) / divisor + owner.m_nHealth));
    Tell(owner, Pack(MSG_SC_NANO_REGAIN_HP,
                     GAMEPROTO_SC_NANO_REGAIN_HP{.m_nHealth = static_cast<std::int16_t>(owner.m_nHealth)}));
}

// ---- Warm bodies shine

NanoThermalVison::NanoThermalVison(CCharacter& owner) { Reset(owner); }

void NanoThermalVison::Restart() { m_fTimer = GetVazu6Rule().Real("thermal_wait"); }

void NanoThermalVison::OnMoved(CCharacter& owner) {
    Switch(owner, false);
    Restart();
}

void NanoThermalVison::OnStill(CCharacter& owner, float seconds) {
    m_fTimer -= seconds;
    if (m_fTimer >= 0) return;
    // Held at 0, so each later update comes here again, and Switch drops the repeats.
    m_fTimer = 0;
    Switch(owner, true);
}

void NanoThermalVison::Switch(CCharacter& owner, bool on) {
    // Only a change is sent. For characters other than players m_bOn does not change here.
    if (m_bOn == on || !dynamic_cast<const CPlayerObj*>(&owner)) return;
    MessageWriter notice = Pack(MSG_SC_THERMALVISON);
    notice.WriteBits(on, 1);
    Tell(owner, notice);
    m_bOn = on;
}

}  // namespace Nano
