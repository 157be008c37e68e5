// What a client asks or reports about monsters.

#include "ai/level/burrow_site.h"
#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "player/thrower.h"
#include "protocol/ai.h"
#include "protocol/movement.h"
#include "protocol/object_messages.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/shell_state.h"

namespace {

// Reaching this count only writes a log line; the queue isn't cut and the new entries stay in it.
constexpr std::size_t kManyRequests = 120;
// This is compared with a squared distance, so it means 100 units: an offset of 60 on one axis and
// 80 on another gives 3600 + 6400 = 10000, which still counts as near.
constexpr float kCollisionDistanceSqr = 10000;
constexpr float kDeadlyDamage = 9999999;

// An entry holds the time of the request and the monster's engine handle, not a pointer to it.
void Queue(std::vector<ReqAIData>& requests, const AIServerObjectBase& monster) {
    requests.push_back({g_pServer->Milliseconds(), monster.m_hObject});
}

/// Where a client has seen a collision, both must be.
bool IsNear(HOBJECT object, const LTVector& position) {
    // The distance is only worked out after GetPosition has succeeded, so this is never read
    // unset. An object without a position counts as not near.
    LTVector own;
    return g_pServer->GetPosition(object, own) && VectorDistanceSqr(own, position) <= kCollisionDistanceSqr;
}

}  // namespace

// ---- Monsters that the client doesn't know yet

/// Only matches against monsters answer these requests.
void CPlayerObj::OnAIAddReq(const GAMEPROTO_CS_AI_REQ& request) {
    if (!g_pAIServerObjectManager || !IsAIGameType(GetGameType())) return;
    // The size from before the search shows afterwards whether the first loop has found anything.
    const std::size_t waiting = m_PendingAIRequests.size();
    // The search doesn't stop at a match: if several monsters carry the index, each of them is
    // queued.
    for (const auto& [index, monster] : g_pAIServerObjectManager->m_mapAIObjects) {
        if (!monster)
            PrintLog(PrintLevel::Error, "Crash by pAIObject, MSG_SC_AI_ADD_REQ");
        else if (monster->GetAIIndex() == request.m_nAIIndex)
            Queue(m_PendingAIRequests, *monster);
    }
    // An unchanged size means that no monster in the map had the index, and only then is the
    // deferred list searched. With 3 entries waiting, a match in the map makes 4 and skips this
    // step.
    if (m_PendingAIRequests.size() == waiting) {
        for (AIServerObjectBase* const monster : g_pAIServerObjectManager->m_listDeferredAdd)
            if (monster->GetAIIndex() == request.m_nAIIndex) Queue(m_PendingAIRequests, *monster);
    }
    if (m_PendingAIRequests.size() >= kManyRequests)
        PrintLog(PrintLevel::Information, "[AI] MSG_SC_AI_ADD_REQ MAX ERROR");
}

void CPlayerObj::OnAIBurrowSiteReq(MessageReader message) {
    if (!g_pAIServerObjectManager) return;
    const auto index = static_cast<int>(message.ReadBits(32));
    // The lookup gets this player's object as well as the index. Without a site the request ends
    // here, unanswered.
    const AIBurrowSite* const site = BurrowSite::IsObjectSite(m_hObject, index);
    if (!site) return;
    // The client gets its index back before the manager starts the control, so this message goes
    // out ahead of whatever OnBurrowStartAIControl sends.
    g_pServer->SendToObject(Pack(BurrowSiteMessage{.m_nSite = index}), m_hObject, g_pSShell->m_hAIEventObject);
    g_pAIServerObjectManager->OnBurrowStartAIControl(index, *site, this);
}

void CPlayerObj::OnAICombineAck(MessageReader message) {
    if (!g_pAIServerObjectManager) return;
    // An index that leads to no monster leaves this null, and the acknowledgement is dropped.
    auto* const monster = AsMonster(g_pAIServerObjectManager->GetAIObject(static_cast<int>(message.ReadBits(32))));
    if (monster) monster->OnCombineAck();
}

// ---- Places

void CPlayerObj::OnMoveAIToCamera(const GAMEPROTO_CS_MOVEAI_TOCAMERA& request) {
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->MoveFirstAIObjectTo(request.m_vPosition);
}

/// Clients say where a corpse has come to rest. The living move by themselves.
void CPlayerObj::OnAIForcePos(const GAMEPROTO_CS_AI_DEAD_POS& request) {
    const AIServerObjectBase* const monster = FindMonster(request.m_hObject);
    // All three conditions matter: an unknown handle is dropped, a living monster isn't moved by a
    // report, and NaN or infinite coordinates never reach the engine.
    if (monster && !monster->m_bAlive && IsFinite(request.m_vPosition))
        g_pServer->SetPosition(request.m_hObject, request.m_vPosition);
}

void CPlayerObj::OnAICollision(const GAMEPROTO_CS_AI_COLLISION& request) {
    if (!RuleHook_RacingHook78() || !FindMonster(request.m_hObject)) return;  // are collisions with monsters reported
    // His own index means this player himself. Any other goes through FindDriven, and a null
    // result ends the request below.
    const CCharacter* const character = request.m_nPlayer == tCharacterIndex ? this : FindDriven(request.m_nPlayer);
    // Character and monster are each measured against the reported point, not against each other,
    // so they can be up to 200 units apart and still pass.
    if (!character || !IsNear(character->m_hObject, request.m_vPosition) ||
        !IsNear(request.m_hObject, request.m_vPosition))
        return;
    DamageStruct{.m_vSourcePos = GetPosition(), .m_fDamageAmount = kDeadlyDamage, .m_eDamageType = kDamageCollision}
        .Send({}, character->m_hObject);
}

// ---- Others

void CPlayerObj::OnAICompensationReload() {
    // Each recharge uses up one of the granted reloads; at zero the request does nothing.
    if (m_nCompensationReloads <= 0) return;
    SendRechargeAllWeapon(true);
    --m_nCompensationReloads;
}

/// A scene holds everybody, or lets go, once all who were there when it was announced have said so. Each scene can hold
/// them once.
void CPlayerObj::OnCutSceneStop(const GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG& request) {
    if (!g_pAIServerObjectManager) return;
    // Only a request to hold needs an announced scene. A request to let go passes at any time.
    if (request.m_bAllStop && !g_pAIServerObjectManager->m_bSceneAnnounced) return;
    // The answer is stored first, because the decision that follows has to take it into account.
    m_nCutSceneAck = request.m_bAllStop;
    DecideCutScene();
}

/// It takes no health.
void CPlayerObj::ApplySlowToAI(const GAMEPROTO_CS_SET_SLOW_AI& request) {
    if (request.m_nPlayer != tCharacterIndex || !g_pRoundMgr) return;
    if (!g_pRoundMgr->m_bRoundStarted || !g_pRoundMgr->m_bCountedRound) return;
    const WeaponBute* const weapon = GetWeaponBute(request.m_nWeaponId);
    // A living player must carry the weapon. A launch of it that is still on record also counts,
    // so what he sent off before he died can slow monsters afterwards.
    const bool isHis =
        (m_bAlive && CarriesPart(*this, request.m_nWeaponId)) || GetLaunchAge(*this, request.m_nWeaponId);
    if (!weapon || !isHis) return;
    // One hit serves for the whole list. It names the weapon and the damage type and sets no
    // amount.
    const DamageStruct hit{.m_tWeaponType = request.m_nWeaponId, .m_eDamageType = kDamageSlowDown};
    for (const HOBJECT object : request.m_Objects) {
        AIServerObject* const monster = AsMonster(FindMonster(object));
        // Handles that lead to no monster, dead monsters and those that can't be hurt by this type
        // are passed over one by one, without ending the loop.
        if (monster && monster->m_bAlive && monster->CanBeHurt(kDamageSlowDown)) monster->AddSlowEffect(hit, *weapon);
    }
}
