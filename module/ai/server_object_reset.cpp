// A monster that comes back is like a new one. What belongs to the object stays: its size, its animations and its
// weapon.

#include "ai/path_util.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"

#include <utility>

namespace {

// Puts a used monster back to the values it has before the tables are applied. Reset leads: it
// returns the controller to no state, then clears identity, timers, path and player list, and
// replaces the MonsterLife part as a whole. Fields outside these steps keep their values.
constexpr float kFirstMoveSpeed = 400;
constexpr std::uint32_t kFirstPatrolWait = 10;  // ms

// Takes the pointer by reference and clears it before the timer is removed, so no member is left
// pointing to a timer that was given back. Null is skipped.
void GiveBack(AIServerObject& monster, TimeController*& timer) {
    if (timer) monster.m_pTimeControllerMgr->Remove(std::exchange(timer, nullptr));
}

void ResetTimers(AIServerObject& monster) {
    // These timers stay allocated and are only blanked in place; the optional ones below are
    // returned and set to null.
    for (TimeController* const timer : monster.m_pTimer) *timer = {};
    *monster.m_pPatrolTimer = {};
    monster.m_pPatrolTimer->Start(kFirstPatrolWait);
    for (TimeController** const timer : {&monster.m_pLifeTimer, &monster.m_pSpawnGuardTimer, &monster.m_pSpawnTimer,
                                         &monster.m_pDwellTimer, &monster.m_pAnimRateTimer, &monster.m_pGrabTimer})
        GiveBack(monster, *timer);
}

/// What it has in common with bots and soldiers.
void ResetIdentity(AIServerObject& monster) {
    monster.m_nAIIndex = -1;
    monster.m_nOwnerIndex = -1;
    monster.m_pCreateInfo = nullptr;
    monster.m_AIData = {};
    monster.m_nAITableIndex = 0;
    monster.m_nDamageMessageId = -1;
    monster.m_eMoveType = 1;
    monster.m_eBehaviorState = kAIStateNone;
    monster.m_fDeathTime = 0;
    monster.m_fRespawnDelay = 0;
    monster.m_bAnnouncePhysicsFlag = true;
    monster.m_bNoKillAll = false;
    monster.m_bSpawned = false;
    monster.m_bHoldsGroupPause = false;
    monster.m_bIgnoredByAI = false;
    monster.m_bReportOnDeathFlag = false;
    monster.m_nLastDamageTaken = 0;
    monster.m_fLifeTime = 0;
    // Holds only until ApplyTypeRow puts in the speed from the tables.
    monster.m_fMoveSpeed = kFirstMoveSpeed;
    monster.m_Target.Clear();
}

}  // namespace

void AIServerObject::Reset() {
    m_pController->ResetToNone();
    ResetIdentity(*this);
    ResetTimers(*this);
    ClearPath();
    m_pPathUtil->ResetAvoidSide();
    m_listPlayerInfo.clear();
    // Assigns only the base part, so members of AIServerObject itself need a line of their own
    // here.
    static_cast<MonsterLife&>(*this) = MonsterLife();
    // The new value is built from the old radius and fixed flag before it is assigned; members not
    // named fall back to their defaults.
    m_Body = {.pOwner = this, .fRadius = m_Body.fRadius, .bFixed = m_Body.bFixed};
    m_TimedSpeed.Reset();
    ResetAnimRate();
}
