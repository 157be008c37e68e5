#include "world/sheep_respawn_point.h"

#include "data/text_values.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"

namespace {

constexpr PropertyDef kProperties[] = {LongInt("Type")};

constexpr std::string_view kNamePrefix = "SheepRespawnPoint";

}  // namespace

REGISTER_CLASS(SheepRespawnPoint, kProperties);

void SheepRespawnPoint::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    if (!isFromLevel) return;
    info.Read("Type", m_nType);
    if (info.name.size() > kNamePrefix.size()) m_nIndex = ParseInt(info.name.substr(kNamePrefix.size()));
}

void SheepRespawnPoint::OnAllObjectsCreated() { TellRule(Pack(kObjectMessageRespawnPointAdded), m_hObject); }
