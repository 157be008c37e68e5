/*
 * Keeps the per-round update, respawn update and world-entry steps weak and empty.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::UpdateRound() {}
[[gnu::weak]] void CRoundMgr::UpdateRespawns() {}
[[gnu::weak]] void CRoundMgr::OnPlayerEnteredWorld(std::uint8_t slot) {}
