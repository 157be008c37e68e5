// What the skills of the arena's bosses do alike.
#pragma once

#include "ai/server_object.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_routines.h"
#include "character/character.h"
#include "character/find_character.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"

#include <algorithm>

inline constexpr int kLastBearSlot = kLastAIModeSlot - 1;  ///< most of the bear's skills spare the fifth player

inline constexpr int kFirstDrawnPoint = 610, kDrawnPoints = 137;  ///< respawn points, of which bosses draw one
inline constexpr int kSkillNode = 200;                            ///< an SLNode, where three of their skills happen

/// For what is due at once, and then again after each span.
inline std::uint32_t GetStampOfDue(int span) { return g_pServer->Milliseconds() - ToSpan(span) - 1; }

/// A skill's own timer is done in the frame after the one in which its time was over.
inline bool IsStepTimerDone(TimeController& timer) {
    if (!timer.m_bDone) {
        timer.Update(g_pServer->Milliseconds());
        return false;
    }
    return true;
}

/// Moves a point over the ground toward a target, and onto it once it is near.
void ChasePoint(LTVector& point, const LTVector& target, std::uint32_t milliseconds, float speed);
/// At the height of the arena's floor, if its level tells that.
void PutOnArenaFloor(LTVector& point);
int GetSkillTargetType(const CCharacter& target);  ///< as `AIServerObject::SetTarget` wants it
/// 1 to 3, 0 for all that have no phases.
int GetBossPhase(const AIServerObject* owner);

// Blows. A hit can end the skill and the level: false when it did, and then there is nothing more to do.

enum class BlowReach { Everybody, First };

template <class Test>
bool HitArenaPlayers(const ServerSkill& skill, int lastSlot, BlowReach reach, float amount, int damageType,
                     Test isHit) {
    for (int slot = kFirstAIModeSlot; slot <= lastSlot; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (!IsAliveTarget(character) || !isHit(*character)) continue;
        ApplyArenaHit(skill.GetOwner()->m_hObject, character->m_hObject, amount, damageType);
        if (!skill.m_bActive) return false;
        if (reach == BlowReach::First) break;
    }
    return true;
}

template <class Test>
bool HitArenaDecoys(const ServerSkill& skill, BlowReach reach, HOBJECT sender, float amount, Test isHit) {
    for (int i = 0; i < GetDecoyCount(*skill.GetOwner());) {
        const int count = GetDecoyCount(*skill.GetOwner());
        CCharacter* const decoy = FindUsableDecoy(*skill.GetOwner(), i);
        const bool isVictim = decoy && isHit(*decoy);
        if (isVictim) ApplyArenaHit(sender, decoy->m_hObject, amount);
        if (!skill.m_bActive) return false;
        if (isVictim && reach == BlowReach::First) break;
        if (GetDecoyCount(*skill.GetOwner()) == count) ++i;  // else the next one has taken its place
    }
    return true;
}
