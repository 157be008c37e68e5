/*
 * Defines weak CRoundMgr steps for resuming a round; ResumeRound does not itself trigger the
 * placement, notification or sending steps below.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::ResumeRound() {}
[[gnu::weak]] void CRoundMgr::PlaceWeaponSpots() {}
[[gnu::weak]] void CRoundMgr::NotifyRegisteredObjectsRoundStart() {}
[[gnu::weak]] void CRoundMgr::NotifyRegisteredObjectsOfPlayer(HOBJECT player) {}
[[gnu::weak]] void CRoundMgr::SendCurrentRound(HCLIENT client) {}
[[gnu::weak]] void CRoundMgr::SendTM2DrawCount(HCLIENT client) {}
