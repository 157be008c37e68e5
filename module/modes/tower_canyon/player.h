// A player of tower or canyon.
#pragma once

#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/tower_canyon/damage_chart.h"

#include <array>
#include <cstdint>

struct GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ;

/// The weapons that a user may bring along, by their number.
inline constexpr std::array kAI3DefenceWeapons = {kDefenceSentryGun,   kDefencePlasmaShocker, kDefenceAutoClaymore,
                                                  kDefenceHealingBase, kDefenceDrone,         kDefenceGradeLauncher,
                                                  kDefenceCashDrone,   kDefenceSpikeMissile};

/// What belongs to one match.
struct AI3PlayerMatch {
    std::uint8_t m_nBossKills = 0;  ///< of his party, while he was there

    /// What he has drawn, by boss or reward. Bosses 3 to 5 have the chance boxes 0 to 2.
    std::array<std::uint8_t, 3> m_anGradedBox{}, m_anChanceBox{}, m_anExtraChance{};

    CAI3DamageChartSystem m_Chart;
    int m_nDefenceWeaponKills = 0;
    int m_nDefenceWeaponDamage = 0;  ///< or what it has healed

    int m_nPartyRole = 0;       ///< CAI3LowLevelPartySystem::Role
    bool m_bExtraLife = false;  ///< he has got the beginners' one, maybe before he left
};

class CAI3Base_PlayerController : public CAIModePlayerControllerEx, public AI3PlayerMatch {
public:
    CAI3Base_PlayerController();

    void OnMessage(HOBJECT player, MessageReader message) override;
    void OnUpdated() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void ResetAIMode() override;
    void OnMatchStart() override;
    void CreateSystems() override;
    void SetupDefenceWeapon() override;
    void AbsorbByShield(int damageType, int& damage) override;
    void AdjustRespawnTime(float& seconds) override;
    void SendReviveCountdown(int seconds, HCLIENT client) override;  ///< -1: as long as he has to wait in all
    int GetRoomTimeValue() const override { return m_nRespawnTime; }
    bool IsAboveRoomLimit(int entry) const override;
    void OnHealGiven(int health) override;
    bool AddHealthCapped(int amount) override;
    bool ShareSpecialItemScore(std::uint16_t weaponId, int damage, bool score) override;
    bool OnUseFuncItem(const ItemBute& item) override;
    void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;

    // --- Monsters tell him what he has done to them

    void OnDamageDealt(const DamageStruct& hit);
    void OnBonusDamage(int amount, int attribute) { m_Chart.AddBonusDamage(amount, attribute); }
    void OnKill(std::uint16_t weaponId);  ///< `kNoWeapon` for none

    // --- The rule and monsters

    void SendDamageChart();
    void SendDamageSiteEffect(int effect, int value) const;  ///< two 32-bit values, to his client alone
    void ResetDefenceWeapons();                              ///< what he has placed goes, and its charge begins anew
    int GetGrowthHealth() const { return GetGrowth(4); }
    int GetGrowthShield() const { return GetGrowth(5); }

private:
    void OnResurrectionCoin(const GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ& request);
    bool CanRevive(int slot) const;
    int GetGrowth(int kind) const;  ///< a value of CAIGrowSystem
    bool IsOwnDefenceWeapon(std::uint16_t weaponId) const;

    int m_nRespawnTime = 40;  ///< seconds, the last one
};
