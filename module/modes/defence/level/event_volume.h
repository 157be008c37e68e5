// Places on the monsters' way where something happens: a box, and by its name a trigger that says what.
#pragma once

#include "shell/object_list.h"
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

    AI2EventVolumeTrigger* FindTrigger() const;

    LTVector m_vPosition, m_vDims;  ///< as the level began

private:
    std::string m_strTrigger;
    HOBJECT m_hTrigger;
    LevelList<AI2EventVolume>::Entry m_Entry{*this};
};

/// Whether monsters can reach what the players defend.
bool HasFinishVolume();

class AI2EventVolumeTrigger : public LevelObject {
public:
    virtual bool CanEnter(HOBJECT object) const { return true; }
    virtual void OnEnter(HOBJECT object, const AI2EventVolume& volume) {}
    virtual void OnLeave(HOBJECT object) {}

protected:
    void OnAllObjectsCreated() override;
};
