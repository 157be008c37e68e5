// What a monster's life changes. Each life begins with the values that stand here: AIServerObject::Reset assigns them, so
// a new member needs no further step. A kind of monster has a struct of its own: see WithLife in ai/life.h.
#pragma once

#include "ai/records.h"
#include "shell/timers.h"

#include <boost/container/flat_map.hpp>
#include <boost/container/small_vector.hpp>

#include <array>
#include <cstdint>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class Skill;
struct AIPhaseRow;
struct AeroRespawnInfo;

/// What a monster goes for while it has no target.
enum MoveState : int {
    kMoveStateWanders = 0,  ///< from map point to map point
    kMoveStateHuntsAttackers = 1,
    kMoveStateHuntsMonsters = 2,
    kMoveStateNobody = 3,
};

/// Whom of several a monster goes for, or strikes.
enum PickRule : int {
    kPickNearest = 0,
    kPickFarthest = 1,
    kPickWeakest = 2,
    kPickStrongest = 3,
    kPickNobody = 4,  ///< m_eTargetPickRule
    kPickListed = 4,  ///< m_eStrikePickRule: a place of m_vecStrikeCandidates
};

/// How a monster that moves up and down rises and dives.
enum LinePhase : int {
    kLineRises = 1,
    kLineIdles = 2,
    kLineDives = 3,
    kLineDivesDeep = 4,
    kLineMayDive = 5,  ///< clients have been asked whether it dives deep
};

/// Names of times: a clock member holds engine seconds.
struct MonsterLife {
    // Path and movement.

    bool m_bPathFinished = false;
    bool m_bPathRetryPending = false;
    int m_nPathRetryDelay = 3000;  ///< ms
    LTVector m_vPathTarget;
    LTVector m_vLegStart;
    LTVector m_vLegTarget;
    int m_nLegPointCount = 0;
    LTVector m_vVelocity;
    LTVector m_vMoveDir;  ///< of the last move, of length 1
    LTVector m_vLastPos;
    bool m_bMoving = false;  ///< follows a path
    bool m_bCanMove = true;
    bool m_bMobile = true;         ///< walks on the navigation mesh
    bool m_bHoldPosition = false;  ///< neither moves nor thinks
    bool m_bFloorWalker = false;
    bool m_bGroundFixed = false;
    bool m_bDetourPending = false;
    LTVector m_vDetourPoint;
    bool m_bStuckCheck = false;
    LTVector m_vStuckCheckPos;
    int m_nSearchFlag = 0;  ///< navigation mesh
    float m_fHoverHeight = 0;
    bool m_bVelocityToggle = true;
    float m_fMoveSpeedRate = 1.0f;
    float m_fAnimRate = 0.5f;
    float m_fAnimRateBase = 1.0f;
    float m_fAnimRateSaved = 1.0f;
    bool m_bAnimRateRecover = false;
    int m_eMoveAnim = 4;  ///< an AIAnimation: it walks

    // Walking on walls, and its jumps.

    bool m_bWallNavi = false;
    bool m_bWallJumping = false;
    float m_fJumpTimeLeft = 0;
    float m_fJumpTimeRate = 1.0f;
    int m_nJumpAnimPhase = 0;
    int m_nRepositionRange = 2000;
    int m_nPlayerNearRange = 4000;
    std::vector<int> m_vecRegionCandidates;

    // Where it roams.

    int m_eMoveState = kMoveStateNobody;
    int m_eTargetPickRule = kPickNobody;
    int m_nDestinationKey = -1;  ///< map point
    int m_nSpawnNodeId = -1;
    std::vector<int> m_vecWanderPoints;
    bool m_bWanderLoop = false;
    int m_nWanderIndex = 0;
    float m_fWanderInterval = 5.0f;
    float m_fWanderElapsed = 0;
    float m_fWanderLastTime = 0;
    float m_fRetargetInterval = 0;
    float m_fRetargetElapsed = 0;
    float m_fRetargetLastTime = 0;
    std::vector<int> m_vecPatrolPoints;  ///< respawn points
    int m_nPatrolIndex = 0;
    bool m_bPatrolLoop = false;
    LTVector m_vHomePoint;
    bool m_bReturnHome = false;
    bool m_bHomeFlag = false;
    int m_nDwellTime = 0;      ///< ms
    float m_fHoldElapsed = 0;  ///< the clock of the special object
    float m_fHoldLastTime = 0;
    std::optional<std::uint32_t> m_nLastHold;  ///< clock, ms: its `ServerGrabSkill` has still held somebody

    // Targets and attacks.

    AITargetRecord m_SecondTarget;
    AITargetRecord m_ThirdTarget;
    HOBJECT m_hFirstAttacker;  ///< since the last change of target
    HOBJECT m_hTargetRecord;   ///< a remembered target
    std::uint32_t m_nTargetTime = 0;
    int m_eTargetingType = 1;
    int m_eTargetingSub = 0;
    int m_nTargetingParam = 0;
    bool m_bCanAttack = false;
    bool m_bMoveWhileAttacking = false;
    bool m_bCanEngage = true;
    bool m_bInAttackRange = false;
    bool m_bInHoldRange = false;
    bool m_bTargetNear = false;
    float m_fAttackRange = 300.0f;
    float m_fChaseRange = 300.0f;
    float m_fSightRange = 1000.0f;
    float m_fCurrentRange = 300.0f;
    int m_nAttackDelay = 2000;  ///< ms, shortest and longest
    int m_nAttackDelay2 = 2000;
    int m_nAttackInterval = 3000;
    int m_nAttackCount = 0;
    int m_nThinkInterval = 1000;
    int m_nScanInterval = 1000;
    int m_nPendingHitAnim = -1;
    int m_eStrikePickRule = kPickNearest;
    std::vector<int> m_vecStrikeCandidates;
    std::array<int, 2> m_anStrikePickBounds{};
    LTVector m_vStrikeTarget;
    bool m_bAuraAttack = false;  ///< hurts players who come near; the arrays are for slots 8 to 12
    float m_fAuraRange = 700.0f;
    float m_fAuraInterval = 3.0f;
    float m_fAuraLastTime = 0;
    std::array<bool, 5> m_abAuraReady{};
    std::array<float, 5> m_afAuraCooldown{};

    // Skills and phases.

    int m_nCurrentSkillId = -1;
    Skill* m_pCurrentSkill = nullptr;  ///< one of m_pSkillList
    int m_nSkillTimerDuration = 2000;
    bool m_bSkillLock = false;
    int m_eSkillPhase = 0;  ///< a LinePhase
    int m_nDamageEffectStep = 0;
    std::shared_ptr<const AIPhaseRow> m_pPhaseTable;
    int m_nPhaseValue = 0;
    int m_nPrevPhaseValue = 0;
    int m_nGrabbedSlot = 0;
    bool m_bCubePoisonActive = false;
    bool m_bParksNobody = false;  ///< it was made to be parked itself, and is that for life

    // Spawn.

    std::string m_strSpawnAnim;
    bool m_bSpawnTagged = false;
    bool m_bSpawnAnimDone = false;
    bool m_bSpawnFlagPending = false;
    bool m_bDropFlag = false;
    bool m_bSpawnFalling = false;
    bool m_bDropEffect = false;
    bool m_bDropEffectSent = false;
    bool m_bDeferredAdd = false;
    int m_nAnnounceGroup = -1;
    bool m_bAnnounced = false;
    bool m_bStayAirborne = false;
    int m_eSpecialMove = kSpecialMoveNone;
    bool m_bSpawnMoveStarted = false;
    bool m_bLandingStarted = false;
    float m_fSpawnMoveDist = 0;
    float m_fSpawnMoveSpeed = 0;
    float m_fSpawnMoveLength = 0;
    std::uint32_t m_nSpawnMoveTime = 0;
    LTVector m_vSpawnMoveFrom;
    LTVector m_vSpawnMoveTo;
    float m_fJumpAngle = 0;  ///< radians
    float m_fJumpGravity = 0;
    float m_fJumpSpeed = 0;
    float m_fDropHeight = 0;
    std::shared_ptr<const AeroRespawnInfo> m_pLandingRecord;  ///< its own copy
    LTVector m_vCurveP0;                                      ///< start, control point and end of a curve
    LTVector m_vCurveP1;
    LTVector m_vCurveP2;
    int m_nNextCurveNodeId = 0;
    int m_nFlySegmentTime = 0;  ///< ms
    bool m_bFlyEndAction = false;
    int m_nLinkedAIIndex = -1;
    HOBJECT m_hCombinePartner;
    bool m_bCombineSent = false;

    // What it can take.

    bool m_bScoreDamage = true;
    int m_nDamageMultiplier = 1;
    bool m_bWeaponBonusEnabled = true;
    bool m_bRestrictDamage = false;
    HOBJECT m_hDamageLink;  ///< gets a copy of all damage
    bool m_bBlastTest = false;
    float m_fBlastRadius = 0;
    bool m_bDotMode = false;  ///< collects damage and takes it once a second
    int m_nDotPending = 0;
    int m_nDotMaxHit = 0;
    int m_nDotMaxHitNext = 0;
    float m_fDotElapsed = 0;
    float m_fDotLastTime = 0;
    bool m_bDeathGuard = false;  ///< can't die before the timer is done
    int m_nDeathGuardTime = 0;   ///< seconds
    TimeController m_DeathGuardTimer;

    struct Poison {
        int total = 0;
        int dealt = 0;
        int perTick = 0;
        float tickSeconds = 0;
        TimeController duration;
        TimeController tick;
        int player = -1;
    } m_aPoison;

    struct SpeedModifier {
        float duration = 0;  ///< seconds
        float factor = 1.0f;
        float elapsed = 0;
    };
    boost::container::small_flat_map<int, SpeedModifier, 4> m_mapSpeedModifiers;  ///< by class of the weapon
    float m_fSlowFactor = 1.0f;
    bool m_bHitSlowed = false;
    float m_fHitSlowFactor = 1.0f;
    int m_nHitSlowPercent = 0;
    float m_fHitSlowScale = 1.0f;
    float m_fHitSlowMin = -1.0f;  ///< below 0: none

    // Thrown through the air by a kick.

    int m_eKnockState = 0;  ///< kKnockFlight while it flies
    bool m_bKnockHit = false;
    bool m_bKnockDead = false;
    LTVector m_vKnockStart;
    LTVector m_vKnockEnd;
    float m_fKnockSpeed = 0;
    float m_fKnockHeight = 0;
    float m_fKnockAngle = 0;
    float m_fKnockFlightTime = 0;
    float m_fKnockClass = 0;
    float m_fKnockWeight = 0;
    float m_fKnockAnimTime = 0;
    int m_nKnockAnimLimit = 0;

    // Death.

    bool m_bBoss = false;
    bool m_bBossAnim = false;
    bool m_bKillAllOnDeath = false;
    bool m_bReportKill = false;
    bool m_bDeathNoticeFlag = false;
    bool m_bRemoveCorpseAtOnce = false;
    int m_eKillCause = 0;
    int m_eKillReward = 0;
    float m_fKillRewardValue = 0;
    std::string m_strDeathEffect;
    std::string m_strDeathSound;
    std::string m_strDownAnim;
    bool m_bDeathDestruct = false;
    bool m_bDeathDestructDone = false;
    float m_fDownAnimElapsed = 0;  ///< ms
    float m_fDownAnimLastTime = 0;

    struct SpecialWeapon {
        int kind = 0;
        int value = 0;
        std::string name;
    };
    std::list<SpecialWeapon> m_listSpecialWeapons;  ///< placed on it

    // Monsters that walk in chains along a line, and their bosses.

    int m_nChainIndex = 0;
    int m_nLinkIndex = 0;
    int m_nLeftChainIndex = -1;
    int m_eChainLeave = -1;  ///< left its chain: 1 as the last, 2 as the only one
    int m_nChainValue = 0;   ///< seconds of round time before which it waits
    int m_nRuleKey = 0;
    bool m_bRuleActive = true;
    bool m_bRuleReward = false;
    bool m_bSlowedByRun = false;
    bool m_bElectrocuted = false;
    bool m_bRemovedFromMap = false;
    int m_nBarrierStage = 0;  ///< 1 to 5, 0 none
    int m_nLineIndex = 0;
    int m_nLineDir = 1;
    int m_nLineDirSent = 1;
    double m_dLineProgress = 0;
    float m_fEndDamage = 0;
    float m_fPullSpeedRate = 0;
    float m_fPhaseValue1 = 0;
    int m_nMinRunLength = 0;
    float m_fMagnetRange = 0;
    float m_fLinkSpacing = 0;
    float m_fBaseMoveSpeed = 0;
    bool m_bMoveSoundOn = false;
    bool m_bDiving = false;
    std::uint32_t m_nDiveStartTime = 0;
    float m_fDiveStartHeight = 0;
    float m_fDiveDepthA = 0;
    float m_fDiveDepthB = 0;
    LTVector m_vKindTarget;
    LTVector m_vKindFloor;
    bool m_bSendMakeRot = false;
    LTVector m_vMakeRotVector;
    bool m_bGrinderStarted = false;
    LTVector m_vGrinderStart;
    std::uint32_t m_nGrinderStartTime = 0;
    std::uint32_t m_nGrinderMoveTime = 0;
    std::uint32_t m_nGrinderWarnTime = 0;
    float m_fGrinderRotation = 0;
    bool m_bModeFlagA = false;
    bool m_bModeFlagB = false;
};
