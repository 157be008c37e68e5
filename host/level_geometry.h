// The fixed geometry of a level: what rays, bodies and feet meet.
#pragma once

#include "host/box_grid.h"
#include "host/sweeps.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace host {

struct Level;

class LevelGeometry {
public:
    struct Hit {
        float time = 0;
        LTVector normal;
        std::uint32_t polygon = 0;  ///< counted from 1
        std::uint32_t surface = 0;
    };

    void Load(const Level& level);
    const vectors::Box& Bounds() const { return m_Bounds; }

    std::optional<Hit> Ray(const LTVector& from, const LTVector& way);
    /// Where the ray comes out again of what it has met at `hit`. A single triangle has no thickness.
    Hit FarSide(const LTVector& from, const LTVector& way, const Hit& hit);
    std::optional<Hit> Sweep(const vectors::Box& start, const LTVector& way);
    std::optional<LTVector> Touch(const vectors::Box& box);  ///< the normal of a surface that the box meets

private:
    std::vector<vectors::Box> m_Boxes;
    std::vector<std::uint32_t> m_BoxSurfaces;
    std::vector<Triangle> m_Triangles;  ///< numbered behind the boxes
    vectors::Box m_Bounds{{-10000, -10000, -10000}, {10000, 10000, 10000}};
    BoxGrid m_Grid;
};

}  // namespace host
