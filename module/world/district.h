// Districts: numbered boxes and spheres in which the bot and arcade modes look up where somebody is.
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <vector>

class CDistrictMgr {
public:
    static CDistrictMgr& GetInstance();
    static constexpr std::uint16_t kNoDistrict = 0xFFFF;

    void Clear();  ///< before a world starts
    bool AddDistrict(int index, HOBJECT object, const LTVector& dims);
    void SendDistrictInfo(HCLIENT client);

    // Of several districts the one that was added first counts.

    std::uint16_t FindDistrictAt(const LTVector& point) const;
    int FindMarkedDistrictAt(const LTVector& point) const;  ///< one of 10001 to 10999, else -1
    /// Where a side looks: side 0 as the districts 11001 to 13999 are turned, side 1 as those from 14001 to 16999.
    bool GetSideRotationAt(int side, const LTVector& point, LTRotation& out) const;
    bool GetDistrictBox(int index, LTVector& minimum, LTVector& maximum) const;

private:
    struct District {
        int m_nIndex;
        LTVector m_vPosition;
        LTRotation m_rRotation;
        LTVector m_vDims;

        bool Contains(const LTVector& point) const;
    };

    /// Null for none.
    template <class Accepts>
    const District* Find(const LTVector& point, Accepts accepts) const;

    std::vector<District> m_Districts;
};
