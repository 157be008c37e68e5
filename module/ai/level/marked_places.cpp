// Places of a level that bosses aim at, and where walls show an effect.

#include "ai/level/map_object_registry.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

namespace {

constexpr std::uint32_t kNumberFlag = 0x100000;  // for the level editor

constexpr PropertyDef kStrikeProperties[] = {
    LongInt("Index", 0, kNumberFlag),
};
constexpr PropertyDef kWallProperties[] = {
    Vector("Dims", {}, kPropertyBox),
    LongInt("ID_Index", 0, kNumberFlag),
};

}  // namespace

class AIStrikePosition : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.flags |= kFlagForClients;
            if (value == kCreatedFromLevel) info.Read("Index", m_nIndex);
        } else if (message == EngineMessage::AllObjectsCreated) {
            LTVector position;
            g_pServer->GetPosition(m_hObject, position);
            g_pAIMapObjectRegistry->AddStrikePosition(m_nIndex, position);
        }
        return BaseClass::EngineMessageFn(message, data, value);
    }

private:
    std::int32_t m_nIndex = 0;
};
REGISTER_CLASS(AIStrikePosition, kStrikeProperties);

class AIWallEffectZone : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::PreCreate) {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.flags |= kFlagForClients;
            if (value == kCreatedFromLevel) info.Read("Dims", m_vDims);
        } else if (message == EngineMessage::AllObjectsCreated) {
            LTVector position;
            g_pServer->GetPosition(m_hObject, position);
            g_pAIMapObjectRegistry->AddWallEffectZone(m_vDims, position);
        }
        return BaseClass::EngineMessageFn(message, data, value);
    }

private:
    LTVector m_vDims;
};
REGISTER_CLASS(AIWallEffectZone, kWallProperties);
