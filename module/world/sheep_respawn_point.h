// Numbered places at which the sheep and coin modes lay what players collect.
#pragma once

#include "world/level_object.h"

class SheepRespawnPoint : public LevelObject {
public:
    int GetIndex() const { return m_nIndex; }  ///< the number at the end of its name
    int GetType() const { return m_nType; }    ///< kind of sheep, 0 to 6

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnAllObjectsCreated() override;

    std::int32_t m_nIndex = 0;
    std::int32_t m_nType = 0;
};
