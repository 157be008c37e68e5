// What everybody has heard of the players' deeds, to compare it with the report.
#pragma once

#include "data/weapon_bute.h"
#include "host/made_up_player.h"
#include "protocol/ai.h"
#include "protocol/notices.h"
#include "protocol/player.h"
#include "protocol/round.h"
#include "tests/support/match_fixture.h"

#include <array>
#include <bitset>
#include <ostream>

// Adds up kills, deaths, assists and won rounds for each slot from the messages that clients get.
// Tally::Hear takes the messages one by one and in their order, since two pieces of state depend
// on it: inRound gathers who has respawned since the last round's end, and isPause holds back
// kills and deaths until the next round starts.
struct Deeds {
    int kills = 0, deaths = 0, assists = 0;
    int rounds = 0;  ///< won
    bool operator==(const Deeds&) const = default;
    friend std::ostream& operator<<(std::ostream& out, const Deeds& deeds) {
        return out << deeds.kills << " kills, " << deeds.deaths << " deaths, " << deeds.assists << " assists, "
                   << deeds.rounds << " rounds";
    }
};

struct Tally {
    std::array<Deeds, kMaxPlayers> players;
    // Dying doesn't take anybody out of it, so the dead share in the win of their team.
    std::bitset<kMaxPlayers> inRound;  ///< who has lived in it
    bool isPause = false;

    void Hear(std::uint32_t number, MessageReader message, bool hasTeams) {
        using host::Read;
        switch (number) {
            case MSG_SC_PLAYERRESPAWN: inRound.set(Read<GAMEPROTO_SC_PLAYERRESPAWN>(message).m_nPlayer); break;
            case MSG_SC_PLAYEROUT: inRound.reset(Read<GAMEPROTO_SC_PLAYEROUT>(message).m_nPlayer); break;
            case MSG_SC_ROUNDSTART: isPause = false; break;
            case MSG_SC_ROUNDEND: {
                const int winner = Read<GAMEPROTO_SC_ROUNDEND>(message).m_nWinner;
                // The condition adds 0 or 1. If the winner is no slot's team, nobody gains a
                // round.
                for (int slot = 0; slot < kMaxPlayers; ++slot)
                    players[slot].rounds += inRound.test(slot) && TeamOfSlot(slot) == winner;
                inRound.reset();
                isPause = true;
                break;
            }
            case MSG_SC_PLAYERDIE:
            case MSG_SC_PLAYERNODIE: {
                const auto death = Read<GAMEPROTO_SC_PLAYERDIE>(message);
                const int attacker = death.m_nAttacker, victim = death.m_nVictim;
                if (isPause) break;  // then nothing counts
                // The victim isn't looked at here: the attacker gets a kill and no slot a death.
                if (death.m_nAIIndex >= 0) {
                    CountKill(attacker);
                } else if (IsSlot(victim)) {
                    const WeaponBute* const weapon = GetWeaponBute(death.m_nWeaponId);
                    const bool isByBomb = weapon && weapon->TargetSlot == kTargetSlotBomb;
                    if (!isByBomb) ++players[victim].deaths;  // nobody is to blame for those
                    // Killing a teammate is no kill, and neither is killing oneself: with teams,
                    // slot 3 killed by slot 3 compares equal teams and gets only the death.
                    if (hasTeams ? TeamOfSlot(attacker) != TeamOfSlot(victim) : attacker != victim) CountKill(attacker);
                }
                break;
            }
            // Unlike the deaths above, these count during the pause too.
            case MSG_SC_WAVE_AI_DIE: CountKill(Read<GAMEPROTO_SC_WAVE_AI_DIE>(message).m_nKiller); break;
            case MSG_SC_TEAMMATCH_ASSIST_NOTIFY: ++players.at(Read<PlayerNotice>(message).m_nPlayer).assists; break;
        }
    }

private:
    void CountKill(int killer) {
        // A number that is no slot is dropped, so callers may pass on whatever the message holds.
        if (IsSlot(killer)) ++players[killer].kills;
    }
};
