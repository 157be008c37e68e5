// Whom a Kings match lets walk, hurt and earn points in each stage.

#include "character/character_mgr.h"
#include "character/clear_damage.h"
#include "character/damage_types.h"
#include "modes/kings/player.h"
#include "modes/kings/points.h"
#include "modes/kings/rule.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

namespace {

constexpr float kWalkBeforeFight = 3;  // seconds

// Without a round manager there is no clock to wait for, so the answer is yes. Otherwise it turns
// true below 3 seconds: at 2.9, but not yet at 3.
bool IsFightNear() { return !g_pRoundMgr || g_pRoundMgr->m_fRoundTimeLeft < kWalkBeforeFight; }

}  // namespace

// Stages not named here let everybody in. A character without a Kings role counts as no candidate,
// and null is always refused.
bool GameRule_KingsMode::CanRespawn(CPlayerObj* player) {
    if (!player) return false;
    const bool isCandidate = GetKingsRole(player) == kKingsCandidate;
    switch (m_nStage) {
        case kKingsOpening: return false;
        case kKingsCommanderPreparation: return IsFightNear();
        // Candidates are held through this stage and through the blockers' fight after it, while
        // the others are let go in the last 3 seconds.
        case kKingsCandidatePreparation: return !isCandidate && IsFightNear();
        case kKingsBlockerFight: return !isCandidate;
        default: return true;
    }
}

// Returning from the switch leaves the hit as it is; breaking out of it leads to ClearDamage at
// the end. A new stage without a case of its own therefore lets nobody be hurt.
void GameRule_KingsMode::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    if (!victim) return;
    const KingsRole attackerRole = GetKingsRole(g_pCharacterMgr->GetCharacterByHandle(attacker));
    const KingsRole victimRole = GetKingsRole(victim);
    switch (m_nStage) {
        case kKingsCommanderFight:
        case kKingsKingFight: return;
        case kKingsMission: {
            CMissionCard* const card = GetCurrentCard();
            if (!card) return;
            // The stun is decided separately from the damage, so a hit may stun even if it is
            // cleared afterwards.
            if (card->IsStunHit(victim, attacker, hit)) SendStun(victim);
            if (!card->IsRestrictedHit(victim, attacker, hit)) return card->AdjustHit(victim, hit);
            if (!card->IsConvertedHit(victim, attacker, hit)) break;
            // Kept across ClearDamage, so that the stun notice can still name the weapon that hit.
            const std::uint16_t weapon = hit.m_tWeaponType;
            ClearDamage(hit);
            hit.m_tWeaponType = weapon;
            hit.m_eDamageType = kDamageStun;
            if (GamePlayer_KingsMode* const player = FindKingsPlayer(victim)) player->SendStunNotice(hit, attacker);
            return;
        }
        case kKingsPenalty:
            // The hunt goes one way: the commander and those who succeeded can hurt those who
            // failed, who can't hurt back.
            if (victimRole == kKingsFailed && (attackerRole == kKingsCommander || attackerRole == kKingsSucceeded))
                return;
            break;
        case kKingsBlockerFight:
            // Blockers fight among themselves. One candidate on either side is enough to cancel
            // the hit.
            if (victimRole != kKingsCandidate && attackerRole != kKingsCandidate) return;
            break;
        default: break;
    }
    ClearDamage(hit);
}

void GameRule_KingsMode::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {
    // The card hears of every death, including those by one's own hand, so this stands before the
    // return below.
    if (CMissionCard* const card = GetCurrentCard()) card->OnCharacterKilled(killer, victim, hit);
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(killer);
    if (character == victim) return;  // nobody earns anything for his own death
    CKingsPointMgr& book = CKingsPointMgr::GetInstance();
    switch (m_nStage) {
        case kKingsCommanderFight:
        case kKingsBlockerFight: return book.AddPoints(character, kKingsPointUserKill, 1);
        case kKingsPenalty:
            // Only a victim who failed the mission is worth points here, and they are of a kind of
            // their own.
            if (GetKingsRole(victim) == kKingsFailed) book.AddPoints(character, kKingsPointFreeKill, 1);
            return;
        case kKingsKingFight:
            // The victim's role picks the kind of point: a fallen candidate is booked differently
            // from anyone else.
            return book.AddPoints(
                character, GetKingsRole(victim) == kKingsCandidate ? kKingsPointKingUserKill : kKingsPointUserKill, 1);
        default: return;
    }
}
