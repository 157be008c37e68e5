/*
 * Ends a round when its time has run out, and has the rule announce the last one left unless the
 * match is decided.
 */
#include "modes/arcade/weapon_master_event.h"

#include "character/character_mgr.h"
#include "equipment/weapon.h"
#include "modes/arcade/master/rule.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

CRoundEndEventWeaponMaster::~CRoundEndEventWeaponMaster() = default;

bool CRoundEndEventWeaponMaster::CheckRoundEnd() {
    // Without an owner there is no clock to read, and the round goes on.
    if (!m_pOwner || m_pOwner->m_fRoundTimeLeft > 0) return false;
    m_Result = {.m_bTimeOver = true};
    return true;
}

void CRoundEndEventWeaponMaster::OnLastTeamStanding(std::uint8_t team) {
    GameRule_WeaponMaster& rule = GameRule_WeaponMaster::GetInstance();
    if (rule.IsDecided()) return;  // the winner of the match is known already
    // `team` serves as a character's index here.
    const CCharacter* const winner = g_pCharacterMgr->GetCharacter(team);
    rule.AnnounceWinner(winner, winner && winner->m_pWeapon ? winner->m_pWeapon->m_nWeaponId : -1, false, true);
}
