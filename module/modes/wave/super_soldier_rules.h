// Two variants of the Wave mode in which levels don't come from experience.
#pragma once

#include "modes/wave/wave_rule.h"

#include <optional>

struct SuperSoldierMatch {
    std::int32_t m_nSuperLevel = 1;    ///< of all players, 1 to 20
    bool m_bFirstRespawnDone = false;  ///< kGameTypeSuperSoldierTM: the match has begun
    float m_fStartClock = 0;           ///< the same: round time that was left then, seconds
};

/// kGameTypeSuperSoldierTD: everybody's level grows with the match.
class SuperSoldierTDGameInfo : public RuleOfMatch<WaveGameInfo, SuperSoldierMatch> {
public:
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    float GetRespawnTime(int level, std::uint8_t player) override;
    bool CanWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
    void SetupJoiningPlayer(CCharacter& character, int mapKind) override;
    void SetupStartLevel(PlayerReplicationInfo& player, int mapKind) override;

protected:
    void ApplySuperSoldierLevel();
    virtual void UpdateLevelByTime();
    virtual bool ReportsMoreGamePoints() const { return true; }
};

/// kGameTypeSuperSoldierTM: everybody has the highest level, and bags change only while the round is young.
class SuperSoldierTMGameInfo : public SuperSoldierTDGameInfo {
public:
    void StartMatch() override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnRespawnLoadout(CCharacter* character) override;
    float GetRespawnTime(int level, std::uint8_t player) override;
    bool CanWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;
    void OnWearSack(CPlayerObj* player) override;
    int GetMaxHPForLevel(int level) override;
    void ApplyLevelUpHP(PlayerReplicationInfo& player) override;
    bool MayTakeCard(const CPlayerObj& player) const override;

protected:
    void UpdateLevelByTime() override {}
    bool ReportsMoreGamePoints() const override { return false; }

private:
    bool MayChangeCard(const CPlayerObj& player) const;

    std::optional<int> m_nHealth;  ///< of the highest level; the scripts are asked once a round
};
