// Effects of the Wave mode that last for a while.
#pragma once

class CBuffManager {
public:
    static CBuffManager& GetInstance();

    void Clear();  ///< at world start
};
