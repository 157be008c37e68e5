// Hits and misses for one chance, drawn beforehand.
#pragma once

#include <cstddef>
#include <vector>

class AI2HitTable {
public:
    enum Mode : int { kRandomEntry = 0, kOneAfterTheOther = 1 };

    void Setup(int size, Mode mode, float probability);
    bool Draw();  ///< false while it isn't set up

private:
    void Fill();

    std::vector<bool> m_Entries;
    Mode m_Mode = kRandomEntry;
    float m_fProbability = 0;
    std::size_t m_nCursor = 0;
};
