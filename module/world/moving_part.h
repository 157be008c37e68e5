// Parts of the level that the clients move: doors and lifts. The engine's object stays where the level has it, so
// whoever asks what is in the way, or what somebody stands on, asks here, too.
#pragma once

#include "shell/object_list.h"
#include "world/level_object.h"

#include <cstdint>

class MovingPart : public LevelObject {
public:
    virtual LTVector GetShift() const = 0;               ///< how far it is from where the level has it
    virtual LTVector GetReach(float seconds) const = 0;  ///< how far it can go in that time along each axis, either way
    /// Milliseconds since it has come back to where the level has it; 0 while it is away.
    virtual std::uint32_t GetTimeAtHome() const = 0;

private:
    LevelList<MovingPart>::Entry m_Entry{*this};
};

/// Whether a body of these half extents can have gone this way through the place of a part that is away. Who says so
/// may have a slow line, and the part may have come back since.
bool IsWayThroughMovedPart(const LTVector& from, const LTVector& to, const LTVector& dims);

/// Whether a body at this place may stand or ride on one.
bool IsOnMovingPart(const LTVector& position, const LTVector& dims);
