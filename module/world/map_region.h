// Named regions of a map, and the escape in kGameTypeEscape: whoever reaches the region gets away.
#pragma once

#include "engine/types.h"
#include "shell/globals.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class CCharacter;

struct MapRegionRecord {
    std::string m_sName;
    LTVector m_vPosition;
    LTRotation m_rRotation;
    LTVector m_vDims;
    LTVector m_vMinimum, m_vMaximum;
};

class CMapRegionMgr {
public:
    void Reset();
    void AddRegion(const MapRegionRecord& region) { m_Regions.push_back(region); }
    void ClearRegions() { m_Regions.clear(); }
    const MapRegionRecord* FindRegion(std::string_view name) const;  ///< letter case doesn't matter
    std::span<const MapRegionRecord> GetRegions() const { return m_Regions; }

    void SetShowAllPlayerRadar(bool show);
    bool IsAllPlayerRadarShown() const { return m_bShowAllPlayerRadar; }
    void ResetRadarTimer();  ///< at the change of sides, after SetEscapingTeam
    void SetEscapingTeam(int team) { m_nEscapingTeam = static_cast<std::uint8_t>(team); }
    void Update();  ///< every frame

private:
    void UpdateRadar();
    bool CheckEscapeRegion();
    void LetEscape();
    bool Escape(CCharacter& character);
    int GetPlayerCountBucket() const;  ///< steps of the bonus for an escape

    std::vector<MapRegionRecord> m_Regions;
    std::uint8_t m_nEscapingTeam = 0;
    std::uint32_t m_nLastEscape = 0;  ///< milliseconds, 0 for none yet; also the next two
    std::uint32_t m_nCounterTime = 0;
    std::uint32_t m_nRadarDelay = 120000;
    int m_nLastCounter = -1;
    bool m_bShowAllPlayerRadar = false;
};
