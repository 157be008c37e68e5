// Points: for monsters, in the transformation modes, and the damage that some stages count.

#include "character/character_mgr.h"
#include "character/lookups.h"
#include "character/nano_steps.h"
#include "rules/ai_levels.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"

#include <algorithm>
#include <limits>

namespace {

// The float is a little less than a hundredth, which shows once results are cut. With a bonus of
// 50 percent, 100 points come to 149.999999: 149 when nothing is added for rounding, 150 with the
// 0.5 of AddKillPoints.
constexpr double kPercent = 0.01f;  // as everybody who shows the score has it
constexpr std::int32_t kMaxAIScore = 999999980;

/// The highest score stays the highest.
std::int32_t ToScore(double value) {
    using Limits = std::numeric_limits<std::int32_t>;
    // Clamped while still a double, because converting a value outside the range of the integer is
    // undefined. The conversion drops the fraction.
    return static_cast<std::int32_t>(std::clamp<double>(value, Limits::min(), Limits::max()));
}

// The sum is formed as a double, so it cannot overflow before ToScore limits it.
void AddPoints(CCharacter& character, double points) {
    std::int32_t& count = character.m_tScore[kScoreAIKills];
    count = ToScore(count + points);
}

/// `round` is added before the result is cut.
void AddScore(CCharacter& character, double points, double round) {
    std::int32_t& score = character.m_tScore[kScoreAIKillScore];
    score = ToScore((character.GetAIBonusPercent() * kPercent + 1) * points + round + score);
}

/// Scores out of range are logged, then brought back.
void CheckScore(CCharacter& character, const char* operation, const char* what, int amount, int playerBonus) {
    const std::int32_t score = character.m_tScore[kScoreAIKillScore];
    // Logged before the clamp, so that the line shows the score as it was. ClampAIScore leaves AI
    // objects and modes other than the AI ones alone; there the score is logged but not changed.
    if (score < 0 || score > kMaxAIScore)
        PrintLog(PrintLevel::Information,
                 "%s() iAccAIKillScore : %d, tCharacterIndex : %d, %s : %d, GetBonusPerPlayerNum() : %d, "
                 "GetAIBonusPercent() : %d",
                 operation, score, character.tCharacterIndex, what, amount, playerBonus, character.GetAIBonusPercent());
    character.ClampAIScore();
}

// Books the same points twice: bare in kScoreAIKills and with the bonus in kScoreAIKillScore. From
// zero, 100 points at 50 percent make 100 and 150. Zero or negative points are ignored.
void AddKillPoints(CCharacter& character, const char* operation, int points) {
    if (points <= 0) return;
    AddPoints(character, points);
    AddScore(character, points, 0.5);
    CheckScore(character, operation, "nAddScore", points, g_pCharacterMgr->GetBonusPerPlayerNum(0));
}

constexpr NanoEvent kKill{.m_nKills = 1};
constexpr NanoEvent kDeath{.m_nDeaths = 1, .m_nEP = kEPKilled, .m_nGP = kGPKilled};
constexpr NanoEvent kBossInfection{
    .m_nKills = 2, .m_nArmedKills = 3, .m_bCountsForLife = true, .m_bPaysEachKill = true};

// Fields that a row leaves out keep the defaults of NanoEvent. An event without a row books
// nothing.
constexpr struct {
    NanoScoreEvent event;
    NanoEvent worth;
} kNanoEvents[] = {
    {kScoresMutantsWin, kKill},
    {kScoresHumansWin, {.m_nKills = 2, .m_bPaysEachKill = true}},
    {kScoresMutantDies, kDeath},
    {kScoresInfected, kDeath},
    {kScoresInfects, {.m_nKills = 1, .m_nArmedKills = 2, .m_bCountsForLife = true}},
    {kScoresKillsMutant, kKill},
    {kScoresKillsHuman, kKill},
    {kScoresHumanDies, kDeath},
    // The room says what it is worth besides.
    {kScoresInfectsHero, {.m_bCountsForLife = true, .m_nEP = kEPWeightedKill, .m_nGP = kGPWeightedKill}},
    {kScoresBossInfects, kBossInfection},
    {kScoresKillsBoss, {.m_nKills = 3, .m_bPaysEachKill = true}},
    {kScoresKillsHumanBoss, {.m_nKills = 1, .m_nArmedKills = 2, .m_bCountsForLife = true, .m_bPaysEachKill = true}},
    {kScoresBossKillsHumanBoss, kBossInfection},
    {kScoresHumanBossKills, kKill},
    {kScoresHumanBossKillsBoss, kKill},
};

// An event pays once with value 0 unless it pays for each kill. Two kills then pay twice, each
// time with the value 2, or 0 if m_bPaysAsSingleKills is set.
void PayNanoEvent(int userNumber, const NanoEvent& event, int kills) {
    const int times = event.m_bPaysEachKill ? kills : 1;
    const int value = event.m_bPaysEachKill && !event.m_bPaysAsSingleKills ? kills : 0;
    for (int i = 0; i < times; ++i) {
        g_pRoundMgr->m_EPMgr.CalcEventEP(userNumber, event.m_nEP, value);
        GetGPAward(userNumber, event.m_nGP, kNoTeam, value);
    }
}

}  // namespace

void CCharacter::ADDAIKillScorePoint(int points) { AddKillPoints(*this, "ADDAIKillScorePoint", points); }

void CCharacter::AddAIRoundEndPoint(int points) { AddKillPoints(*this, "AddAIRoundEndPoint", points); }

// The number of players raises the points here, and nothing is added for rounding. The bare points
// in kScoreAIKills do not change.
void CCharacter::ADDAIStrikeBombScorePoint(int points) {
    if (points <= 0) return;
    const int playerBonus = g_pCharacterMgr->GetBonusPerPlayerNum(0);
    AddScore(*this, 1.0 * playerBonus * points, 0);
    CheckScore(*this, "ADDAIStrikeBombScorePoint", "nAddScore", points, playerBonus);
}

void CCharacter::AddTotalKillScoreFromGivenDamage(int damage, bool toMonster, bool earnsPoints) {
    if (damage <= 0) return;
    // The factor 1.0 moves the sum into double, so a total near the limit stops there instead of
    // overflowing.
    m_tScore[kScoreDamageGiven] = ToScore(1.0 * m_tScore[kScoreDamageGiven] + damage);
    m_nLifeDamage += static_cast<std::uint32_t>(damage);
    const int playerBonus = RuleHook_GetBonusPerPlayerNum();
    // Damage to others, or without a claim to points, still counts in the two totals above.
    if (toMonster && earnsPoints) {
        const double points = 1.0 * playerBonus * damage;
        AddPoints(*this, points);
        AddScore(*this, points, 0.5);
    }
    CheckScore(*this, "AddTotalKillScoreFromGivenDamage", "iDamage", damage, playerBonus);
}

void CCharacter::AddNanoModeScore(int event, int userNumber) {
    if (!g_pRoundMgr || !g_pRoundMgr->m_bCountedRound) return;
    // The loop does not stop at a match, so a second row for the same event would be booked as
    // well.
    for (const auto& row : kNanoEvents)
        if (row.event == event) BookNanoEvent(*this, userNumber, row.worth);
    // The table row gives no kills for this event. The room's points are added here, after the
    // payment, and do not change it.
    if (event == kScoresInfectsHero) m_tScore[kScoreKills] += GetRoomInfo()->tNano.nHeroPoints;
}

void BookNanoEvent(CCharacter& character, int userNumber, const NanoEvent& event) {
    // An event whose m_nArmedKills is 0 has no separate worth for special weapons. An infection
    // counts 1, or 2 for an armed character in a Zeda4 mode. The number chosen also decides how
    // often PayNanoEvent pays.
    const bool isArmed =
        IsZeda4GameType(GetGameType()) && character.HasSpecialWeaponLevel() && event.m_nArmedKills != 0;
    const int kills = isArmed ? event.m_nArmedKills : event.m_nKills;
    character.m_tScore[kScoreKills] += kills;
    character.m_tScore[kScoreDeaths] += event.m_nDeaths;
    if (event.m_bCountsForLife) ++character.m_nLifeNanoScore;
    PayNanoEvent(userNumber, event, kills);
}

void CCharacter::ClampAIScore() {
    if (m_bAIObject || !IsAIGameType(GetGameType())) return;
    for (const int entry : {kScoreAIKills, kScoreAIKillScore})
        m_tScore[entry] = std::clamp(m_tScore[entry], 0, kMaxAIScore);
}

void CCharacter::AddAIStageDamage(int damage) {
    const int section = GetAISection();
    if (damage < 0 || section < 0) return;
    // Section 0 has its own entry and all higher ones share the other. A negative section has been
    // turned away above.
    std::int32_t& total = m_tScore[section == 0 ? kScoreAIDamage30 : kScoreAIDamage31];
    total = ToScore(1.0 * total + damage);
}

void CCharacter::CountAIStageEvent(int flag) {
    if (m_bAIObject || !IsAIGameType(GetGameType()) || GetAIStageKind() != kStageFinal) return;
    // On the final stage everything counts except flag 1 at hard difficulty.
    if (GetDifficultyInGroupOf3() != kDifficultyHard || flag != 1) ++m_nAIStageCount;
}

// A record takes two entries: the id with the kills above it, then the deaths.

WeaponUse CCharacter::GetWeaponUse(int bag, int targetSlot) const {
    // Three slots to a bag and two entries to a record: bag 1 with slot 2 gives 104 + 2 * 5 = 114,
    // and its deaths stand at 115, the last of the block. Only bags 0 and 1 with slots 0 to 2 stay
    // inside it; at() checks the whole array, not this block.
    const int entry = kScoreWeaponUse + 2 * (bag * 3 + targetSlot);
    // Made unsigned before the shift, since from 32768 kills on the stored number is negative and
    // would bring its sign along.
    const auto first = static_cast<std::uint32_t>(m_tScore.at(entry));
    return {static_cast<std::uint16_t>(first), static_cast<std::uint16_t>(first >> 16),
            static_cast<std::uint32_t>(m_tScore.at(entry + 1))};
}

void CCharacter::SetWeaponUse(int bag, int targetSlot, const WeaponUse& use) {
    const int entry = kScoreWeaponUse + 2 * (bag * 3 + targetSlot);
    // The id fills the low 16 bits and the kills the high ones: id 12 with 3 kills is stored as
    // 196620.
    m_tScore.at(entry) = static_cast<std::int32_t>(use.m_nWeaponId | std::uint32_t{use.m_nKills} << 16);
    m_tScore.at(entry + 1) = static_cast<std::int32_t>(use.m_nDeaths);
}
