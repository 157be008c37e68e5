// Boxes of a level that ILTServer::ContainersOf finds: by these an object learns what it is in.
#pragma once

#include "world/object_property.h"

/// Tells the kinds of containers apart, for the engine alone.
enum ContainerCode : std::uint8_t {
    kContainerSubZone = 19,
    kContainerDodgeZone = 20,
    kContainerRespawnZone = 21,
};

/// At PreCreate. It doesn't turn, however it was placed.
inline void MakeContainer(ObjectCreateInfo& info, ContainerCode code) {
    SetupVolumeBrushRecord(info);
    info.rotation = {};
    info.containerCode = code;
}
