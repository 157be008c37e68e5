/*
 * Gives the soccer ball weak do-nothing setters and notices, a default position, no carrier and no
 * ball in a goal; a strong definition of any of them wins at link time.
 */
#include "modes/arcade/soccer.h"

[[gnu::weak]] void SetSoccerBallPosition(const LTVector&) {}
[[gnu::weak]] void SetSoccerBallVelocity(const LTVector&) {}
[[gnu::weak]] void SetSoccerBallReleaser(std::uint8_t) {}
[[gnu::weak]] CCharacter* FindSoccerBallCarrier() { return nullptr; }
[[gnu::weak]] LTVector GetSoccerBallPosition() { return {}; }
[[gnu::weak]] void ResendSoccerBallCreate() {}
[[gnu::weak]] void ClaimSoccerGoal(std::uint8_t) {}
[[gnu::weak]] bool IsBallInOpponentGoal(std::uint8_t, const LTVector&) { return false; }
[[gnu::weak]] void CheckBallOutOfField(std::uint8_t, const LTVector&) {}
