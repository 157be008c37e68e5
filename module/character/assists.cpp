// Who has helped to kill a character.

#include "character/character.h"
#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"
#include "shell/room_info.h"

// Called on the one who was hit. The set holds one bit for each slot, so ten hits by one enemy
// still make a single helper.
void CCharacter::AddDamager(HOBJECT attacker) {
    if (!HasTeamAwards(GetGameType())) return;
    const CCharacter* const enemy = g_pCharacterMgr->GetCharacterByHandle(attacker);
    // Comparing teams also leaves out damage that the character does to himself.
    if (enemy && GetTeamOfSlotIndex(enemy->tCharacterIndex) != GetTeamOfSlotIndex(tCharacterIndex))
        m_setDamagers.set(enemy->tCharacterIndex);
}

// Called on the victim, whose m_setDamagers names the helpers. A kill by the bomb earns nobody an
// assist.
void CCharacter::CreditAssists(const WeaponBute* weapon, CCharacter* killer) {
    if (!HasTeamAwards(GetGameType()) || !g_pRoundMgr || !g_pRoundMgr->IsRoundInProgressForRule()) return;
    if (weapon && weapon->TargetSlot == kTargetSlotBomb) return;
    for (CCharacter* const helper : g_pCharacterMgr->GetSlots()) {
        if (!helper || helper == killer || !m_setDamagers.test(helper->tCharacterIndex)) continue;
        ++helper->m_tScore[kScoreAssists];
        ++helper->m_tMatchRecord.m_nAssists;
        if (!helper->IsComputerPlayer()) helper->SendTeamMatchAssistNotify();
    }
}

// The sets go by slot, not by person: a bit left behind would credit whoever takes this slot next.
void CCharacter::ForgetAsDamager() {
    for (CCharacter* const other : g_pCharacterMgr->GetSlots())
        if (other) other->m_setDamagers.reset(tCharacterIndex);
}
