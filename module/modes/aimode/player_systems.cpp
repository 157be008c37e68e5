/*
 * Keeps a player's fuel and the charging of his own defence weapon, in objects tied to him by slot
 * number. Fuel changes during a match go through CAIFuel::Add, which also tells the client the new
 * total. The charge is restarted by object messages, advances in Update, and ends by setting a
 * flag in the player's defence system.
 */
#include "modes/aimode/player_systems.h"

#include "character/find_character.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/utils.h"

#include <algorithm>
#include <limits>

REGISTER_CLASS(CAIFuel);
REGISTER_CLASS(CAIGrowSystem);
REGISTER_CLASS(CAIFuelAutoCharging);

// --- Fuel

void CAIFuel::BeginMatch(int slot) {
    AIModePlayerSystem::BeginMatch(slot);
    m_nFuel = 0;
}

void CAIFuel::Add(HCLIENT client, int slot, int amount) {
    // Summed in 64 bits, so that a large amount is clamped instead of overflowing. With 100 left,
    // an amount of -150 gives 0.
    const std::int64_t sum = std::int64_t{m_nFuel} + amount;
    m_nFuel = static_cast<int>(std::clamp<std::int64_t>(sum, 0, std::numeric_limits<int>::max()));
    MessageWriter notice = Pack(MSG_SC_AI2MODE_FUEL_NOTIFY);
    notice.WriteBits(static_cast<std::uint32_t>(slot), 8);
    notice.WriteBits(static_cast<std::uint32_t>(m_nFuel), 32);
    g_pServer->SendToClient(notice, client, Delivery::Guaranteed);
}

// --- The charge of a player's own defence weapon

std::uint32_t CAIFuelAutoCharging::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Reads from a copy, because the base class gets the same message below and has to find it
    // unread.
    MessageReader body = message;
    if (body.ReadBits(32) == kObjectMessageNotice) {
        switch (body.ReadBits(32)) {
            // A new rate also begins the charge anew.
            case kNoticeFuelRate: m_fSeconds = Unpack<FuelRateNotice>(body).m_fSeconds; [[fallthrough]];
            case kNoticeDefenceWeaponExpired:
            case kNoticeFuelReset: Restart(); break;
            default: break;
        }
    }
    return BaseClass::ObjectMessageFn(sender, message);
}

void CAIFuelAutoCharging::Restart() {
    m_Charge.Start(ToMilliseconds(m_fSeconds));
    SetCharged(false);
}

void CAIFuelAutoCharging::Update() {
    if (!m_Charge.IsRunning()) return;
    m_Charge.Update(g_pServer->Milliseconds());
    if (m_Charge.m_bDone) SetCharged(true);
}

void CAIFuelAutoCharging::SetCharged(bool charged) const {
    // Looked up each time instead of kept, as the character in the slot may change; with nobody
    // there, nothing is set.
    auto* const player = dynamic_cast<CAIModePlayerControllerEx*>(GetCharacterInSlot(m_nSlot));
    if (player) player->m_DefenceSystem.m_bAI3Charged = charged;
}
