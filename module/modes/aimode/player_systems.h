// What a player of the defence, tower and canyon maps has beside his character. Each lives as an object of its own, so
// that others can send it messages.
#pragma once

#include "engine/object.h"
#include "shell/timers.h"

#include <cstdint>

class AIModePlayerSystem : public BaseClass {
public:
    virtual void BeginMatch(int slot) { m_nSlot = slot; }

    int m_nSlot = -1;  ///< the player's
};

/// What defence weapons are paid with.
class CAIFuel : public AIModePlayerSystem {
public:
    void BeginMatch(int slot) override;
    void Add(HCLIENT client, int slot, int amount);  ///< the amount may be negative; tells the client
    int Get() const { return m_nFuel; }

private:
    int m_nFuel = 0;
};

/// How much better his character is than a new one. Nobody grows.
class CAIGrowSystem : public AIModePlayerSystem {
public:
    /// Percent. 1 to 3 attributes, 4 health, 5 shield, 6 seconds until the respawn, 7 groggy, 11 damage to other
    /// monsters
    int GetValue(int index) const { return 0; }
    float GetCriticalBonus(int index) const { return 0; }
};

/// Lets a player take his own defence weapon each time it is charged. Messages tell it how long that takes, and when to
/// begin anew.
class CAIFuelAutoCharging : public AIModePlayerSystem {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void Update();  ///< with the player

private:
    void Restart();
    void SetCharged(bool charged) const;

    float m_fSeconds = 0;
    TimeController m_Charge;
};
