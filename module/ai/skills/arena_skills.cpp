/*
 * Gives the arena bosses' skills shared helpers: moving a point over the ground, setting it at
 * floor height, and telling target types and boss phases.
 */
#include "ai/skills/arena_skills.h"

#include "ai/level/sl_node.h"
#include "ai/scripted/server_object_ex.h"
#include "shell/math.h"

void ChasePoint(LTVector& point, const LTVector& target, std::uint32_t milliseconds, float speed) {
    const LTVector way = WayOverGround(point, target);
    if (speed < VectorLength(way))
        point += Normalized(way) * (static_cast<float>(milliseconds) * speed);
    else
        point = target;
}

void PutOnArenaFloor(LTVector& point) {
    constexpr int kFloorNode = 1;
    if (const SLNode* const node = GetSLNodeObject(kFloorNode)) point.y = node->GetPosition().y;
}

int GetSkillTargetType(const CCharacter& target) { return target.m_bAIObject ? kAITargetMonster : kAITargetCharacter; }

int GetBossPhase(const AIServerObject* owner) {
    // A null owner fails the cast as another class does, so both give 0, and so does a phase such
    // as 4.
    const auto* const boss = dynamic_cast<const AIServerObjectEx*>(owner);
    return boss && boss->m_nPhase >= 1 && boss->m_nPhase <= 3 ? boss->m_nPhase : 0;
}
