// Places on the monsters' way where something happens: a box, and by its name a trigger that says what.
#pragma once

#include "world/level_object.h"
#include "world/volume.h"

#include <string>

class AI2EventVolumeTrigger;

class AI2EventVolume : public WaveVolume {
public:
    void OnPrecreate(ObjectCreateInfo& info, float createdFrom) override;
    void OnAllObjectsCreated() override;
    bool CanEnter(HOBJECT object) override;  ///< nobody without a trigger
    void OnEnter(HOBJECT object, float force) override;
    void OnLeave(HOBJECT object) override;

    LTVector m_vPosition, m_vDims;  ///< as the level began

private:
    AI2EventVolumeTrigger* FindTrigger() const;

    std::string m_strTrigger;
    HOBJECT m_hTrigger;
};

class AI2EventVolumeTrigger : public LevelObject {
public:
    virtual bool CanEnter(HOBJECT object) const { return true; }
    virtual void OnEnter(HOBJECT object, const AI2EventVolume& volume) {}
    virtual void OnLeave(HOBJECT object) {}

protected:
    void OnAllObjectsCreated() override;
};
