// One missile. Clients fly it; the server knows how long that takes, and hurts the monsters where it hits.
#pragma once

#include "modes/tower_canyon/weapons/missile_agent.h"
#include "protocol/drones_and_missiles.h"
#include "shell/spline.h"
#include "world/level_object.h"

class CAIMode_Missile : public LevelObject {
public:
    explicit CAIMode_Missile(int type = 2) : m_nType(type) {}

    void Launch(const MissileLaunchInfo& info);
    /// Once, and only if it comes from its owner and the missile can be there.
    void OnReported(HCLIENT client, const LTVector& point);
    bool HasArrived() const { return m_bArrived; }

protected:
    virtual void AnnounceLaunch() const {}

    const int m_nType;  ///< has its own values in the scripts
    MissileLaunchInfo m_Info;
    MissileKind m_Kind;

private:
    void OnAllObjectsCreated() override;
    void OnUpdate() override;

    void LoadTypeSettings();
    void BuildPath();
    void Explode(HOBJECT attacker, const LTVector& point) const;

    HOBJECT m_hOwner;  ///< his character: another one may have his slot
    SplinePath m_Path;
    float m_fFlightTime = 0, m_fElapsed = 0;  ///< seconds
    bool m_bArrived = false;
};
