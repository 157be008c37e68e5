// Who takes part in the weapon master. Kills are worth points, points are levels, and each level has its own weapons.
#pragma once

#include "character/ai_obj.h"
#include "player/player_obj.h"

/// What people and computer players have in common.
struct MasterMember {
    int m_nKills = 0;
    int m_nDeaths = 0;
};

class PlayerController_WeaponMaster : public CPlayerObj, public MasterMember {
public:
    int GetPoints() const { return m_nPoints; }
    int GetLevel() const;
    bool IsAtTop() const;        ///< he has won
    bool IsAtPoolLevel() const;  ///< his weapon is drawn
    bool HasBigHead() const;

    void BeginMatch();
    void ResumeMatch();  ///< of another server
    void SetLevel(int level);
    void SetPoints(int points) { m_nPoints = points; }
    /// `event` tells what they are for: one event raises him by one level at most.
    void AddPoints(int points, int event);
    void SendPoints(bool byKill) const;
    void RefreshRank() const;

    void ApplyLevelWeapons();
    void EnsureLevelWeapon();
    void UpdateFrame(float seconds);

    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ResumedRespawn(bool nano) override;
    void OnMessage(HOBJECT sender, MessageReader message) override;
    bool RefusesHit(HOBJECT attacker, const DamageStruct& hit) override;
    bool SetCurrentWeapon(int slot, const WeaponSwitch& how) override;
    void DropPrimaryWeapon() override;  ///< nothing falls to the ground
    void OnKilledBy(CCharacter* killer, std::uint8_t ownSlot, std::uint16_t weaponId) override;
    void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;
    void OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& request) override;
    int SelectAceUser() override;  ///< whoever leads the ranking

private:
    bool Climb(int points);  ///< by one level at most; answers whether he has
    void Arm();
    std::uint16_t DrawPoolWeapon();
    void SendNextWeapon() const;

    int m_nPoints = 0;
    int m_nLevelUpEvent = -1;  ///< in this frame; -1 for none
    std::uint16_t m_nPoolWeapon = kNoWeapon;
    float m_fThrowTime = 0;  ///< seconds since his last throw
};

class AIObj_WeaponMaster : public CAIObj, public MasterMember {
public:
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    void OnKilledBy(CCharacter* killer, std::uint8_t ownSlot, std::uint16_t weaponId) override;
};
