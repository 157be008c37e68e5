/*
 * Makes UpdateBetweenRounds a weak no-op, so calling it repeatedly changes nothing.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::UpdateBetweenRounds() {}
