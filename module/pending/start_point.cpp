/*
 * Lets a start point object exist in the world while offering no place to start from. Place
 * queries return an empty optional, loaders report false and slot claims give kNoPlayer, so a
 * caller has to test the result before using it.
 */
#include "world/start_point.h"

// Forwarding keeps the base class handling of engine messages and returns its result unchanged.
[[gnu::weak]] std::uint32_t GameStartPoint::EngineMessageFn(EngineMessage message, void* data, float value) {
    return BaseClass::EngineMessageFn(message, data, value);
}
[[gnu::weak]] std::optional<StartPlace> GameStartPoint::GetStartPoint(std::uint8_t slot, const StartPointQuery& query) {
    return {};
}
[[gnu::weak]] std::optional<StartPlace> GameStartPoint::GetRespawnPoint(std::uint8_t slot) { return {}; }
[[gnu::weak]] std::uint8_t GameStartPoint::ClaimStartSlot(std::uint8_t slot, bool perPlayer) { return kNoPlayer; }
[[gnu::weak]] void GameStartPoint::ShuffleStartSlots() {}
[[gnu::weak]] bool GameStartPoint::LoadMapStartPoints() { return false; }
[[gnu::weak]] bool GameStartPoint::LoadNanoStartPoints() { return false; }
[[gnu::weak]] void GameStartPoint::Reset() {}
[[gnu::weak]] void GameStartPoint::ReleaseSlot(std::uint8_t slot) {}
[[gnu::weak]] void GameStartPoint::PlaceStartPoints() {}
[[gnu::weak]] void GameStartPoint::LoadActiveStartPoints() {}
// Index 0 comes back for any slot, even though LoadActiveStartPoints loads nothing, so it does not
// prove that a point exists.
[[gnu::weak]] int GameStartPoint::PickActiveStartPoint(std::uint8_t slot) { return 0; }
[[gnu::weak]] std::optional<StartPlace> GameStartPoint::DrawStartPoint() { return {}; }
[[gnu::weak]] std::optional<StartPlace> GameStartPoint::FindNearestStartPoint(const LTVector& position, int count,
                                                                              std::string_view prefix) const {
    return {};
}
