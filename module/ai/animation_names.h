// Which animation of a model belongs to what a monster does. Empty for none.
#pragma once

#include <cstdint>
#include <string>

/// What clients are told to play. How a monster walks is one of them, too: `AIServerObject::m_eMoveAnim`.
enum AIAnimation : int {
    kAnimIdle = 0,
    kAnimWalk = 4,
    kAnimRun = 6,
    kAnimLeap = 7,
    kAnimAttack = 8,
    kAnimAttack2 = 9,
    kAnimSkillStep = 10,
    kAnimEvent = 13,
    kAnimAppear = 15,
    kAnimAttackStanding = 16,
    kAnimAttackStanding2 = 17,
    kAnimFall = 18,
    kAnimLand = 19,
    kAnimJumpReady = 20,
    kAnimJump = 21,
    kAnimJumpLand = 22,
    kAnimPatrol = 34,
    kAnimHome = 35,
    kAnimKicked = 37,
    kAnimBossSkill = 38,
    kAnimSkill = 44,
    kAnimSkill2 = 45,
    kAnimSkill3 = 46,
    kAnimFly = 48,
    kAnimFlyLand = 49,
    kAnimBigBear = 50,
    kAnimBossWithPartner = 51,
    kAnimTurnLeft = 56,
    kAnimTurnRight = 57,
    kAnimTurn = 59,  ///< to a target
};

/// How a monster walks at first, by "start_move" of its AI kind; -1: the value says nothing of it.
int GetStartAnimation(int startMove);

std::string GetAIAnimationName(int animation, std::uint16_t weaponId, bool withoutWeapon, bool jump = false);
std::string GetWaveAIAnimationName(int animation, std::uint16_t weaponId, std::uint8_t mode);

void StartAICombo();  ///< at the start of a match: blows with a knife come in pairs of the same kind
