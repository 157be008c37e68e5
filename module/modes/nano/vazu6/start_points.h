// Where the players of a Vazu6 match start: soldiers and mutants have places of their own.
#pragma once

#include "world/start_point.h"

#include <cstddef>
#include <vector>

class GameStartPoint_Vazu6 : public GameStartPoint {
public:
    std::optional<StartPlace> GetStartPoint(std::uint8_t slot, const StartPointQuery& query = {}) override;
    bool LoadMapStartPoints() override;
    bool LoadNanoStartPoints() override { return true; }  ///< they come with the others

private:
    /// Places that are handed out one after the other, from any of them on.
    struct Turn {
        std::vector<StartPlace> m_Places;
        std::size_t m_nNext = 0;

        void Fill(std::vector<StartPlace> places);
        std::optional<StartPlace> Take();
    };

    bool m_bLoaded = false;
    Turn m_Soldiers, m_Nanos;
};
