// A monster's life, from frame to frame: how it appears, what it does then, and the end of its time.

#include "ai/animation_names.h"
#include "ai/chains/chains.h"
#include "ai/fight_tools.h"
#include "ai/kinds.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/steered_skills.h"
#include "ai/states/controller.h"
#include "ai/states/state_steps.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>

namespace {

void PlayAndTell(AIServerObject& monster, int animation) {
    monster.PlayAnimation(FindAIAnimation(monster, animation), monster.m_nUpperTracker, false, 1);
    monster.BroadcastAnimation(animation, GetForward(monster));
}

// ---- How it appears

/// Clients see it now. True when it comes out of the ground by a skill, which then moves it.
bool Appear(AIServerObject& monster) {
    ShowAIObject(monster.m_hObject, true);
    g_pServer->SetActive(monster.m_hObject, true);
    monster.m_bDropFlag = true;
    // The answer says only that the monster has this skill. It is started if it isn't running yet,
    // so repeated calls do no harm to a running one.
    Skill* const burrow = monster.m_pSkillList->GetSkill(kSkillBurrowRespawn);
    if (burrow && !burrow->m_bActive) monster.UseSkill(burrow);
    return burrow != nullptr;
}

void StartSpawnAnimation(AIServerObject& monster) {
    constexpr std::uint32_t kWithoutAnimation = 1000;  // ms
    // Set before any return, so that the start is made once; SetSpawnAnimation clears it for
    // another.
    monster.m_bAnnouncePhysicsFlag = true;
    if (monster.m_strSpawnAnim.empty() || !monster.m_pSpawnTimer) return;
    const int animation = g_pModel->FindAnimation(monster.m_hObject, monster.m_strSpawnAnim);
    // True means that the animation exists and the monster is shown while it plays. Without it the
    // monster stays as it is for a second, and UpdateSpawnAnimation shows it afterwards.
    monster.m_bSpawnAnimDone = animation != -1;
    if (animation == -1) {
        monster.m_pSpawnTimer->Start(kWithoutAnimation);
        return;
    }
    monster.PlayAnimation(animation, monster.m_nUpperTracker, false, 1);
    monster.BroadcastAnimation(kAnimAppear, GetForward(monster), monster.m_strSpawnAnim);
    monster.m_pSpawnTimer->Start(g_pModel->AnimationLength(monster.m_hObject, animation));
}

/// False while nothing else may happen to it.
bool UpdateSpawnAnimation(AIServerObject& monster) {
    constexpr float kNextLook = 0.1f;  // seconds
    if (!monster.m_bAnnouncePhysicsFlag) {
        StartSpawnAnimation(monster);
        return true;
    }
    if (monster.m_pSpawnTimer && !monster.m_pSpawnTimer->m_bDone) {
        if (!monster.m_bSpawnAnimDone) return true;
        g_pServer->SetNextUpdate(monster.m_hObject, kNextLook);
        // On a false answer Update returns before it gets to the timers. Without this call the
        // spawn timer would stand still and the monster would never get past its animation.
        monster.m_pTimeControllerMgr->Update();
        return Appear(monster);
    }
    // Reached when there is no spawn timer or it has run out, for a monster that wasn't shown by
    // the branch above.
    if (!monster.m_bSpawnAnimDone) {
        monster.m_bSpawnAnimDone = true;
        Appear(monster);
    } else if (monster.m_bSpawnFlagPending) {
        g_pCommon->SetFlags(monster.m_hObject, FlagWord::Main, 0, kFlagSolid);
    }
    return true;
}

/// Those that come out of a broken drop object fall to the floor.
void UpdateSpawnFall(AIServerObject& monster) {
    // Waits until Appear has shown the monster and the spawn timer is over.
    if (!monster.m_bSpawnFalling || !monster.m_bDropFlag) return;
    if (monster.m_pSpawnTimer && !monster.m_pSpawnTimer->m_bDone) return;
    if (!monster.m_bDropEffectSent) {
        PlayAndTell(monster, kAnimFall);
        SendToClient(Pack(MSG_SC_DROP_EFFECT_ENABLE, GAMEPROTO_SC_AI_DROPEFFECT_ENABLE{.m_nAIIndex = monster.m_nAIIndex,
                                                                                       .m_bOn = monster.m_bDropEffect}),
                     {});
        monster.m_bDropEffectSent = true;
    }
    LTVector position = monster.GetPosition();
    const auto floor = CastToGround(position, kMonsterHeight, false);
    // Only the level counts as floor here, not objects. If none is found the monster stays where
    // it is and looks again in the next frame.
    if (!floor) return;
    const float standing = floor->point.y + monster.m_fScale * kMonsterHeight;
    if (position.y > standing) {
        const float seconds = g_pServer->FrameTime(monster.m_hObject) * g_pServer->TimeFactor(monster.m_hObject);
        // The max keeps a long frame from carrying it through the floor: from 110, with 20 to fall
        // and a standing height of 100, it stops at 100, and the next frame ends the fall.
        position.y = std::max(position.y - monster.m_AIData.fFallSpeed * seconds * monster.m_fAnimRateSaved, standing);
        g_pServer->SetPosition(monster.m_hObject, position);
        return;
    }
    position.y = standing;
    g_pServer->SetPosition(monster.m_hObject, position);
    monster.m_bSpawnFalling = false;
    // From here on CorrectGroundPoint may change its height; it leaves monsters that aren't mobile
    // alone.
    monster.m_bMobile = true;
    if (monster.m_bBossAnim) monster.m_bBoss = false;
    PlayAndTell(monster, kAnimLand);
}

// ---- Its partner, and the end of its time

void SendCombineData(AIServerObject& monster) {
    const HostTable* const table = g_pServer->GetHostTable(kCombinedAITable);
    // Relies on UpdateCombine having checked m_pCreateInfo. A missing table gives an empty row,
    // which ends the method below.
    const HostRow row = table ? table->FindRowById(monster.m_pCreateInfo->nCombineKey) : HostRow{};
    if (!row || !g_pAIServerObjectManager) return;
    const AIServerObjectBase* const partner = g_pAIServerObjectManager->FindAIObjectByControlKey(row.Int("partner"));
    if (!partner) return;
    // The handle is kept for a dead partner as well; only the notice needs a living one.
    monster.m_hCombinePartner = partner->m_hObject;
    if (!partner->m_bAlive) return;
    GAMEPROTO_SC_AI_COMBINEDATA notice{.m_nPartner = partner->GetAIIndex(),
                                       .m_nAIIndex = monster.GetAIIndex(),
                                       .m_nKind = static_cast<std::uint8_t>(row.Int("kind"))};
    notice.m_Name = row.Text("text");
    SendToClient(Pack(MSG_SC_AI_COMBINE, notice), {});
}

void UpdateCombine(AIServerObject& monster) {
    if (monster.m_nAIKind == kCombinesByItselfKind || monster.m_bCombineSent || !monster.IsSpawned()) return;
    if (!monster.m_pCreateInfo || monster.m_pCreateInfo->nCombineKey <= 0) return;
    // Set before the attempt, so a partner that can't be found now isn't looked for again.
    monster.m_bCombineSent = true;
    SendCombineData(monster);
}

bool CanBeKilled(const AIServerObject& monster) {
    // A missing guard timer protects nobody, and the death guard's timer counts only while that
    // guard is on.
    return (!monster.m_pSpawnGuardTimer || monster.m_pSpawnGuardTimer->m_bDone) &&
           (!monster.m_bDeathGuard || monster.m_DeathGuardTimer.m_bDone);
}

void UpdateDespawnTimer(AIServerObject& monster) {
    // While a guard holds, the life timer stays in place, and the kill is tried again in each
    // frame.
    if (!IsDone(monster.m_pLifeTimer) || !CanBeKilled(monster)) return;
    // Removed before the kill, since afterwards the object may already belong to another life.
    monster.m_pTimeControllerMgr->Remove(std::exchange(monster.m_pLifeTimer, nullptr));
    monster.Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->StartKillTimer();
}

/// On the boss's map some have nothing to do.
void EndUselessLife(AIServerObject& monster) {
    constexpr int kDeadly = 99999;
    if (!monster.m_bAlive || GetRoomInfo()->nAILevel != kBossLevel || monster.m_AIData.nAIType != kUselessKind) return;
    const SameLife sameLife(monster);
    monster.OnDeath(nullptr, {.m_nDamage = kDeadly});
    // OnDeath is called directly here, not through a hit. Only if the object still has the same
    // life is the death reported to the manager.
    if (!g_pAIServerObjectManager || !sameLife) return;
    g_pAIServerObjectManager->OnAIObjectDied(&monster);
    g_pAIServerObjectManager->StartKillTimer();
}

// ---- Steps of each frame

void UpdateRates(AIServerObject& monster) {
    if (monster.m_bHitSlowed && monster.m_pTimer[kHitSlowTimer]->m_bDone) {
        monster.m_fHitSlowFactor = 1;
        monster.m_bHitSlowed = false;
        monster.m_nHitSlowPercent = 0;
    }
    if (!monster.m_bAnimRateRecover) return;
    const TimeController& ramp = *monster.m_pTimer[kWalkRampTimer];
    if (ramp.m_bDone) {
        monster.m_fAnimRate = 1;
        monster.m_bAnimRateRecover = false;
    } else if (!WalksInChain(monster.m_eBehaviorState)) {
        // The rate stays at 0.25 up to half of the ramp, equals the progress up to 0.7, and then
        // climbs twice as fast: 0.85 gives 1, and just before the end it nears 1.3. When the ramp
        // is done it is set to 1. Chain walkers keep their rate until then.
        const float progress = ramp.m_fValue;
        monster.m_fAnimRate = progress <= 0.5f ? 0.25f : progress >= 0.7f ? 2 * progress - 0.7f : progress;
    }
}

void Move(AIServerObject& monster) {
    // The first case that holds takes the whole frame, so a kicked monster neither walks nor goes
    // on with a wall jump until it has recovered.
    if (monster.m_eKnockState != 0) {
        monster.UpdateKnockRecovery();
    } else if (monster.m_eBehaviorState == kAIStateLineMoveInvY) {
        monster.UpdateGrinderDescent();
    } else if (monster.m_bHoldPosition) {
        monster.StopAndAnnounce();
    } else if (monster.m_bWallJumping) {
        monster.UpdateWallJump();
    } else {
        monster.m_vLastPos = monster.GetPosition();
        monster.UpdateMovement();
        if (!monster.m_bAlive) monster.m_vVelocity = {};  // clients would let the corpse slide
        monster.ResendVelocity();
    }
}

/// True once in each interval. The time since the last look counts.
bool TickClock(float& elapsed, float& last, float interval) {
    const float now = g_pServer->GameTime();
    // What goes beyond the interval is dropped: with an interval of 3, a sum of 3.2 starts again
    // from 0.
    elapsed += now - std::exchange(last, now);
    if (elapsed < interval) return false;
    elapsed = 0;
    return true;
}

/// Who stands thinks of a new goal from time to time.
void UpdateIdleClocks(AIServerObject& monster) {
    if (monster.m_bMoving) {
        // Keeps the clock at the present. Otherwise the whole time of the walk would count as
        // standing, and a new place would be picked as soon as it stopped.
        monster.m_fWanderLastTime = g_pServer->GameTime();
        return;
    }
    if (!monster.m_bMobile && !monster.m_bSpawnFalling &&
        TickClock(monster.m_fRetargetElapsed, monster.m_fRetargetLastTime, monster.m_fRetargetInterval))
        monster.PickStrikeTarget();
    if (monster.IsWallNavi() &&
        TickClock(monster.m_fWanderElapsed, monster.m_fWanderLastTime, monster.m_fWanderInterval))
        monster.WallNaviReposition();
}

/// `from` is where it stood before this frame's step.
void UpdateLine(AIServerObject& monster, const LTVector& from) {
    if (!WalksInChain(monster.m_eBehaviorState)) return;
    // The direction is sent only when it changes.
    if (monster.m_nLineDir != monster.m_nLineDirSent) {
        monster.SendDirection(monster.m_nLineDir);
        monster.m_nLineDirSent = monster.m_nLineDir;
    }
    const double way = VectorDistance(monster.GetPosition(), from);
    // Direction 1 adds the way of this frame, any other takes it off, so the progress falls when
    // the line runs back.
    monster.m_dLineProgress += monster.m_nLineDir == 1 ? way : -way;
}

/// The last one of all chains marks where those of a pattern may appear.
void MarkPattern(AIServerObject& monster) {
    AIServerObjectManager* const manager = g_pAIServerObjectManager;
    if (monster.m_eBehaviorState != kAIStateOneWayInChain || !manager || manager->m_pChains->m_bPatternPhase) return;
    if (manager->m_pChains->GetTail() == &monster) manager->RecordPatternPoint(monster.GetPosition(), &monster, false);
}

/// A scene runs: it only goes on along its way.
void WalkOn(AIServerObject& monster) {
    constexpr float kSceneSpeed = 0.1f;
    // Without a path point the old velocity is left alone. The next update is scheduled in any
    // case, since Update returns right after this.
    if (const LTVector* const point = monster.GetCurrentPathPoint()) {
        monster.SetVelocityToward(*point, kSceneSpeed);
        monster.ResendVelocity();
    }
    monster.ScheduleNextUpdate();
}

}  // namespace

void AIServerObject::SetSpawnAnimation(std::string_view animation) {
    m_strSpawnAnim = animation;
    m_bSpawnTagged = true;
    // Makes UpdateSpawnAnimation begin again in the next update. The name has to be in place by
    // then, as it is read at that moment.
    m_bAnnouncePhysicsFlag = false;
    m_bSpawnAnimDone = false;
    if (!m_pSpawnTimer) m_pSpawnTimer = m_pTimeControllerMgr->CreateController();
    *m_pSpawnTimer = {};
}

void AIServerObject::Update() {
    // During a scene nothing below runs, neither the timers nor the damage.
    if (g_pSShell->m_bEventHold) return WalkOn(*this);
    if (m_eBehaviorState == kAIStateOneWay && CheckZumaFinish()) return;
    if (m_eBehaviorState == kAIStateOneWayInChain && CheckZumaElectrocution(false)) return;
    if (!UpdateSpawnAnimation(*this)) return;

    // Whatever kills it may end the round, and then it waits in its pool, or is another one already.
    const SameLife sameLife(*this);
    UpdateSpawnFall(*this);
    UpdateDespawnTimer(*this);
    // Looked at after each group of steps that may kill. Once it is false the members belong to
    // another life or to none, and even scheduling the next update would be wrong.
    if (!sameLife) return;
    UpdateWeaknessSkill();
    UpdateProximityAttack();
    UpdateDeathDestruct();
    FlushDamagePerSecond();
    if (!sameLife) return;
    UpdatePhases();
    UpdateCombine(*this);
    // Thinking goes at the pace of this timer, while the movement further down runs in each frame.
    // A held or kicked monster doesn't let its controller decide.
    if (m_pTimer[kThinkTimer]->m_bDone) {
        CCharacter::Update();
        if (sameLife && m_pController && !m_bHoldPosition && m_eKnockState == 0) m_pController->Update();
        if (!sameLife) return;
    }
    UpdateRates(*this);
    if (m_bAlive) m_pTimeControllerMgr->Update();
    // A pushed monster doesn't move by itself in this frame, and the marks cleared at the end of
    // the method stay set.
    if (m_Body.bPushed) return ScheduleNextUpdate();

    UpdateSlowEffects();
    // Taken before the special moves and Move, because UpdateLine measures the way of both.
    const LTVector from = GetPosition();
    if (UpdateSpawnMovement()) Move(*this);
    if (!sameLife) return;
    UpdateIdleClocks(*this);
    if (IsDone(m_pAnimRateTimer)) ResetAnimRate();
    if (m_nPendingHitAnim != -1) {
        BroadcastAnimation(kAnimEvent, GetForward(*this));
        m_nPendingHitAnim = -1;
    }
    ClearJumpStateWhenIdle();
    ScheduleNextUpdate();
    UpdateLine(*this, from);
    EndUselessLife(*this);
    if (!sameLife) return;
    MarkPattern(*this);
    // Cleared only after Move, where UpdateKnockRecovery reads it.
    m_bKnockHit = false;
    m_bSpawnFlagPending = false;
    m_TimedSpeed.Update();
    UpdateDamageOverTime();
}

void AIServerObject::UpdateMovement() {
    if (!m_bAlive) return;
    // These states have a movement of their own and never get to the walking below.
    switch (m_eBehaviorState) {
        case kAIStateLineMoveY: return UpdateZumaBossDive();
        case kAIStateWandering: return UpdateWanderingFlight();
        case kAIStateLineMoveInvY: return UpdateGrinderDescent();
        default: break;
    }
    // Set by BeginFlight: the curve gives the position, and a step here would pull the monster
    // away from it.
    if (m_bSpawnMoveStarted) return;
    if (m_eBehaviorState == kAIStateRandomNode) {
        // The cast gives null for any other skill and also when there is none, so only a throw in
        // progress stops the walking.
        const auto* const grab = dynamic_cast<const ServerGrabSkill*>(m_pCurrentSkill);
        if (grab && grab->GetState() == ServerGrabSkill::kThrow) return;  // it moves him
    }
    // Monsters that follow nodes take the ordinary step even if they are floor walkers.
    const bool mayWalkFloor = !IsOneOf(m_eBehaviorState, kAIStateRandomNode, kAIStateNodePattern);
    if (m_bFloorWalker && mayWalkFloor)
        WalkFloor();
    else
        MoveStep();
}
