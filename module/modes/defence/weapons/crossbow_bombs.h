// Bombs that stick in monsters, and go off after a while.
#pragma once

#include "modes/defence/equip_managers.h"

class CAI2DefenceWeapon_CrossBowBombManager : public CAI2DefenceWeapon_EquipTypeManagerInterface {
public:
    /// Without a carrier (-1) it lies at `position`. Answers the bomb's number.
    int AddBomb(HOBJECT owner, int carrier, const LTVector& position);

private:
    struct Bomb {
        int m_nNumber = 0;
        HOBJECT m_hOwner;     ///< may be gone
        int m_nCarrier = -1;  ///< AI index
        LTVector m_vPosition;
        float m_fSecondsLeft = 0;
    };

    void OnAllObjectsCreated() override;  ///< reads the scripts
    void OnUpdate() override;
    void Explode(const Bomb& bomb) const;

    std::vector<Bomb> m_Bombs;
    int m_nLastNumber = 0;
    float m_fExplosionTime = 0;  ///< seconds
    float m_fOwnerDamage = 0;    ///< to the carrier
    float m_fAroundDamage = 0;
    float m_fRange = 0;  ///< cm
};
