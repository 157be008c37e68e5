// Where players refill their ammunition.
#pragma once

#include "world/level_object.h"

/// The round manager has a list of them, which they enter by themselves.
class AmmoSupplySite : public LevelObject {
public:
    bool IsInside(HOBJECT object) const;  ///< nobody is while it is off
    void SetActive(bool on) { m_bActive = on; }
    int GetIndex() const { return m_nIndex; }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    LTVector m_vDims;
    std::int32_t m_nIndex = 0;
    bool m_bActive = true;
};
