// Boxes of a level that ILTServer::ContainersOf finds: by these an object learns what it is in.
#pragma once

#include "engine/object.h"

/// Tells the kinds of containers apart, for the engine alone.
enum ContainerCode : std::uint8_t {
    kContainerSubZone = 19,
    kContainerDodgeZone = 20,
    kContainerRespawnZone = 21,
};

/// At PreCreate. It doesn't turn, however it was placed.
inline void MakeContainer(ObjectCreateInfo& info, ContainerCode code) {
    info.rotation = {};
    info.flags |= 0x21200000;  // only clients look at them
    info.objectType = ObjectType::Volume;
    info.containerCode = code;
    info.modelFile = info.name.substr(0, 127);  // the level keeps its brushes by name
}
