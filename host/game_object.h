// What the headless engine knows of an object.
#pragma once

#include "engine/object.h"
#include "engine/server.h"
#include "host/message_log.h"

#include <array>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace host {

struct ModelData;

struct Tracker {
    std::uint8_t number = ILTModel::kMainTracker;
    int animation = -1;
    bool looping = false;
    float rate = 1;
    double since = 0;      ///< game time at which `position` was true
    double position = 0;   ///< milliseconds
    double keysUpTo = -1;  ///< milliseconds up to which the object has heard of its keys
};

struct GameObject {
    HOBJECT handle;
    const ClassDef* objectClass = nullptr;
    void* storage = nullptr;
    BaseClass* instance = nullptr;  ///< null for the level's fixed geometry

    std::string name;
    ObjectType type = ObjectType::Plain;
    std::array<std::uint32_t, 4> flags{};
    std::uint8_t containerCode = 0;
    bool active = true;
    bool removed = false;
    bool complete = false;  ///< has had AllObjectsCreated

    // Its body.
    LTVector position;
    LTRotation rotation;
    LTVector scale{1, 1, 1};
    LTVector dims;
    LTVector velocity;
    float mass = 1;
    std::uint32_t body = 0;         ///< its number among the bodies
    std::uint32_t bodyChanges = 0;  ///< counts what could make others fall from it
    std::uint32_t touchedInFrame = 0;
    bool isClient = false;  ///< moved by its client alone
    bool isPlaced = false;  ///< since the last frame's movement
    bool isDriven = false;  ///< stands in the list of bodies that the engine moves
    HOBJECT restsOn;        ///< as long as that doesn't change, there is nothing to move
    std::uint32_t restsOnChanges = 0;

    std::unique_ptr<SentMessage> creation;  ///< that clients have heard, and newcomers hear; null for none

    // Its updates.
    std::size_t place = 0;  ///< in the list of living objects
    bool counts = false;    ///< whether time goes by for FrameTime
    double countsSince = 0, counted = 0;

    const ModelData* model = nullptr;
    std::vector<Tracker> trackers;

    bool Has(ObjectFlag flag) const { return (flags[0] & flag) != 0; }
    bool HasBody() const { return active && type != ObjectType::Plain; }
};

}  // namespace host
