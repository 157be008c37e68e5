/*
 * Answers questions about arcade, nano and wave modes as if no special state were active. Each
 * yes-or-no query returns false without reading its arguments, and each action leaves the game
 * untouched. The functions share no state, so placing or kicking the ball has no effect on what
 * the queries return.
 */
#include "modes/arcade/big_head.h"
#include "modes/arcade/rocket_round.h"
#include "modes/arcade/soccer.h"
#include "modes/arcade/tagging.h"
#include "modes/arcade/weapon_master.h"
#include "modes/nano/vazu6.h"
#include "modes/wave/soldier.h"

[[gnu::weak]] bool HasBonusRocket(const CCharacter* character) { return false; }
[[gnu::weak]] bool IsSoccerMap() { return false; }
[[gnu::weak]] bool IsSoccerGoalPending() { return false; }
[[gnu::weak]] void PlaceSoccerBall(std::uint8_t slot, const LTVector& position) {}
[[gnu::weak]] void KickSoccerBall(const LTRotation& rotation) {}
[[gnu::weak]] void SetSoccerBallState(int state) {}
[[gnu::weak]] bool IsTeamInShowTime(const CPlayerObj* player) { return false; }
// One is the neutral factor: a speed of 300 multiplied by it stays 300, whereas zero would stop
// movement.
[[gnu::weak]] float GetShowTimeSpeedFactor() { return 1; }
[[gnu::weak]] bool IsBigHead(const CCharacter* character) { return false; }
[[gnu::weak]] bool HasBigHeadMark(const CCharacter* character) { return false; }
[[gnu::weak]] bool IsDashing(const CCharacter* character) { return false; }
[[gnu::weak]] bool IsCutCoolingDown(const CCharacter* character) { return false; }
[[gnu::weak]] bool IsGroggyTimeOver(const CCharacter* victim) { return false; }
[[gnu::weak]] bool IsGroggy(const CCharacter* character) { return false; }
[[gnu::weak]] void OnTaggingBombPlanted() {}
[[gnu::weak]] void OnTaggingBombExploded(std::uint8_t team, std::uint8_t planter, const LTVector& position) {}
[[gnu::weak]] bool IsWaveSoldierOfTeam(const AIServerObjectBase& object, std::uint8_t team) { return false; }
