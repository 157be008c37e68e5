/*
 * Moves a dead monster in a straight line to a given place within half a second. Begin notes both
 * ends and tells the clients; after that Update has to be called regularly, and does nothing once
 * the fall is over.
 */
#include "modes/tower_canyon/monsters/common/corpse_fall.h"

#include "ai/path_tools.h"
#include "protocol/message_class.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

void CorpseFall::Begin(const AIServerObject& monster, const LTVector& to) {
    m_bFalls = true;
    m_nStart = g_pServer->Milliseconds();
    g_pServer->GetPosition(monster.m_hObject, m_vFrom);
    m_vTo = to;
    MessageWriter notice = Pack(MSG_SC_AI3_DEAD_DROP);
    notice.WriteBits(static_cast<std::uint32_t>(monster.m_nAIIndex), 32);
    notice.WritePosition(m_vFrom);
    notice.WritePosition(m_vTo);
    SendToClient(notice, {});
}

void CorpseFall::Update(AIServerObject& monster) {
    constexpr float kDuration = 500;  // ms
    if (!m_bFalls) return;
    // After 250 ms the share is 0.5; the cap at 1 makes the last step end exactly at m_vTo.
    const float share = std::min(static_cast<float>(g_pServer->Milliseconds() - m_nStart) / kDuration, 1.0f);
    PathStep{monster}.GoTo(m_vFrom + (m_vTo - m_vFrom) * share);
    m_bFalls = share < 1;
}
