/*
 * Room setups answer false and write no round settings; the form lookup returns its argument, so 3
 * gives 3.
 */
#include "rules/round_mgr.h"

[[gnu::weak]] bool CRoundMgr::SetupNanoRoomDefaults() { return false; }
[[gnu::weak]] bool CRoundMgr::SetupNano3Room() { return false; }
[[gnu::weak]] bool CRoundMgr::SetupZeda4Room() { return false; }
[[gnu::weak]] bool CRoundMgr::SetupAIModeRoom() { return false; }
[[gnu::weak]] int GetNanoBaseForm(int form) { return form; }
