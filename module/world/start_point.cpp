// Who starts where. The places themselves come from start_places.cpp.
#include "world/start_point.h"

#include "character/character.h"
#include "character/find_character.h"
#include "engine/host_table.h"
#include "modes/arcade/soccer.h"
#include "rules/ai_levels.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/random.h"
#include "shell/room_info.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(GameStartPoint);

namespace {

constexpr int kHalf = kMaxPlayers / 2;  // slots of one side

constexpr int kAIPlayers = kLastAIModeSlot - kFirstAIModeSlot + 1;

// Builds the name of a placed object, so number 7 looks for "GameStartPoint7". The result is empty
// when the level has no such object.
std::optional<StartPlace> FindStart(int number) { return FindObjectPlace("GameStartPoint" + std::to_string(number)); }

/// Players take any place that is free. In all other game types a start belongs to a team.
bool IsFreePlacement() { return GetGameType() == kGameTypeDeathMatch || IsTransformationGameType(GetGameType()); }

// Where this holds, GetStartPoint works from the slot number, the player's own set or a random
// place. Elsewhere it follows the claims and their shuffled order.
bool HasFixedStarts() {
    const RoomInfo& room = *GetRoomInfo();
    return IsOneOf(room.nGameType, kGameTypeTeamDeathMatch, kGameTypeEscape) || IsLimitedWeaponsByKills(room) ||
           (IsSoloBotGameType(room.nGameType) && !room.bStartWithAnyPlayer) || room.nMapKind == kMapKindKillsOnly;
}

/// Even numbers belong to one side, odd ones to the other.
int GetStartNumber(int slot, bool odd) { return slot % kHalf * 2 + odd; }
// With 16 slots, slot 3 gets 6 and slot 11 gets 7. After a change of sides they get 7 and 6, so
// the two swap places.
int GetTeamStartNumber(int slot, bool sidesChanged) { return GetStartNumber(slot, (slot >= kHalf) != sidesChanged); }

/// The level of an AI match may choose its starts.
std::optional<StartPlace> FindAIStart(int slot) {
    // Used as they are in AI game types other than kGameTypeAI, and when the table has no row for
    // the level.
    std::array<int, kAIPlayers> numbers{0, 1, 2, 3, 4};
    if (GetGameType() == kGameTypeAI) {
        constexpr const char* kColumns[kAIPlayers] = {"start_point_0", "start_point_1", "start_point_2",
                                                      "start_point_3", "start_point_4"};
        if (const HostRow level = FindAILevel(GetRoomInfo()->nAILevel))
            std::ranges::transform(kColumns, numbers.begin(), [&](const char* column) { return level.Int(column); });
    }
    // A slot outside the AI range skips this and goes on to the scan below, as does a player whose
    // own start is missing.
    if (const int player = slot - kFirstAIModeSlot; player >= 0 && player < kAIPlayers)
        if (const auto place = FindStart(numbers[player])) return place;
    // The lowest numbered start that exists. Several players can get the same one here.
    for (int number = 0; number < kMaxPlayers; ++number)
        if (const auto place = FindStart(number)) return place;
    return {};
}

std::optional<StartPlace> FindTeamStart(int slot, const StartPointQuery& query) {
    // The soccer places don't follow a change of sides: the number is worked out with false,
    // whatever the query says.
    if (UseSoccerRespawnPoints()) {
        StartPlace place;
        const bool isKnown =
            GetSoccerRespawnPoint(GetTeamStartNumber(slot, false), place.m_vPosition, place.m_rRotation);
        return isKnown ? std::optional(place) : std::nullopt;
    }
    const int number = GetTeamStartNumber(slot, query.m_bSidesChanged);
    // In an escape everybody shares one object. Levels without it fall back on the usual numbers.
    if (query.m_bEscape) {
        const auto place = FindObjectPlace("EscapeGameStartPoint0");
        return place ? place : FindStart(number);
    }
    // In the time without death everybody starts elsewhere.
    const bool isOtherSet = g_pRoundMgr && g_pRoundMgr->m_nNoDeathState != CRoundMgr::NoDeathState::None;
    // The other set follows the usual one: with 16 players, number 7 becomes 23.
    return FindStart(isOtherSet ? number + kMaxPlayers : number);
}

}  // namespace

GameStartPoint* GetGameStartPoint() {
    // The hook isn't asked before the shell's own object exists, so it can count on a valid
    // pointer.
    return g_pGameStartPoint ? RuleHook_GetGameStartPoint(g_pGameStartPoint) : nullptr;
}

GameStartPoint::GameStartPoint() { Reset(); }
GameStartPoint::~GameStartPoint() = default;

std::uint32_t GameStartPoint::EngineMessageFn(EngineMessage message, void* data, float value) {
    const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
    if (message != EngineMessage::PreCreate) return answer;
    auto& info = *static_cast<ObjectCreateInfo*>(data);
    info.objectType = ObjectType::Plain;
    if (value == kCreatedFromLevel) info.Read("Name", info.modelFile);
    return 1;
}

// Claims alternate between the teams: even indexes are team 0, odd ones team 1. m_PlaceTurn and
// m_NanoTurn are left alone, as they have to go on across rooms.
void GameStartPoint::Reset() {
    for (int i = 0; i < kMaxPlayers; ++i) {
        const auto team = static_cast<std::uint8_t>(i % 2);
        m_Claims[i] = {.m_nTeam = team};
        m_anOrder[i] = static_cast<std::uint8_t>(i);
        // Three pairs of claims would overlap without the factor 6, as each pair uses six numbers.
        // Claim 4 gets 12, 14 and 16, claim 5 gets 13, 15 and 17. Claim 15 ends at 47, the last
        // number below kMaxPlaces.
        const int first = i / 2 * 6 + team;
        m_PlayerStarts[i] = {{.m_nTeam = team}, {first, first + 2, first + 4}};
    }
    m_Places = {};
    m_bNeedsPlacing = true;
    m_bRandomRespawn = m_bPerPlayer = m_bActivePlaces = m_bMissingStartLogged = false;
    m_nPlaceCount = m_nNanoCount = 0;
    m_MissingNumbers.reset();
    m_PlaceTable.clear();
    m_NanoTable.clear();
    m_Bag.clear();
    m_Recent.clear();
}

void GameStartPoint::ReportMissing(std::uint8_t number) {
    // The set has 256 bits, one for each value of the parameter, so no number is out of range.
    if (m_MissingNumbers[number]) return;
    m_MissingNumbers.set(number);
    PrintLogMsg(kLogNoStartPoint, number);
}

// Claims: the starts that players hold from their entry until they leave.

std::uint8_t GameStartPoint::ClaimStartSlot(std::uint8_t slot, bool perPlayer) {
    const std::uint8_t team = GetTeamOfSlotIndex(slot);
    if (slot >= kMaxPlayers || team == kNoTeam) return kNoPlayer;

    const bool isFree = IsFreePlacement();
    // One flag for the whole object: the latest claim decides for everybody whether GetStartPoint
    // uses the players' own sets.
    if (!isFree) m_bPerPlayer = perPlayer;
    const auto claim = [&](auto& claims) {
        // Takes the lowest free entry, of the player's team unless placement is free. It doesn't
        // look whether the slot already holds one, so a slot has to be released before it claims
        // anew.
        const auto found = std::ranges::find_if(claims, [&](const Claim& claim) {
            return claim.m_nOwner == kNoPlayer && (isFree || claim.m_nTeam == team);
        });
        if (found == claims.end()) return kNoPlayer;
        found->m_nOwner = slot;
        return static_cast<std::uint8_t>(found - claims.begin());
    };
    if (isFree || !perPlayer) return claim(m_Claims);
    const std::uint8_t index = claim(m_PlayerStarts);
    // A new owner begins with the first of the three starts, not where the former one stopped.
    if (index != kNoPlayer) m_PlayerStarts[index].m_nNext = 0;
    return index;
}

void GameStartPoint::ReleaseSlot(std::uint8_t slot) {
    const auto release = [slot](Claim& claim) {
        if (claim.m_nOwner == slot) claim.m_nOwner = kNoPlayer;
    };
    // Both lists are searched, because the claim may have been made with either value of
    // perPlayer.
    std::ranges::for_each(m_Claims, release);
    std::ranges::for_each(m_PlayerStarts, release);
}

// Deals the start numbers anew within each team, so a team keeps its even or odd ones. Owners stay
// as they are.
void GameStartPoint::ShuffleStartSlots() {
    for (int team = 0; team < 2; ++team) {
        std::vector<std::uint8_t> members;
        for (std::uint8_t i = 0; i < kMaxPlayers; ++i)
            if (m_Claims[i].m_nTeam == team) members.push_back(i);
        std::vector<std::uint8_t> numbers = members;
        const int last = static_cast<int>(numbers.size()) - 1;
        // Swapping keeps the list a permutation, so no two claims share a number. If 1, 3, 5
        // become 5, 1, 3, then claim 1 leads to GameStartPoint5. For a team without members the
        // loop doesn't run and `last`, then -1, isn't used.
        for (std::uint8_t& number : numbers) std::swap(number, numbers[GetRandomInt(0, last)]);
        for (std::size_t i = 0; i < members.size(); ++i) m_anOrder[members[i]] = numbers[i];
    }
}

// Where a player is placed.

std::optional<StartPlace> GameStartPoint::GetStartPoint(std::uint8_t slot, const StartPointQuery& query) {
    if (slot >= kMaxPlayers) return {};
    // The order of these tests matters: AI and free placement come before the claims, and random
    // respawn counts just for game types with fixed starts.
    if (IsAIGameType(GetGameType())) return FindAIStart(slot);
    if (IsFreePlacement()) return GetFreePlace(slot, query);
    if (!HasFixedStarts()) return GetClaimedStart(slot, query);
    if (m_bRandomRespawn) {
        const auto place =
            query.m_vNear ? FindNearestStartPoint(*query.m_vNear, m_nPlaceCount, kPlacePrefix) : DrawStartPoint();
        // There is no start number to report here, so the slot stands for it.
        if (!place) ReportMissing(slot);
        return place;
    }
    const auto place = m_bPerPlayer ? GetOwnStart(slot) : FindTeamStart(slot, query);
    if (!place && IsSoloBotGameType(GetGameType()))
        ReportMissing(static_cast<std::uint8_t>(m_bPerPlayer ? slot : GetTeamStartNumber(slot, query.m_bSidesChanged)));
    return place;
}

std::optional<StartPlace> GameStartPoint::GetAnyStart(std::uint8_t slot) {
    // The flag is set by the first call and cleared by Reset, so the message comes once for a
    // room.
    if (!std::exchange(m_bMissingStartLogged, true))
        PrintLog(PrintLevel::Error, "The map has no start for player %d in game type %d%s. Players start anywhere.",
                 slot, GetGameType(), IsFreePlacement() && m_PlaceTable.empty() ? " with its MapRuleType" : "");
    // Begins at the slot's own number and wraps around: slot 5 tries 5 to 47, then 0 to 4. That
    // spreads the players when the level has enough starts.
    for (int i = 0; i < kMaxPlaces; ++i)
        if (const auto place = FindStart((slot + i) % kMaxPlaces)) return place;
    return {};
}

std::optional<StartPlace> GameStartPoint::GetRespawnPoint(std::uint8_t slot) {
    const bool hasClaim = std::ranges::find(m_Claims, slot, &Claim::m_nOwner) != m_Claims.end();
    if (slot < kHalf || slot >= kMaxPlayers || !hasClaim) return {};
    // Slot 8 gets gr_respawn_1 and slot 15 gr_respawn_8. A claim among the players' own sets
    // doesn't count for this.
    return FindObjectPlace("gr_respawn_" + std::to_string(slot - kHalf + 1));
}

std::optional<StartPlace> GameStartPoint::GetClaimedStart(std::uint8_t slot, const StartPointQuery& query) {
    const CCharacter* const character = GetCharacterInSlot(slot);
    const bool isGhost = character && character->m_bFuryGhost;
    std::optional<StartPlace> place;
    // Doesn't stop at the first claim: if a slot held several, the last one whose start exists
    // would win. Without a claim the result is empty.
    for (int i = 0; i < kMaxPlayers; ++i) {
        if (m_Claims[i].m_nOwner != slot) continue;
        int number = m_anOrder[i];
        // Ghosts take the even numbers and others the odd ones: slot 3 gets 6 as a ghost, else 7.
        // A slot without a character counts as no ghost.
        if (IsGhostMatchVariant12())
            number = GetStartNumber(slot, !isGhost);
        else if (GetRoomInfo()->bFixedStarts)
            number = GetTeamStartNumber(slot, query.m_bSidesChanged);
        if (const auto found = FindStart(number))
            place = found;
        else
            ReportMissing(m_anOrder[i]);
    }
    return place;
}
