// The escape with a VIP: team 1 brings him out, team 0 stops him. If he dies, a helicopter comes for team 0, who have
// to reach it.
#pragma once

#include "modes/arcade/counted_users.h"
#include "modes/arcade/escape/helicopter.h"
#include "modes/arcade/escape/regions.h"
#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <array>
#include <bitset>
#include <cstdint>

enum EscapeStage : std::uint16_t {
    kEscapeWaiting = 1,
    kEscapeVipMoves = 2,
    kEscapeVipEscaped = 3,
    kEscapeVipDead = 4,
    kEscapeExitOpen = 5,
    kEscapeRoundOver = 6,
};

/// What the report counts.
enum class EscapeEvent {
    VipKilled = 0,
    PlayerEscaped = 1,
    Team0LeftAlone = 2,  ///< and has won so
    Team1LeftAlone = 3,
    VipEscaped = 4,
    TimeOverAtExit = 5,
    TimeOverWaiting = 6,
};

/// What a round begins anew.
struct EscapeRound {
    bool m_bVipDead = false;
    bool m_bExitOpen = false;
    int m_nEscaped = 0;
    float m_fEscapePause = 0;  ///< seconds until somebody else may escape
    std::bitset<kMaxPlayers> m_AtExit;
};

struct EscapeMatch : EscapeRound {
    std::uint16_t m_nStage = 0;  ///< as the clients were told, like the next two
    std::uint8_t m_nStagePlayer = kNoPlayer;
    LTVector m_vStagePlace;
    std::bitset<kMaxPlayers> m_KnowsWayPoints;
    std::array<std::uint8_t, 7> m_anEvents{};
    CountedUsers m_CountedUsers;  ///< whose the next two are
    std::array<std::uint32_t, kMaxPlayers> m_anVipKills{};
    std::array<std::uint32_t, kMaxPlayers> m_anEscapes{};
};

class GameRule_EscapeTeamMatch : public RuleOfMatch<GameRule, EscapeMatch> {
public:
    static GameRule_EscapeTeamMatch& GetInstance();

    const char* GetPlayerClass() override { return "GamePlayer_EscapeTeamMatch"; }
    std::unique_ptr<AIServerObjectManager> CreateAIServerObjectManager() override;
    std::unique_ptr<Event::RoundEndBase> GetRoundEndCondition() override;

    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void OnRoundStart() override;
    void OnRoundEnd(RoundResult& result) override;
    void Update(float seconds) override;
    void UpdateEscapePhase() override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;

    bool CheckRoundEnd();  ///< true when it has ended the round

private:
    void AddRegions();
    void SpawnVip();
    void LetEscape();
    bool IsExitOpen() const;  ///< the helicopter takes people in
    bool EndRound(CRoundMgr& rounds, std::uint8_t winner, bool timeOver = false);
    void SetCountedUser(std::uint8_t player);
    void CountEvent(EscapeEvent event, std::uint8_t player = kNoPlayer);
    void SendStage(EscapeStage stage, std::uint8_t player = kNoPlayer, const LTVector& place = {});
    void TellStage(HCLIENT client) const;
    void SendWaypoints(HCLIENT client, std::uint8_t player);

    CRegionController m_Regions;
    CHelicopter_EscapeTeamMatch m_Helicopter;

    // Script values. Times in seconds.
    int m_nVipType = 0;    ///< row in host table 22
    int m_nVipWeapon = 0;  ///< weapon id
    int m_nEscapesToWin = 0;
    float m_fRoundTime = 0;
    float m_fEscapeTime = 0;  ///< from the VIP's death on
    float m_fExitTime = 0;    ///< what is left of it when the exit opens
    float m_fEscapeInterval = 0;
};
