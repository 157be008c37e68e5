// Effects of the Wave mode that last for a while.
#pragma once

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
    void Clear();                               ///< at world start
};
