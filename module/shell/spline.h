// A curve through a few points, for things that fly or move along a path.
#pragma once

#include "engine/types.h"

#include <vector>

class SplinePath {
public:
    enum Mode { Linear, BSpline, CatmullRom, Hermite };  ///< a B-spline passes near its points, the others through them

    void Clear();
    /// `uniform`: it takes as long from each point to the next; else the speed stays the same.
    void Build(const std::vector<LTVector>& points, bool uniform, bool closed);
    /// t runs from 0 to 1, and begins anew beyond.
    LTVector GetPoint(float t) const;
    float GetLength() const { return m_fLength; }  ///< of the straight lines between the points
    const std::vector<float>& GetKnots() const { return m_Knots; }

    Mode m_eMode = Linear;  ///< set it before Build

private:
    bool m_bClosed = false;
    std::vector<LTVector> m_Points;  ///< a closed path ends with the first one again
    std::vector<float> m_Knots;      ///< the t at which the curve passes each point
    float m_fLength = 0;
};
