// It attacks nobody: from way point to way point it looks for switches, and the first one that it finds it powers with
// its own battery. What the switch drives then works for a while, and the bot is gone.

#include "ai/fight_tools.h"
#include "ai/path_tools.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/weapon_bute.h"
#include "modes/defence/defence_system.h"
#include "modes/defence/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "modes/tower_canyon/server_object.h"
#include "modes/wave/creeps/way_points.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/trigger.h"

#include <algorithm>

namespace {

struct BatteryBotLife {
    float m_fTriggerTime = 0;  ///< seconds that a switch works
};

struct BatteryBotWay {
    std::vector<int> m_Visited;       ///< indices of way points; the last one is where it goes
    std::vector<HOBJECT> m_Triggers;  ///< of the level, in the order of their numbers
};

}  // namespace

class BatteryBot : public WithLife<AI3ServerObject, BatteryBotLife> {
public:
    BatteryBot() { m_strTypeName = "BatteryBot"; }
    std::unique_ptr<AIObjectController> CreateController() override;
    void OnSpawn(const LTVector& position, const LTRotation& rotation, int value) override;
    void CallScriptRespawn() override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    HOBJECT ResolveTarget(HOBJECT, const DamageStruct&) override { return {}; }
    void Power(HOBJECT trigger, std::size_t number) const;
};
REGISTER_CLASS(BatteryBot);

namespace {

void SendSwitchEffect(int kind, HOBJECT place, const LTVector& direction, std::size_t number) {
    LTVector position;
    g_pServer->GetPosition(place, position);
    MessageWriter notice = Pack(MSG_SC_EVENT_START_EFFECT);
    notice.WriteBits(1, 1);
    notice.WriteBits(1, 1);
    notice.WriteBits(static_cast<std::uint32_t>(kind), 8);
    notice.WriteBits(0, 16);
    notice.WritePosition(position);
    notice.WriteRotation(MakeRotationFromForwardUp(direction));
    notice.WriteBits(static_cast<std::uint32_t>(number), 8);
    SendToClient(notice, {});
}

class BatteryBotController : public WithLife<AI3ObjectController, BatteryBotWay> {
public:
    explicit BatteryBotController(BatteryBot* owner) : WithLife(owner) { m_bRequireLiveTarget = false; }
    void BuildBehaviorTree() override { FightTree(*this).While({}).Add<AI2MoveTowardTarget>(); }
    void UpdateTarget(bool) override {}  ///< a way point stays one
    void Update() override;
    void Begin(const LTVector& place);

private:
    const WayPoint* GetGoal() const;
    const WayPoint* FindNext(const LTVector& from) const;
    void GoTo(const WayPoint& point);
    bool HasArrived() const;
    bool PowerTrigger();
};

const WayPoint* BatteryBotController::GetGoal() const {
    return m_Visited.empty() ? nullptr
                             : WayPointList::GetInstance().FindByTypeAndIndex(kWayPointNone, m_Visited.back());
}

/// The nearest one where it hasn't been. The last point of a level is none of theirs.
const WayPoint* BatteryBotController::FindNext(const LTVector& from) const {
    constexpr float kReach = 100000;
    const WayPointList& points = WayPointList::GetInstance();
    const WayPoint* nearest = nullptr;
    float best = kReach;
    for (int i = 1; i < points.GetCount(); ++i) {
        const WayPoint* const point = points.FindByTypeAndIndex(kWayPointNone, i);
        if (!point || std::ranges::find(m_Visited, i) != m_Visited.end()) continue;
        const float distance = HorizontalDistance(from, point->m_vPosition);
        if (distance >= best) continue;
        best = distance;
        nearest = point;
    }
    return nearest;
}

void BatteryBotController::GoTo(const WayPoint& point) {
    m_Visited.push_back(point.m_nIndex);
    SetTarget(point.m_hObject, 0);
}

/// It begins on the ground at the first one.
void BatteryBotController::Begin(const LTVector& place) {
    if (const WayPoint* const start = FindNext(place)) {
        const PathStep step{*m_pOwnerEx};
        step.GoTo(m_pOwnerEx->FindGroundPoint(start->m_vPosition, false));
        m_pOwnerEx->m_vRespawnPos = m_pOwnerEx->m_vLastPos = GetOwnerPosition();
        GoTo(*start);
    }
    for (int i = 0;; ++i) {
        const HOBJECT trigger = FindFirstObject("Trigger" + std::to_string(i));
        if (!trigger) break;
        if (FindObject<Trigger>(trigger)) m_Triggers.push_back(trigger);
    }
}

/// Or it gets no further.
bool BatteryBotController::HasArrived() const {
    constexpr float kReach = 150;
    const WayPoint* const goal = GetGoal();
    return goal && (!m_pOwnerEx->IsMoving() || VectorDistance(m_pOwnerEx->GetPosition(), goal->m_vPosition) <= kReach);
}

void BatteryBotController::Update() {
    if (HasArrived() && m_pOwnerEx->CanBeKilled()) {  // while it is protected it waits there
        if (PowerTrigger()) return;
        if (const WayPoint* const next = FindNext(GetGoal()->m_vPosition)) GoTo(*next);
    }
    WithLife::Update();
}

/// True when that has ended it.
bool BatteryBotController::PowerTrigger() {
    constexpr float kReach = 500;
    const LTVector position = m_pOwnerEx->GetPosition();
    const auto trigger = std::ranges::find_if(m_Triggers, [&](HOBJECT candidate) {
        LTVector place;
        return g_pServer->GetPosition(candidate, place) && VectorDistance(place, position) < kReach;
    });
    if (trigger == m_Triggers.end()) return false;
    const SameLife sameLife(*m_pOwnerEx);
    static_cast<BatteryBot&>(*m_pOwnerEx).Power(*trigger, static_cast<std::size_t>(trigger - m_Triggers.begin()));
    if (!sameLife) return true;
    ClearTarget();
    StopOwner();
    m_pOwnerEx->Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit);
    return true;
}

}  // namespace

std::unique_ptr<AIObjectController> BatteryBot::CreateController() {
    return std::make_unique<BatteryBotController>(this);
}

void BatteryBot::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    WithLife::OnSpawn(position, rotation, value);
    SetMoveType(0);
    if (auto* const controller = dynamic_cast<BatteryBotController*>(GetAI3Controller())) controller->Begin(position);
}

void BatteryBot::CallScriptRespawn() {
    WithLife::CallScriptRespawn();
    ReadScriptClassValues(m_strScriptClass, {{"TriggerTime", &m_fTriggerTime, 0}});
}

/// Any hit is its end, but a plasma shocker only slows it down.
bool BatteryBot::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    constexpr float kDeadly = 10;
    const int shocker = GetSpecialItemId(kDefencePlasmaShocker, 1);
    if (hit.m_tWeaponType == shocker) {
        const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
        hit.m_fDamageAmount = 0;
        if (weapon && m_bAlive && FindCharacterById(attacker)) AddSlowEffect(hit, *weapon);
        return false;
    }
    hit.m_fDamageAmount = static_cast<float>(m_nHealth) * kDeadly;
    return WithLife::ApplyDamage(attacker, hit);
}

/// Whatever the switch drives hears for how long, and the clients draw a beam between the two.
void BatteryBot::Power(HOBJECT trigger, std::size_t number) const {
    constexpr int kLink = 2, kEffectAtTrigger = 2, kEffectAtDriven = 1;
    const auto* const object = FindObject<Trigger>(trigger);
    const HOBJECT driven = object ? object->GetLinkedObject(kLink) : HOBJECT{};
    LTVector from, to;
    if (!g_pServer->GetPosition(trigger, from) || !g_pServer->GetPosition(driven, to)) return;
    g_pServer->SendToObject(Pack(DamageSiteOnForMessage{.m_fSeconds = m_fTriggerTime}), m_hObject, driven);
    LTVector way = to - from;
    way.y = 0;
    Normalize(way);
    SendSwitchEffect(kEffectAtTrigger, trigger, way * -1, number);
    SendSwitchEffect(kEffectAtDriven, driven, way, number);
}
