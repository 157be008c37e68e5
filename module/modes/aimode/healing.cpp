// Healing bases tell the players near them that they are there. The best one heals.

#include "character/find_character.h"
#include "character/senders.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "protocol/message_class.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

namespace {

constexpr std::uint32_t kHealInterval = 1000;  // ms

}  // namespace

void CAIModePlayerControllerEx::TellHealing(int gained, int healer) {
    SendThirdPlayerHpToAll();
    SendHPInfo(m_hObject, m_nHealth, kNoPlayer, false, nullptr, nullptr);
    SendAIScore();
    if (gained <= 0) return;
    if (CCharacter* const owner = GetCharacterInSlot(healer)) owner->OnHealGiven(gained);
    MessageWriter notice = Pack(MSG_SC_AI2MODE_RECOVERY_HP);
    notice.WriteBits(tCharacterIndex, 8);
    notice.WriteBits(static_cast<std::uint32_t>(gained), 32);
    SendToClient(notice, {});
}

bool CAIModePlayerControllerEx::CanBeHealed() {
    m_HealWait.Update(g_pServer->Milliseconds());
    if (m_HealWait.IsRunning()) return false;
    // A yes starts the next interval at once, so each call that returns true uses up one heal.
    m_HealWait.Start(kHealInterval);
    return true;
}

void CAIModePlayerControllerEx::AddHealRegistration(int owner, int /*grade*/, float rate, const LTVector& position,
                                                    float range) {
    // An entry that exists is kept: new values for the same owner count only after
    // RemoveHealRegistration.
    m_HealRegistrations.try_emplace(owner, HealRegistration{rate, position, range});
}

void CAIModePlayerControllerEx::RemoveHealRegistration(int owner) { m_HealRegistrations.erase(owner); }

void CAIModePlayerControllerEx::TakeHealing() {
    if (m_HealRegistrations.empty() || !m_bAlive) return;
    const LTVector place = GetPosition();
    int healer = -1;
    float rate = 0;
    for (const auto& [owner, base] : m_HealRegistrations) {
        // Only the best rate counts: bases of 5 and 8 in range heal 8, not 13. As the rate begins
        // at 0, a base with 0 or less is passed over, and a tie stays with the one found first.
        if (base.m_fRate <= rate || VectorDistance(place, base.m_vPosition) > base.m_fRange) continue;
        healer = owner;
        rate = base.m_fRate;
    }
    // The order matters: CanBeHealed must not be asked before a base in range is found, or the
    // interval would be spent without a heal.
    if (healer == -1 || !CanBeHealed()) return;
    const int before = m_nHealth;
    AddHealthCapped(TruncateToInt32(rate));
    const int gained = m_nHealth - before;
    // If the capped addition turned 1200 into 1000, the gain would be -200; the old value returns
    // and nothing is sent.
    if (gained < 0) m_nHealth = before;  // he has more than a base can give
    if (gained > 0) TellHealing(gained, healer);
}
