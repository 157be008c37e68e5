// A player of tower or canyon.
#pragma once

#include "modes/ai3/damage_chart.h"
#include "modes/aimode/ai_mode_player_ex.h"

#include <array>
#include <cstdint>

struct GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ;

/// What belongs to one match.
struct AI3PlayerMatch {
    CAI3DamageChartSystem m_Chart;
    int m_nDefenceWeaponKills = 0;
    int m_nDefenceWeaponDamage = 0;  ///< with what it has healed
    int m_nOwnDamage = 0;
    int m_nBossKills = 0;  ///< of his party, while he was there

    /// What he has drawn, by boss or reward; the chance boxes of bosses 3 to 5 by their number less 3.
    std::array<std::uint8_t, 3> m_anGradedBox{}, m_anChanceBox{}, m_anExtraChance{};

    int m_nPartyRole = 0;       ///< CAI3LowLevelPartySystem::Role
    bool m_bExtraLife = false;  ///< he has got the beginners' one
};

class CAI3Base_PlayerController : public CAIModePlayerControllerEx, public AI3PlayerMatch {
public:
    CAI3Base_PlayerController();

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void OnMessage(HOBJECT player, MessageReader message) override;
    void OnUpdated() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void QuickRespawn() override;
    void ResetAIMode() override;
    void OnMatchStart() override;
    void CreateSystems() override;
    void SetupDefenceWeapon() override;
    void OnEnterAIMode() override;
    void AbsorbByShield(int damageType, int& damage) override;
    void AdjustRespawnTime(float& seconds) override;
    void SendReviveCountdown(int seconds, HCLIENT client) override;
    int GetRoomTimeValue() const override { return m_nRespawnTime; }
    bool IsAboveRoomLimit(int entry) const override;
    void OnHealGiven(int health) override;
    bool AddHealthCapped(int amount) override;
    bool ShareSpecialItemScore(std::uint16_t weaponId, int damage, bool score) override;
    bool OnUseFuncItem(const ItemBute& item) override;
    void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;

    // --- Monsters tell him what he has done to them

    void OnDamageDealt(const DamageStruct& hit);
    void OnBonusDamage(int amount, int attribute);  ///< 1 to 3, the monster's attribute type
    void OnKill(std::uint16_t weaponId);            ///< 65535 for none

    // --- The rule and monsters

    void SendDamageChart();
    void SendDamageSiteEffect(int effect, int value);  ///< two 32-bit values, to his client alone
    void ResetDefenceWeapons();                        ///< what he has placed goes, and its charge begins anew
    int GetGrowthHealth() const { return m_nGrowthHealth; }
    int GetGrowthShield() const { return m_nGrowthShield; }

private:
    void OnResurrectionCoin(const GAMEPROTO_CS_USEFUNCITEM_RESURRECTIONCOIN_REQ& request);
    bool IsOwnWeapon(std::uint16_t weaponId) const;

    int m_nGrowthHealth = 0;
    int m_nGrowthShield = 0;
    int m_nGrowthRespawn = 0;  ///< seconds less
    int m_nRespawnTime = 40;   ///< seconds, the last one
};
