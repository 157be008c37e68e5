// Monsters that follow a line to its end, and the two bosses that move up and down.

#include "ai/animation_names.h"
#include "ai/chains/chain_steps.h"
#include "ai/chains/chains.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/senders.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "protocol/skills.h"
#include "rules/ai_levels.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/senders.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

// A walker counts as arrived once it is this near to the end point, so it needn't stand exactly on
// it.
constexpr float kEndDistance = 250;
constexpr float kFallenHeight = -8000;
constexpr double kProgressAtEnd = 1000000;

constexpr std::uint32_t kGrinderWarning = 1000;  // ms
constexpr float kGrinderReach = 100;

constexpr std::uint32_t kDiveTime = 1500;        // ms
constexpr int kDiveEnds = 4, kDeepDiveEnds = 2;  // for the clients

/// A line without an end is done at once.
float GetDistanceToEnd(AIServerObject& walker) {
    const AIMapPointInfo* const end =
        g_pAIMapPointManager ? g_pAIMapPointManager->Find(walker.m_nDestinationKey) : nullptr;
    return end ? VectorDistance(walker.GetPosition(), end->m_vPosition) : 0;
}

/// A boss goes through alive. All others die there, and wait until they can.
bool CanGoThrough(const AIServerObject& walker) { return walker.m_bBossHP || walker.CanBeKilled(kDamageLineEnd); }

// The flag goes up first, because both checks for the end of the line refuse a walker that has it.
// The chain is split before the walker is slain, so that it leaves its chain while it still lives.
void Electrocute(AIServerObject& walker) {
    walker.m_bElectrocuted = true;
    SendClientFXSimple("ai_zuma_electrocution_01", walker.m_hObject, nullptr, nullptr, kClientFXPlaced);
    SendPlaySound("PropertyMob_Death", walker.m_hObject);
    if (walker.m_pOwnerManager) walker.m_pOwnerManager->SplitChain(&walker);
    Slay(walker, kDamageLineEnd);
}

struct GrinderTuning {
    const char* time;
    const char* rotation;
};
constexpr std::array<GrinderTuning, 3> kGrinderTunings{{
    {"JumaGrinderMoveTimePhase1", "JumaGrinderRotationPhase1"},
    {"JumaGrinderMoveTimePhase2", "JumaGrinderRotationPhase2"},
    {"JumaGrinderMoveTimePhase3", "JumaGrinderRotationPhase3"},
}};

void GetJumaGrinderPhaseTuning(int phase, std::uint32_t& moveTime, float& rotation) {
    // Only 0 and 1 pick their own row. Any other phase takes the last one: 2, but also 5 or -1,
    // reads the names that end in Phase3.
    const GrinderTuning& tuning = kGrinderTunings[phase == 0 || phase == 1 ? static_cast<std::size_t>(phase) : 2];
    GetScriptInt(tuning.time, moveTime);
    GetScriptFloat(tuning.rotation, rotation);
}

// Only the height is compared, so whoever is level with the grinder dies, however far to the side.
// With the grinder at 500, heights above 400 and below 600 are hit. Bosses and the grinder itself
// are left out.
void CrushAIObjectsAtHeight(AIServerObjectManager& manager, AIServerObject& grinder) {
    const float height = grinder.GetPosition().y;
    for (const int index : manager.GetAIIndices()) {
        auto* const other = AsMonster(manager.GetAIObject(index));
        if (!other || other == &grinder || other->m_bBossHP) continue;
        if (std::abs(height - other->GetPosition().y) < kGrinderReach) LetDie(*other, kDamageCrushed);
    }
}

/// Shows where it will come down. False while that is all.
bool HasWarned(AIServerObject& grinder, const AIRespawnPointData& start, std::uint32_t now) {
    // The first call only shows the effect and notes the time. Calls in the next 1000 ms answer
    // false, later ones true. The difference is unsigned, so it stays right when the millisecond
    // clock wraps around.
    if (grinder.m_nGrinderWarnTime != 0) return now - grinder.m_nGrinderWarnTime > kGrinderWarning;
    SendClientFXSimple("ai_zuma_grinder_skill_01", {}, &start.m_vPosition, &start.m_rRotation, kClientFXPlaced);
    grinder.m_nGrinderWarnTime = std::max<std::uint32_t>(now, 1);  // 0: not yet
    return false;
}

}  // namespace

// --- The end of a line

bool AIServerObject::CheckZumaFinish() {
    // For walkers that go alone; those in a chain end in CheckZumaElectrocution. One that can't go
    // through yet is refused here and asked again with the next call.
    if (m_eBehaviorState != kAIStateOneWay || !m_bAlive || m_bElectrocuted || !CanGoThrough(*this)) return false;
    // Depth alone isn't enough: the walker must have finished its path, too. One that has fallen
    // may be far from the end point, so the distance isn't asked for it.
    const bool hasFallen = m_bPathFinished && GetPosition().y < kFallenHeight;
    if (!hasFallen && GetDistanceToEnd(*this) > kEndDistance) return false;
    const float damage = m_fEndDamage;  // its death may end the round
    Electrocute(*this);
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
        if (const CCharacter* const player = g_pCharacterMgr->GetCharacter(slot))
            DamageStruct{.m_fDamageAmount = damage, .m_eDamageType = kDamageFromWalker}.Send({}, player->m_hObject);
    return true;
}

bool AIServerObject::CheckZumaElectrocution(bool force) {
    // A walker with no progress on its line hasn't started yet, and can't arrive even when forced.
    if (m_eBehaviorState != kAIStateOneWayInChain || !m_bAlive || m_bElectrocuted || m_dLineProgress <= 0 ||
        !m_pOwnerManager)
        return false;
    AIChainGroups& chains = *m_pOwnerManager->m_pChains;
    if (chains.m_bSpecialSpawned || !CanGoThrough(*this)) return false;
    // `force` replaces only the test of the place. All the conditions above hold for a forced end,
    // too.
    if (!m_bPathFinished && !force && GetDistanceToEnd(*this) > kEndDistance) return false;

    if (!chains.m_bGroupPause) {
        chains.m_fGroupPauseTimer = 0;
        // In the boss's level the first to arrive starts the pause and holds it, and those after
        // it skip this block. Elsewhere the flag stays false, so each arrival comes through here.
        chains.m_bGroupPause = GetRoomInfo()->nAILevel == kBossLevel;  // nobody would end it elsewhere
        SetHoldsGroupPause(true);
        SetMoveSpeedRate(0);
    }
    ShowAIObject(m_hObject, false);
    g_pServer->SetNextUpdate(m_hObject, 0);
    m_dLineProgress = kProgressAtEnd;
    m_bRemovedFromMap = true;
    // The clients hear that it disappears before its position becomes invalid.
    SendToClient(
        Pack(MSG_SC_AIOBJECT_DISAPPEAR,
             GAMEPROTO_SC_AI_DISAPPEAR{
                 .m_hObject = m_hObject, .m_vPosition = kInvalidVector, .m_nAIIndex = m_nAIIndex, .m_bShown = false}),
        {});
    g_pServer->SetPosition(m_hObject, kInvalidVector);
    // A boss is only taken off the map. It isn't slain and doesn't get the electrocuted flag;
    // everyone else dies here.
    if (!m_bBossHP) Electrocute(*this);
    return true;
}

// --- The grinder

void AIServerObject::UpdateGrinderDescent() {
    // Each update goes as far as it can: first the warning, then a single setup, then the fall.
    // The place always follows from the time since the start, so late or uneven updates don't
    // change how long the fall takes.
    if (!m_bAlive || !m_pOwnerManager) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    if (!m_bGrinderStarted) {
        const AIRespawnPointData* const start =
            g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(m_nSpawnNodeId) : nullptr;
        if (!start || !HasWarned(*this, *start, now)) return;
        // Read once per descent. If the head changes its phase during the fall, this grinder keeps
        // its time and rotation.
        GetJumaGrinderPhaseTuning(m_pOwnerManager->GetGroupHeadPhase(), m_nGrinderMoveTime, m_fGrinderRotation);
        m_bGrinderStarted = true;
        m_nGrinderStartTime = now;
        m_vGrinderStart = start->m_vPosition;
    }
    const std::uint32_t elapsed = now - m_nGrinderStartTime;
    // With a move time of 4000 ms, 1000 ms give 0.25. From the full time on it stays 1, which also
    // keeps a move time of 0 away from the division.
    const float progress =
        elapsed < m_nGrinderMoveTime ? static_cast<float>(elapsed) / static_cast<float>(m_nGrinderMoveTime) : 1;
    SendToClient(Pack(MSG_SC_INIT_MOVE_INV_Y,
                      GAMEPROTO_SC_INIT_MOVE_INV_Y{.m_hObject = m_hObject,
                                                   .m_vStart = m_vGrinderStart,
                                                   .m_vEnd = m_vKindTarget,
                                                   .m_nMoveTime = static_cast<std::int32_t>(m_nGrinderMoveTime),
                                                   .m_fRotation = m_fGrinderRotation,
                                                   .m_fProgress = progress}),
                 {});
    // From height 1000 to 200, a progress of 0.25 gives 800.
    const LTVector place = m_vGrinderStart + (m_vKindTarget - m_vGrinderStart) * progress;
    g_pServer->SetPosition(m_hObject, place);

    AIServerObjectManager& manager = *m_pOwnerManager;
    // The end is found by height, not by time. A target level with the start or above it ends the
    // descent on its first step.
    if (place.y <= m_vKindTarget.y) {
        Slay(*this, kDamageLineEnd);
        manager.m_pChains->CallHeadBack();
    }
    // This runs on the last step, too, so that those at the bottom are crushed although the
    // grinder has just died.
    CrushAIObjectsAtHeight(manager, *this);
}

// --- The diver

void AIServerObject::UpdateZumaBossDive() {
    LTVector place = GetPosition();
    if (m_eSkillPhase == kLineRises) {
        place.y += GetMoveSpeed();
        g_pServer->SetPosition(m_hObject, place);
        // The new height is set before it is compared, so the boss stops at the first step above
        // the target height and may stand a little higher than it.
        if (place.y <= m_vKindTarget.y) return;
        SendToClient(Pack(MSG_SC_STOPMOVE, GAMEPROTO_SC_STOPMOVE{{}, m_nAIIndex, true}), {});
        StopMoving();
        BroadcastAnimation(kAnimIdle, {});
        return;
    }
    if (!IsOneOf(m_eSkillPhase, kLineDives, kLineDivesDeep)) return;

    const bool isDeep = m_eSkillPhase == kLineDivesDeep;
    const std::uint32_t now = g_pServer->Milliseconds();
    // 0 means that no dive runs. It is set back at the end, or the next dive would count its time
    // from this one.
    if (m_nDiveStartTime == 0) m_nDiveStartTime = now;
    m_bDiving = true;
    const std::uint32_t elapsed = now - m_nDiveStartTime;
    const float depth = isDeep ? m_fDiveDepthB : m_fDiveDepthA;
    const float floor = m_vKindFloor.y, start = m_fDiveStartHeight;
    // The drop is taken from the present height and grows with the time, so the boss falls faster
    // and faster. With a depth of 300, updates at 150 and 300 ms take off 30 and then 60, which is
    // 90 below the start.
    place.y -= static_cast<float>(elapsed) / static_cast<float>(kDiveTime) * depth;
    // The dive goes on only while all four hold: above the floor, within its depth, within its
    // time, and with a floor that isn't higher than the start.
    if (place.y >= floor && start - place.y <= depth && elapsed <= kDiveTime && floor <= start) {
        g_pServer->SetPosition(m_hObject, place);
        return;
    }
    // The last step is put right here, whichever limit ended the dive. From 1000 with a depth of
    // 300, a place of 690 becomes 700 when the floor is at 500. With the floor at 800 it becomes
    // 800. A floor above the start sends the boss back to its start height.
    if (floor > start)
        place.y = start;
    else
        place.y = place.y < floor ? floor : std::max(floor, start - depth);
    // From the next call on, the first branch above lifts it again.
    SetSkillPhase(kLineRises, true);
    m_bDiving = false;
    m_nDiveStartTime = 0;
    const std::uint8_t kind = isDeep ? kDeepDiveEnds : kDiveEnds;
    SendToClient(Pack(MSG_SC_ZUMA_BOSS_DODIVE, GAMEPROTO_SC_ZUMABOSS_DODIVE{.m_nKind = kind}), {});
    g_pServer->SetPosition(m_hObject, place);
}

// --- A boss that comes back

void AIServerObject::ReviveHealth(int health, int maxHealth) {
    PrintLog(PrintLevel::Information, "[BOSSARENA] Big Bear Revive!!! - HP = %d, MaxHP = %d", health, maxHealth);
    // Both values are taken as they come; neither is limited by the other.
    m_nHealth = health;
    m_nMaxHealth = maxHealth;
    SendChangeAIHP(health, maxHealth);
}
