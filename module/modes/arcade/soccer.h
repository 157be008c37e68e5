// The soccer mode, for everybody outside it.
#pragma once

#include "engine/types.h"

#include <cstdint>

class CCharacter;

bool IsSoccerMap();
bool IsSoccerGoalPending();  ///< after a goal: no damage, no pick-up, no further goal. False without the mode
void OnSoccerRoundStart();   ///< from now on, players start where the mode says

bool UseSoccerRespawnPoints();  ///< players start where the mode says
/// False for an unknown point.
bool GetSoccerRespawnPoint(int index, LTVector& position, LTRotation& rotation);

// Nothing without the mode and its ball.

void PlaceSoccerBall(std::uint8_t slot, const LTVector& position);  ///< that player has let go of it there
void KickSoccerBall(const LTRotation& rotation);                    ///< it rolls where he looks
void SetSoccerBallState(int state);                                 ///< 0 carried, 1 loose, 2 at rest
void SetSoccerBallPosition(const LTVector& position);
void SetSoccerBallVelocity(const LTVector& velocity);
void SetSoccerBallReleaser(std::uint8_t slot);  ///< who let go of it last, and whose client moves it

HOBJECT GetSoccerBall();
CCharacter* FindSoccerBallCarrier();      ///< null for nobody
LTVector GetSoccerBallPosition();         ///< the zero vector without a ball
void ResendSoccerBallCreate();            ///< makes no ball
bool MovesSoccerBall(std::uint8_t slot);  ///< his client simulates it, and it hasn't come to rest yet
bool HasSoccerBallSettled();              ///< it lies still, and by now everybody has heard where
bool IsSoccerBallReleaser(std::uint8_t slot);
/// By who let go of the ball last. True when it counts at once: it doesn't before the ball can have got there.
bool ClaimSoccerGoal(std::uint8_t slot, const LTVector& ball);
bool IsBallInOpponentGoal(std::uint8_t slot, const LTVector& ball);
void CheckBallOutOfField(std::uint8_t slot, const LTVector& ball);
