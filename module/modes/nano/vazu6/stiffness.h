// Places where a soldier's grenade stiffens mutants for a while. His client says where they are.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>
#include <list>
#include <set>

class CPlayerObj;
struct GAMEPROTO_CS_STIFFAREA_ACTIVATE;

namespace Nano {

/// One of them: it opens and closes with its object.
class StiffObject {
public:
    StiffObject(HOBJECT owner, const LTVector& position, std::uint16_t weaponId, std::uint8_t id);
    StiffObject(const StiffObject&) = delete;
    StiffObject& operator=(const StiffObject&) = delete;
    ~StiffObject();

    bool Update(float seconds);  ///< false when its time is over
    void SendStateTo(HCLIENT client) const;

private:
    void SendArea(bool on, HCLIENT client) const;  ///< null: to all, like the next one
    void SendStiff(bool on, HOBJECT nano, HCLIENT client) const;
    void SetStiff(bool on, HOBJECT nano) const;

    const HOBJECT m_hOwner;
    const LTVector m_vPosition;
    const std::uint16_t m_nWeaponId;
    const std::uint8_t m_nId;
    float m_fRadius = 0;
    float m_fTimeLeft = 0;  ///< seconds
    float m_fStiffness = 0;
    std::set<HOBJECT> m_Nanos;
};

/// All of a player in one round.
class StiffActivator {
public:
    explicit StiffActivator(const CPlayerObj& owner) : m_Owner(owner) {}

    void Open(const GAMEPROTO_CS_STIFFAREA_ACTIVATE& request);
    void Update(float seconds);
    void SendStateTo(HCLIENT client) const;

private:
    std::uint8_t TakeId();

    const CPlayerObj& m_Owner;
    std::list<StiffObject> m_Areas;
    int m_nNextId = 0;
};

}  // namespace Nano
