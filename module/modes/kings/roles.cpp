// Who is what in a Kings match, and whom the fights make commander or king.

#include "character/character.h"
#include "modes/kings/points.h"
#include "modes/kings/rule.h"
#include "shell/random.h"

#include <algorithm>
#include <tuple>

namespace {

/// Replaces the best one so far by a better one. Between equals a coin decides.
template <class Rank>
void Compete(CCharacter*& best, CCharacter* character, Rank rank) {
    // The first character takes the empty place without a comparison. The ranks are pairs, so the
    // second value matters only if the first is equal, and Rand is drawn only if both are.
    if (!best || rank(character) > rank(best) || (rank(character) == rank(best) && Rand() % 2 != 0)) best = character;
}

}  // namespace

// Pending points don't count here, unlike in SelectCommander. They have to be committed before
// roles are given out by the goal.
bool GameRule_KingsMode::HasGoalPoints(const CCharacter* character) const {
    return GetKingsPoints(character) >= m_Settings.m_nGoalPoints;
}

void GameRule_KingsMode::ResetRolesForMatch() {
    // Candidates keep their role; everybody else starts as a contender.
    for (CCharacter* const character : GetKingsUserCharacters())
        if (GetKingsRole(character) != kKingsCandidate) SetKingsRole(character, kKingsContender);
}

void GameRule_KingsMode::MarkKingCandidates() {
    for (CCharacter* const character : GetKingsUserCharacters()) {
        const bool isCandidate = HasGoalPoints(character);
        // The role follows from the points alone, whatever it was before. m_bWasCandidate is only
        // ever set here, so it outlasts the role until PrepareMatch wipes the member.
        SetKingsRole(character, isCandidate ? kKingsCandidate : kKingsContender);
        if (KingsMember* const member = FindKingsMember(character); member && isCandidate)
            member->m_bWasCandidate = true;
    }
}

bool GameRule_KingsMode::HasKingCandidate() const {
    // This asks for the points and not for the role, so it also works before MarkKingCandidates
    // has run.
    return std::ranges::any_of(GetKingsCharacters(), [this](const CCharacter* character) {
        return FindKingsMember(character) && HasGoalPoints(character);
    });
}

// The commander must have his role before this runs, or he would become a follower too.
void GameRule_KingsMode::MakeFollowers() {
    for (CCharacter* const character : GetKingsUserCharacters())
        if (GetKingsRole(character) != kKingsCommander) SetKingsRole(character, kKingsFollower);
}

void GameRule_KingsMode::MarkBlockers() {
    for (CCharacter* const character : GetKingsUserCharacters()) {
        // Enough points make a candidate even of a dead character. The others block only if they
        // live, and SelectKing looks for a commander among the blockers.
        if (HasGoalPoints(character))
            SetKingsRole(character, kKingsCandidate);
        else
            SetKingsRole(character, character->IsAlive() ? kKingsBlocker : kKingsContender);
    }
}

/// The healthiest of the living, then the one with the most points, then any. When nobody lives, everybody follows.
void GameRule_KingsMode::SelectCommander() {
    // Pairs compare health first, and points, pending ones included, only between equals. Somebody
    // with 80 health and 10 points beats one with 70 health and 500 points.
    const auto rank = [](const CCharacter* character) {
        return std::pair(character->m_nHealth, GetPointsWithPending(character));
    };
    std::vector<CCharacter*> living = GetKingsUserCharacters();
    std::erase_if(living, [](const CCharacter* character) { return !character->IsAlive(); });
    CCharacter* commander = nullptr;
    if (!living.empty()) {
        // The best rank is worked out first, then everybody below it is dropped, so the draw is
        // among true equals. A single one left is taken without a draw.
        const auto best = rank(*std::ranges::max_element(living, {}, rank));
        std::erase_if(living, [&](const CCharacter* character) { return rank(character) != best; });
        commander = living[living.size() > 1 ? static_cast<std::size_t>(Rand()) % living.size() : 0];
    }
    // A null commander equals no character, so everybody becomes a follower. AddPoints ignores
    // null as well.
    for (CCharacter* const character : GetKingsUserCharacters())
        SetKingsRole(character, character == commander ? kKingsCommander : kKingsFollower);
    AddCommanderTurn(commander);
    CKingsPointMgr::GetInstance().AddPoints(commander, kKingsPointSelectionCommander, 1);
}

/// A candidate who lives becomes king. If there is none, a blocker commands.
void GameRule_KingsMode::SelectKing() {
    CCharacter *king = nullptr, *commander = nullptr;
    for (CCharacter* const character : GetKingsUserCharacters()) {
        if (!character->IsAlive()) continue;
        // The two contests rank the other way round. Between candidates health comes first: 90
        // health with 1000 points beats 50 with 1200. Between blockers points come first: 20
        // health with 400 points beats 90 with 300.
        if (GetKingsRole(character) == kKingsCandidate)
            Compete(king, character, [](const CCharacter* c) { return std::pair(c->m_nHealth, GetKingsPoints(c)); });
        else if (GetKingsRole(character) == kKingsBlocker)
            Compete(commander, character,
                    [](const CCharacter* c) { return std::pair(GetKingsPoints(c), c->m_nHealth); });
    }
    // With a king nobody commands, and the award for blocking below goes to null, which AddPoints
    // ignores.
    if (king) commander = nullptr;

    // The roles change only now, because the loop above still reads them to tell candidates from
    // blockers. Blockers who weren't chosen become contenders again.
    for (CCharacter* const character : GetKingsUserCharacters()) {
        if (character == king)
            SetKingsRole(character, kKingsKing);
        else if (character == commander)
            SetKingsRole(character, kKingsCommander);
        else
            SetKingsRole(character, HasGoalPoints(character) ? kKingsCandidate : kKingsContender);
    }
    if (KingsMember* const member = FindKingsMember(king)) member->m_bWasKing = true;
    AddCommanderTurn(commander);
    CKingsPointMgr::GetInstance().AddPoints(commander, kKingsPointBlockKingCandidate, 1);
}
