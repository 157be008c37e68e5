// What supply boxes give, and where they stand on a map.
#pragma once

#include "data/record_types.h"
#include "engine/types.h"

#include <string_view>

/// The fields have the names of their keys in the table.
struct DistributionBoxBute {
    std::int32_t BoxType = 0;
    std::int32_t BonusType = 0;
    std::int32_t NumberOfDistribution = 0;  ///< how many of the map's boxes are of this type
    std::uint16_t WeaponType = 0;
};
static_assert(sizeof(DistributionBoxBute) == 16);

inline constexpr int kMaxDistributionBoxes = 15;
inline constexpr int kMaxBoxStartPoints = 20;

bool LoadDistributionBoxTable();
void ClearDistributionBoxTable();
int GetDistributionBoxCount();
const DistributionBoxBute* GetDistributionBoxBute(int boxType);

struct BoxStartPoint {
    LTVector m_vPosition;
    LTRotation m_rRotation;
};

/// Takes the places of boxes from the map's file, moved by the offset. False when the file can't be opened.
bool LoadBoxStartPoints(std::string_view path, const LTVector& offset);
int GetBoxStartPointCount();
const BoxStartPoint* GetBoxStartPoint(int index);
