#include "world/ammo_supply_site.h"

#include "protocol/world.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"

constexpr PropertyDef kProperties[] = {
    Vector("Dims", {}, kPropertyBox),  // a box; or, with x alone above 1, a sphere of that radius
    LongInt("Index"),
};

REGISTER_CLASS(AmmoSupplySite, kProperties);

void AmmoSupplySite::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= kFlagForClients;
    if (!isFromLevel) return;
    info.Read("Dims", m_vDims);
    info.Read("Index", m_nIndex);
}

void AmmoSupplySite::OnAllObjectsCreated() {
    SetCreationMessage(
        Pack(MSG_SC_AMMOSUPPLYSITE,
             GAMEPROTO_SC_AMMOSUPPLYSITE{.m_vDims = m_vDims, .m_nIndex = static_cast<std::uint16_t>(m_nIndex)}));
    if (g_pRoundMgr) g_pRoundMgr->AddAmmoSupplySite(m_hObject);
}

/// It reaches further than its size says: a sphere 1.4 times, a box twice.
bool AmmoSupplySite::IsInside(HOBJECT object) const {
    LTVector position;
    if (!m_bActive || !g_pServer->GetPosition(object, position)) return false;
    const bool isBox = m_vDims.x > 1 && m_vDims.y > 1 && m_vDims.z > 1;
    if (isBox) return IsPointInsideBox(position, BoxAround(GetPosition(), m_vDims * 2));
    return VectorDistanceSqr(position, GetPosition()) < 2 * m_vDims.x * m_vDims.x;
}
