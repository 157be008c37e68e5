/*
 * Supplies weak rope-area methods that track no rope holder and relay no movement.
 */
#include "world/rappel_area.h"

[[gnu::weak]] bool CRappelArea::IsPlayerInside(HOBJECT) const { return false; }
[[gnu::weak]] void CRappelArea::TakeRope(std::uint8_t) {}
[[gnu::weak]] void CRappelArea::ReleaseRope(std::uint8_t) {}
[[gnu::weak]] void CRappelArea::RelayVelAndRot(const GAMEPROTO_CS_RAPPEL_VELANDROT&) {}
// Null for any index, so check the result before use.
[[gnu::weak]] CRappelArea* FindRappelArea(int) { return nullptr; }
