/*
 * Applies EMPTY_RULE to the soccer rule and gives the ball, goal and respawn helpers weak bodies.
 * Ball setters store nothing, so position queries are unaffected by them.
 */
#include "modes/arcade/soccer.h"

#include "pending/empty_rule.h"

EMPTY_RULE(GameRule_SoccerMode, GameRule)

[[gnu::weak]] bool IsSoccerMap() { return false; }
[[gnu::weak]] bool IsSoccerGoalPending() { return false; }
// Also defined weakly in round_start_steps.cpp; the linker accepts both and uses one.
[[gnu::weak]] void OnSoccerRoundStart() {}
[[gnu::weak]] bool UseSoccerRespawnPoints() { return false; }
// On false, position and rotation are not written, so they must not be used as a spawn point.
[[gnu::weak]] bool GetSoccerRespawnPoint(int index, LTVector& position, LTRotation& rotation) { return false; }
[[gnu::weak]] void PlaceSoccerBall(std::uint8_t slot, const LTVector& position) {}
[[gnu::weak]] void KickSoccerBall(const LTRotation& rotation) {}
[[gnu::weak]] void SetSoccerBallState(int state) {}
[[gnu::weak]] void SetSoccerBallPosition(const LTVector&) {}
[[gnu::weak]] void SetSoccerBallVelocity(const LTVector&) {}
[[gnu::weak]] void SetSoccerBallReleaser(std::uint8_t) {}
[[gnu::weak]] CCharacter* FindSoccerBallCarrier() { return nullptr; }
// A value-initialised vector, whatever was passed to SetSoccerBallPosition.
[[gnu::weak]] LTVector GetSoccerBallPosition() { return {}; }
[[gnu::weak]] void ResendSoccerBallCreate() {}
[[gnu::weak]] void ClaimSoccerGoal(std::uint8_t) {}
[[gnu::weak]] bool IsBallInOpponentGoal(std::uint8_t, const LTVector&) { return false; }
[[gnu::weak]] void CheckBallOutOfField(std::uint8_t, const LTVector&) {}
