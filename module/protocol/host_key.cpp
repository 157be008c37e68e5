/*
 * Yields the round manager's host key, or 0 without a manager.
 */
#include "protocol/message_class.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"

std::uint8_t GetHostKey() { return g_pRoundMgr ? g_pRoundMgr->m_nHostKey : 0; }
