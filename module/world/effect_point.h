// Points of a level at which events show effects, and those of the burrows.
#pragma once

class EffectPointList {
public:
    void Clear();          ///< before a world starts
    void SendPointData();  ///< all points, to all clients
};

class BurrowEffectMap {
public:
    void Clear();
    void SendPointData();
};
