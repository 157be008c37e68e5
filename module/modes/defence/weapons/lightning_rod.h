// The lightning rod. Whoever has thrown one says once which monster or place it strikes.
#pragma once

#include "modes/defence/equip_managers.h"

class CAI2DefenceWeapon_LightningRodManager : public CAI2DefenceWeapon_EquipTypeManagerInterface {
public:
    void OnClientMessage(std::uint32_t number, HCLIENT client, MessageReader message) override;

private:
    /// Electric ground, which goes on hurting monsters. No rod leaves any.
    struct Field {
        HOBJECT m_hOwner;  ///< may be gone, or null
        LTVector m_vPosition;
        float m_fSecondsLeft = 0;
        float m_fNextPulse = 0;  ///< seconds
    };

    void OnAllObjectsCreated() override;  ///< reads the scripts
    void OnUpdate() override;
    void Strike(HOBJECT owner, const LTVector& position) const;

    std::vector<Field> m_Fields;
    float m_fTargetDamage = 0;
    float m_fAroundDamage = 0;
    float m_fRange = 0;  ///< cm
};
