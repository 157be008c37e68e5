// The objects that run a map's events. The shell keeps their handles, which these functions set and clear. Creating one
// removes the one before, and makes a new one only on maps that have it.
#pragma once

#include "ai/level/camera_events.h"
#include "engine/types.h"

#include <array>

void CreateAIEventObject();
void DestroyAIEventObject();
void CreateDropBoxHandler();
void DestroyDropBoxHandler();

// What each of them does at a round start. Nothing where the map has none.
void StartAIEvents();
void StartDropBoxes();

void PlayAICutScene(int scene);  ///< 1 to 5; the match waits for it
void DecideCutScene();           ///< holds the match or lets it go, once all who watch the scene have said the same
void RemoveSpecialBoxes();       ///< supply boxes with special weapons or air strikes; nothing where the map has none
/// Factors of the world, the players and the sounds. All clients hear of it.
void StartSlowMotion(const std::array<float, 3>& factors);
void EndSlowMotion();                   ///< whoever has begun it, and the clients hear of it
void SendSlowMotionTo(HCLIENT client);  ///< null: to all; nothing when there is none

// For a player who joins a running match; nothing on maps without the object.
void SendAIEventStateTo(HCLIENT client);
void SendDropBoxesTo(HCLIENT client, bool joinedLate);

// Set by events of a level: the ability costs nothing.
extern bool g_bUnlimitedTackle;
extern bool g_bUnlimitedRoundKick;
