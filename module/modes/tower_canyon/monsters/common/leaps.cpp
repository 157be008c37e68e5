/*
 * Starts a jump through the frame's own wall jump and judges by the monster's special move whether
 * one is under way.
 */
#include "modes/tower_canyon/monsters/common/leaps.h"

#include "ai/server_object.h"
#include "shell/globals.h"

bool Leap(AIServerObject& monster, const LTVector& to, float timeRate, float degrees) {
    if (IsLeaping(monster)) return false;
    LTVector from;
    LTRotation rotation;
    g_pServer->GetPosition(monster.m_hObject, from);
    g_pServer->GetRotation(monster.m_hObject, rotation);
    monster.WallNaviJump(from, to, rotation, timeRate, degrees);
    // Whether it took off shows only in the special move.
    return IsLeaping(monster);
}

bool IsLeaping(const AIServerObject& monster) { return monster.m_eSpecialMove != kSpecialMoveNone; }
