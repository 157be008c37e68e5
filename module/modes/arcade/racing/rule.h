// The races: everybody rides a course full of tricks and monsters, and the first one who crosses the finish line ends
// the match for all.
#pragma once

#include "modes/aimode/ai_mode_rule.h"
#include "modes/arcade/racing/start_points.h"
#include "modes/arcade/racing/trick_gauge.h"

#include <array>
#include <cstdint>
#include <vector>

struct DeathReportMessage;

/// Who was there when the match began.
struct Racer {
    HOBJECT m_hPlayer;       ///< null: nobody with this slot
    int m_nCheckpoints = 0;  ///< that he has passed
    HOBJECT m_hLastCheckpoint;
    int m_nCombo = 0;  ///< monsters in a row
    float m_fComboTime = 0;
    CTrickGaugeSystem m_Gauge;
};

struct RacingMatch {
    std::array<Racer, kMaxPlayers> m_Racers;
    bool m_bIsFinish = false;
    float m_fFinishWait = 0;         ///< seconds since then
    std::uint32_t m_nStartTime = 0;  ///< milliseconds
    int m_nEarlyFinishes = 0;        ///< each counts like one more player, for the points
    int m_nWinner = -1;              ///< user number
};

class CGameRuleAIRacing : public RuleOfMatch<CGameRule_AIMode, RacingMatch> {
public:
    // rule.cpp

    GameStartPoint* GetGameStartPoint(GameStartPoint* usual) override { return &m_StartPoints; }
    void OnWorldStarting() override;
    void OnPostStartWorld() override {}
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) override;

    float GetRacingFactor61() override { return 0.35f; }
    float GetRacingFactor62() override { return 0.25f; }
    float GetRacingFactor63() override { return 0.25f; }
    void RacingHook73(HOBJECT player, int amount, int kind) override;
    bool RacingHook74(CCharacter* character) override;
    int RacingHook75(CCharacter* character) override;
    void RacingHook76(HCLIENT client, bool start, bool everybody, bool argument) override;
    void RacingHook77(HOBJECT player) override;
    bool RacingHook78() override { return false; }  // the rule reads the reports itself
    int GetBonusPerPlayerNum() override;

    Racer* FindRacer(HOBJECT player);  ///< null for who has come late

    // course.cpp: what the level tells, and what clients say of it

    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

    // race_end.cpp

    bool CheckGameOver() override { return m_bIsFinish; }
    void TouchFinishLine(HOBJECT object);
    void EndGame() override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;

private:
    void EnterRace(CCharacter& player);

    /// Answers what he gets, as the clients show it.
    int AddGamePoints(CCharacter& racer, int points, int kind, int trick);
    void OnCheckpoint(HOBJECT sender, int bonus, HOBJECT volume);
    void OnDeathReport(HOBJECT sender, const DeathReportMessage& death);
    void OnRaceMessage(HCLIENT client, std::uint32_t number, MessageReader body);
    template <class Trick, class Report>
    void OnTrick(CCharacter& racer, MessageReader message);
    void OnFlag(CCharacter& racer, MessageReader message);

    int GetRound(int slot) const;  ///< gates that count, for the report
    int CountGates() const;        ///< the last one is the finish

    std::vector<HOBJECT> m_Checkpoints;  ///< of the level
    GameStartPoint_Racing m_StartPoints;
};

/// What a racer rides, as the match report has it.
enum Vehicle : std::uint8_t { kNoVehicle, kGoldSnowboard, kBike };
Vehicle GetVehicle(const UserInfo& user);
