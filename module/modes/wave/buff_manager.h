// Effects of the Wave mode that last for a while.
#pragma once

#include "engine/types.h"

#include <cstdint>

class CBuffBase {
public:
    virtual ~CBuffBase() = default;

    int m_nKind = 0;
};

class CBuffManager {
public:
    static CBuffManager& GetInstance();

    CBuffBase* FindBuffById(std::uint32_t id);  ///< null for one that has ended
    void DispelAll(HOBJECT target, int mode);   ///< asks the buffs of a target to stop; mode 1: it died
    void Clear();                               ///< at world start
};
