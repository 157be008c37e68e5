/*
 * Gathers the camera points of a level and runs one timed shot at a time for all clients. Each
 * point registers itself at its first update, so Reset has to come before that. Both StartFrom
 * methods lead to Start, which sends the shot and notes its time; Update then ends it or lets the
 * next one follow.
 */
#include "world/camera_point.h"

#include "ai/level/event_info.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "shell/utils.h"
#include "world/level_object.h"

#include <algorithm>

namespace {

constexpr std::int32_t kSecondKind = 2012;  // of a camera event, which otherwise has 2011
constexpr std::uint32_t kRest = 100;        // milliseconds that clients get after a shot

}  // namespace

class CameraPoint : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override { info.flags = kBodilessFlags; }
    void OnInitialUpdate() override { g_pCameraPointMgr->Register(m_hObject); }
};
REGISTER_CLASS(CameraPoint);

void CCameraPointMgr::Reset() { *this = {}; }

void CCameraPointMgr::SendPointData() { m_Points.SendPointData(MSG_SC_EVENT_CAMERA_DATA); }

bool CCameraPointMgr::StartFromAction(const AIEventInfo* event, int next) {
    // Without an event, a running shot goes on untouched.
    if (event) Start(event->m_strParam, event->m_fDelay, event->m_nParam == kSecondKind, next);
    return event != nullptr;
}

bool CCameraPointMgr::StartFromObject(const CameraEventInfo* event, int next) {
    if (event) Start(event->params, event->duration, false, next);
    return event != nullptr;
}

void CCameraPointMgr::Start(std::span<const std::string, 5> points, float seconds, bool isSecondKind, int next) {
    GAMEPROTO_SC_EVENT_CAMERA shot{.m_nMode = isSecondKind, .m_fSeconds = seconds};
    // The index is sent in 8 bits, so a point's index has to stay below 256.
    std::ranges::transform(points, shot.m_nPoints.begin(),
                           [this](const std::string& name) { return static_cast<std::uint8_t>(FindIndex(name)); });
    SendToClient(Pack(MSG_SC_EVENT_START_CAMERA, shot), {});

    m_bActive = true;
    m_nStartTime = g_pServer->Milliseconds();
    m_nDuration = ToMilliseconds(seconds);
    m_nNext = next;
}

void CCameraPointMgr::Update() {
    // The unsigned difference stays right when the millisecond counter wraps. A shot of 3 seconds
    // ends after 3100 milliseconds.
    if (!m_bActive || g_pServer->Milliseconds() - m_nStartTime < m_nDuration + kRest) return;
    // Cleared before the message goes out, because its receiver may start another shot and set it
    // again. The check below then keeps clients from getting an end in the middle of that shot.
    m_bActive = false;
    if (m_nNext != 0)
        g_pServer->SendToObject(Pack(PlayCameraMessage{.m_nRecord = m_nNext}), {}, g_pSShell->m_hCameraEventObject);
    if (!m_bActive) SendToClient(Pack(MSG_SC_EVENT_END_CAMERA), {});
}
