// Places on the monsters' way. The volume knows who is inside, and the trigger that it names says what happens to him.
#pragma once

#include "world/volume.h"

#include <string>

/// Where such a volume is, and how large.
struct EventPlace {
    HOBJECT volume;
    LTVector position;
    LTRotation rotation;
    LTVector dims;  ///< half extents
};

class AI2EventVolumeTrigger : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    virtual void OnAllObjectsCreated();

    virtual bool CanEnter(HOBJECT object) { return true; }
    virtual void OnEnter(HOBJECT object, float force, const EventPlace& place) {}
    virtual void OnLeave(HOBJECT object) {}
};

/// Without a trigger it lets nobody in.
class AI2EventVolume : public WaveVolume {
public:
    void ReadProp(ObjectCreateInfo& info) override;
    void OnAllObjectsCreated() override;
    bool CanEnter(HOBJECT object) override;
    void OnEnter(HOBJECT object, float force) override;
    void OnLeave(HOBJECT object) override;

private:
    AI2EventVolumeTrigger* GetTrigger() const;

    std::string m_strTrigger;
    HOBJECT m_hTrigger;
    EventPlace m_Place;
};
