// A box in a level that hurts every character inside while it is on.
#pragma once

#include "engine/object.h"

/// The round manager has a list of them, which they enter by themselves.
class DamageSite : public BaseClass {
public:
    DamageSite();
    ~DamageSite() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    void SetOn(bool on);
    bool IsOn() const { return m_bOn; }
    void SetDamagePerUpdate(int damage) { m_nDamagePerUpdate = damage; }

private:
    void OnAllObjectsCreated();
    void Update();
    void HurtEverybodyInside();
    void SendState(HCLIENT client);  ///< a null client: to all

    bool m_bOn = false;
    bool m_bStartOn = false;  ///< at each round start
    LTVector m_vDims;
    LTVector m_vPosition;
    int m_nDamagePerUpdate = 0;
    float m_fUpdateInterval = 0;  ///< seconds; a site without any hurts nobody
    float m_fTimeLeft = 0;        ///< seconds until it goes off by itself, 0: it doesn't
    int m_nType = 0;              ///< for the clients, as the next one
    bool m_bShowEffect = true;
};
