/*
 * Copies what a leaving player has gathered into the report: boss kills and boxes from the rule,
 * defence weapon uses from the player himself. Without a tower or canyon rule the report stays
 * untouched.
 */
#include "modes/ai3/leave_report.h"

#include "character/find_character.h"
#include "modes/ai3/player.h"
#include "modes/ai3/rule.h"
#include "protocol/user_stat.h"

void FillAI3LeaveReport(int slot, GAMEPROTO_SC_HOST_USER_STAT& report) {
    CAI3Base_GameRule* const rule = GetAI3Rule();
    if (!rule) return;
    const AI3Finds finds = rule->TakeFinds(slot);
    report.m_nBossKills = finds.m_nBossKills;
    report.m_nChanceBox = finds.m_anChanceBox;
    report.m_nGradedBox = finds.m_anGradedBox;
    // For a null character or another kind of player the cast gives null, and the field keeps its
    // value.
    if (const auto* const player = dynamic_cast<const CAI3Base_PlayerController*>(GetCharacterInSlot(slot)))
        report.m_nDefenceWeaponUses = static_cast<std::uint8_t>(player->m_nDefenceWeaponUses);
}
