/*
 * Provides weak award steps for team and deathmatch rounds. They pick no player and grant nothing,
 * and AwardRoundEPTeam reports false for any round result.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::SelectRoundMVP(const RoundResult& result) {}
[[gnu::weak]] bool CRoundMgr::AwardRoundEPTeam(const RoundResult& result) { return false; }
[[gnu::weak]] void CRoundMgr::AwardRoundEPDeathMatch() {}
[[gnu::weak]] void CRoundMgr::FillRoundAwardsTeam() {}
[[gnu::weak]] void CRoundMgr::FillRoundAwardsDeathMatch() {}
[[gnu::weak]] void CRoundMgr::PickThirdAwardTeam() {}
