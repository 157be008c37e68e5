// A box in a level: monsters come out of the ground when a player's client finds him inside.
#pragma once

#include "engine/object.h"

/// The round manager has a list of them, which they enter by themselves.
class AIBurrowSite : public BaseClass {
public:
    AIBurrowSite();
    ~AIBurrowSite() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    bool IsObjectInside(HOBJECT object) const;
    int GetIndex() const { return m_nIndex; }
    int GetType() const { return m_nType; }  ///< respawn mode of the monsters that it calls
    /// Milliseconds until an event that waits for the site can happen again; 0: at once.
    std::uint32_t GetRetryTime() const;

private:
    int m_nIndex = 0;
    int m_nType = 0;
};
