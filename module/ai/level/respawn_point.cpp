// Where monsters appear in a level.

#include "ai/level/map_tables.h"
#include "data/text_values.h"
#include "nav/flight.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"

#include <cmath>

namespace {

constexpr PropertyDef kProperties[] = {
    Text("Index", "", kPropertyFile),  // only shown: the number stands in the name
};

constexpr std::string_view kNamePrefix = "AIRespawnPoint";
constexpr float kJumpGravity = 9.8f;

/// With few digits of pi, so that the cosine of 90 degrees is not quite 0.
float ToRadians(float degrees) { return static_cast<float>(degrees * double{3.1415f} / 180); }

}  // namespace

/// Does nothing but mark the place.
class AIRespawnPoint : public BaseClass {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override {
        if (message == EngineMessage::InitialUpdate) {
            AIRespawnPointData* const point =
                g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(m_nIndex) : nullptr;
            if (point) {
                g_pServer->GetPosition(m_hObject, point->m_vPosition);
                g_pServer->GetRotation(m_hObject, point->m_rRotation);
            }
            return 1;
        }
        const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
        if (message != EngineMessage::PreCreate) return answer;
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.objectType = ObjectType::Plain;
        if (value != kCreatedFromLevel || !g_pAIRespawnPointManager) return answer;
        if (info.name.size() > kNamePrefix.size()) m_nIndex = ParseInt(info.name.substr(kNamePrefix.size()));
        g_pAIRespawnPointManager->AddRespawnPoint(m_nIndex, {.m_nIndex = m_nIndex});
        return answer;
    }

private:
    int m_nIndex = 0;
};
REGISTER_CLASS(AIRespawnPoint, kProperties);

void AIRespawnPointManager::Clear() { *this = {}; }

void AIRespawnPointManager::ComputeAeroLaunch(int number, const LTVector& target) {
    AeroRespawnInfo* const info = FindAeroRespawnInfo(number);
    if (!info || !FindRespawnPoint(info->m_nEndPoint)) return;
    const bool isLevel = info->m_fAngle == AeroRespawnInfo::kLevelAngle;
    const float angle = isLevel ? 0 : ToRadians(info->m_fAngle);
    const float distance = VectorDistance(target, info->m_vStart);
    float speed = 0;
    if (!CalcLaunchSpeed(distance, target.y - info->m_vStart.y, kJumpGravity, angle, speed)) return;
    const float time = CalcFlightTime(distance, speed, angle);
    if (!std::isfinite(speed) || !std::isfinite(time)) return;

    info->m_vTarget = target;
    info->m_fLaunchAngle = isLevel ? AeroRespawnInfo::kLevelAngle : angle;
    info->m_fLaunchSpeed = speed;
    info->m_fGravity = kJumpGravity;
    info->m_fFlightTime = time;
}
