// What the chains' files share: how one monster of a chain is moved, and how it is killed.
#pragma once

#include "engine/types.h"

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <vector>

class AIServerObject;
class AIServerObjectBase;
class AIServerObjectManager;
struct AIChain;

inline constexpr std::string_view kMoveSound = "ZumaRule_Move";

// Speeds are factors. Walking may end a monster.
void Stop(AIServerObject& object);
void Walk(AIServerObjectManager& manager, AIServerObject& object, float speed);
inline void Resume(AIServerObjectManager& manager, AIServerObject& object) { Walk(manager, object, 1); }
void PullBack(AIServerObjectManager& manager, AIServerObject& object, float speed);
void StartMoveSound(AIServerObject& object);
void EndMoveSound(AIServerObject& object);

float GetPhaseSpacing(const AIServerObject& ahead);  ///< what a boss needs beside its own spacing
float GetSpacing(AIServerObject& ahead);             ///< how far the next one stays behind it
double GetGap(const AIServerObject& ahead, const AIServerObject& behind);

void Renumber(std::vector<AIChain>& chains, std::size_t first);  ///< tells the monsters their places, from there on

void Slay(AIServerObjectBase& object, std::int32_t damageType);
/// Its health and one more, as if it had done it itself.
void LetDie(AIServerObject& object, std::int32_t damageType);
