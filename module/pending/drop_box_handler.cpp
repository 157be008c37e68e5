#include "ai/level/drop_box_handler.h"

[[gnu::weak]] std::uint32_t AIDropBoxHandler::OnBoxPickedUp(std::uint32_t, std::uint8_t, bool) { return 0; }
[[gnu::weak]] void AIDropBoxHandler::ApplySpecialBox(CPlayerObj*, const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX&) {}
[[gnu::weak]] LTVector AIDropBoxHandler::GetBoxSpotPosition(std::uint32_t) const { return {}; }
[[gnu::weak]] void SendBoxTouchRefused(std::uint8_t) {}
