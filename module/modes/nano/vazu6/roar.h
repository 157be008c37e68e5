// The roar of the armoured mutant: it weakens soldiers around him for as long as it lasts, then it has to cool down.
#pragma once

#include "engine/types.h"

#include <map>

class CPlayerObj;

namespace Nano {

class NanoRoarActivator {
public:
    explicit NanoRoarActivator(const CPlayerObj& owner);
    NanoRoarActivator(const NanoRoarActivator&) = delete;
    NanoRoarActivator& operator=(const NanoRoarActivator&) = delete;
    ~NanoRoarActivator();

    void Start();
    void End();
    void Update(float seconds);

private:
    enum class State { Ready, Roaring, Cooling };

    struct Target {
        float m_fTime = 0;  ///< seconds within reach
        bool m_bEscalated = false;
    };

    void FindTargets();
    void UpdateTargets(float seconds);
    void ReleaseTargets();
    void Apply(HOBJECT soldier, const Target& target, bool apply) const;
    void SendReady(bool enabled) const;

    const CPlayerObj& m_Owner;
    const HOBJECT m_hOwner;  ///< also when he has left
    State m_nState = State::Ready;
    float m_fCoolDown = 0;  ///< seconds that are left
    std::map<HOBJECT, Target> m_Targets;
};

}  // namespace Nano
