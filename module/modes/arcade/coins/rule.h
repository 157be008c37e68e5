// The coin mode: everybody for himself gathers coins, and is paid more for each chain of five. Late in the match there
// are gold coins, which double what the others are worth.
#pragma once

#include "modes/arcade/coins/manager.h"
#include "modes/arcade/coins/player.h"
#include "modes/arcade/gathering/rule.h"

#include <cstdint>
#include <optional>

enum GoldCoinPhase : int {
    kGoldCoinsNone = 0,
    kGoldCoinsAnnounced = 1,
    kGoldCoinsLaid = 2,
    kGoldCoinsSoon = 3,
    kGoldCoinsPause = 5,
};

struct CoinMatch {
    int m_nGoldScore = 0;  ///< of the leader, in a match for points: then gold coins are announced
    int m_nGoldTime = 0;   ///< seconds that are left, in a match for time
    int m_eGoldPhase = kGoldCoinsNone;
    std::uint32_t m_nGoldStart = 0, m_nGoldWait = 0;  ///< clock and milliseconds, of the phase
};

class GameRule_CoinMode : public RuleOfMatch<GatheringRule, CoinMatch> {
public:
    static GameRule_CoinMode& GetInstance();

    const char* GetPlayerClass() override { return "GamePlayer_CoinMode"; }
    void StartMatch() override;
    void BroadcastScores();

    // Clients. Bodies: requests.cpp

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) override;

    CCoinManager m_Coins;  ///< its points belong to the level

private:
    // rule.cpp

    Flock& GetFlock() override { return m_Coins; }
    int GetPointKind(int type) const override { return type != 0 ? kCoinGold : kCoinNormal; }
    void ReadRoom() override;
    void UpdateSecond() override { BroadcastScores(); }
    void UpdatePlay() override;
    bool IsGoalReached() const;
    void UpdateGoldPhase();
    void SetGoldPhase(int phase);
    std::optional<Gathered> GetGathered(int slot) const override;
    int GetEP(int slot) const override;
    void AnnounceGameOver() override;
    void FillResults(GAMEPROTO_SS_GAMEEND& report) const override;

    // requests.cpp

    void SendGoal(HCLIENT client) const;
    void SendRespawnPoints(HCLIENT client) const;
    int GetHeadStart(std::uint8_t newcomer) const;
};
