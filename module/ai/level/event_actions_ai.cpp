// Events that call monsters, move them and end them. Control keys are the numbers of the rows that they came from.

#include "ai/animation_names.h"
#include "ai/fight_tools.h"
#include "ai/kinds.h"
#include "ai/level/event_actions.h"
#include "ai/level/map_tables.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "data/text_values.h"
#include "protocol/monster_notices.h"
#include "protocol/object_messages.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

/// Variants of ControlAI, beside those that name objects.
enum ControlVariant : std::int32_t {
    kAnimateAI = 2102,
    kCallDeferredAI = 2120,
    kReturnBoss = 2121,
    kThrowAI = 4501,
    kSetSkillSet = 4502,
    kKillAI = 4503,
    kCallOneList = 4701,
    kKillList = 4702,
};
constexpr int kLevelEnds = 1001;  // variant of ResetAIAnimations

constexpr float kSoon = 0.1f;  // seconds

// Null without a manager, too. SendAIToPoint and AddAIPath rely on that and don't check the
// manager themselves.
AIServerObject* FindActive(int key) {
    return g_pAIServerObjectManager ? AsMonster(g_pAIServerObjectManager->FindAIObjectByControlKey(key)) : nullptr;
}

AIServerObject* FindDeferred(int key) {
    return g_pAIServerObjectManager ? AsMonster(g_pAIServerObjectManager->FindDeferredAIObjectByControlKey(key))
                                    : nullptr;
}

// If an active and a deferred monster share a key, the active one is taken.
AIServerObject* FindAny(int key) {
    AIServerObject* const active = FindActive(key);
    return active ? active : FindDeferred(key);
}

const AIRespawnPointData* FindPoint(int number) {
    return g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(number) : nullptr;
}

void Place(const AIServerObject& monster, const LTVector& position, const LTRotation& rotation) {
    g_pServer->SetPosition(monster.m_hObject, position);
    g_pServer->SetRotation(monster.m_hObject, rotation);
}

// Position and rotation must both be readable, or the monster stays as it is; it never gets one
// without the other.
void PlaceAt(const AIServerObject& monster, HOBJECT object) {
    LTVector position;
    LTRotation rotation;
    if (g_pServer->GetPosition(object, position) && g_pServer->GetRotation(object, rotation))
        Place(monster, position, rotation);
}

HOBJECT GetFirstTarget(const EventRun& run) {
    return run.m_Event.m_vecTargets.empty() ? HOBJECT{} : run.m_Event.m_vecTargets.front();
}

// Takes null and monsters without an object, so the result of a search can be passed straight in.
void Kill(AIServerObject* monster) {
    if (monster && monster->m_hObject) monster->Kill(0, nullptr, kDamageUnscaled, kScriptedHit);
}

// ---- What ControlAI does

void Call(const EventRun& run, int key) {
    // The start comes first, since the placing below works on the monster that FindActive then
    // finds under this key.
    g_pAIServerObjectManager->OnEventStartAIControl(key, false);
    const AIServerObject* const monster = FindActive(key);
    if (!monster) return;
    // The first place that is given wins: a target object, then another active monster by its
    // number, then a respawn point. If text 0 names a monster that isn't active, text 1 isn't
    // tried and the called one stays where its start has put it.
    if (const HOBJECT target = GetFirstTarget(run)) {
        PlaceAt(*monster, target);
    } else if (!run.Text(0).empty()) {
        if (const AIServerObject* const other = FindActive(run.Number(0))) PlaceAt(*monster, other->m_hObject);
    } else if (!run.Text(1).empty()) {
        if (const AIRespawnPointData* const point = FindPoint(run.Number(1)))
            Place(*monster, point->m_vPosition, point->m_rRotation);
    }
}

/// A boss shows that he is back.
void PlayReturn(AIServerObject& boss) {
    constexpr std::string_view kAnimation = "M-Roundstart";
    SendToClient(Pack(MSG_SC_AI_BOSS_EVENT_RESPAWN, GAMEPROTO_SC_AIBOSS_EVENT_RESPAWN{.m_nAIKind = boss.GetAIKind()}),
                 {});
    // Only one kind of boss has this animation. For the others, and where the model lacks it, -1
    // ends the function after the message has gone out.
    const int animation =
        boss.GetAIKind() == kReturningBossKind ? g_pModel->FindAnimation(boss.m_hObject, kAnimation) : -1;
    if (animation == -1) return;
    boss.PlayAnimation(animation, boss.m_nUpperTracker, false, 1);
    boss.BroadcastAnimation(kAnimAppear, {}, kAnimation);
    // The attack timer starts anew with the length of the animation.
    RestartOwnTimer(boss.m_pTimer[kAttackTimer],
                    static_cast<int>(g_pModel->AnimationLength(boss.m_hObject, animation)));
}

void ReturnBoss(int key) {
    AIServerObject* const boss = FindDeferred(key);
    if (!boss) return;
    // The toggle can change the flag either way, so it has to be read afterwards. The return is
    // played only if m_bDeferredAdd is then set.
    g_pAIServerObjectManager->ToggleDeferredAIObject(boss->m_hObject);
    if (boss->m_bDeferredAdd) PlayReturn(*boss);
}

/// A client says from where. Up to four monsters: names of sockets, types, then degrees and rates.
void Throw(const EventRun& run, AIServerObject* thrower) {
    constexpr std::size_t kMost = 4, kNameLength = 15;
    if (!thrower) return;
    const std::vector<std::string_view> names = SplitList(run.Text(0));
    // The last of these lists, from text 3, decides how many monsters come; the others only add to
    // it. With "10,20" in text 3 and "7" in text 1, two are made, the first of type 7 and the
    // second of type 0.
    const std::vector<std::int32_t> types = ParseIntList(run.Text(1)), y = ParseIntList(run.Text(2)),
                                    x = ParseIntList(run.Text(3));
    const auto at = [](const std::vector<std::int32_t>& list, std::size_t i) { return i < list.size() ? list[i] : 0; };

    // Goes out once for the thrower, before any monster is queued.
    SendToClient(Pack(MSG_SC_GET_EVENT_SOCKET, GAMEPROTO_SC_GET_EVENT_SOCKET{.m_nAIIndex = thrower->GetAIIndex()}), {});
    for (std::size_t i = 0; i < std::min(x.size(), kMost); ++i) {
        AIServerObjectManager& manager = *g_pAIServerObjectManager;
        AIServerObject* const thrown = manager.CreateAIObject(manager.FindEventRow(at(types, i)));
        // One that can't be made is passed over. The rest keep their own place i in all four
        // lists.
        if (!thrown) continue;
        // Until the queued spawn is carried out, the new monster stands where its thrower is.
        g_pServer->SetPosition(thrown->m_hObject, thrower->GetPosition());
        g_pServer->SetNextUpdate(thrown->m_hObject, kSoon);
        manager.QueueEventSpawn(0, thrower, thrown, static_cast<float>(x[i]), static_cast<float>(at(y, i)),
                                i < names.size() ? names[i].substr(0, kNameLength) : std::string_view());
    }
}

/// One of the texts, up to the last that isn't empty.
void CallOneList(const EventRun& run) {
    const auto& texts = run.m_Event.m_strParam;
    // Searching from the end gives the place of the last filled text plus 1: "5,6", "", "9" give a
    // count of 3. With no filled text the count is 0, and the return below keeps the remainder
    // from dividing by it.
    const auto last = std::find_if(texts.rbegin(), texts.rend(), [](const std::string& text) { return !text.empty(); });
    const auto count = static_cast<int>(texts.rend() - last);
    if (count == 0) return;
    // An empty text between filled ones can be drawn as well; it then stands for the key 0.
    for (const std::int32_t key : ParseEveryPlace(run.Text(static_cast<std::size_t>(Rand() % count))))
        g_pAIServerObjectManager->OnEventStartAIControl(key, false);
}

}  // namespace

void ResetAIAnimations(const EventRun& run) {
    if (!g_pRoundMgr) return;
    ForEachMonster(&AIServerObject::ResetAnimRate);
    // The round manager gets a message for each variant, but an empty one unless the level ends.
    const MessageWriter message = run.m_Event.m_nParam == kLevelEnds ? Pack(kObjectMessageAILevel) : MessageWriter();
    g_pServer->SendToObject(message, run.m_hSender, g_pRoundMgr->m_hObject);
}

void ControlAI(const EventRun& run) {
    const int key = run.m_Event.m_nLevelValue;
    // This check also covers Call, ReturnBoss, Throw and CallOneList, which use the manager
    // without one.
    if (!g_pAIServerObjectManager) return;
    switch (run.m_Event.m_nParam) {
        case kCallAI: return Call(run, key);
        case kPlaceAI:
            if (const AIServerObject* const monster = FindActive(key)) PlaceAt(*monster, GetFirstTarget(run));
            return;
        case kAnimateAI:
            if (AIServerObject* const monster = FindActive(key)) monster->PlayEventAnimation(run.Text(0));
            return;
        case kCallDeferredAI: return g_pAIServerObjectManager->OnEventStartAIControl(key, true);
        case kReturnBoss: return ReturnBoss(key);
        case kThrowAI: return Throw(run, FindAny(key));
        case kSetSkillSet:
            // An empty text would read as 0 and choose that skill set, so it is sorted out first.
            if (AIServerObject* const monster = run.Text(0).empty() ? nullptr : FindAny(key))
                monster->SetSkillSet(run.Number(0));
            return;
        case kKillAI: return Kill(FindAny(key));
        case kCallOneList: return CallOneList(run);
        case kKillList:
            // Reaches active monsters only, whereas kKillAI also ends a deferred one.
            for (const std::int32_t listed : ParseEveryPlace(run.Text(0))) Kill(FindActive(listed));
            return;
        default: return;
    }
}

void SendAIToPoint(const EventRun& run) {
    AIServerObject* const monster = FindActive(run.m_Event.m_nLevelValue);
    const AIRespawnPointData* const point = FindPoint(run.Number(1));
    // Needs both the monster and the point. Text 1 is the point's number, text 0 the end damage.
    if (!monster || !point) return;
    monster->FollowPath(point->m_vPosition);
    monster->StartReturnHome(point->m_vPosition);
    monster->m_fEndDamage = static_cast<float>(run.Number(0));
}

void AddAIPath(const EventRun& run) {
    AIServerObject* const monster = FindActive(run.m_Event.m_nLevelValue);
    if (!monster) return;
    std::vector<int>& path = monster->m_vecPatrolPoints;
    // The new points go behind those that the monster has, and it starts over at the first of all:
    // 3, 4 with "7,8" becomes 3, 4, 7, 8, and it walks to 3.
    for (const std::int32_t number : ParseShortList(run.Text(1))) path.push_back(number);
    monster->m_nPatrolIndex = 0;
    if (const AIRespawnPointData* const first = path.empty() ? nullptr : FindPoint(path.front()))
        monster->FollowPath(first->m_vPosition);
}

void OpenTransport(const EventRun& run) {
    constexpr std::uint32_t kDoorEffect = kClientFXPlaced | 0x100;
    AIServerObject* const transport = FindDeferred(run.m_Event.m_nLevelValue);
    if (!transport) return;
    // One number ties the steps together: it is kept on the transport, starts the monsters of that
    // group and marks them as announced.
    const int group = transport->m_nAnnounceGroup = run.Number(0);
    const HOBJECT object = transport->m_hObject;
    transport->BroadcastAnimation(kAnimWalk, {}, "M-Move");
    transport->BroadcastAnimation(kAnimEvent, {}, "M-Open");
    // The manager needs no check here, because FindDeferred finds nothing without one.
    g_pAIServerObjectManager->OnTriggerStartAIControl(group);
    g_pAIServerObjectManager->SetAnnouncedByValue(group);
    SendClientFXSimple("ai_mob_transport_door_open", object, nullptr, nullptr, kDoorEffect);
}

void AddPatrolRoute(const EventRun& run) {
    if (!g_pAIServerObjectManager) return;
    const std::vector<std::int32_t> route = ParseShortList(run.Text(1));
    // An empty route isn't stored, so a route added here has at least one point.
    if (!route.empty()) g_pAIServerObjectManager->m_vecPatrolRoutes.push_back(route);
}
