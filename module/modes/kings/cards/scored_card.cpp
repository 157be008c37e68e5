/*
 * Counts points by slot and judges the followers by what the commander has. The list m_Scores is
 * also the switch: while it is empty, AddScore refuses points and JudgeResults leaves the roles
 * alone, so the scores have to be begun before the first hit or answer, and ClearObjects ends the
 * counting. Hits on targets reach the same list through AddScore, which sends each new score on.
 */
#include "modes/kings/cards/scored_card.h"

#include "character/character.h"
#include "character/find_character.h"
#include "modes/kings/map_point.h"

namespace {

constexpr int kMiddleNode = 2;

}  // namespace

void ScoredCard::BeginScoresOfMission() {
    m_Scores.assign(kMaxPlayers, -1);
    for (const CCharacter* const character : GetKingsCharacters())
        if (IsOneOf(GetKingsRole(character), kKingsCommander, kKingsFollower)) m_Scores[character->tCharacterIndex] = 0;
}

bool ScoredCard::AddScore(int player, int points) {
    if (m_Scores.empty() || !IsSlot(player)) return false;
    int& score = m_Scores[static_cast<std::size_t>(player)];
    score += points;
    SendScoreInfo(player, score);
    return true;
}

void ScoredCard::JudgeResults() {
    if (m_Scores.empty()) return;
    const CCharacter* const commander = FindKingsCommander();
    // A tie is enough: against 7 points, 7 succeed and 6 fail. Without a commander 0 is needed, so
    // only a score below that, such as -1, fails.
    const int needed = commander ? m_Scores[commander->tCharacterIndex] : 0;
    for (CCharacter* const follower : GetKingsCharacters(kKingsFollower))
        SetKingsRole(follower, m_Scores[follower->tCharacterIndex] < needed ? kKingsFailed : kKingsSucceeded);
}

void ScoredCard::ClearObjects() {
    CMissionCard::ClearObjects();
    m_Scores.clear();
}

/// All look the same way: the commander at his followers, and they away from him.
void ShootingCard::PlaceCardPlayers() {
    if (!m_bPlacesPlayers) return;
    const LTVector center = GetKingsPointPosition(m_nCommanderPoint);
    const KingsMapPointRecord* const first = m_FollowerPoints.empty() ? nullptr : FindKingsPoint(m_FollowerPoints[0]);
    // Leads from the commander's point to the first follower point; without one it stays zero.
    const LTVector ahead = first ? first->m_vPosition - center : LTVector{};
    PlaceCommanderAndFollowers(m_nCommanderPoint, m_FollowerPoints, StoreView::No,
                               [=](const CCharacter& character, const LTVector& place) {
                                   return GetKingsRole(&character) == kKingsCommander ? ahead : place - center;
                               });
}

void ShootingCard::OnTargetHit(HOBJECT shooter, const DamageStruct& hit) {
    if (const CCharacter* const character = FindCharacterById(shooter))
        AddScore(character->tCharacterIndex, hit.m_nHitNode == kMiddleNode ? 2 : 1);
}
