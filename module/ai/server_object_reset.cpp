// What a life has changed gets its start value, so that a monster that comes back is like a new one. What belongs to
// the object stays: its size, its animations, its weapon, and the phases of a boss that are over.

#include "ai/controller.h"
#include "ai/server_object.h"

namespace {

constexpr float kFirstMoveSpeed = 400;
constexpr std::uint32_t kFirstPatrolWait = 10;  // ms

void GiveBack(AIServerObject& monster, TimeController*& timer) {
    if (timer) monster.m_pTimeControllerMgr->Remove(std::exchange(timer, nullptr));
}

void ResetTimers(AIServerObject& monster) {
    for (TimeController* const timer : monster.m_pTimer) *timer = {};
    *monster.m_pPatrolTimer = {};
    monster.m_pPatrolTimer->Start(kFirstPatrolWait);
    for (TimeController** const timer : {&monster.m_pLifeTimer, &monster.m_pSpawnGuardTimer, &monster.m_pSpawnTimer,
                                         &monster.m_pDwellTimer, &monster.m_pAnimRateTimer, &monster.m_pGrabTimer})
        GiveBack(monster, *timer);
}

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
}

void ResetPath(AIServerObject& monster) {
    monster.ClearPath();
    monster.m_bPathFinished = false;
    monster.m_bPathRetryPending = false;
    monster.m_nPathRetryDelay = 3000;
    monster.m_vPathTarget = {};
    monster.m_vLegStart = {};
    monster.m_vLegTarget = {};
    monster.m_nLegPointCount = 0;
}

void ResetMovement(AIServerObject& monster) {
    monster.m_fMoveSpeed = kFirstMoveSpeed;
    monster.m_vVelocity = {};
    monster.m_vMoveDir = {};
    monster.m_vLastPos = {};
    monster.m_bMoving = false;
    monster.m_bCanMove = true;
    monster.m_bMobile = true;
    monster.m_bHoldPosition = false;
    monster.m_bFloorWalker = false;
    monster.m_bGroundFixed = false;
    monster.m_bDetourPending = false;
    monster.m_vDetourPoint = {};
    monster.m_bStuckCheck = false;
    monster.m_vStuckCheckPos = {};
    monster.m_nSearchFlag = 0;
    monster.m_fHoverHeight = 0;
    monster.m_bVelocityToggle = true;
    monster.m_fMoveSpeedRate = 1;
    monster.m_fAnimRate = 0.5f;
    monster.m_fAnimRateBase = 1;
    monster.m_fAnimRateSaved = 1;
    monster.m_bAnimRateRecover = false;
    monster.m_eMoveAnim = 4;

    monster.m_bWallNavi = false;
    monster.m_bWallJumping = false;
    monster.m_fJumpTimeLeft = 0;
    monster.m_fJumpTimeRate = 1;
    monster.m_nJumpAnimPhase = 0;
    monster.m_nRepositionRange = 2000;
    monster.m_nPlayerNearRange = 4000;
    monster.m_vecRegionCandidates.clear();
}

void ResetRoaming(AIServerObject& monster) {
    monster.m_eMoveState = 3;
    monster.m_eTargetPickRule = 4;
    monster.m_nDestinationKey = -1;
    monster.m_nSpawnNodeId = -1;
    monster.m_vecWanderPoints.clear();
    monster.m_bWanderLoop = false;
    monster.m_nWanderIndex = 0;
    monster.m_fWanderInterval = 5;
    monster.m_fWanderElapsed = 0;
    monster.m_fWanderLastTime = 0;
    monster.m_fRetargetInterval = 0;
    monster.m_fRetargetElapsed = 0;
    monster.m_fRetargetLastTime = 0;
    monster.m_vecPatrolPoints.clear();
    monster.m_nPatrolIndex = 0;
    monster.m_bPatrolLoop = false;
    monster.m_vHomePoint = {};
    monster.m_bReturnHome = false;
    monster.m_bHomeFlag = false;
    monster.m_nDwellTime = 0;
    monster.m_fHoldElapsed = 0;
    monster.m_fHoldLastTime = 0;
}

void ResetTargets(AIServerObject& monster) {
    for (AITargetRecord* const target : {&monster.m_Target, &monster.m_SecondTarget, &monster.m_ThirdTarget})
        target->Clear();
    monster.m_hFirstAttacker = {};
    monster.m_hTargetRecord = {};
    monster.m_nTargetTime = 0;
    monster.m_eTargetingType = 1;
    monster.m_eTargetingSub = 0;
    monster.m_nTargetingParam = 0;
    monster.m_listPlayerInfo.clear();
    monster.m_eStrikePickRule = 0;
    monster.m_vecStrikeCandidates.clear();
    monster.m_anStrikePickBounds = {};
    monster.m_vStrikeTarget = {};
}

/// Which range it uses is a matter of its weapon.
void ResetAttacks(AIServerObject& monster) {
    monster.m_bCanAttack = false;
    monster.m_bMoveWhileAttacking = false;
    monster.m_bCanEngage = true;
    monster.m_bInAttackRange = false;
    monster.m_bInHoldRange = false;
    monster.m_bTargetNear = false;
    monster.m_fAttackRange = 300;
    monster.m_fChaseRange = 300;
    monster.m_fSightRange = 1000;
    monster.m_fCurrentRange = 300;
    monster.m_nAttackDelay = 2000;
    monster.m_nAttackDelay2 = 2000;
    monster.m_nAttackInterval = 3000;
    monster.m_nAttackCount = 0;
    monster.m_nThinkInterval = 1000;
    monster.m_nScanInterval = 1000;
    monster.m_nPendingHitAnim = -1;
    monster.m_bAuraAttack = false;
    monster.m_fAuraRange = 700;
    monster.m_fAuraInterval = 3;
    monster.m_fAuraLastTime = 0;
    monster.m_abAuraReady = {};
    monster.m_afAuraCooldown = {};
}

void ResetSkills(AIServerObject& monster) {
    monster.m_nCurrentSkillId = -1;
    monster.m_pCurrentSkill = nullptr;
    monster.m_nSkillTimerDuration = 2000;
    monster.m_bSkillLock = false;
    monster.m_nDamageEffectStep = 0;
    monster.m_pPhaseTable = nullptr;
    monster.m_nPhaseValue = 0;
    monster.m_nPrevPhaseValue = 0;
    monster.m_nGrabbedSlot = 0;
    monster.m_bCubePoisonActive = false;
    monster.m_bParksNobody = false;
}

void ResetSpawn(AIServerObject& monster) {
    monster.m_strSpawnAnim.clear();
    monster.m_bSpawnTagged = false;
    monster.m_bSpawnAnimDone = false;
    monster.m_bSpawnFlagPending = false;
    monster.m_bDropFlag = false;
    monster.m_bSpawnFalling = false;
    monster.m_bDropEffect = false;
    monster.m_bDropEffectSent = false;
    monster.m_bDeferredAdd = false;
    monster.m_nAnnounceGroup = -1;
    monster.m_bAnnounced = false;
    monster.m_bStayAirborne = false;
    monster.m_eSpecialMove = 0;
    monster.m_bSpawnMoveStarted = false;
    monster.m_bLandingStarted = false;
    monster.m_fSpawnMoveDist = 0;
    monster.m_fSpawnMoveSpeed = 0;
    monster.m_fSpawnMoveLength = 0;
    monster.m_nSpawnMoveTime = 0;
    monster.m_vSpawnMoveFrom = {};
    monster.m_vSpawnMoveTo = {};
    monster.m_fJumpAngle = 0;
    monster.m_fJumpGravity = 0;
    monster.m_fJumpSpeed = 0;
    monster.m_fDropHeight = 0;
    monster.m_pLandingRecord = nullptr;
    monster.m_vCurveP0 = {};
    monster.m_vCurveP1 = {};
    monster.m_vCurveP2 = {};
    monster.m_nNextCurveNodeId = 0;
    monster.m_nFlySegmentTime = 0;
    monster.m_bFlyEndAction = false;
    monster.m_nLinkedAIIndex = -1;
    monster.m_hCombinePartner = {};
    monster.m_bCombineSent = false;
}

void ResetDefence(AIServerObject& monster) {
    monster.m_bScoreDamage = true;
    monster.m_nDamageMultiplier = 1;
    monster.m_bWeaponBonusEnabled = true;
    monster.m_bRestrictDamage = false;
    monster.m_hDamageLink = {};
    monster.m_bBlastTest = false;
    monster.m_fBlastRadius = 0;
    monster.m_bDotMode = false;
    monster.m_nDotPending = 0;
    monster.m_nDotMaxHit = 0;
    monster.m_nDotMaxHitNext = 0;
    monster.m_fDotElapsed = 0;
    monster.m_fDotLastTime = 0;
    monster.m_bDeathGuard = false;
    monster.m_nDeathGuardTime = 0;
    monster.m_DeathGuardTimer = {};
    monster.m_aPoison = {};
    monster.m_mapSpeedModifiers.clear();
    monster.m_fSlowFactor = 1;
    monster.m_bHitSlowed = false;
    monster.m_fHitSlowFactor = 1;
    monster.m_nHitSlowPercent = 0;
    monster.m_fHitSlowScale = 1;
    monster.m_fHitSlowMin = -1;
}

void ResetKnock(AIServerObject& monster) {
    AIBody& body = monster.m_Body;
    body = {.pOwner = &monster, .fRadius = body.fRadius, .bFixed = body.bFixed};
    monster.m_eKnockState = 0;
    monster.m_bKnockHit = false;
    monster.m_bKnockDead = false;
    monster.m_vKnockStart = {};
    monster.m_vKnockEnd = {};
    monster.m_fKnockSpeed = 0;
    monster.m_fKnockHeight = 0;
    monster.m_fKnockAngle = 0;
    monster.m_fKnockFlightTime = 0;
    monster.m_fKnockClass = 0;
    monster.m_fKnockWeight = 0;
    monster.m_fKnockAnimTime = 0;
    monster.m_nKnockAnimLimit = 0;
}

void ResetDeath(AIServerObject& monster) {
    monster.m_bBoss = false;
    monster.m_bBossAnim = false;
    monster.m_bKillAllOnDeath = false;
    monster.m_bReportKill = false;
    monster.m_bDeathNoticeFlag = false;
    monster.m_bRemoveCorpseAtOnce = false;
    monster.m_eKillCause = 0;
    monster.m_eKillReward = 0;
    monster.m_fKillRewardValue = 0;
    monster.m_strDeathEffect.clear();
    monster.m_strDeathSound.clear();
    monster.m_strDownAnim.clear();
    monster.m_bDeathDestruct = false;
    monster.m_bDeathDestructDone = false;
    monster.m_fDownAnimElapsed = 0;
    monster.m_fDownAnimLastTime = 0;
    monster.m_listSpecialWeapons.clear();
}

void ResetChain(AIServerObject& monster) {
    monster.m_nChainIndex = 0;
    monster.m_nLinkIndex = 0;
    monster.m_nLeftChainIndex = -1;
    monster.m_eChainLeave = -1;
    monster.m_nChainValue = 0;
    monster.m_nRuleKey = 0;
    monster.m_bRuleActive = true;
    monster.m_bRuleReward = false;
    monster.m_bSlowedByRun = false;
    monster.m_bElectrocuted = false;
    monster.m_bRemovedFromMap = false;
    monster.m_nBarrierStage = 0;
    monster.m_nLineIndex = 0;
    monster.m_nLineDir = 1;
    monster.m_nLineDirSent = 1;
    monster.m_dLineProgress = 0;
    monster.m_fEndDamage = 0;
    monster.m_fPullSpeedRate = 0;
    monster.m_fPhaseValue1 = 0;
    monster.m_nMinRunLength = 0;
    monster.m_fMagnetRange = 0;
    monster.m_fLinkSpacing = 0;
    monster.m_fBaseMoveSpeed = 0;
    monster.m_bMoveSoundOn = false;
}

void ResetLineBoss(AIServerObject& monster) {
    monster.m_bDiving = false;
    monster.m_nDiveStartTime = 0;
    monster.m_fDiveStartHeight = 0;
    monster.m_fDiveDepthA = 0;
    monster.m_fDiveDepthB = 0;
    monster.m_vKindTarget = {};
    monster.m_vKindFloor = {};
    monster.m_bSendMakeRot = false;
    monster.m_vMakeRotVector = {};
    monster.m_bGrinderStarted = false;
    monster.m_vGrinderStart = {};
    monster.m_nGrinderStartTime = 0;
    monster.m_nGrinderMoveTime = 0;
    monster.m_nGrinderWarnTime = 0;
    monster.m_fGrinderRotation = 0;
    monster.m_bModeFlagA = false;
    monster.m_bModeFlagB = false;
}

}  // namespace

void AIServerObject::Reset() {
    m_pController->ResetToNone();
    ResetIdentity(*this);
    ResetPath(*this);
    ResetMovement(*this);
    ResetRoaming(*this);
    ResetTargets(*this);
    ResetAttacks(*this);
    ResetTimers(*this);
    ResetSkills(*this);
    ResetSpawn(*this);
    ResetDefence(*this);
    ResetKnock(*this);
    ResetDeath(*this);
    ResetChain(*this);
    ResetLineBoss(*this);
    ResetAnimRate();
    SetSkillPhase(0, true);
    m_TimedSpeed.Reset();
}
