// The rule of the Vazu6 match. Everybody begins a round as a soldier; then some become mutants and infect the others.
// The rule runs its rounds itself, inside a single one of the round manager.
#pragma once

#include "modes/nano/vazu6/controller.h"
#include "modes/nano/vazu6/start_points.h"
#include "rules/game_rule.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

struct GameEndImage;

namespace Nano {

/// Who may hurt whom, and whom a hit infects. Bodies: damage.cpp
class GameRuleMutator_Vazu6 : public GameRuleMutator {
public:
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
};

}  // namespace Nano

enum class Vazu6State { Idle, BeforeNanos, Round, RoundOver, BetweenRounds, BeforeGameEnd, GameEnds };

struct Vazu6Match {
    Vazu6State m_nState = Vazu6State::Idle;
    float m_fTimer = 0;   ///< seconds that are left of the state
    int m_nRound = 0;     ///< from 1
    int m_nSoldiers = 0;  ///< who are still in the round, like the next one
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

    // The course of the match.

    const char* GetPlayerClass() override { return "GamePlayer_Vazu6"; }
    GameStartPoint* GetGameStartPoint(GameStartPoint* usual) override;
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnServerTerm() override { ReleaseMatchObjects(); }
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override { static_cast<Vazu6Match&>(*this) = Vazu6Match(); }
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    bool CheckGameOver() override;

    // Players, infections and deaths. Bodies: players.cpp

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void Infect(CCharacter* victim, const CCharacter* infector);  ///< both may be null

    // Null for null, and for whoever isn't registered.
    Controller FindController(const CCharacter* character) const;
    Controller FindController(HOBJECT character) const;

    // Bodies: damage.cpp

    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;

    // Bodies: jump_stands.cpp

    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

    // Bodies: game_end.cpp

    void EndGame() override;

private:
    // rule.cpp

    bool IsPlaying() const { return m_nState == Vazu6State::BeforeNanos || m_nState == Vazu6State::Round; }
    void StartNextRound();
    void BeginRound(bool keepsSpawn);
    void WaitForGameEnd();
    void DecideNano();
    bool CheckRoundDecided();

    // players.cpp

    template <class Action>
    void ForEachController(Action action) const {
        for (int slot = 0; slot < kMaxPlayers; ++slot)
            if (const Controller controller = m_Controllers[slot]) action(*controller);
    }
    int GetRegisteredCount() const;
    Controller RegisterPlayer(const RespawnInfo& record);  ///< null for who only watches
    CCharacter* PickPlayer() const;                        ///< a soldier in the round, null for none
    void HandleDeath(HOBJECT killer, CCharacter& victim, const DamageStruct& hit);
    bool TakeFirstEvent();  ///< once a round

    // jump_stands.cpp

    bool IsJumpStand(HOBJECT object) const;
    void LeaveJumpStands(std::uint8_t player) const;

    // round_end.cpp

    void EndRound();
    void ChooseRoundMvp();
    void SendScoreTable(HCLIENT client) const;  ///< null: to all

    // game_end.cpp

    void FillReportOf(std::uint8_t player, GameEndImage& report) const;

    // Of the world.
    std::unique_ptr<GameStartPoint_Vazu6> m_pStartPoints;
    std::vector<HOBJECT> m_JumpStands;
};
