// The objects that run a map's events. The shell keeps their handles, which these functions set and clear. Creating one
// removes the one before, and makes a new one only on maps that have it.
#pragma once

void CreateAIEventObject();
void DestroyAIEventObject();
void CreateDropBoxHandler();
void DestroyDropBoxHandler();
void CreateCameraEventObject();
void DestroyCameraEventObject();
