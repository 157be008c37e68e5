// How far the two teams of a Wave match have come: their levels, the strength that gives their soldiers, and what the
// report counts. Teams other than 0 and 1 have nothing.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <vector>

class CCharacter;
struct PlayerReplicationInfo;

/// Of a team's soldiers.
struct WaveGrowth {
    std::int32_t m_nLevel = 0;  ///< 1 to 20; 0 for super soldiers
    std::int32_t m_nHP = 0;
    float m_fDamage = 0;
};

/// What a team buff adds, as parts of the whole.
struct WaveAIRates {
    float m_fDamageRate = 0;
    float m_fHPRate = 0;
};

class WaveTeamStats {
public:
    static WaveTeamStats& GetInstance();

    void Reset();  ///< at world start and at every new match

    // The players of a team, and its level.

    void AddMember(const PlayerReplicationInfo& player);
    void RemoveMember(const PlayerReplicationInfo& player);
    void ForgetMembers();  ///< their records go
    void RecomputeTeamLevel(int team);
    bool IsTeamEmpty(int team) const;  ///< false for no team
    int GetTeamLevel(int team) const;

    // Its soldiers.

    void SetSuper(int team);
    bool IsSuper(int team) const;
    const WaveGrowth& GetGrowthRecord(int team, bool super) const;
    int GetAIHealth(int team, bool super) const;
    float ScaleDamage(float damage, int team) const;
    int ScaleHP(int health, int team) const;
    void SetAIRates(int team, const WaveAIRates& rates);  ///< soldiers in play keep their share of health
    void ResetAIRates(int team);

    // Counters.

    void AddBomberCall(CCharacter* character);    ///< he has made a kill that counts for the team's next air strike
    void SendBomberCounts(HCLIENT client) const;  ///< null for all clients
    int GetBomberCount(int team) const;
    void AddStrikeCall(const CCharacter* character);  ///< he has called one
    int GetStrikeCalls(int slot) const;
    void ForgetStrikeCalls(int slot);  ///< its player leaves
    void AddDominatedCreep(int team, int kind);
    int GetDominatedCreeps(int team, int kind) const;

private:
    struct Team {
        std::vector<HOBJECT> m_Members;
        int m_nAverageLevel = 1;
        WaveGrowth m_Growth;
        WaveGrowth m_SuperGrowth;
        WaveAIRates m_Rates;
        bool m_bSuper = false;
        std::int32_t m_nBomberCount = 0;
        std::array<std::uint16_t, 2> m_nCreeps{};  ///< by kind: mortar, buff
    };

    Team* FindTeam(int team) { return IsTeam(team) ? &m_Team[team] : nullptr; }
    const Team* FindTeam(int team) const { return IsTeam(team) ? &m_Team[team] : nullptr; }
    static bool IsTeam(int team) { return team == 0 || team == 1; }
    WaveAIRates GetRates(int team) const;
    void UpdateGrowth(int team);

    std::array<Team, 2> m_Team;
    std::array<std::uint8_t, kMaxPlayers> m_byStrikeCalls{};
    WaveGrowth m_DefaultGrowth;
};
