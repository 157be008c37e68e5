// The rule of the BattleShip map: a party holds its deck against monsters, two of which are bosses. Search lights
// follow them, and before the last round cocoons lie everywhere, which the players destroy with lightning rods.
#pragma once

#include "modes/defence/battleship/search_lights.h"
#include "modes/defence/rule_ex.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

/// The cocoons of the bonus round, and the coins that lie in them.
struct ShipCocoons {
    static constexpr int kMostCoins = 70;

    int m_nMost = 0;                  ///< alive at a time
    int m_nBatch = 0;                 ///< that come together
    float m_fInterval = 0;            ///< seconds
    float m_fNextBatch = 0;           ///< seconds until then
    std::map<int, HOBJECT> m_Points;  ///< that are taken, by the AI index of the cocoon

    std::array<std::int32_t, 5> m_anCoinRates{};  ///< coins for 10,000 cocoons, by the number of people
    int m_nCoinRate = 0;                          ///< for those who play now
    int m_nCoinCap = kMostCoins;                  ///< for each player
    std::map<HOBJECT, int> m_Coins;               ///< by player
};

/// What belongs to one match.
struct BattleShipMatch {
    AI2BattleShip_SearchLightSystem m_Lights;
    ShipCocoons m_Cocoons;
    TimeController m_BulletTime;
};

class CGameRule_AI2BattleShip : public RuleOfMatch<CGameRuleAI2ModeEx, BattleShipMatch> {
public:
    CGameRule_AI2BattleShip();

    const char* GetPlayerClass() override { return "CAI2BattleShip_PlayerController"; }
    std::unique_ptr<AIServerObjectManager> CreateAIServerObjectManager() override;
    void CreateSubSystems() override;
    void OnWorldStarting() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRound(float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void AddCoreDamage(HOBJECT sender, MessageReader message) override;
    float GetOpeningWait() override { return 13; }
    float BeginStep(int state) override;
    void ReadMaxRound() override;
    void ClearRound() override;
    void OnNextRound() override;
    void StartRound() override;

    // --- Deaths

    void OnAIDeathMessage(HOBJECT sender, MessageReader message) override;
    bool CountsAsKill(AI2ServerObject& monster) override;
    bool PaysFarming(AI2ServerObject& monster) override;
    void OnBossKilled() override;

    // --- Hits: hits.cpp

    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnPlayerFire(CCharacter* shooter, DamageStruct& hit) override;
    void OnPlayerShot(CCharacter* shooter, DamageStruct& hit, HOBJECT target, const LTVector& point,
                      const LTRotation& rotation, int entry, int index) override;

    // --- The bonus round: bonus_round.cpp

    void ReadBonusTuning() override;
    void PrepareBonusRound() override;
    void UpdateBonusRound(float seconds) override;
    void OnBonusDeath(AI2ServerObject& monster, const MonsterDiedMessage& death) override;
    void EndBonusRound() override;

    // --- What its bosses ask for

    /// One monster that waits outside the level and looks that way: `Unpark` places it. Null when none can be made.
    AI2ServerObject* CreateAI2Object(const std::string& kind, const LTVector& direction) {
        return CreateParkedMonster(kind, direction);
    }
    /// At most so many, but at least one, each at a free start point of its kind. The leader may be null.
    void SpawnAtStartPoints(const std::string& kind, HOBJECT leader, int count);
    void StartBulletTime();  ///< the whole map goes on in slow motion

private:
    void OnMonsterAnnounced(int aiIndex);
    void OnShieldHit(HCLIENT client, MessageReader message) const;
    void UpdateCoinRate(int leaver = -1);
    void SpawnCocoon();
    void DrawCoin(HOBJECT killer);
    void PayCoins();

    std::vector<HOBJECT> m_CocoonPoints;  ///< of the level
};
