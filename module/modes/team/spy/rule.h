// The rule of the spy match. Each team may have a spy among the others, who wears the looks and the call name of the
// other spy; nobody is known by his own name. The rule runs the rounds itself, inside a single one of the round
// manager.
#pragma once

#include "equipment/distribution_box.h"
#include "modes/team/objectives.h"
#include "modes/team/spy/call_names.h"
#include "modes/team/spy/start_points.h"
#include "modes/team/spy/user_info.h"
#include "rules/game_rule.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>

namespace Spy {

/// The map's script says them. Seconds, but for the last one.
struct SpyRuleSettings {
    float m_fRoundPlayTime = 180;
    float m_fRoundWaitTime = 5;
    float m_fActivityWaitTime = 25;
    float m_fStatisticsWaitTime = 0;
    std::uint16_t m_nBombWeapon = kNoWeapon;  ///< kNoWeapon: there is no bomb
};

enum class RuleState { Idle, RoundStarts, Round, RoundOver, BetweenRounds, BeforeGameEnd, GameEnds };

struct SpyMatch {
    RuleState m_nState = RuleState::Idle;
    int m_nRound = 0;    ///< from 1
    float m_fTimer = 0;  ///< what is left of the round, or of the wait after it
    TimeController m_StatisticsDelay;
    bool m_bStatisticsShown = false;  ///< in this wait

    std::unique_ptr<GameStartPoint_Spy> m_pStartPoints = std::make_unique<GameStartPoint_Spy>();
    std::array<std::optional<SpyUserInfo>, kMaxPlayers> m_Users;    ///< of the round, by slot
    std::array<std::optional<SpyScoreInfo>, kMaxPlayers> m_Scores;  ///< of the match, by slot
    CallNumbers m_CallNumbers;

    struct LivingPlayers {
        int m_nRegulars = 0;
        int m_nSpies = 0;
        int GetCount() const { return m_nRegulars + m_nSpies; }
    };
    std::array<LivingPlayers, 2> m_Living;  ///< by team, as they were last counted

    struct TakenBox {
        CDistributionBox m_Box;
        std::uint32_t m_nTime = 0;  ///< clock, ms
    };
    std::map<int, TakenBox> m_TakenBoxes;  ///< by number

    bool m_bBombPlanted = false;
    std::optional<bool> m_bExploded;  ///< how the bomb has decided the round

    bool m_bHasSpies = false;
    bool m_bActivityBegun = false;
    float m_fActivityTime = 0;  ///< until it begins
};

class GameRule_Spy : public RuleOfMatch<GameRule, SpyMatch> {
public:
    static GameRule_Spy& GetInstance();

    // The course of the match.

    const char* GetPlayerClass() override { return "SpyPlayerCtrlr"; }
    std::unique_ptr<Event::RoundEndBase> GetRoundEndCondition() override;  ///< never met
    GameStartPoint* GetGameStartPoint(GameStartPoint*) override { return m_pStartPoints.get(); }
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnServerTerm() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    bool CheckGameOver() override;
    bool FilterRoundInProgress(bool) override { return m_nState == RuleState::Round; }
    bool FilterFlag98(bool) override { return m_nState != RuleState::Round; }
    float GetSpyRate() override { return m_Settings.m_fRoundPlayTime - m_fTimer; }

    // Who takes part, and what he is called. Bodies: users.cpp

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnQuestResult(HOBJECT player, int kind, Quest::Result result);

    // The spies, and what exposes them. Bodies: exposure.cpp

    void DecideSpy(std::uint8_t player, bool isSpy, std::uint8_t partner);  ///< from the start points
    void OnSpyStateChanged(std::uint8_t player, SpyState state);            ///< from the player himself
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;

    // Bodies: game_end.cpp

    void EndGame() override;

private:
    // rule.cpp

    void UpdateRound(float seconds);
    void UpdateWait(float seconds);
    bool IsTimeOver(float seconds);  ///< takes them off the timer
    void StartNextRound();
    bool IsTeamOut();
    void CountLivingPlayers();

    // objective.cpp

    void CreateObjectives();
    void OnBombEvent(TeamMatch::DemolitionOperation::Event event, int userNumber);

    // users.cpp

    SpyUserInfo* FindUser(std::uint8_t player);
    SpyUserInfo* FindUser(HOBJECT character);             ///< null for none, also when there is no object
    SpyScoreInfo& GetScore(const CCharacter& character);  ///< a new one at first
    SpyUserInfo& AddUser(const CCharacter& character);
    void RenewUsers();
    void DealCallNames();
    void SendScoreTable(HCLIENT client) const;  ///< null: to all, like the next one

    // exposure.cpp

    void UpdateActivity(float seconds);
    void SendActivityInfo(HCLIENT client) const;  ///< null: to all
    void ExposeLastPlayers();
    void ReportSpies() const;

    // round_end.cpp

    void EndRound();
    std::uint8_t GetRoundWinner() const;
    void EndRoundOf(SpyUserInfo& user, std::uint8_t winner);

    // game_end.cpp

    void FillReportOf(std::uint8_t player, std::uint8_t winner, GAMEPROTO_SS_GAMEEND& report) const;

    // Of the world.
    SpyRuleSettings m_Settings;
    CallNamePatterns m_CallNames;
    TeamMatch::OperationalObjectivesManager m_Objectives;
};

}  // namespace Spy
