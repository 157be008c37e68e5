/*
 * Adds up one player's time, kills and damage and sends them to a client in a single message.
 * Reset comes first, because it sets the clock mark from which Update counts.
 */
#include "modes/tower_canyon/damage_chart.h"

#include "protocol/ai_rounds.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"

void CAI3DamageChartSystem::Reset() {
    *this = {};
    // A mark of 0 would make the first counted update add the whole server clock.
    m_nLastUpdate = g_pServer->Milliseconds();
}

void CAI3DamageChartSystem::Start(int slot) {
    m_nSlot = slot;
    m_bRunning = true;
}

void CAI3DamageChartSystem::Update() {
    // The mark stays where it is until Start. With a reset at 1000 ms and the first running update
    // at 6000 ms, m_nTime becomes 5000.
    if (!m_bRunning) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    m_nTime += now - m_nLastUpdate;
    m_nLastUpdate = now;
}

void CAI3DamageChartSystem::AddDamage(int amount) {
    if (amount > 0) m_nDamage = CappedSum(m_nDamage, amount);
}

void CAI3DamageChartSystem::AddBonusDamage(int amount, int attribute) {
    // Attributes 1 to 3 go to places 0 to 2; another number, such as 0, is ignored.
    if (attribute >= 1 && attribute <= 3)
        m_anBonusDamage[attribute - 1] = CappedSum(m_anBonusDamage[attribute - 1], amount);
}

void CAI3DamageChartSystem::Send(HCLIENT client) const {
    g_pServer->SendToClient(
        Pack(MSG_SC_AI3_PLAYER_DAMAGE_CHART,
             GAMEPROTO_SC_AI3_DAMAGE_CHART{.m_nPlayer = static_cast<std::uint8_t>(m_nSlot),
                                           .m_nTime = m_nTime,
                                           .m_nKills = static_cast<std::uint16_t>(m_nKills),
                                           .m_nDamage = m_nDamage,
                                           .m_nBonusDamage = m_anBonusDamage,
                                           .m_nDefenceWeapon = static_cast<std::uint8_t>(m_nDefenceWeapon),
                                           .m_nDefenceWeaponUses = static_cast<std::uint16_t>(m_nDefenceWeaponUses),
                                           .m_nDefenceWeaponKills = static_cast<std::uint16_t>(m_nDefenceWeaponKills),
                                           .m_nDefenceWeaponDamage = m_nDefenceWeaponDamage}),
        client, Delivery::Guaranteed);
}
