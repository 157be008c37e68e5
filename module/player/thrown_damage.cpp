// Clients fly what their players throw, and report whom it hits. They also report damage that they have worked out for
// somebody, to be compared with the server's.

#include "ai/server_object.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "modes/wave/soldiers/soldier.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/cheat.h"
#include "protocol/throwing.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kHitDistance = 500;      // between the hit and the middle of who is hit
constexpr float kThrowDistance = 10000;  // between thrower and target

// A reported value may be up to 3 below the expected one. With 40 expected, 37 passes because 37 +
// 3 isn't less than 40, and 36 is a deviation.
constexpr int kCalculationTolerance = 3;
constexpr int kMaxInvalidDamage = 3;

// Claims of zero or less are refused, as is anything outside a running round. In a room with
// kRoomNoExplosives, only claims of kDamageShot or kDamageMelee get through.
bool CanHurt(const GAMEPROTO_CS_THROWING_DAMAGE& request) {
    if (request.m_nDamage <= 0 || !IsDamageOn() || !g_pRoundMgr->IsRoundInProgressForRule()) return false;
    return GetRoomInfo()->nWeaponMode != kRoomNoExplosives || IsOneOf(request.m_nDamageType, kDamageShot, kDamageMelee);
}

// The client's number stands up to the weapon's limit for the hit part; above that the rounded
// limit replaces it. With a limit of 87.5, a claim of 87 stays 87 and a claim of 120 becomes 88.
float LimitDamage(const WeaponBute& weapon, const GAMEPROTO_CS_THROWING_DAMAGE& request) {
    const double limit = GetDamageLimit(weapon, request.m_nHitPart);
    return static_cast<float>(request.m_nDamage > limit ? std::round(limit) : request.m_nDamage);
}

// Both distances start from the target's position on the server, not from the one the client
// claims. If the server has no position for the target, the hit is refused before target is read.
bool IsPlaceRight(CPlayerObj& thrower, const GAMEPROTO_CS_THROWING_DAMAGE& request) {
    LTVector target;
    return g_pServer->GetPosition(request.m_hTarget, target) &&
           VectorDistance(target, request.m_vHitPoint) <= kHitDistance &&
           VectorDistance(target, thrower.GetPosition()) <= kThrowDistance;
}

void HitMonster(CPlayerObj& thrower, HOBJECT target, DamageStruct& hit) {
    AIServerObjectBase* const monster = FindMonster(target);
    if (!monster || IsWaveSoldierOfTeam(*monster, GetTeamRecordOfCharacter(&thrower))) return;
    HurtMonster(thrower, *monster, hit);
    GAMEPROTO_SC_HPINFO_AI notice;
    // The health has to be read after HurtMonster, so that the thrower is told what is left.
    notice.m_Targets.push_back({target, monster->m_nHealth});
    thrower.TellMonsterHealth(thrower, notice);
}

void DealThrownDamage(CPlayerObj& thrower, const GAMEPROTO_CS_THROWING_DAMAGE& request) {
    // These checks come first, so a request that fails one of them never reaches TakeThrownHit.
    if (!GetWeaponBute(request.m_nWeaponId) || !CanHurt(request) || !IsPlaceRight(thrower, request)) return;
    // The hit counts only if TakeThrownHit finds a throw for this weapon, creation time and
    // target. The record it returns sets the damage limit below.
    const WeaponBute* const thrown =
        TakeThrownHit(thrower, request.m_nWeaponId, request.m_nCreateTime, request.m_hTarget);
    if (!thrown) {
        PrintLog(PrintLevel::Information, "[MSG_CS_THROWING_DAMAGE] dwHostCreateTime:%ld, Count:%d",
                 request.m_nCreateTime, CountLaunches(thrower));
        return;
    }

    DamageStruct hit{.m_fDamageAmount = LimitDamage(*thrown, request),
                     .m_tWeaponType = request.m_nWeaponId,
                     .m_eDamageType = GetClaimedDamageType(request.m_nDamageType),
                     .m_bNoDamageNotice = true};
    RuleHook_OnPlayerShot(&thrower, hit, request.m_hTarget, request.m_vHitPoint, {}, 0, 0);
    // Scaling follows the limit and the rule hook, so the scaled amount isn't limited again.
    hit.m_fDamageAmount = ScaleOwnDamage(thrower, hit.m_fDamageAmount);

    if (request.m_bTargetIsAI && g_pAIServerObjectManager) {
        HitMonster(thrower, request.m_hTarget, hit);
    } else if (const HitVictim victim(request.m_hTarget); victim) {
        hit.Send(thrower.m_hObject, request.m_hTarget);
        // Set only after Send, so the hit goes out without it and only Book sees it. It is the
        // number the client claimed, before limit and scaling.
        hit.m_nHitNode = request.m_nDamage;  // what the thrower's statistics show in place of the node
        victim.Book(thrower, hit);
    }
}

/// The first value that is too low, if any. Nothing is expected of a player who wasn't asked, and nobody is asked for
/// values at present (MSG_SC_DAMAGE_CALCULATION_REQUEST).
struct Deviation {
    int expected = 0;
    int reported = 0;
};
// Only values that are too low count; higher ones pass. Rows and values beyond the shorter of the
// two lists aren't compared, which keeps the indexes valid for both.
std::optional<Deviation> FindDeviation(const DamageValues& expected, const DamageValues& reported) {
    for (std::size_t i = 0; i < std::min(expected.size(), reported.size()); ++i) {
        for (std::size_t k = 0; k < std::min(expected[i].size(), reported[i].size()); ++k)
            if (reported[i][k] + kCalculationTolerance < expected[i][k])
                return Deviation{expected[i][k], reported[i][k]};
    }
    return {};
}

}  // namespace

void CPlayerObj::OnThrowingDamage(const GAMEPROTO_CS_THROWING_DAMAGE& request) {
    if (request.m_nAttacker == tCharacterIndex) {  // nobody reports the hits of others
        DealThrownDamage(*this, request);
        // The buff goes even when DealThrownDamage has refused the hit.
        RemoveBuffById(request.m_nWeaponId);
    }
    SendSpectatorShotInfo();
}

void CPlayerObj::OnDamageCalculationResult(const GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT& request) {
    auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(request.m_nPlayer));
    if (!player) return;
    const char* const name = player->GetName().c_str();
    if (const auto deviation = FindDeviation(player->m_DamageValues, request.m_Entries)) {
        ++player->m_nInvalidDamage;
        WriteDamageValidCheckLog(
            FormatString("[Invalid Damage][%s][%d/%d]", name, deviation->expected, deviation->reported));
    }
    // The count goes up by one per deviating report, whatever the number of wrong values in it,
    // and nothing here lowers it. Three are tolerated; the fourth gets past this line.
    if (player->m_nInvalidDamage <= kMaxInvalidDamage) return;
    player->OnHackDetected(kSendsNonsense, 7, m_nMessage);
    WriteDamageValidCheckLog(FormatString("[Kicked By Invalid Damage Excess][%s]", name));
}
