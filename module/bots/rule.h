// The rules of the matches between people and bots: who has the most kills wins.
#pragma once

#include "bots/grenade_reports.h"
#include "bots/play_info.h"
#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <array>

struct BotMatch {
    std::array<float, kMaxPlayers> m_afProtection{};  ///< seconds that are left of it after a respawn, by slot
    BotPlayInfos m_Infos;
    BotMode::RuleProcessor_BotMode_Grenade m_Grenades;
};

/// kGameTypeBotDeathMatch.
class GameRule_AIBotTeamDeathMatch : public RuleOfMatch<GameRule, BotMatch> {
public:
    const char* GetPlayerClass() override { return "GamePlayer_AIBotMode"; }
    const char* GetAIClass() override { return "AIServerObject_Bot"; }

    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnRespawned(CCharacter* character) override;
    void OnPlayerFire(CCharacter* shooter, DamageStruct& hit) override;
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
};

/// kGameTypeBotMixedMatch: people and bots in both teams. Without people on one side the round is over.
class GameRule_AIBot_TDMix : public GameRule_AIBotTeamDeathMatch {
public:
    std::unique_ptr<Event::RoundEndBase> GetRoundEndCondition() override;
    void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) override;
    void OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
};
