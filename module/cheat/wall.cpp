// Shots through walls. In some game types the host follows the line of a shot now and then; in others a shot is marked,
// and the other clients say whether it went through a wall.

#include "character/character_mgr.h"
#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/texture_bute.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"

namespace {

// Judges now and then whether a player's shot could have got through the walls in its way.
// InitPlayer picks host or client check by game type and draws an interval, AddTime lets time run,
// and OnReceiveShotPacket acts once the interval is over. The host check traces the line at once
// with CheckShotLine. The client check only arms the player there; RecordShotPosition turns that
// into one marked broadcast with the exact muzzle position, and OnVerificationAck gathers the
// clients' answers. All of this state lives in the player's m_WallHackInfo.
enum Offence { kSeenByOthers = 0, kSolidWalls = 1 };

constexpr float kStep = 5;        // behind a wall the line goes on so far from where it was hit
constexpr float kEdgeWidth = 20;  // an edge that is thinner lets bullets through
constexpr int kMostPassed = 4;    // walls that let bullets through; then the rest of the line is believed
constexpr int kMostSolid = 10;

const CWallHackOption& Option() { return GetCheckOption<CWallHackOption>(); }

// The mode flags and the offence count survive. The interval becomes 0, so until a new one is
// drawn the next shot is due at once.
void Clear(wallHackInfo_t& info) {
    info.m_fElapsed = 0;
    info.m_fInterval = 0;
    info.m_bArmed = false;
    info.m_bShotMarked = false;
    info.m_Answers.reset();
}

std::optional<CastHit> CastToWall(const LTVector& from, const LTVector& to, std::uint32_t extraFlag = 0) {
    return g_pServer->CastSegment(from, to, kCastObjects | kCastIgnoreNonSolid | extraFlag,
                                  [](HOBJECT object) { return IsNotModelFilter(object); });
}

// Doubt favours the shooter: an object outside the world or a surface without a texture record
// doesn't stop bullets.
bool StopsBullets(const CastHit& wall, const LTVector& from, const LTVector& to) {
    if (!g_pPhysics->IsWorldObject(wall.object)) return false;
    const TextureBute* const texture = GetTextureBute(static_cast<int>(wall.surface));
    if (!texture || texture->PerfectWallShotEnabled || texture->WallShotEnabled) return false;
    if (!texture->EdgeShotEnabled) return true;
    // A second cast finds the far side. Hits 12 apart on the same object and surface make a thin
    // edge that lets the bullet through; at 20 apart the wall stops it.
    const auto farSide = CastToWall(from, to, kCastFarSide);
    const bool isThin = farSide && farSide->surface == wall.surface && farSide->object == wall.object &&
                        VectorDistance(farSide->point, wall.point) < kEdgeWidth;
    return !isThin;
}

/// Whether a bullet can fly there. `pullBack` steps before the end don't count: who is hit may stand against a wall.
bool CheckShotLine(LTVector from, LTVector to, int mostSolid, float pullBack) {
    // With pullBack 4 the last 20 units don't count, so a line of up to 20 has nothing left to
    // check.
    if (VectorDistance(from, to) <= kStep * pullBack) return true;
    const LTVector step = Normalized(to - from) * kStep;
    if (pullBack > 0) to -= step * pullBack;
    // Each turn raises one of the two counters, so the loop ends. With mostSolid 2, two solid
    // walls are forgiven and the third makes the line impossible; a fourth passable wall ends the
    // search with true.
    for (int passed = 0, solid = 0; passed < kMostPassed;) {
        const auto wall = CastToWall(from, to);
        if (!wall) return true;
        if (!StopsBullets(*wall, from, to))
            ++passed;
        else if (++solid > std::min(mostSolid, kMostSolid))
            return false;
        // Starting again at the hit point itself could find the same wall once more.
        from = wall->point + step;
    }
    return true;
}

bool IsJudged(const CPlayerObj* player, std::uint16_t weaponId) {
    if (!IsCheckActiveFor(Option(), player) || !g_pCharacterMgr || player->m_bSuperMode) return false;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    return weapon && IsOneOf(weapon->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary) && weapon->ShotsPerAmmo <= 1;
}

}  // namespace

void HackWallHack::InitPlayer(CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player)) return;
    wallHackInfo_t& info = player->m_WallHackInfo;
    Clear(info);
    // A game type may stand in both lists; the host check then wins, as the later methods look at
    // m_bHostCheck first.
    info.m_bClientCheck = Lists(Option().m_ClientCheckMatchType, GetGameType());
    info.m_bHostCheck = Lists(Option().m_HostCheckMatchType, GetGameType());
    info.m_fInterval = DrawInterval(Option());
}

void HackWallHack::AddTime(CPlayerObj* player, float seconds) {
    if (IsCheckActiveFor(Option(), player)) player->m_WallHackInfo.m_fElapsed += seconds;
}

void HackWallHack::SendHackParameters(CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player)) return;
    const wallHackInfo_t& info = player->m_WallHackInfo;
    if (!info.m_bHostCheck && info.m_bClientCheck)
        SendHackParameter(*player, kParameterWall, {static_cast<float>(Option().m_nMaxSolidWallCount)});
}

bool HackWallHack::OnReceiveShotPacket(CPlayerObj* player, std::uint16_t weaponId, const LTVector& muzzle,
                                       const LTVector& hitPoint) {
    if (!IsJudged(player, weaponId)) return true;
    const CWallHackOption& option = Option();
    wallHackInfo_t& info = player->m_WallHackInfo;
    if (info.m_fElapsed < info.m_fInterval) return true;

    if (!info.m_bHostCheck) {
        // Too few characters leave the elapsed time standing, so the first judged shot after
        // enough have joined arms the check.
        if (!info.m_bClientCheck || g_pCharacterMgr->GetCharacterCount() < option.m_nMinUserCount) return true;
        Clear(info);
        info.m_fInterval = DrawInterval(Option());
        info.m_bArmed = true;
        return true;
    }
    info.m_fElapsed = 0;
    info.m_fInterval = DrawInterval(Option());
    if (CheckShotLine(muzzle, hitPoint, option.m_nMaxSolidWallCount, option.m_fDistValue)) return true;
    PrintLogMsg(kLogShotThroughWall, player->tCharacterIndex);
    PrintLog(PrintLevel::Information, "[18_1] tWeaponType : %d, shotPos.x: %f, y: %f, z: %f ", weaponId, muzzle.x,
             muzzle.y, muzzle.z);
    PrintPoint("[18_1] hitPos.x: %f, y: %f, z: %f ", hitPoint);
    ReportOptionHack(option, player, kSolidWalls, info.m_nOffences);
    return false;
}

void HackWallHack::RecordShotPosition(CPlayerObj* player, GAMEPROTO_SC_FIRE& broadcast, const LTVector& muzzle) {
    if (!IsCheckActiveFor(Option(), player)) return;
    wallHackInfo_t& info = player->m_WallHackInfo;
    broadcast.m_bExactPoints = !info.m_bHostCheck && info.m_bClientCheck && info.m_bArmed;
    if (!broadcast.m_bExactPoints) return;
    info.m_bArmed = false;
    info.m_bShotMarked = true;
    broadcast.m_vPosition = muzzle;
}

void HackWallHack::OnVerificationAck(CPlayerObj* responder, std::uint8_t shooter) {
    CPlayerObj* const suspect = GetPlayerInSlot(shooter);
    if (!IsCheckActiveFor(Option(), responder) || !suspect) return;
    wallHackInfo_t& info = suspect->m_WallHackInfo;
    if (info.m_bHostCheck || !info.m_bClientCheck || !info.m_bShotMarked) return;
    // One bit for each slot: a client that answers twice counts once.
    info.m_Answers.set(responder->tCharacterIndex);
    // Integer division: among 7 characters 3 answers are enough.
    if (static_cast<int>(info.m_Answers.count()) < g_pCharacterMgr->GetCharacterCount() / 2) return;
    // Clearing first drops the mark, so late answers stop at the test above; m_nOffences is kept
    // for the report.
    Clear(info);
    ReportOptionHack(Option(), suspect, kSeenByOthers, info.m_nOffences);
}
