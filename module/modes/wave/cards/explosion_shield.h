// The shield that a player of the Shield card has put on the ground. It explodes after a while.
#pragma once

#include "shell/timers.h"
#include "world/level_object.h"

#include <cstdint>

class CPlayerObj;

class CExplosionShield : public LevelObject {
public:
    struct Charge {
        float m_fTime = 0;  ///< seconds
        float m_fDamage = 0;
        float m_fRadius = 0;  ///< cm
        float m_fAngle = 0;   ///< degrees to each side, for what is further away
    };

    void SetOwner(const CPlayerObj& owner);
    void Start(const Charge& charge);
    void Tick();
    void Finish(bool explode);

    bool IsActive() const { return m_bActive; }
    int GetTeam() const { return m_nTeam; }
    using LevelObject::GetPosition;
    using LevelObject::GetRotation;

private:
    void Explode() const;
    bool IsInFront(const LTVector& position) const;

    HOBJECT m_hOwner;
    std::uint8_t m_nOwnerIndex = 0xFF;
    int m_nTeam = -1;
    bool m_bActive = false;
    Charge m_Charge;
    TimeController m_Timer;
};
