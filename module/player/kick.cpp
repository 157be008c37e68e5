// The special kick. The client says whom it has hit.

#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/attack.h"
#include "player/player_obj.h"
#include "player/sub_zones.h"
#include "protocol/combat.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

namespace {

// Turns a client's report of a kick into damage and a notice about it. OnSpecialKick is the entry:
// GetKick decides whether a kick is possible now and yields the weapon's data, then position,
// reach and interval are checked, and after that Kick and ShowKick run. Target and damage come
// from the request, so IsInReach and LimitDamage hold them against the server's positions and the
// weapon's data. Kick and ShowKick check none of this again.
constexpr std::uint16_t kNoKick = 65535;  // of `m_nVVIPBuffValue`

constexpr int kKickInterval = 500;  // ms
constexpr std::uint8_t kVariantKick = 3;

bool IsKickingAllowed(const CPlayerObj& kicker) {
    const int type = GetGameType();
    if (kicker.m_nVVIPBuffValue == kNoKick) return false;
    if (!kicker.IsPlayingPerson() && type != kGameTypeCaptainMatch) return false;
    if (IsTransformationGameType(type) || IsAIGameType(type) || type == kGameTypeWeaponMaster) return false;
    if (type == kGameTypeGhostInjection && kicker.m_bFuryGhost) return false;
    return !IsThrowingAxeRoom();
}

bool IsReloadingAnother(const CPlayerObj& player, std::uint16_t weaponId) {
    const CWeapon* const weapon = player.m_pWeapon;
    // A value other than -1 in either reload field counts as reloading. The weapon named by the
    // request doesn't block itself.
    return weapon && weapon->m_nWeaponId != weaponId && (weapon->m_nReloadClip != -1 || weapon->m_nReloadReserve != -1);
}

/// Null when nothing may happen at all.
const WeaponBute* GetKick(const CPlayerObj& kicker, const GAMEPROTO_CS_SPECIAL_KICK& request) {
    if (!IsKickingAllowed(kicker)) return nullptr;
    if (!kicker.GetFightSteps().m_bKicksReloading && IsReloadingAnother(kicker, request.m_nWeaponId)) return nullptr;
    if (g_pSShell->m_bEventHold || !g_pRoundMgr || g_pRoundMgr->m_bTeamChange || g_pRoundMgr->m_bHostExitReqSent)
        return nullptr;
    const WeaponBute* const weapon = GetWeaponBute(request.m_nWeaponId);
    // The client names the weapon, so the class is checked here: reach and damage limit must not
    // come from a gun's data.
    return weapon && weapon->WeaponClass == kWeaponClassSpecialKick ? weapon : nullptr;
}

/// In front of the kicker, and near enough.
bool IsInReach(const LTVector& kicker, const GAMEPROTO_CS_SPECIAL_KICK& request, const WeaponBute& weapon) {
    LTVector target;
    g_pServer->GetPosition(request.m_hTarget, target);
    const float facing = DotProduct3(Normalized(target - kicker), GetRotationForward(request.m_rRotation));
    // A facing of 0 is exactly sideways, so the whole front half counts. Squares save the root:
    // with a Range of 200, a target 120 and 160 away on two axes gives 14400 + 25600 = 40000 and
    // is just in reach.
    return facing >= 0 && VectorDistanceSqr(target, kicker) <= weapon.Range * weapon.Range;
}

std::uint16_t LimitDamage(const WeaponBute& weapon, const GAMEPROTO_CS_SPECIAL_KICK& request) {
    // An unknown node makes the part unknown too.
    const bool isKnown = request.m_nHitNode < weapon.DamageRatioPerNode.size();
    // If the table has 20 nodes and the request says 25, then 25 is passed as the part too. With a
    // limit of 80, a reported 100 becomes 80, and a reported 60 stays.
    const double limit = GetDamageLimit(weapon, isKnown ? request.m_nHitPart : request.m_nHitNode);
    return limit < request.m_nDamage ? TruncateToUInt16(limit) : request.m_nDamage;
}

void Kick(CPlayerObj& kicker, const GAMEPROTO_CS_SPECIAL_KICK& request, std::uint16_t damage) {
    const DamageStruct hit{
        .m_vSourcePos = request.m_vPosition,
        .m_fDamageAmount = kicker.m_bRoundFactorActive ? damage * kicker.m_fRoundFactor : damage,
        .m_tWeaponType = request.m_nWeaponId,
        .m_eDamageType = kDamageKick,
        .m_nHitNode = request.m_nHitNode,
        .m_nAttackKind = kKickAttack,
        .m_nAttackVariant = kVariantKick,
    };
    const HitVictim victim(request.m_hTarget);
    hit.Send(kicker.m_hObject, request.m_hTarget, GetGameType() == kGameTypeWave && FindMonster(request.m_hTarget));
    UpdatePlayerSubZoneState(&kicker);
    victim.Book(kicker, hit);
}

void ShowKick(const CPlayerObj& kicker, const GAMEPROTO_CS_SPECIAL_KICK& request) {
    GAMEPROTO_SC_SPECIAL_KICK notice{.m_nPlayer = kicker.tCharacterIndex,
                                     .m_nWeaponId = request.m_nWeaponId,
                                     .m_vDirectionA = request.m_vDirectionA,
                                     .m_vPositionB = request.m_vPositionB,
                                     .m_vPositionC = request.m_vPositionC,
                                     .m_nValueD = request.m_nValueD,
                                     .m_nValueE = request.m_nValueE,
                                     .m_hKicker = kicker.m_hObject,
                                     .m_hTarget = request.m_hTarget,
                                     .m_nHitNode = request.m_nHitNode};
    SendToClient(Pack(MSG_SC_SPECIAL_KICK, notice), {});
    if (!g_pServer->IsConnectedSpectatingServer() || !kicker.GetFightSteps().m_bForSpectators) return;
    const EulerAngles view = NormalizeEulerAngles({request.m_fViewAngles[1], request.m_fViewAngles[0], 0});
    // The spectating server gets angles in the field that held a direction for the clients, so
    // this must follow the first send.
    notice.m_vDirectionA = {view.pitch, view.yaw, view.roll};
    g_pServer->SendToSpectatingServer(Pack(MSG_SC_SPECIAL_KICK, notice));
}

}  // namespace

void CPlayerObj::OnSpecialKick(const GAMEPROTO_CS_SPECIAL_KICK& request) {
    const WeaponBute* const weapon = GetKick(*this, request);
    if (!weapon) return;

    // Counted before the checks below, so a kick that they refuse still counts as an attack of the
    // bag.
    CountBagAttack(*this);
    if (m_bAlive) {
        LTVector position;
        g_pServer->GetPosition(m_hObject, position);
        // Too far from the server's position, the kick does nothing, but the gauge and the
        // spectator info still follow. The two returns inside skip both.
        if (VectorDistanceSqr(request.m_vPosition, position) < kMuzzleDistanceSqr) {
            if (request.m_hTarget && !IsInReach(position, request, *weapon)) return;
            // Asked after the reach check, so that a kick out of reach is never put to the
            // interval check.
            if (!m_AttackSpeedHackInfo.m_Kicks.Take(g_pServer->Milliseconds(), kKickInterval, kSlowLine)) return;
            Kick(*this, request, request.m_hTarget ? LimitDamage(*weapon, request) : request.m_nDamage);
            ShowKick(*this, request);
        }
        AddGhostGaugeForShot();
    }
    SendSpectatorShotInfo();
}
