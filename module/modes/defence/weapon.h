// The weapons of the defence maps' monsters. Their blows land some time after the attack has begun, also when the
// monster walks on or its target has stepped back.
#pragma once

#include "ai/scripted/weapon.h"

#include <cstdint>
#include <vector>

class AI2Weapon : public AIWeapon {
public:
    /// Of the owner's inventory: the blow that is on its way. The text is as scripts and clients know it.
    static constexpr const char* kSwingTimer = "SwignAttack";

    AI2Weapon();
    void OnAddedToInventory() override;
    void Equip() override;
    void Stop() override;
    void StartAttack(int attack) override;  ///< not before the last one's interval is over, nor while its blow is due
    void StopAttack(int attack) override;   ///< also a blow that has begun
    bool IsAttacking() const override;
    virtual bool IsStriking() const;  ///< a blow or shot has begun, and is still to come
    virtual void LoadTuning() {}      ///< fills the lists, once: a monster keeps its weapon for all its lives
    void SetAttackCount(int count);   ///< of all lists; two at first

    void RestoreBaseTiming();  ///< as the tuning has left it: each life begins so

    void StartSwing(bool firstDelay);  ///< with the first attack's strike delay, or with that of the current one
    void Swing(int damageType);        ///< the blow lands: on the target, if it is near enough

    virtual int GetBlowDamage(HOBJECT /*target*/) const { return GetAttackDamage(GetAttackIndex()); }

    std::vector<float> m_StrikeDelay{0, 0};  ///< seconds, by attack
    float m_fDamageRange = 0;                ///< cm

protected:
    bool IsTimerRunning(const char* name) const;  ///< of the owner's inventory

private:
    std::uint32_t m_nNextAttack = 0;  ///< clock, ms
    std::vector<float> m_BaseInterval;
    std::vector<float> m_BaseStrikeDelay;
};
