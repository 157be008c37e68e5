// What the sheep and the coin mode do alike: everybody for himself gathers what lies in the level, and when the time is
// up the rule itself names the best and ends the match.
#pragma once

#include "modes/arcade/gathering/flock.h"
#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <limits>
#include <memory>
#include <optional>
#include <string_view>

class GameStartPoint_Sheep;
struct GAMEPROTO_SS_GAMEEND;

enum GatheringState : int {
    kGatheringIdle = 0,
    kGatheringPlay = 1,
    kGatheringOver = 2,
    kGatheringWait = 3,
    kGatheringReport = 4
};

inline constexpr int kWinByScore = 13;  ///< of such a room, beside kWinByTime

struct GatheringMatch {
    int m_nGoal = 9'000'000;
    int m_nRoundTime = 0;  ///< seconds

    bool m_bStarted = false;
    int m_eState = kGatheringIdle;
    float m_fReportCountdown = 0;              ///< seconds
    std::uint32_t m_nScoreTime = 0;            ///< when all last heard the scores
    std::array<int, kMaxPlayers> m_anScore{};  ///< as all know them
    std::uint8_t m_nLeader = kNoPlayer;
    std::uint8_t m_nBestCollector = kNoPlayer;
    std::uint8_t m_nBestThief = kNoPlayer;
    float m_fDecisionTime = std::numeric_limits<float>::max();  ///< of the match clock. Who comes later earns nothing
};

/// By one player.
struct Gathered {
    int m_nScore = 0;
    int m_nPickedUp = 0;
    int m_nStolen = 0;
};

class GatheringRule : public RuleOfMatch<GameRule, GatheringMatch> {
public:
    GatheringRule();
    ~GatheringRule() override;

    GameStartPoint* GetGameStartPoint(GameStartPoint* usual) override;
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnServerTerm() override { OnWorldStarting(); }
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;  ///< the last player has left before SendReport

protected:
    virtual Flock& GetFlock() = 0;
    virtual int GetPointKind(int type) const { return type; }  ///< of a level's SheepRespawnPoint
    virtual void ReadRoom() = 0;                               ///< before each match
    virtual void UpdateSecond() = 0;                           ///< in each second of play: the scores
    virtual void UpdatePlay() = 0;                             ///< in each frame of it, after them
    virtual std::optional<Gathered> GetGathered(int slot) const = 0;
    virtual int GetEP(int slot) const = 0;  ///< of somebody who can earn
    virtual void AnnounceGameOver() = 0;
    virtual void FillResults(GAMEPROTO_SS_GAMEEND& report) const = 0;  ///< what only one of the modes reports

    void SetGameEndState(int state);
    int GetLeaderScore() const { return m_nLeader < kMaxPlayers ? m_anScore[m_nLeader] : 0; }
    void UpdateHonours();  ///< and the scores
    void ForgetLeaver(std::uint8_t player);
    void SendHonours(std::initializer_list<std::uint8_t> best) const;

private:
    int GetFinalEP(int slot) const;  ///< 0 until the match is decided
    void FillGathered(GAMEPROTO_SS_GAMEEND& report) const;
    void SendReport() const;
    bool IsLeftAlone() const;

    std::unique_ptr<GameStartPoint_Sheep> m_pStartPoints;  ///< of the world
};

/// Of a command in small letters. Takes the word off its front.
bool TakeWord(std::string_view& text, std::string_view word);
