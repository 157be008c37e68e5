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
    bool m_bOn = false;
    int m_nDamagePerUpdate = 0;
};
