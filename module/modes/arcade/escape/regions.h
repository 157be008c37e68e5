// The escape's regions: what happens when somebody walks into a named part of the level.
#pragma once

#include "engine/types.h"
#include "shell/math.h"
#include "shell/numbers.h"

#include <bitset>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct RegionTrigger {
    bool m_bRepeats = false;         ///< with each update while somebody is inside; else once until the next reset
    bool m_bForVip = false;          ///< instead of players
    std::uint8_t m_nTeam = kNoTeam;  ///< whose players count, kNoTeam: all
    /// Who is inside, kNoPlayer for the VIP, and the region's place.
    std::function<void(std::uint8_t player, const LTVector& place)> m_OnEnter;
    std::function<void(std::uint8_t player)> m_OnLeave;
};

class CRegionController {
public:
    /// All regions of the level whose names begin with the word act as one. The first trigger of a word stays. False
    /// when the level has no such region.
    bool AddRegion(std::string_view name, RegionTrigger trigger);
    void EnableRegion(std::string_view name);
    void ResetRegions();  ///< none is enabled, nobody inside, nothing has happened
    void ClearRegions() { m_Regions.clear(); }
    void Update();

private:
    struct Place : Box {
        LTVector m_vPosition;
    };
    struct Body : Box {
        std::uint8_t m_nPlayer = kNoPlayer;
        std::uint8_t m_nTeam = kNoTeam;
    };
    struct RegionEntry {
        RegionTrigger m_Trigger;
        std::vector<Place> m_Places;
        bool m_bFired = false;
        bool m_bActive = false;
        std::bitset<kMaxPlayers> m_Inside;

        bool IsWaiting() const;
        void Test(const Body& body);
    };

    static Box MeasureBody(HOBJECT object);

    std::map<std::string, RegionEntry, std::less<>> m_Regions;
    std::vector<Body> m_Players;  ///< the living ones, in each update anew
};
