/*
 * Turns an event of the match into experience points. The room's game type picks a rule, and the
 * rule names a section of the EP table together with the list of events that its words pay. The
 * position of an event in that list is the index of its amount, which is then scaled by the number
 * of players, the place, the score or a bonus for the kill, depending on the event. GetEventEP is
 * the way in; it keeps nothing between calls and reads the current room and tables each time. A
 * game type without a rule pays 0, and so does an event that its list lacks.
 */
#include "rules/ep_amounts.h"

#include "character/character_mgr.h"
#include "data/ep_bute.h"
#include "rules/ep_mgr.h"
#include "shell/globals.h"
#include "shell/room_info.h"

#include <algorithm>
#include <cstdint>
#include <span>

namespace {

// The event that each word of a section pays, in the order of the words.
// clang-format off

constexpr int kRoundEvents[] = {
    kEPLevelWin, kEPRoundWin, kEPRoundPlay, kEPRoundAlive, kEPKillEnemy, 12, 13, 14, 15, 16, 17, 18, kEPDoubleKill,
    kEPTripleKill, kEPMultiKill, kEPHeadShot, 25, 26, 27, 28, 29, 30, 31, kEPOneShot2Kill, kEPOneShot3Kill,
    kEPOneShotOver4Kill, kEPKnifeKill, kEPGrenadeKill, kEPC4PickUp, kEPC4Plant, kEPC4Blow, kEPC4Defuse, kEPMVP,
    kEPFirstPlace, kEPLevelLose, kEPRoundLose, kEPKilled, kEPHeadShotKilled, kEPKillMyself, kEPTeamKill,
    kEPAbnormalTermination,
    kEPModeScore,  // of the captain match alone
};
// The order belongs to the section and can't be shared: kEPKillEnemy is word 2 here but word 4 in
// kRoundEvents. An entry put in the middle would shift the amounts of all that follow.
constexpr int kTeamDeathMatchEvents[] = {
    kEPLevelPlay, kEPRoundWin, kEPKillEnemy, kEPDoubleKill, kEPTripleKill, kEPMultiKill, kEPHeadShot,
    kEPHeadShotCont2, 26, kEPHeadShotContOver4, kEPOneShot2Kill, kEPOneShot3Kill, kEPOneShotOver4Kill, kEPKnifeKill,
    kEPGrenadeKill, kEPMVP, kEPFirstPlace, kEPSecondPlace, kEPRoundLose, kEPKilled, kEPHeadShotKilled, kEPKillMyself,
    kEPTeamKill, kEPAbnormalTermination,
};
constexpr int kDeathMatchEvents[] = {
    kEPLevelPlay, kEPFirstPlace, kEPSecondPlace, kEPThirdPlace, kEPKillEnemy, kEPKillEnemyCont2, 13,
    kEPKillEnemyContOver4, kEPDoubleKill, kEPTripleKill, kEPMultiKill, kEPHeadShot, kEPHeadShotCont2, 26,
    kEPHeadShotContOver4, kEPOneShot2Kill, kEPOneShot3Kill, kEPOneShotOver4Kill, kEPKnifeKill, kEPGrenadeKill, kEPMVP,
    kEPLose, kEPKilled, kEPKilledCont2, kEPKilledCont3, kEPKilledContOver4, kEPHeadShotKilled, kEPHeadShotKilledCont2,
    kEPHeadShotKilledCont3, kEPHeadShotKilledContOver4, kEPKillMyself, kEPAbnormalTermination,
};
// Wins aren't listed, so they pay nothing under the rules that use this list.
constexpr int kNanoEvents[] = {kEPRoundPlay, kEPKillEnemy, kEPKilled};
// Kills aren't listed and pay nothing here. Points come from playing, the places and the score.
constexpr int kKingsEvents[] = {kEPLevelPlay, kEPFirstPlace, kEPSecondPlace, kEPMVP, kEPModeScore};
constexpr int kTaggingEvents[] = {
    kEPRoundPlay, kEPRoundWin, kEPRoundAlive, kEPLevelWin, kEPTagging61, kEPTagging62, kEPKillEnemy, kEPDoubleKill,
    kEPTripleKill, kEPMultiKill, kEPHeadShot, kEPKnifeKill, kEPGrenadeKill, kEPC4Plant, kEPC4PickUp, kEPRoundLose,
    kEPLevelLose, kEPKilled, kEPKillMyself, kEPTeamKill, kEPMVP, kEPFirstPlace,
};
constexpr int kEscapeEvents[] = {
    kEPLevelWin, kEPRoundWin, kEPRoundPlay, kEPKillEnemy, kEPDoubleKill, kEPTripleKill, kEPMultiKill, kEPHeadShot,
    kEPGrenadeKill, kEPMVP, kEPFirstPlace, kEPLevelLose, kEPRoundLose, kEPKilled, kEPKillMyself, kEPTeamKill,
    kEPKillNpc,
};

// clang-format on

/// How the places at the end of a match pay, by the number of players.
enum class Places {
    Teams,  ///< from 10 players on, each one more counts; fewer still earn a little for the first place
    Free,   ///< from 7 players on, every second one counts
    Kings,
};

// Event n of m_Events is paid by word n of m_Section, so the list must not be longer than its
// section.
struct Rule {
    EPSection m_Section;
    std::span<const int> m_Events;
    bool m_bScalesRounds = false;  ///< rounds and the match pay by the number of players
    // The default also stands in rules such as kNano, which list no place and so never use it.
    Places m_Places = Places::Teams;
};

// This cuts off the last entry, so kEPModeScore has to stay at the end of kRoundEvents. A new
// common event goes before it, in step with the sections.
constexpr auto kCommonRoundEvents = std::span(kRoundEvents).first(std::size(kRoundEvents) - 1);

constexpr Rule kTeamMatch{EPSection::TeamMatch, kCommonRoundEvents, true};
constexpr Rule kGhostMatch{EPSection::GhostMatch, kCommonRoundEvents, true};
constexpr Rule kLightTeamMatch{EPSection::LightTeamMatch, kCommonRoundEvents, true};
constexpr Rule kCaptainMatch{EPSection::CaptainMatch, kRoundEvents, true};
constexpr Rule kTeamDeathMatch{EPSection::TeamDeathMatch, kTeamDeathMatchEvents};
constexpr Rule kDeathMatch{EPSection::DeathMatch, kDeathMatchEvents, false, Places::Free};
constexpr Rule kWeaponMaster{EPSection::WeaponMaster, kDeathMatchEvents, false, Places::Free};
constexpr Rule kNano{EPSection::NanoMatch, kNanoEvents, true};
constexpr Rule kNano3{EPSection::Nano3Match, kNanoEvents, true};
constexpr Rule kZeda4{EPSection::Zeda4Expansion, kNanoEvents, true};
constexpr Rule kKings{EPSection::Kings, kKingsEvents, false, Places::Kings};
constexpr Rule kTagging{EPSection::Tagging, kTaggingEvents, true};
constexpr Rule kEscape{EPSection::EscapeTeamMatch, kEscapeEvents, true};

/// Null where nothing is paid.
const Rule* FindRule(const RoomInfo& room) {
    // CalcEP and GetScoreEP compare rules by address, so each case must hand out one of the
    // constants above, never a copy.
    switch (room.nGameType) {
        case kGameTypeTeamMatch:
        case kGameTypeOneWay:
        case kGameTypeMoneyMatch:
        case kGameTypeSpy:
        case kGameTypeSuperSoldierTM:
        case kGameTypeBotTeamMatch: return &kTeamMatch;
        // Limited weapons follow the team match when rounds decide, and the team deathmatch
        // otherwise.
        case kGameTypeLimitedWeapons: return room.nWinType == kWinByRounds ? &kTeamMatch : &kTeamDeathMatch;
        case kGameTypeTeamDeathMatch:
        case kGameTypeEscape:
        case kGameTypeSuperSoldierTD:
        case kGameTypeBotDeathMatch:
        case kGameTypeBotMixedMatch:
        case kGameTypeBigHead: return &kTeamDeathMatch;
        case kGameTypeGhostMatch: return &kGhostMatch;
        case kGameTypeGhostElimination:
        case kGameTypeGhostInjection:
            return room.nWinType == kWinGhostVariant11   ? &kGhostMatch
                   : room.nWinType == kWinGhostVariant12 ? &kNano
                                                         : nullptr;
        case kGameTypeDeathMatch: return &kDeathMatch;
        case kGameTypeNano: return &kNano;
        case kGameTypeNano3: return &kNano3;
        case kGameTypeZeda4Expansion:
        case kGameTypeZeda4: return &kZeda4;
        case kGameTypeLightTeamMatch: return &kLightTeamMatch;
        case kGameTypeCaptainMatch: return &kCaptainMatch;
        case kGameTypeKings: return &kKings;
        case kGameTypeTagging: return &kTagging;
        case kGameTypeEscapeTeamMatch: return &kEscape;
        case kGameTypeWeaponMaster: return &kWeaponMaster;
        default: return nullptr;
    }
}

int GetKillEP(EPSection list, unsigned index) {
    constexpr unsigned kLastIndex = 54;
    // The index is unsigned, so a -1 from the caller arrives as a huge number and pays 0 like
    // others past the end.
    return index <= kLastIndex ? GetEPSection(list)[index] : 0;
}

std::int64_t ScaleByPlayers(std::int64_t ep) {
    // The product comes before the division: 8 players and 30 points give 240 / 16 = 15, while 8 /
    // 16 first would give 0. Fractions are dropped. Without a character manager the amount stays
    // whole.
    return g_pCharacterMgr ? g_pCharacterMgr->GetPlayerCharacterCount() * ep / 16 : ep;
}

std::int64_t GetPlaceEP(Places places, int event, int players, std::int64_t ep) {
    switch (places) {
        // 7 and 8 players pay the amount once, 9 and 10 twice. With 6 the division still gives 0.
        case Places::Free: return players >= 6 && players <= kMaxPlayers ? (players - 5) / 2 * ep : 0;
        // The first place pays its plain amount from 10 players on. The second grows with the
        // match: 12 players pay it three times.
        case Places::Kings: return players < 10 ? 0 : event == kEPFirstPlace ? ep : (players - 9) * ep;
        case Places::Teams: break;
    }
    // 10 players pay the amount once, 12 three times. A count above kMaxPlayers falls through and
    // is treated like one below 10.
    if (players >= 10 && players <= kMaxPlayers) return (players - 9) * ep;
    // These 2 points are fixed and don't come from the table.
    return event == kEPFirstPlace ? 2 : 0;
}

std::int64_t GetScoreEP(const Rule& rule, int score, std::int64_t entry) {
    constexpr std::int64_t kMostForKings = 50;
    // Only full steps of 200 count: a score of 399 pays the entry once, 400 twice.
    if (&rule == &kCaptainMatch) return score / 200 * entry;
    // Here the entry is the score that one point costs: at 100, a score of 1234 pays 12, and 9000
    // pays 50 instead of 90. An entry of 0 or less is returned as it is, which also keeps it from
    // being a divisor.
    return entry > 0 ? std::min(score / entry, kMostForKings) : entry;
}

/// The tables can say anything: 64 bits hold every product.
std::int64_t CalcEP(int event, int value, unsigned index) {
    const RoomInfo& room = *GetRoomInfo();
    const Rule* const rule = FindRule(room);
    const std::int32_t* const section = rule ? GetEPSection(rule->m_Section) : nullptr;
    if (!section) return 0;
    // No list names the weighted kill. Under these two rules it takes the word of a normal kill,
    // and under the others the search fails and it pays 0.
    const bool isWeighted = event == kEPWeightedKill && (rule == &kNano3 || rule == &kZeda4);
    const auto entry = std::ranges::find(rule->m_Events, isWeighted ? kEPKillEnemy : event);
    if (entry == rule->m_Events.end()) return 0;
    const std::int64_t ep = section[entry - rule->m_Events.begin()];
    switch (event) {
        case kEPLevelWin:
        case kEPLevelLose:
        case kEPRoundWin:
        case kEPRoundLose:
        case kEPRoundPlay:
        case kEPRoundAlive: return rule->m_bScalesRounds ? ScaleByPlayers(ep) : ep;
        case kEPFirstPlace:
        case kEPSecondPlace:
        // For the places `value` is the number of players.
        case kEPThirdPlace: return GetPlaceEP(rule->m_Places, event, value, ep);
        case kEPKillEnemy:
            // Under kZeda4 `value` replaces the amount of the table and is at least 1: 0 pays 1
            // and 7 pays 7, each with the bonus on top.
            return (rule == &kZeda4 ? std::max<std::int64_t>(value, 1) : ep) + GetKillEP(EPSection::KillBonus, index);
        // The bonus is multiplied too: an amount of 5, a bonus of 2 and 3 hero points make 21.
        case kEPWeightedKill: return (ep + GetKillEP(EPSection::KillBonus, index)) * room.tNano.nHeroPoints;
        case kEPKilled: return ep + GetKillEP(EPSection::KilledPenalty, index);
        case kEPModeScore: return GetScoreEP(*rule, value, ep);
        default: return ep;
    }
}

}  // namespace

int GetEventEP(int event, int value, unsigned index) { return static_cast<int>(CalcEP(event, value, index)); }
