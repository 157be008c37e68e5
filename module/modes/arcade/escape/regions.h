// The escape's regions: what happens when somebody walks into a named part of the level.
#pragma once

#include "engine/types.h"
#include "shell/numbers.h"

#include <bitset>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

class CCharacter;

/// What a region reacts to. All regions of the level whose names begin with the word act as one.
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
    void AddRegion(std::string_view name, RegionTrigger trigger);  ///< the first one of a name stays
    void EnableRegion(std::string_view name) { SetActive(name, true); }
    void DisableRegion(std::string_view name) { SetActive(name, false); }
    void ResetRegions();  ///< none is enabled, nobody inside, nothing has happened
    void ClearRegions() { m_Regions.clear(); }
    void Update();

    /// The place of the region that his body touches; null for none.
    static const LTVector* FindRegionOf(std::string_view name, const CCharacter& character);

private:
    struct RegionEntry {
        RegionTrigger m_Trigger;
        bool m_bFired = false;
        bool m_bActive = false;
        std::bitset<kMaxPlayers> m_Inside;
    };

    void SetActive(std::string_view name, bool active);
    static void CheckPlayers(const std::string& name, RegionEntry& region);
    static void CheckVip(const std::string& name, RegionEntry& region);
    static void Enter(RegionEntry& region, std::uint8_t player, const LTVector& place);

    std::map<std::string, RegionEntry, std::less<>> m_Regions;
};
