// What becomes of a player in a Vazu6 match: soldier, mutant, dead or waiting to come back, and what his side gives
// him.
#pragma once

#include "engine/types.h"
#include "modes/nano/vazu6/abilities.h"
#include "modes/nano/vazu6/collector.h"
#include "modes/nano/vazu6/levels.h"
#include "modes/nano/vazu6/score.h"

#include <memory>
#include <optional>

class CCharacter;
class GamePlayer_Vazu6;
struct DamageStruct;

namespace Nano {

/// The rule has one for each player.
class GamePlayerController_Vazu6 {
public:
    explicit GamePlayerController_Vazu6(const CCharacter& owner);
    GamePlayerController_Vazu6(const GamePlayerController_Vazu6&) = delete;
    GamePlayerController_Vazu6& operator=(const GamePlayerController_Vazu6&) = delete;
    ~GamePlayerController_Vazu6();

    HOBJECT GetObject() const { return m_hOwner; }
    CCharacter* GetOwner() const;  ///< null once he has gone
    GamePlayer_Vazu6* GetPlayer() const;
    PlayerScore_Vazu6& GetScore() { return m_Score; }
    const PlayerScore_Vazu6& GetScore() const { return m_Score; }

    bool IsNano() const;
    bool IsSurviving() const;  ///< alive, or a mutant who comes back
    bool IsTopLevel() const;   ///< armoured mutant, or human boss
    bool IsInRound() const { return m_bInRound; }
    bool IsDead() const { return m_bDead; }  ///< perhaps not for long

    // The course of the match.

    void OnRoundStart(bool keepsSpawn);  ///< everybody is a soldier again
    void OnRoundEnd(bool soldiersWon);   ///< who came late only misses the survival bonus
    void Update(float seconds);
    void OnDeath(const DamageStruct& hit);
    void OnKilledOther(const GamePlayerController_Vazu6& victim);
    /// Makes a mutant of him; the infector may be null. False when he withstands.
    bool Infect(GamePlayerController_Vazu6* infector, int players);

    // Hits that he deals, and takes.

    float ModifyDamage(float amount, std::uint16_t weaponId, int damageType, int attackKind) const;
    void OnDamageDealt(const GamePlayerController_Vazu6& victim, int damageType, float amount);
    void InterruptAbilities();

    // Experience. Mutants take no notice.

    void AddSoldierExperience(float amount);
    void SetSoldierExperience(float seconds);

    // For a client who has just come.

    void SendStateTo(HCLIENT client);
    void SendStiffAreasTo(HCLIENT client);

    // From his level.

    void SetUpAbilities(int level);
    void OnSoldierLevel(int level);

private:
    void BecomeSoldier();
    void Respawn();
    void RespawnAsNano();
    bool TrySpendInfectionShield(const GamePlayerController_Vazu6* infector);

    HOBJECT m_hOwner;
    PlayerScore_Vazu6 m_Score;
    std::unique_ptr<PrefermentAgent_Vazu6> m_pAgent;  ///< of his side, like the next one; never null
    std::unique_ptr<ScoreCollector_Vazu6> m_pCollector;
    std::optional<NanoAbilities> m_Abilities;
    bool m_bInRound = false;
    bool m_bDead = false;
    bool m_bRespawns = false;   ///< dead, but not for long
    float m_fRespawnTimer = 0;  ///< seconds
};

}  // namespace Nano
