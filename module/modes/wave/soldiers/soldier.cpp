// A soldier's life, from frame to frame.
#include "modes/wave/soldiers/soldier.h"

#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/states/controller.h"
#include "modes/wave/soldiers/soldier_states.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/shell_state.h"

#include <utility>

// Takes a wave soldier from creation, through reset and spawning, to its regular updates.
// InitialUpdate builds the controller and then calls Reset, which leaves the object blank and not
// alive; SpawnAt gives it health and a place and sets m_bAlive, without which Update returns at
// once. Update brings the timers up to the clock, lets the state controller decide, then moves the
// soldier and reports its position to the clients. Animations and object messages go through
// CCharacter, with small additions for the states and the attack areas.
REGISTER_CLASS(AIServerObject_Wave);

namespace {

constexpr std::uint32_t kSoldierUserFlags = 0xF0000000;
constexpr float kUpdateInterval = 0.1f;  // seconds
constexpr float kBodyRadius = 300, kHalfExtent = 20;
constexpr float kUsualSpeed = 400;
constexpr std::size_t kVolumeNameLength = 259;

/// Hardly anything at first, then faster and faster. The speed itself takes no more than 1.
float GetRampFactor(float progress) {
    constexpr float kSlow = 0.25f, kFirstHalf = 0.5f, kFast = 0.7f;
    // The factor jumps just after one half but not at 0.7: progress 0.5 gives 0.25, 0.6 gives 0.6,
    // 0.7 gives 0.7, 0.85 gives 1 and 1 gives 1.3.
    if (progress <= kFirstHalf) return kSlow;
    return progress < kFast ? progress : 2 * progress - kFast;
}

/// Of the first soldier of this server.
void LogFlagsOnce(HOBJECT soldier) {
    static bool isLogged = false;
    if (std::exchange(isLogged, true)) return;
    PrintLog(PrintLevel::Debug, "AIOBject Flags = %x \n", g_pCommon->Flags(soldier, FlagWord::User));
}

}  // namespace

void ForEachWaveSoldier(const std::function<void(AIServerObject_Wave&)>& call) {
    if (!g_pAIServerObjectManager) return;
    // The cast gives null for an index without an object as well as for other kinds of AI objects,
    // so both are passed over.
    for (const int index : g_pAIServerObjectManager->GetAIIndices())
        if (auto* const soldier = dynamic_cast<AIServerObject_Wave*>(g_pAIServerObjectManager->GetAIObject(index)))
            call(*soldier);
}

AIServerObject_Wave::AIServerObject_Wave() { m_eAIObjectType = 1; }
AIServerObject_Wave::~AIServerObject_Wave() = default;

void AIServerObject_Wave::InitialUpdate(void* data, float value, bool /*aiObject*/) {
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindMonster, kKindMonster);
    g_pCommon->SetFlags(m_hObject, FlagWord::User, kSoldierUserFlags, kSoldierUserFlags);
    CCharacter::InitialUpdate(data, value, true);
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    // As long as it is inactive, CheckAttackWallShot counts it as blocked, so other soldiers get
    // no line of fire to it.
    g_pServer->SetActive(m_hObject, false);

    m_pController = std::make_unique<AIObjectController>(this);
    m_pController->Init();
    // Comes after the controller is made, because Reset also puts that back to no state. The
    // fields set below are ones that Reset leaves alone, so they need their first values here.
    Reset();
    m_fScale = 1;
    m_nAnimSet = false;
    m_bWeaponObject = true;
    m_bUseFarRange = false;
    m_bMoveLocked = false;
    m_nSpawnTime = g_pServer->Milliseconds();
    m_fBodyRadius = kBodyRadius;
    g_pPhysics->SetDims(m_hObject, {kHalfExtent, kHalfExtent, kHalfExtent});
}

void AIServerObject_Wave::ReleaseParts() {
    m_pController.reset();
    m_Timers = {};
}

void AIServerObject_Wave::Reset() {
    m_nAIIndex = -1;
    m_bAlive = false;
    if (m_pController) m_pController->ResetToNone();
    m_nAITableIndex = 0;
    m_eBehaviorState = kAIStateNone;
    m_Timers = {};
    m_nThinkInterval = 1000;

    ReleaseAttackPoint();
    ClearSquad();
    m_SubTarget.Clear();
    m_Target.Clear();

    ClearPath();
    m_nNavSlot = 0;
    m_vPathEnd = m_vMoveDir = {};
    m_bPathRequested = m_bStuckCheck = false;
    m_vStuckCheckPos = {};
    m_fMoveSpeed = kUsualSpeed;
    GetScriptFloat("MoveSpeed", m_fBaseMoveSpeedRate);
    m_fMoveSpeedRate = m_fBaseMoveSpeedRate;
    m_bStartRamp = true;
    m_bRampActive = false;
    m_fRampFactor = 0.5f;
    m_bSlowed = false;
    m_fSlowFactor = 1;
    m_nSlowAccum = 0;
    m_TimedSpeed.Reset();

    m_bCanAttack = m_bMoveAndFire = false;
    m_nRangeMode = m_nRangeValue = 0;
    m_fChaseRange = m_fAttackRange = 300;
    m_fStateRange = 1000;
    m_bInChaseRange = m_bInAttackRange = false;
    m_bLineClear = false;
    m_nShots = 0;
    m_nFireIntervalMin = 2000;
    m_nFireIntervalMax = 3000;

    m_vSentPosition = m_vSentVelocity = {};
    m_nSentAction = kWaveActionNormal;
}

void AIServerObject_Wave::SpawnAt(int spawnNumber) {
    // Full health is read from m_AIData, so the soldier's record and his team's growth have to be
    // applied before this call.
    m_nHealth = m_AIData.nMaxHealth;
    m_bPositionDue = false;
    m_bAlive = true;
    m_hLastAttacker = {};
    m_nKillsSinceDown = 0;
    m_nSpawnTime = g_pServer->Milliseconds();
    m_strMidAttackVolume.clear();
    m_strExceptVolume.clear();
    m_bInSmoke = false;

    LTVector position;
    LTRotation rotation;
    if (const WaveRespawnInfo* const point =
            g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindWaveRespawnInfo(spawnNumber) : nullptr) {
        position = point->m_vPosition;
        rotation = point->m_rRotation;
    }
    m_vVelocity = {};
    g_pServer->SetPosition(m_hObject, SnapToGround(position));
    g_pServer->SetRotation(m_hObject, rotation);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->InsertIntoGrid(this);
    m_bMoveLocked = false;
}

void AIServerObject_Wave::Timers::Update(std::uint32_t now) {
    // Pointers, so that the members themselves move on and not copies of them. A timer added to
    // the struct has to be listed here too, or this leaves it without the clock.
    for (TimeController* const timer : {&path, &fire, &think, &stuck, &slow, &ramp, &selfKill}) timer->Update(now);
}

void AIServerObject_Wave::Update() {
    if (!m_bAlive) return;
    m_Timers.Update(g_pServer->Milliseconds());
    ClearTargetIfInvalid();
    const bool isPaused = g_pSShell->m_bEventHold;
    // The state takes a step only when its think timer has run out, while the movement below goes
    // on with each update. An event hold stops both, but the timers, the slowdown and the ramp
    // keep running.
    if (m_Timers.think.m_bDone) {
        CCharacter::Update();
        if (m_pController && !isPaused) m_pController->Update();
    }
    // What it does can kill it, or end the match.
    if (!m_bAlive) return;

    if (m_bSlowed && m_Timers.slow.m_bDone) {
        m_bSlowed = false;
        m_fSlowFactor = 1;
        m_nSlowAccum = 0;
    }
    if (m_bRampActive) {
        m_bRampActive = !m_Timers.ramp.m_bDone;
        m_fRampFactor = m_bRampActive ? GetRampFactor(m_Timers.ramp.m_fValue) : 1;
    }
    if (!isPaused) UpdateMovement();
    // Movement may kill it too, since looking for a path out of a closed polygon can. A dead
    // soldier sends no position and asks for no next update.
    if (!m_bAlive) return;
    if (isPaused)
        SendStoppedPosition();
    else
        SendMovingPosition();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    LogFlagsOnce(m_hObject);
    m_TimedSpeed.Update();
}

bool AIServerObject_Wave::PlayAnimation(int animation, std::uint8_t tracker, bool looping, float rate) {
    const bool isPlayed = CCharacter::PlayAnimation(animation, tracker, looping, rate);
    auto* const state = m_pController ? dynamic_cast<WaveDefaultMove*>(m_pController->GetCurrentState()) : nullptr;
    // An animation of -1 has no length to ask the model for, so the timer gets 0. Only
    // WaveDefaultMove and states derived from it are told.
    if (state) state->SetAnimationTimer(animation == -1 ? 0 : g_pModel->AnimationLength(m_hObject, animation));
    return isPlayed;
}

std::uint32_t AIServerObject_Wave::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    switch (body.ReadBits(32)) {
        case kObjectMessageAttackAreaEntered:
            body.ReadString(kVolumeNameLength);  // the volume itself: every character keeps that
            // The strings lie one after the other, so the first has to be read to get to this one.
            m_strExceptVolume = body.ReadString(kVolumeNameLength);
            break;
        case kObjectMessageAttackAreaLeft: m_strExceptVolume.clear(); break;
        default: break;
    }
    return CCharacter::ObjectMessageFn(sender, message);
}
