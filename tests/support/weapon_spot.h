// A weapon that the map gives its players: it lies at each round's start where the level has an object "WeaponSpot1".
#pragma once

#include "data/map_bute.h"
#include "equipment/weapon.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/utils.h"

#include <algorithm>
#include <iterator>
#include <vector>

class WeaponSpot {
public:
    static constexpr std::uint16_t kWeapon = 9;  ///< of the sample; nobody brings it

    /// For levels that have none.
    static constexpr const char* kObject = "CSoccerRespawnPoint\n Name WeaponSpot1\n Pos 0 20 900\n";

    WeaponSpot() { m_Map.SpotWeaponType[0] = kWeapon; }
    ~WeaponSpot() { m_Map.SpotWeaponType[0] = kNoWeapon; }

    /// All that lie somewhere.
    static std::vector<int> ListGround() {
        std::vector<int> weapons;
        std::ranges::transform(GetDroppedWeapons(), std::back_inserter(weapons), &CWeapon::m_nWeaponId);
        return weapons;
    }

private:
    MapBute& m_Map = const_cast<MapBute&>(*GetMapBute(GetCurrentMapIndex()));
};
