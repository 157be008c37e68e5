// Trees ask for the way to their target in each update. Most of the time the monster has it already.
#pragma once

class AIServerObject;
struct LTVector;

/// Whether its present way leads near enough to that place. The further away a target is, the more it may move before
/// that matters.
bool HasWayTo(AIServerObject& monster, const LTVector& target);
