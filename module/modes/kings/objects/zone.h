// Circles of a mission that know who stands in them.
#pragma once

#include "modes/kings/objects/object_base.h"

#include <cstdint>
#include <vector>

class CCharacter;

inline constexpr float kMissionObjectInterval = 0.2f;  ///< seconds between the updates of a mission's objects

/// Who lives.
std::vector<CCharacter*> FindPlayersAround(const LTVector& centre, float radius);

/// Only shows itself by what it does when somebody comes or goes.
class KingsZone : public CKingsServerObjectBase {
public:
    void Reset() override { ClearMembers(); }
    void OnClientLogOut(HCLIENT client, std::uint8_t player) override;

    void ClearMembers();  ///< they leave; who stays there comes in again
    bool HasMember(const CCharacter& character) const;

protected:
    void Open(float radius);
    void OnUpdate() override;
    virtual void OnEnterZone(CCharacter&) {}
    virtual void OnLeaveZone(CCharacter&) {}
    virtual void OnMembersChanged() {}  ///< not when one of them leaves the game

    std::vector<HOBJECT> m_Members;  ///< in order of entry

private:
    void Leave(HOBJECT member);

    float m_fRadius = 0;
};
