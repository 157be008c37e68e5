// Defences that the level has beside the monsters' way. Players switch them on for fuel.
#pragma once

#include "shell/object_list.h"
#include "world/level_object.h"

enum GameObjectKind : std::uint16_t;

/// What clients learn of such objects when they are created.
void SetDefenceObjectMessage(HOBJECT object, GameObjectKind kind);

class AI2DefenceStructure : public LevelObject {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    int GetFuelRequirement() const { return m_nFuelRequirement; }
    bool IsSwitchedOn() const override { return m_bActive; }
    virtual void SendState(HCLIENT client) const;  ///< null: to all

protected:
    /// `user` has paid for it.
    virtual void Activate(HOBJECT user);
    virtual void Deactivate();

    std::int32_t m_nFuelRequirement = 0;  ///< 0: fuel doesn't switch it on
    float m_fOperatingTime = 0;           ///< seconds

private:
    void OnFuelOffer(HOBJECT sender, int fuel);
    bool TakeFuel(int& amount) const;  ///< `amount` becomes what it costs

    LevelList<AI2DefenceStructure>::Entry m_Entry{*this};
    bool m_bActive = false;
    std::uint32_t m_nActivation = 0;  ///< clock, ms
};

void SwitchOffDefenceStructures();                  ///< a match begins
void SendWorkingDefenceStructures(HCLIENT client);  ///< he has come into the match
