// Where the players of a Vazu6 match start: soldiers and mutants have places of their own.
#pragma once

#include "world/start_point.h"

#include <cstddef>
#include <vector>

/// Bodies: vazu6_start_points.cpp
class GameStartPoint_Vazu6 : public GameStartPoint {
public:
    std::optional<StartPlace> GetStartPoint(std::uint8_t slot, const StartPointQuery& query = {}) override;
    bool LoadMapStartPoints() override;
    bool LoadNanoStartPoints() override { return true; }  ///< they come with the others

private:
    /// Places that are handed out in turn.
    struct Places {
        std::vector<StartPlace> m_List;
        std::size_t m_nNext = 0;

        void StartAnywhere();
        std::optional<StartPlace> TakeNext();
        void Advance();
    };

    bool m_bLoaded = false;
    Places m_Soldiers, m_Nanos;
};
