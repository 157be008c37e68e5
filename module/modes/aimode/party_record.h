// What each player of a party has, as it goes along to another server: in the records of teams behind his own.
#pragma once

#include "engine/types.h"
#include "rules/ai_levels.h"
#include "rules/resume.h"
#include "shell/room_info.h"

#include <array>
#include <cstdint>
#include <span>

template <class Value>
struct PartyRecord {
    static constexpr int kFirstFreeTeam = 2;  ///< behind the monsters and the party

    /// `get(slot)` answers what he has.
    template <class Get>
    static void HandOver(RoomExtInfo& match, Get&& get) {
        Values values{};
        for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) values[slot - kFirstAIModeSlot] = get(slot);
        HandOverTotals(match, kFirstFreeTeam, std::as_bytes(std::span(values)));
    }

    /// `take(user, value)` hears of everybody by his user number.
    template <class Take>
    static void TakeOver(const RoomExtInfo& match, Take&& take) {
        Values values{};
        TakeOverTotals(match, kFirstFreeTeam, std::as_writable_bytes(std::span(values)));
        for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
            if (const int user = match.tSlot[slot].nUserNumber; user != 0) take(user, values[slot - kFirstAIModeSlot]);
    }

private:
    using Values = std::array<Value, kLastAIModeSlot - kFirstAIModeSlot + 1>;
    static_assert(sizeof(Values) <= (kMaxPlayers - kFirstFreeTeam) * sizeof(ResumedTeam::nWinStreak));
};
