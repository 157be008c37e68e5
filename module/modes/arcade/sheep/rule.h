// The sheep mode: everybody for himself gathers sheep, which follow him and earn him points each second. Late in the
// match gold sheep come, and in its last minute all guns go.
#pragma once

#include "modes/arcade/sheep/manager.h"
#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class GamePlayer_SheepMode;
class GameStartPoint_Sheep;

enum SheepMinigame : int {
    kNoMinigame = -1,
    kMinigameGold = 1,    ///< only gold sheep, and only the sheep weapon
    kMinigameWanted = 2,  ///< the best are hunted
};

enum SheepState : int { kSheepIdle = 0, kSheepPlay = 1, kSheepGameOver = 2, kSheepWait = 3, kSheepReport = 4 };

enum GoldPhase : int { kNoGold = 0, kGoldAnnounced = 1, kGoldSoon = 2, kGoldLaid = 3 };

struct SheepMatch {
    // What the room and the scripts say. The match is for time or for points, and others have neither gold nor curses.
    int m_nGoal = 9'000'000;
    int m_nRoundTime = 0;  ///< seconds
    int m_nGoldTime = 0;   ///< seconds that are left when gold sheep are announced
    int m_nGoldScore = 0;  ///< of the leader
    int m_nFinalTime = 0;
    int m_nFinalScore = 0;
    std::vector<int> m_CurseTimes, m_CurseScores;  ///< at which the next one comes
    int m_nWolfDeaths = 0;                         ///< after so many one comes back as a wolf

    bool m_bStarted = false;
    int m_eState = kSheepIdle;
    float m_fReportCountdown = 0;  ///< seconds
    std::uint32_t m_nScoreTime = 0;
    std::array<int, kMaxPlayers> m_anScore{};  ///< as all know them
    std::array<int, kMaxPlayers> m_anMinigameBase{};
    std::uint8_t m_nLeader = kNoPlayer;
    std::uint8_t m_nBestCollector = kNoPlayer;
    std::uint8_t m_nBestThief = kNoPlayer;

    int m_eGoldPhase = kNoGold;
    std::uint32_t m_nGoldDeadline = 0;

    bool m_bFinalPhase = false;
    int m_nMinigame = kNoMinigame;
    std::vector<std::uint8_t> m_Wanted;
    int m_nFinalPlayers = 0;
    std::uint32_t m_nFinalStart = 0, m_nMatchEnd = 0;
};

class GameRule_SheepMode : public RuleOfMatch<GameRule, SheepMatch> {
public:
    GameRule_SheepMode();
    ~GameRule_SheepMode() override;
    static GameRule_SheepMode& GetInstance();

    // Worlds, matches and their course. Bodies: rule.cpp

    const char* GetPlayerClass() override { return "GamePlayer_SheepMode"; }
    GameStartPoint* GetGameStartPoint(GameStartPoint* usual) override;
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnServerTerm() override { OnWorldStarting(); }
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void HandOver(RoomExtInfo& match) override;
    void TakeOver(const RoomExtInfo& match) override;

    bool IsGoldMinigame() const { return m_bFinalPhase && m_nMinigame == kMinigameGold; }

    // Clients, hits and deaths. Bodies: requests.cpp

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) override;
    void OnRespawnLoadout(CCharacter* character) override;
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;

    // Bodies: results.cpp

    void OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) override;

    CSheepManager m_Sheep;  ///< its points belong to the level

private:
    // rule.cpp

    void ReadRoom();
    void UpdatePlay();
    void UpdateCurses(int secondsLeft);
    void UpdateGoldPhase(int secondsLeft);
    void SetGoldPhase(int phase);
    void SetState(int state);
    int GetLeaderScore() const { return m_nLeader < kMaxPlayers ? m_anScore[m_nLeader] : 0; }

    // requests.cpp

    void OnSheepRequest(GamePlayer_SheepMode& player, MessageReader message);
    void CurseHigherScorers(const GamePlayer_SheepMode& taker);
    void SendGoal(HCLIENT client) const;
    void SendPoints(HCLIENT client) const;

    // minigames.cpp

    void CheckFinalPhase(int secondsLeft);
    void EnterFinalPhase();
    void StartGoldMinigame();
    void StartWantedMinigame();
    bool HasLiveWanted() const;
    void RewardWanted();
    void SendWantedList() const;

    // results.cpp

    void UpdateScores(bool final);
    std::vector<std::uint8_t> RankPlayers() const;  ///< the best first
    void SendScores() const;
    void AnnounceGameOver();
    void SendReport() const;

    std::unique_ptr<GameStartPoint_Sheep> m_pStartPoints;  ///< of the world
};
