/*
 * Weakly defines round start and bonus-level loading as separate no-ops.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::StartRound() {}
[[gnu::weak]] void CRoundMgr::LoadBonusLevels() {}
