// Defence weapons that players hold and fire: air strikes, the lightning rod. Each kind has a manager, an object
// without a body, which reads what clients ask for and deals the damage.
#pragma once

#include "world/level_object.h"

#include <cstdint>
#include <vector>

class CAI2DefenceWeapon_EquipTypeManagerInterface : public LevelObject {
public:
    /// From behind its number. Every manager gets every message, before the rule does.
    virtual void OnClientMessage(std::uint32_t number, HCLIENT client, MessageReader message) {}

protected:
    static constexpr float kUpdateInterval = 0.1f;  ///< seconds

    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
};

/// The managers of a match.
class EquipManagerList {
public:
    void CreateForMap(int mapKind);  ///< new ones for each match: nothing of the last one is on its way any more
    void DispatchClientMessage(HCLIENT client, MessageReader message) const;
    void RemoveAll();

private:
    void Create(const char* className);

    std::vector<HOBJECT> m_Managers;
};
