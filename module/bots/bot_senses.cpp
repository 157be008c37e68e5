// Whom a bot sees and hears.
#include "ai/sight.h"
#include "bots/bot.h"
#include "bots/controller.h"
#include "bots/jump.h"
#include "bots/other_bots.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "shell/globals.h"
#include "shell/level_rays.h"

#include <cmath>

// A jump to the next path point goes before any fight: while one is pending or due, nobody is
// reported, even in plain sight. FindVisibleEnemy makes no such exception.
HOBJECT AIServerObject_Bot::FindAttackTarget(float radius, float cosineLimit, bool skipsBots) {
    if (IsLinkJumpPending() || (GetController() && GetController()->IsNextLinkJump())) return {};
    return FindVisibleEnemy(radius, cosineLimit, skipsBots);
}

HOBJECT AIServerObject_Bot::FindVisibleEnemy(float radius, float cosineLimit, bool skipsBots) {
    // The first match wins, in the order in which the enemies are listed. The slot test is done
    // before the sight test, which may cast rays.
    for (const HOBJECT enemy : FindEnemiesAround(*this, radius))
        if (!(skipsBots && IsCharacterComputerSlot(enemy)) && CanSeeTarget(enemy, -1, cosineLimit)) return enemy;
    return {};
}

bool AIServerObject_Bot::CanSeeTarget(HOBJECT object, float range, float cosineLimit) {
    return CanSeeCharacter(*this, object, range, cosineLimit,
                           [&](const LTVector&, const LTVector&) { return HasLineOfSight(object); });
}

bool AIServerObject_Bot::HasLineOfSight(HOBJECT object) {
    constexpr LTVector kEyes{0, 73, 0};
    LTVector place;
    // The line runs from eyes to eyes, 73 above both positions. A target without a position counts
    // as unseen.
    return g_pServer->GetPosition(object, place) && !IsLevelBetween(GetPosition() + kEyes, place + kEyes);
}

void AIServerObject_Bot::OnNoise(HOBJECT source, BotNoise /*kind*/) {
    AIObjectController_Bot* const controller = GetController();
    CCharacter* const character = FindCharacterById(source);
    if (!IsAlive() || !controller || !GetJump()->IsOnLand() || !character || !character->IsAlive()) return;

    // Who fights a bot still listens for people.
    const auto prefersSource = [&] {
        return IsCharacterComputerSlot(GetAttackTarget()) && !character->IsComputerPlayer();
    };
    const int state = controller->GetCurrentStateKind();
    // A bot in any other than a free state reacts only if it fights a bot and the noise comes from
    // a person.
    if ((!IsAIBotFreeState(state) && !prefersSource()) || controller->IsNextLinkJump()) return;
    const float range = GetTuning().m_fHearingRange;
    // A noise exactly at the hearing range is not heard, and with a range of 0 nothing is.
    if (!(HorizontalDistanceSqr(GetPosition(), character->GetPosition()) < range * range)) return;

    // Stored before the decision, so that a state entered by it already finds the new place.
    TrackCharacter(source);
    controller->DecideNextState(state, kBotMayTrack);
    // Asked anew, since the change of state may have altered the target.
    if (prefersSource() && HasLineOfSight(source)) SetAttackTarget(source);
}

CCharacter* AIServerObject_Bot::FindAttackTargetCharacter() const { return FindCharacterById(m_Fight.m_hTarget); }

bool AIServerObject_Bot::IsInAttackRange() const {
    LTVector own, place;
    // Without a position for both, as when there is no target, the answer is no.
    if (!g_pServer->GetPosition(m_hObject, own) || !g_pServer->GetPosition(m_Fight.m_hTarget, place)) return false;
    const float range = GetTuning().m_fAttackRange;
    return VectorDistanceSqr(own, place) <= range * range;
}

bool AIServerObject_Bot::IsTargetTooHigh() const {
    constexpr float kReach = 170;
    LTVector own, place;
    // Only the size of the difference counts: a target 170 below the bot qualifies like one 170
    // above. Other weapons than the knife never do.
    return GetWeaponClass() == kWeaponClassKnife && g_pServer->GetPosition(m_hObject, own) &&
           g_pServer->GetPosition(m_Fight.m_hTarget, place) && std::abs(place.y - own.y) >= kReach;
}

void AIServerObject_Bot::TrackCharacter(HOBJECT object) {
    // If the character is gone, the last known position stays.
    if (CCharacter* const character = FindCharacterById(object)) m_Fight.m_vTrackPosition = character->GetPosition();
}
