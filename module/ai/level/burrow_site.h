// A box in a level: monsters come out of the ground when a player's client finds him inside.
#pragma once

#include "world/level_object.h"

class AIBurrowSite : public LevelObject {
public:
    bool IsObjectInside(HOBJECT object) const;
    int GetIndex() const { return m_nIndex; }
    int GetType() const { return m_nType; }  ///< respawn mode of the monsters that it calls
    /// Milliseconds until an event that waits for the site can happen again; 0: at once.
    std::uint32_t GetRetryTime() const;

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    LTVector m_vDims;  ///< half of the box that clients know; the module's is twice as large
    LTVector m_vPosition;
    std::int32_t m_nIndex = -1;
    std::int32_t m_nType = -1;
    float m_fRetryTime = 0;
};
