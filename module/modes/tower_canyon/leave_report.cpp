/*
 * Copies a player's boss kills, boxes and defence weapon uses into the report; for a character of
 * another class the cast gives null and the report stays untouched.
 */
#include "modes/tower_canyon/leave_report.h"

#include "modes/tower_canyon/player.h"
#include "protocol/user_stat.h"

void FillAI3LeaveReport(const CCharacter& character, GAMEPROTO_SC_HOST_USER_STAT& report) {
    const auto* const player = dynamic_cast<const CAI3Base_PlayerController*>(&character);
    if (!player) return;
    report.m_nBossKills = player->m_nBossKills;
    report.m_nChanceBox = player->m_anChanceBox;
    report.m_nGradedBox = player->m_anGradedBox;
    report.m_nDefenceWeaponUses = static_cast<std::uint8_t>(player->m_nDefenceWeaponUses);
}
