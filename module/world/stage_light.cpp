/*
 * Sends the settings of each stage light to clients and finds a light's object by its number. The
 * properties are read into m_Light during creation and packed as the creation message once all of
 * the level's objects exist. Each light holds an entry in a shared list, which FindStageLight
 * searches.
 */
#include "world/stage_light.h"

#include "protocol/level_events.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "world/level_object.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    LongInt("Index"),
    Real("Speed", 1),
    Real("MinRadius", 1),
    Real("MaxRadius", 1),
    Color("LightColor", {255, 255, 255}),
};

}  // namespace

class CStageLight : public LevelObject {
public:
    // Each light sets the same value, so the state tells that there are stage lights, not how
    // many.
    CStageLight() { g_pServer->SetServerState(ServerState::StageLights, 1); }
    std::uint16_t GetIndex() const { return m_Light.m_nLight; }

private:
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.flags = kFlagForClients | kFlagVisible;
        if (!isFromLevel) return;
        ReadValue(info, "Index", m_Light.m_nLight);
        info.Read("Speed", m_Light.m_fSpeed);
        info.Read("MinRadius", m_Light.m_fMinRadius);
        info.Read("MaxRadius", m_Light.m_fMaxRadius);
        info.Read("LightColor", m_Light.m_vColor);
    }
    void OnAllObjectsCreated() override { SetCreationMessage(Pack(MSG_SC_INIT_STAGELIGHT, m_Light)); }

    GAMEPROTO_SC_INIT_STAGELIGHT m_Light;
    LevelList<CStageLight>::Entry m_Entry{*this};
};
REGISTER_CLASS(CStageLight, kProperties);

HOBJECT FindStageLight(std::uint16_t index) {
    const CStageLight* const found =
        LevelList<CStageLight>::Find([=](const CStageLight& light) { return light.GetIndex() == index; });
    // The list yields a light or null, and null must become an empty handle before m_hObject is
    // touched.
    return found ? found->m_hObject : HOBJECT{};
}
