/*
 * Keeps the start points of boxes from one place file in a fixed array and hands them out by
 * index. A load sets the count to 0 first, so the old places are gone even when reading fails.
 */
#include "data/distribution_box_bute.h"
#include "data/place_file.h"

namespace {

std::array<BoxStartPoint, kMaxBoxStartPoints> g_Places;
int g_nPlaces = 0;

}  // namespace

bool LoadBoxStartPoints(std::string_view path, const LTVector& offset) {
    g_nPlaces = 0;
    return ReadPlaceFile(std::string(path), "BoxStartPoint", "BoxStartPoint Loading Failed", [&](RecordReader& from) {
        // Takes the places that come after the array is full.
        BoxStartPoint ignored;
        const bool fits = g_nPlaces < kMaxBoxStartPoints;
        BoxStartPoint& place = fits ? g_Places[static_cast<std::size_t>(g_nPlaces++)] : ignored;
        ReadPlace(from, offset, place.m_vPosition, place.m_rRotation);
    });
}

int GetBoxStartPointCount() { return g_nPlaces; }

const BoxStartPoint* GetBoxStartPoint(int index) {
    return index >= 0 && index < g_nPlaces ? &g_Places[static_cast<std::size_t>(index)] : nullptr;
}
