// Placed weapons that monsters attack: players upgrade and repair them, and pick them up again.
#pragma once

#include "modes/defence/defence_weapon.h"
#include "protocol/message_numbers.h"

class RepairableWeapon : public CAI2DefenceWeapon {
public:
    bool Upgrade(int& code) override;
    void SetPickedUp(bool pickedUp) override;
    void SetRemoveRequested(bool requested) override;

protected:
    using CAI2DefenceWeapon::CAI2DefenceWeapon;

    void OnAllObjectsCreated() override;
    void TakeDamage(float amount) override;
    virtual MessageNumber GetHPMessage() const = 0;

private:
    void SendHP(bool repaired, HCLIENT client) const;  ///< null: to all
    void SendHPToOwner() const;
};
