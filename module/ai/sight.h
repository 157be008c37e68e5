// Whom bots and the VIP see.
#pragma once

#include "ai/server_object_base.h"
#include "character/aim.h"
#include "character/find_character.h"
#include "shell/globals.h"
#include "shell/math.h"

/// Somebody alive within that range (0 or less: any) and ahead of the viewer, where nothing stands between their
/// places, as `isFree(from, to)` says. With a range, who is very near is noticed in any case.
template <class IsFree>
bool CanSeeCharacter(const AIServerObjectBase& viewer, HOBJECT object, float range, float cosineLimit,
                     const IsFree& isFree) {
    constexpr float kVeryNear = 200;
    CCharacter* const target = FindCharacterById(object);
    LTVector from;
    if (!target || !target->IsAlive() || !g_pServer->IsActive(object) ||
        !g_pServer->GetPosition(viewer.m_hObject, from))
        return false;
    const LTVector to = target->GetPosition();
    if (range > 0) {
        const float distance = HorizontalDistance(from, to);
        if (distance > range) return false;
        if (distance <= kVeryNear) return true;
    }
    return DotProduct3(GetRotationForward(GetAimRotation(viewer)), Normalized(to - from)) >= cosineLimit &&
           isFree(from, to);
}
