/*
 * Makes, announces and removes the VIP of a match. CreateVip takes him from the pool, keeps his
 * index and queues him; Update then flushes that queue and answers the clients who asked for him.
 * He is looked up by index each time, so a VIP who is gone shows as null and not as a stale
 * pointer. Late clients wait in m_Requests and are told through SendAIAdd with catchUp set.
 */
#include "modes/arcade/escape/vip_manager.h"

#include "ai/manager/spawn_work.h"
#include "character/parts.h"
#include "data/ai_tables.h"
#include "equipment/weapon.h"
#include "modes/arcade/escape/vip.h"
#include "protocol/ai.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kAnswerDelay = 1500;  // ms
constexpr float kFirstUpdate = 0.1f;          // seconds

}  // namespace

// Null both when there is no manager and when the manager is of another type.
AIVipServerObjectManager* GetVipManager() { return dynamic_cast<AIVipServerObjectManager*>(g_pAIServerObjectManager); }

AIVipServerObject* FindVip() {
    AIVipServerObjectManager* const manager = GetVipManager();
    return manager ? manager->GetVip() : nullptr;
}

void NameVipLack(const std::string& line) {
    AIVipServerObjectManager* const manager = GetVipManager();
    // The insertion succeeds only for a line not yet in the set, so repeats stay out of the log
    // until Clear empties it.
    if (manager && manager->m_NamedLacks.insert(line).second) PrintLog(PrintLevel::Error, line);
}

AIVipServerObject* AIVipServerObjectManager::GetVip() {
    // The cast also gives null if the index belongs to something other than a VIP.
    return m_nVipIndex != -1 ? dynamic_cast<AIVipServerObject*>(GetAIObject(m_nVipIndex)) : nullptr;
}

void AIVipServerObjectManager::Clear() {
    AIServerObjectManagerEx::Clear();
    m_nVipIndex = -1;
    m_Requests.clear();
    m_NamedLacks.clear();
}

void AIVipServerObjectManager::Update(float /*seconds*/) {
    // Goes first, so that a VIP queued since the last update is no longer pending when the
    // requests are looked at.
    FlushPendingAIAdds();
    AnswerRequests();
}

AIVipServerObject* AIVipServerObjectManager::CreateVip(int characterType, int weaponId, std::uint8_t team) {
    if (AIVipServerObject* const last = GetVip()) DeleteVip(*last);
    // If anything below fails, there is no VIP, rather than an index to the deleted one.
    m_nVipIndex = -1;
    // Two lookups in a row: the character type gives a type row, and its nAIKind gives the model
    // row. The log line names the step that failed.
    const std::optional<AIObjectTypeRow> type = FindAIObjectTypeRow(characterType);
    const std::optional<AIModelRow> model = type ? FindAIModelRow(type->nAIKind) : std::nullopt;
    auto* const vip =
        model ? dynamic_cast<AIVipServerObject*>(CreateFromPool(type->nAIKind, "AIVipServerObject")) : nullptr;
    if (!vip) {
        NameVipLack("No VIP can be made: host table " + (type ? "21 has no row " + std::to_string(type->nAIKind)
                                                              : "22 has no row " + std::to_string(characterType)));
        return nullptr;
    }
    // Keeps him out of the level until he is given a real place.
    g_pServer->SetPosition(vip->m_hObject, kInvalidVector);
    vip->Setup(*type, *model, weaponId, team);
    vip->SetName("[AIVIP]");
    m_nVipIndex = vip->GetAIIndex();
    QueuePendingAdd(vip);
    return vip;
}

void AIVipServerObjectManager::DeleteVip(AIVipServerObject& vip) {
    // The index is written before he goes back to the pool and is reset.
    MessageWriter notice = Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_REMOVE);
    notice.WriteBits(static_cast<std::uint32_t>(vip.GetAIIndex()), 32);
    ReturnAIObject(&vip);
    SendToClient(notice, {});
    vip.ResetForReuse();
}

bool AIVipServerObjectManager::SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) {
    auto* const vip = dynamic_cast<AIVipServerObject*>(object);
    if (!vip || !vip->m_hObject) return false;
    const EulerAngles angles = QuaternionToEuler(vip->m_rRotation);
    SendToClient(Pack(MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ADD,
                      GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ADD{
                          .m_hObject = vip->m_hObject,
                          .m_vPosition = vip->GetPosition(),
                          .m_vDirection = {angles.pitch, angles.yaw, 0},
                          .m_nAIIndex = vip->GetAIIndex(),
                          .m_nWeaponId = vip->m_pWeapon ? vip->m_pWeapon->m_nWeaponId : kNoWeapon,
                          .m_nAIKind = static_cast<std::uint8_t>(vip->GetAIKind()),
                          .m_nAITableIndex = static_cast<std::uint16_t>(vip->GetAITableIndex()),
                          .m_nMaxHealth = vip->GetAIData().nMaxHealth,
                          .m_nTeam = vip->GetTeam()}),
                 client);
    // Only the first announcement shows him and starts his updates. For a late client he is
    // already running, and his next update must not be moved.
    if (!catchUp) {
        ShowAIObject(vip->m_hObject, true);
        g_pServer->SetActive(vip->m_hObject, true);
        g_pServer->SetNextUpdate(vip->m_hObject, kFirstUpdate);
    }
    // Parts and state come after the add message, since a client needs the object before it can
    // use them.
    CParts::SendAddPartsToPlayer(vip->m_hObject, client);
    vip->ResyncToClients(client);
    return true;
}

void AIVipServerObjectManager::QueueObjectForClient(HCLIENT client, int aiIndex) {
    const AIServerObjectBase* const object = GetAIObject(aiIndex);
    // An empty client would mean everybody to SendToClient, so it must not get into the list.
    if (!object || !client) return;
    const bool isDue = std::ranges::any_of(m_Requests, [&](const ReqObjectData& request) {
        return request.m_hClient == client && request.m_hObject == object->m_hObject;
    });
    if (!isDue) m_Requests.push_back({g_pServer->Milliseconds(), client, object->m_hObject});
}

void AIVipServerObjectManager::RemoveClientRequests(HCLIENT client) {
    std::erase_if(m_Requests, [client](const ReqObjectData& request) { return request.m_hClient == client; });
}

void AIVipServerObjectManager::AnswerRequests() {
    const std::uint32_t now = g_pServer->Milliseconds();
    std::erase_if(m_Requests, [&](const ReqObjectData& request) {
        // Unsigned, so it holds when the clock wraps: asked at 4294967000 and now at 1204, the
        // difference is 296 + 1204 = 1500, and the answer is due.
        if (now - request.m_nTime < kAnswerDelay) return false;
        AIServerObjectBase* const object = GetAIObjectByHandle(request.m_hObject);
        // A due request is dropped whether or not it is answered. A dead VIP isn't sent, and a
        // pending one is left to the queue of new objects.
        if (object && object->m_bAlive && !IsPendingAdd(object)) SendAIAdd(object, request.m_hClient, true);
        return true;
    });
}
