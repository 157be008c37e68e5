// Transformation matches begin with humans only: after a countdown some become mutants, and some heroes.

#include "character/achievements.h"
#include "character/character_mgr.h"
#include "data/host_tables.h"
#include "data/table_searches.h"
#include "equipment/distribution_box.h"
#include "protocol/nano.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/random.h"
#include "shell/room_info.h"

#include <algorithm>
#include <boost/container/static_vector.hpp>

namespace {

// Starting value for the health tables, and the result where no table or rule applies.
constexpr int kUsualHealth = 3000;
// Upper limit for the first mutants, whatever number the table asks for.
constexpr std::size_t kMaxFirstNanos = 4;
// Every candidate's weight before bonuses. It is large so that integer bonuses can shift the
// chances in small steps.
constexpr int kPickWeight = 1000;

using Slots = boost::container::static_vector<std::uint8_t, kMaxPlayers>;

// Modes other than kGameTypeNano3 share the Zeda4 table.
const HostTable* GetPlayerCountTable(int gameType) {
    return g_pServer->GetHostTable(gameType == kGameTypeNano3 ? kNano3PlayerCountTable : kZeda4PlayerCountTable);
}

HostRow FindPlayerCountRow(int gameType, int players) {
    return FindRowCovering(GetPlayerCountTable(gameType), players);
}

// kGameTypeNano goes by a fixed rule: 8 players give one mutant, 9 give two. In the modes with a
// table, a missing table gives 0, but a table without a fitting row gives 1.
int CountFirstNanos(int gameType, int players) {
    if (gameType == kGameTypeNano) return players >= 9 ? 2 : 1;
    if (gameType == kGameTypeNanoSpecial) return 1;
    // Asked apart from the row, because an empty row alone wouldn't tell a missing table from a
    // missing range.
    if (!GetPlayerCountTable(gameType)) return 0;
    const HostRow row = FindPlayerCountRow(gameType, players);
    return row ? row.Int("nanos") : 1;
}

// `name` serves only the log line. The row modifier works on health and maximum together, but only
// the health is handed back.
int ApplyHealthTable(const HostTable* table, const char* name, int players) {
    int health = kUsualHealth, maximum = kUsualHealth;
    if (!table) return health;
    const HostRow row = FindRowInRange(table, kNanoFirst, players);
    if (!row) PrintLog(PrintLevel::Information, "[%s NULL] NumPlayers:%d", name, players);
    ApplyRowModifier(row, false, health, maximum);
    return health;
}

int GetFirstNanoHealth(const RoomInfo& room) {
    // Counts places in the match, so players who are dead or still loading raise the health too.
    // In kGameTypeNano 4 players give 3000, 5 give 4000, 9 give 5000 and 13 give 6000.
    const int players = CountPlayers(PlaysInMatch);
    if (room.nGameType == kGameTypeNano)
        return players >= 13 ? 6000 : players >= 9 ? 5000 : players >= 5 ? 4000 : kUsualHealth;
    if (room.nGameType == kGameTypeNano3)
        return ApplyHealthTable(room.pNano3HPTable, "CNano3CharacterHPTable", players);
    if (IsZeda4GameType(room.nGameType)) return ApplyHealthTable(room.pZeda4HPTable, "CZeda4CharacterHPTable", players);
    return kUsualHealth;
}

/// Who may become a mutant or a hero.
Slots FindCandidates(const CRoundMgr& rounds, int flags, std::span<const std::uint8_t> skipped) {
    Slots found;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        // Comes before the other tests because it requires a character in the slot: the pointer is
        // used below, and again in DrawWeighted, without a test for null.
        if (!IsInWorld(slot)) continue;
        const RespawnInfo& record = rounds.m_RespawnInfo[slot];
        const CCharacter* const character = record.GetCharacter();
        // Applies whatever the flags say: somebody without a team is no candidate.
        if (rounds.m_TeamTable.GetTeamOfPlayer(slot) == kNoTeam) continue;
        if ((flags & CRoundMgr::kPickLiving) && record.m_bDead) continue;
        if ((flags & CRoundMgr::kPickHuman) && character->m_bNano) continue;
        // The list counts only together with this flag; without it `skipped` is ignored.
        if ((flags & CRoundMgr::kPickNotSkipped) && std::ranges::find(skipped, slot) != skipped.end()) continue;
        found.push_back(slot);
    }
    return found;
}

/// What a candidate gains, the others lose.
std::uint8_t DrawWeighted(const CRoundMgr& rounds, const Slots& candidates) {
    // Is 0 for a single candidate. The division below isn't reached then, since there is no other
    // candidate to take from.
    const auto others = static_cast<std::int64_t>(candidates.size()) - 1;
    std::array<std::int64_t, kMaxPlayers> weights{};
    std::fill_n(weights.begin(), candidates.size(), kPickWeight);
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        const CCharacter& character = *rounds.m_RespawnInfo[candidates[i]].GetCharacter();
        const int bonus = TruncateToInt32(ApplyStatBonusByType(*character.m_pAchieve, kAchieveNanoPick, 0));
        if (bonus == 0) continue;
        // With three candidates and a bonus of 200 for the first, the weights become 1200, 900 and
        // 900. The division drops the remainder: a bonus of 5 takes 2 from each of the two others.
        for (std::size_t k = 0; k < candidates.size(); ++k)
            if (k != i) weights[k] -= bonus / others;
        weights[i] += bonus;
    }
    std::int64_t total = 0;
    // Negative weights are raised to 0 only after all bonuses are in, because a later bonus can
    // still lift them. The corrected weight is written back, so that the draw below uses the same
    // numbers as the total.
    for (std::int64_t& weight : weights) total += weight = std::max<std::int64_t>(weight, 0);
    // Also keeps the modulo below from dividing by zero.
    if (total < 1) return kNoPlayer;
    std::int64_t draw = Rand() % total;
    // Walks along the weights laid end to end. With 1200, 900 and 900 a draw of 1500 passes the
    // first, becomes 300 and falls to the second. A weight of 0 can't be hit.
    for (std::size_t i = 0; i < candidates.size(); ++i) {
        if (draw < weights[i]) return candidates[i];
        draw -= weights[i];
    }
    return kNoPlayer;
}

}  // namespace

// A negative countdown means that none is running. The selection below therefore happens once, in
// the call that takes the countdown below zero.
void CRoundMgr::UpdateNanoCountdown() {
    const RoomInfo& room = *GetRoomInfo();
    if (!IsTransformationGameType(room.nGameType)) return;
    // Stands before the countdown tests, so the boxes are updated during the countdown and after
    // it as well.
    CDistributionBoxMgr::Instance().Update();
    if (m_fNanoCountdown < 0) return;
    // With 0.02 left and a frame of 0.05 the result is -0.03: the choice is made now, and the next
    // call returns at the test above.
    m_fNanoCountdown -= g_pServer->FrameTime(m_hObject);
    if (m_fNanoCountdown >= 0) return;

    // Health and number are settled before anybody changes, so all first mutants get the same
    // health.
    const int health = GetFirstNanoHealth(room);
    const int count = CountFirstNanos(room.nGameType, g_pCharacterMgr->CountCharactersInPlay());
    if (IsZeda4GameType(room.nGameType)) SelectZeda4Hero(count);

    boost::container::static_vector<std::uint8_t, kMaxFirstNanos> chosen;
    // The chosen ones are still human during this loop, so the flag for humans doesn't keep them
    // out. The list of skipped slots does. The capacity ends the loop when the table asks for more
    // than kMaxFirstNanos.
    while (static_cast<int>(chosen.size()) < count && chosen.size() < chosen.capacity()) {
        const std::uint8_t slot =
            PickRandomSlots(kPickLiving | kPickHuman | kPickNotSkipped | kPickWeighted, {chosen.data(), chosen.size()});
        // There are fewer candidates than wanted: go on with those found so far.
        if (slot == kNoPlayer) break;
        chosen.push_back(slot);
    }
    for (const std::uint8_t slot : chosen)
        if (CCharacter* const character = m_RespawnInfo[slot].GetCharacter())
            character->BecomeNano(health, kNanoFirst, kNoPlayer, true, 0);

    // Here heroes come after the mutants; in the Zeda4 modes they were drawn before them.
    if (room.nGameType == kGameTypeNano3) SelectNano3Hero();
    RuleHook_OnNanoHPTable();
}

void CRoundMgr::SelectZeda4Hero(int transformed) {
    const bool isOtherHero = GetCurrentMapKind() == kMapKindHumanBoss || GetGameType() == kGameTypeZeda4;
    const int wanted = FindPlayerCountRow(GetGameType(), CountPlayers(PlaysInMatch)).Int("heroes");
    int heroes = 0;
    for (; heroes < wanted; ++heroes) {
        // No skip list is passed. Each hero is changed at once, and the next draw relies on
        // kPickHuman to pass him over.
        const std::uint8_t slot = PickRandomSlots(kPickLiving | kPickHuman | kPickWeighted);
        if (slot == kNoPlayer) {
            PrintLog(PrintLevel::Information, "Zeda4: 나노 종결자가 선정되지 않았습니다.\n");
            break;
        }
        m_RespawnInfo[slot].GetCharacter()->BecomeNano(0, isOtherHero ? kNanoOtherHero : kNanoHero, kNoPlayer, true, 0);
    }
    // Counts the heroes really made, but the mutants as planned, since UpdateNanoCountdown draws
    // them after this call. One hero and two planned mutants give 3.
    m_TeamTable.InitStage(g_pCharacterMgr->CountCharactersInPlay(), heroes + transformed);
}

void CRoundMgr::SelectNano3Hero() {
    constexpr int kHeroHealth = 100;
    const HostRow row = FindPlayerCountRow(kGameTypeNano3, CountPlayers(PlaysInMatch));
    const NanoSettings& settings = GetRoomInfo()->tNano;
    Slots heroes;
    // Each turn is one chance and not one hero, so there may be fewer heroes than the row names.
    // Somebody who misses his chance isn't added to the list and can be drawn again in a later
    // turn.
    for (int i = 0; i < std::min(row.Int("heroes"), kMaxPlayers); ++i) {
        const std::uint8_t slot =
            PickRandomSlots(kPickLiving | kPickHuman | kPickNotSkipped, {heroes.data(), heroes.size()});
        const bool isChosen = slot != kNoPlayer && Rand() % 100 <= row.Int("hero_chance");
        if (isChosen) {
            heroes.push_back(slot);
            m_RespawnInfo[slot].GetCharacter()->BecomeHero(kHeroHealth, settings.nHero,
                                                           static_cast<std::uint16_t>(settings.nHeroWeapon));
        } else {
            PrintLog(PrintLevel::Information, "Nano3: 영웅이 선정되지 않았습니다.\n");
        }
        // With no candidate left, further turns would find nobody either.
        if (slot == kNoPlayer) return;
    }
}

// Returns a single slot, or kNoPlayer. For several players, call it again with those already drawn
// in `skipped` and kPickNotSkipped set.
std::uint8_t CRoundMgr::PickRandomSlots(int flags, std::span<const std::uint8_t> skipped) {
    const Slots candidates = FindCandidates(*this, flags, skipped);
    // Needed by both draws: DrawWeighted expects at least one candidate, and the plain draw would
    // get -1 as its upper bound.
    if (candidates.empty()) return kNoPlayer;
    if (flags & kPickWeighted) return DrawWeighted(*this, candidates);
    return candidates[static_cast<std::size_t>(GetRandomInt(0, static_cast<int>(candidates.size()) - 1))];
}
