// The camp of a team: once it is open, the other team can destroy it.
#pragma once

#include "modes/wave/structures/wave_object.h"

class Wave_BaseCamp : public WaveObject {
public:
    Wave_BaseCamp() { m_nKind = kWaveBaseCamp; }

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void TakeDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool IsOpen() const { return m_bOpen; }

protected:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;
    void OnDestroyed(HOBJECT attacker, const DamageStruct& hit) override;

private:
    void TellThatOpen(HCLIENT client) const;  ///< null: everybody

    bool m_bOpen = false;
};
