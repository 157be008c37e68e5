#include "world/sheep_respawn_point.h"

#include "data/text_values.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

namespace {

constexpr PropertyDef kProperties[] = {LongInt("Type")};

constexpr std::string_view kNamePrefix = "SheepRespawnPoint";

}  // namespace

REGISTER_CLASS(SheepRespawnPoint, kProperties);

std::uint32_t SheepRespawnPoint::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::AllObjectsCreated) {
        if (g_pRoundMgr)
            g_pServer->SendToObject(Pack(kObjectMessageRespawnPointAdded), m_hObject, g_pRoundMgr->m_hObject);
        return 1;
    }
    const std::uint32_t result = BaseClass::EngineMessageFn(message, data, value);
    if (message != EngineMessage::PreCreate) return result;
    auto& info = *static_cast<ObjectCreateInfo*>(data);
    info.objectType = ObjectType::Plain;
    if (value == kCreatedFromLevel) {
        info.Read("Type", m_nType);
        if (info.name.size() > kNamePrefix.size()) m_nIndex = ParseInt(info.name.substr(kNamePrefix.size()));
    }
    return 1;
}
