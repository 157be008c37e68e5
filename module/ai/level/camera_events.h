// Camera shots that a map shows by its own table: at a time of a round, or after another shot.
#pragma once

#include "ai/level/event_info.h"
#include "world/level_object.h"

#include <vector>

class CameraEventObject : public LevelObject {
public:
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

    void BuildCameraEvents();           ///< at a round start: all are to come again
    void PlayLinkedCamera(int number);  ///< one that waits for a link

private:
    void OnInitialUpdate() override;
    void OnUpdate() override;

    CameraEventInfo* FindLinked(int number);  ///< null for none
    void Play(CameraEventInfo* shot);         ///< and those that follow at once

    std::vector<CameraEventInfo> m_Shots;
};

CameraEventObject* GetCameraEventObject();  ///< null before a world has started

// The shell keeps its handle. Creating one removes the one before.
void CreateCameraEventObject();
void DestroyCameraEventObject();
void StartCameraEvents();  ///< at a round start
