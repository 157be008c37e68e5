// Air strikes that a player directs: he aims at a place for a while, and some seconds later bombs fall there.
#pragma once

#include "modes/defence/equip_managers.h"
#include "protocol/air_strike.h"
#include "shell/timers.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class CCharacter;

class CAI2DefenceWeapon_AirStrike {
public:
    virtual ~CAI2DefenceWeapon_AirStrike() = default;

    void Start(HOBJECT owner, const LTVector& target);
    void Update();

    // To all clients.

    virtual void Announce() const;
    virtual void Attack() const;

    virtual void LoadTuning() { ReadTimes("AirStrike"); }

    HOBJECT m_hOwner;
    LTVector m_vTarget;
    float m_fDamageRange = 1400;
    bool m_bDamageDue = false;
    bool m_bFinished = false;

protected:
    GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK GetAnnouncement() const;
    GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK GetAttack() const;
    void ReadTimes(const std::string& prefix);  ///< of the script values, and the range

    std::uint32_t m_nStartWait = 0;   ///< until the bombs fall, ms
    std::uint32_t m_nDamageTime = 0;  ///< from then on until they hurt, ms

private:
    enum class State { New, Waiting, Bombing, Over };

    State m_State = State::New;
    TimeController m_WaitTimer;
    TimeController m_BombTimer;
};

class CAI2DefenceWeapon_AirStrikeManager : public CAI2DefenceWeapon_EquipTypeManagerInterface {
public:
    void OnClientMessage(std::uint32_t number, HCLIENT client, MessageReader message) override;

    /// `aimingTime` in seconds. False when he can't reach the target, or hasn't aimed for long enough.
    bool Fire(const CCharacter* player, const LTVector& target, float aimingTime);
    void ClearStrikes() { m_Strikes.clear(); }

protected:
    struct AreaDamage {
        HOBJECT m_hAttacker;  ///< may have left
        LTVector m_vCenter;
        float m_fRadius = 0;
        float m_fRatio = 1;
    };

    virtual int GetItemId() const;  ///< of what a player holds who orders one
    virtual void LoadTuning();
    virtual bool Validate(const CCharacter& player, const LTVector& target, float aimingTime) const;
    virtual void Launch(const CCharacter& player, const LTVector& target);
    virtual std::vector<AreaDamage> MakeAreaDamage(const CAI2DefenceWeapon_AirStrike& strike) const;
    virtual void ApplyAreaDamage(const AreaDamage& area);

    void ReadTuning(const std::string& prefix, int weaponId);  ///< script values; the range is the weapon's
    void Start(std::unique_ptr<CAI2DefenceWeapon_AirStrike> strike, const CCharacter& player, const LTVector& target);
    static std::vector<HOBJECT> FindLiving(const AreaDamage& area);

    std::int32_t m_nDamageToAI = 100;
    std::int32_t m_nDamageToPlayer = 1;

private:
    void OnAllObjectsCreated() override { LoadTuning(); }
    void OnUpdate() override;

    std::vector<std::unique_ptr<CAI2DefenceWeapon_AirStrike>> m_Strikes;
    float m_fRange = 30000;
    float m_fAimTime = 1;  ///< seconds
};
