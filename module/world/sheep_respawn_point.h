// Numbered places at which the sheep and coin modes lay what players collect.
#pragma once

#include "engine/object.h"

class SheepRespawnPoint : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;

    int GetIndex() const { return m_nIndex; }  ///< the number at the end of its name
    int GetType() const { return m_nType; }    ///< kind of sheep, 0 to 6

private:
    std::int32_t m_nIndex = 0;
    std::int32_t m_nType = 0;
};
