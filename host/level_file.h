// A level as a text file: first its fixed geometry, then its objects, each with its properties in indented lines:
//
//     surface 3                         # texture type of what follows
//     box       -10 0 -10   10 20 10    # two opposite corners
//     triangle  0 0 0   0 0 5   5 0 0
//
//     GameStartPoint
//         Name      "Start A"
//         Pos       100 0 -50
//         Rotation  0 90 0              # pitch, yaw and roll in degrees
//
// Lengths are centimetres, y is up.
#pragma once

#include "engine/object.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace host {

struct LevelBox {
    LTVector minimum, maximum;
    std::uint32_t surface = 0;
};

struct LevelTriangle {
    std::array<LTVector, 3> corners;
    std::uint32_t surface = 0;
};

struct LevelObject {
    std::string className;
    ObjectCreateInfo info;  ///< with class, properties, name, position, rotation and scale
    LTVector dims;          ///< half extents: the property that gives the class its size, else "Dims", else zero
    int line = 0;
};

struct Level {
    std::vector<LevelBox> boxes;
    std::vector<LevelTriangle> triangles;
    std::vector<LevelObject> objects;   ///< in the order of the file
    std::vector<std::string> warnings;  ///< with file and line: properties of classes that the server needs nothing of
};

/// Throws TextFileError, also for a class that isn't among `classes`, a property that its class doesn't have, and a
/// value that doesn't fit its property. Every object may have Name, Pos, Rotation, Scale, Dims and Filename. Without
/// classes every object is taken as it stands: for tools that only look at the level.
Level ParseLevel(std::string_view text, std::string_view fileName, std::span<const ClassDef* const> classes);

}  // namespace host
