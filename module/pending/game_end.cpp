#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::OnGameEnd(int userNumberA, int userNumberB) {}
