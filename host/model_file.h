// A model as a text file: what the server has to know of it.
//
//     animation Walk  1200   40 90 40    # milliseconds, half extents
//         key Footstep  300 900          # the times at which it is reached
//     socket RightHand
//     node Head   0 75 0   12 15 12      # centre of the part in the standing model, half extents
#pragma once

#include "engine/types.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace host {

struct ModelKey {
    std::string name;
    std::uint32_t time = 0;  ///< milliseconds since the animation's start
};

struct ModelAnimation {
    std::string name;
    std::uint32_t length = 0;    ///< milliseconds, never 0
    LTVector dims;               ///< half extents
    std::vector<ModelKey> keys;  ///< by time
};

struct ModelNode {
    std::string name;
    LTVector centre;  ///< from the object's position
    LTVector dims;    ///< half extents; zero for a node that nothing can hit
};

/// Animations, sockets and nodes are known by their place in the lists.
struct ModelData {
    std::vector<ModelAnimation> animations;
    std::vector<std::string> sockets;
    std::vector<ModelNode> nodes;
};

/// Throws TextFileError.
ModelData ParseModel(std::string_view text, std::string_view fileName);

}  // namespace host
