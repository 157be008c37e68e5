/*
 * Handles basic match state for CRoundMgr and forwards engine messages to its base class. The
 * registration methods keep none of the objects they receive.
 */
#include "rules/round_mgr.h"

#include "shell/room_info.h"

[[gnu::weak]] std::uint32_t CRoundMgr::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] void CRoundMgr::Update() {}
[[gnu::weak]] void CRoundMgr::InitMatch(RoomInfo& room) {
    // Clears the end flag only when users are present. After a finished game with 0 users it stays
    // true, so IsGameOver still reports true.
    if (GetUserCount() > 0) m_bGameEnded = false;
}
// Takes a shared_ptr by value but does not retain it, so the reference held by the parameter is
// released after the call.
[[gnu::weak]] void CRoundMgr::SetRoundEndChecker(std::shared_ptr<Event::EventChecker> checker) {}
[[gnu::weak]] void CRoundMgr::RecordRespawnedUser(std::uint8_t slot) {}
[[gnu::weak]] void CRoundMgr::AddAmmoSupplySite(HOBJECT site) {}
[[gnu::weak]] void CRoundMgr::RegisterBurrowSite(HOBJECT site) {}
[[gnu::weak]] void CRoundMgr::RegisterDamageSite(HOBJECT site) {}
[[gnu::weak]] void CRoundMgr::RegisterRoundStartObject(HOBJECT object) {}
