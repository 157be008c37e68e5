// The base of small objects of a level, which do little more than tell the clients about themselves.
#pragma once

#include "engine/object.h"

class LevelObject : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    virtual bool IsSwitchedOn() const { return false; }  ///< asked by a map's events

protected:
    virtual void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {}
    virtual void OnInitialUpdate() {}
    virtual void OnUpdate() {}
    virtual void OnAllObjectsCreated() {}

    LTVector GetPosition() const;
    LTRotation GetRotation() const;
    void SetCreationMessage(MessageReader message) const;

private:
    bool m_bRestored = false;  ///< out of a saved match: it hears of updates only, as the clients know it
};

/// Tells the rule, through the round manager, that the level has such an object.
void TellRule(MessageReader message, HOBJECT sender);
