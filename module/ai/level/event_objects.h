// The objects that run a map's events. The shell keeps their handles, which these functions set and clear. Creating one
// removes the one before, and makes a new one only on maps that have it.
#pragma once

void CreateAIEventObject();
void DestroyAIEventObject();
void CreateDropBoxHandler();
void DestroyDropBoxHandler();
void CreateCameraEventObject();
void DestroyCameraEventObject();

// What each of them does at a round start. Nothing where the map has none.
void StartAIEvents();
void StartDropBoxes();
void StartCameraEvents();
