// Damage that clients report by themselves, and what a shot says about its hits.

#include "ai/manager/object_manager.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "cheat/most_damage.h"
#include "cheat/options.h"
#include "data/model_bute.h"
#include "data/weapon_bute.h"
#include "modes/aimode/defence_codes.h"
#include "modes/arcade/weapon_master.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/cards/tech_card_hooks.h"
#include "modes/wave/strikes/air_support.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/fire.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

// Measures what a client claims about its own damage against weapon, model and room data. The
// checks that take a player start from IsJudged, so they let a claim through when the option is
// not active for that player or the map is passed. The meaning of the result differs: the hit box,
// damage packet and thrown type checks return true for an acceptable claim, while the totals,
// weapon damage and source checks return true for a bad one. Counters and flags live in the
// player's m_DamageHackInfo, which InitPlayer must have filled beforehand. The two clamps report
// nobody; they log and cut the damage to the configured maximum.
enum Offence {
    kDamageMessage = 3,
    kSourceTooFar = 5,
    kWeaponDamage = 6,  // this one and the next are only logged
    kMonsterDamage = 7,
    kThrownType = 8,
    kHumanSourceTooFar = 9,
    kHitSums = 10,
    kHitBox = 11,
};

// Multiplies the boxes of the head only: with a room scale of 1, a marked head is measured at 5
// and the rest of the body stays at 1.
constexpr float kMarkedHead = 5;

const CDamageHackOption& Option() { return GetCheckOption<CDamageHackOption>(); }

// The option test must stay first, because the flag behind it is read through the pointer.
bool IsJudged(const CPlayerObj* player) {
    return IsCheckActiveFor(Option(), player) && !player->m_DamageHackInfo.m_bPassMap;
}

// Every offence hands over the same m_nOffences of the player, so they are not kept apart by
// offence number.
bool Report(CPlayerObj& player, Offence offence, bool force = false) {
    return ReportOptionHack(Option(), &player, offence, player.m_DamageHackInfo.m_nOffences, force);
}

/// In a bonus round and beside a boss.
bool IsAnyDistanceRight(HOBJECT victim) {
    // Outside the AI game types distance always counts. The victim is tested for null only; the
    // boss search does not use the handle, so a boss that is found lifts the limit for whichever
    // victim was passed.
    if (!IsAIGameType(GetGameType())) return false;
    const bool isBonusRound = g_pRoundMgr && g_pRoundMgr->m_pBonusLevel && g_pRoundMgr->m_pBonusLevel->m_bActive;
    return isBonusRound || (victim && g_pAIServerObjectManager && g_pAIServerObjectManager->FindBossAIObject());
}

/// Size of the boxes that the client hits; none when nothing is known of the target.
std::optional<float> GetHitBoxScale(HOBJECT target, const ModelNodeBute& node) {
    const bool isMonster = IsWaveGameType(GetGameType()) && g_pAIServerObjectManager &&
                           g_pAIServerObjectManager->GetAIObjectByHandle(target);
    if (isMonster) return RuleHook_GetRacingFactor61();  // size of characters
    const float scale = RuleHook_GetRacingFactor63();    // scale of distances
    const CCharacter* const character = FindCharacterById(target);
    // A target that is no character still gets a scale and is compared. A dead character or a
    // computer player gives none, and CheckHitBox then accepts the hit.
    if (!character) return scale;
    if (!character->IsAlive() || character->IsComputerPlayer()) return {};
    const bool isHead = IsOneOf(node.ModelNodeType, 1, 2);
    return isHead && HasBigHeadMark(character) ? scale * kMarkedHead : scale;
}

/// What a damage message may report at most; none when nothing is known of it. Warheads fly on when their card is gone.
std::optional<float> GetMaxReportedDamage(CPlayerObj& player, std::uint16_t weaponId, int damageType) {
    if (IsOneOf(damageType, kDamageMortar, kDamageTechCard)) {
        // Outside the wave game types a bound of 0 becomes a limit of 1 in CheckDamagePacket, so a
        // claim of 2 or more is refused.
        if (!IsWaveGameType(GetGameType())) return 0.0f;
        if (damageType == kDamageTechCard)
            return std::max(TechCardHook_GetShotDamage(&player), GetLaunchedDamage(player, weaponId));
        return GetMostMortarDamage();
    }
    // An unknown weapon gives no bound, which CheckDamagePacket logs and accepts; a bound of 0
    // would refuse it instead.
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    return weapon ? std::optional(GetWeaponDamageForRoom(weapon)) : std::nullopt;
}

bool IsThrown(const WeaponBute* weapon, std::uint8_t weaponClass) {
    return weapon && weapon->WeaponClass == weaponClass;
}

}  // namespace

// Rebuilds the checksum of the box that was hit and compares it with the client's. True accepts
// the hit, also when too little is known to compare.
bool HackDamageHack::CheckHitBox(CPlayerObj* player, std::uint16_t nodeChecksum, std::uint16_t nodeIndex,
                                 HOBJECT target) {
    const int gameType = GetGameType();
    if (!IsJudged(player) || !Option().m_bHitNodeDimsCheck || IsAIGameType(gameType) || gameType == kGameTypeBigHead)
        return true;
    const TechCard* const card = IsWaveGameType(gameType) ? FindTechCard(player->m_hObject) : nullptr;
    const ModelNodeBute* const node = GetModelBute(nodeIndex);
    // While a tech card is activating, or when the shooter is dead or driven by AI, no comparison
    // is made.
    if ((card && card->m_bActivating) || !player->m_bAlive || player->m_bAIObject || !node) return true;

    const auto scale = GetHitBoxScale(target, *node);
    if (!scale) return true;
    // The raw bytes of three floats are hashed in the order x, y, z. The checksum matches only if
    // both sides get the same bits, so the type, the order and the single multiplication per axis
    // are part of the agreement with the client. A side of 10 on a marked head at scale 1 is
    // hashed as 50.
    const std::array<float, 3> dimension{node->Dimension.x * *scale, node->Dimension.y * *scale,
                                         node->Dimension.z * *scale};
    const std::uint16_t checksum = UpdateCrc16(0, std::as_bytes(std::span(dimension)));
    if (checksum == nodeChecksum) return true;
    PrintLog(PrintLevel::Information,
             "[22_11] HitBox Check error: ClientNodeCheckSum: %d, HostNodeCheckSum: %d, uHitNodeIndex: %d, fScale: %f ",
             nodeChecksum, checksum, nodeIndex, *scale);
    Report(*player, kHitBox, true);
    return false;
}

// Adds up the hits of a shot and compares them with the two sums sent along. A tolerance of -1
// switches this off, and a message with both sums at zero is skipped; a single zero sum is still
// compared.
bool HackDamageHack::CheckDamageTotals(CPlayerObj* player, const GAMEPROTO_CS_CLIENTFIRE& fire) {
    const int tolerated = Option().m_nDamageHitNodetypeCheckCount;
    if (!IsJudged(player) || tolerated == -1 || (fire.m_nDamageSum == 0 && fire.m_nNodeSum == 0)) return false;
    // The sums are 64 bits wide so that many hits cannot wrap round to a matching value.
    std::uint64_t damage = 0, nodes = 0;
    for (const ClientBullet& bullet : fire.m_Bullets) {
        for (const ClientHit& hit : bullet.m_Hits) {
            damage += hit.m_nDamage;
            nodes += hit.m_nHitNode;
        }
    }
    if (damage == fire.m_nDamageSum && nodes == fire.m_nNodeSum) return false;
    int& mismatches = player->m_DamageHackInfo.m_nTotalsMismatch;
    // With a tolerance of 3, three mismatches are counted and let through and the fourth is
    // reported, as is each one after it. A matching message does not lower the count; Reset does.
    if (mismatches < tolerated) {
        ++mismatches;
        return false;
    }
    if (damage != fire.m_nDamageSum) PrintLog(PrintLevel::Information, "[22_10] DamageAmount error");
    if (nodes != fire.m_nNodeSum) PrintLog(PrintLevel::Information, "[22_10] HitNodeType error");
    Report(*player, kHitSums, true);
    return true;
}

// Only logs, without calling Report; the true result leaves the consequence to the caller.
bool HackDamageHack::CheckWeaponDamage(CPlayerObj* player, const WeaponBute& weapon, std::uint16_t damage,
                                       bool knifeAttack) {
    if (!IsJudged(player)) return false;
    const float usual = knifeAttack ? GetMostBlowDamage(weapon) : GetWeaponDamageForRoom(&weapon);
    // With a usual damage of 100 and a variation of 0.25, 125 passes and 126 does not.
    if (damage <= usual * (1 + weapon.DamageVariantionFactor)) return false;
    PrintLog(PrintLevel::Information, "!hack 22_%d CharacterIndex:%d WID:%d Damage:%d", kWeaponDamage,
             player->tCharacterIndex, weapon.WeaponId, damage);
    return true;
}

// Works only where InitPlayer has set the host check for the game type. False refuses the damage.
bool HackDamageHack::CheckDamagePacket(CPlayerObj* player, std::uint16_t weaponId, std::uint16_t damage,
                                       int damageType) {
    if (!IsJudged(player) || !player->m_DamageHackInfo.m_bHostCheck || damage == 0) return true;
    const auto bound = GetMaxReportedDamage(*player, weaponId, damageType);
    if (!bound) {
        PrintLog(PrintLevel::Information, "CharacterIndex : %d, WeaponIndex : %d, Damage : %d, DamageType : %d",
                 player->tCharacterIndex, weaponId, damage, damageType);
        return true;
    }
    // One point of slack is added before the fraction is cut: a bound of 99.5 gives a limit of
    // 100, a bound of 100 gives 101.
    const std::int32_t limit = TruncateToInt32(static_cast<double>(*bound) + 1);
    if (damage <= limit) return true;
    PrintLogMsg(kLogReportedDamageTooHigh, player->tCharacterIndex, weaponId, limit, damage, player->m_Boost.m_bActive);
    Report(*player, kDamageMessage);
    return false;
}

// Compares the claimed source of the damage with the victim's position on the server. A source
// left at the default vector counts as not given and is not judged.
bool HackDamageHack::CheckDamageSource(CPlayerObj* attacker, const LTVector& claimed, HOBJECT victim,
                                       std::uint16_t weaponId, int kind) {
    const CDamageHackOption& option = Option();
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    LTVector position;
    if (!IsJudged(attacker) || option.m_fMaxDist < 0 || !weapon || claimed == LTVector{} ||
        IsAnyDistanceRight(victim) || !g_pServer->GetPosition(victim, position))
        return false;
    const bool isHuman = kind == 1;
    // Kinds 0 and 1 are judged, each with its own counter and maximum; -1 switches off kind 1
    // alone.
    if ((kind != 0 && !isHuman) || (isHuman && option.m_nMaxHUMANCount == -1)) return false;
    // The racing factor scales distances.

    const float reach = GetWeaponDamageValue(weapon, GetGameType(), WeaponValue::Range) * RuleHook_GetRacingFactor63() +
                        option.m_fMaxDist;
    // This is a squared distance, hence the squared reach. The allowance is added after scaling:
    // range 1000, factor 2 and allowance 300 give a reach of 2300. The isfinite test matters
    // because an infinite distance would pass if the squared reach overflowed as well.
    const float distance = VectorDistanceSqr(claimed, position);
    if (std::isfinite(distance) && distance <= reach * reach) return false;

    damageHackInfo_t& info = attacker->m_DamageHackInfo;
    const Offence offence = isHuman ? kHumanSourceTooFar : kSourceTooFar;
    // The counter rises before it is compared, so with a maximum of 3 the third claim is reported
    // and so is each later one. InitPlayer clears these counters, Reset does not.
    if (++(isHuman ? info.m_nOverRangeHuman : info.m_nOverRange) >=
        (isHuman ? option.m_nMaxHUMANCount : option.m_nMaxCount))
        Report(*attacker, offence, true);
    // Written for each claim out of reach, reported or not; the fDist in the log is the squared
    // distance.
    PrintLog(PrintLevel::Information, "[22_%d]fDist : %f, WeaponIndex : %d", offence, distance, weaponId);
    return true;
}

bool HackDamageHack::CheckThrowGrenadeType(CPlayerObj* player, std::uint16_t weaponInHand, std::uint16_t thrown,
                                           int slot) {
    if (!IsJudged(player)) return true;
    // A weapon other than the one in hand becomes null here, fails both class tests below and is
    // reported, even when it is a defence item.
    const WeaponBute* const weapon = weaponInHand == thrown ? GetWeaponBute(thrown) : nullptr;
    const bool isThrowable = IsThrown(weapon, kWeaponClassGrenade) || IsThrown(weapon, kWeaponClassLauncher);
    const bool isDefenceItem = IsOneOf(GetGameType(), kGameTypeAI2, kGameTypeAI3) && IsSpecialItem(thrown);
    const bool isThrownFrom =
        isDefenceItem ||  // it lies in the slot of any weapon
        IsOneOf(slot, kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3, kTargetSlotThrowableC4);
    if (isThrowable && isThrownFrom) return true;
    Report(*player, kThrownType);
    PrintLog(PrintLevel::Information,
             "HackDamageHack::CheckThrowGrenadeType [ tCurWeaponType : %d, tWeaponTypeFromClient : %d, "
             "tCurWeaponSlotIndex : %d ]",
             weaponInHand, thrown, slot);
    return false;
}

// Returns the damage to use. A null attacker, an inactive option or a maximum of -1 leaves it
// unchanged.
float HackDamageHack::ClampAIDamage(CCharacter* attacker, std::uint16_t weaponId, float damage, bool useVVIPRate) {
    const CDamageHackOption& option = Option();
    if (!attacker || !option.IsActive() || option.m_nMaximumDamage == -1) return damage;
    if (GetSpecialItemKind(weaponId) == kDefenceAutoClaymore) return damage;
    const float rate = useVVIPRate ? attacker->m_fVVIPCriticalRate : 1;
    // A maximum of 1000 with a rate of 1.5 gives 1500: 1499 stays as it is, 2000 becomes 1500.
    // Because the test below asks for less than the limit, NaN ends at the limit too.
    const double limit = static_cast<double>(option.m_nMaximumDamage) * rate;
    if (damage < limit) return damage;
    if (const UserInfo* const user = GetUserInfoSlot(attacker->tCharacterIndex))
        PrintLog(PrintLevel::Information, "!hack 22_%d USN:%u WID:%d Damage:%d, VVIPCriticalRate:%.2f", kMonsterDamage,
                 static_cast<std::uint32_t>(user->nUserNumber), weaponId, TruncateToInt32(damage), rate);
    else
        PrintLog(PrintLevel::Information, "!hack 22_%d CharacterIndex:%d WID:%d Damage:%d, VVIPCriticalRate:%.2f",
                 kMonsterDamage, attacker->tCharacterIndex, weaponId, TruncateToInt32(damage), rate);
    return static_cast<float>(TruncateToInt32(limit));
}

// Uses the same maximum as ClampAIDamage but without a rate, since no attacker is passed. The 4 in
// the log text has no entry in Offence.
float HackDamageHack::ClampBombStrikeDamage(std::uint16_t weaponId, float damage) {
    const CDamageHackOption& option = Option();
    const auto limit = static_cast<float>(option.m_nMaximumDamage);
    if (!option.IsActive() || option.m_nMaximumDamage == -1 || damage < limit) return damage;
    PrintLog(PrintLevel::Information, "!hack 22_4 MSG_CS_DAMAGE_AI_BOMBSTRIKE WID:%d Damage:%d", weaponId,
             TruncateToInt32(damage));
    return limit;
}
