// Where monsters appear in a level.

#include "ai/level/map_tables.h"
#include "nav/flight.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "world/level_object.h"
#include "world/object_property.h"

#include <cmath>

namespace {

constexpr PropertyDef kProperties[] = {
    Text("Index", "", kPropertyFile),  // only shown: the number stands in the name
};
constexpr PropertyDef kAeroProperties[] = {
    LongInt("Index"),
    LongInt("EndPointIndex"),
    LongInt("Speed", 10),
    LongInt("Angle", 45),
};

constexpr float kJumpGravity = 9.8f;

/// With few digits of pi, so that the cosine of 90 degrees is not quite 0.
float ToRadians(float degrees) { return static_cast<float>(degrees * double{3.1415f} / 180); }

}  // namespace

/// Does nothing but mark the place.
class AIRespawnPoint : public BaseClass {
public:
    // The number is entered at PreCreate and the place at InitialUpdate, so an entry exists for a
    // while without a position. InitialUpdate ends here with 1 and does not reach the base class.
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
        // The base class handles PreCreate first, so that the object type set below overrides
        // whatever it has put there.
        const std::uint32_t answer = ::BaseClass::EngineMessageFn(message, data, value);
        if (message != EngineMessage::PreCreate) return answer;
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.objectType = ObjectType::Plain;
        // A point made during play gets its type but neither a number nor an entry.
        if (value != kCreatedFromLevel || !g_pAIRespawnPointManager) return answer;
        m_nIndex = ReadNumberInName(info);
        g_pAIRespawnPointManager->AddRespawnPoint(m_nIndex, {.m_nIndex = m_nIndex});
        return answer;
    }

private:
    int m_nIndex = 0;
};
REGISTER_CLASS(AIRespawnPoint, kProperties);

/// Where a jump into the level begins.
class Aero_AIRespawnPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override {
        info.objectType = ObjectType::Plain;
        if (!isFromLevel) return;
        info.Read("Index", m_nIndex);
        info.Read("EndPointIndex", m_nEndPoint);
        info.Read("Speed", m_nSpeed);
        info.Read("Angle", m_nAngle);
        // The entry starts with its number alone. OnInitialUpdate finds it again by that number
        // and fills in the rest, so both must use the same m_nIndex.
        if (g_pAIRespawnPointManager) g_pAIRespawnPointManager->AddAeroRespawnInfo(m_nIndex, {.m_nIndex = m_nIndex});
    }
    void OnInitialUpdate() override {
        AeroRespawnInfo* const info =
            g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindAeroRespawnInfo(m_nIndex) : nullptr;
        if (!info) return;
        info->m_nEndPoint = m_nEndPoint;
        info->m_vStart = GetPosition();
        info->m_rRotation = GetRotation();
        info->m_fAngle = static_cast<float>(m_nAngle);
        // The detour by way of unsigned matters for negative input: -1 arrives as about 4.29
        // billion.
        info->m_fSpeed = static_cast<float>(static_cast<std::uint32_t>(m_nSpeed));
    }

    std::int32_t m_nIndex = 0;
    std::int32_t m_nEndPoint = 0;
    std::int32_t m_nSpeed = 0;
    std::int32_t m_nAngle = 0;  ///< degrees
};
REGISTER_CLASS(Aero_AIRespawnPoint, kAeroProperties);

// Assigning a fresh manager resets every member, so a new one needs no line here.
void AIRespawnPointManager::Clear() { *this = {}; }

// Works out the jump from the start point to the target and stores it in the entry. Nothing is
// written before the last check has passed, so a failed call keeps the results of an earlier one.
void AIRespawnPointManager::ComputeAeroLaunch(int number, const LTVector& target) {
    AeroRespawnInfo* const info = FindAeroRespawnInfo(number);
    // The end point only has to exist. Its position is not used, since the caller gives the
    // target.
    if (!info || !FindRespawnPoint(info->m_nEndPoint)) return;
    // The level angle is a marker, not a number of degrees. It must be compared before the
    // conversion, counts as 0 in the calculation and is stored unchanged.
    const bool isLevel = info->m_fAngle == AeroRespawnInfo::kLevelAngle;
    // From here on the angle is in radians: 45 degrees become about 0.7854.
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
