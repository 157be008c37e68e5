// The rule of the Vazu6 match. Everybody begins a round as a soldier; then some become mutants and infect the others.
// The rule runs its rounds itself, inside a single one of the round manager.
#pragma once

#include "modes/nano/vazu6_controller.h"
#include "modes/nano/vazu6_start_points.h"
#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

class JumpStand;
struct GameEndImage;
struct UserInfo;

namespace Nano {

/// Who may hurt whom, and whom a hit infects. Bodies: vazu6_damage.cpp
class GameRuleMutator_Vazu6 : public GameRuleMutator {
public:
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
};

}  // namespace Nano

enum class Vazu6State { Idle, BeforeNanos, Round, RoundOver, BetweenRounds, BeforeGameEnd, GameEnds };

struct Vazu6Match {
    Vazu6State m_nState = Vazu6State::Idle;
    float m_fTimer = 0;  ///< seconds that are left of the state
    int m_nRound = 0;    ///< from 1
    int m_nRoundCount = 0;
    int m_nSoldiers = 0;  ///< in the round and not dead for good, like the next one
    int m_nNanos = 0;
    int m_nSoldierWins = 0;
    int m_nNanoWins = 0;
    bool m_bFirstEvent = false;  ///< the round's first infection or death was announced
    /// By slot. Shared, so that one who leaves in the middle of something lives until it is done.
    std::array<std::shared_ptr<Nano::GamePlayerController_Vazu6>, kMaxPlayers> m_Controllers;
};

class GameRule_Vazu6 : public RuleOfMatch<GameRule, Vazu6Match> {
public:
    using Controller = std::shared_ptr<Nano::GamePlayerController_Vazu6>;

    static GameRule_Vazu6& GetInstance();

    // The course of the match. Bodies: vazu6_rule.cpp

    const char* GetPlayerClass() override { return "GamePlayer_Vazu6"; }
    GameStartPoint* GetGameStartPoint(GameStartPoint* usual) override;
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    bool CheckGameOver() override { return m_nRoundCount <= m_nRound; }

    // Players, infections and deaths. Bodies: vazu6_players.cpp

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void Infect(CCharacter* victim, CCharacter* infector);  ///< both may be null

    // None for null, and for whoever isn't registered.
    Controller FindController(const CCharacter* character) const;
    Controller FindController(HOBJECT character) const;
    Nano::PlayerScore_Vazu6* FindScore(int slot) const;

    // Bodies: vazu6_damage.cpp

    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;

    // Bodies: vazu6_requests.cpp

    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

    // Bodies: vazu6_game_end.cpp

    void EndGame() override;

private:
    // vazu6_rule.cpp

    void StartNextRound();
    void BeginRound();
    void EndMatchSoon();
    void DecideNano();
    bool CheckRoundDecided();

    // vazu6_players.cpp

    enum PickFlag : std::uint8_t { kPickSurviving = 2, kPickSoldiers = 4, kPickWeighted = 16 };
    std::uint8_t PickPlayer(std::uint8_t flags) const;  ///< 255 for none
    void RegisterPlayer(const CCharacter& character);
    int GetRegisteredCount() const;
    void HandleDeath(HOBJECT killer, CCharacter& victim, const DamageStruct& hit);
    bool TakeFirstEvent();  ///< once a round
    template <class Action>
    void ForEachController(Action&& action);

    // vazu6_round_end.cpp

    void EndRound();
    void ChooseRoundMvp();
    void SendScoreTable(HCLIENT client) const;  ///< null: to all

    // vazu6_game_end.cpp

    void FillReportOf(std::uint8_t player, GameEndImage& report) const;

    // Of the world.
    std::unique_ptr<GameStartPoint_Vazu6> m_pStartPoints;
    std::vector<HOBJECT> m_JumpStands;
};
