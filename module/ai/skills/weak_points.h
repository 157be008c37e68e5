// Weak points of bosses, for whoever breaks them.
#pragma once

class AIServerObject;
class CParts;

/// Hands a part without health to its owner's skill of weak points, which destroys it later. False when the owner has
/// no such skill.
bool GivePartToSkill(AIServerObject& owner, CParts& part);
