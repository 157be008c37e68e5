#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::InitNoDeathTime() {}
[[gnu::weak]] void CRoundMgr::SendNoDeathNotify(bool byClock) {}
[[gnu::weak]] void CRoundMgr::StartNoDeathCountdown(bool late, HCLIENT client) {}
[[gnu::weak]] void CRoundMgr::SendNoDeathTimeNotice(HCLIENT client) {}
[[gnu::weak]] void CRoundMgr::BeginNoDeathTime() {}
