/*
 * Runs a squad as one engine object that holds its members, a path point, a target and one active
 * state out of a map. Create passes the plan through the engine to the PreCreate message,
 * InitialUpdate fills the map, and each Update then runs the active state. A member's place is his
 * index in m_vecMembers and also picks his formation slot, so Absorb and SplitOff number the
 * members anew. Commands go to the active state first and are then handled by the squad itself.
 */
#include "modes/wave/squads/squad_ai.h"

#include "ai/states/controller.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/squads/ai_path.h"
#include "modes/wave/volume_observers.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/math.h"
#include "shell/object_list.h"

#include <algorithm>
#include <limits>
#include <utility>

REGISTER_CLASS(WaveSquadAI);

namespace {

constexpr float kUpdateInterval = 0.1f;  // seconds

// Counts from 1, so 0 remains the number of a squad that didn't come from Create.
int GetNextSquadNumber() {
    static int number = 0;
    return ++number;
}

}  // namespace

// --- Its life

WaveSquadAI::WaveSquadAI() { m_fConeAngle = 90; }
WaveSquadAI::~WaveSquadAI() = default;

WaveSquadAI* WaveSquadAI::Create(const LTVector& position, const LTRotation& rotation, const Plan& plan) {
    // The engine carries only a pointer to the plan. PreCreate copies the fields out of it, so a
    // temporary plan is enough, as in SplitOff.
    auto* const squad = dynamic_cast<WaveSquadAI*>(
        g_pServer->CreateObject(g_pServer->FindClass("WaveSquadAI"),
                                {.position = position, .rotation = rotation, .userData = const_cast<Plan*>(&plan)}));
    if (squad) squad->m_nSquadNumber = GetNextSquadNumber();
    return squad;
}

std::uint32_t WaveSquadAI::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        case EngineMessage::PreCreate: {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            // Without a plan the team, path point and size keep their defaults.
            if (const auto* const plan = static_cast<const Plan*>(info.userData)) {
                m_nTeam = plan->team;
                m_hPathPoint = plan->pathPoint;
                m_nFormationSize = plan->size;
            }
            m_nCreationTime = g_pServer->Milliseconds();
            info.flags |= kFlagTouch;
            GetScriptFloat("TargetSearchAngle", m_fConeAngle);
            break;
        }
        case EngineMessage::InitialUpdate: OnInitialUpdate(); break;
        case EngineMessage::Update:
            if (m_pState) m_pState->Update();
            // Each Update has to ask for the next one, 0.1 seconds later; otherwise the squad
            // would stop thinking.
            g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
            break;
        default: break;
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

void WaveSquadAI::OnInitialUpdate() {
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    m_States[kSquadIdle] = MakeSquadIdle(*this);
    m_States[kSquadMakeFormation] = MakeSquadFormationMaker(*this);
    m_States[kSquadMove] = MakeSquadMove(*this);
    m_States[kSquadDebugMove] = MakeSquadDebugMove(*this);
    m_States[kSquadMoveWait] = MakeSquadMoveWait(*this);
    m_States[kSquadAttack] = MakeSquadAttack(*this);
    m_States[kSquadAttackPosition] = MakeSquadAttackPosition(*this);
    // The map must be filled before this, or the name would be unknown. Without a path point no
    // state is active, which is why m_pState is tested for null wherever it is used.
    if (GetPathPoint()) ChangeState(kSquadMakeFormation);
    g_pPhysics->SetDims(m_hObject, {40, 140, 40});
    GetScriptFloat("SquadSearchRange", m_fSearchRange);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindSquad, kKindSquad);
    WaveObjectSets::GetInstance().AddSquadObject(m_hObject);
}

// Does nothing while there are members, so a caller has to take them out first. After true the
// squad should be left alone, as OnMemberDead does by returning at once.
bool WaveSquadAI::RemoveIfEmpty() {
    if (!m_vecMembers.empty()) return false;
    VolumeObserverRegistry::GetInstance().NotifyObjectRemoved(m_hObject);
    WaveObjectSets::GetInstance().RemoveSquadObject(m_hObject);
    return true;
}

// An unknown name leaves the current state running. Asking for the current state leaves and enters
// it again.
bool WaveSquadAI::ChangeState(std::string_view name) {
    const auto state = m_States.find(name);
    if (state == m_States.end()) return false;
    if (m_pState) m_pState->Exit();
    // During Enter, m_pState and m_strState still show the state before. An Enter must not change
    // the state itself, since the lines below would overwrite that change.
    state->second->Enter();
    m_pState = state->second.get();
    m_strState = name;
    return true;
}

// --- Its members

void WaveSquadAI::AddMember(AIServerObject_Wave& soldier) {
    m_vecMembers.push_back(soldier.m_hObject);
    // The place is the index just filled: the first soldier gets 0 and leads.
    SendJoinOrder(soldier, GetMemberCount() - 1);
}

void WaveSquadAI::SendJoinOrder(AIServerObject_Wave& soldier, int place) const {
    MessageWriter message;
    // The reader of kSquadOrderJoin must take the fields in this order: the squad, then the place
    // in 32 bits.
    message.WriteObject(m_hObject);
    message.WriteBits(static_cast<std::uint32_t>(place), 32);
    soldier.OnCommand(kSquadOrderJoin, message);
}

AIServerObject_Wave* WaveSquadAI::GetLeader() const {
    return m_vecMembers.empty() ? nullptr : FindObject<AIServerObject_Wave>(m_vecMembers.front());
}

void WaveSquadAI::OrderAll(int order) const {
    ForEachMember([&](AIServerObject_Wave& soldier, int) { soldier.OnCommand(order, MessageWriter()); });
}

// Handles that no longer resolve are skipped but still counted, so each number matches the index
// in m_vecMembers.
void WaveSquadAI::NumberMembers() const {
    ForEachMember([&](AIServerObject_Wave& soldier, int place) { soldier.SetSquad(this, place); });
}

void WaveSquadAI::MoveToNearestMember(const LTVector& place, const std::vector<HOBJECT>& without) {
    AIServerObject_Wave* nearest = nullptr;
    float shortest = std::numeric_limits<float>::max();
    ForEachMember([&](AIServerObject_Wave& soldier, int) {
        const float distance = VectorDistanceSqr(soldier.GetPosition(), place);
        // Of two equally near soldiers the one earlier in the squad wins. If all are left out, the
        // squad stays where it is.
        if (distance >= shortest || std::ranges::find(without, soldier.m_hObject) != without.end()) return;
        nearest = &soldier;
        shortest = distance;
    });
    if (nearest) g_pServer->SetPosition(m_hObject, nearest->GetPosition());
}

void WaveSquadAI::Absorb(WaveSquadAI& other) {
    // The exchange empties the other squad, without which RemoveIfEmpty below would refuse.
    // Newcomers go to the end, so the leader and the old places stay: with 3 members here, 2 new
    // ones get places 3 and 4.
    for (const HOBJECT soldier : std::exchange(other.m_vecMembers, {})) m_vecMembers.push_back(soldier);
    NumberMembers();
    m_nFormationSize = GetMemberCount();
    other.RemoveIfEmpty();
}

void WaveSquadAI::SplitOff(int count, HOBJECT pathPoint) {
    count = std::min(count, GetMemberCount());
    if (count < 1) return;
    LTRotation rotation;
    g_pServer->GetRotation(m_hObject, rotation);
    WaveSquadAI* const branch =
        Create(GetPosition(), rotation, {.team = m_nTeam, .pathPoint = pathPoint, .size = count});
    // The members are touched only after this check, so a failed creation leaves the squad whole.
    if (!branch) return;
    const std::vector<HOBJECT> leaving(m_vecMembers.begin(), m_vecMembers.begin() + count);
    // With 5 members and a count of 2, places 0 and 1 leave with the old leader, and places 2 to 4
    // become 0 to 2 in NumberMembers.
    m_vecMembers.erase(m_vecMembers.begin(), m_vecMembers.begin() + count);
    for (const HOBJECT object : leaving)
        if (auto* const soldier = FindObject<AIServerObject_Wave>(object)) branch->AddMember(*soldier);
    NumberMembers();
    // A path point puts a new squad into the formation state first; this sends the branch straight
    // on its way.
    branch->ChangeState(kSquadMove);
}

void WaveSquadAI::OnCommand(int command, MessageReader message) {
    // The state goes first, while the target and the members are still as they were before the
    // command.
    if (m_pState) m_pState->OnCommand(command, message);
    switch (command) {
        case kSquadNoticeTargetGone:
        case kSquadNoticeTowerDestroyed:
            if (message.ReadObject() == m_hTarget) SetTarget({});
            break;
        case kSquadNoticeMemberDead: OnMemberDead(message.ReadObject()); break;
        default: break;
    }
}

void WaveSquadAI::OnMemberDead(HOBJECT object) {
    const auto* const soldier = FindObject<AIServerObject_Wave>(object);
    // This has to be known before the soldier is struck off, because it decides whether someone
    // must step into his place.
    const bool stoodInFront = soldier && soldier->GetStateKind() == kWaveStateStandAttack;
    const bool wasMember = std::erase(m_vecMembers, object) > 0;
    if (wasMember) --m_nFormationSize;
    // RemoveIfEmpty stands first so that it runs for each death reported, even of a soldier who
    // wasn't a member.
    if (RemoveIfEmpty() || !wasMember || !stoodInFront) return;
    // The dead soldier is already off the list, so if he led, this is the next in line.
    if (AIServerObject_Wave* const leader = GetLeader()) leader->OnCommand(kSquadOrderStandAttack, MessageWriter());
}

// --- Its way and its formation

WaveAIPath* WaveSquadAI::GetPathPoint() const { return FindObject<WaveAIPath>(m_hPathPoint); }

std::optional<LTVector> WaveSquadAI::GetPathPointPosition() const {
    const WaveAIPath* const point = GetPathPoint();
    return point ? std::optional(point->GetPosition()) : std::nullopt;
}

LTVector WaveSquadAI::GetPosition() const { return PositionOf(m_hObject); }

LTVector WaveSquadAI::GetDirection() const {
    const LTVector position = GetPosition();
    // Without a path point, or standing right on it, the difference is zero, and the squad's own
    // rotation gives the direction.
    const LTVector direction = Normalized(GetPathPointPosition().value_or(position) - position);
    if (direction != LTVector{}) return direction;
    LTRotation rotation;
    g_pServer->GetRotation(m_hObject, rotation);
    return GetRotationForward(rotation);
}

LTVector WaveSquadAI::GetFormationSlot(int member) const {
    // A negative number becomes a huge one in the cast, so the single comparison rejects it as
    // well.
    const auto slot = static_cast<std::size_t>(member);
    return slot < m_vecFormationSlots.size() ? m_vecFormationSlots[slot] : LTVector{};
}

int WedgePattern::Next() {
    int place = m_nCount++ - m_nBase;
    // With a base step of 3 the calls give 0, 1, 2, 0, 1, 2. On the fourth, 3 - 0 = 3 becomes the
    // centre, the base 3 and the row 2; the fifth gives 4 - 3 = 1, left again.
    if (place > 0 && place % 3 == 0) {
        place = kCentre;
        m_nBase += m_nBaseStep;
        m_nRow += 2;
    }
    return place;
}

void WaveSquadAI::BuildFormation(int baseStep) {
    // Sides stand 300 out and 519.6 back, which is 600 from the one in front and 600 from each
    // other: a triangle with equal sides.
    constexpr float kRowDistance = 519.6f, kSideDistance = 300;
    const LTVector forward = GetDirection();
    const LTVector side = GetRotationRight(MakeRotationFromForwardUp(forward)) * kSideDistance;
    m_vecFormationSlots.clear();
    WedgePattern pattern(baseStep);
    // Slots are made for the planned size, so soldiers who are still to come have theirs already.
    for (int i = 0; i < m_nFormationSize; ++i) {
        const int place = pattern.Next();
        // Read after Next, which may advance the row. The first four slots lie in rows 0, 1, 1 and
        // 2, so the fourth is 1039.2 behind the first.
        const int row = pattern.GetRow() + (place == WedgePattern::kCentre ? 0 : 1);
        LTVector slot = forward * (-kRowDistance * static_cast<float>(row));
        if (place == WedgePattern::kLeft) slot -= side;
        if (place == WedgePattern::kRight) slot += side;
        m_vecFormationSlots.push_back(slot);
    }
}
