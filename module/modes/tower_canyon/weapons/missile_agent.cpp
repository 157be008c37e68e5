/*
 * Launches missiles, passes the hits that clients report on to them, and removes them when they
 * are done. The list of handles ties this together: a missile enters it at launch, only reports
 * for listed ones are heard, and RemoveArrived must run regularly to take finished ones out.
 */
#include "modes/tower_canyon/weapons/missile_agent.h"

#include "modes/tower_canyon/weapons/missile.h"
#include "protocol/read_request.h"
#include "shell/globals.h"
#include "shell/object_list.h"

#include <algorithm>
#include <utility>

namespace {

CAIMode_Missile* Find(HOBJECT missile) { return FindObject<CAIMode_Missile>(missile); }

}  // namespace

bool AIModeMissileAgent::Launch(const MissileLaunchInfo& info) {
    constexpr int kNoMissile = 2;
    constexpr std::uint32_t kFlags = kFlagBoxPhysics | 0x1000;
    // Neither this kind nor a launch without an owner creates anything.
    if (info.m_nKind == kNoMissile || info.m_nOwner == kNoPlayer) return false;
    ObjectCreateInfo creation{
        .objectType = ObjectType::Model, .flags = kFlags, .position = info.m_vStart, .rotation = info.m_rRotation};
    creation.modelFile = R"(MODELS\PLAYERVIEW\AI_WAVE\WAVE_C4\QV-C4.ltb)";
    const BaseClass* const object =
        g_pServer->CreateObject(g_pServer->FindClass("CAIMode_Missile_BasicType"), creation);
    CAIMode_Missile* const missile = object ? Find(object->m_hObject) : nullptr;
    if (!missile) return false;
    m_Missiles.push_back(missile->m_hObject);
    missile->Launch(info);
    return true;
}

void AIModeMissileAgent::OnMissileBoom(HCLIENT client, MessageReader message) {
    const auto report = ReadRequest<GAMEPROTO_CS_AIMODE_MISSILE_BOOM>(message);
    // The handle comes from a client, so it must be one launched here before it is looked up.
    if (!report || std::ranges::find(m_Missiles, report->m_hMissile) == m_Missiles.end()) return;
    if (CAIMode_Missile* const missile = Find(report->m_hMissile)) missile->OnReported(client, report->m_vPoint);
}

void AIModeMissileAgent::RemoveArrived() {
    std::erase_if(m_Missiles, [](HOBJECT object) {
        const CAIMode_Missile* const missile = Find(object);
        // Entries whose object can't be found any more go as well, not only those that have
        // arrived.
        if (missile && !missile->HasArrived()) return false;
        g_pServer->RemoveObject(object);
        return true;
    });
}

void AIModeMissileAgent::RemoveAll() {
    // The list is emptied before the first object is removed, so nothing that removal triggers
    // finds old handles in it.
    for (const HOBJECT missile : std::exchange(m_Missiles, {})) g_pServer->RemoveObject(missile);
}
