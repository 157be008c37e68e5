#include "character/mission_progress.h"

[[gnu::weak]] void MissionProgress::OnEvent(MissionEvent event) {}
[[gnu::weak]] bool MissionProgress::SetProgress(int index, std::uint32_t value) { return false; }
[[gnu::weak]] std::uint32_t MissionProgress::GetProgress(int index) const { return 0; }
