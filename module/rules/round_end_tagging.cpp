/*
 * Decides whether a counted round is over from the bomb's state, the rule's flags, the clock and
 * the characters still standing. A defusal is looked at first, then the bomb scene, and heads are
 * counted only if neither has ended the round. The outcome gathers in m_Result and goes through
 * CheckMatchDecided before TellRoundOver.
 */
#include "character/character_mgr.h"
#include "equipment/explosive.h"
#include "modes/arcade/tagging.h"
#include "modes/arcade/tagging/rule.h"
#include "rules/round_decision.h"
#include "rules/round_end_bomb.h"
#include "rules/round_mgr.h"
#include "shell/room_info.h"

#include <algorithm>

namespace {

// Groggy characters don't count, so a side whose last living members are all groggy has 0
// standing.
int CountStanding(const CRoundTeamTable& teams, std::uint8_t team) {
    return static_cast<int>(std::ranges::count_if(g_pCharacterMgr->GetSlots(), [&](const CCharacter* character) {
        return character && character->IsAlive() && !IsGroggy(character) &&
               teams.GetTeamOfPlayer(character->tCharacterIndex) == team;
    }));
}

}  // namespace

bool CRoundEndEventTM2::CheckRoundEnd() {
    if (!m_pOwner || !m_pOwner->m_bCountedRound) return false;
    GameRule_TM2& rule = GameRule_TM2::GetInstance();
    const BombState bomb = g_pExplosive ? g_pExplosive->m_nState : BombState::None;
    const bool isGpsOver = rule.m_bGpsActive && rule.m_bGpsExpired;
    bool isOver = false;
    if (bomb == BombState::Defused) {
        // A missing bomb reads as None, so g_pExplosive can't be null here.
        const UserInfo* const defuser = GetUserInfoSlot(FindUserSlot(g_pExplosive->GetDefuserUserNumber()));
        m_Result.m_nRoundWinner = defuser ? defuser->nTeam : kNoTeam;
        m_Result.m_bObjective = true;
        m_Result.m_nReason = RoundEndReason::Defused;
        isOver = true;
    }
    if (rule.m_bBombScene && (isGpsOver || bomb == BombState::Exploded)) {
        m_Result.m_nRoundWinner = rule.m_nBombWinner;
        m_Result.m_bObjective = rule.m_nBombWinner != kNoTeam;
        m_Result.m_nReason = RoundEndReason::Exploded;
        isOver = true;
    }
    if (!isOver) {
        const int first = CountStanding(m_pOwner->m_TeamTable, 0), second = CountStanding(m_pOwner->m_TeamTable, 1);
        // At 3 against 0 the round ends even with the bomb planted; at 3 against 2 a planted bomb
        // holds off the clock.
        isOver = first == 0 || second == 0 || isGpsOver || (IsTimeUp(*m_pOwner) && bomb != BombState::Planted);
        if (isOver) m_Result.m_nRoundWinner = PickHigher(first, second);
    }
    if (isOver) rule.m_bGpsExpired = false;
    // Takes isOver by reference, so the lines below must read it after this call.
    m_pOwner->CheckMatchDecided(isOver, m_Result);
    if (isOver) TellRoundOver(*m_pOwner);
    return isOver;
}
