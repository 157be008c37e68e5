// Soccer: two teams, a ball and two goals, on maps of their own. Whoever has the ball carries or kicks it. A client
// simulates the flight of a ball that nobody carries: that of the player who let go of it.
#pragma once

#include "rules/game_rule.h"
#include "shell/numbers.h"
#include "world/start_point.h"

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class CSoccerBall;

/// How play goes on after a goal. A match starts with the countdown. Everybody outside asks for the number.
enum SoccerPhase : int {
    kSoccerPlay = 0,
    kSoccerGoal = 1,
    kSoccerCelebration = 2,
    kSoccerFade = 3,
    kSoccerNewStart = 4,
    kSoccerCountdown = 5,  ///< to the kick-off
    kSoccerKickOff = 6,
};

enum SoccerBallState : int { kBallCarried = 0, kBallLoose = 1, kBallAtRest = 2 };

struct SoccerMatch {
    int m_ePhase = kSoccerPlay;
    std::uint32_t m_nPhaseStart = 0;  ///< clock; in the countdown of its last second
    int m_nCountdown = 5;
    bool m_bGoal = false;  ///< from a goal until all are back at their starts
    std::uint8_t m_nScorer = kNoPlayer;
    std::uint8_t m_nScorerTeam = kNoTeam;

    int m_eBallState = kBallAtRest;
    std::uint32_t m_nBallStateStart = 0;    ///< clock
    std::uint8_t m_nReleaser = kNoPlayer;   ///< who let go of the ball last
    std::uint8_t m_nBallMover = kNoPlayer;  ///< whose client simulates it
    LTVector m_vBallVelocity;
    LTVector m_vReleased;  ///< where he let go of it
    std::uint32_t m_nReleaseTime = 0;
    std::optional<std::uint32_t> m_nClaimDue;  ///< clock when his goal counts

    // Of the level, looked up at each round's start.
    HOBJECT m_hBall;
    std::array<HOBJECT, 2> m_hGoals;  ///< where team 0 scores, and where all others do
    std::vector<StartPlace> m_Starts;
    bool m_bUseStarts = false;  ///< instead of the usual ones
};

class GameRule_SoccerMode : public RuleOfMatch<GameRule, SoccerMatch> {
public:
    static GameRule_SoccerMode& GetInstance();

    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void OnRoundEnd(RoundResult& result) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    bool CanRespawn(CPlayerObj* player) override;
    int GetRespawnPointIndex() override { return m_ePhase; }
    bool AllowClientRequest65() override { return false; }
    bool CanPlayAnimation(CCharacter* character, int slot) override;

    bool RecordGoal(std::uint8_t player);  ///< false between rounds, and before play goes on after another one
    CSoccerBall* GetBall() const;
    bool IsInGoalOf(std::uint8_t team, const LTVector& ball) const;  ///< where it scores; never when the level has none
    void ResetBall();

private:
    void StartCountdown();
    void Count();
    void AnnounceGoal();
    void RewardGoal();
    void StartAgain();
    bool HasPassed(std::uint32_t milliseconds) const;
    void SetPhase(int phase);
    void CountClaimedGoal();
    void TellOfBall(HCLIENT client) const;
};

GameRule_SoccerMode* GetSoccerModeRule();           ///< null in all other modes
void TellOfMissingObject(const std::string& name);  ///< in the first round of a match
