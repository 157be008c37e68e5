// The model that shows a weapon in the world, and hands it to the player who walks over it.
#pragma once

#include "engine/object.h"
#include "equipment/weapon.h"

class CWeaponItem : public BaseClass {
public:
    CWeaponItem();
    ~CWeaponItem() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    void SetWeapon(const CWeapon& weapon) { m_nWeaponHandle = weapon.m_nHandle; }
    void SetTargetSlot(int slot) { m_nTargetSlot = slot; }
    CWeapon* GetWeapon() const { return ::GetWeapon(m_nWeaponHandle); }

    // Each answers whether the weapon has changed hands.
    bool TouchNotify(HOBJECT toucher);
    bool TryPickUp(HOBJECT toucher);
    bool TryPickUpCaptain(HOBJECT toucher);

    std::uint16_t m_nWeaponHandle = kNoWeapon;
    int m_nTargetSlot = 0;  ///< the weapon slot that it goes into
};
