/*
 * Plays the camera shots of the current map, each once until the list is built again. A round
 * start fills the list from the host table. A check each second starts the shots whose time has
 * passed, while linked ones wait for a message or for the shot before them. Both ways meet in
 * Play, which marks a shot as spent and goes on to its successor.
 */
#include "ai/level/camera_events.h"

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"
#include "shell/utils.h"
#include "world/camera_point.h"

#include <algorithm>

namespace {

constexpr float kInterval = 1;  ///< seconds between two looks at the clock

CameraEventInfo ReadRow(HostRow row) {
    return {
        .number = row.Int("number"),
        .gameType = row.Int("game_type"),
        .stage = row.Int("stage"),
        .round = row.Int("round"),
        .link = row.Int("link"),
        .startTime = row.Real("start_time"),
        .params = {row.Text("text_1"), row.Text("text_2"), row.Text("text_3"), row.Text("text_4"), row.Text("text_5")},
        .duration = row.Real("duration"),
        .nextNumber = row.Int("next"),
        .endNumber = row.Int("end"),
    };
}

}  // namespace

REGISTER_CLASS(CameraEventObject);

void CameraEventObject::BuildCameraEvents() {
    // Cleared before the checks, so that a missing table or an unknown map leaves no shots of the
    // last round.
    m_Shots.clear();
    const HostTable* const table = g_pServer->GetHostTable(kEventCameraTable);
    const int map = GetCurrentMapIndex();
    if (!table || map == -1) return;
    for (int i = 0; i < table->GetRowCount(); ++i)
        if (const HostRow row = table->GetRowAt(i); row.Int("map") == map) m_Shots.push_back(ReadRow(row));
}

std::uint32_t CameraEventObject::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // A second reader takes the id and the body, so that the base class still gets the message
    // from its start.
    MessageReader body = message;
    if (body.ReadBits(32) == kObjectMessagePlayCamera) PlayLinkedCamera(Unpack<PlayCameraMessage>(body).m_nRecord);
    return LevelObject::ObjectMessageFn(sender, message);
}

void CameraEventObject::OnInitialUpdate() { g_pServer->SetNextUpdate(m_hObject, kInterval); }

void CameraEventObject::OnUpdate() {
    // Asked for before the early return, which would otherwise end the checks for good.
    g_pServer->SetNextUpdate(m_hObject, kInterval);
    if (!g_pRoundMgr) return;
    const RoomInfo& room = *GetRoomInfo();
    for (CameraEventInfo& shot : m_Shots) {
        if (!shot.active || shot.link != 0 || shot.gameType != room.nGameType) continue;
        if (IsAIGameType(room.nGameType) && (shot.stage != room.nStage || shot.round != room.nAILevel)) continue;
        // Strictly later: a start time of 10 is not met at 10.0, only at the next look.
        if (g_pRoundMgr->m_fRoundPlayTime2 > shot.startTime) Play(&shot);
    }
}

void CameraEventObject::PlayLinkedCamera(int number) { Play(FindLinked(number)); }

CameraEventInfo* CameraEventObject::FindLinked(int number) {
    const auto shot = std::ranges::find_if(m_Shots, [=](const CameraEventInfo& candidate) {
        // A next number of 0 ends a chain, and a shot that waits for its time is not found by
        // number.
        return number > 0 && candidate.link != 0 && candidate.number == number;
    });
    return shot != m_Shots.end() ? &*shot : nullptr;
}

void CameraEventObject::Play(CameraEventInfo* shot) {
    for (; shot && shot->active; shot = FindLinked(shot->nextNumber)) {
        // Marked before going on, so that a ring of linked shots such as 5, 6, 5 stops on coming
        // back to 5.
        shot->active = false;
        if (g_pCameraPointMgr) g_pCameraPointMgr->StartFromObject(shot, shot->endNumber);
    }
}

CameraEventObject* GetCameraEventObject() { return FindObject<CameraEventObject>(g_pSShell->m_hCameraEventObject); }

void CreateCameraEventObject() {
    DestroyCameraEventObject();
    if (const BaseClass* const created = g_pServer->CreateObject(g_pServer->FindClass("CameraEventObject"), {}))
        g_pSShell->m_hCameraEventObject = created->m_hObject;
}

void DestroyCameraEventObject() {
    g_pServer->RemoveObject(g_pSShell->m_hCameraEventObject);
    g_pSShell->m_hCameraEventObject = {};
}

void StartCameraEvents() {
    if (CameraEventObject* const events = GetCameraEventObject()) events->BuildCameraEvents();
}
