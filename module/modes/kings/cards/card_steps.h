// What several kinds of mission cards do alike. Only for them.
#pragma once

#include "data/weapon_bute.h"
#include "engine/types.h"
#include "modes/kings/cards/mission_card.h"
#include "modes/kings/map_point.h"

#include <string_view>
#include <vector>

inline constexpr CardLoadout kNoGrenades{
    .m_nItems = {CardLoadout::kKeep, CardLoadout::kKeep, CardLoadout::kKeep, CardLoadout::kEmpty, CardLoadout::kEmpty,
                 CardLoadout::kEmpty, CardLoadout::kKeep, CardLoadout::kKeep},
    .m_nWeaponSlot = kTargetSlotPrimary,
    .m_bKnife = true};
inline constexpr CardLoadout kOnlyBlade{
    .m_nItems = {CardLoadout::kEmpty, CardLoadout::kEmpty, CardLoadout::kKeep, CardLoadout::kEmpty, CardLoadout::kEmpty,
                 CardLoadout::kEmpty, CardLoadout::kKeep, CardLoadout::kKeep},
    .m_nWeaponSlot = kTargetSlotMelee};

// What the level has for a mission.

const KingsMapPointRecord* FindMissionPoint(int point);  ///< reports one that is missing

/// Objects whose names end in the number: the first ones, at most so many.
std::vector<HOBJECT> FindMissionObjects(std::string_view name, int number, std::size_t most);
/// The same where the mission can't do without. Reports it when there are none.
std::vector<HOBJECT> NeedMissionObjects(std::string_view name, int number, std::size_t most);
void ShowMissionObject(HOBJECT object, bool shown);  ///< what isn't shown is in nobody's way
/// Tells all clients where one jumps higher, also if that is nowhere.
void SendJumpSpots(int set, std::size_t most);
