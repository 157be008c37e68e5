// The weapons of the defence maps' monsters. Their blows land some time after the attack has begun.
#pragma once

#include "ai/weapon.h"

#include <vector>

class AI2Weapon : public AIWeapon {
public:
    /// Of the owner's inventory: the blow that is on its way. The text is as scripts and clients know it.
    static constexpr const char* kSwingTimer = "SwignAttack";

    AI2Weapon();
    void OnAddedToInventory() override;
    virtual void LoadTuning() {}     ///< fills the lists, once: a monster keeps its weapon for all its lives
    void SetAttackCount(int count);  ///< of all lists; two at first

    void RestoreBaseTiming();  ///< as the tuning has left it: each life begins so

    void StartSwing(bool firstDelay);  ///< with the first attack's strike delay, or with that of the current one
    void Swing(int damageType);        ///< the blow lands: on the target, if it is near enough

    virtual int GetBlowDamage(HOBJECT /*target*/) const { return GetAttackDamage(GetAttackIndex()); }

    std::vector<float> m_StrikeDelay{0, 0};  ///< seconds, by attack
    float m_fDamageRange = 0;                ///< cm

private:
    std::vector<float> m_BaseInterval;
    std::vector<float> m_BaseStrikeDelay;
};
