// The roles that breakables have in matches against monsters.
#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/senders.h"
#include "modes/wave/round_reset_lists.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/boss.h"
#include "rules/round_mgr.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/breakable.h"

#include <utility>

namespace {

// About 17,300 units from the origin, since each axis counts, and so well beyond kLevelReach.
// ExplodeBomb relies on this to tell a parked bomb from one in the level.
constexpr LTVector kParkingPlace{-10000, -10000, -10000};
constexpr LTVector kNoDeathPlace{-800000, -800000, -800000};
constexpr float kLevelReach = 10000;  // who is further away is parked
constexpr std::uint32_t kFallFlags = kFlagTouch | kFlagBoxPhysics | kFlagGravity | 0x200000;

}  // namespace

// The first match wins: an object with m_bNoDeath goes to the reset list only, even if it also has
// an index. Only the last branch can park the object, so drop and boss objects stay where the
// level has them.
void Breakable::EnterAIRole() {
    if (m_bNoDeath)
        CRoundResetLists::GetInstance().AddResetBreakable(m_hObject);
    else if (m_nDropIndex != -1)
        g_pAIMapObjectRegistry->AddDropBreakable(this);
    else if (m_nBossIndex != -1)
        g_pAIMapObjectRegistry->AddBossBreakable(this);
    else {
        if (m_nBombIndex != -1) g_pAIMapObjectRegistry->AddBombBreakable(m_nBombIndex, this);
        ParkForRole();
    }
}

/// Bombs and the troopers' objects aren't there at first.
void Breakable::ParkForRole() {
    if (m_nBombIndex == -1 && m_nTrooperIndex == -1) return;
    Park();
    // Arming alone brings nothing back in a match at level 0 or above: m_nLevel starts at -1, and
    // UpdateBombRespawn waits until SetBombRespawn has given it the match's level.
    m_BombRespawn.m_bArmed = true;
}

// State, damage and solidity stay as they are. A caller that needs the old position must read it
// first.
void Breakable::Park() {
    g_pServer->SetPosition(m_hObject, kParkingPlace);
    m_bActive = false;
}

// --- Drop objects

/// One that is damaged enough takes all others with it, or waits for the next hit.
void Breakable::TryBreakDrops() {
    if (!m_bArmed || !g_pRoundMgr || !g_pRoundMgr->m_bDropGoal) return;
    g_pAIMapObjectRegistry->AdvanceDropBreakables();
    g_pRoundMgr->m_bDropBroken = true;
}

// The position is read before Park overwrites it, so that clients see the break where the object
// stood. Starting from state 0, the first two calls give 1 and 2; the third gives 3 and opens the
// way through the navigation mesh.
void Breakable::BreakDrop() {
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    ++m_nState;
    Park();
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->StartGroupEvent(m_nDropIndex);
    TellEventsOfEnd();
    SendStateAt(position, {});
    if (m_nState >= kDestroyed) g_pNavMeshManager->OpenPolygonGroup(m_nPolygonGroup, 0);
}

// --- Bosses

void Breakable::DestroyByBoss(bool flag) {
    // Park clears m_bActive at the end, so a second call sends nothing.
    if (!m_bActive) return;
    GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_ACK notice{.m_nIndex = static_cast<std::uint16_t>(m_nBossIndex),
                                                   .m_bFlag = flag};
    g_pServer->GetPosition(m_hObject, notice.m_vPosition);
    SendPlaySound(m_Stages[0].m_sSound, m_hObject);
    SendToClient(Pack(MSG_SC_JUMA_BOSSDESTROYOBJECT_ACK, notice), {});
    Park();
}

// --- Bombs

void Breakable::BreakBomb() {
    ExplodeBomb(false);
    // The blast uses the home position because ExplodeBomb has already parked the object, and its
    // current position would be the parking place.
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->ApplyWeaponBlastToAIObjects(m_vHomePosition);
}

void Breakable::ExplodeBomb(bool onlyPastLevel) {
    // With nAILevel at 5, only bombs set for level 4 go off; those for 3 or 5 are left alone.
    if (onlyPastLevel && m_BombRespawn.m_nLevel != GetRoomInfo()->nAILevel - 1) return;
    LTVector position;
    LTRotation rotation;
    g_pServer->GetPosition(m_hObject, position);
    g_pServer->GetRotation(m_hObject, rotation);
    // A bomb that is parked already gets no sound or effect, but is still parked and made
    // transparent below.
    if (VectorLength(position) < kLevelReach) {
        SendPlaySound("C4Explode", m_hObject);
        SendClientFXSimple("c4-explode", {}, &position, &rotation, kClientFXPlaced);
    }
    Park();
    g_pServer->SetColor(m_hObject, 1, 1, 1, 0);
}

void Breakable::SetBombRespawn(float minimum, float maximum, int level) {
    m_BombRespawn.m_fMinimum = minimum;
    m_BombRespawn.m_fMaximum = maximum;
    // m_fElapsed isn't cleared, so time already waited counts towards the new delay.
    m_BombRespawn.m_fDelay = GetRandomFloat(minimum, maximum);
    m_BombRespawn.m_nLevel = level;
}

void Breakable::UpdateBombRespawn() {
    BombRespawn& respawn = m_BombRespawn;
    // Time adds up only while the bomb is away and the match is at its level. A negative delay
    // means that it doesn't come back.
    if (m_bActive || !respawn.m_bArmed || respawn.m_nLevel != GetRoomInfo()->nAILevel || respawn.m_fDelay < 0) return;
    respawn.m_fElapsed += g_pServer->FrameTime(g_pRoundMgr->m_hObject);  // who calls it
    if (respawn.m_fElapsed <= respawn.m_fDelay) return;
    respawn.m_fElapsed = 0;
    // The timer stays armed, and this is the delay for the next time that the bomb is parked.
    respawn.m_fDelay = GetRandomFloat(respawn.m_fMinimum, respawn.m_fMaximum);
    m_bActive = true;
    m_nState = kWhole;
    m_nStageDamage = m_nTotalDamage = 0;
    SetSolid(true);
    SetVisible(true);
    // The bomb blocks its way again, so the mesh has to be closed along with making it solid.
    g_pNavMeshManager->ClosePolygonGroup(m_nPolygonGroup, 0);
    g_pServer->SetPosition(m_hObject, m_vHomePosition);
}

// --- Falling objects

void Breakable::StartFall() {
    // Only the first call starts the fall; OnTouch clears the flag when a fitting monster is hit.
    if (std::exchange(m_bFalling, true)) return;
    // kFlagSolid is in the mask but not among the flags to set, so it is cleared while the falling
    // flags are switched on.
    g_pCommon->SetFlags(m_hObject, FlagWord::Main, kFallFlags, kFallFlags | kFlagSolid);
    PlayClientFX("zforce_ai_zuma_explosion_01", m_hObject, m_hObject, nullptr, nullptr, nullptr,
                 kClientFXPlaced | 0x101);
}

/// A boss that something falls on.
void Breakable::OnTouch(HOBJECT object) {
    if (!g_pAIServerObjectManager) return;
    auto* const monster = AsMonster(g_pAIServerObjectManager->GetAIObjectByHandle(object));
    // Touching anything but a monster with m_bReportKill leaves the fall going.
    if (!monster || !monster->m_bReportKill) return;
    monster->OnZumaDiveRequest(kLineDives);

    LTVector position;
    const LTRotation upright;
    g_pServer->GetPosition(m_hObject, position);
    SendPlaySound(monster->m_strDeathSound, m_hObject);
    SendClientFXSimple(monster->m_strDeathEffect, {}, &position, &upright, kClientFXPlaced);
    m_bFalling = false;
    g_pCommon->SetFlags(m_hObject, FlagWord::Main, 0, kFlagTouch | kFlagGravity | kFlagVisible);
}

// --- Called by modes

void Breakable::DestroyNoDeath() {
    g_pServer->SetPosition(m_hObject, kNoDeathPlace);
    Vanish();
}

// Goes straight to the last state, without the stages between. It isn't parked, and no way is
// opened here in the navigation mesh.
void Breakable::SetDestroyed() {
    m_bActive = false;
    m_nState = kDestroyed;
    SetSolid(false);
    SendState();
}

void Breakable::ResetForMission() {
    // Also disarms the timer and puts its level back to -1, so an old delay can't bring the bomb
    // back later.
    m_BombRespawn = {};
    m_bArmed = false;
    m_bActive = true;
    m_nState = kWhole;
    m_nStageDamage = m_nTotalDamage = 0;
    SetSolid(true);
    SendState();
}
