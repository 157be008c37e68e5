// Planting the bomb and defusing it.

#include "character/find_character.h"
#include "character/senders.h"
#include "character/weapon_steps.h"
#include "data/tp_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "rules/ep_mgr.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"

namespace {

/// The dead can't, and those who have planted it would only keep the others from it.
bool MayDefuse(const CCharacter& character) {
    // Reads g_pExplosive unchecked, so callers must test it first. A character with kNoTeam may
    // defuse whoever has planted.
    const std::uint8_t team = GetTeamOfSlotIndex(character.tCharacterIndex);
    return character.m_bAlive && (team == kNoTeam || team != g_pExplosive->m_nPlanterTeam);
}

}  // namespace

void PlantBomb(CCharacter& planter) {
    const UserInfo* const user = GetUserInfoSlot(planter.tCharacterIndex);
    if (!user) return;
    PrintLog(PrintLevel::Information, "PLANT!!");
    // Plant comes last in the chain, so it is tried only while a round is in progress. When it
    // refuses, the planter still has his bomb and has earned nothing.
    if (!g_pExplosive || !g_pRoundMgr || !g_pRoundMgr->IsRoundInProgressForRule() ||
        !g_pExplosive->Plant(planter.GetPosition(), planter.m_rRotation, planter.tCharacterIndex, user->nUserNumber,
                             false))
        return;

    // From here on the bomb is planted: the planter gives up its weapon and takes the next one
    // into his hand.
    ReleaseWeaponWithLinked(planter.GetWeaponSlotItem(kTargetSlotBomb));
    planter.SetCurrentWeapon(GetNextSlot(planter), {.m_bHideOld = true});
    // In such a round the bomb stays planted and its weapon is gone, but score, event points and
    // money are left out.
    if (!g_pRoundMgr->m_bCountedRound) return;  // nobody is there yet to defuse it

    ++planter.m_tScore[kScoreBombsPlanted];
    PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn : %d, C4 Setting User! ", user->nUserNumber);
    planter.m_bPlantedThisLife = true;
    if (CEPMgr* const book = GetRoundRecordBlock()) book->CalcEventEP(user->nUserNumber, kEPC4Plant);
    // AddGameMoney itself ignores all modes but the money match, so no check of the mode is needed
    // here.
    if (const TPBute* const prices = GetTPBute()) planter.AddGameMoney(static_cast<std::uint16_t>(prices->C4TP));
}

bool CCharacter::OnReqCanDefuseC4() {
    // The order matters: MayDefuse needs the explosive that the first test has made sure of.
    if (!g_pExplosive || !MayDefuse(*this)) return false;
    // The explosive has the last word, and the sound follows only once it has accepted.
    if (!g_pExplosive->StartDefuse(GetUserNumberOfCharacter(this), GetPosition())) return false;
    SendPlaySound("DefuseStart", m_hObject);
    return true;
}

void CCharacter::OnCancelDefuseC4() {
    if (g_pExplosive) g_pExplosive->CancelDefuse(GetUserNumberOfCharacter(this));
}

void CCharacter::StopDefusing() {
    // This question goes by slot, while starting and cancelling go by user number. Without it, a
    // death would reach the cancel code of characters who defuse nothing.
    if (!g_pExplosive || !g_pExplosive->IsDefusingUser(tCharacterIndex)) return;
    // Players have a cancel of their own; all other characters take the plain one.
    if (auto* const player = dynamic_cast<CPlayerObj*>(this))
        player->CancelDefuse();
    else
        OnCancelDefuseC4();
}

bool CCharacter::OnDefuseC4Success() {
    const int userNumber = GetUserNumberOfCharacter(this);
    // The explosive must agree that this user is defusing it, so a success reported by somebody
    // else changes nothing.
    if (!g_pExplosive || !g_pExplosive->IsBeingDefusedBy(userNumber)) return false;

    // Without a user number, the marks of the defuser are left out, but the score and the money
    // below are still given.
    if (userNumber != -1) {
        m_nUsn = userNumber;
        PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn : %d, C4 Defuse User!", m_nUsn);
        m_bDefusedThisLife = true;
        m_tMatchRecord.m_bDefusedBomb = true;
    }
    // The defuse may end the round, and the match with its report.
    ++m_tScore[kScoreBombsDefused];
    if (const TPBute* const prices = GetTPBute()) AddGameMoney(static_cast<std::uint16_t>(prices->C4TP));
    g_pExplosive->DefuseSuccess(userNumber);
    return true;
}
