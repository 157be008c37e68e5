// BrokenStation in its hard form: elites come, the core recovers between the rounds, a door opens before the fifth one,
// and who keeps most of the core is a hero.
#pragma once

#include "modes/defence/rule.h"
#include "modes/defence/station_hard/replication.h"

#include <vector>

/// What all players may get when an elite is killed. Each threshold is the chance in percent of its buff and of those
/// before it.
struct EliteKillRandomBuff {
    enum Type : int { kNone = -1, kFuel = 0, kSpeed = 1, kAmmunition = 2 };

    void Read();  ///< from the scripts
    Type Draw() const;

    int m_nFuelThreshold = 0, m_nSpeedThreshold = 0, m_nAmmunitionThreshold = 0;
    int m_nFuel = 0;
    float m_fSpeedTime = 0;  ///< seconds
};

/// What belongs to one match.
struct HardStationMatch {
    std::vector<float> m_RecoveryRates;  ///< share of the core's limit that comes back after each round, from 1 on
    float m_fRecoveryCountdown = 0;      ///< seconds until it does
    int m_nRecoveryAmount = 0;           ///< 0: nothing is to come back
    EliteKillRandomBuff m_Buff;
    bool m_bHeroClear = false;
    AI2ModeReplicationServerAgent m_Replication;
};

class CGameRuleAI2Mode_BrokenStationHard : public RuleOfMatch<CGameRuleAI2Mode, HardStationMatch> {
public:
    CGameRuleAI2Mode_BrokenStationHard() { m_strMapName = "BrokenStationHard"; }

    const char* GetPlayerClass() override { return "CAI2PlayerController_BrokenStationHard"; }
    void StartMatch() override;
    void Update(float seconds) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnGameStateBegin(int state) override;
    void OnGameStateEnd(int state) override;
    const AI2RuleKeys& GetKeys() const override;
    void ReadMaxRound() override;
    void SendRoundStart() override;
    bool UpdateLevelEnd(float seconds) override;
    void FillGameEnd(GAMEPROTO_SS_GAMEEND& report) override;
    std::unique_ptr<AI2FarmingManager> CreateFarmingManager() override;
    std::unique_ptr<AI2ClearRewardManager> CreateClearRewardManager() override;

    /// For elites that die: the rule rewards the players, unless it has got through or nobody has killed it.
    static void SendEliteKilledNotice(const AI2ServerObject& elite, const CCharacter* killer);

protected:
    const std::map<std::string, int>& GetKinds() const override;
    bool IsCountedKind(const std::string& kind) const override { return kind != "Crawler" && kind != "EliteCrawler"; }

private:
    void SendRecoveryRates(HCLIENT client) const;  ///< null: to all, as in the next one
    void SendHeroGuide(HCLIENT client) const;      ///< how much of the core a hero keeps
    int GetRecoveryAmount() const;                 ///< for the round that is over
    void UpdateRecovery(float seconds);
    void OnEliteKilled(HOBJECT elite, HOBJECT killer);
    void GiveBuff(EliteKillRandomBuff::Type type) const;
};
