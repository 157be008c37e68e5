/*
 * Finds the round-end event that fits a room. A table leads from the game type to a kind of event,
 * a few rooms then get another kind, and the kind leads to the one object of its class. These
 * objects are shared by all matches, so what they hold stays until a round start or the round
 * manager changes it.
 */
#include "rules/round_end_event.h"

#include "data/map_bute.h"
#include "modes/arcade/weapon_master_event.h"
#include "rules/round_end_ai.h"
#include "rules/round_end_bomb.h"
#include "rules/round_end_events.h"
#include "rules/round_steps.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <iterator>

namespace {

// The object is built at the first call for its class, and later calls return the same one.
// Callers get a reference that they must not delete.
template <class Event>
IRoundEndEvent& TheOnly() {
    static Event event;
    return event;
}

// One row of the table: the game type and the kind of event that decides its rounds.
struct DecidedBy {
    GameType gameType;
    RoundEndEventKind event;
};
// The search takes the first row that fits, so a second row for the same game type would have no
// effect. A type without a row has no event. LightTeamMatch stands in no row and has to be asked
// for by its kind.
constexpr DecidedBy kRoundEndEvents[] = {
    {kGameTypeTeamMatch, RoundEndEventKind::C4},
    {kGameTypeTeamDeathMatch, RoundEndEventKind::TeamDeathMatch},
    {kGameTypeGhostMatch, RoundEndEventKind::C4},
    {kGameTypeDeathMatch, RoundEndEventKind::DeathMatch},
    {kGameTypeNano, RoundEndEventKind::Boss},
    {kGameTypeLimitedWeapons, RoundEndEventKind::C4},
    {kGameTypeOneWay, RoundEndEventKind::C4},
    {kGameTypeMoneyMatch, RoundEndEventKind::C4},
    {kGameTypeEscape, RoundEndEventKind::Escape},
    {kGameTypeTutorial, RoundEndEventKind::Tutorial},
    {kGameTypeAI, RoundEndEventKind::AI},
    {kGameTypeNano3, RoundEndEventKind::Boss},
    {kGameTypeWeaponTraining, RoundEndEventKind::TrainingWeapon},
    {kGameTypeZeda4Expansion, RoundEndEventKind::Boss},
    {kGameTypeGhostElimination, RoundEndEventKind::Hidden2Elimination},
    {kGameTypeGhostInjection, RoundEndEventKind::Hidden2Injection},
    {kGameTypeZeda4, RoundEndEventKind::Boss},
    {kGameTypeVazu6, RoundEndEventKind::Boss},
    {kGameTypeSuperSoldierTD, RoundEndEventKind::TeamDeathMatch},
    {kGameTypeAI2, RoundEndEventKind::AI},
    {kGameTypeSuperSoldierTM, RoundEndEventKind::C4},
    {kGameTypeTagging, RoundEndEventKind::TM2},
    {kGameTypeAI3, RoundEndEventKind::AI},
    {kGameTypeBotTeamMatch, RoundEndEventKind::C4},
    {kGameTypeBigHead, RoundEndEventKind::TeamDeathMatch},
    {kGameTypeWeaponMaster, RoundEndEventKind::WeaponMaster},
    {kGameTypeNanoSpecial, RoundEndEventKind::Boss},
};

}  // namespace

IRoundEndEvent::IRoundEndEvent() = default;
IRoundEndEvent::~IRoundEndEvent() = default;

IRoundEndEvent& GetRoundEndEvent(RoundEndEventKind kind) {
    switch (kind) {
        // Leaves the switch for the return at the end, which also serves a value that has no case.
        case RoundEndEventKind::C4: break;
        case RoundEndEventKind::TeamDeathMatch: return TheOnly<CRoundEndEventTeamDeathMatch>();
        case RoundEndEventKind::DeathMatch: return TheOnly<CRoundEndEventDeathMatch>();
        case RoundEndEventKind::Escape: return TheOnly<RoundEndEventEscape>();
        case RoundEndEventKind::Tutorial: return TheOnly<CRoundEndEventTutorial>();
        // This class keeps its own instance, so it must not go through TheOnly, which would make a
        // second one with a state of its own.
        case RoundEndEventKind::AI: return RoundEndEventAI::GetInstance();
        case RoundEndEventKind::TrainingWeapon: return TheOnly<CRoundEndEventTrainingWeapon>();
        case RoundEndEventKind::Hidden2Elimination: return TheOnly<CRoundEndEventHidden2Elimination>();
        case RoundEndEventKind::Hidden2Injection: return TheOnly<CRoundEndEventHidden2Injection>();
        case RoundEndEventKind::Boss: return TheOnly<CRoundEndEventBoss>();
        case RoundEndEventKind::TM2: return TheOnly<CRoundEndEventTM2>();
        case RoundEndEventKind::LightTeamMatch: return TheOnly<CRoundEndEventLightTeamMatch>();
        case RoundEndEventKind::WeaponMaster: return TheOnly<CRoundEndEventWeaponMaster>();
    }
    return TheOnly<CRoundEndEventC4>();
}

IRoundEndEvent* ChooseRoundEndEvent(const RoomInfo& room) {
    const auto entry = std::ranges::find(kRoundEndEvents, room.nGameType, &DecidedBy::gameType);
    // Null is a valid answer: the conditions in round_end_checker.cpp take a missing event as a
    // round that goes on.
    if (entry == std::end(kRoundEndEvents)) return nullptr;
    RoundEndEventKind kind = entry->event;
    // Replaces the table's choice, for example C4 for kGameTypeLimitedWeapons. It comes after the
    // search, so a type without a row stays without an event.
    if (IsLimitedWeaponsByKills(room)) kind = RoundEndEventKind::TeamDeathMatch;
    if (room.nGameType == kGameTypeGhostElimination) {
        // Without data for the current map there is no event at all, rather than the one from the
        // table.
        if (!GetMapBute(GetCurrentMapIndex())) return nullptr;
        // On maps of this kind the ghost match is played with the bomb, so the C4 event decides
        // it.
        if (room.nMapKind == kMapKindGhostElimination) kind = RoundEndEventKind::C4;
    }
    return &GetRoundEndEvent(kind);
}
