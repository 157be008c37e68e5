// Who is shot down in the air falls to the ground. A part of a monster's life.
#pragma once

#include "engine/types.h"

#include <cstdint>

class AIServerObject;

class CorpseFall {
public:
    void Begin(const AIServerObject& monster, const LTVector& to);  ///< from where it is; the clients hear of it
    void Update(AIServerObject& monster);

private:
    bool m_bFalls = false;
    std::uint32_t m_nStart = 0;  ///< clock, ms
    LTVector m_vFrom;
    LTVector m_vTo;
};
