#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::UpdateNanoCountdown() {}
[[gnu::weak]] void CRoundMgr::SelectZeda4Hero(int transformed) {}
[[gnu::weak]] void CRoundMgr::SelectNano3Hero() {}
[[gnu::weak]] std::uint8_t CRoundMgr::PickRandomSlots(int flags, std::span<const std::uint8_t> skipped) {
    return kNoPlayer;
}
[[gnu::weak]] void CRoundMgr::SetupC4Models(int gameType) {}
[[gnu::weak]] void CRoundMgr::RemoveC4Object() {}
