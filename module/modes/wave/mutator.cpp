/*
 * Adjusts damage by levels, achievements and tech cards, and pays experience for kills and
 * assists. Rates, caps and kill values come from script functions whose results are read back from
 * script variables, so each call has to come before its reads. GiveExp adds to the player's record
 * and then has CheckLevelUp settle the level. The list of base camps serves to open one team's
 * camps when the other team reaches its second point.
 */
#include "modes/wave/mutator.h"

#include "character/achievements.h"
#include "character/character.h"
#include "character/damage_types.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/replication.h"
#include "modes/wave/team_stats.h"
#include "modes/wave/wave_rule.h"
#include "protocol/object_messages.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/numbers.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

constexpr int kPointsThatOpenCamp = 2;
constexpr float kSuperSoldierRate = 0.5f;

bool IsBaseCamp(HOBJECT object) { return IsObjectOfClass("Wave_BaseCamp", object); }

/// Nothing else is left of an amount below 0, or of one that is no number.
float AtLeastZero(double amount) { return amount > 0 ? static_cast<float>(amount) : 0.0f; }

std::int32_t GetKillExp(int victimKind, int victimLevel) {
    // A negative map kind is passed to the script as 0.
    const int mapKind = std::max(GetCurrentMapKind(), 0);
    switch (victimKind) {
        case kWaveVictimPlayer: CallScriptFunction("GetKillPlayer_Exp", victimLevel); break;
        case kWaveVictimSoldier: CallScriptFunction("GetKillAI_Exp", mapKind); break;
        // Turns the victim kind into a number from 1: kWaveVictimTower1 (2) gives 1,
        // kWaveVictimTower2 gives 2 and kWaveVictimHummer (4) gives 3.
        default: CallScriptFunction("GetKillTurret_Exp", victimKind - kWaveVictimTower1 + 1, mapKind); break;
    }
    std::int32_t exp = 0;
    GetScriptInt("KillExp", exp);
    return exp;
}

/// More against a team that is far ahead.
int AddUnderdogBonus(int exp, const PlayerReplicationInfo& player) {
    const int otherTeam = player.m_TeamIndex == 0 ? 1 : 0;
    // Compares the other team's level, taken as at least 1, with the player's own level, not with
    // that of his team.
    const int ahead = std::max(WaveTeamStats::GetInstance().GetTeamLevel(otherTeam), 1) - player.m_Level;
    // A lead of 1 earns nothing extra. With the other team at level 7 and the player at 2 the lead
    // is 5, so 100 becomes (0.5 + 1) * 100 = 150.
    return ahead >= 2 ? TruncateToInt32((ahead / 10.0 + 1.0) * exp) : exp;
}

}  // namespace

WaveMutator& WaveMutator::GetInstance() {
    static WaveMutator mutator;
    return mutator;
}

// --- Damage

WaveMutator::DamageLimit WaveMutator::GetDamageCap(HOBJECT player, int damageType) {
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(player);
    // No record, as for soldiers and towers: rate 0 and no cap, so callers leave the damage
    // unlimited.
    if (!info) return {};
    CallScriptFunction(GetGameType() == kGameTypeSuperSoldierTM ? "GetDamageRate_TM" : "GetDamageRate", info->m_Level);
    DamageLimit limit;
    float highest = 0;
    GetScriptFloat("CurDamageRate", limit.m_fRate);
    GetScriptFloat("DefaultMaxDamage", highest);
    // The cap grows with the level's rate: a rate of 0.25 and a highest damage of 200 give 250.
    limit.m_Cap = limit.m_fRate * highest + highest;
    // Comes after the cap is worked out, so the extra 0.5 raises the damage of a shot but not its
    // limit.
    if (damageType == kDamageShot && GetGameType() == kGameTypeSuperSoldierTD) limit.m_fRate += kSuperSoldierRate;
    return limit;
}

void WaveMutator::CapDamage(HOBJECT attacker, float& amount, int damageType) {
    // Only plain shots are limited here; other damage types pass unchanged. OnPlayerShot, in
    // contrast, applies the cap to every type.
    if (damageType != kDamageShot) return;
    if (const DamageLimit limit = GetDamageCap(attacker, damageType); limit.m_Cap)
        amount = std::min(amount, *limit.m_Cap);
}

void WaveMutator::OnObjectDamage(HOBJECT victim, HOBJECT attacker, float& amount, int damageType) {
    if (IsOneOf(GetObjectKind(victim), kTargetMonster, kTargetTower, kTargetCore))
        CapDamage(attacker, amount, damageType);
}

void WaveMutator::OnCharacterDamageApplied(HOBJECT victim, HOBJECT attacker, float& amount, int health,
                                           int damageType) {
    CapDamage(attacker, amount, damageType);
}

void WaveMutator::OnPlayerShot(CCharacter* shooter, DamageStruct& hit) {
    // With the thrown C4 in hand the hit gets neither bonus nor cap.
    if (shooter->GetCurrentWeaponSlot() == kTargetSlotThrowableC4) return;
    const DamageLimit limit = GetDamageCap(shooter->m_hObject, hit.m_eDamageType);
    double rate = limit.m_fRate + ApplyStatBonusByType(*shooter->m_pAchieve, kAchieveAttack, 0);
    // The rates are added up before they are applied, not multiplied with each other: 0.2 from the
    // level and 0.3 from the card turn 100 into 150, not 156.
    if (const TechCard* const card = FindTechCard(shooter->m_hObject))
        rate += card->GetAttackRate(hit) + card->GetGems().m_fAttackBonus;
    hit.m_fDamageAmount = AtLeastZero(rate * hit.m_fDamageAmount + hit.m_fDamageAmount);
    // The cap comes last, so that no bonus can lift the hit above it.
    if (limit.m_Cap) hit.m_fDamageAmount = std::min(hit.m_fDamageAmount, *limit.m_Cap);
}

void WaveMutator::OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    const TechCard* const card = FindTechCard(victim->m_hObject);
    const float rate = card ? card->GetDefenceRate(hit) + card->GetGems().m_fDefenceBonus : 0;
    // A negative rate protects: -0.25 turns 100 into 75. Below -1 the result would be negative and
    // heal the victim, hence the floor of 0.
    hit.m_fDamageAmount = std::max(hit.m_fDamageAmount * rate + hit.m_fDamageAmount, 0.0f);
}

void WaveMutator::OnPlayerFireEnd(CCharacter* shooter) {
    if (TechCard* const card = FindTechCard(shooter->m_hObject)) card->OnMutatorNotice(shooter);
}

void WaveMutator::SendAIHealth(HOBJECT soldier, int health, HOBJECT attacker) {
    // Hits without an attacker or by monsters are not announced, nor is a soldier without health
    // left. The cast below therefore sees only positive values.
    if (!attacker || health <= 0 || GetObjectKind(attacker) == kTargetMonster) return;
    MessageWriter message = Pack(MSG_SC_WAVE_AI_HP_INFO);
    message.WriteObject(soldier);
    message.WriteBits(static_cast<std::uint32_t>(health), 16);
    SendToClient(message, {});
}

// --- Deaths and what they are worth

void WaveMutator::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {
    if (PlayerReplicationInfo* const player = FindPlayerReplicationInfo(victim->m_hObject)) ++player->m_DeathCount;
}

void WaveMutator::GiveExp(CCharacter* character, float share, bool isKiller, int victimKind, int victimLevel) {
    PlayerReplicationInfo* const player = character ? FindPlayerReplicationInfo(character->m_hObject) : nullptr;
    if (!player || victimKind < kWaveVictimPlayer || victimKind > kWaveVictimHummer) return;
    // Kills and assists count for player victims only, and before the map kind is checked, so they
    // also count on maps that give no experience.
    if (victimKind == kWaveVictimPlayer) ++(isKiller ? player->m_KillCount : player->m_nAssists);
    if (GetCurrentMapKind() == kMapKindKillsOnly) return;

    const std::int32_t exp = GetKillExp(victimKind, victimLevel);
    // Half of the value is the pool for assists on a player; for other victims the whole value is.
    // The killer gets the full value whatever his share. For a player worth 100, a helper with a
    // share of 0.5 gets 25.
    const int base = victimKind == kWaveVictimPlayer ? exp / 2 : exp;
    int gain = isKiller ? exp : TruncateToInt32(static_cast<double>(base) * share);
    if (const TechCard* const card = FindTechCard(character->m_hObject))
        gain = TruncateToInt32(static_cast<double>(card->GetExpRate()) * gain + gain);
    player->m_Exp += AddUnderdogBonus(gain, *player);
    CheckLevelUp(character, *player);
}

void CheckLevelUp(CCharacter* character, PlayerReplicationInfo& player) {
    // Kept to find out whether the script has changed the level.
    const int level = player.m_Level;
    CallScriptFunction("ProcLevel", player);
    // Outside the plain Wave game the old level is put back, so the hook below does not run there;
    // the experience stays.
    if (GetGameType() != kGameTypeWave) player.m_Level = level;  // super soldiers rise together
    if (player.m_Level != level) RuleHook_WaveHook29(character);
}

// --- Base camps

void WaveMutator::Reset() { m_BaseCamps.clear(); }

void WaveMutator::AddBaseCamp(HOBJECT camp) {
    if (IsBaseCamp(camp)) m_BaseCamps.push_back(camp);
}

void WaveMutator::RemoveBaseCamp(HOBJECT camp) { std::erase(m_BaseCamps, camp); }

void WaveMutator::OnTeamPoints(GameRule& rule, int team, int points) {
    const auto* const wave = dynamic_cast<WaveGameInfo*>(&rule);
    // The test of the team guards the array index after it. Only a score of exactly 2 goes on, so
    // later points do not open the camps again.
    if (!wave || !IsOneOf(team, 0, 1) || wave->m_nTeamPoints[team] != kPointsThatOpenCamp) return;
    WaveTeamStats::GetInstance().SetSuper(team);
    OpenBaseCamps(1 - team);
}

// Catches up a player who logs in after a team has reached 2 points: the message that opened the
// camps went out before he came.
void WaveMutator::OnLogIn(GameRule& rule, std::uint8_t player) {
    const auto* const wave = dynamic_cast<WaveGameInfo*>(&rule);
    if (!wave) return;
    for (const int team : {0, 1})
        if (wave->m_nTeamPoints[team] == kPointsThatOpenCamp) OpenBaseCampsForClient(1 - team, player);
}

void WaveMutator::OpenBaseCamps(int team) {
    MessageWriter message = Pack(kObjectMessageOpenCamp);
    message.WriteBits(static_cast<std::uint32_t>(team), 8);
    // Runs over a copy, since a camp that handles the message may be added to or removed from the
    // list meanwhile. The team number goes to all camps, whichever side they belong to.
    for (const HOBJECT camp : std::vector(m_BaseCamps)) g_pServer->SendToObject(message, {}, camp);
}

void WaveMutator::OpenBaseCampsForClient(int team, std::uint8_t player) {
    MessageWriter message = Pack(kObjectMessageOpenCampFor);
    message.WriteBits(static_cast<std::uint32_t>(team), 8);
    message.WriteBits(player, 32);
    for (const HOBJECT camp : std::vector(m_BaseCamps)) g_pServer->SendToObject(message, {}, camp);
}
