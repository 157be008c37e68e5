// What levels and tech cards do to damage in a Wave match, and what kills are worth.
#pragma once

#include "rules/game_rule.h"

#include <cstdint>
#include <optional>
#include <vector>

struct PlayerReplicationInfo;

/// For `victimKind` of GiveExp.
enum WaveVictim : int {
    kWaveVictimPlayer = 0,
    kWaveVictimSoldier = 1,
    kWaveVictimTower1 = 2,  ///< by the tower's tier
    kWaveVictimTower2 = 3,
    kWaveVictimHummer = 4,
};

class WaveMutator : public GameRuleMutator {
public:
    static WaveMutator& GetInstance();

    void Reset() override;
    void AddBaseCamp(HOBJECT camp) override;  ///< other objects are left out
    void RemoveBaseCamp(HOBJECT camp) override;
    void OnObjectDamage(HOBJECT victim, HOBJECT attacker, float& amount, int damageType) override;
    void OnCharacterDamageApplied(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void OnTeamPoints(GameRule& rule, int team, int points) override;
    void OnPlayerShot(CCharacter* shooter, DamageStruct& hit) override;
    void OnPlayerFireEnd(CCharacter* shooter) override;
    void GiveExp(CCharacter* character, float share, bool isKiller, int victimKind, int victimLevel) override;
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
    void OnLogIn(GameRule& rule, std::uint8_t player) override;

    /// The health of a soldier that a player has hit, for all clients.
    void SendAIHealth(HOBJECT soldier, int health, HOBJECT attacker);

private:
    struct DamageLimit {
        float m_fRate = 0;
        std::optional<float> m_Cap;  ///< none for whoever has no record
    };
    static DamageLimit GetDamageCap(HOBJECT player, int damageType);
    static void CapDamage(HOBJECT attacker, float& amount, int damageType);
    void OpenBaseCamps(int team);
    void OpenBaseCampsForClient(int team, std::uint8_t player);

    std::vector<HOBJECT> m_BaseCamps;
};

/// After every gain of experience.
void CheckLevelUp(CCharacter* character, PlayerReplicationInfo& player);
