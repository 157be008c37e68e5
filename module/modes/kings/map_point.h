// Marked places of a level of the Kings mode.
#pragma once

class KingsMapPointRegistry {
public:
    void Clear();
};
