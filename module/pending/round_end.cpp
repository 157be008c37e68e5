/*
 * Weakly defines EndRound and AccumulateRoundStatistics as independent no-ops; ending a round does
 * not trigger accumulation.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::EndRound(RoundResult result) {}
[[gnu::weak]] void CRoundMgr::AccumulateRoundStatistics() {}
