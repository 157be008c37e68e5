// Now and then a shot is worked out again: by the host, or by other players' clients.

#include "character/character_mgr.h"
#include "character/damage.h"
#include "cheat/check_tools.h"
#include "cheat/most_damage.h"
#include "cheat/options.h"
#include "data/model_bute.h"
#include "data/weapon_bute.h"
#include "player/player_obj.h"
#include "protocol/cheat.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <cmath>
#include <numeric>

namespace {

// Recalculates a shot when the time gathered by AddTime has reached the player's interval; shots
// in between pass. InitPlayer must run first, since it sets the flags that choose the way. With
// the host check, JudgeShot works out an upper bound from weapon, body part and distance and may
// refuse the hit. With the client check, the shot is accepted and sent to other players, whose
// answers arrive in OnVerificationAck. Both ways share m_DamageHackInfo, and the bounds also serve
// the checks on reported damage.
enum Offence { kSeenByOthers = 0, kGunDamage = 1, kKnifeDamage = 2 };

// Used when no node matches, and also the last index of the 30 ratios a weapon holds; GetNodeRatio
// relies on that.
constexpr int kDefaultNode = 29;
constexpr float kNanoBlow = 2;  // a mutant's claws do little by themselves, the rule makes it more
constexpr float kBoostFactor = 10;

/// Each has a damage of its own.
constexpr std::uint8_t kAttackKinds[] = {kFirstBlow, kBigShot, kSelectedBlow, kLinkedBlow};

using HackDamageHack::ShotClaim;

const CDamageHackOption& Option() { return GetCheckOption<CDamageHackOption>(); }

// Negative entries count as 0. The array must not be empty, because the result of max_element is
// dereferenced.
template <std::size_t kCount>
float Largest(const std::array<float, kCount>& values) {
    return std::max(*std::ranges::max_element(values), 0.0f);
}

/// The part of the body that was hit; of several, the one that costs most.
int PickHitNode(const WeaponBute& weapon, int nodeType, std::uint8_t modelType) {
    const auto [first, last] = GetModelNodeRange(modelType);
    float largest = -1;
    int picked = kDefaultNode;
    for (int i = first; i <= last; ++i) {
        const ModelNodeBute* const node = GetModelBute(i);
        // Model type 0 takes its ratios from the weapon, so a node beyond that table is left out;
        // other models carry their own factor.
        const bool hasRatio = modelType != 0 || i < static_cast<int>(weapon.DamageRatioPerNode.size());
        if (!node || node->ModelNodeType != nodeType || !hasRatio) continue;
        const float factor = modelType != 0 ? node->DamageFactor : weapon.DamageRatioPerNode[i];
        // Starting from -1 lets a factor of 0 be picked too, and of equal factors the first wins:
        // 1, 4, 4 picks the second node.
        if (factor <= largest) continue;
        largest = factor;
        picked = i;
    }
    return picked;
}

// The index is limited at the top only, so callers must not pass a negative one.
float GetNodeRatio(const ModelNodeBute& node, const std::array<float, 30>& ratios, int index) {
    return node.ModelType != 0 ? node.DamageFactor : ratios[std::min(index, kDefaultNode)];
}

// Positions 2500 units apart are 25 metres.
float GetMetres(const ShotClaim& shot) { return VectorDistance(shot.m_vMuzzle, shot.m_vHitPoint) * 0.01f; }

float GetMaxGunDamage(const WeaponBute& weapon, const ShotClaim& shot, int index, const ModelNodeBute& node) {
    // The loss per metre comes from the weapon data for the game type. At 0.01 per metre, 25
    // metres leave 0.75 of the damage with a racing factor of 1, and 0.875 with a factor of 2. The
    // falloff stops at 0, so a long shot cannot make the bound negative.
    const float perMetre = GetWeaponDamageValue(&weapon, GetGameType(), WeaponValue::DistanceFactor);
    // The racing factor scales distances.
    const float falloff = std::max(1 - perMetre * GetMetres(shot) / RuleHook_GetRacingFactor63(), 0.0f);
    // Damage 30, ratio 4, falloff 0.75 and variation 0.1 give 30 * 4 * 0.75 * 1.3 = 117. Even
    // without variation a fifth is left as headroom.
    return GetWeaponDamageForRoom(&weapon) * GetNodeRatio(node, weapon.DamageRatioPerNode, index) * falloff *
           (weapon.DamageVariantionFactor + 1.2f);
}

float GetBlowDamage(const WeaponBute& weapon, int attackKind) {
    const float gunKnife = weapon.GunKnifeAmmoDamage;  // below a barrel, whatever the blow
    // An ordered comparison, so it depends on the numeric order of the attack kinds. A kind that
    // none of the tests catches ends at the big shot tables.
    if (attackKind < kBigShot)
        return std::max({gunKnife, Largest(weapon.KnifeNormalAmmoDamage), Largest(weapon.KnifeNormalAmmoDamage2)});
    if (attackKind == kSelectedBlow) return Largest(weapon.SelectKnifeAttackAmmoDamage);
    if (IsOneOf(attackKind, kLinkedBlow, kEnergyReleaseAttack)) return weapon.KnifeLinkAttackAmmoDamage;
    return std::max({gunKnife, Largest(weapon.KnifeBigshotAmmoDamage), Largest(weapon.KnifeBigshotAmmoDamage2)});
}

float GetMaxKnifeDamage(const CCharacter& attacker, const WeaponBute& weapon, const ShotClaim& shot, int index,
                        const ModelNodeBute& node) {
    const bool hasBayonet = (weapon.GunAttributes[kRightClickFlags] & WeaponFlag::Stab) != 0;
    const float ratio = GetNodeRatio(
        node, hasBayonet || weapon.SelectKnifeAttack ? weapon.GunKnifeDamageRatioPerNode : weapon.DamageRatioPerNode,
        index);
    // The attacker need not be a player; for other characters the cast gives null and no boost
    // applies.
    const auto* const player = dynamic_cast<const CPlayerObj*>(&attacker);
    const float boost = player && player->m_Boost.m_bActive ? kBoostFactor : 1;
    if (!Option().m_bUseOldLogic) {
        // Returned without ratio or boost, because JudgeShot recognises this bound by comparing it
        // exactly.
        if (attacker.m_bNano) return kNanoBlow;
        const float variation = hasBayonet ? weapon.DamageVariantionFactor + 1 : 1;
        // Ratio 1.5, blow 100, a bayonet with variation 0.2 and an active boost give 1.5 * 100 *
        // 1.2 * 10 = 1800.
        return ratio * GetBlowDamage(weapon, shot.m_nAttackKind) * variation * boost;
    }
    const float falloff =
        1 - GetMetres(shot) * GetWeaponDamageValue(&weapon, GetGameType(), WeaponValue::DistanceFactor);
    // The old logic ignores the kind of blow that was claimed and takes the larger of these two.
    const float blow = std::max(GetBlowDamage(weapon, kFirstBlow), GetBlowDamage(weapon, kBigShot));
    const float bound = attacker.m_bNano ? kNanoBlow : ratio * blow * falloff * (weapon.DamageVariantionFactor + 1.2f);
    // The variation enters twice for non-mutants: at 0.1 the product of both factors is 1.3 * 1.1
    // = 1.43.
    return bound * (weapon.DamageVariantionFactor + 1) * boost;
}

// Picks the formula by slot first. A negative slot gives 0, so only the option's allowance is
// left; special types 2 and 4 get the plain room damage, without body ratio or falloff.
float GetMaxDamage(const CCharacter& attacker, const WeaponBute& weapon, const ShotClaim& shot, int index,
                   const ModelNodeBute& node) {
    if (weapon.TargetSlot < 0) return 0;
    if (weapon.TargetSlot == kTargetSlotMelee || shot.m_bKnifeAttack)
        return GetMaxKnifeDamage(attacker, weapon, shot, index, node);
    if (IsOneOf(weapon.SpecialWeaponType, 2, 4)) return GetWeaponDamageForRoom(&weapon);
    return GetMaxGunDamage(weapon, shot, index, node);
}

/// False refuses the hit.
bool JudgeShot(CPlayerObj& player, const WeaponBute& weapon, const ShotClaim& shot) {
    const CDamageHackOption& option = Option();
    damageHackInfo_t& info = player.m_DamageHackInfo;
    // Leaves before the timer restarts, so a shot without damage does not use up the check and the
    // next one is still due.
    if (shot.m_nDamage == 0 || weapon.TargetSlot > kTargetSlotMelee) return true;
    info.m_fElapsed = 0;
    info.m_fInterval = DrawInterval(Option());

    const int index = PickHitNode(weapon, shot.m_nHitNode, shot.m_nTargetModel);
    const ModelNodeBute* const node = GetModelBute(index);
    if (!node) return true;
    const float bound = GetMaxDamage(player, weapon, shot, index, *node);
    PrintLog(PrintLevel::Debug, "damage %d, fMaxDamage : %f \n", shot.m_nDamage, bound);
    // The allowance is added before the fraction is cut: bound 117.6 and allowance 5 give 122, so
    // 122 passes and 123 does not. A shot within the bound clears the count, so only judged
    // excesses in a row add up.
    if (shot.m_nDamage <= TruncateToInt32(static_cast<double>(option.m_nAddMaxDamage) + bound)) {
        info.m_nInvalidDamage = 0;
        return true;
    }

    PrintLogMsg(kLogShotDamageTooHigh, player.tCharacterIndex, weapon.WeaponId, bound, shot.m_nDamage,
                player.m_Boost.m_bActive);
    const int offence = weapon.TargetSlot < 0 ? -1 : weapon.TargetSlot == kTargetSlotMelee ? kKnifeDamage : kGunDamage;
    if (IsAIGameType(GetGameType()) && option.m_nInvalidDmgCount > 0) {
        // With a count of 3, the first three excesses are refused without a report and the fourth
        // is reported.
        if (++info.m_nInvalidDamage <= option.m_nInvalidDmgCount) return false;
    } else if (player.m_bNano && bound == kNanoBlow) {
        // A mutant's real damage comes from the rule, so exceeding the bare claw value proves
        // nothing here.
        return true;
    }
    ReportOptionHack(option, &player, offence, info.m_nOffences);
    return false;
}

/// The next human players in turn.
void ChooseCheckers(CPlayerObj& player) {
    damageHackInfo_t& info = player.m_DamageHackInfo;
    info.m_fInterval = DrawInterval(Option());
    // Goes round from the player asked last, stepping over the shooter's own slot, and visits each
    // other slot at most once. With eight slots, own slot 7 and last checker 6, the next is 0.
    // Finding fewer players than wanted is no error.
    for (int tries = 1, slot = info.m_nLastChecker, chosen = 0; tries < kMaxPlayers; ++tries) {
        if (chosen >= Option().m_nSendUserCount) return;
        slot = (slot + 1) % kMaxPlayers;
        if (slot == player.tCharacterIndex) slot = (slot + 1) % kMaxPlayers;
        const CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
        if (!character || !character->IsPlayingPerson()) continue;
        // The bit marks an answer still expected: AskCheckers sends by it and OnVerificationAck
        // clears it.
        info.m_PendingCheckers.set(static_cast<std::size_t>(slot));
        info.m_nLastChecker = static_cast<std::uint8_t>(slot);
        ++chosen;
    }
}

void AskCheckers(const CPlayerObj& player, const damageHackInfo_t& info, const ShotClaim& shot) {
    const MessageWriter request =
        Pack(MSG_SC_DAMAGEHACK_VERIFICATION_REQ,
             GAMEPROTO_SC_DAMAGEHACK_VERIFICATION_REQ{.m_nAttacker = player.tCharacterIndex,
                                                      .m_vStart = shot.m_vMuzzle,
                                                      .m_vHit = shot.m_vHitPoint,
                                                      .m_nWeaponId = shot.m_nWeaponId,
                                                      .m_nDamage = static_cast<std::uint8_t>(shot.m_nDamage),
                                                      .m_nHitKind = shot.m_nHitNode,
                                                      .m_nClientValue = shot.m_nDamageLimit});
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const CPlayerObj* const checker = info.m_PendingCheckers[slot] ? GetPlayerInSlot(slot) : nullptr;
        if (checker && checker->m_hClient) SendToClient(request, checker->m_hClient, Delivery::Unreliable);
    }
}

}  // namespace

// The largest blow of any listed kind before body ratio, variation and boost; CheckWeaponDamage
// adds the variation itself.
float GetMostBlowDamage(const WeaponBute& weapon) {
    float most = 0;
    for (const int kind : kAttackKinds) most = std::max(most, GetBlowDamage(weapon, kind));
    return most;
}

// Tries each node of model type 0 with each attack kind. It starts from the room damage, so the
// result is never below that, and rounds up: 117.2 becomes 118.
float GetMostDamage(const CCharacter& attacker, const WeaponBute& weapon, bool knifeAttack) {
    const auto [first, last] = GetModelNodeRange(0);
    float most = GetWeaponDamageForRoom(&weapon);
    for (int i = first; i <= last; ++i) {
        const ModelNodeBute* const node = GetModelBute(i);
        if (!node) continue;
        for (const std::uint8_t kind : kAttackKinds)
            most = std::max(
                most, GetMaxDamage(attacker, weapon, {.m_bKnifeAttack = knifeAttack, .m_nAttackKind = kind}, i, *node));
    }
    return std::ceil(most);
}

float GetWeaponDamageForRoom(const WeaponBute* weapon) {
    return GetWeaponDamageValue(weapon, GetGameType(), WeaponValue::Damage);
}

void HackDamageHack::InitPlayer(CPlayerObj* player) {
    const CDamageHackOption& option = Option();
    if (!IsCheckActiveFor(option, player)) return;
    Reset(player);
    damageHackInfo_t& info = player->m_DamageHackInfo;
    // Starting at the own slot makes the first round of checkers begin with the slot after it.
    info.m_nLastChecker = player->tCharacterIndex;
    info.m_bClientCheck = Lists(option.m_ClientCheckMatchType, GetGameType());
    info.m_bHostCheck = Lists(option.m_HostCheckMatchType, GetGameType());
    info.m_bPassMap = Lists(option.m_CheckDamageHackPassMapIndex, GetCurrentMapIndex());
    // Cleared here and not in Reset, because Reset also runs during play before each client check
    // and would wipe them.
    info.m_nOverRange = info.m_nOverRangeHuman = 0;
}

void HackDamageHack::AddTime(CPlayerObj* player, float seconds) {
    if (player) player->m_DamageHackInfo.m_fElapsed += seconds;
}

// With both times at 0 the very next shot is due. The player must not be null.
void HackDamageHack::Reset(CPlayerObj* player) {
    damageHackInfo_t& info = player->m_DamageHackInfo;
    info.m_fElapsed = info.m_fInterval = 0;
    info.m_PendingCheckers.reset();
    info.m_nTotalsMismatch = info.m_nInvalidDamage = 0;
}

bool HackDamageHack::OnReceiveShotPacket(CPlayerObj* player, const ShotClaim& shot) {
    if (!IsCheckActiveFor(Option(), player)) return true;
    damageHackInfo_t& info = player->m_DamageHackInfo;
    const WeaponBute* const weapon = GetWeaponBute(shot.m_nWeaponId);
    // With an interval of 10 seconds, a shot at 9.5 passes unchecked and one at 10 is taken.
    if (info.m_bPassMap || !weapon || info.m_fInterval > info.m_fElapsed) return true;
    // The host check wins when both flags are set, and it is the only way this method can return
    // false.
    if (info.m_bHostCheck) return JudgeShot(*player, *weapon, shot);

    if (!info.m_bClientCheck || !IsOneOf(weapon->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary) ||
        g_pCharacterMgr->GetCharacterCount() < Option().m_nMinUserCount)
        return true;
    // Reset must come first: it drops the bits of the previous round, and ChooseCheckers then sets
    // new bits and a new interval. The other way round, nobody would be asked and the interval
    // would be 0.
    Reset(player);
    ChooseCheckers(*player);
    AskCheckers(*player, info, shot);
    return true;
}

void HackDamageHack::OnVerificationAck(CPlayerObj* responder, std::uint8_t shooter) {
    CPlayerObj* const suspect = GetPlayerInSlot(shooter);
    if (!IsCheckActiveFor(Option(), responder) || !suspect) return;
    damageHackInfo_t& info = suspect->m_DamageHackInfo;
    // An answer counts only from a player who was asked, and only once, because its bit is cleared
    // next.
    if (info.m_bPassMap || info.m_bHostCheck || !info.m_PendingCheckers[responder->tCharacterIndex]) return;
    info.m_PendingCheckers.reset(responder->tCharacterIndex);
    // The answer brings no verdict of its own; its arrival is what counts. The report waits for
    // the last player asked, so one missing answer holds it back until Reset clears the round.
    if (info.m_PendingCheckers.none()) ReportOptionHack(Option(), suspect, kSeenByOthers, info.m_nOffences);
}
