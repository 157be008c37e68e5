// How a monster gets its place in the level, and a life.

#include "ai/fight_tools.h"
#include "ai/level/map_object_registry.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "data/ai_tables.h"
#include "equipment/weapon.h"
#include "modes/arcade/racing.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"

#include <algorithm>

namespace {

// Spawn heights, all added to or used as y values in SpawnAt. The flyer pair serves kinds 84, 85
// and 113, the giant rise kinds 98 and 114.
constexpr int kHandSlot = 1;
constexpr float kFlyerHeight = 2800, kFlyerRise = 3000, kGiantRise = 2500;
constexpr int kStandsOnItsPoint = 8;  // start move in host table 21
constexpr int kFloor = -1;            // among the points that limit movement
constexpr int kFollowsLink = 4;       // targeting type

// The last value doesn't survive in m_eSpecialMove: SpawnAt turns it into kFlyNodes and sets
// m_bFlyEndAction instead.
enum SpawnMove : int { kNoMove = 0, kJump = 1, kFlyNodes = 2, kDrop = 3, kFlyNodesWithAction = 4 };
enum MoveAnimation : int { kPatrol = 34, kGoesHome = 35 };

struct Place {
    LTVector position;
    LTRotation rotation;
};

/// It keeps its first weapon for all its lives.
void TakeWeapon(AIServerObject& monster, std::uint16_t weaponId) {
    // The hand slot is filled in the first life only, so weaponId is ignored from the second life
    // on. Later spawns just switch the world object of the held weapon on again.
    if (monster.m_bFirstSpawn) {
        monster.m_bFirstSpawn = false;
        monster.SetWeaponSlotItem(kHandSlot, CreateWeapon(weaponId, kNoPlayer, false, true, monster.m_bWeaponObject));
        monster.ChangeWeapon(kHandSlot);
    } else if (monster.m_bWeaponObject && monster.m_pWeapon) {
        g_pServer->SetActive(monster.m_pWeapon->m_hWorldObject, true);
    }
}

// Ordinary respawn points are tried first, and an aero entry of the same number is used only when
// there is none. m_nSpawnNodeId changes only on a hit; for an unknown node it keeps its former
// value and the result is a default Place.
Place FindSpawnPlace(AIServerObject& monster, int node) {
    if (!g_pAIRespawnPointManager) return {};
    if (const AIRespawnPointData* const point = g_pAIRespawnPointManager->FindRespawnPoint(node)) {
        monster.m_nSpawnNodeId = node;
        return {point->m_vPosition, point->m_rRotation};
    }
    if (const AeroRespawnInfo* const info = g_pAIRespawnPointManager->FindAeroRespawnInfo(node)) {
        monster.m_nSpawnNodeId = node;
        return {info->m_vStart, info->m_rRotation};
    }
    return {};
}

void PutAt(AIServerObject& monster, const Place& place) {
    g_pServer->SetPosition(monster.m_hObject, place.position);
    g_pServer->SetRotation(monster.m_hObject, place.rotation);
}

// Both bounds are excluded: 201 to 299 count, 200 and 300 don't.
bool IsGroundSpawn(int node) { return node > 200 && node < 300; }

/// Those of ground points don't walk on the navigation mesh.
LTVector FindGround(AIServerObject& monster, const LTVector& point, int node) {
    if (!IsGroundSpawn(node)) return monster.FindGroundPoint(point, false);
    // Besides movement, this flag decides who may strike from where it stands: ChooseStrikePoint
    // works only while it is off.
    monster.m_bMobile = false;
    monster.m_fRetargetElapsed = monster.m_fRetargetLastTime = g_pServer->GameTime();
    return monster.FindGroundPoint(point, true);
}

// Both spawn methods call this after PutAt, so the object already stands at its new position when
// it goes into the grid.
void EnterLevel(AIServerObject& monster) {
    if (monster.m_pOwnerManager) monster.m_pOwnerManager->InsertIntoGrid(&monster);
    RestartOwnTimer(monster.m_pTimer[kAttackIntervalTimer], monster.m_nAttackInterval);
}

// The pointer is taken by reference so that a controller created here stays with the monster.
// Later lives reset and restart that same controller instead of creating another.
void StartNewTimer(AIServerObject& monster, TimeController*& timer, int seconds) {
    constexpr int kLongest = 1'000'000;
    if (!timer) timer = monster.m_pTimeControllerMgr->CreateController();
    *timer = {};
    // The clamp keeps the milliseconds within 32 bits: at most 1,000,000 * 1000 = 1,000,000,000.
    // Negative seconds become 0.
    timer->Start(static_cast<std::uint32_t>(std::clamp(seconds, 0, kLongest)) * 1000);
}

/// The one on patrol leads the others.
void FollowPatrol(AIServerObject& monster) {
    const AIServerObject* const leader =
        monster.m_pOwnerManager ? monster.m_pOwnerManager->FindPatrolAIObject() : nullptr;
    // A monster that is itself on patrol gets no target here. Without a manager or a patrolling
    // monster, the target stays as it was.
    if (leader && monster.m_eMoveAnim != kPatrol) monster.SetTarget(kAITargetMonster, leader->m_hObject);
    if (IsOneOf(monster.m_eMoveAnim, kPatrol, kGoesHome)) monster.m_bSkillLock = true;
}

void ReadMoveLimits(AIServerObject& monster) {
    // The two lookups are independent. A point the level doesn't have leaves its vector unchanged.
    if (!g_pMoveLimitPointManager) return;
    if (const AIMapPointInfo* const point = g_pMoveLimitPointManager->Find(monster.GetAIKind()))
        monster.m_vKindTarget = point->m_vPosition;
    if (const AIMapPointInfo* const point = g_pMoveLimitPointManager->Find(kFloor))
        monster.m_vKindFloor = point->m_vPosition;
}

/// How it gets from its spawn point into the level.
void PrepareSpawnMove(AIServerObject& monster, int node) {
    AIRespawnPointManager* const points = g_pAIRespawnPointManager;
    AeroRespawnInfo* const info = points ? points->FindAeroRespawnInfo(node) : nullptr;
    // Without an aero entry there are no launch data, so a jump is withdrawn and logged. The
    // monster then stays where SpawnAt put it.
    if (!info) {
        if (monster.m_eSpecialMove != kJump) return;
        PrintLog(PrintLevel::Error, "Host table 25, control row %d: the level has no jump from point %d",
                 monster.m_nOwnerIndex, node);
        monster.m_eSpecialMove = kNoMove;  // it walks
        return;
    }
    const AIRespawnPointData* const end = points->FindRespawnPoint(info->m_nEndPoint);
    switch (monster.m_eSpecialMove) {
        case kJump:
            points->ComputeAeroLaunch(node, end ? monster.FindGroundPoint(end->m_vPosition, false) : LTVector{});
            // The record is a copy, so later changes to the manager's entry don't reach this
            // monster. Whatever the launch computation writes to the entry must be there before
            // the copy is taken.
            monster.m_pLandingRecord = std::make_shared<const AeroRespawnInfo>(*info);
            monster.m_nSpawnNodeId = node;
            break;
        case kFlyNodes:
            // This replaces the position SpawnAt has just set, while m_vRespawnPos and m_vLastPos
            // keep the earlier one.
            PutAt(monster, {info->m_vStart, info->m_rRotation});
            monster.m_nSpawnNodeId = node;
            break;
        case kDrop:
            // The target is written into the manager's own entry, not a copy, and stays there for
            // later spawns. It has to come before the copy below, or the landing record would hold
            // the old target.
            if (end) info->m_vTarget = end->m_vPosition;
            monster.m_pLandingRecord = std::make_shared<const AeroRespawnInfo>(*info);
            monster.m_bAnnounced = false;
            PutAt(monster, {info->m_vStart, info->m_rRotation});
            break;
        default: break;
    }
}

void ApplyKnockValues(AIServerObject& monster, const AIObjectTypeRow& type) {
    constexpr float kRacingShare = 5.5f;
    // In racing a row value of 11 becomes 2.
    monster.m_Body.fKnockRowValue = IsRacingMode() ? type.fKnock / kRacingShare : type.fKnock;
    // The factor falls in a straight line as weight grows: 8 at weight 0, 6 at 50, 4 at 100 and 0
    // at 200. Heavier rows give a negative factor.
    monster.m_Body.fWeightFactor = 4 + (4 - type.fWeight / 25);
    monster.m_fKnockWeight = type.fWeight;
    monster.m_nKnockAnimLimit = type.nKnockAnimLimit;
}

}  // namespace

// The full spawn from a level point. The monster is alive, armed and placed before the type row is
// read; if the model or type row is missing, the method ends there, before SetSpawned and the
// controller reset. Later steps may move the monster again, so the order of the position changes
// matters.
void AIServerObject::SpawnAt(std::uint16_t weaponId, int spawnNode) {
    BeginLife();
    TakeWeapon(*this, weaponId);
    if (m_bWeaponObject) SetCurrentWeapon(m_nCurrentWeaponSlot, {});

    Place place = FindSpawnPlace(*this, spawnNode);
    m_fHoverHeight = m_fScale * kMonsterHeight;
    // With a spawn move the raised position is used as it is. Without one it is only the input to
    // the ground search below.
    if (IsOneOf(m_nAIKind, 84, 85, 113)) {
        m_fHoverHeight = kFlyerHeight;
        place.position.y += kFlyerRise;
    }
    SetVelocityToward(place.position, 0);

    const int spawnMove = m_pCreateInfo ? m_pCreateInfo->nSpawnMoveMode : kNoMove;
    // Monsters that jump, fly or drop in keep the height of their point; only those without a
    // spawn move are put on the ground.
    if (spawnMove == kNoMove) place.position = FindGround(*this, place.position, spawnNode);
    const auto model = FindAIModelRow(m_nAIKind);
    // This comes after the ground search so that the exact point wins over both the ground height
    // and the flyer rise. Only ordinary respawn points count; for an aero point the place stays as
    // computed.
    if (model && model->nStartMove == kStandsOnItsPoint && g_pAIRespawnPointManager)
        if (const AIRespawnPointData* const point = g_pAIRespawnPointManager->FindRespawnPoint(spawnNode))
            place.position = point->m_vPosition;
    m_vRespawnPos = m_vLastPos = place.position;
    PutAt(*this, place);
    EnterLevel(*this);
    // While this flag is set, ChooseStrikePoint picks no point for the monster.
    if (g_pAIMapObjectRegistry && g_pAIMapObjectRegistry->IsDropBreakableBroken(spawnNode)) m_bSpawnFalling = true;

    if (!model) return;
    // ApplySpawnRows overwrites m_bBoss with the value of the type row; it doesn't clear the other
    // two.
    if (model->bReportKill) m_bReportKill = m_bBoss = m_bSkillLock = true;
    // An empty text in the row keeps what the monster already has, as with the down animation in
    // ApplySpawnRows.
    if (!model->strDeathEffect.empty()) m_strDeathEffect = model->strDeathEffect;
    if (!model->strDeathSound.empty()) m_strDeathSound = model->strDeathSound;

    const auto type = FindAIObjectTypeRow(m_pCreateInfo ? m_pCreateInfo->nObjectTypeId : m_AIData.nTypeId);
    if (!type) return;
    ApplySpawnRows(*model, *type);
    m_nFlySegmentTime = type->nFlyTime;
    m_bRemoveCorpseAtOnce = type->fCorpseTime <= 0;
    SetSkillPhase(1, true);
    // The lift starts from the position set above, so m_vRespawnPos stays at the lower place. The
    // qualified call uses the base class version even if a derived class overrides it.
    if (IsOneOf(m_nAIKind, 98, 114))
        g_pServer->SetPosition(m_hObject, CCharacter::GetPosition() + LTVector{0, kGiantRise, 0});
    ReadMoveLimits(*this);

    // Both kinds of flight become one move, told apart by the flag. This must be set before
    // PrepareSpawnMove, which branches on it.
    m_eSpecialMove = spawnMove == kFlyNodesWithAction ? kFlyNodes : spawnMove;
    if (spawnMove == kFlyNodesWithAction) m_bFlyEndAction = true;
    m_nLinkedAIIndex = m_pCreateInfo ? m_pCreateInfo->nLinkedAIIndex : -1;
    if (m_nLinkedAIIndex != -1) m_eTargetingType = kFollowsLink;
    PrepareSpawnMove(*this, spawnNode);
    SetSpawned(true);

    if (m_bBossHP || type->bHitCap) StartHitCap(type->nHitCapTime);
    ClearSlowEffects();
    m_bRuleActive = true;
    m_bRemovedFromMap = false;
    m_bSendMakeRot = false;
    SetHoldsGroupPause(false);
    m_pController->Reset();
    if (m_bBlastTest && m_pOwnerManager) m_pOwnerManager->AddToSphereResults(m_nAIIndex);
    m_eKillCause = 0;
}

void AIServerObject::BeginLife() {
    // The maximum is read from m_AIData again, so a change made to it in the previous life doesn't
    // carry over.
    m_nHealth = m_nMaxHealth = m_AIData.nMaxHealth;
    m_bAlive = true;
    m_hLastAttacker = {};
    m_nKillsSinceDown = 0;
}

void AIServerObject::ApplySpawnRows(const AIModelRow& model, const AIObjectTypeRow& type) {
    m_bDeathNoticeFlag = type.bDeathNotice;
    m_bBoss = type.bBoss;
    m_bBossAnim = type.bBossAnim;
    m_bSpawnFlagPending = m_bModeFlagA = type.bModeA;
    m_bModeFlagB = type.bModeB;
    m_bKillAllOnDeath = type.bKillAllOnDeath;
    m_bStayAirborne = model.bStayAirborne;
    // The test is on the fraction, the timer on whole seconds: 0.5 passes but starts a timer of 0
    // seconds. A row with 0 or less leaves the timer alone.
    if (type.fLifeTime > 0) StartNewTimer(*this, m_pLifeTimer, TruncateToInt32(type.fLifeTime));
    m_eKillReward = type.nKillReward;
    m_fKillRewardValue = type.fKillRewardValue;
    m_fDiveDepthB = type.fDiveDepthB;
    m_fDiveDepthA = type.fDiveDepthA;

    FollowPatrol(*this);
    if (m_AIData.nSpawnGuardTime > 0) StartNewTimer(*this, m_pSpawnGuardTimer, m_AIData.nSpawnGuardTime);
    m_bReturnHome = false;
    m_bHomeFlag = false;
    ApplyKnockValues(*this, type);
    m_Body.bKillQueued = false;

    m_abAuraReady.fill(true);
    m_afAuraCooldown.fill(0);
    m_fAuraLastTime = 0;
    m_bKnockDead = false;
    m_listSpecialWeapons.clear();
    m_bCubePoisonActive = false;
    m_bDeathDestruct = type.bDeathDestruct;
    if (!type.strDownAnim.empty()) m_strDownAnim = type.strDownAnim;
    m_vHomePoint = {};
}

void AIServerObject::StartHitCap(int seconds) {
    // This also keeps the division below from dividing by zero.
    if (seconds < 1) return;
    m_nDeathGuardTime = seconds;
    // The health of the moment is spread over the duration in whole numbers: 1000 health over 8
    // seconds gives 125. SpawnAt calls this after BeginLife has filled the health.
    m_nDotMaxHit = m_nDotMaxHitNext = m_nHealth / seconds;
    // This timer is a member object, not a pointer. Passing its address means StartNewTimer finds
    // it present and creates no controller.
    TimeController* timer = &m_DeathGuardTimer;
    StartNewTimer(*this, timer, seconds);
    m_bDeathGuard = true;
}

// The short spawn, at a place given by the caller. It reads no table rows and prepares no spawn
// move; spawnNode is only recorded, so even numbers 201 to 299 leave m_bMobile alone. A null
// position or rotation falls back to the default of Place.
void AIServerObject::Spawn(std::uint16_t weaponId, int spawnNode, const LTVector* position,
                           const LTRotation* rotation) {
    BeginLife();
    TakeWeapon(*this, weaponId);
    Place place;
    if (position) place.position = *position;
    if (rotation) place.rotation = *rotation;
    m_nSpawnNodeId = spawnNode;
    SetVelocityToward(place.position, 0);
    place.position = FindGroundPoint(place.position, false);
    m_vRespawnPos = place.position;
    PutAt(*this, place);
    EnterLevel(*this);
    m_pController->Reset();
}

// True means that a route was drawn, not that start was written: start stays untouched when it is
// null, the route is empty or its first point isn't found.
bool AIServerObject::PickPatrolRoute(LTVector* start) {
    if (m_eMoveAnim != kPatrol || !m_bPatrolLoop || !m_pOwnerManager) return false;
    const std::vector<std::vector<int>>& routes = m_pOwnerManager->m_vecPatrolRoutes;
    if (routes.empty()) return false;
    // Both bounds of the draw are inclusive, hence the size less one. The check for empty routes
    // above keeps the upper bound from being -1.
    m_vecPatrolPoints = routes[static_cast<std::size_t>(GetRandomInt(0, static_cast<int>(routes.size()) - 1))];
    m_nPatrolIndex = 0;
    if (m_vecPatrolPoints.empty() || !start || !g_pAIRespawnPointManager) return true;
    if (const AIRespawnPointData* const point = g_pAIRespawnPointManager->FindRespawnPoint(m_vecPatrolPoints.front()))
        *start = point->m_vPosition;
    return true;
}
