/*
 * Runs a sliding door on the server. Messages, damage and touch boxes set m_nState, and Update
 * then moves m_fWayToOpen between m_fTravel (closed) and 0 (open) until Arrive ends the motion.
 * SendDoorState follows a change of state, and for a new motion it goes through OnMotionStarts,
 * which restarts the clock and informs the navigation mesh and the level's events. A door with a
 * parent takes its place from that parent instead of from its own speed.
 */
#include "world/door.h"

#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/find_character.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/world.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "world/character_box.h"
#include "world/object_property.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace {

// Seconds between two steps of a moving door; at 100 cm a second one step is about 20 cm.
constexpr float kMoveInterval = 0.2f;
constexpr float kTouchInterval = 0.5f;

/// Monsters around a door that closes may stand where nobody can stand any more.
void CheckMonstersNear(const LTVector& position) {
    if (!g_pAIServerObjectManager) return;
    // The handles are copied first because removing a monster while the map is walked would break
    // the iteration. Each one is looked up again before use, so those that are gone by then are
    // skipped.
    std::vector<HOBJECT> monsters;  // the check can end some of them
    for (const auto& [index, object] : g_pAIServerObjectManager->m_mapAIObjects) monsters.push_back(object->m_hObject);
    for (const HOBJECT monster : monsters)
        if (auto* const object = FindObject<AIServerObject>(monster)) object->DamageTargetNear(&position);
}

}  // namespace

Door::Door() = default;

Door::~Door() {
    // The registry holds a plain pointer to this door, which must not outlive it. The registry
    // itself may already be gone when the level ends.
    if (g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->RemoveAITarget(this);
}

std::uint32_t Door::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        // This case breaks instead of returning, so the base class still gets the message with the
        // changed info.
        case EngineMessage::PreCreate: {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.flags |= 0x200100 | kFlagVisible | kFlagSolid;
            info.flags2 |= 0x80;
            info.objectType = ObjectType::WorldModel;
            if (value == kCreatedFromLevel) ReadProperties(info);
            break;
        }
        case EngineMessage::InitialUpdate: OnInitialUpdate(); return 1;
        case EngineMessage::Update: Update(); return 1;
        case EngineMessage::AllObjectsCreated: OnAllObjectsCreated(); return 1;
        case EngineMessage::PublishToSpectators: g_pServer->SendToSpectatingServer(PackState(m_nState)); return 1;
        default: break;
    }
    return ::BaseClass::EngineMessageFn(message, data, value);
}

std::uint32_t Door::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    // The number takes 32 bits but just the low 8 tell the messages apart. Each case must read the
    // rest in the order in which the sender wrote it.
    switch (body.ReadBits(32) & 0xFF) {
        case kObjectMessageReset:
            if (!GetRoomInfo()->bStartWithAnyPlayer)
                GoToDefault();
            else if (m_fWayToOpen == 0)  // the meshes have been loaded since it was opened
                g_pNavMeshManager->OpenPolygonGroup(m_nPolygonGroup, 0);
            return 1;
        case kObjectMessageMatchStart:
            // Events aren't told here; the next motion is compared with the default state.
            if (!GetRoomInfo()->bStartWithAnyPlayer) m_bOpenForEvents = m_nDefaultState != kClosed;
            return 1;
        case kObjectMessageStateRequest:
            // Without a client nothing may be sent, since an empty one means a broadcast to
            // SendDoorState.
            if (const HCLIENT client = GetClientOf(FindCharacterById(sender))) SendDoorState(client, false);
            return 1;
        case kObjectMessageUse: SetState(static_cast<std::uint8_t>(body.ReadBits(8))); return 1;
        case kObjectMessageTellParentDoor:
            if (body.ReadBits(32) == 0) SetState(static_cast<std::uint8_t>(body.ReadBits(8)));
            return 1;
        case kObjectMessageFollowDoor:
            body.ReadBits(32);
            m_nState = static_cast<std::uint8_t>(body.ReadBits(8));
            g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
            SendDoorState({}, false);
            return 1;
        case kObjectMessageSnapDoor:
            if (body.ReadBits(1)) SnapToDefault();
            return 1;
        case kObjectMessageLinkDoor:
            // The first free of two slots is taken; once both are filled, further senders are
            // ignored.
            if (HOBJECT& link = m_hLinks[m_hLinks[0] ? 1 : 0]; !link) link = sender;
            return 1;
        default: return BaseClass::ObjectMessageFn(sender, message);
    }
}

void Door::OnHit(HOBJECT, const DamageStruct& hit) {
    if (const auto damage = GetDamagePoints(hit)) ApplyDamage(*damage);
}

// ---- What others ask

void Door::Toggle() {
    if (m_nState == kClosed)
        m_nState = kOpening;
    else if (m_nState == kOpen)
        m_nState = kClosing;
    SetState(m_nState);
}

// Locked kinds refuse while they open and during the hold that follows. A closed door that waits
// for damage refuses too, unless it closes by itself, in which case ApplyDamage ignores damage as
// well.
bool Door::IsUseBlocked() const {
    const bool waitsForDamage = m_nDamageToOpen != 0 && m_nState == kClosed;
    if (IsLockedKind() && (m_nState == kOpening || m_nState == kOpenLocked)) return true;
    return !ClosesByItself() && waitsForDamage;
}

bool Door::IsDamageableBy(std::uint32_t who) const {
    return (m_nDamageable & who) != 0 && m_nDamageToOpen != 0 && m_nState == kClosed;
}

// 0 unless the door is fully closed, then the milliseconds since it arrived there. A door that has
// been closed from the start has no such time and gets the largest value.
std::uint32_t Door::GetTimeAtHome() const {
    if (m_fWayToOpen < m_fTravel) return 0;
    return m_nClosedAt ? g_pServer->Milliseconds() - *m_nClosedAt : std::numeric_limits<std::uint32_t>::max();
}

Door* Door::GetParent() const { return FindObject<Door>(m_hParent); }

// ---- Sliding

void Door::Update() {
    const std::uint32_t now = g_pServer->Milliseconds();
    // The step comes from the time that really passed, so a late update doesn't slow the door
    // down.
    const float step = static_cast<float>(now - m_nLastUpdate) * 0.001f * m_fSpeed;
    m_nLastUpdate = now;
    // This comes before the switch because it can change the state: somebody in a touch box turns
    // an open door back to kOpening, so one without a parent arrives again and its hold time
    // starts anew.
    if (m_nActivation == kTouchAuto) CheckTouchBoxes();

    switch (m_nState) {
        case kClosed: break;
        case kOpening:
            if (!GetParent()) {
                m_fWayToOpen -= step;
                // Looks one step ahead so the door doesn't overshoot. With 90 cm to go and steps
                // of 20 it gets to 70, 50, 30 and 10, and there arrives, as 10 - 20 is below 0.
                if (m_fWayToOpen - step < 0) {
                    // The way opens for navigation at the end of the motion, but OnMotionStarts
                    // shuts it as soon as closing begins.
                    g_pNavMeshManager->OpenPolygonGroup(m_nPolygonGroup, 0);
                    return Arrive(IsLockedKind() ? kOpenLocked : kOpen);
                }
            }
            Slide(false);
            break;
        case kClosing:
            if (!GetParent()) {
                m_fWayToOpen += step;
                if (m_fTravel < m_fWayToOpen + step) return Arrive(kClosed);
            }
            Slide(true);
            break;
        case kOpenLocked:
            // The hold time is over, so triggers work again. The next update closes the door if it
            // is of a kind that closes by itself.
            m_nState = kOpen;
            g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
            break;
        case kOpen:
            if (!ClosesByItself()) break;
            m_nState = kClosing;
            TellLinks();
            g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
            SendDoorState({}, false);
            break;
        // SetState accepts whatever byte a message carries, so values without a case end up here.
        default: g_pServer->SetNextUpdate(m_hObject, 0); break;
    }
}

void Door::CheckTouchBoxes() {
    for (const TouchBox& box : m_TouchBoxes) {
        if (!box.m_hObject || !IsCharacterInBox(BoxAround(box.m_vPosition, box.m_vDims))) continue;
        m_nState = kOpening;
        TellDoor(m_hParent, kObjectMessageTellParentDoor);
        SendDoorState({}, false);
        break;
    }
    g_pServer->SetNextUpdate(m_hObject, kTouchInterval);
}

void Door::Arrive(State state) {
    // Sets the exact end instead of the last step's value, because GetTimeAtHome and the reset
    // message compare with it.
    m_fWayToOpen = state == kClosed ? m_fTravel : 0;
    if (state == kClosed) m_nClosedAt = g_pServer->Milliseconds();
    m_nState = state;
    g_pServer->SetNextUpdate(m_hObject, m_fHoldTime);
}

/// A door that follows another one is updated by its parent's messages.
void Door::Slide(bool canBeBlocked) {
    if (const Door* const parent = GetParent()) {
        const LTVector position = parent->GetSlidPosition();
        // The door stays put until its parent has reached its closed position, then keeps 10 cm
        // ahead. With a travel of 100 and the parent 30 past that position, 100 - 40 leaves 60 to
        // go.
        if (DotProduct3(position - m_vClosedPosition, m_vDirection) >= 0)
            m_fWayToOpen = m_fTravel - VectorLength(position + m_vDirection * 10 - m_vClosedPosition);
    } else {
        if (canBeBlocked && IsCharacterInBox(BoxAround(GetSlidPosition(), m_vDims))) {
            // Somebody stands in the way: a touch door turns back, while other kinds keep closing
            // here and leave the reaction to their links.
            if (m_nActivation == kTouchAuto) m_nState = kOpening;
            TellLinks();
            SendDoorState({}, false);
        }
        g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
    }
    if (m_nMotion != kStepSliding) return;
    TellDoor(m_hChild, kObjectMessageFollowDoor);
}

// ---- What happens to it

void Door::SetState(std::uint8_t state) {
    m_nState = state;
    // The new state must be stored before this, as TellDoor packs m_nState. The parent does the
    // moving and hands the state down again from Slide.
    if (GetParent()) return TellDoor(m_hParent, kObjectMessageFollowDoor);
    g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
    SendDoorState({}, false);
}

void Door::ApplyDamage(int amount) {
    if (m_nDamageToOpen == 0 || m_nState != kClosed || ClosesByItself()) return;
    // Hits add up while the door is closed, and negative amounts count as 0. If 100 is needed,
    // hits of 60 and 50 open it, and the 10 left over are dropped.
    m_nDamage += static_cast<std::uint32_t>(std::max(amount, 0));
    if (m_nDamage >= m_nDamageToOpen) {
        m_nDamage = 0;
        m_nState = kOpening;
        TellLinks();
        g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
        SendDoorState({}, false);
    }
    SendToClient(PackState(kHit), {});
}

void Door::GoToDefault() {
    m_nDamage = 0;
    m_fWayToOpen = m_bResetInstantly ? 0 : GetDefaultWay();
    m_nState = m_nDefaultState == kClosed ? kClosing : kOpening;
    TellDoor(m_hParent, kObjectMessageTellParentDoor);
    g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
    SendDoorState({}, true);
}

void Door::SnapToDefault() {
    // No motion takes place, so what OnMotionStarts and Arrive would do for the mesh and the
    // events' flag is done here. The state is sent directly because SendDoorState broadcasts
    // nothing for a door at rest.
    m_fWayToOpen = GetDefaultWay();
    m_nState = m_nAnnouncedState = static_cast<std::uint8_t>(m_nDefaultState);
    m_bOpenForEvents = m_nDefaultState != kClosed;
    if (m_bOpenForEvents)
        g_pNavMeshManager->OpenPolygonGroup(m_nPolygonGroup, 0);
    else
        g_pNavMeshManager->ClosePolygonGroup(m_nPolygonGroup, 0);
    g_pServer->SetNextUpdate(m_hObject, kMoveInterval);
    SendToClient(PackState(m_nState), {});
}

// ---- Who hears of it

void Door::TellDoor(HOBJECT door, ObjectMessage number) {
    MessageWriter message = Pack(number);
    // The parent's handler acts on the state only if these 32 bits are 0; the follower's handler
    // skips them.
    message.WriteBits(0, 32);
    message.WriteBits(m_nState, 8);
    g_pServer->SendToObject(message, m_hObject, door);
}

void Door::TellLinks() {
    MessageWriter message = Pack(kObjectMessageUse);
    message.WriteBits(0, 1);  // a trigger passes it on to nobody
    for (const HOBJECT link : m_hLinks) g_pServer->SendToObject(message, m_hObject, link);
}

void Door::OnMotionStarts() {
    // Time spent at rest must not count: after a minute of it, a door with 100 cm a second would
    // make a first step of 6000 cm.
    m_nLastUpdate = g_pServer->Milliseconds();
    m_nAnnouncedState = m_nState;
    if (m_nState == kClosing) {
        g_pNavMeshManager->ClosePolygonGroup(m_nPolygonGroup, 0);
        LTVector position;
        g_pServer->GetPosition(m_hObject, position);
        CheckMonstersNear(position);
    }
    const bool opens = m_nState == kOpening;
    // A door that turns round before it arrives changes the flag again, so events hear of both
    // directions, but not twice in a row of the same one.
    if (std::exchange(m_bOpenForEvents, opens) == opens) return;
    g_pServer->SendToObject(Pack(opens ? kObjectMessageDoorOpens : kObjectMessageDoorCloses), m_hObject,
                            g_pSShell->m_hAIEventObject);
}

void Door::SendDoorState(HCLIENT client, bool reset) {
    if (!client) {
        const bool moves = m_nState == kOpening || m_nState == kClosing;
        // One client that asks gets the state at any time; a broadcast goes out once for each new
        // motion, however often this is called.
        if (!moves || m_nState == m_nAnnouncedState) return;
        OnMotionStarts();
    }
    SendToClient(Pack(MSG_SC_DOOR_STATE, GAMEPROTO_SC_DOOR_STATE{.m_hDoor = m_hObject,
                                                                 .m_nState = m_nState,
                                                                 .m_fOpened = m_fTravel - m_fWayToOpen,
                                                                 .m_bReset = reset && m_bResetInstantly}),
                 client);
}

MessageWriter Door::PackState(std::uint8_t state) const {
    // The other fields keep their defaults. This way kHit can be sent without ever becoming the
    // door's own state.
    return Pack(MSG_SC_DOOR_STATE, GAMEPROTO_SC_DOOR_STATE{.m_hDoor = m_hObject, .m_nState = state});
}
