// Where the ladders of a level stand.
#pragma once

class LadderAreaTable {
public:
    void Reset();  ///< before a world starts
};
