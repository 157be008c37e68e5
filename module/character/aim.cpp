/*
 * Joins the heading of the engine's object with the pitch of the character's own rotation.
 */
#include "character/aim.h"

#include "character/character.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <algorithm>
#include <cmath>

LTRotation GetAimRotation(const CCharacter& character) {
    LTRotation aim;
    g_pServer->GetRotation(character.m_hObject, aim);
    // Rounding could exceed 1, where asin yields NaN.
    const float rise = std::clamp(GetRotationForward(character.m_rRotation).y, -1.0f, 1.0f);
    RotateAroundAxis(aim, GetRotationRight(aim), -std::asin(rise));
    return aim;
}
