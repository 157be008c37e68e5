// Who fights on which side, and what each side has reached.
#pragma once

#include "shell/numbers.h"

#include <array>
#include <cstdint>

/// Teams and player slots are bytes. An operation on a team beyond the team count, or on a slot above 15, changes
/// nothing and answers 0.
class CRoundTeamTable {
public:
    struct Team {
        int m_nPlayers = 0;
        int m_nLivingPlayers = 0;  ///< players who are in the world, alive or not
        int m_nRoundWins = 0;      ///< also the team's score in kill-goal matches
        int m_nWinStreak = 0;
        int m_nDeaths = 0;        ///< the team's own dead
        int m_nRoundDeaths = 0;   ///< kills of this round, counted for the killer's team
        int m_nExtraCounter = 0;  ///< rounds won without a loss
    };

    struct Slot {
        std::uint8_t m_nTeam = kNoTeam;
        std::uint8_t m_nPendingTeam = kNoTeam;  ///< he changes there at the next round start
        bool m_bCountedPlayer = false;          ///< among the players of his team: whoever has his place may change
        bool m_bCountedLiving = false;
        float m_fJoinTime = 0;  ///< engine time when he got his team
    };

    // Players.

    void SetTeamCount(int count);  ///< 2 to 16, others are ignored
    /// kNoTeam looks for the smallest team. False: that team has too many players already, unless `force` is set.
    /// Whoever has a team is removed from it first.
    bool AssignTeam(std::uint8_t slot, std::uint8_t team, bool force = false);
    void RemovePlayerFromTeam(std::uint8_t slot);
    void MarkAlive(std::uint8_t slot);  ///< counts him among his team's living players, once
    std::uint8_t GetTeamOfPlayer(std::uint8_t slot) const {
        return slot < m_Slots.size() ? m_Slots[slot].m_nTeam : kNoTeam;
    }
    int GetTeamPlayerCount(std::uint8_t team) const { return team < m_Teams.size() ? m_Teams[team].m_nPlayers : 0; }
    int CountTeamsWithPlayers() const;
    bool HasEnoughLiveTeams() const;  ///< two, in the AI modes one
    void ApplyPendingTeams();         ///< at every round start; also starts the round's counters anew

    // What teams reach.

    void AddRoundWin(std::uint8_t team) { AddRoundWins(team, 1); }  ///< ends the other teams' streaks
    void AddRoundWins(std::uint8_t team, int count);
    void RemoveRoundWin(std::uint8_t team);
    void RoundDraw();  ///< a win for every team
    int GetRoundWins(std::uint8_t team) const { return IsValidTeam(team) ? m_Teams[team].m_nRoundWins : 0; }
    int GetWinStreak(std::uint8_t team) const { return IsValidTeam(team) ? m_Teams[team].m_nWinStreak : 0; }
    int GetMaxRoundWins() const;
    void AddRoundDeath(std::uint8_t team) { AddRoundDeaths(team, 1); }
    void AddRoundDeaths(std::uint8_t team, int count);
    int GetRoundDeaths(std::uint8_t team) const { return IsValidTeam(team) ? m_Teams[team].m_nRoundDeaths : 0; }
    void AddDeath(std::uint8_t team);
    int GetDeaths(std::uint8_t team) const { return IsValidTeam(team) ? m_Teams[team].m_nDeaths : 0; }
    void AddExtraCounter(std::uint8_t team);
    int GetExtraCounter(std::uint8_t team) const { return IsValidTeam(team) ? m_Teams[team].m_nExtraCounter : 0; }
    void SetTeamRecord(std::uint8_t team, int roundWins, int winStreak, int deaths, int roundDeaths);
    void IncTeamCounterByte(std::uint8_t team);  ///< rounds won in the transformation modes, for teams 0 and 1
    int GetTeamCounterByte(std::uint8_t team) const { return team < 2 ? m_anTeamCounter[team] : 0; }
    void AddObjective(std::uint8_t team);  ///< bombs, goals; every team but 0 shares the second counter
    int GetObjective(std::uint8_t team) const { return IsValidTeam(team) ? m_anObjective[team == 0 ? 0 : 1] : 0; }

    // The gauge of kGameTypeNano3, one for the match, and the stage after which a human boss may appear
    // (kGameTypeZeda4Expansion, kGameTypeZeda4).

    float GetGauge() const { return m_fGauge; }
    void AdvanceGauge();
    void InitStage(int charactersInPlay, int transformed);
    void AdvanceStage();
    void StepBackStage();
    void SendStageInfo();
    bool IsStageComplete() const { return m_bStageActive && m_nStageSteps >= m_nClampedStage; }
    int GetStageTableValue() const;

    bool IsValidTeam(std::uint8_t team) const { return team < kMaxPlayers && team < m_nTeamCount; }

    int m_nTeamCount = 2;
    int m_nAssignmentMode = 0;  ///< 0 takes everybody where he asks to go, others keep the teams balanced
    std::array<Slot, kMaxPlayers> m_Slots;
    std::array<Team, kMaxPlayers> m_Teams;
    std::array<std::int8_t, 2> m_anTeamCounter{};
    std::array<int, 2> m_anObjective{};

    float m_fGauge = 0;
    int m_nGaugeStep = 0;     ///< place in the room's list of steps
    int m_nStageCounter = 0;  ///< row of host table 44
    int m_nStageMinimum = 5;
    int m_nStageMaximum = 10;
    bool m_bStageActive = false;
    int m_nStage = 0;
    int m_nClampedStage = 0;
    int m_nStageSteps = 0;
};

void SendTeamScoresToSpectatingServer();
