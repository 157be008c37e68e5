/*
 * Tells whether an object stands in a box of the level, and describes that box to clients. The
 * level's properties are read first; once all objects exist, the site stores its position, which
 * the test uses from then on, and registers with the round manager.
 */
#include "ai/level/burrow_site.h"

#include "protocol/boss.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"

namespace {

constexpr std::uint32_t kNumberFlag = 0x100000;  // for the level editor

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox), LongInt("ID_Index", 0, kNumberFlag), LongInt("ID_Type", 0, kNumberFlag),
    Real("RetryHoldingTime"),  // milliseconds
};

}  // namespace

REGISTER_CLASS(AIBurrowSite, kProperties);

void AIBurrowSite::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= kFlagForClients;
    // A site that does not come from the level gets the flag too, but keeps -1 as index and type.
    if (!isFromLevel) return;
    info.Read("Dims", m_vDims);
    info.Read("ID_Index", m_nIndex);
    info.Read("ID_Type", m_nType);
    info.Read("RetryHoldingTime", m_fRetryTime);
}

void AIBurrowSite::OnAllObjectsCreated() {
    m_vPosition = GetPosition();
    SetCreationMessage(
        Pack(MSG_SC_AIBURROWSITE, GAMEPROTO_SC_AIBURROWSITE{.m_nIndex = m_nIndex, .m_vHalfExtents = m_vDims}));
    if (g_pRoundMgr) g_pRoundMgr->RegisterBurrowSite(m_hObject);
}

bool AIBurrowSite::IsObjectInside(HOBJECT object) const {
    LTVector position;
    return g_pServer->GetPosition(object, position) && IsPointInsideBox(position, BoxAround(m_vPosition, m_vDims * 2));
}

std::uint32_t AIBurrowSite::GetRetryTime() const {
    // The fraction is cut off: 1500.7 gives 1500, while 0.5 and negative values give 0.
    return m_fRetryTime > 0 ? static_cast<std::uint32_t>(TruncateToInt32(m_fRetryTime)) : 0;
}
