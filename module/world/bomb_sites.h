// Where a bomb may be planted.
#pragma once

#include "engine/types.h"

#include <array>
#include <cstdint>

class CBombSites {
public:
    static constexpr int kMaxSites = 5;
    static constexpr std::uint16_t kNoSite = 0xFFFF;

    static CBombSites& GetInstance();

    void Clear();  ///< before a world starts
    bool SetSite(int index, HOBJECT object, const LTVector& halfExtents);
    void FillDefaultSites();
    void ReportMissing() const;  ///< for matches that need a bomb
    bool GetSitePosition(int index, LTVector& position) const;
    std::uint16_t FindSiteAt(const LTVector& point) const;  ///< kNoSite for none
    int GetNearestSiteIndex(const LTVector& point) const;
    void SendToClient(HCLIENT client);

    struct Site {
        HOBJECT m_hObject;  ///< null while it is not in use
        LTVector m_vDims;
        LTVector m_vPosition;
    };

    std::array<Site, kMaxSites> m_Sites;
    int m_nCount = 0;  ///< sites that the clients hear of
};
