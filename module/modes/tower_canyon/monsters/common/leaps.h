// Leaps from place to place, which the frame flies: the monster neither walks nor thinks on its way.
#pragma once

class AIServerObject;
struct LTVector;

/// From where it is, at a launch angle in degrees. False when no arc leads there at that angle: then it stays where it
/// is.
bool Leap(AIServerObject& monster, const LTVector& to, float timeRate, float degrees);
bool IsLeaping(const AIServerObject& monster);  ///< until it has landed
