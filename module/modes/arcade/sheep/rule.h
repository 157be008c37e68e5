// The sheep mode: everybody for himself gathers sheep, which follow him and earn him points each second. Late in the
// match gold sheep come, and in its last minute all guns go.
#pragma once

#include "modes/arcade/gathering/rule.h"
#include "modes/arcade/sheep/manager.h"

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

class GamePlayer_SheepMode;

inline constexpr int kPlainSheepMap = 177;  ///< without wolves, curses and a last game

enum SheepMinigame : int {
    kNoMinigame = -1,
    kMinigameGold = 1,    ///< only gold sheep, and only the sheep weapon
    kMinigameWanted = 2,  ///< the best are hunted
};

enum GoldPhase : int { kNoGold = 0, kGoldAnnounced = 1, kGoldSoon = 2, kGoldLaid = 3 };

struct SheepMatch {
    // What the room and the scripts say. The match is for time or for points, and others have neither gold nor curses.
    int m_nGoldTime = 0;   ///< seconds that are left when gold sheep are announced
    int m_nGoldScore = 0;  ///< of the leader
    int m_nFinalTime = 0;
    int m_nFinalScore = 0;
    std::vector<int> m_CurseTimes, m_CurseScores;  ///< at which the next one comes
    int m_nWolfDeaths = 0;                         ///< after so many one comes back as a wolf

    std::array<int, kMaxPlayers> m_anMinigameBase{};
    int m_eGoldPhase = kNoGold;
    std::uint32_t m_nGoldDeadline = 0;

    bool m_bFinalPhase = false;
    int m_nMinigame = kNoMinigame;
    std::vector<std::uint8_t> m_Wanted;
    int m_nFinalPlayers = 0;
    std::uint32_t m_nFinalStart = 0, m_nMatchEnd = 0;
};

class GameRule_SheepMode : public RuleOfMatch<GatheringRule, SheepMatch> {
public:
    static GameRule_SheepMode& GetInstance();

    // Worlds, matches and their course.

    const char* GetPlayerClass() override { return "GamePlayer_SheepMode"; }
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;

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
    Flock& GetFlock() override { return m_Sheep; }

    // rule.cpp

    void ReadRoom() override;
    void UpdateSecond() override;
    void UpdatePlay() override;
    void UpdateCurses(int secondsLeft);
    void UpdateGoldPhase(int secondsLeft);
    void SetGoldPhase(int phase);

    // requests.cpp

    void CurseHigherScorers(const GamePlayer_SheepMode& taker);
    void SendGoal(HCLIENT client) const;
    void SendRespawnPoints(HCLIENT client) const;

    // minigames.cpp

    void CheckFinalPhase(int secondsLeft);
    void EnterFinalPhase();
    void StartGoldMinigame();
    void StartWantedMinigame();
    bool HasLiveWanted() const;
    void RewardWanted();
    void SendWantedList() const;

    // results.cpp

    std::optional<Gathered> GetGathered(int slot) const override;
    int GetEP(int slot) const override;
    void UpdateScores(bool final);
    std::vector<std::uint8_t> RankPlayers() const;  ///< the best first
    void BroadcastScores() const;
    void AnnounceGameOver() override;
    void FillResults(GAMEPROTO_SS_GAMEEND& report) const override;
};
